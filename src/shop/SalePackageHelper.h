#pragma once

#include <cstdint>

namespace vistrel {

// The timed sale: it lasts half an hour, and opens at most once in 24 hours.
struct SalePackageHelper {
    static constexpr int saleSeconds = 1800;

    static bool HasSale();
    // How many may still open in this day period.
    static int SaleCount();
    // False when none may open now.
    static bool OpenSalePackage();
    static void CloseSale();
    // In seconds; negative once it is over.
    static int64_t GetRemainTime();
};

} // namespace vistrel

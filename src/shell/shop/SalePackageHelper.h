#pragma once

#include <cstdint>
#include <string>

namespace vistrel {

struct SalePackageContextData;

// The timed sale: it lasts half an hour, and opens at most once in 24 hours.
struct SalePackageHelper {
    static constexpr int saleSeconds = 1800;

    static bool HasSale();
    // How many may still open in this day period.
    static int SaleCount();
    // False when none may open now.
    static bool OpenSalePackage();
    static void CloseSale();
    static void CloseSaleIfOver();
    // In seconds; negative once it is over.
    static int64_t GetRemainTime();
    // Such as "29:05".
    static std::string RemainTimeText();
    // For the sale's window, from that Offer::Channel at the current level.
    static SalePackageContextData ContextFor(int channel);

    // Spares: nothing in the game calls these.

    // Whether the preference "ReturnMenuFirstShow" exists.
    static bool FirstShow();
};

} // namespace vistrel

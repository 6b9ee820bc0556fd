#include "shell/player/Under18Helper.h"

#include "core/base/StoredRecord.h"

namespace vistrel {

bool Under18Helper::IsSameBannedList(const BannedList& local, const BannedList& online) {
    return std::ranges::is_permutation(local.decode, online.decode) &&
           std::ranges::is_permutation(local.detective, online.detective);
}

std::vector<int> Under18Helper::GetDecodeBannedList() {
    return LoadRecord<BannedList>(BannedList::SaveKey).value_or(BannedList{}).decode;
}

} // namespace vistrel

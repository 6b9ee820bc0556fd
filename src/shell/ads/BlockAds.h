#pragma once

#include "engine/data/Json.h"

#include <map>

namespace vistrel {

class AdFilter;

// House ads fetch and open nothing else.
bool IsSecureAddress(std::string_view address);

// Our other games, promoted on cards between the levels of a list, and how far apart those cards lie.
class BlockAds {
public:
    struct Texts {
        std::string Caption;
    };

    struct BlockAd {
        std::string pkg;
        std::string image; // a sprite's path, or an https address
        std::string link;
        std::string filter; // who sees it: see AdFilter
        std::map<std::string, Texts> texts;

        // In the player's language, else in English.
        Texts CurrentLocale() const;
    };

    // Leaves out the ads that are not for this player, and, with a warning, those that are broken.
    static BlockAds Read(const Json& list, const AdFilter& filter);

    // In rotation; null when there is none.
    const BlockAd* Next();
    // The slot of the card after the one at `index`.
    int NextIndex(int index) const;
    bool IsEmpty() const { return ads.empty(); }

    int Offset = 0; // the slot of the first card
    struct {
        int min = 1;
        int max = 1;
    } Interval;

private:
    std::vector<BlockAd> ads;
    size_t next = 0;
};

} // namespace vistrel

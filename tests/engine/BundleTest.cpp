/*
 * Opens the same four entries as a zip and as a folder, and checks their order, names and kinds.
 * The zip is then read under limits that are just too small, and with random damage, where it must
 * either be refused or yield bytes that were really packed.
 */
#include "engine/io/Bundle.h"
#include "base/Zip.h"
#include "engine/data/Files.h"
#include "support/Damage.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using BundleTest = GameTest;

// The sizes are 7, 302, 6 and 5 bytes, 320 in total, which the limits below rely on. The contents
// differ from each other, so bytes alone identify an entry.
const std::vector<tools::ZipEntry> sample = {{"z.png", "picture"},
                                             {"config.json", std::string(300, ' ') + "{}"},
                                             {"sprites/a.b.png", "sprite"},
                                             {"sounds/hoot.ogg", "sound"}};

std::string Listing(const Bundle& bundle) {
    std::string listing;
    for (const Bundle::Entry& entry : bundle.Entries())
        listing += Concat(entry.name, ":", entry.kind, " ");
    return listing;
}

TEST_F(BundleTest, AZipKeepsItsOrderAndAFolderWorksToo) {
    files::Replace(dataFolder + "/zip.vexel3d", tools::PackZip(sample));
    for (const tools::ZipEntry& entry : sample)
        files::Replace(dataFolder + "/folder.vexel3d/" + entry.name, entry.bytes);

    const BundlePtr zip = Bundle::Open(dataFolder + "/zip.vexel3d");
    const BundlePtr folder = Bundle::Open(dataFolder + "/folder.vexel3d");
    ASSERT_TRUE(zip && folder);
    // A name loses its folder and its last extension only, so "sprites/a.b.png" becomes "a.b"; the
    // folder shows in the kind instead. The zip keeps the packed order, while the folder comes
    // sorted by path.
    EXPECT_EQ(Listing(*zip), "z:0 config:0 a.b:1 hoot:2 ");
    EXPECT_EQ(Listing(*folder), "config:0 hoot:2 a.b:1 z:0 ");
    EXPECT_EQ(zip->Find("config")->bytes, sample[1].bytes);
    // The entry exists, but with kind 2, and a search by name alone doesn't return it.
    EXPECT_FALSE(zip->Find("hoot"));
    EXPECT_FALSE(Bundle::Open(dataFolder + "/missing"));
}

TEST_F(BundleTest, WhatIsBeyondTheLimitsIsRefused) {
    // Each of the first three limits is one short of what the sample needs; the last fits exactly
    // and must pass.
    const std::pair<BundleLimits, const char*> cases[] = {{{.entries = 3}, "it has too many entries"},
                                                          {{.entryBytes = 301}, "an entry is too large"},
                                                          {{.totalBytes = 319}, "an entry is too large"},
                                                          {{4, 302, 320}, ""}};
    for (const auto& [limits, expected] : cases) {
        std::string error;
        const BundlePtr bundle = Bundle::FromZip(tools::PackZip(sample), &error, limits);
        EXPECT_EQ(bundle != nullptr, error.empty());
        EXPECT_EQ(error, expected);
    }
}

TEST_F(BundleTest, AFuzzedZipIsRefusedOrHoldsOnlyTrueContents) {
    Fuzz(tools::PackZip(sample), 5000, [&](std::string_view damaged) {
        const BundlePtr bundle = Bundle::FromZip(damaged);
        for (size_t i = 0; bundle && i < bundle->Entries().size(); ++i)
            EXPECT_EQ(std::ranges::count(sample, bundle->Entries()[i].bytes, &tools::ZipEntry::bytes), 1);
        // Tells Fuzz whether the damaged zip was accepted.
        return bundle != nullptr;
    });
}

} // namespace
} // namespace vistrel

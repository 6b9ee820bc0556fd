/*
 * Sends preview pictures through their image assets, the download queue and the texture pool, and
 * checks what is loaded after a counted number of frames. The pool and the queue are singletons,
 * and an asset is looked up again by file name, so a test can watch the state of a picture that
 * other code requested. A picture comes from a saved file, a published one or a fake web whose
 * answers the test chooses. Work advances only when a test runs frames, so the frame counts are
 * part of what is checked.
 */
#include "core/content/ContentTest.h"
#include "core/content/DownloadManager.h"
#include "core/content/TexturePool.h"
#include "support/FakeHttp.h"

#include <ctime>
#include <deque>

namespace vistrel {
namespace {

class PreviewTest : public ContentTest {
public:
    static std::string FileName(int level) { return Concat("findobjshowing_", level, ".png"); }
    static ImageAssetPtr Preview(int level) {
        return ResourcesUtils::GetImageAssetDirectly(FileName(level), "FindObj");
    }

    // Starts the download on the asset itself, past the queue, and relies on two frames being
    // enough to finish it. The picture is 2 pixels wide, which a test later reads back.
    ImageAssetPtr Loaded(int level) {
        Save(FileName(level), Png(2));
        Preview(level)->StartDownload();
        Frames(2);
        return Preview(level);
    }

    static double Millis(clockid_t processorClock) {
        timespec now;
        clock_gettime(processorClock, &now);
        return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
    }

    DownloadManager& queue = DownloadManager::I();
};

TEST_F(PreviewTest, ScrollingSixtyPreviewsDecodesOffTheFrameAndKeepsThePoolBounded) {
    constexpr int levelCount = 60;
    constexpr size_t rowsOnScreen = 8;
    const std::string picture = files::Read(Folders::I().content + "/cloud/images/findobjshowing_01_study.png").value();
    for (int level = 0; level < levelCount; ++level)
        Save(FileName(level), picture);

    // The row is handed to the loader along with a callback that refers to it, so the callback
    // must not run once the row is gone.
    struct Row : Object {
        int level = 0;
        TexturePtr shown;
    };
    // Weak pointers, so that the list itself keeps no texture alive and can show at the end
    // whether anything else did.
    std::vector<std::weak_ptr<Texture>> everShown;
    const double mainThreadBefore = Millis(CLOCK_THREAD_CPUTIME_ID);
    const double processBefore = Millis(CLOCK_PROCESS_CPUTIME_ID);
    // Slowly, then flung so fast that rows leave before their pictures come.
    for (const int rowsPerFourFrames : {1, 20}) {
        // A deque keeps references to the remaining rows valid while rows are added at the back
        // and removed at the front; the callbacks hold such references.
        std::deque<Row> rows;
        for (int level = 0; level < levelCount;) {
            for (int added = 0; added < rowsPerFourFrames; ++added, ++level) {
                // At 20 rows per step, 12 of the new ones leave again before a single frame has
                // run. Each gives its reference back first, or its picture would stay pinned in
                // the pool.
                if (rows.size() == rowsOnScreen) {
                    TexturePool::MinusReference(Concat(rows.front().level), "FindObj");
                    rows.pop_front();
                }
                Row& row = rows.emplace_back();
                row.level = level;
                TexturePool::AddReference(Concat(level), "FindObj");
                TextureManager::I().GetLevelShowingSprite(
                    row, Concat(level), "FindObj",
                    [&](TexturePtr texture) { everShown.push_back(row.shown = texture); }, level % 2 == 0);
            }
            for (int frame = 0; frame < 4; ++frame) {
                Frames(1);
                // Pictures in use can't be unloaded, so the pool may exceed its limit by as many
                // as there are rows.
                EXPECT_LE(TexturePool::Count(), TexturePool::maxCount + std::ssize(rows));
            }
        }
        // With one start a frame, sixty waiting pictures need sixty frames; five more let the last
        // ones finish.
        Frames(levelCount + 5);
        EXPECT_TRUE(std::ranges::all_of(rows, [](const Row& row) { return row.shown != nullptr; }));
        int loaded = 0;
        for (int level = 0; level < levelCount; ++level)
            loaded += Preview(level)->IsValid();
        EXPECT_EQ(loaded, TexturePool::Count()) << "no picture stays loaded outside the pool";
        EXPECT_LE(loaded, TexturePool::maxCount + std::ssize(rows));
        // The rows die at the end of this pass and the pool is emptied here, so no owner should
        // remain for the check after the loop.
        TexturePool::ClearPool();
    }
    EXPECT_TRUE(std::ranges::all_of(everShown, &std::weak_ptr<Texture>::expired));
    // The length of a frame means little under the sanitizers; a benchmark measures it.
    EXPECT_LT(Millis(CLOCK_THREAD_CPUTIME_ID) - mainThreadBefore,
              (Millis(CLOCK_PROCESS_CPUTIME_ID) - processBefore) / 2);
}

TEST_F(PreviewTest, ThePoolUnloadsTheOldestUnusedPicturesButNotFromUnderTheirViewers) {
    // Holds the texture itself. Adding the unreferenced picture to the pool unloads its asset, but
    // this pointer must keep the texture usable.
    const TexturePtr stillShown = Loaded(99)->Texture2D();
    TexturePool::AddTexture(FileName(99), Preview(99));
    EXPECT_FALSE(Preview(99)->IsValid()) << "nobody had referenced it";
    EXPECT_EQ(stillShown->Width(), 2);

    // Loaded from 12 down to 1 but released from 1 up to 12, so the order of loading and the order
    // of release predict different victims.
    for (int level = 12; level >= 1; --level) {
        TexturePool::AddReference(FileName(level));
        TexturePool::AddTexture(FileName(level), Loaded(level));
    }
    EXPECT_EQ(TexturePool::Count(), 12);
    for (int level = 1; level <= 12; ++level)
        TexturePool::MinusReference(FileName(level));
    TexturePool::AddReference(FileName(0));
    TexturePool::AddTexture(FileName(0), Loaded(0));
    // Of thirteen pictures, 12, 11 and 10 go, the first to be loaded, although 1, 2 and 3 were
    // released first.
    for (int level = 0; level <= 12; ++level)
        EXPECT_EQ(Preview(level)->IsValid(), level < 10) << level;
}

TEST_F(PreviewTest, TheQueueStartsOneAFrameAndEightAtOnceUnlessPaused) {
    FakeHttp& web = FakeHttp::Install();
    queue.Pause();
    for (const int level : {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11})
        ResourcesUtils::GetImageAsset(FileName(level), "FindObj");
    Frames(5);
    EXPECT_EQ(Preview(0)->State(), AssetState::NotStarted);

    queue.Resume();
    // Level 0 was asked for twice and takes the first two frames; level 1 starts in the third, and
    // level 2 still waits.
    Frames(3);
    EXPECT_EQ(Preview(1)->State(), AssetState::Loading);
    EXPECT_EQ(Preview(2)->State(), AssetState::NotStarted);
    Frames(20);
    // The eight slots hold 0, 0, 1, 2, 3, 4, 5 and 6, which makes seven transfers.
    ASSERT_EQ(web.transfers.size(), 7u) << "the first picture stands in two slots";

    // One failure frees both slots of level 0, so levels 7 and 8 start and the total becomes nine.
    FakeHttp::Answer(*web.transfers[0], {404});
    Frames(20);
    EXPECT_EQ(web.transfers.size(), 9u);

    queue.ClearStack();
    Frames(20);
    EXPECT_EQ(web.transfers.size(), 9u);
    EXPECT_TRUE(std::ranges::all_of(web.transfers, &HttpTransfer::IsOver));
    EXPECT_EQ(Preview(3)->State(), AssetState::NotStarted);
}

TEST_F(PreviewTest, PreviewsDownloadSideBySideAndALoadedOneAnswersAtOnce) {
    // With the server stalling, all four pictures must show progress before any can finish, which
    // downloads in sequence could not do.
    cloud.SetFault(CloudServer::Fault::Stall);
    int delivered = 0;
    const auto count = [&](TexturePtr) { ++delivered; };
    for (int level = 0; level < 4; ++level) {
        Publish("images/" + FileName(level), Png(64));
        TextureManager::I().GetTextrueNoPool(window, FileName(level), "FindObj", count);
    }
    // Nothing is published under this name, so its callback must not add to the four deliveries
    // awaited below.
    TextureManager::I().GetTextrueNoPool(window, "missing.png", "FindObj", count);
    for (int level = 0; level < 4; ++level)
        ASSERT_TRUE(RunUntil([&] { return Preview(level)->DownloadProcess() > 0; }, 40));
    cloud.SetFault(CloudServer::Fault::None);
    ASSERT_TRUE(RunUntil([&] { return delivered == 4; }, 40));

    TextureManager::I().GetLevelShowingSprite(window, "0", "FindObj", count);
    // No frame runs after the request, so the callback must have been called from within it.
    EXPECT_EQ(delivered, 5);
    EXPECT_EQ(TexturePool::Count(), 0);
}

} // namespace
} // namespace vistrel

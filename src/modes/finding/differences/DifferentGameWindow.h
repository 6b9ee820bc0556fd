#pragma once

#include "core/content/Assets.h"
#include "modes/level/picture/PictureGameWindow.h"
#include "shell/windows/WindowData.h"

#include <memory>
#include <span>
#include <string>

namespace vistrel {

class Image;
class Label;
class PicturePair;
class SpriteClip;
struct LevelTextureConfig;

// The differences mode: two copies of a picture, one above the other, and a count of the differences found.
class DifferentGameWindow : public PictureGameWindow {
public:
    DifferentGameWindow();
    static WindowContext SampleContext();
    // How the reports on the three-star reward name a level.
    static std::string PackageLabel(int levelID);

    std::string AdjustLevelContext() const override;

private:
    void InitWindowOnAwake() override;
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    bool LoadImage(std::span<const SpritePtr> sprites, const LevelTextureConfig& config);
    void ClearPicture() override;
    void ShowEarlierFind(SpriteClip& target) override;
    void ShowFind(SpriteClip& target, bool passed) override;
    void ShowProgress() override;
    Vec2 PositionShowing(const PictureView& view, Vec2 point) const override;
    std::string OutcomeLabel() const override;

    PicturePair* m_Pair = nullptr;
    Label* text_foundCount = nullptr;
    Label* text_totalCount = nullptr;
    Image* processImg = nullptr;
};

} // namespace vistrel

#pragma once

#include "core/content/Assets.h"
#include "modes/level/picture/TargetBarGameWindow.h"
#include "shell/windows/WindowData.h"

#include <memory>
#include <span>
#include <string>

namespace vistrel {

class Image;
class Node;
class SpriteClip;
struct LevelTextureConfig;
struct NormalLevelConfig;

// The find-hidden mode: one flat picture, whose targets are worked into its scenery.
class FindHideGameWindow : public TargetBarGameWindow {
public:
    // How far the guide pans the picture, in design units.
    static constexpr Vec2 lessonPan{0, 200};

    FindHideGameWindow();
    static WindowContext SampleContext();

    std::string AdjustLevelContext() const override;
    // Pans the picture and pans it back; each of the two, and the rest between them, takes that long.
    void Tutor_Move(float seconds);

private:
    void InitWindowOnAwake() override;
    void Initialize() override;
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    bool LoadImage(std::span<const SpritePtr> sprites, const LevelTextureConfig& config);
    void ClearPicture() override;
    void ShowFind(SpriteClip& target, bool passed) override;
    int LevelNumber() const override;
    std::string OutcomeLabel() const override;
    std::vector<NormalLevelConfig> LevelsInOrder() const override;
    void ReturnToLevelList() override;

    Image* img_mainImg = nullptr;
    Node* img_ornament = nullptr;
};

} // namespace vistrel

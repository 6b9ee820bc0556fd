#pragma once

#include "modes/level/picture/TargetBarGameWindow.h"

namespace vistrel {

class Image;
class Node;
struct FindObjClipInfo;
struct FindObjConfig;

// The find-objects mode: a picture put together from layered, animated clips, some of which are to be found.
class FindObjGameWindow : public TargetBarGameWindow {
public:
    FindObjGameWindow();

    static WindowContext SampleContext();
    // How the reports on the three-star reward name a level.
    static std::string PackageLabel(int levelID);
    std::string AdjustLevelContext() const override;

private:
    void InitWindowOnAwake() override;
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    void ClearPicture() override;
    std::string OutcomeLabel() const override;
    float LeastTapSide() const override { return SpriteClip::minLength; }

    bool LoadImage(std::span<const SpritePtr> sprites, const FindObjConfig& config);
    void ShowMainPicture(const SpritePtr& sprite);
    void AddClip(int id, const FindObjClipInfo& clip, std::span<const SpritePtr> sprites);
    void Place(Node& node, const FindObjClipInfo& clip) const;
    Node* FindParentClip(std::string_view name, const Node& child) const;

    Image* img_background = nullptr;
    Node* img_mainImg = nullptr;
    Node* layers = nullptr; // a child for each
};

} // namespace vistrel

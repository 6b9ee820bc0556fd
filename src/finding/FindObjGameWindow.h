#pragma once

#include "finding/PictureGameWindow.h"

namespace vistrel {

// The find-objects mode: a picture put together from layered, animated clips, some of which are to be found.
class FindObjGameWindow : public PictureGameWindow {
public:
    FindObjGameWindow();

    static WindowContext SampleContext();
    std::string AdjustLevelContext() const override;

private:
    std::shared_ptr<ABAsset> RequestLevel(Owner owner) override;
    void ClearPicture() override;
    const NormalLevelConfig* NextLevel() const override;
    std::string OutcomeLabel() const override;
};

} // namespace vistrel

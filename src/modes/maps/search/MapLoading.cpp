#include "modes/maps/search/MapLoading.h"

#include "engine/ui/Image.h"

namespace vistrel::maps {
namespace {

constexpr float fillSeconds = 1;
constexpr float waitingFill = 0.99f;

} // namespace

void MapLoading::ResetBar(std::string_view tipKey) {
    SetNodeActive(true);
    SetTextKey("Tips", tipKey);
    Image& bar = Require<Image>("Fill");
    bar.fillAmount = 0;
    filling.Kill();
    filling = tween::Fill(bar, waitingFill, fillSeconds).SetEase(Ease::Linear);
}

void MapLoading::BarToMax(Action onFull) {
    filling.Kill();
    filling = tween::Fill(Require<Image>("Fill"), 1, fillSeconds).OnComplete(std::move(onFull));
}

void MapLoading::Hide() {
    filling.Kill();
    SetNodeActive(false);
}

} // namespace vistrel::maps

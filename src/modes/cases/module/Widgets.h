#pragma once

#include "engine/draw/Sprite.h"
#include "engine/scene/Node.h"
#include "engine/ui/Image.h"
#include "modes/cases/module/GlobalManager.h"

namespace vistrel::cases {

// Lights the first so many hearts of the template "Del/hearts".
void ShowHearts(Node& row, int count);

// Shows a case's picture as wide as the image's parent, which clips it, at the height that its alignment asks for.
void ShowCropped(Image& image, SpritePtr picture, int alignment);

// Keeps the label on its node at the text of a key while the language changes.
class LangLabel : public Component, public OnLangCallback {
public:
    void OnLangChange(const std::string& lang) override;

    void OnEnable() override;
    void OnDisable() override { GlobalManager::I().RemoveLangCallback(this); }

    template <class F> friend void Describe(F& f, LangLabel& r) { f("labelKey", r.labelKey); }

private:
    std::string labelKey;
};

// Keeps the image of a button grey while the host has no rewarded video.
class VideoButton : public Component, public OnVideoCallback {
public:
    void OnVideoStateChange(bool active) override { GetNode().Get<Image>()->grey = !active; }

    void Wake() override;
};

} // namespace vistrel::cases

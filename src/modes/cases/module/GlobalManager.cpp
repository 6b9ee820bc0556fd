#include "modes/cases/module/GlobalManager.h"

#include "core/audio/AudioManager.h"
#include "engine/base/Time.h"
#include "host/VexelAgent.h"
#include "host/text/I18n.h"
#include "modes/cases/module/AudioManager.h"
#include "modes/cases/module/BuildConfig.h"
#include "modes/cases/module/CaseCodes.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"

namespace vistrel::cases {

GlobalManager::GlobalManager()
    : hitsListener([this] { onTipsCallbacks.ForEach([](OnTipsCallback& screen) { screen.OnTipsChange(); }); }),
      scannerListener(
          [this] { onScannerCallbacks.ForEach([](OnScannerCallback& screen) { screen.OnScannerChange(); }); }),
      langListener([this] {
          SwitchLanguage(I18n::I().CurrentLanguageExtend());
          LanguageChangeCallback();
      }) {}

void GlobalManager::Init() {
    langListener();
    Bridge& bridge = Bridge::I();
    bridge.AttachPropChangeListener(Bridge::Glass, hitsListener, this);
    bridge.AttachPropChangeListener(Bridge::AnyProp, hitsListener, this); // all that unlimited magnifiers tell of
    bridge.AttachPropChangeListener(Bridge::Scanner, scannerListener, this);
    bridge.AttachLanguageChangeListener(langListener, this);
    hasVideo = HasVideo();
}

void GlobalManager::UpDate(float seconds) {
    upTime += seconds;
    if (upTime <= nextUp)
        return;
    nextUp = upTime + pollSeconds;
    if (const bool hadVideo = std::exchange(hasVideo, HasVideo()); hadVideo != hasVideo)
        onVideoListener.ForEach([this](OnVideoCallback& screen) { screen.OnVideoStateChange(hasVideo); });
}

void GlobalManager::Destory() {
    onLangCallbacks.Clear();
    onTipsCallbacks.Clear();
    onScannerCallbacks.Clear();
    onOnReturnLogics.Clear();
    onLevelCompleteCallbacks.Clear();
    Bridge& bridge = Bridge::I();
    bridge.DetachPropChangeListener(Bridge::Glass, hitsListener);
    bridge.DetachPropChangeListener(Bridge::AnyProp, hitsListener);
    bridge.DetachPropChangeListener(Bridge::Scanner, scannerListener);
    bridge.DetachLanguageChangeListener(langListener);
}

void GlobalManager::OnReturnLogic() const {
    onOnReturnLogics.ForEach([](OnReturnLogicCallback& screen) { screen.OnReturnLogic(); });
}

void GlobalManager::OnLevelComplete(int curLevel) const {
    onLevelCompleteCallbacks.ForEach([=](OnLevelCompleteCallback& screen) { screen.OnLevelComplete(curLevel); });
}

bool GlobalManager::HasVideo() {
    return VexelAgent::HasIncentiveVideo();
}

void GlobalManager::SwitchLanguage(const SystemLanguageExtend& language) {
    BuildConfig::Data::I().curLang = I18n::I().Offers(language) ? CodeOf(language.tag) : "en";
}

void GlobalManager::LanguageChangeCallback() const {
    onLangCallbacks.ForEach([](OnLangCallback& screen) { screen.OnLangChange(BuildConfig::Data::I().curLang); });
}

void MainScript::Wake() {
    GlobalManager::I().Init();
    vistrel::AudioManager::I().AddSwitchListener(
        this, [](bool, bool muteSound, bool) { AudioManager::FixPlaySoundState(!muteSound); });
}

void MainScript::Update() {
    GlobalManager::I().UpDate(Time::Delta());
}

} // namespace vistrel::cases

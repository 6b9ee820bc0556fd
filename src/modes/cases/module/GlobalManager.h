#pragma once

#include "engine/scene/Component.h"
#include "host/text/SystemLanguageExtend.h"
#include "modes/cases/module/ListenerList.h"

namespace vistrel::cases {

// What the screens of the module can listen to.

struct OnLangCallback {
    virtual void OnLangChange(const std::string& lang) = 0; // the code of the case files
};

struct OnTipsCallback {
    virtual void OnTipsChange() = 0; // the number of magnifiers, or that they are unlimited
};

struct OnScannerCallback {
    virtual void OnScannerChange() = 0;
};

struct OnReturnLogicCallback {
    virtual void OnReturnLogic() = 0; // the back key, while a case is open
};

struct OnLevelCompleteCallback {
    virtual void OnLevelComplete(int curLevel) = 0; // the furthest level that is unlocked now
};

struct OnVideoCallback {
    virtual void OnVideoStateChange(bool active) = 0; // whether the host has a rewarded video
};

// The hub of the module: its lists of listeners, its language, and whether there is a video. A screen adds itself, and
// is dropped when it goes.
class GlobalManager : public Object, public Single<GlobalManager> {
public:
    GlobalManager();

    // For MainScript.
    void Init();
    void UpDate(float seconds);
    void Destory();

    template <class T> void AddLangCallback(T* callback) { onLangCallbacks.Add(callback, callback); }
    void RemoveLangCallback(OnLangCallback* callback) { onLangCallbacks.Remove(callback); }
    template <class T> void AddTipsCallback(T* callback) { onTipsCallbacks.Add(callback, callback); }
    template <class T> void AddScannerCallback(T* callback) { onScannerCallbacks.Add(callback, callback); }
    template <class T> void AddReturnLogic(T* callback) { onOnReturnLogics.Add(callback, callback); }
    template <class T> void AddLevelComplete(T* callback) { onLevelCompleteCallbacks.Add(callback, callback); }
    template <class T> void AddVideoStateListener(T* callback) { onVideoListener.Add(callback, callback); }

    void OnReturnLogic() const;
    void OnLevelComplete(int curLevel) const;
    static bool HasVideo();

    static void SwitchLanguage(const SystemLanguageExtend& language);

private:
    void LanguageChangeCallback() const;

    ListenerList<OnLangCallback> onLangCallbacks;
    ListenerList<OnTipsCallback> onTipsCallbacks;
    ListenerList<OnScannerCallback> onScannerCallbacks;
    ListenerList<OnReturnLogicCallback> onOnReturnLogics;
    ListenerList<OnLevelCompleteCallback> onLevelCompleteCallbacks;
    ListenerList<OnVideoCallback> onVideoListener;

    const Action hitsListener;
    const Action scannerListener;
    const Action langListener;
    bool hasVideo = false;
    float upTime = 0;
    float nextUp = pollSeconds;

    static constexpr float pollSeconds = 3;
};

// Runs the hub for as long as the menu has its panel of the cases.
class MainScript : public Component {
public:
    void Wake() override;
    void Update() override;
    void OnDestroy() override { GlobalManager::I().Destory(); }
};

} // namespace vistrel::cases

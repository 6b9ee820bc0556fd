#pragma once

#include "engine/scene/Scene.h"

namespace vistrel {

// A component of which the scene has one, reached as T::I(). When there is none, a node is made for it.
// A derived Wake calls this one.
//
// Whoever calls I() compiles the making of a T. For one that many files use, its header says `extern template class
// ZuSingleton<T>;` and its source file `template class ZuSingleton<T>;`.
template <class T> class ZuSingleton : public Component {
public:
    static T& I();

    // Null when there is none: for those who must not make one, such as code that runs while the game ends.
    static T* Find() { return instance.Get(); }

    void Wake() override { instance = static_cast<T*>(this); }

private:
    static inline Ref<T> instance;
};

template <class T> T& ZuSingleton<T>::I() {
    T* existing = Find();
    return existing ? *existing : Scene::Root().AddChild(TypeName(typeid(T))).template Add<T>();
}

} // namespace vistrel

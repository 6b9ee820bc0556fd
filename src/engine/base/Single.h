#pragma once

#include <memory>

namespace vistrel {

// The register of all single instances. The engine empties it when it goes, youngest first, so that a game can be
// built, dropped and built again in one process.
class Singles {
public:
    static void Add(void (*drop)());
    static void DropAll();
};

// Gives T one instance, reached as T::I(), made on first use and gone with the engine. All state that would otherwise
// be static lives in one of these. An interface names its usual body with a static MakeDefault(). Main thread only.
//
// Whoever calls I() compiles the making of a T. For one that many files use, its header says `extern template class
// Single<T>;` and its source file `template class Single<T>;`.
template <class T> class Single {
public:
    static T& I() {
        if (!instance)
            Make();
        return *instance;
    }

    static bool Exists() { return instance != nullptr; }

    // How tests put in their own clock, network or sound device.
    template <class U> static U& Replace(std::unique_ptr<U> replacement) {
        U* added = replacement.release();
        Put(added);
        return *added;
    }

private:
    static void Make();
    static void Put(T* added);
    static void Drop();

    static inline T* instance = nullptr;
};

template <class T> void Single<T>::Make() {
    if constexpr (requires { T::MakeDefault(); })
        Replace(T::MakeDefault());
    else
        Put(new T());
}

template <class T> void Single<T>::Put(T* added) {
    Drop();
    Singles::Add(&Drop);
    instance = added;
}

template <class T> void Single<T>::Drop() {
    delete instance;
    instance = nullptr;
}

} // namespace vistrel

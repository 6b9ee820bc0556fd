#pragma once

#include "engine/data/Record.h"

namespace vistrel {

// A shipped table by its resource path. One that is missing or broken is logged and reads as null.
Json ReadTableJson(std::string_view path);

// The table "Configs/" + name; empty when it is missing or broken.
template <class T> T ReadResourcesCfg(std::string_view name) {
    return FromJson<T>(ReadTableJson(Concat("Configs/", name)));
}

// Leaves a held table alone when it has not changed, so that the rows that were handed out stay valid.
template <class T> void RereadTable(std::string_view path, T& table) {
    T fresh = FromJson<T>(ReadTableJson(path));
    if (!SameRecord(fresh, table))
        table = std::move(fresh);
}

} // namespace vistrel

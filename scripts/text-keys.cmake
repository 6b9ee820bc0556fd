# cmake -DTABLES=FOLDER -DHEADER=FILE -P text-keys.cmake
# Writes a constant for every key of the text tables. A header that would stay the same is left alone.

file(GLOB tables ${TABLES}/*.csv)
foreach(table ${tables})
    file(READ ${table} rows)
    string(REGEX MATCHALL "\n[A-Za-z_][A-Za-z0-9_]*," starts "${rows}")
    string(REGEX REPLACE "[\n,]" "" starts "${starts}")
    list(APPEND keys ${starts})
endforeach()

foreach(key ${keys})
    string(APPEND constants "    static constexpr const char* ${key} = \"${key}\";\n")
    string(APPEND names "    Strings::${key},\n")
endforeach()

file(CONFIGURE OUTPUT ${HEADER} @ONLY CONTENT [[
#pragma once

// Generated from content/texts: the keys as constants, for code that wants the compiler to check one.

namespace vistrel::R {

struct Strings {
@constants@};

inline constexpr const char* allKeys[] = {
@names@};

} // namespace vistrel::R
]])

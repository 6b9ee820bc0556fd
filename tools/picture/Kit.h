#pragma once

#include "base/Files.h"
#include "base/Xml.h"

namespace vistrel::tools {

// Reads an SVG file and copies into it the pieces of other files that it refers to, as in
// href="../../kit/plants.svg#fern" or fill="url(light.svg#ball)". Their ids and classes get the file's name in front,
// like "_plants--fern", so nothing clashes. "plants.svg#" is the whole drawing; of a scene that is what is seen as it
// begins, and "05_circus.svg#ending" is what is seen in the end. Afterwards every reference is local; one that leads
// nowhere is a fault.
XmlNode ReadSvg(const fs::path& file);

// The files that an SVG file refers to, directly or through others, whether or not they exist.
std::vector<fs::path> ListKitFiles(const fs::path& file);

// The id in "url(#id)", "#id" or "id".
std::string ReferredId(std::string_view reference);

} // namespace vistrel::tools

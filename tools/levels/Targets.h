#pragma once

#include "base/Xml.h"

#include <vector>

namespace vistrel::tools {

// The targets of a level's source, from back to front: the drawn elements with an id outside the definitions.
// An id that only serves a <use> makes no target, nor does the id of a group around other targets. An emoji and what
// has a data-name, data-emoji or data-icon is a target even so.
std::vector<const XmlNode*> FindTargets(const XmlNode& root);

// Whether an element has a data-copy, a data-other or a data-other-ATTRIBUTE.
bool MarksDifference(const XmlNode& node);

// Edits the source of a pair of differences into one of its two copies.
enum class Copy { First, Second };
void SelectCopy(XmlNode& root, Copy copy);

} // namespace vistrel::tools

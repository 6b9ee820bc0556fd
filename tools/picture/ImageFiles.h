#pragma once

#include <string>

namespace vistrel::tools {

class Image;

// With straight alpha. Clear pixels beside an outline take its colour, so that filtering draws no dark fringe.
std::string EncodePng(const Image& image);

// The same, quick and large: for pictures that are read once and thrown away.
std::string EncodeDraftPng(const Image& image);

// For opaque pictures; the colour is kept at full resolution, since players zoom in.
std::string EncodeJpeg(const Image& image);

} // namespace vistrel::tools

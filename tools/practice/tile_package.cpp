/*
 * Reads the tiles of the installed Crossfire client and brings them into one palette. The
 * constructor loads the bundle and only notes where each picture's bytes lie; tile decodes,
 * mirrors and recolours a picture on its first use and keeps the result. The noted bytes are views
 * into content_, which must therefore stay unchanged.
 */
#include "tools/practice/tile_package.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <sstream>
#include <stdexcept>

#include "engine/graphics/png.h"
#include "engine/system/disk_folder.h"

namespace qn::art {
namespace {

constexpr const char* kBundle = "/usr/share/games/crossfire-client/crossfire.base";

Picture pictureOf(std::string_view png) {
  std::string reason;
  const auto read = readPng(png, &reason);
  if (!read) throw std::runtime_error("the bundle of tiles is damaged: " + reason);
  Picture picture(read->size.width, read->size.height);
  static_assert(sizeof(Color) == 4);
  std::memcpy(picture.pixels.data(), read->rgba.data(), read->rgba.size());
  return picture;
}

}  // namespace

TilePackage::TilePackage() {
  auto content = readWhole(kBundle);
  if (!content)
    throw std::runtime_error("the package crossfire-client-images is not installed: there is no " +
                             std::string(kBundle));
  content_ = *std::move(content);

  // Each picture follows a line "IMAGE <bytes> <path>".
  for (std::string_view rest = content_; !rest.empty();) {
    const std::size_t end = rest.find('\n');
    std::istringstream line{std::string(rest.substr(0, end))};
    std::string word, path;
    std::size_t size = 0;
    // The missing line end is tested first because the subtraction relies on a valid position. The
    // size must fit what is left, or remove_prefix would run past the end.
    if (end == rest.npos || !(line >> word >> size >> path) || size > rest.size() - end - 1)
      throw std::runtime_error("the bundle of tiles is damaged");
    // Only the last part of the path is kept, so a later picture with the same one replaces the
    // earlier.
    bytes_[path.substr(path.rfind('/') + 1)] = rest.substr(end + 1, size);
    rest.remove_prefix(end + 1 + size);
  }
}

std::string TilePackage::withPhase(const std::string& name) {
  return name.find('.') == name.npos ? name + ".111" : name;
}

const Picture& TilePackage::tile(const std::string& name) {
  const std::string full = withPhase(name);
  if (const auto known = tiles_.find(full); known != tiles_.end()) return known->second;
  const auto bytes = bytes_.find(full);
  if (bytes == bytes_.end()) throw std::runtime_error("there is no tile " + full);
  Picture picture = mirrored(pictureOf(bytes->second));
  picture.each([](int, int, Color& color) { color = inDaylight(color); });
  // References to elements of an unordered_map survive its growth, so callers may keep the result
  // while they ask for other tiles.
  return tiles_[full] = std::move(picture);
}

Color inDaylight(Color color) {
  const double light = luminance(color);
  // Strong colours lose more than weak ones, greens most.
  const int high = std::max({color.r, color.g, color.b}), low = std::min({color.r, color.g, color.b});
  const double saturation = high > 0 ? double(high - low) / high : 0;
  // Counts only green that exceeds both other channels: (40, 168, 40) gives 1, and with a
  // saturation of 0.76 the colour moves about a third of the way to gray.
  const double green = std::clamp((color.g - std::max(color.r, color.b)) / 128.0, 0.0, 1.0);
  const std::uint8_t gray = static_cast<std::uint8_t>(light * 255);
  Color out = mix(color, {gray, gray, gray, color.a}, saturation * (0.30 + 0.14 * green));
  out = mix(out, {140, 126, 62, out.a}, 0.30 * green);
  // The fourth power confines this to dark colours: black becomes (19, 15, 22), while at half
  // light the share is below 3 percent.
  out = mix(out, {46, 36, 52, out.a}, 0.42 * std::pow(1 - light, 4));
  return mix(out, {255, 238, 205, out.a}, 0.10 * light);
}

}  // namespace qn::art

/*
 * Reads and writes PNG files through libpng's simplified interface, with four bytes a pixel and no
 * padding between rows. Reading first judges the size in the header, so that a file which claims
 * huge sides is refused before memory for its pixels is taken. A refused file gives an empty
 * optional, a failed write an empty string.
 */
#include "engine/graphics/png.h"

#include <png.h>

#include <cstring>

namespace qn {

namespace {
constexpr int kLargestSide = 16384;
// The sides alone would allow 16384 * 16384, about 268 million pixels; this keeps the bytes of a
// picture to 256 million.
constexpr std::int64_t kMostPixels = 64'000'000;
}  // namespace

Picture Picture::part(const Rect& area) const {
  // The copying below checks no bounds, so it relies on this cut.
  const Rect cut = area.intersection({0, 0, size.width, size.height});
  Picture out{cut.size(), {}};
  out.rgba.reserve(static_cast<std::size_t>(cut.width) * cut.height * 4);
  for (int y = cut.y; y < cut.bottom(); ++y) {
    const auto* row = rgba.data() + (static_cast<std::size_t>(y) * size.width + cut.x) * 4;
    out.rgba.insert(out.rgba.end(), row, row + static_cast<std::size_t>(cut.width) * 4);
  }
  return out;
}

std::optional<Size> pngSize(std::string_view file) {
  constexpr std::string_view signature("\x89PNG\r\n\x1a\n", 8);
  // The signature takes 8 bytes, the chunk's length and name 4 each, width and height 4 each: 24
  // in all.
  if (file.size() < 24 || !file.starts_with(signature) || file.substr(12, 4) != "IHDR") return std::nullopt;
  const auto number = [&](std::size_t at) {
    std::int64_t value = 0;
    // The highest byte comes first: 0, 0, 1, 44 gives 256 + 44 = 300. Without the cast, bytes
    // above 127 could count as negative.
    for (std::size_t i = at; i < at + 4; ++i) value = value << 8 | static_cast<unsigned char>(file[i]);
    return value;
  };
  const std::int64_t width = number(16), height = number(20);
  if (width < 1 || height < 1 || width > kLargestSide || height > kLargestSide || width * height > kMostPixels)
    return std::nullopt;
  return Size{static_cast<int>(width), static_cast<int>(height)};
}

std::optional<Picture> readPng(std::string_view file, std::string* reason) {
  const auto fail = [&](const char* why) {
    if (reason) *reason = why;
    return std::nullopt;
  };
  const auto size = pngSize(file);
  if (!size) return fail("it is no PNG picture, or too large");
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return fail(image.message);
  // Set before PNG_IMAGE_SIZE, which works out the buffer's length from the format.
  image.format = PNG_FORMAT_RGBA;
  Picture picture{*size, std::vector<std::uint8_t>(PNG_IMAGE_SIZE(image))};
  if (!png_image_finish_read(&image, nullptr, picture.rgba.data(), 0, nullptr)) return fail(image.message);
  return picture;
}

std::string writePng(const Picture& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(picture.size.width);
  image.height = static_cast<png_uint_32>(picture.size.height);
  image.format = PNG_FORMAT_RGBA;
  // An upper bound; the write puts the true length here, and the string is then cut to it.
  png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(length, '\0');
  if (!png_image_write_to_memory(&image, file.data(), &length, 0, picture.rgba.data(), 0, nullptr)) return {};
  file.resize(length);
  return file;
}

}  // namespace qn

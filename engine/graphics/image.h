#pragma once

#include <string_view>

#include "engine/base/class.h"
#include "engine/base/geometry.h"

namespace qn {

/// Where pixels lie in the shared textures: a page and a rectangle of it, in texture pixels.
struct Region {
  std::uint16_t page = 0;
  std::uint16_t x = 0, y = 0, width = 0, height = 0;
};

/// A picture by its resource path. All sizes are in the units of layouts, also where a sharper form ("name@2x.png")
/// is drawn because the screen's scale asks for it. Several users of one path share one image.
class Image : public Counted {
 public:
  /// With or without ".png"; beside the calling module first, then from the root; also "/downloads/...". None when
  /// there is no such picture, which is reported once.
  static Ref<Image> load(std::string_view path);
  /// From pixels, four bytes each: for pictures that the program makes itself.
  static Ref<Image> fromPixels(Size size, const std::uint8_t* rgba, const std::string& name);

  const std::string& path() const { return path_; }
  Size size() const { return size_; }
  /// For the painter: the picture in the shared textures, loaded when first drawn.
  const Region& region() const;
  /// Texture pixels for each unit: 1, or 2 for a sharper form.
  int density() const { return density_; }

 private:
  friend class Images;
  std::string path_;
  Size size_;
  int density_ = 1;
  mutable Region region_;
};

}  // namespace qn

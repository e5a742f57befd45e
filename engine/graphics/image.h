#pragma once

#include <string>
#include <string_view>

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/graphics/quads.h"

namespace qn {

struct Picture;

/// A picture by its resource path. All sizes are in the units of layouts, also where a sharper form ("name@2x.png")
/// is drawn because the screen's scale asks for it. Several users of one path share one image.
///
/// Small pictures stay loaded once they were used; large ones end with their last user.
class Image : public RefCounted {
 public:
  /// With or without ".png"; beside the calling module first, then from the root; also "/downloads/...". None when
  /// there is no such picture, which is reported once.
  static Ref<Image> load(std::string_view path);
  /// From pixels, four bytes each: for pictures that the program makes itself.
  static Ref<Image> fromPixels(Size size, const std::uint8_t* rgba, const std::string& name);
  /// Reads every picture again from disk when it is next drawn. The window tells everybody to paint anew.
  static void reloadAll();
  /// The textures went with the window: pictures of files are read again when next drawn, others stay empty.
  static void loseTextures();
  /// A missing picture is reported once; from now on, once more.
  static void reportMissingAgain();
  /// Forgets the pictures that nobody uses.
  static void dropUnused();

  const std::string& path() const { return path_; }
  Size size() const { return size_; }
  /// For the painter: the picture in the shared textures, loaded when first drawn. Empty when its file is damaged.
  const Region& region() const;
  /// Texture pixels for each unit: 1, or 2 for a sharper form. Right once region() was asked for.
  int density() const { return density_; }

  ~Image() override;

 private:
  Image(std::string path, Size size);

  std::string path_;
  Size size_;
  bool fromFile_ = false;
  mutable bool loaded_ = false;
  mutable int density_ = 1;
  mutable Region region_;
};

}  // namespace qn

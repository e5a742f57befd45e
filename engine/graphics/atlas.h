#pragma once

#include <map>
#include <span>
#include <vector>

#include "engine/graphics/quads.h"

namespace qn {

/// Texture pages that many pictures share, so that what shows them is drawn in one batch. Pages are added when the
/// others are full; a picture too large for them has a texture of its own.
///
/// Pictures can be added before there is a window: they go to the graphics card with the next batch that is drawn.
/// The interface has one atlas, other views have theirs.
class Atlas {
 public:
  /// The interface's.
  static Atlas& shared();

  explicit Atlas(int pageSize = 1024);
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;

  /// Copies the pixels: red, green, blue and alpha, a byte each.
  Region add(Size size, const std::uint8_t* rgba);
  /// Frees its space. Quads that still refer to it may then show other pictures.
  void remove(const Region& region);
  /// Every region becomes invalid.
  void clear();
  /// Clears every atlas, after their textures were lost with the window.
  static void clearAll();
  /// Counts the calls of clear: holders of regions compare it to see whether theirs are still valid.
  int edition() const { return edition_; }
  /// Grows whenever a quad that was drawn before may show other pixels now.
  int revision() const { return revision_; }

  // For the renderer, with OpenGL at hand.

  /// A texture of its own, to be drawn into.
  Region addTarget(Size size);
  /// Sends what was added since the last time.
  void upload();
  static bool isOwnTexture(int page) { return page >= kOwn; }
  unsigned textureOf(int page) const;

  int pageCount() const { return static_cast<int>(pages_.size()); }
  /// Memory that its textures take on the graphics card.
  std::size_t bytes() const;

 private:
  static constexpr int kOwn = 0x8000;  // pages from here on are textures of their own

  struct Shelf {
    int y, height, x;
  };
  struct Page {
    std::vector<Shelf> shelves;
    int bottom = 0;
  };
  struct Own {
    unsigned texture = 0;
    Size size;
  };
  struct Pending {
    Region region;
    std::vector<std::uint8_t> pixels;
  };

  Region place(Size size);
  Region addOwn(Own own);
  void growTo(int layers);

  static std::vector<Atlas*>& all();

  int pageSize_;
  int edition_ = 0, revision_ = 0;
  int layers_ = 0;
  unsigned texture_ = 0;
  std::vector<Page> pages_;
  std::map<std::pair<int, int>, std::vector<Region>> free_;  // by width and height
  std::map<int, Own> own_;
  int nextOwn_ = kOwn;
  std::vector<Pending> pending_;
};

}  // namespace qn

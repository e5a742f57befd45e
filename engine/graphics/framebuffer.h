#pragma once

#include <memory>

#include "engine/graphics/tile_hashes.h"

namespace qn {

/// A picture that is drawn into: the window's, or the map before a shader changes it. Shown like any other picture, by
/// its region in the atlas that its quads use.
class Framebuffer {
 public:
  Framebuffer(Atlas& atlas, Size pixels);
  ~Framebuffer();
  Framebuffer(const Framebuffer&) = delete;
  Framebuffer& operator=(const Framebuffer&) = delete;

  /// Makes one in the shared atlas, unless the one that is there still serves.
  static void provide(std::unique_ptr<Framebuffer>& kept, Size pixels);
  /// The one that is the batch's texture, if any.
  static Framebuffer* shownBy(const DrawList::Batch& batch);

  Size size() const { return size_; }
  const Region& region() const { return region_; }
  /// Its texture was lost when the window closed.
  bool isLost() const { return atlas_.edition() != edition_; }
  /// Of what its pixels are now.
  const TileHashes& hashes() const { return hashes_; }

 private:
  friend class Renderer;

  Atlas& atlas_;
  int edition_;
  Size size_;
  Region region_;
  unsigned name_ = 0;
  DrawList list_;          // what it is to show
  bool isBehind_ = false;  // its pixels may differ from that
  TileHashes hashes_;
  int epoch_ = 0;  // of the renderer, when the hashes were made
};

}  // namespace qn

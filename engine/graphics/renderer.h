#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/graphics/framebuffer.h"
#include "engine/graphics/programs.h"

namespace qn {

/// Draws quads. Callers describe their whole picture, from clear() on; the renderer records it and, when the picture is
/// needed, redraws only the parts that differ from the last time (see TileHashes). There is one for each OpenGL
/// context.
class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;
  Renderer& operator=(const Renderer&) = delete;

  /// What is drawn from now on goes there: none for the window's picture, whose size is then given.
  void setTarget(Framebuffer* target, Size windowPixels = {});
  Size targetSize() const { return target_ ? target_->size() : Size(); }
  /// To show the target in another.
  Region targetRegion() const { return target_ ? target_->region() : Region(); }
  void clear(Color color);
  /// What is drawn from now on multiplies the colours that are there, as light does, instead of covering them.
  void setMultiplying(bool on) { isMultiplying_ = on; }
  /// `scale`: target pixels for each unit. A framebuffer among the pictures is shown as it is at the frame's end.
  void draw(std::span<const Vertex> quads, Atlas& atlas, float scale);

  /// Brings the target's pixels up to date.
  void finish();
  /// Puts the finished target into the window, to be shown with the next swap; false when it is what was there.
  /// `isIntact`: the window has not been resized or covered since the last time.
  bool copyToWindow(bool isIntact);
  /// The target's pixels, four bytes each, from the top.
  std::vector<std::uint8_t> read(const Rect& part);
  /// Everything is drawn whole the next time.
  void forgetPictures() { ++epoch_; }

  /// What has gone to the graphics card so far.
  struct Totals {
    std::int64_t calls = 0, pixels = 0;
  };
  const Totals& totals() const { return totals_; }

 private:
  /// Quads of one batch within one damaged rectangle.
  struct Call {
    const DrawList::Batch* batch;
    Programs::Need need;
    Rect clip;
    std::size_t first, end;  // vertices of chosen_
  };

  void update(Framebuffer& picture, std::int64_t time);
  void chooseQuads(const Framebuffer& picture, std::span<const Rect> damage);
  void redraw(const Framebuffer& picture, std::span<const Rect> damage, std::int64_t time);
  void sendChosen();

  Programs programs_;
  unsigned vertexArray_ = 0, vertices_ = 0, indices_ = 0;
  std::size_t indexedQuads_ = 0;
  std::unique_ptr<Framebuffer> window_;
  Framebuffer* target_ = nullptr;
  bool isMultiplying_ = false;
  int epoch_ = 0;
  TileHashes copied_;         // of what the window has
  bool keepsWindow_ = false;  // its buffer is the same after a swap
  Totals totals_;

  // Members only to reuse their memory.
  TileHashes hashes_;
  Quads chosen_;
  std::vector<Call> calls_;
};

/// For a photograph: while one exists, pictures are really drawn, also in a test (see DrawingDryRun).
class RealDrawing {
 public:
  explicit RealDrawing(Renderer& renderer);
  ~RealDrawing();
  RealDrawing(const RealDrawing&) = delete;

 private:
  bool wasDry_;
};

}  // namespace qn

/*
 * Keeps pictures up to date by redrawing only where they changed. Between setTarget() and
 * finish(), clear() and draw() merely describe the target in its list. finish() then compares
 * hashes of that list with those of the last time, collects the quads that touch the damage and
 * draws them, clipped to it. The window's picture is a framebuffer too, and copyToWindow() brings
 * it to the screen after finish(). The chosen quads, the calls and one set of hashes are members
 * that every update overwrites, so they hold nothing between updates.
 */
#include "engine/graphics/renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>

#include "engine/base/clock.h"
#include "engine/base/foreign_time.h"
#include "engine/graphics/drawing_dry_run.h"
#include "engine/graphics/painter.h"

namespace qn {

namespace {

/// Rect::intersects, for loops over thousands.
bool touch(const Rect& a, const Rect& b) {
  // Rectangles that only share an edge do not touch: with one ending at 10 and the other beginning
  // there, 10 < 10 is false.
  return a.x < b.right() && b.x < a.right() && a.y < b.bottom() && b.y < a.bottom();
}

/// Many pieces are cleared faster by quads, in one call.
bool isGroundPainted(Color ground, std::span<const Rect> damage) { return ground.a == 255 && damage.size() > 1; }

/// These vertices of those that were sent.
void drawSent(std::size_t first, std::size_t end) {
  // Both ends are vertex numbers and multiples of four. Six indices of four bytes serve a quad, so
  // vertex 8 starts at index 12, byte 48.
  glDrawElements(GL_TRIANGLES, static_cast<int>((end - first) / 4 * 6), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(first / 4 * 6 * sizeof(std::uint32_t)));
}

}  // namespace

Renderer::Renderer() {
  glGenVertexArrays(1, &vertexArray_);
  glGenBuffers(1, &vertices_);
  glGenBuffers(1, &indices_);
  // Stays bound, as do both buffers: sendChosen() and drawSent() bind nothing themselves and rely
  // on it.
  glBindVertexArray(vertexArray_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  constexpr int stride = sizeof(Vertex);
  const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 2, GL_FLOAT, false, stride, at(offsetof(Vertex, x)));
  glVertexAttribPointer(1, 2, GL_FLOAT, false, stride, at(offsetof(Vertex, u)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_SHORT, false, stride, at(offsetof(Vertex, left)));
  glVertexAttribIPointer(3, 1, GL_UNSIGNED_SHORT, stride, at(offsetof(Vertex, page)));
  glVertexAttribIPointer(4, 1, GL_UNSIGNED_BYTE, stride, at(offsetof(Vertex, flags)));
  glVertexAttribPointer(5, 4, GL_UNSIGNED_BYTE, true, stride, at(offsetof(Vertex, color)));
  for (unsigned i = 0; i < 6; ++i) glEnableVertexAttribArray(i);
  glEnable(GL_BLEND);
  // This driver has one buffer for a window, and a swap copies it to the display.
  const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  // Where this holds, copyToWindow() replaces only the damaged pieces and leaves the rest of the
  // window as it was.
  keepsWindow_ = name && std::string_view(name).starts_with("llvmpipe");
}

Renderer::~Renderer() {
  glDeleteBuffers(1, &indices_);
  glDeleteBuffers(1, &vertices_);
  glDeleteVertexArrays(1, &vertexArray_);
}

// Switches the dry run off and remembers how it was. One inside another finds it off already, so
// it forgets nothing and leaves it off at its end.
RealDrawing::RealDrawing(Renderer& renderer) : wasDry_(std::exchange(DrawingDryRun::isOn, false)) {
  if (wasDry_) renderer.forgetPictures();  // their pixels do not match their hashes
}

RealDrawing::~RealDrawing() { DrawingDryRun::isOn = wasDry_; }

// Describing

void Renderer::setTarget(Framebuffer* target, Size windowPixels) {
  // Without a target, drawing goes to the window's own framebuffer. Sides of 0 become 1, so that
  // it has at least one pixel.
  if (!target) Framebuffer::provide(window_, {std::max(windowPixels.width, 1), std::max(windowPixels.height, 1)});
  target_ = target ? target : window_.get();
}

void Renderer::clear(Color color) {
  if (!target_) return;
  target_->list_.restart(color);
  // Says only that the description may have changed; update() finds out whether any pixel does.
  target_->isBehind_ = true;
}

void Renderer::draw(std::span<const Vertex> quads, Atlas& atlas, float scale) {
  if (quads.empty() || !target_) return;
  // The window's picture is described anew for a photograph; others may be kept until then.
  const bool isUnused = target_ == window_.get() && DrawingDryRun::isOn && !DrawingDryRun::findsDamage;
  if (!isUnused) target_->list_.add(quads, atlas, scale, isMultiplying_, target_->size());
  target_->isBehind_ = true;
  ForeignTime measured;
  // The quads are drawn later, in update(), and their pictures have to be in the texture by then.
  atlas.upload();
}

// Drawing

void Renderer::finish() {
  if (target_) update(*target_, clockMillis());
}

void Renderer::update(Framebuffer& picture, std::int64_t time) {
  // Pixels from another epoch no longer count: without hashes to compare with, the picture is
  // drawn anew, and the flag keeps the next line from skipping it.
  if (std::exchange(picture.epoch_, epoch_) != epoch_) picture.hashes_ = {}, picture.isBehind_ = true;
  // Cleared before the recursion below, so that pictures which show each other in a circle come to
  // an end here.
  if (!std::exchange(picture.isBehind_, false)) return;
  // Pictures shown inside this one come first, since its own quads take pixels from them.
  for (const DrawList::Batch& batch : picture.list_.batches)
    if (Framebuffer* shown = Framebuffer::shownBy(batch)) update(*shown, time);

  hashes_.compute(picture.list_, picture.size(), time);
  const std::vector<Rect> damage = hashes_.damageSince(picture.hashes_);
  if (damage.empty()) return;
  // Only after the comparison. The old hashes become the scratch space of the next update. A dry
  // run gets here too, though it draws nothing, which is why RealDrawing has the pictures
  // forgotten.
  std::swap(picture.hashes_, hashes_);
  chooseQuads(picture, damage);
  if (!DrawingDryRun::isOn) redraw(picture, damage, time);
}

void Renderer::chooseQuads(const Framebuffer& picture, std::span<const Rect> damage) {
  chosen_.clear();
  calls_.clear();
  Rect around;
  for (const Rect& rect : damage) around = around.united(rect);
  if (isGroundPainted(picture.list_.ground, damage)) {
    // Static, because calls_ keeps its address after this function has returned.
    static const DrawList::Batch plain;
    for (const Rect& rect : damage) Painter(chosen_).fill(rect, picture.list_.ground);
    // One call for all pieces: the clip spans the gaps between them as well, but the quads
    // themselves leave those alone.
    calls_.push_back({&plain, Programs::Need::Colors, around, 0, chosen_.size()});
  }

  std::vector<std::pair<const Vertex*, Rect>> near;
  // The rectangles do not overlap, so each batch can be drawn in all of them before the next one begins.
  for (const DrawList::Batch& batch : picture.list_.batches) {
    // Without a texture only the plain quads of the batch can be drawn; the others are left out.
    const bool isRemoved = batch.page >= 0 && !batch.atlas->textureOf(batch.page);
    near.clear();
    for (std::size_t at = batch.first; at < batch.end; at += 4) {
      const Vertex* quad = &picture.list_.quads[at];
      if (isRemoved && !(quad->flags & Vertex::Plain)) continue;
      // A first sieve against the rectangle around all damage, so that the loop for each piece has
      // fewer quads to test.
      if (const Rect& area = picture.list_.areas[at / 4]; touch(area, around)) near.emplace_back(quad, area);
    }
    for (const Rect& rect : damage) {
      Call call{&batch, Programs::Need::Colors, rect, chosen_.size()};
      for (const auto& [quad, area] : near) {
        if (!touch(area, rect)) continue;
        // A quad that touches two pieces is copied twice, and each call's clip shows only its own
        // share of it.
        chosen_.insert(chosen_.end(), quad, quad + 4);
        // Relies on the order of Need, from cheapest to richest: a single letter raises the whole
        // call to Everything.
        call.need = std::max(call.need, Programs::needOf(quad, batch.scale));
      }
      call.end = chosen_.size();
      if (call.end > call.first) calls_.push_back(call);
    }
  }
}

void Renderer::redraw(const Framebuffer& picture, std::span<const Rect> damage, std::int64_t time) {
  ForeignTime measured;
  const auto clipTo = [](const Rect& rect) { glScissor(rect.x, rect.y, rect.width, rect.height); };
  glBindFramebuffer(GL_FRAMEBUFFER, picture.name_);
  glViewport(0, 0, picture.size().width, picture.size().height);
  glEnable(GL_SCISSOR_TEST);
  for (const Rect& rect : damage) totals_.pixels += rect.width * rect.height;
  // A translucent ground cannot be painted by quads, as the old pixels would shine through, while
  // glClear replaces them. The colour is multiplied by its alpha first: white at alpha 51 clears
  // to 0.2 in all four channels.
  if (const Color ground = picture.list_.ground; !isGroundPainted(ground, damage)) {
    const float alpha = ground.a / 255.f;
    glClearColor(ground.r / 255.f * alpha, ground.g / 255.f * alpha, ground.b / 255.f * alpha, alpha);
    for (const Rect& rect : damage) {
      clipTo(rect);
      glClear(GL_COLOR_BUFFER_BIT);
    }
  }

  sendChosen();
  const Call* before = nullptr;
  for (const Call& call : calls_) {
    // Calls of one batch follow each other, one for each piece, so the state is often still right;
    // the variant may differ between them, though.
    if (!before || before->batch != call.batch || before->need != call.need)
      programs_.use(*call.batch, call.need, picture.size(), time);
    before = &call;
    clipTo(call.clip);
    drawSent(call.first, call.end);
    ++totals_.calls;
  }
  // Left on, it would also cut the blits and quads of copyToWindow().
  glDisable(GL_SCISSOR_TEST);
}

void Renderer::sendChosen() {
  // A whole new store each time, so that the driver need not wait for draws that still read the
  // last one.
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(chosen_.size() * sizeof(Vertex)), chosen_.data(),
               GL_STREAM_DRAW);
  const std::size_t quads = chosen_.size() / 4;
  // The indices are the same for any quads, so they are sent again only when there are too few.
  // Their number at least doubles: 101 quads after 100 make room for 200.
  if (quads <= indexedQuads_) return;
  indexedQuads_ = std::max(quads, indexedQuads_ * 2);
  std::vector<std::uint32_t> indices;
  indices.reserve(indexedQuads_ * 6);
  for (std::uint32_t first = 0; first < indexedQuads_ * 4; first += 4)
    for (std::uint32_t corner : {0, 1, 2, 2, 3, 0}) indices.push_back(first + corner);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
}

// The result

bool Renderer::copyToWindow(bool isIntact) {
  const Size size = targetSize();
  // For a window that lost its content, the comparison is with empty hashes. The hashes are those
  // of the last update, so finish() has to come first.
  std::vector<Rect> damage = target_->hashes_.damageSince(isIntact ? copied_ : TileHashes());
  if (damage.empty()) return false;
  if (!keepsWindow_) damage = {{0, 0, size.width, size.height}};
  copied_ = target_->hashes_;

  ForeignTime measured;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target_->name_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  // A blit is cheaper for each pixel, and quads for each piece. A window's first row is its lowest.
  constexpr int kWorthABlit = 100 * 100;
  chosen_.clear();
  Painter painter(chosen_);
  painter.setSmooth(false);
  for (const Rect& rect : damage) {
    if (rect.width * rect.height >= kWorthABlit) {
      // The heights are given in reverse, which turns the piece over: in a window 600 high, rows
      // 10 to 60 go to 590 down to 540.
      glBlitFramebuffer(rect.x, rect.y, rect.right(), rect.bottom(), rect.x, size.height - rect.y, rect.right(),
                        size.height - rect.bottom(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
    } else {
      painter.setClip(rect);
      // The whole picture is painted each time, and the clip cuts it to the piece along with its
      // texture coordinates.
      painter.region(target_->region(), {0, 0, size.width, size.height});
    }
  }
  if (chosen_.empty()) return true;
  // The vertex program does not turn heights over, so it is done here; the texture coordinates
  // stay as they are.
  for (Vertex& vertex : chosen_) vertex.y = static_cast<float>(size.height) - vertex.y;
  glViewport(0, 0, size.width, size.height);
  sendChosen();
  programs_.use({.atlas = &target_->atlas_, .page = target_->region().page}, Programs::Need::Pictures, size, 0);
  drawSent(0, chosen_.size());
  return true;
}

std::vector<std::uint8_t> Renderer::read(const Rect& part) {
  const Rect area = part.intersection({0, 0, targetSize().width, targetSize().height});
  if (area.isEmpty()) return {};
  // Draws what was only described so far. It precedes the binding below, as redraw() binds
  // framebuffers of its own.
  finish();
  ForeignTime measured;
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(area.width) * area.height * 4);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target_->name_);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  // The first row read is the picture's top one, since it was drawn with y 0 there. Rows of
  // four-byte pixels always fit the alignment of 4, so no padding comes between them.
  glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace qn

/*
 * Packs pictures into shelves on the pages of one texture array, and gives large ones textures of
 * their own, whose page numbers start at kOwn. Mostly, adding only reserves a region and queues a
 * premultiplied copy of the pixels; upload later makes the array large enough and sends the queue,
 * for which a context must be current. A removed rectangle goes to a free list and serves the next
 * picture of exactly its size. The edition tells holders that their regions are gone, the revision
 * that drawn quads may look different.
 */
#include "engine/graphics/atlas.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/base/foreign_time.h"

namespace qn {

namespace {

// Colours are kept multiplied by their alpha: only so do soft edges stay clean when a picture is scaled.
std::vector<std::uint8_t> premultiplied(const std::uint8_t* rgba, std::size_t count) {
  // Adding 127 before the division rounds to the nearest value: 200 at alpha 128 gives (25600 +
  // 127) / 255 = 100.
  std::vector<std::uint8_t> out(rgba, rgba + count * 4);
  for (std::size_t i = 0; i < out.size(); i += 4) {
    const int alpha = out[i + 3];
    if (alpha == 255) continue;
    for (std::size_t c = i; c < i + 3; ++c) out[c] = static_cast<std::uint8_t>((out[c] * alpha + 127) / 255);
  }
  return out;
}

// ANDs the alpha bytes together: the result stays 255 only if each of them has all its bits set.
bool isOpaque(const std::uint8_t* rgba, std::size_t count) {
  std::uint8_t least = 255;
  for (std::size_t i = 0; i < count; ++i) least &= rgba[i * 4 + 3];
  return least == 255;
}

// Leaves the new texture bound, which growTo relies on when it copies into it. Without pixels the
// storage is reserved but its contents are undefined.
unsigned newTexture(Size size, int layers, const std::uint8_t* pixels = nullptr) {
  unsigned texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, size.width, size.height, layers, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return texture;
}

}  // namespace

// Never deleted, so no destructor calls OpenGL at the program's end, when the context may be gone.
Atlas& Atlas::shared() {
  static auto* atlas = new Atlas;
  return *atlas;
}

std::vector<Atlas*>& Atlas::all() {
  static auto* all = new std::vector<Atlas*>;
  return *all;
}

Atlas::Atlas(int pageSize) : pageSize_(pageSize) { all().push_back(this); }

// Needs the context if textures were made, since clear deletes them.
Atlas::~Atlas() {
  clear();
  std::erase(all(), this);
}

void Atlas::clearAll() {
  for (Atlas* atlas : all()) atlas->clear();
}

// The size must fit a page, as add makes sure; otherwise the loop would open shelves without end.
// A second round at most is needed, because a shelf opened for this size passes the test: height
// 21 opens one of 24 and accepts up to 21 * 5 / 4 + 4 = 30.
Region Atlas::place(Size size) {
  if (auto free = free_.find({size.width, size.height}); free != free_.end() && !free->second.empty()) {
    Region region = free->second.back();
    free->second.pop_back();
    // Quads drawn earlier may still point at this rectangle, which is about to get other pixels.
    // Fresh room on a shelf needs no such notice.
    ++revision_;
    return region;
  }
  // The lowest shelf that fits without wasting much; else a new one.
  for (;;) {
    Shelf* best = nullptr;
    std::size_t bestPage = 0;
    for (std::size_t i = 0; i < pages_.size(); ++i)
      for (Shelf& shelf : pages_[i].shelves)
        if (shelf.height >= size.height && shelf.height <= size.height * 5 / 4 + 4 &&
            pageSize_ - shelf.x >= size.width && (!best || shelf.height < best->height)) {
          best = &shelf;
          bestPage = i;
        }
    if (best) {
      const Region region{static_cast<std::uint16_t>(bestPage), static_cast<std::uint16_t>(best->x),
                          static_cast<std::uint16_t>(best->y), static_cast<std::uint16_t>(size.width),
                          static_cast<std::uint16_t>(size.height)};
      best->x += size.width;
      return region;
    }
    // Rounded up to a multiple of 4, so that pictures of nearly the same height share a shelf; the
    // cap keeps it within the page.
    const int height = std::min((size.height + 3) / 4 * 4, pageSize_);
    auto page = std::ranges::find_if(pages_, [&](const Page& p) { return pageSize_ - p.bottom >= height; });
    if (page == pages_.end()) page = pages_.insert(page, Page());
    page->shelves.push_back({page->bottom, height, 0});
    page->bottom += height;
  }
}

Region Atlas::add(Size size, const std::uint8_t* rgba) {
  // Regions hold 16-bit numbers, so a longer side would be cut off.
  if (size.isEmpty() || size.width > 0xFFFF || size.height > 0xFFFF) return {};
  const std::size_t count = static_cast<std::size_t>(size.width) * size.height;
  Region region;
  // More than a quarter of a page counts as large: with pages of 1024, 512 x 512 is still shared
  // and 1024 x 257 is not. The product comes last, when both sides are known to be within a page,
  // so it stays small.
  if (size.width > pageSize_ || size.height > pageSize_ || size.width * size.height > pageSize_ * pageSize_ / 4) {
    if (SDL_GL_GetCurrentContext() && isOpaque(rgba, count)) {  // megabytes that need no copy
      ForeignTime measured;
      return addOwn({newTexture(size, 1, rgba), size});
    }
    // Texture 0 stands for one still to be made: upload creates it when it reaches the queued
    // pixels.
    region = addOwn({0, size});
  } else {
    region = place(size);
  }
  pending_.push_back({region, premultiplied(rgba, count)});
  return region;
}

// To be called once for each region: a second call would list the same rectangle twice, and two
// pictures would then share it.
void Atlas::remove(const Region& region) {
  if (region.isEmpty()) return;
  // A queued picture must go along with its region, since upload looks up textures of their own
  // with at, which throws for a missing number.
  std::erase_if(pending_, [&](const Pending& p) {
    return p.region.page == region.page && p.region.x == region.x && p.region.y == region.y;
  });
  if (!isOwnTexture(region.page)) {
    free_[{region.width, region.height}].push_back(region);
  } else if (auto own = own_.extract(region.page); !own.empty() && own.mapped().texture) {
    glDeleteTextures(1, &own.mapped().texture);
    ++revision_;
  }
}

// Numbers run from 0x8000 to 0xFFFF and then start over, skipping those in use. At least one must
// be free for the search to end.
Region Atlas::addOwn(Own own) {
  while (own_.contains(nextOwn_)) nextOwn_ = nextOwn_ == 0xFFFF ? kOwn : nextOwn_ + 1;
  const Region region{static_cast<std::uint16_t>(nextOwn_), 0, 0, static_cast<std::uint16_t>(own.size.width),
                      static_cast<std::uint16_t>(own.size.height)};
  own_[nextOwn_] = own;
  // A number is used again as late as possible: quads of yesterday may still name it.
  nextOwn_ = nextOwn_ == 0xFFFF ? kOwn : nextOwn_ + 1;
  return region;
}

// Makes the texture at once, so a context must be current. Nothing is queued, and the contents are
// undefined until something is drawn.
Region Atlas::addTarget(Size size) { return addOwn({newTexture(size, 1), size}); }

void Atlas::clear() {
  for (auto& [page, own] : own_)
    if (own.texture) glDeleteTextures(1, &own.texture);
  if (texture_) glDeleteTextures(1, &texture_);
  // nextOwn_ is not reset with the rest, so numbers given out before the clearing still come back
  // late.
  own_.clear();
  pages_.clear();
  free_.clear();
  pending_.clear();
  texture_ = 0;
  layers_ = 0;
  ++edition_;
  ++revision_;
}

// Expects more layers than there are now. Layers beyond the old ones stay undefined until upload
// fills them.
void Atlas::growTo(int layers) {
  const unsigned before = texture_;
  texture_ = newTexture({pageSize_, pageSize_}, layers);
  if (before) {
    // A texture array cannot grow: the pages move to a new one, inside the graphics card.
    int target = 0;
    unsigned source = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &target);
    glGenFramebuffers(1, &source);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    for (int layer = 0; layer < layers_; ++layer) {
      glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, before, 0, layer);
      glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, pageSize_, pageSize_);
    }
    // The caller's read framebuffer is put back, as drawing code may depend on it.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(target));
    glDeleteFramebuffers(1, &source);
    glDeleteTextures(1, &before);
  }
  layers_ = layers;
}

void Atlas::upload() {
  if (pending_.empty()) return;
  // Grows by half at least, so that the copying does not recur with each new page: 4 layers and 5
  // pages give 6 layers, while 1 layer and 2 pages give 2.
  if (pageCount() > layers_) growTo(std::max(pageCount(), layers_ * 3 / 2));
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  for (const auto& [region, pixels] : pending_) {
    if (isOwnTexture(region.page)) {
      Own& own = own_.at(region.page);
      if (!own.texture) own.texture = newTexture(own.size, 1);
      glBindTexture(GL_TEXTURE_2D_ARRAY, own.texture);
    } else {
      glBindTexture(GL_TEXTURE_2D_ARRAY, texture_);
    }
    // A texture of its own has a single layer, 0; for shared pages the page number is the layer.
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, region.x, region.y, isOwnTexture(region.page) ? 0 : region.page,
                    region.width, region.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  }
  // Swapping with an empty vector gives the memory back, which clear would keep reserved.
  std::vector<Pending>().swap(pending_);
}

// Gives 0 for a number that was removed, or whose pixels still wait for upload.
unsigned Atlas::textureOf(int page) const {
  if (!isOwnTexture(page)) return texture_;
  auto own = own_.find(page);
  return own == own_.end() ? 0 : own->second.texture;
}

std::size_t Atlas::bytes() const {
  std::size_t pixels = static_cast<std::size_t>(layers_) * pageSize_ * pageSize_;
  for (const auto& [page, own] : own_) pixels += static_cast<std::size_t>(own.size.width) * own.size.height;
  return pixels * 4;
}

}  // namespace qn

/*
 * Keeps pictures that OpenGL can draw into, each a region of an atlas with a framebuffer name on
 * its texture, and lists the living ones so that shownBy() can find the one behind a batch.
 */
#include "engine/graphics/framebuffer.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/base/foreign_time.h"

namespace qn {

namespace {

std::vector<Framebuffer*>& all() {
  static auto* all = new std::vector<Framebuffer*>;
  return *all;
}

}  // namespace

Framebuffer::Framebuffer(Atlas& atlas, Size pixels) : atlas_(atlas), edition_(atlas.edition()), size_(pixels) {
  ForeignTime measured;
  region_ = atlas.addTarget(pixels);
  glGenFramebuffers(1, &name_);
  glBindFramebuffer(GL_FRAMEBUFFER, name_);
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, atlas.textureOf(region_.page), 0, 0);
  all().push_back(this);
}

Framebuffer::~Framebuffer() {
  std::erase(all(), this);
  // After a loss the region and the name are of an earlier edition, so they are not given back.
  if (isLost()) return;
  atlas_.remove(region_);
  glDeleteFramebuffers(1, &name_);
}

void Framebuffer::provide(std::unique_ptr<Framebuffer>& kept, Size pixels) {
  if (!kept || kept->isLost() || kept->size() != pixels) kept = std::make_unique<Framebuffer>(Atlas::shared(), pixels);
}

Framebuffer* Framebuffer::shownBy(const DrawList::Batch& batch) {
  if (!Atlas::isOwnTexture(batch.page)) return nullptr;
  // Page numbers only mean something within one atlas and edition, so both are checked.
  const auto found = std::ranges::find_if(all(), [&](const Framebuffer* one) {
    return &one->atlas_ == batch.atlas && one->region_.page == batch.page && !one->isLost();
  });
  return found == all().end() ? nullptr : *found;
}

}  // namespace qn

/*
 * Chooses the mouse cursor from a stack of names, a system cursor that overrides it, and a switch
 * that allows system cursors alone. Each change ends in show, which stops the running animation
 * and decides anew. Pictures are read when a cursor is first shown, cut into frames and kept until
 * a reload or rescale; moving cursors go from frame to frame by scheduled events.
 */
#include "engine/graphics/cursors.h"

#include <SDL.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/graphics/png.h"
#include "engine/graphics/scale.h"
#include "engine/system/files.h"
#include "engine/system/markup.h"

namespace qn {

namespace {

SDL_SystemCursor systemCursorOf(const std::string& name) {
  if (name == "hand") return SDL_SYSTEM_CURSOR_HAND;
  if (name == "cross") return SDL_SYSTEM_CURSOR_CROSSHAIR;
  if (name == "vertical") return SDL_SYSTEM_CURSOR_SIZENS;
  if (name == "horizontal") return SDL_SYSTEM_CURSOR_SIZEWE;
  return SDL_SYSTEM_CURSOR_ARROW;
}

}  // namespace

Cursors::~Cursors() {
  for (auto& [name, definition] : definitions_)
    for (SDL_Cursor* cursor : definition.made) SDL_FreeCursor(cursor);
  for (auto& [name, cursor] : system_) SDL_FreeCursor(cursor);
}

void Cursors::load(const std::string& path) {
  const auto content = Files::the().read(path);
  if (!content) return warning("no cursors: {} cannot be read", path);
  for (const MarkupNode& node : parseMarkup(*content).children) {
    if (node.isProperty || !node.tag.starts_with("cursor ")) continue;
    const auto text = [&](const char* name) {
      const MarkupNode* property = node.property(name);
      return property ? std::string(trim(property->value)) : std::string();
    };
    const auto number = [&](const char* name, int otherwise, int most) {
      // Missing or unreadable numbers take the default, others are clamped: 0 frames become 1, and
      // 100 become 64. At least one frame also keeps the division in make valid.
      return static_cast<int>(std::clamp(toNumber(text(name)).value_or(otherwise), 1.0, static_cast<double>(most)));
    };
    Definition& definition = definitions_[std::string(trim(std::string_view(node.tag).substr(7)))];
    // A name defined again replaces the old definition, whose cursors must be freed first.
    for (SDL_Cursor* cursor : definition.made) SDL_FreeCursor(cursor);
    definition = {text("image"), Point::parse(text("hot-spot")), number("frames", 1, 64), number("delay", 100, 60'000)};
  }
  show();
}

void Cursors::make(Definition& definition) {
  if (!definition.made.empty()) return;
  // This null entry stays if the picture fails, so the warning comes once and not at each show. It
  // also gives showFrame an entry to look at.
  definition.made.push_back(nullptr);  // tried
  const std::string path = Files::the().resolve(definition.image, ".png");
  std::optional<std::string> file;
  int density = 1;
  // On a dense screen the picture with "@2x" in its name is preferred, and the ordinary one serves
  // if that cannot be read.
  if (screenScale() > 1 && path.ends_with(".png"))
    if ((file = Files::the().read(path.substr(0, path.size() - 4) + "@2x.png"))) density = 2;
  if (!file && !path.empty()) file = Files::the().read(path);
  std::string why = "there is no such picture";
  const auto strip = file ? readPng(*file, &why) : std::nullopt;
  if (!strip) return warning("no cursor from {}: {}", definition.image, why);

  definition.made.clear();
  // Frames lie side by side: a strip 128 wide with 4 frames gives 32 for each.
  const int width = strip->size.width / definition.frames;
  for (int i = 0; i < definition.frames; ++i) {
    Picture frame = strip->part({i * width, 0, width, strip->size.height});
    // The surface uses the frame's pixels without copying them, so the frame must live until the
    // surface is freed.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(frame.rgba.data(), frame.size.width, frame.size.height,
                                                              32, frame.size.width * 4, SDL_PIXELFORMAT_RGBA32);
    // The hot spot is written for the ordinary picture: 3 3 becomes 6 6 at double density.
    // Clamping keeps it inside the frame, as SDL demands.
    definition.made.push_back(
        surface ? SDL_CreateColorCursor(surface, std::clamp(definition.hotSpot.x * density, 0, frame.size.width - 1),
                                        std::clamp(definition.hotSpot.y * density, 0, frame.size.height - 1))
                : nullptr);
    SDL_FreeSurface(surface);
  }
}

void Cursors::push(const std::string& name) {
  stack_.push_back(name);
  show();
}

void Cursors::pop(const std::string& name) {
  if (stack_.empty()) return;
  // Searches from the bottom, so of equal names the lowest goes first.
  auto found = name.empty() ? std::prev(stack_.end()) : std::ranges::find(stack_, name);
  if (found == stack_.end()) return;
  stack_.erase(found);
  show();
}

void Cursors::setSystem(const std::string& name) {
  systemName_ = name;
  show();
}

void Cursors::useSystem(bool on) {
  onlySystem_ = on;
  show();
}

// Emptying the lists also lets pictures that failed be tried again.
void Cursors::rescale() {
  for (auto& [name, definition] : definitions_) {
    for (SDL_Cursor* cursor : definition.made) SDL_FreeCursor(cursor);
    definition.made.clear();
  }
  show();
}

void Cursors::show() {
  if (animation_) animation_->cancel();
  auto own = stack_.empty() ? definitions_.end() : definitions_.find(stack_.back());
  if (!systemName_.empty() || onlySystem_ || own == definitions_.end()) {
    // System cursors are made once for each name and kept. The empty name gives the arrow, which
    // also serves names without a definition.
    SDL_Cursor*& cursor = system_[systemName_];
    if (!cursor) cursor = SDL_CreateSystemCursor(systemCursorOf(systemName_));
    if (cursor) SDL_SetCursor(cursor);
    return;
  }
  make(own->second);
  showFrame(0);
}

// Needs a defined name on top of the stack and its frames made. show sees to both, and as it
// cancels the scheduled event at each change, a later frame finds them too.
void Cursors::showFrame(std::size_t frame) {
  const Definition& definition = definitions_[stack_.back()];
  // A frame that could not be made leaves the previous cursor in place.
  if (definition.made[frame]) SDL_SetCursor(definition.made[frame]);
  if (definition.made.size() > 1)
    animation_ = scheduleEvent(
        this, [this, next = (frame + 1) % definition.made.size()] { showFrame(next); }, definition.delay);
}

}  // namespace qn

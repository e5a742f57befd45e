/*
 * Stores the shaders in a vector whose index is the number that quads carry. Entry 0 paints
 * plainly and stays for good, so 0 also serves as "not found". Versions keep counting through
 * clear(), so a number given out again has a new version.
 */
#include "engine/graphics/shaders.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/system/files.h"

namespace qn {

Shaders::Shaders() : shaders_{{"", "vec4 paint() { return picture(); }"}} {}

Shaders& Shaders::the() {
  static auto* shaders = new Shaders;
  return *shaders;
}

void Shaders::add(const std::string& name, std::string code) {
  if (name.empty()) return;
  std::uint8_t number = numberOf(name);
  if (!number) {
    // Numbers have eight bits, so 255 is the last one.
    if (shaders_.size() > 255) return warning("there are too many shaders for {}", name);
    number = static_cast<std::uint8_t>(shaders_.size());
    shaders_.emplace_back();
  }
  const bool isMoving = code.find("time") != code.npos;
  // This also empties the textures and restores the outfit colours, so addTexture() and
  // leaveOutOutfitColors() belong after add().
  shaders_[number] = {name, std::move(code), {}, isMoving, ++version_};
}

void Shaders::addTexture(const std::string& name, const std::string& imagePath) {
  const std::uint8_t number = numberOf(name);
  const std::string file = Files::the().resolve(imagePath, ".png");
  if (!number || file.empty()) return warning("no picture {} for the shader {}", imagePath, name);
  shaders_[number].textures.push_back(file);
  shaders_[number].version = ++version_;
}

void Shaders::clear() { shaders_.resize(1); }

std::uint8_t Shaders::numberOf(std::string_view name) const {
  if (name.empty()) return 0;
  auto found = std::find_if(shaders_.begin() + 1, shaders_.end(), [&](const Shader& s) { return s.name == name; });
  return found == shaders_.end() ? 0 : static_cast<std::uint8_t>(found - shaders_.begin());
}

}  // namespace qn

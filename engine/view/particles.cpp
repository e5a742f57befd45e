/*
 * Turns the markup of effects into lists of emitters by name. The import reads a file and hands
 * its text to read, which has emitterOf build an emitter from each emitter node. What find returns
 * points into the map, so it must not be used after drop.
 */
#include "engine/view/particles.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/files.h"
#include "engine/system/markup.h"

namespace qn {
namespace {

constexpr double kMostEachSecond = 500;

std::vector<double> numbersOf(const std::string& text) {
  std::vector<double> numbers;
  // A word that is no number counts as 0, so the others keep their places.
  for (std::string_view word : words(text)) numbers.push_back(toNumber(word).value_or(0));
  return numbers;
}

Emitter emitterOf(const MarkupNode& lines) {
  Emitter emitter;
  const auto range = [&](const char* name, Emitter::Range& range) {
    const MarkupNode* line = lines.property(name);
    const std::vector<double> numbers = line ? numbersOf(line->value) : std::vector<double>();
    // A single number serves as both ends: 5 gives 5 to 5, while 4 9 gives 4 to 9. Without the
    // line the default stays.
    if (!numbers.empty()) range = {numbers.front(), numbers.back()};
  };
  range("life", emitter.life);
  range("direction", emitter.direction);
  range("speed", emitter.speed);
  range("size", emitter.size);
  if (const MarkupNode* line = lines.property("texture")) emitter.texture = line->value;
  if (const MarkupNode* line = lines.property("rate"))
    emitter.rate = std::clamp(toNumber(line->value).value_or(0), 0.0, kMostEachSecond);
  // The last two numbers are extents: 0 90 100 10 gives x from 0 to 100 and y from 90 to 100.
  // Another count of numbers leaves the defaults.
  if (const MarkupNode* line = lines.property("area"))
    if (const auto n = numbersOf(line->value); n.size() == 4)
      emitter.x = {n[0], n[0] + n[2]}, emitter.y = {n[1], n[1] + n[3]};
  if (const MarkupNode* line = lines.property("colors"))
    for (std::string_view word : words(line->value)) emitter.colors.push_back(Color::parse(word));
  return emitter;
}

}  // namespace

ParticleEffects& ParticleEffects::the() {
  static auto* effects = new ParticleEffects;
  return *effects;
}

bool ParticleEffects::import(std::string_view path) {
  const auto text = Files::the().read(path);
  if (!text) {
    warning("{}: there is no such file of particles", path);
    return false;
  }
  read(*text);
  return true;
}

void ParticleEffects::read(std::string_view text) {
  constexpr std::string_view kEffect = "effect ";
  for (const MarkupNode& node : parseMarkup(text).children) {
    if (!std::string_view(node.tag).starts_with(kEffect)) continue;
    std::vector<Emitter> emitters;
    for (const MarkupNode& part : node.children)
      if (part.tag == "emitter") emitters.push_back(emitterOf(part));
    // An effect without emitters is stored too, as an empty list.
    effects_.insert_or_assign(std::string(trim(node.tag.substr(kEffect.size()))), std::move(emitters));
  }
}

const std::vector<Emitter>* ParticleEffects::find(std::string_view name) const {
  const auto found = effects_.find(name);
  return found == effects_.end() ? nullptr : &found->second;
}

}  // namespace qn

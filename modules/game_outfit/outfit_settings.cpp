/*
 * Turns a stored preset into one outfit and back, and loads or saves one character's settings in a
 * JSON file keyed by character name. Each call opens the file itself, so a save replaces that
 * character's key and leaves the others as they stand.
 */
#include "modules/game_outfit/outfit_settings.h"

#include "engine/system/json_file.h"

namespace qn::game_outfit {
namespace {

constexpr const char* kFile = "/settings/outfit.json";
using SettingsFile = JsonFile<std::map<std::string, Value>>;

// Takes what fits in 16 bits: 2 stays 2, while -1 and 70000 become 0, which means no effect.
std::uint16_t effectIdOf(const Value& stored) {
  return stored.number() > 0 && stored.number() <= 0xFFFF ? static_cast<std::uint16_t>(stored.number()) : 0;
}

}  // namespace

Outfit lookOf(const Preset& preset) {
  Outfit look = preset.outfit;
  // There are two addon bits, so a stored 7 becomes 3.
  look.addons &= 3;
  look.auras.value = effectIdOf(preset.auras);
  look.wings.value = effectIdOf(preset.wings);
  look.effects.value = effectIdOf(preset.effects);
  look.shader.value = preset.shaders == kNone || preset.shaders.empty() ? kPlainShader : preset.shaders;
  return look;
}

void storeLook(Preset& preset, const Outfit& look) {
  preset.outfit = look;
  preset.auras = *look.auras ? Value(*look.auras) : kNone;
  preset.wings = *look.wings ? Value(*look.wings) : kNone;
  preset.effects = *look.effects;
  preset.shaders = *look.shader;
}

OutfitSettings loadSettings(const std::string& character) {
  const SettingsFile file(kFile);
  OutfitSettings settings;
  if (const auto found = file->find(character); found != file->end()) detail::readLeniently(found->second, settings);
  // With one preset, a stored 9 becomes 0, so later code can look the current preset up without
  // finding nothing.
  if (!settings.preset(settings.currentPreset)) settings.currentPreset = 0;
  return settings;
}

void saveSettings(const std::string& character, const OutfitSettings& settings) {
  SettingsFile(kFile).change()[character] = toValue(settings);
}

}  // namespace qn::game_outfit

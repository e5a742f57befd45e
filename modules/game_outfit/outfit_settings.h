#pragma once

#include "engine/base/convert.h"
#include "engine/protocol/records.h"

namespace qn::game_outfit {

inline constexpr const char* kNone = "None";
inline constexpr const char* kPlainShader = "Outfit - Default";

/// A look that the player has given a name.
struct Preset {
  std::string title = "New Preset";
  Outfit outfit;
  bool mounted = false;
  Value auras = kNone, wings = kNone, effects = 0;  // ids of attached effects
  std::string shaders = kNone;
};
DESCRIBE(Preset, title, outfit, mounted, auras, wings, effects, shaders)

/// All that it shows, as one outfit. What makes no sense in a stored one is left out.
Outfit lookOf(const Preset& preset);
void storeLook(Preset& preset, const Outfit& look);

/// What the window keeps for one character.
struct OutfitSettings {
  bool movement = true, showFloor = true, showOutfit = true, showMount = true, showFamiliar = true, showWings = true,
       showAura = true, showShader = true, showBars = true, showTitle = true, showEffects = true;
  std::vector<Preset> presets;
  int currentPreset = 0;  // from 1 on; 0: none

  /// None for a number that no preset has.
  Preset* preset(int number) {
    return number >= 1 && number <= std::ssize(presets) ? &presets[static_cast<std::size_t>(number - 1)] : nullptr;
  }
};
DESCRIBE(OutfitSettings, movement, showFloor, showOutfit, showMount, showFamiliar, showWings, showAura, showShader,
         showBars, showTitle, showEffects, presets, currentPreset)

OutfitSettings loadSettings(const std::string& character);
/// The other characters' settings stay as the file has them now.
void saveSettings(const std::string& character, const OutfitSettings& settings);

}  // namespace qn::game_outfit

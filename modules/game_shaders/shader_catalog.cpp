/*
 * Holds the lists of shaders for each use, built at the first call and then handed out by
 * reference. The screen's list is derived from the map's, and the others are written out. Callers
 * rely on the order, since they pick entries by index and take the first as the plain one.
 */
#include "modules/game_shaders/shader_catalog.h"

namespace qn::game_shaders {
namespace {

/// What colours the map also colours the whole screen.
std::vector<CatalogShader> forScreen(std::vector<CatalogShader> shaders) {
  for (CatalogShader& shader : shaders) {
    // Replaces the first three letters: "Map - Fog" becomes "Client - Fog". The names passed in
    // must therefore begin with "Map". The parameter is a copy, so the map's own list keeps its
    // names.
    shader.name.replace(0, 3, "Client");
    shader.showsEdge = false;
  }
  return shaders;
}

}  // namespace

const std::vector<CatalogShader>& catalogShaders(ShaderUse use) {
  static const std::vector<CatalogShader> map = {
      {"Map - Default"},
      {"Map - Fog", "fog", "clouds"},
      {"Map - Rain", "rain"},
      {"Map - Snow", "snow", "snow"},
      {"Map - Gray Scale", "grayscale"},
      {"Map - Bloom", "bloom"},
      {"Map - Sepia", "sepia"},
      {.name = "Map - Pulse", .fragment = "pulse", .showsEdge = true},
      {"Map - Old Tv", "oldtv"},
      {"Map - Party", "party"},
      {.name = "Map - Radial Blur", .fragment = "radialblur", .showsEdge = true},
      {.name = "Map - Zomg", .fragment = "zomg", .showsEdge = true},
      {.name = "Map - Heat", .fragment = "heat", .showsEdge = true},
      {"Map - Noise", "noise"},
  };
  // Several entries use one file under different names and are registered separately. So "Outfit -
  // Ghost" can leave out the wearer's colours without a change to "Map - Radial Blur", which has
  // the same code.
  static const std::vector<CatalogShader> outfit = {
      {"Outfit - Default"},
      {"Outfit - Rainbow", "party"},
      {.name = "Outfit - Ghost", .fragment = "radialblur", .drawsColors = false},
      {"Outfit - Jelly", "heat"},
      {"Outfit - Fragmented", "noise"},
      {"Outfit - cyclopedia-black", "cyclopedia"},
      {"Outfit - Outline", "outline"},
      {"Outfit - ForgeDonor", "forge_donor"},
      {"Outfit - ForgeSuccess", "forge_success"},
      {"Outfit - ForgeFailed", "forge_failed"},
  };
  static const std::vector<CatalogShader> mount = {{"Mount - Default"}, {"Mount - Rainbow", "party"}};
  static const std::vector<CatalogShader> text = {
      {"Text - Default"},
      {"Text - Gold Outline", "text_golden_shadow_bold_fragment"},
      {"Text - Black Outline", "text_black_outline"},
      {"Text - Glow", "text_glow"},
  };
  // Has to stand after the map's list, from which it is made.
  static const std::vector<CatalogShader> screen = forScreen(map);
  switch (use) {
    case ShaderUse::Screen:
      return screen;
    case ShaderUse::Map:
      return map;
    case ShaderUse::Outfit:
      return outfit;
    case ShaderUse::Mount:
      return mount;
    default:
      return text;
  }
}

}  // namespace qn::game_shaders

#pragma once

#include <array>
#include <string>
#include <vector>

namespace qn::game_shaders {

/// A way to colour a picture. Players choose it by its name, and modules and servers ask for it by the same.
struct CatalogShader {
  std::string name;
  const char* fragment = nullptr;  // its file; none paints plainly and is known to nobody else
  const char* texture = nullptr;   // a picture that its code uses
  bool showsEdge = false;          // of maps: it needs the squares just beyond the edge
  bool drawsColors = true;         // of outfits: in the colours that the wearer chose
};

enum class ShaderUse { Screen, Map, Outfit, Mount, Text };
inline constexpr std::array kShaderUses = {ShaderUse::Screen, ShaderUse::Map, ShaderUse::Outfit, ShaderUse::Mount,
                                           ShaderUse::Text};

/// Those for one use, the plain one first.
const std::vector<CatalogShader>& catalogShaders(ShaderUse use);

}  // namespace qn::game_shaders

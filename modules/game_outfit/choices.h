#pragma once

#include <array>

#include "engine/protocol/messages/outfits.h"
#include "engine/toolkit/widget.h"

namespace qn::game_outfit {

/// What of a look is chosen from a list.
enum class Aspect { Outfit, Mount, Familiar, Wings, Aura, Effects, Shader };
inline constexpr std::array kAspects = {Aspect::Outfit, Aspect::Mount,   Aspect::Familiar, Aspect::Wings,
                                        Aspect::Aura,   Aspect::Effects, Aspect::Shader};
/// The id of its row in the layout.
const char* rowOf(Aspect aspect);

/// An entry of a list.
struct Choice {
  Value id;  // a look type, an effect's id or a shader's name; 0 is none
  std::string name;
  std::optional<std::uint8_t> state = {};  // 0 is owned; only outfits and mounts have one
  std::uint8_t addons = 0;                 // that the player has for an outfit
  bool isOwned() const { return state.value_or(0) == 0; }
};

/// What the server offers, behind the entry that stands for none. Outfits have no such entry.
std::vector<Choice> choicesOf(Aspect aspect, const event::OutfitWindow& offer);
/// The id of the entry that the look has.
Value chosenIn(const Outfit& look, Aspect aspect);
/// An outfit is put on with all its addons.
void putOn(Outfit& look, Aspect aspect, const Choice& choice);
/// Fills a SelectionButton; its picture is dressed like the look.
void showChoice(Widget& entry, Aspect aspect, const Choice& choice, const Outfit& look);

}  // namespace qn::game_outfit

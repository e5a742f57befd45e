#include "modules/game_actionbar/slot_tooltip.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/graphics/text_layout.h"
#include "modules/game_hotkeys/key_actions.h"

namespace qn::game_actionbar {
namespace {

constexpr std::size_t kTextWidth = 44, kTextIndent = 36;

std::string line(const std::string& label, const std::string& value) { return "\n" + label + "  " + value; }

/// The leading spaces roughly right-align the labels: a translation gets as many more or fewer as it takes to end where
/// the English does.
std::string line(int blanks, const char* english, const std::string& value) {
  const auto widthOf = [](const std::string& text) { return TextLayout(text, Font::standard()).size().width; };
  const std::string label = tr(english);
  if (label != english)
    blanks += (widthOf(english) - widthOf(label)) * 64 / std::max(Font::standard()->advance(' '), 1);
  return line(std::string(static_cast<std::size_t>(std::max(blanks, 0)), ' ') + label, value);
}

std::string lineBreaks(const std::string& text) {
  std::string broken = text.substr(0, kTextWidth);
  for (std::size_t at = kTextWidth; at < text.size(); at += kTextWidth)
    broken += "\n" + std::string(kTextIndent, ' ') + text.substr(at, kTextWidth);
  return broken;
}

std::string figures(const Castable& spell, int mana) {
  return line(1, N_("Cooldown:"), numberText(spell.exhaustion / 1000.0) + "s") +
         line(9, N_("Mana:"), std::to_string(mana));
}

std::string useOf(const Action& action, const std::string& name) {
  if (action.type != UseType::Equip) return tr(useTypeTip(action.type), name);
  return (isWorn(action) ? tr("Unequip") : tr("Equip")) + " " + name +
         (action.tier > 0 ? " (" + tr("Tier %d", action.tier) + ")" : "");
}

std::string description(const Action& action, const Readiness& readiness) {
  if (action.spell)
    return tr("Cast %s", action.spell->name) + line(3, N_("Formula:"), action.text) +
           figures(*action.spell, action.spell->mana);
  if (action.isText())
    return tr("Say: \"%s\"", lineBreaks(action.text)) +
           line(0, N_("Auto sent:"), action.sendAutomatically ? tr("Yes") : tr("No"));
  if (action.isItem()) {
    const auto name = readiness.itemNames.find(action.itemId);
    return useOf(action, name == readiness.itemNames.end() ? tr("this object") : name->second) +
           line(4, N_("Amount:"), std::to_string(carriedCount(action))) + (action.rune ? figures(*action.rune, 0) : "");
  }
  const SpecialAction* special = specialActionNamed(action.special);
  return special ? tr(special->text) : tr("Unknown action");
}

}  // namespace

bool isWorn(const Action& action) {
  const LocalPlayer* player = session().localPlayer();
  return action.type == UseType::Equip && player && player->isEquipped(action.itemId, tierInGame(action));
}

std::string slotTooltip(SlotId id, const Action& action, const std::string& key, const Readiness& readiness) {
  const std::string head = tr("Action Button %s", id.text()) + "\n";
  const std::string keys = key.empty() ? tr("None (hotkey)") : key;
  const auto keyLine = [&](int blanks) { return line(blanks, N_("Hotkeys:"), keys); };
  if (action.isEmpty()) return head + line(tr("Action:"), tr("None (action)")) + line(tr("Hotkeys:"), keys);
  if (const PassiveAbility* passive = passiveAbility(action.passive))
    return head + line(1, N_("Passive Ability:"), passive->name) + keyLine(12);
  return head + line(7, N_("Action:"), description(action, readiness)) + keyLine(3);
}

}  // namespace qn::game_actionbar

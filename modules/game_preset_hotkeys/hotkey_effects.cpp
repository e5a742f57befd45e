/*
 * Carries out a single hotkey: perform picks the effect by the action and puts a default in place
 * of data that the hotkey lacks. Item uses go through WantedItem, equipping goes to the server as
 * a request, and texts go to the chat or are said aloud.
 */
#include "modules/game_preset_hotkeys/hotkey_effects.h"

#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/item_uses.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_preset_hotkeys {

namespace {

// Also false when the game interface is not loaded, in which case SendText speaks aloud.
bool isChatVisible() {
  const auto* screen = loaded<GameInterface>();
  return screen && screen->isChatVisible();
}

}  // namespace

std::string spellText(const HotkeyData& spell) {
  const std::string words = spell.words.value_or("");
  // A parameter that is present but empty still adds its pair of quotes; without one the words
  // stand alone.
  return spell.parameter ? words + " \"" + *spell.parameter + '"' : words;
}

bool repeats(HotkeyAction action) {
  return action == HotkeyAction::UseOnYourself || action == HotkeyAction::UseWithCrosshair ||
         action == HotkeyAction::UseOnTarget || action == HotkeyAction::CastSpell;
}

void perform(const Hotkey& hotkey) {
  const HotkeyData& data = hotkey.data;
  const WantedItem item{data.itemId.value_or(0), data.subType.value_or(-1)};
  switch (hotkey.action) {
    case HotkeyAction::UseOnYourself:
      return item.useOnSelf();
    case HotkeyAction::UseWithCrosshair:
      return item.aim();
    case HotkeyAction::UseOnTarget:
      return item.useOnTarget();
    case HotkeyAction::Equip:
      session().send(request::EquipItem{item.id});
      break;
    case HotkeyAction::Use:
      return item.use();
    case HotkeyAction::WriteText:
      if (isChatVisible()) offerInChat(data.text.value_or(""));
      break;
    case HotkeyAction::SendText:
      // With the chat hidden the text is still said, whereas WriteText does nothing then.
      if (isChatVisible()) return sayByKey(data.text.value_or(""));
      return game_interface::sayAloud(data.text.value_or(""));
    case HotkeyAction::CastSpell:
      game_interface::sayAloud(spellText(data));
      break;
  }
}

}  // namespace qn::game_preset_hotkeys

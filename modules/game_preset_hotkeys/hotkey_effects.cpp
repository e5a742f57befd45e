#include "modules/game_preset_hotkeys/hotkey_effects.h"

#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_preset_hotkeys {

namespace {

// From 780 on the server finds an item among what the player carries; older ones are told where it lies.
bool serverFindsItems() { return session().clientVersion() >= 780; }

Item* findItem(const HotkeyData& item) {
  return session().findPlayerItem(item.itemId.value_or(0), item.subType.value_or(-1));
}

void use(const HotkeyData& item) {
  if (serverFindsItems())
    session().send(request::UseInventoryItem{item.itemId.value_or(0)});
  else if (const Item* found = findItem(item))
    session().send(request::Use{found->reference()});
}

void useWith(const HotkeyData& item, const Creature& target) {
  const std::int16_t subType = item.subType.value_or(-1);
  if (serverFindsItems())
    session().send(request::UseInventoryItemWith{item.itemId.value_or(0), target.reference(), subType});
  else if (const Item* found = findItem(item))
    session().send(request::UseWith{found->reference(), target.reference(), subType});
}

void aim(const HotkeyData& item) {
  auto* screen = loaded<GameInterface>();
  const Ref<Item> aimed = serverFindsItems() ? Item::create(item.itemId.value_or(0)) : Ref<Item>(findItem(item));
  if (screen && aimed) screen->startUseWith(*aimed);
}

void useOnTarget(const HotkeyData& item) {
  const Creature* target = session().attackedCreature();
  if (!target) return aim(item);
  if (target->tile()) useWith(item, *target);
}

/// The chat, while it takes texts.
Console* openChat() {
  auto* screen = loaded<GameInterface>();
  return screen && screen->isChatVisible() ? loaded<Console>() : nullptr;
}

void say(const std::string& text) {
  if (auto* console = openChat())
    console->sendMessage(text);
  else
    session().send(request::Talk{text});
}

}  // namespace

std::string spellText(const HotkeyData& spell) {
  const std::string words = spell.words.value_or("");
  return spell.parameter ? words + " \"" + *spell.parameter + '"' : words;
}

bool repeats(HotkeyAction action) {
  return action == HotkeyAction::UseOnYourself || action == HotkeyAction::UseWithCrosshair ||
         action == HotkeyAction::UseOnTarget || action == HotkeyAction::CastSpell;
}

void perform(const Hotkey& hotkey) {
  const HotkeyData& data = hotkey.data;
  switch (hotkey.action) {
    case HotkeyAction::UseOnYourself:
      if (const LocalPlayer* player = session().localPlayer()) useWith(data, *player);
      break;
    case HotkeyAction::UseWithCrosshair:
      return aim(data);
    case HotkeyAction::UseOnTarget:
      return useOnTarget(data);
    case HotkeyAction::Equip:
      if (session().clientVersion() >= 910) session().send(request::EquipItem{data.itemId.value_or(0)});
      break;
    case HotkeyAction::Use:
      return use(data);
    case HotkeyAction::WriteText:
      if (auto* console = openChat()) console->setTextEditText(data.text.value_or(""));
      break;
    case HotkeyAction::SendText:
      return say(data.text.value_or(""));
    case HotkeyAction::CastSpell:
      return say(spellText(data));
  }
}

}  // namespace qn::game_preset_hotkeys

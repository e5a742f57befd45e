/*
 * Looks up and runs the special actions, and puts texts into the chat on behalf of keys. The
 * actions sit in one constant table, and both finders return pointers into it, which stay valid
 * for the whole run. Console and battle list are looked up anew at each use, so the functions cope
 * with either being absent.
 */
#include "modules/game_hotkeys/key_actions.h"

#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"
#include "modules/game_battle/battle.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/thing_requests.h"
#include "rules/spells.h"

namespace qn {
namespace {

void toggleChat() {
  if (auto* console = loaded<Console>()) console->toggleChat();
}

// The direction is a template argument, since SpecialAction::run is a plain function pointer
// without parameters.
template <bool Previous>
void attackNext() {
  if (auto* battle = loaded<Battle>()) battle->attackNext(Previous);
}

// Numbers start at 1 because the hotkeys window takes 0 for no action.
constexpr SpecialAction kActions[] = {
    {1, "toggleWasdChatMode", N_("Toggle WASD chat mode"), toggleChat},
    {2, "attackNext", N_("Attack next creature in battle list"), attackNext<false>},
    {3, "attackPrevious", N_("Attack previous creature in battle list"), attackNext<true>},
    {4, "toggleChase", N_("Toggle chase mode"), toggleChaseMode},
};

}  // namespace

std::span<const SpecialAction> specialActions() { return kActions; }

const SpecialAction* specialActionNumbered(int number) {
  const auto* found = std::ranges::find(kActions, number, &SpecialAction::number);
  return found == std::end(kActions) ? nullptr : found;
}

const SpecialAction* specialActionNamed(std::string_view id) {
  const auto* found = std::ranges::find_if(kActions, [id](const SpecialAction& action) { return id == action.id; });
  return found == std::end(kActions) ? nullptr : found;
}

void toggleChaseMode() {
  const bool isChasing = session().chaseMode() == ChaseMode::ChaseOpponent;
  session().send(request::SetChaseMode{isChasing ? ChaseMode::DontChase : ChaseMode::ChaseOpponent});
}

void sayByKey(const std::string& text) {
  auto* console = loaded<Console>();
  // Without a console any text is said aloud, spell or not.
  if (isLikeSpell(text) || !console)
    game_interface::sayAloud(text);
  else
    console->sendMessage(text);
}

void offerInChat(const std::string& text) {
  auto* console = loaded<Console>();
  if (!console) return;
  // The text is captured by value, since the caller's string may be gone when the event runs.
  const auto write = [console, text] {
    if (!console->isChatEnabled()) console->switchChatOnCall();
    console->insertText(text);
  };
  scheduleEvent(console->phase(), write, 1);
}

}  // namespace qn

// Small panels of one macro each: turning, attack spell and item, the trade message, joining stacks.

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/system/settings.h"
#include "mods/game_bot/functions/map_functions.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/panels/item_moves.h"
#include "mods/game_bot/panels/panel_parts.h"

namespace qn::game_bot {
namespace {

constexpr int kDefaultAttackRune = 3155;

// The attacked creature may be out of sight, so it is looked up again by its id; null without a
// target or when it is not seen.
Creature* targetInSight() {
  const Creature* target = session().attackedCreature();
  return target ? creatureInSight(target->creatureId()) : nullptr;
}

void buildTurning(ScriptSet& set, Widget& parent) {
  // Each run draws anew from 1 to 4, both included.
  const auto run = [] { session().send(request::Turn{static_cast<Direction>(randomNumber(1, 4))}); };
  set.macro(1000, "Turning / AntiIdle", run, &parent);
}

void buildAttackSpell(ScriptSet& set, Widget& parent) {
  // The words are read from storage on each run, so an edit in the text field takes effect with
  // the next one.
  const auto run = [&set, words = Stored(set, "autoAttackText")] {
    // The pause follows a spell that was really said; if it was not, the next run tries again
    // after 500 milliseconds.
    if (targetInSight() && saySpell(set, words.value().text(), 1000)) set.delay(1000);
  };
  set.macro(500, "Auto attack spell", run, &parent);
  addStoredText(set, "autoAttackText", "exori vis", parent);
}

void buildAttackItem(ScriptSet& set, Widget& parent) {
  const Stored record(set, "attackItem");
  // Comes before the slot is bound, so that a new record already holds the default rune to show.
  // An item chosen earlier is kept.
  record.setDefaults({{"item", kDefaultAttackRune}});
  Widget& panel = createPanel("ItemAndButtonPanel", parent);
  panel.setId("attackItem");
  bindTitle(panel, tr("Auto attack item"), record);
  bindItem(panel, "item", record, "item");
  set.macro(500, "", [record] {
    // The title flips the record's enabled field, not the macro, so the macro has to ask for it.
    // An id below the first item id means the slot holds nothing usable.
    if (!record.isEnabled() || record.whole("item") < kFirstItemId) return;
    if (const Creature* target = targetInSight())
      WantedItem{fromValue<std::uint16_t>(record.get("item"))}.useOn(*target);
  });
}

void buildTradeMessage(ScriptSet& set, Widget& parent) {
  const auto run = [stored = Stored(set, "autoTradeMessage")] {
    const Value message = stored.value();
    Value channel = channelId("advertising");
    // The trade channel is the second choice, for when there is no advertising channel. With
    // neither, or with an empty message, nothing is sent in this run.
    if (!channel.isNumber()) channel = channelId("trade");
    if (channel.isNumber() && !message.text().empty()) sayInChannel(fromValue<std::uint16_t>(channel), message.text());
  };
  set.macro(60'000, "Send message on trade", run, &parent);
  const std::string address = settings().get("project-page", "https://solvance.example");
  addStoredText(set, "autoTradeMessage", "I'm using QNClient Solvance - " + address, parent);
}

void buildAutoStackItems(ScriptSet& set, Widget& parent) {
  // The return ends the search after one move, so at most one stack is joined per run and the next
  // run looks at the containers afresh.
  const auto run = [] {
    for (const Container* container : session().containers())
      if (const auto join = stacksToJoin(*container)) return moveItem(*join->item, join->to);
  };
  set.macro(500, "Auto stacking items", run, &parent);
}

}  // namespace

std::span<const PanelBuilder> toolPanels() {
  // Static, because the span that is returned points into this table.
  static constexpr PanelBuilder kPanels[] = {{"Turning", buildTurning},
                                             {"AttackSpell", buildAttackSpell},
                                             {"AttackItem", buildAttackItem},
                                             {"TradeMessage", buildTradeMessage},
                                             {"AutoStackItems", buildAutoStackItems}};
  return kPanels;
}

}  // namespace qn::game_bot

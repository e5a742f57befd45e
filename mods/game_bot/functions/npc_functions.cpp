// The table NPC: talking to traders, buying and selling. The trade's window knows the offers.

#include "engine/game/session.h"
#include "engine/modules/module_loader.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/functions/player_actions.h"

namespace qn::game_bot {
namespace {

/// None while its module is not loaded.
Value askWindow(Name operation, const Value& argument = {}) {
  // Looked up at each call, since the module may be loaded or unloaded between two of them.
  Module* window = ModuleLoader::the().find("game_npctrade");
  return window ? window->call(operation, {&argument, 1}) : Value();
}

bool isTrading() { return askWindow("isTrading").isTrue(); }

// Empty while no trade is open. Id, count and subtype are read from the offered item, the rest
// from the window's offer.
List entriesOf(Name offers) {
  List entries;
  const Value offered = isTrading() ? askWindow(offers).plain() : Value();
  for (const Value& each : offered.list()) {
    const Record& offer = each.record();
    Item& item = argument<Item&>(offer.get("ptr"));
    entries.push_back(Record{{"item", &item},
                             {"id", item.id()},
                             {"count", item.count()},
                             {"name", offer.get("name")},
                             {"subType", item.subType()},
                             {"weight", offer.get("weight")},
                             {"price", offer.get("price")}});
  }
  return entries;
}

/// For an id, the item of its first entry, else a new one.
Value itemOf(const Value& given, const List& entries = {}) {
  // An item is taken as it is. For an id, the offered item comes first because it carries the
  // offer's own subtype, which a new one made from the id alone would lack.
  if (!given.isNumber()) return &argument<Item&>(given);
  for (const Value& entry : entries)
    if (entry.record().get("id") == given) return entry.record().get("item");
  return make<Item>(ItemData{fromValue<std::uint16_t>(given), 1}).get();
}

// Nothing can be sold without an open trade, hence 0.
std::int64_t sellQuantity(const Value& item) {
  return isTrading() ? askWindow("getSellQuantity", itemOf(item, entriesOf("getSellItems"))).whole() : 0;
}

void sell(const Value& given, std::optional<std::int64_t> count, std::optional<bool> ignoreEquipped) {
  const Value item = itemOf(given, entriesOf("getSellItems"));
  // No count or -1 means all that the window says can be sold, and 0 means one. With 12 to sell,
  // sell(id) asks for 12, sell(id, 0) for 1 and sell(id, 5) for 5.
  const std::int64_t amount = count.value_or(-1) == -1 ? sellQuantity(item) : *count == 0 ? 1 : *count;
  // Equipped items are left out unless the script passes false.
  session().call("sellToNpc", List{item, amount, ignoreEquipped.value_or(true)});
}

// A missing count, 0 or a negative one buys a single piece; -1 has no special meaning here, unlike
// in sell().
void buy(const Value& given, std::optional<std::int64_t> count, bool ignoreCapacity, bool withBackpack) {
  session().call("buyFromNpc", List{itemOf(given, entriesOf("getBuyItems")),
                                    std::max<std::int64_t>(count.value_or(1), 1), ignoreCapacity, withBackpack});
}

// False tells the script that no trade was open; otherwise it gets no value, whatever the window
// has sold.
Value sellAll() {
  if (!isTrading()) return false;
  askWindow("sellAll");
  return {};
}

}  // namespace

void addNpcFunctions(ScriptSet& set) {
  set.define("NPC", "talk", sayToNpcs);
  set.define("NPC", "isTrading", isTrading);
  set.define("NPC", "getSellItems", [] { return entriesOf("getSellItems"); });
  set.define("NPC", "getBuyItems", [] { return entriesOf("getBuyItems"); });
  set.define("NPC", "getSellQuantity", sellQuantity);
  // An id is looked up among the items that can be sold, not among those on offer to buy.
  set.define("NPC", "canTradeItem", [](const Value& item) {
    return isTrading() && askWindow("canTradeItem", itemOf(item, entriesOf("getSellItems"))).isTrue();
  });
  set.define("NPC", "sell", sell);
  set.define("NPC", "buy", buy);
  set.define("NPC", "sellAll", sellAll);
  set.define("NPC", "closeTrade", [] { askWindow("closeNpcTrade"); });
}

}  // namespace qn::game_bot

/*
 * Picks prices out of the item rows and writes them as three Lua tables with the name as key. What
 * a trader pays is listed for things of any kind, while an id and an asking price go only to
 * supplies, which are known by their market.
 */
#include "tools/practice/item_tables.h"

#include <fmt/format.h>

#include <map>

namespace qn::art {
namespace {

bool isSupply(const Row& row) {
  const std::string market = row.text("market");
  return market == "potions" || market == "runes" || market == "ammunition";
}

// A map is sorted by its keys, so the lines come out by name and not in the order of the rows.
std::string luaTable(const char* remark, const char* name, const std::map<std::string, int>& rows) {
  std::string text = fmt::format("-- {}\n{} = {{\n", remark, name);
  for (const auto& [key, number] : rows) text += fmt::format("  [\"{}\"] = {},\n", key, number);
  return text + "}\n";
}

}  // namespace

std::string itemTablesScript(const std::vector<Row>& things) {
  std::map<std::string, int> values, supplies, prices;
  for (const Row& row : things) {
    const auto [asked, paid] = row.pair("price");
    // Of rows with the same name the first one stays.
    if (paid > 0) values.emplace(row.name(), paid);
    if (asked == 0 || !isSupply(row)) continue;
    supplies.emplace(row.name(), row.id());
    prices.emplace(row.name(), asked);
  }
  return "-- For the analysers. These are the practice world's items: for another game, write its own here.\n\n" +
         luaTable("The name in a loot message -> gold for one", "LootItems", values) + "\n" +
         luaTable("The name in the message about a used supply -> its id", "WasteItems", supplies) + "\n" +
         luaTable("The same name -> what a trader asks for one", "SupplyPrices", prices);
}

}  // namespace qn::art

/*
 * Turns a catalogue row into the records that the game uses: recordOf() gathers attributes and
 * numbers and adds the optional equipment and market parts, while salesOf() lists who trades the
 * thing and where. Words with a fixed meaning go through the constant tables. A weapon, slot or
 * market word that is not in its table throws with the row's line, so a slip in the text is found
 * at once.
 */
#include "tools/practice/traits.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/base/text.h"

namespace qn::art {
namespace {

using enum ThingAttribute;

/// The words of the catalogue and what each stands for.
const std::map<std::string_view, std::vector<ThingAttribute>> kWords = {
    {"ground", {Ground}},
    {"fullground", {FullGround}},
    {"bottom", {OnBottom}},
    {"container", {Container}},
    {"stackable", {Stackable}},
    {"use", {ForceUse, Usable}},
    {"usable", {Usable}},
    {"forceuse", {ForceUse}},
    {"wrapable", {Wrapable}},
    {"unwrapable", {Unwrapable}},
    {"multiuse", {MultiUse, Usable}},
    {"readable", {Look, Usable}},
    {"writable", {Writable, Usable}},
    {"fluid", {FluidContainer}},
    {"splash", {Splash}},
    {"blocks", {NotWalkable}},
    {"fixed", {NotMoveable}},
    {"blocksview", {BlockProjectile}},
    {"nopath", {NotPathable}},
    {"pickup", {Pickupable}},
    {"hang", {Hangable}},
    {"light", {Light}},
    {"elevation", {Elevation}},
    {"corpse", {LyingCorpse}},
    {"animate", {AnimateAlways}},
    {"map", {MinimapColor}},
    {"cloth", {Cloth}},
    {"market", {Market}},
    {"floorchange", {FloorChange}},
    {"chargeable", {Chargeable}},
    {"expire", {Expire}},
    {"clock", {ClockExpire}},
    {"ammunition", {Ammunition}},
    {"effect", {TopEffect}},
};

// These numbers go into both the market's category and cyclopediaType. They have a gap before 30,
// so they cannot be counted out from the order.
const std::map<std::string_view, int> kMarket = {
    {"armors", 1},    {"amulets", 2}, {"boots", 3},      {"containers", 4},  {"decoration", 5}, {"food", 6},
    {"helmets", 7},   {"legs", 8},    {"others", 9},     {"potions", 10},    {"rings", 11},     {"runes", 12},
    {"shields", 13},  {"tools", 14},  {"valuables", 15}, {"ammunition", 16}, {"axes", 17},      {"clubs", 18},
    {"distance", 19}, {"swords", 20}, {"wands", 21},     {"scrolls", 22},    {"coins", 23},     {"products", 24},
    {"quivers", 25},  {"cores", 26},  {"fist", 27},      {"gold", 30}};

const std::map<std::string_view, int> kWeapons = {{"fist", 0},   {"club", 1}, {"axe", 2},   {"sword", 3},   {"wand", 4},
                                                  {"shield", 5}, {"bow", 7},  {"throw", 8}, {"crossbow", 9}};

// "left" is not among the words: that slot comes from hand=one in equipmentOf().
const std::map<std::string_view, InventorySlot> kSlots = {
    {"head", InventorySlot::Head}, {"neck", InventorySlot::Neck},     {"back", InventorySlot::Back},
    {"body", InventorySlot::Body}, {"right", InventorySlot::Right},   {"leg", InventorySlot::Leg},
    {"feet", InventorySlot::Feet}, {"finger", InventorySlot::Finger}, {"ammo", InventorySlot::Ammo},
    {"none", InventorySlot::Other}};

// marketOf() gives number n the bit n - 1, so a new number must be 1 or more.
const std::map<std::string_view, int> kVocations = {
    {"knight", 1}, {"paladin", 2}, {"sorcerer", 3}, {"druid", 4}, {"monk", 5}};

template <class T>
T lookUp(const std::map<std::string_view, T>& table, const Row& row, std::string_view trait) {
  const std::string word = row.text(trait);
  const auto found = table.find(word);
  if (found == table.end()) throw std::runtime_error(fmt::format("line {}: {}={} says nothing", row.line, trait, word));
  return found->second;
}

std::optional<Equipment> equipmentOf(const Row& row) {
  // A level or an armor value alone does not make a thing equipment.
  if (!row.has("weapon") && !row.has("wear")) return std::nullopt;
  Equipment equipment;
  if (row.has("weapon")) equipment.weaponType = lookUp(kWeapons, row, "weapon");
  if (row.has("wear")) equipment.clothSlot = std::uint8_t(lookUp(kSlots, row, "wear"));
  // Comes after "wear" so that hand=one has the last word on the slot.
  if (row.text("hand") == "one") equipment.clothSlot = std::uint8_t(InventorySlot::Left);
  equipment.classification = row.number("classification");
  equipment.minimumLevel = row.number("level");
  equipment.proficiencyId = row.number("proficiency");
  equipment.attack = row.number("attack");
  equipment.defense = row.number("defense");
  equipment.armor = row.number("armor");
  return equipment;
}

std::optional<MarketData> marketOf(const Row& row) {
  if (!row.has("market")) return std::nullopt;
  MarketData market;
  market.category = lookUp(kMarket, row, "market");
  market.name = row.name();
  market.requiredLevel = row.number("level");
  // The names are searched for within the text, so their order and separators do not matter:
  // "knight,druid" sets bits 0 and 3, which is 9.
  const std::string vocations = row.text("vocation");
  for (const auto& [name, number] : kVocations)
    if (vocations.find(name) != vocations.npos) market.restrictVocation |= 1 << (number - 1);
  return market;
}

}  // namespace

ThingRecord recordOf(const Row& row) {
  ThingRecord record;
  record.id = row.id();
  record.name = row.name();
  // Goes by the table's alphabetical order, not the row's. Words that share an attribute add it
  // once each: "use" with "multiuse" gives Usable twice.
  for (const auto& [word, attributes] : kWords)
    if (row.has(word)) record.attributes.insert(record.attributes.end(), attributes.begin(), attributes.end());
  // Not in kWords, since there the trait's presence counts and here its value.
  if (row.text("hand") == "two") record.attributes.push_back(TwoHanded);

  record.groundSpeed = row.number("speed");
  // Only writable things get a length; readable ones keep 0.
  record.textLength = row.has("writable") ? 512 : 0;
  record.elevation = row.number("elevation");
  record.minimapColor = row.number("map");
  record.ambientSound = row.number("sound");
  record.capacity = row.number("slots");
  record.weight = row.number("weight");
  const auto [asked, paid] = row.pair("price");
  // What traders ask comes before what they pay: 0 asked and 40 paid gives 40.
  record.meanPrice = asked > 0 ? asked : paid;
  const auto [reach, color] = row.pair("light");
  record.light = {std::uint8_t(reach), std::uint8_t(color)};
  record.equipment = equipmentOf(row);
  record.market = marketOf(row);
  // Needs the market part, so it follows marketOf(); things without one get 0.
  record.cyclopediaType = record.market ? record.market->category : 0;
  return record;
}

std::vector<NpcSale> salesOf(const Row& row) {
  std::vector<NpcSale> sales;
  // A pair with neither price above 0 makes no sale, so a trader is not listed for nothing.
  const auto add = [&](const std::string& trader, const char* place, const char* trait) {
    const auto [asked, paid] = row.pair(trait);
    if (asked > 0 || paid > 0) sales.push_back({trader, place, std::uint32_t(asked), std::uint32_t(paid)});
  };
  // Each trader named between commas gets a sale of his own at the same prices; an empty piece, as
  // between two commas, is skipped.
  const std::string traders = row.text("trader");
  for (const std::string_view trader : split(traders, ','))
    if (!trader.empty()) add(std::string(trader), "Alderbrook", "price");
  // The pedlar has prices of his own and offers them alike in both places.
  for (const char* place : {"North Road", "Old Mine"}) add("Pedlar Quill", place, "pedlar");
  return sales;
}

}  // namespace qn::art

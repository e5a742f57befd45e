/*
 * Keeps the running totals of a hunting session, derives hourly rates and a balance from them,
 * shows them in a window and exports them as text or JSON. The add methods change the totals as
 * events come in; step() turns the totals into rates over the time since launchTime_, and
 * refresh() runs step() before it writes to the widgets. The two long lists are rewritten only
 * while areListsShown_ is false, so code that changes killedMonsters_ or lootedItemsName_ has to
 * clear that flag. The exports bring the balance up to date themselves but take the rates as the
 * last step() left them.
 */
#include "modules/game_analyser/classes/hunting.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/graphics/window.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "modules/game_analyser/classes/xp.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/shown_place.h"

namespace qn::game_analyser {
namespace {

// In milliseconds, since it is subtracted from clockMillis(). A tick aged exactly 3000 stays, one
// aged 3001 goes at the next step().
constexpr std::int64_t kTicksAreKeptFor = 3000;

// Names come out in the sorted order of the map. The separator stands between lines and not before
// the first, so the caller writes the first line's indent. The default for an empty map is plain
// English, which suits the exports; the window passes a translated text instead.
std::string listText(const std::map<std::string, std::int64_t>& counts, std::string_view separator,
                     const std::string& none = "None") {
  std::vector<std::string> lines;
  for (const auto& [name, count] : counts) lines.push_back(fmt::format("{}x {}", groupThousands(count), name));
  return lines.empty() ? none : join(lines, separator);
}

// Count goes in as a number, unlike the totals of the JSON export, which are written as grouped
// text. An empty map gives an empty list.
List listValue(const std::map<std::string, std::int64_t>& counts) {
  List list;
  for (const auto& [name, count] : counts) list.emplace_back(Record{{"Count", count}, {"Name", name}});
  return list;
}

/// A loss is always written in full.
std::string figure(std::int64_t value) { return value > 10'000'000 ? formatLargeNumber(value) : groupThousands(value); }

}  // namespace

// The static is built at the first call and reused afterwards. A value written from outside to
// xpHour, damageHour, healingHour or balance lasts until the next step(), which computes it anew
// from the totals.
Class& HuntingAnalyser::type() {
  using Self = HuntingAnalyser;
  static Class c = Class::of<Self>("HuntingAnalyser", Analyser::type())
                       .operation("setupStartExp", &Self::setupStartExp)
                       .operation("addXpGain", &Self::addXpGain)
                       .operation("addRawXPGain", &Self::addRawXPGain)
                       .operation("addLootedItems", &Self::addLootedItems)
                       .operation("addSuppliesItems", &Self::addSuppliesItems)
                       .operation("updateLootedItemValue", &Self::updateLootedItemValue)
                       .operation("addDealDamage", &Self::addDealDamage)
                       .operation("addHealing", &Self::addHealing)
                       .operation("addMonsterKilled", &Self::addMonsterKilled)
                       .operation("checkBalance", &Self::checkBalance)
                       .operation("clipboardData", &Self::clipboardData)
                       .operation("saveToFile", &Self::saveToFile)
                       .operation("saveToJson", &Self::saveToJson)
                       .property(
                           "showBaseXp", [](Self& self) { return self.config_->showBaseXp; },
                           [](Self& self, const Value& on) { self.setShowBaseXp(on.isTrue()); })
                       .property("launchTime", readField<&Self::launchTime_>, writeField<&Self::launchTime_>)
                       .property("startExp", readField<&Self::startExp_>, writeField<&Self::startExp_>)
                       .property("rawXPGain", readField<&Self::rawXPGain_>, writeField<&Self::rawXPGain_>)
                       .property("xpGain", readField<&Self::xpGain_>, writeField<&Self::xpGain_>)
                       .property("xpHour", readField<&Self::xpHour_>, writeField<&Self::xpHour_>)
                       .property("rawXpHour", readField<&Self::rawXpHour_>)
                       .property("loot", readField<&Self::loot_>, writeField<&Self::loot_>)
                       .property("supplies", readField<&Self::supplies_>, writeField<&Self::supplies_>)
                       .property("balance", readField<&Self::balance_>, writeField<&Self::balance_>)
                       .property("damage", readField<&Self::damage_>, writeField<&Self::damage_>)
                       .property("damageHour", readField<&Self::damageHour_>, writeField<&Self::damageHour_>)
                       .property("healing", readField<&Self::healing_>, writeField<&Self::healing_>)
                       .property("healingHour", readField<&Self::healingHour_>, writeField<&Self::healingHour_>)
                       .property("damageTicks", readField<&Self::damageTicks_>, writeField<&Self::damageTicks_>)
                       .property("healingTicks", readField<&Self::healingTicks_>, writeField<&Self::healingTicks_>)
                       .property("killedMonsters", readField<&Self::killedMonsters_>,
                                 [](Self& self, Counts kills) {
                                   self.killedMonsters_ = std::move(kills);
                                   // Without this the window would go on showing the list of the
                                   // replaced map.
                                   self.areListsShown_ = false;
                                 })
                       .property("lootedItems", readField<&Self::lootedItems_>, writeField<&Self::lootedItems_>)
                       .property("lootedItemsName", readField<&Self::lootedItemsName_>)
                       .property("suppliesItems", readField<&Self::suppliesItems_>, writeField<&Self::suppliesItems_>);
  return c;
}

// Counting

void HuntingAnalyser::clear() {
  launchTime_ = clockMillis();
  // With startExp_ back at 0, setupStartExp() accepts a total again.
  startExp_ = xpGain_ = rawXPGain_ = loot_ = supplies_ = damage_ = healing_ = 0;
  killedMonsters_.clear();
  lootedItemsName_.clear();
  lootedItems_.clear();
  suppliesItems_.clear();
  damageTicks_.clear();
  healingTicks_.clear();
  areListsShown_ = false;
  // Has to come last: it derives the rates and the balance from the zeroed totals, so none of the
  // former session's figures stay behind.
  step();
}

void HuntingAnalyser::step() {
  const std::int64_t elapsed = clockMillis() - launchTime_;
  // The elapsed time is in milliseconds and unixTime() in seconds, hence the division: after
  // 90,500 ms the start handed on is 90 seconds before now. A sessionStart of 0 skips this.
  if (sessionStart > 0) followClock(unixTime() - elapsed / 1000);
  xpHour_ = perHour(xpGain_, elapsed);
  rawXpHour_ = perHour(rawXPGain_, elapsed);
  damageHour_ = perHour(damage_, elapsed);
  healingHour_ = perHour(healing_, elapsed);
  // Old ticks are dropped here and not when new ones arrive, so between two steps the vectors can
  // hold ticks past the limit.
  for (std::vector<Tick>* ticks : {&damageTicks_, &healingTicks_})
    std::erase_if(*ticks, [oldest = clockMillis() - kTicksAreKeptFor](const Tick& each) { return each.tick < oldest; });
  checkBalance();
}

void HuntingAnalyser::setupStartExp(std::int64_t total) {
  // 0 stands for "no total yet". Once a total other than 0 is stored, later calls change nothing
  // until clear().
  if (startExp_ == 0) startExp_ = total;
}

void HuntingAnalyser::addXpGain(std::int64_t gain) {
  xpGain_ += gain;
  updateWindow();
}

// The bonuses come off each gain before it is summed, so the sum stays right when the bonuses
// change during a session.
void HuntingAnalyser::addRawXPGain(std::int64_t gain) { rawXPGain_ += withoutBonuses(gain); }

void HuntingAnalyser::addLootedItems(const Item& item, const std::string& name) {
  PricedItems& kind = lootedItems_[item.id()];
  // The price is looked up at the first piece of a type and kept for the later ones, so that loot_
  // always holds count times price for it. The count starts at 0 here because the next line adds
  // the pieces.
  if (kind.count == 0) kind = {item.id(), name, 0, lootPrice(item.id())};
  kind.count += item.count();
  loot_ += kind.price * item.count();
  // Counted by name beside the map by id: two item types with the same name share one line in the
  // window and the exports.
  lootedItemsName_[name] += item.count();
  areListsShown_ = false;
}

void HuntingAnalyser::addSuppliesItems(std::uint16_t itemId) {
  PricedItems& kind = suppliesItems_[itemId];
  // As with loot, the price of the first use holds for the later ones. No method here reprices
  // supplies.
  if (kind.count == 0) kind = {itemId, itemName(itemId), 0, supplyPrice(itemId)};
  ++kind.count;
  supplies_ += kind.price;
}

void HuntingAnalyser::updateLootedItemValue(std::uint16_t itemId, std::uint32_t price) {
  const auto found = lootedItems_.find(itemId);
  // Revalues the pieces already counted by adding the difference. If 4 pieces go from 100 to 80,
  // loot_ changes by (80 - 100) * 4 = -80. The stored price is 64 bits wide and signed, so a fall
  // in price gives a negative difference. An item that was not looted is ignored, and the balance
  // follows at the next checkBalance().
  if (found != lootedItems_.end()) loot_ += (price - std::exchange(found->second.price, price)) * found->second.count;
}

void HuntingAnalyser::addDealDamage(std::uint32_t amount) {
  damage_ += amount;
  // The time is stored with the amount because step() decides by it when the tick is dropped.
  damageTicks_.push_back({amount, clockMillis()});
}

void HuntingAnalyser::addHealing(std::uint32_t amount) {
  healing_ += amount;
  healingTicks_.push_back({amount, clockMillis()});
}

void HuntingAnalyser::addMonsterKilled(const std::string& name) {
  ++killedMonsters_[name];
  areListsShown_ = false;
}

// The window

void HuntingAnalyser::setShowBaseXp(bool on) {
  config_.change().showBaseXp = on;
  updateWindow();
}

void HuntingAnalyser::refresh() {
  // First, so that the rates and the balance below belong to the present moment and the present
  // totals.
  step();
  showText("session", sessionLength(sessionStart));
  const std::pair<const char*, std::int64_t> figures[] = {
      {"xpGain", xpGain_},       {"xpHour", xpHour_},       {"rawXpGain", rawXPGain_},
      {"rawXpHour", rawXpHour_}, {"loot", loot_},           {"supplies", supplies_},
      {"balance", balance_},     {"damage", damage_},       {"damageHour", damageHour_},
      {"healing", healing_},     {"healHour", healingHour_}};
  for (const auto& [id, value] : figures) showText(id, figure(value));
  // The widget is "on" while supplies have cost more than the loot is worth; a balance of exactly
  // 0 leaves it off.
  find("balance").setOn(balance_ < 0);
  for (const char* id : {"rawXpLabel", "rawXpHourLabel"}) find(id).setVisible(config_->showBaseXp);

  // Sets the flag and leaves if it was set already. The figures above are written at each refresh,
  // but building the lists takes longer with each new name, so it waits for a change.
  if (std::exchange(areListsShown_, true)) return;
  showText("monster", listText(killedMonsters_, "\n", tr("None (monsters)")));
  find("lootedItems").find("loot").setText(listText(lootedItemsName_, "\n", tr("None (loot)")));
}

void HuntingAnalyser::fillMenu(Menu& menu) {
  // Fires the signal and clears nothing itself; starting the session is up to whoever is
  // connected.
  menu.option(N_("Start New Session"), [this] { newSessionAsked(); });
  menu.separator();
  menu.checkBox(N_("Show Raw XP"), config_->showBaseXp, [this](bool on) { setShowBaseXp(on); });
  menu.separator();
  menu.option(N_("Copy to Clipboard"), [this] { clipboardData(); });
  menu.option(N_("Save to File"), [this] { saveToFile(); });
  menu.option(N_("Export to Json"), [this] { saveToJson(); });
}

// Exports. Other programs read them, so they stay in English.

std::string HuntingAnalyser::sessionText() {
  // Loot or supplies may have changed since the last step(), and the text must not show a balance
  // that disagrees with them.
  checkBalance();
  // Has to live until the text is complete, since the helpers called below build parts of it.
  const InEnglish forOthers;
  std::string text = sessionHeading(sessionStart);
  const std::pair<const char*, std::int64_t> figures[] = {{"Raw XP Gain", rawXPGain_},
                                                          {"XP Gain", xpGain_},
                                                          {"XP/h", xpHour_},
                                                          {"Raw XP/h", rawXpHour_},
                                                          {"Loot", loot_},
                                                          {"Supplies", supplies_},
                                                          {"Balance", balance_},
                                                          {"Damage", damage_},
                                                          {"Damage/h", damageHour_},
                                                          {"Healing", healing_},
                                                          {"Healing/h", healingHour_}};
  for (const auto& [name, value] : figures) text += fmt::format("\n{}: {}", name, groupThousands(value));
  // The "\n\t" before each list indents its first line, and the same separator indents the rest.
  return fmt::format("{}\nKilled Monsters: \n\t{}\nLooted Items: \n\t{}", text, listText(killedMonsters_, "\n\t"),
                     listText(lootedItemsName_, "\n\t"));
}

void HuntingAnalyser::clipboardData() { Window::the().setClipboardText(sessionText()); }

void HuntingAnalyser::saveToFile() { exportAs("txt", toUtf8(sessionText())); }

void HuntingAnalyser::saveToJson() {
  checkBalance();
  const InEnglish forOthers;
  // The totals and rates are stored as grouped text, as a reader would see them, so a program that
  // reads them has to remove the grouping first.
  const Record all{{"Balance", groupThousands(balance_)},
                   {"Damage", groupThousands(damage_)},
                   {"DamageHour", groupThousands(damageHour_)},
                   {"Healing", groupThousands(healing_)},
                   {"HealingHour", groupThousands(healingHour_)},
                   {"KilledMonsters", listValue(killedMonsters_)},
                   {"Loot", groupThousands(loot_)},
                   {"LootedItems", listValue(lootedItemsName_)},
                   {"RawXPGain", groupThousands(rawXPGain_)},
                   {"RawXPGainHour", groupThousands(rawXpHour_)},
                   {"SessionEnd", momentText(unixTime())},
                   {"SessionLength", sessionLength(sessionStart)},
                   {"SessionStart", momentText(sessionStart)},
                   {"Supplies", groupThousands(supplies_)},
                   {"XPGain", groupThousands(xpGain_)},
                   {"XPGainHour", groupThousands(xpHour_)}};
  exportAs("json", jsonEncode(all, 2));
}

void HuntingAnalyser::exportAs(std::string_view extension, const std::string& content) const {
  // The name depends on the session's start and the extension alone, so a second export with the
  // same two gets the same path. If the date can't be formatted, its place stays empty and the
  // number still tells sessions apart.
  const std::string path = fmt::format("/Hunting_Session_{}_{}.{}",
                                       formatLocalTime(sessionStart, "%Y-%m-%d").value_or(""), sessionStart, extension);
  const bool isWritten = Files::the().write(path, content);
  auto* messages = loaded<TextMessages>();
  // The content has been written or has failed by now; without the message module the result just
  // isn't reported.
  if (!messages) return;
  if (isWritten)
    messages->displayStatus(tr("Hunting Session data has been saved to location '%s'", shownPlace(path)));
  else
    messages->displayFailure(tr("Hunting Session data could not be written to location '%s'", shownPlace(path)));
}

}  // namespace qn::game_analyser

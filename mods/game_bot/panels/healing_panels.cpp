// Panels that keep the character alive and supplied: spells, potions, equipment and food.

#include <fmt/format.h>

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/hunt.h"
#include "mods/game_bot/panels/panel_parts.h"
#include "rules/spells.h"

namespace qn::game_bot {
namespace {

// Item ids that the panels start with; the player can put other items in their place.
constexpr int kHealthPotion = 266, kManaPotion = 268, kLifeRing = 3052, kWornLifeRing = 3089, kMushroom = 3725;
constexpr int kRenewsShieldAfter = 90'000;  // milliseconds

/// The spell of one panel, which does not make the other panels wait. A script's spell does.
class PanelSpell {
 public:
  /// False when it is too early, or when he has not the mana for it.
  bool say(ScriptSet& set, const std::string& words, std::int64_t timeout) {
    // Null for words that the spell table does not know; those skip the mana check and are said
    // anyway.
    const Spell* spell = spellByWords(toLower(words));
    if (words.empty() || (spell && std::cmp_less(character().values().mana.value, spell->mana))) return false;
    const LiveTable& names = set.names();
    const std::int64_t last = timeOf(set, "lastSpell");
    // Equal stamps mean that a panel spoke last, since say writes both names with one time. A
    // later spell of a script changes just the first.
    const bool isOfPanel = last == names.get(kLastOfPanels).whole();
    // Say this panel spoke at 9000 with a timeout of 2500. If a script's spell followed at 10000,
    // the panel is held back until 12500; if another panel's did, that counts as 0 and the wait
    // ends at 11500.
    if (std::max(saidAt_, isOfPanel ? 0 : last) + timeout > set.now()) return false;
    saidAt_ = set.now();
    for (const char* stamp : {"lastSpell", kLastOfPanels}) names.set(stamp, saidAt_);
    game_bot::say(words);
    return true;
  }

 private:
  static constexpr const char* kLastOfPanels = "_lastPanelSpell";
  // Kept per panel, so each one's timeout runs from its own last words.
  std::int64_t saidAt_ = 0;
};

void buildHaste(ScriptSet& set, Widget& parent) {
  // The spell lives inside the closure, which has to be mutable for its time stamp to last from
  // one run to the next.
  const auto run = [&set, words = Stored(set, "autoHasteText"), spell = PanelSpell()]() mutable {
    if (!character().hasState(PlayerState::Haste) && spell.say(set, words.value().text(), 2500)) set.delay(5000);
  };
  set.macro(500, "Auto Haste", run, &parent);
  addStoredText(set, "autoHasteText", "utani hur", parent);
}

void buildManaShield(ScriptSet& set, Widget& parent) {
  const auto run = [&set, lastsUntil = std::int64_t{0}, spell = PanelSpell()]() mutable {
    const LocalPlayer& player = character();
    const bool isShielded = player.hasState(PlayerState::ManaShield) || player.hasState(PlayerState::NewManaShield);
    // A lost shield is renewed without waiting for the 90 seconds. As lastsUntil starts at 0, a
    // shield that was already up at the start is renewed once too, because its age is unknown.
    if (isShielded && set.now() <= lastsUntil) return;
    if (spell.say(set, "utamo vita", 200)) lastsUntil = set.now() + kRenewsShieldAfter;
  };
  set.macro(100, "Auto Mana Shield", run, &parent);
}

void buildAntiParalyze(ScriptSet& set, Widget& parent) {
  const auto run = [&set, words = Stored(set, "autoAntiParalyzeText"), spell = PanelSpell()]() mutable {
    if (character().hasState(PlayerState::Paralyze)) spell.say(set, words.value().text(), 750);
  };
  set.macro(100, "Anti Paralyze", run, &parent);
  addStoredText(set, "autoAntiParalyzeText", "utani hur", parent);
}

/// With the lowest number that no child has: the panel's id, and its key in the storage.
std::string numberedId(const Widget& parent, const std::string& base) {
  // With children "autoEquipItem1" and "autoEquipItem2" the result is "autoEquipItem3". As the
  // number is also the storage key, panels built in the same order find their own records again.
  int number = 1;
  while (parent.childById(base + std::to_string(number))) ++number;
  return base + std::to_string(number);
}

/// A panel that acts while a percentage lies between its two bars, which are its record's `min` and `max`.
Widget& addBandPanel(const char* style, const std::string& id, const char* what, const Stored& record, Widget& parent) {
  Widget& panel = createPanel(style, parent);
  // Has to be set before the next panel of this kind is built, or numberedId would hand out the
  // same id and both would share one record.
  panel.setId(id);
  // Reads the record at each call, so the bars' handler can store the new bound first and then ask
  // for the title again.
  const auto title = [record, what] {
    return fmt::format("{}% <= {} <= {}%", record.whole("min"), what, record.whole("max"));
  };
  bindTitle(panel, title(), record);
  for (const auto& [barId, bound] : {std::pair("scroll1", "min"), std::pair("scroll2", "max")}) {
    auto& bar = panel.find<ScrollBar>(barId);
    // Set before the handler is connected, so that showing the stored bound does not write it
    // back.
    bar.setValue(record.whole(bound));
    connect(&panel, bar.valueChanged, [&panel, record, bound = bound, title](std::int64_t value, double) {
      record.set(bound, value);
      panel.find("title").setText(title());
    });
  }
  return panel;
}

// Both ends count: with 0 and 80, a character at 80 percent is due and one at 81 is not. A minimum
// above the maximum makes the panel idle.
bool isDue(const Stored& band, int percent) {
  return band.isEnabled() && band.whole("min") <= percent && percent <= band.whole("max");
}

/// Of unknown words nobody can say.
bool canCast(const std::string& words) {
  const Spell* spell = spellByWords(toLower(words));
  const LocalPlayer::Values& values = character().values();
  return !words.empty() && (!spell || (spell->isFor(character().vocation()) && spell->level <= values.level &&
                                       std::cmp_less_equal(spell->mana, values.mana.value)));
}

/// The heal that he has just asked for goes before the panel's own, but not one that can come only now and then.
std::string healingWords(ScriptSet& set, const Stored& band) {
  // The script function answers with the words of the heal the player wants; if they name no known
  // spell, the panel's own words are used.
  const Spell* his = spellByWords(set.call("isPlayersTurn", "heal").text());
  // A spell whose own exhaustion is longer than that of the healing group would be refused for a
  // while after each cast, and waiting for it would leave the character unhealed.
  const bool isNext = his && his->exhaustion <= his->group.at(SpellGroup::Healing) && canCast(his->words);
  return isNext ? his->words : band.get("text").text();
}

void buildHealth(ScriptSet& set, Widget& parent) {
  const std::string id = numberedId(parent, "autoHealthPanel");
  const Stored band(set, id);
  // Comes before the panel is built, since the bars and the title read these fields. Values the
  // player has already stored stay.
  band.setDefaults({{"min", 0}, {"max", 80}, {"text", "exura"}});
  Widget& words = addBandPanel("DualScrollPanel", id, "hp", band, parent).find("text");
  words.setText(band.get("text").text());
  connect(&words, words.textChanged, [&words, band] { band.set("text", words.text()); });
  // The condition looks at the panel's own words, not at a heal the player asked for, and is
  // worked out afresh whenever it is asked.
  set.hunt().addReserve([band] { return band.isEnabled() && canCast(band.get("text").text()); });
  // Runs often so that a drop in health is noticed quickly; the 500 ms timeout of the spell, not
  // the macro's interval, limits how often words are said.
  set.macro(25, "", [&set, band, spell = PanelSpell()]() mutable {
    if (isDue(band, character().healthPercent()) && spell.say(set, healingWords(set, band), 500)) set.delay(200);
  });
}

// Shared by the health and mana potions, which differ in percentOf, the key and the first item.
// The record is returned so that the caller can build further conditions on it.
Stored buildPotion(ScriptSet& set, Widget& parent, const char* baseId, const char* what, int potion,
                   int (*percentOf)(const LocalPlayer&)) {
  const std::string id = numberedId(parent, baseId);
  const Stored band(set, id);
  band.setDefaults({{"item", potion}, {"min", 0}, {"max", 60}});
  bindItem(addBandPanel("DualScrollItemPanel", id, what, band, parent), "item", band, "item");
  set.macro(25, "", [&set, band, percentOf] {
    // An emptied item slot is stored as an id below kFirstItemId, and there is nothing to use
    // then.
    if (!isDue(band, percentOf(character())) || band.whole("item") < kFirstItemId) return;
    if (useRune(set, fromValue<std::uint16_t>(band.get("item")), &character(), 500)) set.delay(300);
  });
  return band;
}

void buildHealthItem(ScriptSet& set, Widget& parent) {
  const Stored band = buildPotion(set, parent, "autoHealthItemPanel", "hp", kHealthPotion,
                                  [](const LocalPlayer& player) { return player.healthPercent(); });
  // Holds while the panel is on and at least one of its potions is carried, whatever the health is
  // at that moment.
  set.hunt().addReserve([band] {
    return band.isEnabled() && character().inventoryCount(fromValue<std::uint16_t>(band.get("item"))) > 0;
  });
}

void buildMana(ScriptSet& set, Widget& parent) {
  buildPotion(set, parent, "autoManaItemPanel", "mana", kManaPotion, manaPercent);
}

void equip(ScriptSet& set, const Stored& record) {
  // The slot is checked before the cast, since a missing or damaged field reads as 0 and names no
  // slot.
  if (!record.isEnabled() || record.whole("slot") <= 0) return;
  const auto slot = static_cast<InventorySlot>(record.whole("slot"));
  const int ids[] = {record.whole("item1"), record.whole("item2")};
  // Either id counts as worn. That matters for items whose id changes when put on, such as the
  // default ring pair; without it the worn ring would be replaced again and again.
  if (const Item* worn = character().inventoryItem(slot); worn && std::ranges::count(ids, worn->id()) > 0) return;
  // The first id has precedence: the second is looked for when the first is an empty slot or not
  // found. One move ends the run, and the delay gives it time to arrive.
  for (int id : ids)
    if (const Item* item = id >= kFirstItemId ? session().findPlayerItem(fromValue<std::uint16_t>(id)) : nullptr) {
      moveItem(*item, Position::ofSlot(slot));
      return set.delay(1000);
    }
}

void buildEquip(ScriptSet& set, Widget& parent) {
  const std::string id = numberedId(parent, "autoEquipItem");
  const Stored record(set, id);
  // Just the first panel starts with the ring pair, and just while nothing is stored under its
  // key. The call after this one fills in a slot that is still missing, so it leaves the finger
  // alone.
  if (id == "autoEquipItem1" && !record.value().isTable())
    record.setDefaults({{"item1", kLifeRing}, {"item2", kWornLifeRing}, {"slot", toValue(InventorySlot::Finger)}});
  record.setDefaults({{"slot", 1}});
  Widget& panel = createPanel("TwoItemsAndSlotPanel", parent);
  panel.setId(id);
  bindTitle(panel, tr("Auto equip"), record);
  for (const char* item : {"item1", "item2"}) bindItem(panel, item, record, item);
  auto& slots = panel.find<ComboBox>("slot");
  // The list counts from 0 and slots from 1, so slot 9 is entry 8. A stored 0 shows the first
  // entry instead of asking for entry -1.
  slots.setCurrentIndex(std::max(record.whole("slot"), 1) - 1);
  connect(&slots, slots.optionChanged, [&slots, record] { record.set("slot", slots.currentIndex() + 1); });
  set.macro(250, "", [&set, record] { equip(set, record); });
}

void buildEating(ScriptSet& set, Widget& parent) {
  const std::string id = numberedId(parent, "autoEatingPanel");
  const Stored record(set, id);
  // The default row holds one food and four empty slots, which storedItems leaves out.
  addItemsPanel(id, tr("Auto eating"), record, {kMushroom, 0, 0, 0, 0}, parent);
  set.macro(15'000, "", [record] {
    // The check for an empty list comes before randomOf, which needs something to choose from.
    if (const auto foods = storedItems(record); record.isEnabled() && !foods.empty()) WantedItem{randomOf(foods)}.use();
  });
}

}  // namespace

std::span<const PanelBuilder> healingPanels() {
  // Static, because the returned span points into this array and must outlive the call.
  static constexpr PanelBuilder kPanels[] = {
      {"Haste", buildHaste},   {"ManaShield", buildManaShield}, {"AntiParalyze", buildAntiParalyze},
      {"Health", buildHealth}, {"HealthItem", buildHealthItem}, {"Mana", buildMana},
      {"Equip", buildEquip},   {"Eating", buildEating}};
  return kPanels;
}

}  // namespace qn::game_bot

/*
 * Declares the analyser that sums up a hunt, with the records it keeps for items, hits and
 * settings. Events enter through the add methods, step() derives rates and balance from the
 * totals, and the protected overrides put them into the window. Totals live in memory and can be
 * carried over by carry(), while the one setting lives in a character file.
 */
#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_analyser/analyser.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_analyser {

// Decides whether the two raw XP labels are visible. Raw XP is counted either way, so switching it
// on later shows the whole session.
struct HuntingConfig {
  bool showBaseXp = false;
};
DESCRIBE(HuntingConfig, showBaseXp)

/// The pieces of one item type, all at the price of the first.
struct PricedItems {
  std::uint16_t itemId = 0;
  std::string name;
  // A count of 0 marks an entry that the map has just created; the add methods then fill in its
  // name and price.
  std::int64_t count = 0, price = 0;
};
DESCRIBE(PricedItems, itemId, name, count, price)

/// A hit or a heal, by the millisecond clock.
struct Tick {
  std::int64_t amount = 0, tick = 0;
};
DESCRIBE(Tick, amount, tick)

/// The summary of a hunt, and its exports.
class HuntingAnalyser : public Analyser {
  OBJECT(HuntingAnalyser)
 public:
  explicit HuntingAnalyser(Object& module)
      : Analyser(module, {"huntingSessionAnalyser", "styles/hunting", N_("Hunt")}) {}

  void clear() override;
  void carry(CarriedFigures& figures) override {
    // The recent ticks are left out, as they go stale within seconds.
    figures(launchTime_, startExp_, xpGain_, rawXPGain_, loot_, supplies_, damage_, healing_, killedMonsters_,
            lootedItemsName_, lootedItems_, suppliesItems_, xpHour_, rawXpHour_, damageHour_, healingHour_, balance_);
    // The lists may have been replaced, so the next refresh has to write them again.
    areListsShown_ = false;
  }
  void step() override;
  void loadConfigJson() override { config_.reload(); }
  void saveConfigJson() override { config_.save(); }

  /// The first total that a session hears of.
  void setupStartExp(std::int64_t total);
  void addXpGain(std::int64_t gain);
  void addRawXPGain(std::int64_t gain);
  void addLootedItems(const Item& item, const std::string& name);
  void addSuppliesItems(std::uint16_t itemId);
  void updateLootedItemValue(std::uint16_t itemId, std::uint32_t price);
  void addDealDamage(std::uint32_t amount);
  void addHealing(std::uint32_t amount);
  void addMonsterKilled(const std::string& name);
  // Negative when the hunt costs more than it brings: 500 of loot and 800 of supplies give -300.
  void checkBalance() { balance_ = loot_ - supplies_; }
  void setShowBaseXp(bool on);

  void clipboardData();
  void saveToFile();
  void saveToJson();

  Signal<"onNewSessionAsk"> newSessionAsked;
  Signal<"onReset"> wasReset;

 protected:
  // Freshly built widgets hold no lists yet, whatever was shown before.
  void onBuild() override { areListsShown_ = false; }
  void onReset() override { wasReset(); }
  void refresh() override;
  void fillMenu(Menu& menu) override;

 private:
  using Counts = std::map<std::string, std::int64_t>;

  std::string sessionText();
  void exportAs(std::string_view extension, const std::string& content) const;

  CharacterFile<HuntingConfig> config_{"huntingsessionanalyser.json"};
  std::int64_t launchTime_ = 0, startExp_ = 0;
  std::int64_t xpGain_ = 0, rawXPGain_ = 0, loot_ = 0, supplies_ = 0, damage_ = 0, healing_ = 0;
  std::int64_t xpHour_ = 0, rawXpHour_ = 0, damageHour_ = 0, healingHour_ = 0, balance_ = 0;  // as of the last step
  Counts killedMonsters_, lootedItemsName_;
  std::map<std::uint16_t, PricedItems> lootedItems_, suppliesItems_;
  std::vector<Tick> damageTicks_, healingTicks_;  // of the last seconds, for scripts
  // False makes the next refresh() rewrite both lists.
  bool areListsShown_ = false;
};

}  // namespace qn::game_analyser

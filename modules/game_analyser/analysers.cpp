/*
 * Owns the analysers and joins them to the game, to scripts and to the selector window. onInit()
 * makes them once; each game start then begins sessions, lays carried figures over them, starts
 * listening, restores the windows and begins the step that runs once a second. Events from the
 * server and calls from scripts meet in the same on... methods, which pass each report to the
 * analysers that count it. At the end of a game the figures are packed up for a possible return.
 * All of this works on the one Members object, which has to exist before members() is used.
 */
#include "modules/game_analyser/analysers.h"

#include <cmath>

#include "engine/base/ownership.h"
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "modules/game_analyser/classes/boss_cooldown.h"
#include "modules/game_analyser/classes/drop_tracker.h"
#include "modules/game_analyser/classes/gold.h"
#include "modules/game_analyser/classes/hunting.h"
#include "modules/game_analyser/classes/impact.h"
#include "modules/game_analyser/classes/input.h"
#include "modules/game_analyser/classes/party_hunt.h"
#include "modules/game_analyser/classes/xp.h"
#include "modules/game_analyser/target_dialog.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_lootsplitter/loot_splitter.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_skills/experience.h"
#include "modules/modulelib/handover.h"

namespace qn {

using namespace game_analyser;

MODULE(game_analyser, Analysers, 1900)

struct game_analyser::Members {
  // Stays the first field: the initialisers below use it, and fields are initialised in the order
  // of their declaration.
  Object& module;
  // Loot and supply get the same object, since both keep their settings in it. It has to be
  // declared before them.
  GainAndWasteFile gainAndWaste = std::make_shared<SharedGoldFile>();

  Ref<LazyWindow> selector =
      make<LazyWindow>(module, LazyWindow::Description{"analyserSelector", "analyser", N_("Analytics")});
  Ref<HuntingAnalyser> hunting = make<HuntingAnalyser>(module);
  Ref<LootAnalyser> loot = make<LootAnalyser>(module, gainAndWaste);
  Ref<SupplyAnalyser> supply = make<SupplyAnalyser>(module, gainAndWaste);
  Ref<ImpactAnalyser> impact = make<ImpactAnalyser>(module);
  Ref<InputAnalyser> input = make<InputAnalyser>(module);
  Ref<XPAnalyser> xp = make<XPAnalyser>(module);
  Ref<DropTrackerAnalyser> drops = make<DropTrackerAnalyser>(module);
  Ref<PartyHuntAnalyser> party = make<PartyHuntAnalyser>(module);
  Ref<BossCooldown> bosses = make<BossCooldown>(module);

  /// By the ids of their buttons.
  std::array<std::pair<const char*, Analyser*>, 9> all{{{"huntingButton", hunting.get()},
                                                        {"lootButton", loot.get()},
                                                        {"supplyButton", supply.get()},
                                                        {"impactButton", impact.get()},
                                                        {"damageButton", input.get()},
                                                        {"xpButton", xp.get()},
                                                        {"dropButton", drops.get()},
                                                        {"partyButton", party.get()},
                                                        {"bossButton", bosses.get()}}};

  // Serves packing and unpacking alike. The values are passed without names, so both runs depend
  // on visiting the analysers and their fields in the same order, with the session's start ahead
  // of each analyser's own fields.
  void carry(CarriedFigures& figures) {
    for (const auto& [buttonId, analyser] : all) {
      figures(analyser->sessionStart);
      analyser->carry(figures);
    }
  }
};

namespace {
// The selector's height when it opens, and the least height it gets when it is moved without being
// minimized.
constexpr int kSelectorHeight = 237;
}  // namespace

Class& Analysers::type() {
  using Self = Analysers;
  using At = std::optional<Point>;
  static Class c =
      Class::of<Self>("Analysers", Controller::type())
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("toggle", &Self::toggle)
          .operation("toggleAnalysers", &Self::toggleAnalysers)
          .operation("startNewSession", [](Self& self, const Value& login) { self.startNewSession(login.isTrue()); })
          .operation("moveAnalyser",
                     [](Self& self, Widget& column, int height, const Value& minimized) {
                       // A height of 100 becomes 237 for a full window but stays 100 for a
                       // minimized one.
                       const int least = minimized.isTrue() ? 0 : kSelectorHeight;
                       return &self.members().selector->moveTo(column, std::max(height, least), minimized.isTrue());
                     })
          .operation("moveChildAnalyser",
                     [](Self& self, const std::string& type, Widget& column, int height, const Value& minimized) {
                       return self.moveChildAnalyser(type, column, height, minimized.isTrue());
                     })
          .operation("onOpen", [](Self& self) { self.members().selector->window().setHeight(kSelectorHeight); })
          .operation("onlineAnalyser", [](Self& self) { self.startNewSession(true); })
          .operation("offlineAnalyser", &Self::saveAll)
          .operation("onLootStats", &Self::onLootStats)
          .operation("onSupplyTracker", &Self::onSupplyTracker)
          .operation("onImpactTracker", &Self::onImpactTracker)
          .operation("onKillTracker", &Self::onKillTracker)
          .operation("onPartyAnalyzer",
                     [](Self& self, std::uint32_t seconds, std::uint32_t leaderId, std::uint8_t priceType,
                        std::vector<event::PartyMember> members, std::vector<event::PartyMemberName> names) {
                       // Scripts pass the report in pieces. They are put together here into the
                       // same event that hearHunt() passes on whole.
                       self.members().party->onPartyAnalyzer(
                           {seconds, leaderId, priceType, std::move(members), std::move(names)});
                     })
          .operation("onBossCooldown",
                     [](Self& self, const std::vector<event::CoolingBoss>& list) {
                       self.members().bosses->setupCooldown(list);
                     })
          .operation("onExperienceChange",
                     [](Self& self, const Value&, std::uint64_t total) { self.onExperienceChange(total); })
          .operation("onLevelChange", [](Self& self) { self.members().xp->updateWindow(); })
          .operation("onPartyMembersChange", [](Self& self) { self.members().party->scheduleUpdate(); })
          .operation("onShieldChange", [](Self& self, const Creature& creature,
                                          Shield shield) { self.members().party->onShieldChange(creature, shield); })
          .operation("loadGainAndWastConfigJson", [](Self& self) { self.members().loot->loadConfigJson(); })
          .operation("saveGainAndWastConfigJson", [](Self& self) { self.members().loot->saveConfigJson(); })
          .operation("managerDropTracker",
                     [](Self& self, std::uint16_t id, bool on) { self.members().drops->managerDropItem(id, on); })
          .operation("isInDropTracker",
                     [](Self& self, std::uint16_t id) { return self.members().drops->isInDropTracker(id); })
          .operation("onHuntingExtra", [](Self& self, At at) { return self.members().hunting->showMenu(at); })
          .operation("onLootingExtra", [](Self& self, At at) { return self.members().loot->showMenu(at); })
          .operation("onSupplyExtra", [](Self& self, At at) { return self.members().supply->showMenu(at); })
          .operation("onImpactExtra", [](Self& self, At at) { return self.members().impact->showMenu(at); })
          .operation("onInputExtra", [](Self& self, At at) { return self.members().input->showMenu(at); })
          .operation("onXPExtra", [](Self& self, At at) { return self.members().xp->showMenu(at); })
          .operation("onDropTrackerExtra", [](Self& self, At at) { return self.members().drops->showMenu(at); })
          .operation("onPartyHuntExtra", [](Self& self, At at) { return self.members().party->showMenu(at); })
          .operation("onBossExtra", [](Self& self, At at) { return self.members().bosses->showMenu(at); })
          .operation("toggleBossCDFocus", [](Self& self, bool on) { self.members().bosses->toggleBossCDFocus(on); })
          .operation("checkBossSearch",
                     [](Self& self, const Value& text) { self.members().bosses->checkBossSearch(text.text()); })
          .operation("updateBossFocus", [](Self& self) { self.members().bosses->updateBossFocus(); })
          .operation("clearSearch", [](Self& self) { self.members().bosses->clearSearch(); })
          .operation("getLeaderLootType", [](Self& self) { return static_cast<int>(self.members().party->lootType()); })
          .operation("isLeaderParty", [](Self&) { return isLeaderParty(); })
          .operation("formatLargeNumber",
                     [](Self&, const Value& value) {
                       // A named local, so that it lasts until the text has been made; a temporary
                       // would end before the next line.
                       const InEnglish forScripts;
                       // The fraction is cut off before the conversion, so 1999.9 counts as 1999
                       // and -1999.9 as -1999.
                       return formatLargeNumber(roundToWhole(std::trunc(numberOrZero(value))));
                     })
          .operation("getCombatName",
                     [](Self&, std::optional<int> id) {
                       // The range is checked before the cast, so a missing id, -1 or 256 gives
                       // "Unknown" and isn't turned into some element.
                       const bool isElement = id && *id >= 0 && *id <= UINT8_MAX;
                       return isElement ? getCombatName(static_cast<CombatElement>(*id)) : "Unknown";
                     })
          .operation("checkNumber", [](Self&, Widget& edit, const std::string& text) { checkNumber(edit, text); })
          .operation("expForLevel", [](Self&, int level) { return game_skills::expForLevel(level); })
          .operation("expToAdvance",
                     [](Self&, int level, std::int64_t points) { return game_skills::expToAdvance(level, points); })
          .property("openedWindows", [](Self& self) {
            // Holds the window of every analyser under its button's id, whether it is open or not,
            // in spite of the property's name.
            std::map<std::string, Ref<Widget>> windows;
            for (const auto& [buttonId, analyser] : self.members().all) windows[buttonId] = &analyser->window();
            return windows;
          });
  return c;
}

// Both are defined here because Members is an incomplete type in the header, and the unique_ptr
// needs the whole type to delete it.
Analysers::Analysers() = default;
Analysers::~Analysers() = default;

// Compares with the name of the class, such as "XPAnalyser", and not with the button's id. Before
// onInit() there are no analysers, so the answer is empty and members() must not be used.
Value Analysers::part(Name name) const {
  if (!members_) return {};
  for (const auto& [buttonId, analyser] : members_->all)
    if (analyser->classOf().name() == name) return Ref<Object>(analyser);
  return {};
}

void Analysers::onInit() {
  // Comes first, since everything below, and each handler connected here, reaches the analysers
  // through members().
  members_.reset(new Members{*this});
  Members& m = members();
  // The toolbar may not be loaded. Then `button_` stays empty, which showButtons() allows for.
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(this, {"analyzerButton", tr("Open analytics selector window"),
                                               "/images/options/analyzers", [this] { toggle(); }});

  endWith(this, *m.selector);
  // The buttons are connected when the selector's window has been built, as there are no widgets
  // to find before that.
  connect(this, m.selector->built, [this](DockedWindow& docked) { setUpSelector(docked.window()); });
  connect(this, m.selector->openChanged, [this] { showButtons(); });
  for (const auto& [buttonId, analyser] : m.all) {
    endWith(this, *analyser);
    analyser->create();
    connect(this, analyser->openChanged, [this] { showButtons(); });
  }
  // Passing false keeps the character's settings as they are and leaves out the party hunt and the
  // boss list.
  connect(this, m.hunting->newSessionAsked, [this] { startNewSession(false); });
  connect(this, m.drops->removalAsked, [this, &m] {
    confirm(tr("Drop Tracker"), tr("Do you want to remove all items from the drop tracker?"),
            [&m] { m.drops->removeAllItems(); });
  });
  // Input and impact follow the hunt, so that a reset of the hunting analyser alone doesn't leave
  // them measuring an older session.
  connect(this, m.hunting->wasReset, [&m] {
    m.input->reset();
    m.impact->reset();
  });
}

// The order matters. A new session clears everything, so it has to come before the carried figures
// are unpacked; listening begins after that, because hearHunt() reports the present experience at
// once and should find the carried figures in place.
void Analysers::onGameStart() {
  startNewSession(true);
  // Empty unless the last game left figures that are still valid. They include each session's
  // start, which replaces the one just set.
  if (auto figures = takeOver<CarriedFigures>()) {
    figures->startUnpacking();
    members().carry(*figures);
  }
  hearHunt();
  hearCyclopedia();
  members().selector->restore();
  for (const auto& [buttonId, analyser] : members().all) analyser->restore();
  // Every analyser steps, even with its window closed, because time passes for its figures too.
  // Stepping before updating lets an open window show this second's state.
  const auto step = [this] {
    for (const auto& [buttonId, analyser] : members().all) {
      analyser->step();
      analyser->updateWindow();
    }
  };
  cycleNamed("step", step, 1000);
}

// The boss list is emptied before packing, so its old entries don't travel along. The other
// figures are handed over only for a lost connection; after a logout the next game starts from
// nothing.
void Analysers::onGameEnd() {
  members().bosses->clear();
  CarriedFigures figures;
  members().carry(figures);
  handOver(std::move(figures), Outlasts::LostConnection);
}

void Analysers::saveAll() {
  // Saving goes before the clearing below, so that the boss analyser still has its data when its
  // settings are written.
  for (const auto& [buttonId, analyser] : members().all) analyser->saveConfigJson();
  members().bosses->clear();
}

// The windows

void Analysers::show() { members().selector->open(); }
void Analysers::hide() { members().selector->close(); }
void Analysers::toggle() { members().selector->isOpen() ? hide() : show(); }

void Analysers::setUpSelector(Widget& selector) {
  // The id is copied into each handler, since the loop's binding is gone by the time a button is
  // clicked.
  for (const auto& [buttonId, analyser] : members().all)
    connect(this, selector.find(buttonId).clicked, [this, id = buttonId] { toggleAnalysers(id); });
  // The splitter is looked up at each click, so it may be loaded or unloaded after the selector
  // was built.
  connect(this, selector.find("lootSplitterButton").clicked, [] {
    if (auto* splitter = loaded<LootSplitter>()) splitter->toggle();
  });
}

// Runs whenever the selector or an analyser opens or closes. The toolbar button is set first
// because it exists without the selector's window; the rest needs that window and is skipped until
// it has been built.
void Analysers::showButtons() {
  if (button_) button_->setOn(members().selector->isOpen());
  const Widget* selector = members().selector->builtWindow();
  if (!selector) return;
  for (const auto& [buttonId, analyser] : members().all)
    if (Widget* button = selector->descendantById(buttonId)) button->setOn(analyser->isOpen());
}

// An id that matches no button changes nothing.
void Analysers::toggleAnalysers(const std::string& buttonId) {
  for (const auto& [id, analyser] : members().all)
    if (id == buttonId) analyser->isOpen() ? analyser->close() : analyser->open();
}

// `type` is matched with the id in the window's description, which is a different name from the
// button's id. With no match the result is null and nothing moves.
Widget* Analysers::moveChildAnalyser(const std::string& type, Widget& column, int height, bool isMinimized) {
  for (const auto& [buttonId, analyser] : members().all)
    if (analyser->description().id == type) return &analyser->moveTo(column, height, isMinimized);
  return nullptr;
}

// The hunt

void Analysers::startNewSession(bool isLogin) {
  for (const auto& [buttonId, analyser] : members().all) {
    // The boss list isn't a measurement of the hunt, so it has no session to begin, not even at a
    // login.
    if (analyser == members().bosses.get()) continue;
    if (!isLogin) {
      if (analyser != members().party.get()) analyser->reset();  // that hunt is everybody's
      continue;
    }
    // A login takes these steps instead of calling reset(), so onReset() doesn't run, and the
    // settings are read before the window is drawn from them. The party hunt is included here.
    analyser->clear();
    analyser->sessionStart = unixTime();
    analyser->loadConfigJson();
    analyser->updateWindow();
  }
}

// Runs at each game start, so the connections belong to phase() and not to the module; tied to the
// module, they would pile up and count each event once more with every game.
void Analysers::hearHunt() {
  Members& m = members();
  connect(phase(), Session::heard<event::LootStats>(),
          [this](const event::LootStats& looted) { onLootStats(*make<Item>(looted.item), looted.name); });
  connect(phase(), Session::heard<event::SupplyTracker>(),
          [this](const event::SupplyTracker& used) { onSupplyTracker(used.itemId); });
  connect(phase(), Session::heard<event::ImpactTracker>(),
          [this](const event::ImpactTracker& hit) { onImpactTracker(hit.kind, hit.amount, hit.element, hit.target); });
  // The kill brings plain item data, while onKillTracker() takes Item objects as scripts do, so
  // each one is made first.
  connect(phase(), Session::heard<event::KillTracker>(), [this](const event::KillTracker& kill) {
    std::vector<Ref<Item>> dropped;
    for (const ItemData& item : kill.droppedItems) dropped.push_back(make<Item>(item));
    onKillTracker(kill.monsterName, kill.outfit, dropped);
  });
  follow<event::BossCooldown>([&m](const event::BossCooldown& list) { m.bosses->setupCooldown(list.cooldowns); });
  follow<event::PartyAnalyzer>([&m](const event::PartyAnalyzer& report) { m.party->onPartyAnalyzer(report); });
  connect(phase(), Session::heard<event::PartyMembersChange>(), [&m] { m.party->scheduleUpdate(); });
  connectEvery(phase(), &Creature::shieldChanged,
               [&m](Creature& creature, Shield shield) { m.party->onShieldChange(creature, shield); });

  LocalPlayer& player = needed(session().localPlayer());
  // Forgets the last character's total. Otherwise the difference between two characters would
  // count as a gain.
  lastExp_.reset();
  // At level 0 the player's values aren't there yet. Taking their 0 as the first total would turn
  // the next report, say 5,000,000, into a gain of that size.
  if (player.values().level > 0) onExperienceChange(player.values().experience);
  connect(phase(), player.experienceChanged, [this](LocalPlayer&, std::uint64_t total) { onExperienceChange(total); });
  connect(phase(), player.levelChanged, [&m] { m.xp->updateWindow(); });
}

void Analysers::hearCyclopedia() {
  auto* cyclopedia = loaded<Cyclopedia>();
  // Without the cyclopedia the analysers still count; they only miss its price changes and its
  // drop tracker switch.
  if (!cyclopedia) return;
  Members& m = members();
  connect(phase(), cyclopedia->items().valueChanged, [&m](std::uint16_t itemId, std::uint32_t) {
    // The signal's own value is left unused, and the price is asked for anew, so that hunting and
    // loot are given the same number.
    const auto price = static_cast<std::uint32_t>(lootPrice(itemId));  // a coin keeps its worth
    m.hunting->updateLootedItemValue(itemId, price);
    m.loot->updateBasePriceFromLootedItems(itemId, price);
    m.supply->updateWidget(itemId);
  });
  // The first function answers whether an item is tracked, the second switches it. Both work on
  // the list that the script operations use.
  cyclopedia->items().dropTrackers.add(phase(), name(), 0,
                                       {[&m](std::uint16_t itemId) { return m.drops->isInDropTracker(itemId); },
                                        [&m](std::uint16_t itemId, bool on) { m.drops->managerDropItem(itemId, on); }});
}

// Each of the two keeps its own tally. The item may be a temporary made for this call, so a plain
// reference to it must not be kept.
void Analysers::onLootStats(const Item& item, const std::string& name) {
  members().hunting->addLootedItems(item, name);
  members().loot->addLootedItems(item, name);
}

void Analysers::onSupplyTracker(std::uint16_t itemId) {
  members().hunting->addSuppliesItems(itemId);
  members().supply->addSuppliesItems(itemId);
}

// Healing and dealt damage count for the hunt and for impact, but only impact gets the element.
// Received damage goes to input alone, the one place where `target` is used. Other kinds are
// dropped.
void Analysers::onImpactTracker(Impact kind, std::uint32_t amount, CombatElement element, const std::string& target) {
  Members& m = members();
  if (kind == Impact::Healing) {
    m.hunting->addHealing(amount);
    m.impact->addHealing(amount);
  } else if (kind == Impact::DamageDealt) {
    m.hunting->addDealDamage(amount);
    m.impact->addDealDamage(amount, element);
  } else if (kind == Impact::DamageReceived) {
    m.input->addInputDamage(amount, element, target);
  }
}

void Analysers::onKillTracker(const std::string& name, const Outfit& outfit, const std::vector<Ref<Item>>& dropped) {
  members().hunting->addMonsterKilled(name);
  members().drops->checkMonsterKilled(name, outfit, dropped);
}

// Turns totals into gains. A first report of 1000 gives 0, then 1500 gives 500. A fall to 1200
// gives -300 and adds nothing, but becomes the new base, so 1300 afterwards counts as 100.
void Analysers::onExperienceChange(std::uint64_t reported) {
  constexpr std::uint64_t kMost = 1ULL << 53;  // beyond the highest level, and gains can still be added up
  // Limited while still unsigned, so the cast can't turn negative and the subtraction below can't
  // overflow.
  const auto total = static_cast<std::int64_t>(std::min(reported, kMost));
  Members& m = members();
  // The exchange stores the new total and yields the old one in a single step. With no old one,
  // value_or() takes the total itself, which makes the gain 0.
  const std::int64_t gain = total - std::exchange(lastExp_, total).value_or(total);
  // Both are told the total on every report, even without a gain, and before any gain is added.
  m.hunting->setupStartExp(total);
  m.xp->setupStartExp(total);
  if (gain <= 0) return;
  m.hunting->addRawXPGain(gain);
  m.hunting->addXpGain(gain);
  m.xp->addRawXPGain(gain);
  m.xp->addXpGain(gain);
}

}  // namespace qn

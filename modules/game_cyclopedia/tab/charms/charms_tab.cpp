/*
 * Shows the charms a player can unlock, upgrade and bind to finished creatures, and turns button
 * presses into requests. Charm data from the session arrives in load, which stores it, picks the
 * charm to show and fills the lists. That charm is kept as a copy in shown_, which the detail
 * area, the prices and the buttons read. Selections, search text, balance changes and open
 * payments come in through connections made in onShow, which redo the parts they affect. The
 * button operations end in ask, which puts a question to the player and leaves the sending to its
 * callback.
 */
#include "modules/game_cyclopedia/tab/charms/charms_tab.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/capitals.h"
#include "modules/modulelib/payments.h"

namespace qn::game_cyclopedia {
namespace {

constexpr int kIconSize = 32;
constexpr std::int16_t kAllCharms = -58;  // what servers expect as the charm of a reset

// An unknown race falls back to a default Race, so callers test for an empty name instead of a
// missing race.
std::string nameOrEmpty(std::uint16_t raceId) { return ThingTypes::the().race(raceId).value_or(Race()).name; }

/// On a "CharmIcon".
void showIcon(Widget& icon, const event::Charm& charm, bool hasTiers) {
  // The icons lie side by side in one image, indexed by charm id: charm 3 is cut out from x = 96,
  // 32 pixels wide.
  icon.find("image").change(&ComputedStyle::imageClip, {charm.id * kIconSize, 0, kIconSize, kIconSize});
  icon.find("lockedMask").setVisible(!isUnlocked(charm));
  // There are border images for tiers 1 to kCharmTiers, so a locked charm at tier 0 gets none and
  // no image name is built for it.
  const bool hasBorder = hasTiers && charm.tier >= 1 && charm.tier <= kCharmTiers;
  icon.find("border").setVisible(hasBorder);
  if (hasBorder) showImage(icon.find("border"), fmt::format("charms/border/backdrop_charmgrade{}", charm.tier));
}

/// On a "CyclopediaAmount".
void showAmount(Widget& amount, const std::string& text, ResourceType currency, bool isCovered) {
  showPrice(amount.find("Value"), text, isCovered);
  const char* points = session().clientVersion() >= kFirstWithCharmTiers ? "monster-icon-bonuspoints" : "icon-charm";
  showImage(amount.find("Icon"), currency == ResourceType::CharmPoints        ? points
                                 : currency == ResourceType::MinorCharmEchoes ? "minor-charm-echoes"
                                                                              : "icon-goldcoin");
}

std::string removalText(const event::Charm& charm) {
  return tr("Do you want to remove the Charm %s from this creature? This will cost you %s gold pieces.", charm.name,
            groupThousands(charm.removeCost));
}

}  // namespace

Class& CharmsTab::type() {
  using Self = CharmsTab;
  // Built once, on the first call. The search operation writes into the search field instead of
  // filtering by itself, so the field and the creature list cannot disagree.
  static Class c =
      Class::of<Self>("Charms", Tab::type())
          .property("Monsters", [](Self& self) { return self.monsters_; })
          .property("SelectedCreature", &Self::chosenCreature)
          .property("redirect", [](Self& self) { return self.shown_ ? std::optional(self.shown_->id) : std::nullopt; })
          .operation("loadCharms", &Self::load)
          .operation("searchCharmMonster",
                     [](Self& self, const std::string& text) { self.page().find("SearchEdit").setText(text); })
          .operation("actionCharmButton", &Self::actionCharmButton)
          .operation("actionSelectCharmButton", &Self::bindCharm)
          .operation("clearCharm", &Self::clearCharm)
          .operation("resetAllCharms", &Self::resetAllCharms);
  return c;
}

void CharmsTab::onGameStart() {
  // Connected for the whole game and not just while the tab is open; load drops what arrives while
  // the tab is not shown.
  connect(this, Session::heard<event::CharmData>(), [this](const event::CharmData& data) { load(data); });
}

void CharmsTab::onShow(Widget& page) {
  // Settled before anything is drawn, since names, prices, balances and the category filter all
  // depend on it.
  hasTiers_ = session().clientVersion() >= kFirstWithCharmTiers;
  shown_.reset();
  // Without tiers there are no categories, no reset and no separate binding row, so these are
  // hidden and the two lists are anchored to the edges of their parents instead.
  if (!hasTiers_) {
    for (const char* id : {"categories", "ResetBase", "BindingBase"}) page.find(id).hide();
    page.find("CharmList").anchor(AnchorEdge::Top, "parent", AnchorEdge::Top);
    page.find("CharmList").setMargin(&Borders::top, 0);
    page.find("CreatureList").anchor(AnchorEdge::Bottom, "parent", AnchorEdge::Bottom);
  }
  const auto categories = make<RadioGroup>();
  for (const char* id : {"MajorCharms", "MinorCharms"}) categories->addWidget(page.find(id));
  categories->selectWidget(categories->firstWidget());
  // Connected after the first button has been selected, so that this initial selection does not
  // list charms before their data has come.
  connect(&page, categories->selectionChanged, [this] { listCharms(); });

  // Clearing the selection, as listCharms does before it refills the list, yields no charm here
  // and leaves the shown one as it is.
  connect(&page, page.find<ListView>("CharmList").selectionChanged, [this](ListView& list, const Value&) {
    if (const auto* charm = list.selected<event::Charm>()) selectCharm(*charm);
  });
  connect(&page, page.find<ListView>("CreatureList").selectionChanged, [this] { showChoice(); });
  connect(&page, page.find("SearchEdit").textChanged, [this] { listCreatures(); });
  connect(&page, page.find("UnlockButton").clicked, [this] { actionCharmButton(); });
  connect(&page, page.find("SelectButton").clicked, [this] { bindCharm(); });
  connect(&page, page.find("ClearButton").clicked, [this] { clearCharm(); });
  connect(&page, page.find("ResetButton").clicked, [this] { resetAllCharms(); });
  // An open payment blocks the buttons, so each method that enables one runs again. The creature
  // list is not rebuilt, which would lose the chosen creature.
  connect(&page, payments().changed, [this] {
    showResetCost();
    showPrices();
    showChoice();
  });
  connect(&page, session().balanceChanged, [this, &page] {
    showResetCost();
    // The charm rows mark whether their price is covered, so they depend on the balance too.
    page.find<ListView>("CharmList").refresh();
    showPrices();
    showChoice();
  });
  // Sent after the connections above are in place. The lists are filled by load once charm data
  // arrives.
  session().send(request::RequestBestiaryCategories{});
}

// Gold is the player's total money. Other currencies are read from the player where charms have
// tiers, a missing one counting as 0; without tiers the points of the last charm data are used.
std::uint64_t CharmsTab::balance(ResourceType currency) const {
  if (currency == ResourceType::BankBalance) return totalMoney();
  return hasTiers_ ? needed(session().localPlayer()).resourceBalance(currency).value_or(0) : charmPoints_;
}

// The charms

void CharmsTab::load(const event::CharmData& data) {
  if (!isShown()) return;
  // Stored before anything is drawn, because the price displays below compare against it through
  // balance.
  charmPoints_ = data.charmPoints;
  resetCost_ = data.resetAllCost;
  showResetCost();
  if (!hasTiers_) cyclopedia().ui().find("CharmsBase").find("Value").setText(groupThousands(data.charmPoints));

  monsters_ = data.finishedRaceIds;
  // Sorted without regard to case. A race without a name sorts under a made-up key such as
  // "unnamed_12", which is used for the order alone and not displayed.
  std::ranges::stable_sort(monsters_, {}, [](std::uint16_t raceId) {
    const std::string name = nameOrEmpty(raceId);
    return name.empty() ? fmt::format("unnamed_{}", raceId) : toLower(name);
  });
  charms_ = listedCharms(data.charms, hasTiers_);
  for (const event::Charm& charm : charms_)
    if (charm.assigned && charm.raceId == 0) warning("Cyclopedia.CreateCharmItem - no race id provided");

  // Looked up by id in the new charms before shown_ is reset, so that the shown charm is picked
  // again with its new state. If it is gone, the first of the category follows, or the first of
  // all when the category is empty.
  const auto again = std::ranges::find(charms_, shown_ ? shown_->id : -1, &event::Charm::id);
  const std::vector<event::Charm> listed = charmsOfCategory();
  shown_.reset();
  if (!charms_.empty())
    selectCharm(again != charms_.end() ? *again : listed.empty() ? charms_.front() : listed.front());
  page().find("detail").setVisible(shown_.has_value());
  // Comes last because it marks the row of shown_, which has just been settled.
  listCharms();
}

void CharmsTab::showResetCost() {
  // Before a cost is known, the reset widgets stay as they are.
  if (!resetCost_) return;
  const bool canReset = *resetCost_ <= totalMoney();
  showPrice(page().find("ResetBase").find("Value"), groupThousands(*resetCost_), canReset);
  page().find("ResetButton").setEnabled(canReset && !payments().isOpen());
}

std::vector<event::Charm> CharmsTab::charmsOfCategory() const {
  const auto category = page().find("MajorCharms").isChecked() ? CharmCategory::Major : CharmCategory::Minor;
  std::vector<event::Charm> listed = charms_;
  // The type is used without a null test: charms_ comes from listedCharms, which keeps the charms
  // that the catalogue knows.
  if (hasTiers_)
    std::erase_if(listed, [&](const event::Charm& charm) { return charmType(charm.id)->category != category; });
  return listed;
}

void CharmsTab::listCharms() {
  auto& list = page().find<ListView>("CharmList");
  list.select({});
  // The list keeps this callback to fill rows later, hence the weak pointer, which is tested
  // before each use.
  list.setItems(charmsOfCategory(), &event::Charm::id,
                [self = Weak<CharmsTab>(this)](Widget& item, const event::Charm& charm) {
                  if (self) self->fillCharm(item, charm);
                });
  if (shown_) list.selectKey(shown_->id);
}

void CharmsTab::fillCharm(Widget& item, const event::Charm& charm) const {
  item.setId(std::to_string(charm.id));
  item.setText(hasTiers_ ? charmType(charm.id)->name : charm.name);
  showIcon(item.find("icon"), charm, hasTiers_);
  showRace(item.find("Sprite"), charm.assigned ? charm.raceId : 0);
  const CharmOffer offer = offerFor(charm, hasTiers_);
  // A locked charm shows its unlock price, an unlocked one that is bound shows the gold for its
  // removal, and an unlocked free one shows 0. The upgrade price appears in the detail area
  // instead.
  const std::uint32_t price = !isUnlocked(charm) ? offer.price : charm.assigned ? charm.removeCost : 0;
  const ResourceType currency = isUnlocked(charm) ? ResourceType::BankBalance : offer.currency;
  showAmount(item.find("PriceBase"), groupThousands(price), currency, price <= balance(currency));
}

// The one that is shown

void CharmsTab::selectCharm(const event::Charm& charm) {
  shown_ = charm;
  Widget& detail = page().find("InformationBase");
  detail.setText(hasTiers_ ? charmType(charm.id)->name : charm.name);
  detail.find("Description").setText(charm.description);
  showIcon(detail.find("icon"), charm, hasTiers_);

  const CharmOffer offer = offerFor(charm, hasTiers_);
  detail.find("UnlockButton").setText(offer.label);
  // Must come before listCreatures, which offers no finished creatures while the search field is
  // disabled. Without tiers that is the case unless the charm is ready to be bound.
  for (const char* id : {"SearchEdit", "CreaturesLabel"})
    detail.find(id).setEnabled(hasTiers_ || offer.kind == CharmOffer::kSelect);
  showPrices();
  listCreatures();
}

void CharmsTab::showPrices() {
  if (!shown_) return;
  Widget& detail = page().find("InformationBase");
  const CharmOffer offer = offerFor(*shown_, hasTiers_);
  showAmount(detail.find("PriceBase"), groupThousands(offer.price), offer.currency,
             offer.price <= balance(offer.currency));
  const bool canClear = shown_->removeCost <= totalMoney();
  showPrice(detail.find("GoldPriceBase").find("Value"), groupThousands(shown_->removeCost), canClear);
  detail.find("ClearButton").setEnabled(canClear && shown_->assigned && !payments().isOpen());
}

void CharmsTab::listCreatures() {
  if (!shown_) return;
  const Widget& search = page().find("SearchEdit");
  std::vector<CreatureLine> lines;
  for (std::uint16_t raceId : monsters_)
    if (search.isEnabled() && matchesSearch(nameOrEmpty(raceId), search.text())) lines.push_back({raceId});
  // The bound creature is added whatever the search says. Its key is -1 and not its race id, so it
  // stays distinct from a selectable line of the same race.
  if (shown_->assigned) lines.push_back({shown_->raceId, true});

  auto& list = page().find<ListView>("CreatureList");
  list.select({});
  list.setItems(
      std::move(lines), [](const CreatureLine& line) { return line.isBound ? -1 : line.raceId; },
      [](Widget& row, const CreatureLine& line) {
        row.setText(capitalizeRuns(nameOrEmpty(line.raceId)));
        row.setEnabled(!line.isBound);
      },
      search.text());
  // Appears when there are no finished creatures at all, not when a search merely matches none of
  // them.
  page().find("NoCreatures").setVisible(monsters_.empty() && list.count() == 0);
  showChoice();
}

std::optional<std::uint16_t> CharmsTab::chosenCreature() const {
  const auto* line = isShown() ? page().find<ListView>("CreatureList").selected<CreatureLine>() : nullptr;
  // The line of the bound creature does not count as a choice, so it can't be bound a second time
  // from here.
  return line && !line->isBound ? std::optional(line->raceId) : std::nullopt;
}

void CharmsTab::showChoice() {
  if (!shown_) return;
  const auto chosen = chosenCreature();
  Widget& view = page().find("CreaturePreview");
  // A newly chosen creature takes precedence over the bound one and is drawn half transparent as
  // long as it is just a proposal.
  showRace(view, chosen.value_or(shown_->assigned ? shown_->raceId : 0));
  view.change(&ComputedStyle::opacity, chosen ? 0.5 : 1);

  const CharmOffer offer = offerFor(*shown_, hasTiers_);
  page().find("SelectButton").setEnabled(chosen && isUnlocked(*shown_) && !shown_->assigned && !payments().isOpen());
  const bool isCovered = offer.price <= balance(offer.currency);
  Widget& button = page().find("UnlockButton");
  // Selecting also needs a chosen creature; the other kinds need just a covered price and no open
  // payment.
  button.setEnabled(isCovered && !payments().isOpen() && offer.kind != CharmOffer::kNothing &&
                    (offer.kind != CharmOffer::kSelect || chosen));
  button.setTooltip(isCovered ? Value() : Value(tr("This costs more than you have.")));
}

// Requests

void CharmsTab::ask(const std::string& title, const std::string& text, CharmAction action, std::uint16_t raceId) {
  // Built now and copied into the callback, so what is sent matches the question even if another
  // charm is selected meanwhile. A reset does not touch shown_, which may be empty then; for the
  // other actions the caller has to make sure that a charm is shown.
  const request::BuyCharmRune asked{static_cast<std::uint8_t>(action),
                                    action == CharmAction::ResetAll ? kAllCharms : std::int16_t{shown_->id}, raceId};
  if (question_) question_->destroy();
  question_ = &cyclopedia().confirm(title, text, [asked] { payments().send(asked); });
}

void CharmsTab::actionCharmButton() {
  if (!shown_) return;
  const CharmOffer offer = offerFor(*shown_, hasTiers_);
  if (offer.kind == CharmOffer::kNothing) return;
  if (offer.kind == CharmOffer::kSelect) return bindCharm();
  if (offer.kind == CharmOffer::kRemove)
    return ask(tr("Confirm Charm Removal"), removalText(*shown_), CharmAction::Clear);
  // Indexed by whether it is an upgrade, then by whether it costs echoes: an upgrade paid in
  // echoes is [1][1]. The texts are marked here and translated when one is picked.
  constexpr const char* kQuestions[2][2] = {
      {N_("Do you want to unlock the Charm %s? This will cost you %d Charm Points?"),
       N_("Do you want to unlock the Charm %s? This will cost you %d Minor Charm Echoes?")},
      {N_("Do you want to upgrade the Charm %s? This will cost you %d Charm Points?"),
       N_("Do you want to upgrade the Charm %s? This will cost you %d Minor Charm Echoes?")}};
  const char* question =
      kQuestions[offer.kind == CharmOffer::kUpgrade][offer.currency == ResourceType::MinorCharmEchoes];
  // An upgrade is sent as Unlock too; the two differ in the question alone.
  ask(tr("Confirm Unlocking of Charm"), tr(question, shown_->name, offer.price), CharmAction::Unlock);
}

void CharmsTab::bindCharm() {
  // Without a chosen creature or a shown charm nothing is asked, which matters because scripts can
  // call this operation without the button.
  if (const auto raceId = chosenCreature(); raceId && shown_)
    ask(tr("Confirm Selected Charm"), tr("Do you want to use the Charm %s for this creature?", shown_->name),
        CharmAction::Bind, *raceId);
}

void CharmsTab::clearCharm() {
  if (shown_) ask(tr("Confirm Charm Removal"), removalText(*shown_), CharmAction::Clear);
}

void CharmsTab::resetAllCharms() {
  if (!resetCost_) return;
  ask(tr("Confirm Reset of Charms"),
      tr("Do you want to reset all Charms? This will cost you %s gold?", groupThousands(*resetCost_)),
      CharmAction::ResetAll);
}

}  // namespace qn::game_cyclopedia

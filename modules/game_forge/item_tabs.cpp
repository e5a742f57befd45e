/*
 * Holds the state and rules of the two item pages, fusion and transfer, and exposes them to
 * templates as properties. take() turns a server message into entry lists; handleSelect() then
 * sets the first pick, drops the second and has showLists() filter what may go with it. Cost,
 * readiness and request are worked out from the picks, the mode, the terms and the balances when
 * they are asked for. The base class does the common part, while the derived ones supply target
 * tier, prices and cores.
 */
#include "modules/game_forge/item_tabs.h"

#include "engine/base/translate.h"

namespace qn::game_forge {
namespace {

constexpr int kReduceTierLossBase = 100;  // percent

// Both states share one picture, the chosen one 20 pixels further down.
Rect improvementClip(bool isChosen) { return {0, isChosen ? 20 : 0, 43, 20}; }
std::string percent(int share) { return std::to_string(share) + "%"; }

template <class Wanted>
Value listed(const Entries& entries, Wanted isWanted) {
  List list;
  for (const Entry& entry : entries)
    if (isWanted(entry)) list.push_back(toValue(entry));
  return list;
}

}  // namespace

Class& ItemTab::type() {
  // Built on the first call and reused after it; asking for the parent's type here makes sure that
  // it exists first.
  static Class c = Class::of<ItemTab>("ForgeItemTab", Tab::type())
                       .property("hasConvergence", [](ItemTab& self) { return self.terms().data.hasConvergence; })
                       .property("grades", [](ItemTab& self) { return self.terms().data.fusionGrades; })
                       .property("prices", [](ItemTab& self) { return self.terms().classPrices; })
                       .property("isConvergence", &ItemTab::isConvergence)
                       .property("selected", &ItemTab::selected)
                       .property("selectedTarget", &ItemTab::selectedTarget)
                       .property("selectedKey", [](ItemTab& self) { return self.selected_.key; })
                       .property("selectedTargetKey", [](ItemTab& self) { return self.selectedTarget_.key; })
                       .property("dustLabel", &ItemTab::dustNeeded)
                       .operation("handleSelect", &ItemTab::handleSelect);
  return c;
}

void ItemTab::handleSelect(const std::optional<Entry>& entry) {
  selected_ = entry.value_or(Entry());
  // The old partner may not suit the new first pick, which decides what is listed beside it.
  selectedTarget_ = {};
  // request() sends the tier as a byte, where 300 would wrap to 44. This has to come before
  // targetTier(), which reads the tier.
  selected_.tier = std::clamp(selected_.tier, 0, int{UINT8_MAX});
  if (selected_.isPicked()) {
    selected_.targetTier = targetTier();
    selected_.targetClip = badgeOf(targetTier());
  }
  // Comes last because the filters of the derived tabs compare entries with selected_.
  showLists();
}

// The resulting tier is worked out from the first pick, so that one has to be set before. The
// lists are not rebuilt, as they do not depend on the second pick.
void ItemTab::handleSelectTarget(const std::optional<Entry>& entry) {
  selectedTarget_ = entry.value_or(Entry());
  if (!entry) return;
  selectedTarget_.targetTier = targetTier();
  // Replaces the entry's own badge by that of the tier it would get, whereas the first pick keeps
  // its own and has targetClip beside it.
  selectedTarget_.clip = badgeOf(targetTier());
}

void ItemTab::toggleConvergence() {
  isConvergence_ = !isConvergence_;
  // Follows the flip so that showLists(), called from there, reads the new mode; picks made in the
  // other mode are dropped.
  handleSelect({});
}

void ItemTab::clear() {
  // With nothing picked the lists are already unfiltered, so they are not built again.
  if (selected_.isPicked() || selectedTarget_.isPicked()) handleSelect({});
}

void ItemTab::reset() {
  // The call is virtual, so a fusion loses its two improvements here too.
  clear();
  if (isConvergence_) toggleConvergence();
}

bool ItemTab::isReady() const {
  // Read once, so that gold and dust are compared from the same snapshot. Holding exactly the
  // price is enough.
  const Balances has = Balances::now();
  return selected_.isPicked() && selectedTarget_.isPicked() && price() > 0 && has.gold >= price() &&
         has.dust >= dustNeeded();
}

request::SendForgeAction ItemTab::request() const {
  // A fusion until TransferTab::request() overwrites the action; FusionTab::request() sets the two
  // improvements. The tier fits its byte because handleSelect() has clamped it.
  return {kFusion,
          isConvergence_,
          static_cast<std::uint16_t>(selected_.id),
          static_cast<std::uint8_t>(selected_.tier),
          static_cast<std::uint16_t>(selectedTarget_.id),
          false,
          false};
}

// Fusion

Class& FusionTab::type() {
  using Self = FusionTab;
  static Class c =
      Class::of<Self>("ForgeFusion", ItemTab::type())
          .property("title",
                    [](Self& self) {
                      return self.isConvergence_ ? tr("Further Items Needed For Convergence Fusion")
                                                 : tr("Further Items Needed For Fusion");
                    })
          .property("currentList", [](Self& self) { return self.currentList_; })
          .property("items", [](Self& self) { return self.items_; })
          .property("convergenceItems", [](Self& self) { return self.convergenceItems_; })
          .property("partners", [](Self& self) { return self.partners_; })
          .property("canFusion", &Self::isReady)
          .property("convergencePrices", [](Self& self) { return self.terms().convergenceFusionPrices; })
          .property("dust", [](Self& self) { return self.terms().data.normalDustFusion; })
          .property("convergenceDust", [](Self& self) { return self.terms().data.convergenceFusionDust; })
          .property("chanceBase", [](Self& self) { return self.terms().data.fusionChanceBase; })
          .property("chanceImproved", [](Self& self) { return self.terms().data.fusionChanceImproved; })
          .property("chanceImprovedChecked", [](Self& self) { return self.chanceImprovedChecked; })
          .property("chanceImprovedButtonClip", [](Self& self) { return improvementClip(self.chanceImprovedChecked); })
          .property(
              "chanceImprovedLabel",
              [](Self& self) {
                const event::ForgeData& data = self.terms().data;
                // With a base of 50 and an improvement of 15, the label reads 50% unchecked and
                // 65% checked.
                return percent(data.fusionChanceBase + (self.chanceImprovedChecked ? data.fusionChanceImproved : 0));
              })
          .property("reduceTierLoss", [](Self& self) { return self.terms().data.fusionReduceTierLoss; })
          .property("reduceTierLossBase", [](Self&) { return kReduceTierLossBase; })
          .property("reduceTierLossChecked", [](Self& self) { return self.reduceTierLossChecked; })
          .property("reduceTierLossButtonClip", [](Self& self) { return improvementClip(self.reduceTierLossChecked); })
          .property("reduceTierLossLabel",
                    [](Self& self) {
                      // Unlike the chance, the checked value takes the place of the base and is
                      // not added to it: with 50 in the terms, the label goes from 100% to 50%.
                      return percent(self.reduceTierLossChecked ? self.terms().data.fusionReduceTierLoss
                                                                : kReduceTierLossBase);
                    })
          .operation("exaltedCoreImprovements", [](Self& self, const std::string& key) {
            // Each key flips its own flag and any other key changes nothing. Whether the cores
            // suffice is left to isReady().
            if (key == "improve-chance") self.chanceImprovedChecked = !self.chanceImprovedChecked;
            if (key == "reduce-loss") self.reduceTierLossChecked = !self.reduceTierLossChecked;
          });
  return c;
}

void FusionTab::take(const event::OpenForge& lists) {
  items_ = fusionEntries(lists.fusionItems);
  convergenceItems_ = groupedEntries(lists.convergenceFusion);
  // The picks are untouched, so partners are filtered anew against the same first pick.
  showLists();
}

void FusionTab::showLists() {
  currentList_ = toValue(isConvergence_ ? convergenceItems_ : items_);
  partners_ = listed(convergenceItems_, [this](const Entry& entry) {
    // An item may be its own partner only if at least two are held: the picked id with a count of
    // 1 is left out, with 2 it stays.
    const bool isOther = entry.id != selected_.id || entry.count >= 2;
    // Outside convergence this leaves no partners, as handleSelect() pairs the item with itself
    // there.
    return isConvergence_ && isOther && entry.slot == selected_.slot && entry.tier == selected_.tier;
  });
}

void FusionTab::handleSelect(const std::optional<Entry>& entry) {
  ItemTab::handleSelect(entry);
  // A normal fusion takes the same item twice, so the copy includes the target tier and badge just
  // set. It has to follow the base call, which empties the second pick; without an entry both end
  // up empty.
  if (!isConvergence_) selectedTarget_ = selected_;
}

void FusionTab::clear() {
  ItemTab::clear();
  // Happens even when nothing was picked. toggleConvergence() does not pass through here, so a
  // change of mode alone keeps both flags.
  chanceImprovedChecked = reduceTierLossChecked = false;
}

std::uint64_t FusionTab::dustNeeded() const {
  return isConvergence_ ? terms().data.convergenceFusionDust : terms().data.normalDustFusion;
}

std::uint64_t FusionTab::price() const {
  if (!selected_.isPicked()) return 0;
  // Under convergence the price depends on the tier alone, otherwise on the item's id as well.
  return isConvergence_ ? convergencePrice(terms().convergenceFusionPrices, selected_.tier, false)
                        : classPrice(terms().classPrices, selected_.id, selected_.tier, false);
}

bool FusionTab::isReady() const {
  // The two flags add up to 0, 1 or 2 cores. The last condition repeats the partner rule of
  // showLists(), because handleSelectTarget() stores whatever entry it is given.
  return ItemTab::isReady() && Balances::now().cores >= std::uint64_t{chanceImprovedChecked} + reduceTierLossChecked &&
         (!isConvergence_ || selectedTarget_.id != selected_.id || selectedTarget_.count >= 2);
}

request::SendForgeAction FusionTab::request() const {
  request::SendForgeAction action = ItemTab::request();
  action.improveChance.emplace(chanceImprovedChecked);
  action.reduceTierLoss.emplace(reduceTierLossChecked);
  return action;
}

// Transfer

Class& TransferTab::type() {
  using Self = TransferTab;
  static Class c =
      Class::of<Self>("ForgeTransfer", ItemTab::type())
          .property("title",
                    [](Self& self) {
                      return self.isConvergence_ ? tr("Convergence Transfer Requirements")
                                                 : tr("Transfer Requirements");
                    })
          .property("currentList",
                    [](Self& self) {
                      // Two lists under the name that holds a single one in the fusion tab.
                      return Record{{"donors", self.donors_}, {"receivers", self.receivers_}};
                    })
          .property("items", [](Self& self) { return self.items_; })
          .property("convergenceItems", [](Self& self) { return self.convergenceItems_; })
          .property("donors", [](Self& self) { return self.donors_; })
          .property("receivers", [](Self& self) { return self.receivers_; })
          .property("canTransfer", &Self::isReady)
          .property("convergencePrices", [](Self& self) { return self.terms().convergenceTransferPrices; })
          .property("dust", [](Self& self) { return self.terms().data.normalDustTransfer; })
          .property("convergenceDust", [](Self& self) { return self.terms().data.convergenceDustTransfer; })
          .property("necessaryExaltedCores", [](Self& self) { return self.coresNeeded().value_or(0); })
          .property("exaltedCoresLabel",
                    [](Self& self) { return self.coresNeeded() ? std::to_string(*self.coresNeeded()) : "???"; });
  return c;
}

void TransferTab::take(const event::OpenForge& lists) {
  items_ = transferEntries(lists.transfers);
  convergenceItems_ = transferEntries(lists.convergenceTransfers);
  showLists();
}

void TransferTab::showLists() {
  const TransferEntries& items = isConvergence_ ? convergenceItems_ : items_;
  donors_ = toValue(items.donors);
  receivers_ = listed(items.receivers, [this](const Entry& entry) {
    // Without a donor the slot is not compared. Once there is one, a receiver must share its slot
    // and have another id; tiers play no part in this filter.
    return entry.id != selected_.id && (!selected_.isPicked() || entry.slot == selected_.slot);
  });
}

std::uint64_t TransferTab::dustNeeded() const {
  return isConvergence_ ? terms().data.convergenceDustTransfer : terms().data.normalDustTransfer;
}

std::uint64_t TransferTab::price() const {
  if (!selected_.isPicked()) return 0;
  return isConvergence_ ? convergencePrice(terms().convergenceTransferPrices, selected_.tier, true)
                        : classPrice(terms().classPrices, selected_.id, selected_.tier, true);
}

std::optional<std::uint64_t> TransferTab::coresNeeded() const {
  // Looks for the tier that the receiver would get: a donor of tier 4 needs the grade of tier 3 in
  // a normal transfer and of tier 4 under convergence. A grade asking for 0 cores still gives a
  // number, which is not the same as none.
  for (const event::FusionGrade& grade : terms().data.fusionGrades)
    if (selected_.isPicked() && grade.tier == targetTier()) return grade.exaltedCores;
  return std::nullopt;
}

// A transfer whose cores cannot be shown is not offered, like one without a price.
bool TransferTab::isReady() const {
  // The middle test has to precede the dereference, which is undefined on an empty optional. A
  // need of 0 cores passes it.
  return ItemTab::isReady() && coresNeeded() && Balances::now().cores >= *coresNeeded();
}

request::SendForgeAction TransferTab::request() const {
  request::SendForgeAction action = ItemTab::request();
  // The ids, tier and mode from the base stay as they are.
  action.action = kTransfer;
  return action;
}

}  // namespace qn::game_forge

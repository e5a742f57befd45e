// What the atelier does; gem_atelier_view.cpp has its widgets.

#include "modules/game_wheel/gem_atelier.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/game_wheel/wheel_window.h"

namespace qn::game_wheel {

// The list

const Gem* GemAtelier::selected() const { return window_.state.gem(selectedId_); }

// Rounds up, so 31 gems need 3 pages, and an empty list still has one. It counts listed_, which is
// as old as the last redraw.
int GemAtelier::pageCount() const { return std::max<int>((listed_.size() + kGemsOnPage - 1) / kGemsOnPage, 1); }

// Replaces the whole filter, so quality, search and lock are dropped along with the old domain.
// The state changes even without a menu, and drawing is left to the caller.
void GemAtelier::setFilters(std::optional<int> domain) {
  filter_ = {.domain = domain};
  page_ = 1;
  selectedId_ = kNoGem;
  selectedVessel_ = domain;
  if (!menu_) return;
  Widget& filters = menu_->find("filterPanel");
  auto &domains = filters.find<ComboBox>("affinitiesBox"), &qualities = filters.find<ComboBox>("qualitiesBox");
  Widget &search = filters.find("searchText"), &lockedOnly = filters.find("lockedOnly");
  // Changing the widgets can fire the signals that lead to readFilters, which would take in
  // half-set boxes and redraw. The flag makes it return at once.
  isSettingFilters_ = true;
  // Option 0 stands for all domains, so domain 2 is option 3.
  domains.setCurrentIndex(domain ? *domain + 1 : 0);
  qualities.setCurrentIndex(0);
  search.setText("");
  lockedOnly.setChecked(false);
  isSettingFilters_ = false;
}

void GemAtelier::redrawOthers() {
  hasChosen_ = true;
  redraw();
}

void GemAtelier::reset() {
  setFilters({});
  redrawOthers();
}

void GemAtelier::redirectToGem(int id) {
  const Gem* gem = window_.state.gem(id);
  if (!gem) return;
  // The filters go first: they clear the selection, and selectGem searches only what they let
  // through.
  setFilters(gem->gemDomain);
  selectGem(id);
  redrawOthers();
}

// Lists the gems afresh, because listed_ may date from before a change of the filter. Page and
// selection stay as they were when the gem is not found.
bool GemAtelier::selectGem(int id) {
  const std::vector<Gem> listed = listedGems(window_.state, filter_);
  const auto found = std::ranges::find(listed, id, &Gem::gemID);
  if (found == listed.end()) return false;
  // A gem at index 17 is on page 17 / 15 + 1 = 2.
  page_ = static_cast<int>(found - listed.begin()) / kGemsOnPage + 1;
  selectedId_ = id;
  return true;
}

void GemAtelier::showNewGem(const std::vector<Gem>& before) {
  const std::vector<Gem>& gems = window_.state.atelierGems;
  const auto added = std::ranges::find_if(gems, [&](const Gem& gem) { return !findGem(before, gem.gemID); });
  // The order of the tests counts, since selectGem changes the selection: it runs only if the
  // player has not chosen and a gem was added. When it fails, the filters hide the gem, so they
  // are dropped and it is tried again.
  if (hasChosen_ || added == gems.end() || selectGem(added->gemID)) return;
  setFilters({});
  selectGem(added->gemID);
}

void GemAtelier::readFilters(bool keepPage) {
  if (isSettingFilters_ || !menu_) return;
  Widget& filters = menu_->find("filterPanel");
  const auto chosenIn = [&](const char* box) {
    const int index = filters.find<ComboBox>(box).currentIndex();
    return index > 0 ? std::optional(index - 1) : std::nullopt;
  };
  filter_ = {filters.find("lockedOnly").isChecked(), chosenIn("qualitiesBox"), chosenIn("affinitiesBox"),
             filters.find("searchText").text()};
  if (!keepPage) page_ = 1;
  // With nothing selected, the next redraw takes the first gem of the page.
  selectedId_ = kNoGem;
  redrawOthers();
}

void GemAtelier::chooseFilter(const char* boxId, int option) {
  if (!menu_) return;
  isSettingFilters_ = true;  // the box may have this option already
  menu_->find("filterPanel").find<ComboBox>(boxId).setCurrentIndex(option);
  isSettingFilters_ = false;
  // Must come after the flag is cleared, or it would do nothing. Calling it here applies the
  // filter even if the box fired no signal.
  readFilters(false);
}

void GemAtelier::turnPage(bool forward) {
  const int page = std::clamp(page_ + (forward ? 1 : -1), 1, pageCount());
  // The old page equals the new one at either end of the list; the selection then stays.
  if (std::exchange(page_, page) == page) return;
  selectedId_ = kNoGem;
  redrawOthers();
}

void GemAtelier::selectEntry(int position) {
  // On page 2, position 3 is index 15 + 3 = 18. The last page may be shorter, hence the check that
  // follows.
  const int at = (page_ - 1) * kGemsOnPage + std::clamp(position, 0, kGemsOnPage - 1);
  if (at < std::ssize(listed_)) choose(listed_[at].gemID);
}

void GemAtelier::choose(int id) {
  selectedId_ = id;
  hasChosen_ = true;
  redraw();
}

void GemAtelier::clickVessel(int domain) {
  if (!isDomain(domain)) return;
  selectedVessel_ = domain;
  const Gem* wanted = window_.state.equippedGem(domain);
  // For an empty vessel, the gem of this domain with the lowest id is taken, whatever the order of
  // the list.
  if (!wanted)
    for (const Gem& gem : window_.state.atelierGems)
      if (gem.gemDomain == domain && (!wanted || gem.gemID < wanted->gemID)) wanted = &gem;
  // redirectToGem redraws by itself; without a gem only the vessel's mark has to move.
  wanted ? redirectToGem(wanted->gemID) : redraw();
}

void GemAtelier::redirectToMod(int slot) {
  const Mod* mod = selected() ? window_.state.modOf(*selected(), slot) : nullptr;
  if (!mod) return;
  window_.loadMenu("fragmentMenu");
  window_.workshop.showMod(*mod);
}

// Actions

void GemAtelier::reveal(int quality) {
  // The offer is worked out anew at the click, because funds and state may have changed since the
  // button was drawn.
  if (!revealOffer(window_.state, Funds::ofPlayer(), quality).isLit) return;
  // Lets showNewGem select the gem that is to come. A refused click returns earlier and leaves
  // this alone.
  hasChosen_ = false;
  window_.sendGemAction(GemAction::Reveal, quality);
}

void GemAtelier::switchDomain() {
  const Gem* gem = selected();
  if (!gem) return debug("[GemAtelier] No gem is selected to switch");
  if (switchOffer(window_.state, Funds::ofPlayer(), *gem).isLit) window_.sendGemAction(GemAction::Switch, gem->gemID);
}

void GemAtelier::askToDestroy() {
  const Gem* gem = selected();
  if (!gem) return debug("[GemAtelier] No gem is selected to destroy");
  if (!destroyOffer(window_.state, *gem).isLit) return;
  std::string question =
      tr("Are you sure you want to destroy this gem?") + "\n\n" + gemKind(window_.state.vocation, gem->gemType).name;
  // The type is also the gem's last slot: type 0 has one mod, type 2 has three.
  for (int slot = 0; slot <= gem->gemType; ++slot) question += "\n" + gemModText(window_.state, *gem, slot);
  // The question keeps the id, not the pointer or the selection, since both may be out of date by
  // the time it is answered.
  window_.ask(tr("Destroy Gem"), question,
              {{tr("Yes"), [this, id = gem->gemID] { window_.sendGemAction(GemAction::Destroy, id); }}, {tr("No")}},
              true);
}

void GemAtelier::toggleLock(int id) {
  if (window_.state.gem(id)) window_.sendGemAction(GemAction::Lock, id);
}

// Works on the vessel of the gem's own domain, not on the one that was clicked last. Nothing is
// sent from here: the change stays in the local state, and checkApplyButton is called after it.
void GemAtelier::manageVessel(bool remove) {
  WheelState& state = window_.state;
  const Gem* gem = selected();
  if (!gem || !state.isOwn) return;
  Vessels vessels = state.vessels();
  vessels[gem->gemDomain] = remove ? kNoGem : gem->gemID;
  state.equipedGems = {vessels.begin(), vessels.end()};
  redraw();
  window_.checkApplyButton();
}

}  // namespace qn::game_wheel

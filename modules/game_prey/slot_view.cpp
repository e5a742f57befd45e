/*
 * Fills the widgets of one prey slot, its panel and its tracker row, from the slot's last known
 * state. State, prices and candidates have functions of their own, so one can be renewed without
 * the others. The player's choice is kept in the two list views and not in the slot:
 * chosenCandidate reads it from the list that fits the state, and showChoice makes title, preview
 * and button from it. Since showState ends in showChoice, it reads whatever selection the lists
 * hold at that time. Buttons that lead to a choice or a payment stay disabled while a payment is
 * open.
 */
#include "modules/game_prey/slot_view.h"

#include "engine/base/translate.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/view/creature_view.h"
#include "modules/game_prey/prey_texts.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/capitals.h"
#include "modules/modulelib/payments.h"

namespace qn::game_prey {
namespace {

using State = PreySlot::State;

constexpr int kGrades = 10;
constexpr std::uint64_t kWildcardsToPick = 5;
// Twenty hours. A double, so that the division by it keeps its fraction: 300 minutes are 25
// percent.
constexpr double kMinutesToFreeReroll = 20 * 60;

void showActive(Widget& panel, const event::PreyActive& prey) {
  panel.find<CreatureView>("creature").setOutfit(prey.outfit);
  panel.find("icon").change(&ComputedStyle::image, Image::load(getBigIconPath(prey.bonus.type)));
  Widget& grade = panel.find("grade");
  // The stars of the last call must go first, or they would add up. Grade 7 then makes seven
  // "Star" and three "NoStar".
  grade.destroyChildren();
  for (int star = 1; star <= kGrades; ++star)
    Widget::createNeeded(star <= prey.bonus.grade ? "Star" : "NoStar", &grade);
  auto& time = panel.find<ProgressBar>("timeLeft");
  time.setPercent(percentLeft(prey.secondsLeft));
  time.setText(timeleftTranslation(prey.secondsLeft, true));
  // The option is a single value, so at most one of the two boxes is checked.
  panel.find("autoRerollCheck").setChecked(prey.option == PREY_OPTION_TOGGLE_AUTOREROLL);
  panel.find("lockPreyCheck").setChecked(prey.option == PREY_OPTION_TOGGLE_LOCK_PREY);
}

void fillBox(Widget& box, const Candidate& candidate) {
  box.setTooltip(candidate.name);
  box.find<CreatureView>("creature").setOutfit(candidate.outfit);
}

void fillListItem(Widget& item, const Candidate& candidate) {
  item.setTooltip(candidate.name);
  item.find("name").setText(candidate.name);
}

}  // namespace

void showState(Widget& panel, const PreySlot& slot) {
  const bool isActive = slot.state == State::Active, isLocked = slot.state == State::Locked;
  panel.find("locked").setVisible(isLocked);
  panel.find("active").setVisible(isActive);
  Widget& inactive = panel.find("inactive");
  // Inactive, Selection and FullList share this area; the next two loops switch between its
  // offered boxes and its full list.
  inactive.setVisible(!isActive && !isLocked);
  for (const char* id : {"list", "select", "reroll"}) inactive.find(id).setVisible(slot.state != State::FullList);
  for (const char* id : {"fullList", "preview"}) inactive.find(id).setVisible(slot.state == State::FullList);
  // An active slot must have its prey set, as value() throws without one.
  if (isActive) showActive(panel.find("active"), slot.active.value());
  showChoice(panel, slot);
}

void showPrices(Widget& panel, const PreySlot& slot, const Purse& purse) {
  // Zero while the reroll is free, so the gold check below then passes even for a player without
  // gold.
  const std::uint32_t price = slot.rerollPrice(purse.rerollPrice);
  // Both areas have their own reroll and pick buttons, and both are kept current whichever is
  // visible.
  for (const char* id : {"active", "inactive"}) {
    const Widget& reroll = panel.find(id).find("reroll");
    auto& time = reroll.find<ProgressBar>("time");
    time.setPercent(slot.freeMinutes / kMinutesToFreeReroll * 100);
    // Minutes become seconds for the text: 90 minutes are 5400 seconds and read "01:30".
    time.setText(timeleftTranslation(std::int64_t{slot.minutesUntilFree()} * 60, false));
    reroll.find("text").setText(slot.minutesUntilFree() > 0 ? groupThousands(price) : tr("Free"));
    reroll.find("rerollButton").setEnabled(purse.gold >= price && !payments().isOpen());
    panel.find(id).find("pickSpecificPrey").setEnabled(purse.wildcards >= kWildcardsToPick && !payments().isOpen());
  }
  // One wildcard is enough here, while picking a specific prey takes five.
  panel.find("selectPrey").setEnabled(purse.wildcards > 0 && !payments().isOpen());
  panel.find("shopTempButton").setVisible(!purse.isPremium);
}

void showCandidates(Widget& panel, const PreySlot& slot) {
  auto& boxes = panel.find<ListView>("list");
  // The number of an offered creature is just its place, so a choice kept from the last offer
  // could mean another creature in this one.
  boxes.select({});
  boxes.setItems(slot.state == State::Selection ? slot.candidates : std::vector<Candidate>(), &Candidate::number,
                 fillBox);
  panel.find<ListView>("entries").select({});
  panel.find("searchEdit").setText("");
  filterCandidates(panel, slot);
}

void filterCandidates(Widget& panel, const PreySlot& slot) {
  const std::string_view search = trim(panel.find("searchEdit").text());
  std::vector<Candidate> found;
  // In any state but FullList nothing is found, which empties the list.
  for (const Candidate& candidate : slot.candidates)
    if (slot.state == State::FullList && matchesSearch(candidate.name, search)) found.push_back(candidate);
  auto& list = panel.find<ListView>("entries");
  list.setItems(std::move(found), &Candidate::number, fillListItem);
  if (!list.selectedIndex()) list.select({});  // for good, also when the search widens again
  // Keeps the chosen creature in view while the search changes, or goes to the top when there is
  // none. An empty list has no entry to scroll to.
  if (list.count() > 0) list.scrollTo(list.selectedIndex().value_or(0));
}

const Candidate* chosenCandidate(const Widget& panel, const PreySlot& slot) {
  // Outside FullList this reads the boxes, which showCandidates leaves empty unless the state is
  // Selection.
  return panel.find<ListView>(slot.state == State::FullList ? "entries" : "list").selected<Candidate>();
}

void showChoice(Widget& panel, const PreySlot& slot) {
  const Candidate* chosen = chosenCandidate(panel, slot);
  std::string title;
  switch (slot.state) {
    case State::Inactive:
      break;
    case State::Locked:
      title = tr("Locked (slot)");
      break;
    case State::Selection:
      title = tr("Select monster");
      break;
    case State::FullList:
      title = chosen ? tr("Selected: %s", chosen->name) : tr("Select your prey creature");
      break;
    case State::Active:
      title = capitalizeWords(slot.active.value().creatureName);
      break;
  }
  panel.find("title").setText(title);
  panel.find("choosePreyButton").setEnabled(chosen && !payments().isOpen());  // a new list may be on its way
  const Widget& preview = panel.find("preview");
  const Outfit outfit = chosen ? chosen->outfit : Outfit();
  preview.find<CreatureView>("creature").setOutfit(outfit);
  // Goes by the outfit and not by the choice, so a chosen race without a known outfit shows the
  // placeholder too.
  preview.find("placeholder").setVisible(outfit == Outfit());
}

void showTrackerRow(Widget& row, const PreySlot& slot) {
  // The row goes by whether there is a prey, not by the Active state, so the old prey stays
  // visible while the full list is open.
  const std::optional<event::PreyActive>& prey = slot.active;
  row.setVisible(slot.state != State::Locked);
  row.find<CreatureView>("creature").setOutfit(prey ? prey->outfit : Outfit());
  row.find("noCreature").setVisible(!prey);
  row.find("creatureName").setText(prey ? capitalizeWords(prey->creatureName) : tr("Inactive"));
  row.find<ProgressBar>("time").setPercent(prey ? percentLeft(prey->secondsLeft) : 0);
  row.find("preyType")
      .change(&ComputedStyle::image,
              Image::load(prey ? getSmallIconPath(prey->bonus.type) : "/images/game/prey/prey_no_bonus"));
  row.setTooltip((prey ? preyDescription(*prey) : tr("Inactive Prey.") + " ") + "\n\n" + tr(kTrackerHint));
}

}  // namespace qn::game_prey

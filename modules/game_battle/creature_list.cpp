/*
 * Keeps the entries of one battle list sorted and its panel in step with them. The entries live in
 * a map by creature id, and the order holds pointers to them, so an entry has to leave the order
 * before it leaves the map. Single changes find their place by binary search, while a rebuild goes
 * through the whole world. Each change of rows first asks whether the pointer is on the panel; if
 * so, rows stay put, the list is marked untidy, and tidy() catches up later.
 */
#include "modules/game_battle/creature_list.h"

#include "engine/base/text.h"
#include "engine/game/world.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/scroll_area.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_battle {
namespace {

int distanceTo(const Creature& creature) {
  const LocalPlayer* character = session().localPlayer();
  return character ? distanceBetween(character->position(), creature.position()) : 0;
}

/// An empty row, where a creature has gone while the pointer was on the panel.
bool isGap(const Widget& row) {
  const auto* button = dynamic_cast<const CreatureButton*>(&row);
  return button && !button->creature();
}

bool isPointedAt(const Widget& row) { return row.containsPoint(InputRouter::the().pointer()); }

}  // namespace

CreatureList::CreatureList(Widget& panel, BattleButtons& buttons) : panel_(&panel), buttons_(&buttons) {
  // Waits until another widget gains the hover. Losing it is not enough, since a row that is
  // hidden under the pointer loses it too.
  pointerLeaves_ = connect(nullptr, InputRouter::the().hoverChanged, [this](Widget&, bool isHovered) {
    if (isUntidy_ && isHovered && !panel_->isHovered()) tidy();
  });
}

// The connection was made without an owner, so it has to be cut here, or the handler would reach a
// list that is gone.
CreatureList::~CreatureList() { pointerLeaves_->disconnect(); }

CreatureButton* CreatureList::buttonOf(const Creature& creature) const {
  const auto found = entries_.find(creature.creatureId());
  return found == entries_.end() ? nullptr : found->second.button.get();
}

std::vector<CreatureButton*> CreatureList::shownButtons() const {
  std::vector<CreatureButton*> shown;
  for (const Ref<Widget>& child : panel_->children())
    if (auto* button = dynamic_cast<CreatureButton*>(child.get()); button && button->isShown() && !isGap(*button))
      shown.push_back(button);
  return shown;
}

bool CreatureList::fits(const Creature& creature) const {
  const LocalPlayer* character = session().localPlayer();
  return character && fitsFilters(creature, *character, hidden_);
}

// The whole list

bool CreatureList::rebuild(Sort sort, HiddenKinds hidden) {
  // Compared before the new values are stored, as tidy() at the end depends on it.
  const bool isChosenAnew = sort != sort_ || hidden != hidden_;
  sort_ = sort;
  hidden_ = hidden;
  const LocalPlayer* character = session().localPlayer();
  if (!session().isOnline() || !character || !character->tile()) {
    sortAll();
    return false;
  }
  // Creatures that stay keep their buttons, so that neither a press nor the scroll position is lost.
  std::erase_if(entries_, [this](const auto& listed) {
    CreatureButton& button = *listed.second.button;
    if (fits(needed(button.creature()))) return false;
    // Hidden while it is still in the panel, so that an empty row can take its place if the
    // pointer is there.
    show(button, false);
    buttons_->giveBack(button);
    return true;
  });
  // The order still points to the entries just erased; nothing may read it before it is filled
  // anew.
  order_.clear();
  for (Creature* creature : world().creatures()) {
    if (!fits(*creature)) continue;
    Entry& entry = enter(*creature);
    if (!entry.button->parent()) panel_->addChild(entry.button);
    // The address stays good while the map grows, because an unordered_map does not move its
    // elements.
    order_.push_back(&entry);
  }
  sortAll();
  updateVisibility();
  if (isChosenAnew) tidy();
  return true;
}

void CreatureList::clear() {
  order_.clear();
  // The map is emptied before the first button is given back.
  for (const auto& [id, entry] : std::exchange(entries_, {})) buttons_->giveBack(*entry.button);
}

void CreatureList::sortAll() {
  std::ranges::sort(order_, comparison());
  layOut(sort_.isDescending);
}

// Only notes the direction while the rows are held; tidy() applies it once the pointer has left.
void CreatureList::layOut(bool isDescending) {
  isTurnedOver_ = isDescending != sort_.isDescending;
  if (isUnderPointer())
    isUntidy_ = true;
  else
    tidy();
}

void CreatureList::tidy() {
  // Goes through a copy, since destroying a row changes the children. Gaps arise only while the
  // list is untidy.
  if (std::exchange(isUntidy_, false))
    for (const Ref<Widget>& row : std::vector(panel_->children()))
      if (isGap(*row)) row->destroy();
  std::vector<Widget*> rows;
  rows.reserve(order_.size());
  for (const Entry* entry : order_) rows.push_back(entry->button.get());
  // The two flags cancel each other: a descending list that is turned over is shown ascending, as
  // the order itself is.
  if (sort_.isDescending != isTurnedOver_) std::ranges::reverse(rows);
  panel_->reorderChildren(rows);
}

void CreatureList::updateDistances() {
  // Under another sort the distances may grow old: choosing this one goes through rebuild(), where
  // enter() takes fresh ones.
  if (sort_.type != SortType::Distance) return;
  for (Entry* entry : order_) entry->distance = distanceTo(needed(entry->button->creature()));
  sortAll();
}

void CreatureList::updateVisibility() {
  const auto* screen = loaded<GameInterface>();
  reach_ = screen ? screen->mapPanel().reach() : Size();
  for (const Entry* entry : order_) show(*entry->button, isInReach(needed(entry->button->creature())));
}

// The gap is left before the button is hidden, and rows from below move up after it, so that the
// leaving row is not among them. Nothing happens if the state is already right, or a second gap
// would appear.
void CreatureList::show(CreatureButton& button, bool on) {
  if (on == button.isShown()) return;
  const bool keepsRows = isUnderPointer();
  if (keepsRows) {
    on ? fillGap(button) : leaveGap(button);
    isUntidy_ = true;
  }
  button.setVisible(on);
  if (keepsRows && !on) fillGapsFromBelow();
}

std::vector<Ref<Widget>> CreatureList::gaps() const {
  const Rect inSight = needed(panel_->parent()).rect();
  std::vector<Ref<Widget>> gaps;
  std::ranges::copy_if(panel_->children(), std::back_inserter(gaps), [&](const Ref<Widget>& row) {
    // A row counts as in sight if its middle is.
    return isGap(*row) && inSight.contains(row->rect().center()) && !isPointedAt(*row);
  });
  return gaps;
}

void CreatureList::fillGap(CreatureButton& button) {
  const std::vector<Ref<Widget>> gaps = this->gaps();
  // Without a free gap the button goes to the end, where it pushes no row away.
  panel_->moveChild(&button, gaps.empty() ? panel_->children().size() : panel_->childPosition(gaps[0].get()));
  if (!gaps.empty()) gaps[0]->destroy();
}

void CreatureList::leaveGap(const CreatureButton& button) {
  const Ref<Widget> gap = make<CreatureButton>();  // without a creature, by which isGap() knows it
  gap->setHeight(button.height());
  panel_->insertChild(panel_->childPosition(&button), gap);
}

void CreatureList::fillGapsFromBelow() {
  const int end = needed(panel_->parent()).rect().bottom();
  std::vector<CreatureButton*> below = shownButtons();
  std::erase_if(below, [&](const CreatureButton* row) { return row->rect().bottom() <= end || isPointedAt(*row); });
  const std::vector<Ref<Widget>> gaps = this->gaps();
  for (std::size_t i = 0; i < std::min(below.size(), gaps.size()); ++i) {
    // They change places, so that no other row moves.
    const std::size_t from = panel_->childPosition(below[i]), to = panel_->childPosition(gaps[i].get());
    panel_->moveChild(below[i], to);
    panel_->moveChild(gaps[i].get(), from);
  }
}

bool CreatureList::isInReach(const Creature& creature) const {
  const LocalPlayer* character = session().localPlayer();
  if (!character) return false;
  const Position &at = creature.position(), &middle = character->position();
  return at.z == middle.z && std::abs(at.x - middle.x) <= reach_.width && std::abs(at.y - middle.y) <= reach_.height;
}

// One creature

CreatureList::Entry& CreatureList::enter(Creature& creature) {
  Entry& entry = entries_[creature.creatureId()];
  // Replaces the keys alone and leaves the button, so a listed creature keeps its own.
  static_cast<SortKeys&>(entry) = {creature.creatureId(), toLower(creature.name()), creature.healthPercent(),
                                   distanceTo(creature), ++lastAge_};
  if (!entry.button) entry.button = buttons_->get(creature);
  return entry;
}

// Of four entries, the first in the order is in row 3 when descending. The entry must already be
// in the order, as its size counts.
std::size_t CreatureList::rowOf(Order::iterator place) const {
  const auto index = static_cast<std::size_t>(place - order_.begin());
  return sort_.isDescending ? order_.size() - 1 - index : index;
}

void CreatureList::add(Creature& creature) {
  if (!buttonOf(creature)) {
    if (!creature.tile()) return;
    // A list that is turned over goes back to its sort first, because rowOf() counts in that
    // direction.
    if (isTurnedOver_) layOut(sort_.isDescending);
    Entry& entry = enter(creature);
    panel_->insertChild(rowOf(order_.insert(placeOf(entry), &entry)), entry.button);
  }
  show(*buttonOf(creature), isInReach(creature));
}

bool CreatureList::remove(const Creature& creature) {
  const auto found = entries_.find(creature.creatureId());
  if (found == entries_.end()) return false;
  // This reference keeps the button alive after its entry is erased.
  const Ref<CreatureButton> button = found->second.button;
  show(*button, false);
  std::erase(order_, &found->second);
  entries_.erase(found);
  buttons_->giveBack(*button);
  return true;
}

void CreatureList::update(Creature& creature) {
  if (!fits(creature)) {
    remove(creature);
    return;
  }
  add(creature);
  setKey(entries_.at(creature.creatureId()), &SortKeys::distance, distanceTo(creature), SortType::Distance);
}

void CreatureList::updateHealth(const Creature& creature) {
  const auto found = entries_.find(creature.creatureId());
  if (found == entries_.end()) return;
  found->second.button->updateLife();
  // One that dies is about to go: it does not jump to the end first.
  if (!creature.isDead()) setKey(found->second, &SortKeys::healthPercent, creature.healthPercent(), SortType::Health);
}

void CreatureList::setKey(Entry& entry, int SortKeys::*key, int value, SortType sortedBy) {
  if (sort_.type != sortedBy || entry.*key == value) {
    entry.*key = value;
    return;
  }
  if (isTurnedOver_) layOut(sort_.isDescending);
  // The binary search finds the entry by its old key, so it is taken out before the key changes.
  // The id in each comparison makes the hit exact, even among equal values.
  order_.erase(placeOf(entry));
  entry.*key = value;
  const auto place = order_.insert(placeOf(entry), &entry);
  if (isUnderPointer())
    isUntidy_ = true;
  else
    panel_->moveChild(entry.button.get(), rowOf(place));
}

}  // namespace qn::game_battle

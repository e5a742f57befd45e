/*
 * Keeps the battle lists in step with the creatures in the game. A list manager owns the lists,
 * and this class passes changes on to those with a place on the screen. Handlers for attack,
 * follow and appearance belong to the module itself, while the rest belong to hearing_, set up
 * when the character is online with a list open. connecting makes that object and fills the lists,
 * disconnecting destroys it and empties them, and followShownLists picks between the two. While
 * hearing_ is null, checkCreatures does nothing, so a late timed rebuild is harmless.
 */
#include "modules/game_battle/battle.h"

#include "engine/base/ownership.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/view/creature_view.h"
#include "modules/game_battle/battle_list_manager.h"
#include "modules/game_battle/script_operations.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using namespace game_battle;

namespace {

// Milliseconds.
constexpr int kAfterGameStart = 500, kAfterZoom = 1000;

}  // namespace

Class& Battle::type() {
  static Class c = [] {
    Class c = Class::of<Battle>("Battle", SideWindow::type())
                  .operation("attackNext", &Battle::attackNext)
                  .operation("checkCreatures", &Battle::checkCreatures)
                  .operation("connecting", &Battle::connecting)
                  .operation("disconnecting", &Battle::disconnecting);
    addScriptOperations(c);
    return c;
  }();
  return c;
}

Battle::Battle() = default;
Battle::~Battle() = default;

void Battle::onInit() {
  LayoutLoader::the().importStyle("battlebutton");
  loadWindow({.layout = "battle",
              .buttonId = "battleButton",
              .tooltip = tr("Battle"),
              .icon = "/images/options/button_battlelist",
              .index = 2,
              .keyName = N_("Show/hide battle list"),
              .key = "Ctrl+B",
              .isOpenAtFirst = true});
  lists_ = make<BattleListManager>();
  lists_->setUp(window());
  endWith(this, *lists_);
  connect(this, lists_->shownChanged, [this] { followShownLists(); });
  connect(this, session().attackChanged, [this](Creature* now, Creature* before) { onMarkChange(now, before); });
  connect(this, session().followChanged, [this](Creature* now, Creature* before) { onMarkChange(now, before); });
  // The map forgets the frame of one that goes out of sight, which may be the target still when it comes back.
  connectEvery(this, &Creature::appeared, [this](Creature& creature) {
    if (&creature == session().attackedCreature() || &creature == session().followedCreature())
      lists_->buttons().showFrame(creature);
  });
}

void Battle::onGameStart() {
  // The manager puts the windows in place first, since followShownLists then asks them whether
  // they are wanted.
  lists_->startGame();
  followShownLists();
  scheduleNamed(
      "rebuild", [this] { checkCreatures(); }, kAfterGameStart);
}

void Battle::onGameEnd() {
  // Goes before endGame, which takes the windows' parents away: inEachList passes over a further
  // list whose window has none.
  disconnecting();
  lists_->endGame();
  ListSettings(kSharedNode).saveFilters();
}

void Battle::onTerminate() { lists_->destroy(); }

// Following the creatures

template <class F>
void Battle::inEachList(F change) {
  for (const auto& [id, instance] : lists_->instances())
    if (instance->isInGame()) change(instance->list());
}

bool Battle::checkCreatures() {
  bool isDone = false;
  if (hearing_)
    for (const auto& [id, instance] : lists_->instances())
      if (instance->isInGame()) isDone = instance->checkCreatures();
  return isDone;
}

void Battle::followShownLists() {
  // A list that waits for room in its column still says who is next.
  const auto isOpen = [](const auto& each) { return each.second->window().isWanted(); };
  session().isOnline() && std::ranges::any_of(lists_->instances(), isOpen) ? connecting() : disconnecting();
}

bool Battle::connecting() {
  if (hearing_) return true;
  // Every handler below has this object as its owner, so destroying it cuts them all in one go. It
  // is set before the checkCreatures at the end, which would do nothing without it.
  hearing_ = make<Object>();
  endWith(this, *hearing_);
  Object* owner = hearing_.get();
  const auto update = [this](Creature& creature) { inEachList([&](CreatureList& list) { list.update(creature); }); };
  const auto inEachButton = [this](const Creature& creature, auto change) {
    inEachList([&](CreatureList& list) {
      if (CreatureButton* button = list.buttonOf(creature)) change(*button);
    });
  };
  const auto updateMarks = [=](Creature& creature, auto...) {
    inEachButton(creature, std::mem_fn(&CreatureButton::updateMarks));
  };
  // The filters ask for them too.
  const auto updateStanding = [=, this](Creature& creature, auto...) {
    // A new skull, shield or emblem of the player's own can change how the other creatures are
    // filtered, so all lists are rebuilt instead of one entry.
    if (creature.isLocalPlayer())
      scheduleNamed(
          "standing", [this] { checkCreatures(); }, 0);
    else if (creature.tile())
      update(creature);
    updateMarks(creature);
  };

  // One that appears has a new position too.
  connectEvery(
      owner, &Creature::positionChanged,
      [=, this](Creature& creature, const std::optional<Position>& now, const std::optional<Position>& before) {
        // Leaving the map is left to the disappeared handler.
        if (!now) return;
        // Going from z 7 to z 7 passes true and only refreshes visibility and distances; z 7 to z
        // 6, or no earlier position, passes false and leads to a full rebuild.
        creature.isLocalPlayer() ? onCharacterMove(before && before->z == now->z) : update(creature);
      });
  connectEvery(owner, &Creature::disappeared,
               [this](Creature& creature) { inEachList([&](CreatureList& list) { list.remove(creature); }); });
  connectEvery(owner, &Creature::outfitChanged, [=](Creature& creature, const Outfit&, const Outfit&) {
    if (!creature.tile()) return;  // pictures in windows have creatures of their own
    update(creature);
    inEachButton(creature, [&](Widget& button) { button.find<CreatureView>("creature").setOutfit(creature.outfit()); });
  });
  connectEvery(owner, &Creature::healthPercentChanged, [this](Creature& creature, int, int) {
    inEachList([&](CreatureList& list) { list.updateHealth(creature); });
  });
  connectEvery(owner, &Creature::skullChanged, updateStanding);
  connectEvery(owner, &Creature::shieldChanged, updateStanding);
  connectEvery(owner, &Creature::emblemChanged, updateStanding);
  connectEvery(owner, &Creature::iconsChanged, updateMarks);
  if (auto* screen = loaded<GameInterface>()) {
    const auto rebuildLater = [this] {
      scheduleNamed(
          "rebuild", [this] { checkCreatures(); }, kAfterZoom);
    };
    connect(owner, screen->mapPanel().zoomChanged, rebuildLater);
    connect(owner, screen->mapPanel().geometryChanged, [this] {
      scheduleNamed(
          "look", [this] { inEachList(std::mem_fn(&CreatureList::updateVisibility)); }, 0);
    });
  }
  // The handlers only report changes from now on, so creatures already there have to be collected
  // once.
  checkCreatures();
  return true;
}

bool Battle::disconnecting() {
  // The member is emptied before destroy runs, so code called from there already finds the lists
  // disconnected.
  if (hearing_) std::exchange(hearing_, nullptr)->destroy();
  inEachList(std::mem_fn(&CreatureList::clear));
  return true;
}

void Battle::onCharacterMove(bool isOnSameFloor) {
  if (!isOnSameFloor) {
    scheduleNamed(
        "floor", [this] { checkCreatures(); }, 0);
    return;
  }
  inEachList([](CreatureList& list) {
    list.updateVisibility();
    list.updateDistances();
  });
}

// Targets

void Battle::onMarkChange(Creature* now, Creature* before) {
  // Either may be null, as when an attack starts or ends. Marks and frame are worked out anew from
  // the session, so a change from A to B clears A and marks B by the same code. The frame is set
  // even when no list has a button for the creature.
  for (Creature* creature : {before, now}) {
    if (!creature) continue;
    inEachList([&](CreatureList& list) {
      if (CreatureButton* button = list.buttonOf(*creature)) BattleButtons::showMarks(*button);
    });
    lists_->buttons().showFrame(*creature);
  }
}

bool Battle::attackNext(bool previous) {
  BattleListInstance& main = lists_->mainInstance();
  std::vector<CreatureButton*> shown = main.list().shownButtons();
  // Spared creatures go before the position is looked up; an attacked one among them is then not
  // found, and the first in the list is chosen.
  std::erase_if(shown, [](const CreatureButton* button) { return isSpared(*button->creature()); });
  if (shown.empty() || !main.window().isWanted()) return false;
  const std::size_t count = shown.size();
  const Creature* last = session().attackedCreature() ? session().attackedCreature() : lastAttacked_.get();
  const auto at = static_cast<std::size_t>(std::ranges::find(shown, last, &CreatureButton::creature) - shown.begin());
  // An index equal to count means not found. With three shown, index 2 goes forward to (2 + 1) % 3
  // = 0, and index 0 goes back to (0 + 2) % 3 = 2. Adding count - 1 instead of subtracting 1 keeps
  // the unsigned index from wrapping below zero.
  Creature* next = shown[at == count ? 0 : (at + (previous ? count - 1 : 1)) % count]->creature();
  lastAttacked_ = next;
  session().attack(next);
  return true;
}

MODULE(game_battle, Battle, 1040)

}  // namespace qn

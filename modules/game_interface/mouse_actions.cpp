// What the player does to things with the mouse, as the screen offers it to modules and scripts.

#include "engine/game/slot_requests.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/aiming.h"
#include "modules/game_interface/count_window.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/item_gestures.h"
#include "modules/game_interface/thing_drag.h"
#include "modules/game_interface/thing_requests.h"

namespace qn {

using namespace game_interface;

namespace {

// Scripts receive position, look, use and creature in this order, for callbacks and conditions
// alike. Changing it breaks hooks that rely on their argument positions.
Value callWith(Callable& function, const MenuThings& things) {
  const Value arguments[] = {toValue(things.position), toValue(things.look), toValue(things.use),
                             toValue(things.creature)};
  return function.call(arguments);
}

/// A script's hook ends with the script.
void addScriptHook(GameInterface& screen, std::string category, std::string name, Ref<Callable> callback,
                   Ref<Callable> condition, const Value& shortcut) {
  // Checked before anything is registered, so a faulty call leaves no half-made hook that would
  // fail later, when a menu opens.
  if (!callback || !condition) throw std::invalid_argument("a menu hook needs a callback and a condition");
  // Outside a script's code there is no code owner, so the screen owns the hook instead. Both
  // functions are captured by reference object, which keeps them for as long as the hook exists.
  screen.thingMenu().addHook(
      CodeOwnerScope::code() ? CodeOwnerScope::code() : &screen,
      {std::move(category), std::move(name), [callback](const MenuThings& things) { callWith(*callback, things); },
       [condition](const MenuThings& things) { return callWith(*condition, things).isTrue(); },
       shortcut.isNone() ? "" : shortcut.asText()});
}

// The way back from addScriptHook: category, then name, then a record of callback, condition and
// shortcut. Hooks sharing both category and name end up in one record, the last one winning. The
// functions are copied into the callables, so these do not refer to the local list.
std::map<std::string, std::map<std::string, Record>> hooksForScripts(GameInterface& screen) {
  std::map<std::string, std::map<std::string, Record>> categories;
  for (const MenuHook& hook : screen.thingMenu().hooks()) {
    const auto forScripts = [](auto function) {
      return toCallable([function](Point position, Thing* look, Thing* use, Creature* creature) {
        return function({position, look, use, creature});
      });
    };
    categories[hook.category][hook.name] = Record{{"callback", forScripts(hook.callback)},
                                                  {"condition", forScripts(hook.condition)},
                                                  {"shortcut", hook.shortcut.empty() ? Value() : hook.shortcut}};
  }
  return categories;
}

// Scripts may pass no item, while the member functions take a reference, so null has to be caught
// here. The member is a template argument, which gives each operation a plain function of its own.
template <void (GameInterface::*Start)(Item&)>
void startIfAny(GameInterface& screen, Item* item) {
  if (item) (screen.*Start)(*item);
}

}  // namespace

Class GameInterface::withMouseActions(Class described) {
  return std::move(described)
      .operation("processMouseAction",
                 [](GameInterface& screen, Point point, MouseButton button, std::optional<Position> place, Thing* look,
                    Thing* use, Creature* creature, Creature* creatureAtPlace) {
                   return screen.processMouseAction({point, button, place, look, use, creature, creatureAtPlace});
                 })
      .operation("startUseWith", &startIfAny<&GameInterface::startUseWith>)
      .operation("startTradeWith", &startIfAny<&GameInterface::startTradeWith>)
      .operation("onUseWith", [](GameInterface& screen, Widget& on,
                                 Point point) { screen.aiming_->hit(on, point, Aiming::Purpose::Use); })
      .operation("onTradeWith", [](GameInterface& screen, Widget& on,
                                   Point point) { screen.aiming_->hit(on, point, Aiming::Purpose::Trade); })
      .operation("onMouseGrabberRelease", [](GameInterface& screen, Widget*, Point point,
                                             MouseButton button) { return screen.aiming_->release(point, button); })
      .operation("canAcceptDrop", [](GameInterface&, ItemView& slot, Widget* dragged,
                                     Point point) { return dragged && canAcceptDrop(slot, *dragged, point); })
      .operation("dropOn", &GameInterface::dropOn)
      .property("selectedThing", &GameInterface::aimedItem)
      .property("selectedType",
                [](GameInterface& screen) {
                  // The purpose is empty while nothing is being aimed, and scripts then get no
                  // value instead of a text.
                  const auto purpose = screen.aiming_->purpose();
                  return !purpose ? Value() : Value(purpose == Aiming::Purpose::Use ? "use" : "trade");
                })
      .property("mouseGrabberWidget", [](GameInterface& screen) { return &screen.rootPanel().find("mouseGrabber"); })
      .operation("moveStackableItem", &GameInterface::moveStackableItem)
      .operation("stashItem", &GameInterface::stashItem)
      .operation("handleItemInteraction",
                 [](GameInterface&, Item& item, WindowWidget& window, Ref<Callable> callback) {
                   // The callback is optional: without one the question is still asked, and the
                   // answer has no effect.
                   askForCount(item.id(), item.count(), window, [callback](int count) {
                     const Value amount = count;
                     if (callback) callback->call({&amount, 1});
                   });
                 })
      .property("countWindow", [](GameInterface& screen) { return screen.countWindow_.get(); })
      .operation("createThingMenu", &GameInterface::createThingMenu)
      .operation("addMenuHook", addScriptHook)
      .operation("removeMenuHook",
                 [](GameInterface& screen, const std::string& category, const std::optional<std::string>& name) {
                   screen.thingMenu().removeHook(category, name);
                 })
      .operation("isMenuHookCategoryEmpty",
                 [](GameInterface& screen, const std::string& category) {
                   return screen.thingMenu().isHookCategoryEmpty(category);
                 })
      .property("hookedMenuOptions", hooksForScripts);
}

void GameInterface::setUpMouseActions() {
  // Both styles are needed by name later, when a count is asked for, so they are imported before
  // any action can open such a window.
  for (const char* styles : {"styles/countwindow", "styles/countStashWindow"}) LayoutLoader::the().importStyle(styles);
  // The root panel must already contain mouseGrabber. This has to run before the other mouse
  // methods, as they use aiming_ and thingDrag_ without checking that they exist.
  aiming_ = std::make_unique<Aiming>(this, rootPanel(), rootPanel().find("mouseGrabber"));
  thingDrag_ = std::make_unique<ThingDrag>();
  connect(this, session().containerAsked, [this](const ThingRef& item) { containerRequests.add(item); });
  followItemGestures(*this);
}

// Ends an aim or a drag in progress, and takes down a count window so that it does not outlast the
// screen.
void GameInterface::endMouseActions() {
  aiming_->end();
  thingDrag_->end();
  if (countWindow_) countWindow_->destroy();
}

bool GameInterface::processMouseAction(const ThingClick& click) { return answerClick(*this, click); }

void GameInterface::createThingMenu(Point position, Thing* look, Thing* use, Creature* creature) {
  thingMenu_.display({position, look, use, creature});
}

void GameInterface::startUseWith(Item& item) { aiming_->start(item, Aiming::Purpose::Use); }
void GameInterface::startTradeWith(Item& item) { aiming_->start(item, Aiming::Purpose::Trade); }
Item* GameInterface::aimedItem() const { return aiming_->item(); }
void GameInterface::endAiming() { aiming_->end(); }

Thing* GameInterface::draggedThing(const Widget& source) { return game_interface::draggedThing(source); }
bool GameInterface::dropOn(ItemView& slot, Widget& dragged) {
  // The drop is redirected only if the slot shows a container item that itself lies inside a
  // container, and the dragged item is a different one. Everything else is left to takeDrop,
  // including a bag that lies in no container and a widget from which no item is being dragged.
  const Item* nearest = slot.item();
  Thing* item = dynamic_cast<Item*>(game_interface::draggedThing(dragged));
  const Container* around = nearest && nearest->has(ThingAttribute::Container) ? nearest->container() : nullptr;
  if (!around || !item || item == nearest) return takeDrop(slot, dragged);
  // Beside the bag that lies there, not into it.
  return moveDropped(*item, around->looseSlot());
}

void GameInterface::moveStackableItem(Item& item, const Position& to) {
  // One count question at a time: while it is open, further moves are ignored, even those that
  // would need no question.
  if (countWindow_) return;
  // The answer may come much later, so stack and target are both looked at again then. Nothing is
  // sent if the target has no present place or the stack has gone.
  const auto move = [stack = Ref<Item>(&item), place = MeantPlace(to)](int count) {
    if (const auto to = place.now(); to && session().isInPlace(*stack))
      session().send(request::Move{stack->reference(), *to, static_cast<std::uint16_t>(count)});
  };
  const int modifiers = InputRouter::the().modifiers();
  // Shift moves a single piece and wins over the primary modifier. That modifier reverses
  // moveStack: with the option off, holding it moves the whole stack; with the option on, holding
  // it brings up the question.
  if (modifiers & ShiftModifier)
    move(1);
  else if (bool(modifiers & PrimaryModifier) != options().moveStack)
    move(item.count());
  else
    openCountWindow("CountWindow", item, move);
}

void GameInterface::stashItem(Item& item) {
  const auto stowSome = [stack = Ref<Item>(&item)](int count) {
    if (session().isInPlace(*stack)) stow(*stack, Stowing::Item, count);
  };
  // A single item is stowed without asking, even while a count window is open. For a larger stack
  // the call is dropped in that case.
  if (item.count() == 1)
    stowSome(1);
  else if (!countWindow_)
    openCountWindow("CountStashWindow", item, stowSome);
}

// Reads the item's id and count during this call only, so the chosen function has to hold the item
// itself if it needs it afterwards.
void GameInterface::openCountWindow(std::string_view style, const Item& item, std::function<void(int)> chosen) {
  const Ref<WindowWidget> window = openModal<WindowWidget>(style);
  // Without a window there is no question, and the chosen function is never called.
  if (!window) return;
  // Remembering the window is what makes moveStackableItem and stashItem refuse a second question,
  // and lets endMouseActions remove it.
  countWindow_ = window.get();
  askForCount(item.id(), item.count(), *window, std::move(chosen));
}

}  // namespace qn

// addIcon: switches and buttons that lie over the map.

#include "engine/base/ownership.h"
#include "engine/toolkit/keyboard.h"
#include "engine/view/item_view.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/own_values.h"
#include "mods/game_bot/scheduler.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_bot {

namespace {

// Icons without a place of their own fill columns from the top, five in each. Columns lie 0.1 of
// the room's width apart, rows 0.2 of its height.
constexpr int kIconsInAColumn = 5;
constexpr const char *kOnColor = "#50f050", *kOffColor = "#ff6050";  // bright enough for any ground

/// What no column, bar or chat covers: in the full view they lie over the map.
Rect freePart(const Widget& map) {
  // Starts with the whole map and lets each overlapping neighbour cut off the side it lies on. A
  // map of 800 by 600 with a column of 200 by 600 at its left keeps the 600 to the right of it.
  Rect free = map.rect();
  for (const Ref<Widget>& other : needed(map.parent()).children()) {
    const Rect covered = other->rect().intersection(free);
    // A neighbour that covers all that is left cuts nothing, or no room would remain for the
    // icons. Later neighbours are measured against the part already cut.
    if (other.get() == &map || !other->isVisible() || covered.isEmpty() || covered == free) continue;
    const bool isColumn = covered.height > covered.width;
    const Point middle = covered.center(), whole = free.center();
    if (isColumn && middle.x < whole.x)
      free = {covered.right(), free.y, free.right() - covered.right(), free.height};
    else if (isColumn)
      free.width = covered.x - free.x;
    else if (middle.y < whole.y)
      free = {free.x, covered.bottom(), free.width, free.bottom() - covered.bottom()};
    else
      free.height = covered.y - free.y;
  }
  return free;
}

// NaN has to be caught first, since it would pass through the clamp unchanged. It arises as 0 / 0
// when an icon is dropped in a room without width or height.
double share(double number) { return std::isnan(number) ? 0 : std::clamp(number, 0.0, 1.0); }

/// The behaviour of a BotIcon widget. Its position, relative to the map's size, and its state are kept in the set's
/// storage.
class Icon : public Object {
 public:
  Icon(ScriptSet& set, std::string id, Widget& map, Value callback)
      : set_(&set),
        id_(std::move(id)),
        map_(&map),
        widget_(Widget::createNeeded("BotIcon", &map)),
        callback_(std::move(callback)) {
    ScriptSet::mark(*widget_);
  }

  // Lets go of the callback together with the icon, so that what the script's function or macro
  // holds is not kept alive by it.
  void destroy() override {
    callback_ = {};
    Object::destroy();
  }

  Widget& widget() const { return *widget_; }

  void setUp(const LiveTable& options, int& placedSoFar) {
    // Comes first because showContent, show and bindHotkey all read it.
    isSwitchable_ = meansOn(options.get("switchable"));
    choosePlace(options, placedSoFar);
    set_->own().keep({"storage", "_icons", id_, "enabled"});
    showContent(options);
    // A switch begins as it was left, and off when nothing is kept. A plain button is shown as on,
    // so its function hears true with each click unless a script sets it otherwise.
    show(!isSwitchable_ || record().get("enabled") == Value(true));
    bindHotkey(options.get("hotkey").text());
    if (meansOn(options.get("movable"))) allowDrag();
    if (options.get("phantom") != Value(true)) connect(this, widget_->mouseReleased, [] { return true; });

    // With "." or ":", so the state is the last argument.
    widget_->setField("setOn",
                      set_->function([this](Arguments given) { show(!given.empty() && given.back().isTrue()); }));
    widget_->set("onClick", set_->function([this] { click(); }));
    // The map and its neighbours decide what freePart leaves, so a change in size, place or
    // visibility of one of them lays the icon out again.
    for (const Ref<Widget>& around : needed(map_->parent()).children()) {
      connect(this, around->geometryChanged, [this] { place(); });
      connect(this, around->visibilityChanged, [this] { place(); });
    }
    // The icon's own size counts in room(). place() also moves the icon and so may come back here,
    // but its margins do not depend on where the icon lies, so a second run arrives at the same
    // ones.
    connect(this, widget_->geometryChanged, [this] { place(); });
    place();

    // A plain button has no state to tell of: its callback waits for the first click.
    if (!isSwitchable_) return;
    // A function hears its first state when the script has gone on: it may ask for what is made after the icon.
    if (callback_.isCallable())
      set_->schedule(0, [icon = Weak(this)] {
        // By the time this runs, the script may have destroyed the icon or its widget.
        if (icon && !icon->widget_->isDestroyed()) icon->announce();
      });
    else
      announce();
    if (Object* macro = callback_.object()) macro->set("icon", widget_.get());
  }

 private:
  // Looked up at each use, so that a table which a script has put in its place is the one read and
  // written.
  LiveTable record() const { return set_->storage().child("_icons").child(id_); }
  Widget& child(const char* id) const { return widget_->find(id); }

  // A kept place wins over the one in the options, so an icon that was dragged stays there when
  // the script runs again. Only an icon with neither takes the next free place and raises the
  // count.
  void choosePlace(const LiveTable& options, int& placedSoFar) const {
    const LiveTable kept = record();
    if (kept.get("x").isNumber() || kept.get("y").isNumber()) return;
    const bool isGiven = options.get("x").isNumber() && options.get("y").isNumber();
    const int n = isGiven ? 0 : placedSoFar++;
    // The seventh such icon has n = 6: 6 / 5 is 1 in whole numbers, so x is 0.01 + 0.1 = 0.11, and
    // 6 % 5 is 1, so y is 0.05 + 0.2 = 0.25. An x beyond 1, from the 51st icon on, is cut to 1 by
    // place().
    kept.set("x", isGiven ? share(options.get("x").number()) : 0.01 + n / kIconsInAColumn / 10.0);
    kept.set("y", isGiven ? share(options.get("y").number()) : 0.05 + n % kIconsInAColumn / 5.0);
  }

  void showContent(const LiveTable& options) const {
    auto& view = widget_->find<ItemView>("item");
    if (const Value item = options.get("item"); item.isTable()) {
      view.setItemId(fromValue<int>(LiveTable(item).get("id")));
      view.setItemCount(fromValue<std::optional<int>>(LiveTable(item).get("count")).value_or(1));
      view.setCountShown(false);
    } else if (item.isTrue()) {
      view.setItemId(fromValue<int>(item));
    }
    if (const Value outfit = options.get("outfit"); outfit.isTrue()) child("creature").set("outfit", outfit);
    const Value text = options.get("text");
    if (text.isTrue()) child("text").setText(text.asText());
    // With a text, its colour shows the state instead. The hidden status widget still holds it,
    // and isOn() reads it there.
    child("status").setVisible(isSwitchable_ && !text.isTrue());
  }

  // A key press raises the widget's own click signal, so key and mouse take the same way.
  void bindHotkey(const std::string& keys) {
    child("hotkey").setText(keys);
    child("hotkey").setVisible(!keys.empty());
    if (keys.empty()) return;
    const auto press = [this] {
      if (!widget_->isDestroyed()) widget_->clicked(*widget_, {});
    };
    set_->scheduler().addHotkey(keys, "", set_->function(press).callable(), nullptr, isSwitchable_);
  }

  // State

  bool isOn() const { return child("status").isOn(); }

  // Shows and keeps the state without telling the callback: a script that calls the widget's setOn
  // does not set off its own function. click() and setUp() announce separately.
  void show(bool on) {
    child("status").setOn(on);
    if (!isSwitchable_) return;
    child("text").set("color", on ? kOnColor : kOffColor);
    record().set("enabled", on);
  }

  // Switches before it announces, so the callback hears the new state. Without a callback the
  // switch still turns and is kept, and the script's user gets a warning.
  void click() {
    if (isSwitchable_) show(!isOn());
    if (callback_.isNone()) set_->warn(kNoCallback);
    announce();
  }

  void announce() const {
    if (Object* macro = callback_.object()) macro->call("setOn", List{isOn()});
    if (Callable* function = callback_.callable()) function->call(List{widget_.get(), isOn()});
  }

  // Place

  /// Where its corner may lie. The map's margin above it is free too.
  Rect room() const {
    // Takes the icon's size off, so that the width and height are the ways its corner can go: 800
    // free and an icon of 50 leave 750. They fall below 0 when the icon is larger than the free
    // part.
    const Rect free = freePart(*map_);
    return {free.x, free.y, free.width - widget_->width(), free.height - widget_->height()};
  }
  // Only while nothing has cut the map from above does the room begin at the map's top, and only
  // then does the margin belong to it.
  int highest(const Rect& room) const { return room.y == map_->position().y ? room.y - map_->margin().top : room.y; }

  // The icon is anchored to the map's centre, so its margins are distances from the centred place.
  // With a map 800 wide from 0, an icon of 50 and x = 0.1, the corner belongs at 75, the centred
  // one is 375, and the margin becomes -300.
  void place() const {
    if (isDragged_ || widget_->isDestroyed()) return;
    const Rect free = room();
    const Point middle{map_->position().x + (map_->width() - widget_->width()) / 2,
                       map_->position().y + (map_->height() - widget_->height()) / 2};
    const auto along = [&](const char* axis, int length) {
      return static_cast<int>(std::lround(length * share(record().get(axis).number())));
    };
    // Dragging has removed the anchors; without them the margins would have nothing to count from.
    if (!widget_->hasAnchor(AnchorEdge::HorizontalCenter)) widget_->centerIn();
    widget_->setMargin(&Borders::left, free.x + along("x", free.width) - middle.x);
    widget_->setMargin(&Borders::top, std::max(highest(free), free.y + along("y", free.height)) - middle.y);
  }

  void allowDrag() {
    widget_->setDraggable(true);
    connect(this, widget_->dragEntered, [this](Point mouse) {
      if (!keyboard().isCtrlPressed()) return false;
      // Keeps the same spot of the icon under the pointer: gripped at 210, 120 while it lies at
      // 200, 100, the offset is 10, 20, and a pointer at 310, 170 puts it at 300, 150.
      grip_ = mouse - widget_->position();
      widget_->removeAnchors();
      // From here on place() does nothing. Otherwise each move, which changes the geometry, would
      // send the icon back to its kept place.
      return isDragged_ = true;
    });
    connect(this, widget_->dragMoved, [this](Point mouse, Point) {
      const Point wanted = mouse - grip_;
      const Rect free = room();
      // The lower bound is applied last, so in a room smaller than the icon the left and top edges
      // win. std::clamp must not be given bounds in the wrong order.
      widget_->setPosition({std::max(std::min(wanted.x, free.right()), free.x),
                            std::max(std::min(wanted.y, free.bottom()), highest(free))});
    });
    connect(this, widget_->dragLeft, [this] {
      const Rect free = room();
      // Kept as a share of the room, so the icon finds its relative place in a map of another
      // size: 375 of 750 is kept as 0.5. The cast prevents a division in whole numbers.
      record().set("x", share(static_cast<double>(widget_->position().x - free.x) / free.width));
      record().set("y", share(static_cast<double>(widget_->position().y - free.y) / free.height));
      // Must be cleared before place(), which returns at once while it is set.
      isDragged_ = false;
      place();
    });
  }

  Ref<ScriptSet> set_;
  std::string id_;
  Ref<Widget> map_, widget_;
  Value callback_;  // a function or a macro
  bool isSwitchable_ = true, isDragged_ = false;
  Point grip_;  // the pointer's offset from the icon's corner
};

Widget* addIcon(ScriptSet& set, const Value& id, const LiveTable& options, const Value& callback, int& placedSoFar) {
  // A plain button is nothing without a function, and a macro does not count as one here. A switch
  // may come without a callback.
  const bool lacksFunction = !meansOn(options.get("switchable")) && !callback.isCallable();
  if (id.text().empty() || lacksFunction) {
    set.misuse(id.text().empty() ? "Invalid id for addIcon" : "Invalid callback for addIcon");
    return nullptr;
  }
  const auto icon = make<Icon>(set, id.text(), needed(loaded<GameInterface>()).mapPanel(), callback);
  endWith(&set, *icon);
  icon->setUp(options, placedSoFar);
  return &icon->widget();
}

}  // namespace

// The count of icons placed by default lives in the function itself, so each set begins at the
// first column again.
void addIconFunctions(ScriptSet& set) {
  set.define("addIcon", [&set, placed = 0](const Value& id, std::optional<LiveTable> options, Value callback) mutable {
    return addIcon(set, id, options.value_or(LiveTable()), callback, placed);
  });
}

}  // namespace qn::game_bot

/*
 * Ties a mini window to its toolbar button, its key and the course of a game. Creation wires them
 * up once; from then on the window's own visibility signal sets the button and tells listeners.
 * The start of a game leads to a deferred restore from what is saved, and its end closes the
 * window and takes it out of its column. Opening needs a running game and a game screen, while
 * closing asks for neither.
 */
#include "modules/game_mainpanel/docked_window.h"

#include "engine/base/ownership.h"
#include "engine/game/session.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

namespace {
/// From the right, in the order of TitleButton.
constexpr const char* kTitleButtons[] = {"contextMenuButton", "newWindowButton", "toggleFilterButton"};

/// Such as " (Alt+S)"; empty without one.
std::string keyInForce(const KeyAction& action) {
  // The chat mode and the preset both decide which combination holds, so the text must be made
  // anew when either changes. The secondary key counts when there is no primary one.
  const KeyPair keys = keybind().keys(action, keybind().chatMode(), keybind().presets().current());
  const std::string& combo = keys.primary.empty() ? keys.secondary : keys.primary;
  return combo.empty() ? "" : fmt::format(" ({})", combo);
}
}  // namespace

Ref<DockedWindow> DockedWindow::create(Object* owner, const Description& description) {
  return create(owner, description, *loadLayout<MiniWindow>(description.layout, nullptr));
}

Ref<DockedWindow> DockedWindow::create(Object* owner, const Description& description, MiniWindow& window) {
  const auto docked = make<DockedWindow>();
  docked->window_ = &window;
  endWith(owner, *docked);
  docked->setUp(description);
  return docked;
}

void DockedWindow::setUp(const Description& described) {
  isOpenAtFirst_ = described.isOpenAtFirst;
  // Taken before setup and before any game, for putAway to return to.
  usualHeight_ = window_->height();
  window_->hide();
  window_->setup();

  Ref<KeyAction> key;
  if (!described.keyName.empty())
    key = keybind().add(this, {"Windows", described.keyName, described.key}, [this] { toggle(); });
  if (auto* toolbar = loaded<Toolbar>(); toolbar && !described.buttonId.empty()) {
    // The closure keeps the key, so that the same text can be built again later. Without a keyName
    // it is null and adds nothing.
    const auto tooltip = [key, text = described.tooltip] { return text + (key ? keyInForce(*key) : ""); };
    button_ = &toolbar->addToggleButton(
        this, {described.buttonId, tooltip(), described.icon, [this] { toggle(); }, described.index});
    const auto describe = [this, tooltip] {
      // The button is held weakly and may have gone before this window does.
      if (button_) button_->setTooltip(tooltip());
    };
    connect(this, keybind().presets().changed, describe);
    connect(this, keybind().chatModeChanged, describe);
  }

  // Button and listeners follow the window itself, so it makes no difference whether a click, a
  // key or the end of a game changed it.
  connect(this, window_->visibilityChanged, [this](bool isShown) {
    if (button_) button_->setOn(isShown);
    openChanged(isShown);
  });
  connect(this, session().gameStarted, [this] { restoreSoon(); });
  connect(this, session().gameEnded, [this] { putAway(); });
  // Made during a game, it has missed the signal of its start.
  if (session().isOnline()) restoreSoon();
}

void DockedWindow::destroy() {
  Object::destroy();
  window_->destroy();
}

Widget& DockedWindow::addTitleButton(TitleButton which, std::function<void(Point)> action) {
  Widget& added = window_->find(kTitleButtons[static_cast<int>(which)]);
  added.show();
  // Drops what was connected before, so that a second call replaces the action.
  added.clicked.clear();
  connect(this, added.clicked, std::move(action));

  // Those that nobody has asked for leave no gap.
  Widget* before = &window_->find("lockButton");
  // A chain from the lock button leftwards: exchange() hands out the neighbour so far and puts
  // this button in its place. With Menu and Filter shown, Menu stands at the lock button and
  // Filter at Menu.
  for (const char* id : kTitleButtons) {
    Widget& button = window_->find(id);
    if (!button.isShown()) continue;
    button.anchor(AnchorEdge::Right, *std::exchange(before, &button), AnchorEdge::Left);
  }
  return added;
}

bool DockedWindow::canOpen() const {
  return loaded<GameInterface>() && session().isOnline() && !window_->isDestroyed();
}

void DockedWindow::open() {
  if (canOpen()) window_->open();
}

void DockedWindow::openWhenThereIsRoom() {
  if (canOpen()) window_->openWhenThereIsRoom();
}

/// Deferred to the turn of its module's onGameStart, and run just before it; that of a new window runs after it.
void DockedWindow::restoreSoon() {
  const auto restoreIfThere = [this] {
    // Asked when the event runs, as the game may have ended or the window gone since it was added.
    if (session().isOnline() && !window_->isDestroyed()) restore();
  };
  // A new one chooses its column when the toolbar has all its buttons.
  addEvent(this, [this, restoreIfThere] {
    if (!window_->isDestroyed() && window_->isNew())
      addEvent(this, restoreIfThere);
    else
      restoreIfThere();
  });
}

void DockedWindow::restore() {
  const bool isNew = window_->isNew();
  // Acts when the saved lock and the window disagree: locked but draggable, or neither.
  if (const bool isLocked = window_->saved("locked").isTrue(); isLocked == window_->isDraggable())
    isLocked ? window_->lock(true) : window_->unlock(true);
  if (!isNew)
    window_->setupOnStart();
  else if (isOpenAtFirst_)
    window_->open();
}

void DockedWindow::putAway() {
  window_->close(true);
  window_->setParent(nullptr, true);
  // As a character finds it who has never changed it.
  if (window_->isMinimized()) window_->maximize(true);
  window_->setHeight(usualHeight_);
}

}  // namespace qn

/*
 * Builds the game screen around the map and keeps it laid out while a game runs. onInit loads the
 * panels, makes the helpers for columns, mouse and logout and connects the signals; after that the
 * session's start calls show and its end calls hide. Changes of size lead to placeSplitter, which
 * tells a drag by the player from its own last placing and fits the height he wants into the room
 * there is. Panels are looked up by their ids at each use, and type() offers them and the
 * operations to scripts.
 */
#include "modules/game_interface/game_interface.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "engine/system/settings.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/popup_menu.h"
#include "engine/toolkit/library/saved_windows.h"
#include "engine/toolkit/library/splitter.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/map_effects.h"
#include "modules/client_options/map_view_options.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/aiming.h"
#include "modules/game_interface/game_map.h"
#include "modules/game_interface/logout_prompts.h"
#include "modules/game_interface/search_focus.h"
#include "modules/game_interface/side_columns.h"
#include "modules/game_interface/thing_drag.h"

namespace qn {

using namespace game_interface;

namespace {

constexpr const char *kNode = "game_interface", *kBottomHeight = "splitterMarginBottom", *kPanels = "mainColumnPanels";
constexpr int kLeastBottomHeight = 80, kLeastMapHeight = 160;
constexpr int kMapHeight = 11 * 32 + 10;  // of one that keeps its size
constexpr int kFarthestZoom = 513, kLimitedZoom = 11;
constexpr int kBetweenStopsMs = 50;

/// For scripts, who ask for each panel by an operation of its own.
template <FixedText Id>
Widget* panel(GameInterface& screen) {
  // The id is a template argument, so each panel gets a function of its own whose address can be
  // registered below.
  return &screen.rootPanel().find(Id.text);
}

void updateArrows(GameInterface& screen) { screen.columns().updateControls(); }

}  // namespace

// Built once, at the first call, and shared from then on.
Class& GameInterface::type() {
  static Class c =
      withMouseActions(Class::of<GameInterface>("GameInterface", Controller::type()))
          .property("gameRootPanel", [](GameInterface& screen) { return &screen.rootPanel(); })
          .property("gameMapPanel", &panel<"gameMapPanel">)
          .property("gameBottomPanel", &panel<"gameBottomPanel">)
          .property("gameMainRightPanel", &panel<"gameMainRightPanel">)
          .property("currentViewMode", &GameInterface::viewMode)
          .property("lastManualWalk", [](GameInterface& screen) { return screen.lastManualWalk; })
          .operation("getRootPanel", [](GameInterface& screen) { return &screen.rootPanel(); })
          .operation("getMapPanel", &panel<"gameMapPanel">)
          .operation("getGameMapPanel", &panel<"gameMapPanel">)
          .operation("getMainRightPanel", &panel<"gameMainRightPanel">)
          .operation("getRightPanel", &panel<"gameRightPanel">)
          .operation("getRightExtraPanel", &panel<"gameRightExtraPanel">)
          .operation("getLeftPanel", &panel<"gameLeftPanel">)
          .operation("getLeftExtraPanel", &panel<"gameLeftExtraPanel">)
          .operation("getBottomPanel", &panel<"gameBottomPanel">)
          .operation("getBottomSplitter", &panel<"bottomSplitter">)
          .operation("getShowTopMenuButton", &panel<"showTopMenuButton">)
          .operation("getGameTopStatsBar", &panel<"gameTopPanel">)
          .operation("getGameBottomStatsBar", &panel<"gameBottomStatsBarPanel">)
          .operation("getBottomActionPanel", &panel<"gameBottomActionPanel">)
          .operation("getLeftActionPanel", &panel<"gameLeftActionPanel">)
          .operation("getRightActionPanel", &panel<"gameRightActionPanel">)
          .operation("getBottomLockPanel", &panel<"bottomLock">)
          .operation("getLeftLockPanel", &panel<"leftLock">)
          .operation("getRightLockPanel", &panel<"rightLock">)
          .operation("getSelectedPanel", [](GameInterface& screen) { return &screen.columns().selected(); })
          .operation("findContentPanelAvailable",
                     [](GameInterface& screen, const Widget& window, int minimumContentHeight) {
                       return &screen.columns().placeFor(window, minimumContentHeight);
                     })
          .operation("setSidePanelVisible",
                     [](GameInterface& screen, MiniWindowContainer* column, bool visible) {
                       // A script may pass no column, and then nothing happens.
                       if (column) screen.columns().setVisible(*column, visible);
                     })
          .operation("updateSidePanelButtons", updateArrows)
          .operation("onOptionsLoaded", updateArrows)
          .operation("onIncreaseLeftPanels", [](GameInterface&) { SideColumns::addLeft(); })
          .operation("onDecreaseLeftPanels", [](GameInterface&) { SideColumns::removeLeft(); })
          .operation("onIncreaseRightPanels", [](GameInterface&) { SideColumns::addRight(); })
          .operation("onDecreaseRightPanels", [](GameInterface&) { SideColumns::removeRight(); })
          .operation("checkAndOpenLeftPanel", [](GameInterface&) { setOption(&Options::showLeftPanel, true); })
          .operation("setupViewMode", &GameInterface::setViewMode)
          .operation("nextViewMode", &GameInterface::nextViewMode)
          .operation("limitZoom", &GameInterface::limitZoom)
          .operation("updateStretchShrink", &GameInterface::placeSplitter)
          .operation("toggleInternalFocus", [](GameInterface& screen) { screen.focusRefused(); })
          .operation("toggleFocus",
                     [](GameInterface& screen, bool on, const std::optional<std::string>& reason) {
                       // Calls without a reason share one entry, so a single release without a
                       // reason ends them all.
                       on ? screen.holdFocus(reason.value_or("")) : screen.releaseFocus(reason.value_or(""));
                     })
          .property("focusReason",
                    [](GameInterface& screen) {
                      // Scripts get a record with the reasons as keys, so they can look one up by
                      // name.
                      Record reasons;
                      for (const std::string& reason : screen.focusReasons_) reasons.set(reason, true);
                      return reasons;
                    })
          .operation("isInternalLocked", &GameInterface::isFocusHeld)
          .operation("tryLogout",
                     [](GameInterface& screen, std::optional<bool> asking) { screen.logOut(asking.value_or(true)); })
          .operation("tryExit",
                     [](GameInterface& screen) {
                       // Without a game there is nothing to ask, but the answer is true all the
                       // same.
                       if (session().isOnline()) screen.logoutPrompts_->askToExit();
                       return true;
                     })
          .operation("forceExit", &GameInterface::forceExit)
          .signal(&GameInterface::fullViewChanged);
  return c;
}

MODULE(game_interface, GameInterface)

GameInterface::GameInterface() = default;
// Written here and not in the header, because the helpers held by unique_ptr must be complete
// types where they are destroyed.
GameInterface::~GameInterface() = default;

GameMap& GameInterface::mapPanel() const { return rootPanel().find<GameMap>("gameMapPanel"); }
MiniWindowContainer& GameInterface::mainRightPanel() const {
  return rootPanel().find<MiniWindowContainer>("gameMainRightPanel");
}
Widget& GameInterface::bottomPanel() const { return rootPanel().find("gameBottomPanel"); }

void GameInterface::onInit() {
  // Must come before the UI is loaded, which makes a widget of this class.
  addWidgetClass(GameMap::type());
  loadUi("gameinterface");
  // Stays hidden until a game starts.
  rootPanel().hide();
  rootPanel().lower();
  bottomPanel().focusChanged.replace();  // it nearly always has the keys, and must not rise over floating windows
  columns_ = std::make_unique<SideColumns>(this, rootPanel());
  setUpMouseActions();
  logoutPrompts_ = std::make_unique<LogoutPrompts>(*this);
  client_options::followMapOptions(mapPanel());
  mapPanel().setMaxZoomOut(kFarthestZoom);
  InputRouter::the().setMainView(mapPanel());
  // The map itself and the columns do not push texts aside. The windows inside the columns do, and
  // they are registered one by one below.
  const auto isSeenThrough = [this](const Widget& panel) {
    return &panel == &mapPanel() || dynamic_cast<const MiniWindowContainer*>(&panel);
  };
  for (const Ref<Widget>& panel : rootPanel().children())
    if (!isSeenThrough(*panel)) mapPanel().keepTextsOff(*panel);
  // So do windows, in the columns and over the screen, also those that come later.
  for (const Ref<Widget>& window : root().children())
    if (dynamic_cast<WindowWidget*>(window.get())) mapPanel().keepTextsOff(*window);
  // The cast turns the signal into a member of WindowWidget, so this hears of windows and not of
  // every widget that is set up.
  connectEvery(this, static_cast<decltype(Widget::setUp) WindowWidget::*>(&Widget::setUp),
               [this](Widget& window) { mapPanel().keepTextsOff(window); });

  // A static hook that holds this screen; destroy empties it.
  MiniWindowContainer::columnFor = [this](const MiniWindow& window) { return &columns_->columnFor(window); };
  Widget& free = rootPanel().find("roomOfTexts");
  mapPanel().keepTextsIn(free);
  Widget& leftBars = rootPanel().find("gameLeftActionPanel");
  // In full view the bars lie over the map, so the room for texts begins to the right of them.
  connect(this, leftBars.geometryChanged, [this, &free, &leftBars] {
    if (isFullView()) free.setMargin(&Borders::left, leftBars.width());
  });
  // Gives no name outside a game. Like columnFor, it is taken back in destroy.
  SavedWindows::the().character = [] { return session().isOnline() ? session().characterName() : std::string(); };

  // Connected first: other modules then find the screen ready at a game's start, and hidden at its end.
  connect(
      this, session().gameStarted, [this] { show(); }, Order::First);
  connect(
      this, session().gameEnded, [this] { hide(); }, Order::First);
  connect(this, Session::heard<event::LoginAdvice>(),
          [this](const event::LoginAdvice& advice) { tell(tr("For Your Information"), advice.message); });

  // A missing height or one of 0 leaves the default in place.
  if (const int height = SavedWindows::number(settings().node(kNode).get(kBottomHeight))) wantedBottomHeight_ = height;
  // Saves a drag that no other event has recorded yet.
  connect(this, Application::the().exited, [this] { placeSplitter(); });
  // The lambda is mutable because it remembers the last rectangle from one change to the next.
  connect(this, rootPanel().geometryChanged, [this, before = rootPanel().rect()]() mutable {
    placeSplitter();
    shapeMap();
    clearPhoneControls();
    // Not as the signal says: meanwhile the toolbar may have changed the screen again.
    const Rect now = rootPanel().rect();
    // The exchange hands over the old rectangle and stores the new one, so the next change starts
    // where this one ended.
    moveChatWithWindow(now, std::exchange(before, now));
  });
  connect(this, bottomPanel().visibilityChanged, [this] {
    using enum AnchorEdge;
    const bool isShown = bottomPanel().isShown();
    rootPanel().find("gameBottomCooldownPanel").setVisible(isShown);
    // Over a full map the action bars take the place of a chat that is hidden.
    Widget& bars = rootPanel().find("gameBottomActionPanel");
    if (isFullView()) bars.anchor(Bottom, isShown ? "gameBottomCooldownPanel" : "parent", isShown ? Top : Bottom);
  });
  connect(
      this, mainRightPanel().dropped,
      [this] {
        // Put off, because this handler runs before the others and the panel is not in its new
        // place yet. Returning false lets them go on with the drop.
        addEvent(this, [this] { keepPanelOrder(); });
        return false;
      },
      Order::First);
  followOption(this, &Options::dontStretchShrink, [this](bool) { placeSplitter(); });
  followOption(this, &Options::rightJoystick, [this](bool) { clearPhoneControls(); });
  auto& splitter = rootPanel().find<Splitter>("bottomSplitter");
  // Put off until the splitter has dealt with the release itself.
  connect(this, splitter.mouseReleased, [this] { addEvent(this, [this] { placeSplitter(); }); });
  Widget& roomOfBars = rootPanel().find("roomOfBars");
  // On a screen 900 high with bars of 100, at most 900 - 100 - 160 = 640 is allowed: 700 becomes
  // 640, and 50 becomes 80. At a height of 300 only 40 would be left, so the upper limit is raised
  // to 80, since clamp needs limits in the right order.
  splitter.allowedMargin = [this, &roomOfBars](int wanted) {
    const int most = rootPanel().height() - roomOfBars.height() - kLeastMapHeight;
    return std::clamp(wanted, kLeastBottomHeight, std::max(kLeastBottomHeight, most));
  };
  // Over the map the bars go with the chat, also to its top.
  const auto keepBarsInSight = [this, &roomOfBars] {
    // Setting the position calls this again, but then the panel is no longer too high and it ends.
    const Point at = bottomPanel().position();
    const int highest = rootPanel().position().y + roomOfBars.height();
    if (isFullView() && at.y < highest) bottomPanel().setPosition({at.x, highest});
  };
  connect(this, bottomPanel().geometryChanged, keepBarsInSight);
  connect(this, rootPanel().find("gameTopPanel").geometryChanged, [this](const Rect& now, const Rect& before) {
    // A new width alone takes no height from the map.
    if (now.height != before.height) placeSplitter();
  });
  for (const char* id : kBarsAboveChat)
    connect(this, rootPanel().find(id).geometryChanged, [this, &roomOfBars, keepBarsInSight] {
      // The bars are stacked, so their heights are added up. When the sum is unchanged nothing is
      // placed again, which also ends the round of changes that placing sets off.
      int height = 0;
      for (const char* bar : kBarsAboveChat) height += rootPanel().find(bar).height();
      if (height == roomOfBars.height()) return;
      roomOfBars.setHeight(height);
      placeSplitter();
      keepBarsInSight();
    });

  // The type of the list is deduced, so the map's pointer has to be cast to that of the others.
  for (Widget* clicked : {&ui(), static_cast<Widget*>(&mapPanel()), &bottomPanel()})
    connect(this, clicked->clicked, [this] { focusRefused(); });
  bindKeys();
  game_interface::holdFocusForSearchFields(*this);
  // The module may be loaded during a game, whose start signal has already passed.
  if (session().isOnline()) show();
}

// Without a loaded UI, hide would look for panels that do not exist.
void GameInterface::onTerminate() {
  if (hasUi()) hide();
}

// Both hooks are static and capture this object. They are emptied first, so that nobody calls into
// a screen that is gone.
void GameInterface::destroy() {
  MiniWindowContainer::columnFor = {};
  SavedWindows::the().character = {};
  Controller::destroy();
}

// Runs at the start of a game, before the handlers of other modules, and also from onInit when a
// game is already on.
void GameInterface::show() {
  // Only during a game is a request to close answered with a question; hide disconnects this
  // again.
  closing_ = connect(this, Application::the().closeRequested, [this] {
    logoutPrompts_->askToExit();
    return true;
  });
  rootPanel().show();
  rootPanel().focus();
  mapPanel().follow(session().localPlayer());
  columns_->restore();
  placeSplitter();
  // Put off, so that other modules have heard the start of the game too and their panels can be
  // put in order.
  addEvent(this, [this] {
    applyZoomLimit();  // it is known now who is a game master
    restorePanelOrder();
  });
  if (isOnPhone()) setViewMode(ViewMode::Full);
  clearPhoneControls();
}

// Also called from onTerminate, perhaps without a game before it, so it must work when show never
// ran.
void GameInterface::hide() {
  // Comes first: it reads the height that the player has left, before the change of the view mode
  // moves the line.
  placeSplitter();
  setViewMode(ViewMode::Framed);
  if (closing_) closing_->disconnect();
  endMouseActions();
  PopupMenu::closeGameMenu();
  rootPanel().hide();
  // The map must not go on following a character whose game is over.
  mapPanel().follow(nullptr);
}

// Game masters are exempt. While there is no character, the setting alone decides.
bool GameInterface::isZoomLimited() const {
  const LocalPlayer* player = session().localPlayer();
  return isZoomLimited_ && !(player && player->values().gameMaster);
}

void GameInterface::applyZoomLimit() {
  mapPanel().setMaxZoomOut(isZoomLimited() ? kLimitedZoom : kFarthestZoom);
  // The wide view keeps its range limited even for those who may zoom freely.
  mapPanel().setVisibleRangeLimited(isZoomLimited() || viewMode_ == ViewMode::Wide);
}

// The keys are bound to the root panel, not to the whole client.
void GameInterface::bindKeys() {
  Widget& screen = rootPanel();
  keyboard().bindKeyPress(
      this, "Ctrl+=", [this] { mapPanel().zoomIn(); }, screen);
  keyboard().bindKeyPress(
      this, "Ctrl+-", [this] { mapPanel().zoomOut(); }, screen);
  keyboard().bindKeyDown(
      this, "Ctrl+.", [this] { nextViewMode(); }, screen);

  const auto stop = keybind().add(this, {N_("Movement"), N_("Stop All Actions"), "Escape", "", true, &screen});
  connect(this, stop->repeated, [this] {
    // A held key repeats quickly, and each stop is a request. Of repeats at 0, 30 and 60 ms the
    // first and the last go through, because the time is noted only when one is sent.
    if (clockMillis() - stoppedAt_ < kBetweenStopsMs) return;
    stoppedAt_ = clockMillis();
    session().cancelAttackAndFollow();
  });
  const auto leave = keybind().add(this, {N_("Misc"), N_("Logout"), "Ctrl+L", "Ctrl+Q", false, &screen});
  // Letters that walk hit Ctrl+Q by accident.
  connect(this, leave->repeated, [this] { logOut(keyboard().isKeyPressed("Q")); });
  // The signal lets others clear texts that are not map effects.
  keybind().add(this, {N_("UI"), N_("Clear All Texts"), "Ctrl+W", "", false, &screen}, [this] {
    MapEffects::the().clearTexts();
    textsCleared();
  });
}

// The line between map and chat

int GameInterface::bottomHeight() const { return rootPanel().find("bottomSplitter").margin().bottom; }

void GameInterface::setBottomHeight(int height) {
  rootPanel().find("bottomSplitter").setMargin(&Borders::bottom, height);
}

// Keeps apart the height that the player wants and the one that fits. If he wants 260 and a
// smaller screen allows 180, then 180 is placed but 260 is remembered, and it comes back when the
// screen grows.
void GameInterface::placeSplitter() {
  // Placing ends by noting the height, so a difference can only have come from outside this
  // function.
  if (bottomHeight() != placedBottomHeight_) {  // the player has dragged it
    wantedBottomHeight_ = bottomHeight();
    settings().set(kNode, Record{{kBottomHeight, wantedBottomHeight_}});
  }
  // No limit is set until onInit has reached the splitter; up to then the height is taken as it
  // is.
  const auto& allowed = rootPanel().find<Splitter>("bottomSplitter").allowedMargin;
  const auto place = [&](int height) { setBottomHeight(allowed ? allowed(height) : height); };
  place(wantedBottomHeight_);
  if (options().dontStretchShrink && !isFullView()) {
    resetZoom();
    // The chat takes what the map does not need. With a chat of 200 and a map of 500 it gets 200 +
    // 500 - 362 = 338. This counts on the map having its new height from the placing above.
    place(bottomHeight() + mapPanel().height() - kMapHeight);
  }
  // Read back and not computed, because the limits may have changed it. Otherwise the next call
  // would take its own work for a drag and save it.
  placedBottomHeight_ = bottomHeight();
}

// The panels of the main column, which the player may have dragged into another order

void GameInterface::keepPanelOrder() {
  // Saved by id, in the order in which they stand in the column.
  List panels;
  for (const Ref<Widget>& panel : mainRightPanel().children()) panels.emplace_back(panel->id());
  settings().set(kPanels, panels);
}

void GameInterface::restorePanelOrder() {
  std::vector<Widget*> panels;
  // A saved panel that is not open now gives a null pointer in the list.
  for (const Value& id : settings().value(kPanels).list()) panels.push_back(mainRightPanel().childById(id.text()));
  mainRightPanel().reorderChildren(panels);
}

// What others ask for

bool GameInterface::isChatVisible() const { return bottomPanel().isVisible() && keybind().chatMode() == ChatMode::On; }

// A reason counts once, however often it is given, so one release undoes several holds for it.
void GameInterface::holdFocus(const std::string& reason) {
  if (std::ranges::find(focusReasons_, reason) == focusReasons_.end()) focusReasons_.push_back(reason);
  columns_->setFocusable(true);
}

// The bottom panel gets the keys back at once, even if other reasons remain. The columns stop
// taking focus only after the last reason has gone, and a reason that was never held is ignored.
void GameInterface::releaseFocus(const std::string& reason) {
  bottomPanel().focus();
  std::erase(focusReasons_, reason);
  if (!isFocusHeld()) columns_->setFocusable(false);
}

void GameInterface::logOut(bool asking) { logoutPrompts_->logOut(asking); }
void GameInterface::forceExit() { logoutPrompts_->forceExit(); }

}  // namespace qn

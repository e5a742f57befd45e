/*
 * Runs the bar at the top of the client, with its buttons, ping, frame rate and status boxes, and
 * a second ping and frame rate display above the game's map. Modules and scripts add buttons,
 * which are found again by id within a panel. Changed options, session events and a timer lead to
 * a few methods that set text, visibility and size. Those decide from the options, the session and
 * isExtended_, so isExtended_ has to be set before they run. The map's display exists only once a
 * game has started with the game interface loaded, hence the checks of overlay_.
 */
#include "modules/client_topmenu/top_menu.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/graphics/frame_pace.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/module_loader.h"
#include "engine/system/system.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/layout_pass.h"
#include "modules/client_options/option_rules.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using namespace client_topmenu;

namespace {

constexpr const char* kExitButton = "logoutButton";
constexpr int kWidth = 1020;
constexpr double kSmallestZoom = 1.5, kLargestZoom = 6, kZoomStep = 0.5;

constexpr int kButtonSpacing = 4, kFromEnds = 12, kRow = 24, kHeight = 30;

/// Side by side, in as many rows as the bar's width asks for; each ends at the right. Gives the width of the longest.
int placeInRows(Widget& panel) {
  // At least 1, so that a bar narrower than its margins still gives a usable limit.
  const int most = std::max(LayoutPass::box(needed(panel.parent())).width - kFromEnds, 1);
  struct Placed {
    Widget* button;
    Size size;
    int left, row;
  };
  std::vector<Placed> all;
  std::vector<int> widths{0};
  for (const Ref<Widget>& child : panel.children()) {
    if (!child->isShown()) continue;
    const Size size = LayoutPass::sizeOf(*child, -1, -1);
    // With room for 100 and three buttons 40 wide, the second ends at 84 and the third would end
    // at 128, so it starts a new row. The test for an empty row lets a button wider than the limit
    // have a row to itself instead of opening rows without end.
    if (widths.back() > 0 && widths.back() + kButtonSpacing + size.width > most) widths.push_back(0);
    const int left = widths.back() > 0 ? widths.back() + kButtonSpacing : 0;
    all.push_back({child.get(), size, left, static_cast<int>(widths.size()) - 1});
    widths.back() = left + size.width;
  }
  // The right edge is known only when all rows are measured, hence the second pass. In the example
  // the longest row is 84, so the lone third button goes to 84 - 40 = 44, one row (24) down.
  const int longest = std::ranges::max(widths);
  for (const Placed& each : all)
    LayoutPass::put(*each.button,
                    {longest - widths[each.row] + each.left, each.row * kRow, each.size.width, each.size.height});
  return longest;
}

// What fits the window, but never below the smallest zoom, so the range used for clamping stays
// valid on a small window.
double largestZoom() { return std::clamp(client_options::largestHudScale(kZoomStep), kSmallestZoom, kLargestZoom); }

/// The option, as far as there is room for it, or what it would be for the scale that the display has chosen.
double presentZoom() {
  // An option of 0 leaves the choice to the display: a density of 2 gives 2 * 2 - 1 = 3, if there
  // is room for it.
  const double chosen = options().hudScale;
  return std::min(chosen != 0 ? chosen : Window::the().displayDensity() * 2 - 1, largestZoom());
}

bool serverAnswersPings() {
  return session().hasFeature(Feature::GameClientPing) || session().hasFeature(Feature::GameExtendedClientPing);
}

template <auto add, const char* const& panel>
Widget* addForScript(TopMenu& menu, Arguments arguments) {
  // The owner is the code that CodeOwnerScope names during the call, and the button ends with that
  // owner.
  return &(menu.*add)(CodeOwnerScope::code(), BarButton::fromScript(arguments), panel);
}

/// Called by name, since the toolbar includes the top bar. Before the toolbar is loaded the caller gets nothing, and
/// the button is added a moment later.
template <FixedText Operation>
Value addToToolbar(TopMenu& menu, Arguments arguments) {
  constexpr int kLaterMs = 100;
  const auto toolbar = [] { return ModuleLoader::the().find("game_mainpanel"); };
  if (toolbar()) return toolbar()->call(Operation.text, arguments);
  // The arguments are copied into a list, since those of the call need not live until the event
  // runs. The toolbar is looked up again then, as it may have been loaded meanwhile.
  const auto addLater = [toolbar, kept = List(arguments.begin(), arguments.end())] {
    if (toolbar()) toolbar()->call(Operation.text, kept);
  };
  scheduleEvent(&menu, addLater, kLaterMs);
  return {};
}

}  // namespace

// The operations that scripts call. The template arguments fix which kind of button is made and in
// which panel. The four names with "Game" go to the toolbar, where the plain and the toggle
// variant of a side end in the same operation.
Class& TopMenu::type() {
  static Class c =
      Class::of<TopMenu>("TopMenu", Controller::type())
          .operation("addLeftButton", &addForScript<&TopMenu::addButton, kLeft>)
          .operation("addLeftToggleButton", &addForScript<&TopMenu::addToggleButton, kLeft>)
          .operation("addRightButton", &addForScript<&TopMenu::addButton, kToggles>)
          .operation("addRightToggleButton", &addForScript<&TopMenu::addToggleButton, kRight>)
          .operation("addTopRightRegularButton", &addForScript<&TopMenu::addButton, kRegular>)
          .operation("addTopRightToggleButton", &addForScript<&TopMenu::addToggleButton, kToggles>)
          .operation("addLeftGameButton", &addToToolbar<"addSpecialToggleButton">)
          .operation("addLeftGameToggleButton", &addToToolbar<"addSpecialToggleButton">)
          .operation("addRightGameButton", &addToToolbar<"addToggleButton">)
          .operation("addRightGameToggleButton", &addToToolbar<"addToggleButton">)
          .operation("getTopMenu", &Controller::ui)
          .operation("getRightGameButtonsPanel", [](TopMenu& menu) { return &menu.gameButtonsPanel(); })
          .operation("showGameButtons", [](TopMenu& menu) { menu.ui().find("rightGameButtonsPanel").show(); })
          .operation("hideGameButtons", [](TopMenu& menu) { menu.ui().find("rightGameButtonsPanel").hide(); })
          .operation("setPingVisible", &TopMenu::setPingVisible)
          .operation("setFpsVisible", &TopMenu::setFpsVisible)
          .operation("getButton", &TopMenu::getButton)
          .operation("show", &TopMenu::show)
          .operation("hide", &TopMenu::hide)
          .operation("toggle", &TopMenu::toggle)
          .operation("extendedView", &TopMenu::extendedView)
          .operation("setPlayersOnline", &TopMenu::setPlayersOnline)
          .operation("setDiscordStreams", &TopMenu::setDiscordStreams)
          .operation("setYoutubeStreams", &TopMenu::setYoutubeStreams)
          .operation("setYoutubeViewers", &TopMenu::setYoutubeViewers)
          .operation("setLinkDiscord", &TopMenu::setLinkDiscord)
          .operation("setLinkYoutube", &TopMenu::setLinkYoutube);
  return c;
}

MODULE(client_topmenu, TopMenu, 120)

void TopMenu::onInit() {
  loadUi("topmenu");
  // The box layout leaves the placing to placeInRows(), so that buttons wrap into further rows
  // when the bar is narrow.
  gameButtonsPanel().setLayout(std::make_shared<BoxLayout>(
      BoxLayout{.kind = BoxLayout::Kind::Horizontal, .fitChildren = true, .place = &placeInRows}));
  keybind().add(this, {N_("UI"), N_("Toggle Top Menu"), "Ctrl+Shift+T"}, [this] { toggle(); });
  // The buttons are added before the bar is first fitted.
  addExitButton();
  addAccountButton();
  if (SystemServices::the().isPhone()) addZoomButtons();
  showBoxes();
  fitIntoScreen();

  connect(this, root().geometryChanged, [this] { fitIntoScreen(); });
  // fitIntoScreen() sets the height of this very panel, so it has to arrive at the same height
  // when it runs again for the same buttons, or the two would keep setting each other off.
  connect(this, gameButtonsPanel().geometryChanged, [this] { fitIntoScreen(); });
  connect(this, session().pinged, [this](int ms) { updatePing(ms); });
  followOption(this, &Options::showPing, [this](bool) { showPing(); });
  followOption(this, &Options::showFps, [this](bool on) { setFpsVisible(on); });
  followOption(this, &Options::vsync, [this](bool) { restartMeasuring(); });
  // The interval is one second because measureFrames() takes the frames missed between two calls
  // as those of a second.
  cycleEvent(
      this, [this] { measureFrames(); }, 1000);
}

void TopMenu::onTerminate() {
  // This display is a child of the game's root panel and not of the bar, so it has to be removed
  // separately. It may be gone already, together with that panel.
  if (overlay_) overlay_->destroy();
}

// Buttons

Widget& TopMenu::addTo(std::string_view panelId, const char* style, Object* owner, const BarButton& added) {
  Widget& panel = ui().find(panelId);
  // A button with this id in the same panel is used again, so adding it twice gives no duplicate.
  // The style and the place in front count only for a new one; the rest is applied each time.
  Widget* button = panel.childById(added.id);
  if (!button) {
    button = Widget::create(style, &panel).get();
    if (added.front) panel.moveChild(button, 0);
  }
  added.applyTo(*button, owner);
  return *button;
}

Widget& TopMenu::addToggleButton(Object* owner, const BarButton& added, std::string_view panel) {
  Widget& button = addTo(panel, "MainToggleButton", owner, added);
  // Without an icon, the one that a reused button had is taken away.
  button.change(&ComputedStyle::icon, added.icon.empty() ? nullptr : Image::load(added.icon));
  return button;
}

Widget& TopMenu::addButton(Object* owner, const BarButton& added, std::string_view panel) {
  Widget& button = addTo(panel, "TopMenuButton", owner, added);
  button.setText(added.description);
  // Needs the text to be set first: one that is 80 wide makes a button of 104.
  button.setWidth(button.textSize().width + 24);
  return button;
}

void TopMenu::removeButton(std::string_view id) {
  if (Widget* button = getButton(id)) button->destroy();
}

void TopMenu::addExitButton() {
  const auto leave = [] {
    // Looked up at the click and not when the button is made, because the game interface can come
    // and go in between.
    auto* screen = loaded<GameInterface>();
    screen ? screen->logOut() : Application::the().exit();
  };
  addToggleButton(this,
                  {.id = kExitButton, .description = tr("Exit"), .icon = "/images/topbuttons/logout", .action = leave});
}

void TopMenu::addAccountButton() {
  const std::string address = Application::the().service("websites");
  // Without an address there is nothing to open, so the button is left out.
  if (address.empty()) return;
  addButton(this,
            {"hotkeysButton", tr("Manage Account"), "", [address] { SystemServices::the().openWebAddress(address); }});
}

void TopMenu::addZoomButtons() {
  const auto zoom = [](double step) {
    // Steps from the zoom in effect, not from the stored option, which may be 0. If the display
    // gives 3, zooming in stores 3.5, and from then on the option is an explicit choice.
    setOption(&Options::hudScale, std::clamp(presentZoom() + step, kSmallestZoom, largestZoom()));
  };
  Widget& in = addToggleButton(
      this, {"zoomInButton", tr("Zoom In"), "/images/topbuttons/zoomin", [zoom] { zoom(kZoomStep); }}, kLeft);
  Widget& out = addToggleButton(
      this, {"zoomOutButton", tr("Zoom Out"), "/images/topbuttons/zoomout", [zoom] { zoom(-kZoomStep); }}, kLeft);
  // Enables a button only while it would change something. The window's size matters as well as
  // the option, because it limits the largest zoom. The button owns both connections, so they end
  // with it.
  const auto offerWhile = [](Widget& button, bool (*hasEffect)()) {
    const auto update = [&button, hasEffect] { button.setEnabled(hasEffect()); };
    followOption(&button, &Options::hudScale, [update](double) { update(); });
    connect(&button, Window::the().resized, update);
  };
  offerWhile(in, [] { return presentZoom() < largestZoom(); });
  offerWhile(out, [] { return presentZoom() > kSmallestZoom; });
}

// Where and when it shows

void TopMenu::placeGame(bool below) {
  // Starts the game's panel at the bar's lower edge, or at the top of the screen when the bar does
  // not take up room. Without the game interface there is nothing to move.
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  if (below)
    screen->rootPanel().anchor(AnchorEdge::Top, ui(), AnchorEdge::Bottom);
  else
    screen->rootPanel().anchor(AnchorEdge::Top, "parent", AnchorEdge::Top);
}

void TopMenu::show() {
  ui().show();
  ui().raise();
  // Outside a game the bar shows without moving the game's panel.
  if (session().isOnline()) placeGame(true);
}

void TopMenu::hide() {
  ui().hide();
  placeGame(false);
}

void TopMenu::toggle() { ui().isVisible() ? hide() : show(); }

void TopMenu::extendedView(bool on) {
  // Set first, since fitIntoScreen(), setFpsVisible(), showPing() and showBoxes() read it.
  isExtended_ = on;
  // All anchors go, because the two modes hold the bar differently: by both sides in the extended
  // view, by its centre otherwise. Leftovers of one would work against the other.
  ui().removeAnchors();
  ui().anchor(AnchorEdge::Top, "parent", AnchorEdge::Top);
  if (on) {
    ui().show();
    ui().anchor(AnchorEdge::Left, "parent", AnchorEdge::Left);
    ui().anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
    ui().find("pingLabel").hide();
    ui().find("fpsLabel").hide();
  } else {
    // Back in the normal view, a running game has the bar hidden until it is toggled.
    if (session().isOnline()) ui().hide();
    ui().anchor(AnchorEdge::HorizontalCenter, "parent", AnchorEdge::HorizontalCenter);
    fitIntoScreen();
    // The labels were hidden for the extended view, so their state is taken from the options
    // again.
    setFpsVisible(options().showFps);
    showPing();
  }
  placeGame(on);
  showBoxes();
}

void TopMenu::fitIntoScreen() {
  // In the extended view the side anchors give the width. Otherwise a root 1920 wide gives 1020
  // outside a game and 1920 in one. The width must be set before the layout below, which wraps the
  // buttons by it.
  if (!isExtended_) ui().setWidth(session().isOnline() ? root().width() : std::min(kWidth, root().width()));
  Widget& buttons = gameButtonsPanel();
  buttons.updateLayout();  // their rows depend on the bar's width
  // One row is the least, even without buttons: 24 - 4 = 20.
  int bottom = kRow - kButtonSpacing;
  for (const Ref<Widget>& button : buttons.children())
    if (button->isShown()) bottom = std::max(bottom, button->rect().bottom() - buttons.rect().y);
  buttons.setHeight(bottom);
  // The height of 30 already holds one row, so only what goes beyond it is added: buttons that
  // reach down to 44 give 30 + 44 - 20 = 54.
  ui().setHeight(kHeight + bottom - (kRow - kButtonSpacing));
}

void TopMenu::joinScreen(GameInterface& screen) {
  Widget& panel = screen.rootPanel();
  overlay_ = Weak<Widget>(loadLayout("pingFps", &panel));
  panel.moveChild(overlay_.get(), panel.childPosition(&screen.mapPanel()) + 1);  // right above the map
  // Both connections belong to the overlay, so they end with it, and the next screen is joined
  // afresh without doubled handlers.
  connect(overlay_.get(), screen.fullViewChanged, [this](bool isFull) { extendedView(isFull); });
  connect(overlay_.get(), screen.rootPanel().find("showTopMenuButton").clicked, [this] { toggle(); });
}

void TopMenu::onGameStart() {
  auto* screen = loaded<GameInterface>();
  ui().find("rightGameButtonsPanel").show();
  if (Widget* exit = getButton(kExitButton)) exit->setTooltip(tr("Logout"));
  // Comes before the lines that set up the overlay's displays. An overlay that survived the last
  // game is kept, so the screen is joined once.
  if (screen && !overlay_) joinScreen(*screen);
  // A game starts with the bar hidden, unless the map already fills the view.
  screen && screen->isFullView() ? extendedView(true) : hide();
  fitIntoScreen();
  if (overlay_) overlay_->find("fps").setVisible(options().showFps);
  showPing();
  restartMeasuring();
}

void TopMenu::onGameEnd() {
  ui().find("rightGameButtonsPanel").hide();
  if (Widget* exit = getButton(kExitButton)) exit->setTooltip(tr("Exit"));
  setPingVisible(false);
  fitIntoScreen();
  // The extremes belong to one game; the next starts without them.
  frameRates_ = {};
  show();
}

// Ping and frames

void TopMenu::setPingVisible(bool on) {
  ui().find("pingLabel").setVisible(on);
  if (overlay_) overlay_->find("ping").setVisible(on);
}

void TopMenu::setFpsVisible(bool on) {
  // The bar's label also gives way to the extended view, while the map's display follows the
  // argument alone.
  ui().find("fpsLabel").setVisible(on && !isExtended_);
  if (overlay_) overlay_->find("fps").setVisible(on);
}

void TopMenu::showPing() {
  const bool isOn = options().showPing && session().isOnline();
  // The bar's label needs a server that answers pings, but the map's display appears without that
  // and then reads as unknown.
  ui().find("pingLabel").setVisible(isOn && serverAnswersPings() && !isExtended_);
  if (overlay_) overlay_->find("ping").setVisible(isOn);
  if (isOn) updatePing(session().ping().value_or(-1));
}

void TopMenu::updatePing(int ms) {
  const Lag lag = lagOf(ms);
  Widget& label = ui().find("pingLabel");
  label.setText(lag.onBar);
  // The level picks the colour from a field of the label and, below, the picture: 300 ms is
  // "medium" and loads "/images/ui/medium_ping". Each level therefore needs its field in the
  // layout, and each but "unknown" its picture.
  label.change(&ComputedStyle::color, Color::parse(label.field(lag.level).asText()));
  if (!overlay_) return;
  overlay_->find("pingText").setText(lag.onMap);
  const bool isKnown = ms >= 0;
  overlay_->find("pingImage")
      .change(&ComputedStyle::image, isKnown ? Image::load(fmt::format("/images/ui/{}_ping", lag.level)) : nullptr);
}

void TopMenu::measureFrames() {
  // The counter of missed frames only matters by its growth: from 130 to 137 at a full rate of 60
  // makes 53. It is read before the option is checked, so that switching the display on does not
  // count everything missed while it was off.
  const std::int64_t late = FramePace::missed - std::exchange(missedBefore_, FramePace::missed);
  // Not below 1, even if more frames were missed than the full rate.
  const int rate = static_cast<int>(std::max<std::int64_t>(FramePace::fullRate - late, 1));
  if (!options().showFps) return;
  Widget& label = ui().find("fpsLabel");
  label.setText("FPS " + std::to_string(rate));
  // The extremes are gathered only in a game, so outside one the label has no tooltip.
  if (!session().isOnline()) return label.removeTooltip();
  frameRates_.add(rate);
  label.setTooltip(frameRates_.text());
  if (overlay_) overlay_->find("fpsText").setText(std::to_string(rate) + " fps");
}

void TopMenu::restartMeasuring() {
  // The first frames after a change say little.
  if (restart_) restart_->cancel();
  restart_ = scheduleEvent(
      this, [this] { frameRates_ = {}; }, 2000);
}

// What the status service knows

void TopMenu::showBoxes() {
  for (std::string_view id : {"topLeftOnlinePlayers", "topLeftDiscord", "topLeftYoutube"}) {
    Widget& box = ui().find(id);
    // A box stays hidden until setCount() or setLink() has marked it as known, and in the extended
    // view.
    box.setVisible(box.field("isKnown").isTrue() && !isExtended_);
  }
}

void TopMenu::setCount(std::string_view label, std::string_view box, const std::string& text) {
  ui().find(label).setText(text);
  // The mark stands on the box, not on the label, since several values can share one: either of
  // the two YouTube counts, or the link, makes that box appear.
  ui().find(box).setField("isKnown", true);
  showBoxes();
}

void TopMenu::setPlayersOnline(const std::string& count) {
  setCount("topLeftOnlinePlayersLabel", "topLeftOnlinePlayers",
           count == "1" ? tr("1 player online") : count + " " + tr("players online"));
}
void TopMenu::setDiscordStreams(const std::string& count) {
  setCount("topLeftDiscordStreamersLabel", "topLeftDiscord", count);
}
void TopMenu::setYoutubeStreams(const std::string& count) {
  setCount("topLeftYoutubeStreamersLabel", "topLeftYoutube", count);
}
void TopMenu::setYoutubeViewers(const std::string& count) {
  setCount("topLeftYoutubeViewersLabel", "topLeftYoutube", count);
}

void TopMenu::setLink(std::string_view icon, std::string_view box, const std::string& address) {
  Widget& widget = ui().find(icon);
  // The old handler goes first, or a click after a second call would open both addresses.
  widget.clicked.clear();
  connect(nullptr, widget.clicked, [address] { SystemServices::the().openWebAddress(address); });
  ui().find(box).setField("isKnown", true);
  showBoxes();
}
void TopMenu::setLinkDiscord(const std::string& address) { setLink("discordIcon", "topLeftDiscord", address); }
void TopMenu::setLinkYoutube(const std::string& address) { setLink("youtubeIcon", "topLeftYoutube", address); }

}  // namespace qn

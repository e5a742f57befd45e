/*
 * Shows in a side window how many unjustified kills the player has left per day, week and month,
 * with his present skull and the next one. The session keeps the latest messages: refresh() draws
 * everything from them, while the listeners set up at game start redraw just the part that a
 * message concerns. Each allowance goes through standingIn(), which yields the kills, limit and
 * colour that showBar() draws. The limit depends on the skull at the moment of drawing.
 */
#include "engine/base/translate.h"
#include "engine/protocol/messages/combat.h"
#include "engine/view/creature_icons.h"
#include "modules/game_mainpanel/side_window.h"
#include "modules/game_unjustifiedpoints/kill_limits.h"
#include "modules/gamelib/players.h"

namespace qn::game_unjustifiedpoints {

/// How near the character is to his next skull, and how long he keeps the one that he has.
class UnjustifiedPoints : public SideWindow {
  OBJECT(UnjustifiedPoints)
 public:
  void refresh() {
    const auto* points = session().latest<event::UnjustifiedPointsChange>();
    const auto* open = session().latest<event::OpenPvpSituationsChange>();
    // Before the first message a default one stands in, and the open situations count as 0.
    showPoints(points ? *points : event::UnjustifiedPointsChange());
    showSituations(open ? open->count : 0);
    showSkull();
  }

 protected:
  ServedGames servedGames() const override { return {.features = {Feature::GameUnjustifiedPoints}}; }

  void onInit() override {
    loadWindow({.layout = "unjustifiedpoints",
                .buttonId = "unjustifiedPointsButton",
                .tooltip = tr("Unjustified Points"),
                .icon = "/images/options/button_frags"});
    window().disableResize();
    window().find("miniwindowScrollBar").destroy();
    window().find("miniwindowTitle").setText(tr("Unjustified Points"));
    window()
        .find("miniwindowIcon")
        .change(&ComputedStyle::image, Image::load("/images/icons/icon-unjustified-points-widget"));
  }

  void onGameStart() override {
    // Draws what had arrived before the listeners exist; they hear only what comes later.
    refresh();
    connect(phase(), Session::heard<event::UnjustifiedPointsChange>(),
            [this](const event::UnjustifiedPointsChange& points) { showPoints(points); });
    connect(phase(), Session::heard<event::OpenPvpSituationsChange>(),
            [this](const event::OpenPvpSituationsChange& open) { showSituations(open.count); });
    connect(phase(), session().localPlayer()->skullChanged, [this] { showSkull(); });
  }

 private:
  // None without a local player, so the methods that draw need no check of their own.
  static Skull skull() { return session().localPlayer() ? session().localPlayer()->skull() : Skull::None; }
  static bool hasGraveSkull() { return skull() == Skull::Red || skull() == Skull::Black; }
  // The layout must name its widgets this way: "day" and "ProgressBar" make "dayProgressBar".
  Widget& partOf(const Period& period, const char* name) const { return window().find(std::string(period.id) + name); }

  void showPoints(const event::UnjustifiedPointsChange& points) {
    Widget& time = window().find("skullTimeLabel");
    // Adding 0 gives tr() a plain int for %i even if the field is of a narrower type.
    time.setText(points.skullTime == 1 ? tr("1 day") : tr("%i days", points.skullTime + 0));
    time.setTooltip(points.skullTime > 0 ? tr("Remaining skull time") : tr("No Skull time active"));
    showBar(kDay, points.day);
    showBar(kWeek, points.week);
    showBar(kMonth, points.month);
  }

  void showBar(const Period& period, std::optional<int> allowed) {
    // With a week's limit of 5 and 2 left, 3 kills are counted: 3 * 5 is above 5 * 2 but within 5
    // * 3, so the bar is yellow. Under a red skull the limit is 10, and the same 2 left mean 8
    // kills and a red bar.
    const KillStatus standing = standingIn(period, allowed, hasGraveSkull());
    Widget &bar = partOf(period, "ProgressBar"), &background = partOf(period, "ProgressBarBackground");
    for (Widget* widget : {&bar, &background})
      widget->setTooltip(tr(period.tooltip, standing.allowed, standing.allowed == 1 ? "" : "s"));
    bar.setVisible(standing.kills > 0);
    // The tooltips are already set by now. A hidden bar needs neither width nor picture.
    if (standing.kills == 0) return;
    // Multiplies first, because whole numbers lose the fraction: 2 of 3 kills on a width of 90
    // give 180 / 3 = 60, while 2 / 3 alone would be 0.
    bar.setWidth(background.width() * standing.kills / standing.limit);
    bar.change(&ComputedStyle::image,
               Image::load(std::string("/images/ui/unjustified-points-bar-texture-") + standing.color));
  }

  void showSkull() {
    Widget& current = window().find("currentSkullWidget");
    // Only red and black count here; with another skull the picture is removed and the tooltip
    // says that there is none.
    current.change(&ComputedStyle::image, hasGraveSkull() ? Image::load(pictureOf(skull())) : nullptr);
    current.setTooltip(hasGraveSkull() ? tr("Remaining skull time") : tr("You have no skull"));
    // All three periods show the same picture, the skull that follows the present one.
    for (const Period& period : {kDay, kWeek, kMonth})
      partOf(period, "SkullWidget").change(&ComputedStyle::image, Image::load(pictureOf(nextSkull(skull()))));
  }

  void showSituations(int count) { window().find("openPvpSituationsLabel").setText(tr("Open: %i", count)); }
};

Class& UnjustifiedPoints::type() {
  static Class c = Class::of<UnjustifiedPoints>("UnjustifiedPoints", SideWindow::type())
                       .operation("refresh", &UnjustifiedPoints::refresh)
                       .operation("onUnjustifiedPointsChange", &UnjustifiedPoints::showPoints)
                       .operation("onOpenPvpSituationsChange", &UnjustifiedPoints::showSituations)
                       .property("unjustifiedPointsWindow", [](UnjustifiedPoints& self) { return &self.window(); })
                       .property("unjustifiedPointsButton", [](UnjustifiedPoints& self) { return self.button(); });
  return c;
}

MODULE(game_unjustifiedpoints, UnjustifiedPoints, 1160)

}  // namespace qn::game_unjustifiedpoints

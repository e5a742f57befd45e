/*
 * Shows the engine's statistics in a window that is built on the first toggle. Showing or hiding
 * it reaches measure() through its visibility signal, and measure() starts or stops both the
 * statistics and the tick. The tick calls update(), which renews the texts of one phase at a time.
 * The window and the button are held weakly, so toggle() and measure() test them before use.
 */
#include "engine/base/clock.h"
#include "engine/base/ownership.h"
#include "engine/base/statistics.h"
#include "engine/base/translation_marker.h"
#include "engine/graphics/window.h"
#include "engine/script/script_host.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/corelib/keybind/keybind.h"

namespace qn::client_debug_info {

namespace {

// With 20 ms a tick and 8 phases, a text is renewed about every 160 ms, roughly six times a
// second.
constexpr int kTickMillis = 20, kPhases = 8;

void countStyles(const Widget& parent, std::map<std::string_view, int>& counts) {
  for (const Ref<Widget>& child : parent.children()) {
    // The keys are views of names held elsewhere, so the counts are meant for use at once. A
    // widget without a style counts under its class; the parent itself is not counted.
    ++counts[child->styleName().empty() ? child->classOf().name().text() : child->styleName()];
    countStyles(*child, counts);
  }
}

/// How many there are in all windows, and the most frequent styles.
std::string widgetsInfo(std::size_t most) {
  std::map<std::string_view, int> counts;
  countStyles(root(), counts);
  std::vector<std::pair<std::string_view, int>> styles(counts.begin(), counts.end());
  // The map gives the styles in alphabetical order, and the stable sort keeps that order among
  // equal counts, so such lines don't change places between renewals.
  std::ranges::stable_sort(styles, std::greater(), &std::pair<std::string_view, int>::second);
  int all = 0;
  std::string lines;
  for (std::size_t i = 0; i < styles.size(); ++i) {
    all += styles[i].second;
    if (i < most) lines += fmt::format("\n{:>7}  {}", styles[i].second, styles[i].first);
  }
  return fmt::format("{:>7}  widgets of {} styles{}", all, styles.size(), lines);
}

}  // namespace

/// The window of the engine's statistics, which are measured only while it is open. Each tick renews a few of its
/// texts, so that it does not become the slowest thing that it shows.
class DebugInfo : public Controller {
  OBJECT(DebugInfo)
 protected:
  void onInit() override {
    // Without the top menu, button_ stays empty and the shortcut still opens the window.
    if (auto* menu = loaded<TopMenu>())
      button_ = &menu->addToggleButton(
          this, {"debugInfoButton", tr("Debug Info"), "/images/topbuttons/debug", [this] { toggle(); }});
    keybind().add(this, {N_("Debug"), N_("Toggle Stats"), "Ctrl+Alt+D"}, [this] { toggle(); });
  }
  void onTerminate() override { Statistics::pause(); }

 private:
  bool isOpen() const { return window_ && window_->isShown(); }

  void toggle() {
    if (isOpen()) return close();
    if (!window_) build();
    showOnTop(*window_.get());
  }

  void close() {
    if (window_) window_->hide();
  }

  /// Not the controller's view, which would end with the game in which it was opened.
  void build() {
    const CodeOwnerScope own(this);
    const Ref<Widget> window = loadLayout("debug_info");
    window_ = window;
    endWith(this, *window);
    connect(this, window->visibilityChanged, [this](Widget&, bool isShown) { measure(isShown); });
    // Destruction has to stop the measuring too, or the tick would go on without a window.
    connect(this, window->destroyed, [this] { measure(false); });
    connect(this, window->find("widgetsInfoToggle").checkChanged, [this](Widget&, bool on) {
      // Filled at once, because waiting for its phase could leave the text blank for about 160 ms.
      showText("widgetsInfo", on ? widgetsInfo(10) : "");
      window_->find("widgetsInfo").setVisible(on);
    });
  }

  void measure(bool on) {
    if (button_) button_->setOn(on);
    // The old tick is cancelled first, so that two calls with true don't leave two running. The
    // fresh counts below keep the time in which the window was closed out of the next rates.
    if (tick_) tick_->cancel();
    if (!on) return Statistics::pause();
    Statistics::resume();
    counted_ = countNow();
    const CodeOwnerScope own(this);
    tick_ = cycleEvent(
        this, [this] { update(); }, kTickMillis);
  }

  void update() {
    using enum Work;
    if (!isOpen()) return;
    const auto report = [this](const char* id, Work work, std::size_t most) {
      showText(id, Statistics::report(work, most, true));
    };
    const auto slow = [](Work work, int limit) { return Statistics::slowEntries(work, limit, limit, true); };
    // phase_ is raised before use, so the first tick after loading runs case 1. Phase 7 has no
    // case and renews nothing.
    switch (phase_ = (phase_ + 1) % kPhases) {
      case 0:
        return showRates();
      case 1:
        showText("atlas", "Atlas: " + Window::the().atlasStats());
        report("render", Renderer, 10);
        showText("mainStats",
                 fmt::format("{}\nAsleep: {:.0f}%", Statistics::report(Loop, 5, true), 100 * Statistics::sleepShare()));
        return report("dispatcherStats", Timer, 5);
      case 2:
        report("scriptStats", Script, 5);
        return report("scriptCallback", Handler, 5);
      case 3:
        return showText("slowMain", slow(Timer, 10) + "\n\n\n" + slow(Loop, 20));
      case 4:
        return showText("slowRender", slow(Renderer, 10));
      case 5:
        // Counting goes through the whole widget tree, so it is done only while the toggle is
        // checked.
        if (window_->find("widgetsInfoToggle").isChecked()) showText("widgetsInfo", widgetsInfo(10));
        return;
      case 6:
        report("packets", Message, 10);
        return showText("slowPackets", slow(Message, 10));
    }
  }

  struct Counts {
    std::int64_t millis = 0, frames = 0, turns = 0;
  };
  static Counts countNow() { return {freshMillis(), Window::the().frameCount(), Statistics::turns()}; }

  void showRates() {
    const Counts now = countNow();
    // Over a second, as soon as one has passed.
    if (const std::int64_t passed = now.millis - counted_.millis; passed >= 1000 || (turnRate_ == 0 && passed > 0)) {
      // Multiplied first, because the division is in whole numbers: 72 frames in 1200 ms give
      // 72000 / 1200 = 60. The first rate may come from less than a second, and passed > 0 then
      // rules out a division by zero.
      frameRate_ = (now.frames - counted_.frames) * 1000 / passed;
      turnRate_ = (now.turns - counted_.turns) * 1000 / passed;
      counted_ = now;
    }
    showText("sleepTime",
             fmt::format("GFPS: {} PFPS: {} Packets: {} , {} KB", frameRate_, turnRate_, session().receivedPackets(),
                         numberText(static_cast<double>(session().receivedBytes()) / 1024)));
    showText("scriptRamUsage", fmt::format("Memory of scripts: {} kb", ScriptHost::the().memoryInKilobytes()));
  }

  void showText(std::string_view id, std::string text) { window_->find(id).setText(std::move(text)); }

  Weak<Widget> window_, button_;
  Ref<Event> tick_;
  int phase_ = 0;
  Counts counted_;
  std::int64_t frameRate_ = 0, turnRate_ = 0;
};

Class& DebugInfo::type() {
  static Class c = Class::of<DebugInfo>("DebugInfo", Controller::type())
                       .operation("toggle", &DebugInfo::toggle)
                       .operation("onClose", &DebugInfo::close)
                       .operation("onMiniWindowClose", &DebugInfo::close)
                       .operation("update", &DebugInfo::update);
  return c;
}

MODULE(client_debug_info, DebugInfo, 910)

}  // namespace qn::client_debug_info

/*
 * Connects the wheel, its buttons and the pointer to changes of the plan in window_.state. A click
 * selects a slice; addPoints and removePoints change the plan and end in redraw, which shows the
 * state again and repeats the selection. build has to run before anything can be shown, and forget
 * drops the views again. In between, views_ tells whether there are widgets: without them the plan
 * can still be changed, and the drawing is skipped. apply is what sends the plan.
 */
#include "modules/game_wheel/planner.h"

#include "engine/base/translate.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/auto_press.h"
#include "modules/game_wheel/selection_panel.h"
#include "modules/game_wheel/wheel_window.h"

namespace qn::game_wheel {

namespace {

using Kind = Selection::Kind;

constexpr int kRepeatAfterMs = 500, kCloseAfterMs = 100;
constexpr int kWideTab = 174, kNarrowTab = 34;

/// None without exactly one of these keys.
std::optional<int> pointsOfHeldKey() {
  const int held = keyboard().modifiers();
  if (held == AltModifier) return 1;
  if (held == ShiftModifier) return 50;
  // The second test also accepts the key that the platform uses as its main modifier, where that
  // is not Ctrl.
  if (held == CtrlModifier || keyboard().isPrimaryModifierOnly(held)) return 100;
  return {};
}

}  // namespace

// The widgets

Planner::Views::Views(Widget& menu)
    : wheel(menu.find("wheelPanel")),
      perks(menu),
      selection(&menu.find("selection")),
      info(&menu.find("info")),
      information(&info->find("information")) {}

void Planner::build(Widget& menu) {
  const auto views = views_ = std::make_shared<Views>(menu);
  connectWheel(menu.find("wheelPanel"), views->wheel);
  connectButtons(menu);
}

// Resets the slices along with the views, so that a window built later starts without a selection.
// showsSummary_ is kept.
void Planner::forget() {
  views_ = nullptr;
  selection_ = {};
  clickIndex_ = mouseIndex_ = describedSlice_ = 0;
}

void Planner::connectWheel(Widget& panel, const WheelView& wheel) {
  connect(&panel, panel.mouseMoved, [this](Widget& self, Point at, Point) {
    hover(sliceAt(at));
    return self.isPressed();  // consumed, so that a slight move during a click does not drag the window
  });
  connect(&panel, panel.hoverChanged, [this](Widget&, bool isHovered) {
    // Ends the highlight when the pointer leaves. The description stays on the last slice, because
    // hover does not describe slice 0.
    if (!isHovered) hover(0);
  });
  connect(&panel, panel.clicked, [this](Widget&, Point at) { click(sliceAt(at)); });
  connect(&panel, panel.mouseReleased, [this](Widget&, Point at, MouseButton button) {
    if (button == MouseButton::Right) rightClick(sliceAt(at));
  });
  for (int domain = 0; domain < kDomains; ++domain) {
    // The domain is captured by value, as the loop variable is gone by the time of a click.
    onClick(wheel.revelationIcon(domain), [this, domain] { select({Kind::Revelation, domain}); });
    onClick(wheel.socket(domain), [this, domain] { select({Kind::Vessel, domain}); });
  }
}

void Planner::connectButtons(Widget& menu) {
  // An empty first argument stands for the slice in clickIndex_, here and for the three buttons
  // that follow.
  onClick(menu.find("addMax"), [this] { addPoints({}); });
  onClick(menu.find("rmvMax"), [this] { removePoints({}); });
  bindAutoPress(
      menu.find("addOne"), [this](int) { addPoints({}, 1); }, kRepeatAfterMs);
  bindAutoPress(
      menu.find("rmvOne"), [this](int) { removePoints({}, 1); }, kRepeatAfterMs);
  onClick(menu.find("changeGem"), [this] { changeGem(); });
  for (Widget* button : menu.descendantsById("summaryButton")) onClick(*button, [this] { toggleSummary(); });
  for (const char* id : {"informationButton", "managePresetsButton"})
    onClick(menu.find(id), [this, id] { showPage(id); });
}

void Planner::redraw() {
  const WheelState& state = window_.state;
  // The local copy of the shared pointer keeps the views alive until the end, even if something
  // called from here leads to forget.
  const auto views = views_;
  if (!views || !state.isLoaded()) return;
  views->wheel.show(state);
  views->perks.show(state, showsSummary_);
  showHoveredSlice(*views->information, state, describedSlice_);
  select(selection_);
  window_.checkApplyButton();
}

void Planner::select(Selection selection) {
  selection_ = selection;
  // For a revelation or a vessel the number is a domain, not a slice. Taking it over would make
  // the point buttons work on slice 2 after a click on the socket of domain 2. All this is stored
  // before the check for views, so a later redraw can show it.
  if (selection.kind == Kind::Slice || selection.kind == Kind::Nothing) clickIndex_ = selection.number;
  const auto views = views_;
  if (!views || !window_.state.isLoaded()) return;
  views->wheel.showSelection(selection);
  showSelection(*views->selection, window_.state, selection);
}

void Planner::toggleSummary() {
  showsSummary_ = !showsSummary_;
  redraw();
}

void Planner::showPage(std::string_view buttonId) {
  const bool manages = buttonId == "managePresetsButton";
  if (!views_ || (!manages && buttonId != "informationButton")) return;
  const Ref<Widget> info = views_->info;
  // The chosen tab is wide and bears its caption; the other shrinks and has the caption as a
  // tooltip instead.
  const auto showTab = [&](const char* button, const char* page, const std::string& caption, bool isChosen) {
    Widget& tab = info->find(button);
    tab.setChecked(isChosen);
    tab.setText(isChosen ? caption : "");
    showTooltip(tab, isChosen ? "" : caption);
    tab.setWidth(isChosen ? kWideTab : kNarrowTab);
    info->find(page).setVisible(isChosen);
  };
  showTab("informationButton", "information", tr("Information"), !manages);
  showTab("managePresetsButton", "manage", tr("Manage Presets"), manages);
  window_.presetPage.redraw();
}

void Planner::changeGem() {
  const Gem* gem = window_.state.equippedGem(selection_.kind == Kind::Vessel ? selection_.number : 0);
  // Only the id is used after loadMenu, so the pointer into the state need not survive it. Without
  // a selected vessel the gem of domain 0 is taken.
  const int id = gem ? gem->gemID : kNoGem;
  window_.loadMenu("gemMenu");
  window_.atelier.redirectToGem(id);
}

// Points

void Planner::addPoints(std::optional<int> given, int count) {
  WheelState& state = window_.state;
  const int id = given.value_or(clickIndex_);
  if (id == 0 || count <= 0 || !state.canAddPoints(id)) return;
  const int points = state.plan[id];
  // The smallest of three limits wins. With 30 of 75 points in the slice, 20 available and 50
  // asked for, it is 20, and the slice ends at 50.
  state.plan.set(id, points + std::min({count, state.availablePoints(), slice(id).maxPoints() - points}));
  if (state.sendsEachPoint()) apply(false);
  redraw();
}

void Planner::removePoints(std::optional<int> given, int count) {
  WheelState& state = window_.state;
  const int id = given.value_or(clickIndex_);
  if (id == 0 || !state.canRemovePoints(id)) return;
  // Stops at zero, so a count larger than what the slice holds empties it.
  state.plan.set(id, std::max(state.plan[id] - count, 0));
  redraw();
}

void Planner::askToReset() {
  std::string question = tr("Do you want to take all points and gems out of your wheel?");
  if (const Preset* preset = window_.presets.current())
    question += "\n" + tr("This also empties the preset '%s'.", preset->name());
  window_.ask(tr("Reset"), question, {{tr("Yes"), [this] { reset(true); }}, {tr("No")}}, true);
}

void Planner::reset(bool send) {
  if (!window_.state.isOwn) return;
  // The plan has to be emptied before apply, which sends whatever the state holds at that moment.
  load({}, {});
  apply(false, send);
}

void Planner::load(const Plan& plan, const std::vector<int>& gems) {
  WheelState& state = window_.state;
  state.plan = plan;
  state.plan.dropUnopened();
  state.equipedGems = gems;
  // Pads a short list so that every domain has an entry; an empty list becomes kNoGem for each of
  // them.
  if (gems.size() < kDomains) state.equipedGems.resize(kDomains, kNoGem);
  redraw();
  window_.atelier.redraw();
}

void Planner::apply(bool close, bool send) {
  const WheelState& state = window_.state;
  if (send && state.isOwn && state.isLoaded()) {
    window_.sendPlan();
    window_.presets.putInForce();
    window_.presetPage.updateCurrent();
    window_.presets.saveSoon();
    window_.checkApplyButton();
  }
  // Closing does not depend on sending: a wheel that is not one's own sends nothing, but its
  // window still closes after the delay.
  if (close && window_.isBuilt())
    scheduleEvent(
        &window_.ui(), [this] { window_.hide(); }, kCloseAfterMs);
}

// The pointer

void Planner::hover(int slice) {
  const auto views = views_;
  // Remembers the new slice and stops if it is the old one, so moves within a slice draw nothing.
  if (std::exchange(mouseIndex_, slice) == slice || !views) return;
  views->wheel.showHover(slice);
  if (slice != 0) showHoveredSlice(*views->information, window_.state, describedSlice_ = slice);
}

void Planner::click(int slice) {
  if (slice != 0) select({Kind::Slice, slice});
}

// Fills first and empties after: while points can be added, the held key decides how many, or as
// many as fit without one. Once none can be added, the next right click removes points, and the
// key no longer counts.
void Planner::rightClick(int slice) {
  if (slice == 0) return;
  if (window_.state.canAddPoints(slice))
    addPoints(slice, pointsOfHeldKey().value_or(kAllPoints));
  else if (window_.state.canRemovePoints(slice))
    removePoints(slice);
  else
    return;
  // Comes last, so a slice is selected only if its points could be changed. Until then clickIndex_
  // may hold another slice, which is why the calls above name theirs.
  click(slice);
}

}  // namespace qn::game_wheel

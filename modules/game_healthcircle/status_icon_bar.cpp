/*
 * Keeps a row of condition icons in step with the player's state. refreshIcons() asks select()
 * which conditions belong there now, shrinks those that dropped out, adds or regrows others and
 * puts them in order. grow() and shrink() show one step of the animation through showStep() and
 * schedule the next; the last step of shrink() removes the icon. selected_ holds what was chosen
 * last, while icons_ also has the icons on their way out. Tooltips follow the mouse separately.
 */
#include "modules/game_healthcircle/status_icon_bar.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/rewards.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/tooltips.h"

namespace qn::game_healthcircle {

namespace {

constexpr std::size_t kMostIcons = 8;
constexpr int kAnimation = 220, kStep = 30;              // milliseconds
constexpr std::uint64_t kLairTaints = 0b11111ull << 21;  // all five of PlayerState
constexpr int kCell = 9;

}  // namespace

// A skull, the emblem, the curse and the resting area are each decided by their own source. The
// others are looked up in the bits of states, where hunger has one more way to hold.
bool isConditionActive(const LocalPlayer& player, const Condition& condition, std::uint64_t states) {
  if (condition.skull != Skull::None) return player.skull() == condition.skull;
  const std::string_view id = condition.id;
  if (id == "emblem") return player.emblem() == Emblem::Green;
  if (id == "condition_curse") return states & kLairTaints;
  if (id == "condition_restingarea") {
    const auto* area = session().latest<event::RestingArea>();
    return area && area->zone == 1;
  }
  // The food time also reads 0 where the server never tells it.
  if (id == "condition_hungry" && player.values().regenerationSeconds == 0 &&
      session().latest<event::RegenerationChange>())
    return true;
  return states & condition.state;
}

void showPicture(Widget& icon, const Condition& condition) {
  if (condition.picture)
    return icon.change(&ComputedStyle::image, Image::load(std::string("/images/") + condition.picture));
  icon.change(&ComputedStyle::image, Image::load("/images/game/states/player-state-flags"));
  // The cells lie in one row, 9 pixels wide and counted from 1: cell 3 starts at x = 18. A cell of
  // 0 is drawn as the first.
  icon.change(&ComputedStyle::imageClip, {(std::max(condition.cell, 1) - 1) * kCell, 0, kCell, kCell});
}

// Describes the class to scripts. By what they run, shrinkIn makes an icon grow and shrinkOut
// makes it shrink; updatePosition and updateWidgetHeight both just lay the panel out.
Class& StatusIconBar::type() {
  using Self = StatusIconBar;
  const auto settle = [](Self& self) { self.panel_->updateLayout(); };
  static Class c = Class::of<Self>("StatusIconBar", Object::type())
                       .nameSpace()
                       .operation("refreshIcons", &Self::refreshIcons)
                       .operation("clearAll", &Self::clearAll)
                       .operation("getPanel", [](Self& self) { return self.panel_.get(); })
                       .operation("isVisible", [](Self& self) { return self.panel_->isShown(); })
                       .operation("updatePosition", settle)
                       .operation("updateWidgetHeight", settle)
                       .operation("isConditionActive",
                                  [](Self&, LocalPlayer& player, const Record& record, std::uint64_t states) {
                                    const Condition* condition = conditionById(record.get("id").asText());
                                    return condition && isConditionActive(player, *condition, states);
                                  })
                       .operation("shrinkIn",
                                  [](Self& self, Widget* icon, int elapsed) {
                                    if (const Condition* condition = self.shownBy(icon)) self.grow(*condition, elapsed);
                                  })
                       .operation("shrinkOut", [](Self& self, Widget* icon, int left) {
                         if (const Condition* condition = self.shownBy(icon)) self.shrink(*condition, left);
                       });
  return c;
}

StatusIconBar::StatusIconBar(Widget& parent, std::shared_ptr<const ConditionSettings> settings)
    : settings_(std::move(settings)), panel_(Widget::createNeeded("StatusIconPanel", &parent)) {
  for (const char* cap : {"StatusIconTop", "StatusIconBottom"}) Widget::createNeeded(cap, panel_.get());
  connect(this, root().mouseMoved, [this] { explainPointedIcon(); });
  connect(this, needed(parent.parent()).hoverChanged, [this] { explainPointedIcon(); });
}

void StatusIconBar::destroy() {
  clearAll();
  panel_->destroy();
  Object::destroy();
}

std::vector<const Condition*> StatusIconBar::select(const LocalPlayer& player) const {
  std::vector<const Condition*> selected;
  for (const Condition* condition : settings_->ordered()) {
    if (isConditionActive(player, *condition, player.values().states) && settings_->isVisible(*condition, Display::Hud))
      selected.push_back(condition);
    if (selected.size() == kMostIcons) break;
  }
  return selected;
}

void StatusIconBar::refreshIcons() {
  const LocalPlayer* player = session().localPlayer();
  if (!player || !session().isOnline() || panel_->isDestroyed()) return clearAll();
  std::vector<const Condition*> now = select(*player);
  // An unchanged choice leaves running animations alone.
  if (now == selected_) return;
  // An icon already leaving through an earlier refresh is not in the old list, so its shrinking
  // does not start afresh.
  for (const Condition* condition : std::exchange(selected_, now))
    if (std::ranges::find(now, condition) == now.end()) shrink(*condition, kAnimation);

  std::size_t place = 1;  // below the upper cap
  for (const Condition* condition : now) {
    // A new condition gets an icon; one that is leaving turns round at its present height. With a
    // full height of 20 and 10 left, it goes on growing from 110 of the 220 milliseconds.
    if (const auto known = icons_.find(condition); known == icons_.end())
      add(*condition);
    else if (known->second.isLeaving)
      grow(*condition, known->second.height * kAnimation / fullHeight_);
    Widget* widget = icons_.at(condition).widget.get();
    if (panel_->childPosition(widget) != place) panel_->moveChild(widget, place);
    ++place;
  }
  panel_->setVisible(!icons_.empty());
}

void StatusIconBar::clearAll() {
  selected_.clear();
  for (const auto& [condition, icon] : std::exchange(icons_, {})) {
    // A grow() left pending would miss its entry in icons_, and at() throws.
    if (icon.nextStep) icon.nextStep->cancel();
    icon.widget->destroy();
  }
  panel_->hide();
  explainPointedIcon();
}

void StatusIconBar::add(const Condition& condition) {
  const Ref<Widget> widget = Widget::createNeeded("StatusIconContainer", panel_.get());
  // Measured once, before the first step changes the height. It is at least 1, because
  // refreshIcons() divides by it.
  if (fullHeight_ == 0) fullHeight_ = std::max(widget->height(), 1);
  widget->setId(std::string("stateicon_") + condition.id);
  widget->setField("conditionId", condition.id);
  widget->setField("realHeight", fullHeight_);
  widget->setTooltip(condition.explanation());
  showPicture(widget->find("icon"), condition);
  icons_[&condition].widget = widget;
  grow(condition, 0);
}

void StatusIconBar::grow(const Condition& condition, int elapsed) {
  Icon& icon = icons_.at(&condition);
  const double progress = std::clamp(static_cast<double>(elapsed) / kAnimation, 0.0, 1.0);
  icon.isLeaving = false;
  showStep(icon, std::max(static_cast<int>(fullHeight_ * progress), 1), progress);
  if (progress < 1)
    icon.nextStep = scheduleEvent(
        this, [this, &condition, elapsed] { grow(condition, elapsed + kStep); }, kStep);
}

void StatusIconBar::shrink(const Condition& condition, int left) {
  const auto found = icons_.find(&condition);
  if (found == icons_.end()) return;
  Icon& icon = found->second;
  // It fades from the first step on, but keeps its room for a while.
  const double opacity = std::clamp(static_cast<double>(left) / kAnimation, 0.0, 1.0);
  icon.isLeaving = true;
  // The height stays full until two thirds of the time are left: at 160 milliseconds 0.73 * 1.5 is
  // cut to 1, at 130 it gives 0.89.
  showStep(icon, static_cast<int>(fullHeight_ * std::min(opacity * 1.5, 1.0)), opacity);
  if (icon.height > 0) {
    icon.nextStep = scheduleEvent(
        this, [this, &condition, left] { shrink(condition, left - kStep); }, kStep);
    return;
  }
  // Keeps the widget alive past the erase, after which the reference icon is no longer valid.
  const Ref<Widget> widget = icon.widget;
  icons_.erase(found);
  // Matters when shrinkOut removed an icon that is still chosen: the next refreshIcons() then sees
  // a difference and adds it again.
  std::erase(selected_, &condition);
  widget->destroy();
  panel_->setVisible(!icons_.empty());
  explainPointedIcon();
}

void StatusIconBar::showStep(Icon& icon, int height, double opacity) {
  // An icon has one pending step at most, or growing and shrinking would run against each other.
  if (icon.nextStep) std::exchange(icon.nextStep, nullptr)->cancel();
  icon.widget->setHeight(icon.height = height);
  if (Widget* picture = icon.widget->childById("icon")) picture->change(&ComputedStyle::opacity, opacity);
}

const Condition* StatusIconBar::shownBy(const Widget* widget) const {
  for (const auto& [condition, icon] : icons_)
    if (icon.widget.get() == widget) return condition;
  return nullptr;
}

void StatusIconBar::explainPointedIcon() {
  const InputRouter& mouse = InputRouter::the();
  const Condition* pointed = nullptr;
  // The widget found at the pointer must be the one two levels above the panel, whose hoverChanged
  // the constructor watches. With another one there, or while the mouse holds a widget, no icon is
  // explained.
  if (!icons_.empty() && !mouse.heldWidget() &&
      InputRouter::widgetAt(root(), mouse.pointer()) == needed(panel_->parent()).parent())
    for (const auto& [condition, icon] : icons_)
      if (icon.widget->containsPoint(mouse.pointer())) pointed = condition;
  // Ends here while the pointed icon stays the same. Otherwise each move away from the icons would
  // hide a tooltip that something else had shown.
  if (std::exchange(explained_, pointed) == pointed) return;
  pointed ? Tooltips::the().display(pointed->explanation()) : Tooltips::the().hide();
}

}  // namespace qn::game_healthcircle

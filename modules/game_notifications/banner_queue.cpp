/*
 * Shows banners one at a time over the map, as a chain of timed steps: unroll, fade the texts in,
 * hold, fade them out, roll up, then take the next from the queue. Each step schedules its
 * successor through after, so step_ is set while a banner is running and tells show whether it
 * must start the chain itself. The widget is held only weakly, and every step checks that it still
 * exists. unload ends the chain at any point and leaves the waiting banners alone.
 */
#include "modules/game_notifications/banner_queue.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_statsbars/stats_bars.h"

namespace qn::game_notifications {
namespace {

constexpr int kFullWidth = 289, kBelowStatsBar = 10, kRollBehindEdge = 10;
// Frames run from 0 to 7, and each has its own backdrop image, so this must match the number of
// image files.
constexpr int kLastFrame = 7;
constexpr double kIconsFrom = 0.25;                                            // of the full width
constexpr int kFrameTime = 45, kFadeIn = 400, kFadeOut = 300, kFadeStep = 20;  // milliseconds

// A race wins over a look type; one that is unknown gives no outfit, even if a look type is there
// too.
std::optional<Outfit> outfitOf(const BannerExtra& extra) {
  if (extra.raceId) {
    const auto race = ThingTypes::the().race(*extra.raceId);
    if (!race) warning("Creature with race id {} was not found.", *extra.raceId);
    return race ? race->outfit : std::nullopt;
  }
  constexpr int kMount = 3;  // after the outfit itself and its two addons
  const int skin = extra.skinType.value_or(0);
  if (!extra.lookType || skin < 0 || skin > kMount) return std::nullopt;
  // Skin types 1 and 2 go straight into the addons. For a mount, 3, the look type is the mount's
  // own and has none.
  return Outfit{.type = static_cast<std::uint16_t>(*extra.lookType),
                .addons = static_cast<std::uint8_t>(skin == kMount ? 0 : skin)};
}

/// Only in the full view does the bar lie over the map.
int heightUnderStatsBar(Widget& map) {
  const auto* bars = loaded<StatsBars>();
  if (!bars || bars->height() == 0) return 0;
  // The lower edge of the bar, measured from the top of the map. If the map begins where the bar
  // ends, this is 0 and only kBelowStatsBar remains as the margin.
  return std::max(needed(needed(bars->currentLayout()).parent()).rect().y + bars->height() - map.paddingRect().y, 0);
}

// How much of a span has passed, at most 1: 100 ms into the fade-in of 400 ms it is 0.25. Since it
// goes by the clock, late timers make a fade coarser but not longer by their sum.
double shareOf(int whole, std::int64_t since) {
  return std::min(static_cast<double>(clockMillis() - since) / whole, 1.0);
}

}  // namespace

void BannerQueue::destroy() {
  hideImmediate();
  Object::destroy();
}

void BannerQueue::show(BannerContents contents) {
  // Equality covers all fields, so the same texts with another hold time count as a different
  // banner.
  if ((step_ && contents == shown_) || std::ranges::count(waiting_, contents) > 0) return;
  waiting_.push_back(std::move(contents));
  if (!step_) processNext();
}

void BannerQueue::hideImmediate() {
  waiting_.clear();
  unload();
}

void BannerQueue::unload() {
  // step_ is emptied before the cancel, so the queue already counts as idle while the event is
  // being cancelled.
  if (step_) std::exchange(step_, nullptr)->cancel();
  if (const Ref<Widget> view = view_.get()) view->destroy();
  state_ = "idle";
}

// Also the end of each banner: the old widget goes first, then the next one starts. Without a game
// screen the waiting banners are dropped, as there is no map to put them on.
void BannerQueue::processNext() {
  unload();
  auto* screen = loaded<GameInterface>();
  if (!screen) waiting_.clear();
  if (waiting_.empty()) return;
  view_ = loadLayout("/game_notifications/templates/infobanner", &screen->mapPanel()).get();
  view_->setMargin(&Borders::top, heightUnderStatsBar(screen->mapPanel()) + kBelowStatsBar);
  screen->mapPanel().keepTextsOff(needed(view_.get()));
  shown_ = std::move(waiting_.front());
  waiting_.pop_front();
  fill();
  state_ = "opening";
  animateOpen(0);
}

void BannerQueue::fill() {
  view_->find("title").setText(shown_.title);
  view_->find("desc").setText(shown_.description);
  setContentOpacity(0);

  Widget &append = view_->find("append"), &icon = view_->find("icon");
  if (shown_.extra.itemId) {
    const auto item = Widget::create<ItemView>("BannerItem", &append);
    item->setVirtual(true);
    item->setItemId(*shown_.extra.itemId);
  } else if (const auto outfit = outfitOf(shown_.extra)) {
    const auto creature = Widget::create<CreatureView>("BannerCreature", &append);
    creature->setCentered(true);
    creature->setOutfit(*outfit);
  }
  // The icon's state tells its style whether an item or creature stands beside it; this must come
  // after append has been filled.
  icon.setOn(!append.children().empty());
  if (!shown_.image.empty()) icon.change(&ComputedStyle::image, Image::load(shown_.image));
}

// Frames 0 to 7 at 45 ms each take 360 ms; the call with frame 8 hides the roll and begins the
// fade.
void BannerQueue::animateOpen(int frame) {
  if (frame <= kLastFrame) {
    showFrame(frame);
    return after(kFrameTime, [this, frame] { animateOpen(frame + 1); });
  }
  view_->find("animation").hide();
  state_ = "holding";
  fadeIn(clockMillis());
}

void BannerQueue::fadeIn(std::int64_t since) {
  const double share = shareOf(kFadeIn, since);
  setContentOpacity(share);
  if (share < 1) return after(kFadeStep, [this, since] { fadeIn(since); });
  after(shown_.hold, [this] {
    state_ = "closing";
    fadeOut(clockMillis());
  });
}

void BannerQueue::fadeOut(std::int64_t since) {
  const double share = shareOf(kFadeOut, since);
  setContentOpacity(1 - share);
  if (share < 1) return after(kFadeStep, [this, since] { fadeOut(since); });
  view_->find("animation").show();
  animateClose(kLastFrame);
}

void BannerQueue::animateClose(int frame) {
  // After frame 0 comes -1, which hands over to the next banner.
  if (frame < 0) return processNext();
  showFrame(frame);
  after(kFrameTime, [this, frame] { animateClose(frame - 1); });
}

void BannerQueue::showFrame(int frame) {
  // Whole-number division: frame 1 gives 41 pixels and frame 2 gives 82. A quarter of the full
  // width is 72.25, so the icons appear from frame 2 on.
  const int width = kFullWidth * frame / kLastFrame;
  view_->find("paper").setWidth(width);
  view_->find("fadeIcons").change(&ComputedStyle::opacity, width >= kFullWidth * kIconsFrom ? 1 : 0);
  Widget& roll = view_->find("animation");
  roll.setMargin(&Borders::left, std::max(width - kRollBehindEdge, 0));
  roll.change(
      &ComputedStyle::image,
      Image::load(fmt::format("/game_notifications/assets/images/infobanner/backdrop-infobanner-anim{}", frame)));
}

void BannerQueue::setContentOpacity(double opacity) {
  view_->find("fadeTexts").change(&ComputedStyle::opacity, opacity);
}

void BannerQueue::after(int ms, std::function<void()> step) {
  step_ = scheduleEvent(
      this,
      [this, step = std::move(step)] {
        // Must come before the step runs: the step sets step_ anew through after, and clearing it
        // later would lose the successor.
        step_ = nullptr;
        // If the widget is gone, the chain stops here and the state returns to idle. Waiting
        // banners stay until a new one restarts the queue.
        view_ ? step() : unload();
      },
      ms);
}

}  // namespace qn::game_notifications

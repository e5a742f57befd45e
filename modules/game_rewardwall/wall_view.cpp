/*
 * Draws the server's messages into widgets found by id, many of them with a day or bonus number at
 * its end. showRewards stores the rewards and bonuses, showState stores the current day, the
 * streak and whether today can be claimed, and later hovers and clicks are answered from these
 * fields. showState also replaces the running countdowns, which redraw themselves once a second. A
 * hover goes through explain to either describe or explainDay, which share one area: the first
 * shows a single label, the second the free and premium columns.
 */
#include "modules/game_rewardwall/wall_view.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/progress_bar.h"

namespace qn::game_rewardwall {
namespace {

// A greater count is taken as none by jokersOf: 999,999 is shown as it is, 1,000,000 as 0.
constexpr std::uint32_t kMostTokens = 999'999;
constexpr const char* kWallPanels[] = {"restingAreaPanel", "dailyRewardsPanel", "infoPanel", "premiumStatus"};
/// By BundleType.
constexpr const char* kRewardIcons[] = {"", "icon-reward-pickitems", "icon-reward-fixeditems", "icon-reward-xpboost"};

// An empty name gives null and not a path to the bare folder; the first entry of kRewardIcons
// relies on it.
Ref<Image> picture(std::string_view name) {
  return name.empty() ? nullptr : Image::load(fmt::format("/game_rewardwall/images/{}", name));
}

bool isPremium() { return session().localPlayer() && session().localPlayer()->values().premium; }

std::string accessesText() {
  const LocalPlayer* player = session().localPlayer();
  return std::to_string(player ? player->resourceBalance(ResourceType::DailyRewardStreak).value_or(0) : 0);
}

std::uint32_t jokersOf(const event::OpenRewardWall& state) { return state.tokens > kMostTokens ? 0 : state.tokens; }

void fillHistoryRow(Widget& row, const event::RewardHistoryEntry& entry) {
  row.find("date").setText(formatLocalTime(entry.time, "%Y-%m-%d, %H:%M:%S").value_or(""));
  row.find("Balance").setText(std::to_string(entry.streak));
  row.find("Description").setText(entry.text);
}

}  // namespace

WallView::WallView(Widget& window) : window_(window) {
  connect(this, window.destroyed, [this] { destroy(); });
  connectHovers();
}

Widget& WallView::numbered(const char* name, int number) const { return window_.find(name + std::to_string(number)); }

// The days

void WallView::showRewards(const event::DailyReward& rewards) {
  bonuses_ = rewards.bonuses;
  for (int day = 1; day <= kDays; ++day) {
    // Days count from 0 in days_ and from 1 in the widgets. The premium state of this moment goes
    // into the reward, so a later change reaches days_ only when this runs again.
    const DayReward& reward = days_[day - 1] = rewardOfDay(rewards, day - 1, isPremium());
    if (reward.kind == BundleType::None) info("WARNING: Reward has no selectable items or bundle: {}", day);
    numbered("rewardButton", day).change(&ComputedStyle::icon, picture(kRewardIcons[static_cast<int>(reward.kind)]));
  }
}

void WallView::showState(const event::OpenRewardWall& state) {
  // The timeLeft widget outlives this call, so an old countdown left running would go on writing
  // its own numbers over the new ones.
  stopCountdowns();
  // The server counts from 0: a dayStreakDay of 2 makes day 3 the current one, and a value of
  // kDays or more falls back to day 1.
  currentDay_ = (state.dayStreakDay < kDays ? state.dayStreakDay : 0) + 1;
  // When the server sends canGetReward, only 2 means claimable; wasDailyRewardTaken decides just
  // in its absence.
  isClaimable_ = state.canGetReward ? *state.canGetReward == 2 : state.wasDailyRewardTaken == 0;
  for (int day = 1; day <= kDays; ++day) showDay(day, state);
  showStreak(state);
  showCollectionState();

  Widget& timeLeft = window_.find("timeLeft");
  timeLeft.find("frame").setOn(!isClaimable_);
  timeLeft.find("content").setVisible(isClaimable_);
  timeLeft.find("text").setText("");
  timeLeft.find("text").setVisible(isClaimable_);
  // While nothing can be claimed, the wait runs in the current day's own box instead, started by
  // showDay.
  if (isClaimable_) countDown(timeLeft, state.timeLeft, {});
}

void WallView::showDay(int day, const event::OpenRewardWall& state) {
  const bool isCurrent = day == currentDay_, isPast = day < currentDay_;
  // The arrows lie between the days, so the last day has none.
  if (day < kDays) numbered("arrow", day).setOn(isPast);
  Widget& button = numbered("rewardButton", day);
  button.setOn(isCurrent && isClaimable_);
  button.find("ditherpattern").setVisible(!isCurrent);

  Widget& box = numbered("rewardGold", day);
  // The box is built anew because its style depends on the state; the old overlay must go first or
  // both would be in it.
  box.destroyChildren();
  const char* style = isPast         ? "RewardGoldCollected"
                      : !isCurrent   ? "RewardGoldLocked"
                      : isClaimable_ ? "RewardGoldCollectable"
                                     : "RewardGoldContent";
  Widget& overlay = *Widget::createNeeded(style, &box);
  if (isCurrent && isClaimable_) overlay.find("balance").setText(accessesText());
  // countDown copies onDayOver, so it has to be set before showState is called.
  if (isCurrent && !isClaimable_) countDown(overlay, state.nextRewardTime, onDayOver);
}

void WallView::showStreak(const event::OpenRewardWall& state) {
  streak_ = state.dayStreakLevel;
  Widget& icon = window_.find("rewardStreakIcon");
  icon.setText(std::to_string(streak_));
  icon.change(&ComputedStyle::image, picture(fmt::format("icon-rewardstreak-{}", streakRank(streak_))));
  // Bonus 1 needs a streak of 2, and so on. With a streak of 3, bonuses 1 and 2 are uncovered,
  // while bonus 3 keeps its banner with a 4 on it.
  for (int number = 1; number <= kBonuses; ++number) {
    const Widget& bonus = numbered("bonusIcon", number);
    bonus.find("dayBannerText").setText(std::to_string(number + 1));
    for (const char* id : {"ditherpattern", "dayBanner", "dayBannerText"}) bonus.find(id).setVisible(streak_ <= number);
  }
  const std::string jokers = std::to_string(jokersOf(state));
  window_.find("restingAreaGold").find("text").setText(jokers);
  window_.find("footerGold1").find("text").setText(jokers);
  window_.find("footerGold2").find("text").setText(accessesText());
}

const DayReward* WallView::collectable(const Widget& button) const {
  // Compares addresses, so the button has to be the window's own widget. Before the first
  // showState there is no current day and the answer is null.
  const bool isToday = currentDay_ && &numbered("rewardButton", *currentDay_) == &button;
  return isToday && isClaimable_ ? &days_[*currentDay_ - 1] : nullptr;
}

// Draws at once and then every 1000 ms, measuring from the time of this call. The event keeps
// ticking after the end, so isCounting lets atEnd run just once, and not at all if no time was
// left at the start. The flag is shared because the event gets a copy of draw, and both must see
// the same one.
void WallView::countDown(Widget& overlay, std::uint32_t value, const std::function<void()>& atEnd) {
  const TimeLeft left{value, unixTime()};
  const auto draw = [&overlay, left, atEnd, isCounting = std::make_shared<bool>(left.seconds(left.start) > 0)] {
    overlay.find("text").setText(left.text(unixTime()));
    overlay.find<ProgressBar>("progress").setPercent(left.percent(unixTime()));
    if (left.seconds(unixTime()) == 0 && std::exchange(*isCounting, false) && atEnd) atEnd();
  };
  draw();
  countdowns_.push_back(cycleEvent(&overlay, draw, 1000));
}

void WallView::stopCountdowns() {
  for (const Ref<Event>& countdown : std::exchange(countdowns_, {})) countdown->cancel();
}

// The other panels

void WallView::showCollectionState() {
  const auto* collection = session().latest<event::DailyRewardState>();
  const auto* wall = session().latest<event::OpenRewardWall>();
  const std::string text = collection ? collectionText(collection->state, wall && jokersOf(*wall) > 0) : "";
  // Without a text the warning keeps what it showed before.
  if (!text.empty()) window_.find("streakWarning").setColoredText(colorMarkup(text, kPlainColor));
}

void WallView::showPremium() {
  window_.find("premiumMessage").setText(premiumMessage(isPremium()));
  window_.find("premiumButton").setVisible(!isPremium());
  // These are the same two widgets that describe hides and explainDay fills; here only their on
  // state changes.
  window_.find("premium").setOn(isPremium());
  window_.find("free").setOn(!isPremium());
}

void WallView::showHistory(const event::RewardHistory& history) {
  auto& list = window_.find<ListView>("List");
  list.setItems(history.entries, &event::RewardHistoryEntry::time, fillHistoryRow);
  list.find("empty").setVisible(list.count() == 0);
}

bool WallView::isHistoryShown() const { return window_.find("historyPanel").isShown(); }

void WallView::setHistoryShown(bool on) {
  // The history takes the place of these panels, and the button's text says where the next click
  // leads.
  for (const char* id : kWallPanels) window_.find(id).setVisible(!on);
  window_.find("historyPanel").setVisible(on);
  window_.find("historyButton").setText(on ? tr("Back") : tr("History"));
}

// Explanations

void WallView::connectHovers() {
  // One handler serves all these widgets, and explain tells them apart by id. A widget added here
  // without a branch there ends up in explainPlayerStatus.
  const auto watch = [this](Widget& widget) {
    connect(this, widget.hoverChanged, [this](Widget& hovered, bool isHovered) { explain(hovered, isHovered); });
  };
  for (const char* id : {"rewardStreakIcon", "timeLeft", "restingAreaGold"}) watch(window_.find(id));
  for (int number = 1; number <= kBonuses; ++number) watch(numbered("bonusIcon", number));
  for (int day = 1; day <= kDays; ++day)
    for (const char* name : {"rewardButton", "rewardGold"}) watch(numbered(name, day));
}

void WallView::explain(const Widget& widget, bool isHovered) {
  if (!isHovered) return describe("");
  const auto is = [&](const char* name, int number) { return widget.id() == name + std::to_string(number); };
  for (int number = 1; number <= kBonuses; ++number)
    if (is("bonusIcon", number)) return describe(explainBonus(bonuses_, number - 1, streak_, isPremium()));
  for (int day = 1; day <= kDays; ++day) {
    if (is("rewardButton", day)) return explainDay(day);
    if (is("rewardGold", day))
      return describe(explainRewardStatus(!currentDay_          ? Status::None
                                          : day < *currentDay_  ? Status::Collected
                                          : day == *currentDay_ ? Status::Active
                                                                : Status::Locked));
  }
  describe(colorMarkup(explainPlayerStatus(widget.id()), kPlainColor));
}

// Hides both reward columns before it shows the label. A plain text gets kPlainColor, while
// anything else is taken as already coloured.
void WallView::describe(const Value& text) {
  for (const char* id : {"free", "premium"}) {
    window_.find(id).setText("");
    window_.find(id).hide();
  }
  Widget& label = window_.find("statusText");
  label.setColoredText(text.isText() ? Value(List{text, kPlainColor}) : text);
  label.show();
}

void WallView::explainDay(int day) {
  const DayReward& reward = days_[day - 1];
  if (reward.kind == BundleType::None) return info("WARNING: Unknown rewardType: nil");
  // This empties both columns but also shows the label, so the label can be hidden only
  // afterwards.
  describe("");
  window_.find("statusText").hide();
  for (const bool forPremium : {false, true}) {
    Widget& column = window_.find(forPremium ? "premium" : "free");
    column.setText(explainReward(reward, forPremium));
    column.show();
  }
}

}  // namespace qn::game_rewardwall

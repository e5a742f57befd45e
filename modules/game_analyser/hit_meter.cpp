/*
 * Keeps a running sum and, with each hit, the sum that stood before it, so the points of a stretch
 * of time are a difference of two sums and need no loop. Hits come in through add; step then takes
 * the rate, raises the peak, feeds the graph and drops what is over an hour old. In session mode
 * the graph gets its points from the minute averages instead.
 */
#include "modules/game_analyser/hit_meter.h"

#include <algorithm>

#include "engine/base/clock.h"

namespace qn::game_analyser {

namespace {
constexpr std::int64_t kMinute = 60'000, kHour = 60 * kMinute;
}

void HitMeter::add(std::uint32_t amount) {
  hits_.push_back({clockMillis(), total_});
  total_ += amount;
}

void HitMeter::clear() {
  total_ = current_ = highest_ = 0;
  hits_.clear();
  minutes_.clear();
  lastMinuteUpdate_ = clockMillis();
  curve_.clear();
  curve_.add(0, clockMillis());
}

void HitMeter::setSessionMode(bool on) {
  if (std::exchange(isSessionMode_, on) == on) return;
  curve_.setCapacity(on ? kSessionPoints : kPoints);
  if (!on) return;
  curve_.clear();
  // Minute averages are taken in both modes, so the session graph can start with up to an hour of
  // them.
  for (const Minute& minute : minutes_) curve_.add(minute.average, minute.end);
  if (minutes_.empty()) curve_.add(static_cast<double>(rateWithin(windowMs_)), clockMillis());
}

void HitMeter::step() {
  current_ = rateWithin(isSessionMode_ ? kHour : windowMs_);
  highest_ = std::max(highest_, current_);
  if (!isSessionMode_) curve_.add(static_cast<double>(current_), clockMillis());
  updateMinuteData();
  forgetOldHits();
}

void HitMeter::updateMinuteData() {
  const std::int64_t now = clockMillis();
  if (lastMinuteUpdate_ == 0) lastMinuteUpdate_ = now;
  if (now - lastMinuteUpdate_ < kMinute) return;
  // 6,000 points between the two moments give an average of 100 a second.
  minutes_.push_back({(totalBefore(now) - totalBefore(lastMinuteUpdate_)) / 60.0, now});
  if (minutes_.size() > kMinutes) minutes_.pop_front();
  if (isSessionMode_) curve_.add(minutes_.back().average, now);
  lastMinuteUpdate_ = now;
}

std::int64_t HitMeter::rateWithin(std::int64_t ms) const {
  const std::int64_t now = clockMillis();
  const auto first = firstSince(now - ms);
  // Hits of this very millisecond alone have no span yet and count as 0.
  if (first == hits_.end() || first->tick >= now) return 0;
  const std::int64_t span = std::max<std::int64_t>(now - first->tick, 1000);
  // Rounded up: 250 points in 1,500 ms are 166.7 a second and give 167.
  return ((total_ - first->totalBefore) * 1000 + span - 1) / span;
}

void HitMeter::showGraph(LineGraph& graph, Widget& axis) {
  curve_.show(graph, axis);
  axis.setOn(isSessionMode_);
}

// A binary search, which needs the ticks in order; add appends them by the clock.
std::deque<HitMeter::Hit>::const_iterator HitMeter::firstSince(std::int64_t tick) const {
  return std::ranges::lower_bound(hits_, tick, {}, &Hit::tick);
}

// With 30 points at tick 1000 and 50 at 2000, tick 2000 gives 30 and tick 2001 gives 80, the whole
// sum, as no hit follows.
std::int64_t HitMeter::totalBefore(std::int64_t tick) const {
  const auto first = firstSince(tick);
  return first == hits_.end() ? total_ : first->totalBefore;
}

void HitMeter::forgetOldHits() { hits_.erase(hits_.begin(), firstSince(clockMillis() - kHour)); }

}  // namespace qn::game_analyser

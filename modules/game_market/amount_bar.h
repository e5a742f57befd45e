#pragma once

#include "engine/toolkit/library/scroll_bar.h"
#include "modules/game_market/offers.h"

namespace qn::game_market {

/// A scroll bar by which the player chooses how many pieces he means.
class AmountBar {
 public:
  explicit AmountBar(ScrollBar& bar) : bar_(bar) { setRange({}); }

  ScrollBar& widget() const { return bar_; }
  /// In whole steps, wherever the slider stands.
  std::int64_t amount() const {
    return std::clamp(bar_.value(), range_.least, range_.most) / range_.step * range_.step;
  }
  void setAmount(std::int64_t amount) { bar_.setValue(static_cast<double>(amount)); }
  /// The amount stays as far as it can.
  void setRange(const AmountRange& range) {
    range_ = range;
    bar_.set("incrementValue", range.step);
    bar_.set("shiftIncrement", range.step * 10);
    bar_.set("ctrlIncrement", range.step * 100);
    bar_.setStep(static_cast<double>(range.step > 1 ? range.step : getCoinStepValue(range.most)));
    bar_.setRange(static_cast<double>(range.least), static_cast<double>(range.most));
    bar_.setEnabled(range.most > 0);
  }

 private:
  ScrollBar& bar_;
  AmountRange range_;
};

}  // namespace qn::game_market

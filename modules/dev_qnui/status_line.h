#pragma once

#include "engine/base/log.h"
#include "engine/toolkit/widget.h"

namespace qn::dev_qnui {

/// The last thing that the tools had to say. It is kept until there is a label for it.
class StatusLine {
 public:
  void showIn(Widget& label) {
    label_ = &label;
    show();
  }
  void say(std::string message, bool isError = false) {
    if (isError) warning("[dev_qnui] {}", message);
    text_ = std::move(message);
    isError_ = isError;
    show();
  }
  /// Returns false, so that a failing caller can return its result.
  bool fail(std::string message) {
    say(std::move(message), true);
    return false;
  }
  const std::string& text() const { return text_; }

 private:
  void show() {
    if (!label_ || text_.empty()) return;
    label_->setText(text_);
    label_->setTooltip(text_);
    label_->change(&ComputedStyle::color, Color::parse(isError_ ? "#ff6b6b" : "#dfdf7f"));
  }

  Weak<Widget> label_;
  std::string text_;
  bool isError_ = false;
};

/// For a label that may be too small for its text.
inline void setTextAndTooltip(Widget& label, const std::string& text) {
  label.setText(text);
  label.setTooltip(text);
}

}  // namespace qn::dev_qnui

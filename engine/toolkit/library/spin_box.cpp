/*
 * Keeps a whole number within bounds in step with the text that shows it. Buttons, wheel and
 * scripts go through setValue, which limits the number, writes the text, updates the buttons and
 * announces the change. Typing takes the other way: onTextChange reads the text, corrects it or
 * leaves an unfinished number alone, and then calls setValue. Since writing the text leads back
 * into onTextChange, value_ is stored before the text is set. When the focus goes, the text is
 * written anew from the value.
 */
#include "engine/toolkit/library/spin_box.h"

#include <algorithm>
#include <charconv>

#include "engine/toolkit/library/auto_press.h"
#include "engine/toolkit/library/scroll_area.h"

namespace qn {

namespace {

constexpr int kButtonDelayMs = 300;

/// None for what is no whole number; one that is too large is the largest.
std::optional<SpinBox::Number> parse(const std::string& text) {
  SpinBox::Number number = 0;
  const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text has to be read: "12a" is none, and so are an empty text and "+5", as from_chars
  // takes no plus.
  if (end != text.data() + text.size() || failure == std::errc::invalid_argument) return std::nullopt;
  if (failure == std::errc::result_out_of_range) return text.starts_with('-') ? SpinBox::kLeast : SpinBox::kMost;
  return number;
}

std::size_t digitsIn(std::string_view text) {
  // A minus counts like a digit; only commas are passed over, as they come and go with the
  // formatting.
  return static_cast<std::size_t>(std::ranges::count_if(text, [](char c) { return c != ','; }));
}

void setForScript(SpinBox& box, std::optional<SpinBox::Number> value, bool silent) {
  box.setValue(value.value_or(0), silent);
}

}  // namespace

Class& SpinBox::type() {
  static Class c =
      Class::of<SpinBox>("UISpinBox", TextEdit::type())
          .property("value", &SpinBox::value, &setForScript)
          .property("writtenValue", &SpinBox::writtenValue)
          .property("minimum", &SpinBox::minimum,
                    [](SpinBox& box, std::optional<Number> minimum) { box.setMinimum(minimum.value_or(kLeast)); })
          .property("maximum", &SpinBox::maximum,
                    [](SpinBox& box, std::optional<Number> maximum) { box.setMaximum(maximum.value_or(kMost)); })
          .property(
              "step", [](SpinBox& box) { return box.step_; },
              [](SpinBox& box, std::optional<Number> step) { box.setStep(step.value_or(1)); })
          .operation("upSpin", &SpinBox::upSpin)
          .operation("up", &SpinBox::upSpin)
          .operation("downSpin", &SpinBox::downSpin)
          .operation("down", &SpinBox::downSpin)
          .property("displayButtons", [](SpinBox& box) { return box.areButtonsShown_; })
          .property(
              "buttons", [](SpinBox& box) { return box.areButtonsShown_; }, &SpinBox::setButtonsShown)
          .operation("showButtons", [](SpinBox& box) { box.setButtonsShown(true); })
          .operation("hideButtons", [](SpinBox& box) { box.setButtonsShown(false); })
          .property("mouseScroll", &SpinBox::getMouseScroll, &SpinBox::setMouseScroll)
          .property(
              "formattedMode", [](SpinBox& box) { return box.isFormatted_; }, &SpinBox::setFormattedMode)
          .property("formattedValue", &SpinBox::value, &setForScript)
          .signal(&SpinBox::valueChanged);
  return c;
}

SpinBox::SpinBox() {
  setFocusable(false);
  setSelectedOnFocus(true);
  acceptCharacters();
  setText("1");
}

/// "up" and "down" are its operations; the buttons are found by childById.
Value SpinBox::part(Name name) const {
  return name.text() == "up" || name.text() == "down" ? Value() : TextEdit::part(name);
}

void SpinBox::onSetup() {
  if (Widget* up = childById("up"))
    bindAutoPress(
        *up, [this](int) { upSpin(); }, kButtonDelayMs);
  if (Widget* down = childById("down"))
    bindAutoPress(
        *down, [this](int) { downSpin(); }, kButtonDelayMs);
  // Calls made before the buttons existed could only store their state, so it is applied to them
  // now.
  setButtonsShown(areButtonsShown_);
  updateButtons();
}

// Value and range

void SpinBox::setValue(Number value, bool silent) {
  // setMaximum can leave the maximum below the minimum. In this order the minimum then wins:
  // between 5 and 3 the value is 5. std::clamp would need ordered bounds.
  value = std::max(std::min(value, maximum_), minimum_);
  if (value == value_) return;
  // Stored before the text is set: onTextChange then finds the value unchanged and announces
  // nothing, which also keeps a silent change silent.
  value_ = value;
  if (!keepsText_) setText(textOf(value));
  updateButtons();
  if (!silent) valueChanged(*this, value);
}

void SpinBox::setMinimum(Number minimum) {
  minimum_ = minimum;
  maximum_ = std::max(maximum_, minimum);
  // Whether a minus may be typed depends on the minimum.
  acceptCharacters();
  setValue(value_);
  // setValue returns early when the value still fits, but a moved bound can enable or disable a
  // button all the same.
  updateButtons();
}

void SpinBox::setMaximum(Number maximum) {
  maximum_ = maximum;
  setValue(value_);
  updateButtons();
}

void SpinBox::upSpin() {
  Number next;
  // On overflow next holds a wrapped number, so the maximum is used. Otherwise setValue cuts what
  // lies beyond it.
  setValue(__builtin_add_overflow(value_, step_, &next) ? maximum_ : next);
}

void SpinBox::downSpin() {
  Number next;
  setValue(__builtin_sub_overflow(value_, step_, &next) ? minimum_ : next);
}

void SpinBox::updateButtons() {
  if (Widget* up = childById("up")) up->setEnabled(value_ < maximum_);
  if (Widget* down = childById("down")) down->setEnabled(value_ > minimum_);
}

void SpinBox::setButtonsShown(bool on) {
  areButtonsShown_ = on;
  for (const char* id : {"up", "down"})
    if (Widget* button = childById(id)) button->setVisible(on);
}

// The text

std::string SpinBox::textOf(Number value) const {
  const std::string digits = std::to_string(value);
  if (!isFormatted_) return digits;
  // The sign is set aside so that only digits are grouped: -1234 becomes -1,234.
  return value < 0 ? "-" + withThousands(digits.substr(1)) : withThousands(digits);
}

void SpinBox::setFormattedMode(bool on) {
  isFormatted_ = on;
  acceptCharacters();
  if (!text().empty()) setText(textOf(value_));
}

void SpinBox::onTextChange(const std::string& now, const std::string& before) {
  TextEdit::onTextChange(now, before);
  // The base class may have led to another change, which a nested call has already dealt with.
  if (now != text()) return;  // changed again by now
  const auto number = numberIn(now);
  // While he types, 1 may be the start of 15, and what is left of 1,000 without its 1 the end of 2,000.
  const bool isNearerToZero = number && ((*number >= 0 && *number < minimum_) || (*number <= 0 && *number > maximum_));
  const bool lacksItsStart = now.size() > 1 && (now[0] == '0' || now[0] == ',');
  if (now.empty() || (now == "-" && minimum_ < 0) || (number && hasKeys() && (isNearerToZero || lacksItsStart))) {
    // With a minimum of 10, a typed 1 makes the value 10 while the text stays 1, so that he can go
    // on to 15. An empty text or a lone minus counts as 0, within the bounds.
    keepsText_ = true;
    setValue(number.value_or(0));
    keepsText_ = false;
    return;
  }
  // Takes back a change that leaves no number: "12-" becomes "12" again. If the text before was
  // none either, the value is written.
  if (!number) return write(before.empty() || numberIn(before) ? before : textOf(value_));
  const Number allowed = std::max(std::min(*number, maximum_), minimum_);
  // With a maximum of 100, 250 becomes 100. In formatted mode 1234 becomes 1,234 even when it is
  // allowed.
  if (allowed != *number || isFormatted_) write(textOf(allowed));
  setValue(allowed);
}

std::optional<SpinBox::Number> SpinBox::numberIn(const std::string& text) const {
  return parse(isFormatted_ ? replaceAll(text, ",", "") : text);
}

std::optional<SpinBox::Number> SpinBox::writtenValue() const {
  // None while the text says something else than the value, as with an empty field or a 1 below a
  // minimum of 10.
  return numberIn(text()) == value_ ? std::optional(value_) : std::nullopt;
}

void SpinBox::acceptCharacters() {
  setAcceptedCharacters(std::string("0123456789") + (isFormatted_ ? "," : "") + (minimum_ < 0 ? "-" : ""));
}

/// The cursor stays behind the same digit.
void SpinBox::write(const std::string& text) {
  if (!isTyping()) return setText(text);
  // Measured before setText replaces the text. With the cursor behind the 2 in 1234 there are two
  // digits before it, and in 1,234 it lands behind the 2 again, at 3.
  const std::size_t digits = digitsIn(std::string_view(this->text()).substr(0, cursorPosition()));
  const bool isAtEnd = cursorPosition() == this->text().size();
  setText(text);
  std::size_t at = 0;
  for (std::size_t passed = 0; at < text.size() && passed < digits; ++at) passed += text[at] != ',';
  setCursorPosition(isAtEnd ? text.size() : at);
}

void SpinBox::onFocusChange(bool focused, FocusReason reason) {
  TextEdit::onFocusChange(focused, reason);
  // Replaces what was left unfinished, such as an empty text or a number below the minimum.
  if (!focused) setText(textOf(value_));
}

// The player

bool SpinBox::onMouseWheel(Point, MouseWheel direction) {
  // Inside an area that scrolls, the wheel is left to the page. Elsewhere it is used up even at a
  // bound, where the value stays.
  if (!mouseScroll_ || ScrollArea::scrolls(*this)) return false;
  direction == MouseWheel::Up ? upSpin() : downSpin();
  return true;
}

}  // namespace qn

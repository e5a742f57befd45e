#include "modules/client_options_window/option_controls.h"

#include "engine/base/scoped_flag.h"
#include "engine/base/translate.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/check_box.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "modules/client_options/option_rules.h"

namespace qn::client_options_window {

namespace {

/// True while controls are updated from the options. They then write nothing back, so a value beyond a slider's range
/// is kept.
bool isMirroring = false;

void set(const std::string& option, const Value& value) {
  if (!isMirroring) setOption(option, value);
}

/// Gives what shows the option anew.
std::function<void()> mirror(Widget& control, const std::string& option,
                             const std::function<void(const Value&)>& show) {
  const auto update = [option, show] {
    const ScopedFlag mirroring(isMirroring);
    show(getOption(option));
  };
  connect(&control, optionChanged(), [option, update](const std::string& changed) {
    if (changed == option) update();
  });
  update();
  return update;
}

/// What stands for the option in a slider's caption, by the slider's field "shows".
Value shownValue(std::string_view kind, double value) {
  using namespace client_options;
  if (kind == "scale") return scaleFactor(value);
  if (kind == "windowScale") return interfaceScale(value);
  if (kind == "hundredths") return value / 100;
  if (kind == "frameRate" && frameRateLimit(static_cast<int>(value)) == 0) return tr("max");
  return value;
}

/// The window's size decides how large the interface can be. Steps that would change nothing are not offered.
void followWindow(Widget& control, ScrollBar& bar, const std::function<void()>& update) {
  // At its far left, the size of all windows follows the display. Where that means 1, a step to 1 would change nothing.
  if (Window::the().displayDensity() <= 1) bar.setMinimum(1);
  const auto fit = [&control, &bar, update, most = bar.maximum()] {
    const ScopedFlag mirroring(isMirroring);
    bar.setMaximum(std::clamp(client_options::largestHudScale(bar.step()), bar.minimum(), most));
    bar.setVisible(bar.maximum() > bar.minimum());
    update();
    control.setText(tr(control.field("caption").text(), Window::the().scale()));
  };
  connect(&bar, Window::the().resized, fit);
  fit();
}

void bindSlider(Widget& control, ScrollBar& bar, const std::string& option) {
  for (const char* property : {"maximum", "minimum", "step"})
    if (&control != &bar && !control.field(property).isNone()) bar.set(property, control.field(property));
  const bool isWindowScale = control.field("shows").text() == "windowScale";
  const auto update = mirror(control, option, [&control, bar = Weak<ScrollBar>(&bar)](const Value& value) {
    const Value shown = shownValue(control.field("shows").text(), value.number());
    // A bar that the player drags stands between two numbers, and stays there.
    if (bar) {
      const double place = shown.isText() ? bar->maximum() : std::max<double>(value.number(), bar->minimum());
      if (static_cast<double>(bar->value()) != place) bar->setValue(place);
    }
    if (const Value& caption = control.field("caption"); caption.isText()) control.setText(tr(caption.text(), shown));
  });
  if (isWindowScale) followWindow(control, bar, update);
  connect(&control, bar.valueChanged, [option, isWindowScale](ScrollBar& changed, std::int64_t value, double) {
    set(option, toValue(isWindowScale && value == changed.minimum() ? 0 : value));
  });
}

template <class T>
T* as(Widget* widget) {
  return widget && widget->classOf().isA(T::type()) ? static_cast<T*>(widget) : nullptr;
}

void bind(Widget& control, const std::string& option) {
  if (auto* check = as<CheckBox>(&control)) {
    mirror(control, option, [check](const Value& value) { check->setChecked(value.isTrue()); });
    connect(check, check->checkChanged, [option](Widget&, bool on) { set(option, on); });
  } else if (auto* box = as<ComboBox>(&control)) {
    mirror(control, option, [box](const Value& value) { box->setCurrentOptionByData(value, true); });
    connect(box, box->optionChanged, [option](ComboBox&, const std::string&, const Value& data) {
      if (!data.isNone()) set(option, data);
    });
  } else if (auto* bar = as<ScrollBar>(as<ScrollBar>(&control) ? &control : control.descendantById("valueBar"))) {
    if (getOption(option).isNumber()) bindSlider(control, *bar, option);
  }
}

}  // namespace

void bindOptionControls(Widget& page) {
  static const std::vector<std::string> names = client_options::optionNames();
  for (const Ref<Widget>& child : std::vector(page.children())) {
    const std::string option = child->field("option").isText() ? child->field("option").text() : child->id();
    if (std::ranges::find(names, option) != names.end())
      bind(*child, option);
    else
      bindOptionControls(*child);
  }
}

}  // namespace qn::client_options_window

#include "engine/toolkit/library/combo_box.h"

#include <algorithm>

#include "engine/toolkit/library/popup_scroll_menu.h"

namespace qn {

namespace {

/// "[One, Two]" in a style.
std::vector<std::string_view> entriesOf(std::string_view text) {
  text = trim(text);
  if (text.starts_with('[') && text.ends_with(']')) text = trim(text.substr(1, text.size() - 2));
  std::vector<std::string_view> entries;
  if (text.empty()) return entries;
  for (std::string_view entry : split(text, ',')) entries.push_back(trim(entry));
  return entries;
}

int addForScript(ComboBox& box, std::string text, Value data) {
  return box.addOption(std::move(text), std::move(data)) + 1;
}

/// No text is that of no option.
void chooseForScript(ComboBox& box, const std::optional<std::string>& text, bool silent) {
  if (text) box.setCurrentOption(*text, silent);
}

/// Those of a style, or a list of texts or of options.
void setOptions(ComboBox& box, const Value& options) {
  box.clearOptions();
  if (options.isText()) {
    for (std::string_view text : entriesOf(options.text())) box.addOption(std::string(text));
  } else if (!options.isNone()) {
    for (const Value& entry : fromValue<List>(options)) {
      auto option = entry.isRecord() ? fromValue<ComboBox::Option>(entry) : ComboBox::Option{entry.asText(), {}};
      box.addOption(std::move(option.text), std::move(option.data));
    }
  }
}

}  // namespace

Class& ComboBox::type() {
  static Class c =
      Class::of<ComboBox>("UIComboBox", Widget::type())
          .operation("addOption", &addForScript)
          .operation("addOptionFromHtml", &addForScript)
          .operation("clearOptions", &ComboBox::clearOptions)
          .operation("clear", &ComboBox::clearOptions)
          .operation("removeOption",
                     [](ComboBox& box, const std::optional<std::string>& text) {
                       if (text) box.removeOption(*text);
                     })
          .operation("isOption",
                     [](ComboBox& box, const std::optional<std::string>& text) { return text && box.isOption(*text); })
          .property("options", &ComboBox::options, &setOptions)
          .property(
              "currentIndex", [](ComboBox& box) { return box.current_ == kNone ? kNone : box.current_ + 1; },
              [](ComboBox& box, std::optional<int> position) {
                box.setCurrentIndex(std::max(position.value_or(0), 0) - 1);
              })
          .property(
              "currentOption",
              [](ComboBox& box) { return box.currentOption() ? std::optional(*box.currentOption()) : std::nullopt; },
              &chooseForScript)
          .operation("setOption", &chooseForScript)
          .operation("setCurrentOptionByData", &ComboBox::setCurrentOptionByData)
          .operation("updateCurrentOption", &ComboBox::updateCurrentOption)
          .property("mouseScroll", &ComboBox::canMouseScroll, &ComboBox::setMouseScroll)
          .operation("canMouseScroll", &ComboBox::canMouseScroll)
          .property(
              "menuScroll", [](ComboBox& box) { return box.menuScroll_; },
              [](ComboBox& box, bool on) { box.menuScroll_ = on; })
          .property(
              "menuHeight", [](ComboBox& box) { return box.menuHeight_; },
              [](ComboBox& box, int pixels) { box.menuHeight_ = pixels; })
          .property(
              "menuScrollStep", [](ComboBox& box) { return box.menuScrollStep_; },
              [](ComboBox& box, int pixels) { box.menuScrollStep_ = pixels; })
          .signal(&ComboBox::optionChanged);
  return c;
}

ComboBox::ComboBox() { setFocusable(false); }

void ComboBox::onStyleApply(const std::string&, const Record& attributes) {
  const List& data = attributes.get("data").list();
  for (std::size_t i = 0; i < std::min(data.size(), options_.size()); ++i) options_[i].data = data[i];
}

// Options

int ComboBox::addOption(std::string text, Value data) {
  options_.push_back({std::move(text), std::move(data)});
  const int added = static_cast<int>(options_.size()) - 1;
  if (added == 0) choose(0);
  return added;
}

void ComboBox::clearOptions() {
  options_.clear();
  current_ = kNone;
  setText({});
}

void ComboBox::removeOption(std::string_view text) {
  const auto found = std::ranges::find(options_, text, &Option::text);
  if (found == options_.end()) return;
  const int removed = static_cast<int>(found - options_.begin());
  options_.erase(found);
  if (options_.empty()) return clearOptions();
  if (removed == current_)
    choose(0);
  else if (removed < current_)
    --current_;
}

bool ComboBox::isOption(std::string_view text) const {
  return std::ranges::find(options_, text, &Option::text) != options_.end();
}

const ComboBox::Option* ComboBox::currentOption() const {
  return current_ == kNone ? nullptr : &options_[static_cast<std::size_t>(current_)];
}

void ComboBox::choose(int index, bool silent) {
  if (index < 0 || index >= static_cast<int>(options_.size())) return;
  current_ = index;
  const Option chosen = *currentOption();  // a handler may change the options
  setText(chosen.text);
  if (!silent) optionChanged(*this, chosen.text, chosen.data);
}

void ComboBox::setCurrentIndex(int index) { choose(index); }

template <class Matches>
void ComboBox::chooseOther(Matches matches, bool silent) {
  for (int i = 0; i < static_cast<int>(options_.size()); ++i)
    if (i != current_ && matches(options_[static_cast<std::size_t>(i)])) return choose(i, silent);
}

void ComboBox::setCurrentOption(std::string_view text, bool silent) {
  chooseOther([&](const Option& option) { return option.text == text; }, silent);
}

void ComboBox::setCurrentOptionByData(const Value& data, bool silent) {
  chooseOther([&](const Option& option) { return option.data == data; }, silent);
}

void ComboBox::updateCurrentOption(const std::string& text) {
  if (current_ == kNone) return;
  options_[static_cast<std::size_t>(current_)].text = text;
  setText(text);
}

// The player

bool ComboBox::onMousePress(Point, MouseButton) {
  if (options_.empty()) return true;
  Ref<PopupMenu> menu;
  if (menuScroll_) {
    const auto scrolling = Widget::create<PopupScrollMenu>(styleName() + "PopupScrollMenu");
    if (scrolling) scrolling->setHeight(menuHeight_);
    if (scrolling && menuScrollStep_ > 0) scrolling->setScrollbarStep(menuScrollStep_);
    menu = scrolling;
  } else {
    menu = Widget::create<PopupMenu>(styleName() + "PopupMenu");
  }
  if (!menu) return true;
  menu->setId(id() + "PopupMenu");
  for (int i = 0; i < static_cast<int>(options_.size()); ++i)
    menu->addOption(options_[static_cast<std::size_t>(i)].text, [box = Weak<ComboBox>(this), i] {
      if (box && i != box->current_) box->choose(i);
    });
  menu->setWidth(width());
  connect(this, menu->destroyed, [this] { setOn(false); });
  setOn(menu->display(Point{rect().x, rect().bottom()}));
  return true;
}

bool ComboBox::onMouseWheel(Point, MouseWheel direction) {
  if (!mouseScroll_) return false;
  if (current_ != kNone) choose(current_ + (direction == MouseWheel::Up ? -1 : 1));
  return true;
}

}  // namespace qn

/*
 * Keeps a list of options and the position of the current one, and shows that one's text. Changes
 * of the choice run through choose, which sets the position and the text before it signals
 * optionChanged; clearing and renaming do so without a signal. A press builds a new popup list
 * from the options, and its entries call back into choose. The box is switched on for as long as
 * that list is shown.
 */
#include "engine/toolkit/library/combo_box.h"

#include <algorithm>

#include "engine/graphics/keys.h"
#include "engine/toolkit/library/popup_scroll_menu.h"
#include "engine/toolkit/library/scroll_area.h"

namespace qn {

namespace {

/// "[One, Two]" in a style.
std::vector<std::string_view> entriesOf(std::string_view text) {
  // The entries are views into the given text and last only as long as it does. The brackets may
  // be missing, and "[]" gives no entries.
  text = trim(text);
  if (text.starts_with('[') && text.ends_with(']')) text = trim(text.substr(1, text.size() - 2));
  std::vector<std::string_view> entries;
  if (text.empty()) return entries;
  for (std::string_view entry : split(text, ',')) entries.push_back(trim(entry));
  return entries;
}

int addForScript(ComboBox& box, std::string text, Value data) {
  // Scripts count from 1, so the first option returns 1.
  return box.addOption(std::move(text), std::move(data)) + 1;
}

/// No text is that of no option.
void chooseForScript(ComboBox& box, const std::optional<std::string>& text, bool silent) {
  if (text) box.setCurrentOption(*text, silent);
}

/// Those of a style, or a list of texts or of options.
void setOptions(ComboBox& box, const Value& options) {
  // The first option added afterwards becomes the current one and signals optionChanged, before
  // the others are there.
  box.clearOptions();
  if (options.isText()) {
    for (std::string_view text : entriesOf(options.text())) box.addOption(std::string(text));
  } else if (!options.isNone()) {
    for (const Value& entry : fromValue<List>(options)) {
      // An entry that is no record becomes an option with that text and no data.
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
                // 3 becomes 2; nothing, 0 and negative numbers become -1, which choose ignores, so
                // the current option stays.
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
  // The data belong to the options by position; what either list has beyond the other is passed
  // over.
  const List& data = attributes.get("data").list();
  for (std::size_t i = 0; i < std::min(data.size(), options_.size()); ++i) options_[i].data = data[i];
}

// Options

int ComboBox::addOption(std::string text, Value data) {
  options_.push_back({std::move(text), std::move(data)});
  // Worked out before choose, whose handlers may change the options.
  const int added = static_cast<int>(options_.size()) - 1;
  if (added == 0) choose(0);
  return added;
}

void ComboBox::clearOptions() {
  options_.clear();
  current_ = kNone;
  setText({});
}

// The current option keeps its place in meaning: with 2 current, removing 0 makes it 1, without a
// signal. When the current one itself goes, the first of the rest is chosen and signalled. When
// none is left, clearOptions empties the text silently.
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

// The pointer leads into options_ and holds only until the options change.
const ComboBox::Option* ComboBox::currentOption() const {
  return current_ == kNone ? nullptr : &options_[static_cast<std::size_t>(current_)];
}

void ComboBox::choose(int index, bool silent) {
  // Callers rely on this: the wheel steps past either end, and kNone may come in as an index.
  if (index < 0 || index >= static_cast<int>(options_.size())) return;
  current_ = index;
  const Option chosen = *currentOption();  // a handler may change the options
  setText(chosen.text);
  if (!silent) optionChanged(*this, chosen.text, chosen.data);
}

void ComboBox::setCurrentIndex(int index) { choose(index); }

// Skips the current option, so with "A" at 0 and 2 repeated calls go from 0 to 2 and back to 0.
// When the only match is the current one, nothing happens and nothing is signalled.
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

// The data stay, and optionChanged is not signalled, as the choice is the same.
void ComboBox::updateCurrentOption(const std::string& text) {
  if (current_ == kNone) return;
  options_[static_cast<std::size_t>(current_)].text = text;
  setText(text);
}

// The player

bool ComboBox::onMousePress(Point, MouseButton) {
  // openList needs at least one option, since it asks the first entry for its parent.
  if (!options_.empty()) openList();
  return true;
}

Ref<PopupMenu> ComboBox::makeList() {
  if (!menuScroll_) return Widget::create<PopupMenu>(styleName() + "PopupMenu");
  const auto list = Widget::create<PopupScrollMenu>(styleName() + "PopupScrollMenu");
  if (list) list->setHeight(menuHeight_);
  // A step of 0 leaves the menu its own.
  if (list && menuScrollStep_ > 0) list->setScrollbarStep(menuScrollStep_);
  return list;
}

void ComboBox::openList() {
  const Ref<PopupMenu> list = makeList();
  if (!list) return;
  list->setId(id() + "PopupMenu");
  std::vector<Widget*> entries;
  for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
    const Option& option = options_[static_cast<std::size_t>(i)];
    // The options may be others when the player has chosen.
    const auto chosen = [box = Weak<ComboBox>(this), option, i] {
      if (!box) return;
      const std::vector<Option>& now = box->options_;
      const auto place = static_cast<std::size_t>(i);
      // The same place is tried first, which tells equal options apart. After a removal further
      // up, an option from place 2 is found at 1; one that is gone gives kNone, and choose ignores
      // it.
      const auto found = place < now.size() && now[place] == option ? now.begin() + i : std::ranges::find(now, option);
      const int index = found == now.end() ? kNone : static_cast<int>(found - now.begin());
      // Picking the current option again signals nothing.
      if (index != box->current_) box->choose(index);
    };
    Widget& entry = list->addOption(option.text, chosen);
    // The pointer moves the same focus as the arrow keys, so there is one marked entry for Enter
    // to take.
    connect(&entry, entry.mouseMoved, [&entry] { entry.focus(FocusReason::Mouse); });
    entries.push_back(&entry);
  }
  list->setWidth(width());

  // Above the box where there is more room, and never over it.
  const Rect place = rect();
  const int above = place.y, below = root().height() - place.bottom();
  // Below wins if the list fits there or if there is at least as much room as above. With a root
  // 600 high, a box from 500 to 520 and a list of 200, below has 80 and above 500, so the list
  // starts at 300.
  const bool isBelow = list->height() <= below || below >= above;
  if (const int room = isBelow ? below : above; list->height() > room) list->letScroll(room);
  connect(this, list->destroyed, [this] { setOn(false); });
  // The height is read again here, because letScroll may have changed it.
  setOn(list->display(Point{place.x, isBelow ? place.bottom() : place.y - list->height()}));
  if (!isOn()) return;
  followBox(*list);
  obeyKeys(*list, *entries[0]->parent());
  // The entries were added in the order of the options, so the current position fits both.
  if (current_ != kNone) entries[static_cast<std::size_t>(current_)]->focus(FocusReason::Keyboard);
}

/// The list ends with its box, and when the box goes out of sight.
void ComboBox::followBox(PopupMenu& list) {
  connect(&list, destroyed, [&list] { list.destroy(); });
  // Starts with the box itself and goes up through all its ancestors, so hiding a panel around the
  // box ends the list too.
  for (Widget* around = this; around; around = around->parent())
    connect(&list, around->visibilityChanged, [&list](bool isShown) {
      if (!isShown) list.destroy();
    });
}

void ComboBox::obeyKeys(PopupMenu& list, Widget& entries) {
  const auto isStep = [](int key) { return key == KeyUp || key == KeyDown; };
  connect(&list, list.keyDown, [&entries, isStep](int key, int) {
    // Enter acts here, while the arrows are only claimed and do their step in keyPressed below.
    if (!isEnter(key)) return isStep(key);
    if (Widget* entry = entries.focusedChild()) entry->click();
    return true;
  });
  connect(&list, list.keyPressed, [&entries, isStep](int key, int, int) {
    if (!isStep(key)) return false;
    const auto last = static_cast<std::ptrdiff_t>(entries.children().size()) - 1;
    const auto at = static_cast<std::ptrdiff_t>(entries.childPosition(entries.focusedChild()));
    // Signed, so that a step up from 0 gives -1 and is held at 0. With three entries, a step down
    // from 2 stays at 2; the focus does not wrap around.
    const auto to = std::clamp<std::ptrdiff_t>(at + (key == KeyDown ? 1 : -1), 0, last);
    entries.focusChild(entries.children()[static_cast<std::size_t>(to)].get(), FocusReason::Keyboard);
    return true;
  });
}

bool ComboBox::onMouseWheel(Point, MouseWheel direction) {
  // A box that stands where the wheel scrolls an area leaves the wheel to it.
  if (!mouseScroll_ || ScrollArea::scrolls(*this)) return false;
  // At the first or last option the step leads out of range and choose drops it, but the wheel
  // still counts as used.
  if (current_ != kNone) choose(current_ + (direction == MouseWheel::Up ? -1 : 1));
  return true;
}

}  // namespace qn

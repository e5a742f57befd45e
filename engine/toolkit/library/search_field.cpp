/*
 * Tracks whether the player is writing in a search field, and claims the keys that belong to its
 * text. Focus, a left press and a key all lead to startWriting, which goes ahead only if the field
 * has the keys and is visible. It creates an object that owns the handlers watching for the end,
 * and stopWriting destroys it; each of the two announces the change once. Apart from this, the
 * clear button is shown while there is text.
 */
#include "engine/toolkit/library/search_field.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/graphics/keys.h"

namespace qn {

namespace {

Weak<SearchField> written;

/// Function keys, Escape and shortcuts keep their meaning.
bool belongsToText(int key, int modifiers) {
  if (key == KeyLeft || key == KeyRight || key == KeyHome || key == KeyEnd || key == KeyBackspace || key == KeyDelete)
    return true;
  // With the primary modifier only select all, copy, paste and cut belong to the text; other
  // shortcuts are left to the widgets around it.
  if (modifiers & PrimaryModifier) return key == 'A' || key == 'C' || key == 'V' || key == 'X';
  return TextEdit::typesCharacter(key, modifiers);
}

}  // namespace

bool matchesSearch(std::string_view text, std::string_view search) { return containsIgnoringCase(text, trim(search)); }

Class& SearchField::type() {
  static Class c = Class::of<SearchField>("UISearchField", TextEdit::type())
                       .operation("stopWriting", &SearchField::stopWriting)
                       .signal(&SearchField::writingChanged)
                       .signal(&SearchField::searched);
  return c;
}

SearchField::SearchField() { setFocusable(false); }

SearchField* SearchField::writtenIn() { return written.get(); }

void SearchField::onSetup() {
  if (placeholder().empty()) setPlaceholder(tr("Search"));
  connect(this, find("clearButton").clicked, [this] {
    setText({});
    return true;
  });
  updateClearButton();
}

void SearchField::onTextChange(const std::string& now, const std::string& before) {
  TextEdit::onTextChange(now, before);
  updateClearButton();
}

/// Catches text that was set without a change event.
void SearchField::paintContent(Painter& painter) {
  TextEdit::paintContent(painter);
  const Widget* button = childById("clearButton");
  // Shown without text or hidden with text: the two disagree. An event corrects the button later,
  // not in the middle of painting.
  if (button && button->isShown() == text().empty()) addEvent(this, [this] { updateClearButton(); });
}

void SearchField::updateClearButton() {
  if (Widget* button = childById("clearButton")) button->setVisible(!text().empty());
}

void SearchField::onFocusChange(bool focused, FocusReason reason) {
  TextEdit::onFocusChange(focused, reason);
  if (focused) startWriting();
}

bool SearchField::onMousePress(Point point, MouseButton button) {
  if (button == MouseButton::Left) {
    // startWriting does nothing without the keys, so the focus has to come first.
    focus(FocusReason::Mouse);
    startWriting();
  }
  return TextEdit::onMousePress(point, button);
}

bool SearchField::onKeyDown(int key, int modifiers) {
  startWriting();  // it may have been focused before its window was shown
  return belongsToText(key, modifiers);
}

bool SearchField::onKeyPress(int key, int modifiers, int ticks) {
  if (key != KeyEnter || modifiers != NoModifier) return TextEdit::onKeyPress(key, modifiers, ticks);
  // A held Enter repeats with higher ticks; these are used up without another search.
  if (ticks == 0) searched(*this);
  return true;
}

void SearchField::startWriting() {
  if (writing_ || !hasKeys() || !isVisible()) return;
  writing_ = make<Object>();
  written = this;
  const CodeOwnerScope nobody(nullptr);
  const auto stopIfLeft = [this] {
    if (!hasKeys() || !isVisible()) stopWriting();
  };
  // Listens to every widget, since the field can also vanish with one that contains it, but checks
  // only its own state.
  connectEvery(writing_.get(), &Widget::focusChanged, stopIfLeft);
  connectEvery(writing_.get(), &Widget::visibilityChanged, stopIfLeft);
  writingChanged(*this, true);
}

void SearchField::stopWriting() {
  if (!writing_) return;
  // writing_ is emptied first, so when clearFocus leads back here the call returns at once and the
  // end is announced only once.
  std::exchange(writing_, nullptr)->destroy();
  // Another field may have taken this place by now, and must keep it.
  if (written.get() == this) written = {};
  clearFocus();
  writingChanged(*this, false);
}

}  // namespace qn

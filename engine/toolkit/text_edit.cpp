/*
 * An editable text with a cursor, on top of the selection that TextView provides. A key goes
 * through hearKeyPress() to onKeyPress(), which moves the cursor or edits; the characters
 * themselves arrive separately in onKeyText(), and awaitsText_ links the two. Typed and pasted
 * text is filtered by type() and put in by replace(), whose change comes back through
 * onTextChange(), where cursor, scrolling and bars are brought up to date. The scroll offset
 * changes in setScrollOffset(), which keeps it in range. Positions are byte offsets into the text.
 */
#include "engine/toolkit/text_edit.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "engine/graphics/clipboard.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/scroll_bar.h"

namespace qn {

namespace {

constexpr int kBlinkMs = 500;
constexpr int kScrollMs = 80;

std::string barId(const ScrollBar* bar) { return bar ? bar->id() : std::string(); }

}  // namespace

// A scroll bar can be given in two ways that differ by one letter: "verticalScrollBar" takes the
// bar itself, "verticalScrollbar" its id.
Class& TextEdit::type() {
  static Class c = Class::of<TextEdit>("UITextEdit", TextView::type())
                       .property("multiline", &TextEdit::isMultiline, &TextEdit::setMultiline)
                       .property("editable", &TextEdit::isEditable, &TextEdit::setEditable)
                       .property("cursorVisible", &TextEdit::isCursorVisible, &TextEdit::setCursorVisible)
                       .property("selectOnFocus", &TextEdit::isSelectedOnFocus, &TextEdit::setSelectedOnFocus)
                       .property("passwordMode", &TextEdit::isPassword, &TextEdit::setPassword)
                       .property("maxLength", &TextEdit::maximumLength, &TextEdit::setMaximumLength)
                       .property("acceptedCharacters", &TextEdit::acceptedCharacters, &TextEdit::setAcceptedCharacters)
                       .property("placeholder", &TextEdit::placeholder, &TextEdit::setPlaceholder)
                       .property(
                           "placeholderColor", [](TextEdit& edit) { return edit.placeholderColor_; },
                           [](TextEdit& edit, Color color) {
                             edit.placeholderColor_ = color;
                             edit.repaint();
                           })
                       .operation("setPassedKeys", &TextEdit::setPassedKeys)
                       .property("cursorPosition", &TextEdit::cursorPosition, &TextEdit::setCursorPosition)
                       .operation("moveCursorToEnd", &TextEdit::moveCursorToEnd)
                       .operation("appendText", &TextEdit::appendText)
                       .operation("lineCount", &TextEdit::lineCount)
                       .operation("isTyping", [](TextEdit& edit) { return edit.isTyping(); })
                       .property("textScrollOffset", &TextEdit::scrollOffset, &TextEdit::setScrollOffset)
                       .operation("visibleTextSize", &TextEdit::visibleTextSize)
                       .operation("totalTextSize", &TextEdit::totalTextSize)
                       .property(
                           "verticalScrollBar", [](TextEdit& edit) { return edit.verticalBar_.bar.get(); },
                           &TextEdit::setVerticalScrollBar)
                       .property(
                           "horizontalScrollBar", [](TextEdit& edit) { return edit.horizontalBar_.bar.get(); },
                           &TextEdit::setHorizontalScrollBar)
                       .operation("updateScrollBars", &TextEdit::updateScrollBars)
                       // As layouts name them.
                       .property(
                           "verticalScrollbar", [](TextEdit& edit) { return barId(edit.verticalBar_.bar.get()); },
                           [](TextEdit& edit, const std::string& id) { edit.followBarSoon(edit.verticalBar_, id); })
                       .property(
                           "horizontalScrollbar", [](TextEdit& edit) { return barId(edit.horizontalBar_.bar.get()); },
                           [](TextEdit& edit, const std::string& id) { edit.followBarSoon(edit.horizontalBar_, id); })
                       .signal(&TextEdit::textAreaUpdated);
  return c;
}

TextEdit::TextEdit() {
  setSelectable(true);
  change(&ComputedStyle::textAlign, AlignLeft | AlignVerticalCenter);
}

void TextEdit::setMultiline(bool on) {
  multiline_ = on;
  // Text moves to the top only if the alignment is still the one from the constructor; another
  // choice stays. Switching back to one line does not restore it.
  if (on && looks().textAlign == (AlignLeft | AlignVerticalCenter))
    change(&ComputedStyle::textAlign, AlignTop | AlignLeft);
}

void TextEdit::setEditable(bool on) {
  editable_ = on;
  repaint();
}

void TextEdit::setCursorVisible(bool on) {
  cursorVisible_ = on;
  repaint();
}

void TextEdit::setPassword(bool on) {
  // Emptied while password_ is still set, so whoever hears of the change still finds a password
  // field.
  if (password_ && !on) setText("", true);  // or switching the mode off would reveal the password
  // The marks shown in place of the text have other widths, so the layout must be measured again.
  if (std::exchange(password_, on) != on) forgetTextLayout();
  if (on) selectedOnFocus_ = true;  // nobody adds to what he cannot see
  repaint();
}

void TextEdit::setPassedKeys(const std::vector<std::string>& combos) {
  passedKeys_.clear();
  // Brought into one spelling, because isPassed() compares them as strings with what keyComboOf()
  // gives.
  for (const std::string& combo : combos) passedKeys_.push_back(canonicalKeyCombo(combo));
}

// The cursor

std::size_t TextEdit::cursorPosition() const { return std::min(cursor_, text().size()); }

void TextEdit::setCursorPosition(std::size_t position) { moveCursor(position, false); }

// The cursor stands at `to`, which may lie before `from`. Both are cut to the length of the text.
void TextEdit::select(std::size_t from, std::size_t to) {
  cursor_ = std::min(to, text().size());
  TextView::select(std::min(from, text().size()), cursor_);
  isCursorLit_ = true;
  repaint();
}

void TextEdit::moveCursor(std::size_t to, bool selecting) {
  isUntouched_ = false;
  // A selection grows from its fixed end. With the cursor at 5, Shift+Right selects 5 to 6, and
  // once more 5 to 7, since the anchor stays at 5. Without Shift both ends are the same, which
  // leaves nothing selected.
  select(!selecting ? to : hasSelection() ? anchor_ : cursorPosition(), to);
  showCursor();
}

// By word, it first passes what is not a word and then the word itself. In "ab  cd" going right
// from 0 leads to 2, and from there over the blanks to 6; going left from 6 leads to 4.
std::size_t TextEdit::stepFrom(std::size_t position, int direction, bool byWord) const {
  const std::string& all = text();
  auto step = [&](std::size_t at) {
    if (direction > 0) return std::min(at + lengthOf(qn::characterAt(all, at)), all.size());
    // The one character of three bytes is stepped over as a whole.
    return at >= 3 && lengthOf(qn::characterAt(all, at - 3)) == 3 ? at - 3 : at - 1;
  };
  auto isAtEnd = [&](std::size_t at) { return direction > 0 ? at >= all.size() : at == 0; };
  // Looks at the character that the next step would cross. Callers check isAtEnd() first, or going
  // left from 0 would read before the text.
  auto isWord = [&](std::size_t at) { return isWordCharacter(all[direction > 0 ? at : at - 1]); };
  if (isAtEnd(position)) return position;
  if (!byWord) return step(position);
  while (!isAtEnd(position) && !isWord(position)) position = step(position);
  while (!isAtEnd(position) && isWord(position)) position = step(position);
  return position;
}

std::size_t TextEdit::lineStep(int lines) const {
  const TextLayout& layout = textLayout();
  const Point at = layout.pointOf(cursorPosition());
  const int height = looksLineHeight();
  // Aims at the middle of the wanted line, so that rounding cannot land on its neighbour. With
  // lines of 14 and the cursor at 28, one line up gives 28 + 7 - 14 = 21, within 14 to 28. Three
  // up gives -7, above the text, and so its beginning.
  const int y = at.y + height / 2 + lines * height;
  if (y < 0) return 0;
  if (y >= layout.size().height) return text().size();
  return std::min(layout.positionAt({at.x, y}), text().size());
}

// Scrolling

void TextEdit::setScrollOffset(Point offset) {
  offset = inRange(offset);
  // An offset that stays the same after clamping tells nobody, so handlers hear of real changes
  // only.
  if (std::exchange(scroll_, offset) == offset) return;
  repaint();
  updateArea();
}

void TextEdit::showCursor() {
  const Rect area = textArea();
  // Before the field has a size there is nothing to scroll into.
  if (area.isEmpty()) return;
  const Point at = textLayout().pointOf(cursorPosition());
  Point scroll = scrollOffset();
  // The smaller value brings a cursor beyond the left edge into view, the larger one a cursor
  // beyond the right edge, where 1 is its own width. In an area 100 wide, a cursor at 130 moves
  // the scroll from 0 to 31, and it takes the last column.
  scroll.x = std::max(std::min(scroll.x, at.x), at.x + 1 - area.width);
  scroll.y = std::max(std::min(scroll.y, at.y), at.y + looksLineHeight() - area.height);
  if (!multiline_) scroll.y = 0;
  setScrollOffset(scroll);
}

Point TextEdit::scrollRange() const {
  const Size total = totalTextSize(), visible = visibleTextSize();
  // The cursor stands behind the last character.
  return {std::max(total.width + 1 - visible.width, 0), std::max(total.height - visible.height, 0)};
}

Point TextEdit::inRange(Point offset) const {
  const Point range = scrollRange();
  return {std::clamp(offset.x, 0, range.x), std::clamp(offset.y, 0, range.y)};
}

void TextEdit::updateArea() {
  updateScrollBars();
  textAreaUpdated(*this, scrollOffset(), visibleTextSize(), totalTextSize());
}

void TextEdit::onGeometryChange(const Rect& now, const Rect& before) {
  TextView::onGeometryChange(now, before);
  if (now.size() == before.size()) return;
  // In a larger field the old offset may be too far, so it is clamped again.
  setScrollOffset(scroll_);
  // The visible size has changed even where the offset has not, and the bars depend on both.
  updateArea();
}

Point TextEdit::textPosition() const {
  const Rect area = textArea();
  const Size size = textLayout().size();
  Point at = Widget::textPosition();
  // What does not fit begins at the edge, wherever the text would stand.
  if (size.width > area.width) at.x = area.x;
  if (multiline_ && size.height > area.height) at.y = area.y;
  return at - scrollOffset();
}

// Typing

bool TextEdit::hearKeyPress(int key, int modifiers, int ticks) {
  // Text may come without a key, from an input method. A key that brings none must not stand in its way.
  const bool isShortcut = key >= 'A' && key <= 'Z' && modifiers & CtrlModifier && !(modifiers & AltModifier);
  // A modifier alone changes nothing: the system goes on repeating the text of a key that walks.
  if (!modifierOf(key)) awaitsText_ = isShortcut || (key != KeyUnknown && !typesCharacter(key, NoModifier));
  // Handlers come before the field. One that returns true keeps the key from it, and awaitsText_
  // stays false for a character key, so its text is not typed either.
  if (keyPressed(*this, key, modifiers, ticks)) return true;
  // When a script has replaced the signal, the call names TextEdit and so passes over the override
  // of a derived class.
  return !keyPressed.isReplaced() ? onKeyPress(key, modifiers, ticks) : TextEdit::onKeyPress(key, modifiers, ticks);
}

bool TextEdit::onKeyPress(int key, int modifiers, int) {
  // Returns before awaitsText_ is set: a character key that is passed on does not also type its
  // character.
  if (isPassed(key, modifiers) || modifierOf(key)) return false;
  // Nobody else has taken the key, so the text that follows it may be typed.
  awaitsText_ = true;
  // In an empty field these keys have nothing to do, and others may use them.
  const bool worksOnText = key == KeyHome || key == KeyEnd || key == KeyDelete || key == KeyBackspace;
  if (!uses(key, modifiers) || (worksOnText && text().empty())) return false;
  // A character is consumed here, though its text event follows separately.
  if (!typesCharacter(key, modifiers) && !moveBy(key, modifiers)) edit(key, modifiers);
  return true;
}

bool TextEdit::isPassed(int key, int modifiers) const {
  return std::ranges::find(passedKeys_, keyComboOf(key, modifiers)) != passedKeys_.end();
}

// Alt is excluded because Ctrl and Alt together type characters on some keyboards.
static bool isEditingShortcut(int modifiers) {
  return modifiers & PrimaryModifier && !(modifiers & (AltModifier | ShiftModifier));
}

// Tells which keys the field consumes; what it refuses is left to others, such as Up and Down in a
// field of one line.
bool TextEdit::uses(int key, int modifiers) const {
  if (isPassed(key, modifiers)) return false;
  if (typesCharacter(key, modifiers)) return editable_;
  // Ctrl+X counts in a read-only field too, where edit() merely copies. Other letters with the
  // shortcut key, such as B, are not consumed.
  if (isEditingShortcut(modifiers) && key >= KeyA && key <= KeyZ)
    return key == 'A' || key == 'C' || key == 'X' || (key == 'V' && editable_);
  switch (key) {
    case KeyLeft:
    case KeyRight:
    case KeyHome:
    case KeyEnd:
    case KeyNumpadLeft:
    case KeyNumpadRight:
    case KeyNumpadHome:
    case KeyNumpadEnd:
      return !(modifiers & AltModifier);
    case KeyUp:
    case KeyDown:
    case KeyPageUp:
    case KeyPageDown:
    case KeyNumpadUp:
    case KeyNumpadDown:
    case KeyNumpadPageUp:
    case KeyNumpadPageDown:
      return multiline_ && !(modifiers & AltModifier);
    case KeyBackspace:
    case KeyDelete:
    case KeyNumpadDelete:
      return editable_;
    case KeyEnter:
    case KeyReturn:
    case KeyNumpadEnter:
      // Shift+Enter breaks the line as well; any other modifier leaves the key to others.
      return editable_ && multiline_ && !(modifiers & ~ShiftModifier);
    default:
      return false;
  }
}

// Goes by the key alone, before its text is known. Shift is allowed since it still types, and the
// numpad's Enter is taken out because it lies within the range.
bool TextEdit::typesCharacter(int key, int modifiers) {
  const bool types = (key >= KeySpace && key < KeyEscape) || (key >= KeyNumpad0 && key <= KeyNumpad9) ||
                     (key >= KeyNumpadPlus && key <= KeyNumpadComma && key != KeyNumpadEnter);
  return types && !(modifiers & (CtrlModifier | MetaModifier | PrimaryModifier | AltModifier));
}

bool TextEdit::scrollBy(int key) {
  // A page leaves one line in view for orientation, and is at least one line: a height of 140 with
  // lines of 14 gives 126.
  const int line = looksLineHeight(), page = std::max(visibleTextSize().height - line, line);
  const Point range = scrollRange();
  const auto by = [this](int x, int y) {
    // Steps may overshoot, since setScrollOffset() clamps them. The key counts as used even at the
    // edge, where nothing moves.
    setScrollOffset(scrollOffset() + Point{x, y});
    return true;
  };
  switch (key) {
    case KeyLeft:
    case KeyNumpadLeft:
      return by(-line, 0);
    case KeyRight:
    case KeyNumpadRight:
      return by(line, 0);
    case KeyHome:
    case KeyNumpadHome:
      return by(-range.x, -range.y);
    case KeyEnd:
    case KeyNumpadEnd:
      return multiline_ ? by(0, range.y) : by(range.x, 0);
    case KeyUp:
    case KeyNumpadUp:
      return by(0, -line);
    case KeyDown:
    case KeyNumpadDown:
      return by(0, line);
    case KeyPageUp:
    case KeyNumpadPageUp:
      return by(0, -page);
    case KeyPageDown:
    case KeyNumpadPageDown:
      return by(0, page);
    default:
      return false;
  }
}

bool TextEdit::moveBy(int key, int modifiers) {
  const bool selecting = modifiers & ShiftModifier;
  // Without a cursor the keys scroll the text, except that Shift goes on extending a selection
  // that is there.
  if (!hasCursor() && !(selecting && hasSelection())) return scrollBy(key);
  const bool far = modifiers & (CtrlModifier | PrimaryModifier);
  // A plain Left or Right with a selection goes to its edge instead of a step: with 2 to 5
  // selected, Left leads to 2 and Right to 5.
  const bool leavesSelection = hasSelection() && !selecting && !far;
  const TextLayout::Line* line = nullptr;
  // The last line that begins at or before the cursor is the one it stands in.
  for (const TextLayout::Line& candidate : textLayout().lines())
    if (candidate.first <= cursorPosition()) line = &candidate;
  // One line less than fits, and at least one: 140 / 14 - 1 = 9. The inner maximum avoids a
  // division by zero.
  const int page = std::max(visibleTextSize().height / std::max(looksLineHeight(), 1) - 1, 1);
  const auto moveByLines = [&](int lines) {
    moveCursor(lineStep(lines), selecting);
    return true;
  };
  switch (key) {
    case KeyLeft:
    case KeyNumpadLeft:
      moveCursor(leavesSelection ? selectionStart() : stepFrom(cursorPosition(), -1, far), selecting);
      return true;
    case KeyRight:
    case KeyNumpadRight:
      moveCursor(leavesSelection ? selectionEnd() : stepFrom(cursorPosition(), 1, far), selecting);
      return true;
    case KeyHome:
    case KeyNumpadHome:
      moveCursor(far || !line ? 0 : line->first, selecting);
      return true;
    case KeyEnd:
    case KeyNumpadEnd:
      // A point far to the right on the line gives the position at its end, also where the line is
      // merely wrapped.
      moveCursor(far || !line ? text().size() : textLayout().positionAt({std::numeric_limits<int>::max(), line->top}),
                 selecting);
      return true;
    case KeyUp:
    case KeyNumpadUp:
      return moveByLines(-1);
    case KeyDown:
    case KeyNumpadDown:
      return moveByLines(1);
    case KeyPageUp:
    case KeyNumpadPageUp:
      return moveByLines(-page);
    case KeyPageDown:
    case KeyNumpadPageDown:
      return moveByLines(page);
    default:
      // Keys that do not move the cursor go on to edit().
      return false;
  }
}

/// Consumes "select all", so that a hotkey with the same keys does not fire too. An empty field that passes keys on
/// lets it through, since the chat's line nearly always has the focus.
bool TextEdit::onKeyDown(int key, int modifiers) {
  const bool isLeftToOthers = text().empty() && isPassed(key, modifiers);
  return (key == 'A' && isEditingShortcut(modifiers) && !isLeftToOthers) || TextView::onKeyDown(key, modifiers);
}

void TextEdit::edit(int key, int modifiers) {
  const bool byWord = modifiers & (CtrlModifier | PrimaryModifier);
  switch (key) {
    case 'A':
      return selectAll();
    case 'C':
    case 'X':
      // The clipboard would reveal a password, so neither copying nor cutting does anything here.
      if (password_ || !hasSelection()) return;
      Window::the().setClipboardText(selectedText());
      if (key == 'X' && editable_) erase(selectionStart(), selectionEnd());
      return;
    case 'V':
      // The text arrives in a callback, and the field may be gone by then: hence the weak
      // reference.
      return readClipboard([edit = Weak<TextEdit>(this)](const std::string& text) {
        if (edit) edit->type(text);
      });
    case KeyBackspace:
      return hasSelection() ? erase(selectionStart(), selectionEnd())
                            : erase(stepFrom(cursorPosition(), -1, byWord), cursorPosition());
    case KeyDelete:
    case KeyNumpadDelete:
      return hasSelection() ? erase(selectionStart(), selectionEnd())
                            : erase(cursorPosition(), stepFrom(cursorPosition(), 1, byWord));
    default:
      // Of the keys that uses() lets through, only Enter in its forms is left.
      type("\n");
  }
}

bool TextEdit::onKeyText(const std::string& text) {
  // Text whose key a handler has taken, or that belongs to a passed key, is refused here.
  if (!editable_ || !awaitsText_) return false;
  type(text);
  return true;
}

void TextEdit::type(std::string_view typed) {
  // A line is often copied with its end, which would become a blank: in a password, a wrong one.
  if (!multiline_) typed = typed.substr(0, typed.find_last_not_of("\r\n") + 1);
  std::string added;
  const std::size_t first = hasSelection() ? selectionStart() : cursorPosition();
  const std::size_t end = hasSelection() ? selectionEnd() : first;
  // What is selected makes room. With a limit of 10, a text of 8 and 3 of it selected, 5 remain
  // and 5 more fit.
  const std::size_t others = text().size() - (end - first);
  for (char c : typed) {
    // Control characters are dropped except line ends and tabs. The cast matters where char is
    // signed: bytes above 127 would be negative and be dropped too.
    if (c == '\r' || (static_cast<unsigned char>(c) < ' ' && c != '\n' && c != '\t')) continue;
    if (c == '\n' && !multiline_) c = ' ';
    // Comes after a line end has become a blank, so the blank must be among the accepted
    // characters itself.
    if (!accepted_.empty() && accepted_.find(c) == accepted_.npos) continue;
    if (maximumLength_ > 0 && others + added.size() >= static_cast<std::size_t>(maximumLength_)) break;
    added += c;
  }
  // If nothing passes the filter, the selection is not deleted either.
  if (!added.empty()) replace(first, end, added);
}

void TextEdit::replace(std::size_t first, std::size_t end, std::string_view added) {
  if (first >= end && added.empty()) return;
  std::string now = text();
  // When the whole text is replaced, or the first one is put into an empty field, it counts as
  // untouched again: with selectedOnFocus_, the next click selects all.
  if (first == 0 && end == now.size()) isUntouched_ = true;
  now.replace(first, end - first, added);
  // The cursor moves first: a handler of the change finds it where it belongs, and may move it again.
  cursor_ = first + added.size();
  clearSelection();
  // Tells onTextChange() that the change comes from typing. The former value is put back, not
  // false, because a handler may type within a change that is still going on.
  const bool before = std::exchange(isTyping_, true);
  setText(std::move(now));
  isTyping_ = before;
}

void TextEdit::onTextChange(const std::string& now, const std::string& before) {
  TextView::onTextChange(now, before);
  // The new text may be shorter than the old one.
  cursor_ = std::min(cursor_, now.size());
  isCursorLit_ = true;
  // Text that code has set is selected as a whole, as after a fresh focus, so that typing replaces
  // it. While the player types, this would make each character overwrite the last.
  if (selectedOnFocus_ && !isTyping_) {
    isUntouched_ = true;
    if (hasKeys()) selectAll();
  }
  showCursor();
  // The total size may have changed though the offset did not, in which case showCursor() has told
  // nobody.
  updateArea();
}

// One mark for each byte, so that a position in what is shown is the same position in the text.
std::string TextEdit::shownText() const { return password_ ? std::string(text().size(), '\x95') : text(); }

// Mouse and focus

bool TextEdit::onMousePress(Point point, MouseButton button) {
  // Without a selection the anchor may be left from an earlier one. It is put at the cursor before
  // TextView hears of the press.
  if (!hasSelection()) anchor_ = cursorPosition();
  if (!TextView::onMousePress(point, button)) return false;
  showCursor();
  return true;
}

bool TextEdit::onMouseRelease(Point point, MouseButton button) {
  // Selecting waits for the release, as the press still sets the cursor. Dragging out a selection
  // keeps it, and since the mark is cleared, a second click places the cursor normally.
  if (selectedOnFocus_ && button == MouseButton::Left && std::exchange(isUntouched_, false) && !hasSelection())
    selectAll();
  return TextView::onMouseRelease(point, button);
}

void TextEdit::dragSelection(Point to) {
  TextView::dragSelection(to);
  showCursor();
  // Each movement of the mouse comes through here too, so the waiting event is cancelled first and
  // no more than one is pending.
  if (scrolling_) std::exchange(scrolling_, nullptr)->cancel();
  if (textArea().contains(to)) return;
  // It scrolls on while the mouse is held beyond the edge.
  const CodeOwnerScope nobody(nullptr);
  scrolling_ = scheduleEvent(
      this,
      [this] {
        // Calling dragSelection() again schedules the next step, until the mouse returns to the
        // area or the selecting ends.
        if (isSelecting()) dragSelection(InputRouter::the().pointer());
      },
      kScrollMs);
}

void TextEdit::changeActive(bool active) {
  if (!selectedOnFocus_) return;
  // A click that activates the field goes on to set the cursor; the mark lets onMouseRelease()
  // select all again.
  isUntouched_ = true;
  active ? selectAll() : clearSelection();
}

void TextEdit::onFocusChange(bool focused, FocusReason reason) {
  TextView::onFocusChange(focused, reason);
  isCursorLit_ = true;
  repaint();
  // The next painting starts a new one if the field has the focus, so the cursor first stays lit
  // for a whole period.
  if (blinking_) std::exchange(blinking_, nullptr)->cancel();
}

void TextEdit::blink() {
  // The event ends itself when the field is hidden; paintOver() starts it again once the field is
  // painted.
  if (!isVisible()) return std::exchange(blinking_, nullptr)->cancel();
  if (!hasCursor()) return;
  // Without the keys the cursor goes dark and stays so, and after that no repainting is asked for.
  const bool isLit = hasKeys() && !isCursorLit_;
  if (std::exchange(isCursorLit_, isLit) != isLit) repaint();
}

// Painting

void TextEdit::setPlaceholder(std::string text) {
  placeholder_ = std::move(text);
  repaint();
}

void TextEdit::paintContent(Painter& painter) {
  if (!text().empty() || placeholder_.empty()) return;
  const Rect area = textArea(), clip = painter.clip();
  painter.setClip(clip.intersection(area));
  // Begins at the left edge whatever the alignment of the text, and wraps only in a field of
  // several lines.
  painter.text(TextLayout(placeholder_, looks().font, multiline_ ? area.width : 0), {area.x, textPosition().y},
               placeholderColor_);
  painter.setClip(clip);
}

void TextEdit::paintText(Painter& painter) {
  const Rect clip = painter.clip();
  // Scrolled text reaches beyond its area and would otherwise be painted over the padding and
  // borders.
  painter.setClip(clip.intersection(textArea()));
  TextView::paintText(painter);
  painter.setClip(clip);
}

void TextEdit::paintOver(Painter& painter) {
  // The cursor blinks only while the field is on the screen.
  if (isFocused() && !blinking_) {
    const CodeOwnerScope nobody(nullptr);
    blinking_ = cycleEvent(
        this, [this] { blink(); }, kBlinkMs);
  }
  if (!hasCursor() || !isCursorLit_ || !isFocused() || !hasKeys()) return;
  const TextLayout& layout = textLayout();
  const Point at = textPosition() + layout.pointOf(cursorPosition());
  const Rect clip = painter.clip();
  painter.setClip(clip.intersection(textArea()));
  // The cursor is one pixel wide, which is the 1 that scrollRange() and showCursor() leave room
  // for.
  painter.fill({at.x, at.y, 1, looksLineHeight()}, looks().color);
  painter.setClip(clip);
}

}  // namespace qn

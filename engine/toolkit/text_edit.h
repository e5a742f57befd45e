#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/text_view.h"

namespace qn {

class ScrollBar;

/// A text that the player writes: one line that scrolls sideways, or several.
///
/// Key handlers of others, and those of derived classes, run before the edit's own, which follows only for a key that
/// nobody consumed. It uses the key-presses of what it types and moves by, and never a key-down. One line leaves Up,
/// Down, Enter, Escape and Tab to others.
///
/// A value that is there to be replaced is selected when the edit gets the keys, by the first click too, and whenever
/// somebody else changes it meanwhile.
class TextEdit : public TextView {
  OBJECT(TextEdit)
 public:
  TextEdit();

  bool isMultiline() const { return multiline_; }
  void setMultiline(bool on);
  bool isEditable() const { return editable_; }
  void setEditable(bool on);
  bool isCursorVisible() const { return cursorVisible_; }
  void setCursorVisible(bool on);
  bool isSelectedOnFocus() const { return selectedOnFocus_; }
  void setSelectedOnFocus(bool on) { selectedOnFocus_ = on; }
  /// Shows a dot for each character, and never copies them.
  bool isPassword() const { return password_; }
  void setPassword(bool on);
  /// More is refused, in pasted text too; 0: any length.
  int maximumLength() const { return maximumLength_; }
  void setMaximumLength(int characters) { maximumLength_ = characters; }
  /// No others are taken; empty: all.
  const std::string& acceptedCharacters() const { return accepted_; }
  void setAcceptedCharacters(std::string characters) { accepted_ = std::move(characters); }
  /// Key combinations that it leaves to others, such as "Ctrl+A" or "Up".
  void setPassedKeys(const std::vector<std::string>& combos);
  /// Shown in a faint colour while there is no text.
  const std::string& placeholder() const { return placeholder_; }
  void setPlaceholder(std::string text);
  /// Whether a character follows this key.
  static bool typesCharacter(int key, int modifiers);
  /// Whether it writes, moves the cursor or edits with it, so that nobody else hears it.
  bool uses(int key, int modifiers) const;

  std::size_t cursorPosition() const;
  void setCursorPosition(std::size_t position);
  void moveCursorToEnd() { setCursorPosition(text().size()); }
  /// As typed: in the place of the selection, with all that is refused left out.
  void type(std::string_view text);
  void appendText(const std::string& text) { setText(this->text() + text); }
  std::size_t lineCount() const { return textLayout().lines().size(); }

  /// The input router tells it when it gets or loses the keys, be it with the window around it.
  void changeActive(bool active);

  // Scrolling, for the bars beside it.

  Point scrollOffset() const { return inRange(scroll_); }
  void setScrollOffset(Point offset);
  Size visibleTextSize() const { return textArea().size(); }
  Size totalTextSize() const { return textLayout().size(); }
  /// They follow the text and move it. A layout names bars beside the edit as "vertical-scrollbar" and
  /// "horizontal-scrollbar", which is in force from the next turn on.
  void setVerticalScrollBar(ScrollBar* bar) { followBar(verticalBar_, bar); }
  void setHorizontalScrollBar(ScrollBar* bar) { followBar(horizontalBar_, bar); }
  void updateScrollBars();
  Signal<"onTextAreaUpdate", TextEdit&, Point, Size, Size> textAreaUpdated;  // offset, visible and total size

 protected:
  bool hearKeyPress(int key, int modifiers, int ticks) override;
  bool onKeyDown(int key, int modifiers) override;
  bool onKeyPress(int key, int modifiers, int ticks) override;
  bool onKeyText(const std::string& text) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseRelease(Point point, MouseButton button) override;
  void dragSelection(Point to) override;
  void select(std::size_t from, std::size_t to) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  void onFocusChange(bool focused, FocusReason reason) override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void onTextChange(const std::string& now, const std::string& before) override;
  Rect textArea() const override { return paddingRect(); }
  Point textPosition() const override;
  std::string shownText() const override;
  void paintContent(Painter& painter) override;
  void paintText(Painter& painter) override;
  void paintOver(Painter& painter) override;
  /// The text changes by the player's typing, not by others.
  bool isTyping() const { return isTyping_; }

 private:
  /// Whether the player can see where he is in the text. The keys that move the cursor scroll otherwise.
  bool hasCursor() const { return cursorVisible_ && editable_; }
  bool moveBy(int key, int modifiers);
  bool scrollBy(int key);
  void edit(int key, int modifiers);
  bool isPassed(int key, int modifiers) const;
  void moveCursor(std::size_t to, bool selecting);
  void replace(std::size_t first, std::size_t end, std::string_view added);
  void erase(std::size_t first, std::size_t end) { replace(first, end, {}); }
  std::size_t stepFrom(std::size_t position, int direction, bool byWord) const;
  std::size_t lineStep(int lines) const;
  int looksLineHeight() const { return looks().usedFont()->lineHeight(); }
  /// How far the text can scroll.
  Point scrollRange() const;
  Point inRange(Point offset) const;
  void showCursor();
  void updateArea();
  void blink();

  struct FollowedBar {
    bool isVertical;
    Weak<ScrollBar> bar = {};
    Ref<Slot> following = {};
  };
  void followBar(FollowedBar& side, ScrollBar* bar);
  void followBarSoon(FollowedBar& side, const std::string& id);

  FollowedBar verticalBar_{true}, horizontalBar_{false};
  std::size_t cursor_ = 0;
  Point scroll_;
  int maximumLength_ = 0;
  std::string accepted_, placeholder_;
  Color placeholderColor_{128, 128, 128};
  std::vector<std::string> passedKeys_;
  bool multiline_ = false, editable_ = true, cursorVisible_ = true, password_ = false;
  bool awaitsText_ = true;  // the last key-press was not consumed by somebody else
  bool selectedOnFocus_ = false, isTyping_ = false;
  bool isUntouched_ = true;  // he has not placed the cursor since it got the keys, or a new text
  bool isCursorLit_ = true;
  Ref<Event> blinking_, scrolling_;
};

}  // namespace qn

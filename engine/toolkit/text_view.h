#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// A text that can be selected, by the mouse where that is switched on, and whose marked words can be clicked: in a
/// coloured text, "[text-event]word[/text-event]" marks one. Positions count the text's bytes from 0.
///
/// A double click selects a word; Shift and a click move the end of the selection.
class TextView : public Widget {
  OBJECT(TextView)
 public:
  void setSelection(std::size_t first, std::size_t end);
  void selectAll() { select(0, text().size()); }
  void clearSelection() { setSelection(0, 0); }
  bool hasSelection() const { return selectionStart() < selectionEnd(); }
  // A text that was changed silently may be shorter than what was selected.
  std::size_t selectionStart() const { return std::min(selectionStart_, text().size()); }
  std::size_t selectionEnd() const { return std::min(selectionEnd_, text().size()); }
  std::string selectedText() const { return text().substr(selectionStart(), selectionEnd() - selectionStart()); }
  /// The character nearest to a point, also to one above or below the text.
  std::size_t characterAt(Point point) const;

  bool isSelectable() const { return selectable_; }
  void setSelectable(bool on) { selectable_ = on; }
  Color selectionColor() const { return selectionColor_; }
  void setSelectionColor(Color color);
  Color selectionBackground() const { return selectionBackground_; }
  void setSelectionBackground(Color color);

  bool hasTextEvents() const { return textEvents_; }
  void setTextEvents(bool on) { textEvents_ = on; }

  Signal<"onTextEventClick", TextView&, const std::string&> textEventClicked;
  Signal<"onTextEventHover", TextView&, const std::string&, bool> textEventHovered;

 protected:
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseMove(Point point, Point moved) override;
  bool onClick(Point point) override;
  void onHoverChange(bool hovered) override;
  void onTextChange(const std::string& now, const std::string& before) override;
  void paintText(Painter& painter) override;
  /// The mouse button that was pressed on the text is still held.
  bool isSelecting() const { return isSelecting_ && isPressed(); }
  /// The mouse moves meanwhile.
  virtual void dragSelection(Point to) { select(anchor_, characterAt(to)); }
  /// From where the selection begins to where it ends, which may come before.
  virtual void select(std::size_t from, std::size_t to);
  void selectWord(std::size_t at);
  static bool isWordCharacter(char c);

  std::size_t anchor_ = 0;  // the end of the selection where it began

 private:
  std::string eventAt(Point point) const;
  void hoverEvent(std::string event);

  std::size_t selectionStart_ = 0, selectionEnd_ = 0;
  Color selectionColor_, selectionBackground_{76, 63, 39, 255};
  bool selectable_ = false, textEvents_ = false;
  bool isSelecting_ = false;  // the press that is held began on the text
  std::string hoveredEvent_;
};

/// Where a piece of a text stands, line by line.
std::vector<Rect> placesOf(const TextLayout& layout, std::size_t first, std::size_t end, Point origin);

}  // namespace qn

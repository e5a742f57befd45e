#pragma once

#include "engine/toolkit/library/popup_menu.h"

namespace qn {

/// Shows one of several options; a press opens a list of them, the wheel steps through them. In the list, the one that
/// Enter takes is focused: at first the current option, then where the arrow keys or the pointer lead.
///
/// The menu's styles begin with the box's own: for one of the style "ComboBox", "ComboBoxPopupMenu" and, when it is to
/// scroll, "ComboBoxPopupScrollMenu", with the styles of their entries. Positions count from 0, in scripts from 1.
class ComboBox : public Widget {
  OBJECT(ComboBox)
 public:
  struct Option {
    std::string text;
    Value data;
    friend bool operator==(const Option&, const Option&) = default;
  };
  static constexpr int kNone = -1;

  ComboBox();

  /// The first one is the current one at once.
  int addOption(std::string text, Value data = {});
  void clearOptions();
  /// The first one with this text. When it was the current one, the first of the others is from now on.
  void removeOption(std::string_view text);
  bool isOption(std::string_view text) const;
  const std::vector<Option>& options() const { return options_; }

  int currentIndex() const { return current_; }
  const Option* currentOption() const;
  /// Tells of it even when it is the current one already.
  void setCurrentIndex(int index);
  /// The first one with this text that is not the current one; equal texts take turns.
  void setCurrentOption(std::string_view text, bool silent = false);
  void setCurrentOptionByData(const Value& data, bool silent = false);
  /// Renames the current option.
  void updateCurrentOption(const std::string& text);

  /// Whether the wheel steps through the options.
  bool canMouseScroll() const { return mouseScroll_; }
  void setMouseScroll(bool on) { mouseScroll_ = on; }

  Signal<"onOptionChange", ComboBox&, const std::string&, const Value&> optionChanged;  // text and data

 protected:
  void onStyleApply(const std::string& styleName, const Record& attributes) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  Rect textArea() const override { return paddingRect(); }

 private:
  void choose(int index, bool silent = false);
  void openList();
  Ref<PopupMenu> makeList();
  void followBox(PopupMenu& list);
  static void obeyKeys(PopupMenu& list, Widget& entries);
  template <class Matches>
  void chooseOther(Matches matches, bool silent);

  std::vector<Option> options_;
  int current_ = kNone;
  bool mouseScroll_ = true, menuScroll_ = false;
  int menuHeight_ = 100, menuScrollStep_ = 0;
};

DESCRIBE(ComboBox::Option, text, data)

}  // namespace qn

/*
 * Keeps the table that finds a widget class by its name. The table is built with the toolkit's own
 * classes when it is first asked for, and modules add theirs through addWidgetClass(). Lookups and
 * publishing to scripts both read this one table, so a class that is not in it can't be found by
 * name.
 */
#include "engine/toolkit/classes.h"

#include "engine/script/script_host.h"
#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/calendar_cell.h"
#include "engine/toolkit/library/check_box.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/image_view.h"
#include "engine/toolkit/library/input_box.h"
#include "engine/toolkit/library/label.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/message_box.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/moveable_tab_bar.h"
#include "engine/toolkit/library/popup_scroll_menu.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/resize_border.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/library/spin_box.h"
#include "engine/toolkit/library/splitter.h"
#include "engine/toolkit/library/stats_bar.h"
#include "engine/toolkit/library/table.h"
#include "engine/toolkit/library/title_label.h"
#include "engine/toolkit/library/tree_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "engine/toolkit/text_view.h"

namespace qn {

namespace {

// Built once, on the first call from any of the functions below, so the toolkit's classes are in
// before a module's. The table holds plain pointers and owns nothing: a class must live as long as
// it can be looked up.
std::unordered_map<Name, Class*>& classes() {
  // All in one place, since a linker drops what only registers itself.
  static auto* classes = [] {
    auto* known = new std::unordered_map<Name, Class*>;
    for (Class* type : {
             &Widget::type(),
             &TextView::type(),
             &TextEdit::type(),
             &Button::type(),
             &CheckBox::type(),
             &Label::type(),
             &TitleLabel::type(),
             &CalendarCell::type(),
             &ImageView::type(),
             &WindowWidget::type(),
             &MiniWindow::type(),
             &MiniWindowContainer::type(),
             &MessageBox::type(),
             &InputBox::type(),
             &ResizeBorder::type(),
             &Splitter::type(),
             &ScrollBar::type(),
             &ScrollArea::type(),
             &ListView::type(),
             &SearchField::type(),
             &ProgressBar::type(),
             &ImageProgressBar::type(),
             &InvertedImageProgressBar::type(),
             &PopupMenu::type(),
             &PopupScrollMenu::type(),
             &ComboBox::type(),
             &RadioGroup::type(),
             &SpinBox::type(),
             &StatsBar::type(),
             &Table::type(),
             &TableRow::type(),
             &TableHeaderColumn::type(),
             &TreeView::type(),
             &TabBar::type(),
             &MoveableTabBar::type(),
         })
      known->emplace(type->name(), type);
    // A new class of the toolkit needs its line in the list above, else widgetClass() gives null
    // for it. If two in the list shared a name, emplace would keep the first.
    return known;
  }();
  return *classes;
}

}  // namespace

// A class with a name already taken replaces the earlier one for later lookups. It is published at
// once, so it need not wait for publishWidgetClasses().
void addWidgetClass(Class& type) {
  classes().insert_or_assign(type.name(), &type);
  ScriptHost::the().publish(type);
}

// Goes over the table in no particular order, so publishing one class must not depend on another.
// Classes added by modules before this call are published again.
void publishWidgetClasses() {
  for (const auto& [name, type] : classes()) ScriptHost::the().publish(*type);
}

Class* widgetClass(std::string_view name) {
  const auto& known = classes();
  // Searching adds no entry for an unknown name; the caller gets null and has to check for it.
  auto found = known.find(Name::existing(name));
  return found == known.end() ? nullptr : found->second;
}

}  // namespace qn

/*
 * Edits a talk filter and writes back only what was changed. open() takes two copies of it: names
 * are added to and removed from draft_, while opened_ stays untouched for comparison. The switches
 * live in their check boxes until save() reads them. save() then applies just the differences to
 * filter_, so what other code changed there while the window was open survives.
 */
#include "modules/game_console/filter_window.h"

#include "engine/toolkit/library/list_view.h"

namespace qn::game_console {

namespace {

constexpr const char *kUseIgnoreList = "checkboxUseIgnoreList", *kUseWhiteList = "checkboxUseWhiteList";

// Ties a check box to a switch of the filter, so that open() and save() can loop over the same
// table.
struct Box {
  const char* id;
  bool TalkFilter::*member;
  const char* needed = nullptr;  // the box without which it does nothing
};
constexpr Box kBoxes[] = {{kUseIgnoreList, &TalkFilter::useIgnoreList},
                          {kUseWhiteList, &TalkFilter::useWhiteList},
                          {"checkboxIgnorePrivateMessages", &TalkFilter::privateMessages, kUseIgnoreList},
                          {"checkboxIgnoreYelling", &TalkFilter::yelling, kUseIgnoreList},
                          {"checkboxAllowVIPs", &TalkFilter::allowVIPs, kUseWhiteList}};

}  // namespace

/// A list of names and the ids of its controls.
struct FilterWindow::Column {
  NameList TalkFilter::*names;
  const char *use, *list, *field, *add, *remove;
};

const FilterWindow::Column FilterWindow::kColumns[2] = {
    {&TalkFilter::ignored, kUseIgnoreList, "ignoreList", "ignoreNameEdit", "buttonIgnoreAdd", "buttonIgnoreRemove"},
    {&TalkFilter::whitelisted, kUseWhiteList, "whiteList", "whitelistNameEdit", "buttonWhitelistAdd",
     "buttonWhitelistRemove"}};

void FilterWindow::open() {
  if (window_.get()) return window_.get()->focus();
  draft_ = opened_ = filter_;
  Widget& window = window_.open("communicationwindow", {}, [this] {
    for (const Column& column : kColumns)
      if (window_.get()->find(column.field).hasKeys()) addName(column);
  });
  for (const auto& [id, member, needed] : kBoxes) {
    Widget& box = window.find(id);
    // Done before the connection below is made, so that a filter with useIgnoreList off and
    // yelling on is shown as it is. Ticking yelling later also ticks useIgnoreList, but unticking
    // a box changes no other.
    box.setChecked(draft_.*member);
    if (!needed) continue;
    connect(owner_, box.checkChanged, [&use = window.find(needed)](bool on) {
      if (on) use.setChecked(true);
    });
  }
  for (const Column& column : kColumns) {
    auto& list = window.find<ListView>(column.list);
    Widget& remove = window.find(column.remove);
    connect(owner_, list.selectionChanged, [&list, &remove] { remove.setEnabled(list.selectedIndex().has_value()); });
    // kColumns is static, so the reference to column stays good after open() returns.
    connect(owner_, remove.clicked, [this, &column] { removeName(column); });
    connect(owner_, window.find(column.add).clicked, [this, &column] { addName(column); });
    showNames(column);
  }
  connect(owner_, window.find("buttonSave").clicked, [this] { save(); });
  window.find(kColumns[0].field).focus();
}

void FilterWindow::showNames(const Column& column) {
  window_.get()
      ->find<ListView>(column.list)
      .setItems((draft_.*column.names).names(), std::identity(),
                [](Widget& row, const std::string& name) { row.setText(name); });
}

void FilterWindow::addName(const Column& column) {
  Widget& field = window_.get()->find(column.field);
  NameList& names = draft_.*column.names;
  // If the list refuses the name, the text stays in the field and the column's box keeps its
  // state.
  if (!names.add(std::string(trim(field.text())))) return;
  field.setText({});
  window_.get()->find(column.use).setChecked(true);
  showNames(column);
  window_.get()->find<ListView>(column.list).scrollTo(names.names().size() - 1);
}

void FilterWindow::removeName(const Column& column) {
  const auto* name = window_.get()->find<ListView>(column.list).selected<std::string>();
  if (name && (draft_.*column.names).remove(*name)) showNames(column);
}

void FilterWindow::save() {
  // Has to come before the boxes are read, because addName() may tick the box of its column.
  for (const Column& column : kColumns) addName(column);  // which was typed, but not added
  // Who was ignored from a menu meanwhile stays ignored.
  for (const auto& [id, member, needed] : kBoxes)
    if (const bool on = window_.get()->find(id).isChecked(); on != opened_.*member) filter_.*member = on;
  for (const Column& column : kColumns) {
    const NameList &before = opened_.*column.names, &now = draft_.*column.names;
    // Say the window opened with A and B and now has B and C, while filter_ gained D. A is removed
    // and C added, which leaves B, C and D.
    for (const std::string& name : before.names())
      if (!now.has(name)) (filter_.*column.names).remove(name);
    for (const std::string& name : now.names())
      if (!before.has(name)) (filter_.*column.names).add(name);
  }
  filter_.save();
  close();
}

}  // namespace qn::game_console

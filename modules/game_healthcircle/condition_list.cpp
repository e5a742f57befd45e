/*
 * Fills the list on an options page with a row for each offered condition, and keeps rows and
 * settings in step. A tick by the player goes to ConditionSettings, whose changed signal brings
 * showTicks back to redraw the boxes. Moving a row works the other way round: the widgets move
 * first, and the new order is then read from them. Scripts reach the same methods through type().
 * Until setupHudList has found the page there is no list, and the methods that work on it return
 * early.
 */
#include "modules/game_healthcircle/condition_list.h"

#include "engine/base/translate.h"
#include "engine/script/script_host.h"
#include "engine/toolkit/library/scroll_area.h"
#include "modules/client_options_window/options_window.h"
#include "modules/game_healthcircle/status_icon_bar.h"

namespace qn::game_healthcircle {

namespace {

struct Column {
  Display display;
  const char *master, *tick;
};
constexpr Column kColumns[] = {{Display::Hud, "hudMasterCheckBox", "showInHudCheckBox"},
                               {Display::Bar, "barMasterCheckBox", "showInBarCheckBox"}};
constexpr double kSwitchedOffOpacity = 0.3;

/// The entries of ConditionIcons, the table that scripts have.
List scriptRecords(const std::vector<const Condition*>& conditions) {
  const Value all = ScriptHost::the().global("ConditionIcons");
  const auto records = fromValue<std::vector<Record>>(all);
  List found;
  // The conditions form the outer loop, so the result has their order and not the table's. One
  // without a record is left out.
  for (const Condition* condition : conditions)
    for (const Record& record : records)
      if (record.get("id").asText() == condition->id) found.emplace_back(record);
  return found;
}

}  // namespace

Class& ConditionList::type() {
  using Self = ConditionList;
  static Class c =
      Class::of<Self>("ConditionsHUD", Object::type())
          .nameSpace()
          .property("settings", [](Self& self) { return self.settings_->choices(); })
          .property("listWidget", [](Self& self) { return self.list_.get(); })
          .property("selectedWidget", [](Self& self) { return self.list_ ? self.list_->focusedChild() : nullptr; })
          .operation("loadSettings", [](Self& self) { self.settings_->load(); })
          .operation("saveSettings", [](Self& self) { self.settings_->save(); })
          .operation("getOrderedConditions", [](Self& self) { return scriptRecords(self.settings_->ordered()); })
          .operation("isConditionVisible",
                     [](Self& self, const std::string& id, const std::string& panel) {
                       // An unknown id, or a panel other than "hud" and "bar", counts as not
                       // visible.
                       const Condition* condition = conditionById(id);
                       return condition && (panel == "hud" || panel == "bar") &&
                              self.settings_->isVisible(*condition, panel == "hud" ? Display::Hud : Display::Bar);
                     })
          .operation("changeVisibilityInHud", [](Self& self, const std::string& id,
                                                 bool on) { self.settings_->setTicked(id, Display::Hud, on); })
          .operation("changeVisibilityInBar", [](Self& self, const std::string& id,
                                                 bool on) { self.settings_->setTicked(id, Display::Bar, on); })
          .operation("setupHudList", &Self::setupHudList)
          .operation("moveSelected", &Self::moveSelected)
          .operation("syncOrderFromList", &Self::syncOrderFromList)
          .operation("updateMoveButtons", &Self::updateMoveButtons)
          .operation("updateRowCheckboxesState", &Self::showTicks);
  return c;
}

ConditionList::ConditionList(std::shared_ptr<ConditionSettings> settings) : settings_(std::move(settings)) {
  // This also redraws the boxes after changes that scripts make or that a reload brings.
  connect(this, settings_->changed, [this] { showTicks(); });
}

void ConditionList::destroy() {
  // The member is emptied before the rows go, so a handler that runs meanwhile finds no list and
  // returns.
  if (const Ref<Widget> list = std::exchange(list_, {}).get()) list->destroyChildren();
  Object::destroy();
}

bool ConditionList::setupHudList() {
  auto* window = loaded<OptionsWindow>();
  Widget* page = window ? window->panel(kPage) : nullptr;
  Widget* list = page ? page->descendantById("conditionsList") : nullptr;
  if (!list) return false;
  // Set before connectPage, which connects to the list through this member.
  list_ = list;
  // A page is connected once, however often its rows are rebuilt. With two connections one click
  // on a button would move the row two places.
  if (page_.get() != page) connectPage(*page);
  list->destroyChildren();
  for (const Condition* condition : settings_->ordered()) addRow(*condition);
  // With a first row in focus the move buttons have something to act on. An empty list has no
  // front to ask for.
  if (!list->children().empty()) list->focusChild(list->children().front().get(), FocusReason::Active);
  showTicks();
  updateMoveButtons();
  return true;
}

void ConditionList::connectPage(Widget& page) {
  page_ = &page;
  connect(this, list_->childFocusChanged, [this] { updateMoveButtons(); });
  connect(this, page.find("upButton").clicked, [this] { moveSelected(-1); });
  connect(this, page.find("downButton").clicked, [this] { moveSelected(1); });
  // The master boxes need no check of isShowingTicks_: setOn ignores a value that is already set,
  // so showTicks causes no save through them. The columns may be captured by reference because
  // they are constants that outlive the handlers.
  for (const Column& column : kColumns)
    connect(this, page.find(column.master).checkChanged,
            [this, &column](Widget&, bool on) { settings_->setOn(column.display, on); });
}

void ConditionList::addRow(const Condition& condition) {
  const Ref<Widget> row = Widget::createNeeded("SpecialConditionLabelSettings", list_.get());
  // The id ties the row to its condition: showTicks and syncOrderFromList read it back.
  row->setId(condition.id);
  row->setTooltip(condition.explanation());
  row->find("label").setText(condition.name ? tr(condition.name) : condition.id);
  showPicture(row->find("icon"), condition);
  for (const Column& column : kColumns)
    connect(this, row->find(column.tick).checkChanged, [this, &condition, &column](Widget&, bool on) {
      // setTicked saves even when nothing differs, and it would turn a default into a stored
      // choice. Boxes that showTicks sets must therefore not get this far.
      if (!isShowingTicks_) settings_->setTicked(condition.id, column.display, on);
    });
}

void ConditionList::showTicks() {
  // Setting a box can run handlers that lead back here, so a nested call ends at once.
  if (!list_ || isShowingTicks_) return;
  isShowingTicks_ = true;
  for (const Column& column : kColumns) {
    const bool isOn = settings_->isOn(column.display);
    page_->find(column.master).setChecked(isOn);
    for (const Ref<Widget>& row : list_->children()) {
      const Condition* condition = conditionById(row->id());
      Widget* tick = row->childById(column.tick);
      if (!condition || !tick) continue;
      // The tick is shown even while its display is switched off. The box is then only dimmed and
      // locked, and the choice comes back with the display.
      tick->setChecked(settings_->isTicked(*condition, column.display));
      tick->setEnabled(isOn);
      tick->change(&ComputedStyle::opacity, isOn ? 1 : kSwitchedOffOpacity);
    }
  }
  isShowingTicks_ = false;
}

void ConditionList::updateMoveButtons() {
  if (!list_) return;
  const Widget* row = list_->focusedChild();
  // A focused row means that the list isn't empty, so front and back are asked for only when they
  // exist.
  page_->find("upButton").setEnabled(row && row != list_->children().front().get());
  page_->find("downButton").setEnabled(row && row != list_->children().back().get());
}

void ConditionList::moveSelected(int delta) {
  Widget* row = list_ ? list_->focusedChild() : nullptr;
  if (!row) return;
  // The sum is signed, so the first row moved up gives -1 and is turned away instead of wrapping
  // round to a huge position.
  const auto target = static_cast<std::ptrdiff_t>(list_->childPosition(row)) + delta;
  if (target < 0 || target >= std::ssize(list_->children())) return;
  list_->moveChild(row, static_cast<std::size_t>(target));
  page_->find<ScrollArea>(list_->id()).ensureChildVisible(row);
  // The order is read from the rows, so this must follow the move.
  syncOrderFromList();
  // The row's place has changed though the focus need not have, so the buttons are renewed here.
  updateMoveButtons();
}

void ConditionList::syncOrderFromList() {
  if (!list_) return;
  std::vector<std::string> ids;
  for (const Ref<Widget>& row : list_->children()) ids.push_back(row->id());
  settings_->setOrder(ids);
}

}  // namespace qn::game_healthcircle

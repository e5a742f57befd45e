#include "modules/client_entergame/world_choice.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/toolkit/keyboard.h"

namespace qn::client_entergame {

namespace {

const std::string& nameOf(const Value& world) { return world.record().get("Name").text(); }

std::string factOf(const Record& world, std::string_view key) {
  const Value& value = world.get(key);
  const auto date = [&](const char* pattern) { return formatLocalTime(value.whole(), pattern).value_or(""); };
  if (value.isNone() || value.isNull()) return "";
  if (key == "CreationDate") return date("%b. %Y");
  if (key == "PremiumOnly") return value == Value(1) ? tr("true") : tr("false");
  if (key != "BattlEyeActivationTimestamp") return value.asText();
  return world.get("BattlEyeInitiallyActive") == Value(1) ? tr("initially protected")
                                                          : tr("protected since %s", date("%b.%Y"));
}

}  // namespace

WorldChoice::WorldChoice(Widget& panel, List worlds, std::string recommended)
    : worlds_(std::move(worlds)),
      recommended_(std::move(recommended)),
      list_(&panel.find<ScrollArea>("textListAllWorlds")),
      regions_(&panel.find<ComboBox>("comboBoxWorld")),
      pvpTypes_(&panel.find<ComboBox>("comboBoxPvp")),
      info_(&panel.find("worldInfo")) {
  std::erase_if(worlds_, [](const Value& world) { return nameOf(world).empty(); });
  std::ranges::stable_sort(worlds_, {}, nameOf);
  for (const Value& world : worlds_) addRow(world.record());
  addOptions(*regions_, "Region");
  addOptions(*pvpTypes_, "PvPType");
  filter();

  connect(this, list_->childFocusChanged, [this](Widget* row, Widget*, FocusReason) {
    if (row && row->get("world").isRecord()) showInformation(row->get("world").record());
  });
  keyboard().bindKeyPress(
      this, "Up", [this] { list_->focusPreviousChild(FocusReason::Keyboard); }, panel);
  keyboard().bindKeyPress(
      this, "Down", [this] { list_->focusNextChild(FocusReason::Keyboard); }, panel);
  if (!list_->children().empty()) chooseRow(*list_->children().front());
}

void WorldChoice::addRow(const Record& world) {
  const std::string& name = world.get("Name").text();
  const Ref<Widget> row = Widget::createNeeded("WorldWidget", list_.get());
  row->setId(name);
  row->setField("world", world);
  row->find("details").setText(name);
  connect(this, row->doubleClicked, [this] { return taken(), true; });
  if (equalsIgnoringCase(name, recommended_)) defaultRow_ = row;
}

void WorldChoice::addOptions(ComboBox& box, const char* key) {
  box.addOption(tr("All"));
  for (const Value& world : worlds_)
    if (const std::string& text = world.record().get(key).text(); !text.empty() && !box.isOption(text))
      box.addOption(text);
  connect(this, box.optionChanged, [this] { filter(); });
}

void WorldChoice::filter() {
  int shown = 0;
  for (const Ref<Widget>& row : list_->children()) {
    const Value world = row->get("world");
    const auto passes = [&](const ComboBox& box, const char* key) {
      return box.currentIndex() <= 0 || box.currentOption()->text == world.record().get(key).text();
    };
    row->setVisible(passes(*regions_, "Region") && passes(*pvpTypes_, "PvPType"));
    if (row->isShown()) row->setOn(++shown % 2 == 0);  // the lighter stripe
  }
  const Widget* chosen = list_->focusedChild();
  const auto first = std::ranges::find_if(list_->children(), &Widget::isShown, &Ref<Widget>::operator*);
  if (chosen && !chosen->isShown() && first != list_->children().end()) chooseRow(**first);
}

void WorldChoice::showRecommended() {
  if (!defaultRow_) return;
  if (!defaultRow_->isShown())
    for (const Ref<ComboBox>& box : {regions_, pvpTypes_}) box->setCurrentIndex(0);
  chooseRow(*defaultRow_);
}

void WorldChoice::choose(std::string_view name) {
  const auto& rows = list_->children();
  const auto row =
      std::ranges::find_if(rows, [&](const Ref<Widget>& each) { return equalsIgnoringCase(each->id(), name); });
  if (row != rows.end()) chooseRow(**row);
}

void WorldChoice::chooseRow(Widget& row) {
  list_->focusChild(&row, FocusReason::Keyboard);
  list_->ensureChildVisible(&row);
  showInformation(row.get("world").record());
}

void WorldChoice::showInformation(const Record& world) {
  info_->setText(world.get("Name").text());
  for (const Ref<Widget>& line : info_->children())
    for (const Ref<Widget>& fact : line->children()) fact->setText(factOf(world, fact->id()));
}

std::string WorldChoice::withRegion(const std::string& name) const {
  for (const Value& world : worlds_)
    if (const std::string& region = world.record().get("Region").text();
        equalsIgnoringCase(nameOf(world), name) && !region.empty())
      return name + " (" + region + ")";
  return name;
}

}  // namespace qn::client_entergame

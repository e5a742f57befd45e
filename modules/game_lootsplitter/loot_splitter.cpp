/*
 * Takes the pasted text of a party hunt, has it read and split, and shows who pays whom. The last
 * readable hunt, its members and the terms agreed for them are shared by the main window and the
 * advanced dialog. The dialog writes each edit into the terms at once; closing it brings the main
 * window back and computes the result again. A text from another hunt drops the terms, so the text
 * is processed before the dialog is built from it.
 */
#include "modules/game_lootsplitter/loot_splitter.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "modules/gamelib/amounts.h"

namespace qn {

using namespace game_lootsplitter;

MODULE(game_lootsplitter, LootSplitter, 1890)

namespace {

constexpr Color kMistake{255, 96, 96};

/// None for what is no number.
std::optional<double> costOf(std::string_view text) {
  // Grouped input such as "1,500" is taken as 1500. Infinite and undefined values are refused, as
  // they would spoil every share.
  const auto cost = toNumber(trim(withoutThousands(text)));
  return cost && std::isfinite(*cost) ? cost : std::nullopt;
}

void bringUp(Widget& window) { showOnTop(window); }

}  // namespace

Class& LootSplitter::type() {
  using Self = LootSplitter;
  static Class c =
      Class::of<Self>("LootSplitter", Controller::type())
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("toggle", &Self::toggle)
          .operation("onGenerateButtonClick", &Self::onGenerateButtonClick)
          .operation("processLootMessage", &Self::processLootMessage)
          .operation("copyResultText", &Self::copyResultText)
          .operation("showAdvancedOptions", &Self::showAdvancedOptions)
          .operation("applyChanges", &Self::applyChanges)
          .operation("getAdvancedConfig", &Self::getAdvancedConfig)
          .operation("updateAdvancedConfigs", &Self::updateAdvancedConfigs)
          .operation("addPlayerToList",
                     [](Self& self, const Record& entry) { self.addPlayerToList(entry.get("Name").text()); })
          .property("lootsplitter", [](Self& self) { return &self.mainWindow(); })
          .property("advancedOptions", [](Self& self) { return &self.advancedOptions(); })
          .property("fullResultText", [](Self& self) { return self.fullResultText_; });
  return c;
}

void LootSplitter::onGameEnd() {
  // Comes before the windows are destroyed, since it also closes the advanced dialog, which is not
  // part of ui().
  hide();
  hunters_.clear();
  terms_.clear();
  fullResultText_.reset();
  hunt_.clear();
  destroyUi();
}

// The main window

Widget& LootSplitter::mainWindow() {
  if (hasUi()) return ui();
  Widget& window = loadUi("lootsplitter");
  // Made hidden, so that filling it or asking for it from a script does not bring it up.
  window.hide();
  connect(this, window.find("generateButton").clicked, [this] { onGenerateButtonClick(); });
  connect(this, window.find("copyButton").clicked, [this] { copyResultText(); });
  connect(this, window.find("advancedButton").clicked, [this] { showAdvancedOptions(); });
  connect(this, window.find("closeButton").clicked, [this] { hide(); });
  connect(this, dynamic_cast<WindowWidget&>(window).escapePressed, [this] { hide(); });
  return window;
}

void LootSplitter::show() {
  // The two windows are never up together; hide and showAdvancedOptions keep to that as well.
  if (advanced_) advanced_->destroy();
  bringUp(mainWindow());
  ui().find("huntLogContent").focus();
}

void LootSplitter::hide() {
  if (advanced_) advanced_->destroy();
  if (hasUi()) ui().hide();
}

void LootSplitter::showSplitOf(const std::string& huntText) {
  mainWindow().find("huntLogContent").setText(huntText);
  // Shows the main window and processes the text just set.
  applyChanges();
}

void LootSplitter::onGenerateButtonClick() {
  auto& text = mainWindow().find<TextEdit>("huntLogContent");
  processLootMessage(text.text());
  text.changeActive(true);  // another hunt's text takes its place
}

void LootSplitter::processLootMessage(const std::string& text) {
  std::optional<std::vector<Hunter>> hunters;
  try {
    hunters = readHunters(text);
  } catch (const std::invalid_argument& failure) {
    // A figure that cannot be read ends like a text that is no hunt: hunters stays empty.
    error("{}", failure.what());
  }
  if (!hunters || hunters->empty()) {
    // The old result goes, so that it cannot be copied under a text it does not belong to. The
    // hunters and terms of the last readable hunt stay.
    fullResultText_.reset();
    return mainWindow().find("resultLogContent").setText(tr("This is not the text of a party hunt."));
  }
  hunters_ = std::move(*hunters);
  // What was agreed for one hunt holds while it goes on, and not for the next.
  std::string hunt = text.substr(0, text.find(" to "));
  // A longer text of the same session has the same beginning up to " to ", so the terms survive a
  // new paste. Without " to ", the whole text is the key, and any change in it drops them.
  if (const std::string before = std::exchange(hunt_, std::move(hunt)); before != hunt_) terms_.clear();
  fullResultText_ = splitText(hunters_, terms_);
  // There is no result when all hunters are left out; copying then does nothing.
  mainWindow().find("resultLogContent").setText(fullResultText_.value_or(tr("Nobody takes part.")));
}

void LootSplitter::copyResultText() {
  if (fullResultText_) Window::the().setClipboardText(*fullResultText_);
}

// The advanced options

Widget& LootSplitter::advancedOptions() {
  if (advanced_) return *advanced_.get();
  const CodeOwnerScope own(this);
  Widget& window = needed(openLayoutModal("advanced").get());
  // Set before the rows are added: addPlayerToList calls advancedOptions again and must find this
  // window, or it would open another without end.
  advanced_ = &window;
  window.hide();
  connect(this, window.find("applyButton").clicked, [this] { applyChanges(); });
  auto& dialog = dynamic_cast<WindowWidget&>(window);
  connect(this, dialog.enterPressed, [this] { applyChanges(); });
  // Escape applies as well. The edits are already in terms_, so there is nothing left to cancel.
  connect(this, dialog.escapePressed, [this] { applyChanges(); });
  for (const Hunter& hunter : hunters_) addPlayerToList(hunter.name);
  return window;
}

void LootSplitter::showAdvancedOptions() {
  onGenerateButtonClick();  // the text may be that of another hunt
  // Destroys an open dialog, so that the next line builds one with rows for the present hunters.
  hide();
  bringUp(advancedOptions());
}

void LootSplitter::applyChanges() {
  // Destroys the dialog first; its edits are kept in terms_, from which the result is made.
  show();
  onGenerateButtonClick();
}

void LootSplitter::addPlayerToList(const std::string& name) {
  const CodeOwnerScope own(this);
  const Ref<Widget> row = Widget::createNeeded("PlayerOptionInfo", &advancedOptions().find("playersList"));
  const Ref<Widget> label = &row->find("playerNameLabel"), cost = &row->find("extraCostText");
  Widget& removal = row->find("removePlayer");
  const Terms kept = terms_.contains(name) ? terms_.at(name) : Terms();
  label->setText(name);
  // Set before the handler is connected, so that showing a kept cost does not count as an edit. A
  // cost of 0 leaves the field blank.
  if (kept.extraCost != 0) cost->setText(numberText(kept.extraCost));

  connect(this, cost->textChanged,
          [this, name, usual = cost->looks().color](Widget& field, const std::string& text, const std::string&) {
            const auto amount = costOf(text);
            // Text that is no number counts as 0 and turns the field red; an empty field also
            // counts as 0 but keeps its colour.
            terms_[name].extraCost = amount.value_or(0);
            field.change(&ComputedStyle::color, amount || trim(text).empty() ? usual : kMistake);
          });
  connect(this, removal.checkChanged, [this, name, label, cost](Widget&, bool isRemoved) {
    terms_[name].isRemoved = isRemoved;
    label->setEnabled(!isRemoved);
    cost->setEnabled(!isRemoved);
  });
  // Set after the handler is connected, so that a hunter who was left out before gets his disabled
  // fields at once.
  removal.setChecked(kept.isRemoved);
}

Value LootSplitter::getAdvancedConfig(const std::string& name) const {
  const auto found = terms_.find(name);
  // Nothing for a hunter without terms, rather than a record of zeros.
  if (found == terms_.end()) return {};
  return Record{{"Name", name}, {"ExtraCost", found->second.extraCost}, {"isRemoved", found->second.isRemoved}};
}

void LootSplitter::updateAdvancedConfigs(const Record& entry) {
  Terms& terms = terms_[entry.get("Name").text()];
  // Just the fields that the entry has are changed. The shown result stays until the text is
  // processed again.
  if (entry.has("ExtraCost")) terms.extraCost = costOf(entry.get("ExtraCost").asText()).value_or(0);
  if (entry.has("isRemoved")) terms.isRemoved = entry.get("isRemoved").isTrue();
}

}  // namespace qn

#include "modules/game_lootsplitter/loot_splitter.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn {

using namespace game_lootsplitter;

MODULE(game_lootsplitter, LootSplitter, 1890)

namespace {

double costOf(std::string_view text) {
  const double cost = toNumber(trim(text)).value_or(0);
  return std::isfinite(cost) ? cost : 0;
}

void bringUp(Widget& window) {
  window.show();
  window.raise();
  window.focus();
}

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
  hide();
  hunters_.clear();
  fullResultText_.reset();
}

// The main window

Widget& LootSplitter::mainWindow() {
  if (hasUi()) return ui();
  Widget& window = loadUi("lootsplitter");
  window.hide();
  connect(this, window.find("generateButton").clicked, [this] { onGenerateButtonClick(); });
  connect(this, window.find("copyButton").clicked, [this] { copyResultText(); });
  connect(this, window.find("advancedButton").clicked, [this] { showAdvancedOptions(); });
  connect(this, window.find("closeButton").clicked, [this] { hide(); });
  connect(this, dynamic_cast<WindowWidget&>(window).escapePressed, [this] { hide(); });
  return window;
}

void LootSplitter::show() {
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
  applyChanges();
}

void LootSplitter::onGenerateButtonClick() { processLootMessage(mainWindow().find("huntLogContent").text()); }

void LootSplitter::processLootMessage(const std::string& text) {
  try {
    auto hunters = readHunters(text);
    if (!hunters) return;
    hunters_ = std::move(*hunters);
  } catch (const std::invalid_argument& failure) {
    return error("{}", failure.what());
  }
  const auto result = splitText(hunters_, terms_);
  if (!result) return;
  fullResultText_ = result;
  mainWindow().find("resultLogContent").setText(*result);
}

void LootSplitter::copyResultText() {
  if (fullResultText_) Window::the().setClipboardText(*fullResultText_);
}

// The advanced options

Widget& LootSplitter::advancedOptions() {
  if (advanced_) return *advanced_.get();
  const CodeOwnerScope own(this);
  Widget& window = needed(openLayoutModal("advanced").get());
  advanced_ = &window;
  window.hide();
  connect(this, window.find("applyButton").clicked, [this] { applyChanges(); });
  auto& dialog = dynamic_cast<WindowWidget&>(window);
  connect(this, dialog.enterPressed, [this] { applyChanges(); });
  connect(this, dialog.escapePressed, [this] { applyChanges(); });
  for (const Hunter& hunter : hunters_) addPlayerToList(hunter.name);
  return window;
}

void LootSplitter::showAdvancedOptions() {
  hide();
  bringUp(advancedOptions());
}

void LootSplitter::applyChanges() {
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
  if (kept.extraCost != 0) cost->setText(numberText(kept.extraCost));

  connect(this, cost->textChanged, [this, name](Widget&, const std::string& text, const std::string&) {
    terms_[name].extraCost = costOf(text);
  });
  connect(this, removal.checkChanged, [this, name, label, cost](Widget&, bool isRemoved) {
    terms_[name].isRemoved = isRemoved;
    label->setEnabled(!isRemoved);
    cost->setEnabled(!isRemoved);
  });
  removal.setChecked(kept.isRemoved);
}

Value LootSplitter::getAdvancedConfig(const std::string& name) const {
  const auto found = terms_.find(name);
  if (found == terms_.end()) return {};
  return Record{{"Name", name}, {"ExtraCost", found->second.extraCost}, {"isRemoved", found->second.isRemoved}};
}

void LootSplitter::updateAdvancedConfigs(const Record& entry) {
  Terms& terms = terms_[entry.get("Name").text()];
  if (entry.has("ExtraCost")) terms.extraCost = costOf(entry.get("ExtraCost").asText());
  if (entry.has("isRemoved")) terms.isRemoved = entry.get("isRemoved").isTrue();
}

}  // namespace qn

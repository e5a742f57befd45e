#pragma once

#include "modules/game_lootsplitter/split.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// Tells a party who owes whom how much. Its windows are made when they are first needed. The extra costs, and who is
/// left out, hold for one hunt.
class LootSplitter : public Controller {
  OBJECT(LootSplitter)
 public:
  void show();
  void hide();
  void toggle() { hasUi() && ui().isShown() ? hide() : show(); }
  /// Opens on this text of a party's hunt, with its transfers.
  void showSplitOf(const std::string& huntText);

 protected:
  void onGameEnd() override;

 private:
  Widget& mainWindow();
  Widget& advancedOptions();
  void onGenerateButtonClick();
  void processLootMessage(const std::string& text);
  void copyResultText();
  void showAdvancedOptions();
  void applyChanges();
  void addPlayerToList(const std::string& name);
  Value getAdvancedConfig(const std::string& name) const;
  void updateAdvancedConfigs(const Record& entry);

  Weak<Widget> advanced_;
  std::string hunt_;                                // the last that could be read: its text up to the session's start
  std::vector<game_lootsplitter::Hunter> hunters_;  // who took part in it
  game_lootsplitter::TermsByName terms_;
  std::optional<std::string> fullResultText_;
};

}  // namespace qn

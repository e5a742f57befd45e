#pragma once

#include "modules/game_mainpanel/docked_window.h"
#include "modules/game_prey/slot_view.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The three prey slots: their dialog, and in games without a task board their tracker. The server owns all of it; this
/// shows what it reports and sends the player's choices. The dialog is made when a game first needs it.
class Prey : public Controller {
  OBJECT(Prey)
 public:
  /// Each time it asks the server anew.
  void show();
  void hide();
  void toggle() { hasUi() && ui().isShown() ? hide() : show(); }
  void toggleTracker();

  const std::array<game_prey::PreySlot, game_prey::kSlots>& slots() const { return game_.slots; }
  Signal<"onSlotChange", int> slotChanged;

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;

 private:
  void hearSlots();
  /// For each message that gives a slot another state.
  template <class Message>
  void hearState(game_prey::PreySlot::State state, void (*take)(game_prey::PreySlot&, const Message&));
  void addTracker();

  void buildDialog();
  void connectSlot(int slot);
  Widget& panel(int slot) const;
  void refresh(int slot);
  void refreshPrices();
  game_prey::Purse purse(int slot) const;
  /// Explains a widget, the widget of an id, or the prey of a slot's number.
  void onHover(const Value& target);
  void showMessage(const std::string& title, const std::string& text);

  /// What may cost gold or wildcards.
  void pay(int slot, game_prey::Action action);
  void choose(int slot);
  void rerollList(int slot);
  void spendWildcards(int slot, int count, game_prey::Action action);
  void setOption(int slot, game_prey::Option option, bool on);
  /// Hides the dialog until the question is answered.
  void askFirst(const std::string& title, const std::string& text, std::function<void()> yes);

  struct PerGameState {
    std::array<game_prey::PreySlot, game_prey::kSlots> slots;
    std::uint32_t rerollPrice = 0;
    Weak<Widget> button, infoBox;
    Weak<DockedWindow> tracker;
  };
  PerGameState game_;
};

}  // namespace qn

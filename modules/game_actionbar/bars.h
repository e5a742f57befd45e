#pragma once

#include "modules/game_actionbar/action_bar.h"
#include "modules/game_actionbar/store.h"

namespace qn::event {
struct SpellsChange;
struct HotkeyItems;
struct PassiveData;
}  // namespace qn::event

namespace qn::game_actionbar {

/// The nine bars in the game screen with their three locks. They show the store's current set as the options have it,
/// and follow what the server says during a game.
class Bars : public Object {
 public:
  Bars(Widget& screen, Store& store);
  void destroy() override;
  bool areIn(const Widget& screen) const { return screen_.get() == &screen; }

  /// None for a number or id that does not exist.
  ActionBar* bar(int number) const;
  SlotButton* slot(SlotId id) const;
  const std::shared_ptr<Readiness>& readiness() const { return readiness_; }

  /// Fills the slots, and hears the server as long as `game` lasts.
  void startGame(Object* game);
  /// Nothing of this character stays for the next.
  void endGame();
  // What holds until the next message of its kind is handed in by the module, which may have missed the login.
  void onSpellsChange(const event::SpellsChange& spells);
  void onHotkeyItems(const event::HotkeyItems& named);
  void onPassiveData(const event::PassiveData& passive);

  void fill();
  void fill(SlotId id);
  void updateVisibleWidgets();
  /// For the slots of all bars, and for the sub-slots.
  void forAll(void (SlotButton::*update)());
  /// Those of the open multi-action panel.
  std::vector<Weak<SlotButton>> subSlots;

 private:
  void arrange();
  void arrange(Side side);
  void onOptionChange(const std::string& name);
  void hearServer(Object* game);
  void cooldownStarted(Object* game);

  Ref<Widget> screen_;
  Ref<Store> store_;
  std::shared_ptr<Readiness> readiness_ = std::make_shared<Readiness>();
  std::vector<std::unique_ptr<ActionBar>> bars_;
  bool isInGame_ = false, isChoiceDue_ = false;
};

}  // namespace qn::game_actionbar

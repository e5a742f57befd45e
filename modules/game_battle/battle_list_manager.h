#pragma once

#include <map>

#include "modules/game_battle/battle_list_instance.h"

namespace qn::game_battle {

/// All battle lists: the main one, and the further ones, which are kept from start to start for the character who has
/// opened them. The settings say which there are; other clients of the player add to them.
class BattleListManager : public Object {
 public:
  using Instances = std::map<int, Ref<BattleListInstance>>;

  /// Call once, after a Ref holds it.
  void setUp(MiniWindow& mainWindow);
  /// The lists end and keep their settings.
  void destroy() override;

  const Instances& instances() const { return instances_; }
  BattleListInstance& mainInstance() const { return *instances_.at(BattleListInstance::kMain); }
  BattleButtons& buttons() const { return *buttons_; }

  /// A further list, opened in a column.
  BattleListInstance& createNewInstance();
  /// Ends a further list, and forgets all about it.
  void destroyInstance(int id);

  /// The windows stand as the character left them; those of the last start come back.
  void startGame();
  void endGame();

  /// A window was opened or closed.
  Signal<"onShownChange"> shownChanged;

 private:
  BattleListInstance& adopt(int id, MiniWindow& window);
  BattleListInstance& build(int id);
  void openAnother();
  void followSavedLists();
  static void show(BattleListInstance& instance);

  Ref<BattleButtons> buttons_;
  Instances instances_;
};

}  // namespace qn::game_battle

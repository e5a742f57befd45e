#pragma once

#include <map>

#include "engine/game/creature.h"
#include "engine/view/placement.h"

namespace qn {

/// A piece of clothing or gear that is drawn on a creature together with its outfit, from the sprites of a look type.
class Paperdoll : public Object {
  OBJECT(Paperdoll)
 public:
  int id() const { return id_; }
  int lookType() const { return lookType_; }
  bool canDrawOnUi() const { return settings.isDrawnOnUi; }
  Ref<Paperdoll> copy() const;

  double speed = 1;  // of its animation while the creature stands

  struct Settings {
    bool isDrawnOnUi = true;
    std::string shader;
    int priority = 0;  // of several: the lowest first
    double opacity = 1;
    bool isOnlyAddon = false;  // without the figure that wears the addon
    int addon = 0;             // 1 or 2
    double sizeFactor = 1;
    int head = 0, body = 0, legs = 0, feet = 0;
    bool usesMountPattern = true, showsOnMount = true;
    Placement onFoot{true}, onMount{true};
  };
  Settings settings;
  void reset() { settings = {}; }

  Signal<"onAttach", Paperdoll&, Creature&> attached;
  Signal<"onDetach", Paperdoll&, Creature&> detached;

 private:
  friend class Paperdolls;
  int id_ = 0, lookType_ = 0;
};

/// The paperdolls by their ids, and who wears which.
class Paperdolls : public Object {
  OBJECT(Paperdolls)
 public:
  static Paperdolls& the();
  /// The registered one, to be set up. None when it is refused.
  Ref<Paperdoll> registerPaperdoll(int id, int lookType);
  /// A new one with the registered settings, or none.
  Ref<Paperdoll> paperdollById(int id) const;
  void clear() { dolls_.clear(); }

  /// One of the same id is replaced.
  static void attach(Creature& creature, const Ref<Paperdoll>& doll);
  static bool detach(Creature& creature, int id);
  /// It wears these from now on, and no others; those that it has stay as they are.
  static void dress(Creature& creature, const std::vector<std::uint16_t>& ids);
  static const std::vector<Ref<Paperdoll>>& of(const Creature& creature);
  /// Gives creatures the operations by which scripts dress them, and lets the server do so.
  static void publish();

 private:
  std::map<int, Ref<Paperdoll>> dolls_;
};

}  // namespace qn

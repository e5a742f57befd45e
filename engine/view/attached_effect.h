#pragma once

#include <map>

#include "engine/base/event_loop.h"
#include "engine/things/thing_types.h"
#include "engine/view/figure_cache.h"
#include "engine/view/placement.h"

namespace qn {

/// A visual extra that is fixed to an owner: a creature, an item, a square of the map or another effect. It shows a
/// thing of the game's data or a picture, or nothing itself but the effects that are attached to it.
class AttachedEffect : public Object {
  OBJECT(AttachedEffect)
 public:
  static constexpr int kDefaultPhaseMs = 100;  // where the data have none

  int id() const { return id_; }
  const std::string& name() const { return name_; }

  /// Another one with the same settings.
  Ref<AttachedEffect> copy() const;

  // How it is drawn. Sprite pixels and milliseconds, except where it says so.

  double speed = 1;  // of its animation, as many times as the data say
  bool isDrawnOnUi = true, hidesOwner = false, disablesWalkAnimation = false;
  bool isTransform = false;  // the owner looks like it
  std::string shader;
  double opacity = 1;
  ThingLight light;
  int drawOrder = 0;                // of several: the lowest first
  Oscillation bounce, pulse, fade;  // up; larger; opacity in percent
  int duration = 0, loops = 0;      // ends after that; 0: never
  Size size;                        // 0: its own
  Placement placement;
  /// From one offset to the other within its duration, besides its placement. A missile looks where it flies.
  struct Flight {
    Point from, to;
  };
  std::optional<Flight> flight;
  // Kept for scripts: whatever is attached follows its owner, and stays until it ends or is detached.
  bool followsOwner = false, isPermanent = true;

  const FigureLook& look() const { return look_; }
  const std::string& image() const { return image_; }
  std::int64_t start() const { return start_; }

  Signal<"onAttach", AttachedEffect&, Object&> attached;
  Signal<"onDetach", AttachedEffect&, Object&> detached;  // from its owner before

 private:
  friend class AttachedEffects;
  friend class Attachments;
  int id_ = 0;
  std::string name_, image_;
  FigureLook look_;
  std::int64_t start_ = 0;  // when it was attached
  Ref<Event> end_;
};

/// The effects by their ids, as the client's catalogue registers them before any game data are there.
class AttachedEffects : public Object {
  OBJECT(AttachedEffects)
 public:
  static AttachedEffects& the();
  /// The registered one, to be set up; an earlier one of the id is replaced. None when it is refused.
  Ref<AttachedEffect> registerByThing(int id, const std::string& name, int thingId, ThingCategory category);
  Ref<AttachedEffect> registerByImage(int id, const std::string& name, const std::string& path);
  /// A new one with the registered settings, or none.
  Ref<AttachedEffect> effectById(int id) const;
  /// One that shows a thing and is in no catalogue: a part of another effect. Its id is 0.
  Ref<AttachedEffect> effectOfThing(int thingId, ThingCategory category) const;
  void clear() { effects_.clear(); }

 private:
  std::map<int, Ref<AttachedEffect>> effects_;
};

/// The effects of one owner.
class Attachments : public Object {
 public:
  /// None where nothing was ever attached.
  static const Attachments* find(const Object& owner);
  /// An effect of the same id ends, except among the parts of another effect.
  static void attach(Object& owner, const Ref<AttachedEffect>& effect);
  static bool detach(Object& owner, int id);
  static void clear(Object& owner);
  /// Gives whatever can be an owner the operations attachEffect, detachEffect and their kin.
  static void publish();

  const std::vector<Ref<AttachedEffect>>& effects() const { return effects_; }

 private:
  static void remove(Object& owner, Ref<AttachedEffect> effect);

  std::vector<Ref<AttachedEffect>> effects_;  // by their draw order
};

/// Adds those effects of an owner that lie over it, or under it; its square's corner is at x, y. Gives the milliseconds
/// until they look different.
std::int64_t addAttached(Quads& out, FigureCache& figures, const Object& owner, Direction direction, bool isOnTop,
                         bool isOnUi, float x, float y, std::int64_t now, Color tint);

}  // namespace qn

/*
 * Paints one creature into a widget and repaints itself when its look changes. The creature is
 * either given from outside or made here to wear an outfit; hold() swaps it and listens to its
 * signals. paintContent() picks the step from the clock, collects the quads, chooses the square of
 * them to show and fits it into the widget. It then schedules the next repaint for the moment the
 * picture will differ, which keeps the animation going without a steady timer.
 */
#include "engine/view/creature_view.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/view/map_effects.h"
#include "engine/view/phases.h"
#include "engine/view/scaled_picture.h"

namespace qn {

Class& CreatureView::type() {
  static Class c = Class::of<CreatureView>("UICreature", Widget::type())
                       .property("creature", &CreatureView::creature, &CreatureView::setCreature)
                       .property("outfit", &CreatureView::outfit,
                                 [](CreatureView& view, const std::optional<Outfit>& outfit) {
                                   // No value becomes a default outfit, which setOutfit() is to
                                   // treat as clearing.
                                   view.setOutfit(outfit.value_or(Outfit()));
                                 })
                       .operation("clearOutfit", &CreatureView::clearOutfit)
                       .property("creatureSize", &CreatureView::creatureSize, &CreatureView::setCreatureSize)
                       .property("centered", &CreatureView::isCentered, &CreatureView::setCentered)
                       .property("direction", &CreatureView::direction, &CreatureView::setDirection)
                       .operation("walkInPlace", &CreatureView::walkInPlace)
                       .property("outfitShader", &CreatureView::outfitShader,
                                 [](CreatureView& view, std::optional<std::string> name) {
                                   view.setOutfitShader(name.value_or(""));
                                 });
  return c;
}

const Outfit& CreatureView::outfit() const {
  static const Outfit none;
  return creature_ ? creature_->outfit() : none;
}

void CreatureView::hold(Ref<Creature> creature) {
  // The old connections go first, or the former creature would still cause repaints.
  for (const Ref<Slot>& slot : heard_) slot->disconnect();
  heard_.clear();
  creature_ = std::move(creature);
  if (creature_) {
    heard_.push_back(connect(this, creature_->outfitChanged, [this] { repaint(); }));
    heard_.push_back(connect(this, MapEffects::the().dressed, [this](Object& dressed) {
      // The signal tells of any object that was dressed, not just of this one.
      if (&dressed == creature_.get()) repaint();
    }));
  }
  repaint();
}

void CreatureView::setCreature(Creature* creature) {
  if (creature_ == creature) return;
  // Marks it as somebody else's, so that a later setOutfit() makes a new creature instead of
  // changing the clothes of this one.
  isOwn_ = false;
  hold(creature);
}

void CreatureView::setOutfit(const Outfit& outfit) {
  if (outfit.type == 0 && outfit.auxType == 0) return clearOutfit();
  if (!creature_ || !isOwn_) {
    isOwn_ = true;
    hold(make<Creature>());
  }
  // The creature made here is kept for further outfits; its outfitChanged signal brings the
  // repaint.
  creature_->setOutfit(outfit);
}

void CreatureView::walkInPlace(int ms) { look(step_, std::max(ms, 0)); }

void CreatureView::paintContent(Painter& painter) {
  if (!creature_) return;
  FigureCache& figures = FigureCache::ofInterface();
  // Must come before any figure is looked up, since it may empty the cache.
  figures.refresh();
  const std::int64_t now = clockMillis();
  const ThingType& type = creature_->thingType();
  const ThingFrames& frames = type.frames(step_ > 0);
  // Without a separate walking animation, phase 0 is standing and the others are walking.
  const int first = type.record().walking.value || frames.phases < 2 ? 0 : 1,
            steps = std::max(frames.phases - first, 1);
  CreaturePose pose{direction_, step_ > 0};
  pose.isOnUi = true;
  pose.outfitShader = shader_;
  // With three phases and no separate walking animation, first is 1 and steps is 2. At 250 of 400
  // milliseconds that gives 1 + 250 * 2 / 400 = phase 2.
  if (step_ > 0) pose.phase = first + static_cast<int>(now % step_ * steps / step_);

  Quads picture;
  std::int64_t left = addCreature(picture, figures, *creature_, pose, 0, 0, now);
  if (picture.empty()) return;
  const int across = std::max({frames.width, frames.height, std::uint8_t(1)}) * kSpriteSize;
  // Large figures reach left and up from their square: one two sprites wide starts one sprite
  // before it.
  Rect frame{kSpriteSize - across, kSpriteSize - across, across, across};
  if (isCentered_ || size_ > 0) {
    // Framed by the standing figure alone, so that neither steps nor effects shake the picture.
    Quads standing;
    addCreature(standing, figures, *creature_, {.direction = direction_, .isOnUi = true, .isAlone = true}, 0, 0, 0);
    float l = 1e9f, t = 1e9f, r = -1e9f, b = -1e9f;
    for (const Vertex& vertex : standing.empty() ? picture : standing) {
      l = std::min(l, vertex.x), r = std::max(r, vertex.x);
      t = std::min(t, vertex.y), b = std::max(b, vertex.y);
    }
    // The quads include the transparent margin, which must not count as part of what is seen.
    constexpr float kMargin = marginOf(ThingCategory::Creature);
    l += kMargin, t += kMargin, r -= kMargin, b -= kMargin;
    // As large as before, around what is seen; what stands out of its square is shown whole too.
    const int side = std::max({across, static_cast<int>(r - l), static_cast<int>(b - t)});
    // If l is -10, r is 20 and side is 32, the frame starts at -11 and ends at 21, with the
    // figure's middle in its own.
    frame = {static_cast<int>(std::floor((l + r - side) / 2)), static_cast<int>(std::floor((t + b - side) / 2)), side,
             side};
  }
  Rect room = paddingRect();
  if (size_ > 0) room = {room.center().x - size_ / 2, room.center().y - size_ / 2, size_, size_};
  ScaledPicture{picture, frame}.paint(painter, room);

  // Time to the next step: with 400 milliseconds and two steps, at 250 there are 200 - 50 = 150
  // left. The inner maximum avoids a division by 0 when there are more steps than milliseconds,
  // the outer one a wait of 0.
  if (step_ > 0)
    left = std::min(left, std::max(step_ / steps - now % step_ % std::max(step_ / steps, 1), std::int64_t(1)));
  if (left < CurrentPhase::kForever) {
    // A repaint for another reason may come before the scheduled one; without cancelling, each
    // would start a further chain of events.
    if (nextPhase_) nextPhase_->cancel();
    nextPhase_ = scheduleEvent(
        this, [this] { repaint(); }, left);
  }
}

}  // namespace qn

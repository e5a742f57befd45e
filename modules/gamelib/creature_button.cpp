/*
 * Fills the parts of a creature's list entry and recolours them as the mouse, an attack or
 * following changes its state. Setup stores the creature first and then draws its life and marks
 * from it; later updates read the stored creature again. The three state flags are kept apart from
 * that: a change to one repaints the name, the picture's border and the creature's frame on the
 * map together. Scripts reach the same methods through the class description, and the parts are
 * found by their ids in the layout.
 */
#include "modules/gamelib/creature_button.h"

#include "engine/graphics/image.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/view/creature_icons.h"
#include "engine/view/creature_marks.h"
#include "engine/view/creature_plate.h"
#include "engine/view/creature_view.h"

namespace qn {
namespace {

constexpr Color kIdle{136, 136, 136}, kIdleHovered{255, 255, 255};
constexpr std::size_t kIcons = 3;
constexpr int kBesideMark = 5, kBesidePicture = 2;  // pixels before the name

// Gives scripts the colours that showState uses, as text, so that both stay alike.
Record stateColors() {
  const auto shades = [](Color plain, Color hovered) {
    return Record{{"notHovered", plain.text()}, {"hovered", hovered.text()}};
  };
  return {{"onIdle", shades(kIdle, kIdleHovered)},
          {"onTargeted", shades(CreatureButton::targetColor(), CreatureButton::targetColor(true))},
          {"onFollowed", shades(CreatureButton::followedColor(), CreatureButton::followedColor(true))}};
}

}  // namespace

Class& CreatureButton::type() {
  // Built once, at the first call; the colour function is set on the class and not on each button.
  static Class c = [] {
    Class c = Class::of<CreatureButton>("UICreatureButton", Widget::type())
                  .property("creature", &CreatureButton::creature, &CreatureButton::setCreature)
                  .operation("getCreatureId",
                             [](CreatureButton& button) {
                               return button.creature_ ? Value(button.creature_->creatureId()) : Value();
                             })
                  .operation("setup",
                             [](CreatureButton& button, Creature* creature, Value onlyOutfit) {
                               if (creature) button.setup(*creature, onlyOutfit == Value(true));
                             })
                  .property("isHovered", &CreatureButton::isHovered, &CreatureButton::setHovered)
                  .property("isTarget", &CreatureButton::isTarget, &CreatureButton::setTarget)
                  .property("isFollowed", &CreatureButton::isFollowed, &CreatureButton::setFollowed)
                  .operation("update", &CreatureButton::showState)
                  .operation("setLifeBarPercent", &CreatureButton::showLife)
                  .operation("updateSkull",
                             [](CreatureButton& button, std::optional<Skull> skull) {
                               // A script may pass a skull to show in place of the creature's own;
                               // the creature is not changed, so the next updateMarks shows its
                               // own again.
                               if (button.creature_) button.showSkull(skull.value_or(button.creature_->skull()));
                             })
                  .operation("updateEmblem",
                             [](CreatureButton& button, std::optional<Emblem> emblem) {
                               if (button.creature_) button.showEmblem(emblem.value_or(button.creature_->emblem()));
                             })
                  .operation("updateIcons",
                             [](CreatureButton& button, std::optional<std::vector<CreatureMark>> icons) {
                               if (icons) button.showIcons(*icons);
                             })
                  .operation("resetState", &CreatureButton::resetState);
    c.setField("getCreatureButtonColors", toCallable(stateColors));
    return c;
  }();
  return c;
}

Color CreatureButton::targetColor(bool isHovered) { return isHovered ? Color{255, 136, 136} : Color{255, 0, 0}; }
Color CreatureButton::followedColor(bool isHovered) { return isHovered ? Color{136, 255, 136} : Color{0, 255, 0}; }

void CreatureButton::setCreature(Creature* creature) {
  creature_ = creature;
  setField("creature", toValue(creature));  // or scripts would find the child of that id
}

// The creature must be stored first, as updateLife and updateMarks do nothing without one. Spaces
// in the name become underscores in the id: "Cave Rat" gives "CreatureButton_Cave_Rat", so
// creatures of one name share an id. Hover, target and follow states are left as they were.
void CreatureButton::setup(Creature& creature, bool onlyOutfit) {
  setCreature(&creature);
  setId("CreatureButton_" + replaceAll(creature.name(), " ", "_"));
  find("label").setText(creature.name());
  auto& picture = find<CreatureView>("creature");
  if (onlyOutfit)
    picture.setOutfit(creature.outfit());
  else
    picture.setCreature(&creature);
  updateLife();
  updateMarks();
}

void CreatureButton::updateLife() {
  if (creature_) showLife(creature_->healthPercent());
}

void CreatureButton::showLife(int percent) {
  auto& bar = find<ProgressBar>("lifeBar");
  bar.setPercent(percent);
  bar.change(&ComputedStyle::background, healthColor(percent));
}

// The height from the layout is kept and serves as the width of a shown mark, so a mark that
// shrank to no width can grow back.
void CreatureButton::showMark(const char* id, std::string_view picture) {
  Widget& mark = find(id);
  mark.setSize({picture.empty() ? 0 : mark.size().height, mark.size().height});
  mark.change(&ComputedStyle::image, picture.empty() ? nullptr : Image::load(picture));
}

void CreatureButton::updateMarks() {
  if (!creature_) return;
  showSkull(creature_->skull());
  showEmblem(creature_->emblem());
  showIcons(creature_->icons());
}

void CreatureButton::showSkull(Skull skull) {
  showMark("skull", pictureOf(skull));
  placeName();
}

void CreatureButton::showEmblem(Emblem emblem) {
  showMark("emblem", pictureOf(emblem));
  find("emblem").setMargin(&Borders::left, pictureOf(emblem).empty() ? 0 : kBesideMark);
  placeName();
}

// Reads the images that the marks have now, so it must run after showMark. A mark on either side
// sets the name off by 5 pixels, none by 2.
void CreatureButton::placeName() {
  const bool isMarked = find("skull").looks().image || find("emblem").looks().image;
  find("label").setMargin(&Borders::left, isMarked ? kBesideMark : kBesidePicture);
}

// Does nothing for creatures other than monsters. Icons after the third are dropped, slots without
// an icon are emptied, and slots that the layout lacks are skipped.
void CreatureButton::showIcons(const std::vector<CreatureMark>& icons) {
  if (!creature_ || !creature_->isMonster()) return;
  for (std::size_t i = 0; i < kIcons; ++i) {
    Widget* slot = descendantById("iconsMonsterSlot" + std::to_string(i + 1));
    if (!slot) continue;
    slot->change(&ComputedStyle::image, i < icons.size() ? Image::load(iconStrip(1)) : nullptr);
    // Icons are numbered from 1 and lie side by side in the strip: number 3 starts at twice
    // kStripIcon.
    if (i < icons.size())
      slot->change(&ComputedStyle::imageClip, {(icons[i].icon - 1) * kStripIcon, 0, kStripIcon, kStripIcon});
  }
}

// Being attacked outranks being followed, and both outrank the mouse, which then merely picks the
// lighter shade. Without any of them the map frame is removed and the border gets no width.
void CreatureButton::showState() {
  const bool isLit = isHovered_ || isTarget_ || isFollowed_;
  const Color color = isTarget_     ? targetColor(isHovered_)
                      : isFollowed_ ? followedColor(isHovered_)
                      : isHovered_  ? kIdleHovered
                                    : kIdle;
  find("label").change(&ComputedStyle::color, color);
  if (creature_) CreatureMarks::change(*creature_).frame = isLit ? std::optional(color) : std::nullopt;
  Widget& picture = find("creature");
  const int width = isLit ? 1 : 0;
  picture.change(&ComputedStyle::borderWidth, {width, width, width, width});
  for (Color ComputedStyle::*side : {&ComputedStyle::borderTop, &ComputedStyle::borderRight,
                                     &ComputedStyle::borderBottom, &ComputedStyle::borderLeft})
    picture.change(side, color);
}

// Call this while the creature is still set: showState takes the frame off the stored creature,
// and could not reach it after a change to another.
void CreatureButton::resetState() {
  isHovered_ = isTarget_ = isFollowed_ = false;
  showState();
  for (const char* id : {"skull", "emblem", "iconsMonsterSlot1", "iconsMonsterSlot2", "iconsMonsterSlot3"})
    if (Widget* mark = descendantById(id)) mark->change(&ComputedStyle::image, nullptr);
}

}  // namespace qn

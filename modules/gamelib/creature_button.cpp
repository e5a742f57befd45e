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
constexpr int kIcons = 3;
constexpr int kBesideMark = 5, kBesidePicture = 2;  // pixels before the name

}  // namespace

Class& CreatureButton::type() {
  static Class c = Class::of<CreatureButton>("UICreatureButton", Widget::type())
                       .property("creature", &CreatureButton::creature)
                       .operation("setup",
                                  [](CreatureButton& button, Creature* creature, bool onlyOutfit) {
                                    if (creature) button.setup(*creature, onlyOutfit);
                                  })
                       .property("hovered", &CreatureButton::isHovered, &CreatureButton::setHovered)
                       .property("target", &CreatureButton::isTarget, &CreatureButton::setTarget)
                       .property("followed", &CreatureButton::isFollowed, &CreatureButton::setFollowed)
                       .operation("resetState", &CreatureButton::resetState);
  return c;
}

Color CreatureButton::targetColor(bool isHovered) { return isHovered ? Color{255, 136, 136} : Color{255, 0, 0}; }
Color CreatureButton::followedColor(bool isHovered) { return isHovered ? Color{136, 255, 136} : Color{0, 255, 0}; }

void CreatureButton::setup(Creature& creature, bool onlyOutfit) {
  creature_ = &creature;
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
  if (!creature_) return;
  auto& bar = find<ProgressBar>("lifeBar");
  bar.setPercent(creature_->healthPercent());
  bar.change(&Looks::background, healthColor(creature_->healthPercent()));
}

void CreatureButton::showMark(const char* id, std::string_view picture) {
  Widget& mark = find(id);
  mark.setSize({picture.empty() ? 0 : mark.size().height, mark.size().height});
  mark.change(&Looks::image, picture.empty() ? nullptr : Image::load(picture));
}

void CreatureButton::updateMarks() {
  if (!creature_) return;
  const std::string_view skull = pictureOf(creature_->skull()), emblem = pictureOf(creature_->emblem());
  showMark("skull", skull);
  showMark("emblem", emblem);
  const auto standApart = [](Widget& widget, int left) {
    Borders margin = widget.margin();
    margin.left = left;
    widget.setMargin(margin);
  };
  standApart(find("emblem"), emblem.empty() ? 0 : kBesideMark);
  standApart(find("label"), skull.empty() && emblem.empty() ? kBesidePicture : kBesideMark);

  // A list is kept as it was while there is nothing new to say.
  if (!creature_->isMonster() || creature_->icons().empty()) return;
  for (int i = 0; i < std::min<int>(kIcons, static_cast<int>(creature_->icons().size())); ++i) {
    Widget* slot = descendantById("iconsMonsterSlot" + std::to_string(i + 1));
    if (!slot) continue;
    slot->change(&Looks::image, Image::load(iconStrip(1)));
    slot->change(&Looks::imageClip,
                 {(creature_->icons()[static_cast<std::size_t>(i)].icon - 1) * kStripIcon, 0, kStripIcon, kStripIcon});
  }
}

void CreatureButton::showState() {
  const bool isLit = isHovered_ || isTarget_ || isFollowed_;
  const Color color = isTarget_     ? targetColor(isHovered_)
                      : isFollowed_ ? followedColor(isHovered_)
                      : isHovered_  ? kIdleHovered
                                    : kIdle;
  find("label").change(&Looks::color, color);
  if (creature_) CreatureMarks::change(*creature_).frame = isLit ? std::optional(color) : std::nullopt;
  Widget& picture = find("creature");
  const int width = isLit ? 1 : 0;
  picture.change(&Looks::borderWidth, {width, width, width, width});
  for (Color Looks::*side : {&Looks::borderTop, &Looks::borderRight, &Looks::borderBottom, &Looks::borderLeft})
    picture.change(side, color);
}

void CreatureButton::resetState() {
  isHovered_ = isTarget_ = isFollowed_ = false;
  showState();
  for (const char* id : {"skull", "emblem", "iconsMonsterSlot1", "iconsMonsterSlot2", "iconsMonsterSlot3"})
    if (Widget* mark = descendantById(id)) mark->change(&Looks::image, nullptr);
}

}  // namespace qn

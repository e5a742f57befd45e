// Names, bars and marks over creatures as widgets, which styles and scripts can change. The map view draws them faster
// by itself, so this works only where the distribution asks for it.

#include "engine/base/log.h"
#include "engine/base/ownership.h"
#include "engine/game/world.h"
#include "engine/graphics/painter.h"
#include "engine/modules/application.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/view/creature_icons.h"
#include "engine/view/creature_marks.h"
#include "engine/view/visible_floors.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_creatureinformation {

namespace {

constexpr Color kCovered{96, 96, 96}, kNpcName{102, 204, 255};
constexpr int kDefaultBlink = 500;  // milliseconds
constexpr int kReach = 64;          // squares; no server tells of anybody further away

std::string setting(const char* name) { return Application::the().setting("creatureInformation", name); }

// Null for a creature that has no widget, and for one whose widget was destroyed while its marks
// still hold the reference. Callers skip such creatures.
Widget* widgetOf(const Creature& creature) {
  const CreatureMarks* marks = CreatureMarks::find(creature);
  return marks && marks->information && !marks->information->isDestroyed() ? marks->information.get() : nullptr;
}

std::vector<Creature*> everybody() {
  const LocalPlayer* character = world().character();
  return character ? world().spectatorsInRange(character->position(), true, kReach, kReach) : std::vector<Creature*>();
}

// The roofs depend on the floor the character stands on, so a step of the character can change the
// answer for everybody. Without a character nobody counts as covered.
bool isCovered(const Creature& creature) {
  const LocalPlayer* character = world().character();
  return character && isUnderRoof(world(), creature.position(), highestVisibleFloor(world(), character->position()));
}

/// With the colours of name and bar.
void showHealth(Creature& creature, Widget& widget) {
  // Blue needs full health: at 99 percent an NPC's name takes the health colour like any other.
  // Being covered goes before both.
  const bool isHidden = isCovered(creature), isBlue = creature.isNpc() && creature.healthPercent() == 100 &&
                                                      session().hasFeature(Feature::GameBlueNpcNameColor);
  const Color color = isHidden ? kCovered : healthColor(creature.healthPercent());
  widget.find("name").change(&ComputedStyle::color, isHidden ? kCovered
                                                    : isBlue ? kNpcName
                                                             : nameColor(creature.healthPercent()));
  ProgressBar& bar = widget.find<ProgressBar>("lifeBar");
  bar.change(&ComputedStyle::background, color);
  bar.setPercent(creature.healthPercent());
}

void showName(Creature& creature, Widget& widget) { widget.find("name").setText(creature.name()); }

void showMana(Creature& creature, Widget& widget) {
  // The cast below is valid for the character only, and equip runs this for other creatures too.
  if (!creature.isLocalPlayer()) return;
  const Gauge& mana = static_cast<LocalPlayer&>(creature).values().mana;
  // A maximum of 0 or 1 gives a bar of 1 percent, which also keeps the division away from zero. 45
  // of 180 gives 25.
  widget.find<ProgressBar>("manaBar").setPercent(mana.maximum > 1 ? 100.0 * mana.value / mana.maximum : 1);
}

// The map panel holds the switches, so widgets follow the same ones as the map's own drawing.
// Without a game interface the widget stays as it is.
void showSwitches(Creature& creature, Widget& widget) {
  const auto* screen = loaded<GameInterface>();
  if (!screen) return;
  const MapView& map = screen->mapPanel();
  widget.find("name").setVisible(map.areNamesDrawn());
  widget.find("lifeBar").setVisible(map.areHealthBarsDrawn());
  widget.find("manaBar").setVisible(creature.isLocalPlayer() && map.isManaBarDrawn());
}

void fitToOutfit(Creature& creature, Widget& widget) {
  // The negative margin lifts the widget by the size of the outfit: a real size of 40 gives -40.
  widget.setMargin(&Borders::top, -creature.thingType().frames(false).realSize);
}

/// In the place of the one of its kind; none for an empty path.
Ref<Widget> setIcon(Widget& widget, const char* kind, std::string_view path) {
  Widget& icons = widget.find("icons");
  // The id set below is the kind, so this finds what the last call made, and a kind never has two
  // icons.
  if (Widget* old = icons.childById(kind)) old->destroy();
  const Ref<Widget> icon = path.empty() ? nullptr : Widget::createNeeded("IconInformation", &icons);
  // Decided after the old icon is gone and the new one is in, so the row also hides when its last
  // icon goes.
  icons.setVisible(!icons.children().empty());
  if (!icon) return icon;
  icon->setId(kind);
  icon->change(&ComputedStyle::image, Image::load(path));
  return icon;
}

void showType(Creature& creature, Widget& widget) { setIcon(widget, "type", pictureOf(creature.creatureType())); }
void showNpcIcon(Creature& creature, Widget& widget) { setIcon(widget, "icon", pictureOf(creature.npcIcon())); }
void showSkull(Creature& creature, Widget& widget) { setIcon(widget, "skull", pictureOf(creature.skull())); }
void showEmblem(Creature& creature, Widget& widget) { setIcon(widget, "emblem", pictureOf(creature.emblem())); }

void showShield(Creature& creature, Widget& widget) {
  const Ref<Widget> icon = setIcon(widget, "shield", pictureOf(creature.shield()));
  if (!icon || !isBlinking(creature.shield())) return;
  // It keeps its room, so that the icons below it stand still.
  const auto blink = [&icon = *icon] { icon.change(&ComputedStyle::opacity, 1 - icon.looks().opacity); };
  // Text that is no number, or none, reads as 0 and falls back to the default.
  const int period = std::atoi(setting("shieldBlinkTicks").c_str());
  // The first change comes at once and the timer makes the rest, turning 1 into 0 and back. The
  // timer is tied to the icon because the lambda refers to it and must not run after it.
  blink();
  cycleEvent(icon.get(), blink, period > 0 ? period : kDefaultBlink);
}

/// A bar on a black ground.
class CreatureBar : public ProgressBar {
  OBJECT(CreatureBar)
 protected:
  void paint(Painter& painter) override {
    painter.fill(rect(), {0, 0, 0});
    // At 0 the black ground stands alone.
    if (progress() > 0) ProgressBar::paint(painter);
  }
};

Class& CreatureBar::type() {
  static Class c = Class::of<CreatureBar>("UICreatureBar", ProgressBar::type());
  return c;
}

using Show = void (*)(Creature&, Widget&);

void showOnAll(Show show) {
  for (Creature* creature : everybody())
    if (Widget* widget = widgetOf(*creature)) show(*creature, *widget);
}

}  // namespace

// Gives creatures a widget when they are created, and keeps it up to date with one Show function
// for each signal. The functions are also collected in parts_, so that equip can fill a new widget
// with them. Where the setting is off, onInit returns before it connects anything, and onGameStart
// does nothing either.
class CreatureInformation : public Controller {
  OBJECT(CreatureInformation)

 protected:
  void onInit() override {
    if (setting("byWidgets") != "true") return;
    warning("Creature Information By Widget is enabled. (performance may be depreciated)");
    // Registered before the style is imported, so that the style can name the class.
    addWidgetClass(CreatureBar::type());
    LayoutLoader::the().importStyle("creatureinformation");
    if (auto* screen = loaded<GameInterface>()) screen->mapPanel().setClipping(true);  // no name lies over the panels
    isOn_ = true;
    // equip runs the functions in the order of these calls. A function added here serves both the
    // signal and new widgets.
    showOn(&Creature::nameChanged, showName);
    showOn(&Creature::healthPercentChanged, showHealth);
    showOn(&LocalPlayer::manaChanged, showMana);
    showOn(&Creature::appeared, showSwitches);
    showOn(&Creature::typeChanged, showType);
    showOn(&Creature::npcIconChanged, showNpcIcon);
    showOn(&Creature::skullChanged, showSkull);
    showOn(&Creature::shieldChanged, showShield);
    showOn(&Creature::emblemChanged, showEmblem);
    // Where this is off, fitToOutfit is missing from parts_ too, so new widgets keep the margin of
    // their style.
    if (setting("adjustByCropSize") == "true") showOn(&Creature::outfitChanged, fitToOutfit);
    connectEvery(this, &Creature::created, [this](Creature& creature) { equip(creature); });
    // A step can bring somebody under a roof, and the character's can bring roofs over everybody.
    connectEvery(this, &Creature::positionChanged, [](Creature& creature, const auto& now, const auto&) {
      // Without a new position there is no square to look for a roof over.
      if (!now) return;
      // Everybody is judged against the character's floor, so all widgets are done again, not just
      // the character's.
      if (creature.isLocalPlayer()) return showOnAll(showHealth);
      if (Widget* widget = widgetOf(creature)) showHealth(creature, *widget);
    });

    const auto toggleInformation = [] { showOnAll(showSwitches); };
    setField("toggleInformation", toCallable(toggleInformation));
    // showSwitches asks the map panel and not the option, whose new value is dropped here. The
    // event puts it off until the present change has been dealt with.
    for (const auto option : {&Options::displayNames, &Options::displayHealth, &Options::displayMana})
      followOption(this, option, [this, toggleInformation](bool) { addEvent(this, toggleInformation); });
  }

  /// For those who were there before the module.
  void onGameStart() override {
    if (!isOn_) return;
    // Creatures that already have a widget keep it, as their signals have kept it current.
    for (Creature* creature : everybody())
      if (!widgetOf(*creature)) equip(*creature);
  }

 private:
  // T may be a class derived from Creature, as for manaChanged of LocalPlayer. Further arguments
  // of the signal are dropped, since a Show function reads what it needs from the creature.
  template <class T, FixedText N, class... A>
  void showOn(Signal<N, T&, A...> T::*signal, Show show) {
    connectEvery(this, signal, [show](T& creature, A...) {
      if (Widget* widget = widgetOf(creature)) show(creature, *widget);
    });
    parts_.push_back(show);
  }

  /// A new creature has raised no signals for its initial values.
  void equip(Creature& creature) {
    // created can be raised again for the same creature; the old widget must go, or two would lie
    // over each other.
    if (Widget* old = widgetOf(creature)) old->destroy();
    const Ref<Widget> widget = Widget::createNeeded("CreatureInformation");
    endWith(this, *widget);
    // The functions get the widget directly, because widgetOf does not find it until the marks are
    // set below.
    for (const Show show : parts_) show(creature, *widget);
    CreatureMarks::change(creature).information = widget;
  }

  bool isOn_ = false;
  std::vector<Show> parts_;
};

Class& CreatureInformation::type() {
  static Class c = Class::of<CreatureInformation>("CreatureInformation", Controller::type());
  return c;
}

MODULE(game_creatureinformation, CreatureInformation, 1002)

}  // namespace qn::game_creatureinformation

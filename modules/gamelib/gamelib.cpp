#include "engine/game/container.h"
#include "engine/game/thing.h"
#include "engine/modules/module.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/toolkit/classes.h"
#include "engine/view/creature_marks.h"
#include "engine/view/drag_icon.h"
#include "modules/corelib/login_state.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/creature_button.h"
#include "modules/gamelib/line_view.h"
#include "modules/gamelib/message_modes.h"
#include "modules/gamelib/players.h"
#include "modules/gamelib/published.h"
#include "modules/gamelib/server_key.h"

namespace qn::gamelib {

/// What modules share about the game is in the headers of this folder; scripts get it when this loads.
class Gamelib : public Module {
  OBJECT(Gamelib)
 public:
  void init() override {
    publishVocabulary(ScriptHost::the());
    publishPlayerQueries();
    publishAmounts(ScriptHost::the());
    publishItemWorth(ScriptHost::the());
    publishSessionQueries(ScriptHost::the());
    publishSpells(ScriptHost::the());
    dispatchMessageModes(this);
    if (loginState().currentRsa.empty()) setServerKey(openServersKey());
    for (const std::string& path : Files::the().listFiles(folder()))
      if (path.ends_with(".lua") && !path.ends_with("_test.lua")) ScriptHost::the().runFile(path);
    addWidgetClass(CreatureButton::type());
    addWidgetClass(LineView::type());
    publishDragIcon(ScriptHost::the());
    connectEvery(this, &Creature::iconsChanged, gildName);
    connectEvery(this, &Container::closed, untagItems);
  }

 protected:
  /// The bot's script sets see no global names: they find the game's vocabulary here.
  Value part(Name name) const override {
    for (const char* family : {"SpellInfo", "SpellRunesData", "VocationsClient", "PlayerStates", "Directions",
                               "InventorySlot", "CreatureType", "Shield"})
      if (name.text().starts_with(family)) return ScriptHost::the().global(name.text().c_str());
    return {};
  }

 private:
  /// Its operations are called with ":".
  static void publishDragIcon(ScriptHost& host) {
    host.setGlobal("UIDragIcon",
                   Record{{"display", toCallable([](const Value&, Item& item) { DragIcon::display(item); })},
                          {"hide", toCallable(DragIcon::hide)},
                          {"destroy", toCallable(DragIcon::destroy)}});
  }

  /// An item that a script has found refers to its container, which holds the item: this breaks the cycle.
  static void untagItems(Container& container) {
    for (const auto& item : container.items()) item->setField("container", {});
  }

  /// One of the monsters' modifications shows in their names.
  static void gildName(Creature& creature, int icon, int category, int) {
    constexpr int kModifications = 1, kGolden = 5;
    constexpr const char* kGold = "Text - Gold Outline";
    if (!creature.isMonster()) return;
    const CreatureMarks* marks = CreatureMarks::find(creature);
    if (category == kModifications && icon == kGolden)
      CreatureMarks::change(creature).nameShader = kGold;
    else if (marks && marks->nameShader == kGold)
      CreatureMarks::change(creature).nameShader.clear();
  }
};

MODULE(gamelib, Gamelib)

Class& Gamelib::type() {
  static Class c = Class::of<Gamelib>("Gamelib", Module::type());
  return c;
}

}  // namespace qn::gamelib

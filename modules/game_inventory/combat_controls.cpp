/*
 * Keeps the buttons for fight, chase, secure and PvP mode in step with the session, and stores the
 * modes for each character. Clicks that change a mode send a request; the session's change signals
 * then redraw the buttons and save what is in force. At the start of a game the kept modes are
 * requested again. They are filed under the character's key, which must therefore be set before
 * anything is restored or saved.
 */
#include "modules/game_inventory/combat_controls.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/combat.h"
#include "engine/system/settings.h"
#include "modules/client_options/options.h"
#include "modules/game_walk/key_walking.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_inventory {
namespace {

constexpr const char* kNode = "LastCombatControls";

template <class Mode>
struct Choice {
  Mode mode;
  // The key is what callers pass and the button is a widget id. They differ only for the postures:
  // "stand" selects the button "standPosture".
  std::string_view button, key = button;
};
constexpr Choice<FightMode> kFightModes[] = {
    {FightMode::Offensive, "attack"}, {FightMode::Balanced, "balanced"}, {FightMode::Defensive, "defense"}};
constexpr Choice<ChaseMode> kPostures[] = {{ChaseMode::DontChase, "standPosture", "stand"},
                                           {ChaseMode::ChaseOpponent, "followPosture", "follow"}};
constexpr Choice<PvpMode> kPvpModes[] = {{PvpMode::WhiteDove, "whiteDoveBox"},
                                         {PvpMode::WhiteHand, "whiteHandBox"},
                                         {PvpMode::YellowHand, "yellowHandBox"},
                                         {PvpMode::RedFist, "redFistBox"}};

/// The button of the mode in force is the one that is disabled.
template <class Mode, std::size_t N>
void showChoice(Widget& panel, const Choice<Mode> (&choices)[N], Mode chosen) {
  // An id can occur in both views, so every widget that bears it is updated.
  for (const auto& choice : choices)
    for (Widget* button : panel.descendantsById(choice.button)) button->setEnabled(choice.mode != chosen);
}

/// Asks for the mode that was kept, if it is one.
template <class Request, class Mode, std::size_t N>
void restoreChoice(const Choice<Mode> (&choices)[N], const Value& kept) {
  // Comparing with the listed modes, instead of casting the kept number, means that a missing or
  // unknown value sends no request.
  for (const auto& choice : choices)
    if (kept == Value(static_cast<int>(choice.mode))) session().send(Request{choice.mode});
}

}  // namespace

CombatControls::CombatControls(Object* owner, Widget& panel) : panel_(panel), pvpModes_(make<RadioGroup>()) {
  // This helper may capture by reference because it is used only within the constructor. The inner
  // function outlives it and so holds copies of the button and the action.
  const auto onClick = [&](std::string_view id, auto action) {
    for (Widget* button : inBothViews(id)) connect(owner, button->clicked, [button, action] { action(*button); });
  };
  for (const auto& choice : kFightModes)
    onClick(choice.button, [this, key = choice.key](Widget&) { selectCombat(key); });
  for (const auto& choice : kPostures)
    onClick(choice.button, [this, key = choice.key](Widget&) { selectPosture(key); });
  // On clicks, not on changes: a box that is updated from the server's mode must send no request.
  onClick("pvp", [this](Widget& box) { allowPvp(box.isChecked()); });
  onClick("expert", [this](Widget& box) {
    setExpert(box.isChecked());
    // Nothing stays in force that the player cannot see.
    if (!box.isChecked()) session().send(request::SetPVPMode{PvpMode::WhiteDove});
  });
  for (const auto& choice : kPvpModes) pvpModes_->addWidget(panel.find(choice.button));
  connect(owner, pvpModes_->selectionChanged, [this](RadioGroup&, Widget* box, Widget*) { selectPvpMode(box); });
}

// The group is made by this class and not found in the panel, so it is ended here as well.
CombatControls::~CombatControls() { pvpModes_->destroy(); }

void CombatControls::startGame(Object* game) {
  character_ = characterKey(session().characterName());
  // Read before the signals are connected: a change that came first would make save overwrite the
  // kept modes with those of the session.
  restore();
  const auto follow = [this] {
    showModes();
    save();
  };
  connect(game, session().fightModeChanged, follow);
  connect(game, session().chaseModeChanged, follow);
  connect(game, session().safeFightChanged, follow);
  connect(game, session().pvpModeChanged, follow);
  connect(game, session().attackChanged, [this] { attackedAt_ = clockMillis(); });
  connect(game, session().walkAsked, [this] {
    const auto* keys = loaded<KeyWalking>();
    // With an attack at 5000 ms, a key pressed at 4000 leaves the chase alone, and one pressed at
    // 5000 or later ends it. Without the key walking module there is no time to compare, and each
    // walk ends it.
    if (!keys || keys->pressedAt() >= attackedAt_) endChaseOnWalk();  // a key that he holds since before ends no chase
  });
  // Walking to a chosen place involves no held key, so there is no time to check.
  connect(game, session().autoWalkAsked, [this] { endChaseOnWalk(); });
  showModes();
  for (Widget* box : inBothViews("expert")) box->setVisible(session().hasFeature(Feature::GamePVPMode));
  // A mode other than the white dove opens the expert boxes, so that the player sees what is in
  // force.
  setExpert(panel_.find("expert").isChecked() || session().pvpMode() != PvpMode::WhiteDove);
}

void CombatControls::restore() const {
  Record characters = settings().node(kNode);
  // Only one server takes over what was kept for all: nobody is without protection where he has not allowed it.
  if (const Value older = characters.get(session().characterName()); !characters.has(character_) && !older.isNone()) {
    characters.remove(session().characterName());
    characters.set(character_, older);
    settings().set(kNode, characters);
  }
  // A character without an entry gives values that match no mode, and then nothing is requested.
  const Record kept = characters.get(character_).record();
  restoreChoice<request::SetFightMode>(kFightModes, kept.get("fightMode"));
  restoreChoice<request::SetChaseMode>(kPostures, kept.get("chaseMode"));
  // Secure mode is a flag and has no list to be checked against, so its presence is tested first;
  // otherwise a missing entry would be sent as a choice.
  if (kept.has("safeFight")) session().send(request::SetSafeFight{Config::asFlag(kept.get("safeFight"))});
  restoreChoice<request::SetPVPMode>(kPvpModes, kept.get("pvpMode"));
}

void CombatControls::save() const {
  // Without a local player nothing is written, and the modes kept earlier stay as they are.
  if (!session().localPlayer()) return;
  Record modes{{"fightMode", static_cast<int>(session().fightMode())},
               {"chaseMode", static_cast<int>(session().chaseMode())},
               {"safeFight", session().isSafeFight()}};
  // Left out where the server lacks these modes, so that no meaningless value is stored as the
  // character's choice.
  if (session().hasFeature(Feature::GamePVPMode)) modes.set("pvpMode", static_cast<int>(session().pvpMode()));
  settings().merge(kNode, {{character_, std::move(modes)}});
}

void CombatControls::showModes() {
  showChoice(panel_, kFightModes, session().fightMode());
  showChoice(panel_, kPostures, session().chaseMode());
  // The box stands for allowed PvP, which is the opposite of the session's flag.
  for (Widget* box : inBothViews("pvp")) box->setChecked(!session().isSafeFight());
  for (const auto& choice : kPvpModes)
    if (choice.mode == session().pvpMode()) pvpModes_->selectWidget(&panel_.find(choice.button), true);
}

// Marks the button at once, without waiting for the session's signal. With onlyShow no request
// goes out, and an unknown key changes nothing.
void CombatControls::selectPosture(std::string_view key, bool onlyShow) {
  const auto* choice = std::ranges::find(kPostures, key, &Choice<ChaseMode>::key);
  if (choice == std::end(kPostures)) return;
  showChoice(panel_, kPostures, choice->mode);
  if (!onlyShow) session().send(request::SetChaseMode{choice->mode});
}

void CombatControls::selectCombat(std::string_view key, bool onlyShow) {
  const auto* choice = std::ranges::find(kFightModes, key, &Choice<FightMode>::key);
  if (choice == std::end(kFightModes)) return;
  showChoice(panel_, kFightModes, choice->mode);
  if (!onlyShow) session().send(request::SetFightMode{choice->mode});
}

// The request carries the opposite flag: allowPvp(false) sends safe fight as true and then cancels
// the attack.
void CombatControls::allowPvp(bool on) {
  session().send(request::SetSafeFight{!on});
  if (!on) session().send(request::CancelAttack());
}

void CombatControls::selectPvpMode(const Widget* box) {
  if (!box) return;
  const auto* choice = std::ranges::find(kPvpModes, std::string_view(box->id()), &Choice<PvpMode>::button);
  // A box whose id is not in the list falls back to the white dove.
  session().send(request::SetPVPMode{choice == std::end(kPvpModes) ? PvpMode::WhiteDove : choice->mode});
}

void CombatControls::setExpert(bool on) {
  for (Widget* box : inBothViews("expert")) box->setChecked(on);
  // The boxes are only hidden, so the selection in the group survives until they are shown again.
  for (Widget* box : pvpModes_->widgets()) box->setVisible(on && session().hasFeature(Feature::GamePVPMode));
}

void CombatControls::endChaseOnWalk() {
  // Acts only while a creature is attacked and chased; otherwise each step would send a needless
  // request.
  if (options().autoChaseOverride && session().attackedCreature() && session().chaseMode() == ChaseMode::ChaseOpponent)
    selectPosture("stand");
}

}  // namespace qn::game_inventory

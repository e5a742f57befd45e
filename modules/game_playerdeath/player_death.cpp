/*
 * Opens the death window when the server reports a death, and turns the player's answer into a
 * return to the game or a logout. A death comes in through display, which shows a message, opens
 * the window and schedules a reconnection. If the window is still open when the game phase ends,
 * the death is handed over and display runs again at the next start, so the question is not lost.
 */
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/combat.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_entergame/character_list.h"
#include "modules/client_entergame/enter_game.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/modulelib/handover.h"

namespace qn::game_playerdeath {
namespace {

constexpr int kBeforeReconnection = 2000;  // milliseconds

constexpr const char* kRegularDeath =
    N_("Alas! Brave adventurer, you have met a sad fate.\nBut do not despair, for the gods will bring you back\n"
       "into this world in exchange for a small sacrifice\n\n"
       "Simply click on Ok to resume your journeys!");
constexpr const char* kUnfairDeath =
    N_("Alas! Brave adventurer, you have met a sad fate.\nBut do not despair, for the gods will bring you back\n"
       "into this world in exchange for a small sacrifice\n\n"
       "This death penalty has been reduced by %i%%\nbecause it was an unfair fight.\n\n"
       "Simply click on Ok to resume your journeys!");
constexpr const char* kBlessedDeath =
    N_("Alas! Brave adventurer, you have met a sad fate.\nBut do not despair, for the gods will bring you back"
       " into this world\n\nThis death penalty has been reduced by 100%%\n"
       "because you are blessed with the Adventurer's Blessing\n\n"
       "Simply click on Ok to resume your journeys!");

struct DeathText {
  std::string text;  // in English, perhaps with a placeholder for the reduction of his losses
  Size extra;        // what the window needs for it
};

// A penalty of 100 means the full loss and gets the regular text; 60 gets the unfair one. Kinds
// other than Regular and Blessed give nothing, and the window then keeps the text and size of its
// layout.
std::optional<DeathText> textOf(DeathKind kind, int penalty) {
  if (kind == DeathKind::Blessed) return DeathText{kBlessedDeath, {90, 170}};
  if (kind != DeathKind::Regular) return std::nullopt;
  return penalty == 100 ? DeathText{kRegularDeath, {0, 140}} : DeathText{kUnfairDeath, {0, 185}};
}

}  // namespace

/// Tells the player of his death, and brings him back into the game or to his characters.
class PlayerDeath : public Controller {
  OBJECT(PlayerDeath)
 public:
  void display(DeathKind kind, int penalty) {
    showMessage();
    openWindow(kind, penalty);
    // The entrance can be absent; the window then opens without a reconnection being scheduled.
    if (auto* entrance = loaded<EnterGame>()) entrance->reconnectSoon(kBeforeReconnection);
  }

 protected:
  void onInit() override {
    connect(this, Session::heard<event::Death>(),
            [this](const event::Death& death) { display(death.kind, death.penalty); });
  }
  void onGameStart() override {
    if (const auto death = takeOver<event::Death>()) display(death->kind, death->penalty);
  }
  void onGameEnd() override {
    // hasUi tells whether the question is still unanswered, as both answers destroy the window. A
    // death already answered is not handed over, even if the session still holds it as the latest.
    if (const auto* death = session().latest<event::Death>(); death && hasUi()) handOver(*death);
  }

 private:
  static void showMessage() {
    auto* messages = loaded<TextMessages>();
    // Nothing is displayed while the centre label is in use, so a message in view is not replaced.
    if (messages && !messages->ui().find("middleCenterLabel").isShown()) messages->displayGame(tr("You are dead."));
  }

  void openWindow(DeathKind kind, int penalty) {
    // A second death replaces the window of the first instead of adding another.
    destroyUi();
    auto& window = static_cast<WindowWidget&>(loadUi("deathwindow"));
    if (const auto death = textOf(kind, penalty)) {
      // The number is the part of the loss he is spared: a penalty of 60 makes 40. It is passed
      // along for texts without a placeholder too.
      window.find("labelText").setText(tr(death->text, 100 - penalty));
      window.setSize({fromValue<int>(window.get("baseWidth")) + death->extra.width,
                      fromValue<int>(window.get("baseHeight")) + death->extra.height});
    }
    connect(this, window.find("buttonOk").clicked, [this] { logInAgain(); });
    connect(this, window.enterPressed, [this] { logInAgain(); });
    connect(this, window.find("buttonCancel").clicked, [this] { logOut(); });
    connect(this, window.escapePressed, [this] { logOut(); });
    window.setQuestion(true);
    showOnTop(window);
  }

  void logInAgain() {
    destroyUi();
    if (auto* entrance = loaded<EnterGame>()) entrance->characterList().returnToGame();
  }

  void logOut() {
    destroyUi();
    session().logout();
  }
};

// Scripts reach the module through its own deathController property, and destroyWindows lets them
// close the window without giving an answer.
Class& PlayerDeath::type() {
  static Class c = Class::of<PlayerDeath>("PlayerDeath", Controller::type())
                       .property("deathController", [](PlayerDeath& self) { return &self; })
                       .operation("display", &PlayerDeath::display)
                       .operation("destroyWindows", [](PlayerDeath& self) { self.destroyUi(); });
  return c;
}

MODULE(game_playerdeath, PlayerDeath, 1150)

}  // namespace qn::game_playerdeath

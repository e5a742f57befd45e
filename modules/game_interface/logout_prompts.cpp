/*
 * Puts the questions about logout and exit through the owner, which shows them and runs the chosen
 * action. Both first stop an automatic reconnection. An open logout question is kept in logout_
 * and brought to the front instead of being asked again.
 */
#include "modules/game_interface/logout_prompts.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "modules/client_entergame/enter_game.h"

namespace qn::game_interface {

namespace {
constexpr int kExitAfterMs = 10;  // time for a logout request to be sent

/// Entering again by itself, as after a death, would take the question away.
void cancelReconnection() {
  if (auto* entrance = loaded<EnterGame>()) entrance->cancelReconnection();
}
}  // namespace

void LogoutPrompts::logOut(bool asking) {
  if (!session().isOnline()) return Application::the().exit();
  // This comes before the test of asking, so a call without a question also only raises the open
  // box.
  if (logout_) {
    logout_->raise();
    return logout_->focus();
  }
  // Leaves at once, without touching the reconnection, as there is no question to protect.
  if (!asking) return session().logout();

  cancelReconnection();
  logout_ = &owner_.confirm(tr("Logout"),
                            session().isConnectionSound()
                                ? tr("Are you sure you want to logout?")
                                : tr("Your connection is failing, if you logout now your character will be still "
                                     "online, do you want to force logout?"),
                            [] { session().logout(); });
}

void LogoutPrompts::askToExit() {
  cancelReconnection();
  const auto force = [this] {
    // Requested before forceExit schedules the end, so that the request has the delay to go out.
    session().safeLogout();
    forceExit();
  };
  owner_.ask(
      tr("Exit"),
      tr("If you shut down the program, your character might stay in the game.\nClick on 'Logout' to ensure that your "
         "character leaves the game properly.\nClick on 'Exit' if you want to exit the program without logging out "
         "your "
         "character."),
      {{tr("Force Exit"), force},
       {.text = tr("Logout"), .action = [] { session().logout(); }, .isDefault = true},
       {tr("Cancel")}});
}

void LogoutPrompts::forceExit() {
  session().cancelLogin();
  scheduleEvent(
      &owner_, [] { Application::the().exit(); }, kExitAfterMs);
}

}  // namespace qn::game_interface

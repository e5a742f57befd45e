/*
 * Asks the player before a logout or an exit and carries out the answer. logout_ and exit_ hold
 * the open boxes, so that a second call does not open the same question twice, and closeQuestions
 * removes both. Each way out through the program's end first gives up a login in progress.
 */
#include "modules/game_interface/leaving.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/modules/application.h"

namespace qn::game_interface {

namespace {
constexpr int kExitAfterMs = 10;  // a logout that was just asked for still leaves
}

void Leaving::logOut(bool asking) {
  if (!session().isOnline()) return Application::the().exit();
  // While the question is open, a call that would not ask is ignored as well.
  if (logout_) return;
  // Read once, so that the answer does what the question said even if the connection changes
  // before the player replies.
  const bool isSound = session().isConnectionSound();
  const auto leave = [isSound] { isSound ? session().safeLogout() : session().forceLogout(); };
  if (!asking) return leave();

  const auto yes = [leave](MessageBox& box) {
    box.destroy();
    leave();
  };
  const auto no = [](MessageBox& box) { box.destroy(); };
  logout_ = displayGeneralBox(tr("Logout"),
                              isSound ? tr("Are you sure you want to logout?")
                                      : tr("Your connection is failing, if you logout now your character will be still "
                                           "online, do you want to force logout?"),
                              {{tr("No"), no}, {tr("Yes"), yes}}, yes, no);
}

void Leaving::askToExit() {
  if (exit_) return;
  const auto cancel = [](MessageBox& box) { box.destroy(); };
  const auto logOut = [](MessageBox& box) {
    box.destroy();
    session().safeLogout();
  };
  const auto force = [this] {
    // The logout is requested before the exit is scheduled, which leaves it the short delay to get
    // out.
    session().safeLogout();
    forceExit();
  };
  exit_ = displayGeneralBox(
      tr("Exit"),
      tr("If you shut down the program, your character might stay in the game.\nClick on 'Logout' to ensure that your "
         "character leaves the game properly.\nClick on 'Exit' if you want to exit the program without logging out "
         "your "
         "character."),
      {{tr("Cancel"), cancel}, {tr("Logout"), logOut}, {tr("Force Exit"), force}}, logOut, cancel);
}

void Leaving::forceExit() {
  session().cancelLogin();
  scheduleEvent(
      owner_, [] { Application::the().exit(); }, kExitAfterMs);
}

void Leaving::closeQuestions() {
  // Either question may never have been asked or be closed already, so each pointer is tested.
  for (MessageBox* box : {logout_.get(), exit_.get()})
    if (box) box->destroy();
}

}  // namespace qn::game_interface

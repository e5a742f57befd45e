#include "modules/client_entergame/world_entry.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/system/network_error.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/login_state.h"

namespace qn::client_entergame {

namespace {

// Milliseconds.
constexpr int kBetweenTries = 100;      // to leave the game that still runs
constexpr int kMostTries = 50;          // once the server has heard that he wants to leave it
constexpr int kMostDoublings = 5;       // of the pause before a reconnection, one for each try that has failed
constexpr int kThrownOutAgain = 60000;  // a server that ends two games within this time wants the player out

void cancel(Ref<Event>& event) {
  if (event) std::exchange(event, nullptr)->cancel();
}

template <class T>
void close(Ref<T>& window) {
  if (window) std::exchange(window, nullptr)->destroy();
}

}  // namespace

WorldEntry::WorldEntry(CharacterList& list) : list_(list) {
  connect(this, list.confirmed, [this] { enter(); });
  connect(this, list.returnAsked, [this] { reconnectsByItself() ? reconnect() : enterAgain(); });
  connect(this, list.used, [this] { cancelReconnection(); });
  connect(this, list.hidden, [this] { cancelReconnection(); });
  connect(this, list.showAsked, [this] { showList(); });
  connect(this, list.showAgainAsked, [this] { comeBack(); });
  connect(this, list.cancelWaitAsked, [this] { leaveLine(); });
  connect(this, list.destroyLoadBoxAsked, [this] {
    close(connecting_);
    settled();
  });
  listen();
}

void WorldEntry::listen() {
  Session& game = session();
  connect(this, game.gameStarted, [this] {
    tries_ = 0;
    isRefused_ = hasLoggedOut_ = false;
    whyEnded_.clear();
    cancelReconnection();
    closeBoxes();
  });
  connect(this, game.gameEnded, [this] {
    const bool isExpected = failure_ || nextTry_ || session().isDead() || hasLoggedOut_;
    if (const LocalPlayer* player = session().localPlayer(); player && played_) list_.takeProgress(*played_, *player);
    if (played_) list_.choose(*played_);
    comeBack();
    if (!isExpected) tellOfEnd();
  });
  connect(this, game.loggedOut, [this] { noteLogout(); });
  connect(this, game.connectionFailed, [this](const std::string& description, int code) {
    if (nextTry_ && session().isOnline()) return;  // he leaves anyway, for the character that he has chosen
    fail(tr("Connection Error"), code ? networkErrorText(code, session().isConnecting()) : description);
  });
  connect(this, Session::heard<event::GameLoginError>(), [this](const event::GameLoginError& refused) {
    if (session().isOnline()) return void(whyEnded_ = refused.message);
    isRefused_ = true;
    fail(tr("Login Error"), refused.message);
  });
  connect(this, Session::heard<event::GameUpdateNeeded>(),
          [this] { fail(tr("Update needed"), tr("Enter with your account again to update your client.")); });
  connect(this, Session::heard<event::GameSessionEnd>(), [this] {
    if (session().isOnline()) return;  // the end of a game is told as such
    closeBoxes();
    comeBack();
  });
  connect(this, Session::heard<event::LoginWait>(),
          [this](const event::LoginWait& wait) { waitInLine(wait.message, wait.seconds); });
}

void WorldEntry::destroy() {
  if (connecting_) session().cancelLogin();
  closeBoxes();
  close(failure_);
  close(news_);
  boxes_.closeAll();
  Object::destroy();
}

void WorldEntry::showList() {
  if (!isRunning()) list_.show();
}

void WorldEntry::enter() {
  cancel(reconnection_);
  tries_ = 0;
  endedByServer_ = 0;
  const auto character = list_.chosen();
  if (!character) {
    boxes_.tell(tr("Error"), tr("You must select a character to login!"));
    return;
  }
  list_.hide();
  leaveAndEnter(*character, 1);
}

void WorldEntry::enterAgain() {
  if (!played_) played_ = list_.chosen();  // the modules were reloaded in a game
  if (!played_) return enter();
  cancel(reconnection_);
  list_.hide();
  leaveAndEnter(CharacterEntry(*played_), 1);
}

void WorldEntry::forget() {
  closeBoxes();
  cancel(reconnection_);
  played_.reset();
}

void WorldEntry::leaveAndEnter(const CharacterEntry& character, int tries) {
  cancel(nextTry_);
  if (!session().isOnline()) return connectTo(character);
  const bool isHeard = !session().ping() || session().hasAnswered(leaving_);
  // A server may keep the player in the game, for instance during a fight.
  if (tries < kMostTries)
    nextTry_ = scheduleEvent(
        this, [this, character, next = isHeard ? tries + 1 : 2] { leaveAndEnter(character, next); }, kBetweenTries);
  if (tries > 1 && (isHeard || session().isConnectionSound())) return;
  session().logout();
  leaving_ = session().measurePing();
}

void WorldEntry::clearScreen() {
  cancel(reconnection_);
  close(failure_);
  close(news_);
  list_.hide();
}

void WorldEntry::connectTo(const CharacterEntry& character) {
  clearScreen();
  hasLoggedOut_ = false;  // he wants to be in the game again
  played_ = character;
  list_.choose(character);
  settings().set("last-used-character", character.name);
  settings().set("last-used-world", character.worldName);

  connecting_ = displayCancelBox(tr("Please wait"), tr("Connecting to game server..."));
  connect(this, connecting_->cancelled, [this] {
    connecting_ = nullptr;
    session().cancelLogin();
    list_.show();
  });
  const LoginState& state = loginState();
  session().loginWorld({.account = state.account,
                        .password = state.password,
                        .worldName = character.worldName,
                        .worldHost = character.worldIp,
                        .worldPort = character.worldPort,
                        .characterName = character.name,
                        .authenticatorToken = state.authenticatorToken,
                        .sessionKey = state.sessionKey});
}

void WorldEntry::fail(const std::string& title, const std::string& message) {
  closeBoxes();
  close(failure_);
  failure_ = displayErrorBox(title, message);
  connect(this, failure_->confirmed, [this] {
    failure_ = nullptr;
    comeBack();
  });
  if (tries_ > 0) reconnectSoon();  // nobody may be there to close the box
}

void WorldEntry::comeBack() {
  // Another character may be about to follow.
  if (list_.isEmpty() || nextTry_) return;
  showList();
  reconnectSoon();
}

void WorldEntry::tellOfEnd() {
  std::string news = whyEnded_.empty() ? tr("The server has ended your game.") : whyEnded_;
  const std::int64_t before = std::exchange(endedByServer_, clockMillis());
  // Two clients with the same character would throw each other out for ever.
  if (reconnection_ && before && clockMillis() < before + kThrownOutAgain) {
    cancel(reconnection_);
    news =
        tr("The server has ended your game again.\nThis character may be played elsewhere, so you are not logged in "
           "automatically.");
  }
  news_ = displayInfoBox(tr("Information"), news);
  connect(this, news_->confirmed, [this] {
    news_ = nullptr;
    showList();
  });
}

// The waiting list

void WorldEntry::waitInLine(const std::string& message, int seconds) {
  closeBoxes();
  seconds = std::max(seconds, 1);  // else a full world would be asked without a pause
  line_ = loadLayout("waitinglist");
  line_->find("infoLabel").setText(message);
  showOnTop(*line_);
  connect(this, line_->find("buttonCancel").clicked, [this] { leaveLine(); });
  connect(this, static_cast<WindowWidget&>(*line_).escapePressed, [this] { leaveLine(); });

  const std::int64_t end = clockMillis() + seconds * 1000;
  auto& bar = line_->find<ProgressBar>("progressBar");
  bar.setValue(0, 0, seconds);
  countDown(end, seconds);
  const int step = std::max(static_cast<int>(bar.valueOfPixel() * 1000), 20);
  counting_ = cycleEvent(
      this, [this, end, seconds] { countDown(end, seconds); }, step);
  nextTry_ = scheduleEvent(
      this,
      [this] {
        closeBoxes();
        tries_ = 1;  // nobody may be there to hear of a refusal
        enterAgain();
      },
      seconds * 1000);
}

void WorldEntry::countDown(std::int64_t end, int seconds) {
  const double left = std::max<double>(static_cast<double>(end - clockMillis()), 0) / 1000;
  line_->find<ProgressBar>("progressBar").setValue(seconds - left);
  line_->find("timeLabel").setText(tr("Trying to reconnect in %s seconds.", roundToWhole(left)));
}

void WorldEntry::leaveLine() {
  closeBoxes();
  showList();
}

// Entering again

void WorldEntry::reconnectSoon(int ms) {
  if (!reconnectsByItself() || hasLoggedOut_) return;
  cancel(reconnection_);
  reconnection_ = scheduleEvent(
      this,
      [this] {
        if (!session().isLoggingOut()) reconnect();
      },
      ms << std::min(tries_, kMostDoublings));
}

void WorldEntry::cancelReconnection() { cancel(reconnection_); }

void WorldEntry::reconnect() {
  if (!reconnectsByItself()) return;
  close(failure_);
  ++tries_;
  if (!isRefused_) return enterAgain();
  clearScreen();
  sessionNeeded();
}

void WorldEntry::closeBoxes() {
  settled();
  close(connecting_);
  close(line_);
  cancel(counting_);
  cancel(nextTry_);
}

}  // namespace qn::client_entergame

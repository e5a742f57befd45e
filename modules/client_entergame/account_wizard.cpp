/*
 * Leads a new player from the service's status through the form and the choice of a world to a
 * created account. open asks for the status, and only a good reply builds the window. visit_
 * stands for one opening: it owns the requests and the connections to the window, so ending it
 * silences them all. world_ is the world that will be sent, and it changes only when a choice is
 * confirmed.
 */
#include "modules/client_entergame/account_wizard.h"

#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_entergame/web_reply.h"

namespace qn::client_entergame {

namespace {
constexpr int kFormHeight = 390, kWorldsHeight = 350;
constexpr const char *kForm = "createAccount", *kWorlds = "mainPanelSelectAGameWorldToPlayOn";
}  // namespace

void AccountWizard::destroy() {
  close();
  Object::destroy();
}

void AccountWizard::open() {
  if (window_) {
    showOnTop(*window_);
    answered();
  }
  // A visit without a window is still waiting for its status, so a second call must not ask again.
  if (visit_) return;
  visit_ = make<Object>();
  askAccountService(visit_.get(), "getaccountcreationstatus", {}, [this](const AccountReply& status) {
    if (status && !status->get("errorMessage").isTrue()) {
      build(*status);
      answered();
      return;
    }
    if (status) warnOfReply("getaccountcreationstatus", status->get("errorMessage").asText());
    // close signals answered before failed is signalled, and leaves no visit, so the next open
    // asks anew.
    close();
    failed("");
  });
}

void AccountWizard::close() {
  if (!visit_) return;
  // The visit goes first, because its handlers and replies use the form, the worlds and the window
  // that are destroyed after it.
  std::exchange(visit_, nullptr)->destroy();
  if (form_) std::exchange(form_, nullptr)->destroy();
  if (worlds_) std::exchange(worlds_, nullptr)->destroy();
  if (window_) std::exchange(window_, nullptr)->destroy();
  answered();
}

void AccountWizard::build(const Record& status) {
  window_ = loadLayout<WindowWidget>("/modules/client_entergame/createAccount");
  const auto onClick = [this](const char* id, auto action) {
    connect(visit_.get(), window_->find(id).clicked, action);
  };
  onClick("buttonStartPlaying", [this] { create(); });
  onClick("buttonSuggestName", [this] { suggestName(); });
  onClick("buttonBack", [this] { backAsked(); });
  onClick("buttonChangeWorld", [this] { showWorlds(true); });
  onClick("buttonCancelChangeWorld", [this] { showWorlds(false); });
  onClick("buttonResetGameWorld", [this] { worlds_->showRecommended(); });
  // Only here does the shown world become world_. Cancelling leaves it alone, and showWorlds(true)
  // then selects the old one again.
  onClick("buttonOkChangeWorld", [this] {
    showWorlds(false);
    world_ = worlds_->shownWorld();
    window_->find("worldLabel").setText(worlds_->withRegion(world_));
  });
  // Handed to the handlers as a copy, since they run long after build has returned.
  const auto isForm = [this] { return window_->find(kForm).isShown(); };
  connect(visit_.get(), window_->enterPressed,
          [this, isForm] { press(isForm() ? "buttonStartPlaying" : "buttonOkChangeWorld"); });
  connect(visit_.get(), window_->escapePressed,
          [this, isForm] { press(isForm() ? "buttonBack" : "buttonCancelChangeWorld"); });

  form_ = make<AccountForm>(*window_);
  // Needed before the label is set below, as withRegion is asked of it.
  worlds_ =
      make<WorldChoice>(window_->find(kWorlds), status.get("Worlds").list(), status.get("RecommendedWorld").text());
  connect(visit_.get(), worlds_->taken, [this] { press("buttonOkChangeWorld"); });
  world_ = status.get("RecommendedWorld").text();
  window_->find("worldLabel").setText(worlds_->withRegion(world_));
  window_->find("textEditEmail").focus();
}

// Keys go through the buttons, so Enter and Escape do nothing while the button they stand for is
// disabled.
void AccountWizard::press(const char* button) {
  if (window_ && window_->find(button).isEnabled()) window_->find(button).click();
}

void AccountWizard::showWorlds(bool on) {
  if (!window_) return;
  window_->find(kForm).setVisible(!on);
  window_->find(kWorlds).setVisible(on);
  window_->setHeight(on ? kWorldsHeight : kFormHeight);
  window_->find(on ? "textListAllWorlds" : "test").focus();
  if (on) worlds_->choose(world_);
}

void AccountWizard::create() {
  Record account = form_->content();
  account.set("CharacterWorld", world_);
  form_->setBusy(true);
  // The handler keeps its own copy of the record, so created reports exactly the address and
  // password that were sent.
  askAccountService(visit_.get(), "createaccountandcharacter", account, [this, account](const AccountReply& reply) {
    form_->setBusy(false);
    if (reply && reply->get("Success").isTrue()) {
      // The window stays open here; closing it is left to whoever hears the signal.
      created(account.get("EMail").text(), account.get("Password").text());
      return;
    }
    const std::string reason = reply ? reply->get("errorMessage").text() : "";
    // Without a reply the account service has already logged why.
    if (reply) warnOfReply("createAccountAndCharacter", reason);
    failed(reason);
  });
}

void AccountWizard::suggestName() {
  askAccountService(visit_.get(), "generatecharactername", {}, [this](const AccountReply& reply) {
    // A reply without a name leaves what the player has typed.
    if (reply && reply->get("GeneratedName").isText()) form_->setName(reply->get("GeneratedName").text());
  });
}

}  // namespace qn::client_entergame

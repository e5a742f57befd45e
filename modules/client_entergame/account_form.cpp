/*
 * Checks the fields of the account form while the player types. A change of text goes through
 * check to the account service, and the reply comes back to one of the take methods, which tints
 * the field and sets its mark; the repeated password is compared here without the service. The
 * marks are the only record of what is met: showProgress reads them from the window to decide on
 * the banners and the start button. So whatever changes a mark has to call showProgress
 * afterwards.
 */
#include "modules/client_entergame/account_form.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"

namespace qn::client_entergame {

namespace {

constexpr int kRequestCooldown = 500;  // ms between two checks of one field
constexpr const char *kUnchecked = "#FFFFFF", *kValid = "#76EE00", *kInvalid = "#EC644B";

void tint(Widget& field, const char* color) { field.change(&ComputedStyle::color, fromValue<Color>(color)); }

Widget& markOf(const Widget& window, const char* panel) { return window.find(panel).find("icons"); }

}  // namespace

// window_ is declared before the fields in the class and so is set first; field() searches through
// it.
AccountForm::AccountForm(Widget& window)
    : window_(&window),
      email_(field("textEditEmail", "panelEmail")),
      password_(field("textEditPassword", "panelPassword")),
      repeat_(field("textEditRepeatPassword", "panelRepeatPassword")),
      name_(field("textEditCharacter", "panelCharacterName")),
      sex_(make<RadioGroup>()) {
  // The password's tip is the whole list of requirements instead of a line of text. It is replaced
  // before listen, so no handler sees the other one.
  password_.tip = &window.find("passwordRequirements");
  for (const char* id : {"Male", "Female"}) sex_->addWidget(window.find(id));
  // One choice is made from the start, because content() uses the selected widget without asking
  // whether there is one.
  sex_->selectWidget(sex_->firstWidget());
  listen();
  showProgress();
}

void AccountForm::destroy() {
  sex_->destroy();
  Object::destroy();
}

AccountForm::Field AccountForm::field(const char* id, const char* panel) const {
  return {&window_->find("test").find<TextEdit>(id), &markOf(*window_, panel),
          &window_->find("testToolstips").find(id)};
}

void AccountForm::listen() {
  connect(this, email_.edit->textChanged, [this] {
    check(email_, {"checkemail", "Email", &AccountForm::takeEmailReply});
  });
  connect(this, password_.edit->textChanged, [this] { onPasswordChange(); });
  connect(this, repeat_.edit->textChanged, [this] { onRepeatChange(); });
  connect(this, name_.edit->textChanged, [this] { onNameChange(); });
  // The handlers keep the pointer itself, not the loop variable, and it points to a member, so it
  // stays good as long as the form.
  for (const Field* each : {&email_, &password_, &repeat_, &name_})
    connect(this, each->edit->focusChanged, [this, each](bool on, FocusReason) { showTip(*each, on); });
  connect(this, window_->find("checkboxPrivacy").checkChanged, [this](bool on) {
    markOf(*window_, "panelCheckBox").setEnabled(on);
    showProgress();
  });
}

// Only the e-mail is trimmed; blanks in a password belong to it. The sex is the chosen widget's id
// in lower case, so "Male" is sent as "male".
Record AccountForm::content() const {
  return {{"EMail", std::string(trim(email_.edit->text()))},
          {"Password", password_.edit->text()},
          {"CharacterName", name_.edit->text()},
          {"CharacterSex", toLower(sex_->selectedWidget()->id())}};
}

void AccountForm::setName(const std::string& name) {
  // A suggested name can arrive while the account is being created, and must not change the form
  // then.
  if (isBusy_) return;
  name_.edit->setText(name);
  name_.edit->moveCursorToEnd();
}

void AccountForm::setBusy(bool on) {
  isBusy_ = on;
  for (const Field* each : {&email_, &password_, &repeat_, &name_}) each->edit->setEnabled(!on);
  window_->find("buttonBack").setEnabled(!on);
  // The start button is not simply switched back on: after a failed creation the marks decide
  // again.
  showProgress();
}

// Typing

void AccountForm::onPasswordChange() {
  check(password_, {"checkpassword", "Password1", &AccountForm::takePasswordReply});
  const std::string& password = password_.edit->text();
  showRequirements();
  // An empty password is not sent, so no reply would reset the rows of the list.
  if (password.empty())
    for (Widget* mark : password_.tip->descendantsById("icons")) mark->setEnabled(false);
  if (repeat_.edit->text().empty()) return;
  // The repetition is judged here too, since a change of the first password can make or break the
  // match.
  const bool isSame = password == repeat_.edit->text();
  tint(*repeat_.edit, isSame ? kValid : kInvalid);
  repeat_.mark->setEnabled(isSame);
  if (isSame) repeat_.tip->hide();
  showProgress();
}

void AccountForm::onRepeatChange() {
  if (password_.edit->text().empty() || repeat_.edit->text().empty()) {
    tint(*repeat_.edit, kUnchecked);
    return setRequirementState(repeat_, false);
  }
  const bool isSame = password_.edit->text() == repeat_.edit->text();
  tint(*repeat_.edit, isSame ? kValid : kInvalid);
  setRequirementState(repeat_, isSame, tr("The two passwords do not match!"));
}

void AccountForm::onNameChange() {
  std::string name = withoutAccents(name_.edit->text());
  // Leaves only blanks and the letters a to z in both cases, so "Ann3" becomes "Ann".
  std::erase_if(name, [](char c) { return c != ' ' && (c < 'a' || c > 'z') && (c < 'A' || c > 'Z'); });
  // No check is started for the uncleaned name. Writing the cleaned one back changes the text, and
  // that change brings its own check.
  if (name != name_.edit->text()) return setName(name);
  check(name_, {"checkcharactername", "CharacterName", &AccountForm::takeNameReply});
}

void AccountForm::showTip(const Field& field, bool hasFocus) {
  // The password is told apart by its address, as its list follows other rules than the one-line
  // tips.
  if (&field == &password_) return showRequirements();
  if (field.edit->text().empty()) return;
  field.tip->setVisible(hasFocus && !field.mark->isEnabled() && !field.tip->text().empty());
}

/// While he writes the password, and afterwards until it is accepted.
void AccountForm::showRequirements() {
  const bool isOpen = password_.edit->isFocused() || !password_.mark->isEnabled();
  password_.tip->setVisible(isOpen && !password_.edit->text().empty());
}

// Checks

void AccountForm::check(Field& field, const Check& check) {
  tint(*field.edit, kUnchecked);
  if (field.pending) field.pending->cancel();
  const std::string text = field.edit->text();
  if (text.empty()) return setRequirementState(field, false);

  // check is copied because the caller's is a temporary, while field is a member and can be held
  // by reference. Both the timer and the request are bound to this form.
  const auto send = [this, &field, check, text] {
    field.lastRequestTime = clockMillis();
    askAccountService(this, check.type, {{check.name, text}}, [this, &field, check, text](const AccountReply& reply) {
      // The player may have typed on since; a reply about an older text must not mark the new one.
      if (field.edit->text() != text) return;
      reply ? (this->*check.take)(*reply) : tint(*field.edit, kInvalid);
    });
  };
  if (field.lastRequestTime != 0 && clockMillis() - field.lastRequestTime < kRequestCooldown)
    field.pending = scheduleEvent(this, send, kRequestCooldown);
  else
    send();
}

void AccountForm::takeEmailReply(const Record& reply) {
  tint(*email_.edit, reply.get("errorCode").isTrue() ? kInvalid : kValid);
  // The colour follows errorCode, but the mark, and with it the start button, follows IsValid.
  setRequirementState(email_, reply.get("IsValid").isTrue(), reply.get("errorMessage").text());
}

void AccountForm::takeNameReply(const Record& reply) {
  const bool isAvailable = reply.get("IsAvailable").isTrue();
  tint(*name_.edit, isAvailable ? kValid : kInvalid);
  setRequirementState(name_, isAvailable, reply.get("errorMessage").text());
}

void AccountForm::takePasswordReply(const Record& reply) {
  tint(*password_.edit, reply.get("PasswordValid").isTrue() ? kValid : kInvalid);
  const Value& requirements = reply.get("PasswordRequirements");
  // Without a list of requirements the marks stay as they were.
  if (!requirements.isRecord()) return;
  bool areAllMet = true;
  for (const auto& [name, isMet] : requirements.record()) {
    // The service's names for the requirements are the ids of the rows. One without a row is not
    // shown but still counts for areAllMet.
    if (Widget* row = password_.tip->childById(name)) row->find("icons").setEnabled(isMet.isTrue());
    areAllMet = areAllMet && isMet.isTrue();
  }
  password_.mark->setEnabled(areAllMet);
  showRequirements();
  showProgress();
}

// Marks

void AccountForm::setRequirementState(const Field& field, bool isMet, const std::string& tip) {
  field.mark->setEnabled(isMet);
  field.tip->setText(tip);
  // The text stays in the tip when it is hidden, so showTip can bring it back when the field gets
  // the focus.
  field.tip->setVisible(!isMet && !tip.empty());
  showProgress();
}

void AccountForm::showProgress() {
  const auto isComplete = [this](const char* group) {
    // Every widget called "icons" in the group counts, so a mark added to the layout under that id
    // becomes a condition for the start button.
    return std::ranges::all_of(window_->find(group).descendantsById("icons"), &Widget::isEnabled);
  };
  const bool hasAccount = isComplete("createYourAccount"), hasCharacter = isComplete("createYourCharacter");
  window_->find("accountdatainvalid").setEnabled(hasAccount);
  window_->find("bannercharacterdatainvalid").setEnabled(hasCharacter);
  window_->find("banneralldatainvalid").setEnabled(hasAccount && hasCharacter);
  window_->find("buttonStartPlaying").setEnabled(hasAccount && hasCharacter && !isBusy_);
}

}  // namespace qn::client_entergame

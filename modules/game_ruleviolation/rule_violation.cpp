/*
 * Lets a game master fill in a report and send it. Ctrl+U, the menu of a creature and the
 * console's menu of a speaker all lead to show, which builds the window when there is none. The
 * latest GmActions message decides who has access and which reasons are listed; the selected
 * reason decides the actions, and report reads both selections. speaker_ ties a quoted statement
 * to the name field, and the handlers set in build keep the two in step.
 */
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/dialogs.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_menu.h"

namespace qn::game_ruleviolation {

namespace {

/// From reason 1 on.
constexpr const char* kReasons[] = {
    N_("1a) Offensive Name"),
    N_("1b) Invalid Name Format"),
    N_("1c) Unsuitable Name"),
    N_("1d) Name Inciting Rule Violation"),
    N_("2a) Offensive Statement"),
    N_("2b) Spamming"),
    N_("2c) Illegal Advertising"),
    N_("2d) Off-Topic Public Statement"),
    N_("2e) Non-English Public Statement"),
    N_("2f) Inciting Rule Violation"),
    N_("3a) Bug Abuse"),
    N_("3b) Game Weakness Abuse"),
    N_("3c) Using Unofficial Software to Play"),
    N_("3d) Hacking"),
    N_("3e) Multi-Clienting"),
    N_("3f) Account Trading or Sharing"),
    N_("4a) Threatening Gamemaster"),
    N_("4b) Pretending to Have Influence on Rule Enforcement"),
    N_("4c) False Report to Gamemaster"),
    N_("Destructive Behaviour"),
    N_("Excessive Unjustified Player Killing"),
};
/// From action 0 on.
constexpr const char* kActions[] = {
    N_("Notation"),
    N_("Name Report"),
    N_("Banishment"),
    N_("Name Report + Banishment"),
    N_("Banishment + Final Warning"),
    N_("Name Report + Banishment + Final Warning"),
    N_("Statement Report"),
};
// The index of "Statement Report" in kActions, so it has to move with the table. Only this action
// requires a statement.
constexpr std::uint8_t kStatementReport = 6;

// Reasons count from 1 and the table from 0, so reason 1 reads kReasons[0]. Reason 0 and those
// above 21 are shown by their number.
std::string reasonText(std::size_t reason) {
  return reason >= 1 && reason <= std::size(kReasons) ? tr(kReasons[reason - 1]) : tr("Reason %d", reason);
}

}  // namespace

/// The window in which a game master reports a player. The server names the reasons to those who may.
class RuleViolation : public Controller {
  OBJECT(RuleViolation)
 public:
  bool hasWindowAccess() const {
    // The session is asked first, so a message still at hand while offline gives no access.
    const auto* given = session().isOnline() ? session().latest<event::GmActions>() : nullptr;
    return given && !given->actions.empty();
  }

  /// What is not given stays as it is written, but nobody is reported with another's words.
  void show(const std::optional<std::string>& target, const std::optional<std::string>& statement) {
    if (!hasWindowAccess()) return;
    if (!hasUi()) build();
    Widget &name = ui().find("nameText"), &words = ui().find("statementText");
    // The form is about somebody else. In an open window only the statement goes and the comment
    // being written stays; a hidden one is cleared entirely. "bob " in the field and "Bob" as the
    // target count as the same player.
    if (target && !name.text().empty() && !names(name, *target)) ui().isShown() ? words.setText("") : clearForm();
    // The name goes in before the statement. Its handler may empty a statement quoted from another
    // speaker, which would hit the new words if they were already there, and speaker_ is read from
    // this field below.
    if (target) name.setText(*target);
    if (statement) {
      words.setText(*statement);
      speaker_ = statement->empty() ? "" : name.text();
    }
    ui().show();
    ui().find("commentText").focus();
  }

  // Also empties the form, unlike the cancel button and Escape, which just hide the window.
  void hide() {
    if (hasUi()) ui().hide();
    clearForm();
  }

  void clearForm() {
    if (!hasUi()) return;
    // Emptying the statement also resets speaker_, through the handler set in build. The selected
    // reason and action are not touched.
    for (const char* id : {"nameText", "commentText", "statementText"}) ui().find(id).setText("");
    ui().find("ipBanCheckBox").setChecked(false);
  }

  void loadReasons() {
    // Whoever loses access loses the window too, with all that is written in it.
    if (!hasWindowAccess()) return destroyUi();
    // Nothing to fill yet; build calls this again once the window exists.
    if (!hasUi()) return;
    // A copy, since it is sorted and then moved into the list, while the session keeps its
    // message.
    std::vector<event::GmAction> reasons = session().latest<event::GmActions>()->actions;
    std::ranges::sort(reasons, {}, &event::GmAction::reason);
    reasonList().setItems(std::move(reasons), &event::GmAction::reason,
                          [](Widget& row, const event::GmAction& each) { row.setText(reasonText(each.reason)); });
    // The new message may allow other actions for the same reason.
    showActions();
  }

  void report() {
    const auto* reason = reasonList().selected<event::GmAction>();
    const auto* action = actionList().selected<std::uint8_t>();
    const std::string &statement = ui().find("statementText").text(), &comment = ui().find("commentText").text();
    const std::string name(trim(ui().find("nameText").text()));
    // Only the first lack is told, and the window stays open with its contents. The order matters:
    // a missing action is caught before *action is read.
    const std::string lack = !reason                                            ? tr("You must select a reason.")
                             : !action                                          ? tr("You must select an action.")
                             : *action == kStatementReport && statement.empty() ? tr("No statement has been selected.")
                             : comment.empty()                                  ? tr("You must enter a comment.")
                             : name.empty()                                     ? tr("You must enter a name.")
                                                                                : "";
    if (!lack.empty()) return void(tell(tr("Error"), lack));
    // Sent before hide, which empties the fields that statement and comment may still refer to.
    session().send(request::ReportRuleViolation{name, reason->reason, *action, comment, statement, 0,
                                                ui().find("ipBanCheckBox").isChecked()});
    hide();
  }

 protected:
  void onInit() override {
    bindKeyDown("Ctrl+U", [this] { show({}, {}); });
    // The message may come while the window is open, so the lists are filled again each time.
    connect(this, Session::heard<event::GmActions>(), [this] { loadReasons(); });
    if (auto* screen = loaded<GameInterface>())
      screen->thingMenu().supply(this, MenuEntry::RuleViolation,
                                 {.chosen = [this](const MenuThings& things) { show(things.creature->name(), {}); },
                                  .holds = [this](const MenuThings&) { return hasWindowAccess(); }});
    if (auto* console = loaded<Console>())
      console->speakerActions.add(
          this, "ruleViolation", 0,
          {tr("Rule Violation"), [this] { return hasWindowAccess(); },
           [this](const std::string& speaker, const std::string& statement) { show(speaker, statement); }});
  }
  // A draft lasts no longer than the game in which it was written.
  void onGameEnd() override { destroyUi(); }

 private:
  ListView& reasonList() const { return ui().find<ListView>("reasonList"); }
  ListView& actionList() const { return ui().find<ListView>("actionList"); }

  // Trims the field as report does before sending, so spaces around a name do not make it another
  // player.
  static bool names(const Widget& field, std::string_view player) {
    return equalsIgnoringCase(trim(field.text()), player);
  }

  std::string speaker_;  // whose words the statement quotes, also when edited; empty for the reporter's own

  void build() {
    destroyUi();
    auto& window = dynamic_cast<WindowWidget&>(loadUi("ruleviolation"));
    connect(this, window.find("okButton").clicked, [this] { report(); });
    connect(this, window.find("cancelButton").clicked, [&window] { window.hide(); });  // with what is written
    connect(this, window.enterPressed, [this] { report(); });
    connect(this, window.escapePressed, [&window] { window.hide(); });
    connect(this, reasonList().selectionChanged, [this] { showActions(); });
    // Also runs while the user types: as soon as the name is no longer the quoted speaker's, the
    // quotation is dropped. The reporter's own words stay, since speaker_ is empty for them.
    connect(this, window.find("nameText").textChanged, [this](Widget& name, std::string, std::string) {
      if (!speaker_.empty() && !names(name, speaker_)) ui().find("statementText").setText("");
    });
    // With the quotation gone, words written next are the reporter's own and survive a change of
    // name.
    connect(this, window.find("statementText").textChanged, [this](Widget&, const std::string& now, std::string) {
      if (now.empty()) speaker_.clear();
    });
    // Comes last, as it fills the lists of the finished window. show has checked the access
    // before, so this does not destroy what was just built.
    loadReasons();
  }

  void showActions() {
    const auto* reason = reasonList().selected<event::GmAction>();
    std::vector<std::uint8_t> actions;
    // Bit n of the flags allows action n: flags of 5, binary 101, offer "Notation" and
    // "Banishment". Without a selected reason the list is empty.
    for (std::uint8_t action = 0; reason && action < std::size(kActions); ++action)
      if (reason->flags >> action & 1) actions.push_back(action);
    // An action chosen for the previous reason must not carry over to this one, so it has to be
    // chosen anew.
    actionList().select({});
    actionList().setItems(std::move(actions), std::identity(),
                          [](Widget& row, std::uint8_t action) { row.setText(tr(kActions[action])); });
  }
};

Class& RuleViolation::type() {
  static Class c = Class::of<RuleViolation>("RuleViolation", Controller::type())
                       .operation("hasWindowAccess", &RuleViolation::hasWindowAccess)
                       .operation("show", &RuleViolation::show)
                       .operation("hide", &RuleViolation::hide)
                       .operation("report", &RuleViolation::report)
                       .operation("clearForm", &RuleViolation::clearForm)
                       .operation("loadReasons", &RuleViolation::loadReasons);
  return c;
}

MODULE(game_ruleviolation, RuleViolation, 1160)

}  // namespace qn::game_ruleviolation

#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_modaldialog/dialog_rules.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/handover.h"

namespace qn::game_modaldialog {

namespace {

constexpr int kLeastWidth = 380, kLeastNewerWidth = 245, kMostWidth = 600, kBetweenButtons = 8, kBesideChoice = 32;
constexpr int kAround = 20, kLeastHeight = 60;  // free above and below the window; of a message that scrolls
constexpr int kFewestRows = 4, kMostRows = 10, kRowHeight = 20;
constexpr int kShowAfterMs = 222;  // once its parts have their heights
constexpr std::uint8_t kNoChoice = 0xFF;
constexpr int kKeyOrderChange = 970;

/// A row has room for one line.
void fillChoice(Widget& row, const event::Choice& choice) { row.setText(replaceAll(choice.text, "\n", " ")); }

}  // namespace

/// A question of the server: a message, buttons, and perhaps a list to choose from. A newer one takes its place.
class ModalDialog : public Controller {
  OBJECT(ModalDialog)
 protected:
  void onInit() override {
    connect(this, Session::heard<event::ModalDialog>(), [this](const event::ModalDialog& dialog) { build(dialog); });
  }
  void onGameStart() override {
    if (const auto unanswered = takeOver<event::ModalDialog>(); unanswered && !hasUi()) build(*unanswered);
  }
  void onGameEnd() override {
    if (const auto* asked = session().latest<event::ModalDialog>(); asked && hasUi()) handOver(*asked);
    close();
  }
  void onTerminate() override { onGameEnd(); }  // for one that has come with the login

 private:
  ListView& choices() const { return ui().find<ListView>("choiceList"); }

  /// The server gives a question another id each time it asks.
  static Value withoutId(event::ModalDialog dialog) {
    dialog.id = 0;
    return toValue(dialog);
  }

  void build(const event::ModalDialog& dialog) {
    const bool isOpen = hasUi() && withoutId(dialog) == withoutId(asked_);
    asked_ = dialog;
    if (isOpen) {  // the player has asked for it twice, and may have chosen something already
      return;
    }
    KeyButtons named{dialog.enterButton, dialog.escapeButton};
    if ((session().protocolVersion() > kKeyOrderChange) != (session().clientVersion() > kKeyOrderChange))
      std::swap(named.enter, named.escape);
    keys_ = resolveModalButtons(dialog.buttons, named);

    auto& window = dynamic_cast<WindowWidget&>(loadHtml("modaldialog.html"));
    window.setQuestion(true);
    window.setText(dialog.title);
    showForeignHtml(dialog.message, window.find("messageLabel"));
    const int needed = std::max({addButtons(dialog.buttons), addChoices(dialog.choices), window.textSize().width});
    const int least = session().hasFeature(Feature::GameEnterGameShowAppearance) ? kLeastNewerWidth : kLeastWidth;
    window.setWidth(std::clamp(needed + window.padding().left + window.padding().right, least, kMostWidth));

    connect(this, window.enterPressed, [this] { answer(keys_.enter); });
    connect(this, window.escapePressed, [this] { answer(keys_.escape); });
    bindKeyPress(
        "Up", [this] { return step(-1); }, &window);
    bindKeyPress(
        "Down", [this] { return step(1); }, &window);
    scheduleNamed(
        "lazyHeightHtml", [this] { show(); }, kShowAfterMs);
  }

  /// Gives the width that they need, as the next one does.
  int addChoices(const std::vector<event::Choice>& offered) {
    ListView& list = choices();
    list.setVisible(!offered.empty());
    list.setFocusable(false);  // the window has the keys
    list.setHeight(std::clamp<int>(offered.size(), kFewestRows, kMostRows) * kRowHeight + list.padding().top +
                   list.padding().bottom);
    list.setItems(offered, &event::Choice::id, fillChoice);
    connect(this, list.activated, [this] { answer(keys_.enter); });
    int width = 0;
    for (const event::Choice& choice : offered)
      width = std::max(width, TextLayout(choice.text, list.looks().usedFont()).size().width + kBesideChoice);
    return width;
  }

  int addButtons(const std::vector<event::Choice>& buttons) {
    int width = 0;
    for (const event::Choice& described : buttons) {
      const Ref<Widget> button =
          createWidgetFromHtml("<button class='modal-button'></button>", ui().find("buttonsPanel"));
      button->setText(described.text);
      button->setFocusable(false);
      connect(this, button->clicked, [this, id = described.id] { answer(id); });
      width += std::max(button->textSize().width + 24, 64) + kBetweenButtons;
    }
    return width;
  }

  void show() {
    ui().show();
    // What is longer than the screen scrolls, and the buttons stay in sight.
    Widget& message = ui().find("messageLabel");
    const int around = ui().height() - message.height() + kAround;
    message.setMaximumSize({message.maximumSize().width, std::max(root().height() - around, kLeastHeight)});
    if (choices().count() > 0) choices().select(0);
    showOnTop(ui());
  }

  bool step(int rows) {
    const auto count = static_cast<int>(choices().count());
    if (count == 0) return false;
    choices().select((static_cast<int>(choices().selectedIndex().value_or(0)) + rows + count) % count);
    return true;
  }

  void answer(std::uint8_t button) {
    const auto* choice = choices().selected<event::Choice>();
    session().send(request::AnswerModalDialog{asked_.id, button, choice ? choice->id : kNoChoice});
    close();
  }

  void close() {
    cancelNamed("lazyHeightHtml");
    destroyUi();
  }

  event::ModalDialog asked_;
  KeyButtons keys_;
};

Class& ModalDialog::type() {
  static Class c = Class::of<ModalDialog>("ModalDialog", Controller::type());
  return c;
}

MODULE(game_modaldialog, ModalDialog, 1140)

}  // namespace qn::game_modaldialog

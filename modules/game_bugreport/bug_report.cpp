/*
 * Lets the player write a bug report in a window and sends it to the server. A key or a script
 * opens the window, the send button leads to doReport, and the text is kept as a draft by
 * character name until a send succeeds. Cancel, Escape and the end of the game close the window.
 */
#include "engine/protocol/messages/dialogs.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_textedit/drafts.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_textmessage/text_messages.h"

#include "engine/base/translation_marker.h"

namespace qn::game_bugreport {

/// Sends the server what the player writes about a bug.
class BugReport : public Controller {
  OBJECT(BugReport)
 public:
  void show() {
    if (!session().isOnline()) return;
    destroyUi();
    auto& window = dynamic_cast<WindowWidget&>(loadUi("bugreport"));
    Widget& send = window.find("sendButton");
    connect(this, send.clicked, [this] { doReport(); });
    connect(this, window.find("cancelButton").clicked, [this] { destroyUi(); });
    connect(this, window.escapePressed, [this] { destroyUi(); });
    auto& edit = window.find<TextEdit>("bugTextEdit");
    // The draft is attached before the cursor is moved and the text checked, so that both work on
    // a restored text.
    drafts_.keep(edit, session().characterName());
    edit.moveCursorToEnd();
    edit.focus();
    const auto check = [&send, &edit] { send.setEnabled(!trim(edit.text()).empty()); };
    connect(this, edit.textChanged, check);
    // textChanged tells of later edits; this sets the button for the text at the start.
    check();
  }

  void doReport() {
    const std::string text = ui().find("bugTextEdit").text();
    if (trim(text).empty()) return;
    const bool isSent = session().send(request::ReportBug{text});
    destroyUi();
    // The window is closed by now, but the draft stays, so the player does not lose the report.
    if (!isSent) return;
    drafts_.drop(session().characterName());
    if (auto* messages = loaded<TextMessages>()) messages->displayGame(tr("Bug report sent."));
  }

 protected:
  void onInit() override {
    auto* screen = loaded<GameInterface>();
    if (!screen) throw std::runtime_error("there is no game screen");
    keybind().add(
        this,
        {.category = "Dialogs", .name = N_("Open Bugreport"), .primary = "Ctrl+Z", .widget = &screen->rootPanel()},
        [this] { show(); });
  }
  void onGameEnd() override { destroyUi(); }

 private:
  Drafts drafts_{this};  // a report that was not sent is there again when the window opens
};

Class& BugReport::type() {
  static Class c = Class::of<BugReport>("BugReport", Controller::type())
                       .operation("show", &BugReport::show)
                       .operation("doReport", &BugReport::doReport);
  return c;
}

MODULE(game_bugreport, BugReport, 1170)

}  // namespace qn::game_bugreport

#include "engine/protocol/messages/dialogs.h"
#include "engine/toolkit/library/window_widget.h"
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
    connect(this, window.find("sendButton").clicked, [this] { doReport(); });
    connect(this, window.find("cancelButton").clicked, [this] { destroyUi(); });
    connect(this, window.escapePressed, [this] { destroyUi(); });
    window.find("bugTextEdit").focus();
  }

  void doReport() {
    const bool isSent = session().send(request::ReportBug{ui().find("bugTextEdit").text()});
    destroyUi();
    if (auto* messages = loaded<TextMessages>(); messages && isSent) messages->displayGame(tr("Bug report sent."));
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
};

Class& BugReport::type() {
  static Class c = Class::of<BugReport>("BugReport", Controller::type())
                       .operation("show", &BugReport::show)
                       .operation("doReport", &BugReport::doReport);
  return c;
}

MODULE(game_bugreport, BugReport, 1170)

}  // namespace qn::game_bugreport

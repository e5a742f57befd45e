#include <variant>
#include "engine/protocol/messages/dialogs.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "engine/view/item_view.h"
#include "modules/client_textedit/drafts.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/handover.h"

namespace qn::game_textwindow {

namespace {

constexpr int kLongestList = 8192;

using Document = std::variant<event::GameEditText, event::GameEditList>;
/// A window that a change of language has interrupted.
struct Draft {
  Document document;
  std::string typed;
};

std::string descriptionOf(const event::GameEditText& text, bool isWritable) {
  std::string description = tr("You read the following");
  if (!text.writer.empty()) {
    description += tr(", written by \n%s\n", text.writer);
    if (!text.time.empty()) description += tr("on %s.\n", text.time);
  } else {
    description += text.time.empty() ? ".\n" : tr(", written on \n%s.\n", text.time);
  }
  if (isWritable) return description + tr("You can enter new text.");
  return text.text.empty() ? description + tr("It is empty.") : description;
}

}  // namespace

/// What is written in books and letters, and the lists of doors. Several may be open.
class TextWindows : public Controller {
  OBJECT(TextWindows)
 public:
  void destroyWindows() {
    for (const Opened& opened : std::exchange(windows_, {}))
      if (opened.window) opened.window->destroy();
  }

 protected:
  void onInit() override {
    if (!LayoutLoader::the().importStyle("textwindow")) throw std::runtime_error(Widget::failure());
    connect(this, Session::heard<event::GameEditText>(), [this](const event::GameEditText& text) { show(text); });
    connect(this, Session::heard<event::GameEditList>(), [this](const event::GameEditList& list) { show(list); });
  }
  void onGameStart() override {
    for (const Draft& draft : takeOver<std::vector<Draft>>().value_or(std::vector<Draft>()))
      show(draft.document).find("text").setText(draft.typed);
  }
  void onGameEnd() override {
    std::vector<Draft> drafts;
    for (const auto& [window, document] : windows_)
      if (const Widget* edit = window ? window->descendantById("text") : nullptr)
        drafts.push_back({document, edit->text()});
    handOver(std::move(drafts));
    destroyWindows();
  }
  void onTerminate() override { onGameEnd(); }  // for one that has come with the login

 private:
  using Send = std::function<void(const std::string&)>;
  struct Opened {
    Weak<Widget> window;
    Document document;
  };

  Widget& show(const Document& document) {
    const Ref<Widget> window = std::visit([this](const auto& message) { return windowFor(message); }, document);
    std::erase_if(windows_, [](const Opened& each) { return !each.window; });
    windows_.push_back({window, document});
    return *window;
  }

  Ref<Widget> windowFor(const event::GameEditText& text) {
    const bool isWritable = text.text.size() < text.maxLength;
    const Send send = [id = text.id](const std::string& edited) {
      session().send(request::SendEditedText{id, edited});
    };
    const auto window = open(isWritable ? tr("Edit Text") : tr("Show Text"), descriptionOf(text, isWritable), text.text,
                             text.maxLength, isWritable ? send : Send(), std::to_string(text.itemId));
    window->find<ItemView>("textItem").setItemId(text.itemId);
    return window;
  }

  Ref<Widget> windowFor(const event::GameEditList& list) {
    const auto window = open(
        tr("Edit List"), tr("Enter one name per line."), list.text, kLongestList,
        [id = list.id, door = list.doorId](const std::string& edited) {
          session().send(request::SendEditedList{id, door, edited});
        },
        "door " + std::to_string(list.doorId));
    window->find("textItem").hide();
    window->find("description").setMargin(&Borders::left, 0);
    return window;
  }

  /// Without a way to send it, the text can only be read. `place` is where it stands.
  Ref<WindowWidget> open(const std::string& title, const std::string& description, const std::string& text, int longest,
                         const Send& send, const std::string& place) {
    const auto window = openModal<WindowWidget>("TextWindow");
    if (!window) throw std::runtime_error(Widget::failure());
    window->setText(title);
    window->find("description").setText(description);

    auto& edit = window->find<TextEdit>("text");
    edit.setText(text);
    edit.setMaximumLength(longest);
    edit.setEditable(bool(send));
    edit.setCursorVisible(bool(send));
    edit.focus();

    const std::string draft = session().characterName() + '\n' + place + '\n' + text;
    const auto close = [window = Weak<Widget>(window.get())] {
      if (window) window->destroy();
    };
    // A text that nobody has changed is not sent: it may have been written anew meanwhile.
    const auto accept = [this, send, close, text, draft, field = Weak<TextEdit>(&edit)] {
      if (send && field && field->text() != text) send(field->text());
      drafts_.drop(draft);
      close();
    };
    const auto cancelled = [this, window = window.get(), draft, accept, close] {
      drafts_.settle(*window, draft, accept, close);
    };
    Widget &ok = window->find("okButton"), &cancel = window->find("cancelButton");
    connect(this, window->escapePressed, cancelled);
    connect(this, cancel.clicked, cancelled);
    connect(this, ok.clicked, accept);
    if (send) {
      drafts_.keep(edit, draft);
      edit.moveCursorToEnd();
    } else {
      edit.setPassedKeys({"Enter"});
      connect(this, window->enterPressed, close);
      cancel.hide();
      ok.anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
      ok.setMargin(&Borders::right, 0);
    }
    return window;
  }

  std::vector<Opened> windows_;
  Drafts drafts_{this};
};

Class& TextWindows::type() {
  static Class c = Class::of<TextWindows>("TextWindows", Controller::type())
                       .operation("destroyWindows", &TextWindows::destroyWindows);
  return c;
}

MODULE(game_textwindow, TextWindows, 1150)

}  // namespace qn::game_textwindow

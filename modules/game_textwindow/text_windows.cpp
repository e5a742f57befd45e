/*
 * Opens a window for each text or door list that the server sends, and sends back what the player
 * has changed. A document arrives in receive, which reuses a window that fits or has show build
 * one; windows_ ties each window to its latest document, from which send takes the ids for the
 * answer. Typed text is also kept as a draft under a key, and sent_ remembers the key of the last
 * one sent until its fate is known. When the game ends, open windows are handed over as documents
 * with their typed text, and onGameStart builds them again.
 */
#include <variant>

#include "engine/protocol/messages/dialogs.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "engine/view/item_view.h"
#include "modules/client_textedit/drafts.h"
#include "modules/gamelib/character_file.h"
#include "modules/gamelib/message_modes.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/handover.h"
#include "modules/modulelib/server_requests.h"

namespace qn::game_textwindow {

namespace {

// A list has this limit, while a text brings its own.
constexpr int kLongestList = 8192;

using Document = std::variant<event::GameEditText, event::GameEditList>;
/// A window that a change of language has interrupted.
struct Draft {
  Document document;
  std::string typed;
};

/// The server gives a text another id each time it is opened.
Value withoutId(Document document) {
  // Works on a copy, so the caller's document keeps its id.
  return std::visit([](auto& text) { return text.id = 0, toValue(text); }, document);
}

request::SendEditedText answerTo(const event::GameEditText& text, const std::string& edited) {
  return {text.id, edited};
}
// The overloads let send pick the right answer by the type of the document; a list also needs its
// door.
request::SendEditedList answerTo(const event::GameEditList& list, const std::string& edited) {
  return {list.id, list.doorId, edited};
}

std::string descriptionOf(const event::GameEditText& text, bool isWritable) {
  std::string description = tr("You read the following");
  if (!text.writer.empty()) {
    description += tr(", written by \n%s\n", text.writer);
    if (!text.time.empty()) description += tr("on %s.\n", text.time);
  } else {
    // With neither writer nor time the sentence just ends: "You read the following."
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
    // The list is emptied before the first window goes, so whatever runs during the destruction
    // finds no half-cleared list.
    for (const Opened& opened : std::exchange(windows_, {}))
      if (opened.window) opened.window->destroy();
  }

 protected:
  void onInit() override {
    // Must come before any document is received, since open builds its window from this style.
    if (!LayoutLoader::the().importStyle("textwindow")) throw std::runtime_error(Widget::failure());
    connect(this, Session::heard<event::GameEditText>(), [this](const event::GameEditText& text) { receive(text); });
    connect(this, Session::heard<event::GameEditList>(), [this](const event::GameEditList& list) { receive(list); });
    registerMessageMode(this, MessageMode::Failure, [this](MessageMode, const std::string&) {
      // Forgetting the key keeps the draft: all later drops go by sent_.
      if (!requests_.isRead()) sent_.clear();  // it was refused
    });
  }
  void onGameStart() override {
    // The window is built from the document first, then the typed text replaces the original. So
    // the original stays what OK compares with, and text typed before the interruption still
    // counts as a change.
    for (const Draft& draft : takeOver<std::vector<Draft>>().value_or(std::vector<Draft>()))
      show(draft.document).find("text").setText(draft.typed);
  }
  void onGameEnd() override {
    std::vector<Draft> drafts;
    // The typed text has to be read before destroyWindows. Entries whose window has been closed
    // are skipped.
    for (const auto& [window, document] : windows_)
      if (const Widget* edit = window ? window->descendantById("text") : nullptr)
        drafts.push_back({document, edit->text()});
    handOver(std::move(drafts));
    drafts_.drop(std::exchange(sent_, {}));  // the server can no longer refuse it
    destroyWindows();
  }
  void onTerminate() override { onGameEnd(); }  // for one that has come with the login

 private:
  struct Opened {
    Weak<Widget> window;
    Document document;
  };

  /// Whether the window may as well stand for this answer. A door is known by its number; of letters that look alike,
  /// one in which he has written stays the one that he has opened.
  static bool isFor(const Opened& opened, const Document& document) {
    // The id is left out of the comparison, as it differs at each opening.
    if (!opened.window || withoutId(opened.document) != withoutId(document)) return false;
    const auto* text = std::get_if<event::GameEditText>(&document);
    // A list matches whatever has been typed into it; a text only while its field still shows what
    // the server sent.
    return !text || opened.window->find("text").text() == text->text;
  }

  void receive(const Document& document) {
    const auto open = std::ranges::find_if(windows_, [&](const Opened& each) { return isFor(each, document); });
    if (open == windows_.end()) return void(show(document));
    // The window must take over the new document, or its answer would go out with the old id.
    open->document = document;
    showOnTop(*open->window.get());
  }

  void send(const Widget& window, const std::string& edited) {
    // The document is looked up at the time of sending, because receive may have replaced it since
    // the window was opened.
    const auto opened = std::ranges::find(windows_, &window, [](const Opened& each) { return each.window.get(); });
    if (opened != windows_.end())
      std::visit([&](const auto& document) { requests_.send(answerTo(document, edited)); }, opened->document);
  }

  Widget& show(const Document& document) {
    const Ref<Widget> window = std::visit([this](const auto& message) { return windowFor(message); }, document);
    // Closed windows leave their entries behind; they are cleared out here, whenever a new one is
    // added.
    std::erase_if(windows_, [](const Opened& each) { return !each.window; });
    windows_.push_back({window, document});
    return *window;
  }

  Ref<Widget> windowFor(const event::GameEditText& text) {
    // A text that fills its limit can only be read: 10 characters of 10 are shown, 9 of 10 can be
    // edited. A limit of 0 makes even an empty text read-only.
    const bool isWritable = text.text.size() < text.maxLength;
    const auto window = open(isWritable ? tr("Edit Text") : tr("Show Text"), descriptionOf(text, isWritable), text.text,
                             text.maxLength, isWritable, std::to_string(text.itemId));
    window->find<ItemView>("textItem").setItemId(text.itemId);
    return window;
  }

  Ref<Widget> windowFor(const event::GameEditList& list) {
    // The word before the number keeps the drafts of door 5 apart from those of item 5.
    const auto window = open(tr("Edit List"), tr("Enter one name per line."), list.text, kLongestList, true,
                             "door " + std::to_string(list.doorId));
    window->find("textItem").hide();
    // The description moves into the room of the hidden item.
    window->find("description").setMargin(&Borders::left, 0);
    return window;
  }

  /// `place` is where the text stands.
  Ref<WindowWidget> open(const std::string& title, const std::string& description, const std::string& text, int longest,
                         bool isWritable, const std::string& place) {
    const auto window = openModal<WindowWidget>("TextWindow");
    if (!window) throw std::runtime_error(Widget::failure());
    window->setText(title);
    window->find("description").setText(description);

    auto& edit = window->find<TextEdit>("text");
    edit.setText(text);
    edit.setMaximumLength(longest);
    edit.setEditable(isWritable);
    edit.setCursorVisible(isWritable);
    showOnTop(*window, &edit);

    // The original text is part of the key, so a draft is not offered for a text that has since
    // become another.
    const std::string draft =
        drafts_.unusedKey(characterKey(session().characterName()) + '\n' + place + '\n' + text, sent_);
    const auto close = [window = Weak<Widget>(window.get())] {
      if (window) window->destroy();
    };
    // A text that nobody has changed is not sent: it may have been written anew meanwhile.
    const auto accept = [this, close, text, draft, window = Weak<Widget>(window.get()), field = Weak<TextEdit>(&edit)] {
      if (window && field && field->text() != text) {
        send(*window.get(), field->text());
        // Only the last one sent is remembered: sending A and then B drops the draft of A and
        // leaves B waiting.
        drafts_.drop(std::exchange(sent_, draft));
      }
      close();
    };
    // The plain pointer will do, as the window's own signals and its button's call this. Both ways
    // out, sending and mere closing, are passed on.
    const auto cancelled = [this, window = window.get(), draft, accept, close] {
      drafts_.settle(*window, draft, accept, close);
    };
    Widget &ok = window->find("okButton"), &cancel = window->find("cancelButton");
    connect(this, window->escapePressed, cancelled);
    connect(this, cancel.clicked, cancelled);
    connect(this, ok.clicked, accept);
    if (isWritable) {
      // The same key is about to be used again. The drop must come before keep, or it would take
      // the new draft with it.
      if (sent_ == draft) drafts_.drop(std::exchange(sent_, {}));
      drafts_.keep(edit, draft);
      edit.moveCursorToEnd();
      // Comes after the cursor is moved, which may have scrolled to the end.
      edit.setScrollOffset({});  // he reads before he writes
    } else {
      // The field lets Enter through to the window, which closes on it.
      edit.setPassedKeys({"Enter"});
      connect(this, window->enterPressed, close);
      cancel.hide();
      // With Cancel hidden, OK takes the place at the right edge.
      ok.anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
      ok.setMargin(&Borders::right, 0);
    }
    return window;
  }

  // An entry may outlast its window; the weak pointer is null then.
  std::vector<Opened> windows_;
  Drafts drafts_{this, "/settings/letters.json"};
  ServerRequests requests_;
  std::string sent_;  // the draft of the text that was sent last: it stays, since the server may refuse that
};

Class& TextWindows::type() {
  static Class c = Class::of<TextWindows>("TextWindows", Controller::type())
                       .operation("destroyWindows", &TextWindows::destroyWindows);
  return c;
}

MODULE(game_textwindow, TextWindows, 1150)

}  // namespace qn::game_textwindow

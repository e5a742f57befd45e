#pragma once

#include <map>
#include <string>

#include "engine/base/event_loop.h"
#include "engine/game/session.h"
#include "engine/modules/module.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/widget.h"
#include "modules/modulelib/boxes.h"
#include "modules/modulelib/served_games.h"

namespace qn {

class HtmlPage;

/// A module that lives with the game: it builds its windows when it loads, and its work for one session ends with it.
///
///     void onGameStart() override {
///       connect(phase(), session().localPlayer()->healthChanged, [this] { refresh(); });
///       follow<event::RestingArea>([this](const event::RestingArea& area) { show(area); });
///     }
///
/// Whatever has phase() as its owner (handlers, timers, key bindings) ends with the module when it was made before the
/// first game, and otherwise at the next game end. Nothing stays behind, even when a hook throws.
class Controller : public Module {
  OBJECT(Controller)
 public:
  void init() final;
  void terminate() final;
  void destroy() override;

  Object* phase() { return game_ ? game_.get() : static_cast<Object*>(this); }

  /// The module's main view. Throws when there is none: it is not loaded, or a script has destroyed it.
  Widget& ui() const;
  bool hasUi() const { return ui_ && !ui_->isDestroyed(); }
  /// What a selector means in it: "#name", ".class", a tag. None when there is nothing, or no view.
  Widget* findWidget(std::string_view selector) const;
  std::vector<Widget*> findWidgets(std::string_view selector) const;

  // Message boxes, with translated texts. Any button closes the box before its action runs; the end of the game or of
  // the module closes it without an answer.

  /// With "Ok". The same notice is open only once.
  MessageBox& tell(const std::string& title, const std::string& text, std::function<void()> then = {});
  /// Answers from left to right: Enter gives the first, Escape the last. It takes the place of an open question of the
  /// same title.
  MessageBox& ask(const std::string& title, const std::string& text, const std::vector<Answer>& answers);
  /// Asks with "Yes" and "No".
  MessageBox& confirm(const std::string& title, const std::string& text, std::function<void()> yes,
                      std::function<void()> no = {});

 protected:
  /// `return {.minVersion = 1310};` Any other game calls neither game hook and unloads the module soon after its start;
  /// the next game that it serves loads it again.
  virtual ServedGames servedGames() const { return {}; }

  virtual void onInit() {}
  /// One turn after the game has started, so that the game screen's panels are there; also when the module is loaded
  /// during a game. What it connects to Session::heard then hears the messages of the login too. Work that must come
  /// before every module's hook connects to Session::gameStarted in onInit.
  virtual void onGameStart() {}
  /// What the session knew can still be read.
  virtual void onGameEnd() {}
  virtual void onTerminate() {}

  /// For a message that holds until the next of its kind: the handler gets the latest, if one has come, and every later
  /// one in this phase. So a module that is loaded during a game, as after a change of language, knows it too.
  template <class Message, class F>
  void follow(F handler) {
    connect(phase(), Session::heard<Message>(), handler);
    if (const Message* latest = session().latest<Message>(); latest && !session().isCatchingUp()) handler(*latest);
  }

  /// Builds the main view from a layout of the module, once; it goes with the phase in which it was made. References to
  /// the layout's widgets stay valid until then, whatever scripts destroy.
  Widget& loadUi(std::string_view layout, Widget* parent = &root());
  /// The same from an HTML template, whose code and bindings see what the module describes as `self` (see HtmlLoader).
  /// It takes the place of a view that is there.
  Widget& loadHtml(std::string_view path, Widget* parent = &root());
  /// Throws when there is no such view.
  void unloadHtml();
  /// A widget from markup that works as if it stood in the template.
  Ref<Widget> createWidgetFromHtml(const std::string& markup, Widget& parent);
  /// Shows markup of the server or of another player: nothing in it is run.
  void showForeignHtml(const std::string& markup, Widget& in);
  void destroyUi();

  // Further windows, from a style, a layout or a template. They end with the phase, if nobody destroys them before.
  // None, and a line in the log, when one cannot be made.

  template <class T = Widget>
  Ref<T> openModal(std::string_view styleName, Widget* parent = &root()) {
    Ref<T> window = Widget::create<T>(styleName, parent);
    keepModal(window.get(), "create QNUI widget", styleName);
    return window;
  }
  Ref<Widget> openLayoutModal(std::string_view layout, Widget* parent = &root());
  Ref<Widget> openHtmlModal(std::string_view path, Widget* parent = &root());

  // Named timers, owned by the phase. A new one replaces that of the same name; for unnamed ones use
  // scheduleEvent(phase(), ...).

  Ref<Event> scheduleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms);
  Ref<Event> cycleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms);
  void cancelNamed(const std::string& name);

  // Keys of the phase, as Keyboard binds them. Without a widget they go to the anchor, at first the root.

  void setKeyboardAnchor(Widget& widget) { keyboardAnchor_ = &widget; }
  template <class F>
  Ref<Slot> bindKeyDown(std::string_view combo, F handler, Widget* widget = nullptr, bool alone = false) {
    return keyboard().bindKeyDown(phase(), combo, std::move(handler), keyTarget(widget), alone);
  }
  template <class F>
  Ref<Slot> bindKeyUp(std::string_view combo, F handler, Widget* widget = nullptr, bool alone = false) {
    return keyboard().bindKeyUp(phase(), combo, std::move(handler), keyTarget(widget), alone);
  }
  template <class F>
  Ref<Slot> bindKeyPress(std::string_view combo, F handler, Widget* widget = nullptr) {
    return keyboard().bindKeyPress(phase(), combo, std::move(handler), keyTarget(widget));
  }

  // What is said with the server's scripts (see Channel). An opcode stays the module's until it unloads, and it may
  // register its own again; an extended one that is another's throws.

  void registerExtendedOpcode(int opcode, std::function<void(const std::string&)> handler);
  void registerExtendedJsonOpcode(int opcode, std::function<void(const Value&)> handler);
  void registerOpcode(int opcode, std::function<void(InputMessage&)> handler);
  /// Nothing is sent outside a game.
  void sendExtendedOpcode(std::uint8_t opcode, const std::string& text);
  void sendExtendedJsonOpcode(std::uint8_t opcode, const Value& table);

 private:
  struct Opened {
    Weak<Widget> widget;
    bool ofGame;
  };
  using Unregister = void (Channel::*)(int);
  struct Opcode {
    int number;
    Unregister unregister;
    friend bool operator==(const Opcode&, const Opcode&) = default;
  };

  void startGame();
  void endGame();
  void setUi(Ref<Widget> view);
  void keep(Widget* widget);
  void keepModal(Widget* window, std::string_view attempt, std::string_view source);
  void destroyWindows(bool ofGameOnly);
  Widget& keyTarget(Widget* widget) const;
  void giveBack(const Opcode& opcode);

  Ref<Object> game_;  // owns what is made from the first game on, until the next game end
  enum class Game { None, Served, NotServed } running_ = Game::None;
  Ref<Widget> ui_;
  std::vector<Ref<Widget>> uiParts_;  // keeps them in memory for handlers that refer to them
  Weak<HtmlPage> page_;               // that the view was made by
  std::vector<Opened> windows_;       // the last opened goes first
  Boxes boxes_;
  std::map<std::string, Ref<Event>> named_;
  Weak<Widget> keyboardAnchor_;
  std::vector<Opcode> opcodes_;
};

}  // namespace qn

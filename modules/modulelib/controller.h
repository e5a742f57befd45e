#pragma once

#include <map>
#include <string>

#include "engine/base/event_loop.h"
#include "engine/html/html_page.h"
#include "engine/modules/module.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// A module that lives with the game: it builds its windows when it loads, and its work for one session ends with it.
///
///     void onGameStart() override {
///       connect(phase(), session().localPlayer()->healthChanged, [this] { refresh(); });
///     }
///
/// Whatever is given phase() as its owner (handlers, timers, key bindings) ends at the next game end when it was made
/// during a game or later, else with the module.
class Controller : public Module {
  OBJECT(Controller)
 public:
  void init() final;
  void terminate() final;

  /// The module's main view, or none.
  Widget* ui() const { return ui_.get(); }
  /// What a selector means in it: "#name", ".class", a tag. None when there is nothing, or no view.
  Widget* findWidget(std::string_view selector) const;
  std::vector<Widget*> findWidgets(std::string_view selector) const;

 protected:
  virtual void onInit() {}
  /// One turn after the game has started, so that the game screen's panels are there; also when the module is loaded
  /// during a game.
  virtual void onGameStart() {}
  /// What the session knew can still be read.
  virtual void onGameEnd() {}
  virtual void onTerminate() {}

  Object* phase() { return game_ ? game_.get() : static_cast<Object*>(this); }

  /// Builds the main view from a layout of the module, once; it goes with the phase in which it was made.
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
  /// A further window that ends with the phase, if nobody destroys it before.
  template <class T = Widget>
  Ref<T> openModal(std::string_view styleName, Widget* parent = &root()) {
    Ref<T> window = Widget::create<T>(styleName, parent);
    if (window) keep(window.get());
    return window;
  }

  /// The same from an HTML template; none, with the reason in Widget::failure(), when it cannot be loaded.
  Ref<Widget> openHtmlModal(std::string_view path, Widget* parent = &root());

  /// A timer with a name takes the place of its namesake.
  Ref<Event> scheduleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms);

 private:
  struct Opened {
    Weak<Widget> widget;
    bool ofGame;
  };
  void startGame();
  void endGame();
  void keep(Widget* widget) { windows_.push_back({widget, game_ != nullptr}); }
  void destroyWindows(bool ofGameOnly);

  Ref<Object> game_;  // owns what is made from the first game on, until the next game end
  Ref<Widget> ui_;
  Weak<HtmlPage> page_;  // that the view was made by
  std::vector<Opened> windows_;  // the last opened goes first
  std::map<std::string, Ref<Event>> named_;
};

}  // namespace qn

#pragma once

#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_analyser/carried_figures.h"
#include "modules/game_analyser/figures.h"
#include "modules/game_analyser/lazy_window.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_analyser {

/// A context menu that does nothing once its analyser is gone. Its texts are given in English.
class Menu {
 public:
  explicit Menu(Object& owner);
  void option(const std::string& text, std::function<void()> chosen);
  void checkBox(const std::string& text, bool isChecked, std::function<void(bool)> changed);
  void separator() { menu_->addSeparator(); }
  void display(std::optional<Point> at) { menu_->display(at); }

 private:
  Weak<Object> owner_;
  Ref<PopupMenu> menu_;
};

/// The base class of the nine analysers. It counts all the time, and touches widgets only while its window is open.
class Analyser : public LazyWindow {
  OBJECT(Analyser)
 public:
  using LazyWindow::LazyWindow;

  /// Once, after it is made.
  void create();
  /// Forgets the figures; what the player has set up stays.
  virtual void clear() {}
  /// Begins a new measurement.
  void reset();
  /// Lists the fields that `clear` would reset, so that they can be carried over a change of language.
  virtual void carry(CarriedFigures&) {}
  /// Once a second, before the window is brought up to date.
  virtual void step() {}
  void updateWindow();
  /// Corrects the session's start, reckoned from its length, when the wall clock was put right or the computer slept.
  void followClock(std::int64_t start);
  /// What the title bar's menu button does.
  virtual bool showMenu(std::optional<Point> at);

  /// What the character has set up. Changes are also saved by themselves, within seconds.
  virtual void loadConfigJson() {}
  virtual void saveConfigJson() {}

  std::int64_t sessionStart = 0;  // in seconds since 1970; 0: none

 protected:
  virtual void onBuild() {}
  virtual void onReset() {}
  /// Shows the present figures in the open window.
  virtual void refresh() = 0;
  virtual void fillMenu(Menu&) {}

  template <class T = Widget>
  T& find(std::string_view id) {
    return window().find<T>(id);
  }
  void showText(std::string_view id, std::string text) { find(id).setText(std::move(text)); }
  void showNumber(std::string_view id, std::int64_t number) { showText(id, groupThousands(number)); }
  /// The arrow stands in the middle while there is neither a rate nor another target than `noTarget`.
  void showGauge(std::string_view gaugeId, std::string_view arrowId, std::int64_t rate, double target,
                 double noTarget = 0);
};

/// Makes a list hold so many rows of a style, and keeps those that it has.
void keepRows(Widget& list, std::string_view style, std::size_t count);

// A plain field as a property: `.property("loot", readField<&Self::loot_>, writeField<&Self::loot_>)`.

template <class C, class T>
C& ownerOf(T C::*);
template <auto Field>
auto readField(decltype(ownerOf(Field)) self) {
  return self.*Field;
}
template <auto Field>
void writeField(decltype(ownerOf(Field)) self, std::remove_cvref_t<decltype(ownerOf(Field).*Field)> value) {
  self.*Field = std::move(value);
}

}  // namespace qn::game_analyser

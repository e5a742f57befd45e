/*
 * Gives the analysers their common life: a context menu guarded by its owner, a session start, and
 * the way from counted figures to an open window. create() wires the window up once, and from then
 * on updateWindow() is the gate to refresh(): it is called after a reset and when the window opens
 * or closes, and does nothing while the window is closed. Figures can therefore change at any time
 * without touching a widget.
 */
#include "modules/game_analyser/analyser.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_analyser {

Menu::Menu(Object& owner) : owner_(&owner), menu_(createGameMenu()) {}

void Menu::option(const std::string& text, std::function<void()> chosen) {
  menu_->addOption(tr(text), [owner = owner_, chosen] {
    if (owner) chosen();
  });
}

// `changed` gets the opposite of the state that the menu was made with, so a box made as checked
// reports false.
void Menu::checkBox(const std::string& text, bool isChecked, std::function<void(bool)> changed) {
  menu_->addCheckBox(tr(text), isChecked, [owner = owner_, changed, isChecked](bool) {
    if (owner) changed(!isChecked);
  });
}

Class& Analyser::type() {
  using Self = Analyser;
  static Class c = Class::of<Self>("Analyser", LazyWindow::type())
                       .operation("reset", &Self::reset)
                       .operation("updateWindow", &Self::updateWindow)
                       .operation("checkAnchos", &Self::updateWindow)
                       .operation("loadConfigJson",
                                  [](Self& self) {
                                    self.loadConfigJson();
                                    self.updateWindow();
                                  })
                       .operation("saveConfigJson", &Self::saveConfigJson)
                       .property("session", readField<&Self::sessionStart>, writeField<&Self::sessionStart>);
  return c;
}

void Analyser::create() {
  clear();
  connect(this, built, [this](DockedWindow& docked) {
    docked.addTitleButton(DockedWindow::TitleButton::Menu, [this](Point at) { showMenu(at); });
    onBuild();
  });
  connect(this, openChanged, [this] { updateWindow(); });
}

// The new start is set before onReset(), so an override already finds empty figures and the new
// session.
void Analyser::reset() {
  clear();
  sessionStart = unixTime();
  onReset();
  updateWindow();
}

void Analyser::updateWindow() {
  if (!isOpen()) return;
  const CodeOwnerScope own(module());
  refresh();
}

void Analyser::followClock(std::int64_t start) {
  constexpr std::int64_t kInexact = 5;  // whole seconds are counted, and a server's reports take their time
  // With a start of 1000, a reckoned 1005 is ignored and 1006 is taken over, so rounding doesn't
  // make the start waver.
  if (std::abs(start - sessionStart) > kInexact) sessionStart = start;
}

bool Analyser::showMenu(std::optional<Point> at) {
  Menu menu(*this);
  fillMenu(menu);
  menu.display(at);
  return true;
}

void Analyser::showGauge(std::string_view gaugeId, std::string_view arrowId, std::int64_t rate, double target,
                         double noTarget) {
  Widget& gauge = find(gaugeId);
  // Both must hold: a rate of 0 with a target other than `noTarget` still goes through
  // arrowOffset().
  const bool isIdle = rate == 0 && target == noTarget;
  gauge.find(arrowId).setMargin(&Borders::left, isIdle ? kGaugeMiddle : arrowOffset(rate, target));
  gauge.setTooltip(tr("Current: %d\nTarget: %d", groupThousands(rate), groupThousands(roundToWhole(target))));
}

// Surplus rows go from the end, so the front ones keep their widgets.
void keepRows(Widget& list, std::string_view style, std::size_t count) {
  while (list.children().size() > count) Ref<Widget>(list.children().back())->destroy();
  while (list.children().size() < count) Widget::createNeeded(style, &list);
}

}  // namespace qn::game_analyser

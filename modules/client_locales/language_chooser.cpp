/*
 * Fills the "locales" layout with a flag button for each locale and hands the chosen name to a
 * callback. The arrows only move the focus, Enter clicks the focused button, and a click calls
 * back. Closing the window is left to whoever gave the callback.
 */
#include "modules/client_locales/language_chooser.h"

#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"

namespace qn::client_locales {

namespace {

constexpr int kMostInARow = 3;

/// The arrow keys lead from flag to flag.
void followArrows(Widget& window, Widget& panel, int columns) {
  for (const auto& [key, step] : {std::pair("Left", -1), {"Right", 1}, {"Up", -columns}, {"Down", columns}})
    keyboard().bindKeyPress(
        &window, key,
        [&panel, step = step] {
          // The type is unsigned, so a step back from the first flag wraps round to a huge number
          // and the one test below stops both ends: at 1, Left gives 0; at 0 the focus stays.
          const std::size_t to = panel.childPosition(panel.focusedChild()) + static_cast<std::size_t>(step);
          if (to < panel.children().size()) panel.focusChild(panel.children()[to].get(), FocusReason::Keyboard);
          return true;
        },
        window);
}

}  // namespace

Ref<Widget> openLanguageChooser(const std::vector<std::shared_ptr<const Locale>>& locales, const std::string& present,
                                const std::function<void(const std::string& name)>& chosen) {
  const Ref<WindowWidget> window = loadLayout<WindowWidget>("locales");
  Widget& panel = window->find("localesPanel");
  for (const auto& locale : locales) {
    Ref<Widget> button = Widget::create("LocalesButton", &panel);
    button->setId(locale->name);
    button->setText(locale->languageName);
    button->change(&ComputedStyle::icon, Image::load("/images/flags/" + locale->name));
    connect(window.get(), button->clicked, [chosen, name = locale->name] { chosen(name); });
  }
  const BoxLayout& grid = *panel.layout();
  // Six locales give three columns: three cells, two gaps and the padding. An empty list still
  // gets the width of one cell.
  const int columns = std::clamp(static_cast<int>(locales.size()), 1, kMostInARow);
  const Borders& around = window->padding();
  window->setWidth(columns * (grid.cellSize.width + grid.spacing) - grid.spacing + around.left + around.right);

  panel.focusChild(panel.childById(present), FocusReason::Active);
  followArrows(*window, panel, columns);
  connect(window.get(), window->enterPressed, [&panel] {
    // The reference holds the button while its click runs, for the callback may destroy the
    // window.
    if (const Ref<Widget> button = panel.focusedChild()) button->click();
  });
  connect(window.get(), window->escapePressed, [chosen, present] { chosen(present); });
  return window;
}

}  // namespace qn::client_locales

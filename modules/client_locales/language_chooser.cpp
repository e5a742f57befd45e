#include "modules/client_locales/language_chooser.h"

#include "engine/toolkit/layout_loader.h"

namespace qn {

namespace {
constexpr int kMostInARow = 3;
}

Ref<Widget> openLanguageChooser(const std::vector<std::shared_ptr<const Locale>>& locales,
                                const std::function<void(const std::string& name)>& chosen) {
  Ref<Widget> window = loadLayout("locales");
  Widget& panel = window->find("localesPanel");
  for (const auto& locale : locales) {
    Ref<Widget> button = Widget::create("LocalesButton", &panel);
    button->setId(locale->name);
    button->setText(locale->languageName);
    button->change(&Looks::icon, Image::load("/images/flags/" + locale->name));
    connect(window.get(), button->clicked, [chosen, name = locale->name] { chosen(name); });
  }
  const BoxLayout& grid = *panel.layout();
  const int columns = std::clamp(static_cast<int>(locales.size()), 1, kMostInARow);
  const Borders& around = window->padding();
  window->setWidth(columns * (grid.cellSize.width + grid.spacing) - grid.spacing + around.left + around.right);
  return window;
}

}  // namespace qn

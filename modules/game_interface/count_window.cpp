/*
 * Ties a preview, a bar and a number field together and hands the bar's value to the caller. A
 * typed number goes to the bar, whose change updates the preview and, where they differ, the
 * field.
 */
#include "modules/game_interface/count_window.h"

#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/library/spin_box.h"
#include "engine/view/item_view.h"

namespace qn::game_interface {

void askForCount(std::uint16_t itemId, int count, WindowWidget& window, std::function<void(int)> chosen,
                 std::span<const CountKey> keys) {
  const Weak<ItemView> preview = &window.find<ItemView>("item");
  const Weak<ScrollBar> bar = &window.find<ScrollBar>("countScrollBar");
  const Weak<SpinBox> field = &window.find<SpinBox>("spinBox");

  preview->setItemId(itemId);
  preview->setItemCount(count);
  bar->setRange(1, count);
  bar->setValue(count);
  // Stands for a field that was emptied. The bar starts at 1, so 0 is no answer.
  field->setMinimum(0);
  field->setMaximum(count);
  field->setValue(count);
  field->setButtonsShown(false);
  // No letter is written there, so they go on casting and healing.
  std::vector<std::string> letters;
  for (char letter = 'A'; letter <= 'Z'; ++letter)
    for (const char* held : {"", "Shift+"}) letters.push_back(std::string(held) + letter);
  field->setPassedKeys(letters);
  showOnTop(window, field.get());

  connect(&window, field->valueChanged, [bar](SpinBox::Number typed) { bar->setValue(static_cast<double>(typed)); });
  // The emptied field has 0 and the bar 1. As max(0, 1) equals 1, the field is left alone.
  connect(&window, bar->valueChanged, [preview, field](std::int64_t amount, double) {
    preview->setItemCount(amount);
    // A field that was just emptied stays so for the next digit.
    if (amount != std::max<SpinBox::Number>(field->value(), 1)) field->setValue(amount, true);
  });
  for (const auto& [key, step] : keys) {
    const auto move = [bar, field, by = step] {
      // From 5, PageDown gives max(-5, 1) = 1. The upper end is kept by the field's maximum.
      field->setValue(std::max<std::int64_t>(bar->value() + by, 1));
      return true;
    };
    keyboard().bindKeyPress(&window, key, move, needed(field.get()));
  }

  const auto cancel = [&window] { window.destroy(); };
  // The bar is read and the answer given before the window goes.
  const auto accept = [&window, bar, chosen = std::move(chosen)] {
    chosen(static_cast<int>(bar->value()));
    window.destroy();
  };
  connect(&window, window.enterPressed, accept);
  connect(&window, window.find("buttonOk").clicked, accept);
  connect(&window, window.escapePressed, cancel);
  connect(&window, window.find("buttonCancel").clicked, cancel);
}

}  // namespace qn::game_interface

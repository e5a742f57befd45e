/*
 * Lets one choose from a list that narrows as one types, and hands the chosen value to a callback.
 * open stores the entries and the callback and connects the window. From then on a change of the
 * filter refills the list, a selection feeds the preview, and accept closes the window and calls
 * back. One pick runs at a time, as open closes the one before.
 */
#include "modules/dev_qnui/picker.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/dev_qnui/style_checks.h"

namespace qn::dev_qnui {

namespace {
constexpr std::size_t kPickerLimit = 500;
}

void Picker::open(const std::string& title, const std::string& hint, std::vector<PickerEntry> entries,
                  std::function<void(const std::string&)> chosen, bool withPreview) {
  close();
  // Stored only after close, which clears both the entries and the callback.
  entries_ = std::move(entries);
  chosen_ = std::move(chosen);
  hasPreview_ = withPreview;
  const Ref<Widget> window = loadLayout("/modules/dev_qnui/dev_qnui_picker");
  window_ = window;
  window->setText(title);
  window->find("hintLabel").setText(hint);
  if (!withPreview) {
    window->find("previewBox").hide();
    // Hidden, the box could still take up room beside the list, hence the width and the margin of
    // 0.
    window->find("previewBox").setWidth(0);
    window->find("itemList").setMargin(&Borders::right, 0);
  }
  auto& list = window->find<ListView>("itemList");
  connect(window.get(), list.activated, [this] { accept(); });
  connect(window.get(), list.selectionChanged, [this](ListView& changed, const Value&) {
    const PickerEntry* entry = changed.selected<PickerEntry>();
    preview(entry ? entry->value : "", entry ? entry->origin : "");
  });
  connect(window.get(), window->find("filterEdit").textChanged, [this] { filter(); });
  // One types and chooses without leaving the filter.
  connect(window.get(), window->keyPressed, [&list](Widget&, int key, int, int) {
    if (key != KeyUp && key != KeyDown) return false;
    const ListView::Index now = list.selectedIndex();
    // With nothing selected either key goes to the first row. Up from row 0 wraps to a huge number
    // and, like down from the last row, fails the check below, so the selection stays.
    const std::size_t next = !now ? 0 : key == KeyDown ? *now + 1 : *now - 1;
    if (next < list.count()) list.select(next);
    return true;
  });
  filter();
  window->find("filterEdit").focus();
}

void Picker::filter() {
  if (!window_) return;
  const std::string_view wanted = trim(window_->find("filterEdit").text());
  std::vector<PickerEntry> listed;
  // The matches are copied, and entries_ stays whole for the next filter text.
  for (const PickerEntry& entry : entries_)
    if (listed.size() < kPickerLimit && containsIgnoringCase(entry.label, wanted)) listed.push_back(entry);
  window_->find("countLabel")
      .setText(fmt::format(
          "{} of {}{}", listed.size(), entries_.size(),
          listed.size() == kPickerLimit ? fmt::format(" (limited to {} - refine the search)", kPickerLimit) : ""));
  window_->find<ListView>("itemList")
      .setItems(std::move(listed), &PickerEntry::label,
                [](Widget& row, const PickerEntry& entry) { row.setText(entry.label); });
}

void Picker::accept() {
  if (!window_) return;
  const PickerEntry* entry = window_->find<ListView>("itemList").selected<PickerEntry>();
  // The window stays open, so one can still choose.
  if (!entry) return status_.say("Pick an item from the list.", true);
  // The entry belongs to the list and goes with the window, and close clears chosen_, so both are
  // taken out first. The callback runs last and may open the picker again.
  const std::string value = entry->value;
  const auto chosen = std::move(chosen_);
  close();
  chosen(value);
}

void Picker::close() {
  if (const Ref<Widget> window = window_.get()) window->destroy();
  entries_.clear();
  // Closed without a choice, the callback is dropped uncalled.
  chosen_ = nullptr;
}

void Picker::preview(const std::string& styleName, const std::string& origin) {
  if (!window_ || !hasPreview_) return;
  Widget &slot = window_->find("previewSlot"), &name = window_->find("previewName");
  slot.destroyChildren();
  // An empty name clears the preview. A style that gives no sample still shows its name, with a
  // note under its origin.
  Widget* sample = styleName.empty() ? nullptr : makeSample(styleName, slot, {120, 20});
  if (sample) sample->centerIn();
  name.setText(sample ? fmt::format("{}   {}x{}", styleName, sample->width(), sample->height()) : styleName);
  window_->find("previewOrigin")
      .setText(sample || styleName.empty() ? origin : origin + "\n(cannot be instantiated standalone)");
}

}  // namespace qn::dev_qnui

/*
 * Opens, replaces and closes the outfit window, and passes script operations on to the editor
 * behind it. An offer from the server reaches create, which closes what is open, loads a new
 * window and gives it a new editor. The operations that act on the look, the preview or the
 * presets go through edit or selectRow, so they do nothing while no editor exists. The editor is
 * destroyed before its window, because it holds references to that window's widgets.
 */
#include "modules/game_outfit/outfit_window.h"

#include "engine/base/clock.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_outfit/outfit_editor.h"

namespace qn {

using namespace game_outfit;

namespace {
constexpr int kIgnoredTime = 1000;
}

MODULE(game_outfit, OutfitWindow, 1050)

Class& OutfitWindow::type() {
  using W = OutfitWindow;
  // Built once, on the first call.
  static Class c =
      Class::of<W>("OutfitWindow", Controller::type())
          .property(
              "ignoreNextOutfitWindow", [](W& w) { return w.ignoreNextOutfitWindow; },
              [](W& w, std::int64_t time) { w.ignoreNextOutfitWindow = time; })
          .operation("accept", &W::accept)
          .operation("destroy", &W::close)
          .operation("rotate", [](W& w, int step) { w.edit([=](auto& editor) { editor.preview().rotate(step); }); })
          .operation("updatePreview", [](W& w) { w.edit([](auto& editor) { editor.preview().update(); }); })
          .operation("showPresets", [](W& w) { w.selectRow("preset"); })
          .operation("showOutfits", [](W& w) { w.selectRow("outfit"); })
          .operation("showMounts", [](W& w) { w.selectRow("mount"); })
          .operation("showFamiliars", [](W& w) { w.selectRow("familiar"); })
          .operation("showShaders", [](W& w) { w.selectRow("shader"); })
          .operation("newPreset", [](W& w) { w.edit(&OutfitEditor::newPreset); })
          .operation("savePreset", [](W& w) { w.edit(&OutfitEditor::savePreset); })
          .operation("renamePreset", [](W& w) { w.edit([](auto& editor) { editor.presets().rename(); }); })
          .operation("deletePreset", [](W& w) { w.edit([](auto& editor) { editor.presets().remove(); }); })
          .operation("saveRename",
                     [](W& w, int number) { w.edit([=](auto& editor) { editor.presets().saveRename(number); }); });
  return c;
}

OutfitWindow::OutfitWindow() = default;
OutfitWindow::~OutfitWindow() = default;

void OutfitWindow::onInit() {
  connect(this, Session::heard<event::OutfitWindow>(), [this](const event::OutfitWindow& offer) { create(offer); });
}

void OutfitWindow::create(const event::OutfitWindow& offer) {
  const LocalPlayer* player = session().localPlayer();
  // With the mark set at 5000, offers are dropped while the clock reads less than 6000. A mark of
  // 0 turns this off.
  if (!player || (ignoreNextOutfitWindow > 0 && clockMillis() < ignoreNextOutfitWindow + kIgnoredTime)) return;
  // Copied now, because close lets go of the editor that holds the look.
  const auto begun = editor_ ? std::optional(std::pair(editor_->look(), editor_->rides())) : std::nullopt;
  close();
  Widget& window = loadUi("outfitwindow");
  editor_ = make<OutfitEditor>(window, *player, offer);
  // The unfinished look goes over the one that the new editor began with.
  if (begun) editor_->wear(begun->first, begun->second);
  // Also when a script destroys the window.
  connect(editor_.get(), window.destroyed, [this] { std::exchange(editor_, nullptr)->destroy(); });
  showOnTop(window);
}

void OutfitWindow::accept() {
  // While the button is disabled the window stays open and nothing is sent.
  if (hasUi() && !ui().find("okButton").isEnabled()) return;
  edit(&OutfitEditor::accept);
  close();
}

void OutfitWindow::close() {
  // The member is emptied first, so whatever destroy sets off finds no editor here. The local
  // reference keeps the editor alive until destroy returns.
  if (const Ref<OutfitEditor> editor = std::exchange(editor_, nullptr)) editor->destroy();
  destroyUi();
}

void OutfitWindow::selectRow(std::string_view id) {
  if (editor_) editor_->selectRow(id);
}

void OutfitWindow::edit(const std::function<void(OutfitEditor&)>& deed) {
  // The extra reference keeps the editor alive even if the deed closes the window.
  if (const Ref<OutfitEditor> editor = editor_) deed(*editor);
}

}  // namespace qn

/*
 * Runs the sound debug window: a button, a hotkey or a call toggles it, and while it is open a
 * repeating event takes a snapshot and hands it to the views. The window is loaded at the first
 * opening and then hidden and shown again. Showing or hiding it leads to followVisibility(), which
 * starts and stops the tick. When the game ends, or no sound module is loaded, the views are
 * cleared.
 */
#include "modules/game_soundDebug/sound_debug.h"

#include "engine/base/ownership.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_sounds/game_sounds.h"

namespace qn {

namespace {
constexpr int kTickMillis = 80;
}

MODULE(game_soundDebug, SoundDebug, 1900)

Class& SoundDebug::type() {
  static Class c = Class::of<SoundDebug>("SoundDebug", Controller::type())
                       .operation("toggle", &SoundDebug::toggle)
                       .operation("onMiniWindowClose", &SoundDebug::close)
                       .operation("update", &SoundDebug::update);
  return c;
}

void SoundDebug::onInit() {
  if (auto* menu = loaded<TopMenu>())
    button_ = &menu->addToggleButton(
        this, {"soundDebugButton", tr("Sound Debug"), "/images/topbuttons/audio", [this] { toggle(); }});
  keybind().add(this, {N_("Debug"), N_("Toggle Sound Debug"), "Ctrl+Alt+S"}, [this] { toggle(); });
  connect(this, session().gameEnded, [this] { clearVisuals(); });
}

void SoundDebug::toggle() {
  if (isOpen()) return close();
  if (!window_) {
    // Not the controller's view, which would end with the game in which it was opened.
    const CodeOwnerScope own(this);
    const Ref<Widget> window = loadLayout("sounddebug");
    window_ = window;
    endWith(this, *window);
    views_ = std::make_unique<Views>(*window);
    clearVisuals();
    // Connected before show() below, because the first showing has to start the tick as well.
    connect(this, window->visibilityChanged, [this] { followVisibility(); });
  }
  window_->show();
  window_->raise();
  // Do not take the focus during a game, so that the character can walk while it is open.
  if (!session().isOnline()) window_->focus();
}

void SoundDebug::close() {
  if (window_) window_->hide();
}

void SoundDebug::followVisibility() {
  if (button_) button_->setOn(isOpen());
  // Cancelling first keeps two cycles from running side by side.
  if (tick_) tick_->cancel();
  // Comes before the early return, so that closing the window hides the overlay too.
  syncOverlayVisibility();
  if (!isOpen()) return clearVisuals();
  const CodeOwnerScope own(this);
  tick_ = cycleEvent(
      window_.get(), [this] { update(); }, kTickMillis);
  // Fills the window at once instead of after the first 80 ms.
  update();
}

void SoundDebug::syncOverlayVisibility() {
  GameInterface* screen = isOpen() && session().isOnline() ? loaded<GameInterface>() : nullptr;
  if (views_) views_->overlay.showOn(screen ? &screen->mapPanel() : nullptr);
}

void SoundDebug::clearVisuals() {
  if (!views_ || !window_) return;
  views_->mix.clear();
  views_->field.clear();
  views_->overlay.update({});
}

void SoundDebug::update() {
  if (const GameSounds* sounds = loaded<GameSounds>(); sounds && isOpen())
    show(sounds->debugSnapshot());
  else
    clearVisuals();
}

void SoundDebug::show(const SoundSnapshot& snapshot) {
  if (!isOpen()) return;
  // The game may have started or ended since the last tick. The field's summary reads the
  // overlay's state, so this must precede it.
  syncOverlayVisibility();
  views_->mix.update(snapshot);
  views_->overlay.update(snapshot.events);
  views_->field.update(snapshot, views_->overlay.isShown());
}

}  // namespace qn

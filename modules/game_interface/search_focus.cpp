/*
 * Lets a search field inside the game screen hold the focus while it is written in. The listener
 * in holdFocusForSearchFields calls hold when writing begins, and hold ties its connections to a
 * helper object that is destroyed when writing ends. After that, release runs as a later event.
 */
#include "modules/game_interface/search_focus.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_interface {

namespace {

constexpr const char* kReason = "searchField";

bool endsWriting(int key) { return key == KeyEscape || key == KeyEnter; }

SearchField* writtenOn(const GameInterface& screen) {
  SearchField* field = SearchField::writtenIn();
  return field && screen.hasUi() && field->isInside(&screen.ui()) ? field : nullptr;
}

/// Returns the focus to the game, unless the player has moved it to a window.
void release(GameInterface& screen) {
  // Writing may have passed to another field by now, which holds the focus for the same reason.
  if (!screen.hasUi() || writtenOn(screen)) return;
  // Noted before the release, so that a window the player has gone to gets the focus again
  // afterwards.
  const Ref<Widget> window = root().focusedChild();
  screen.releaseFocus(kReason);
  if (window) window->focus();
}

void hold(GameInterface& screen, SearchField& field) {
  screen.holdFocus(kReason);
  const Ref<Object> writing = make<Object>();
  connect(writing.get(), field.keyDown, [](Widget&, int key, int) { return endsWriting(key); });
  connect(writing.get(), field.keyPressed, [&field](Widget&, int key, int, int) {
    if (endsWriting(key)) field.stopWriting();
    return endsWriting(key);
  });
  connect(writing.get(), screen.focusRefused, [field = Weak<SearchField>(&field)] {
    if (field) field->stopWriting();
  });
  // The captured reference keeps the helper object alive after hold returns.
  connect(writing.get(), field.writingChanged, [&screen, writing](SearchField&, bool isWritten) {
    if (isWritten) return;
    writing->destroy();
    addEvent(&screen, [&screen] { release(screen); });  // by then the focus has arrived where it goes
  });
}

}  // namespace

void holdFocusForSearchFields(GameInterface& screen) {
  connectEvery(&screen, &SearchField::writingChanged, [&screen](SearchField& field, bool isWritten) {
    if (isWritten && writtenOn(screen)) hold(screen, field);
  });
}

}  // namespace qn::game_interface

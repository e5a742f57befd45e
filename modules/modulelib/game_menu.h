#pragma once

#include <string>

#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/popup_menu.h"

namespace qn {

/// An empty context menu that closes when the game ends. Throws when there is no such style.
inline Ref<PopupMenu> createGameMenu(const std::string& style = "PopupMenu") {
  const Ref<PopupMenu> menu = Widget::create<PopupMenu>(style);
  menu->setGameMenu(true);
  return menu;
}

/// The action of an entry that sends a request to the server.
template <class Request>
PopupMenu::Action sendAction(Request request) {
  return [request] { session().send(request); };
}

/// The action of an entry that copies a text to the clipboard.
inline PopupMenu::Action copyAction(std::string text) {
  return [text] { Window::the().setClipboardText(text); };
}

}  // namespace qn

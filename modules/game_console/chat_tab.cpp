/*
 * Runs the unread state of a tab with the colour that shows it, and lets scripts read the tab's
 * fields as properties. While turningRed_ holds an event the tab is lit; when that has run, isRed_
 * takes over. Checking the tab or calling markRead() ends both.
 */
#include "modules/game_console/chat_tab.h"

namespace qn::game_console {

namespace {

constexpr int kRedAfterMs = 1000;

}  // namespace

Class& ChatTab::type() {
  static Class c =
      Class::of<ChatTab>("UIConsoleTab", Button::type())
          .property("channelId", [](ChatTab& tab) { return tab.channelId; })
          .property("npcChat", [](ChatTab& tab) { return tab.kind == Kind::Npcs; })
          .property("violations", [](ChatTab& tab) { return tab.kind == Kind::Violations; })
          .property("violationChatName",
                    [](ChatTab& tab) { return tab.kind == Kind::Reporter ? Value(tab.partner) : Value(); })
          .property("ownerPrivateChannel", [](ChatTab& tab) { return tab.isOwnChannel; })
          .property(
              "locked", [](ChatTab& tab) { return tab.isLocked; }, [](ChatTab& tab, bool on) { tab.isLocked = on; })
          .property("isLog", [](ChatTab& tab) { return tab.isLog; }, [](ChatTab& tab, bool on) { tab.isLog = on; })
          .property("isOnRedMessage", [](ChatTab& tab) { return tab.isRed_; });
  return c;
}

void ChatTab::markUnread() {
  if (isUnread() || isChecked()) return;
  const CodeOwnerScope nobody(nullptr);
  turningRed_ = scheduleEvent(
      this,
      [this] {
        // One flag follows the other at once, so the tab counts as unread throughout and
        // unreadChanged is not sent again.
        turningRed_ = nullptr;
        isRed_ = true;
        recolor();
      },
      kRedAfterMs);
  recolor();
  unreadChanged();
}

void ChatTab::markRead() {
  // Left running, the event would turn a tab red that has been read meanwhile.
  if (turningRed_) std::exchange(turningRed_, nullptr)->cancel();
  isRed_ = false;
  recolor();
  unreadChanged();
}

void ChatTab::onCheckChange(bool checked) {
  // Asked before markRead(), which clears the unread state.
  if (checked && isUnread()) view().showEnd();
  checked ? markRead() : recolor();
}

void ChatTab::onHoverChange(bool hovered) {
  Button::onHoverChange(hovered);
  recolor();
}

void ChatTab::recolor() {
  // The first that holds wins, so a red tab stays red under the mouse.
  const char* state = isRed_                       ? "unreadColor"
                      : isChecked()                ? "chosenColor"
                      : turningRed_ || isHovered() ? "litColor"
                                                   : "idleColor";
  // A tab without that field keeps the colour it has.
  if (const Value& color = field(state); !color.isNone()) change(&ComputedStyle::color, fromValue<Color>(color));
}

}  // namespace qn::game_console

#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/drag_source.h"
#include "engine/toolkit/library/button.h"
#include "modules/gamelib/line_view.h"

namespace qn::game_console {

constexpr int kLootChannel = 0xFFF0;  // the server knows nothing of it
constexpr int kOwnChannel = 0xFFFF;

/// What a tab is for, and what the player has begun in it. It is handed over with the tab.
struct TabState {
  /// It says where a line goes that is typed in the tab.
  enum class Kind {
    Private,    // with its partner; also a script's tab
    Local,      // "Local Chat"
    ServerLog,  // "Server Log"
    Npcs,
    Channel,
    Violations,  // the channel in which reports wait for a game master
    OwnReport,   // with the game master who takes the player's report
    Reporter,    // a game master's, with the partner who has reported
  };

  Kind kind = Kind::Private;
  std::optional<int> channelId;
  std::string partner;
  bool isOwnChannel = false;
  bool isLocked = false;    // it takes no lines
  bool isClosed = false;    // a report that is over
  bool isOfScript = false;  // a script has opened it
  bool isLog = false;       // and nobody hears what is typed there

  struct Line {
    std::string text;
    std::size_t recalled = 0;  // it shows a line that was sent; 1: the newest
    std::string before;        // what stood there before that
  };
  Line line;
};

class ChatTab : public Button, public TabState, public DragSource {
  OBJECT(ChatTab)
 public:
  bool isFixed() const { return kind == Kind::Local || kind == Kind::ServerLog; }

  LineView& view() const { return *view_; }
  ChatLines& lines() const { return view().lines(); }
  void setView(LineView& view) { view_ = &view; }

  /// It lights up, and turns red a second later.
  void markUnread();
  void markRead();
  bool isUnread() const { return turningRed_ || isRed_; }
  Signal<"onUnreadChange"> unreadChanged;

 protected:
  Rect clickArea(Point) const override { return rect(); }
  void onCheckChange(bool checked) override;
  void onHoverChange(bool hovered) override;

 private:
  void recolor();

  Ref<LineView> view_;
  Ref<Event> turningRed_;
  bool isRed_ = false;
};

}  // namespace qn::game_console

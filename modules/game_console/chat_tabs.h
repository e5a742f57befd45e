#pragma once

#include "engine/base/last_seen.h"
#include "engine/toolkit/library/moveable_tab_bar.h"
#include "modules/game_console/chat_tab.h"
#include "modules/game_console/speak_styles.h"

namespace qn::game_console {

constexpr const char* kNpcTabName = "NPCs";  // in every language
/// The character through whom some servers let players make an account: what he types may be a password.
constexpr std::string_view kAccountManager = "Account Manager";

/// The open tabs, and the routing of lines to them.
///
/// A tab never changes its kind: where a player and a channel have the same name, the later one gets a tab of its own
/// with a longer name.
class ChatTabs {
 public:
  ChatTabs(Object* owner, Widget& panel);
  /// "Local Chat" and "Server Log".
  void openFixed();

  MoveableTabBar& bar() const { return bar_; }
  std::vector<ChatTab*> all() const;
  ChatTab& current() const;
  ChatTab& local() const { return *local_; }
  ChatTab& serverLog() const { return *serverLog_; }
  void select(ChatTab& tab);
  /// A tab that comes by itself, or late, stays behind while a line is being written: the rest of it would be said
  /// there. One that the player has asked for, at this time, waits only until he pauses, and takes a line that he has
  /// begun since. Neither takes the place of a tab to which he has turned meanwhile. One that comes by itself also
  /// leaves in front what he reads back or copies, and a talk with players: his next words are for them, until he
  /// speaks aloud.
  void bringForward(ChatTab& tab, std::optional<std::int64_t> askedAt = {});
  /// What he does just after a tab has come by itself is meant for the one before: it comes back, with a line that he
  /// has begun. False where none has.
  bool returnToSeen(bool withLine = false);
  /// He has begun the line since he asked for a tab, and has turned to no other one.
  bool isLineForAsked(std::int64_t askedAt) const { return turnedAt_ <= askedAt && current().line.begunAt > askedAt; }
  /// The player has spoken: to whoever is near or to NPCs, whose answer he reads wherever it comes, or to players.
  void said(bool isAloud);
  bool isLineBegun() const;

  // None where no such tab is open. The case of a name does not matter.

  ChatTab* named(std::string_view name) const { return dynamic_cast<ChatTab*>(bar_.tab(name)); }
  ChatTab* ofKind(ChatTab::Kind kind) const;
  ChatTab* ofChannel(int id) const;
  ChatTab* withPartner(std::string_view name, ChatTab::Kind kind = ChatTab::Kind::Private) const;
  ChatTab* ownChannel() const;

  // These find the tab or make it, and leave the current one in front.

  ChatTab& openNpcs();
  ChatTab& openPrivate(const std::string& partner);
  ChatTab& openChannel(const std::string& name, int id);
  /// Always a new one.
  ChatTab& open(const std::string& name, ChatTab::Kind kind);

  /// As the player does: the server is told. The fixed tabs stay.
  void close(ChatTab& tab);
  /// Without telling the server.
  void remove(ChatTab& tab);
  /// The player is no longer in it. The tab says so and takes no more lines; one in which nothing is being written
  /// goes, unless it is in front or is to stay.
  void endChannel(ChatTab& tab, bool stays = false);

  /// Gives the line, or none when the tab takes none.
  ChatLine* addText(ChatTab& tab, const std::string& text, const LineStyle& style, const std::string& speaker = {});
  /// The text is in colours already.
  ChatLine* addColored(ChatTab& tab, ColoredText text, const LineStyle& style, const std::string& speaker = {});
  /// Into the conversation with somebody. Without a tab of it, the options decide between a new one and "Local Chat".
  void addPrivateText(const std::string& partner, const std::string& text, const LineStyle& style,
                      const std::string& speaker);

  std::size_t maxLines() const { return maxLines_; }
  void setMaxLines(std::int64_t count);
  bool underlinesKeywords = false;
  /// The player reads these lines beside the current tab, so theirs does not turn red.
  Weak<ChatLines> readBeside;

  Signal<"onTabOpen", ChatTab&> opened;
  Signal<"onTabMenu", ChatTab&, Point> menuRequested;

 private:
  /// He holds a button in the lines, has selected some, or has scrolled up.
  bool isReadingBack() const;
  template <class Test>
  ChatTab* first(Test test) const;
  ChatLine* append(ChatTab& tab, const Ref<ChatLine>& line, const LineStyle& style, const std::string& speaker);
  /// The arrows towards unread tabs that are out of sight light up.
  void lightArrows();

  Object* owner_;
  MoveableTabBar& bar_;
  Widget &previous_, &next_;
  Ref<ChatTab> local_, serverLog_;
  std::size_t maxLines_ = 100;
  std::int64_t turnedAt_ = 0;  // when the player has chosen a tab, used its lines, or talked there with players
  std::int64_t spokenAloudAt_ = 0;
  LastSeen<Weak<ChatTab>> seen_;  // those in whose place another one has come by itself
  bool isSelecting_ = false;
};

}  // namespace qn::game_console

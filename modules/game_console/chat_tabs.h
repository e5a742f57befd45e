#pragma once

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
  void select(ChatTab& tab) { bar_.selectTab(&tab); }
  /// For a tab that the player has not chosen. While he has begun a line, it only lights up; one that he reads beside
  /// the current tab stays there.
  void bringForward(ChatTab& tab);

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
  template <class Test>
  ChatTab* first(Test test) const;
  ChatLine* append(ChatTab& tab, const Ref<ChatLine>& line, const LineStyle& style, const std::string& speaker);
  /// The arrows towards unread tabs that are out of sight light up.
  void lightArrows();

  Object* owner_;
  MoveableTabBar& bar_;
  Widget &previous_, &next_;
  Ref<ChatTab> local_, serverLog_;
  std::size_t maxLines_ = 0;  // as the option says
};

}  // namespace qn::game_console

/*
 * Opens, finds and closes the tabs and puts lines into them. The tab bar holds the list of tabs,
 * and all() reads it anew for each search by kind, channel or partner. The openers reuse a tab
 * that fits and otherwise call open(), which finds a free title and prepares the view. Text comes
 * through addText() or addColored(), which make a line, to append(), which stamps and stores it.
 * openFixed() must run first, because local(), serverLog() and the fallback of current() rely on
 * its two tabs.
 */
#include "modules/game_console/chat_tabs.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/dialogs.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_console/line_text.h"

namespace qn::game_console {

using Kind = ChatTab::Kind;

namespace {

// Runs and events hold positions in the text, so they move along with it. After "10:15 " is put in
// front, six characters, an event at 0 begins at 6.
void putInFront(ColoredText& colored, const std::string& text) {
  colored.text.insert(0, text);
  for (TextLayout::Run& run : colored.runs) run.first += text.size();
  for (auto& [first, length] : colored.events) first += text.size();
}

}  // namespace

ChatTabs::ChatTabs(Object* owner, Widget& panel)
    : owner_(owner),
      bar_(panel.find<MoveableTabBar>("consoleTabBar")),
      previous_(panel.find("prevChannelButton")),
      next_(panel.find("nextChannelButton")) {
  bar_.setContentWidget(&panel.find("consoleContentPanel"));
  bar_.setNavigation(&previous_, &next_);
  setMaxLines(options().consoleMaxLines);
  Widget& closeButton = panel.find("closeChannelButton");
  connect(owner, closeButton.clicked, [this] { close(current()); });
  connect(owner, bar_.tabChanged, [this, &closeButton](Widget& chosen) {
    const auto* tab = dynamic_cast<ChatTab*>(&chosen);
    closeButton.setEnabled(tab && !tab->isFixed());
  });
}

void ChatTabs::openFixed() {
  local_ = &open(tr("Local Chat"), Kind::Local);
  serverLog_ = &open(tr("Server Log"), Kind::ServerLog);
  needed(bar_.parent()).find("closeChannelButton").setEnabled(false);
}

// Finding

std::vector<ChatTab*> ChatTabs::all() const {
  std::vector<ChatTab*> tabs;
  for (Widget* each : bar_.tabs())
    if (auto* tab = dynamic_cast<ChatTab*>(each)) tabs.push_back(tab);
  return tabs;
}

ChatTab& ChatTabs::current() const {
  auto* tab = dynamic_cast<ChatTab*>(bar_.currentTab());
  // Also the way out when the bar has no current tab, as the cast of a null pointer gives null.
  return tab ? *tab : *local_;
}

void ChatTabs::bringForward(ChatTab& tab) {
  if (&tab.lines() == readBeside.get()) return;
  // Text counts as begun only in chat mode; what is left in the line while the letters walk does
  // not hold the tab back.
  const bool isLineBegun = keybind().chatMode() == ChatMode::On && !current().line.text.empty();
  isLineBegun ? tab.markUnread() : select(tab);
}

template <class Test>
ChatTab* ChatTabs::first(Test test) const {
  for (ChatTab* tab : all())
    if (test(*tab)) return tab;
  return nullptr;
}

ChatTab* ChatTabs::ofKind(Kind kind) const {
  return first([&](const ChatTab& tab) { return tab.kind == kind; });
}

ChatTab* ChatTabs::ofChannel(int id) const {
  // A tab without an id matches none, since an empty optional equals no number.
  return first([&](const ChatTab& tab) { return tab.channelId == id; });
}

ChatTab* ChatTabs::withPartner(std::string_view name, Kind kind) const {
  return first([&](const ChatTab& tab) { return tab.kind == kind && equalsIgnoringCase(tab.partner, name); });
}

ChatTab* ChatTabs::ownChannel() const {
  return first([](const ChatTab& tab) { return tab.isOwnChannel; });
}

// Opening and closing

ChatTab& ChatTabs::open(const std::string& name, Kind kind) {
  const CodeOwnerScope own(owner_);
  std::string title = name;
  // The title of the NPC tab is kept free even while that is not open. If "Anna" is taken, a
  // private tab becomes "Anna (private)"; if that is taken as well, "Anna (2)", then "Anna (3)".
  if (named(title) || (kind != Kind::Npcs && equalsIgnoringCase(title, kNpcTabName)))
    title = kind == Kind::Channel ? tr("%s (channel)", name) : tr("%s (private)", name);
  for (int number = 2; named(title); ++number) title = fmt::format("{} ({})", name, number);

  auto& tab = dynamic_cast<ChatTab&>(bar_.addTab(title, nullptr, [this](Widget& clicked, Point at, MouseButton) {
    menuRequested(static_cast<ChatTab&>(clicked), at);
  }));
  tab.kind = kind;
  const Widget& panel = needed(bar_.tabPanel(&tab));
  tab.setView(panel.find<LineView>("consoleBuffer"));
  tab.view().setLines(make<ChatLines>());
  tab.view().setScrollBar(panel.find<ScrollBar>("consoleScrollBar"));
  connect(owner_, tab.visibilityChanged, [this] { lightArrows(); });
  connect(owner_, tab.unreadChanged, [this] { lightArrows(); });
  // Sent when kind and view are set, because listeners connect to the view. The partner or the
  // channel id is still missing here: openPrivate() and openChannel() fill it in afterwards.
  opened(tab);
  return tab;
}

ChatTab& ChatTabs::openNpcs() {
  ChatTab* tab = ofKind(Kind::Npcs);
  return tab ? *tab : open(kNpcTabName, Kind::Npcs);
}

ChatTab& ChatTabs::openPrivate(const std::string& partner) {
  ChatTab* tab = withPartner(partner);
  if (!tab) tab = &open(partner, Kind::Private);
  // The search ignores case, so this takes over the spelling given last.
  tab->partner = partner;
  tab->isOfScript = false;
  return *tab;
}

ChatTab& ChatTabs::openChannel(const std::string& name, int id) {
  ChatTab* tab = ofChannel(id);
  // Only the beginning is compared, because open() may have lengthened the title, as in "Trade
  // (channel)". The exchange empties the pointer, so the search goes on for a tab to use instead.
  if (tab && !tab->text().starts_with(name)) endChannel(*std::exchange(tab, nullptr));  // the id means another one now
  // Finds, among others, a tab that endChannel() has left open without an id, and goes on with it.
  if (ChatTab* namesake = named(name); !tab && namesake && namesake->kind == Kind::Channel) tab = namesake;
  if (!tab) tab = &open(name, Kind::Channel);
  tab->channelId = id;
  tab->isOwnChannel = id == kOwnChannel;
  return *tab;
}

// What the server is told depends on the kind and the id. A tab that endChannel() has stripped of
// its id sends no LeaveChannel.
void ChatTabs::close(ChatTab& tab) {
  if (tab.kind == Kind::OwnReport) session().send(request::CancelRuleViolation{});
  if (tab.kind == Kind::Reporter && !tab.isClosed) session().send(request::CloseRuleViolation{tab.partner});
  if (tab.kind == Kind::Npcs) session().send(request::CloseNpcChannel{});
  if (tab.channelId && tab.channelId != kLootChannel && tab.channelId != kOwnChannel)
    session().send(request::LeaveChannel{static_cast<std::uint16_t>(*tab.channelId)});
  remove(tab);
}

void ChatTabs::remove(ChatTab& tab) {
  if (tab.isFixed()) return;
  // Another tab comes to the front first, so that the input does not hold on to the one that goes.
  if (&tab == &current()) select(local());
  bar_.removeTab(&tab);
  lightArrows();
}

void ChatTabs::endChannel(ChatTab& tab, bool stays) {
  // Without the tab, the rest of its line, or the next one, would be said aloud. What he has not read stays, too.
  if (!stays && tab.line.text.empty() && &tab != &current() && !tab.isUnread()) return remove(tab);
  // Without its id the tab is no longer found by ofChannel(). The kind stays, which lets
  // openChannel() take the tab up again by its name.
  tab.channelId.reset();
  tab.isOwnChannel = false;
  addText(tab, tr("You are no longer in this channel."), speak::kChannelOrange);
}

void ChatTabs::lightArrows() {
  // The hidden tabs up to the first shown one belong to the left arrow, those after it to the
  // right. With hidden, shown, shown, hidden, an unread last tab lights only next_.
  bool isBefore = true, isUnreadBefore = false, isUnreadBehind = false;
  for (const ChatTab* tab : all()) {
    if (tab->isShown()) isBefore = false;
    if (!tab->isShown() && tab->isUnread()) (isBefore ? isUnreadBefore : isUnreadBehind) = true;
  }
  previous_.setOn(isUnreadBefore);
  next_.setOn(isUnreadBehind);
}

// Lines

ChatLine* ChatTabs::addText(ChatTab& tab, const std::string& text, const LineStyle& style, const std::string& speaker) {
  if (style.colored) return addColored(tab, coloredText(text), style, speaker);
  const std::string& own = session().characterName();
  const Ref<ChatLine> line = make<ChatLine>();
  // The player's own lines get no keywords, except for a character named kAccountManager, for whom
  // the speaker is not looked at.
  if (style.npcChat && (speaker != own || own == kAccountManager)) {
    line->shown = withKeywords(text, underlinesKeywords);
    line->added = text;
  } else {
    line->shown.text = text;
  }
  return append(tab, line, style, speaker);
}

ChatLine* ChatTabs::addColored(ChatTab& tab, ColoredText text, const LineStyle& style, const std::string& speaker) {
  const Ref<ChatLine> line = make<ChatLine>();
  line->shown = {std::move(text.text), std::move(text.runs), {}};
  return append(tab, line, style, speaker);
}

ChatLine* ChatTabs::append(ChatTab& tab, const Ref<ChatLine>& line, const LineStyle& style,
                           const std::string& speaker) {
  // Checked before the stamp goes in front, which would make an empty text look filled. Callers
  // get null when the line is refused.
  if (tab.isLocked || tab.isDestroyed() || line->textAsAdded().empty()) return nullptr;
  if (options().showTimestampsInConsole) {
    const std::string stamp = formatLocalTime(unixTime(), "%H:%M ").value_or("");
    putInFront(line->shown, stamp);
    // An empty one must stay empty: with only the stamp in it, textAsAdded() would give that
    // instead of the line.
    if (!line->added.empty()) line->added.insert(0, stamp);
  }
  line->color = style.color;
  line->speaker = speaker;
  tab.lines().add(line, maxLines_);
  // The player's own lines leave the tab as it is; markUnread() itself passes over the tab in
  // front.
  if (&tab.lines() != readBeside.get() && speaker != session().characterName()) tab.markUnread();
  return line.get();
}

void ChatTabs::addPrivateText(const std::string& partner, const std::string& text, const LineStyle& style,
                              const std::string& speaker) {
  ChatTab* tab = style.npcChat ? &openNpcs() : withPartner(partner);
  if (!tab) tab = options().showPrivateMessagesInConsole ? &local() : &openPrivate(partner);
  // Before the line is added: a tab that comes to the front is checked by then, and the line does
  // not light it up.
  if (style.npcChat) bringForward(*tab);
  addText(*tab, text, style, speaker);
}

void ChatTabs::setMaxLines(std::int64_t count) {
  // At least 1, since with 0 a tab could not keep even the line just added, and a negative count
  // would become a huge one in the cast.
  maxLines_ = static_cast<std::size_t>(std::max<std::int64_t>(count, 1));
  for (ChatTab* tab : all()) tab->lines().trimTo(maxLines_);
  // These lines may belong to none of the open tabs, so the loop above might miss them.
  if (readBeside) readBeside->trimTo(maxLines_);
}

}  // namespace qn::game_console

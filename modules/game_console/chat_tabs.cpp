#include "modules/game_console/chat_tabs.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/dialogs.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_console/line_text.h"

namespace qn::game_console {

using Kind = ChatTab::Kind;

namespace {

constexpr int kAnswerMs = 3000;       // in which an NPC answers
constexpr int kGreetsBackMs = 10000;  // in which he answers another player
constexpr int kEarshot = 3;

constexpr const char* kBetween = " ,.!";  // a smile is for players

bool beginsWithGreeting(const std::string& text) {
  const std::string word = toLower(text.substr(0, text.find_first_of(kBetween)));
  return word == "hi" || word == "hello";
}

/// Alone, or with the name of who answers: anything else may be meant for other players.
bool isGreeting(const std::string& text, std::string_view name) {
  const std::size_t first = text.find_first_not_of(kBetween, text.find_first_of(kBetween));
  const std::size_t last = text.find_last_not_of(kBetween);
  return beginsWithGreeting(text) &&
         (first == text.npos || equalsIgnoringCase(text.substr(first, last + 1 - first), name));
}

/// By any word of his name.
bool isGreetingFor(const std::string& text, std::string_view name) {
  const auto isOfName = [parts = words(name)](std::string_view word) {
    const std::string_view bare = word.substr(0, word.find_first_of(",.!?:;)"));
    return std::ranges::any_of(parts, [bare](std::string_view part) { return equalsIgnoringCase(bare, part); });
  };
  return beginsWithGreeting(text) && std::ranges::any_of(words(text), isOfName);
}

bool isFarewell(const std::string& text) { return equalsIgnoringCase(text, "bye"); }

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
  Widget& closeButton = panel.find("closeChannelButton");
  connect(owner, closeButton.clicked, [this] { close(current()); });
  connect(owner, bar_.tabChanged, [this, &closeButton](Widget& chosen) {
    answeredUntil_ = 0;
    const auto* tab = dynamic_cast<ChatTab*>(&chosen);
    beforeNpcs_ = nullptr;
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
  return tab ? *tab : *local_;
}

bool ChatTabs::isReadElsewhere(const ChatTab& tab) const {
  const bool hasWindow = tab.kind == Kind::Npcs && session().hasFeature(Feature::GameNpcWindowRedesign);
  return hasWindow || &tab.lines() == readBeside.get();
}

bool ChatTabs::isLineBegun() const { return keybind().chatMode() == ChatMode::On && !current().line.text.empty(); }

void ChatTabs::bringForward(ChatTab& tab) {
  if (&tab.lines() == readBeside.get()) return;
  isLineBegun() ? tab.markUnread() : select(tab);
}

void ChatTabs::heardByNpcs(const std::string& text, bool isTyped) {
  if (isFarewell(text)) returnFromNpcs();
  said_ = text;
  begunBefore_ = isTyped ? std::nullopt : std::optional(current().line.text);
  const bool isForPlayer = isTyped && clockMillis() < greetsBackUntil_ && isGreeting(text, {});
  if (isForPlayer) greetsBackUntil_ = 0;
  answeredUntil_ = isForPlayer ? 0 : clockMillis() + kAnswerMs;
}

void ChatTabs::heardByPlayer(const std::string& text) {
  if (isGreetingFor(text, needed(session().localPlayer()).name())) greetsBackUntil_ = clockMillis() + kGreetsBackMs;
}

bool ChatTabs::isGreeted(std::string_view npc) const {
  return clockMillis() < answeredUntil_ && isGreeting(said_, npc);
}

std::optional<std::string> ChatTabs::begunBeforeCall(std::string_view npc) const {
  return isGreeted(npc) ? begunBefore_ : std::nullopt;
}

bool ChatTabs::isReadBack() const {
  const auto& bar = needed(bar_.currentTabPanel()).find<ScrollBar>("consoleScrollBar");
  return bar.value() < bar.maximum();
}

bool ChatTabs::isHeard() const {
  const auto isHim = [this](const Creature* creature) { return creature->isNpc() && creature->name() == npc_; };
  const Position at = needed(session().localPlayer()).position();
  return std::ranges::any_of(world().spectatorsInRange(at, false, kEarshot, kEarshot), isHim);
}

void ChatTabs::returnOnceAway() {
  if (!isHeard()) returnFromNpcs();
}

void ChatTabs::returnFromNpcs() {
  if (beforeNpcs_ && !isLineBegun()) select(*beforeNpcs_.get());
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
  tab->partner = partner;
  tab->isOfScript = false;
  return *tab;
}

ChatTab& ChatTabs::openChannel(const std::string& name, int id) {
  ChatTab* tab = ofChannel(id);
  if (tab && !tab->text().starts_with(name)) endChannel(*std::exchange(tab, nullptr));  // the id means another one now
  if (ChatTab* namesake = named(name); !tab && namesake && namesake->kind == Kind::Channel) tab = namesake;
  if (!tab) tab = &open(name, Kind::Channel);
  tab->channelId = id;
  tab->isOwnChannel = id == kOwnChannel;
  return *tab;
}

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
  if (&tab == &current()) select(local());
  bar_.removeTab(&tab);
  lightArrows();
}

void ChatTabs::endChannel(ChatTab& tab, bool stays) {
  // Without the tab, the rest of its line, or the next one, would be said aloud. What he has not read stays, too.
  if (!stays && tab.line.text.empty() && &tab != &current() && !tab.isUnread()) return remove(tab);
  tab.channelId.reset();
  tab.isOwnChannel = false;
  addText(tab, tr("You are no longer in this channel."), speak::kChannelOrange);
}

void ChatTabs::lightArrows() {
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
  if (tab.isLocked || tab.isDestroyed() || line->textAsAdded().empty()) return nullptr;
  if (options().showTimestampsInConsole) {
    const std::string stamp = formatLocalTime(unixTime(), "%H:%M ").value_or("");
    putInFront(line->shown, stamp);
    if (!line->added.empty()) line->added.insert(0, stamp);
  }
  line->color = style.color;
  line->speaker = speaker;
  tab.lines().add(line, maxLines_);
  if (!isReadElsewhere(tab) && speaker != session().characterName()) tab.markUnread();
  return line.get();
}

void ChatTabs::addPrivateText(const std::string& partner, const std::string& text, const LineStyle& style,
                              const std::string& speaker) {
  ChatTab* tab = style.npcChat ? &openNpcs() : withPartner(partner);
  if (!tab) tab = options().showPrivateMessagesInConsole ? &local() : &openPrivate(partner);
  if (style.npcChat) npc_ = partner;
  if (style.npcChat && isGreeted(partner) && tab != &current() && !isReadElsewhere(*tab)) {
    ChatTab& before = current();
    bringForward(*tab);
    if (tab == &current()) beforeNpcs_ = &before;
  }
  const bool wasUnread = tab->isUnread();
  addText(*tab, text, style, speaker);
  const bool isFarewellAnswered = style.npcChat && isFarewell(said_) && clockMillis() < answeredUntil_;
  if (isFarewellAnswered && !isReadElsewhere(*tab)) npc_.clear();  // what he says next is for others
  if (isFarewellAnswered && !wasUnread) tab->markRead();           // he need not go back for it
}

void ChatTabs::setMaxLines(std::int64_t count) {
  maxLines_ = static_cast<std::size_t>(std::max<std::int64_t>(count, 1));
  for (ChatTab* tab : all()) tab->lines().trimTo(maxLines_);
  if (readBeside) readBeside->trimTo(maxLines_);
}

}  // namespace qn::game_console

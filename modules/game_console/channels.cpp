/*
 * Keeps the chat's tabs in step with the server's channels, and stores for each character which
 * ones were open. The constructor connects the server's messages and the tabs' own signals to the
 * methods here. A choice of the player runs through choose, which opens the tab and notes the id
 * in asked_; the server's answer comes back through add. At a game's start rejoin asks for the
 * stored channels and notes them in rejoining_, which rememberOpen consults so that those still
 * awaited are not forgotten.
 */
#include "modules/game_console/channels.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_console {

namespace {

constexpr const char* kOpenChannels = "lastChannelsOpen";
constexpr int kFirstPassingId = 100;  // from here on, an id may mean another channel at the next login
constexpr int kRejoiningMs = 3000;

// Both must fit: id 0 alone does not make an entry that of the NPCs.
bool isNpcEntry(const event::Channel& channel) { return channel.id == 0 && channel.name == kNpcTabName; }
bool isLootEntry(const event::Channel& channel) {
  return channel.id == kLootChannel || equalsIgnoringCase(channel.name, "loot");
}

}  // namespace

Channels::Channels(Object* owner, ChatTabs& tabs, ChatInput& input, FloatingChat& floating)
    : owner_(owner), tabs_(tabs), input_(input), floating_(floating), list_(owner), guest_(owner) {
  connect(owner, Session::heard<event::ChannelList>(), [this](const event::ChannelList& list) {
    if (listRequests_.answered()) showList(list.channels);
  });
  connect(owner, Session::heard<event::OpenChannel>(),
          [this](const event::OpenChannel& open) { add(open.name, open.channelId); });
  connect(owner, Session::heard<event::OpenOwnPrivateChannel>(), [this](const event::OpenOwnPrivateChannel& open) {
    // Kept beyond the tab, because choose names the own channel with it later.
    ownName_ = open.name;
    add(open.name, open.channelId).isOwnChannel = true;
  });
  connect(owner, session().privateChatAsked, [this](const std::string& name) { writeIn(tabs_.openPrivate(name)); });
  // Unlike a conversation the player asks for, one opened by the server only marks its tab and
  // does not take the keys from him.
  connect(owner, Session::heard<event::OpenPrivateChannel>(), [this](const event::OpenPrivateChannel& open) {
    ChatTab& tab = tabs_.openPrivate(open.name);
    // Takes over the server's spelling: a tab opened as "bob" becomes "Bob". A tab whose text
    // differs in more than case keeps it.
    if (equalsIgnoringCase(tab.text(), open.name)) tab.setText(open.name);
    tab.markUnread();
  });
  connect(owner, Session::heard<event::CloseChannel>(), [this](const event::CloseChannel& close) {
    if (ChatTab* tab = tabs_.ofChannel(close.channelId)) tabs_.endChannel(*tab);
    rememberSoon();
  });
  connect(owner, tabs.opened, [this](ChatTab& tab) {
    connect(owner_, tab.destroyed, [this, &tab] {
      // A channel whose tab is closed while the client rejoins must not count as awaited, or
      // rememberOpen would store it again.
      if (tab.channelId) rejoining_.erase(*tab.channelId);
      rememberSoon();
    });
    rememberSoon();
  });
  connect(owner, Session::heard<event::ChannelEvent>(), [this](const event::ChannelEvent& change) { tell(change); });
}

ChatTab& Channels::add(const std::string& name, int id) {
  // Erasing tells whether the player was waiting for this id. His tab is then found by the id, as
  // its name may differ from the server's. If he has closed it meanwhile, a tab is opened as for
  // any other channel.
  ChatTab* asked = asked_.erase(id) ? tabs_.ofChannel(id) : nullptr;
  if (asked && !tabs_.named(name)) asked->setText(name);  // the list may name it in another way
  ChatTab& tab = asked ? *asked : tabs_.openChannel(name, id);
  // Channels the client joined by itself do not call for attention.
  if (!rejoining_.contains(id)) tab.markUnread();
  return tab;
}

void Channels::show(ChatTab& tab) {
  floating_.setHidden(false);
  tabs_.select(tab);
  input_.takeKeys();
}

void Channels::writeIn(ChatTab& tab) {
  show(tab);
  if (!input_.isOpen()) input_.pressEnter();
}

void Channels::joinHelp() {
  // Version 810 still uses 8, and 811 uses 9.
  const std::uint16_t id = session().clientVersion() <= 810 ? 8 : 9;
  ChatTab* open = tabs_.ofChannel(id);
  open ? show(*open) : choose({id, "Help"});
}

void Channels::tell(const event::ChannelEvent& change) {
  const char* format = channelEventFormat(change.kind);
  // A kind without a text is only logged, and an event for a channel without a tab is dropped.
  if (!format) return info("Unknown channel event type ({}).", static_cast<int>(change.kind));
  if (ChatTab* tab = tabs_.ofChannel(change.channelId))
    tabs_.addText(*tab, tr(format, change.name), speak::kChannelOrange);
}

// The list

void Channels::askForList() {
  // A window that is open already gets the keys, and no second request is sent.
  if (Widget* open = list_.get()) return open->focus();
  openList();
  listRequests_.send(request::RequestChannelList{});
}

Widget& Channels::openList() {
  Widget& window = list_.open("channelswindow", "buttonOpen", [this] { submitList(); });
  connect(owner_, window.destroyed, [this] { listRequests_.windowClosed(); });
  auto& list = window.find<ListView>("channelList");
  connect(owner_, list.activated, [this, &window] {
    // submitList prefers a written name to the chosen row, so the name has to go before the row
    // can count.
    window.find("openPrivateChannelWith").setText({});
    submitList();
  });
  // Up is a step of count - 1, which wraps without negative numbers: of 5 rows, row 2 leads to (2
  // + 4) % 5 = 1 and row 0 to 4. With no rows nothing is chosen, and the remainder is never taken
  // by zero.
  const auto step = [&list](std::size_t by) {
    if (list.count() > 0) list.select((list.selectedIndex().value_or(0) + by) % list.count());
  };
  keyboard().bindKeyPress(
      owner_, "Down", [step] { step(1); }, window);
  keyboard().bindKeyPress(
      owner_, "Up", [step, &list] { step(list.count() - 1); }, window);
  window.find("openPrivateChannelWith").focus();
  return window;
}

// The entries for NPCs and loot are added when the server's list lacks them. Entries without a
// name are then taken out, and the window is opened if it is not there.
void Channels::showList(std::vector<event::Channel> channels) {
  if (std::ranges::none_of(channels, isNpcEntry)) channels.push_back({0, kNpcTabName});
  if (std::ranges::none_of(channels, isLootEntry)) channels.push_back({kLootChannel, tr("Loot")});
  std::erase_if(channels, [](const event::Channel& channel) { return channel.name.empty(); });

  auto& list = (list_.get() ? *list_.get() : openList()).find<ListView>("channelList");
  if (list.count() > 0) return;  // he may have chosen one
  list.setItems(std::move(channels), &event::Channel::name,
                [](Widget& row, const event::Channel& channel) { row.setText(channel.name); });
  list.select(0);
}

void Channels::submitList() {
  const Widget* window = list_.get();
  if (!window) return;
  const std::string name(trim(window->find("openPrivateChannelWith").text()));
  const auto* selected = window->find<ListView>("channelList").selected<event::Channel>();
  if (name.empty() && !selected) return;
  // A copy, because the pointer leads into the list of the window that is closed next.
  const auto chosen = selected ? *selected : event::Channel();
  list_.close();  // whoever had the keys before has them again
  if (name.empty()) {
    // A written name wins over the chosen row. The player's own name is not sent, and he is told
    // why.
    choose(chosen);
  } else if (!equalsIgnoringCase(name, session().characterName())) {
    session().send(request::OpenPrivateChannel{name});
  } else if (auto* messages = loaded<TextMessages>()) {
    messages->displayFailure(tr("You cannot create a private chat channel with yourself."));
  }
}

// The entries for NPCs and loot live in the client alone, so their tabs open without a request.
void Channels::choose(event::Channel channel) {
  if (isNpcEntry(channel)) return show(tabs_.openNpcs());
  if (channel.id == kLootChannel) return show(tabs_.openChannel(channel.name, kLootChannel));
  if (channel.id == kOwnChannel) {
    session().send(request::OpenOwnChannel{});
    if (!ownName_.empty()) channel.name = ownName_;  // its tab may have outlived a lost connection
  } else {
    // Leaving comes first because some servers do not answer a join from someone who is still in.
    session().send(request::LeaveChannel{channel.id});
    session().send(request::JoinChannel{channel.id});
  }
  // Lets add recognize the answer and reuse the tab that is shown below.
  asked_.insert(channel.id);
  ChatTab* open = tabs_.ofChannel(channel.id);
  show(open ? *open : tabs_.openChannel(channel.name, channel.id));
}

// The own channel

void Channels::askForGuest(bool invites) {
  Widget& window = guest_.open("guestwindow", "ok", [this, invites] {
    const std::string name(trim(guest_.get()->find("characterName").text()));
    // Without a name the window stays open, and nothing is sent.
    if (name.empty()) return;
    invites ? session().send(request::InviteToOwnChannel{name}) : session().send(request::ExcludeFromOwnChannel{name});
    guest_.close();
  });
  window.setId(invites ? "inviteNameWindow" : "excludeNameWindow");
  window.setText(invites ? tr("Invite player") : tr("Exclude player"));
  connect(owner_, window.find("cancel").clicked, [this] { guest_.close(); });
  window.find("characterName").focus();
}

void Channels::closeWindows() {
  list_.close();
  guest_.close();
  // Comes after the closing, so that nothing of the old requests remains for the next game.
  listRequests_ = {};
}

// From one game to the next

void Channels::rememberSoon() {
  if (remembering_ && !remembering_->isExecuted()) return;
  remembering_ = addEvent(owner_, [this] {
    if (session().isOnline()) rememberOpen();  // its end closes them
  });
}

void Channels::rememberOpen() {
  if (!game_) return;  // it has not begun here, and they are not open yet
  // The whole node is read and written back, so the entries of other characters are kept.
  Record all = settings().node(kOpenChannels), open;
  for (const ChatTab* tab : tabs_.all())
    if (tab->channelId) open.set(tab->text(), *tab->channelId);
  // Channels that were asked for again but not yet answered have no tab so far. They are carried
  // over from the stored record, or a save in these first seconds would lose them.
  for (const auto& [name, id] : Record(all.get(character_).record()))
    if (rejoining_.contains(static_cast<int>(toNumber(id.asText()).value_or(-1)))) open.set(name, id);
  if (open.isEmpty())
    all.remove(character_);
  else
    all.set(character_, std::move(open));
  settings().set(kOpenChannels, std::move(all));
}

// Setting game_ here is what lets rememberOpen write at all. The sets are emptied first, since
// answers to an earlier game's requests will not come.
void Channels::rejoin(Object* game, bool wasConnectionLost) {
  game_ = game;
  rejoining_.clear();
  asked_.clear();
  const std::string& name = session().characterName();
  character_ = characterKey(name);
  Record all = settings().node(kOpenChannels);
  // An entry under the bare name is moved only if this character has none under its key, so
  // nothing newer is overwritten.
  if (const Value older = all.get(name); !older.isNone() && !all.has(character_)) {
    // Kept when servers were not told apart: the first one takes it over.
    all.remove(name);
    all.set(character_, older);
    settings().set(kOpenChannels, all);
  }
  const auto joinAgain = [this](int id) {
    if (id == kLootChannel)
      tabs_.openChannel(tr("Loot"), id);
    else if (rejoining_.insert(id).second)
      session().send(request::JoinChannel{static_cast<std::uint16_t>(id)});
  };
  if (wasConnectionLost) {
    if (ChatTab* own = tabs_.ownChannel()) tabs_.endChannel(*own, true);  // his guests have gone
    // Here ids from 100 on are joined again as well, unlike those from the settings below.
    for (const ChatTab* tab : tabs_.all())
      if (tab->channelId) joinAgain(*tab->channelId);
  }
  const Value open = all.get(character_);
  for (const auto& [name, stored] : open.record()) {
    const double id = toNumber(stored.asText()).value_or(-1);
    // A stored 5 is joined again, while 150 is passed over. The loot channel is let through by
    // name of its constant, and a value that is no number becomes -1 and is skipped.
    const bool isLasting = (id >= 0 && id < kFirstPassingId) || id == kLootChannel;
    if (isLasting && !tabs_.ofChannel(static_cast<int>(id))) joinAgain(static_cast<int>(id));
  }
  // After three seconds, channels that have neither answered nor a tab are given up, and the save
  // that follows drops them from the settings.
  scheduleEvent(
      game,
      [this] {
        rejoining_.clear();  // some servers do not answer those who are still in
        rememberOpen();
      },
      kRejoiningMs);
}

}  // namespace qn::game_console

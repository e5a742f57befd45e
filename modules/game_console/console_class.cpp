// The console as scripts know it.

#include "modules/game_console/menus.h"
#include "modules/game_console/saved_chat.h"

namespace qn {

using namespace game_console;

namespace {

using Text = const std::string&;
using AnyText = const std::optional<std::string>&;
using Kind = ChatTab::Kind;

// Goes through Console::chat(), which throws once the module has ended. An operation that starts
// here therefore fails with an error for a script that has kept the table, and does not reach for
// a chat that is gone.
ChatTabs& tabsOf(Console& console) { return console.chat().tabs; }

// The switch is a template argument, so that there is a plain function for each member, whose
// address can be given to operation(). A new switch of the filter needs just another line in
// type().
template <bool TalkFilter::*Switch>
bool isSwitchedOn(Console& console) {
  return console.chat().filter.*Switch;
}

/// The names of channels by their ids, and those of conversations by themselves.
Value openChannels(Console& console) {
  // A channel 9 called "Help" is entered as "9" with the value "Help", and a conversation with Ben
  // as "Ben" with the value "Ben". A tab that has neither a channel id nor a partner is left out.
  Record open;
  open.setNumbered(true);
  for (const ChatTab* tab : tabsOf(console).all()) {
    if (tab->channelId) open.set(std::to_string(*tab->channelId), tab->text());
    // A tab from addTab() may have been opened by openPrivate() and carry a partner although
    // nobody is talked to there. The flag isOfScript keeps it out of the conversations.
    if (!tab->partner.empty() && !tab->isOfScript) open.set(tab->text(), tab->text());
  }
  return open;
}

// Finds the tab by its name first, so that a script which calls this again gets the same tab and
// no second one. The caller receives the tab whether it is new or not.
ChatTab* addTab(Console& console, Text name, bool focus) {
  ChatTabs& tabs = tabsOf(console);
  ChatTab* tab = tabs.named(name);
  // Must be noted here: below, tab is set in either case and no longer tells whether it was there
  // before.
  const bool wasOpen = tab;
  if (!tab) {
    // The name of the NPCs' tab, in any case of letters, opens that tab itself and not a
    // conversation with a player so called. Other names become private tabs, as there is no
    // separate kind for scripts; the flag set next is what tells them apart.
    tab = equalsIgnoringCase(name, kNpcTabName) ? &tabs.openNpcs() : &tabs.openPrivate(name);
    tab->isOfScript = true;
  }
  // A new tab stays behind unless focus is set, but one that was open comes forward either way.
  // With addTab("Finds", false) called twice, the first call opens the tab in the background and
  // the second brings it forward.
  if (focus || wasOpen) tabs.bringForward(*tab);
  return tab;
}

// Scripts may give the name of a tab or the tab itself. Text is looked up among the open tabs, and
// anything else is converted to a tab.
void removeTab(Console& console, const Value& tabOrName) {
  ChatTab* tab = tabOrName.isText() ? tabsOf(console).named(tabOrName.text()) : fromValue<ChatTab*>(tabOrName);
  // A name that is not open yields null, and a script may still hold a tab that has been closed in
  // the meantime. In both cases nothing is done.
  if (tab && !tab->isDestroyed()) tabsOf(console).close(*tab);
}

// Does nothing without a tab or a text, so that addText() can pass on the result of its search
// unchecked. A speaker left out becomes the empty name.
void addTabText(Console& console, AnyText text, LineStyle style, ChatTab* tab, AnyText speaker) {
  if (tab && text) tabsOf(console).addText(*tab, *text, style, speaker.value_or(""));
}

// Registered below as qn::addText, because inside Console::type() the bare name would find the
// member function of Console. The same holds for sendMessage().
void addText(Console& console, AnyText text, LineStyle style, Text tab, AnyText speaker) {
  addTabText(console, text, style, tabsOf(console).named(tab), speaker);
}

// The place of the line depends on three things: whether the style is one of the NPC chat, whether
// a tab of that name is open, and whether the line belongs to a private command.
void addPrivateText(Console& console, Text text, LineStyle style, Text name, bool isPrivateCommand, AnyText speaker) {
  ChatTabs& tabs = tabsOf(console);
  ChatTab* tab = tabs.named(name);
  // Leaves the choice of the tab to ChatTabs. A line from Ben without a tab of his, and not marked
  // as a command, comes this way; in the tests it ends up in "Local Chat".
  if (style.npcChat || (!tab && !isPrivateCommand)) return tabs.addPrivateText(name, text, style, speaker.value_or(""));
  // Here the line goes to the open tab of that name. If there is none, it must belong to a private
  // command, since the other case has returned above, and "Local Chat" takes it.
  tabs.addText(tab ? *tab : tabs.local(), text, style, speaker.value_or(""));
}

// Writes into the current tab when the script names none. The script gets true or nil, not true or
// false: in the tests a line that a filter has swallowed gives true, and one that went out gives
// nil.
Value sendMessage(Console& console, Text text, ChatTab* tab) {
  return console.chat().sending.send(text, tab ? *tab : tabsOf(console).current()) ? Value(true) : Value();
}

}  // namespace

Class& Console::type() {
  // Built at the first call and kept until the program ends, whereas a Console lives only as long
  // as its module. No function here may therefore capture a console or its chat; each is handed
  // the console when it is called. The static storage also lets the reference returned at the end
  // stay valid.
  static Class c =
      Class::of<Console>("Console", Controller::type())
          .property("consoleController", [](Console& self) { return &self; })
          .property("SpeakTypesSettings", [](Console&) { return Value(speakStylesByName()); })
          .property("SpeakTypes", [](Console&) { return Value(speakStylesByMode()); })
          .property("SayModes", [](Console&) { return sayModeRecords(); })
          .property("ChannelEventFormats", [](Console&) { return Value(channelEventFormats()); })
          .property("LOOT_CHANNEL_ID", [](Console&) { return kLootChannel; })
          .property("OWNER_CHANNEL_ID", [](Console&) { return kOwnChannel; })
          .property("MAX_LINES", [](Console& self) { return tabsOf(self).maxLines(); })
          .property("consolePanel", [](Console& self) { return &self.ui(); })
          .property("consoleTabBar", [](Console& self) { return &tabsOf(self).bar(); })
          .property("consoleContentPanel", [](Console& self) { return &self.ui().find("consoleContentPanel"); })
          .property("consoleToggleChat", [](Console& self) { return &self.ui().find("toggleChat"); })
          .property("consoleTextEdit", [](Console& self) { return &self.chat().input.edit(); })
          .operation("getConsole", [](Console& self) { return &self.chat().input.edit(); })
          .operation("load", &Console::load)
          .operation("save", &Console::save)
          .signal(&Console::locateClicked)

          // Typing or walking
          .operation("isChatEnabled", &Console::isChatEnabled)
          .operation("isEnabledWASD", [](Console& self) { return !self.chat().input.isOpen(); })
          .operation("toggleChat", &Console::toggleChat)
          .operation("updateChatMode", [](Console& self) { self.chat().input.applyChoice(); })
          .operation("switchChat", [](Console& self, bool on) { self.chat().input.setOpen(on); })
          .operation("switchChatOnCall", &Console::switchChatOnCall)
          .operation("disableChatOnCall", [](Console& self) { self.chat().input.pressEscape(); })
          .operation("setTextEditText", &Console::setTextEditText)

          // Tabs
          .property("defaultTab", [](Console& self) { return &tabsOf(self).local(); })
          .property("serverTab", [](Console& self) { return &tabsOf(self).serverLog(); })
          .property("violationReportTab", [](Console& self) { return tabsOf(self).ofKind(Kind::OwnReport); })
          .property("channels", &openChannels)
          .operation("addTab", &addTab)
          .operation("removeTab", &removeTab)
          .operation("removeCurrentTab", [](Console& self) { tabsOf(self).close(tabsOf(self).current()); })
          .operation("getTab", [](Console& self, AnyText name) { return name ? tabsOf(self).named(*name) : nullptr; })
          .operation("getChannelTab", [](Console& self, int id) { return tabsOf(self).ofChannel(id); })
          .operation("getRuleViolationsTab", [](Console& self) { return tabsOf(self).ofKind(Kind::Violations); })
          .operation("getOwnPrivateTab", [](Console& self) { return tabsOf(self).ownChannel(); })
          .operation("getCurrentTab", [](Console& self) { return &tabsOf(self).current(); })
          .operation("addChannel",
                     [](Console& self, Text name, int id) {
                       // The tab is returned so that a script can go on with it, for instance in
                       // addTabText, sendMessage or removeTab, which take a tab. Later it can be
                       // found again by the id through getChannelTab.
                       ChatTab& tab = tabsOf(self).openChannel(name, id);
                       tabsOf(self).bringForward(tab);
                       return &tab;
                     })
          .operation("addPrivateChannel",
                     [](Console& self, Text receiver) {
                       // Unlike addTab, this does not set isOfScript, so a tab that is newly
                       // opened here counts as a real conversation and is listed in channels. It
                       // is also selected in every case, without a focus argument.
                       ChatTab& tab = tabsOf(self).openPrivate(receiver);
                       tabsOf(self).select(tab);
                       return &tab;
                     })

          // Lines
          .operation("addText", &qn::addText)
          .operation("addTabText", &addTabText)
          .operation("addPrivateText", &addPrivateText)
          .operation("applyMessagePrefixies",
                     [](Console&, AnyText name, std::optional<int> level, Text text) {
                       // A script may leave out the speaker and the level, which then count as the
                       // empty name and level 0. The text itself is required.
                       return withSpeaker(name.value_or(""), level.value_or(0), text);
                     })
          .operation("getHighlightedText",
                     [](Console& self, Text text, AnyText base, AnyText link) {
                       // Without colors from the script the text is white and its keywords are
                       // blue. Whether they are underlined is read at this moment, so markup that
                       // a script has already received is not changed by
                       // setShowHighlightedUnderline.
                       return keywordMarkup(text, tabsOf(self).underlinesKeywords, base.value_or("white"),
                                            link.value_or("#1f9ffe"));
                     })
          .operation("setShowHighlightedUnderline",
                     [](Console& self, bool on) { tabsOf(self).underlinesKeywords = on; })
          .operation("setMaxLines",
                     [](Console& self, const Value& count) {
                       // Takes a number or its text, so 500 and "500" mean the same, and rounds a
                       // fraction to a whole number. Text that is no number leaves the limit as it
                       // was.
                       if (const auto number = toNumber(count.asText()))
                         tabsOf(self).setMaxLines(roundToWhole(*number));
                     })
          .operation("removeTabLabelByName", [](Console&, ChatTab& tab, Text name) { tab.lines().removeSaidBy(name); })
          .operation("clearChannel", [](Console& self) { tabsOf(self).current().lines().clear(); })
          .operation("clearTabByName",
                     [](Console& self, Text name) {
                       // A name that is not open is passed over without an error, as scripts may
                       // ask for a tab that the player has closed.
                       if (ChatTab* tab = tabsOf(self).named(name)) tab->lines().clear();
                     })
          .operation("selectAll", [](Console&, LineView& buffer) { buffer.selectAll(); })
          .operation("clearSelection", [](Console&, LineView& buffer) { buffer.clearSelection(); })
          .operation("saveChannelMessages", [](Console&, ChatTab& tab, Text world, Text character,
                                               Text name) { saveChat(tab.lines(), world, character, name); })

          // Talking
          .property("messageHistory", [](Console& self) { return self.chat().input.history(); })
          .operation("sendMessage", &qn::sendMessage)
          .operation("sendCurrentMessage", [](Console& self) { self.chat().sending.sendInput(); })
          .operation("onConsoleTextClicked", [](Console& self, const Value&, Text keyword) { self.sayToNpcs(keyword); })
          .operation("addFilter", [](Console& self, Ref<Callable> filter) { self.chat().sending.addFilter(filter); })
          .operation("removeFilter",
                     [](Console& self, Ref<Callable> filter) { self.chat().sending.removeFilter(filter); })
          .operation("navigateMessageHistory", [](Console& self, int step) { self.chat().input.recall(step); })
          .operation("sayModeChange",
                     [](Console& self, std::optional<int> mode) { self.chat().input.setSayMode(mode); })
          .operation("setIgnoreNpcMessages", [](Console& self, bool on) { self.chat().hearing.ignoresNpcs = on; })

          // Windows
          .property("channelsWindow", [](Console& self) { return self.chat().channels.listWindow(); })
          .operation("doChannelListSubmit", [](Console& self) { self.chat().channels.submitList(); })
          .operation("openHelp", [](Console& self) { self.chat().channels.joinHelp(); })
          .operation("showOwnChannelPlayerWindow",
                     [](Console& self, AnyText type) { self.chat().channels.askForGuest(type == "invite"); })
          .operation("destroyOwnChannelNameWindows", [](Console& self) { self.chat().channels.closeGuestWindow(); })
          .operation("openPlayerReportRuleViolationWindow", [](Console& self) { self.chat().reports.openWindow(); })
          .operation("processViolation",
                     [](Console& self, Text name, Text text) { self.chat().reports.process(name, text); })
          .operation("onClickIgnoreButton", [](Console& self) { self.chat().filterWindow.open(); })

          // Who is not heard
          .operation("getIgnoredPlayers", [](Console& self) { return self.chat().filter.ignored.names(); })
          .operation("getWhitelistedPlayers", [](Console& self) { return self.chat().filter.whitelisted.names(); })
          .operation("isIgnored", [](Console& self, Text name) { return self.chat().filter.ignored.placeOf(name); })
          .operation("isWhitelisted",
                     [](Console& self, Text name) { return self.chat().filter.whitelisted.placeOf(name); })
          .operation("addIgnoredPlayer", [](Console& self, Text name) { self.chat().filter.ignore(name); })
          .operation("removeIgnoredPlayer", [](Console& self, Text name) { self.chat().filter.unignore(name); })
          .operation("addWhitelistedPlayer", [](Console& self, Text name) { self.chat().filter.whitelist(name); })
          .operation("removeWhitelistedPlayer", [](Console& self, Text name) { self.chat().filter.unwhitelist(name); })
          .operation("isUsingIgnoreList", &isSwitchedOn<&TalkFilter::useIgnoreList>)
          .operation("isUsingWhiteList", &isSwitchedOn<&TalkFilter::useWhiteList>)
          .operation("isIgnoringPrivate", &isSwitchedOn<&TalkFilter::privateMessages>)
          .operation("isIgnoringYelling", &isSwitchedOn<&TalkFilter::yelling>)
          .operation("isAllowingVIPs", &isSwitchedOn<&TalkFilter::allowVIPs>)
          .operation("loadCommunicationSettings", [](Console& self) { self.chat().filter.load(); })
          .operation("saveCommunicationSettings", [](Console& self) { self.chat().filter.save(); })

          // The read-only half, and the full view
          .property("readOnlyModeEnabled", [](Console& self) { return self.chat().readOnly.isOpen(); })
          .operation("activateReadOnlyMode",
                     [](Console& self, Text name) {
                       // When no tab has this name, the half stays as it is, open or closed, with
                       // whatever it shows.
                       if (ChatTab* tab = tabsOf(self).named(name)) self.chat().readOnly.show(*tab);
                     })
          .operation("toggleReadOnlyMode",
                     [](Console& self) {
                       // The half's own state decides, not a count of the calls, so the switch
                       // stays right when the half was opened or closed in another way. It opens
                       // with the tab that is current at the time of the call.
                       ReadOnlyHalf& half = self.chat().readOnly;
                       half.isOpen() ? half.close() : half.show(tabsOf(self).current());
                     })
          .operation("clearReadOnlyTab", [](Console& self) { self.chat().readOnly.clear(); })
          .operation("setExtendedView", [](Console& self, bool on) { self.chat().floating.setFullView(on); })
          .operation("extendedViewDraggable", [](Console& self, bool on) { self.chat().floating.setPinned(on); })
          .operation("extendedViewHide", [](Console& self, bool on) { self.chat().floating.setHidden(on); })
          .operation("extendedViewCanSee", [](Console& self, bool on) { self.chat().floating.setSeeThrough(on); })
          .operation("returnChat", [](Console& self) { self.chat().floating.setHidden(false); });
  return c;
}

}  // namespace qn

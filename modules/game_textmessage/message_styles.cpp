/*
 * Decides how messages look and where they go: their colour, console tab, console option and label
 * on the screen. A message mode leads through kModes to one of the shared styles, with another one
 * for some modes on clients before 1300, and kNamed offers the same styles by name. recordOf()
 * turns a style into a record for both of these listings. The last two functions deal with the
 * text itself: how long it stays visible and where it is cut.
 */
#include "modules/game_textmessage/message_styles.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/translation_marker.h"
#include "modules/client_options/options.h"
#include "modules/gamelib/text_colors.h"

namespace qn::game_textmessage {

namespace {

using namespace text_colors;

// N_ only marks these names for translation. The constants hold the untranslated text.
constexpr const char *kChat = N_("Local Chat"), *kLog = N_("Server Log"), *kLoot = N_("Loot");
constexpr const char *kHigh = "highCenterLabel", *kMiddle = "middleCenterLabel", *kLow = "lowCenterLabel",
                     *kStatus = "statusLabel", *kPrivate = "privateLabel";

// Pointers to members, so a style says which option it depends on and not how that option is set
// at the moment.
constexpr auto kInfos = &ConsoleOptions::showInfoMessagesInConsole;
constexpr auto kEvents = &ConsoleOptions::showEventMessagesInConsole;
constexpr auto kOwn = &ConsoleOptions::showStatusMessagesInConsole;
constexpr auto kOthers = &ConsoleOptions::showOthersStatusMessagesInConsole;

// The values stand for colour, tab, option, label and isLoot, in that order. A style without a
// label names no place on the screen, and a null option ties it to no setting.
constexpr MessageStyle kConsoleYellow{kYellow, kChat}, kConsoleOrange{kOrange, kChat}, kConsoleRed{kRed, kChat},
    kConsoleBlue{kBlue, kChat};
constexpr MessageStyle kCenterRed{kRed, kLog, nullptr, kLow}, kCenterGreen{kGreen, kLog, kInfos, kHigh},
    kCenterWhite{kWhite, kLog, kEvents, kMiddle}, kBottomWhite{kWhite, kLog, kEvents, kStatus};
constexpr MessageStyle kStatusLine{kWhite, kLog, kOwn, kStatus}, kStatusOwn{kWhite, kLog, kOwn},
    kStatusOthers{kWhite, kLog, kOthers}, kStatusSmall{kWhite, nullptr, nullptr, kStatus};
constexpr MessageStyle kPrivateTalk{kLightBlue, kChat, nullptr, kPrivate}, kPrivateRed{kRed, kChat},
    kToPlayer{kBlue, kChat};
// Named fields, because isNpcTalk lies behind others that keep their defaults.
constexpr MessageStyle kToNpc{.color = kBlue, .tab = kChat, .isNpcTalk = true},
    kFromNpc{.color = kLightBlue, .tab = kChat, .isNpcTalk = true};
constexpr MessageStyle kLootLine{kWhite, kLoot, kInfos, kHigh, true},
    kValuableLoot{kWhite, kLoot, kInfos, kStatus, true};
// Recognized by its address in recordOf(), so modes nobody shows here have to point to this very
// object.
constexpr MessageStyle kUnseen{};  // somebody else shows it

struct ModeStyle {
  MessageMode mode;
  const MessageStyle* style;
  const MessageStyle* before1300 = nullptr;  // where that differs
};

using enum MessageMode;
// Each mode has one row, as messageStyle() stops at the first match. Party, for example, is
// kStatusOwn from 1300 on and kCenterGreen before, while MonsterSay went to the console before
// 1300 and is unseen since.
constexpr ModeStyle kModes[] = {
    {Say, &kConsoleYellow},
    {Whisper, &kConsoleYellow},
    {Yell, &kConsoleYellow},
    {Spell, &kConsoleYellow},
    {RVRContinue, &kConsoleYellow},
    {BarkLow, &kConsoleOrange},
    {BarkLoud, &kConsoleOrange},
    {Red, &kConsoleRed},
    {GamemasterBroadcast, &kConsoleRed},
    {Blue, &kConsoleBlue},
    {Failure, &kStatusSmall},
    {TutorialHint, &kStatusSmall},
    {Login, &kBottomWhite},
    {Attention, &kBottomWhite},
    {Game, &kCenterWhite},
    {BeyondLast, &kCenterWhite},
    {Report, &kCenterWhite},
    {BoostedCreature, &kCenterWhite},
    {OfflineTrainning, &kCenterWhite},
    {Transaction, &kCenterWhite},
    {Status, &kStatusLine},
    {Warning, &kCenterRed},
    {GameHighlight, &kCenterRed},
    {Look, &kCenterGreen},
    {TradeNpc, &kCenterGreen},
    {PartyManagement, &kCenterGreen},
    {HotkeyUse, &kCenterGreen},
    {Loot, &kLootLine, &kCenterGreen},
    {ValuableLoot, &kValuableLoot, &kCenterGreen},
    {DamageDealed, &kStatusOwn},
    {DamageReceived, &kStatusOwn},
    {Heal, &kStatusOwn},
    {Exp, &kStatusOwn},
    {Guild, &kStatusOwn, &kCenterGreen},
    {Party, &kStatusOwn, &kCenterGreen},
    {DamageOthers, &kStatusOthers},
    {HealOthers, &kStatusOthers},
    {ExpOthers, &kStatusOthers},
    {PrivateFrom, &kPrivateTalk, &kFromNpc},
    {PrivateText, &kPrivateTalk},
    {PrivateTo, &kToPlayer},
    {GamemasterPrivateFrom, &kPrivateRed},
    {NpcTo, &kToNpc},
    {NpcFrom, &kFromNpc},
    {NpcFromStartBlock, &kFromNpc},
    {MonsterSay, &kUnseen, &kConsoleOrange},
    {MonsterYell, &kUnseen, &kConsoleOrange},
    {Channel, &kUnseen},
    {ChannelManagement, &kUnseen},
    {ChannelHighlight, &kUnseen},
    {RVRChannel, &kUnseen},
    {GamemasterChannel, &kUnseen},
    {Potion, &kUnseen},
};

// Every style above has a name here except kUnseen.
constexpr std::pair<const char*, const MessageStyle*> kNamed[] = {
    {"consoleYellow", &kConsoleYellow}, {"consoleRed", &kConsoleRed},      {"consoleOrange", &kConsoleOrange},
    {"consoleBlue", &kConsoleBlue},     {"centerRed", &kCenterRed},        {"centerGreen", &kCenterGreen},
    {"centerWhite", &kCenterWhite},     {"bottomWhite", &kBottomWhite},    {"status", &kStatusLine},
    {"statusOwn", &kStatusOwn},         {"othersStatus", &kStatusOthers},  {"statusSmall", &kStatusSmall},
    {"private", &kPrivateTalk},         {"privateRed", &kPrivateRed},      {"privatePlayerToPlayer", &kToPlayer},
    {"privatePlayerToNpc", &kToNpc},    {"privateNpcToPlayer", &kFromNpc}, {"loot", &kLootLine},
    {"valuableLoot", &kValuableLoot},
};

Record recordOf(const MessageStyle& style) {
  // The address is compared, not the content, and the result lacks even a colour. That tells an
  // unseen mode from a style that merely leaves its other fields out.
  if (&style == &kUnseen) return {};
  // Two hex digits for each channel, with a leading zero where needed: 194, 132 and 0 become
  // #C28400.
  Record record{{"color", fmt::format("#{:02X}{:02X}{:02X}", style.color.r, style.color.g, style.color.b)}};
  // From here on a field that isn't set is left out of the record, not stored as empty or false.
  if (style.tab) record.set("consoleTab", style.tab);
  if (style.option) record.set("consoleOption", optionName(style.option));
  if (style.label) record.set("screenTarget", style.label);
  if (style.isLoot) record.set("colored", true);
  if (style.isNpcTalk) record.set("npcChat", true);
  return record;
}

}  // namespace

// Null for a mode without a row, so callers have to check. A mode that is known but not shown
// gives kUnseen instead.
const MessageStyle* messageStyle(MessageMode mode, int clientVersion) {
  const auto* found = std::ranges::find(kModes, mode, &ModeStyle::mode);
  if (found == std::end(kModes)) return nullptr;
  // Version 1299 still takes before1300 if the row has one; 1300 takes style.
  return clientVersion < 1300 && found->before1300 ? found->before1300 : found->style;
}

std::vector<MessageMode> styledModes() {
  std::vector<MessageMode> modes;
  for (const ModeStyle& row : kModes) modes.push_back(row.mode);
  return modes;
}

Record messageStylesByName() {
  Record all;
  for (const auto& [name, style] : kNamed) all.append(name, recordOf(*style));
  return all;
}

Record messageStylesByMode(int clientVersion) {
  Record all;
  all.setNumbered(true);
  // The modes come from kModes itself, so messageStyle() finds each of them and its result can be
  // dereferenced.
  for (MessageMode mode : styledModes())
    all.append(toValue(mode).asText(), recordOf(*messageStyle(mode, clientVersion)));
  return all;
}

// Grows by 50 for each byte within fixed bounds: 60 bytes would give 3000 and are raised to 4000,
// 120 bytes give 6000, and from 200 bytes on it stays at 10000.
int visibleTime(const std::string& text) {
  constexpr std::size_t kPerByte = 50, kLeast = 4000, kMost = 10'000;
  return static_cast<int>(std::clamp(text.size() * kPerByte, kLeast, kMost));
}

// Cuts after 8 lines or about 500 bytes, whichever comes first. The dots are added after the cut,
// so the result can be 4 bytes longer than the limit.
std::string shortened(const std::string& text) {
  constexpr std::size_t kMostBytes = 500, kMostLines = 8;  // a sign with some points fits
  std::size_t end = 0;
  // Moves end to the line break behind each line. From the second round on the search starts one
  // past the last break, or it would find the same one again. Without a further break, end becomes
  // the length of the text.
  for (std::size_t line = 0; line < kMostLines && end < text.size(); ++line)
    end = std::min(text.find('\n', end + (line > 0)), text.size());
  // Returned whole only if the loop reached the end of the text within the byte limit.
  if (end <= kMostBytes && end == text.size()) return text;
  if (end > kMostBytes) {
    // Between two words, and not in the name of an item.
    end = text.rfind(' ', kMostBytes);
    // A brace opened before the cut and closed after it, or not at all, means that the cut would
    // split a name. With braces at 480 and 510 and a space at 495, the cut moves to the last space
    // before 480.
    if (const std::size_t open = text.rfind('{', end); open != text.npos && text.find('}', open) > end)
      end = text.rfind(' ', open);
    // Without a space to cut at, or with one only at the very start, the text is cut at the byte
    // limit, even within a word.
    if (end == text.npos || end == 0) end = kMostBytes;
  }
  return text.substr(0, end) + " ...";
}

}  // namespace qn::game_textmessage

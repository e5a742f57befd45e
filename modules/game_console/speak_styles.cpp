/*
 * Decides how talk looks and whether it also stands on the map, by looking a message mode up in a
 * fixed table of modes. Each entry there points to one of the shared style constants, so several
 * modes can have the same look. C++ callers get pointers into these tables, which stay valid for
 * the whole run, or null for a mode that has no entry. Scripts get the same data as records that
 * are built anew on each call.
 */
#include "modules/game_console/speak_styles.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/translation_marker.h"

namespace qn::game_console {

namespace {

using namespace speak;
using enum MessageMode;

// The styles that scripts can find by name. kToPlayer and kReportAnswerTo stand only here: no
// entry of kHeard leads to them.
constexpr const SpeakStyle* kStyles[] = {
    &kNone,       &kSay,         &kWhisper,          &kYell,           &kBroadcast,     &kPrivate,    &kPrivateRed,
    &kToPlayer,   &kToNpc,       &kFromNpc,          &kChannelYellow,  &kChannelWhite,  &kChannelRed, &kChannelOrange,
    &kMonsterSay, &kMonsterYell, &kReportAnswerFrom, &kReportAnswerTo, &kReportContinue};

struct Heard {
  MessageMode mode;
  const SpeakStyle* style;
  bool isSeenOnMap = false;
};
// The search takes the first match, so a mode belongs here once. Spell, BarkLow, BarkLoud and
// Potion have an entry with kNone, which is not the same as no entry: styleOfTalk gives a style
// for them, not null.
constexpr Heard kHeard[] = {
    {Say, &kSay, true},
    {Whisper, &kWhisper, true},
    {Yell, &kYell, true},
    {GamemasterBroadcast, &kBroadcast},
    {PrivateTo, &kPrivate},
    {PrivateFrom, &kPrivate},
    {GamemasterPrivateFrom, &kPrivateRed},
    {NpcTo, &kToNpc},
    {NpcFrom, &kFromNpc, true},
    {NpcFromStartBlock, &kFromNpc, true},
    {MessageMode::Channel, &kChannelYellow},
    {ChannelManagement, &kChannelWhite},
    {RVRChannel, &kChannelWhite},
    {GamemasterChannel, &kChannelRed},
    {ChannelHighlight, &kChannelOrange},
    {MonsterSay, &kMonsterSay, true},
    {MonsterYell, &kMonsterYell, true},
    {RVRContinue, &kReportContinue},
    {RVRAnswer, &kReportAnswerFrom},
    {Spell, &kNone, true},
    {BarkLow, &kNone, true},
    {BarkLoud, &kNone, true},
    {Potion, &kNone},
};

constexpr SayMode kSayModes[] = {
    {&kWhisper, "/images/ui/console_whisper"}, {&kSay, "/images/ui/console_say"}, {&kYell, "/images/ui/console_yell"}};

/// In the order of ChannelChange.
constexpr const char* kEventFormats[] = {N_("%s joined the channel."), N_("%s left the channel."),
                                         N_("%s has been invited to the channel."),
                                         N_("%s has been removed from the channel.")};

const Heard* heardIn(MessageMode mode) {
  const Heard* found = std::ranges::find(kHeard, mode, &Heard::mode);
  return found == std::end(kHeard) ? nullptr : found;
}

// kNone is recognised by its address, so a copy of it would be written out like any other style
// instead of giving an empty record.
Record recordOf(const SpeakStyle& style) {
  if (&style == &kNone) return {};
  const Color color = style.color;
  // The colour becomes six hexadecimal digits: kAmber with 0xf6, 0xa7, 0x31 gives "#F6A731".
  Record record{{"speakType", toValue(style.speakType)},
                {"color", fmt::format("#{:02X}{:02X}{:02X}", color.r, color.g, color.b)}};
  // An Npc style also counts as private, so its record gets both "private" and "npcChat".
  if (style.isPrivate()) record.set("private", true);
  if (style.kind == SpeakStyle::Npc) record.set("npcChat", true);
  if (style.kind == SpeakStyle::MapOnly) record.set("hideInConsole", true);
  return record;
}

}  // namespace

LineStyle LineStyle::ofValue(const Value& value) {
  // Kept in a variable because the reference to its fields is used until the return.
  const Value content = value.plain();
  const Record& fields = content.record();
  return {fromValue<std::optional<Color>>(fields.get("color")), fields.get("npcChat").isTrue(),
          fields.get("colored").isTrue()};
}

const SpeakStyle* styleOfTalk(MessageMode mode) { return heardIn(mode) ? heardIn(mode)->style : nullptr; }

bool isSeenOnMap(MessageMode mode) { return heardIn(mode) && heardIn(mode)->isSeenOnMap; }

std::span<const SayMode> sayModes() { return kSayModes; }

const char* channelEventFormat(ChannelChange change) {
  // A negative value would turn into a huge index here, so the one comparison below covers both
  // ends.
  const auto index = static_cast<std::size_t>(change);
  return index < std::size(kEventFormats) ? kEventFormats[index] : nullptr;
}

Record speakStylesByName() {
  Record all;
  for (const SpeakStyle* style : kStyles) all.append(style->name, recordOf(*style));
  return all;
}

Record speakStylesByMode() {
  Record all;
  all.setNumbered(true);
  for (const Heard& heard : kHeard) all.append(toValue(heard.mode).asText(), recordOf(*heard.style));
  return all;
}

List sayModeRecords() {
  List all;
  for (const SayMode& mode : kSayModes) all.push_back(Record{{"speakTypeDesc", mode.style->name}, {"icon", mode.icon}});
  return all;
}

Record channelEventFormats() {
  Record all;
  all.setNumbered(true);
  // The size is read before the entry is added, so the keys run from "0" to "3", the positions in
  // kEventFormats.
  for (const char* format : kEventFormats) all.append(std::to_string(all.size()), format);
  return all;
}

}  // namespace qn::game_console

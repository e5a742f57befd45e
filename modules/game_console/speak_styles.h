#pragma once

#include <optional>
#include <span>

#include "engine/base/geometry.h"
#include "engine/protocol/numbers.h"

namespace qn::game_console {

/// How a line looks in its tab.
struct LineStyle {
  std::optional<Color> color;  // none: the tab's own
  bool npcChat = false;        // words in braces can be clicked
  bool colored = false;        // the text is markup of coloured pieces

  /// From a script's table, of which every field may be missing.
  static LineStyle ofValue(const Value& value);
};

/// One way of talking.
struct SpeakStyle {
  enum Kind { Public, Private, Npc, MapOnly };

  const char* name;
  MessageMode speakType;  // in which the client says it
  Color color;
  Kind kind = Public;

  bool isPrivate() const { return kind == Private || kind == Npc; }
  operator LineStyle() const { return {color, kind == Npc}; }
};

namespace speak {

constexpr Color kYellow{0xff, 0xff, 0x00}, kRed{0xf5, 0x5e, 0x5e}, kCyan{0x5f, 0xf7, 0xf7}, kViolet{0x9f, 0x9d, 0xfd},
    kWhite{0xff, 0xff, 0xff}, kAmber{0xf6, 0xa7, 0x31}, kPeach{0xff, 0x9a, 0x57}, kOrange{0xfe, 0x65, 0x00};

inline constexpr SpeakStyle kNone{"none", {}, {}, SpeakStyle::MapOnly};
inline constexpr SpeakStyle kSay{"say", MessageMode::Say, kYellow};
inline constexpr SpeakStyle kWhisper{"whisper", MessageMode::Whisper, kYellow};
inline constexpr SpeakStyle kYell{"yell", MessageMode::Yell, kYellow};
inline constexpr SpeakStyle kBroadcast{"broadcast", MessageMode::GamemasterBroadcast, kRed};
inline constexpr SpeakStyle kPrivate{"private", MessageMode::PrivateTo, kCyan, SpeakStyle::Private};
inline constexpr SpeakStyle kPrivateRed{"privateRed", MessageMode::GamemasterTo, kRed, SpeakStyle::Private};
inline constexpr SpeakStyle kToPlayer{"privatePlayerToPlayer", MessageMode::PrivateTo, kViolet, SpeakStyle::Private};
inline constexpr SpeakStyle kToNpc{"privatePlayerToNpc", MessageMode::NpcTo, kViolet, SpeakStyle::Npc};
inline constexpr SpeakStyle kFromNpc{"privateNpcToPlayer", MessageMode::NpcFrom, kCyan, SpeakStyle::Npc};
inline constexpr SpeakStyle kChannelYellow{"channelYellow", MessageMode::Channel, kYellow};
inline constexpr SpeakStyle kChannelWhite{"channelWhite", MessageMode::ChannelManagement, kWhite};
inline constexpr SpeakStyle kChannelRed{"channelRed", MessageMode::GamemasterChannel, kRed};
inline constexpr SpeakStyle kChannelOrange{"channelOrange", MessageMode::ChannelHighlight, kAmber};
inline constexpr SpeakStyle kMonsterSay{"monsterSay", MessageMode::MonsterSay, kPeach, SpeakStyle::MapOnly};
inline constexpr SpeakStyle kMonsterYell{"monsterYell", MessageMode::MonsterYell, kPeach, SpeakStyle::MapOnly};
inline constexpr SpeakStyle kReportAnswerFrom{"rvrAnswerFrom", MessageMode::RVRAnswer, kOrange};
inline constexpr SpeakStyle kReportAnswerTo{"rvrAnswerTo", MessageMode::RVRAnswer, kOrange};
inline constexpr SpeakStyle kReportContinue{"rvrContinue", MessageMode::RVRContinue, kYellow};

}  // namespace speak

/// The style of what is heard in a mode; none for a mode in which nobody talks.
const SpeakStyle* styleOfTalk(MessageMode mode);
/// Whether it stands over the speaker.
bool isSeenOnMap(MessageMode mode);

/// The places of the say-mode button, which count from 1.
struct SayMode {
  const SpeakStyle* style;
  const char* icon;
};
constexpr int kUsualSayMode = 2;
std::span<const SayMode> sayModes();

/// What a channel says of a member, with a placeholder for his name; none for an unknown change.
const char* channelEventFormat(ChannelChange change);

// The same tables for scripts.

Record speakStylesByName();
Record speakStylesByMode();
List sayModeRecords();
Record channelEventFormats();

}  // namespace qn::game_console

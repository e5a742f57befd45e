/*
 * Carries chat both ways: requests to speak, to join, leave and open channels and to invite or
 * exclude others, and events with what was said and which channels opened, closed or changed.
 * Several names, such as Talk and OpenPrivateChannel, exist in both namespaces with different
 * fields, so the namespace decides which is meant. Events hold the names of speakers and channels
 * as OneLine, while spoken text stays a plain string.
 */
#pragma once

#include "engine/protocol/records.h"

// What is said, and where.

namespace qn::request {

struct Talk {
  std::string text;
};
DESCRIBE(Talk, text)

struct TalkInChannel {
  MessageMode mode{};
  std::uint16_t channelId = 0;
  std::string text;
};
DESCRIBE(TalkInChannel, mode, channelId, text)

struct TalkPrivately {
  MessageMode mode{};
  // Two strings side by side: swapping them in a brace initialiser compiles and would send the
  // text as the name.
  std::string receiver, text;
};
DESCRIBE(TalkPrivately, mode, receiver, text)

struct RequestChannelList {};
DESCRIBE(RequestChannelList)

struct JoinChannel {
  std::uint16_t channelId = 0;
};
DESCRIBE(JoinChannel, channelId)

struct LeaveChannel {
  std::uint16_t channelId = 0;
};
DESCRIBE(LeaveChannel, channelId)

struct OpenPrivateChannel {
  std::string name;
};
DESCRIBE(OpenPrivateChannel, name)

struct OpenOwnChannel {};
DESCRIBE(OpenOwnChannel)

struct InviteToOwnChannel {
  std::string name;
};
DESCRIBE(InviteToOwnChannel, name)

struct ExcludeFromOwnChannel {
  std::string name;
};
DESCRIBE(ExcludeFromOwnChannel, name)

struct CloseNpcChannel {};
DESCRIBE(CloseNpcChannel)

/// Who may see where this character is.
struct SendLocateOptions {
  bool allowAll = false, allowGuildMember = false, allowPartyMember = false, allowVipList = false,
       allowCharacterWhiteList = false, allowGuildWhiteList = false;
  // The lists to add and the lists to remove travel separately, so a name is taken off by putting
  // it in a remove list.
  std::vector<std::string> characterWhiteList, removeCharacter, guildWhiteList, removeGuild;
};
DESCRIBE(SendLocateOptions, allowAll, allowGuildMember, allowPartyMember, allowVipList, allowCharacterWhiteList,
         allowGuildWhiteList, characterWhiteList, removeCharacter, guildWhiteList, removeGuild)

}  // namespace qn::request

namespace qn::event {

struct Talk {
  OneLine name;
  std::uint16_t level = 0;
  MessageMode mode{};
  std::string text;
  // Not optional, so 0 stands here as well when nothing was set. Judge by mode whether the channel
  // matters.
  std::uint16_t channelId = 0;
  // Absent when the speech has no place, which is not the same as the position 0, 0, 0.
  std::optional<Position> pos;
};
DESCRIBE(Talk, name, level, mode, text, channelId, pos)

struct TextMessage {
  MessageMode mode{};
  std::string text;
};
DESCRIBE(TextMessage, mode, text)

struct Channel {
  std::uint16_t id = 0;
  OneLine name;
};
DESCRIBE(Channel, id, name)

struct ChannelList {
  std::vector<Channel> channels;
};
DESCRIBE(ChannelList, channels)

struct OpenChannel {
  std::uint16_t channelId = 0;
  OneLine name;
};
DESCRIBE(OpenChannel, channelId, name)

struct CloseChannel {
  std::uint16_t channelId = 0;
};
DESCRIBE(CloseChannel, channelId)

struct OpenPrivateChannel {
  // Unlike the other events that open a channel, this one brings no number, so the name is all
  // there is to find it by.
  OneLine name;
};
DESCRIBE(OpenPrivateChannel, name)

struct OpenOwnPrivateChannel {
  std::uint16_t channelId = 0;
  OneLine name;
};
DESCRIBE(OpenOwnPrivateChannel, channelId, name)

struct ChannelEvent {
  std::uint16_t channelId = 0;
  OneLine name;
  ChannelChange kind{};
};
DESCRIBE(ChannelEvent, channelId, name, kind)

struct LocateOptions {
  // The same fields in the same order as request::SendLocateOptions. The two are separate types,
  // so a new option has to be added to both.
  bool allowAll = false, allowGuildMember = false, allowPartyMember = false, allowVipList = false,
       allowCharacterWhiteList = false, allowGuildWhiteList = false;
  std::vector<std::string> characterWhiteList, removeCharacter, guildWhiteList, removeGuild;
};
DESCRIBE(LocateOptions, allowAll, allowGuildMember, allowPartyMember, allowVipList, allowCharacterWhiteList,
         allowGuildWhiteList, characterWhiteList, removeCharacter, guildWhiteList, removeGuild)

}  // namespace qn::event

#pragma once

#include <cstdint>

// The numbers that client, server and scripts share. Scripts see the members under the same names (enum_names.h).

namespace qn {

inline constexpr int kHighestFloor = 0, kLowestFloor = 15;
/// The lowest floor above ground: below it lie the caves, whose visitors see only them.
inline constexpr int kGroundFloor = 7;

enum class Direction : std::uint8_t { North, East, South, West, NorthEast, SouthEast, SouthWest, NorthWest, Invalid };

enum class Skull : std::uint8_t { None, Yellow, Green, White, Red, Black, Orange };

enum class Emblem : std::uint8_t { None, Green, Red, Blue, Member, Other };

enum class Shield : std::uint8_t {
  None,
  WhiteYellow,
  WhiteBlue,
  Blue,
  Yellow,
  BlueSharedExp,
  YellowSharedExp,
  BlueNoSharedExpBlink,
  YellowNoSharedExpBlink,
  BlueNoSharedExp,
  YellowNoSharedExp,
  Gray
};

enum class CreatureType : std::uint8_t { Player, Monster, Npc, SummonOwn, SummonOther, Hidden };

enum class NpcIcon : std::uint8_t { None, Chat, Trade, Quest, TradeQuest, Traveler, Hireling = 7 };

enum class Skill : std::uint8_t {
  Fist,
  Club,
  Sword,
  Axe,
  Distance,
  Shielding,
  Fishing,
  CriticalChance,
  CriticalDamage,
  LifeLeechChance,
  LifeLeechAmount,
  ManaLeechChance,
  ManaLeechAmount,
  Fatal,
  Dodge,
  Momentum,
  Transcendence
};

enum class InventorySlot : std::uint8_t { Other, Head, Neck, Back, Body, Right, Left, Leg, Feet, Finger, Ammo, Purse };

/// Whose spell or weapon an effect or a missile shows.
enum class EffectSource : std::uint8_t { Default, Own, OtherPlayer, Creature, BossArea };

enum class FightMode : std::uint8_t { Offensive = 1, Balanced, Defensive };
enum class ChaseMode : std::uint8_t { DontChase, ChaseOpponent };
enum class PvpMode : std::uint8_t { WhiteDove, WhiteHand, YellowHand, RedFist };

/// As the client and all its creatures count them; the server's own databases count otherwise.
enum class Vocation : std::uint8_t {
  None,
  Knight,
  Paladin,
  Sorcerer,
  Druid,
  Monk,
  EliteKnight = 11,
  RoyalPaladin,
  MasterSorcerer,
  ElderDruid,
  ExaltedMonk
};

enum class CombatElement : std::uint8_t {
  Physical,
  Fire,
  Earth,
  Energy,
  Ice,
  Holy,
  Death,
  Healing,
  Drown,
  LifeDrain,
  ManaDrain,
  Agony,
  Agony2  // some servers' other number for it
};

/// Bits of the player's conditions.
enum class PlayerState : std::uint64_t {
  Poison = 1 << 0,
  Burn = 1 << 1,
  Energy = 1 << 2,
  Drunk = 1 << 3,
  ManaShield = 1 << 4,
  Paralyze = 1 << 5,
  Haste = 1 << 6,
  Swords = 1 << 7,
  Drowning = 1 << 8,
  Freezing = 1 << 9,
  Dazzled = 1 << 10,
  Cursed = 1 << 11,
  PartyBuff = 1 << 12,
  PzBlock = 1 << 13,
  Pz = 1 << 14,
  Bleeding = 1 << 15,
  LesserHex = 1 << 16,
  Hungry = LesserHex,
  IntenseHex = 1 << 17,
  GreaterHex = 1 << 18,
  Rooted = 1 << 19,
  Feared = 1 << 20,
  LairTaint1 = 1 << 21,
  LairTaint2 = 1 << 22,
  LairTaint3 = 1 << 23,
  LairTaint4 = 1 << 24,
  LairTaint5 = 1 << 25,
  NewManaShield = 1 << 26,
  Agony = 1 << 27,
  Powerless = 1 << 28,
  Mentored = 1 << 29
};

/// In which manner a text is said or shown.
enum class MessageMode : std::uint8_t {
  Say = 1,
  Whisper = 2,
  Yell = 3,
  PrivateFrom = 4,
  PrivateTo = 5,
  Attention = 6,
  Channel = 7,
  BarkLoud = 8,
  BarkLow = 9,
  Blue = 10,
  NpcTo = 11,
  BoostedCreature = 12,
  ChannelHighlight = 13,
  ChannelManagement = 14,
  DamageOthers = 15,
  Exp = 16,
  ExpOthers = 17,
  Failure = 18,
  Game = 19,
  PartyManagement = 20,
  DamageDealed = 21,
  DamageReceived = 22,
  Heal = 23,
  GameHighlight = 24,
  GamemasterBroadcast = 25,
  GamemasterChannel = 26,
  GamemasterPrivateFrom = 27,
  GamemasterTo = 28,
  Guild = 29,
  HealOthers = 30,
  HotkeyUse = 31,
  Login = 32,
  Look = 33,
  MonsterSay = 34,
  Loot = 35,
  MonsterYell = 36,
  NpcFromStartBlock = 37,
  OfflineTrainning = 38,
  Party = 39,
  MarketError = 40,
  Potion = 41,
  RVRAnswer = 42,
  RVRChannel = 43,
  RVRContinue = 44,
  Red = 45,
  Report = 46,
  Spell = 47,
  Status = 48,
  TradeNpc = 49,
  Transaction = 50,
  NpcFrom = 51,
  TutorialHint = 52,
  ValuableLoot = 53,
  Warning = 54,
  BeyondLast = 55,
  PrivateText = 254
};

/// What a player owns without carrying it as items.
enum class ResourceType : std::uint8_t {
  BankBalance = 0,
  GoldEquipped = 1,
  Coins = 10,
  PreyWildcards,
  TaskHunting,
  BountyPoints,
  Soulseals,
  DailyRewardStreak,
  LesserFragment,
  GreaterFragment,
  LesserGems,
  RegularGems,
  GreaterGems,
  CharmPoints,
  CharmPointsMaximum,
  MinorCharmEchoes,
  MinorCharmEchoesMaximum,
  ForgeDust = 70,
  ForgeSliver,
  ForgeCores,
  TransferableCoins = 91
};

/// Higher ones are listed first.
enum class VipState : std::uint8_t { Offline, Pending, Training, Online };

enum class ChannelChange : std::uint8_t { Join, Leave, Invite, Exclude };
enum class DeathKind : std::uint8_t { Regular, Blessed, Other };
enum class ExperienceRate : std::uint8_t { Base, Voucher, XpBoost, LowLevel, StaminaMultiplier };
enum class Impact : std::uint8_t { Healing, DamageDealt, DamageReceived };

/// Bits of the blessings that a player has.
enum class Blessing : std::uint16_t {
  Adventurer = 1 << 0,
  TwistOfFate = 1 << 1,
  WisdomOfSolitude = 1 << 2,
  SparkOfPhoenix = 1 << 3,
  FireOfSuns = 1 << 4,
  SpiritualShielding = 1 << 5,
  EmbraceOfQuend = 1 << 6,
  HeartOfMountain = 1 << 7,
  BloodOfMountain = 1 << 8
};

/// Where an inspected thing is, and what kind it is.
enum class InspectionType : std::uint8_t { NormalObject, NpcTrade, PlayerTrade, Cyclopedia, Creature };

/// The encyclopaedia's pages about a character.
enum class CharacterInfo : std::uint8_t {
  GeneralStats,
  CombatStats,
  RecentDeaths,
  RecentKills,
  Items,
  Appearances,
  StoreSummary,
  Badges,
  OffenceStats,
  DefenceStats,
  MiscStats
};

/// Store offers that other windows lead to.
enum class UsefulOffer : std::uint8_t { InstantReward, TaskHuntingThirdSlot };

// What logins say about an account and its client.
enum class OsType : std::uint16_t { Linux = 1, Windows = 2 };
enum class AccountStatus : std::uint8_t { Ok, Frozen, Suspended };
enum class SubscriptionStatus : std::uint8_t { Free, Premium };
enum class PreviewState : std::uint8_t { Default };
inline constexpr std::uint32_t kPictureSignature = 0x51504943;

/// Extended opcodes that client and server use themselves; others belong to modules.
enum class ExtendedId : std::uint8_t { Locale = 1, Shop = 201, KillTasks = 215 };

}  // namespace qn

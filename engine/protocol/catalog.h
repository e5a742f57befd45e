/*
 * Binds protocol opcodes to structs and turns received bytes back into calls on a handler. Two
 * type lists, one per direction, hold the bindings, and they exist only at compile time. readEvent
 * and readRequest pick the list; dispatch indexes tables built from it by opcode, asks whether the
 * message exists in the stream's dialect, and runs the reader for that message, which fills a
 * struct and hands it to the handler's on(). The caller takes the opcode off the stream first, so
 * the stream must stand at the body when either function is called.
 */
#pragma once

#include "engine/base/signal.h"
#include "engine/protocol/message.h"
#include "engine/protocol/messages/actions.h"
#include "engine/protocol/messages/character.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"
#include "engine/protocol/messages/containers.h"
#include "engine/protocol/messages/cyclopedia.h"
#include "engine/protocol/messages/dialogs.h"
#include "engine/protocol/messages/forge.h"
#include "engine/protocol/messages/hunting.h"
#include "engine/protocol/messages/imbuing.h"
#include "engine/protocol/messages/inspection.h"
#include "engine/protocol/messages/loot.h"
#include "engine/protocol/messages/map.h"
#include "engine/protocol/messages/market.h"
#include "engine/protocol/messages/outfits.h"
#include "engine/protocol/messages/party.h"
#include "engine/protocol/messages/player.h"
#include "engine/protocol/messages/prey.h"
#include "engine/protocol/messages/proficiency.h"
#include "engine/protocol/messages/quests.h"
#include "engine/protocol/messages/rewards.h"
#include "engine/protocol/messages/session.h"
#include "engine/protocol/messages/sounds.h"
#include "engine/protocol/messages/store.h"
#include "engine/protocol/messages/tasks.h"
#include "engine/protocol/messages/timed_square.h"
#include "engine/protocol/messages/trade.h"
#include "engine/protocol/messages/vips.h"
#include "engine/protocol/messages/wheel.h"

// Every message between client and server. Only who reads messages of all kinds needs this header; to send some, their
// own header in messages/ and message.h are enough.

namespace qn {

/// A message's name, its opcode, and its struct; When or Since around the struct says where the message exists. To add
/// one, describe its struct in messages/ and give it a free opcode here.
template <FixedText Name, std::uint8_t Opcode, class T>
struct Message {
  using Body = T;
  // text is part of a template argument, and such an object lives as long as the program, so the
  // pointer can be kept without a copy. The name plays no part in reading: dispatch goes by opcode
  // alone, and opcodesDiffer does not compare names. The two lists may share one, as "ping" does,
  // which is 30 as an event and 4 as a request.
  static constexpr const char* name = Name.text;
  // The opcode is one byte, so a number above 255 in a list is a narrowing conversion and does not
  // compile. This is also why tables of 256 entries cover every opcode there can be. Both ends
  // must agree on the number, as dispatch recognizes a received message by nothing else.
  static constexpr std::uint8_t opcode = Opcode;
  // A struct without a wrapper exists in every dialect, so the argument is not looked at and has
  // no name. The function is still needed, with the same signature as in the specialization below,
  // because dispatch puts a pointer to it in its table for each message, wrapped or not.
  static bool exists(const Dialect&) { return true; }
};
// Chosen when T has a static travels() that takes a dialect, as the wrappers do. The arguments are
// the same as in the general template, so the constraint alone decides. Body is then the type of
// the wrapper's value and not the wrapper itself, so handlers deal with the struct inside and
// never see When or Since. A message struct must not have such a travels() of its own, or it would
// land here and need a value as well.
template <FixedText Name, std::uint8_t Opcode, class T>
requires requires(const Dialect& dialect) { T::travels(dialect); }
struct Message<Name, Opcode, T> {
  using Body = decltype(T::value);
  // Repeated because a specialization takes over nothing from the general template. Code that
  // walks the lists asks for the same four members in either form, so a member added to one must
  // be added to the other.
  static constexpr const char* name = Name.text;
  // The number stays taken in dialects that lack the message. opcodesDiffer counts it like any
  // other, so two messages of one list cannot share an opcode even if no dialect has both: event
  // 105 belongs to "onHarmonyChange" with or without Feature::GameVocationMonk.
  static constexpr std::uint8_t opcode = Opcode;
  // Unlike the opcode, the answer depends on the dialect at run time, so dispatch asks for it with
  // each message received. The wrapper alone decides; the struct inside knows nothing of dialects
  // here, and moving a message to another condition means changing its line in the list.
  static bool exists(const Dialect& dialect) { return T::travels(dialect); }
};

// Most numbers from 240 on are free for events, and from 141 on for requests; one that is taken does not compile.

using Events = boost::mp11::mp_list<
    // session
    Message<"loginSuccess", 23, event::LoginSuccess>, Message<"playerInfo", 56, event::PlayerInfo>,
    Message<"initGame", 10, event::InitGame>, Message<"onGameStart", 15, event::GameStart>,
    Message<"onGameUpdateNeeded", 17, event::GameUpdateNeeded>, Message<"onGameLoginError", 20, event::GameLoginError>,
    Message<"onLoginAdvice", 21, event::LoginAdvice>, Message<"onLoginWait", 22, event::LoginWait>,
    Message<"onGameSessionEnd", 24, event::GameSessionEnd>, Message<"challenge", 31, event::Challenge>,
    Message<"pingBack", 29, event::PingBack>, Message<"ping", 30, event::Ping>,
    Message<"onExtendedOpcode", 50, event::ExtendedOpcode>,
    // map
    Message<"mapTiles", 57, event::MapTiles>, Message<"onAddThing", 58, event::AddThing>,
    Message<"onRemoveThing", 59, event::RemoveThing>, Message<"creatureMove", 60, event::CreatureMove>,
    Message<"onTurn", 61, event::Turn>,
    Message<"onCreatureHealthPercentChange", 62, event::CreatureHealthPercentChange>,
    Message<"onCreatureOutfitChange", 63, event::CreatureOutfitChange>,
    Message<"onCreatureSpeedChange", 241, event::CreatureSpeedChange>,
    Message<"onSkullChange", 64, event::SkullChange>, Message<"onShieldChange", 65, event::ShieldChange>,
    Message<"onEmblemChange", 66, event::EmblemChange>, Message<"onTypeChange", 67, event::TypeChange>,
    Message<"onIconChange", 68, event::IconChange>, Message<"onIconsChange", 69, event::IconsChange>,
    Message<"onMissle", 70, event::Missle>, Message<"onAnimatedText", 71, event::AnimatedText>,
    Message<"mapAwareRange", 51, event::MapAwareRange>, Message<"attachEffect", 52, event::AttachEffect>,
    Message<"detachEffect", 53, event::DetachEffect>, Message<"creatureShader", 54, event::CreatureShader>,
    Message<"mapShader", 55, event::MapShader>, Message<"onChangeWorldTime", 72, event::ChangeWorldTime>,
    Message<"onMarkAdded", 73, event::MarkAdded>, Message<"onMarkRemoved", 74, event::MarkRemoved>,
    Message<"timedSquare", 37, event::TimedSquare>,
    // actions
    Message<"onTeleport", 75, event::Teleport>, Message<"onWalkCancel", 76, event::WalkCancel>,
    // containers
    Message<"onContainerOpen", 77, event::ContainerOpen>, Message<"onContainerClose", 78, event::ContainerClose>,
    Message<"onAddItem", 79, event::AddItem>, Message<"onRemoveItem", 80, event::RemoveItem>,
    Message<"onContainerUpdateItem", 81, event::ContainerUpdateItem>,
    Message<"onInventoryChange", 82, event::InventoryChange>,
    Message<"updateInventoryItems", 83, event::UpdateInventoryItems>, Message<"onHotkeyItems", 84, event::HotkeyItems>,
    // player
    Message<"onExperienceChange", 85, event::ExperienceChange>, Message<"onLevelChange", 86, event::LevelChange>,
    Message<"onHealthChange", 87, event::HealthChange>, Message<"onManaChange", 88, event::ManaChange>,
    Message<"onManaShieldChange", 89, When<Feature::GameManaShield, event::ManaShieldChange>>,
    Message<"onSoulChange", 90, event::SoulChange>, Message<"onFreeCapacityChange", 91, event::FreeCapacityChange>,
    Message<"onTotalCapacityChange", 92, event::TotalCapacityChange>,
    Message<"onBaseCapacityChange", 93, event::BaseCapacityChange>,
    Message<"onStaminaChange", 94, event::StaminaChange>,
    Message<"onOfflineTrainingChange", 95, event::OfflineTrainingChange>,
    Message<"onRegenerationChange", 96, event::RegenerationChange>, Message<"onSpeedChange", 97, event::SpeedChange>,
    Message<"onBaseSpeedChange", 98, event::BaseSpeedChange>,
    Message<"onMagicLevelChange", 99, event::MagicLevelChange>,
    Message<"onBaseMagicLevelChange", 100, event::BaseMagicLevelChange>,
    Message<"onSkillChange", 101, event::SkillChange>, Message<"onBaseSkillChange", 102, event::BaseSkillChange>,
    Message<"onStatesChange", 103, event::StatesChange>, Message<"onVocationChange", 104, event::VocationChange>,
    Message<"onHarmonyChange", 105, When<Feature::GameVocationMonk, event::HarmonyChange>>,
    Message<"onSereneChange", 106, When<Feature::GameVocationMonk, event::SereneChange>>,
    Message<"onBlessingsChange", 107, event::BlessingsChange>,
    Message<"onFlatDamageHealingChange", 108, Since<1410, event::FlatDamageHealingChange>>,
    Message<"onAttackInfoChange", 109, Since<1410, event::AttackInfoChange>>,
    Message<"onConvertedDamageChange", 110, Since<1410, event::ConvertedDamageChange>>,
    Message<"onImbuementsChange", 111, Since<1410, event::ImbuementsChange>>,
    Message<"onDefenseInfoChange", 112, Since<1410, event::DefenseInfoChange>>,
    Message<"onCombatAbsorbValuesChange", 113, Since<1410, event::CombatAbsorbValuesChange>>,
    Message<"onForgeBonusesChange", 114, Since<1410, event::ForgeBonusesChange>>,
    Message<"onExperienceRateChange", 115, event::ExperienceRateChange>,
    Message<"onMultiOfflineTrainingDialog", 27, event::MultiOfflineTrainingDialog>,
    Message<"onResourcesBalanceChange", 116, event::ResourcesBalanceChange>,
    Message<"onSpellsChange", 117, event::SpellsChange>,
    Message<"onTakeScreenshot", 118, Since<1180, event::TakeScreenshot>>,
    // combat
    Message<"onAttackingCreatureChange", 119, event::AttackingCreatureChange>,
    Message<"onFollowingCreatureChange", 120, event::FollowingCreatureChange>,
    Message<"onSpellCooldown", 121, event::SpellCooldown>,
    Message<"onSpellGroupCooldown", 122, event::SpellGroupCooldown>,
    Message<"onMultiUseCooldown", 123, event::MultiUseCooldown>, Message<"onPassiveData", 124, event::PassiveData>,
    Message<"onDeath", 40, event::Death>,
    Message<"onUnjustifiedPointsChange", 125, When<Feature::GameUnjustifiedPoints, event::UnjustifiedPointsChange>>,
    Message<"onOpenPvpSituationsChange", 126, When<Feature::GameUnjustifiedPoints, event::OpenPvpSituationsChange>>,
    // party
    Message<"onPartyMembersChange", 127, event::PartyMembersChange>,
    Message<"onPartyAnalyzer", 43, event::PartyAnalyzer>,
    // chat
    Message<"onTalk", 128, event::Talk>, Message<"onTextMessage", 129, event::TextMessage>,
    Message<"onChannelList", 130, event::ChannelList>, Message<"onOpenChannel", 131, event::OpenChannel>,
    Message<"onCloseChannel", 132, event::CloseChannel>,
    Message<"onOpenPrivateChannel", 133, event::OpenPrivateChannel>,
    Message<"onOpenOwnPrivateChannel", 134, event::OpenOwnPrivateChannel>,
    Message<"onChannelEvent", 135, event::ChannelEvent>, Message<"onLocateOptions", 136, event::LocateOptions>,
    // dialogs
    Message<"onModalDialog", 137, event::ModalDialog>, Message<"onGameEditText", 138, event::GameEditText>,
    Message<"onGameEditList", 139, event::GameEditList>, Message<"onGmActions", 11, event::GmActions>,
    Message<"bugReport", 26, event::BugReport>, Message<"onRuleViolationChannel", 140, event::RuleViolationChannel>,
    Message<"onRuleViolationRemove", 141, event::RuleViolationRemove>,
    Message<"onRuleViolationCancel", 142, event::RuleViolationCancel>,
    Message<"onRuleViolationLock", 143, event::RuleViolationLock>,
    // vips
    Message<"onAddVip", 144, event::AddVip>, Message<"onVipStateChange", 145, event::VipStateChange>,
    Message<"onVipGroupChange", 146, event::VipGroupChange>,
    // trade
    Message<"onNpcChatWindow", 28, event::NpcChatWindow>,
    Message<"onNpcChatWindowClosed", 147, event::NpcChatWindowClosed>,
    Message<"onOpenNpcTrade", 148, event::OpenNpcTrade>, Message<"onPlayerGoods", 149, event::PlayerGoods>,
    Message<"onCloseNpcTrade", 150, event::CloseNpcTrade>, Message<"onGameOwnTrade", 151, event::GameOwnTrade>,
    Message<"onGameCounterTrade", 152, event::GameCounterTrade>,
    Message<"onGameCloseTrade", 153, event::GameCloseTrade>,
    // loot
    Message<"onSupplyStash", 41, Since<1180, event::SupplyStash>>,
    Message<"specialContainer", 42, event::SpecialContainer>,
    Message<"onQuickLootContainers", 154, event::QuickLootContainers>,
    // market
    Message<"onMarketEnter", 155, When<Feature::GamePlayerMarket, event::MarketEnter>>,
    Message<"onMarketLeave", 156, When<Feature::GamePlayerMarket, event::MarketLeave>>,
    Message<"onMarketReadOffer", 157, When<Feature::GamePlayerMarket, event::MarketReadOffer>>,
    Message<"onMarketBrowse", 158, When<Feature::GamePlayerMarket, event::MarketBrowse>>,
    Message<"onMarketDetail", 159, When<Feature::GamePlayerMarket, event::MarketDetail>>,
    // inspection
    Message<"onItemDetail", 160, Since<1281, event::ItemDetail>>,
    Message<"onInspectionObject", 161, Since<1281, event::InspectionObject>>,
    Message<"onCharacterInspection", 162, Since<1281, event::CharacterInspection>>,
    Message<"onInspectionState", 163, Since<1281, event::InspectionState>>,
    // cyclopedia
    Message<"onBestiaryCategories", 164, Since<1310, event::BestiaryCategories>>,
    Message<"onBestiaryOverview", 165, Since<1310, event::BestiaryOverview>>,
    Message<"onBestiaryCreature", 166, Since<1310, event::BestiaryCreature>>,
    Message<"onCyclopediaTracker", 167, Since<1310, event::CyclopediaTracker>>,
    Message<"onBosstiaryInfo", 168, Since<1310, event::BosstiaryInfo>>,
    Message<"onBossSlots", 169, Since<1310, event::BossSlots>>,
    Message<"onCharmData", 170, Since<1310, event::CharmData>>,
    Message<"onHouseList", 246, Since<1310, event::HouseList>>,
    Message<"onHouseActionResult", 247, Since<1310, event::HouseActionResult>>,
    // character
    Message<"onCharacterGeneralStats", 171, Since<1310, event::CharacterGeneralStats>>,
    Message<"onCharacterBadges", 172, Since<1310, event::CharacterBadges>>,
    Message<"onCharacterCombatStats", 173, Since<1310, event::CharacterCombatStats>>,
    Message<"onCyclopediaCharacterOffenceStats", 174, Since<1410, event::CyclopediaCharacterOffenceStats>>,
    Message<"onCyclopediaCharacterDefenceStats", 175, Since<1410, event::CyclopediaCharacterDefenceStats>>,
    Message<"onCyclopediaCharacterMiscStats", 176, Since<1410, event::CyclopediaCharacterMiscStats>>,
    Message<"onCharacterRecentDeaths", 177, Since<1310, event::CharacterRecentDeaths>>,
    Message<"onCharacterRecentKills", 178, Since<1310, event::CharacterRecentKills>>,
    Message<"onCharacterItems", 179, Since<1310, event::CharacterItems>>,
    Message<"onCharacterAppearances", 180, Since<1310, event::CharacterAppearances>>,
    Message<"onParseCyclopediaStoreSummary", 181, Since<1310, event::ParseCyclopediaStoreSummary>>,
    // hunting
    Message<"onLootStats", 182, event::LootStats>, Message<"onSupplyTracker", 183, event::SupplyTracker>,
    Message<"onImpactTracker", 184, event::ImpactTracker>, Message<"onKillTracker", 185, event::KillTracker>,
    Message<"onBossCooldown", 186, event::BossCooldown>, Message<"onClientEvent", 187, event::ClientEvent>,
    Message<"onUpdateImbuementTracker", 188, Since<1100, event::UpdateImbuementTracker>>,
    Message<"onTutorialHint", 189, Since<1521, event::TutorialHint>>,
    // quests
    Message<"onQuestLog", 190, event::QuestLog>, Message<"onQuestLine", 191, event::QuestLine>,
    Message<"onQuestTracker", 192, Since<1280, event::QuestTracker>>,
    Message<"onUpdateQuestTracker", 193, Since<1280, event::UpdateQuestTracker>>,
    Message<"onHighscores", 194, Since<1310, event::Highscores>>,
    // prey
    Message<"onPreyLocked", 195, When<Feature::GamePrey, event::PreyLocked>>,
    Message<"onPreyInactive", 196, When<Feature::GamePrey, event::PreyInactive>>,
    Message<"onPreyActive", 197, When<Feature::GamePrey, event::PreyActive>>,
    Message<"onPreySelection", 198, When<Feature::GamePrey, event::PreySelection>>,
    Message<"onPreySelectionChangeMonster", 199, When<Feature::GamePrey, event::PreySelectionChangeMonster>>,
    Message<"onPreyListSelection", 200, When<Feature::GamePrey, event::PreyListSelection>>,
    Message<"onPreyWildcardSelection", 201, When<Feature::GamePrey, event::PreyWildcardSelection>>,
    Message<"onPreyTimeLeft", 202, When<Feature::GamePrey, event::PreyTimeLeft>>,
    Message<"onPreyFreeRerolls", 203, When<Feature::GamePrey, event::PreyFreeRerolls>>,
    Message<"onPreyRerollPrice", 204, When<Feature::GamePrey, event::PreyRerollPrice>>,
    // tasks
    Message<"onBountyServerData", 205, Since<1512, event::BountyServerData>>,
    Message<"onBountyKillUpdate", 206, Since<1512, event::BountyKillUpdate>>,
    Message<"onPreferredServerData", 207, Since<1512, event::PreferredServerData>>,
    Message<"onWeeklyServerData", 208, Since<1512, event::WeeklyServerData>>,
    Message<"onWeeklyKillUpdate", 209, Since<1512, event::WeeklyKillUpdate>>,
    Message<"onShopData", 210, Since<1512, event::ShopData>>,
    Message<"onShopResult", 211, Since<1512, event::ShopResult>>,
    Message<"onSoulsealsData", 212, Since<1512, event::SoulsealsData>>,
    // forge
    Message<"onOpenForge", 213, When<Feature::GameForgeConvergence, event::OpenForge>>,
    Message<"onForgeData", 214, When<Feature::GameForgeConvergence, event::ForgeData>>,
    Message<"onForgeResult", 215, When<Feature::GameForgeConvergence, event::ForgeResult>>,
    Message<"onForgeHistory", 216, When<Feature::GameForgeConvergence, event::ForgeHistory>>,
    // imbuing
    Message<"onOpenImbuingWindow", 217, event::OpenImbuingWindow>,
    Message<"onImbuementItem", 218, event::ImbuementItem>, Message<"onImbuementScroll", 219, event::ImbuementScroll>,
    Message<"onCloseImbuingWindow", 220, event::CloseImbuingWindow>,
    Message<"onMessageDialog", 221, event::MessageDialog>,
    // proficiency
    Message<"onWeaponProficiencyInfo", 230, When<Feature::GameProficiency, event::WeaponProficiencyInfo>>,
    Message<"onWeaponProficiencyExperience", 231, When<Feature::GameProficiency, event::WeaponProficiencyExperience>>,
    // sounds
    Message<"onSoundEffect", 49, When<Feature::GameAnthem, event::SoundEffect>>,
    // wheel
    Message<"onDestinyWheel", 232, Since<1310, event::DestinyWheel>>,
    // store
    Message<"storeButtonIndicators", 25, event::StoreButtonIndicators>, Message<"coinBalance", 223, event::CoinBalance>,
    Message<"purchaseDataRequest", 225, event::PurchaseDataRequest>,
    Message<"onStoreInit", 233, When<Feature::GameIngameStore, event::StoreInit>>,
    Message<"onParseStoreGetCoin", 242, When<Feature::GameIngameStore, event::ParseStoreGetCoin>>,
    Message<"onParseStoreGetCategories", 251, When<Feature::GameIngameStore, event::ParseStoreGetCategories>>,
    Message<"onParseStoreCreateHome", 234, When<Feature::GameIngameStore, event::ParseStoreCreateHome>>,
    Message<"onParseStoreCreateProducts", 252, When<Feature::GameIngameStore, event::ParseStoreCreateProducts>>,
    Message<"onParseStoreOfferDescriptions", 235, When<Feature::GameIngameStore, event::ParseStoreOfferDescriptions>>,
    Message<"onParseStoreGetPurchaseStatus", 254, When<Feature::GameIngameStore, event::ParseStoreGetPurchaseStatus>>,
    Message<"onParseStoreError", 224, When<Feature::GameIngameStore, event::ParseStoreError>>,
    Message<"onParseStoreGetHistory", 253, When<Feature::GameIngameStore, event::ParseStoreGetHistory>>,
    // rewards
    Message<"onOpenRewardWall", 226, event::OpenRewardWall>, Message<"onCloseRewardWall", 227, event::CloseRewardWall>,
    Message<"onServerError", 237, event::ServerError>, Message<"onDailyReward", 228, event::DailyReward>,
    Message<"onRewardHistory", 229, event::RewardHistory>, Message<"onDailyRewardState", 222, event::DailyRewardState>,
    Message<"onRestingArea", 236, event::RestingArea>, Message<"onBlessingsDialog", 238, event::BlessingsDialog>,
    // outfits
    Message<"onOutfitWindow", 239, event::OutfitWindow>,
    Message<"creaturePaperdolls", 240, When<Feature::GameCreaturePaperdoll, event::CreaturePaperdolls>>>;

using Requests = boost::mp11::mp_list<
    // session
    Message<"loginWorld", 2, request::LoginWorld>, Message<"safeLogout", 3, request::SafeLogout>,
    Message<"ping", 4, request::Ping>, Message<"pingBack", 5, request::PingBack>,
    Message<"sendExtendedOpcode", 50, request::SendExtendedOpcode>,
    // actions
    Message<"walk", 6, request::Walk>, Message<"autoWalk", 7, request::AutoWalk>,
    Message<"stopWalk", 8, request::StopWalk>, Message<"turn", 9, request::Turn>,
    Message<"teleportTo", 10, Since<1289, request::TeleportTo>>, Message<"look", 11, request::Look>,
    Message<"use", 12, request::Use>, Message<"useWith", 13, request::UseWith>,
    Message<"useInventoryItem", 14, Since<780, request::UseInventoryItem>>,
    Message<"useInventoryItemWith", 15, Since<780, request::UseInventoryItemWith>>,
    Message<"equipItem", 16, Since<910, request::EquipItem>>, Message<"move", 17, request::Move>,
    Message<"moveToParentContainer", 18, request::MoveToParentContainer>, Message<"rotate", 19, request::Rotate>,
    Message<"wrap", 20, request::Wrap>,
    Message<"browseField", 21, When<Feature::GameBrowseField, request::BrowseField>>,
    // containers
    Message<"openContainer", 22, request::OpenContainer>, Message<"closeContainer", 23, request::CloseContainer>,
    Message<"openParentContainer", 24, request::OpenParentContainer>,
    Message<"seekInContainer", 25, When<Feature::GameContainerPagination, request::SeekInContainer>>,
    // player
    Message<"startOfflineTraining", 26, request::StartOfflineTraining>,
    // combat
    Message<"attack", 27, request::Attack>, Message<"cancelAttack", 28, request::CancelAttack>,
    Message<"follow", 29, request::Follow>, Message<"cancelFollow", 30, request::CancelFollow>,
    Message<"cancelAttackAndFollow", 31, request::CancelAttackAndFollow>,
    Message<"setFightMode", 32, request::SetFightMode>, Message<"setChaseMode", 33, request::SetChaseMode>,
    Message<"setSafeFight", 34, request::SetSafeFight>,
    Message<"setPVPMode", 35, When<Feature::GamePVPMode, request::SetPVPMode>>,
    // party
    Message<"inviteToParty", 36, request::InviteToParty>, Message<"joinParty", 37, request::JoinParty>,
    Message<"revokePartyInvitation", 38, request::RevokePartyInvitation>,
    Message<"passPartyLeadership", 39, request::PassPartyLeadership>,
    Message<"sharePartyExperience", 40, request::SharePartyExperience>, Message<"leaveParty", 41, request::LeaveParty>,
    Message<"resetPartyAnalyzer", 42, request::ResetPartyAnalyzer>,
    Message<"switchPartyAnalyzerPrices", 43, request::SwitchPartyAnalyzerPrices>,
    // chat
    Message<"talk", 44, request::Talk>, Message<"talkInChannel", 45, request::TalkInChannel>,
    Message<"talkPrivately", 46, request::TalkPrivately>,
    Message<"requestChannelList", 47, request::RequestChannelList>, Message<"joinChannel", 48, request::JoinChannel>,
    Message<"leaveChannel", 49, request::LeaveChannel>, Message<"openPrivateChannel", 51, request::OpenPrivateChannel>,
    Message<"openOwnChannel", 52, request::OpenOwnChannel>,
    Message<"inviteToOwnChannel", 53, request::InviteToOwnChannel>,
    Message<"excludeFromOwnChannel", 54, request::ExcludeFromOwnChannel>,
    Message<"closeNpcChannel", 55, request::CloseNpcChannel>,
    Message<"sendLocateOptions", 56, request::SendLocateOptions>,
    // dialogs
    Message<"answerModalDialog", 57, request::AnswerModalDialog>,
    Message<"sendEditedText", 58, request::SendEditedText>, Message<"sendEditedList", 59, request::SendEditedList>,
    Message<"reportRuleViolation", 60, request::ReportRuleViolation>, Message<"reportBug", 61, request::ReportBug>,
    Message<"openRuleViolation", 62, request::OpenRuleViolation>,
    Message<"closeRuleViolation", 63, request::CloseRuleViolation>,
    Message<"cancelRuleViolation", 64, request::CancelRuleViolation>,
    // vips
    Message<"addVip", 65, request::AddVip>, Message<"removeVip", 66, request::RemoveVip>,
    Message<"editVip", 67, request::EditVip>, Message<"editVipGroup", 68, request::EditVipGroup>,
    // trade
    Message<"buyFromNpc", 69, request::BuyFromNpc>, Message<"sellToNpc", 70, request::SellToNpc>,
    Message<"inspectNpcItem", 71, request::InspectNpcItem>, Message<"closeNpcTrade", 72, request::CloseNpcTrade>,
    Message<"offerTrade", 73, request::OfferTrade>, Message<"inspectTradeItem", 74, request::InspectTradeItem>,
    Message<"acceptTrade", 75, request::AcceptTrade>, Message<"rejectTrade", 76, request::RejectTrade>,
    // loot
    Message<"stowInStash", 77, Since<1410, request::StowInStash>>,
    Message<"withdrawFromStash", 78, request::WithdrawFromStash>,
    Message<"quickLoot", 79, When<Feature::GameThingQuickLoot, request::QuickLoot>>,
    Message<"sendQuickLootList", 80, When<Feature::GameThingQuickLoot, request::SendQuickLootList>>,
    Message<"sendLootContainer", 81, request::SendLootContainer>,
    // market
    Message<"leaveMarket", 82, When<Feature::GamePlayerMarket, request::LeaveMarket>>,
    Message<"browseMarket", 83, When<Feature::GamePlayerMarket, request::BrowseMarket>>,
    Message<"acceptMarketOffer", 84, When<Feature::GamePlayerMarket, request::AcceptMarketOffer>>,
    Message<"createMarketOffer", 85, When<Feature::GamePlayerMarket, request::CreateMarketOffer>>,
    Message<"cancelMarketOffer", 86, When<Feature::GamePlayerMarket, request::CancelMarketOffer>>,
    // inspection
    Message<"inspectObject", 87, Since<1281, request::InspectObject>>,
    Message<"inspectNormalObject", 88, Since<1281, request::InspectNormalObject>>,
    Message<"inspectCharacter", 89, Since<1281, request::InspectCharacter>>,
    // cyclopedia
    Message<"requestBestiaryCategories", 90, Since<1310, request::RequestBestiaryCategories>>,
    Message<"requestBestiaryOverview", 91, Since<1310, request::RequestBestiaryOverview>>,
    Message<"requestBestiaryCreature", 92, Since<1310, request::RequestBestiaryCreature>>,
    Message<"setRaceTracking", 93, Since<1310, request::SetRaceTracking>>,
    Message<"requestBosstiaryInfo", 94, Since<1310, request::RequestBosstiaryInfo>>,
    Message<"requestBossSlots", 95, Since<1310, request::RequestBossSlots>>,
    Message<"sendBossSlotAction", 96, Since<1310, request::SendBossSlotAction>>,
    Message<"buyCharmRune", 97, Since<1310, request::BuyCharmRune>>,
    Message<"requestHouses", 173, Since<1310, request::RequestHouses>>,
    Message<"bidHouse", 98, Since<1310, request::BidHouse>>,
    Message<"moveOutHouse", 99, Since<1310, request::MoveOutHouse>>,
    Message<"transferHouse", 100, Since<1310, request::TransferHouse>>,
    Message<"cancelHouseTransfer", 101, Since<1310, request::CancelHouseTransfer>>,
    Message<"acceptHouseTransfer", 102, Since<1310, request::AcceptHouseTransfer>>,
    Message<"rejectHouseTransfer", 103, Since<1310, request::RejectHouseTransfer>>,
    // character
    Message<"requestCharacterInfo", 104, Since<1310, request::RequestCharacterInfo>>,
    // hunting
    Message<"requestImbuementDurations", 105, Since<1100, request::RequestImbuementDurations>>,
    Message<"changeTutorialVocation", 106, Since<1521, request::ChangeTutorialVocation>>,
    // quests
    Message<"requestQuestLog", 107, request::RequestQuestLog>,
    Message<"requestQuestLine", 108, request::RequestQuestLine>,
    Message<"sendQuestTracker", 208, Since<1280, request::SendQuestTracker>>,
    Message<"requestHighscore", 109, Since<1310, request::RequestHighscore>>,
    // prey
    Message<"requestPreyState", 110, When<Feature::GamePrey, request::RequestPreyState>>,
    Message<"sendPreyAction", 111, When<Feature::GamePrey, request::SendPreyAction>>,
    // tasks
    Message<"sendBountyTaskAction", 112, Since<1512, request::SendBountyTaskAction>>,
    Message<"upgradeBountyTalisman", 113, Since<1512, request::UpgradeBountyTalisman>>,
    Message<"sendBountyPreferredAction", 114, Since<1512, request::SendBountyPreferredAction>>,
    Message<"sendWeeklyTaskAction", 115, Since<1512, request::SendWeeklyTaskAction>>,
    Message<"requestTaskShop", 116, Since<1512, request::RequestTaskShop>>,
    Message<"buyTaskShopOffer", 117, Since<1512, request::BuyTaskShopOffer>>,
    Message<"fightSoulseal", 118, Since<1512, request::FightSoulseal>>,
    // forge
    Message<"requestPortableForge", 119, When<Feature::GameForgeConvergence, request::RequestPortableForge>>,
    Message<"sendForgeAction", 120, When<Feature::GameForgeConvergence, request::SendForgeAction>>,
    Message<"requestForgeHistory", 121, When<Feature::GameForgeConvergence, request::RequestForgeHistory>>,
    // imbuing
    Message<"selectImbuementItem", 122, request::SelectImbuementItem>,
    Message<"selectImbuementScroll", 123, request::SelectImbuementScroll>,
    Message<"applyImbuement", 124, request::ApplyImbuement>, Message<"clearImbuement", 125, request::ClearImbuement>,
    Message<"closeImbuingWindow", 126, request::CloseImbuingWindow>,
    // proficiency
    Message<"sendWeaponProficiencyAction", 127, When<Feature::GameProficiency, request::SendWeaponProficiencyAction>>,
    Message<"applyWeaponProficiency", 128, When<Feature::GameProficiency, request::ApplyWeaponProficiency>>,
    // wheel
    Message<"requestWheel", 129, Since<1310, request::RequestWheel>>,
    Message<"applyWheel", 130, Since<1310, request::ApplyWheel>>,
    Message<"sendGemAction", 131, Since<1310, request::SendGemAction>>,
    // store
    Message<"requestStore", 250, When<Feature::GameIngameStore, request::RequestStore>>,
    Message<"requestStoreHome", 132, When<Feature::GameIngameStore, request::RequestStoreHome>>,
    Message<"requestStoreOffers", 251, When<Feature::GameIngameStore, request::RequestStoreOffers>>,
    Message<"searchStoreOffers", 133, When<Feature::GameIngameStore, request::SearchStoreOffers>>,
    Message<"requestStoreOffer", 134, When<Feature::GameIngameStore, request::RequestStoreOffer>>,
    Message<"requestStorePremiumBoost", 135, When<Feature::GameIngameStore, request::RequestStorePremiumBoost>>,
    Message<"requestStoreUsefulThings", 136, When<Feature::GameIngameStore, request::RequestStoreUsefulThings>>,
    Message<"buyStoreOffer", 252, When<Feature::GameIngameStore, request::BuyStoreOffer>>,
    Message<"transferCoins", 239, When<Feature::GameIngameStore, request::TransferCoins>>,
    Message<"requestStoreHistory", 253, When<Feature::GameIngameStore, request::RequestStoreHistory>>,
    Message<"requestStoreHistoryPage", 254, When<Feature::GameIngameStore, request::RequestStoreHistoryPage>>,
    // rewards
    Message<"requestRewardWall", 216, request::RequestRewardWall>,
    Message<"requestRewardHistory", 217, request::RequestRewardHistory>,
    Message<"claimDailyReward", 218, request::ClaimDailyReward>,
    Message<"requestBlessings", 137, request::RequestBlessings>,
    // outfits
    Message<"requestOutfit", 138, request::RequestOutfit>, Message<"changeOutfit", 139, request::ChangeOutfit>,
    Message<"setMounted", 140, When<Feature::GamePlayerMounts, request::SetMounted>>>;

namespace detail {

// Tells whether no opcode occurs twice in one list. The list comes as a value only so that the
// compiler can deduce M from it; the value is empty and never read. dispatch relies on the result:
// with a duplicate, the later message would overwrite the earlier one in its tables, and the bytes
// of one would be read as the other. An empty list gives true, as a fold over && without operands
// does.
template <class... M>
constexpr bool opcodesDiffer(boost::mp11::mp_list<M...>) {
  // One flag for each value of a byte, so an opcode is an index without a range check. The braces
  // set all flags to false, which the first exchange for each opcode depends on; reading an unset
  // one would not be a constant expression.
  std::array<bool, 256> seen{};
  // std::exchange marks the opcode and returns what the flag was before, so the negation is true
  // at first sight of an opcode and false at the second. For the opcodes 23, 56, 23 the steps give
  // true, true, false. The fold runs from left to right and stops at the first false, so one
  // duplicate settles the answer.
  return (!std::exchange(seen[M::opcode], true) && ...);
}
// Each list is checked on its own, since events and requests go through separate tables and the
// direction tells them apart. So 10 may be "initGame" as an event and "teleportTo" as a request. A
// duplicate within one list, such as a second event with 10, stops the build here.
static_assert(opcodesDiffer(Events()) && opcodesDiffer(Requests()));

// Reads one body and hands it over. dispatch stores the address of this function for each message,
// so the signature must stay the same for all M. Because each address is taken, the function is
// compiled for every message in the list, received or not: a handler that lacks a fitting on() for
// just one of them does not compile, which is why a handler that leaves some out needs the
// catch-all.
template <class M, class Handler>
void readFor(InputMessage& in, Handler& handler) {
  // A new struct for each message, so nothing is carried over from the last one. It is
  // default-initialized: members of plain types without an initializer of their own have no
  // defined value until readBody sets them. It lives until this function returns, so a handler
  // that wants to keep something past on() must copy it and not store its address.
  typename M::Body message;
  // kindOf is asked for Body and not for M, so a wrapped message is read by the struct inside its
  // wrapper; whether it may appear at all was settled in dispatch. If this throws, the handler
  // hears nothing of the message, not even of the part already read.
  readBody(qn::kindOf<typename M::Body>(), in, &message);
  // The const view decides which overloads fit. For event::CreatureMove an on(const
  // event::CreatureMove&) wins over on(const auto&), as a function that is no template goes first
  // when both fit equally well. An on() that takes a non-const reference does not fit at all, and
  // beside a catch-all it would be passed over without an error.
  handler.on(std::as_const(message));
}

// Finds the reader with one lookup by opcode instead of a comparison for each message. There is
// one pair of tables for each combination of handler type and list. The last parameter has no name
// because only its type counts. The order of the list has no effect, as each message goes to the
// slot of its opcode, so entries can be grouped by subject. The handler is taken by reference, so
// what it stores in itself lasts from call to call.
template <class Handler, class... M>
void dispatch(std::uint8_t opcode, InputMessage& in, Handler& handler, boost::mp11::mp_list<M...>) {
  using Reader = void (*)(InputMessage&, Handler&);
  // static constexpr makes the compiler fill the table, so a call spends no time on setting it up.
  // Filling takes statements, hence the lambda that is called on the spot. Plain function pointers
  // are enough as entries, since readFor has the same parameters for each message and only its
  // body differs.
  static constexpr std::array<Reader, 256> readers = [] {
    // The braces set all entries to null, and null is how the check below knows an opcode without
    // a message. Event 12 stays null, for example, while request 12 is "use". The fold over the
    // comma then sets one entry per message: for event::Ping, all[30] points to the readFor made
    // for it.
    std::array<Reader, 256> all{};
    ((all[M::opcode] = &readFor<M, Handler>), ...);
    // From here on the table is constant. A constexpr array cannot be assigned to, so each entry
    // must be in place before this return.
    return all;
  }();
  // A second table beside the first, filled from the same M, so an opcode has an entry either in
  // both or in neither. The functions are only stored here and not called, since the dialect is
  // known only once there is a stream; one table thus serves all dialects.
  static constexpr std::array<bool (*)(const Dialect&), 256> exists = [] {
    // Entries without a message are null here too and must not be called, which the check below
    // prevents by looking into readers first. The exists() of the general template and that of its
    // specialization both match this pointer type, so plain and wrapped messages mix in one table.
    std::array<bool (*)(const Dialect&), 256> all{};
    ((all[M::opcode] = &M::exists), ...);
    // In the table for events, entry 105 now asks the wrapper of "onHarmonyChange", while entry
    // 30, for "ping", says yes to every dialect.
    return all;
  }();
  // The order matters: a null reader ends the test before exists, which is null in the same
  // places, could be called. An unlisted number and a message that the dialect of the stream lacks
  // end alike, before the body is read or the handler called. For event 195, "onPreyLocked", there
  // is a reader, but in a dialect without Feature::GamePrey exists says no and this throws. The
  // index needs no check, as a std::uint8_t cannot exceed 255.
  if (!readers[opcode] || !exists[opcode](in.dialect())) throw unknownOpcode(opcode);
  // The handler's on() runs before this returns, so messages reach the handler in the order in
  // which they are read. One call handles one message; for the next, the caller takes another
  // opcode off the stream and calls again.
  readers[opcode](in, handler);
}

}  // namespace detail

// The handler has an on() for each message: `void on(const event::Talk& talk);` and, if it leaves some out,
// `void on(const auto&) {}`. The opcode was read before, so that others may look at it first. Throws BrokenMessage.

template <class Handler>
void readEvent(std::uint8_t opcode, InputMessage& in, Handler& handler) {
  // Events() makes an empty value whose type alone picks the tables. The opcode is looked up among
  // events only, so 2, which is "loginWorld" as a request, is unknown here. The handler needs an
  // on() for the events and none for the requests.
  detail::dispatch(opcode, in, handler, Events());
}
// The counterpart for the side that receives requests. The rules for opcode, handler and errors
// are those of readEvent, but the on() functions take structs from namespace request. Nothing in
// the opcode tells the direction, so the caller must know it and choose the function: 11 is "look"
// here and "onGmActions" in readEvent, and a mix-up would read the body as the wrong struct
// instead of being noticed by the lookup.
template <class Handler>
void readRequest(std::uint8_t opcode, InputMessage& in, Handler& handler) {
  // With Requests() this is another instance of dispatch with tables of its own, so it shares no
  // entries with events. A request added to the list is found without a change here, but each
  // handler used with this function must then accept its struct, by an on() of its own or by a
  // catch-all.
  detail::dispatch(opcode, in, handler, Requests());
}

}  // namespace qn

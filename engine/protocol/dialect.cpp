/*
 * Turns a client version into the set of protocol features that go with it, by way of one table of
 * version ranges. Dialect::of starts from an empty set and switches on each feature whose range
 * holds the version, so its result depends on the number and the table alone. The order of the
 * rows has no influence, since a row sets just its own bit. Dialect::plain gives a dialect without
 * looking at the table.
 */
#include "engine/protocol/dialect.h"

namespace qn {

namespace {

// A half-open range of versions: since belongs to it, until does not. GameLeechAmount, with 1094
// and 1320, is on at 1094 and at 1319 but off at 1320.
struct FeatureSpan {
  Feature feature;
  // A row without a third number gets 9999, so its feature stays on up to version 9998. In a row
  // that has one, until must be above since, or no version matches.
  int since, until = 9999;  // until: the first version without it
};

// Features that no version has are switched on by servers or settings.
constexpr FeatureSpan kFeatures[] = {
    {Feature::GameFormatCreatureName, 0},
    {Feature::GameAllowPreWalk, 0},
    {Feature::GameMapCache, 0},
    {Feature::GameSoul, 750},
    {Feature::GameLevelU16, 760},
    {Feature::GameLooktypeU16, 770},
    {Feature::GameMessageStatements, 770},
    {Feature::GameLoginPacketEncryption, 770},
    {Feature::GamePlayerAddons, 780},
    {Feature::GamePlayerStamina, 780},
    {Feature::GameNewFluids, 780},
    {Feature::GameMessageLevel, 780},
    {Feature::GamePlayerStateU16, 780},
    {Feature::GameNewOutfitProtocol, 780},
    {Feature::GameWritableDate, 790},
    {Feature::GameProtocolChecksum, 840},
    {Feature::GameAccountNames, 840},
    {Feature::GameDoubleFreeCapacity, 840},
    {Feature::GameChallengeOnLogin, 841},
    {Feature::GameMessageSizeCheck, 841},
    {Feature::GameTileAddThingWithStackpos, 841},
    {Feature::GameCreatureEmblems, 854},
    {Feature::GameAttackSeq, 860},
    {Feature::GamePenalityOnDeath, 862},
    {Feature::GameDoubleExperience, 870},
    {Feature::GamePlayerMounts, 870},
    {Feature::GameSpellList, 870},
    {Feature::GameNameOnNpcTrade, 910},
    {Feature::GameTotalCapacity, 910},
    {Feature::GameSkillsBase, 910},
    {Feature::GamePlayerRegenerationTime, 910},
    {Feature::GameChannelPlayerList, 910},
    {Feature::GameEnvironmentEffect, 910, 1281},
    {Feature::GameItemAnimationPhase, 910, 1281},
    {Feature::GamePlayerMarket, 940},
    {Feature::GamePurseSlot, 953},
    {Feature::GameClientPing, 953},
    {Feature::GameSpritesU32, 960},
    {Feature::GameOfflineTrainingTime, 960},
    {Feature::GameAdditionalVipInfo, 963},
    {Feature::GameDoublePlayerGoodsMoney, 972},
    {Feature::GamePreviewState, 980},
    {Feature::GameClientVersion, 980},
    {Feature::GameLoginPending, 981},
    {Feature::GameNewSpeedLaw, 981},
    {Feature::GameContainerPagination, 984},
    {Feature::GameBrowseField, 984},
    {Feature::GameThingMarks, 1000},
    {Feature::GamePVPMode, 1000},
    {Feature::GameDoubleSkills, 1035},
    {Feature::GameBaseSkillU16, 1035},
    {Feature::GameCreatureIcons, 1036},
    {Feature::GameHideNpcNames, 1036},
    {Feature::GamePremiumExpiration, 1038},
    {Feature::GameEnhancedAnimations, 1050},
    {Feature::GameUnjustifiedPoints, 1053},
    {Feature::GameExperienceBonus, 1054},
    {Feature::GameDeathType, 1055},
    {Feature::GameIdleAnimations, 1057},
    {Feature::GameOGLInformation, 1061},
    {Feature::GameContentRevision, 1071},
    {Feature::GameAuthenticator, 1072},
    {Feature::GameSessionKey, 1074},
    {Feature::GameIngameStore, 1080},
    {Feature::GameIngameStoreServiceType, 1092},
    {Feature::GameIngameStoreHighlights, 1093},
    {Feature::GameAdditionalSkills, 1094, 1410},
    {Feature::GameLeechAmount, 1094, 1320},
    {Feature::GamePrey, 1100},
    {Feature::GameColorizedLootValue, 1200},
    {Feature::GameThingQuickLoot, 1200},
    {Feature::GameTournamentPackets, 1200, 1314},
    {Feature::GameVipGroups, 1200},
    {Feature::GameEnterGameShowAppearance, 1200},
    {Feature::GameThingQuiver, 1260},
    {Feature::GameThingPodium, 1264},
    {Feature::GameThingUpgradeClassification, 1272},
    {Feature::GameForgeSkillStats, 1281, 1410},
    {Feature::GamePlayerFamiliars, 1281},
    {Feature::GameManaShield, 1281},
    {Feature::GameSequencedPackets, 1290},
    {Feature::GameBosstiary, 1290},
    {Feature::GameThingClock, 1290},
    {Feature::GameThingCounter, 1290},
    {Feature::GameThingPodiumItemType, 1290},
    {Feature::GameDoubleShopSellAmount, 1290},
    {Feature::GameDoubleHealth, 1300},
    {Feature::GameUshortSpell, 1300},
    {Feature::GameConcotions, 1300},
    {Feature::GameAnthem, 1300},
    {Feature::GameDynamicForgeVariables, 1314},
    {Feature::GameEffectU16, 1320},
    {Feature::GameContainerTypes, 1320},
    {Feature::GameBosstiaryTracker, 1320},
    {Feature::GamePlayerStateCounter, 1320},
    {Feature::GameItemAugment, 1320},
    {Feature::GameDynamicBugReporter, 1320},
    {Feature::GameWrapKit, 1321},
    {Feature::GameContainerFilter, 1321},
    {Feature::GameForgeConvergence, 1332},
    {Feature::GameCharacterSkillStats, 1410},
    {Feature::GameVocationMonk, 1500},
    {Feature::GameProficiency, 1510},
    {Feature::GameNpcWindowRedesign, 1513},
    {Feature::GameEffectSource, 1514},
    {Feature::GameLevelPercentU16, 1520},
    {Feature::GameTaskboard, 1520},
    {Feature::GameTacticsWithoutFightMode, 1525},
};

}  // namespace

// The object is made on the first call and lives until the program ends, so callers may keep the
// reference. It differs from of(860), which has the same version but 23 features switched on.
const Dialect& Dialect::plain() {
  static const Dialect plain;
  return plain;
}

Dialect Dialect::of(int clientVersion) {
  // The version is the one member given here, so features starts with all bits clear and the loop
  // has nothing to switch off.
  Dialect dialect{clientVersion};
  // The walk does not stop at the first match, because many ranges hold the same version. For
  // 1314, GameTournamentPackets (1200 to 1314) is passed over, as 1314 < 1314 is false, while
  // GameDynamicForgeVariables, which begins at 1314, is set.
  for (const FeatureSpan& span : kFeatures)
    if (clientVersion >= span.since && clientVersion < span.until) dialect.set(span.feature);
  return dialect;
}

}  // namespace qn

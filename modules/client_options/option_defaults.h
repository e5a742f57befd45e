#pragma once

#include <string>

#include "engine/base/convert.h"
#include "engine/system/system.h"

// Every option with its default. The names are also those in the settings and in the options window.

namespace qn {

inline bool isOnPhone() { return SystemServices::the().isPhone(); }

struct ControlOptions {
  // One choice: the mode is 0 for regular and 1 for classic controls, 2 for the smart left click.
  int mouseControlMode = isOnPhone() ? 1 : 0;
  bool classicControl = isOnPhone();
  bool smartLeftClick = false;

  int lootControlMode = 0;        // of classic controls: 0 right click, 1 Shift and right click, 2 left click
  bool smartWalk = false;         // two keys at once walk diagonally
  bool autoChaseOverride = true;  // walking ends a chase
  bool talkOnRightClick = false;  // a right click greets an NPC nearby, also with regular controls
  bool moveStack = false;         // moves all of a stack without asking for the amount
  int walkTurnDelay = 100;        // ms without a step after a turn
  int walkTeleportDelay = 50;     // ms without a step after a long jump
  int walkStairsDelay = 50;       // ms without a step after a change of floor
  int hotkeyDelay = 70;           // ms between two hotkeys
  bool autoSwitchPreset = false;  // a game begins with the key preset named after the character
  std::string listKeybindsPanel;  // the key preset that was last chosen in the options
  int profile = 1;                // of the settings, 1 to 10
  bool rightJoystick = false;     // on phones
};
DESCRIBE(ControlOptions, mouseControlMode, classicControl, smartLeftClick, lootControlMode, smartWalk,
         autoChaseOverride, talkOnRightClick, moveStack, walkTurnDelay, walkTeleportDelay, walkStairsDelay, hotkeyDelay,
         autoSwitchPreset, listKeybindsPanel, profile, rightJoystick)

struct InterfaceOptions {
  // At most one of them.
  bool nativeCursor = false;       // the operating system's
  bool showAnimatedCursor = true;  // the client's own

  bool showDragIcon = true;
  std::string crosshair = "default";    // or "disabled", "full", "animation"
  std::string framesRarity = "frames";  // on item slots; or "none", "corners"
  bool showLeftPanel = false, showLeftExtraPanel = false, showRightExtraPanel = false;
  bool dontStretchShrink = false;  // the map keeps 15 by 11 tiles whatever the window's size
  bool openMaximized = false;      // containers open with all their rows
  bool showExpiryInInvetory = true, showExpiryInContainers = true, showExpiryOnUnusedItems = true;
  bool showOutfitsOnList = true;  // of characters
  bool showInfoBanner = true;
  bool showSpellGroupCooldowns = true;

  // Half steps above 1: 2 is a scale of 1.5; 0 follows the display.
  double hudScale = isOnPhone() ? 2 : 0;
  double creatureInformationScale = isOnPhone() ? 2 : 0;
  double staticTextScale = isOnPhone() ? 2 : 0;
  double animatedTextScale = isOnPhone() ? 2 : 0;

  int distFromCenScrollbar = 0, opacityScrollbar = 0;  // of the health arcs
};
DESCRIBE(InterfaceOptions, nativeCursor, showAnimatedCursor, showDragIcon, crosshair, framesRarity, showLeftPanel,
         showLeftExtraPanel, showRightExtraPanel, dontStretchShrink, openMaximized, showExpiryInInvetory,
         showExpiryInContainers, showExpiryOnUnusedItems, showOutfitsOnList, showInfoBanner, showSpellGroupCooldowns,
         hudScale, creatureInformationScale, staticTextScale, animatedTextScale, distFromCenScrollbar, opacityScrollbar)

struct ConsoleOptions {
  bool returnDisablesChat = false;  // Enter opens the chat for one message
  bool showStatusMessagesInConsole = true, showOthersStatusMessagesInConsole = false;
  bool showEventMessagesInConsole = true, showInfoMessagesInConsole = true;
  bool showTimestampsInConsole = true, showLevelsInConsole = true;
  bool showPrivateMessagesInConsole = true;  // in the default tab, without one of their own
  bool showPrivateMessagesOnScreen = true, showLootMessagesOnScreen = true;
  bool showHighlightedUnderline = false;  // under the words that an NPC answers to
  int consoleMaxLines = 100;              // of a tab
};
DESCRIBE(ConsoleOptions, returnDisablesChat, showStatusMessagesInConsole, showOthersStatusMessagesInConsole,
         showEventMessagesInConsole, showInfoMessagesInConsole, showTimestampsInConsole, showLevelsInConsole,
         showPrivateMessagesInConsole, showPrivateMessagesOnScreen, showLootMessagesOnScreen, showHighlightedUnderline,
         consoleMaxLines)

struct GraphicsOptions {
  bool vsync = true, fullscreen = false;
  bool showFps = false, showPing = false;
  int backgroundFrameRate = 501;  // frames a second at the most; 0 and all above 500 mean no limit
  bool optimizeFps = true, forceEffectOptimization = false, asyncTxtLoading = false;

  bool drawEffectOnTop = false, floatingEffect = false;
  bool enableLights = false;
  int ambientLight = 0;  // percent; without shadows at 100
  bool limitVisibleDimension = false;
  bool displayNames = true, displayHealth = true, displayMana = true, displayHarmony = true, displayText = true;
  bool enableHighlightMouseTarget = true;
  int antialiasingMode = 0;       // 0 off, 1 on, 2 smooth retro
  int shadowFloorIntensity = 30;  // percent
  int floorViewMode = 1;          // 0 normal, 1 fade, 2 locked, 3 always, 4 always with transparency
  int floorFading = 0;            // ms

  // Opacities in percent: by the server's effects, or by who caused them.
  int setEffectAlphaScroll = 100, setMissileAlphaScroll = 100;
  int setOwnSpellEffectAlphaScroll = 100, setOtherPlayerSpellEffectAlphaScroll = 100;
  int setCreatureSpellEffectAlphaScroll = 100, setBossAreaCreatureEffectAlphaScroll = 100;
};
DESCRIBE(GraphicsOptions, vsync, fullscreen, showFps, showPing, backgroundFrameRate, optimizeFps,
         forceEffectOptimization, asyncTxtLoading, drawEffectOnTop, floatingEffect, enableLights, ambientLight,
         limitVisibleDimension, displayNames, displayHealth, displayMana, displayHarmony, displayText,
         enableHighlightMouseTarget, antialiasingMode, shadowFloorIntensity, floorViewMode, floorFading,
         setEffectAlphaScroll, setMissileAlphaScroll, setOwnSpellEffectAlphaScroll,
         setOtherPlayerSpellEffectAlphaScroll, setCreatureSpellEffectAlphaScroll, setBossAreaCreatureEffectAlphaScroll)

struct SoundOptions {
  bool enableAudio = true, soundAnthem = true;  // the anthem plays on the login screen
  std::string soundDevice = "(auto-select)";

  // Volumes in percent; up to 1 is off.
  int soundMaster = 25;
  int soundMusic = 100, soundAmbience = 100, soundItems = 100, soundEventVolume = 100, soundUI = 100;
  int battleSoundOwnBattle = 100, battleSoundOtherPlayers = 100, battleSoundCreature = 100;

  // Which of the server's sounds are heard. The first of a group switches the group.
  bool battleSoundOwnBattlesubChannelsSpells = true, battleSoundOwnBattleSubChannelsAttack = true,
       battleSoundOwnBattleSoundSubChannelsHealing = true, battleSoundOwnBattleSoundSubChannelsSupport = true;
  bool battleSoundOwnBattleSoundSubChannelsWeapons = true;
  bool battleSoundOtherPlayersSubChannelsSpells = true, battleSoundOtherPlayersSubChannelsAttack = true,
       battleSoundOtherPlayersSubChannelsHealing = true, battleSoundOtherPlayersSubChannelsSupport = true;
  bool battleSoundOtherPlayersSubChannelsWeapons = true;
  bool battleSoundCreatureSubChannelsNoises = true, battleSoundCreatureSubChannelsNoisesDeath = true,
       battleSoundCreatureSubChannelsAttacksAndSpells = true;
  bool soundFoodAndBeverages = true, soundMoveItem = true;
  bool soundUIsubChannelsInteractions = true, soundUIsubChannelsJoinLeaveParty = true,
       soundUIsubChannelsVipLoginLogout = true, soundNotificationUIInteractions = true;
  bool soundNotificationConsoleMessages = true, soundNotificationsubChannelsParty = true,
       soundNotificationsubChannelsGuild = true, soundNotificationsubChannelsLocalChat = true,
       soundNotificationsubChannelsPrivateMessages = true, soundNotificationsubChannelsNPC = true,
       soundNotificationsubChannelsGlobal = true, soundNotificationsubChannelsTeamFinder = true,
       soundNotificationsubChannelsRaidAnnouncements = true, soundNotificationsubChannelsSystemAnnouncements = true;
};
DESCRIBE(SoundOptions, enableAudio, soundAnthem, soundDevice, soundMaster, soundMusic, soundAmbience, soundItems,
         soundEventVolume, soundUI, battleSoundOwnBattle, battleSoundOtherPlayers, battleSoundCreature,
         battleSoundOwnBattlesubChannelsSpells, battleSoundOwnBattleSubChannelsAttack,
         battleSoundOwnBattleSoundSubChannelsHealing, battleSoundOwnBattleSoundSubChannelsSupport,
         battleSoundOwnBattleSoundSubChannelsWeapons, battleSoundOtherPlayersSubChannelsSpells,
         battleSoundOtherPlayersSubChannelsAttack, battleSoundOtherPlayersSubChannelsHealing,
         battleSoundOtherPlayersSubChannelsSupport, battleSoundOtherPlayersSubChannelsWeapons,
         battleSoundCreatureSubChannelsNoises, battleSoundCreatureSubChannelsNoisesDeath,
         battleSoundCreatureSubChannelsAttacksAndSpells, soundFoodAndBeverages, soundMoveItem,
         soundUIsubChannelsInteractions, soundUIsubChannelsJoinLeaveParty, soundUIsubChannelsVipLoginLogout,
         soundNotificationUIInteractions, soundNotificationConsoleMessages, soundNotificationsubChannelsParty,
         soundNotificationsubChannelsGuild, soundNotificationsubChannelsLocalChat,
         soundNotificationsubChannelsPrivateMessages, soundNotificationsubChannelsNPC,
         soundNotificationsubChannelsGlobal, soundNotificationsubChannelsTeamFinder,
         soundNotificationsubChannelsRaidAnnouncements, soundNotificationsubChannelsSystemAnnouncements)

struct ActionBarOptions {
  // A bar is shown when its side is too.
  bool allActionBar13 = true, allActionBar46 = false, allActionBar79 = false;  // bottom, left, right
  bool actionBarShowBottom1 = true, actionBarShowBottom2 = false, actionBarShowBottom3 = false;
  bool actionBarShowLeft1 = false, actionBarShowLeft2 = false, actionBarShowLeft3 = false;
  bool actionBarShowRight1 = false, actionBarShowRight2 = false, actionBarShowRight3 = false;
  bool actionBarBottomLocked = false, actionBarLeftLocked = false, actionBarRightLocked = false;

  // What a slot shows.
  bool graphicalCooldown = true, cooldownSecond = true, actionTooltip = true, showSpellParameters = true,
       showHKObjectsBars = true, showAssignedHKButton = true;
};
DESCRIBE(ActionBarOptions, allActionBar13, allActionBar46, allActionBar79, actionBarShowBottom1, actionBarShowBottom2,
         actionBarShowBottom3, actionBarShowLeft1, actionBarShowLeft2, actionBarShowLeft3, actionBarShowRight1,
         actionBarShowRight2, actionBarShowRight3, actionBarBottomLocked, actionBarLeftLocked, actionBarRightLocked,
         graphicalCooldown, cooldownSecond, actionTooltip, showSpellParameters, showHKObjectsBars, showAssignedHKButton)

}  // namespace qn

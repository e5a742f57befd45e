/*
 * Checks the shared game helpers from two sides: Lua snippets run through runScript, and direct
 * C++ calls on the same headers. Nearly every case uses a fixture with the module loaded and a
 * game in play, so a test can feed events in with server() and read with sent() what went out in
 * answer. Wide vocabularies are tested as tables that pair a call with its expected text, and a
 * failing row prints its call. Where a test replaces shared handlers or keys, it takes them back
 * at its end.
 */
#include "engine/modules/application.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/view/creature_marks.h"
#include "engine/view/creature_view.h"
#include "modules/gamelib/conditions.h"
#include "modules/gamelib/creature_button.h"
#include "modules/gamelib/durations.h"
#include "modules/gamelib/item_worth.h"
#include "modules/gamelib/message_modes.h"
#include "modules/gamelib/players.h"
#include "modules/gamelib/server_key.h"
#include "modules/module_test.h"

namespace qn::gamelib {
namespace {

// GoogleTest builds the fixture anew for each TEST_F, so both steps run before every body. The
// module is loaded first, so its globals and its connections to creatures and containers are there
// when play begins.
struct GamelibTest : ModuleTest {
  GamelibTest() {
    load({});
    play(1525);
  }
};

// One sum covers five names: 5 + 2 + 0 + 34 + 3 = 44. A name that scripts lack would be nil, and
// Lua raises an error on adding nil instead of giving a wrong total.
TEST_F(GamelibTest, ScriptsKnowTheNumbersByTheirNames) {
  EXPECT_EQ(runScript("return SkullBlack + Directions.South + North + MessageModes.MonsterSay + PVPRedFist"),
            Value(5 + 2 + 0 + 34 + 3));
  // Two states may share one number, as Hungry and LesserHex do, while Knight has a different
  // number in each vocation table. In Lua 0 counts as true, so "not None" holds only while no
  // global of that name has a number: an enum's None must not be published bare.
  EXPECT_EQ(runScript("return PlayerStates.Hungry == PlayerStates.LesserHex and PlayerStates.Pigeon == 16384 and "
                      "VocationsServer.Knight == 4 and VocationsClient.Knight == 1 and not None"),
            Value(true));
  EXPECT_EQ(runScript("return g_session.hasFeature(GamePlayerMounts)"), Value(true));
  EXPECT_EQ(runScript("return getSkullImagePath(SkullRed)"), Value("/images/game/skulls/skull_red"));
  // The 4 can come only from the right side of "or", so this also demands that icon 6 has no
  // picture.
  EXPECT_EQ(runScript("return getIconImagePath(6) or getNextSkullId(SkullWhite)"), Value(4));
  // The function returns two values, and "blinks and path" hands over the path only if the second
  // is true, so one comparison checks both.
  EXPECT_EQ(runScript("local path, blinks = getShieldImagePathAndBlink(8) return blinks and path"),
            Value("/images/game/shields/shield_yellow_not_shared"));
}

// States go beyond 32 bits: 2^33 must be found in 2^33 + 1, and a missing state answers false
// instead of failing. For the changed states, 2^32 + 5 and 4 share the bit 4, so only 1 and 2^32
// are reported, the lower first.
TEST_F(GamelibTest, ThingsSquaresAndPlayersAnswerScripts) {
  const std::pair<const char*, const char*> cases[] = {
      {"tostring(LocalPlayer.isStateActive(2^33 + 1, 2^33))", "true"},
      {"tostring(LocalPlayer.isStateActive(2^33, 2^32))", "false"},
      {"tostring(LocalPlayer.isStateActive(nil, 1))", "false"},
      {"(function() local all = '' LocalPlayer.iterateChangedStates(2^32 + 5, 4, function(state) all = all .. state .. "
       "' ' "
       "end) return all end)()",
       "1 4294967296 "},
      {"tostring(g_world.getTile(g_session.getLocalPlayer():getPosition()):isPlayer())", "false"},
      {"tostring(g_session.getLocalPlayer():isLocalPlayer())", "true"},
      {"tostring(g_session.getLocalPlayer():isItem())", "false"},
      {"tostring(LoadedPlayer:isLoaded() and LoadedPlayer:getId() == g_session.getLocalPlayer():getId())", "true"},
  };
  for (const auto& [call, text] : cases) EXPECT_EQ(runScript(std::string("return ") + call).asText(), text) << call;
}

TEST_F(GamelibTest, TheLogTellsThatAServerKeyIsInHex) {
  // Goes the whole way through a distribution file instead of setting the key directly, so reading
  // the file is tested too.
  const auto distribute = [](const std::string& key) {
    Files::the().write("/keys.qnml", "keys:\n  open: " + key);
    Application::the().readDistribution("/keys.qnml");
    // The module's init sets a key only while this is empty, so clearing it brings back the state
    // in which a key has yet to be chosen.
    loginState().currentRsa.clear();
  };
  distribute("C327FB5EB1F9C0287229");
  // The expected line is announced before the call that writes it.
  expectLog("must be in decimal digits, not in hex");
  chooseServerKey("127.0.0.1");
  // Replaces the hex key in the distribution again, so that it does not stay behind after this
  // test.
  distribute("");
}

// Three kinds of handlers are registered: for a plain opcode, which reads the message itself, for
// an extended opcode, which gets its text, and for the same opcode as JSON, which gets a decoded
// table. Each adds to the global "heard", so the final string shows both what arrived and in which
// order.
TEST_F(GamelibTest, ScriptsSpeakWithTheServersScripts) {
  runScript(R"(heard = ''
      ProtocolGame.registerOpcode(99, function(_, message)
        heard = heard .. message:getU8() .. message:getString() .. ' '
        kept = message
      end)
      ProtocolGame.registerExtendedOpcode(215, function(protocol, opcode, text)
        heard = heard .. opcode .. text .. ' '
        protocol:sendExtendedJSONOpcode(opcode, {action = 'thanks'})
      end)
      ProtocolGame.registerExtendedJSONOpcode(215, function(_, _, value) heard = heard .. value.tasks[2] end)
      ProtocolGame.sendExtendedJSONOpcode(215, {action = 'info'}))");
  EXPECT_EQ(sent(), "sendExtendedOpcode {extendedOpcode: 215, text: {\"action\":\"info\"}}\n");
  // Two messages share one buffer. The handler of 99 must take exactly its byte 7 and its string
  // "up", since the next opcode is read from where it stops.
  OutputMessage out(session().dialect());
  for (int byte : {99, 7}) out.add(static_cast<std::uint8_t>(byte));
  out.addText("up");
  writeMessage(out, event::ExtendedOpcode{215, R"({"tasks":[1,25]})"});
  InputMessage in(out.bytes(), session().dialect());
  session().receive(in);
  // Opcode 99 gives "7up ", the text handler "215" with the raw JSON, and the JSON handler 25,
  // because Lua counts from 1 and tasks[2] is the second entry.
  EXPECT_EQ(runScript("return heard"), Value("7up 215{\"tasks\":[1,25]} 25"));
  // Only the answer sent from inside the handler is here: the earlier call of sent() has already
  // taken the first message.
  EXPECT_EQ(sent(), "sendExtendedOpcode {extendedOpcode: 215, text: {\"action\":\"thanks\"}}\n");
  // A script can keep the message object, but reading from it after its handler has returned must
  // raise an error instead of touching a buffer that may be gone.
  EXPECT_THROW(runScript("kept:getU8()"), std::exception);
  runScript(
      "ProtocolGame.unregisterOpcode(99) ProtocolGame.unregisterExtendedOpcode(215) "
      "ProtocolGame.unregisterExtendedJSONOpcode(215)");
}

// Raises the signal by hand with icon, category and count. A player is left alone even with the
// golden pair, icon 5 in category 1. A monster gets the shader from that pair and loses it with
// the next change that is not that pair, here the same icon in category 2.
TEST_F(GamelibTest, GoldenMonstersHaveGoldenNames) {
  const Ref<Creature> rat = make<Creature>(5u);
  const auto shader = [&] { return CreatureMarks::change(*rat).nameShader; };
  rat->setCreatureType(CreatureType::Player);
  rat->iconsChanged(*rat, 5, 1, 1);
  EXPECT_EQ(shader(), "");
  rat->setCreatureType(CreatureType::Monster);
  rat->iconsChanged(*rat, 5, 1, 1);
  EXPECT_EQ(shader(), "Text - Gold Outline");
  rat->iconsChanged(*rat, 5, 2, 1);
  EXPECT_EQ(shader(), "");
}

// Covers separators, shortened gold, cut texts, times and positions. Separators go into the whole
// part only, so -1234.5678 keeps its decimals together, and words behind a number stay.
TEST_F(GamelibTest, AmountsAreWrittenForPeople) {
  // By default 99,999,999 is still written out and 100,000,000 becomes thousands with "k"; the
  // flags shorten sooner. The dots of short_text count towards its limit: 12 letters and 3 dots
  // make 15. Minus 340 minutes is -6 hours and 20 minutes forward, hence "-6:20". Rounding -1234
  // by 100 gives -1300, the farther neighbour, not the nearest.
  const std::pair<const char*, const char*> cases[] = {
      {"comma_value(1234567)", "1,234,567"},
      {"comma_value(-1234.5678)", "-1,234.5678"},
      {"comma_value('12345 gold')", "12,345 gold"},
      {"comma_value(nil)", ""},
      {"formatMoney(1234567, '.')", "1.234.567"},
      {"convertLongGold(1500000000)", "1,500 kk"},
      {"convertLongGold(100000000)", "100,000 k"},
      {"convertLongGold(99999999)", "99,999,999"},
      {"convertLongGold(1000000, true)", "1,000,000"},
      {"convertLongGold(25000000, true)", "25 kk"},
      {"convertLongGold(25000, false, true)", "25 k"},
      {"short_text('a name of 20 letters')", "a name of 20 letters"},
      {"short_text('a name of 20 letters', 15)", "a name of 20..."},
      {"formatTimeBySeconds(90000)", "25:00"},
      {"formatTimeByMinutes(-340)", "-6:20"},
      {"postostring(Position.translatedToDirection({x = 100, y = 200, z = 7}, SouthWest))", "99 201 7"},
      {"dirtostring(5)", "SouthEast"},
      {"tostring(Position.greaterThan({x = 1, y = 9, z = 7}, {x = 5, y = 2, z = 7}))", "true"},
      {"tostring(math.cround(-1234, 100))", "-1300"},
  };
  for (const auto& [call, text] : cases) EXPECT_EQ(runScript(std::string("return ") + call).asText(), text) << call;
}

// Needs no client, so it is a plain TEST. The rows sit at the edges: 59 seconds do not make a
// minute, 100 hours are not turned into days, and 86'399 is one second short of the day that Days
// would show. 7'509 is 125 * 60 + 9, and -4'200 is -2 hours plus 50 minutes.
TEST(Durations, AreWrittenInEachForm) {
  using enum DurationForm;
  const std::tuple<std::int64_t, DurationForm, const char*> cases[] = {
      {59, Clock, "00:00"},        {360'000, ClockWithUnit, "100:00h"},
      {3'660, ShortClock, "1:01"}, {3'725, ClockToSeconds, "01:02:05"},
      {299, Minutes, "04:59"},     {7'509, Minutes, "125:09"},
      {7'385, Units, "2h 3min"},   {-4'200, PaddedUnits, "-2h 50min"},
      {86'399, Days, "23h 59min"}, {90'061, Days, "1d 01h 01min"}};
  for (const auto& [seconds, form, text] : cases) EXPECT_EQ(durationText(seconds, form), text);
}

// Lookups go by the name as shown, so 'Helmets and Hats' is found and the bare key 'HelmetsHats'
// is not. The numbers have gaps: 27 is the last in the row, 28 has no name, yet 255 has one.
// Vocations are taken as numbers or as digits in a string. Tiers 0 and 15 are clamped to 1 and 10,
// so their clips begin at 0 and 9 * 9 = 81.
TEST_F(GamelibTest, ScriptsFindTheTablesOfTheGame) {
  const std::pair<const char*, const char*> cases[] = {
      {"getMarketCategoryName(255)", "Weapons"},
      {"getMarketCategoryName(28)", "nil"},
      {"getMarketCategoryName(MarketCategory.All)", "All"},
      {"getMarketCategoryId('Helmets and Hats')", "7"},
      {"getMarketCategoryId('HelmetsHats')", "nil"},
      {"MarketCategory.Last", "27"},
      {"getMarketDescriptionName(26)", "Imbuement Effect"},
      {"getMarketSlotFilterId('Two-Handed')", "0"},
      {"table.concat(MarketCategoryWeapons[MarketCategory.Ammunition].slots, ' ')", "255"},
      {"table.concat(MarketCategoryWeapons[MarketCategory.FistWeapons].slots, ' ')", "255 0 6"},
      {"MarketCategoryWeapons[MarketCategory.Shields]", "nil"},
      {"clientCombat[combatStates.CLIENT_COMBAT_LIFEDRAIN].id", "Lifedrain"},
      {"Icons[PlayerStates.LesserHex] == ConditionIcons[35]", "true"},
      {"translateWheelVocation('12')", "2"},
      {"translateWheelVocation(16)", "0"},
      {"getVocationSt(15) .. getVocationSt('12')", "M0N"},
      {"getVocationId('Druid or KNIGHT')", "11"},
      {"ItemsDatabase.getTierClip(0).x .. ' ' .. ItemsDatabase.getTierClip(15).x", "0 81"},
      {"g_session.getClientProtocolVersion(980)", "971"},
      {"g_session.closeContainerByItemId()", "false"},
  };
  // The tostring inside the script turns nil and booleans into words, so a missing entry can stand
  // in the table as "nil".
  for (const auto& [call, text] : cases)
    EXPECT_EQ(runScript(fmt::format("return tostring({})", call)).text(), text) << call;
}

// Registrations are counted, not merged: the same function registered twice is called twice, and
// each unregistering takes away one of them. Returning true does not keep the message from the
// listeners after it.
TEST_F(GamelibTest, AMessageReachesAllWhoRegisteredForItsMode) {
  // Needed for the last message, which finds nobody registered and is logged.
  expectLog("Unhandled onTextMessage message mode 40");
  const auto heard = [&](const char* text) {
    runScript("heard = ''");
    server(event::TextMessage{MessageMode::MarketError, text});
    return runScript("return heard").text();
  };
  runScript(R"(function hear(mode, text) heard = heard .. mode .. text return true end
      registerMessageMode(40, hear)
      registerMessageMode(40, hear))");
  registerMessageMode(owner.get(), MessageMode::MarketError,
                      [](MessageMode, const std::string&) { runScript("heard = heard .. '!'"); });
  // Both script calls come first and the C++ listener last, in the order of registration.
  EXPECT_EQ(heard("a"), "40a40a!");
  // Mode 41 never had this function, so taking it away there answers false.
  EXPECT_EQ(runScript("return unregisterMessageMode(40, hear) and not unregisterMessageMode(41, hear)"), Value(true));
  EXPECT_EQ(heard("b"), "40b!");

  runScript("unregisterMessageMode(40, hear)");
  // The C++ listener was registered for this owner and goes with it, without being unregistered by
  // hand.
  owner->destroy();
  EXPECT_EQ(heard("100%"), "");
  // The percent sign must come through unchanged: the text of a message is never to be used as a
  // format.
  EXPECT_EQ(Log::the().lines().back().text, "Unhandled onTextMessage message mode 40: 100%");
}

// Four groups take four ways: a known item gets its colour, 99999 is too large for an item id and
// leaves just its name, a group without a bar keeps its braces, and a brace that is never closed
// stays plain text.
TEST_F(GamelibTest, LootNamesItsItems) {
  const std::string loot = fmt::format("a {{{}|bag}}, {{x99999|ghost}}, {{no item}} and {{broken", int{kBag});
  EXPECT_EQ(runScript("return ItemsDatabase.setColorLootMessage('" + loot + "')").text(),
            "a {bag, " + rarityColor(Rarity::White).text() + "}, ghost, {no item} and {broken");
  // The list alternates text and colour, so "a " and its colour are at 0 and 1 and the first
  // item's name is at 2.
  EXPECT_EQ(lootText(loot).at(2), Value("bag"));
}

// The rows show that a leader is a member too, and that WhiteBlue and Gray are neither. Sharing
// counts as active even with the NoSharedExp shields, blinking or not.
TEST_F(GamelibTest, ShieldsTellOfTheParty) {
  using enum Shield;
  const struct {
    Shield shield;
    bool isLeader, isMember, isSharing;
  } cases[] = {{None, false, false, false},           {WhiteYellow, true, true, false},
               {WhiteBlue, false, false, false},      {Blue, false, true, false},
               {YellowSharedExp, true, true, true},   {BlueNoSharedExpBlink, false, true, true},
               {YellowNoSharedExp, true, true, true}, {Gray, false, false, false}};
  for (const auto& [shield, isLeader, isMember, isSharing] : cases) {
    session().localPlayer()->setShield(shield);
    const Creature& player = *session().localPlayer();
    EXPECT_EQ(isPartyLeader(player), isLeader) << static_cast<int>(shield);
    EXPECT_EQ(isPartyMember(player), isMember) << static_cast<int>(shield);
    EXPECT_EQ(isPartySharedExperienceActive(player), isSharing) << static_cast<int>(shield);
  }
  // A number outside the known vocations gets a text instead of failing, and a promoted druid
  // still counts as a druid.
  EXPECT_EQ(vocationName(static_cast<Vocation>(7)), "Unknown Vocation");
  server(event::VocationChange{Vocation::ElderDruid});
  EXPECT_EQ(runScript("return g_session.getLocalPlayer():isDruid()"), Value(true));
}

// The 50 coins in the purse slot are not counted: 5 worn and 7 in the bag make 12, and the worn
// ones come first.
TEST_F(GamelibTest, WornItemsComeBeforeThoseInContainers) {
  server(event::InventoryChange{InventorySlot::Ammo, ItemData{kCoin, 5}});
  server(event::InventoryChange{InventorySlot::Purse, ItemData{kCoin, 50}});
  event::ContainerOpen bag{.container = 2, .item = {kBag}, .capacity = 8, .size = 1};
  bag.items = {{kCoin, 7}};
  server(bag);
  const std::vector<Item*> coins = carriedItems(kCoin);
  ASSERT_EQ(coins.size(), 2u);
  EXPECT_EQ(coins[0]->count(), 5);
  EXPECT_EQ(coins[1]->container()->number(), 2);
  EXPECT_EQ(carriedCount(kCoin), 12);
  // Given container 2 as well, the call spares the one open bag and answers false. The single
  // close message below comes from the second call.
  EXPECT_FALSE(closeContainersOf(kBag, 2));
  EXPECT_TRUE(closeContainersOf(kBag));
  EXPECT_EQ(sent(), "closeContainer {container: 2}\n");
}

// The prices lie on both sides of the steps, as the least price of a rarity already belongs to it.
TEST_F(GamelibTest, SlotsTellWhatTheirItemIsWorth) {
  const std::pair<std::uint32_t, Rarity> cases[] = {{49, Rarity::White},       {50, Rarity::Grey},
                                                    {999, Rarity::Grey},       {1'000, Rarity::Green},
                                                    {999'999, Rarity::Purple}, {1'000'000, Rarity::Yellow}};
  for (const auto& [gold, rarity] : cases) EXPECT_EQ(rarityOf(gold), rarity) << gold;

  const Ref<Widget> slot = make<Widget>();
  const Ref<ThingType> coin = make<ThingType>(ThingCategory::Item, ThingRecord{.id = kCoin, .meanPrice = 2000});
  showRarity(*slot, coin.get());
  // 2000 gold is Green, the second picture in the strip, so its clip starts at 32. The bag is
  // White and goes back to the plain slot with an empty clip.
  EXPECT_EQ(slot->looks().imageClip, (Rect{32, 0, 32, 32}));
  showRarity(*slot, ThingTypes::the().thingType(kBag));
  EXPECT_TRUE(slot->looks().imageClip.isEmpty());

  const Ref<Widget> badge = make<Widget>();
  badge->setId("tier");
  slot->addChild(badge);
  showTier(*slot, 15);
  // Tier 15 is past the 10 small badges and takes the last, at 81. The large strip ends at 18, so
  // tier 20 gives 17 * 18 + 1 = 307.
  EXPECT_EQ(badge->looks().imageClip, (Rect{81, 0, 10, 9}));
  showTier(*slot, 20, false);
  EXPECT_EQ(badge->looks().imageClip, (Rect{307, 0, 18, 16}));
  showTier(*slot, 0);
  EXPECT_FALSE(badge->isVisible());
}

// Builds by hand the children that a style would bring. The button finds them by id, so they are
// named and added before setup.
TEST_F(GamelibTest, AListTellsCreaturesApart) {
  const Ref<CreatureButton> button = make<CreatureButton>();
  const auto part = [&]<class T>(const Ref<T>& widget, const char* id) {
    widget->setId(id);
    widget->setSize({16, 11});
    button->addChild(widget);
    return widget;
  };
  part(make<CreatureView>(), "creature");
  const Ref<ProgressBar> life = part(make<ProgressBar>(), "lifeBar");
  const Ref<Widget> name = part(make<Widget>(), "label"), skull = part(make<Widget>(), "skull");
  part(make<Widget>(), "emblem");

  const Ref<Creature> rat = make<Creature>(5u);
  rat->setName("Giant Rat");
  rat->setHealthPercent(61);
  button->setup(*rat, true);
  // Spaces in the creature's name become underscores in the id.
  EXPECT_EQ(button->id(), "CreatureButton_Giant_Rat");
  EXPECT_EQ(life->looks().background, (Color{80, 161, 80}));
  // Without a skull its widget takes no width and the label moves left; once there is one,
  // updateMarks makes room for it again.
  EXPECT_EQ(skull->size().width, 0);
  EXPECT_EQ(name->margin().left, 2);
  rat->setSkull(Skull::White);
  button->updateMarks();
  EXPECT_EQ(skull->size(), (Size{11, 11}));
  EXPECT_EQ(name->margin().left, 5);

  // The creature is followed and targeted at once, and the red of the target is what its frame
  // shows.
  button->setFollowed(true);
  button->setTarget(true);
  EXPECT_EQ(CreatureMarks::find(*rat)->frame, (Color{255, 0, 0}));
  button->setHovered(true);
  EXPECT_EQ(name->looks().color, (Color{255, 136, 136}));
  // Takes away all three states together, so the frame is gone and the name is back in its resting
  // grey.
  button->resetState();
  EXPECT_FALSE(CreatureMarks::find(*rat)->frame);
  EXPECT_EQ(name->looks().color, (Color{136, 136, 136}));
}

// LesserHex shares its number with Hungry, so the lookup by number has to settle on one of the two
// ids. The loop then loads the picture of each condition that names one, which catches a misspelt
// path.
TEST_F(GamelibTest, EachStateHasItsCondition) {
  const std::pair<PlayerState, const char*> cases[] = {{PlayerState::Poison, "condition_poisoned"},
                                                       {PlayerState::PzBlock, "condition_RedSwords"},
                                                       {PlayerState::LesserHex, "condition_hungry"},  // the last one
                                                       {PlayerState::LairTaint5, "condition_LairTaint5"}};
  for (const auto& [state, id] : cases) EXPECT_STREQ(conditionOf(static_cast<std::uint64_t>(state))->id, id);
  EXPECT_STREQ(conditionOf(kRewardsIcon)->id, "condition_Rewards");
  EXPECT_FALSE(conditionOf(0));
  for (const Condition& condition : conditions()) {
    if (condition.picture) {
      EXPECT_TRUE(Image::load(std::string("/images/") + condition.picture)) << condition.id;
    }
  }
}

}  // namespace
}  // namespace qn::gamelib

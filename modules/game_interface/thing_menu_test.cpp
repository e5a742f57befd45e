/*
 * Checks the menu of things and creatures by comparing its whole text. The helper menuOf opens a
 * menu and joins its entries into one line, with "|" between them, and choose clicks an entry of
 * the menu that is open. Most expectations depend on what was set before: the options, the number
 * given to play, what lies on the map and who supplies entries. The last test needs no screen and
 * checks partyOffer by a table.
 */
#include "modules/game_interface/menu_entries.h"
#include "modules/game_interface/mouse_test.h"

namespace qn::game_interface {
namespace {

class ThingMenuTest : public MouseTest {
 protected:
  /// Its entries with their labels; "-" is a separator.
  static std::string menuOf(Thing* thing, Creature* creature = nullptr) {
    // A menu left from an earlier call is closed first. If the new one does not open, the result
    // is an empty string and not the old menu's text.
    PopupMenu::closeGameMenu();
    screen().createThingMenu({10, 10}, thing, thing, creature);
    std::string all;
    for (const Ref<Widget>& entry : openMenu() ? openMenu()->children() : std::vector<Ref<Widget>>()) {
      all += (all.empty() ? "" : "|") + (entry->text().empty() ? "-" : entry->text());
      // Labels follow their entry after a space, so a shortcut reads as in "Look (Shift)".
      for (const Ref<Widget>& label : entry->children()) all += " " + label->text();
    }
    return all;
  }
  static void choose(const std::string& text) {
    const auto& entries = openMenu()->children();
    // Compares the entry's own text without its labels: "Price:" finds the entry that menuOf
    // writes as "Price: 120".
    const auto entry = std::ranges::find(entries, text, [](const Ref<Widget>& each) { return each->text(); });
    ASSERT_NE(entry, entries.end()) << text;
    // Holds a reference of its own, so the entry outlives its click even if the menu lets go of
    // it.
    Ref<Widget>(*entry)->click();
  }
};

TEST_F(ThingMenuTest, AnItemOffersWhatItsKindAndPlaceAllow) {
  play();
  EXPECT_EQ(menuOf(&inBag({kRune})), "Look (Shift)|Use with ... (Ctrl)|-|Trade with ...");
  // With this option "Look" loses its "(Shift)", while "(Ctrl)" now stands at "Open".
  setOption(&Options::smartLeftClick, true);
  EXPECT_EQ(menuOf(&inBag({kBag}, true)), "Look|Open (Ctrl)|Open in new window|-|Trade with ...|Move up");

  setOption(&Options::classicControl, true);
  play(1525);
  lay(at(101, 100), kChair);
  EXPECT_EQ(menuOf(World::the().tile(at(101, 100))->topThing()), "Look|Use|Rotate|Wrap|Browse Field");
  server(event::PlayerInfo{.stashAvailable = true});
  EXPECT_TRUE(menuOf(&inBag({kBag})).ends_with("|-|Stow|Stow all items of this type|Stow container's content"));
  // The stash is still available here, yet a sword with a tier is offered no "Stow", unlike the
  // bag above.
  ItemData forged{kSword};
  forged.tier.value = 1;
  EXPECT_EQ(menuOf(&inBag(forged)), "Look|Use|-|Trade with ...");
}

TEST_F(ThingMenuTest, ACreatureOffersWhatItIs) {
  setOption(&Options::classicControl, true);
  play();
  EXPECT_EQ(menuOf(nullptr, &player()), "Set Outfit|-|Copy Name");
  Creature& npc = bring(kNpc, at(105, 100));
  // Attacked before the menu opens, so the entry reads "Stop Attack".
  session().attack(&npc);
  EXPECT_EQ(menuOf(nullptr, &npc), "Talk|Stop Attack|Follow|-|Copy Name");
  // Ground is laid where Bob is to stand. From there the menu offers neither "Attack" nor
  // "Follow", which it does offer for Bob at (101, 100) in a later test.
  server(event::MapTiles{{{at(101, 100, 6), {item(kGrass)}}}});
  EXPECT_EQ(menuOf(nullptr, &bring(kBob, at(101, 100, 6))),
            "Message to Bob|Add to VIP list|Invite to Party|-|Copy Name");
  play(1525);
  player().setShield(Shield::YellowSharedExp);
  EXPECT_EQ(menuOf(nullptr, &player()), "Customise Character|Mount|Disable Shared Experience|Leave Party|-|Copy Name");
}

TEST_F(ThingMenuTest, WhoHasDiedIsNeitherAttackedNorFollowed) {
  play();
  Creature& rat = bring(kRat, at(101, 100));
  session().attack(&rat);
  // The reference keeps Bob alive after the server has taken him off the map.
  const Ref<Creature> bob = &bring(kBob, at(102, 100));
  for (const char* entry : {"Attack", "Follow"}) {
    menuOf(nullptr, bob.get());
    // In the first round Bob vanishes while his menu is open. In the second he is gone before it
    // opens, so both orders are covered. The rat must stay the attacked creature in each.
    if (bob->tile()) server(event::RemoveThing{at(102, 100), 1});
    choose(entry);
    EXPECT_EQ(session().attackedCreature(), &rat) << entry;
  }
}

TEST_F(ThingMenuTest, SuppliedEntriesTakeTheirPlacesAndEndWithTheirOwner) {
  setOption(&Options::classicControl, true);
  play(1525);
  const Ref<Object> supplier = make<Object>();
  std::string chosenFor;
  // Supplied in the reverse of the order in which they appear, which shows that the menu decides
  // their places.
  for (MenuEntry entry : {MenuEntry::RuleViolation, MenuEntry::Ignore, MenuEntry::PrivateChat})
    screen().thingMenu().supply(supplier.get(), entry,
                                {[&](const MenuThings& things) { chosenFor += things.creature->name(); },
                                 [](const MenuThings&) { return true; }});
  Creature& bob = bring(kBob, at(101, 100));
  EXPECT_EQ(menuOf(nullptr, &bob),
            "Attack|Follow|-|Message to Bob|Invite to private chat|Exclude from private chat|Add to VIP list|"
            "Unignore Bob|Invite to Party|-|Rule Violation|-|Copy Name");
  choose("Unignore Bob");
  menuOf(nullptr, &bob);
  // The menu opened just before still holds "Rule Violation". Choosing it once the supplier is
  // gone must do nothing, so chosenFor keeps the single "Bob" from "Unignore Bob".
  supplier->destroy();
  choose("Rule Violation");
  EXPECT_EQ(chosenFor, "Bob");
  EXPECT_EQ(menuOf(nullptr, &bob).find("Rule Violation"), std::string::npos);
}

TEST_F(ThingMenuTest, OtherWindowsAreOfferedInTheVersionsThatHaveThem) {
  using enum MenuEntry;
  setOption(&Options::classicControl, true);
  for (const char* module : {"game_inspect", "game_quickloot", "game_bot"}) loadOrStandIn(module);
  const Ref<Object> supplier = make<Object>();
  // Supplies with neither chosen nor holds are enough to make the entries appear.
  for (MenuEntry entry : {Cyclopedia, WeaponProficiency, PreyDialog, LootContainers, LootList})
    screen().thingMenu().supply(supplier.get(), entry, {});
  const std::string ofSword = fmt::format("Use|-|Trade with ...|-|ID: {}", int{kSword});
  // All five entries are supplied here as well, but none shows until play is given 1525 below.
  play();
  EXPECT_EQ(menuOf(&inBag({kSword})), "Look|" + ofSword);

  play(1525);
  EXPECT_EQ(menuOf(&inBag({kSword})),
            "Look|Inspect|Cyclopedia|Weapon Proficiency|" + ofSword + "|-|Skip when Quick Looting");
  EXPECT_TRUE(menuOf(&inBag({kBag})).ends_with("|-|Manage Loot Containers|Skip when Quick Looting"));
  EXPECT_TRUE(menuOf(nullptr, &player()).starts_with("Customise Character|Prey Dialog|"));
  lay(at(101, 100), kCorpse);
  EXPECT_TRUE(menuOf(World::the().tile(at(101, 100))->topThing()).starts_with("Look|Open|Browse Field|Loot corpse|"));
  supplier->destroy();
}

TEST_F(ThingMenuTest, ScriptsHookInEntries) {
  play();
  // The second "Price:" replaces the first, so 120 is expected as its shortcut and not 5. "Never"
  // and "Broken" both stay out of the menu: the condition of one is false, that of the other
  // raises an error.
  runScript(R"(
    local screen = modules.game_interface
    local function always() return true end
    screen.addMenuHook("prices", "Price:", always, always, 5)
    screen.addMenuHook("tools", "Never", always, function() return false end)
    screen.addMenuHook("tools", "Broken", always, function() error("oops") end)
    screen.addMenuHook("prices", "Price:", function(at, look) hookedId = look:getId() + at.x end, always, 120)
    assert(screen.hookedMenuOptions.prices["Price:"].shortcut == "120")
  )");
  // Announced before the menu is built, since that is when the condition of "Broken" raises its
  // error.
  expectLog("oops");
  EXPECT_TRUE(menuOf(&inBag({kSword})).ends_with("Trade with ...|-|Price: 120"));
  choose("Price:");
  // The callback adds the x of the menu's position, which menuOf sets to 10, to the id of the
  // thing, so the sum proves that both arguments arrive.
  EXPECT_EQ(runScript("return hookedId"), Value(kSword + 10));
  // Without a name the whole category "tools" goes. "Other" matches nothing in "prices", so
  // "Price:" remains there.
  runScript(R"(
    local screen = modules.game_interface
    screen.removeMenuHook("tools")
    screen.removeMenuHook("prices", "Other")
    assert(screen.isMenuHookCategoryEmpty("tools") and not screen.isMenuHookCategoryEmpty("prices"))
  )");
}

TEST_F(ThingMenuTest, NoneShowsWhileThePlayerAimsOrAfterTheGame) {
  play();
  const Ref<Item> rune = &inBag({kRune});
  screen().startUseWith(*rune);
  EXPECT_EQ(menuOf(rune.get()), "");
  // Logging out ends the aiming too, so the second empty menu comes from the missing game alone.
  session().forceLogout();
  EXPECT_FALSE(screen().isAiming());
  EXPECT_EQ(menuOf(rune.get()), "");
}

TEST(PartyOfferTest, FollowsBothShields) {
  using enum Shield;
  // Each row holds the player's own shield, the other's shield and the expected offer. The own
  // shield decides between rows that are otherwise alike: towards someone with None, Yellow may
  // invite, but Blue gets no offer.
  const std::tuple<Shield, Shield, PartyOffer> cases[] = {
      {None, WhiteYellow, PartyOffer::Join},
      {WhiteBlue, Gray, PartyOffer::Invite},
      {WhiteYellow, WhiteBlue, PartyOffer::Revoke},
      {WhiteYellow, None, PartyOffer::None},
      {YellowNoSharedExp, WhiteBlue, PartyOffer::Revoke},
      {Yellow, BlueSharedExp, PartyOffer::PassLeadership},
      {Yellow, None, PartyOffer::Invite},
      {Blue, None, PartyOffer::None},
  };
  for (const auto& [own, other, offer] : cases)
    EXPECT_EQ(partyOffer(own, other), offer) << int(own) << " " << int(other);
}

}  // namespace
}  // namespace qn::game_interface

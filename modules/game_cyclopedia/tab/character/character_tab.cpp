/*
 * Builds the character menu from a constant table and switches between the pages that its entries
 * name. onShow fills the header, lays out the menu and then opens the overview, in that order,
 * since marking an entry walks the finished menu. Each choice goes through select, which marks the
 * entry, makes the page if it does not exist yet, hides its siblings and sends the page's
 * requests. The answers do not come back here but reach the handlers that the page's setUp
 * function has connected. The page id ties it all together: it names the page widget and is what a
 * menu entry keeps in its "open" field.
 */
#include "modules/game_cyclopedia/tab/character/character_tab.h"

#include "engine/base/translation_marker.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/view/creature_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/players.h"

namespace qn::game_cyclopedia {

// What select needs to know about a page. The id must be unique, because an existing widget with
// that id is taken for the page. A page without setUp is just its layout, and one without requests
// asks the server nothing.
struct CharacterPage {
  const char* id;
  const char* layout;
  void (*setUp)(Widget& page) = nullptr;
  std::vector<request::RequestCharacterInfo> requests = {};  // each time that it is chosen
};

namespace {

using enum CharacterInfo;

// Splits the fighting pages between versions without overlap: up to 1409 there is one page of
// combat stats, from 1410 on there are those for offence, defence and misc.
constexpr int kFirstWithDetailedStats = 1410;
// Deaths and kills are asked for with these two numbers, so the pages show the first 23 results at
// most.
constexpr std::uint16_t kResultsInPage = 23, kFirstPage = 1;

struct MenuEntry {
  const char *title, *icon;
  CharacterPage page;
  ServedGames versions = {};
};
/// One without a title is a single entry.
struct MenuGroup {
  const char *title, *icon;
  std::vector<MenuEntry> entries;
};

// Stands outside the menu, since it is reached through the header with the player's name.
// markEntry compares with its id to check that header.
const CharacterPage kOverview{"InfoBase", "overview", setUpOverview, {{0, Badges}, {0, Appearances}}};

// clang-format off
const MenuGroup kMenu[] = {
    {N_("General Stats"), "icon_generalstats", {
        {N_("Character Stats"), "icon-character-generalstats-overview",
         {"CharacterStats", "character_stats", setUpCharacterStats, {{0, GeneralStats}, {0, Badges}}}},
        {N_("Combat Stats"), "icon-character-generalstats-combatstats",
         {"CombatStats", "combat_stats", setUpCombatStats, {{0, CombatStats}}}, {.maxVersion = kFirstWithDetailedStats - 1}},
        {N_("Offence Stats"), "icon-character-generalstats-combatstats",
         {"OffenceStats", "stat_columns", setUpOffenceStats, {{0, OffenceStats}}}, {.minVersion = kFirstWithDetailedStats}},
        {N_("Defence Stats"), "icon-character-generalstats-defence",
         {"DeffenceStats", "stat_columns", setUpDefenceStats, {{0, DefenceStats}}}, {.minVersion = kFirstWithDetailedStats}},
        {N_("Misc. Stats"), "icon-character-generalstats-misc",
         {"MiscStats", "stat_columns", setUpMiscStats, {{0, MiscStats}}}, {.minVersion = kFirstWithDetailedStats}}}},
    {N_("Battle Results"), "icon_battleresults", {
        {N_("Recent Deaths"), "icon-character-battleresults-recentdeaths",
         {"RecentDeaths", "recent_deaths", setUpRecentDeaths, {{0, RecentDeaths, kResultsInPage, kFirstPage}}}},
        {N_("Recent PvP Kills"), "icon-character-battleresults-recentpvpkills",
         {"RecentKills", "recent_kills", setUpRecentKills, {{0, RecentKills, kResultsInPage, kFirstPage}}}}}},
    {{}, {}, {{N_("Achievements"), "icon_achievement", {"CharacterAchievements", "achievements", setUpAchievements}}}},
    {{}, {}, {{N_("Item Summary"), "icon_items", {"CharacterItems", "item_summary", setUpItemSummary, {{0, Items}}}}}},
    {{}, {}, {{N_("Appearances"), "icon_outfitsmounts",
               {"CharacterAppearances", "appearances", setUpAppearances, {{0, Appearances}}}}}},
    {{}, {}, {{N_("Store Summary"), "icon-character-store",
               {"StoreSummary", "store_summary", setUpStoreSummary, {{0, StoreSummary}}}}}},
    {{}, {}, {{N_("Character Titles"), "icon-character-titles", {"CharacterTitles", "titles"}}}},
};
// clang-format on

}  // namespace

Class& CharacterTab::type() {
  static Class c = Class::of<CharacterTab>("Character", Tab::type())
                       .operation("selectCharacterPage", &CharacterTab::selectCharacterPage);
  return c;
}

void CharacterTab::onShow(Widget& page) {
  const LocalPlayer& player = needed(session().localPlayer());
  Widget& header = page.find("CharacterBase");
  header.setText(player.name());
  header.find("InfoLabel")
      .setText(tr("Level: %d\n%s", groupThousands(player.values().level), tr(vocationName(player.vocation()))));
  header.find<CreatureView>("Outfit").setOutfit(player.outfit());
  // A click on the header leads back to the overview from any page.
  connect(&page, header.clicked, [this] { selectCharacterPage(); });
  configureCharacterCategories();
  selectCharacterPage();
}

void CharacterTab::configureCharacterCategories() {
  // The handler keeps a reference to the page and not a copy. That holds because the pages passed
  // in are part of kMenu, which lives as long as the program.
  const auto leadTo = [this](Widget& entry, const CharacterPage& chosen) {
    connect(&entry, entry.find("Button").clicked, [this, &chosen] { select(chosen); });
  };
  Widget& menu = page().find("OptionsBase");
  for (const MenuGroup& group : kMenu) {
    Widget* header = group.title ? &addEntry(menu, "CharacterCategoryItem", group.title, group.icon) : nullptr;
    // A group's header opens its first entry, so a group may not be empty. That entry should also
    // have no version limits, as is the case for both titled groups, or the header could open a
    // page that the menu leaves out.
    if (header) leadTo(*header, group.entries.front().page);
    for (const MenuEntry& entry : group.entries) {
      if (!entry.versions.contains(session().dialect())) continue;
      Widget& item = header ? addEntry(header->find("entries"), "CharacterSubCategoryItem", entry.title, entry.icon)
                            : addEntry(menu, "CharacterCategoryItem", entry.title, entry.icon);
      // Set on entries but not on group headers. markEntry finds the chosen entry by it.
      item.setField("open", entry.page.id);
      leadTo(item, entry.page);
    }
  }
}

Widget& CharacterTab::addEntry(Widget& holder, const char* style, const char* title, const char* icon) {
  Widget& entry = *Widget::createNeeded(style, &holder);
  entry.setId(std::to_string(holder.children().size()));
  Widget& button = entry.find("Button");
  button.setText(tr(title));
  button.change(&ComputedStyle::icon, Image::load(fmt::format("/game_cyclopedia/images/character_icons/{}", icon)));
  return entry;
}

void CharacterTab::selectCharacterPage() {
  // Choosing a page needs the tab's own page, so nothing happens while the tab is not shown.
  if (isShown()) select(kOverview);
}

void CharacterTab::select(const CharacterPage& chosen) {
  const CodeOwnerScope own(&cyclopedia());
  markEntry(chosen.id);
  Widget& pages = page().find("pages");
  // A page is made once and then kept. Running setUp again on the same page would connect its
  // handlers twice.
  if (!pages.childById(chosen.id)) {
    const Ref<Widget> made = loadLayout(fmt::format("tab/character/{}", chosen.layout), &pages);
    // The next choice looks for the page under this id. Without it the page would be made anew
    // every time.
    made->setId(chosen.id);
    made->fill();
    if (chosen.setUp) chosen.setUp(*made);
  }
  // Walks a copy of the child list, so a change to the children on the way cannot upset the loop.
  for (const Ref<Widget>& one : std::vector(pages.children())) one->setVisible(one->id() == chosen.id);
  pages.find(chosen.id).focus();
  // Sent last, when the handlers of a new page are already connected, and on every choice, so a
  // page that is reopened gets fresh figures.
  for (const auto& request : chosen.requests) session().send(request);
}

/// The group that holds the entry is the only expanded one. The arrow of a chosen entry points to its page, that of a
/// collapsed group down.
void CharacterTab::markEntry(std::string_view pageId) {
  // Puts the check and the arrow in line with the chosen page, taking them away from an entry that
  // had them before, and tells whether this is the one.
  const auto mark = [pageId](Widget& entry) {
    const bool isChosen = entry.field("open").text() == pageId;
    entry.find("Button").setChecked(isChosen);
    entry.find("Arrow").setVisible(isChosen);
    return isChosen;
  };
  page().find("CharacterBase").setChecked(pageId == kOverview.id);
  for (const Ref<Widget>& entry : std::vector(page().find("OptionsBase").children())) {
    Widget& entries = entry->find("entries");
    bool isExpanded = false;
    // The operator does not stop at the first match, so the entries after the chosen one are still
    // unmarked.
    for (const Ref<Widget>& subEntry : std::vector(entries.children())) isExpanded |= mark(*subEntry);
    entries.setVisible(isExpanded);
    // An entry without children is a page of its own, any other is a group. With "RecentKills"
    // chosen, Battle Results is expanded and has no arrow, while General Stats is collapsed and
    // has one.
    if (entries.children().empty()) {
      mark(*entry);
    } else {
      entry->find("Arrow").setOn(true);
      entry->find("Arrow").setVisible(!isExpanded);
    }
  }
}

}  // namespace qn::game_cyclopedia

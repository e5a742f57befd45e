/*
 * Holds the table of the cyclopedia's tabs, from which each tab's key, layout, maker and extras
 * are read. The trackers have a kind of their own outside that table, so code that goes through
 * tabKinds does not meet them.
 */
#include "modules/game_cyclopedia/tabs.h"

#include "modules/game_cyclopedia/tab/bestiary/bestiary_tab.h"
#include "modules/game_cyclopedia/tab/boss_slots/boss_slots_tab.h"
#include "modules/game_cyclopedia/tab/bosstiary/bosstiary_tab.h"
#include "modules/game_cyclopedia/tab/character/character_tab.h"
#include "modules/game_cyclopedia/tab/charms/charms_tab.h"
#include "modules/game_cyclopedia/tab/house/houses_tab.h"
#include "modules/game_cyclopedia/tab/items/items_tab.h"
#include "modules/game_cyclopedia/tab/magical_archives/magical_archives_tab.h"
#include "modules/game_cyclopedia/tab/map/map_tab.h"
#include "modules/game_cyclopedia/trackers/trackers.h"

namespace qn::game_cyclopedia {
namespace {

// Gives each tab class a plain function of the one type that TabKind::make can point to.
template <class T>
Ref<Tab> tab() {
  return make<T>();
}

// Fields left out take TabKind's defaults: magicalArchives has no extras and lights
// "CyclopediaButton".
constexpr TabKind kTabs[] = {
    {"items", "tab/items/items", tab<ItemsTab>},
    {"bestiary", "tab/bestiary/bestiary", tab<BestiaryTab>, kGold | kCharmPoints | kTrackerButton, "bosstiary"},
    {"charms", "tab/charms/charms", tab<CharmsTab>, kGold | kCharmPoints | kEchoes},
    {"map", "tab/map/map", tab<MapTab>, kGold},
    {"houses", "tab/house/house", tab<HousesTab>, kGold},
    {"character", "tab/character/character", tab<CharacterTab>, kGold | kCharmPoints | kEchoes},
    {"bosstiary", "tab/bosstiary/bosstiary", tab<BosstiaryTab>, 0, "bosstiary"},
    {"bossSlot", "tab/boss_slots/boss_slots", tab<BossSlotsTab>, kGold, "bossSlot"},
    {"magicalArchives", "tab/magical_archives/magical_archives", tab<MagicalArchivesTab>},
};

}  // namespace

Class& Tab::type() {
  static Class c = Class::of<Tab>("CyclopediaTab", Object::type()).nameSpace();
  return c;
}

std::span<const TabKind> tabKinds() { return kTabs; }

const TabKind& trackersKind() {
  // Static, so that the returned reference stays valid. The null layout means there is no page to
  // load.
  static constexpr TabKind kind{"trackers", nullptr, tab<Trackers>};
  return kind;
}

}  // namespace qn::game_cyclopedia

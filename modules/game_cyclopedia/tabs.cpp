#include "modules/game_cyclopedia/tabs.h"

#include "modules/game_cyclopedia/tab/character/character_tab.h"
#include "modules/game_cyclopedia/tab/items/items_tab.h"

namespace qn::game_cyclopedia {
namespace {

template <class T>
[[maybe_unused]] Ref<Tab> tab() {
  return make<T>();
}

constexpr TabKind kTabs[] = {
    {"items", "tab/items/items", tab<ItemsTab>},

    {"bestiary", "tab/bestiary/bestiary", nullptr, kGold | kCharmPoints | kTrackerButton, "bosstiary"},
    {"charms", "tab/charms/charms", nullptr, kGold | kCharmPoints | kEchoes},
    {"map", "tab/map/map", nullptr, kGold},
    {"houses", "tab/house/house", nullptr, kGold},

    {"character", "tab/character/character", tab<CharacterTab>, kGold | kCharmPoints | kEchoes},

    {"bosstiary", "tab/bosstiary/bosstiary", nullptr, 0, "bosstiary"},
    {"bossSlot", "tab/boss_slots/boss_slots", nullptr, kGold, "bossSlot"},
    {"magicalArchives", "tab/magical_archives/magical_archives", nullptr},
};

}  // namespace

Class& Tab::type() {
  static Class c = Class::of<Tab>("CyclopediaTab", Object::type()).nameSpace();
  return c;
}

std::span<const TabKind> tabKinds() { return kTabs; }

}  // namespace qn::game_cyclopedia

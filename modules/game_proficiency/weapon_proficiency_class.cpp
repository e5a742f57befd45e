// The proficiency as layouts and scripts see it.

#include "engine/script/results.h"
#include "engine/view/item_view.h"
#include "modules/game_proficiency/constants.h"
#include "modules/game_proficiency/perks.h"
#include "modules/game_proficiency/weapon_proficiency.h"

#include <fmt/format.h>

namespace qn::game_proficiency {
namespace {

using Market = const std::optional<MarketData>&;
using Flag = const Value&;
using Text = const std::optional<std::string>&;

/// Scripts name a weapon by any of its display item, its type and its market data.
class DataForScripts : public Object {
  OBJECT(DataForScripts)
 public:
  // Has to be set before an operation runs, because data() goes through it; part() does so right
  // after making the object.
  Weak<WeaponProficiency> module;

  // A reference to the module's own data, so a script that calls loadProficiencyJson sees the new
  // entries through every such object.
  const ProficiencyData& data() const { return module->data(); }
  // With lanes given, the ladder is built for that many, whatever the data says about the weapon;
  // without them ladderOf works it out from the data.
  ProficiencyLadder ladder(Item* item, ThingType* type, Market market, std::optional<int> lanes = {}) const {
    const WeaponFacts weapon = factsOf(item, type, market);
    return lanes ? ProficiencyLadder(data().getWeaponProfessionType(weapon), *lanes) : ladderOf(data(), weapon);
  }
};

/// A number, or the word of a class.
std::optional<int> weaponTypeOf(const Value& type) {
  // No type stays empty, while a word that names no class becomes -1, so the lookups can tell a
  // missing type from an unknown one. A number such as 3 passes through as it is.
  if (type.isNone()) return std::nullopt;
  return type.isText() ? weaponTypeOfClassWord(type.text()).value_or(-1) : fromValue<int>(type);
}

// Layouts take the offset as text: x 64 and y 32 become "64 32".
std::string clipText(Point offset) { return fmt::format("{} {}", offset.x, offset.y); }

Class& DataForScripts::type() {
  using Self = DataForScripts;
  using Experience = std::int64_t;
  // Built at the first call and shared from then on. Operations that leave Self unnamed depend on
  // their arguments alone, not on the loaded data.
  static Class c =
      Class::of<Self>("ProficiencyData", Object::type())
          .operation("loadProficiencyJson",
                     [](Self& self, Flag skip) { return self.module->loadProficiencyJson(skip.isTrue()); })
          .operation("getProficiencyIdForItem",
                     [](Self& self, Item* item, ThingType* type, Market market) {
                       // Here and below, item, type and market data are merged by factsOf, so a
                       // script passes whichever it has and leaves out the others.
                       return self.data().getProficiencyIdForItem(factsOf(item, type, market));
                     })
          .operation("findItemSpecificProficiency",
                     [](Self& self, Text name, const Value& type, Flag isTwoHanded) {
                       return self.data().findItemSpecificProficiency(name.value_or(""), weaponTypeOf(type),
                                                                      isTwoHanded.isTrue());
                     })
          .operation("getProficiencyIdByItemName",
                     [](Self& self, Text name, const Value& type, Flag isTwoHanded) {
                       return self.data().getProficiencyIdByItemName(name.value_or(""), weaponTypeOf(type),
                                                                     isTwoHanded.isTrue());
                     })
          .operation("detectItemTier", [](Self&, Text name) { return Value(detectItemTier(name.value_or(""))); })
          .operation("detectWeaponTypeFromName",
                     [](Self&, Text name) {
                       const auto word = detectWeaponTypeFromName(name.value_or(""));
                       // A name that gives no word yields none rather than a default class.
                       return word ? Value(*word) : Value();
                     })
          .operation("getProficiencyIdFromCategory",
                     [](Self&, int category) { return getProficiencyIdFromCategory(category); })
          .operation("getDefaultProficiencyId", [](Self&, int type) { return getDefaultProficiencyId(type); })
          .operation("isValidProficiencyId",
                     [](Self& self, std::optional<int> id) { return id && self.data().getContentById(*id); })
          .operation("getContentById",
                     [](Self& self, std::optional<int> id) {
                       // A missing id and an id without an entry both give none, matching the
                       // false of isValidProficiencyId.
                       const ProficiencyEntry* entry = id ? self.data().getContentById(*id) : nullptr;
                       // The entry is turned into a value at once, so a script holds no pointer
                       // into data_, which loadProficiencyJson empties.
                       return entry ? toValue(*entry) : Value();
                     })
          .operation("getWeaponProfessionType",
                     [](Self& self, Item* item, ThingType* type, Market market) {
                       return self.data().getWeaponProfessionType(factsOf(item, type, market));
                     })
          .operation("getPerkLaneCount", [](Self& self, int id) { return self.data().getPerkLaneCount(id); })
          .operation("getMaxExperienceByLevel",
                     [](Self& self, int level, Item* item, ThingType* type, Market market) {
                       // The lane count comes from the weapon's own data here, unlike in
                       // getMaxExperience, where the script gives it.
                       return self.ladder(item, type, market).thresholdOf(level);
                     })
          .operation("getMaxExperience",
                     [](Self& self, int lanes, Item* item, ThingType* type, Market market) {
                       // The threshold for mastery depends on the lanes passed in, so the weapon's
                       // facts serve only to find its profession type.
                       return self.ladder(item, type, market, lanes).masteryThreshold();
                     })
          .operation("getCurrentCeilExperience",
                     [](Self& self, Experience exp, Item* item, ThingType* type, Market market) {
                       return self.ladder(item, type, market).ceilingAt(exp);
                     })
          .operation("getCurrentLevelByExp",
                     [](Self& self, Item* item, Experience exp, Flag withMastery, ThingType* type, Market market) {
                       // The item comes before the experience here, while the neighbouring
                       // operations take the experience first. Scripts pass arguments by position,
                       // so the order must stay.
                       return self.ladder(item, type, market).levelAt(exp, withMastery.isTrue());
                     })
          .operation("getLevelPercent",
                     [](Self& self, Experience exp, int level, Item* item, ThingType* type, Market market) {
                       return self.ladder(item, type, market).levelPercent(exp, level);
                     })
          .operation("getTotalPercent",
                     [](Self& self, Experience exp, int lanes, Item* item, ThingType* type, Market market) {
                       // Uses the caller's lane count, as getMaxExperience does, so the same count
                       // has to go to both for the percentage to fit the maximum.
                       return self.ladder(item, type, market, lanes).totalPercent(exp);
                     })
          .operation("formatFloatValue",
                     [](Self&, std::optional<double> value, Flag isRounded, std::optional<int> type) {
                       // A missing value is formatted as 0, and a missing type is passed on as -1.
                       return formatFloatValue(value.value_or(0), isRounded.isTrue(), type.value_or(-1));
                     })
          .operation("getBonusNameAndTooltip",
                     [](Self&, const ProficiencyPerk& perk) {
                       const PerkText text = getBonusNameAndTooltip(perk);
                       // Scripts receive two results, the name and then the description, not one
                       // record.
                       return several(text.name, text.description);
                     })
          .operation("getImageSourceAndClip",
                     [](Self&, const ProficiencyPerk& perk) {
                       const PerkIcon icon = getImageSourceAndClip(perk);
                       // The source and the clip go out as two results, with the clip already in
                       // text form.
                       return several(icon.source, clipText(icon.offset));
                     })
          .operation("getAugmentIconClip",
                     [](Self&, const ProficiencyPerk& perk) { return clipText(getAugmentIconClip(perk)); });
  return c;
}

// Builds a fresh copy at each read, so changes a script makes to the result do not reach the
// training data.
Value cacheListOf(const Training& training) {
  std::map<int, Record> all;
  for (const auto& [itemId, trained] : training.all()) {
    List perks;
    // Each perk becomes a pair of level and position, as in the saved map: 1:2 and 3:1 become the
    // lists 1, 2 and 3, 1.
    for (const auto& [level, position] : trained.perks) perks.emplace_back(List{level, position});
    all[itemId] = {{"exp", trained.exp}, {"perks", perks}};
  }
  return toValue(all);
}

// Works on its own copy of the weapons; those that remain keep their order.
std::vector<MarketItem> passing(std::vector<MarketItem> weapons, const WeaponFilters& filters) {
  std::erase_if(weapons, [&](const MarketItem& weapon) { return !filters.pass(weapon); });
  return weapons;
}

}  // namespace

// Resolves a name in three steps: the module's own class gives the module, the data class gives an
// object for the data, and any other name is looked up among the constants.
Value WeaponProficiency::part(Name name) const {
  // Scripts call operations that change the module, while this lookup is const.
  auto* self = const_cast<WeaponProficiency*>(this);
  if (name == type().name()) return Ref<Object>(self);
  if (name != DataForScripts::type().name()) return constantNamed(name.text());
  // Each lookup makes a new object. It holds nothing but the link to the module, so one is as good
  // as another.
  const Ref<DataForScripts> data = make<DataForScripts>();
  data->module = self;
  return Ref<Object>(data);
}

Class& WeaponProficiency::type() {
  using Self = WeaponProficiency;
  // Properties are closures that run at each read, so scripts see the present state. Several
  // operation names lead to the same method, as scripts may call any of them.
  static Class c =
      Class::of<Self>("WeaponProficiency", Proficiency::type())
          .property("WEAPON_PROFICIENCY_ITEM_INFO", [](Self&) { return 0; })
          .property("window", [](Self& self) { return self.hasUi() ? &self.ui() : nullptr; })
          .property("button", [](Self& self) { return self.button_.get(); })
          .property("warningWindow", [](Self& self) { return self.warningWindow_.get(); })
          .property("cacheList", [](Self& self) { return cacheListOf(self.training_); })
          .property("itemList",
                    [](Self& self) {
                      // Offline the list is not made here. If there is none yet, sorted() gives
                      // nothing and the result is empty.
                      if (session().isOnline()) self.ensureItemCache();
                      std::map<int, List> lists;
                      // A category gets its key with its first weapon, so one without weapons is
                      // absent from the result rather than an empty list. Within a category the
                      // most experience comes first.
                      for (const WeaponCategory& each : weaponCategories())
                        for (const MarketItem* weapon : self.sorted(each.category))
                          lists[each.category].push_back(toValue(*weapon));
                      return lists;
                    })
          .property("allProficiencyRequested", [](Self& self) { return self.allProficiencyRequested_; })
          .property("filters", [](Self& self) { return self.filters_; })
          .property("searchFilter",
                    [](Self& self) { return self.hasUi() ? Value(self.ui().find("searchText").text()) : Value(); })
          .property("hasUnusedPerk", [](Self& self) { return self.training_.hasUnusedPerk; })
          .property("pendingSelections", [](Self& self) { return self.pendingSelections_; })
          .property("selectedMarketItem", [](Self& self) { return self.selected_; })
          .property("selectedItemId",
                    [](Self& self) { return self.selected_ ? Value(self.selected_->originalId) : Value(); })
          .operation("requestOpenWindow", &Self::requestOpenWindow)
          .operation("toggle", &Self::toggle)
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("createWindow", &Self::createWindow)
          .operation("onCloseWindow", &Self::onCloseWindow)
          .operation("reset", &Self::reset)
          .operation("initTopBarProficiency", &Self::initTopBarProficiency)
          .operation("updateTopBarProficiency", &Self::updateTopBarProficiency)
          .operation("updateProficiencyHighlight", &Self::updateProficiencyHighlight)
          .operation("createItemCache", &Self::createItemCache)
          .operation("ensureItemCache", &Self::ensureItemCache)
          .operation("findMarketItem",
                     [](Self& self, int itemId) {
                       // As with itemList, the cache is made only while online; without one the
                       // lookup gives none.
                       if (session().isOnline()) self.ensureItemCache();
                       const MarketItem* weapon = self.findMarketItem(itemId);
                       return weapon ? toValue(*weapon) : Value();
                     })
          .operation("getWeaponCategoryString", [](Self&, int type) { return getWeaponCategoryString(type); })
          .operation("getUnknownMarketCategory", [](Self&, ThingType& type) { return getUnknownMarketCategory(type); })
          .operation("isMasteryAchieved",
                     [](Self& self, Item* item, std::optional<int> cacheId, ThingType* type, Market market) {
                       // Without an item the answer is false. The ladder follows the item's own
                       // type unless another is given, while the experience may belong to another
                       // id: for item 30 with cacheId 12, the training of 12 is compared.
                       return item && ladderOf(self.data_, factsOf(item, type ? type : &item->thingType(), market))
                                          .isMastered(self.training_.of(cacheId.value_or(item->id())).exp);
                     })
          .operation("toggleFilterOption", &Self::toggleFilterOption)
          .operation("refreshItemList", &Self::refreshItemList)
          .operation("sortWeaponProficiency", &Self::refreshItemList)  // lists are sorted whenever they are read
          .operation("applyLevelFilter",
                     [](Self& self, const std::vector<MarketItem>& weapons) {
                       // Only the level filter is copied from the window; the other members keep
                       // their defaults, so the result does not depend on which other buttons are
                       // on.
                       return passing(weapons, {.levelButton = self.filters_.levelButton});
                     })
          .operation("applyVocationFilter",
                     [](Self& self, const std::vector<MarketItem>& weapons) {
                       // The same for the vocation button alone. A script can chain the two by
                       // passing the result of one to the other.
                       return passing(weapons, {.vocButton = self.filters_.vocButton});
                     })
          .operation("onItemBoxClick",
                     [](Self& self, Widget& box) {
                       // An empty box is ignored. The item shown is the display item, whose id may
                       // differ from the original id; findMarketItem tries both.
                       if (const Item* shown = box.find<ItemView>("item").item()) self.selectListed(shown->id());
                     })
          .operation("onCategoryChange", &Self::narrowItemList)
          .operation("autoSelectItem", &Self::autoSelectItem)
          .operation("selectItem",
                     [](Self& self, int itemId, const std::optional<MarketItem>& given) {
                       // Of a given weapon only the original id is used, and it wins over itemId.
                       // The weapon itself is looked up again in itemList_, so altered fields in
                       // the script's copy have no effect.
                       self.selectListed(given ? given->originalId : itemId);
                     })
          .operation("displayPerks", &Self::displayPerks)
          // What is drawn is always what the server has told, with the pending choices.
          .operation("displayProficiencyData", &Self::displayPerks)
          .operation("onUpdateSelectedProficiency", &Self::displayPerks)
          .operation("updateExperienceProgress", &Self::displayPerks)
          .operation("proficiencyImage", [](Self&, const std::string& asset) { return proficiencyImage(asset); })
          .operation("onPerkClick", &Self::onPerkClick)
          .operation("applyPendingSelections", &Self::applyPendingSelections)
          .operation("updateApplyButtonState", &Self::updateApplyButtonState)
          .operation("onApplyClick", &Self::applyPendingSelections)
          .operation("onOkClick", &Self::onOkClick)
          .operation("onResetClick", &Self::onResetClick);
  return c;
}

}  // namespace qn::game_proficiency

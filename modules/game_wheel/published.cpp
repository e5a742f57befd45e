/*
 * Offers the wheel window to scripts as three objects, for the wheel with its presets, the gem
 * atelier and the workshop. A call turns the script's values into typed ones, looks up gems and
 * mods in the window's state, and passes the work to the planner, preset page, atelier or
 * workshop. The objects hold a weak link to the window and no state of their own, so a script
 * reads what is true at that moment. Their class tables are built once, on first use, and
 * publishParts() sets one object of each class as a field of the module.
 */
#include "modules/game_wheel/published.h"

#include "engine/script/results.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/game_wheel/wheel_window.h"

namespace qn::game_wheel {

namespace {

using Index = std::optional<int>;
using Text = std::optional<std::string>;
using Kind = Selection::Kind;

/// Scripts may keep one beyond the module's end; it then throws.
struct Part : Object {
  // publish() sets it right after the part is made. The accessors below and the operations reach
  // everything through it.
  Weak<WheelWindow> window;

  WheelState& state() const { return window->state; }
  Planner& planner() const { return window->planner; }
  PresetPage& presetPage() const { return window->presetPage; }
  GemAtelier& atelier() const { return window->atelier; }
  Workshop& workshop() const { return window->workshop; }
};
struct WheelPart : Part {
  OBJECT(WheelPart)
};
struct AtelierPart : Part {
  OBJECT(AtelierPart)
};
struct WorkshopPart : Part {
  OBJECT(WorkshopPart)
};

// For numbers from scripts that go into a selection: anything outside the domains throws here,
// before the planner sees it.
int checkedDomain(int domain) {
  if (!isDomain(domain)) throw std::out_of_range("the wheel has no such domain");
  return domain;
}

// Counts from 0 among the row's siblings. For preset rows this equals the position in the list,
// because the page draws them in the order of the list. The row must have a parent.
std::size_t positionOf(Widget* row) { return needed(needed(row).parent()).childPosition(row); }

// Calls the function for domains 0 to 3 and returns the results in that order.
std::vector<int> byDomain(const auto& valueOf) { return {valueOf(0), valueOf(1), valueOf(2), valueOf(3)}; }

Value described(const Gem* gem) { return gem ? toValue(*gem) : Value(); }

const Gem* gemWithId(const Part& part, const Value& id) {
  // A value that is no number means no gem, so scripts may pass none without a conversion error.
  return id.isNumber() ? part.state().gem(fromValue<int>(id)) : nullptr;
}

Value described(const Mod* mod) {
  if (!mod) return {};
  // Scripts can hand this record back: modOf() finds the mod again by "modID" and "supreme". An
  // empty description and a negative domain become none, and "type" is filled just for a mod whose
  // first bonus is a cooldown.
  return Record{{"modID", mod->id},
                {"supreme", mod->supreme},
                {"tooltip", mod->tooltip},
                {"desc", mod->desc.empty() ? Value() : Value(mod->desc)},
                {"showDesc", mod->showDesc},
                {"type", mod->first.type == BonusType::Cooldown ? Value("cooldown") : Value()},
                {"domain", mod->domain < 0 ? Value() : Value(mod->domain)}};
}

List described(const std::vector<const Mod*>& mods) {
  List list;
  for (const Mod* mod : mods) list.push_back(described(mod));
  return list;
}

/// The mod that such a record stands for.
const Mod* modOf(const Part& part, const Value& info) {
  if (info.isNone()) return nullptr;
  // Two fields are enough to find the mod, so a script may also build the record itself. An id
  // that the state does not know gives whatever mod() returns for it, and the callers test for
  // null.
  const Record record = fromValue<Record>(info);
  return part.state().mod(fromValue<int>(record.get("modID")), record.get("supreme").isTrue());
}

int tierOf(const Part& part, const Mod& mod, Index given) {
  // The script's tier goes before the character's own. Both are held between 0 and kHighestTier,
  // so -1 counts as 0.
  return std::clamp(given.value_or(part.state().tierOf(mod.id, mod.supreme)), 0, kHighestTier);
}

/// Scripts give equipped gems as a list of ids, or as records under the numbers of their domains. Anything else is
/// none.
std::vector<int> gemIdsOf(const Value& given) {
  const Value table = given.plain();
  Record entries = table.record();
  for (const Value& entry : table.list()) entries.append(std::to_string(entries.size() + 1), entry);
  // An entry may be the id itself or a record that has it under "gemID". Anything else becomes
  // kNoGem instead of being skipped, so the entries after it keep their places.
  const auto idOf = [](const Value& entry) {
    const Value id = entry.plain().isRecord() ? entry.plain().record().get("gemID") : entry;
    return id.isNumber() ? fromValue<int>(id) : kNoGem;
  };
  std::vector<int> ids;
  // One record among the entries is enough to have them read by domain. The result then has
  // kDomains ids, with kNoGem for a domain without an entry. Plain ids are taken in the order in
  // which they stand.
  if (std::ranges::any_of(entries, [](const auto& entry) { return entry.second.plain().isRecord(); }))
    for (int domain = 0; domain < kDomains; ++domain) ids.push_back(idOf(entries.get(std::to_string(domain))));
  else
    for (const auto& [place, entry] : entries) ids.push_back(idOf(entry));
  return ids;
}

event::DestinyWheel wheelOf(Arguments arguments) {
  // Scripts pass the wheel as a row of plain arguments, and this list gives them their names. Its
  // order is therefore the order of the arguments, and an entry that moves here changes what
  // existing calls mean.
  constexpr const char* kFields[] = {
      "playerId",      "canView",         "changeState",           "vocationId",  "points",
      "scrollPoints",  "pointInvested",   "usedPromotionScrolls",  "equipedGems", "atelierGems",
      "basicUpgraded", "supremeUpgraded", "earnedFromAchievements"};
  Record fields;
  // A shorter call leaves the later fields out, and surplus arguments are ignored: five arguments
  // fill "playerId" to "points". Equipped gems come in several shapes, so gemIdsOf() makes them a
  // list of ids first.
  for (std::size_t i = 0; i < std::min(arguments.size(), std::size(kFields)); ++i)
    fields.append(kFields[i],
                  kFields[i] == std::string_view("equipedGems") ? toValue(gemIdsOf(arguments[i])) : arguments[i]);
  return fromValue<event::DestinyWheel>(fields);
}

Record importResult(const WheelPart& part, Text base64) {
  // The same cap as in the import dialog, so the script sees the plan as the character could take
  // it. A code that cannot be read gives an empty record.
  const auto shared = readCode(base64.value_or(""), part.presetPage().cap());
  if (!shared) return {};
  return {{"maxPoints", shared->maxPoints},
          {"usedPoints", shared->plan.used()},
          {"pointInvested", toValue(shared->plan.points)},
          {"equipedGems", toValue(shared->equipedGems)}};
}

Class withState(Class&& c) {
  using P = WheelPart;
  // These have getters alone, so scripts can read the wheel here but change it just through
  // operations. "points" and "levelPoints" are two names for one number.
  return std::move(c)
      .property("playerId", [](P& p) { return p.state().playerId; })
      .property("canView", [](P& p) { return p.state().canView; })
      .property("changeState", [](P& p) { return p.state().changeState; })
      .property("vocationId", [](P& p) { return p.state().vocation; })
      .property("points", [](P& p) { return p.state().points; })
      .property("levelPoints", [](P& p) { return p.state().points; })
      .property("scrollPoints", [](P& p) { return p.state().scrollPoints; })
      .property("usedPromotionScrolls", [](P& p) { return p.state().usedPromotionScrolls; })
      .property("fromAchievementType", [](P& p) { return p.state().fromAchievementType; })
      .property("equipedGems", [](P& p) { return p.state().equipedGems; })
      .property("atelierGems", [](P& p) { return p.state().atelierGems; })
      .property("basicModsUpgrade", [](P& p) { return p.state().basicModsUpgrade; })
      .property("supremeModsUpgrade", [](P& p) { return p.state().supremeModsUpgrade; })
      .property("extraGemPoints", [](P& p) { return p.state().extraGemPoints(); })
      .property("pointInvested", [](P& p) { return p.state().plan.points; })
      .property("usedPoints", [](P& p) { return p.state().plan.used(); })
      .property("passivePoints",
                [](P& p) { return byDomain([&](int domain) { return p.state().plan.usedIn(domain); }); })
      .property("extraPassivePoints",
                [](P& p) { return byDomain([&](int domain) { return p.state().extraPassivePoints(domain); }); })
      .property("basicModCount", [](P& p) { return p.state().modCounts(false); })
      .property("supremeModCount", [](P& p) { return p.state().modCounts(true); })
      .property("vesselEnabled",
                [](P& p) {
                  // The four domains are there from the start, so a script finds an empty list and
                  // not none where no vessel carries a gem. The slices stand in the order that
                  // domainOrder() gives.
                  std::map<int, std::vector<int>> byDomain{{0, {}}, {1, {}}, {2, {}}, {3, {}}};
                  // Fetched once for the four domains; its keys are slices.
                  const auto carried = p.state().equipedGemBonuses();
                  for (auto& [domain, vessels] : byDomain)
                    std::ranges::copy_if(domainOrder(domain), std::back_inserter(vessels),
                                         [&](int slice) { return carried.contains(slice); });
                  return byDomain;
                })
      .property("equipedGemBonuses", [](P& p) { return p.state().equipedGemBonuses(); })
      .property("clickIndex", [](P& p) { return p.planner().clickIndex(); })
      .property("mouseIndex", [](P& p) { return p.planner().mouseIndex(); });
}

Class withPlanner(Class&& c) {
  using P = WheelPart;
  // The planner is drawn as a whole, whichever part of it is asked for.
  for (const char* name :
       {"onCreate", "insertPoint", "removePoint", "insertUnlockedThe", "removeUnlockedThe", "checkFilledVessels",
        "checkManagerPointsButtons", "checkApplyButton", "configureDedication", "configureConviction",
        "configureDedicationPerk", "configureConvictionPerk", "configureVessels", "configureSummary",
        "configurePassives", "configureRevelationPerks", "configureEquippedGems", "setupPointsTooltip"})
    std::move(c).operation(name, [](P& p) { p.planner().redraw(); });
  // Operations that get a point turn it into a slice with sliceAt() first, so they take the same
  // path in the planner as the pointer does.
  return std::move(c)
      .operation("onDestinyWheel", [](P& p, Arguments wheel) { p.window->onDestinyWheel(wheelOf(wheel)); })
      .operation("create", [](P& p, Arguments wheel) { p.window->create(wheelOf(wheel)); })
      .operation("canAddPoints",
                 [](P& p, int slice, bool ignoreMax) { return p.state().canAddPoints(slice, ignoreMax); })
      .operation("canRemovePoints", [](P& p, int slice) { return p.state().canRemovePoints(slice); })
      .operation("isLit", [](P& p, int slice) { return p.state().plan.isLit(slice); })
      .operation("isLitFull", [](P& p, int slice) { return p.state().plan.isFull(slice); })
      .operation("getSliceIndex", [](P& p, Point at) { return p.planner().sliceAt(at); })
      .operation("onMouseMove", [](P& p, Widget*, Point at) { p.planner().hover(p.planner().sliceAt(at)); })
      .operation("onWheelClick", [](P& p, Point at) { p.planner().click(p.planner().sliceAt(at)); })
      .operation("onMouseRelease",
                 [](P& p, Widget*, Point at, MouseButton button) {
                   // Other buttons are ignored here. A click that selects a slice comes in through
                   // "onWheelClick".
                   if (button == MouseButton::Right) p.planner().rightClick(p.planner().sliceAt(at));
                 })
      .operation("onRemoveClick", [](P& p) { p.planner().select({}); })
      .operation("onWheelPassiveClick",
                 [](P& p, std::uint8_t domain) {
                   // Domains count from 1 in this call: 1 means domain 0 and 4 means domain 3. A 0
                   // becomes -1, which checkedDomain() refuses.
                   p.planner().select({Kind::Revelation, checkedDomain(domain - 1)});
                 })
      .operation("resetPassiveFocus",
                 [](P& p) {
                   // Drops the selection if it is a revelation, and goes back to the slice that
                   // was clicked last. A selected vessel or slice stays.
                   if (p.planner().selection().kind == Kind::Revelation)
                     p.planner().select({Kind::Nothing, p.planner().clickIndex()});
                 })
      .operation("onGemVesselClick",
                 [](P& p, int domain) {
                   // Here the domain counts from 0, unlike in "onWheelPassiveClick".
                   p.planner().select({Kind::Vessel, checkedDomain(domain)});
                 })
      .operation("onChangeGemButton", [](P& p) { p.planner().changeGem(); });
}

Class withPresets(Class&& c) {
  using P = WheelPart;
  // One check serves these names, because checkDialog() reads the fields of the open dialog anew
  // and does nothing without one.
  for (const char* name : {"onEditCode", "onEditName", "onNewPresetSelectionChange", "onPresetNameChange"})
    std::move(c).operation(name, [](P& p) { p.presetPage().checkDialog(); });
  // Both read the list from the file again. The result is that of load(), which is false outside a
  // game.
  for (const char* name : {"loadWheelPresets", "generateInternalPreset"})
    std::move(c).operation(name, [](P& p) { return p.window->presets.load(); });
  return std::move(c)
      .property("internalPreset",
                [](P& p) {
                  // The records are made anew at each reading. A script that changes one does not
                  // change the preset.
                  List list;
                  for (const auto& preset : p.window->presets.list()) list.push_back(preset->asValue());
                  return list;
                })
      .property("currentPreset",
                [](P& p) { return p.window->presets.current() ? p.window->presets.current()->asValue() : Record(); })
      .operation("saveWheelPresets", [](P& p) { return p.window->presets.save(); })
      .operation("determinateCurrentPreset",
                 [](P& p) {
                   // Another player's wheel must not pick a preset, since chooseFor() could make a
                   // new one to stand for it. The label is drawn again in either case.
                   if (p.state().isOwn) p.window->presets.chooseFor(p.state());
                   p.presetPage().redraw();
                 })
      .operation("updateCurrentPreset", [](P& p) { p.presetPage().updateCurrent(); })
      .operation("configurePresets", [](P& p) { p.presetPage().redraw(); })
      .operation("onPreparePresetClick", [](P& p, Widget*, Widget* row) { p.presetPage().choose(positionOf(row)); })
      .operation("onPresetClick", [](P& p, Widget*, Widget* row) { p.presetPage().load(positionOf(row)); })
      .operation("showNewPreset", [](P& p, bool create) { p.presetPage().showNewPreset(!create); })
      .operation("onImportPreset", [](P& p) { p.presetPage().showNewPreset(true); })
      .operation("onConfirmCreatePreset", [](P& p) { p.presetPage().confirmNewPreset(); })
      .operation("onCancelConfig", [](P& p) { p.presetPage().closeDialog(); })
      .operation("createPreset",
                 [](P& p, const std::string& name, Preset preset) {
                   // The name given goes before the one in the record. The preset becomes the
                   // current one, but it reaches the file with a later save.
                   preset.presetName = name;
                   p.window->presets.add(std::move(preset));
                 })
      .operation("onRenamePreset", [](P& p) { p.presetPage().showRename(); })
      .operation("onConfirmRenamePreset",
                 [](P& p, bool cancel) { cancel ? p.presetPage().closeDialog() : p.presetPage().confirmRename(); })
      .operation("changePresetName", [](P& p, const std::string& name) { p.window->presets.renameCurrent(name); })
      .operation("onDeletePreset", [](P& p) { p.presetPage().askToDelete(); })
      .operation("deletePreset", [](P& p) { p.presetPage().deleteCurrent(); })
      .operation("onExportPreset", [](P& p) { p.presetPage().askToExport(); })
      .operation("onExportConfig", [](P& p) { p.presetPage().copyPlan(); })
      .operation("getExportCode",
                 [](P& p, const Value& preset) {
                   // None or an empty record gives no code. Without this test ofValue() would fill
                   // in the defaults and an empty preset would be exported.
                   return preset.plain().record().isEmpty() ? "" : p.window->presets.codeOf(Preset::ofValue(preset));
                 })
      .operation("onImportConfig", &importResult)
      .operation("validadeImportCode", [](P& p, Text code) {
        // The fault comes back as faultOfCode() words it, whereas the dialog passes it through
        // tr() before showing it.
        return faultOfCode(p.state().vocation, code.value_or(""), p.presetPage().cap());
      });
}

Class& WheelPart::type() {
  // A static local is set up once, so later calls return the same table. The three helpers add
  // their part and pass the class on, from the inside out: state, planner, presets.
  static Class c =
      withPresets(withPlanner(withState(Class::of<WheelPart>("WheelOfDestiny", Object::type()).nameSpace())));
  return c;
}

/// Scripts give a box and the number of an option, or either. Options count from 1.
template <const char* BoxId>
void chooseOption(AtelierPart& part, const Value& box, Index index) {
  // The index goes first, then a number in the place of the box, then the option that the box
  // shows now. The box counts from 0, hence the 1 added to it below.
  if (!index && box.isNumber()) index = fromValue<int>(box);
  if (!index && box.isObject()) index = fromValue<Ref<ComboBox>>(box)->currentIndex() + 1;
  // Without a number the first option is taken, and 0 or less also counts as the first. The
  // atelier counts from 0: option 3 becomes 2.
  part.atelier().chooseFilter(BoxId, std::max(index.value_or(1), 1) - 1);
}
// Named arrays, because a string literal cannot be a template argument.
constexpr char kQualitiesBox[] = "qualitiesBox", kAffinitiesBox[] = "affinitiesBox";

int effectiveLevel(AtelierPart& part, const Gem& gem, int mod, bool supreme, std::uint8_t slot) {
  // Slot 0 stands for a mod looked at outside a gem, which has the character's own tier. Slots of
  // a gem count from 1 here and from 0 in effectiveTier(). In a gem the lower tier holds: own tier
  // 3 and an effective tier of 1 give 1.
  const int own = part.state().tierOf(mod, supreme);
  return slot == 0 ? own : std::min(own, part.state().effectiveTier(gem, slot - 1));
}

void describeMod(AtelierPart& part, Widget* widget, int id, bool supreme, bool asTooltip, const Gem& gem,
                 std::uint8_t slot) {
  const Mod* mod = part.state().mod(id, supreme);
  // An unknown mod leaves the widget as it is, and the widget may then even be null.
  if (!mod) return;
  const std::string text = modText(*mod, part.state().vocation, effectiveLevel(part, gem, id, supreme, slot));
  asTooltip ? showTooltip(needed(widget), text) : showModText(needed(widget), text);
}

// The frame lies inside the widget that stands for the slot, so the place of its parent counts and
// not its own.
int slotOf(Widget* frame) { return static_cast<int>(positionOf(needed(frame).parent())); }

Class& AtelierPart::type() {
  using P = AtelierPart;
  // Several names lead to redraw(), as the atelier is drawn as a whole. Where a domain is just
  // asked about, as in "getFilledVesselCount" and "isVesselAvailable", a wrong one gives 0 or
  // false and does not throw as checkedDomain() does.
  static Class c =
      Class::of<P>("GemAtelier", Object::type())
          .nameSpace()
          .property("currentPage", [](P& p) { return p.atelier().page(); })
          .operation("resetFields", [](P& p) { p.atelier().reset(); })
          .operation("redirectToGem", [](P& p, const Gem& gem) { p.atelier().redirectToGem(gem.gemID); })
          .operation("showGems",
                     [](P& p, bool selectFirst, std::optional<std::uint8_t> lastIndex) {
                       // Drawn first, so that the selection below meets the entries of the present
                       // page.
                       p.atelier().redraw();
                       // The last index counts from 1, so 4 selects entry 3. The first entry goes
                       // before it when both are asked for, and without either the selection is
                       // left alone.
                       if (selectFirst || lastIndex) p.atelier().selectEntry(selectFirst ? 0 : *lastIndex - 1);
                     })
          .operation("showGemRevelation", [](P& p) { p.atelier().redraw(); })
          .operation("configurePages", [](P& p) { p.atelier().redraw(); })
          .operation("setupVesselPanel", [](P& p) { p.atelier().redraw(); })
          .operation("managePage", [](P& p, Widget*, bool forward) { p.atelier().turnPage(forward); })
          .operation("onSelectGem",
                     [](P& p, Widget* entry) { p.atelier().selectEntry(static_cast<int>(positionOf(entry))); })
          .operation("onSortQuality", &chooseOption<kQualitiesBox>)
          .operation("onSortAffinity", &chooseOption<kAffinitiesBox>)
          .operation("showLockedOnly", [](P& p) { p.atelier().readFilters(false); })
          .operation("onSearchChange", [](P& p) { p.atelier().readFilters(true); })
          .operation("matchGemText",
                     [](P& p, const Gem& gem) { return mentions(p.state(), gem, p.atelier().search()); })
          .operation("onModRedirect", [](P& p, Widget* frame) { p.atelier().redirectToMod(slotOf(frame)); })
          .operation("onHoverGem", [](P& p, Widget* frame, bool on) { p.atelier().hoverMod(slotOf(frame), on); })
          .operation("setupModAvailable", [](P& p) { p.atelier().redraw(); })
          .operation("onClickVessel", [](P& p, Widget*, int domain) { p.atelier().clickVessel(domain); })
          .operation("onRevealGem", [](P& p, Widget*, int quality) { p.atelier().reveal(quality); })
          .operation("onSwitchDomain", [](P& p) { p.atelier().switchDomain(); })
          .operation("onDestroyGem", [](P& p) { p.atelier().askToDestroy(); })
          .operation("onLockGem",
                     [](P& p, Widget* box) {
                       // The box names its gem in a field. Without a box, or when that id is
                       // unknown, the selected gem is meant, and without that nothing happens.
                       const Gem* named = box ? gemWithId(p, box->field("gemID")) : nullptr;
                       if (const Gem* gem = named ? named : p.atelier().selected()) p.atelier().toggleLock(gem->gemID);
                     })
          .operation("manageVessel", [](P& p, bool remove) { p.atelier().manageVessel(remove); })
          .operation("getGemDataById", [](P& p, const Value& id) { return described(gemWithId(p, id)); })
          .operation("getGemDomainById",
                     [](P& p, const Value& id) { return gemWithId(p, id) ? gemWithId(p, id)->gemDomain : -1; })
          .operation("getGemCountByDomain", [](P& p, int domain) { return p.state().gemCountIn(domain); })
          .operation("getFilledVesselCount",
                     [](P& p, int domain) { return isDomain(domain) ? p.state().plan.resonance(domain) : 0; })
          .operation(
              "isVesselAvailable",
              [](P& p, int domain, int count) { return isDomain(domain) && p.state().plan.resonance(domain) >= count; })
          .operation("isGemEquipped", [](P& p, Index id) { return id && p.state().isEquipped(*id); })
          .operation("getEquipedGem", [](P& p, int domain) { return described(p.state().equippedGem(domain)); })
          .operation("getEffectiveLevel", &effectiveLevel)
          .operation("createGemInformation", &describeMod)
          .operation("setupGemWidget",
                     [](P& p, Widget* entry, const Gem& gem) {
                       // Without an entry the answer is false, and positionOf() is not reached.
                       return entry && p.atelier().showInEntry(positionOf(entry), gem);
                     })
          .operation("getDamageAndHealing", [](P& p) { return p.state().damageAndHealing(); });
  return c;
}

void showFragmentList(WorkshopPart& part, bool startUp, std::optional<bool> nextPage, bool selectCurrent, Text search,
                      std::optional<std::uint8_t> focusIndex) {
  Workshop& workshop = part.workshop();
  // The reset comes before the search, or it would clear the text that this same call brings.
  if (startUp) workshop.reset();
  if (search) workshop.search(*search);
  // The page turns if a direction is given and nothing else decides the page. A start, the current
  // selection or a row to focus goes before it, and the list is then just drawn again.
  nextPage && !startUp && !selectCurrent && !focusIndex ? workshop.turnPage(*nextPage) : workshop.redraw();
  // Comes last, when the rows have been drawn. The index counts from 1, so 3 selects row 2.
  if (focusIndex) workshop.selectRow(*focusIndex - 1);
}

Class& WorkshopPart::type() {
  using P = WorkshopPart;
  // The list operations go through listedMods() and return records without touching the page on
  // screen. "All" with no text asks for the whole list.
  static Class c =
      Class::of<P>("Workshop", Object::type())
          .nameSpace()
          .property("currentWorkshopPage", [](P& p) { return p.workshop().page(); })
          .operation("setCurrentPage", [](P& p, int page) { p.workshop().setPage(page); })
          .operation("createFragments", [](P& p) { p.workshop().redraw(); })
          .operation("showFragmentList", &showFragmentList)
          .operation("onSelectChild",
                     [](P& p, Widget*, Widget* row) {
                       // A call without a row is ignored, so the selection stays.
                       if (row) p.workshop().selectRow(static_cast<int>(positionOf(row)));
                     })
          .operation("onSearchChange", [](P& p, Widget* field) { p.workshop().search(needed(field).text()); })
          .operation("onUpgradeModification", [](P& p) { p.workshop().enhance(); })
          .operation("getFragmentList", [](P& p) { return described(listedMods(p.state(), "All", "")); })
          .operation("searchModifications",
                     [](P& p, const std::string& text) { return described(listedMods(p.state(), "All", text)); })
          .operation("getSortList",
                     [](P& p, const std::string& filter, const Value&, const Value&, Text text) {
                       // The two unnamed arguments are accepted and not used; they keep the search
                       // text in fourth place.
                       return described(listedMods(p.state(), filter, text.value_or("")));
                     })
          .operation("getDataByBonus", [](P& p, int id, bool supreme) { return described(p.state().mod(id, supreme)); })
          .operation("getEquippedGemBonus",
                     [](P& p) {
                       // Two results: the ordinary mods in the vessels, then the supreme ones.
                       return several(p.state().modsInVessels(false), p.state().modsInVessels(true));
                     })
          .operation("getUpgradeBonus",
                     [](P& p, double base, int mod, bool supreme, Index tier) {
                       const auto& tiers = supreme ? p.state().supremeModsUpgrade : p.state().basicModsUpgrade;
                       // Without a given tier, a mod that has no entry among the upgrades keeps
                       // its base value. A given tier is applied even then.
                       if (!tier && !tiers.contains(mod)) return base;
                       return raisedToTier(base, tier.value_or(p.state().tierOf(mod, supreme)));
                     })
          .operation("getBonusValue",
                     [](P& p, const Value& info, Index tier, bool first) -> Value {
                       // An unknown mod has the value 0, while a second effect that the mod lacks
                       // gives none further down, so a script can tell the two apart.
                       const Mod* mod = modOf(p, info);
                       if (!mod) return 0;
                       // A cooldown mod is answered with its first effect, whichever one the
                       // script asks for.
                       const bool hasOne = first || mod->first.type == BonusType::Cooldown;
                       // Has to come before the next line, which reads the second effect without a
                       // further test.
                       if (!hasOne && !mod->second) return {};
                       return effectValue(hasOne ? mod->first : *mod->second, p.state().vocation,
                                          tierOf(p, *mod, tier));
                     })
          .operation("getBonusDescription",
                     [](P& p, const Value& info, Index tier) {
                       const Mod& mod = needed(modOf(p, info));
                       return modText(mod, p.state().vocation, tierOf(p, mod, tier));
                     })
          .operation("getSideBonusDescription",
                     [](P& p, const Value& info, Index tier) {
                       const Mod& mod = needed(modOf(p, info));
                       return modEffectText(mod, p.state().vocation, tierOf(p, mod, tier));
                     })
          .operation("getGemInformationByBonus", [](P& p, int mod, bool supreme, int gemId, int slot) -> Value {
            // The number of results varies: an unknown gem gives a single 0, the other cases a
            // text and a tier.
            const Gem* gem = p.state().gem(gemId);
            if (!gem) return 0;
            if (!p.state().mod(mod, supreme)) return several("(Unkown)", 0);
            // Text and tier come from the gem and the slot, and the mod's id served for the test
            // above. The slot counts from 0 here, without the shift that effectiveLevel() makes.
            return several(gemModText(p.state(), *gem, slot), p.state().effectiveTier(*gem, slot));
          });
  return c;
}

template <class T>
void publish(Object& module, WheelWindow& window) {
  const Ref<T> part = make<T>();
  // Set before the module gets the part, so a script cannot meet one that has no window yet.
  part->window = &window;
  // The field has the name under which the class was made, such as "Workshop", so renaming a class
  // also renames what scripts look for.
  module.setField(T::type().name(), Ref<Object>(part.get()));
}

}  // namespace

// The type argument decides both the class and the name of the field. A further part needs its own
// type() and a line here.
void publishParts(Object& module, WheelWindow& window) {
  publish<WheelPart>(module, window);
  publish<AtelierPart>(module, window);
  publish<WorkshopPart>(module, window);
}

}  // namespace qn::game_wheel

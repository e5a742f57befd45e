// The store as scripts know it. What they are given are copies.

#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_actionbar/store.h"

namespace qn::game_actionbar {
namespace {

using Text = std::optional<std::string>;
using Tier = std::optional<std::uint8_t>;

/// The number of a bar, slot or position, which may come as a text. Scripts may give anything else too: then it is
/// none, and the operation does nothing.
struct Number : std::optional<int> {
  static Number ofValue(const Value& given) {
    // 3 and "3" both give 3; a text that is no number gives none.
    if (!given.isNumber() && !toNumber(given.text())) return {};
    return {fromValue<int>(given)};
  }
};

// An empty action clears the slot, which is how removeAction works. Scripts get no result here: a
// change refused for want of a current set shows only in the onRefusal signal.
void assignOwn(Store& store, Number bar, Number slot, const Action& action) {
  if (bar && slot) store.assign({{*bar, *slot}}, action);
}

void assignSub(Store& store, Number bar, Number slot, Number index, const Action& action) {
  // Position 0 must be stopped here, because Store::assign takes it for the slot itself and would
  // replace all that it holds. Positions below 0 or beyond the last are turned down by assign.
  if (bar && slot && index.value_or(0) != 0) store.assign({{*bar, *slot}, *index}, action);
}

}  // namespace

// The class is put together once, at the first call. The operations can use private members of the
// store because they are written inside a member function. Many take optional arguments, so that a
// script that passes nothing useful causes no change.
Class& Store::type() {
  static Class c =
      Class::of<Store>("ApiJson", Object::type())
          .nameSpace()
          .operation("bootstrap", &Store::bootstrap)
          .operation("refreshState", &Store::bootstrap)
          .operation("loadData",
                     [](Store& store, const std::string& path) {
                       // Has the ordinary first load done beforehand. Otherwise it would start
                       // inside loadData, from findCurrentSet, and work on the document just read.
                       store.bootstrap();
                       if (!store.loadData(path)) return false;
                       // loadData also runs during the first load and leaves this signal to its
                       // caller. After a failure the document is the old one, so none is sent.
                       store.setChanged();
                       return true;
                     })
          .operation("createDefaultSettings",
                     [](Store& store) {
                       // As in loadData, the first load has to be over before the document is
                       // replaced.
                       store.bootstrap();
                       store.createDefaultSettings();
                       store.setChanged();
                     })
          .operation("saveData", &Store::saveData)
          .operation("getClientOptions", [](Store& store) { return store.document().get("options").record(); })
          // Slots
          .operation("getMappings", &Store::mappings)
          .operation("getMapping",
                     [](Store& store, Number bar, Number slot) {
                       // A missing number gives the same empty value as a slot without an entry.
                       return bar && slot ? store.mapping({*bar, *slot}) : Value();
                     })
          .operation("createOrUpdateText",
                     [](Store& store, Number bar, Number slot, std::string text, bool sendAutomatically) {
                       assignOwn(store, bar, slot, Action::ofText(text, sendAutomatically));
                     })
          .operation("createOrUpdateAction",
                     [](Store& store, Number bar, Number slot, const Value& use, std::uint16_t itemId, Tier tier) {
                       // Without a tier the item is stored with tier 0.
                       assignOwn(store, bar, slot, Action::ofItem(itemUseOf(use), itemId, tier.value_or(0)));
                     })
          .operation("createOrUpdatePassive",
                     [](Store& store, Number bar, Number slot, int id) {
                       // An unknown id is ignored, so the slot keeps what it had.
                       if (passiveAbility(id)) assignOwn(store, bar, slot, Action::ofPassive(id));
                     })
          .operation("createOrUpdateSpecialAction",
                     [](Store& store, Number bar, Number slot, Text id) {
                       // Only a missing id is stopped here; the name itself is not looked up
                       // first, as that of a passive ability is.
                       if (id) assignOwn(store, bar, slot, Action::ofSpecial(*id));
                     })
          .operation("removeAction", [](Store& store, Number bar, Number slot) { assignOwn(store, bar, slot, {}); })
          .operation("createOrUpdateMultiAction",
                     [](Store& store, Number bar, Number slot, Number index, const Value& use, std::uint16_t itemId,
                        Tier tier, bool smartMode) {
                       assignSub(store, bar, slot, index,
                                 Action::ofItem(itemUseOf(use), itemId, tier.value_or(0), smartMode));
                     })
          .operation("createOrUpdateMultiText",
                     [](Store& store, Number bar, Number slot, Number index, std::string text, bool sendAutomatically) {
                       assignSub(store, bar, slot, index, Action::ofText(text, sendAutomatically));
                     })
          .operation("removeMultiAction", [](Store& store, Number bar, Number slot,
                                             Number index) { assignSub(store, bar, slot, index, {}); })
          // Bars
          .operation("getActionBar",
                     [](Store&, Number bar) {
                       // A bar exists when its first slot does. A missing number is tested as bar
                       // 0, and reading the number in the next line relies on that test failing.
                       if (!SlotId{bar.value_or(0), 1}.exists()) return Value();
                       return Value(Record{{"isVisible", isBarShown(*bar)}, {"isLocked", isBarLocked(*bar)}});
                     })
          .operation("isBarLocked", [](Store&, Number bar) { return isBarLocked(bar.value_or(0)); })
          .operation("setBarLocked",
                     [](Store&, Number bar, bool locked) {
                       // Locks belong to a side and not to a bar, so this locks or unlocks all
                       // bars on the same side.
                       if (SlotId{bar.value_or(0), 1}.exists()) setSideLocked(sideOf(*bar), locked);
                     })
          .operation("setBarVisibility",
                     [](Store&, Number bar, const Value&, bool visible) { setBarShown(bar.value_or(0), visible); })
          .operation("getClientOption", [](Store&, const std::string& key) { return getOption(key).isTrue(); })
          .operation("setClientOption",
                     [](Store&, const std::string& key, const Value& value) { setOption(key, value); })
          .operation("toggleLockGroup",
                     [](Store&, const std::string& key) {
                       // The value is read back after the change, so that the script learns what
                       // the option holds and not what was asked for.
                       setOption(key, !getOption(key).isTrue());
                       return getOption(key).isTrue();
                     })
          // Keys
          .operation("hasCurrentHotkeySet", &Store::bootstrap)
          .operation("getHotkeyEntries",
                     [](Store& store, Text mode) {
                       // Without a mode, the chatModeOn of the file decides which list is given.
                       // The operations below that change keys go by the chat mode in force
                       // instead. A mode given by the script is used directly as the name of the
                       // list.
                       const bool isOn = store.document().get("chatOptions").record().get("chatModeOn").isTrue();
                       return store.currentSet().get(mode.value_or(isOn ? "chatOn" : "chatOff")).list();
                     })
          .operation("removeHotkey",
                     [](Store& store, Text slotId) {
                       // Without a slot id nothing is changed, and no list is opened for it.
                       if (slotId)
                         store.changeKeys(keybind().chatMode(), [&](List& all) { removeHotkey(all, *slotId); });
                     })
          .operation("clearHotkey",
                     [](Store& store, Text combo) {
                       if (combo) store.changeKeys(keybind().chatMode(), [&](List& all) { clearHotkey(all, *combo); });
                     })
          .operation("updateActionBarHotkey",
                     [](Store& store, Text action, Text combo) {
                       // The action is read only when this runs, which is after the check below. A
                       // missing combination is passed on as an empty text.
                       const auto update = [&](List& all) { updateActionBarHotkey(all, *action, combo.value_or("")); };
                       if (action) store.changeKeys(keybind().chatMode(), update);
                     })
          // Sets
          .operation("setCurrentHotkeySetName",
                     [](Store& store, Text name) { return store.setCurrentHotkeySetName(name.value_or("")); })
          .operation("createHotkeySet", [](Store& store, Text name,
                                           Text source) { return store.createHotkeySet(name.value_or(""), source); })
          .operation("renameHotkeySet",
                     [](Store& store, Text from, Text to) {
                       // A missing name becomes an empty one, which the store refuses with false.
                       return store.renameHotkeySet(from.value_or(""), to.value_or(""));
                     })
          .operation("removeHotkeySet",
                     [](Store& store, Text name) { return store.removeHotkeySet(name.value_or("")); });
  return c;
}

}  // namespace qn::game_actionbar

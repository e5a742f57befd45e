/*
 * Counts the drops of followed item types and shows a panel for each type, with a row for each
 * recent drop. checkMonsterKilled takes in the items of a kill, raises the counts in trackedItems_
 * and announces them; step removes what has grown too old, and refresh builds the panels and rows
 * that are missing. Entries are of two kinds: persistent ones are the player's choice and go to
 * the character's file through keep, the others got in by their worth and run out after a while.
 * The cyclopedia has its own list of tracked items, which loading merges in and the removal
 * methods keep in step.
 */
#include "modules/game_analyser/classes/drop_tracker.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "modules/game_analyser/names.h"
#include "modules/game_analyser/target_dialog.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_textmessage/message_styles.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_analyser {
namespace {

constexpr std::int64_t kRowLasts = 45, kAutomaticLasts = 120;  // seconds

// Braces and bars delimit the marks that dropText writes, so one inside a name would break up the
// message.
std::string withoutMarkup(std::string name) {
  std::erase_if(name, [](char c) { return c == '{' || c == '}' || c == '|'; });
  return name;
}

/// With the message system's marks for colours and items.
std::string dropText(const std::vector<std::uint16_t>& itemIds, const std::string& monsterName) {
  std::vector<std::string> items;
  // Doubled braces come out of the format as single ones: id 100 with the name rope gives { ,
  // #f0b400}{100|rope}.
  for (const std::uint16_t id : itemIds)
    items.push_back(fmt::format("{{ , #f0b400}}{{{}|{}}}", id, withoutMarkup(itemName(id))));
  // The separator for join has single braces because it is passed as an argument, and arguments
  // are not read as a format.
  return fmt::format("{{{}, #f0b400}}{}{{ {}, #f0b400}}", tr("Valuable loot:"), join(items, "{,, #f0b400}"),
                     tr("dropped by %s!", withoutMarkup(monsterName)));
}

void sendDropedItems(const std::string& marked) {
  auto* messages = loaded<TextMessages>();
  const auto* style = game_textmessage::messageStyle(MessageMode::ValuableLoot, session().clientVersion());
  // Both pointers are used below, so a missing module or style ends it here without a message.
  if (!messages || !style || !session().isOnline()) return;
  std::string plain;
  // For a style that is not for loot, the text of the pieces is joined without the marks, which
  // would otherwise be shown as they are.
  for (const LootPiece& piece : lootPieces(marked)) plain += piece.text;
  messages->display(MessageMode::ValuableLoot, style->isLoot ? marked : plain);
}

Widget& addRow(Widget& panel, const std::string& monsterName, const Outfit& outfit, std::int64_t count) {
  Widget& row = *Widget::createNeeded("MonsterPanel", &panel.find("dropMonster"));
  row.find<CreatureView>("monster").setOutfit(outfit);
  row.find("name").setText(shownName(monsterName));
  row.find("drops").setText(fmt::format("({})", groupThousands(count)));
  return row;
}

}  // namespace

Class& DropTrackerAnalyser::type() {
  using Self = DropTrackerAnalyser;
  static Class c =
      Class::of<Self>("DropTrackerAnalyser", Analyser::type())
          .operation("checkMonsterKilled", &Self::checkMonsterKilled)
          .operation("sendDropedItems", [](Self&, const std::string& marked) { sendDropedItems(marked); })
          .operation("showItemContextMenu", [](Self& self, const Value&, Point at,
                                               std::uint16_t itemId) { self.showItemContextMenu(at, itemId); })
          .operation("checkTracker", &Self::step)
          .operation("managerDropItem", &Self::managerDropItem)
          .operation("isInDropTracker", &Self::isInDropTracker)
          .operation("removeItem", &Self::removeItem)
          .operation("removeAllItems", &Self::removeAllItems)
          .property("trackedItems",
                    [](Self& self) {
                      std::map<std::uint16_t, Value> all;
                      for (const auto& [id, tracked] : self.trackedItems_) all[id] = tracked.forScripts();
                      return all;
                    })
          .property("autoTrackAboveValue", [](Self& self) { return self.file_->autoTrackAboveValue; });
  return c;
}

Record DropTrackerAnalyser::Tracked::forScripts() const {
  List drops;
  for (const Drop& drop : monsterDrop)
    drops.emplace_back(Record{{"monsterName", drop.monsterName},
                              {"outfit", toValue(drop.outfit)},
                              {"time", drop.time},
                              {"count", drop.count}});
  return Record{{"dropCount", dropCount},
                {"recordStartTimestamp", recordStartTimestamp},
                {"persistent", persistent},
                {"monsterDrop", drops}};
}

// What is tracked

DropTrackerAnalyser::Tracked& DropTrackerAnalyser::track(std::uint16_t itemId) {
  // An entry that exists is returned as it is, with its count and its persistence. A new one
  // starts at zero, from now, and is not persistent until the caller makes it so.
  return trackedItems_.try_emplace(itemId, Tracked{0, unixTime()}).first->second;
}

void DropTrackerAnalyser::forget(const std::function<bool(std::uint16_t, const Tracked&)>& isForgotten) {
  // The panels are collected while the entries are erased and destroyed afterwards, so that
  // nothing set off by a widget's end can reach the map in the middle of the erasure. A panel
  // takes its rows with it.
  std::vector<Weak<Widget>> panels;
  std::erase_if(trackedItems_, [&](const auto& entry) {
    if (!isForgotten(entry.first, entry.second)) return false;
    panels.push_back(entry.second.panel);
    return true;
  });
  for (const Weak<Widget>& panel : panels)
    if (panel) panel->destroy();
}

void DropTrackerAnalyser::managerDropItem(std::uint16_t itemId, bool shouldTrack) {
  // Following an item that was tracked for its worth keeps its count and only makes it persistent.
  // Ending it erases the entry of either kind, with its count.
  if (shouldTrack)
    track(itemId).persistent = true;
  else
    forget([itemId](std::uint16_t id, const Tracked&) { return id == itemId; });
  updateWindow();
  saveConfigJson();
}

bool DropTrackerAnalyser::isInDropTracker(std::uint16_t itemId) const {
  const auto found = trackedItems_.find(itemId);
  // An item tracked for its worth is in the map as well, so being found is not enough.
  return found != trackedItems_.end() && found->second.persistent;
}

void DropTrackerAnalyser::removeItem(std::uint16_t itemId) {
  managerDropItem(itemId, false);
  // loadConfigJson takes over the items that the cyclopedia tracks, so one left there would be
  // back after the next load.
  if (auto* cyclopedia = loaded<Cyclopedia>()) cyclopedia->items().removeFromDropTrackerDirectly(itemId);
}

void DropTrackerAnalyser::removeAllItems() {
  forget([](std::uint16_t, const Tracked&) { return true; });
  updateWindow();
  saveConfigJson();
  if (auto* cyclopedia = loaded<Cyclopedia>()) cyclopedia->items().removeAllFromDropTrackerDirectly();
}

// Drops

void DropTrackerAnalyser::checkMonsterKilled(const std::string& monsterName, const Outfit& outfit,
                                             const std::vector<Ref<Item>>& dropped) {
  const double threshold = file_->autoTrackAboveValue;
  std::vector<std::uint16_t> counted;
  for (const Ref<Item>& item : dropped) {
    // A type already tracked counts whatever its price. For others the mean price of a single
    // piece decides, not that of the stack: with a threshold of 1000, a price of 1000 is enough,
    // but ten pieces at 200 are not.
    if (!item || !(trackedItems_.contains(item->id()) || (threshold > 0 && meanPrice(item->id()) >= threshold)))
      continue;
    Tracked& tracked = track(item->id());
    tracked.dropCount += item->count();
    // Each drop moves the time forward, so an automatic entry runs out a while after its last
    // drop, not after its first.
    tracked.recordStartTimestamp = unixTime();
    tracked.monsterDrop.push_back({monsterName, outfit, unixTime(), item->count()});
    // Two stacks of one type in the same kill are listed twice in the message.
    counted.push_back(item->id());
  }
  if (counted.empty()) return;
  keep();
  sendDropedItems(dropText(counted, monsterName));
  updateWindow();
}

// Drops are appended as they happen, so the oldest is in front and the loop can stop at the first
// that is young enough. The row has to be destroyed before its drop is popped, as the drop holds
// the pointer to it.
void DropTrackerAnalyser::dropRowsBefore(Tracked& tracked, std::int64_t time) {
  for (auto& drops = tracked.monsterDrop; !drops.empty() && drops.front().time < time; drops.pop_front())
    if (drops.front().row) drops.front().row->destroy();
}

void DropTrackerAnalyser::step() {
  const std::int64_t now = unixTime();
  // At time 1000 an automatic entry from 879 is forgotten and one from 880 stays. Of the entries
  // that remain, drops from before 955 lose their rows, but dropCount still includes them.
  forget([now](std::uint16_t, const Tracked& tracked) {
    return !tracked.persistent && tracked.recordStartTimestamp < now - kAutomaticLasts;
  });
  for (auto& [id, tracked] : trackedItems_) dropRowsBefore(tracked, now - kRowLasts);
}

void DropTrackerAnalyser::clear() {
  for (auto& [id, tracked] : trackedItems_) {
    // No drop is as late as this, so all the rows go. The entries themselves stay, and automatic
    // ones get their full time again.
    dropRowsBefore(tracked, INT64_MAX);
    tracked.dropCount = 0;
    tracked.recordStartTimestamp = unixTime();
  }
}

// The file

void DropTrackerAnalyser::loadConfigJson() {
  file_.reload();
  // Entries from before must go first, or items that are not in the file would stay tracked.
  forget([](std::uint16_t, const Tracked&) { return true; });
  List entries = file_->trackedItems.list();
  // The keys of the object form are not needed, because each entry names its own objectType.
  for (const auto& [key, entry] : file_->trackedItems.record()) entries.push_back(entry);
  // An entry that cannot be read or has type 0 is passed over. If a type occurs twice, the later
  // entry wins.
  for (const Value& entry : entries)
    if (KeptDrops kept; detail::readLeniently(entry, kept) && kept.objectType != 0)
      trackedItems_[kept.objectType] = {kept.dropCount, kept.recordStartTimestamp, true};
  // After the file, so that an item known to both keeps the count read from there; one that only
  // the cyclopedia has starts at zero.
  if (const auto* cyclopedia = loaded<Cyclopedia>())
    for (const std::uint16_t id : cyclopedia->items().trackedItems()) track(id).persistent = true;
}

void DropTrackerAnalyser::keep() {
  std::vector<KeptDrops> entries;
  for (const auto& [id, tracked] : trackedItems_)
    if (tracked.persistent) entries.push_back({id, tracked.dropCount, tracked.recordStartTimestamp});
  file_.change().trackedItems = toValue(entries);
}

void DropTrackerAnalyser::saveConfigJson() {
  keep();
  file_.save();
}

// The window

bool DropTrackerAnalyser::showMenu(std::optional<Point>) {
  // The new threshold works from the next kill on; entries that are already tracked are not
  // measured against it again.
  askForTarget(*this,
               {tr("Drop Tracker Configuration"), tr("Also track drops worth at least (0 for none):"), "loot-track",
                "target", file_->autoTrackAboveValue},
               [this](double threshold) { file_.change().autoTrackAboveValue = threshold; });
  return true;
}

void DropTrackerAnalyser::showItemContextMenu(Point at, std::uint16_t itemId) {
  Menu menu(*this);
  menu.option(N_("Remove"), [this, itemId] { removeItem(itemId); });
  // Nothing is removed here: the signal only passes on the request, and removeAllItems does the
  // work when it is called.
  menu.option(N_("Remove All"), [this] { removalAsked(); });
  menu.display(at);
}

Widget& DropTrackerAnalyser::addPanel(std::uint16_t itemId) {
  Widget& panel = *Widget::createNeeded("ItemPanel", &find("dropItems"));
  panel.setId(fmt::format("ItemPanel_{}", itemId));
  panel.setTooltip(shownName(itemName(itemId)));
  panel.find<ItemView>("itemSlot").setItemId(itemId);
  panel.find("itemName").setText(shownName(itemName(itemId)));
  connect(this, panel.mousePressed, [this, itemId](Widget&, Point at, MouseButton button) {
    if (button == MouseButton::Right) showItemContextMenu(at, itemId);
    return button == MouseButton::Right;
  });
  return panel;
}

void DropTrackerAnalyser::refresh() {
  Widget& hint = find("hint");
  hint.setVisible(trackedItems_.empty());
  hint.setText(tr(loaded<Cyclopedia>() ? "Track items in the cyclopedia, or set a value with the menu button."
                                       : "Set a value with the menu button to track drops."));
  for (auto& [id, tracked] : trackedItems_) {
    // The pointers are weak, so a panel or row whose widget is gone is built again here.
    if (!tracked.panel) tracked.panel = &addPanel(id);
    Widget& panel = *tracked.panel.get();
    // Looked up inside the head, because each row below has a widget called drops as well.
    panel.find("head").find("drops").setText(groupThousands(tracked.dropCount));
    for (Drop& drop : tracked.monsterDrop)
      if (!drop.row) drop.row = &addRow(panel, drop.monsterName, drop.outfit, drop.count);
  }
}

}  // namespace qn::game_analyser

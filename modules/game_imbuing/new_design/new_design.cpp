/*
 * Leads the player through the panels of the new window and keeps the item that the server sent
 * last. The server's messages pick the panel; a slot then decides between the panel for imbuing
 * and the one for clearing. Two ImbuementChoice objects run the item and scroll panels, and this
 * class draws the clearing panel itself. Item_ and selectedSlot_ are the shared state: the slot
 * buttons, the clearing price and the clearing request are all read from them, so both must be set
 * before anything is drawn.
 */
#include "modules/game_imbuing/new_design/new_design.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/view/item_view.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/capitals.h"

#include <fmt/format.h>

namespace qn::game_imbuing {
namespace {

constexpr int kBlankScroll = 51442, kSlotButtons = 3;

/// With the window's height.
constexpr std::pair<const char*, int> kPanels[] = {
    {"selectItemOrScroll", 388}, {"scrollImbue", 655}, {"selectImbue", 528}, {"clearImbue", 502}};

}  // namespace

// The item panel starts at level 0 with nothing chosen, the scroll panel at level 1 with its first
// entry chosen. The parts merely keep the reference to this object while it is still being built.
NewDesign::NewDesign()
    : Design("new_design/t_imbui"),
      itemChoice_(*this, {"selectImbue", "imbueApply", N_("Imbue Empty Slot with \"%s\""), 0, false}),
      scrollChoice_(*this, {"scrollImbue", "imbuescrollApply", N_("Imbue Blank Scroll with \"%s\""), 1, true}),
      selection_(*this) {}

void NewDesign::destroy() {
  // The pick ends first, so that it cannot report to a design whose window is gone.
  selection_.shutdown();
  Design::destroy();
}

void NewDesign::setUp(Widget& window) {
  itemChoice_.setUp();
  scrollChoice_.setUp();
  window.find<ItemView>("itemScroll").showItem(kBlankScroll, 1);
  Widget &hints = window.find("cleanImbuementsDetails"), &clear = window.find("clear");
  hintAt(*this, window.find("time"), hints, [] { return tr("Show the time the imbuement is still active for."); });
  hintAt(*this, clear, hints,
         [] { return tr("Your needs have changed? Click here to clear the imbuement from your item for a fee."); });
  connect(this, clear.clicked, [this] { askToClear(); });
}

// Also runs once while the window is being built, before any item has come; the parts below cope
// with an empty choice and an empty slot.
void NewDesign::showGold() {
  window().find("gold").find("gold").setText(groupThousands(getPlayerBalance()));
  itemChoice_.showRequirements();
  scrollChoice_.showRequirements();
  showClearingCost();
}

void NewDesign::toggleMenu(std::string_view panelId) {
  for (const auto& [id, height] : kPanels) {
    window().find(id).setVisible(id == panelId);
    // A panel of height 655 in a root window of 600 gets 600, so the window never stands higher
    // than the screen area it has.
    if (id == panelId) window().setHeight(std::min(height, root().height()));
  }
}

// The choice

void NewDesign::onOpenImbuingWindow() {
  if (selection_.isPicking()) return;  // he has clicked on the shrine twice
  toggleMenu("selectItemOrScroll");
  show();
}

void NewDesign::onSelectItem() {
  // Hidden before the pick starts: when the pick cannot start, selectItem() shows the window at
  // once, and hiding it afterwards would undo that.
  hideWindow();
  selection_.selectItem();
}

void NewDesign::onSelectScroll() { session().send(request::SelectImbuementScroll{}); }

void NewDesign::onImbuementScroll(const event::ImbuementScroll& scroll) {
  toggleMenu("scrollImbue");
  // After a scroll is imbued the next one arrives the same way, so level and choice are carried
  // over. The button named here counts when nothing was chosen before.
  scrollChoice_.setupAgain(scroll.imbuements, OwnedSources(scroll.ownedSources), "powerfullButton");
  // Has to follow setupAgain(), whose choice of an entry makes the description visible.
  scrollChoice_.panel().find("imbuementsDetails").hide();
  // Closes an open question, which was asked about the earlier data. A message is left up, since
  // show() would close it unread.
  if (isAsking()) show();
}

// An item

void NewDesign::onImbuementItem(const event::ImbuementItem& item) {
  // After each imbuement the item comes back, and he goes on where he was.
  const bool goesOn = !selection_.isPicking() && item.itemId == item_.itemId && selectedSlot_ < item.slots;
  // Whether he goes on had to be settled above, because this line ends the pick and the next
  // replaces the old item. With slot 2 selected, the same item with 3 slots keeps slot 2; a
  // freshly picked item starts at slot 0.
  selection_.shutdown();
  item_ = item;
  itemChoice_.setup(item.imbuements, OwnedSources(item.ownedSources));
  // Lights the basic button for a new item. selectSlot() then lists the level whose button is lit,
  // so when he goes on the level stays as it was.
  if (!goesOn) itemChoice_.selectBaseType("basicButton");
  selectSlot(goesOn ? selectedSlot_ : 0);
  show();
}

void NewDesign::onItemSlot(Widget& button) {
  const std::optional<double> slot = toNumber(button.field("slot").asText());
  // A field that is no number, or a slot that the item lacks, changes nothing.
  if (slot && *slot >= 0 && *slot < item_.slots) selectSlot(static_cast<int>(*slot));
}

void NewDesign::selectSlot(int slot) {
  selectedSlot_ = static_cast<std::uint8_t>(slot);
  itemChoice_.setSlot(selectedSlot_);
  // Each of the two panels has its own head with the slot buttons, so both are brought up to date
  // whichever is shown.
  for (const char* panel : {"selectImbue", "clearImbue"}) showItem(window().find(panel));
  if (const event::ImbuedSlot* occupied = occupiedSlot(item_, slot)) return showOccupied(*occupied);
  toggleMenu("selectImbue");
  // Rebuilds the list at the level that is lit and drops the choice, so an imbuement chosen for
  // one slot is not carried to another.
  itemChoice_.selectBaseType(itemChoice_.listedLevel("basicButton"));
}

void NewDesign::showItem(Widget& panel) {
  Widget& head = panel.find("itemInfo");
  head.find<ItemView>("item").showItem(item_.itemId, 1);
  head.find("titleInformation").setText(capitalizeFirst(getItemNameById(item_.itemId)));
  for (int slot = 0; slot < kSlotButtons; ++slot) {
    Widget& button = head.find("slot" + std::to_string(slot));
    const event::ImbuedSlot* occupied = occupiedSlot(item_, slot);
    // An empty slot, or one that the item lacks, gets icon 0.
    button.find("resource").change(&ComputedStyle::image, imbuementIcon(occupied ? occupied->imbuement.imageId : 0));
    button.setVisible(slot < item_.slots);
    button.setChecked(slot == selectedSlot_);
  }
}

void NewDesign::showOccupied(event::ImbuedSlot slot) {
  toggleMenu("clearImbue");
  Widget& panel = window().find("clearImbue");
  panel.find("cleanImbuePanel").find("title").setText(tr("Clear Imbuement \"%s\"", slot.imbuement.name));
  panel.find("cleanImbuementsDetails").setText("");
  panel.find<ProgressBar>("timeRemaining").setValue(slot.seconds, 0, slot.imbuement.duration);
  // 5430 seconds read "1h 30min": 5430 / 3600 is 1, and 90 minutes leave 30 after the full hour.
  panel.find("textLabel").setText(fmt::format("{}h {}min", slot.seconds / 3600, slot.seconds / 60 % 60));
  panel.find("imbuementsDetails").setText(slot.imbuement.description);

  Widget& list = panel.find("clearImbuementsList");
  list.destroyChildren();
  const Ref<Widget> entry = Widget::createNeeded("SlotImbuing", &list);
  entry->find("resource").change(&ComputedStyle::image, imbuementIcon(slot.imbuement.imageId));
  entry->setChecked(true);
  // Price and button have their own method, because a change of balance must redraw them while the
  // rest stays.
  showClearingCost();
}

void NewDesign::showClearingCost() {
  const event::ImbuedSlot* slot = occupiedSlot(item_, selectedSlot_);
  // The balance can change while an empty slot is selected or before any item has come; then there
  // is no price to show.
  if (!slot) return;
  const bool isCovered = getPlayerBalance() >= slot->clearCost;
  Widget& panel = window().find("clearImbue");
  showAmount(panel.find("cost"), groupThousands(slot->clearCost), isCovered);
  offerButton(panel.find("clear"), isCovered, kClearPicture);
}

void NewDesign::askToClear() {
  const event::ImbuedSlot* slot = occupiedSlot(item_, selectedSlot_);
  if (!slot) return;
  confirm(tr("Confirm Clearing"),
          tr("Do you wish to spend %s gold coins to clear the imbuement \"%s\" from your item?",
             groupThousands(slot->clearCost), capitalizeFirst(slot->imbuement.name)),
          [this, clear = request::ClearImbuement{selectedSlot_}] { payAndWait(clear); });
}

}  // namespace qn::game_imbuing

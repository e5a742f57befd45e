/*
 * Shows the item, its slots and either the imbuing or the clearing panel in one window. The
 * server's item message refills everything; after that the two combo boxes lead from a group to a
 * level, and the level sets selectedImbue_. Whatever changes the choice, the protection or the
 * balance ends in showRequirements(), which draws price, chance and buttons anew. Protection never
 * stands without a chosen imbuement, and choosing another level turns it off.
 */
#include "modules/game_imbuing/old_design/old_design.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/toolkit/library/tooltips.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/item_gestures.h"
#include "modules/gamelib/amounts.h"
#include "rules/imbuement_icons.h"

#include <fmt/format.h>

namespace qn::game_imbuing {
namespace {

constexpr int kSlotButtons = 3, kFairChance = 50;
constexpr std::uint32_t kUsualDuration = 72'000;  // seconds
constexpr std::size_t kHintWidth = 240;           // bytes

constexpr const char* kSlotTooltip =
    N_("Use this slot to imbue your item. Depending on the item you can have up to three different imbuements.");
constexpr const char* kNoSlotTooltip =
    N_("Items can have up to three imbuements slots. This slot is not available for this item.");

void showAmount(Widget& label, const std::string& text, bool isGood) {
  label.setText(text);
  label.change(&ComputedStyle::color, Color::parse(isGood ? "white" : "red"));
}

// The clearing panel uses the same kind of boxes, but with a single option, as there is nothing to
// choose there.
void showOnly(ComboBox& box, const std::string& option) {
  box.clearOptions();
  box.addOption(option);
}

std::string slotId(int slot) { return "slot" + std::to_string(slot); }

}  // namespace

void OldDesign::setUp(Widget& window) {
  Widget& empty = window.find("emptyImbue");
  connect(this, empty.find<ComboBox>("groups").optionChanged,
          [this](const std::string& group, const Value&) { onGroupChange(group); });
  // The option's data is a place in item_.imbuements, put there by onGroupChange(); the text of
  // the option is not needed.
  connect(this, empty.find<ComboBox>("imbuement").optionChanged,
          [this](const std::string&, const Value& index) { onLevelChange(index); });
  // Goes through setProtection(), so a click without a chosen imbuement leaves it off.
  connect(this, empty.find("protection").clicked, [this] { setProtection(!protection_); });
  connect(this, empty.find("imbue").clicked, [this] { askToApply(); });
  connect(this, window.find("clear").clicked, [this] { askToClear(); });
  for (int slot = 0; slot < kSlotButtons; ++slot) {
    Widget& button = window.find(slotId(slot));
    connect(this, button.clicked, [this, slot] { selectSlot(slot); });
    setupTooltipEvents(button);
  }
  for (const char* id : {"imbue", "protection", "clear"}) setupTooltipEvents(window.find(id));
  // The hint hangs on the item view inside the row, since showRequirements() sets the tooltip
  // there.
  for (const Ref<Widget>& row : empty.find("requiredItems").children()) setupTooltipEvents(row->find("item"));
}

void OldDesign::setupTooltipEvents(Widget& control) {
  connect(this, control.hoverChanged, [this, &control](bool isOver) {
    // The tooltip is read when the mouse enters, because it changes with the slots and the chosen
    // imbuement. When the mouse leaves, the empty text clears the panel.
    const std::string text = isOver ? control.get("tooltip").text() : "";
    window().find("tooltipContent").setText(game_interface::wrapWords(text, kHintWidth));
    Tooltips::the().hide();  // which would lie over the panel and say the same
  });
}

// Called as well at the end of building the window, when no item is known yet; price() is then 0
// and the clearing part returns early.
void OldDesign::showGold() {
  window().find("balance").setText(groupThousands(getPlayerBalance()));
  showRequirements();
  showClearingCost();
}

// The item

void OldDesign::onImbuementItem(const event::ImbuementItem& item) {
  // A message without an item leaves the window and the earlier choice as they are.
  if (item.itemId == 0) return;
  // After a failed attempt he tries the same again.
  const bool isSame = item.itemId == item_.itemId, wasProtected = protection_;
  // Slot, choice and protection are copied before item_ is replaced and the boxes are emptied.
  // Slot 2 stays selected if the same item still has 3 slots; with 2 slots, or for another item,
  // it becomes 0.
  const int slot = isSame && selectedSlot_ < item.slots ? selectedSlot_ : 0;
  const std::optional<event::Imbuement> chosen = isSame ? selectedImbue_ : std::nullopt;
  item_ = item;
  // Must be renewed before the choice below is drawn, since the counts and the button depend on
  // it.
  owned_ = OwnedSources(item.ownedSources);
  window().find("tooltipContent").setText("");
  window().find("itemInfo").find<ItemView>("item").showItem(item.itemId, 1);
  showSlots();
  selectSlot(slot);

  auto& groups = window().find("emptyImbue").find<ComboBox>("groups");
  groups.clearOptions();
  window().find("emptyImbue").find<ComboBox>("imbuement").clearOptions();
  // An empty value is not a whole number, so this drops the old choice and its protection. What is
  // needed of them is already in the copies.
  onLevelChange({});
  // Several imbuements share a group, and each group is to be listed once, in the order of its
  // first imbuement.
  for (const event::Imbuement& imbuement : item.imbuements)
    if (!groups.isOption(imbuement.group)) groups.addOption(imbuement.group);
  // Comes after the groups are listed, as the old one can be set only if it is among them.
  if (chosen) chooseAgain(*chosen, wasProtected);
  show();
}

void OldDesign::chooseAgain(const event::Imbuement& chosen, bool isProtected) {
  Widget& panel = window().find("emptyImbue");
  // The group goes first, because its change fills the second box by way of onGroupChange(); the
  // name would not be found there before.
  panel.find<ComboBox>("groups").setCurrentOption(chosen.group);
  panel.find<ComboBox>("imbuement").setCurrentOption(chosen.name);
  // Choosing the level has just turned the protection off, so it is restored last. The ids are
  // compared because the new data may no longer offer the same imbuement, and protection should
  // not pass to another.
  if (selectedImbue_ && selectedImbue_->id == chosen.id) setProtection(isProtected);
}

void OldDesign::showSlots() {
  for (int slot = 0; slot < kSlotButtons; ++slot) {
    Widget &button = window().find(slotId(slot)), &icon = button.find("icon");
    const event::ImbuedSlot* occupied = occupiedSlot(item_, slot);
    // The picture is found from the imbuement's id by a table of rules, where the new design uses
    // the imageId that the server sends.
    const Ref<Image> picture = occupied ? imbuementIcon(getCorrectIconId(occupied->imbuement.id)) : nullptr;
    icon.change(&ComputedStyle::image, picture);
    icon.setVisible(occupied);
    // Slots count from 0 in the data and from 1 for the player, so slot 0 reads "Slot 1".
    button.setText(occupied ? "" : tr("Slot %d", slot + 1));
    // A slot that the item lacks stays visible but cannot be clicked, and its tooltip says why.
    button.setEnabled(slot < item_.slots);
    button.setTooltip(tr(slot < item_.slots ? kSlotTooltip : kNoSlotTooltip));
  }
}

void OldDesign::selectSlot(int slot) {
  selectedSlot_ = static_cast<std::uint8_t>(slot);
  // For an item with no slots, slot 0 does not exist either: no button is marked and both panels
  // are hidden.
  const bool exists = slot < item_.slots, isOccupied = occupiedSlot(item_, slot);
  for (int each = 0; each < kSlotButtons; ++each) window().find(slotId(each)).setChecked(exists && each == slot);
  window().find("emptyImbue").setVisible(exists && !isOccupied);
  window().find("clearImbue").setVisible(isOccupied);
  if (const event::ImbuedSlot* occupied = occupiedSlot(item_, slot)) showOccupied(*occupied);
}

// An occupied slot

void OldDesign::showOccupied(event::ImbuedSlot slot) {
  Widget& panel = window().find("clearImbue");
  const event::Imbuement& imbuement = slot.imbuement;
  panel.find("title").setText(tr("Clear Imbuement \"%s\"", imbuement.name));
  showOnly(panel.find<ComboBox>("groups"), imbuement.group);
  showOnly(panel.find<ComboBox>("imbuement"), imbuement.name);
  panel.find("description").setText(imbuement.description);
  auto& bar = panel.find<ProgressBar>("timeRemaining");
  // The bar needs a maximum above 0, so a missing duration is replaced by 72000 seconds, which is
  // 20 hours.
  bar.setValue(slot.seconds, 0, imbuement.duration > 0 ? imbuement.duration : kUsualDuration);
  // Both numbers have two digits: 3900 seconds read "01:05h".
  bar.find("text").setText(fmt::format("{:02}:{:02}h", slot.seconds / 3600, slot.seconds / 60 % 60));
  showClearingCost();
}

void OldDesign::showClearingCost() {
  const event::ImbuedSlot* slot = occupiedSlot(item_, selectedSlot_);
  // Reached on each change of balance, also with an empty slot selected, where there is no price
  // to show.
  if (!slot) return;
  const bool isCovered = getPlayerBalance() >= slot->clearCost;
  Widget& panel = window().find("clearImbue");
  showAmount(panel.find("cost"), groupThousands(slot->clearCost), isCovered);
  offerButton(panel.find("clear"), isCovered, kClearPicture);
}

void OldDesign::askToClear() {
  const event::ImbuedSlot* slot = occupiedSlot(item_, selectedSlot_);
  if (!slot) return;
  // The slot is fixed in the request when the question is asked, so a later selection does not
  // change what "Yes" clears.
  confirm(tr("Confirm Clearing"),
          tr("Do you wish to spend %s gold coins to clear the imbuement \"%s\" from your item?",
             groupThousands(slot->clearCost), slot->imbuement.name),
          [this, clear = request::ClearImbuement{selectedSlot_}] { payAndWait(clear); });
}

// An empty slot

void OldDesign::onGroupChange(const std::string& group) {
  auto& levels = window().find("emptyImbue").find<ComboBox>("imbuement");
  levels.clearOptions();
  // Each option carries its place in the whole list, not in the box. If a group's imbuements lie
  // at places 0 and 3, the second option carries 3, which onLevelChange() can use directly.
  for (std::size_t index = 0; index < item_.imbuements.size(); ++index)
    if (item_.imbuements[index].group == group) levels.addOption(item_.imbuements[index].name, index);
}

void OldDesign::onLevelChange(const Value& index) {
  const auto place = static_cast<std::size_t>(index.whole());
  selectedImbue_.reset();
  // A negative number becomes a huge one in the conversion above and fails the check against the
  // size, so it chooses nothing, just like a value that is not whole.
  if (index.isWhole() && place < item_.imbuements.size()) selectedImbue_ = item_.imbuements[place];
  // Also redraws the requirements, so it is needed even when the protection was already off.
  setProtection(false);
}

void OldDesign::setProtection(bool on) {
  // Keeps the rule that protection needs a chosen imbuement, on which price() and the button rely.
  protection_ = on && selectedImbue_;
  showRequirements();
}

std::uint64_t OldDesign::price() const {
  // The cost is widened to 64 bits before the protection is added, so the sum cannot wrap at 32
  // bits. A cost of 15000 with protection for 10000 gives 25000; without a choice the price is 0.
  return selectedImbue_ ? std::uint64_t{selectedImbue_->cost} + (protection_ ? selectedImbue_->protectionCost : 0) : 0;
}

bool OldDesign::canApply() const {
  // The order matters: the sources can be looked at only once an imbuement is known to be chosen.
  return selectedImbue_ && owned_.covers(*selectedImbue_) && getPlayerBalance() >= price();
}

void OldDesign::showRequirements() {
  Widget& panel = window().find("emptyImbue");
  const event::Imbuement imbuement = selectedImbue_.value_or(event::Imbuement());
  for (std::size_t index = 0; const Ref<Widget>& row : std::vector(panel.find("requiredItems").children())) {
    // The index moves on only while there are sources. Rows beyond them stay in place and are
    // emptied, unlike in the new design, which hides them.
    const event::ImbuementSource* source = index < imbuement.sources.size() ? &imbuement.sources[index++] : nullptr;
    auto& view = row->find<ItemView>("item");
    view.showItem(source ? source->item.id : 0, 1);
    view.setTooltip(source ? Value(tr("The imbuement requires %s.", source->description)) : Value());
    showAmount(row->find("count"), source ? owned_.countText(*source) : "", source && owned_.covers(*source));
  }
  panel.find("description").setText(imbuement.description);
  // The price includes the protection if it is on, so switching it can turn the cost red and
  // disable the button.
  showAmount(panel.find("cost"), groupThousands(price()), getPlayerBalance() >= price());
  offerButton(panel.find("imbue"), canApply(), kImbuePicture);

  // Compared with the price of the protection alone. With 20000 gold, a cost of 15000 and
  // protection for 10000, it can be switched on, but the price of 25000 then blocks the imbuing.
  const bool canProtect = getPlayerBalance() >= imbuement.protectionCost;
  showAmount(panel.find("protectionCost"), groupThousands(imbuement.protectionCost), canProtect);
  panel.find("protection").setOn(protection_);
  // While it is on, it stays enabled even if the gold no longer suffices, so that the player can
  // switch it off again.
  panel.find("protection").setEnabled(selectedImbue_ && (canProtect || protection_));
  Widget& rate = panel.find("successRate");
  // Protection shows 100% whatever the server's rate is. Otherwise a rate of 51 is white and 50 is
  // still red.
  showAmount(rate, std::to_string(protection_ ? 100 : imbuement.successRate) + "%",
             imbuement.successRate > kFairChance);
  // Has to come after showAmount(), which has coloured the label by the unprotected rate.
  if (protection_) rate.change(&ComputedStyle::color, Color::parse("green"));
}

void OldDesign::askToApply() {
  // Gold or sources may have changed since the button was drawn, so this is checked again at the
  // click.
  if (!canApply()) return;
  // Holds a copy of slot, id and protection. "Yes" therefore sends what the question described,
  // even if the selection has changed since.
  const request::ApplyImbuement apply{selectedSlot_, selectedImbue_->id, {protection_}};
  confirm(tr("Confirm Imbuing Attempt"),
          tr("You are about to imbue your item with \"%s\".\nYour chance to succeed is %s%%. It will consume the "
             "required astral sources and %s gold coins.\nDo you wish to proceed?",
             selectedImbue_->name, protection_ ? 100 : selectedImbue_->successRate, price()),
          [this, apply] { payAndWait(apply); });
}

}  // namespace qn::game_imbuing

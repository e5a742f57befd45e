/*
 * Runs the inventory panel, which has a full and a shrunk view and shows one of them at a time.
 * The panel is loaded first, since the equipment slots and the combat controls look up their
 * widgets in it. Signals of the local player then refresh slots, soul and capacity. Slots are
 * redrawn only while the full view is open, so each switch of views ends in a complete refresh.
 */
#include "modules/game_inventory/inventory.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/actions.h"
#include "engine/system/settings.h"
#include "modules/client_options/options.h"
#include "modules/game_inventory/capacity_text.h"
#include "modules/game_inventory/combat_controls.h"
#include "modules/game_inventory/equipment_slots.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

using namespace game_inventory;

namespace {

constexpr const char* kShrunk = "mainpanel_shrink_inventory";
constexpr std::size_t kPlaceInColumn = 2;  // below the minimap and the health
constexpr int kFirstWithBlessings = 1000;

// Null both without a local player and for an empty slot, so openPurse needs only one test.
const Item* worn(InventorySlot slot) {
  const LocalPlayer* player = session().localPlayer();
  return player ? player->inventoryItem(slot) : nullptr;
}

void openPurse() {
  if (const Item* purse = worn(InventorySlot::Purse)) session().send(request::Use{purse->reference()});
}

}  // namespace

Class& Inventory::type() {
  using Self = Inventory;
  // Built once, at the first call. Small functions stand in where an operation reaches into a
  // member object or hands out the address of a widget.
  static Class c =
      Class::of<Self>("Inventory", MainColumnPanel::type())
          .property("inventoryController", [](Self& self) { return &self; })
          .operation("getIconsPanelOn", [](Self& self) { return &self.iconsPanelOn(); })
          .operation("getIconsPanelOff", [](Self& self) { return &self.iconsPanelOff(); })
          .operation("getInventoryUi", [](Self& self) { return &self.currentView(); })
          .operation("getSlot5", [](Self& self) { return self.fullView().childById("shield"); })
          .operation("getButtonBlessings", [](Self& self) { return &self.blessingsButton(); })
          .operation("toggleAdventurerStyle", &Self::toggleAdventurerStyle)
          .operation("reloadInventory", &Self::reloadInventory)
          .operation("changeInventorySize", &Self::changeInventorySize)
          .operation("selectPosture", [](Self& self, const std::string& key,
                                         bool onlyShow) { self.controls_->selectPosture(key, onlyShow); })
          .operation("selectCombat", [](Self& self, const std::string& key,
                                        bool onlyShow) { self.controls_->selectCombat(key, onlyShow); })
          .operation("onSetChaseMode",
                     [](Self& self, const Value&, Widget* button) {
                       // Any button other than "followPosture" means to stand; without a button
                       // nothing is changed.
                       if (button) self.controls_->selectPosture(button->id() == "followPosture" ? "follow" : "stand");
                     })
          .operation("onSetSafeFight", [](Self& self, const Value&, bool on) { self.controls_->allowPvp(on); })
          .operation("onSetPVPMode", [](Self& self, const Value&, Widget* box) { self.controls_->selectPvpMode(box); })
          .operation("expertMode", [](Self& self, const Value&, bool on) { self.controls_->setExpert(on); })
          .signal(&Self::blessingsClicked);
  return c;
}

MODULE(game_inventory, Inventory, 1060)

Inventory::Inventory() = default;
// Defined here, where the types held by slots_ and controls_ are complete, as deleting them
// requires.
Inventory::~Inventory() = default;

void Inventory::onInit() {
  loadPanel({"inventory", kPlaceInColumn, "inventory", tr("Show inventory"), "/images/topbuttons/inventory"});
  // Only the full view has equipment slots, whereas the combat buttons are looked up in the whole
  // panel because both views have them.
  slots_ = std::make_unique<EquipmentSlots>(this, fullView());
  controls_ = std::make_unique<CombatControls>(this, ui());
  for (Widget* view : {&fullView(), &shrunkView()}) {
    connect(this, view->find("resizer").clicked, [this] { changeInventorySize(); });
    connect(this, view->find("blessings").clicked, [this] { blessingsClicked(); });
    // Which icons fit is known only after they have been laid out, so they are counted anew after
    // each layout.
    connect(this, view->find("icons").layoutUpdated, [view] { countHiddenIcons(*view); });
  }
  connect(this, fullView().find("purseButton").clicked, [] { openPurse(); });

  // Connected for all future players, since the equipment arrives before the game starts.
  connectEvery(this, &LocalPlayer::inventoryChanged,
               [this](LocalPlayer&, InventorySlot slot, Item*, Item*) { onInventoryChange(slot); });
  // The mirrored weapon in the right slot depends on the vocation, so the slots are redrawn when
  // it changes.
  connectEvery(this, &LocalPlayer::vocationChanged, [this] { reloadInventory(); });
  connectEvery(this, &LocalPlayer::soulChanged, [this] { showSoul(); });
  connectEvery(this, &LocalPlayer::freeCapacityChanged, [this] { showCapacity(); });
  followOption(this, &Options::showExpiryInInvetory, [this](bool) { reloadInventory(); });
}

void Inventory::onGameStart() {
  // The phase owns the connections made for this game, so they end with it and do not pile up over
  // several logins.
  controls_->startGame(phase());
  // Read before showView, which picks the view by this flag.
  isShrunk_ = settings().get(kShrunk, false);
  showView();
  for (Widget* button : blessingsButtons()) button->setVisible(session().clientVersion() >= kFirstWithBlessings);
  fullView().find("purseButton").setVisible(session().hasFeature(Feature::GamePurseSlot));
}

void Inventory::onGameEnd() {
  controls_->save();
  // Takes the frames off the slots, so that the next character does not begin with those of the
  // last one.
  toggleAdventurerStyle(false);
}

// What the character has

void Inventory::onInventoryChange(InventorySlot slot) {
  // Changes are skipped while shrunk; showView catches up on them when the full view returns.
  if (!isShrunk_) slots_->show(slot);
}

void Inventory::reloadInventory() {
  if (!isShrunk_) slots_->showAll();
}

void Inventory::toggleAdventurerStyle(bool hasBlessing) { slots_->setFramed(hasBlessing); }

void Inventory::showSoul() {
  if (const LocalPlayer* player = session().localPlayer())
    for (Widget* label : ui().descendantsById("soul")) label->setText(std::to_string(player->values().soul));
}

void Inventory::showCapacity() {
  if (const LocalPlayer* player = session().localPlayer())
    for (Widget* label : ui().descendantsById("capacity")) label->setText(capacityText(player->values().freeCapacity));
}

// Replaces the icons that do not fit by a number. With right edges at 10, 20, 30, 40, 50 and 60
// and the end at 45, the last two stick out. The number needs 14, so the limit drops to 31 and the
// fourth icon is covered too: the text is "+3", and the tooltip names all three.
void Inventory::countHiddenIcons(const Widget& view) {
  constexpr int kNumberWidth = 14;
  const Widget& icons = view.find("icons");
  Widget& more = view.find("moreIcons");
  const int end = icons.paddingRect().right();
  // An icon that ends exactly at the limit still fits.
  const auto endsAfter = [](int x) { return [x](const Ref<Widget>& icon) { return icon->rect().right() > x; }; };
  const bool isFull = std::ranges::any_of(icons.children(), endsAfter(end));
  more.setVisible(isFull);
  if (!isFull) return;
  // Always finds one: an icon that ends after the end also ends after the smaller limit. The first
  // icon may therefore be dereferenced below.
  const auto first = std::ranges::find_if(icons.children(), endsAfter(end - kNumberWidth));
  std::string names;
  for (const Ref<Widget>& icon : std::ranges::subrange(first, icons.children().end()))
    names += (names.empty() ? "" : "\n") + icon->field("tooltip").asText();
  // Reaches from the left edge of the first covered icon to the end of the row, so no part of that
  // icon looks out beside the number.
  more.setWidth(end - (*first)->rect().x);
  more.setText(fmt::format("+{}", icons.children().end() - first));
  more.setTooltip(names);
}

// The two views

void Inventory::changeInventorySize() {
  isShrunk_ = !isShrunk_;
  // Stored at once, so the next game starts in the view chosen last.
  settings().set(kShrunk, isShrunk_);
  showView();
}

void Inventory::showView() {
  ui().setOn(!isShrunk_);
  fullView().setVisible(!isShrunk_);
  shrunkView().setVisible(isShrunk_);
  // The panel takes the height of the view now shown, including its margins.
  ui().setHeight(currentView().marginRect().height);
  reloadInventory();
  showSoul();
  showCapacity();
  // Comes last, when the panel already has its new height.
  if (auto* toolbar = loaded<Toolbar>()) toolbar->reloadMainPanelSizes();
}

}  // namespace qn

// The first page: what the character wears or how he looks, and a few lines about him.

#include "engine/base/translation_marker.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/item_worth.h"
#include "modules/gamelib/players.h"

namespace qn::game_cyclopedia {
namespace {

// Pairs each inventory slot with the child named "slot" plus its number, which relies on the slots
// from Head to Purse being numbered without gaps. A slot without a widget or an item is skipped
// and keeps the look of its layout.
void showEquipment(Widget& panel, const LocalPlayer& player) {
  for (int number = static_cast<int>(InventorySlot::Head); number <= static_cast<int>(InventorySlot::Purse); ++number) {
    auto* slot = dynamic_cast<ItemView*>(panel.childById(fmt::format("slot{}", number)));
    Item* item = player.inventoryItem(static_cast<InventorySlot>(number));
    if (!slot || !item) continue;
    slot->setItem(item);
    // Clears the icon from the slot's style now that an item is shown there.
    slot->change(&ComputedStyle::icon, nullptr);
    slot->setTooltip(item->name());
    showRarity(*slot, item);
    showTier(*slot, item->tier());
  }
}

/// What only the server knows gets its line once it has answered.
void createCharacterDescription(Widget& list, const LocalPlayer& player) {
  // The English label is also the id of the line, so say() can find it whatever the language.
  // Creating all four here fixes their order, though the answers may arrive in another.
  for (const char* label : {N_("Level"), N_("Vocation"), N_("Loyalty Title"), N_("Outfit")}) {
    const Ref<Widget> line = Widget::createNeeded("CharacterDescriptionLine", &list);
    line->setId(label);
    line->hide();
  }
  // An empty value hides the line again, so a character without a loyalty title gets no bare
  // label.
  const auto say = [&list](const char* label, const std::string& value) {
    list.find(label).setText(tr(label) + ": " + value);
    list.find(label).setVisible(!value.empty());
  };
  say("Level", groupThousands(player.values().level));
  say("Vocation", tr(vocationName(player.vocation())));
  connect(&list, Session::heard<event::CharacterBadges>(),
          [say](const event::CharacterBadges& account) { say("Loyalty Title", account.loyaltyTitle.value_or("")); });
  // The outfit type is copied now, so the name looked up later is that of the outfit worn when the
  // page was set up. Without a match the line stays hidden.
  connect(&list, Session::heard<event::CharacterAppearances>(),
          [say, worn = player.outfit().type](const event::CharacterAppearances& owned) {
            for (const auto& [lookType, name] : owned.outfits)
              if (lookType == worn) say("Outfit", name);
          });
}

/// It is on while the outfit is shown.
void characterButton(Widget& page, Widget& button) {
  // The button is flipped first, and both panels then follow its new state, so exactly one of them
  // is visible.
  button.setOn(!button.isOn());
  page.find("inventoryPanel").setVisible(!button.isOn());
  page.find("outfitPanel").setVisible(button.isOn());
}

}  // namespace

void setUpOverview(Widget& page) {
  // The page cannot be set up without a local player. Name, outfit, equipment, level and vocation
  // are read once, here.
  const LocalPlayer& player = needed(session().localPlayer());
  page.find("InspectLabel").setText(tr("You are inspecting") + ": " + player.name());
  page.find("outfitPanel").find<CreatureView>("Sprite").setOutfit(player.outfit());
  showEquipment(page.find("inventoryPanel"), player);
  createCharacterDescription(page.find("DetailsBase").find("List"), player);
  connect(&page, page.find("CharacterButton").clicked,
          [&page](Widget& button, Point) { characterButton(page, button); });
}

}  // namespace qn::game_cyclopedia

// The page of the outfits, mounts and familiars that the character owns.

#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/view/creature_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"

namespace qn::game_cyclopedia {
namespace {

constexpr int kStepMs = 1000;

struct Appearance {
  std::uint16_t lookType;
  std::string name;
};

// Rebuilds the list from the last answer and the filter that is checked. The filters form a radio
// group, so one kind of appearance is shown at a time.
void reloadCharacterAppearances(Widget& page, const event::CharacterAppearances& owned) {
  std::vector<Appearance> shown;
  const auto addIfChosen = [&](const char* filter, const auto& entries) {
    if (!page.find(filter).isChecked()) return;
    for (const auto& [lookType, name] : entries) shown.push_back({lookType, name});
  };
  addIfChosen("outfits", owned.outfits);
  addIfChosen("mounts", owned.mounts);
  addIfChosen("familiars", owned.familiars);

  page.find("noAppearances").setVisible(shown.empty());
  // The filler takes its own copy of the colours, so it does not depend on the answer staying in
  // place. The two flags at the end differ for each filter: true and false for outfits, false and
  // true for mounts, false twice for familiars.
  page.find<ListView>("list").setItems(
      std::move(shown), &Appearance::lookType,
      [colours = owned.colours](Widget& cell, const Appearance& appearance) {
        Outfit outfit;
        outfit.type = appearance.lookType;
        outfit.head = colours.head;
        outfit.body = colours.body;
        outfit.legs = colours.legs;
        outfit.feet = colours.feet;
        auto& creature = cell.find<CreatureView>("creature");
        creature.setOutfit(outfit);
        creature.walkInPlace(kStepMs);
        cell.find("name").setText(appearance.name);
      },
      page.find("outfits").isChecked(), page.find("mounts").isChecked());
}

}  // namespace

void setUpAppearances(Widget& page) {
  // Shared by both handlers, which run long after this function has returned. Until an answer
  // comes it is empty, and so is the list.
  const auto owned = std::make_shared<event::CharacterAppearances>();
  const auto filters = make<RadioGroup>();
  for (const char* id : {"outfits", "mounts", "familiars"}) filters->addWidget(page.find(id));
  filters->selectWidget(filters->firstWidget());
  connect(&page, filters->selectionChanged, [&page, owned] { reloadCharacterAppearances(page, *owned); });
  connect(&page, Session::heard<event::CharacterAppearances>(),
          [&page, owned](const event::CharacterAppearances& answer) {
            *owned = answer;
            reloadCharacterAppearances(page, *owned);
          });
}

}  // namespace qn::game_cyclopedia

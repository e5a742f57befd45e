/*
 * Answers the forge template's keys with a colour for an amount or a line of help. The two public
 * functions, colorOf and descriptionOf, keep no state: each call reads the tabs' picks and options
 * and the player's current balances anew. Colours come down to one test of whether something is
 * lacking. Descriptions are looked up first in a table of fixed texts, and then the key's prefix
 * decides which page composes the answer. An unknown key yields grey or an empty text, and callers
 * rely on the empty text to recognise it.
 */
#include "modules/game_forge/advice.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"

namespace qn::game_forge {
namespace {

// The texts are only marked for translation here, since a constexpr table cannot hold a translated
// string; descriptionOf translates on each lookup. The table is searched before the prefixes are
// looked at, so a key listed here never reaches aboutFusion, aboutTransfer or aboutConversion.
constexpr std::pair<std::string_view, const char*> kFixedTexts[] = {
    {"fusion-select-item", N_("Select an item you want to fuse.")},
    {"transfer-convergence", N_("A convergence transfer does not reduce the tier of the consumed item.")},
    {"transfer-cost-donor-item",
     N_("Select an item whose tier you want to transfer. Warning! This item will be consumed during the transfer.")},
    {"transfer-cost-receiver-item", N_("Select the item to which you want to transfer the tier.")},
    {"convert-dust",
     N_("Convert your dust into slivers. Slivers are used to create exalted cores which are useful for fusions and "
        "transfers.")},
    {"convert-sliver", N_("Convert slivers into exalted cores. Exalted cores are useful for fusions and transfers.")},
};
// Marked here and translated where they are used, in the texts of both fusion and transfer.
constexpr const char *kSelectFirst = N_("Please select an item above to continue."),
                     *kIngredientsMissing = N_("You do not have all the ingredients you need.");

// Having exactly the needed amount is enough: 100 dust against a need of 100 is not lacking, 99
// is.
bool lacksDust(const ItemTab& tab) { return Balances::now().dust < tab.dustNeeded(); }
// A tier without a core price counts as needing 0 here, so it does not appear as lacking. Callers
// have to test coresNeeded() themselves before they trust the answer.
bool lacksCores(const TransferTab& tab) { return Balances::now().cores < tab.coresNeeded().value_or(0); }

// Decides between red and grey for colorOf. The keys are matched whole, so one that is misspelt in
// the template shows up as grey, not as an error.
bool isLacking(const Tabs& tabs, std::string_view key) {
  const FusionTab& fusion = *tabs.fusion;
  const TransferTab& transfer = *tabs.transfer;
  const Balances has = Balances::now();
  const bool hasDonor = transfer.selected().isPicked();
  if (key == "fusion-preview-count-label") return !fusion.selected().isPicked();
  if (key == "transfer-preview-count-label") return !hasDonor;
  if (key == "fusion-dust") return lacksDust(fusion);
  // Without a donor the amount is red, however much dust the player has.
  if (key == "transfer-dust") return !hasDonor || lacksDust(transfer);
  // The missing price is tested first, because lacksCores would take it for 0 and leave the amount
  // grey.
  if (key == "transfer-exalted") return !transfer.coresNeeded() || lacksCores(transfer);
  // A price of 0 is red too, however much gold there is. The price is that of the page on show,
  // not of a page named by the key.
  if (key == "price") return tabs.price() == 0 || tabs.price() > has.gold;
  // Each of the two options costs one core, so the other one, if checked, raises the need from 1
  // to 2. With one core and the tier loss option checked, 1 < 2 makes this cost red.
  if (key == "improve-chance-cost") return has.cores < 1u + fusion.reduceTierLossChecked;
  if (key == "reduce-loss-cost") return has.cores < 1u + fusion.chanceImprovedChecked;
  if (key == "dustToSilver") return !tabs.conversion->canPay(kDustToSliver);
  if (key == "sliverToCore") return !tabs.conversion->canPay(kSliverToCore);
  // The last known key shares its line with the unknown ones: for those the comparison fails and
  // the answer is false.
  return key == "increaseDustLimit" && !tabs.conversion->canPay(kIncreaseDustLimit);
}

std::string aboutFusion(const FusionTab& tab, std::string_view key) {
  const event::ForgeData& data = tab.terms().data;
  // The server sends the improvement as an addition to the base, not as the final chance: a base
  // of 50 and an improvement of 15 give 65.
  const int base = data.fusionChanceBase, improved = base + data.fusionChanceImproved;
  if (key == "fusion-preview-item")
    return !tab.selected().isPicked()
               ? tr(kSelectFirst)
               : tr("For the fusion a second item of the same type and tier is needed, which will be consumed. Be "
                    "warned! The item will be consumed even if the fusion fails.");
  // Both variants are filled with the same argument, so each must keep exactly one %d.
  if (key == "fusion-cost-dust")
    return tr(lacksDust(tab)
                  ? "A fusion requires %d dust. Unfortunately you do not have the needed amount."
                  : "A fusion requires %d dust. Be warned! The dust will be consumed even if the fusion fails.",
              tab.dustNeeded());
  // The numbers change places with the option: unchecking leads from the improved chance down to
  // the base, checking from the base up.
  if (key == "fusion-improve-chance")
    return tab.chanceImprovedChecked
               ? tr("Click here if you do not want to use the exalted core. This will reduce your chance from %d%% to "
                    "%d%%.",
                    improved, base)
               : tr("Improve your chances! Click here to raise your chance for a successful fusion from %d%% to %d%% "
                    "at the cost of one exalted core.",
                    base, improved);
  if (key == "fusion-reduce-loss")
    return tab.reduceTierLossChecked
               ? tr("Click here if you do not want to use the exalted core. Note that you will lose the chance to keep "
                    "the tier on the second item in case the fusion fails.")
               : tr("Reduce your losses! Click here to pay one exalted core and with that get a %d%% chance of keeping "
                    "the tier of the second item in case the fusion fails.",
                    data.fusionReduceTierLoss);
  if (key != "fusion-forge-action") return "";
  // The pick is asked for before isReady(), so that a player who has not chosen yet is told to
  // choose and not that ingredients are missing.
  if (!tab.selectedTarget().isPicked()) return tr("Please select all required ingredients.");
  if (!tab.isReady()) return tr(kIngredientsMissing);
  return tr("Click here to start a fusion attempt. This will consume or alter the required ingredients.");
}

std::string aboutTransfer(const TransferTab& tab, std::string_view key) {
  const Entry& donor = tab.selected();
  if (key == "transfer-donors-items")
    return tab.isConvergence()
               ? tr("You can transfer the tier of a classification 4 item to another item of the same classification. "
                    "To do this, you must have at least one tier 1 item that will be consumed during the transfer and "
                    "additional resources. The other item will receive the tier of the consumed item.")
               : tr("You can transfer the tier of an item to another item of the same classification. To do so, you "
                    "need at least a tier 2 item that will be consumed during the transfer and additional resources. "
                    "The other item will received the consumed item's tier reduced by one.");
  if (key == "transfer-cost-donor-preview") {
    // An entry that is not picked has a negative id, so this must come before the lookup by id
    // below.
    if (!donor.isPicked())
      return tr(
          "You do not carry an item whose tier can be transferred. Note that imbued items cannot be used for a "
          "transfer.");
    // A null type and a type with an empty name both fall back to the same substitute name.
    const ThingType* type = ThingTypes::the().thingType(donor.id);
    return tr("%s with tier %d will be consumed during the transfer.",
              type && !type->name().empty() ? type->name() : tr("Unknown Item"), donor.tier);
  }
  if (key == "transfer-cost-dust")
    return tr(lacksDust(tab) ? "A transfer requires %d dust. Unfortunately you do not have the needed amount."
                             : "A transfer requires %d dust.",
              tab.dustNeeded());
  if (key == "transfer-cost-exalted-core") {
    // The order of these checks matters: first no donor, then a tier without a core price, and
    // only then the amounts. The last return dereferences coresNeeded() and depends on the second
    // check.
    if (!donor.isPicked()) return tr(kSelectFirst);
    if (!tab.coresNeeded()) return tr("The forge cannot transfer this tier.");
    // One core has its own wording without a %d, which is why no argument is passed here.
    if (tab.coresNeeded() == 1)
      return tr(lacksCores(tab) ? "A transfer requires one exalted core. Unfortunately you do not have one."
                                : "Click the button on the right to spend one exalted core on the transfer.");
    return tr(lacksCores(tab) ? "A transfer requires %d exalted cores. Unfortunately you do not have the needed amount."
                              : "Click the button on the right to spend %d exalted cores on the transfer.",
              *tab.coresNeeded());
  }
  if (key != "transfer-forge-action") return "";
  // A transfer names both picks in one message, and only afterwards are the resources judged.
  if (!donor.isPicked() || !tab.selectedTarget().isPicked())
    return tr(
        "Please select both the item whose tier you wish to transfer and the item you want to transfer the tier to.");
  if (!tab.isReady()) return tr(kIngredientsMissing);
  return tr("Click here to carry out the transfer. This will consume all required ingredients.");
}

// Receives each key that is neither in the table nor prefixed for fusion or transfer, unknown ones
// included, so it has to end in an empty text for those.
std::string aboutConversion(const ConversionTab& tab, std::string_view key) {
  const event::ForgeData& data = tab.terms().data;
  // The two rates run in opposite directions: data.dustToSilver is the number of slivers gained
  // for a fixed amount of dust, while data.sliverToCore is the number of slivers spent for one
  // core.
  if (key == "convert-dust-cost")
    return tab.canPay(kDustToSliver) ? tr("Click here to convert %d dust into %d slivers.",
                                          ConversionTab::kNecessaryDustToSliver, data.dustToSilver)
                                     : tr("You do not have enough dust to generate a sliver.");
  if (key == "convert-sliver-cost")
    return tab.canPay(kSliverToCore)
               ? tr("Click here to convert %d slivers into %d exalted cores.", data.sliverToCore, 1)
               : tr("You do not have enough slivers to generate an exalted core.");
  if (key == "increase-dust-limit")
    return tr("Use dust to increase permanently the amount of the dust you can gather (currently %d).", tab.dustMax());
  if (key != "increase-dust-limit-cost") return "";
  // The cap is tested before the dust, so that a player at the cap is not told to gather more.
  if (tab.isAtCap()) return tr("Your dust limit cannot be raised any further.");
  if (!tab.canPay(kIncreaseDustLimit)) return tr("You do not have enough dust to raise the limit.");
  // Each purchase raises the limit by one: from 120 the text promises 121.
  return tr("Click here to spend %d dust to increase your limit from %d to %d.", tab.dustMaxIncreaseCost(),
            tab.dustMax(), tab.dustMax() + 1);
}

}  // namespace

// The first two keys are switches, green when checked and red when not. Other keys are amounts,
// which are never green.
const char* colorOf(const Tabs& tabs, std::string_view key) {
  if (key == "improve-chance") return tabs.fusion->chanceImprovedChecked ? kGreen : kRed;
  if (key == "reduce-loss") return tabs.fusion->reduceTierLossChecked ? kGreen : kRed;
  return isLacking(tabs, key) ? kRed : kGrey;
}

// The fixed texts come first, then the prefixes; what is left goes to the conversion page.
// ForgeController stores a hovered key only if the result here is not empty.
std::string descriptionOf(const Tabs& tabs, std::string_view key) {
  for (const auto& [known, text] : kFixedTexts)
    if (known == key) return tr(text);
  if (key.starts_with("fusion-")) return aboutFusion(*tabs.fusion, key);
  if (key.starts_with("transfer-")) return aboutTransfer(*tabs.transfer, key);
  return aboutConversion(*tabs.conversion, key);
}

}  // namespace qn::game_forge

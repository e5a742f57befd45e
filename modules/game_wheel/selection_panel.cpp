/*
 * Fills the side panel for whatever is selected on the wheel, and the smaller box for the slice
 * under the mouse. showSelection shows the part of the panel that fits the kind of selection,
 * hands over to the function for a slice, a revelation or a vessel, and then sets the four point
 * buttons. Everything is read from the WheelState passed in and nothing is kept here, so the panel
 * follows a change of state only when these functions are called again.
 */
#include "modules/game_wheel/selection_panel.h"

#include <fmt/format.h>

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/progress_bar.h"
#include "modules/game_wheel/gem_offers.h"
#include "modules/game_wheel/mod_texts.h"
#include "modules/game_wheel/perk_table.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/game_wheel/widgets.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {

constexpr int kDedicationHeight = 29;
// Indexed by the effective tier of a gem's mod, which must therefore lie between 0 and 3.
constexpr const char* kGradeMarks[] = {"\x81", "\x8D", "\x8F", "\x90"};  // see tools/art/fonts.py

// Only the bar is capped: 1200 points of 1000 fill it, while the text still names 1200.
void showPoints(ProgressBar& bar, int points, int most) {
  bar.setValue(std::min(points, most), 0, most);
  bar.setText(fmt::format("{} / {}", groupThousands(points), groupThousands(most)));
}

// Slices and revelations share these labels, so the alignment is set each time; otherwise the one
// left by the other kind would stay.
void showTitles(Widget& content, const std::string& first, const std::string& second, int secondAlign) {
  content.find("dedicationTitle").setText(first);
  content.find("convictionTitle").setText(second);
  content.find("convictionTitle").change(&ComputedStyle::textAlign, secondAlign);
}

void showSlice(Widget& content, const WheelState& state, int id) {
  showTitles(content, tr("Dedication Perk"), tr("Conviction Perk"), AlignCenter);
  showPoints(content.find<ProgressBar>("dedicationPb"), state.plan[id], slice(id).maxPoints());
  Widget &dedication = content.find("dedication"), &conviction = content.find("conviction");
  // A revelation gives this widget the height of its own perk, so a slice has to set it back.
  dedication.setHeight(kDedicationHeight);
  showText(dedication, dedicationBonus(state, id), state.plan.isLit(id));
  showTooltip(content.find("information"), dedicationTooltip(state, id));
  showText(conviction, convictionBonus(state, id, false), state.plan.isFull(id));
  showTooltip(conviction, convictionTooltip(state, id));
  showTooltip(content.find("information1"), tr(kConvictionTooltip));
}

void showRevelation(Widget& content, const WheelState& state, int domain) {
  const int points = state.revelationPoints(domain), stage = revelationStage(points);
  const int lastStage = std::ssize(kStagePoints);
  showTitles(content, tr("Revelation Perk"), tr("More details: "), AlignLeft | AlignVerticalCenter);
  // The bar runs towards the next stage: with 300 points stage 1 is reached and the goal is 500.
  // At the last stage there is no next one, so the index is held at the last threshold.
  showPoints(content.find<ProgressBar>("dedicationPb"), points, kStagePoints[std::min(stage, lastStage - 1)]);
  Widget &dedication = content.find("dedication"), &conviction = content.find("conviction");
  dedication.setHeight(revelationPerk(state.vocation, domain).height);
  showText(dedication, revelationSummary(state, domain), stage == lastStage);
  showTooltip(
      content.find("information"),
      tr("A Revelation Perk is unlocked by distributing promotion points in its domain: stage 1 at 250, stage 2 "
         "at 500 and stage 3 at 1000 points.\n\nRevelation Mastery, which some gems have, adds points towards "
         "these stages.\n\nAn unlocked stage also adds to all damage and healing:\n\x95 Stage 1: +4\n"
         "\x95 Stage 2: +9\n\x95 Stage 3: +20"));
  showText(conviction, stageText(stage), true);
  // Replaces the tooltip a slice has set on the same widget.
  showTooltip(conviction, {});
  showTooltip(content.find("information1"), revelationDetails(state, domain));
}

void showVessel(Widget& content, const WheelState& state, int domain) {
  constexpr const char* kStatus[] = {N_("Sealed"), N_("Dormant"), N_("Awakened"), N_("Radiant")};
  // Used as an index into kStatus, so it must lie between 0 and 3.
  const int resonance = state.plan.resonance(domain);
  const Gem* gem = state.equippedGem(domain);
  content.find("sealedInfo").setText(tr("%s Vessel (VR %s)", tr(kStatus[resonance]), numeral(resonance)));

  // Texts and colours alternate in this list, so whatever is added must come as a pair.
  List name{gem ? gemKind(state.vocation, gem->gemType).name + " " : tr("Vessel contains no gem"), "#c0c0c0"};
  for (int slot = 0; slot < kQualities; ++slot) {
    // The gem's type is also the index of its last slot: type 1 has slots 0 and 1. Lines beyond
    // it, or all without a gem, are emptied and hidden.
    const bool hasSlot = gem && slot <= gem->gemType;
    Widget& line = content.find(numbered("modification", slot));
    // A mod is shown as active once the resonance exceeds its slot: resonance 2 activates slots 0
    // and 1, but not slot 2.
    showText(line, hasSlot ? gemModText(state, *gem, slot) : "", resonance > slot);
    line.setVisible(hasSlot);
    if (hasSlot) name.insert(name.end(), {kGradeMarks[state.effectiveTier(*gem, slot)], "white"});
  }
  content.find("gemName").setColoredText(name);
  showText(content.find("VRBonus"), gem ? tr("+%s Damage and Healing", gem->gemType == kSupremeSlot ? 2 : 1) : "",
           resonance == kQualities);
}

/// Nothing where it can be done.
std::string whyNotAdded(const WheelState& state, int id) {
  // canAddPoints alone decides; the checks after it only look for the reason, and the last text is
  // what remains when no other applies. A new condition there needs its own text here, or the
  // player is told that he has no points left.
  if (state.canAddPoints(id)) return "";
  if (!state.isOwn) return whyNotOwn();
  if (!state.plan.isOpen(id)) return tr("This slice is locked. First fill one beside it.");
  return state.plan.isFull(id) ? tr("This slice is full.") : tr("You have no promotion points left.");
}
std::string whyNotRemoved(const WheelState& state, int id) {
  // As above, the state decides first. An empty slice is named before the question whether the
  // wheel may be changed at all.
  if (state.canRemovePoints(id)) return "";
  if (!state.plan.isLit(id)) return tr("This slice has no points.");
  return state.mayChange() ? tr("Points in other slices depend on this one.") : whyUnchangeable();
}

}  // namespace

void showSelection(Widget& panel, const WheelState& state, const Selection& selection) {
  using Kind = Selection::Kind;
  const auto [kind, number] = selection;
  panel.find("points").setText(
      fmt::format("{} / {}", groupThousands(state.availablePoints()), groupThousands(state.totalPoints())));
  Widget &content = panel.find("tabContent"), &gemContent = panel.find("gemContent");
  panel.find("selectionHint").setVisible(kind == Kind::Nothing);
  // Slices and revelations are written into the same widgets, so each of the two functions must
  // set all that the other one changes.
  content.setVisible(kind == Kind::Slice || kind == Kind::Revelation);
  gemContent.setVisible(kind == Kind::Vessel);
  if (kind == Kind::Slice) showSlice(content, state, number);
  if (kind == Kind::Revelation) showRevelation(content, state, number);
  if (kind == Kind::Vessel) showVessel(gemContent, state, number);

  const auto showButtons = [&](std::array<const char*, 2> ids, std::string (*whyNot)(const WheelState&, int)) {
    // The number is a slice only for this kind; for the others it is a domain and must not reach
    // whyNot. The empty reason then also clears the tooltips of the hidden buttons.
    const std::string reason = kind == Kind::Slice ? whyNot(state, number) : "";
    // Both buttons of a pair share one reason, whether they move one point or as many as possible.
    for (const char* id : ids) {
      panel.find(id).setVisible(kind == Kind::Slice);
      panel.find(id).setEnabled(reason.empty());
      showTooltip(panel.find(id), reason);
    }
  };
  showButtons({"addMax", "addOne"}, &whyNotAdded);
  showButtons({"rmvMax", "rmvOne"}, &whyNotRemoved);
}

void showHoveredSlice(Widget& page, const WheelState& state, int id) {
  page.find("hoverHint").setVisible(id == 0 && state.isOwn);
  page.find("hoverContent").setVisible(id != 0);
  // Id 0 means that no slice is hovered. The hidden box keeps its old texts, which are overwritten
  // before it is next shown with a slice.
  if (id == 0) return;
  showPoints(page.find<ProgressBar>("dedicationPB2"), state.plan[id], slice(id).maxPoints());
  showText(page.find("dedication2"), dedicationBonus(state, id), state.plan.isLit(id));
  showText(page.find("conviction2"), convictionBonus(state, id, true), state.plan.isFull(id));
}

}  // namespace qn::game_wheel

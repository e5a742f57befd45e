/*
 * Builds the wheel's widgets once and afterwards repaints them from a WheelState. The constructor
 * makes the parts of the slices and corners and keeps references to them in slices_ and corners_,
 * so that later calls need no search by id. show() then passes over both arrays and sets pictures,
 * cells and visibility anew, without comparing with what was drawn before, except for the
 * vocation's backdrop. The selection and the hovered slice have outlines of their own and change
 * without a repaint. Icons come from sheets: the code picks a picture, then clips one cell of it.
 */
#include "modules/game_wheel/wheel_view.h"

#include <fmt/format.h>

#include <algorithm>

#include "modules/game_wheel/geometry.h"
#include "modules/game_wheel/widgets.h"

namespace qn::game_wheel {

namespace {

// Indexed by domain. The order is a rule that addCorner relies on: odd domains lie on the right,
// domains 2 and 3 at the bottom.
constexpr const char* kCorners[kDomains] = {"TopLeft", "TopRight", "BottomLeft", "BottomRight"};
constexpr const char* kTags[kDomains] = {"TL", "TR", "BL", "BR"};

constexpr int kRevelationIconSide = 34, kSmallIconSide = 16;
constexpr Point kSmallIconOffset{13, 11};
// The middles of the parts of the top left corner, from the wheel's centre. The other corners mirror it.
constexpr Point kBackdropPlace{-181, -181}, kRevelationPlace{-221, -221}, kSocketPlace{-155, -241};

/// A vocation's cells in the sheets of icons.
struct Cells {
  const char* backdrop;
  // Both count cells in the sheet of perks. firstPerk opens a run of seven cells in the order of
  // kOwnPerks, so the knight's run goes from 8 to 14.
  int skill, firstPerk;
  std::array<int, kDomains> revelations;
};
// The rows follow the numeric values of Vocation from 1 on, as cellsOf takes 1 off to get the
// index. A value outside the table makes at() throw instead of reading past it.
constexpr std::array<Cells, kVocations> kCells{{{"knight", 7, 8, {0, 1, 2, 3}},
                                                {"paladin", 0, 15, {0, 4, 5, 6}},
                                                {"sorcerer", 1, 22, {0, 7, 8, 9}},
                                                {"druid", 1, 29, {0, 11, 10, 12}},
                                                {"monk", 2, 41, {0, 13, 14, 15}}}};
const Cells& cellsOf(Vocation vocation) { return kCells.at(static_cast<int>(vocation) - 1); }

int perkCell(Vocation vocation, const Slice& slice) {
  using enum Conviction;
  // In the order of the cells in the sheet, not of the enumerators. A conviction without a case of
  // its own below has to stand here: its position is added to firstPerk, so a knight's Spell5, at
  // position 2, gives cell 8 + 2 = 10.
  constexpr Conviction kOwnPerks[] = {Special1, Special2, Spell5, Spell4, Spell1, Spell2, Spell3};
  switch (slice.conviction) {
    case ManaLeech:
      return 5;
    case LifeLeech:
      return 6;
    case Skill:
      return cellsOf(vocation).skill;
    case Vessel:
      // One cell for each domain, the same for every vocation: domain 2 gives 39.
      return 37 + slice.domain;
    default:
      return cellsOf(vocation).firstPerk + (std::ranges::find(kOwnPerks, slice.conviction) - kOwnPerks);
  }
}

/// With its middle at this distance from the wheel's centre.
Ref<Widget> addAt(std::string_view style, Widget& panel, std::string id, Point middle) {
  const Ref<Widget> widget = addWidget(style, panel, std::move(id));
  const Size size = widget->size();
  // kWheelRadius moves the origin from the wheel's centre to the edges that the margins count
  // from, and half the size leads from the middle to the corner. A widget 34 wide with its middle
  // at -221 gets a left margin of kWheelRadius - 238.
  widget->setMargin(
      {.top = kWheelRadius + middle.y - size.height / 2, .left = kWheelRadius + middle.x - size.width / 2});
  return widget;
}

Ref<SectorView> addSector(const char* style, Widget& layer, const char* id, const Slice& slice) {
  // The cast to a reference throws when the style does not make a SectorView, so a wrong layout
  // shows at once and not as a null pointer later.
  const Ref<SectorView> sector(&dynamic_cast<SectorView&>(*addWidget(style, layer, numbered(id, slice.id))));
  sector->change(&ComputedStyle::color, fromValue<std::vector<Color>>(layer.field("domainColors")).at(slice.domain));
  return sector;
}

}  // namespace

WheelView::WheelView(Widget& panel)
    : backdrop_(&panel.find("vocationWheel")),
      centre_(&panel.find("centerReferencePoint")),
      hover_(&panel.find<SectorView>("focusSelectedWheel")),
      border_(&panel.find<SectorView>("borderSelectedWheel")),
      perks_(wheelPicture("icons-skillwheel-mediumperks")),
      basicMods_(wheelPicture("icons-skillwheel-basicmods")),
      supremeMods_(wheelPicture("icons-skillwheel-suprememods")),
      sockets_(wheelPicture("icons-skillwheel-sockets")),
      emptySocket_(wheelPicture("backdrop_skillwheel_socket_inactive")) {
  addSlices(panel);
  for (int domain = 0; domain < kDomains; ++domain) addCorner(panel, domain);
}

void WheelView::addSlices(Widget& panel) {
  Widget &sectors = panel.find("sectors"), &icons = panel.find("icons");
  for (const Slice& slice : slices()) {
    const Point middle = sectorOf(slice.id).middle();
    // Slice ids start at 1, because 0 stands for no slice.
    SliceParts& parts = slices_[slice.id - 1];
    parts.highlight = addSector("SliceHighlight", sectors, "fullColorWheel_", slice);
    parts.fill = addSector("SliceFill", sectors, "colorWheel_", slice);
    parts.icon = addAt("SliceIcon", icons, numbered("icon", slice.id), middle);
    parts.modMark = &parts.icon->find("modIcon");
    // Not kept in the parts: a slice's dedication does not depend on the state, so its cell is set
    // once, here.
    showCell(*addAt("SliceSmallIcon", icons, numbered("smallicon", slice.id), middle + kSmallIconOffset),
             static_cast<int>(slice.dedication), kSmallIconSide);
  }
}

void WheelView::addCorner(Widget& panel, int domain) {
  const auto add = [&](const char* style, std::string id, Point place) {
    // Mirrors a place of the top left corner. The revelation at {-221, -221} goes to {221, -221}
    // for domain 1, to {-221, 221} for domain 2 and to {221, 221} for domain 3.
    return addAt(style, panel, std::move(id), {domain % 2 ? -place.x : place.x, domain / 2 ? -place.y : place.y});
  };
  CornerParts& parts = corners_[domain];
  // The ids "wheelPassive" and "selectPassive" count from 1, those of the sockets and gems from 0.
  parts.backdrop = add("CornerBackdrop", numbered("wheelPassive", domain + 1), kBackdropPlace);
  parts.socketBackdrop = add("CornerBackdrop", numbered("socketBackground", domain), kBackdropPlace);
  parts.ring = &dynamic_cast<ProgressRing&>(
      *add("RevelationRing", fmt::format("revelationPerk{}", kTags[domain]), kRevelationPlace));
  // The same list colours the slices, so that ring and slices of a domain match.
  parts.ring->change(&ComputedStyle::background,
                     fromValue<std::vector<Color>>(panel.find("sectors").field("domainColors")).at(domain));
  parts.perkIcon = add("RevelationIcon", fmt::format("perkIcon{}", kCorners[domain]), kRevelationPlace);
  parts.perkMarker = add("RevelationMarker", numbered("selectPassive", domain + 1), kRevelationPlace);
  parts.socket = add("WheelSocket", numbered("gemSocket", domain), kSocketPlace);
  parts.gem = addWidget("SmallGem", *parts.socket, numbered("gemIcon", domain));
  parts.socketMarker = add("SocketMarker", numbered("selectVessel", domain), kSocketPlace);
  for (int stage = 0; stage < 4; ++stage)
    parts.stages[stage] = wheelPicture(fmt::format("backdrop_skillwheel_largebonus_front{}_{}", stage, kTags[domain]));
  parts.socketBackdrops = {wheelPicture(numbered("backdrop_skillwheel_largebonus_socketdisabled_", domain)),
                           wheelPicture(numbered("backdrop_skillwheel_largebonus_socketenabled_", domain))};
}

int WheelView::sliceAt(Point point) const { return game_wheel::sliceAt(point - centre_->position()); }

void WheelView::show(const WheelState& state) {
  // The exchange stores the new vocation and gives back the old one, so the backdrop is loaded
  // when the vocation changes and not at each repaint.
  if (std::exchange(vocation_, state.vocation) != state.vocation)
    backdrop_->change(&ComputedStyle::image,
                      wheelPicture(fmt::format("wheel-vocations/backdrop_skillwheel_{}", cellsOf(vocation_).backdrop)));
  // Keyed by slice id. A slice that is missing here goes to showSlice with a null mod and shows
  // its own perk.
  const auto carried = state.equipedGemBonuses();
  for (const Slice& slice : slices()) {
    const auto found = carried.find(slice.id);
    showSlice(state, slice, found == carried.end() ? nullptr : state.mod(found->second.bonusID, found->second.supreme));
  }
  for (int domain = 0; domain < kDomains; ++domain) showCorner(state, domain);
}

void WheelView::showSlice(const WheelState& state, const Slice& slice, const Mod* carried) {
  const SliceParts& parts = slices_[slice.id - 1];
  parts.highlight->showSlice(state.plan.isLit(slice.id) || state.plan.isOpen(slice.id) ? slice.id : 0);
  parts.fill->showSlice(slice.id, fillStep(slice.id, state.plan[slice.id]));

  Widget& icon = *parts.icon;
  // A supreme mod's picture is larger than the icon and is centred over it: (35 - 30) / 2 = 2, so
  // it starts 2 pixels further up and left. For the others this is 0.
  const int side = carried && carried->supreme ? kSupremeIconSide : kPerkIconSide, beyond = (side - kPerkIconSide) / 2;
  icon.change(&ComputedStyle::image, !carried ? perks_ : carried->supreme ? supremeMods_ : basicMods_);
  showCell(icon, carried ? carried->id : perkCell(state.vocation, slice), side);
  icon.change(&ComputedStyle::imageSize, {side, side});
  icon.change(&ComputedStyle::imageOffset, {-beyond, -beyond});
  icon.setOn(state.plan.isFull(slice.id));
  parts.modMark->setVisible(carried);
}

void WheelView::showCorner(const WheelState& state, int domain) {
  const CornerParts& parts = corners_[domain];
  const int points = state.revelationPoints(domain), stage = revelationStage(points);
  // The ring fills from the threshold of the stage reached to that of the next. Between thresholds
  // of, say, 250 and 500, a total of 300 would give 50 * 100 / 250 = 20 percent. The last stage
  // has no next threshold, and kStagePoints[stage] would lie past the end, hence the fixed 100.
  const int from = stage == 0 ? 0 : kStagePoints[stage - 1];
  parts.backdrop->change(&ComputedStyle::image, parts.stages[stage]);
  parts.ring->setPercent(stage == std::ssize(kStagePoints) ? 100
                                                           : (points - from) * 100 / (kStagePoints[stage] - from));
  showCell(*parts.perkIcon, cellsOf(state.vocation).revelations[domain], kRevelationIconSide);
  parts.perkIcon->setOn(stage > 0);

  const int resonance = state.plan.resonance(domain);
  const Gem* gem = state.equippedGem(domain);
  parts.socketBackdrop->change(&ComputedStyle::image, parts.socketBackdrops[resonance > 0]);
  parts.socket->change(&ComputedStyle::image, gem ? sockets_ : emptySocket_);
  // The picture for an empty socket is no sheet of states, so the clip goes back to cell 0,
  // whatever the resonance.
  showCell(*parts.socket, gem ? socketCell(domain, resonance, gem) : 0, kSocketSide);
  parts.gem->setVisible(gem);
  if (gem) showSmallGem(*parts.gem, state.vocation, *gem);
}

void WheelView::showSelection(const Selection& selection) {
  using enum Selection::Kind;
  // Within this method Slice names the kind of selection, not the struct. Any other kind passes 0,
  // which takes the outline away.
  border_->showSlice(selection.kind == Slice ? selection.number : 0);
  for (int domain = 0; domain < kDomains; ++domain) {
    corners_[domain].perkMarker->setVisible(selection.is(Revelation, domain));
    corners_[domain].socketMarker->setVisible(selection.is(Vessel, domain));
  }
}

}  // namespace qn::game_wheel

/*
 * Builds the widgets of the gem menu and fills them from the wheel's state. build() makes a fixed
 * set of entries, vessels and rows and connects them to the methods that change filter, page,
 * selection or gems. Changes of what is shown come back through redraw(), which lists the gems
 * anew, settles page and selection, and passes the results to the draw methods. Many widgets are
 * found by numbered ids that build() gives them, so it must run first and both sides must use the
 * same names.
 */
#include <fmt/format.h>

#include "engine/base/translate.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/view/item_view.h"
#include "modules/game_wheel/wheel_window.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {
constexpr int kLargeGemSide = 64, kBadgeSide = 26;
}

// Building

void GemAtelier::build(Widget& menu) {
  menu_ = &menu;
  // Entries and frames refer to widgets of the menu they were built for, so a second build must
  // begin with none.
  entries_.clear();
  detailFrames_.clear();
  buildFilters(menu.find("filterPanel"));
  buildDetails(menu.find("clickedContent"));
  // There are as many panels as a page can hold. Turning pages creates none: redraw() refills
  // these and hides the surplus.
  for (int position = 0; position < kGemsOnPage; ++position) addEntry(menu.find("gemContent"), position);

  for (int domain = 0; domain < kDomains; ++domain) {
    const Ref<Widget> vessel = addWidget("AtelierVessel", menu.find("vesselsContent"), numbered("vesselBg", domain));
    // Each copy of the template comes with the same ids; the domain's number tells them apart for
    // drawVessels.
    for (const char* id : {"vessel", "gemItem", "selectVessel"}) vessel->find(id).setId(numbered(id, domain));
    onClick(*vessel, [this, domain] { clickVessel(domain); });
  }
  for (int quality = 0; quality < kQualities; ++quality) {
    const Ref<Widget> row = Widget::createNeeded("RevelationRow", &menu.find("gemRevelation").find("rows"));
    // The button is still found by its template id here, so this has to precede the loop that
    // renames it.
    onClick(row->find("revealButton"), [this, quality] { reveal(quality); });
    for (const char* id : {"gemRevelationItem", "gemInfo", "gemRevealCost", "revealButton"})
      row->find(id).setId(numbered(id, quality));
  }
}

void GemAtelier::buildFilters(Widget& filters) {
  auto &domains = filters.find<ComboBox>("affinitiesBox"), &qualities = filters.find<ComboBox>("qualitiesBox");
  // The order is a rule: readFilters takes the option less one as the domain, so Top Left, option
  // 1, is domain 0. The qualities below follow the same scheme.
  for (const std::string& text :
       {tr("All Domains"), tr("Top Left"), tr("Top Right"), tr("Bottom Left"), tr("Bottom Right")})
    domains.addOption(text);
  for (const std::string& text : {tr("All Qualities"), tr("Lesser"), tr("Regular"), tr("Greater")})
    qualities.addOption(text);
  // Connected after the options are in, so that filling the boxes cannot reach readFilters.
  for (ComboBox* box : {&domains, &qualities}) connect(box, box->optionChanged, [this] { readFilters(false); });
  connect(&filters, filters.find("lockedOnly").checkChanged, [this] { readFilters(false); });
  connect(&filters, filters.find("searchText").textChanged, [this] { readFilters(true); });
  onClick(filters.find("leftArrow"), [this] { turnPage(false); });
  onClick(filters.find("rightArrow"), [this] { turnPage(true); });
}

void GemAtelier::buildDetails(Widget& details) {
  onClick(details.find("placeVessel"), [this] { manageVessel(false); });
  onClick(details.find("removeVessel"), [this] { manageVessel(true); });
  onClick(details.find("switch"), [this] { switchDomain(); });
  onClick(details.find("destroy"), [this] { askToDestroy(); });
  // The highest quality has one mod for each quality, so the same constant counts the slots.
  // Columns that a lesser gem does not need are hidden when drawn.
  for (int slot = 0; slot < kQualities; ++slot) {
    const Ref<Widget> column = addWidget("GemModDetail", details.find("gemMods"), numbered("modRow", slot));
    column->find("modLabel").setId(numbered("modLabel", slot));
    ModFrame& mod = detailFrames_.emplace_back(column->find("fragmentType"));
    mod.name(slot, "gemModItem");
    // The handler holds the slot alone and looks up the selected gem at the click, so it stays
    // right when another gem is shown.
    onClick(mod.frame(), [this, slot] { redirectToMod(slot); });
    connect(&details, mod.frame().hoverChanged, [this, slot](Widget&, bool isHovered) { hoverMod(slot, isHovered); });
  }
  // If the details go while the pointer is over a mod, the hover handler may not get to put the
  // cursor back.
  connect(&details, details.destroyed, [this] { cursor_.restore(); });
}

void GemAtelier::addEntry(Widget& list, int position) {
  const Ref<Widget> panel = Widget::createNeeded("GemPanel", &list);
  Entry entry{panel,
              &panel->find("locker"),
              &panel->find("gemRevelationItem"),
              &panel->find("gemDomainImage"),
              &panel->find("modType"),
              {}};
  // Frames are made for all slots at once, since the panel will show gems of differing types.
  for (int slot = 0; slot < kQualities; ++slot)
    entry.frames.emplace_back(*Widget::createNeeded("ListedModFrame", entry.mods.get())).name(slot, "gemMod");
  rowIds_.watch(*panel, position);
  // The panel shows other gems over time, so the id comes from rowIds_, which redraw() refills,
  // and not from anything captured here.
  onClickWithin(*panel, [this] { choose(rowIds_.pressed()); });
  onClick(*entry.locker, [this] { toggleLock(rowIds_.pressed()); });
  // Entries are added in order of position, which lets redraw() use one index for panels and gems.
  entries_.push_back(std::move(entry));
}

// Drawing

void GemAtelier::redraw() {
  if (!menu_ || !menu_->isShown() || !window_.state.isLoaded()) return;
  Widget& menu = needed(menu_.get());
  // The list must be fresh before the page is limited, because pageCount() counts it. If 31 gems
  // shrink to 30, page 3 becomes page 2.
  listed_ = listedGems(window_.state, filter_);
  page_ = std::min(page_, pageCount());
  // With 32 gems, page 3 starts at index 30 and holds 2. The limit on the page keeps the start
  // within the list, and an empty list gives an empty page.
  const auto first = listed_.begin() + (page_ - 1) * kGemsOnPage;
  const std::vector<Gem> onPage(first, first + std::min<std::ptrdiff_t>(kGemsOnPage, listed_.end() - first));
  // Has to happen before the entries are drawn, as they check themselves against the selected id.
  if (selectedId_ == kNoGem && !onPage.empty()) selectedId_ = onPage.front().gemID;
  std::vector<int> ids;
  for (const Gem& gem : onPage) ids.push_back(gem.gemID);
  rowIds_.show(std::move(ids));
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    entries_[i].panel->setVisible(i < onPage.size());
    if (i < onPage.size()) drawEntry(entries_[i], onPage[i]);
  }

  Widget& pages = menu.find("filterPanel").find("pagesPanel");
  pages.find("pagesLabel").setText(tr("Page %s / %s (%s Gems)", page_, pageCount(), listed_.size()));
  pages.find("leftArrow").setOn(page_ > 1);
  pages.find("rightArrow").setOn(page_ < pageCount());

  // Read once, so that all prices and offers of this drawing are judged by the same funds.
  const Funds funds = Funds::ofPlayer();
  Widget& details = menu.find("clickedPanel");
  // Looks among all gems of the state, not just the listed ones; that is why the details remain
  // when a filter hides the gem.
  const Gem* gem = selected();
  details.find("cleanContent").setVisible(!gem);
  details.find("clickedContent").setVisible(gem);
  if (gem) drawDetails(details.find("clickedContent"), *gem, funds);
  drawVessels(menu.find("vesselsContent"));
  drawRevelation(menu.find("gemRevelation"), funds);
}

void GemAtelier::hoverMod(int slot, bool isHovered) {
  // The tier is 0 when no gem is selected.
  detailFrames_.at(slot).showHover(selected() ? window_.state.effectiveTier(*selected(), slot) : 0, isHovered);
  isHovered ? cursor_.show("hand", "pointerbutton") : cursor_.restore();
}

// Only the entry's widgets change; listed_ and the selection do not, so the next redraw brings
// back the gem that belongs there.
bool GemAtelier::showInEntry(std::size_t position, const Gem& gem) const {
  if (!menu_ || position >= entries_.size() || !isKnown(gem)) return false;
  drawEntry(entries_[position], gem);
  return true;
}

void GemAtelier::drawEntry(const Entry& entry, const Gem& gem) const {
  const WheelState& state = window_.state;
  for (const Ref<Widget>& part : {entry.panel, entry.locker}) part->setField("gemID", gem.gemID);
  entry.panel->setChecked(gem.gemID == selectedId_);
  entry.locker->setChecked(gem.locked);
  showSmallGem(*entry.picture, state.vocation, gem);
  entry.picture->setTooltip(gemKind(state.vocation, gem.gemType).name);
  entry.badge->setVisible(state.isEquipped(gem.gemID));
  showCell(*entry.badge, gem.gemDomain, kBadgeSide);
  // This id changes with the gem's type, so the widget is reached through the reference that
  // addEntry kept, not by name.
  entry.mods->setId(numbered("modType", gem.gemType));
  for (int slot = 0; slot < kQualities; ++slot) {
    const ModFrame& frame = entry.frames[slot];
    // A gem of type 1 shows slots 0 and 1 and hides slot 2.
    frame.frame().setVisible(slot <= gem.gemType);
    if (slot > gem.gemType) continue;
    const Mod* mod = state.modOf(gem, slot);
    const int tier = state.effectiveTier(gem, slot);
    frame.show(mod, tier, state.ownTier(gem, slot));
    // An empty value removes the tooltip that the panel's former gem may have left.
    frame.frame().setTooltip(mod ? Value(modText(*mod, state.vocation, tier)) : Value());
  }
}

void GemAtelier::drawDetails(Widget& panel, const Gem& gem, const Funds& funds) const {
  const WheelState& state = window_.state;
  panel.find("gemName").setText(gemKind(state.vocation, gem.gemType).name);
  // The picture sheet has a column for each quality within each domain and a row for each
  // vocation, counted from 1. With three qualities, domain 2 and type 1 give column 7, so the clip
  // starts at x = 448.
  panel.find("gemDetailItem")
      .change(&ComputedStyle::imageClip,
              {(gem.gemDomain * kQualities + gem.gemType) * kLargeGemSide,
               (static_cast<int>(state.vocation) - 1) * kLargeGemSide, kLargeGemSide, kLargeGemSide});
  showCell(panel.find("domain"), gem.gemDomain, kBadgeSide);

  for (int slot = 0; slot < kQualities; ++slot) {
    Widget& column = panel.find(numbered("modRow", slot));
    column.setVisible(slot <= gem.gemType);
    const Mod* mod = state.modOf(gem, slot);
    const int tier = state.effectiveTier(gem, slot);
    // A mod works once the domain's resonance is above its slot: resonance 2 wakes slots 0 and 1
    // and leaves slot 2 grey.
    const bool isActive = state.plan.resonance(gem.gemDomain) > slot;
    detailFrames_.at(slot).show(mod, tier, state.ownTier(gem, slot));
    detailFrames_.at(slot).setGrey(!isActive);
    Widget& label = column.find(numbered("modLabel", slot));
    label.change(&ComputedStyle::color, effectColor(isActive));
    // Empty text clears what the former gem had here.
    showModText(label, mod ? modText(*mod, state.vocation, tier) : "");
  }

  const std::uint64_t price = kGemSwitchPrice[gem.gemType];
  Widget& cost = panel.find("switchCost").find("gold");
  // The division drops anything below a thousand, so the tooltip gives the full price, and the
  // comparison with the player's gold uses that too.
  cost.setText(fmt::format("{}k", price / 1000));
  cost.setOn(funds.gold >= price);
  cost.setTooltip(groupThousands(price));
  // Just one of the two buttons shows: removing for a gem that lies in a vessel, placing for
  // another. On someone else's wheel it is disabled, in step with the check in manageVessel.
  for (const auto& [id, removes] : {std::pair("placeVessel", false), std::pair("removeVessel", true)}) {
    panel.find(id).setVisible(state.isEquipped(gem.gemID) == removes);
    panel.find(id).setEnabled(state.isOwn);
  }
  // The buttons follow the same offers that switchDomain and askToDestroy test, so look and effect
  // keep to one rule.
  showOffer(panel.find("switch"), switchOffer(state, funds, gem));
  showOffer(panel.find("destroy"), destroyOffer(state, gem));
}

void GemAtelier::drawVessels(Widget& panel) const {
  const WheelState& state = window_.state;
  for (int domain = 0; domain < kDomains; ++domain) {
    Widget& vessel = panel.find(numbered("vesselBg", domain));
    Widget &socket = vessel.find(numbered("vessel", domain)), &picture = vessel.find(numbered("gemItem", domain));
    const int resonance = state.plan.resonance(domain);
    const Gem* gem = state.equippedGem(domain);
    vessel.setOn(resonance > 0);
    // Without resonance the socket is hidden, but the gem's picture is not: it depends only on
    // whether a gem is equipped.
    socket.setVisible(resonance > 0);
    showCell(socket, socketCell(domain, resonance, gem), kSocketSide);
    picture.setVisible(gem);
    // Overwrites the id of a gem that has been taken out.
    picture.setField("gemID", gem ? gem->gemID : kNoGem);
    if (gem) showSmallGem(picture, state.vocation, *gem);
    // An unset selection equals no domain, so no vessel is marked then.
    vessel.find(numbered("selectVessel", domain)).setVisible(selectedVessel_ == domain);
  }
}

void GemAtelier::drawRevelation(Widget& panel, const Funds& funds) const {
  for (int quality = 0; quality < kQualities; ++quality) {
    const GemKind kind = gemKind(window_.state.vocation, quality);
    auto& picture = panel.find<ItemView>(numbered("gemRevelationItem", quality));
    // The item depends on the vocation, so it is compared at each drawing and set only if it
    // differs.
    if (picture.itemId() != kind.itemId) picture.setItemId(kind.itemId);
    panel
        .find(numbered("gemInfo", quality))  // nobody is told what another player carries
        .setText(window_.state.isOwn ? fmt::format("{} (x {})", kind.name, funds.unrevealed[quality]) : kind.name);
    Widget& cost = panel.find(numbered("gemRevealCost", quality)).find("gold");
    cost.setText(groupThousands(kGemRevealPrice[quality] / 1000) + "k");
    // Compares with the exact price, not with the shortened one in the label.
    cost.setOn(funds.gold >= kGemRevealPrice[quality]);
    showOffer(panel.find(numbered("revealButton", quality)), revealOffer(window_.state, funds, quality));
  }
}

}  // namespace qn::game_wheel

/*
 * Lists the mods page by page, shows the grades of the selected one and asks the server to enhance
 * it. Filter, search, page and selection are members, and the handlers change them and then call
 * redraw(), which derives the list anew from the window's state. A selection of null means that
 * redraw() takes the first mod of the page. Rows and grades are built once for a menu and filled
 * again at each drawing. An enhancement changes nothing here; its effect comes back with the
 * server's next wheel.
 */
#include "modules/game_wheel/workshop.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/game_wheel/wheel_window.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {
constexpr std::size_t kLongestSearch = 50;
constexpr int kFragmentSide = 12;
// The layout's names for them; they point the other way.
constexpr const char *kBack = "rightArrow", *kForward = "leftArrow";
}  // namespace

// Building

void Workshop::build(Widget& menu) {
  menu_ = &menu;
  // A new window brings a new menu, and the rows and grades kept from the old one would point to
  // its widgets.
  rows_.clear();
  grades_.clear();
  for (int position = 0; position < kModsOnPage; ++position) addRow(menu.find("fragmentContent"), position);
  for (int tier = 0; tier <= kHighestTier; ++tier) {
    const Ref<Widget> row = Widget::createNeeded("GradeRow");
    // Tiers are made from the lowest up, so grades_ is indexed by tier although the rows stand in
    // reverse.
    menu.find("grades").insertChild(0, row);  // the highest at the top
    row->find("grade").setText(tr("Grade %s", numeral(tier + 1)));
    // The lowest row has no line, which is why the code here and in drawDetails checks whether
    // that part exists.
    if (tier == 0) row->find("lineAnim").destroy();
    for (const char* id : {"grade", "bonus", "modBgAnim", "lineAnim"})
      if (Widget* part = row->childById(id)) part->setId(numbered(id, tier));
    // The frame is made before it is named, as it finds its parts by the layout's ids. The numbers
    // let drawDetails find each tier's parts from the panel.
    grades_.emplace_back(row->find("fragmentType")).name(tier, "modIcon");
  }

  auto& filters = menu.find<ComboBox>("affinitiesBox");
  // The player sees the translation, while the option carries the untranslated name, which is what
  // filter_ holds.
  for (const char* filter : kModFilters) filters.addOption(tr(filter), filter);
  connect(&menu, filters.optionChanged, [this](ComboBox&, const std::string&, const Value& filter) {
    filter_ = filter.text();
    showNewList();
  });
  connect(&menu, menu.find("searchText").textChanged,
          [this](Widget&, const std::string& text, const std::string&) { search(text); });
  onClick(menu.find(kBack), [this] { turnPage(false); });
  onClick(menu.find(kForward), [this] { turnPage(true); });
  onClick(menu.find("enhanceButton"), [this] { enhance(); });
}

void Workshop::addRow(Widget& list, int position) {
  const Ref<Widget> panel = Widget::createNeeded("FragmentRow", &list);
  rows_.push_back(
      {panel, &panel->find("amountLabel"), &panel->find("socketed"), ModFrame(panel->find("fragmentType"))});
  onPage_.watch(*panel, position);
  // Asks for the mod at the moment of the click, because a row shows another mod after the page is
  // turned.
  onClickWithin(*panel, [this] { select(onPage_.pressed()); });
}

// What the player does

void Workshop::clearFilters() {
  filter_ = kModFilters[0];
  // Emptied before the text field below: setting that field may call search(""), which then finds
  // nothing changed and returns.
  search_.clear();
  if (!menu_) return;
  menu_->find<ComboBox>("affinitiesBox").setCurrentOptionByData(filter_, true);
  menu_->find("searchText").setText("");
}

void Workshop::showNewList(const Mod* selected) { select(selected); }

void Workshop::reset() {
  clearFilters();
  showNewList();
}

void Workshop::showMod(const Mod& mod) {
  clearFilters();
  const std::vector<const Mod*> all = listedMods(window_.state, filter_, search_);
  // Found by address, so the mod must be one of the objects that listedMods points to. With, say,
  // 10 mods on a page, index 23 gives 23 / 10 + 1 = page 3. The filters are cleared first, since
  // they could hide the mod.
  page_ = static_cast<int>(std::ranges::find(all, &mod) - all.begin()) / kModsOnPage + 1;
  showNewList(&mod);
}

void Workshop::turnPage(bool forward) {
  setPage(page_ + (forward ? 1 : -1));
  // Drops the selection, so that the first mod of the new page is chosen.
  showNewList();
}

void Workshop::selectRow(int position) {
  // The last page can hold fewer mods than there are rows.
  if (position >= 0 && position < std::ssize(onPage_.shown())) select(onPage_.shown()[position]);
}

void Workshop::select(const Mod* mod) {
  selected_ = mod;
  redraw();
}

void Workshop::search(const std::string& text) {
  // A text that is too long leaves the last search in force. The length counts bytes, not letters.
  if (text.size() > kLongestSearch || text == search_) return;
  search_ = text;
  // Emptying the search also sets the affinity filter back, through reset().
  text.empty() ? reset() : showNewList();
}

void Workshop::enhance() {
  const Mod* mod = selected_;
  if (!mod) return debug("[Workshop] No modification widget focused.");
  const WheelState& state = window_.state;
  // The offer is worked out anew from the present funds, not read from the button. The highest
  // tier is tested first, so no offer is asked for where no next tier exists.
  if (state.tierOf(mod->id, mod->supreme) == kHighestTier || !enhanceOffer(state, Funds::ofPlayer(), *mod).isLit)
    return debug("[Workshop] No fragment selected or button not active.");
  // The server's number for the kind runs against the flag: 0 for supreme, 1 for basic.
  const int kind = mod->supreme ? 0 : 1;
  debug("[Workshop] Requesting UpgradeModification -> action=4 | fragmentType={} | pos={} | supreme={}", kind, mod->id,
        mod->supreme);
  window_.sendGemAction(GemAction::Enhance, kind, mod->id);
}

// Drawing

void Workshop::redraw() {
  // Lets others call this at any time. A hidden menu is drawn when loadMenu shows and resets it.
  if (!menu_ || !menu_->isShown() || !window_.state.isLoaded()) return;
  Widget& menu = needed(menu_.get());
  const std::vector<const Mod*> listed = listedMods(window_.state, filter_, search_);
  // Rounds up: with, say, 10 mods on a page, 21 mods make 3 pages. An empty list still has one
  // page, so page_ does not fall to 0 and the start below stays in range.
  const int pages = std::max<int>((listed.size() + kModsOnPage - 1) / kModsOnPage, 1);
  // A narrower filter can leave the old page behind the end.
  page_ = std::min(page_, pages);
  const auto first = listed.begin() + (page_ - 1) * kModsOnPage;
  onPage_.show({first, first + std::min<std::ptrdiff_t>(kModsOnPage, listed.end() - first)});
  // Fills a missing selection only. A mod that is already selected stays so, even if it is not on
  // this page.
  if (!selected_ && !onPage_.shown().empty()) selected_ = onPage_.shown().front();
  drawRows();

  Widget& filters = menu.find("filterPanel");
  filters.find("pagesLabel").setText(tr("Page %s / %s (%s Mods)", page_, pages, listed.size()));
  for (const auto& [id, isLit] : {std::pair(kBack, page_ > 1), std::pair(kForward, page_ < pages)}) {
    filters.find(id).setEnabled(isLit);
    filters.find(id).setOn(isLit);
  }
  menu.find("modGrade").setVisible(selected_);
  menu.find("noModGrade").setVisible(!selected_);
  if (selected_) drawDetails(menu.find("modGrade"), *selected_);
}

void Workshop::drawRows() {
  const WheelState& state = window_.state;
  const std::vector<const Mod*>& mods = onPage_.shown();
  // Index 0 holds the basic mods and 1 the supreme ones, so the flag serves as index. Not const,
  // because the lookup below adds a 0 for a mod that no gem carries.
  std::map<int, int> counts[] = {state.modCounts(false), state.modCounts(true)};
  const std::map<int, int> inVessels[] = {state.modsInVessels(false), state.modsInVessels(true)};
  for (int i = 0; i < std::ssize(rows_); ++i) {
    const Row& row = rows_[i];
    row.panel->setVisible(i < std::ssize(mods));
    if (i >= std::ssize(mods)) continue;
    const Mod& mod = *mods[i];
    const int tier = state.tierOf(mod.id, mod.supreme), count = counts[mod.supreme][mod.id];
    row.panel->setChecked(&mod == selected_);
    row.frame.show(&mod, tier);
    row.frame.frame().setTooltip(modText(mod, state.vocation, tier));
    row.socketed->setVisible(inVessels[mod.supreme].contains(mod.id));
    row.amount->setVisible(count > 0);
    row.amount->setText(tr("x %s", count));
    row.amount->setTooltip(count == 1 ? tr("1 of your gems carries this mod.")
                                      : tr("%s of your gems carry this mod.", groupThousands(count)));
  }
}

void Workshop::drawDetails(Widget& panel, const Mod& mod) const {
  const int reached = window_.state.tierOf(mod.id, mod.supreme);
  for (int tier = 0; tier <= kHighestTier; ++tier) {
    // The tier reached and those below it are in effect: with tier 1 reached, rows 0 and 1 are lit
    // and the higher ones grey.
    const bool isActive = reached >= tier;
    grades_.at(tier).show(&mod, tier);
    grades_.at(tier).setGrey(!isActive);
    panel.find(numbered("grade", tier)).change(&ComputedStyle::color, effectColor(isActive));
    showText(panel.find(numbered("bonus", tier)), modEffectText(mod, window_.state.vocation, tier), isActive);
    for (const char* id : {"modBgAnim", "lineAnim"})
      if (Widget* decoration = panel.descendantById(numbered(id, tier))) decoration->setVisible(isActive);
  }
  panel.find("modDesc").setText(modHeading(mod));
  for (const char* id : {"goldPanel", "fragmentPanel", "enhanceButton"})
    panel.find(id).setVisible(reached < kHighestTier);
  // At the highest tier there is no next step to price, so the cost is hidden and not worked out.
  if (reached < kHighestTier) drawCost(panel, mod);
}

void Workshop::drawCost(Widget& panel, const Mod& mod) const {
  const Funds funds = Funds::ofPlayer();
  // The price of the step that leads on from the tier reached.
  const EnhanceCost cost = enhanceCost(mod.supreme, window_.state.tierOf(mod.id, mod.supreme));
  Widget &gold = panel.find("gold"), &fragments = panel.find("fragmentCost"), &icon = panel.find("fragmentIcon");
  gold.setText(goldText(static_cast<std::int64_t>(cost.price), GoldForm::Short));
  gold.setTooltip(groupThousands(cost.price));
  gold.setOn(funds.gold >= cost.price);
  fragments.setText(groupThousands(cost.fragment));
  fragments.setOn(funds.fragments(mod.supreme) >= cost.fragment);
  // The two kinds lie one below the other, supreme at y = 12, so showCell, which moves along a
  // row, does not fit here.
  icon.change(&ComputedStyle::imageClip, {0, mod.supreme ? kFragmentSide : 0, kFragmentSide, kFragmentSide});
  icon.setTooltip(mod.supreme ? tr("Greater Fragments") : tr("Lesser Fragments"));
  showOffer(panel.find("enhanceButton"), enhanceOffer(window_.state, funds, mod));
}

}  // namespace qn::game_wheel

/*
 * Records the damage a character receives, in total, by element and by source, and shows it with a
 * list of sources that can be clicked. Each hit goes to all three places at once, so they stay in
 * step. A click picks a source, whose elements then appear in a section of their own; breakdown()
 * decides whether there is one to show. The window's rows refer to sources by position in listed_,
 * which showSources() renews at each refresh.
 */
#include "modules/game_analyser/classes/input.h"

#include "engine/base/translation_marker.h"
#include "engine/graphics/window.h"
#include "modules/game_analyser/names.h"

namespace qn::game_analyser {
namespace {

// The sums are negated so that an ascending sort puts the largest first, with equal sums in order
// of name. Orc 80, rat 30 and bat 30 become -80 orc, -30 bat, -30 rat.
template <class Sources>
std::vector<std::string> heaviestFirst(const Sources& sources) {
  std::vector<std::pair<std::int64_t, std::string>> sorted;
  for (const auto& [name, source] : sources) sorted.emplace_back(-source.sum, name);
  std::ranges::sort(sorted);
  std::vector<std::string> names;
  for (auto& [sum, name] : sorted) names.push_back(std::move(name));
  return names;
}

// Each line begins with its own line break, so the result can be put right after a heading.
// Without damage it is empty.
std::string elementLines(const ElementSums& sums, std::int64_t total) {
  std::string lines;
  for (const auto& [element, sum] : sums.largestFirst())
    lines += fmt::format("\n\t{} {}", getCombatName(element), sumAndShare(sum, total));
  return lines;
}

}  // namespace

// Reading monsterName without a picked source gives an empty text. setDamageSource changes the
// stored setting, whereas toggleDamageSource only shows or hides the breakdown for now.
Class& InputAnalyser::type() {
  using Self = InputAnalyser;
  static Class c = Class::of<Self>("InputAnalyser", Analyser::type())
                       .operation("addInputDamage", &Self::addInputDamage)
                       .operation("checkDPS", &Self::step)
                       .operation("updateMinuteData", [](Self& self) { self.received_.updateMinuteData(); })
                       .operation("toggleSessionMode", &Self::toggleSessionMode)
                       .operation("setDamageGraph", &Self::setDamageGraph)
                       .operation("setDamageTypes", &Self::setDamageTypes)
                       .operation("setDamageSource", &Self::setDamageSource)
                       .operation("toggleDamageSource", &Self::toggleDamageSource)
                       .operation("clipboardData", &Self::clipboardData)
                       .operation("damageGraphIsVisible", [](Self& self) { return self.config_->showDamageGraph; })
                       .operation("damageTypesIsVisible", [](Self& self) { return self.config_->showDamageTypes; })
                       .operation("damageSourceIsVisible", [](Self& self) { return self.config_->showDamageSources; })
                       .property("sessionMode", [](Self& self) { return self.config_->showSessionValues; })
                       .property("monsterName", [](Self& self) { return self.picked_.value_or(""); })
                       .property("damageEffect", [](Self& self) { return byNumber(self.damageEffect_); })
                       .property("inputValues",
                                 [](Self& self) {
                                   // Built anew at each read, from source name to element number
                                   // to sum, so changing the result does not touch the analyser.
                                   std::map<std::string, std::map<int, std::int64_t>> all;
                                   for (const auto& [name, source] : self.inputValues_)
                                     all[name] = byNumber(source.elements);
                                   return all;
                                 })
                       .property("total", [](Self& self) { return self.received_.total(); })
                       .property("curDPS", [](Self& self) { return self.received_.current(); })
                       .property("maxDPS", [](Self& self) { return self.received_.highest(); });
  return c;
}

void InputAnalyser::clear() {
  received_.clear();
  damageEffect_ = {};
  inputValues_.clear();
  // The picked source has just lost its figures; if it stayed, its breakdown would come back with
  // its next hit.
  picked_.reset();
}

void InputAnalyser::loadConfigJson() {
  config_.reload();
  received_.setSessionMode(config_->showSessionValues);
}

void InputAnalyser::addInputDamage(std::uint32_t amount, CombatElement element, const std::string& source) {
  received_.add(amount);
  damageEffect_.add(element, amount);
  // The first hit of a source creates its entry.
  Source& from = inputValues_[source];
  from.sum += amount;
  from.elements.add(element, amount);
}

void InputAnalyser::toggleSessionMode() {
  // The right side is read before the setting is written, and the assignment passes the new value
  // on, so setting and meter change together.
  received_.setSessionMode(config_.change().showSessionValues = !config_->showSessionValues);
  updateWindow();
}

void InputAnalyser::setDamageGraph(bool on) {
  config_.change().showDamageGraph = on;
  updateWindow();
}

void InputAnalyser::setDamageTypes(bool on) {
  config_.change().showDamageTypes = on;
  updateWindow();
}

void InputAnalyser::setDamageSource(bool on) {
  config_.change().showDamageSources = on;
  // The breakdown follows the list of sources, and this call updates the window too. The picked
  // source is remembered.
  toggleDamageSource(on);
}

void InputAnalyser::toggleDamageSource(bool on) {
  isBreakdownShown_ = on;
  updateWindow();
}

void InputAnalyser::pick(std::size_t row) {
  // The position comes from a row drawn earlier, so it is checked against the present list.
  if (row >= listed_.size()) return;
  // A click on the picked source drops it, a click on another one replaces it.
  picked_ = picked_ == listed_[row] ? std::nullopt : std::optional(listed_[row]);
  toggleDamageSource(picked_.has_value());
}

// Null if no source is picked, the breakdown is hidden or the source has no entry. Otherwise it
// points into inputValues_, where it stays valid while other sources are added, but not past
// clear().
const ElementSums* InputAnalyser::breakdown() const {
  const auto found = picked_ && isBreakdownShown_ ? inputValues_.find(*picked_) : inputValues_.end();
  return found == inputValues_.end() ? nullptr : &found->second.elements;
}

void InputAnalyser::refresh() {
  showNumber("rcvDmg", received_.total());
  showNumber("maxDps", received_.highest());
  find("dpsGraphBG").setVisible(config_->showDamageGraph);
  received_.showGraph(find<LineGraph>("graphPanel"), find("horizontalGraph"));
  find("typesSection").setVisible(config_->showDamageTypes);
  showElements(find("dmgTypes"), damageEffect_.largestFirst(), received_.total());
  find("sourcesSection").setVisible(config_->showDamageSources);
  showSources();

  find("breakdownSection").setVisible(breakdown() != nullptr);
  // Past this point picked_ holds a name, which the next line relies on.
  if (!breakdown()) return;
  showText("damageSourceName", shownName(*picked_));
  // The total is that of all received damage, not of this source, so these shares compare with
  // those of the other lists.
  showElements(find("dmgSourceTypes"), breakdown()->largestFirst(), received_.total());
}

void InputAnalyser::showSources() {
  // The former list is kept, as the loop below compares the rows with it.
  const std::vector<std::string> before = std::exchange(listed_, heaviestFirst(inputValues_));
  find("dmgSrc").find("nodata").setVisible(listed_.empty());
  Widget& rows = find("dmgSrc").find("rows");
  // Counts the rows that were already connected and filled. It must be taken before keepRows()
  // changes their number. After the window is rebuilt there are no rows, so it is 0 and each one
  // is set up again.
  const std::size_t kept = std::min(rows.children().size(), before.size());
  keepRows(rows, "DamageSourcePanel", listed_.size());
  for (std::size_t i = 0; i < listed_.size(); ++i) {
    Widget& row = *rows.children().at(i);
    row.find("desc").setText(shareText(inputValues_.at(listed_[i]).sum, received_.total()));
    row.setOn(picked_ == listed_[i]);
    // New rows only: with 2 rows before and 3 sources now, just i = 2 is connected. A second
    // connection would make one click pick a source and drop it again. The row's position is
    // captured, not the name, because sources change places as their sums grow.
    if (i >= kept) connect(this, row.clicked, [this, i] { pick(i); });
    // Sums change often, names seldom: a row that still shows the same source keeps its name and
    // tooltip.
    if (i < kept && before[i] == listed_[i]) continue;
    const std::string name = shownName(listed_[i]);
    row.find("name").setText(name);
    row.setTooltip(name);
  }
}

void InputAnalyser::fillMenu(Menu& menu) {
  menu.option(N_("Reset Data"), [this] { reset(); });
  menu.option(config_->showSessionValues ? N_("Show Current Values") : N_("Show Session Values"),
              [this] { toggleSessionMode(); });
  menu.separator();
  menu.checkBox(N_("Show Damage Graph"), config_->showDamageGraph, [this](bool on) { setDamageGraph(on); });
  menu.checkBox(N_("Show Damage Types"), config_->showDamageTypes, [this](bool on) { setDamageTypes(on); });
  menu.checkBox(N_("Show Damage Sources"), config_->showDamageSources, [this](bool on) { setDamageSource(on); });
  menu.separator();
  menu.option(N_("Copy to Clipboard"), [this] { clipboardData(); });
}

void InputAnalyser::clipboardData() {
  const InEnglish forOthers;
  const std::int64_t total = received_.total();
  // One text serves both headings, because a hit fills the elements and the sources together.
  const std::string noData = inputValues_.empty() ? "\n\tNo Data" : "";
  std::string text =
      fmt::format("Received Damage\nTotal: {}\nMax-DPS: {}\nDamage Types{}{}\nDamage Sources{}", groupThousands(total),
                  groupThousands(received_.highest()), elementLines(damageEffect_, total), noData, noData);
  for (const std::string& name : heaviestFirst(inputValues_))
    text += fmt::format("\n\t{} {}", shownName(name), sumAndShare(inputValues_.at(name).sum, total));
  // The picked source is added to the export only while its breakdown is on show.
  if (breakdown()) text += "\n" + shownName(*picked_) + elementLines(*breakdown(), total);
  Window::the().setClipboardText(text);
}

}  // namespace qn::game_analyser

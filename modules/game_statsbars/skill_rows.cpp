/*
 * Builds the rows of level, magic level and skills that the player wants in a strip, and keeps
 * their numbers current. build() makes the widgets anew and records them in shown_; showValues()
 * then only writes into those, so it is cheap enough for each change of the player. A change in
 * which rows are wanted needs another build().
 */
#include "modules/game_statsbars/skill_rows.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/settings.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn::game_statsbars {

namespace {

constexpr int kLineHeight = 20, kBelowLines = 5;
constexpr int kBeforeBoostButton = 8;

// The key also forms the setting's name, the widget's id and the icon's path, so changing one
// loses the saved choice. The two rows without a skill are told apart by isExperience().
constexpr SkillRow kRows[] = {
    {"experience", N_("Level")},
    {"magic", N_("Magic Level")},
    {"axe", N_("Axe Fighting Skill"), Skill::Axe},
    {"club", N_("Club Fighting Skill"), Skill::Club},
    {"distance", N_("Distance Fighting Skill"), Skill::Distance},
    {"fist", N_("Fist Fighting Skill"), Skill::Fist},
    {"shielding", N_("Shielding Fighting Skill"), Skill::Shielding},
    {"sword", N_("Sword Fighting Skill"), Skill::Sword},
    {"fishing", N_("Fishing Fighting Skill"), Skill::Fishing},
};

std::string settingOf(const SkillRow& row) { return "top_statsbar_" + std::string(row.key); }

/// The level, and the per cent of the way to the next.
std::pair<int, double> progressOf(const SkillRow& row, const LocalPlayer& player) {
  const LocalPlayer::Values& values = player.values();
  if (row.skill) return {player.skill(*row.skill).level, player.skill(*row.skill).percent};
  if (row.isExperience()) return {values.level, values.levelPercent};
  return {values.magicLevel, values.magicLevelPercent};
}

}  // namespace

// A row that was never set is not wanted.
bool SkillRow::isWanted() const { return settings().read<bool>(settingOf(*this)).value_or(false); }
void SkillRow::setWanted(bool on) const { settings().set(settingOf(*this), on); }

std::span<const SkillRow> skillRows() { return kRows; }

void SkillRows::build(const LocalPlayer& player) {
  using enum AnchorEdge;
  clear();
  int lines = 0;
  // Set while the last line has room for a second row. The experience row never sets it, so
  // nothing joins its line.
  Widget* alone = nullptr;  // in the last line
  for (const SkillRow& row : kRows) {
    if (!row.isWanted()) continue;
    Widget& element = add(row);
    if (alone) {
      // The waiting row gives up the right half of its line, the new one takes it, and the line is
      // full.
      std::exchange(alone, nullptr)->anchor(Right, "parent", HorizontalCenter);
      element.anchor(Left, "parent", HorizontalCenter);
    } else {
      ++lines;
      if (!row.isExperience()) alone = &element;
    }
    // With experience, magic, axe and club wanted, the margins are 0, 20, 20 and 40: axe joins
    // magic, and club begins the third line.
    element.setMargin(&Borders::top, (lines - 1) * kLineHeight);
  }
  // Three lines give 3 * 20 + 5 = 65. With no wanted rows 5 remain, whereas clear() leaves 0.
  height_ = lines * kLineHeight + kBelowLines;
  area_->setHeight(height_);
  showValues(player);
}

Widget& SkillRows::add(const SkillRow& row) {
  const std::string key(row.key);
  const Ref<Widget> element = Widget::createNeeded("TopStatsSkillElement", area_.get());
  element->setId("statsbar_skill_" + key);
  Widget& icon = element->find("icon");
  icon.change(&ComputedStyle::image, Image::load("/images/icons/icon_" + key));
  icon.setTooltip(tr(row.name));
  auto& bar = element->find<StatsBar>("bar");
  if (row.isExperience()) {
    bar.setKind("experience");
    Widget& boost = element->find("xpBoostBtn");
    boost.show();
    connect(&boost, boost.clicked, [] {
      if (auto* toolbar = loaded<Toolbar>()) toolbar->toggleStore();
    });
    // The bar ends at the boost button, which only this row shows, and no longer where the style
    // puts it.
    bar.anchor(AnchorEdge::Right, "xpBoostBtn", AnchorEdge::Left);
    bar.setMargin(&Borders::right, kBeforeBoostButton);
  }
  // Keeps the row's address, so the row has to outlive the widgets. Those from kRows do.
  shown_.push_back({&row, &element->find("level"), &bar});
  return *element;
}

void SkillRows::clear() {
  // Lets go of the references before the widgets they point to are destroyed.
  shown_.clear();
  area_->destroyChildren();
  area_->setHeight(height_ = 0);
}

void SkillRows::showValues(const LocalPlayer& player) {
  for (const Shown& shown : shown_) {
    const auto [level, percent] = progressOf(*shown.row, player);
    shown.level->setText(std::to_string(level));
    shown.bar->setValue(percent, 100);
  }
}

}  // namespace qn::game_statsbars

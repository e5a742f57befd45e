/*
 * Fills one line of the skills window from its layout fields and passes later changes of value,
 * colour and progress to its child widgets. The child "percent" is looked up at each use, so a row
 * may lack one and callers needn't ask first.
 */
#include "modules/game_skills/skill_row.h"

#include <cmath>

#include "modules/game_skills/readings.h"

namespace qn::game_skills {

namespace {
constexpr int kHeightWithBar = 21, kHeightWithoutBar = 15;
}

Class& SkillRow::type() {
  static Class c = Class::of<SkillRow>("UISkillRow", Widget::type());
  return c;
}

void SkillRow::onSetup() {
  if (const Value& caption = field("caption"); caption.isText()) setCaption(tr(caption.text()));
  if (const Value& symbol = field("symbol"); symbol.isText())
    find("icon").change(&ComputedStyle::image, Image::load(symbol.text()));
  if (const Value& color = field("tint"); color.isText() && bar())
    bar()->change(&ComputedStyle::background, Color::parse(color.text()));
}

void SkillRow::setValue(std::string text, Color color) {
  setValue(std::move(text));
  setValueColor(color);
}

// Without a remark the old tooltip goes but the value keeps its colour, so a caller who wants
// neutral must set it.
void SkillRow::compare(int value, int base) {
  const std::optional<SkillRemark> remark = againstBase(value, base);
  if (remark) setValueColor(remark->color);
  explain(remark ? remark->tooltip : "");
}

void SkillRow::setPercent(double percent, const std::optional<std::string>& tooltip, std::optional<Color> color) {
  ProgressBar* progress = bar();
  if (!progress) return;
  // Rounded down, so 99.9 shows as 99 and the bar fills only at 100.
  progress->setPercent(std::floor(percent));
  if (tooltip) progress->setTooltip(*tooltip);
  if (color) progress->change(&ComputedStyle::background, *color);
}

void SkillRow::showBar(bool on) {
  if (!bar()) return;
  bar()->setVisible(on);
  find("icon").setVisible(on);
  setHeight(on ? kHeightWithBar : kHeightWithoutBar);
}

// The number of the enum is the id in the layout: Skill::Axe gives "skillId3".
std::string rowIdOf(Skill skill) { return fmt::format("skillId{}", static_cast<int>(skill)); }

}  // namespace qn::game_skills

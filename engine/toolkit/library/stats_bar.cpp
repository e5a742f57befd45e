/*
 * Shows a value out of a total as a picture of matching length, with text and grade marks beside
 * it. Setters store their part of the state and then call update(), which sizes and chooses the
 * picture and writes the text, or updateGrade(), which colours the frame and places the marks.
 * Both work from the stored state alone and return early while the child widgets or settings they
 * need are absent. A change of geometry runs both, since all lengths come from the bar's size.
 */
#include "engine/toolkit/library/stats_bar.h"

#include <algorithm>

namespace qn {

namespace {

/// A picture of health for each state, down to these per cent.
constexpr std::pair<double, const char*> kHealthLevels[] = {
    {100, "_100"}, {95, "_95"}, {60, "_60"}, {30, "_30"}, {10, "_10"}};
// Only these kinds choose a picture by name; for another kind the bar keeps the image it has and
// only its length changes.
constexpr const char* kKinds[] = {"health", "mana", "manashield", "experience", "skill"};

struct Mark {
  int parts;
  const char* id;
  double place;  // from its own end of the bar
  bool isFromEnd;
};
constexpr Mark kMarks[] = {{3, "grade_left_1", 0.33, false},
                           {3, "grade_right_1", 0.33, true},
                           {4, "grade_left_1", 0.25, false},
                           {4, "grade_left_2", 0.5, false},
                           {4, "grade_right_1", 0.25, true}};
constexpr int kMarkOffset = 3;

// Scripts see none for an empty string; the setters below turn none back into an empty string.
Value unlessEmpty(const std::string& text) { return text.empty() ? Value() : Value(text); }

}  // namespace

Class& StatsBar::type() {
  using Text = std::optional<std::string>;
  static Class c = [] {
    Class c = Class::of<StatsBar>("UIStatsBar", Widget::type())
                  .operation("setValue",
                             [](StatsBar& bar, std::optional<double> value, std::optional<double> total) {
                               // With either number absent the call changes nothing.
                               if (value && total) bar.setValue(*value, *total);
                             })
                  .property("currentValue", [](StatsBar& bar) { return bar.total_ ? Value(bar.value_) : Value(); })
                  .property("currentTotal", [](StatsBar& bar) { return bar.total_ ? Value(bar.total_) : Value(); })
                  .property(
                      "manaShieldText", [](StatsBar& bar) { return unlessEmpty(bar.ownText_); },
                      [](StatsBar& bar, Text text) { bar.setOwnText(text.value_or("")); })
                  .operation("reloadBorder", &StatsBar::updateGrade)
                  .signal(&StatsBar::textUpdated);
    // Styles and scripts each have their own name for these.
    auto add = [&c](const char* inStyles, const char* inScripts, Invoker get, Invoker set) {
      // Both names need the same getter and setter, so these are passed on without being moved.
      std::move(c).property(inStyles, get, set).property(inScripts, get, set);
    };
    add(
        "statsbarType", "statsType", [](StatsBar& bar) { return unlessEmpty(bar.kind_); },
        [](StatsBar& bar, Text kind) { bar.setKind(kind.value_or("")); });
    add(
        "statsbarSize", "statsSize", [](StatsBar& bar) { return unlessEmpty(bar.size_); },
        [](StatsBar& bar, Text name) { bar.setBarSize(name.value_or("")); });
    add(
        "statsbarOrientation", "statsOrientation", [](StatsBar& bar) { return unlessEmpty(bar.orientation_); },
        [](StatsBar& bar, Text name) { bar.replace(bar.orientation_, name.value_or("")); });
    add(
        "statsbarText", "showText", [](StatsBar& bar) { return bar.isTextShown_; }, &StatsBar::setTextShown);
    // The grade and its colour are set together by setGrade(), so each of these two properties
    // hands over the stored value of the other.
    add(
        "statsbarGrade", "statsGrade", [](StatsBar& bar) { return bar.gradeParts_; },
        [](StatsBar& bar, std::optional<int> parts) { bar.setGrade(parts.value_or(0), bar.gradeColor_); });
    add(
        "statsbarGradecolor", "statsGradeColor", [](StatsBar& bar) { return bar.gradeColor_; },
        [](StatsBar& bar, std::optional<Color> color) { bar.setGrade(bar.gradeParts_, color); });
    return c;
  }();
  return c;
}

void StatsBar::replace(std::string& what, std::string with) {
  if (what == with) return;
  what = std::move(with);
  update();
}

void StatsBar::setTextShown(bool on) {
  isTextShown_ = on;
  update();
}

void StatsBar::setGrade(int parts, std::optional<Color> color) {
  gradeParts_ = parts;
  gradeColor_ = color;
  updateGrade();
}

void StatsBar::setValue(double value, double total) {
  // The upper bound is raised to at least 0 because std::clamp needs its bounds in order. A value
  // of 120 out of 100 becomes 100.
  value = std::clamp(value, 0.0, std::max(total, 0.0));
  // A total of 0 keeps the last value and total, and so also the picture.
  if (total == 0 || (value == value_ && total == total_)) return;
  value_ = value;
  total_ = total;
  update();
}

const char* StatsBar::healthLevel(double percent) {
  // The levels fall, so the first one reached is the nearest below: 97 gives "_95", and 5 reaches
  // none of them.
  for (auto [least, level] : kHealthLevels)
    if (percent >= least) return level;
  return "_4";  // also for what is no number
}

void StatsBar::update() {
  Widget *bar = childById("bar"), *text = childById("text");
  // A total above 0 is also what the divisions below rely on.
  if (!bar || total_ <= 0 || kind_.empty() || size_.empty() || orientation_.empty()) return;
  // For 102 pixels the inner length is 100, so 30 of 120 fills 25. A widget narrower than its
  // border would give a negative length, hence the lower limit of 0.
  const int filled = std::max(static_cast<int>(length() * value_ / total_), 0);
  isVertical() ? bar->setHeight(filled) : bar->setWidth(filled);

  if (std::ranges::find(kKinds, kind_) != std::end(kKinds)) {
    std::string picture = "/images/bars/" + orientation_ + "_" + kind_ + "_progressbar_" + size_;
    if (kind_ == "health") picture += healthLevel(value_ * 100 / total_);
    // Loading asks the disk, also for a picture that is known.
    if (picture != picture_ || !bar->looks().image) bar->change(&ComputedStyle::image, Image::load(picture));
    // The path alone does not prevent another try: while the bar has no image, each update loads
    // again.
    picture_ = std::move(picture);
  }

  if (!text) return;
  text->setVisible(isTextShown_);
  if (!isTextShown_) return;
  text->setText(ownText_.empty() ? numberText(value_) + "/" + numberText(total_) : ownText_);
  // Raised at each update that writes the text, even when it is the same. A handler may call
  // setOwnText() here: the call leads back into update(), but a repeated equal text ends in
  // replace().
  textUpdated(*this);
}

void StatsBar::updateGrade() {
  const Ref<Widget> grade =
      orientation_.empty() ? nullptr : childById(isVertical() ? "verticalGrade" : "horizontalGrade");
  if (!grade) return;
  grade->setVisible(gradeColor_.has_value());
  if (!gradeColor_) return;
  for (const Ref<Widget>& piece : grade->children()) {
    // This pass shows the frame and hides every mark, so that marks of an earlier grade do not
    // remain; the loop below brings back those that belong to this one.
    if (!piece->id().starts_with("grade_")) continue;
    const bool isFrame = piece->id().starts_with("grade_border_");
    piece->setVisible(isFrame);
    if (isFrame) piece->change(&ComputedStyle::background, *gradeColor_);
  }
  for (const Mark& mark : kMarks) {
    // Null for marks of another grade and for pieces that the layout does not have.
    Widget* piece = mark.parts == gradeParts_ ? grade->childById(mark.id) : nullptr;
    if (!piece) continue;
    // One side of a copy is changed and the whole written back, which keeps the other three
    // margins.
    Borders margin = piece->margin();
    int& side =
        isVertical() ? (mark.isFromEnd ? margin.bottom : margin.top) : (mark.isFromEnd ? margin.right : margin.left);
    // With an inner length of 200, a mark at 0.25 gets a margin of 50 - 3 = 47.
    side = static_cast<int>(length() * mark.place) - kMarkOffset;
    piece->setMargin(margin);
    piece->show();
  }
}

void StatsBar::onGeometryChange(const Rect&, const Rect&) {
  update();
  updateGrade();
}

}  // namespace qn

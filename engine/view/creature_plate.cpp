/*
 * Builds the quads for what floats over a creature and keeps them until something of it changes.
 * quads() takes a snapshot of everything that decides the look, compares it with the last one and
 * calls draw() only when they differ. draw() stacks bars upwards from y = 0, hangs the marks
 * beside them, writes name and text on top, scales the whole and records where the bars end and
 * the texts begin. left() answers from that same snapshot, so it has to be asked after quads().
 */
#include "engine/view/creature_plate.h"

#include <cmath>

#include "engine/game/session.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/shaders.h"
#include "engine/view/creature_icons.h"
#include "engine/view/creature_marks.h"
#include "engine/view/map_options.h"
#include "engine/view/outlined_text.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

constexpr int kBarWidth = 29, kBarHeight = 4;
constexpr int kBlink = 500;  // milliseconds
constexpr Color kMana{64, 96, 224}, kHarmony{255, 214, 120}, kNpcName{102, 204, 255}, kBlack{0, 0, 0};

// A colour holds for percentages strictly above its threshold. The table runs downwards and the
// first match wins, so new steps must keep that order. The last threshold, -1, catches 0, so a
// search always finds a step.
struct Step {
  int above;
  Color color;
};
constexpr Step kHealthSteps[] = {{92, {0, 188, 0}},  {60, {80, 161, 80}}, {30, {161, 161, 0}},
                                 {8, {191, 10, 10}}, {3, {145, 15, 15}},  {-1, {133, 12, 12}}};

// The bar spans x from -15 to 14, with a border of one unit around 27 units of filling. 50 percent
// fills 27 * 50 / 100 = 13 of them; 1 percent would round down to 0 and gets 1. Values over 100
// count as 100.
void bar(Painter& painter, int top, int percent, Color color) {
  const int left = -kBarWidth / 2 - 1, inner = kBarWidth - 2;
  painter.fill({left, top, kBarWidth, kBarHeight}, kBlack);
  // What is nearly dead is not drawn as dead.
  const int filled = percent > 0 ? std::max(inner * std::min(percent, 100) / 100, 1) : 0;
  painter.fill({left + 1, top + 1, filled, kBarHeight - 2}, color);
}

// The bounds start out as the origin and only grow to the left, right and top. Their lower edge is
// y = 0, whatever hangs below it.
CreaturePlate::Part partOf(std::span<const Vertex> quads, std::size_t begin, std::size_t end) {
  float left = 0, right = 0, top = 0;
  for (const Vertex& vertex : quads.subspan(begin, end - begin)) {
    left = std::min(left, vertex.x), right = std::max(right, vertex.x);
    top = std::min(top, vertex.y);
  }
  const Point corner{static_cast<int>(std::floor(left)), static_cast<int>(std::floor(top))};
  return {end, {corner.x, corner.y, static_cast<int>(std::ceil(right)) - corner.x, -corner.y}};
}

}  // namespace

// Exactly 92 is not above 92 and falls to the step of 60. Negative values count as 0 and get the
// last colour.
Color healthColor(int percent) {
  return std::ranges::find_if(kHealthSteps, [&](const Step& step) { return std::max(percent, 0) > step.above; })->color;
}

Color nameColor(int healthPercent) {
  constexpr int kDarkest = 80;  // the dark reds would drown in their outline, the greens in the grass
  const Color color = healthColor(healthPercent);
  const int strongest = std::max({color.r, color.g, color.b});
  // Stretches each part into 80 to 255, the strongest reaching 255. {133, 12, 12} becomes {255,
  // 95, 95}, since 80 + 12 * 175 / 133 = 95. No step is black, so the divisor is never 0.
  const auto lift = [&](int part) { return static_cast<std::uint8_t>(kDarkest + part * (255 - kDarkest) / strongest); };
  return {lift(color.r), lift(color.g), lift(color.b)};
}

// Whatever draw() reads about the creature must be put in here. A change that is missing from the
// content would not be noticed and the old quads would stay.
CreaturePlate::Content CreaturePlate::contentOf(const Creature& creature, const PlateParts& parts, std::int64_t now) {
  Content content{.parts = parts, .scale = MapOptions::the().creatureScale, .name = creature.name()};
  content.health = creature.healthPercent();
  content.isNpc = creature.isNpc();
  content.isNameBlue = content.isNpc && content.health == 100 && session().hasFeature(Feature::GameBlueNpcNameColor);
  if (content.isNpc && session().hasFeature(Feature::GameHideNpcNames)) content.name.clear();
  content.skull = creature.skull();
  content.shield = creature.shield();
  content.emblem = creature.emblem();
  content.type = creature.creatureType();
  content.npcIcon = creature.npcIcon();
  content.icons = creature.icons();
  content.isBlinking = qn::isBlinking(content.shield);
  // The half periods are counted from the clock's zero, not from when the shield appeared, so
  // blinking shields change together: at 1200 it is seen, at 1700 hidden.
  content.isShieldSeen = !content.isBlinking || now / kBlink % 2 == 0;
  if (creature.isLocalPlayer()) {
    const auto& values = static_cast<const LocalPlayer&>(creature).values();
    // Without a maximum, as for other creatures, mana stays -1 and draw() leaves the bar out.
    if (values.mana.maximum > 0) content.mana = creature.manaPercent();
    content.harmony = values.harmony;
  }
  if (const CreatureMarks* marks = CreatureMarks::find(creature)) {
    content.text = marks->text;
    content.shader = marks->nameShader;
  }
  return content;
}

const Quads& CreaturePlate::quads(const Creature& creature, const PlateParts& parts, std::int64_t now) {
  Content content = contentOf(creature, parts, now);
  // Before the first drawing content_ only holds defaults, so being equal to it would not mean
  // that quads exist.
  if (!isDrawn_ || content != content_) {
    content_ = std::move(content);
    draw();
    isDrawn_ = true;
  }
  return quads_;
}

std::int64_t CreaturePlate::left(std::int64_t now) const {
  if (Shaders::the().isMoving(content_.shader)) return Shaders::kPeriod;
  // At 1200 a blinking shield has 500 - 200 = 300 milliseconds left.
  return content_.isBlinking ? kBlink - now % kBlink : CurrentPhase::kForever;
}

void CreaturePlate::draw() {
  quads_.clear();
  Painter painter(quads_);
  const Color color = content_.isNameBlue ? kNpcName : nameColor(content_.health);
  int top = 0;  // of what was drawn last, upwards
  if (content_.parts.harmony && content_.harmony > 0) {
    top -= 5;
    for (int i = 0; i < std::min(content_.harmony, 5); ++i) {
      // Five squares at most, from -14 in steps of 6; the last ends at 14, level with the bars'
      // right edge.
      painter.fill({-14 + i * 6, top, 4, 4}, kBlack);
      painter.fill({-13 + i * 6, top + 1, 2, 2}, kHarmony);
    }
  }
  // The argument itself moves top up by the bar and a gap of one, so a bar that is left out leaves
  // no hole.
  if (content_.parts.mana && content_.mana >= 0) bar(painter, top -= kBarHeight + 1, content_.mana, kMana);
  if (content_.parts.health && !content_.isNpc)
    bar(painter, top -= kBarHeight + 1, content_.health, healthColor(content_.health));
  // Marks stand in a column at the figure's right shoulder, beside the bars and never over the name.
  Point at{kBarWidth / 2 + 3, top};
  const auto icon = [&](std::string_view path, const Rect& part = {}) {
    // A mark without a picture takes no room in the column; the next one moves up.
    const Ref<Image> image = path.empty() ? nullptr : Image::load(path);
    if (!image) return;
    const Size size = part.isEmpty() ? image->size() : part.size();
    painter.image(*image, {at.x, at.y, size.width, size.height}, part);
    at.y += size.height + 1;
  };
  icon(pictureOf(content_.skull));
  painter.setOpacity(content_.isShieldSeen ? 1 : 0);  // while it blinks, the others stay where they are
  icon(pictureOf(content_.shield));
  painter.setOpacity(1);
  icon(pictureOf(content_.emblem));
  icon(pictureOf(content_.type));
  icon(pictureOf(content_.npcIcon));
  for (const CreatureMark& mark : content_.icons) {
    if (mark.icon == 0) continue;
    // icon() moves at.y on, but the count belongs beside the picture just drawn.
    const int y = at.y;
    icon(iconStrip(mark.category), {(mark.icon - 1) * kStripIcon, 0, kStripIcon, kStripIcon});
    if (mark.count > 0)
      outlinedText(painter, TextLayout(std::to_string(mark.count), Font::named("small-9px")),
                   {at.x + kStripIcon + 2, y - 1}, {});
  }
  const std::size_t barsEnd = quads_.size();

  if (content_.parts.name && !content_.name.empty()) {
    const TextLayout name(content_.name, Font::named("bold"));
    top -= name.size().height;
    painter.setShader(content_.shader);
    outlinedText(painter, name, {-name.size().width / 2, top}, color);
    painter.setShader({});
  }
  if (!content_.text.empty()) {
    TextLayout text(content_.text, Font::named("bold"));
    text.alignLines(0.5);
    outlinedText(painter, text, {-text.size().width / 2, top - text.size().height}, {});
  }
  // Enlarging comes before partOf(), so that the bounds fit the quads as they are finally drawn.
  enlarge(quads_, {0, 0}, content_.scale);
  bars_ = partOf(quads_, 0, barsEnd);
  texts_ = partOf(quads_, barsEnd, quads_.size());
}

}  // namespace qn

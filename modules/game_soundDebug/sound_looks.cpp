/*
 * Holds the colours, short texts and rounding rules that the window's views share, and the widget
 * pool they draw with. The skins are built at first use and kept, so callers may hold references
 * to them. Views use the helpers to turn an age into a fade, a share into a percentage or a
 * height, and a path into a short title.
 */
#include "modules/game_soundDebug/sound_looks.h"

#include <cmath>

namespace qn::game_soundDebug {

namespace {

MeterSkin meter(const char* caption, const char* label, const char* tooltip, const char* color, const char* accent,
                std::uint8_t softAlpha = 0x24) {
  const Color full = Color::parse(color);
  return {caption, label, tooltip, full, {full.r, full.g, full.b, softAlpha}, Color::parse(accent)};
}

constexpr std::pair<std::string_view, const char*> kBadges[] = {
    {"item-ambient", "AMB"}, {"protocol-main", "OPC"}, {"protocol-secondary", "SEC"},
    {"music", "MUS"},        {"ambient", "ENV"},       {"ui", "UI"},
    {"direct", "DIR"}};

}  // namespace

// The order is a contract: entry 0 is the master, and entry n + 1 belongs to SoundKind n. A new
// kind needs its row in the same place.
const std::array<MeterSkin, kMeters>& meterSkins() {
  static const std::array<MeterSkin, kMeters> skins{
      meter("M", "Master", "Master", "#f3d67c", "#fff4c6", 0x2a),
      meter("MU", "Music", "Music", "#7fc3ff", "#dff2ff"),
      meter("AM", "Ambient", "Ambient", "#79d7b7", "#ddfff2"),
      meter("FX", "Effect", "Effect", "#ff8e6e", "#ffe4da"),
      meter("SP", "Spells", "Spells", "#e48cff", "#f8ddff"),
      meter("IT", "Item", "Item", "#f5c86a", "#fff1d3"),
      meter("EV", "Event", "Event", "#7ee7ff", "#ddfaff"),
      meter("OW", "Own", "OwnBattles", "#ff6a8d", "#ffdbe4"),
      meter("OT", "Others", "OthersPlayers", "#5fb0ff", "#ddeeff"),
      meter("CR", "Creature", "Creature", "#9fe278", "#ebffdd"),
      meter("UI", "UI", "SoundUI", "#f1e189", "#fff8d2"),
      meter("BT", "Bot", "Bot", "#d1a6ff", "#f3e4ff"),
      meter("S2", "Secondary", "secundaryChannel", "#ffb26b", "#ffeedb"),
  };
  return skins;
}

const MeterSkin& skinOf(SoundKind channel) {
  const std::size_t index = static_cast<std::size_t>(channel) + 1;
  // A kind outside the table gets the master's skin.
  return meterSkins()[index < kMeters ? index : 0];
}

const EventSkin& skinOf(const SoundSnapshot::Burst& event) {
  const auto c = Color::parse;
  static const EventSkin main{c("#67dfff"), c("#67dfff24"), c("#effcff"), c("#04131d"), "OPC", "O"},
      secondary{c("#ffb26b"), c("#ffb26b24"), c("#fff4e7"), c("#1d0c00"), "SEC", "S"};
  return event.secondary ? secondary : main;
}

double fadeOf(const SoundSnapshot::Burst& event) {
  // A burst older than kBurstMillis stays at 0 instead of going negative.
  return 1 - std::clamp(static_cast<double>(event.ageMs) / SoundSnapshot::kBurstMillis, 0.0, 1.0);
}

const char* badgeOf(std::string_view sourceKind) {
  for (const auto& [kind, badge] : kBadges)
    if (kind == sourceKind) return badge;
  return "SRC";
}

std::string basename(std::string_view path) {
  if (path.empty()) return "-";
  const std::string plain = replaceAll(path, "\\", "/");
  // A path that ends in a slash is kept whole, as cutting it would leave nothing. Without a slash
  // rfind() gives npos, and npos + 1 wraps to 0, so the whole name remains.
  return plain.ends_with('/') ? plain : plain.substr(plain.rfind('/') + 1);
}

std::string soundLabel(const std::string& file, int effectId) {
  return file.empty() ? fmt::format("effect_{}", effectId) : basename(file);
}

// The limit includes the tilde and counts bytes: "abcdef" with 4 becomes "abc~". A limit below 2
// acts as 2.
std::string trimText(std::string_view text, std::size_t limit) {
  return text.size() <= limit ? std::string(text)
                              : std::string(text.substr(0, std::max<std::size_t>(limit, 2) - 1)) + "~";
}

int roundPercent(double share) { return computeLevelHeight(100, share); }

int computeLevelHeight(int bodyHeight, double value, int minimum) {
  const int height = static_cast<int>(std::floor(bodyHeight * std::clamp(value, 0.0, 1.0) + 0.5));
  // With a body of 40, 0.01 rounds to 0 and a minimum of 1 lifts it to 1. The outer bound keeps
  // the minimum from exceeding the body.
  return std::min(std::max(height, value > 0 ? minimum : 0), std::max(bodyHeight, 0));
}

void setBorder(Widget& widget, Color color) {
  for (Color ComputedStyle::*side : {&ComputedStyle::borderTop, &ComputedStyle::borderRight,
                                     &ComputedStyle::borderBottom, &ComputedStyle::borderLeft})
    widget.change(side, color);
}

void Pool::fill(const char* style, Widget& parent, std::size_t count) {
  widgets_.clear();
  while (widgets_.size() < count) widgets_.push_back(Widget::createNeeded(style, &parent));
}

// A count above the size just shows them all, which is why show() can pass on the full number of
// items.
void Pool::showFirst(std::size_t count) const {
  for (std::size_t i = 0; i < size(); ++i) widgets_[i]->setVisible(i < count);
}

}  // namespace qn::game_soundDebug

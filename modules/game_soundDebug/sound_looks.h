#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_sounds/sound_snapshot.h"

// The colours, texts and measures that all parts of the window share.
namespace qn::game_soundDebug {

/// A channel's colour is the same everywhere in the window.
struct MeterSkin {
  const char *caption, *label, *tooltip;
  Color color, soft, accent;
};
constexpr std::size_t kMeters = kSoundKinds + 1;
/// The master's, then the channels' in their order.
const std::array<MeterSkin, kMeters>& meterSkins();
const MeterSkin& skinOf(SoundKind channel);

struct EventSkin {
  Color border, fill, core, text;
  const char *badge, *tag;
};
const EventSkin& skinOf(const SoundSnapshot::Burst& event);
/// 1 for a new one, 0 at its end.
double fadeOf(const SoundSnapshot::Burst& event);
const char* badgeOf(std::string_view sourceKind);

/// "-" for an empty path.
std::string basename(std::string_view path);
/// The file's name, or "effect_7" without a file.
std::string soundLabel(const std::string& file, int effectId);
/// A longer one ends in "~".
std::string trimText(std::string_view text, std::size_t limit);
int roundPercent(double share);
/// Any value above 0 is at least so high.
int computeLevelHeight(int bodyHeight, double value, int minimum = 0);

void setBorder(Widget& widget, Color color);
inline void setBackground(Widget& widget, Color color) { widget.change(&ComputedStyle::background, color); }
inline void setOpacity(Widget& widget, double opacity) { widget.change(&ComputedStyle::opacity, opacity); }

/// Widgets that are made once, and then only shown and hidden.
class Pool {
 public:
  void fill(const char* style, Widget& parent, std::size_t count);
  Widget& operator[](std::size_t index) const { return *widgets_.at(index); }
  std::size_t size() const { return widgets_.size(); }
  /// So many are shown, the rest hidden.
  void showFirst(std::size_t count) const;
  /// Gives one to each item, as far as they go.
  template <class Items, class Fill>
  void show(const Items& items, Fill fill) const {
    for (std::size_t i = 0; i < std::min(items.size(), size()); ++i) fill((*this)[i], items[i]);
    showFirst(items.size());
  }

 private:
  std::vector<Ref<Widget>> widgets_;
};

}  // namespace qn::game_soundDebug

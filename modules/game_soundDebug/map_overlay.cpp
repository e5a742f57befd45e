/*
 * Draws a ring on the map for recent positional sounds. showOn() builds the overlay and its fixed
 * pool of markers when first given a map; later calls show, raise or hide it. update() needs a
 * shown overlay, and fills markers front to back before hiding the unused rest.
 */
#include "modules/game_soundDebug/map_overlay.h"

namespace qn::game_soundDebug {

namespace {
constexpr std::size_t kMaxMapMarkers = 12;
}

MapOverlay::~MapOverlay() {
  if (const Ref<Widget> widget = widget_.get()) widget->destroy();
}

void MapOverlay::showOn(MapView* map) {
  if (map && !widget_) {
    widget_ = Widget::createNeeded("SoundDebugOverlay", map);
    markers_.fill("SoundDebugMarker", *widget_.get(), kMaxMapMarkers);
    map_ = map;
  }
  if (!widget_) return;
  widget_->setVisible(map);
  map ? widget_->raise() : markers_.showFirst(0);
}

void MapOverlay::update(const std::vector<SoundSnapshot::Burst>& events) {
  if (!isShown()) return;
  std::size_t used = 0;
  for (const SoundSnapshot::Burst& event : events) {
    const auto tile = event.position.isOnMap() ? map_->tileRect(event.position) : std::nullopt;
    // A skipped event uses up no marker, so the used ones stay contiguous for showFirst().
    if (!tile || tile->isEmpty() || used == markers_.size()) continue;
    const EventSkin& skin = skinOf(event);
    const double fade = fadeOf(event);
    // At width 32 and gain 0.5 a fresh ring measures 45, and grows to 63 as it fades.
    const int size = std::max(18, static_cast<int>(tile->width + 8 + (1 - fade) * 18 + event.gain * 10));
    Widget& marker = markers_[used++];
    marker.setRect({tile->center().x - size / 2, tile->center().y - size / 2, size, size});
    setOpacity(marker, 0.25 + 0.75 * fade);
    setBorder(marker.find("ring"), skin.border);
    setBackground(marker.find("ring"), skin.fill);
    setBackground(marker.find("core"), skin.core);
    marker.find("tag").setText(skin.tag);
    marker.find("tag").change(&ComputedStyle::color, skin.text);
  }
  markers_.showFirst(used);
}

}  // namespace qn::game_soundDebug

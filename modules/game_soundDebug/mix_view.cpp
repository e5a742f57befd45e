/*
 * Turns a sound snapshot into the window's meters, lists and summary texts. The constructor looks
 * up the labels and creates the pooled rows, so later updates only rewrite, show or hide widgets.
 * update() passes the snapshot to one method for each section; the lists are stateless, while the
 * meters keep smoothed levels from one update to the next. The speed of the meters thus depends on
 * how often update() runs, and clear() drops those levels. Texts that name a lead, nearest or
 * latest entry take the first of its list, so they rely on the snapshot's order.
 */
#include "modules/game_soundDebug/mix_view.h"

#include <cmath>

#include "engine/view/item_view.h"

namespace qn::game_soundDebug {

namespace {

constexpr std::size_t kMaxSourceRows = 18, kMaxItemCards = 3, kMaxEventRows = 12;
constexpr Color kLitMeter{0x11, 0x18, 0x21}, kDarkMeter{0x0a, 0x0f, 0x15};

double secondsOf(const SoundSnapshot::Burst& event) { return static_cast<double>(event.ageMs) / 1000; }

}  // namespace

MixView::MixView(Widget& window)
    : header_(&window.find("headerLabel")),
      mixSummary_(&window.find("mixSummaryLabel")),
      sourceSummary_(&window.find("sourceSummaryLabel")),
      itemSummary_(&window.find("itemSummaryLabel")),
      eventSummary_(&window.find("eventSummaryLabel")) {
  meters_.fill("SoundDebugMeter", window.find("metersPanel"), kMeters);
  sources_.fill("SoundDebugSourceRow", window.find("sourceList"), kMaxSourceRows);
  items_.fill("SoundDebugItemCard", window.find("itemsPanel"), kMaxItemCards);
  events_.fill("SoundDebugEventRow", window.find("eventList"), kMaxEventRows);
  // Captions, tooltips and part colours are set here once, as updateMeter() does not touch them;
  // the text in meta is replaced by the first reading that is drawn.
  for (std::size_t i = 0; i < kMeters; ++i) {
    const MeterSkin& skin = meterSkins()[i];
    Widget& meter = meters_[i];
    meter.setTooltip(skin.tooltip);  // its parts let the mouse through to it
    meter.find("caption").setText(skin.caption);
    meter.find("caption").change(&ComputedStyle::color, skin.color);
    meter.find("meta").setText(skin.label);
    setBackground(meter.find("fill"), skin.color);
    setBackground(meter.find("baseline"), skin.soft);
    setBackground(meter.find("peak"), skin.accent);
  }
}

void MixView::clear() {
  // The next reading then rises from zero instead of gliding on from the old levels.
  levels_ = {};
  for (const Pool* pool : {&sources_, &items_, &events_}) pool->showFirst(0);
  header_->setText("Sound debug is idle.");
  mixSummary_->setText("Waiting for active sources.");
  sourceSummary_->setText("No sources.");
  itemSummary_->setText("No ambient items active.");
  eventSummary_->setText("No positional sound events yet.");
}

void MixView::update(const SoundSnapshot& snapshot) {
  updateMeters(snapshot);
  updateSources(snapshot.sources);
  updateItems(snapshot.items);
  updateEvents(snapshot.events);
}

void MixView::updateMeters(const SoundSnapshot& snapshot) {
  using Channel = SoundSnapshot::Channel;
  // Of equally active channels the first listed wins, as max_element returns the first maximum.
  const auto loudest = std::ranges::max_element(snapshot.channels, {}, &Channel::activity);
  const bool isSilent = loudest == snapshot.channels.end() || loudest->activity <= 0 || loudest->name.empty();
  header_->setText(
      fmt::format("master {}% | live {}% | {} active | hot {} | lead {}", snapshot.masterVolume,
                  roundPercent(snapshot.masterActivity), snapshot.totalSources, isSilent ? "silent" : loudest->name,
                  snapshot.sources.empty() ? "silence" : trimText(basename(snapshot.sources[0].name), 20)));
  mixSummary_->setText(fmt::format("Audio engine {} | {} recent positional bursts | {} ambient anchors",
                                   snapshot.audioEnabled ? "online" : "muted", snapshot.events.size(),
                                   snapshot.items.size()));
  // Meter 0 is the master; its volume comes as a percentage, so 80 becomes a baseline of 0.8.
  updateMeter(0, {snapshot.masterActivity, snapshot.masterVolume / 100.0, snapshot.audioEnabled,
                  fmt::format("{}%", snapshot.masterVolume), fmt::format("{} src", snapshot.totalSources)});
  for (std::size_t i = 0; i < kSoundKinds; ++i) {
    // The search goes by id, so the snapshot may list channels in any order or leave some out. A
    // missing one is drawn from a default Channel.
    const auto listed = std::ranges::find(snapshot.channels, static_cast<SoundKind>(i), &Channel::id);
    const Channel channel = listed == snapshot.channels.end() ? Channel() : *listed;
    const bool isEnabled = channel.enabled && snapshot.audioEnabled;
    updateMeter(i + 1, {channel.activity, channel.gain, isEnabled,
                        isEnabled ? fmt::format("{}%", roundPercent(channel.gain)) : "OFF",
                        channel.activeSources > 0 ? fmt::format("{} src", channel.activeSources) : "--"});
  }
}

void MixView::updateMeter(std::size_t index, const Reading& reading) {
  Widget& meter = meters_[index];
  const int height = meter.find("meterBody").height();
  // Without a laid-out body there is nothing to scale by. Returning here also leaves the smoothed
  // levels untouched.
  if (height <= 0) return;
  Levels& levels = levels_[index];
  // Covers 35% of the remaining distance at each update: from 0 towards 1 it reaches 0.35, then
  // 0.35 + 0.65 * 0.35 = 0.5775.
  levels.value = std::lerp(levels.value, std::clamp(reading.activity, 0.0, 1.0), 0.35);
  // The peak jumps up at once but falls by 0.05 per update at most, and never below the current
  // activity. It is not clamped here; computeLevelHeight() does that when it is drawn.
  levels.peak = std::max(reading.activity, levels.peak - 0.05);
  levels.base = std::lerp(levels.base, std::clamp(reading.gain, 0.0, 1.0), 0.2);

  Widget &baseline = meter.find("baseline"), &fill = meter.find("fill"), &peak = meter.find("peak");
  const int marker = std::max(peak.height(), 1);
  baseline.setHeight(computeLevelHeight(height, levels.base));
  fill.setHeight(computeLevelHeight(height, levels.value, 1));
  // The margin lifts the marker so that its top edge meets the level: in a body of 100, a peak of
  // 0.95 and a marker 2 high give 95 - 2 = 93. Near zero the margin stops at 0.
  peak.setMargin(&Borders::bottom, std::max(computeLevelHeight(height, levels.peak) - marker, 0));
  setOpacity(fill, reading.isEnabled ? 1 : 0.18);
  setOpacity(baseline, reading.isEnabled ? 0.55 : 0.15);
  setOpacity(peak, reading.isEnabled ? 1 : 0.2);
  setBackground(meter, reading.isEnabled ? kLitMeter : kDarkMeter);
  meter.find("footer").setText(reading.footer);
  meter.find("meta").setText(reading.meta);
}

void MixView::updateSources(const std::vector<SoundSnapshot::Source>& sources) {
  // The summary counts all sources, also those beyond the 18 rows: 20 sources read as 18 visible
  // and 2 hidden.
  const std::size_t count = sources.size(), shown = std::min(count, kMaxSourceRows);
  sourceSummary_->setText(count == 0 ? "No active sources in the mixer."
                                     : fmt::format("{} visible of {} active{}", shown, count,
                                                   count > shown ? fmt::format(" (+{} hidden)", count - shown) : ""));
  sources_.show(sources, [](Widget& row, const SoundSnapshot::Source& source) {
    const Color color = skinOf(source.channelId).color;
    setBackground(row.find("badge"), color);
    row.find("badgeText").setText(badgeOf(source.kind));
    row.find("title").setText(trimText(basename(source.name), 28));
    row.find("meta").setText(fmt::format("{}  g:{}%  pan:{:+.2f}{}{}", source.channelName, roundPercent(source.gain),
                                         source.position.x, source.looping ? "  loop" : "",
                                         source.streaming ? "  stream" : ""));
    Widget& fill = row.find("levelFill");
    setBackground(fill, color);
    if (const int height = row.find("levelTrack").height(); height > 0)
      fill.setHeight(computeLevelHeight(height, source.gain, 1));
  });
}

void MixView::updateItems(const std::vector<SoundSnapshot::Anchor>& items) {
  // No search is made for the nearest anchor: the first one is named, so the list must come sorted
  // by distance.
  itemSummary_->setText(items.empty() ? "No ambient items active."
                                      : fmt::format("{} live anchors | nearest {} @ {:.1f}", items.size(),
                                                    trimText(basename(items[0].fileName), 12), items[0].distance));
  items_.show(items, [](Widget& card, const SoundSnapshot::Anchor& item) {
    auto& view = card.find<ItemView>("item");
    view.setItemId(item.itemId);
    // An anchor without an item id keeps its card and only hides the picture.
    view.setVisible(item.itemId > 0);
    card.find("title").setText(trimText(soundLabel(item.fileName, item.effectId), 11));
    card.find("meta").setText(fmt::format("x{}  d{:.1f}", item.itemCount, item.distance));
    card.find("effect").setText(fmt::format("fx {}", item.effectId));
  });
}

void MixView::updateEvents(const std::vector<SoundSnapshot::Burst>& events) {
  eventSummary_->setText(events.empty()
                             ? "No positional sound events yet."
                             : fmt::format("{} recent bursts | latest {} age {:.1f}s", events.size(),
                                           trimText(basename(events[0].fileName), 14), secondsOf(events[0])));
  events_.show(events, [](Widget& row, const SoundSnapshot::Burst& event) {
    const EventSkin& skin = skinOf(event);
    // Rows fade from 1 to 0.4, not to 0, so an old burst stays readable; a half-faded one has 0.7.
    setOpacity(row, 0.4 + 0.6 * fadeOf(event));
    setBackground(row.find("badge"), skin.border);
    row.find("badgeText").setText(skin.badge);
    row.find("badgeText").change(&ComputedStyle::color, skin.text);
    row.find("title").setText(trimText(soundLabel(event.fileName, event.soundEffectId), 24));
    row.find("meta").setText(fmt::format("fx:{}  d:{:.1f}  g:{}%  age:{:.1f}s", event.soundEffectId, event.distance,
                                         roundPercent(event.gain), secondsOf(event)));
  });
}

}  // namespace qn::game_soundDebug

/*
 * Keeps what passes over the map in four lists: effects, missiles, rising texts and speeches. The
 * world, the session and direct calls add entries, each with its end by the clock, and every
 * addition fires shown. Time empties the lists through advance(), which also tells the caller how
 * long the picture can stay as it is. Speeches differ from the rest: they hold several lines with
 * ends of their own, and their text is laid out again whenever a line comes or goes.
 */
#include "engine/view/map_effects.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/protocol/step.h"
#include "engine/view/map_options.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

// Milliseconds.
constexpr int kEffectPhase = 100;
constexpr int kRise = 1000;
// A text of 50 bytes stands for 3000 + 50 * 60 = 6000 milliseconds.
constexpr int kReading = 3000, kReadingEach = 60;  // for any text, and more for each letter

constexpr double kMostLinesUp = 8;     // where a rising text starts
constexpr int kSpeechWidth = 260;      // at any scale: there is always so much room
constexpr std::size_t kMostLines = 9;  // of one speaker, with his name

/// What speech of a kind looks like: in which words it is introduced, and its colour.
struct Voice {
  MessageMode mode;
  const char* says;
  Color color;
};
constexpr Color kYellow{255, 255, 0}, kOrange{254, 101, 0}, kBlue{95, 247, 247};
// The first entry also serves every mode that is not listed, so it has to stay first. An empty
// introduction leaves the speaker's name out.
constexpr Voice kVoices[] = {
    {MessageMode::Say, N_("%s says:"), kYellow},   {MessageMode::Whisper, N_("%s whispers:"), kYellow},
    {MessageMode::Yell, N_("%s yells:"), kYellow}, {MessageMode::Spell, N_("%s casts:"), kYellow},
    {MessageMode::MonsterSay, "", kOrange},        {MessageMode::MonsterYell, "", kOrange},
    {MessageMode::BarkLow, "", kOrange},           {MessageMode::BarkLoud, "", kOrange},
    {MessageMode::NpcFrom, N_("%s says:"), kBlue}, {MessageMode::NpcFromStartBlock, N_("%s says:"), kBlue}};

const Voice& voiceOf(MessageMode mode) {
  const auto voice = std::ranges::find(kVoices, mode, &Voice::mode);
  return voice == std::end(kVoices) ? kVoices[0] : *voice;
}

}  // namespace

MapEffects& MapEffects::the() {
  static Ref<MapEffects> passing = new MapEffects;
  return *passing;
}

// The connections feed the lists from the game and empty them when it ends.
MapEffects::MapEffects() {
  connect(this, world().effectShown,
          [this](const Position& at, int id, EffectSource source) { showEffect(at, id, source); });
  connect(this, Session::heard<event::Missle>(), [this](const event::Missle& missile) {
    showMissile(missile.from, missile.to, missile.type, missile.source);
  });
  connect(this, Session::heard<event::AnimatedText>(),
          [this](const event::AnimatedText& text) { showRisingText(text.pos, text.text); });
  connect(this, session().gameEnded, [this] { clear(); });
  // Drawing the map removes the expired ones; while the window is hidden they would pile up.
  connect(this, shown, [this] {
    const std::int64_t now = clockMillis();
    // Only the front, the entry added first, is looked at. Others behind it may end sooner, but
    // once the front is over advance() drops all that have ended, so the list can't grow without
    // bound.
    const auto isOverdue = [now](const auto& all) { return !all.empty() && all.front().end < now; };
    // Every speech kept between calls has a line: showSpeech() adds one at once and advance()
    // drops the emptied speeches. So lines.front() exists here.
    const bool isSpeechOverdue = !speeches_.empty() && speeches_.front().lines.front().second < now;
    if (isOverdue(effects_) || isOverdue(missiles_) || isOverdue(rising_) || isSpeechOverdue) advance(now);
  });
}

void MapEffects::showEffect(const Position& at, int id, EffectSource source) {
  const ThingType* type = ThingTypes::the().thingType(id, ThingCategory::Effect);
  if (!type) return;
  const std::int64_t now = clockMillis();
  // This comes before the new effect is added, or it would be erased as well.
  if (MapOptions::the().isOneEffectASquare)
    std::erase_if(effects_, [&](const Effect& other) { return other.at == at; });
  effects_.push_back({at, static_cast<std::uint16_t>(id), now, now + durationOf(type->frames(), kEffectPhase), source});
  shown();
}

void MapEffects::showMissile(const Position& from, const Position& to, int id, EffectSource source) {
  // A missile needs a way to go: with equal ends it would start and end at the same moment, and
  // the painter divides by the time between.
  if (from.z != to.z || from == to || !ThingTypes::the().thingType(id, ThingCategory::Missile)) return;
  const double way = std::hypot(to.x - from.x, to.y - from.y);
  const std::int64_t now = clockMillis();
  // The time grows with the root of the distance, so far shots fly faster: 4 squares take 240
  // milliseconds, 9 squares 360.
  missiles_.push_back(
      {from, to, static_cast<std::uint16_t>(id), now, now + static_cast<int>(120 * std::sqrt(way)), source});
  shown();
}

void MapEffects::showRisingText(const Position& at, const std::string& text, Color color) {
  const std::int64_t now = clockMillis();
  std::vector<double> others;
  for (const RisingText& other : rising_)
    if (other.at == at) others.push_back(other.lineAt(now));
  // One pass from the lowest up finds the first gap a line high, which works only in sorted order.
  // With others at 0.5 and 1.2, the start moves from 0 to 1.5 and then to 2.2; with a single one
  // at 1.5 it stays 0. All texts rise equally fast, so the gap found now remains.
  std::ranges::sort(others);
  double from = 0;
  for (const double line : others)
    if (line < from + 1 && from < line + 1) from = line + 1;
  // Among very many, some cover each other rather than start far from the square.
  from = std::fmod(from, kMostLinesUp);
  rising_.push_back({at, TextLayout(text, Font::named("bold")), color, now, now + kRise, from});
  shown();
}

void MapEffects::showSpeech(const std::string& speaker, MessageMode mode, const std::string& text, const Position& at,
                            std::optional<Color> color) {
  if (text.empty()) return;
  const Color shownColor = color.value_or(voiceOf(mode).color);
  // Only the same speaker on the same square, in the same mode and colour, continues a speech.
  // After a step, a new one begins.
  auto speech = std::ranges::find_if(speeches_, [&](const Speech& s) {
    return s.at == at && s.speaker == speaker && s.mode == mode && s.color == shownColor;
  });
  if (speech == speeches_.end())
    speeches_.push_back({at, speaker, mode, shownColor});
  else
    std::rotate(speech, speech + 1, speeches_.end());
  // Either branch leaves the wanted speech at the end, a continued one by rotation, which keeps
  // the order of the others.
  Speech& said = speeches_.back();
  said.lines.emplace_back(text, clockMillis() + kReading + kReadingEach * static_cast<int>(text.size()));
  layOut(said);
  // The limit counts laid out lines, with the introduction and wrapped parts. The oldest text goes
  // first, but the newest stays even if it alone is too long.
  while (said.lines.size() > 1 && said.text.lines().size() > kMostLines) {
    said.lines.erase(said.lines.begin());
    layOut(said);
  }
  shown();
}

void MapEffects::layOut(Speech& speech) {
  const Voice& voice = voiceOf(speech.mode);
  std::string text = *voice.says && !speech.speaker.empty() ? tr(voice.says, speech.speaker) : "";
  for (const auto& [line, end] : speech.lines) text += (text.empty() ? "" : "\n") + line;
  // The width shrinks as the scale grows, so that the scaled text needs the same room: 260 at
  // scale 1, 130 at scale 2. Scales below 1 count as 1.
  const double width = kSpeechWidth / std::max(MapOptions::the().speechScale, 1.0);
  speech.text = TextLayout(std::move(text), Font::named("bold"), static_cast<int>(width));
  speech.text.alignLines(0.5);
}

void MapEffects::clearTexts() {
  rising_.clear();
  speeches_.clear();
  shown();
}

void MapEffects::clear() {
  effects_.clear();
  missiles_.clear();
  clearTexts();
}

// Anything that moves makes the result 0. Otherwise it is the time until the next line of speech
// ends, or kForever when there is none.
std::int64_t MapEffects::advance(std::int64_t now) {
  const auto hasEnded = [now](const auto& passing) { return passing.end <= now; };
  std::erase_if(effects_, hasEnded);
  std::erase_if(missiles_, hasEnded);
  std::erase_if(rising_, hasEnded);
  std::int64_t left = CurrentPhase::kForever;
  for (Speech& speech : speeches_) {
    const auto heard = std::erase_if(speech.lines, [now](const auto& line) { return line.second <= now; });
    // Laying out is repeated only for a speech that has lost a line; the others keep their text.
    if (heard > 0) layOut(speech);
    for (const auto& [line, end] : speech.lines) left = std::min(left, end - now);
  }
  std::erase_if(speeches_, [](const Speech& speech) { return speech.lines.empty(); });
  return effects_.empty() && missiles_.empty() && rising_.empty() ? left : 0;
}

}  // namespace qn

#pragma once

#include "engine/game/world.h"
#include "engine/graphics/text_layout.h"

namespace qn {

/// The short-lived things over the map: effects, missiles, rising numbers and speech. All map views show the same.
class MapEffects : public Object {
 public:
  static MapEffects& the();

  struct Effect {
    Position at;
    std::uint16_t id;
    std::int64_t start, end;  // by the clock, here and below
    EffectSource source;
  };
  struct Missile {
    Position from, to;
    std::uint16_t id;
    std::int64_t start, end;
    EffectSource source;
  };
  struct RisingText {
    Position at;
    TextLayout text;
    Color color;
    std::int64_t start, end;
    double from;  // lines above the square: as low as it covers no other
    double lineAt(std::int64_t now) const {
      constexpr double kLines = 3;
      return from + kLines * static_cast<double>(now - start) / static_cast<double>(end - start);
    }
  };
  struct Speech {
    Position at;
    std::string speaker;
    MessageMode mode;
    Color color;
    std::vector<std::pair<std::string, std::int64_t>> lines;  // with their ends
    TextLayout text;
  };

  void showEffect(const Position& at, int id, EffectSource source = EffectSource::Default);
  void showMissile(const Position& from, const Position& to, int id, EffectSource source = EffectSource::Default);
  void showRisingText(const Position& at, const std::string& text, Color color = {255, 214, 120});
  /// Stands over the square as long as it takes to read; more from the same speaker comes below it.
  void showSpeech(const std::string& speaker, MessageMode mode, const std::string& text, const Position& at,
                  std::optional<Color> color = {});
  void clearTexts();
  void clear();

  const std::vector<Effect>& effects() const { return effects_; }
  const std::vector<Missile>& missiles() const { return missiles_; }
  const std::vector<RisingText>& risingTexts() const { return rising_; }
  const std::vector<Speech>& speeches() const { return speeches_; }

  /// Drops what has ended; gives the milliseconds until more ends, 0 while something moves.
  std::int64_t advance(std::int64_t now);

  /// Something new is to be seen.
  Signal<"onShow"> shown;
  /// A creature, or whatever else can have effects, looks different by what was put on it.
  Signal<"onDress", Object&> dressed;

 private:
  MapEffects();
  static void layOut(Speech& speech);

  std::vector<Effect> effects_;
  std::vector<Missile> missiles_;
  std::vector<RisingText> rising_;
  std::vector<Speech> speeches_;  // who spoke last is the last
};

}  // namespace qn

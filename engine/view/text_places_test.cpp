#include "engine/view/text_places.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

constexpr Rect kMap{0, 0, 800, 600};

TEST(TextPlaces, AMessageGoesAboveOrBelowWhatIsInTheWay) {
  constexpr Rect kText{300, 200, 200, 40};
  struct Case {
    const char* what;
    std::vector<Rect> taken;
    std::optional<Rect> place;
  };
  const Case cases[] = {
      {"free", {{0, 240, 800, 100}}, kText},
      {"above two", {{0, 230, 800, 100}, {200, 170, 400, 30}}, Rect{300, 130, 200, 40}},
      {"below a window at the top", {{0, 0, 800, 210}}, Rect{300, 210, 200, 40}},
      {"no room", {{0, 0, 800, 600}}, {}},
  };
  for (const Case& c : cases) EXPECT_EQ(freePlace(kText, c.taken, kMap), c.place) << c.what;
}

TEST(TextPlaces, OlderSpeechStandsAboveNewer) {
  struct Case {
    const char* what;
    std::vector<Rect> texts, places;
  };
  const Case cases[] = {
      {"side by side", {{0, 100, 90, 20}, {100, 100, 90, 20}}, {{0, 100, 90, 20}, {100, 100, 90, 20}}},
      {"one above the other", {{0, 100, 90, 20}, {50, 110, 90, 20}}, {{0, 100, 90, 20}, {50, 80, 90, 20}}},
      {"all come down from the edge", {{0, 0, 90, 20}, {50, 10, 90, 20}}, {{0, 20, 90, 20}, {50, 0, 90, 20}}},
      {"above a message", {{300, 310, 90, 20}}, {{300, 280, 90, 20}}},
  };
  for (const Case& c : cases) {
    std::vector<Rect> texts = c.texts;
    stackTexts(texts, {{300, 300, 200, 40}}, kMap);
    EXPECT_EQ(texts, c.places) << c.what;
  }
}

TEST(TextPlaces, OfVeryManyTheNewestAreRead) {
  std::vector<Rect> texts(100, {300, 10, 90, 20});
  stackTexts(texts, {}, kMap);
  EXPECT_FALSE(texts.front().isEmpty());
  EXPECT_TRUE(texts.back().isEmpty());
  for (const Rect& text : texts) EXPECT_TRUE(text.isEmpty() || text.intersection(kMap) == text);
}

}  // namespace
}  // namespace qn

// The pages of recent deaths and kills.

#include "engine/base/clock.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"

namespace qn::game_cyclopedia {
namespace {

struct Result {
  // The index within the answer serves as the row's key, since two results may carry the same
  // time.
  std::size_t position;
  std::uint32_t time;
  std::string text, status;
};

// Common to both pages. The row layouts name their text differently, so textId says which widget
// takes it: "cause" for deaths, "description" for kills.
void showResults(Widget& page, std::vector<Result> results, const char* textId) {
  // Has to come before the list is filled, because the results are moved away there.
  page.find("noResults").setVisible(results.empty());
  auto& list = page.find<ListView>("List");
  list.setItems(std::move(results), &Result::position, [textId](Widget& row, const Result& result) {
    // A time that cannot be formatted leaves the date blank.
    row.find("date").setText(formatLocalTime(result.time, "%Y-%m-%d, %H:%M:%S").value_or(""));
    row.find(textId).setText(result.text);
    row.setTooltip(result.text);
    // Optional, so that a row layout may do without a status. Deaths pass an empty one.
    if (Widget* status = row.childById("status")) status->setText(result.status);
  });
  if (list.count() > 0) list.select(0);
}

void loadCharacterRecentDeaths(Widget& page, const event::CharacterRecentDeaths& answer) {
  std::vector<Result> results;
  for (const auto& [time, cause] : answer.deaths) results.push_back({results.size(), time, cause, {}});
  showResults(page, std::move(results), "cause");
}

void loadCharacterRecentKills(Widget& page, const event::CharacterRecentKills& answer) {
  std::vector<Result> results;
  for (const auto& [time, description, status] : answer.kills)
    results.push_back({results.size(), time, description, status});
  showResults(page, std::move(results), "description");
}

}  // namespace

void setUpRecentDeaths(Widget& page) { showAnswers(page, loadCharacterRecentDeaths); }
void setUpRecentKills(Widget& page) { showAnswers(page, loadCharacterRecentKills); }

}  // namespace qn::game_cyclopedia

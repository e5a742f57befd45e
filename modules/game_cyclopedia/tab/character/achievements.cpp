// The page of achievements. No server tells which ones a character has earned, so all of them count as locked.

#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "modules/game_cyclopedia/tab/character/achievement_table.h"
#include "modules/game_cyclopedia/tab/character/pages.h"

namespace qn::game_cyclopedia {
namespace {

// The values double as positions in the combo box, which is filled from kOrderNames, so both lists
// must keep the same order.
enum Order { kAlphabetically, kByGrade, kByUnlockDate };
constexpr const char* kOrderNames[] = {N_("Alphabetically"), N_("By Grade"), N_("By Unlock Date")};
constexpr int kStarSize = 11;

std::vector<Achievement> sorted(int order) {
  std::vector<Achievement> all(achievements().begin(), achievements().end());
  // Compares the translated names, so the order follows the language that is shown and not the
  // English table.
  if (order == kAlphabetically) std::ranges::sort(all, {}, [](const Achievement& one) { return tr(one.name); });
  // Highest grade first. The sort is stable, so within a grade the order by id remains: 50 to 60,
  // then 29 to 49, then 1 to 28.
  if (order == kByGrade) std::ranges::stable_sort(all, std::greater(), &Achievement::grade);
  // The order by unlock date has no branch and leaves the table's order by id.
  return all;
}

void fillRow(Widget& row, const Achievement& achievement) {
  row.find("title").setText(tr(achievement.name));
  row.setText(tr(achievement.description));
  row.find("icon").setWidth(achievement.grade * kStarSize);
  // The width and the clip must agree, or the stars would be stretched or cut: grade 3 shows 33
  // pixels of the strip.
  row.find("icon").change(&ComputedStyle::imageClip, {0, 0, achievement.grade * kStarSize, kStarSize});
  const std::string points = achievement.points == 1 ? tr("1 point") : tr("%d points", achievement.points);
  row.find("points").setText(achievement.secret ? tr("secret, %s", points) : points);
}

void listAchievements(Widget& page) {
  const bool isEmpty = page.find("accomplished").isChecked();
  const int order = page.find<ComboBox>("sort").currentIndex();
  page.find("noAchievements").setVisible(isEmpty);
  page.find<ListView>("List").setItems(isEmpty ? std::vector<Achievement>() : sorted(order), &Achievement::id, fillRow,
                                       order);
}

}  // namespace

void setUpAchievements(Widget& page) {
  auto& sort = page.find<ComboBox>("sort");
  for (const char* name : kOrderNames) sort.addOption(tr(name));
  const auto filters = make<RadioGroup>();
  for (const char* id : {"all", "locked", "accomplished"}) filters->addWidget(page.find(id));
  // Chosen before the handlers are connected, so the call at the end does the first filling, with
  // an empty list and its notice.
  filters->selectWidget(&page.find("accomplished"));

  connect(&page, filters->selectionChanged, [&page] { listAchievements(page); });
  connect(&page, sort.optionChanged, [&page, filters] {
    // The accomplished list is empty and has nothing to sort, so a new order switches to the first
    // filter, which shows the entries.
    if (page.find("accomplished").isChecked()) filters->selectWidget(filters->firstWidget());
    listAchievements(page);
  });
  listAchievements(page);
}

}  // namespace qn::game_cyclopedia

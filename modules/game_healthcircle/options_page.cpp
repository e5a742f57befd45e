// The page "HP/MP Circle" among the options.

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "modules/client_options_window/options_window.h"
#include "modules/game_healthcircle/arc_rules.h"
#include "modules/game_healthcircle/health_circles.h"
#include "modules/game_statsbars/stats_bars.h"

namespace qn {

using namespace game_healthcircle;

namespace {

constexpr const char *kSkillBox = "chooseSkillComboBox", *kDimensionBox = "chooseStatsBarDimension",
                     *kPlacementBox = "chooseStatsBarPlacement";

}  // namespace

// Registers the page and leaves its building to the window, which gets build for that. Without the
// options window there is no page, and the methods that look at page_ then do nothing.
void HealthCircles::addOptionsPage() {
  auto* window = loaded<OptionsWindow>();
  if (!window) return;
  const auto build = [this](Widget& parent) {
    const Ref<Widget> page = loadLayout("option_healthcircle", &parent);
    // Set before setUpPage(), because showChoices() and setStatsBarOption() return early while
    // page_ is empty.
    page_ = page.get();
    setUpPage(*page);
    return page;
  };
  window->addPage(this, {.category = N_("Interface"), .title = N_("HP/MP Circle"), .panel = name(), .make = build});
}

// Fills the boxes, shows the present choices and connects the handlers last, so that none of this
// setting up reaches the setters as if the player had chosen.
void HealthCircles::setUpPage(Widget& page) {
  ComboBox &skills = page.find<ComboBox>(kSkillBox), &dimensions = page.find<ComboBox>(kDimensionBox),
           &placements = page.find<ComboBox>(kPlacementBox);
  for (const ArcSkill& skill : arcSkills()) skills.addOption(tr(skill.name), skill.key);
  // The key is the untranslated word in lower case, "compact" for "Compact", so a stored choice
  // does not depend on the language.
  for (const char* text : {N_("Hide"), N_("Compact"), N_("Default"), N_("Large"), N_("Parallel")})
    dimensions.addOption(tr(text), toLower(text));
  for (const char* text : {N_("Top"), N_("Bottom")}) placements.addOption(tr(text), toLower(text));
  setStatsBarOption("compact", "top");  // unless something better is stored
  setStatsBarOption(settings().value("statsbar_dimension").asText(), settings().value("statsbar_placement").asText());
  showChoices();

  // The inner handler captures set by value, as it outlives this call of onTick.
  const auto onTick = [&](const char* id, void (HealthCircles::*set)(bool)) {
    connect(this, page.find(id).checkChanged, [this, set](Widget&, bool on) { (this->*set)(on); });
  };
  onTick("healthCheckBox", &HealthCircles::setHealthCircle);
  onTick("manaCheckBox", &HealthCircles::setManaCircle);
  onTick("experienceCheckBox", &HealthCircles::setExpCircle);
  onTick("skillCheckBox", &HealthCircles::setSkillCircle);
  connect(this, skills.optionChanged,
          [this](ComboBox&, const std::string&, const Value& key) { setSkillType(key.asText()); });
  // The stats bars are tied in both directions: a choice in a box goes to them through
  // updateStatsBar(), and a change they report comes back into the boxes.
  for (ComboBox* box : {&dimensions, &placements}) connect(this, box->optionChanged, [this] { updateStatsBar(); });
  if (auto* bars = loaded<StatsBars>())
    connect(&page, bars->layoutChanged, [this](const std::string& dimension, const std::string& placement) {
      setStatsBarOption(dimension, placement);
    });
}

// Copies the module's state into the page, not the other way. The page is held weakly and may be
// gone, so it is checked on each call.
void HealthCircles::showChoices() {
  if (!page_) return;
  page_->find("healthCheckBox").setChecked(isHealthCircle_);
  page_->find("manaCheckBox").setChecked(isManaCircle_);
  page_->find("experienceCheckBox").setChecked(isExpCircle_);
  page_->find("skillCheckBox").setChecked(isSkillCircle_);
  ComboBox& skills = page_->find<ComboBox>(kSkillBox);
  skills.setCurrentOptionByData(chosenSkill().key, true);
  skills.setEnabled(session().isOnline());  // the choice is a character's
}

void HealthCircles::setStatsBarOption(const std::string& dimension, const std::string& placement) {
  if (!page_) return;
  page_->find<ComboBox>(kDimensionBox).setCurrentOptionByData(dimension, true);
  page_->find<ComboBox>(kPlacementBox).setCurrentOptionByData(placement, true);
}

void HealthCircles::updateStatsBar() {
  auto* bars = loaded<StatsBars>();
  if (!bars || !page_) return;
  const auto *dimension = page_->find<ComboBox>(kDimensionBox).currentOption(),
             *placement = page_->find<ComboBox>(kPlacementBox).currentOption();
  // Both boxes are sent together, whichever of them changed, as the bars take the pair. If either
  // has no current option, nothing is sent.
  if (dimension && placement) bars->updateStatsBarOption(dimension->data.asText(), placement->data.asText());
}

}  // namespace qn

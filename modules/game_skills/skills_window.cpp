/*
 * Builds the skills window once, then ties it to each game and lets it go again. Starting a game
 * creates the objects that write the character and combat rows, restores what the character has
 * hidden and only then subscribes to the server; ending it drops both, so methods that scripts can
 * call at other times check for them first. Experience rates and speed are kept with the local
 * player and not here, which lets them outlast a reload of the module. Changes of height are
 * gathered into one later update.
 */
#include "modules/game_skills/skills_window.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/classes.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_skills/character_rows.h"
#include "modules/game_skills/shown_parts.h"
#include "modules/game_store/store.h"
#include "modules/game_textmessage/text_messages.h"

namespace qn {

using namespace game_skills;

namespace {
// Of the content.
constexpr int kLeastHeight = 80, kHeightOutsideGames = 390, kMargins = 8;
}  // namespace

MODULE(game_skills, SkillsWindow, 1035)

SkillsWindow::SkillsWindow() = default;
SkillsWindow::~SkillsWindow() = default;

void SkillsWindow::onInit() {
  // Comes before loadWindow, so that the layout can make rows of this class.
  addWidgetClass(SkillRow::type());
  loadWindow({.layout = "skills",
              .buttonId = "skillsButton",
              .tooltip = tr("Skills"),
              .icon = "/images/options/button_skills",
              .index = 1,
              .keyName = N_("Show/hide skills windows"),
              .key = "Alt+S",
              .isOpenAtFirst = true});
  setField("skillsWindow", &window());
  setField("skillsButton", button());
  window().find("miniwindowTitle").setText(tr("Skills"));
  window().find("miniwindowIcon").change(&ComputedStyle::image, Image::load("images/title"));
  window().setContentMinimumHeight(kLeastHeight);

  addTitleButton(TitleButton::Menu, [this](Point) { showSkillsContextMenu(); });
  addTitleButton(TitleButton::NewWindow, [](Point) {
    if (auto* cyclopedia = loaded<Cyclopedia>()) cyclopedia->show("character");
  }).setTooltip(tr("Show the character in the Cyclopedia"));
  connect(this, contents().find("xpBoostButton").clicked, [] {
    if (auto* store = loaded<Store>()) store->showCategory("Boosts", {}, "XP Boost");
  });
  // The bar is a widget of its own within the line, so both are connected and a click on either
  // toggles the bar.
  for (SkillRow* line : rowsWithBars())
    for (Widget* part : std::initializer_list<Widget*>{line, line->bar()})
      connect(this, part->clicked, [this, line] {
        setBarShown(*line, !line->isBarShown());
        return true;
      });
  // Catches rows shown or hidden by anyone, scripts included, so those who do it need not think of
  // the height.
  for (const Ref<Widget>& line : contents().children())
    connect(this, line->visibilityChanged, [this] { updateHeightSoon(); });
}

// Runs once for each game. The subscriptions below therefore belong to phase() and not to the
// window, where they would pile up from game to game.
void SkillsWindow::onGameStart() {
  window().find("newWindowButton").setVisible(session().clientVersion() >= 1310);
  character_ = make<CharacterRows>(contents(), needed(session().localPlayer()));
  character_->follow();
  // Must exist before the settings are loaded, which does nothing without it.
  combat_ = std::make_unique<CombatRows>(contents());
  loadSkillsVisibilitySettings();

  followStatistics<event::FlatDamageHealingChange, event::AttackInfoChange, event::ConvertedDamageChange,
                   event::ImbuementsChange, event::DefenseInfoChange, event::CombatAbsorbValuesChange,
                   event::ForgeBonusesChange>();
  followHunger();
  follow<event::ExperienceRateChange>(
      [this](const event::ExperienceRateChange& rate) { onExperienceRateChange(rate.kind, rate.percent); });
  connect(phase(), Session::heard<event::MultiOfflineTrainingDialog>(), [this] { showOfflineTrainingDialog(); });
  cycleEvent(
      phase(), [this] { checkExpSpeed(); }, ExperienceSpeed::kIntervalMs);
}

void SkillsWindow::onGameEnd() {
  // The member is emptied before the rows are destroyed, so code that runs meanwhile finds no
  // character instead of a dying one.
  if (character_) std::exchange(character_, nullptr)->destroy();
  combat_.reset();
}

template <class... Message>
void SkillsWindow::followStatistics() {
  (follow<Message>([this](const Message& message) {
     if (combat_) combat_->show(message);
   }),
   ...);
}

// Both features are needed. The threshold told is 0, so the character is hungry only when no
// seconds are left.
void SkillsWindow::followHunger() {
  if (!session().hasFeature(Feature::GamePlayerRegenerationTime) ||
      !session().hasFeature(Feature::GameEnterGameShowAppearance))
    return;
  const auto tellHunger = [this] { hungryChanged(needed(session().localPlayer()).values().regenerationSeconds, 0); };
  connect(phase(), session().localPlayer()->regenerationChanged, tellHunger);
  addEvent(phase(), tellHunger);  // when all who listen have begun the game
}

// Experience

const ExperienceRates& SkillsWindow::rates() const {
  // Lets the method return a reference outside a game too; all its kinds then read as not
  // reported.
  static const ExperienceRates none;
  return session().localPlayer() ? Experience::of(needed(session().localPlayer())).rates : none;
}

// The rate is stored first, because both the row and those who hear the signal read it from the
// player.
void SkillsWindow::onExperienceRateChange(ExperienceRate kind, int percent) {
  if (!character_) return;
  Experience::of(needed(session().localPlayer())).rates.reported[kind] = percent;
  character_->showRate();
  expRateChanged();
}

// Runs at a fixed interval and whenever a script asks. The sample takes seconds, so 45500 ms go in
// as 45.5.
void SkillsWindow::checkExpSpeed() {
  if (!character_) return;
  LocalPlayer& player = needed(session().localPlayer());
  Experience::of(player).speed.sample(player.values().experience, static_cast<double>(clockMillis()) / 1000);
  character_->showExperience();
}

void SkillsWindow::resetExperienceCounter() {
  if (!character_) return;
  // A fresh counter knows no speed until it has two samples, so the row cannot tell one at once.
  Experience::of(needed(session().localPlayer())).speed = {};
  character_->showExperience();
  if (auto* messages = loaded<TextMessages>()) messages->displayGame(tr("Experience counter has been reset."));
}

// Bars and groups

SkillRow* SkillsWindow::row(std::string_view id) const { return dynamic_cast<SkillRow*>(contents().childById(id)); }

std::vector<SkillRow*> SkillsWindow::rowsWithBars() const {
  std::vector<SkillRow*> rows;
  for (const Ref<Widget>& child : contents().children())
    if (auto* line = dynamic_cast<SkillRow*>(child.get()); line && line->bar()) rows.push_back(line);
  return rows;
}

bool SkillsWindow::isSkillPercentBarVisible(std::string_view rowId) const {
  return row(rowId) && row(rowId)->isBarShown();
}

// Also true when no row has a bar.
bool SkillsWindow::areAllSkillBarsVisible() const { return std::ranges::all_of(rowsWithBars(), &SkillRow::isBarShown); }

void SkillsWindow::toggleSkillProgressBar(std::string_view rowId) {
  if (SkillRow* line = row(rowId); line && line->bar()) setBarShown(*line, !line->isBarShown());
}

void SkillsWindow::toggleAllSkillBars() {
  // One hidden bar is enough to show them all; they are hidden only when every one is shown.
  const bool on = !areAllSkillBarsVisible();
  for (SkillRow* line : rowsWithBars()) setBarShown(*line, on);
}

// Shows or hides the bar, remembers the choice for the character and moves the limit of the window
// by the difference: a row grows from 15 to 21, so showing adds 6 and hiding takes 6 away. A
// hidden row or a minimized window leaves the limit alone for now.
void SkillsWindow::setBarShown(SkillRow& line, bool on) {
  const int before = line.height();
  line.showBar(on);
  setBarWanted(line.id(), on);
  if (line.isShown() && !window().isMinimized()) window().modifyMaximumHeight(line.height() - before);
  updateHeightSoon();
}

bool SkillsWindow::areStatsVisible(StatGroup group) const { return combat_ && combat_->showsAny(group); }

void SkillsWindow::toggleGroupVisibility(StatGroup group) {
  // Without combat statistics the choice is neither changed nor stored.
  if (!combat_ || !hasCombatStatistics()) return;
  const bool on = !areStatsVisible(group);
  combat_->setWanted(group, on);
  setGroupWanted(group, on);
}

void SkillsWindow::loadSkillsVisibilitySettings() {
  if (!combat_) return;
  // Calls showBar and not setBarShown, since a choice just read need not be stored again.
  for (SkillRow* line : rowsWithBars()) line->showBar(isBarWanted(line->id()));
  if (hasCombatStatistics())
    for (StatGroup group : kStatGroups) {
      const bool on = isGroupWanted(group);
      combat_->setWanted(group, on);
      setGroupWanted(group, on);
    }
  updateHeightSoon();
}

// Height

void SkillsWindow::updateHeight() {
  // Hidden rows take no room. Ten shown rows of 21 without margins give 8 + 210 = 218.
  int height = kMargins;
  for (const Ref<Widget>& line : contents().children())
    if (line->isShown()) height += line->marginRect().height;
  window().setContentMaximumHeight(session().isOnline() ? height : kHeightOutsideGames);
}

/// Once for all rows that come or go together.
void SkillsWindow::updateHeightSoon() {
  // The flag stays set until the event has run, so further calls before then add nothing.
  if (std::exchange(isHeightDue_, true)) return;
  addEvent(this, [this] {
    // Cleared before the update, so that a change it causes can ask for another one.
    isHeightDue_ = false;
    // The game may have ended since the event was added.
    if (session().isOnline()) updateHeight();
  });
}

}  // namespace qn

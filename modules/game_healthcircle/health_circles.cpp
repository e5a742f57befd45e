/*
 * Lays arcs for health, mana, mana shield, experience and a skill round the middle of the map view
 * and keeps them up to date. onInit builds the widgets, reads the settings and starts the
 * condition icons. onGameStart connects the player's signals and draws everything once; from then
 * on a signal leads to a method that reads the player's values afresh. The setters store a choice
 * and redraw what depends on it. For monks a separate arc takes the place of the health arc. arcs_
 * has to exist before anything is laid out or shown.
 */
#include "modules/game_healthcircle/health_circles.h"

#include <cmath>

#include "engine/protocol/messages/rewards.h"
#include "engine/script/script_host.h"
#include "engine/system/settings.h"
#include "engine/toolkit/in_reach.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/client_options/options.h"
#include "modules/client_options_window/options_window.h"
#include "modules/game_healthcircle/arc_rules.h"
#include "modules/game_healthcircle/condition_list.h"
#include "modules/game_healthcircle/monk_arc.h"
#include "modules/game_healthcircle/status_icon_bar.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_statsbars/stats_bars.h"
#include "modules/gamelib/players.h"

namespace qn {

using namespace game_healthcircle;

namespace {

// The first two keys store that an arc is hidden, the next two that it is shown. Without any
// stored choice health and mana are therefore visible, experience and skill are not.
constexpr const char *kHealthHiddenKey = "healthcircle_hpcircle", *kManaHiddenKey = "healthcircle_mpcircle",
                     *kExpShownKey = "healthcircle_expcircle", *kSkillShownKey = "healthcircle_skillcircle",
                     *kSkillsKey = "healthcircle_skilltypes", *kDistanceKey = "healthcircle_distfromcenter",
                     *kOpacityKey = "healthcircle_opacity";
constexpr double kDefaultOpacity = 0.35;
constexpr Point kShieldCorner{52, 7};  // its upper right one, from the upper left one of the mana arc

// Rounded, because 0.29 * 100 comes out just below 29 and a plain cast would make it 28.
int hundredths(double share) { return static_cast<int>(std::lround(share * 100)); }

}  // namespace

// An Arc takes its frame's size once, when it is made, so this is built only after the layout is
// loaded.
struct HealthCircles::Arcs {
  explicit Arcs(const Widget& in)
      : health(in.find("healthArc")),
        mana(in.find("manaArc")),
        shield(in.find("manaShieldArc")),
        experience(in.find("expArc")),
        skill(in.find("skillArc")),
        monk(in.find("monkArc")) {}

  Arc health, mana, shield, experience, skill;
  MonkArc monk;
};

MODULE(game_healthcircle, HealthCircles, 1002)

HealthCircles::HealthCircles() = default;
// Defined here, where Arcs is complete, because std::unique_ptr cannot delete an incomplete type.
HealthCircles::~HealthCircles() = default;

Class& HealthCircles::type() {
  using Self = HealthCircles;
  // Some names share a method: showHealth picks the monk's arc or the usual one by itself, and
  // showMana draws the shield too.
  static Class c =
      Class::of<Self>("HealthCircles", Controller::type())
          .operation("setHealthCircle", [](Self& self, Value on) { self.setHealthCircle(Config::asFlag(on)); })
          .operation("setManaCircle", [](Self& self, Value on) { self.setManaCircle(Config::asFlag(on)); })
          .operation("setExpCircle", [](Self& self, Value on) { self.setExpCircle(Config::asFlag(on)); })
          .operation("setSkillCircle", [](Self& self, Value on) { self.setSkillCircle(Config::asFlag(on)); })
          .operation("setSkillType", &Self::setSkillType)
          .operation("setDistanceFromCenter", &Self::setDistanceFromCenter)
          .operation("setCircleOpacity", &Self::setCircleOpacity)
          .operation("setStatsBarOption", &Self::setStatsBarOption)
          .operation("updateStatsBar", &Self::updateStatsBar)
          .operation("setPlayerValues", &Self::showChoices)
          .operation("whenHealthChange", &Self::showHealth)
          .operation("whenManaChange", &Self::showMana)
          .operation("whenManaShieldChange", &Self::showMana)
          .operation("whenSkillsChange", &Self::showSkills)
          .operation("whenMapResizeChange", &Self::layOut)
          .operation("currentViewMode",
                     [](Self&) {
                       const auto* screen = loaded<GameInterface>();
                       return screen ? static_cast<int>(screen->viewMode()) : 0;
                     })
          .operation("checkMonkVocation", &Self::checkMonkVocation)
          .operation("switchToMonkMode", &Self::switchToMonkMode)
          .operation("whenMonkHealthChange", &Self::showHealth)
          .operation("positionMonkWidgets", &Self::layOut)
          .operation("whenMonkHarmonyChange",
                     [](Self& self, Value, Value harmony) {
                       // Anything but a number empties the harmony display, whereas
                       // setMonkCircleOpacity below ignores such a value.
                       self.arcs_->monk.showHarmony(harmony.isNumber() ? harmony.number() : 0);
                     })
          .operation("whenMonkSereneChange",
                     [](Self& self, Value, Value serene) { self.arcs_->monk.showSerenity(serene.isTrue()); })
          .operation("setMonkCircleOpacity",
                     [](Self& self, Value opacity) {
                       if (opacity.isNumber()) self.arcs_->monk.setOpacity(opacity.number());
                     })
          .operation("setMonkWidgetsVisible", [](Self& self, bool on) { self.arcs_->monk.setVisible(on); })
          .property("isMonkMode", [](Self& self) { return self.isMonkMode_; })
          .property("distanceFromCenter", [](Self& self) { return self.distance_; })
          .property("mapPanel", [](Self& self) { return self.ui().parent(); })
          .property("healthCircle", [](Self& self) { return self.arcs_->health.empty(); })
          .property("imageSizeBroad", [](Self& self) { return self.arcs_->health.broad(); })
          .property("imageSizeThin", [](Self& self) { return self.arcs_->health.thin(); })
          .property("optionPanel", [](Self& self) {
            auto* window = loaded<OptionsWindow>();
            return window ? window->panel(self.name()) : nullptr;
          });
  return c;
}

void HealthCircles::onInit() {
  auto* screen = loaded<GameInterface>();
  // The arcs are children of the map panel, so without the game interface the module cannot start.
  if (!screen) throw std::runtime_error("there is no map to lie over");
  Widget& ring = loadUi("game_healthcircle", &screen->mapPanel());
  ring.lower();  // messages stay readable
  arcs_ = std::make_unique<Arcs>(ring);
  connect(this, ring.geometryChanged, [this] { layOut(); });
  // Comes before showOpacity and followSliders, which both use the values read here.
  loadSettings();
  showOpacity();
  followSliders();
  addOptionsPage();
  startConditions();
}

void HealthCircles::onGameStart() {
  LocalPlayer& player = needed(session().localPlayer());
  // Connects one handler to several signals. The connections belong to phase(), not to the module
  // itself, since this method runs anew for the next game.
  const auto onAny = [this](auto handler, auto&... signals) { (connect(phase(), signals, handler), ...); };
  onAny([this] { showHealth(); }, player.healthChanged);
  onAny([this] { showMana(); }, player.manaChanged, player.manaShieldChanged);
  onAny([this] { showSkills(); }, player.levelChanged, player.magicLevelChanged, player.skillChanged);
  onAny([this] { checkMonkVocation(); }, player.vocationChanged);
  onAny([this, &player] { arcs_->monk.showHarmony(player.values().harmony); }, player.harmonyChanged);
  onAny([this, &player] { arcs_->monk.showSerenity(player.values().serene); }, player.sereneChanged);
  onAny([this] { iconBar_->refreshIcons(); }, player.statesChanged, player.skullChanged, player.emblemChanged,
        player.regenerationChanged, Session::heard<event::RegenerationChange>(), Session::heard<event::RestingArea>());

  ui().show();
  // This draws the health as well, because switchToMonkMode ends in showHealth. It also sets
  // harmony and serenity, so none of these needs a call of its own below.
  checkMonkVocation();
  layOut();
  showMana();
  showSkills();
  showChoices();
  iconBar_->refreshIcons();
}

void HealthCircles::onGameEnd() {
  iconBar_->clearAll();
  if (hasUi()) ui().hide();  // the next character never sees this one's values
  addEvent(this, [this] { showChoices(); });
}

void HealthCircles::onTerminate() {
  // The script names go first, so scripts can't reach the two objects while they are being
  // destroyed.
  for (const char* name : {"StatusIconBar", "ConditionsHUD"}) ScriptHost::the().setGlobal(name, {});
  // Both are checked because onInit can fail before startConditions has made them.
  if (conditionList_) conditionList_->destroy();
  if (iconBar_) iconBar_->destroy();
  // An empty set takes back what follow in startConditions had asked the stats bar to hide.
  if (auto* bars = loaded<StatsBars>()) bars->hideIcons({});
}

void HealthCircles::startConditions() {
  LayoutLoader::the().importStyle("statusiconbar");
  // The list and the icon bar share one settings object, so a tick in the list takes effect in
  // both displays.
  conditions_ = std::make_shared<ConditionSettings>();
  conditionList_ = make<ConditionList>(conditions_);
  iconBar_ = make<StatusIconBar>(ui(), conditions_);
  ScriptHost::the().setGlobal("ConditionsHUD", conditionList_.get());
  ScriptHost::the().setGlobal("StatusIconBar", iconBar_.get());

  const auto follow = [this] {
    iconBar_->refreshIcons();
    if (auto* bars = loaded<StatsBars>()) bars->hideIcons(conditions_->unwantedInBar());
  };
  connect(this, conditions_->changed, follow);
  // Called once by hand: the settings load in their constructor, before anything could be
  // connected to their signal.
  follow();
  // The rows are built when their page is first opened. The list holds its widget weakly, so once
  // that is gone the next opening builds them again.
  if (auto* window = loaded<OptionsWindow>())
    connect(this, window->pageOpened, [this](const std::string& name, Widget&) {
      if (name == ConditionList::kPage && !conditionList_->isBuilt()) conditionList_->setupHudList();
    });
}

// What the player has chosen

void HealthCircles::loadSettings() {
  const auto flag = [](const char* key) { return settings().read<bool>(key).value_or(false); };
  isHealthCircle_ = !flag(kHealthHiddenKey);
  isManaCircle_ = !flag(kManaHiddenKey);
  isExpCircle_ = flag(kExpShownKey);
  isSkillCircle_ = flag(kSkillShownKey);
  distance_ = settings().read<int>(kDistanceKey).value_or(0);
  // A stored 1.5 becomes 1, and a negative one 0.
  opacity_ = std::clamp(settings().get(kOpacityKey, kDefaultOpacity), 0.0, 1.0);
}

/// The sliders are options too, but the arcs' own settings keys take precedence.
void HealthCircles::followSliders() {
  // The sliders get the stored values before they are followed, so that their own old positions
  // don't replace them.
  setOption(&Options::distFromCenScrollbar, distance_);
  setOption(&Options::opacityScrollbar, hundredths(opacity_));
  followOption(this, &Options::distFromCenScrollbar, [this](int distance) {
    // setDistanceFromCenter moves the slider, which can report back here. By then distance_ has
    // the new value, and the round ends.
    if (distance != distance_) setDistanceFromCenter(distance);
  });
  followOption(this, &Options::opacityScrollbar, [this](int opacity) {
    // Compared in whole hundredths, the slider's unit. An opacity of 0.354 puts the slider at 35,
    // and its report must not cut the stored value down to 0.35.
    if (opacity != hundredths(opacity_)) setCircleOpacity(opacity / 100.0);
  });
}

void HealthCircles::setHealthCircle(bool on) {
  // The assignment yields the new state and the key takes its opposite: switching the arc on
  // writes false.
  settings().set(kHealthHiddenKey, !(isHealthCircle_ = on));
  showHealth();
  showChoices();
}

void HealthCircles::setManaCircle(bool on) {
  settings().set(kManaHiddenKey, !(isManaCircle_ = on));
  showMana();
  showChoices();
}

void HealthCircles::setExpCircle(bool on) {
  settings().set(kExpShownKey, isExpCircle_ = on);
  showSkills();
  showChoices();
}

void HealthCircles::setSkillCircle(bool on) {
  settings().set(kSkillShownKey, isSkillCircle_ = on);
  showSkills();
  showChoices();
}

// The choice is kept under the character's name, so offline there is nothing to store it for.
// Merging leaves the other characters' entries alone.
void HealthCircles::setSkillType(const std::string& key) {
  if (!session().isOnline()) return;
  settings().merge(kSkillsKey, {{needed(session().localPlayer()).name(), key}});
  showSkills();
  showChoices();
}

// Looks up the name under which setSkillType stores. A key that the table doesn't know gives the
// magic level.
const ArcSkill& HealthCircles::chosenSkill() const {
  const LocalPlayer* player = session().localPlayer();
  return arcSkill(player ? settings().node(kSkillsKey).get(player->name()).asText() : "");
}

void HealthCircles::setDistanceFromCenter(int distance) {
  // distance_ is set before the option, since the follower of the slider compares with it.
  settings().set(kDistanceKey, distance_ = distance);
  setOption(&Options::distFromCenScrollbar, distance);
  layOut();
}

void HealthCircles::setCircleOpacity(double opacity) {
  // The clamped value is what gets stored, and it is in place before the slider moves and the arcs
  // are redrawn.
  settings().set(kOpacityKey, opacity_ = std::clamp(opacity, 0.0, 1.0));
  setOption(&Options::opacityScrollbar, hundredths(opacity_));
  showOpacity();
}

// Monks

bool HealthCircles::checkMonkVocation() {
  const LocalPlayer* player = session().localPlayer();
  // Without a player the mode stays as it was.
  if (!player) return false;
  switchToMonkMode(baseVocation(player->vocation()) == Vocation::Monk);
  return isMonkMode_;
}

void HealthCircles::switchToMonkMode(bool on) {
  const LocalPlayer* player = session().localPlayer();
  // The request counts only if the session has the feature, so a script can't force the monk's arc
  // on without it.
  isMonkMode_ = on && session().hasFeature(Feature::GameVocationMonk);
  arcs_->monk.showHarmony(player ? player->values().harmony : 0);
  arcs_->monk.showSerenity(player && player->values().serene);
  // Swaps the two health arcs, as their visibility depends on isMonkMode_.
  showHealth();
}

// What is shown

void HealthCircles::layOut() {
  const Rect map = ui().rect();
  const Point middle{map.x + map.width / 2, map.y + map.height / 2};
  // inner is the gap from the middle to an arc's near edge, outer to its far edge. With inner 120
  // and a health arc of 60 by 300, outer is 180 and half 150. Health then starts 180 left of the
  // middle and mana 120 right of it, both 150 above. The health arc's measures serve for the
  // others too, so their pictures have to match it.
  const int inner = ringDistance(map.height) + inReach(distance_), outer = inner + arcs_->health.thin(),
            half = arcs_->health.broad() / 2;
  const auto place = [&](const Arc& arc, int x, int y) { arc.frame().setPosition({middle.x + x, middle.y + y}); };
  place(arcs_->health, -outer, -half);
  place(arcs_->mana, inner, -half);
  // Placed by its right edge: with inner 120 and a shield 20 wide it starts at 120 + 52 - 20 =
  // 152, and its top is 7 below that of the mana arc.
  place(arcs_->shield, inner + kShieldCorner.x - arcs_->shield.thin(), kShieldCorner.y - half);
  place(arcs_->experience, -half, -outer);
  place(arcs_->skill, -half, inner);
}

void HealthCircles::showOpacity() {
  for (const Arc* arc : {&arcs_->health, &arcs_->mana, &arcs_->shield, &arcs_->experience, &arcs_->skill})
    arc->frame().change(&ComputedStyle::opacity, opacity_);
  arcs_->monk.setOpacity(opacity_);
}

void HealthCircles::showHealth() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  // Cut to a whole number, so 999 of 1000 shows as 99 and only full health gives 100.
  const int percent = static_cast<int>(percentOf(player->values().health));
  arcs_->health.setVisible(isHealthCircle_ && !isMonkMode_);
  arcs_->monk.setVisible(isHealthCircle_ && isMonkMode_);
  // The usual arc is hidden now and may keep an old filling; leaving monk mode comes through here
  // again and renews it.
  if (isMonkMode_) return arcs_->monk.showHealth(percent);
  arcs_->health.fill(percent);
  arcs_->health.setColor(healthColor(percent));
}

void HealthCircles::showMana() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  const Gauge &mana = player->values().mana, &shield = player->values().manaShield;
  // A character without mana gets no mana arc, and the shield shows only along with that arc.
  const bool isShown = isManaCircle_ && mana.maximum > 0, isShielded = isShown && shield.value > 0;
  arcs_->mana.setVisible(isShown);
  // Arc allows a frame without this picture, but the mana arc must have one.
  arcs_->mana.empty()->setOn(isShielded);
  arcs_->mana.filled().setOn(isShielded);
  arcs_->mana.fill(percentOf(mana));
  arcs_->shield.setVisible(isShielded);
  // A shield with a value but no maximum is drawn full, where percentOf would give 0.
  arcs_->shield.fill(shield.maximum > 0 ? percentOf(shield) : 100);
}

void HealthCircles::showSkills() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  // Asked for on each call, so a new choice or another character counts at once.
  const ArcSkill& skill = chosenSkill();
  arcs_->experience.setVisible(isExpCircle_);
  // Filled even while hidden, so the arc is right as soon as it is switched on.
  arcs_->experience.fill(player->values().levelPercent);
  arcs_->skill.setVisible(isSkillCircle_);
  arcs_->skill.fill(skill.percent(*player));
  arcs_->skill.setColor(Color::parse(skill.color));
}

}  // namespace qn

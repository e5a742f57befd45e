#include "mods/game_bot/hunt.h"

#include "engine/system/settings.h"
#include "engine/toolkit/input_router.h"
#include "mods/game_bot/panels/panel_parts.h"
#include "mods/game_bot/script_set.h"

namespace qn::game_bot {
namespace {

constexpr const char* kHasEnded = "The hunt has ended: ";
constexpr const char* kDeathsNode = "botDeaths";

// In the set's storage: what he is told at the next login, the time of the last death that the set has heeded, his
// experience when he last began to hunt or the set was stopped, and whether he stands where he was brought back.
constexpr const char *kWhyEnded = "_death", *kHeeded = "_heededDeath", *kExperience = "_experience",
                     *kBroughtBack = "_broughtBack";

constexpr const char* kSpent = "the character is hurt, and no healing tool that is on can heal him.";
constexpr std::string_view kWayOut = "label:retreat";     // an entry
constexpr int kTurnsBackAt = 50;                          // per cent of his health
constexpr int kComesByItself = 1;                         // per cent of his health at a time, after a meal
constexpr int kWaitsForHeal = 3000, kBetweenTries = 500;  // milliseconds
constexpr int kLongestWay = 1000;                         // steps

/// Where to go on this floor: to the route's first square, or else to the last one here before it changes floors.
struct WayBack {
  std::size_t entry = 0;
  Position to;
  bool isToFirst = false;
};
std::optional<WayBack> findWayBack(const Widget& route, int floor) {
  constexpr std::string_view kGoto = "goto:";  // "goto:100,200,7"
  std::optional<WayBack> found;
  std::string before;
  bool isFirst = true;
  for (std::size_t entry = 0; entry < route.children().size(); ++entry) {
    const std::string& text = route.children()[entry]->text();
    if (text.starts_with(kGoto)) {
      const Position to = Position::parse(text.substr(kGoto.size()));
      // The square of a ladder stands behind its use, which leads on.
      const bool isUsed = before.starts_with("use") && before.ends_with(to.text());
      if (to.z == floor && !isUsed) found = {entry, to, isFirst};
      if (found && isFirst) break;
      isFirst = false;
    }
    before = text;
  }
  return found;
}

}  // namespace

void Hunt::keepSwitch(OwnValues::Place record) const {
  record.emplace_back("enabled");
  set_.own().keep(record, OwnValues::Beginning::Nothing);
}

void Hunt::add(Object* owner, Role role, std::function<bool()> isOn, std::function<void()> switchOff) {
  const auto end = [this, isOn, switchOff = std::move(switchOff)] {
    const CodeOwnerScope code(&set_);
    if (!isOn()) return;
    switchOff();
    wasOn_ = true;
  };
  if (role == Role::Leads) {
    if (!whyRoutesEnded_.empty()) {  // while the set was loading
      wasOn_ = false;
      end();
      tellOfRoutes();
    }
    connect(owner, routesEnded_, end);
  }
  connect(owner, ended_, end);
  if (!std::exchange(isKept_, true)) {
    for (const char* key : {kWhyEnded, kHeeded, kExperience, kBroughtBack})
      set_.own().keep({"storage", key}, OwnValues::Beginning::Nothing);
    set_.call("onSetEnd", set_.function([this] { noteExperience(); }));
    connect(&set_, character().healthPercentChanged, [this](const Creature&, int now, int before) {
      if (before > kTurnsBackAt || now > before + kComesByItself) unhealedSince_ = clockMillis();
    });
    connect(&set_, session().attackChanged, [this](const Creature* attacked, const Creature*) {
      if (attacked && InputRouter::the().isInputHeard()) setBroughtBack(false);
    });
    set_.on("onCreaturePositionChange", [this](const Creature& creature) {
      if (!creature.isLocalPlayer()) return;
      if (isPlayerLeading(set_)) setBroughtBack(false);
      if (std::exchange(isIdle_, false)) showLack();
      if (std::exchange(isFromLastLogin_, false)) set_.storage().set(kWhyEnded, {});
    });
    if (const Value words = set_.storage().get(kWhyEnded); words.isText()) {
      set_.host().keepMessage(words.text());
      isFromLastLogin_ = true;
    }
  }
}

bool Hunt::isSpent() const { return resumedAt_ || set_.storage().get(kBroughtBack).isTrue(); }

void Hunt::setBroughtBack(bool on) {
  if (on != set_.storage().get(kBroughtBack).isTrue()) set_.storage().set(kBroughtBack, on ? Value(true) : Value());
}

bool Hunt::mayBegin() const { return !isStarting_ || !set_.storage().get(kWhyEnded).isText(); }

void Hunt::noteSwitch(Role role, bool isOn) {
  if (role == Role::Leads) resumedAt_.reset();
  if (!isOn) return;
  // Routes and scripts switch the fighting on and off, too.
  if (role == Role::Fights && mayFightOn_ && !InputRouter::the().isInputHeard()) return;
  setBroughtBack(false);
  set_.storage().set(kWhyEnded, {});
  noteExperience();  // he may have died since the set was stopped
  if (!isIdle_) showLack();
}

void Hunt::noteExperience() const { set_.storage().set(kExperience, character().values().experience); }

void Hunt::noteDeath(const std::string& character) {
  const Position at = game_bot::character().position();
  settings().mergeFromDisk();
  settings().merge(kDeathsNode,
                   {{character, Record{{"time", unixTime()}, {"place", fmt::format("{}, {}, {}", at.x, at.y, at.z)}}}});
  settings().save();
}

void Hunt::heedDeath() {
  set_.schedule(0, [this] { isStarting_ = false; });  // after the icons have told their functions that they are on
  if (!isKept_) return;                               // the set leads nobody
  const Record death = settings().node(kDeathsNode).get(set_.host().character).record();
  const bool isSeen = death.get("time").number() != set_.storage().get(kHeeded).number();
  const auto experience = static_cast<double>(character().values().experience);  // 0: not told yet
  if (!isSeen && (experience == 0 || experience >= set_.storage().get(kExperience).number())) return;
  set_.storage().set(kHeeded, death.get("time"));
  wasOn_ = false;
  ended_();
  if (!wasOn_) return;
  mayFightOn_ = false;
  tellWhy("you died " + (isSeen ? "at " + death.get("place").text() : "while you were away") + ".");
}

void Hunt::endRoutes(const std::string& reason, bool hasEndedOther) {
  whyRoutesEnded_ = reason;
  wasOn_ = hasEndedOther;
  routesEnded_();
  tellOfRoutes();
}

/// A set without such tools heals by its own scripts.
bool Hunt::hasReserve() const {
  return reserves_.empty() || std::ranges::any_of(reserves_, [](const auto& isLeft) { return isLeft(); });
}

bool Hunt::leadBack(Widget& route) {
  if (!resumedAt_) {
    const auto isWayOut = [](const Ref<Widget>& entry) { return toLower(entry->text()) == kWayOut; };
    const int health = character().healthPercent();
    if (health == 0 || health > kTurnsBackAt || clockMillis() - unhealedSince_ < kWaitsForHeal || hasReserve() ||
        std::ranges::any_of(route.children(), isWayOut))
      return false;
    resumedAt_ = route.children().size();
    tellWhy(kSpent);
    set_.call("playAlarm");
  }

  if (isPlayerLeading(set_)) return true;
  const Position here = character().position();
  const auto way = findWayBack(route, here.z);
  if (!way) return false;
  const auto walk = [&](bool isThroughCreatures) {
    const Record options{{"precision", 1}, {"ignoreNonPathable", true}, {"ignoreCreatures", isThroughCreatures}};
    return set_.call("autoWalk", way->to, kLongestWay, options).isTrue();
  };
  if (stepsBetween(here, way->to) > 1) {
    set_.delay(kBetweenTries);
    return walk(false) || walk(true);
  }

  const bool isOnWay = route.focusedChild() && route.childPosition(route.focusedChild()) >= way->entry;
  const bool isLoop = !isOnWay && resumedAt_ == way->entry;
  if (way->isToFirst || isLoop) {
    endRoutes(kSpent);
    setBroughtBack(true);
    return true;
  }
  if (!isOnWay) focusEntry(route, way->entry);
  resumedAt_ = way->entry;
  return false;
}

void Hunt::tellOfRoutes() {
  if (!wasOn_) return;
  mayFightOn_ = true;
  tellWhy(whyRoutesEnded_);
}

void Hunt::tellWhy(const std::string& reason) {
  set_.storage().set(kWhyEnded, kHasEnded + reason);
  set_.host().keepMessage(kHasEnded + reason);
  isIdle_ = isFromLastLogin_ = false;
}

void Hunt::tellIdle(const std::string& reason) {
  set_.host().keepMessage(reason);
  isIdle_ = true;
}

void Hunt::tellLack(const std::string& text, bool isLacking) {
  if (isLacking == (std::ranges::count(lacks_, text) > 0)) return;
  const bool isShown = lacks_.empty() || isLacking || lacks_.back() == text;
  std::erase(lacks_, text);
  if (text.empty()) lacks_.clear();
  if (isLacking && !text.empty()) lacks_.push_back(text);
  if (isShown && !isIdle_ && !set_.storage().get(kWhyEnded).isText()) showLack();
}

void Hunt::showLack() const { lacks_.empty() ? set_.host().dropKeptMessage() : set_.host().keepMessage(lacks_.back()); }

}  // namespace qn::game_bot

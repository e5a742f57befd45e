/*
 * Decides whether a line from a speaker is kept from the player, and keeps the lists and switches
 * for that in the settings. A name list holds the names as they were written, next to a map from
 * their small-letter form to their place, and both must change together. Changing a list through
 * the filter's methods saves the whole filter, but only if the list has really changed. Two tables
 * of keys and member pointers drive both loading and saving, so a new setting needs one entry
 * there.
 */
#include "modules/game_console/talk_filter.h"

#include "engine/game/session.h"
#include "engine/system/settings.h"
#include "modules/game_console/speak_styles.h"
#include "modules/gamelib/players.h"

namespace qn::game_console {

namespace {

constexpr std::pair<const char*, bool TalkFilter::*> kSwitches[] = {
    {"UseIgnoreList", &TalkFilter::useIgnoreList},
    {"UseWhiteList", &TalkFilter::useWhiteList},
    {"IgnorePrivateMessages", &TalkFilter::privateMessages},
    {"IgnoreYelling", &TalkFilter::yelling},
    {"AllowVIPs", &TalkFilter::allowVIPs}};
constexpr std::pair<const char*, NameList TalkFilter::*> kLists[] = {{"IgnorePlayers", &TalkFilter::ignored},
                                                                     {"WhitelistedPlayers", &TalkFilter::whitelisted}};

}  // namespace

NameList::NameList(const std::vector<std::string>& names) {
  for (const std::string& name : names) add(name);
}

// Names are looked up in small letters, so "Bob" and "BOB" have the same place.
std::optional<std::size_t> NameList::placeOf(std::string_view name) const {
  const auto found = places_.find(toLower(name));
  return found == places_.end() ? std::nullopt : std::optional(found->second);
}

bool NameList::add(const std::string& name) {
  // The place is the size before the name is added plus one, so the first name gets 1. Empty names
  // and repeated ones leave both members as they were.
  if (name.empty() || !places_.emplace(toLower(name), names_.size() + 1).second) return false;
  names_.push_back(name);
  return true;
}

bool NameList::remove(std::string_view name) {
  const auto place = placeOf(name);
  if (!place) return false;
  // Every later name moves up by one, so the map is built again from the remaining names: without
  // the second of three, the third has place 2.
  names_.erase(names_.begin() + static_cast<std::ptrdiff_t>(*place - 1));
  *this = NameList(names_);
  return true;
}

bool TalkFilter::drops(const std::string& speaker, MessageMode mode) const {
  // While neither list is in use nothing is dropped, whatever the other switches say. The player's
  // own lines always pass.
  if ((!useIgnoreList && !useWhiteList) || speaker == session().characterName()) return false;
  // This mode has a private style, so privateMessages would drop it without this exit.
  if (mode == MessageMode::GamemasterPrivateFrom) return false;
  // The exemption comes before all reasons to drop, so a name on both lists is heard while the
  // white list is in use.
  if (useWhiteList && (whitelisted.has(speaker) || (allowVIPs && hasVip(speaker)))) return false;
  const SpeakStyle* style = styleOfTalk(mode);
  // kFromNpc counts as private in its style but is left out here, so that privateMessages does not
  // silence the answers of NPCs.
  const bool isPrivate = style && style->isPrivate() && style != &speak::kFromNpc;
  return (yelling && mode == MessageMode::Yell) || (privateMessages && isPrivate) || ignored.has(speaker);
}

void TalkFilter::ignore(const std::string& name) {
  if (!ignored.add(name)) return;
  useIgnoreList = true;
  save();
}

void TalkFilter::unignore(const std::string& name) {
  if (ignored.remove(name)) save();
}

void TalkFilter::whitelist(const std::string& name) {
  if (whitelisted.add(name)) save();
}

void TalkFilter::unwhitelist(const std::string& name) {
  if (whitelisted.remove(name)) save();
}

void TalkFilter::load() {
  for (const auto& [key, member] : kSwitches) this->*member = Config::asFlag(settings().value(key));
  for (const auto& [key, member] : kLists) {
    // Emptied first, so that loading again does not add to the old names. Going through add also
    // drops stored names that are empty or repeated.
    this->*member = {};
    for (const Value& name : settings().value(key).list()) (this->*member).add(name.asText());
  }
}

void TalkFilter::save() const {
  for (const auto& [key, member] : kSwitches)
    if (this->*member != Config::asFlag(settings().value(key))) settings().set(key, this->*member);
  for (const auto& [key, member] : kLists) settings().set(key, toValue((this->*member).names()));
}

}  // namespace qn::game_console

/*
 * Turns what a slot can do into the record that the store keeps and back, and builds the words
 * that cast a spell. A stored record goes through Action::ofRecord, which picks one of the other
 * factories by the first field that fits; SlotContent::ofRecord does this for the slot's own
 * fields and then for its list of sub-actions. Rune and spell are not stored: the factories look
 * them up again from the item or the text.
 */
#include "modules/game_actionbar/action.h"

#include <algorithm>

#include "engine/base/convert.h"

namespace qn::game_actionbar {
namespace {

constexpr const char* kUpOrDown = "up|down";

// Gives 0 for a value that is neither a number nor a text that reads as one. For an item's id this
// ends in the empty action, as ofItem() takes no id of 0.
template <class T>
T numberOf(const Value& stored) {
  return stored.isNumber() || toNumber(stored.text()) ? fromValue<T>(stored) : T();
}

}  // namespace

Action Action::ofItem(UseType use, std::uint16_t itemId, int tier, bool smartMode, int subType) {
  if (itemId == 0) return {};
  return {.type = use,
          .itemId = itemId,
          .tier = tier,
          .subType = subType,
          .smartMode = smartMode,
          .rune = runeSpellByItem(itemId)};
}

// The spell is looked up before the text is moved away. Quotes go from the parameter only; the
// text keeps them.
Action Action::ofText(std::string text, bool sendAutomatically) {
  SaidSpell said = spellSaid(text);
  if (said.parameter) std::erase(*said.parameter, '"');
  return {.type = UseType::ChatText,
          .text = std::move(text),
          .sendAutomatically = sendAutomatically,
          .spell = said.spell,
          .castParam = std::move(said.parameter)};
}

Action Action::ofPassive(int id) {
  return passiveAbility(id) ? Action{.type = UseType::PassiveAbility, .passive = id} : Action();
}

Action Action::ofSpecial(std::string id) { return {.type = UseType::SpecialAction, .special = std::move(id)}; }

// The order decides when a record has several of these fields: with both "chatText" and
// "useObject" it becomes a text. An unknown passive ability gives the empty action at once, and
// the fields after it are not tried.
Action Action::ofRecord(const Record& stored) {
  if (const Value& id = stored.get("specialAction"); id.isText()) return ofSpecial(id.text());
  if (const Value& id = stored.get("passiveAbility"); id.isTrue()) return ofPassive(numberOf<int>(id));
  if (const Value& text = stored.get("chatText"); text.isText() || text.isNumber())
    return ofText(text.asText(), stored.get("sendAutomatically").isTrue());
  const Value& item = stored.get("useObject");
  if (item.isNone()) return {};
  return ofItem(itemUseOf(stored.get("useType")), numberOf<std::uint16_t>(item),
                numberOf<std::uint8_t>(stored.get("upgradeTier")), stored.get("useEquipSmartMode").isTrue(),
                stored.has("subType") ? numberOf<std::uint8_t>(stored.get("subType")) : -1);
}

// The empty action gives an empty record, which ofRecord() reads as empty again. A sub-type of -1
// is left out, since ofRecord() takes a missing field for -1 and 0 is a value of its own.
Record Action::record() const {
  if (isItem()) {
    Record fields{{"upgradeTier", tier}, {"useObject", itemId}, {"useType", useTypeName(type)}};
    if (subType >= 0) fields.set("subType", subType);
    return fields;
  }
  if (isText()) return {{"chatText", text}, {"sendAutomatically", sendAutomatically}};
  if (type == UseType::PassiveAbility) return {{"passiveAbility", passive}};
  if (type == UseType::SpecialAction) return {{"specialAction", special}};
  return {};
}

Record Action::subRecord() const {
  Record fields = record();
  if (isItem()) fields.set("useEquipSmartMode", smartMode);
  return fields;
}

// Each sub-action keeps its position: one that is neither item nor text leaves a gap, and those
// after it do not move up. Entries beyond the last position are dropped.
SlotContent SlotContent::ofRecord(const Record& stored) {
  SlotContent content{Action::ofRecord(stored), {}};
  const List& subs = stored.get("multiActions").list();
  for (std::size_t i = 0; i < subs.size() && i < content.subs.size(); ++i)
    if (Action sub = Action::ofRecord(subs[i].record()); sub.canBeSubAction()) content.subs[i] = std::move(sub);
  return content;
}

// Counts filled positions wherever they are: with only 1 and 3 filled it is 2, so it does not tell
// the last one in use.
int SlotContent::subCount() const {
  return kSubSlots - static_cast<int>(std::ranges::count_if(subs, &Action::isEmpty));
}

std::string spellText(const Spell& spell, std::string parameter) {
  std::string words = spell.words;
  std::erase(parameter, '"');
  // One spell's words are a prefix of another's, whose last word would be taken for a parameter.
  if (words == "utevo res" && parameter.starts_with("ina ")) {
    // For "utevo res" with the parameter "ina wolf" the words become "utevo res ina" and the
    // parameter "wolf", so the result is: utevo res ina "wolf".
    words = "utevo res ina";
    parameter.erase(0, 4);
  }
  // A parameter that still holds the suggested "up|down" counts as not filled in, and the words go
  // out alone.
  if (parameter.empty() || containsIgnoringCase(parameter, kUpOrDown)) return words;
  return words + " \"" + parameter + '"';
}

std::string suggestedParameter(const Spell& spell) {
  return containsIgnoringCase(spell.name, "levitate") ? kUpOrDown : "";
}

}  // namespace qn::game_actionbar

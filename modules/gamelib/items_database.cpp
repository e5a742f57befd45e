// An item's worth for scripts, who name an item by itself, by its type or by its id.

#include <fmt/format.h>

#include "engine/game/session.h"
#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"
#include "modules/gamelib/item_worth.h"
#include "modules/gamelib/published.h"

namespace qn::gamelib {
namespace {

// White is left out, so scripts do not find it in rarityColors; colorForRarity answers with it for
// every name not listed here.
constexpr std::pair<const char*, Rarity> kRarities[] = {{"grey", Rarity::Grey},
                                                        {"green", Rarity::Green},
                                                        {"blue", Rarity::Blue},
                                                        {"purple", Rarity::Purple},
                                                        {"yellow", Rarity::Yellow}};

/// getClipAndImagePath(item) -> the clip as a text, the picture, the clip as a table; or nothing
int clipAndImagePath(lua_State* L) {
  // Works on the Lua stack itself because it returns three values, and the number returned is
  // their count. For the plain slot the clips are nil, but still pushed, so that the picture
  // remains the second value.
  return lua::guarded(L, [L] {
    const auto frame = rarityFrame(itemTypeOf(lua::read(L, 1)));
    if (!frame) return 0;
    const Rect clip = frame->clip;
    const bool isClipped = clip != Rect();
    lua::push(L, isClipped ? Value(clip.text()) : Value());
    lua::push(L, frame->picture);
    lua::push(L, isClipped ? toValue(clip) : Value());
    return 3;
  });
}

void setRarityItem(Widget* slot, const Value& item, std::optional<std::string> style) {
  if (!slot || !session().hasFeature(Feature::GameColorizedLootValue)) return;
  // Anything that is no item gives a null type. Then the style is skipped, and showRarity takes an
  // earlier frame away.
  const ThingType* type = itemTypeOf(item);
  if (style && rarityFrame(type)) slot->applyStyle(*style);  // first, since it forgets what code has changed
  showRarity(*slot, type);
}

void setTier(Widget* slot, const Value& item, std::optional<bool> isSmall) {
  const auto* thing = dynamic_cast<const Item*>(item.object());
  // A number is the tier itself here, not an item's id; anything else that is not an item counts
  // as 0, which hides the badge.
  if (slot) showTier(*slot, thing ? thing->tier() : item.isNumber() ? fromValue<int>(item) : 0, isSmall.value_or(true));
}

std::string colorForRarity(const Value& name) {
  for (const auto& [known, rarity] : kRarities)
    if (name.text() == known) return rarityColor(rarity).text();
  return rarityColor(Rarity::White).text();
}

/// As labels take it: "a {sword, #74e680}".
std::string coloredLoot(const std::string& text) {
  // Pieces without a colour go in bare. A name with one is wrapped again, where the doubled braces
  // of the format stand for single ones.
  std::string colored;
  for (const LootPiece& piece : lootPieces(text)) {
    const std::string color = piece.colorText();
    colored += color.empty() ? std::string(piece.text) : fmt::format("{{{}, {}}}", piece.text, color);
  }
  return colored;
}

}  // namespace

void publishItemWorth(ScriptHost& host) {
  Record colors;
  for (const auto& [name, rarity] : kRarities) colors.set(name, rarityColor(rarity).text());
  // The lambda is there for getTierClip because a default argument is not part of a function's
  // type.
  host.setGlobal("ItemsDatabase", Record{{"rarityColors", colors},
                                         {"setRarityItem", toCallable(setRarityItem)},
                                         {"getColorForRarity", toCallable(colorForRarity)},
                                         {"setColorLootMessage", toCallable(coloredLoot)},
                                         {"getTierClip", toCallable([](int tier) { return tierClip(tier); })},
                                         {"setTier", toCallable(setTier)}});
  lua_State* L = host.state();
  // The table must exist by now, as the raw C function is added to it afterwards. lua_setfield
  // takes the function off the stack and the pop removes the table, so the stack is left as it
  // was.
  lua_getglobal(L, "ItemsDatabase");
  lua_pushcfunction(L, clipAndImagePath);
  lua_setfield(L, -2, "getClipAndImagePath");
  lua_pop(L, 1);
}

}  // namespace qn::gamelib

/*
 * Turns the server's outfit offer into lists of choices and connects them with a look. chosenIn
 * reads the same field that putOn writes, so an id from choicesOf can be compared with a look and
 * put on it. showChoice uses putOn too, to dress a sample figure for the entry.
 */
#include "modules/game_outfit/choices.h"

#include "engine/base/translate.h"
#include "engine/view/creature_view.h"
#include "modules/game_attachedeffects/effect_catalogue.h"
#include "modules/game_outfit/outfit_settings.h"

namespace qn::game_outfit {
namespace {

constexpr std::uint8_t kOwned = 0;

/// The number in an outfit; shaders have a name instead.
auto& numberIn(auto& look, Aspect aspect) {
  // Deduced types let one switch serve a const look in chosenIn and a writable one in putOn; each
  // returned field must therefore have the same type. Callers must handle Shader first, or they
  // get the outfit's type.
  switch (aspect) {
    case Aspect::Mount:
      return look.mount.value;
    case Aspect::Familiar:
      return look.familiar.value;
    case Aspect::Wings:
      return look.wings.value;
    case Aspect::Aura:
      return look.auras.value;
    case Aspect::Effects:
      return look.effects.value;
    default:
      return look.type;
  }
}

std::vector<Choice> effectChoices(const std::vector<event::EffectChoice>& offered) {
  // Without the catalogue the effects can still be chosen by id, but all bear the text for none.
  const auto* catalogue = loaded<EffectCatalogue>();
  std::vector<Choice> choices{{0, tr("None (look)")}};
  for (const auto& effect : offered)
    choices.push_back({effect.effectId, catalogue ? catalogue->getName(effect.effectId) : tr("None (look)")});
  return choices;
}

/// What an entry shows: a figure or a picture, or neither.
struct Sample {
  Outfit figure = {};
  std::string image = {};
};

Sample sampleOf(Aspect aspect, const Choice& choice, const Outfit& look) {
  const auto alone = [](const Value& lookType) {
    return Sample{{.type = static_cast<std::uint16_t>(lookType.whole())}};
  };
  if (aspect == Aspect::Mount || aspect == Aspect::Familiar) return alone(choice.id);
  if (aspect != Aspect::Outfit && aspect != Aspect::Shader) {
    const auto* catalogue = loaded<EffectCatalogue>();
    const auto category = catalogue ? catalogue->getCategory(choice.id) : std::nullopt;
    // An unknown effect, or no catalogue, gives an empty sample. Categories other than the two
    // below fall through to a figure that wears the effect.
    if (!category) return {};
    if (category == ThingCategory::Creature) return alone(catalogue->thingId(choice.id));
    if (category == ThingCategory::ExternalTexture) return {.image = *catalogue->getTexture(choice.id)};
  }
  // Only type, colours and addons are copied, so the sample shows the offered piece without the
  // look's mount or other effects.
  Outfit figure{look.type, 0, look.head, look.body, look.legs, look.feet, look.addons};
  putOn(figure, aspect, choice);
  return {figure};
}

}  // namespace

const char* rowOf(Aspect aspect) {
  constexpr const char* kRows[] = {"outfit", "mount", "familiar", "wings", "aura", "effects", "shader"};
  // The names stand in the order of Aspect, so a new enumerator needs its name at the same place:
  // Wings is 3 and gives "wings".
  return kRows[static_cast<int>(aspect)];
}

std::vector<Choice> choicesOf(Aspect aspect, const event::OutfitWindow& offer) {
  std::vector<Choice> choices;
  switch (aspect) {
    case Aspect::Outfit:
      // The mask keeps the two lowest addon bits, so 7 becomes 3.
      for (const auto& outfit : offer.outfits)
        choices.push_back({outfit.lookType, outfit.name, outfit.state, static_cast<std::uint8_t>(outfit.addons & 3)});
      break;
    case Aspect::Mount:
      choices.push_back({0, tr("None (look)"), kOwned});
      for (const auto& mount : offer.mounts) choices.push_back({mount.lookType, mount.name, mount.state});
      break;
    case Aspect::Familiar:
      choices.push_back({0, tr("None (look)")});
      for (const auto& familiar : offer.familiars) choices.push_back({familiar.lookType, familiar.name});
      break;
    case Aspect::Wings:
      return effectChoices(offer.wings);
    case Aspect::Aura:
      return effectChoices(offer.auras);
    case Aspect::Effects:
      return effectChoices(offer.effects);
    case Aspect::Shader:
      // The plain shader stands first, and the loop skips it, so it is listed once even if the
      // server offers it.
      choices.push_back({kPlainShader, kPlainShader});
      for (const auto& shader : offer.shaders)
        if (shader.name != kPlainShader) choices.push_back({shader.name, shader.name});
  }
  return choices;
}

Value chosenIn(const Outfit& look, Aspect aspect) {
  return aspect == Aspect::Shader ? Value(*look.shader) : Value(numberIn(look, aspect));
}

void putOn(Outfit& look, Aspect aspect, const Choice& choice) {
  if (aspect == Aspect::Shader)
    look.shader.value = choice.id.text() == kNone ? kPlainShader : choice.id.text();
  else
    numberIn(look, aspect) = static_cast<std::uint16_t>(choice.id.whole());
  // Other choices carry 0 addons, which must not overwrite those of the outfit.
  if (aspect == Aspect::Outfit) look.addons = choice.addons;
}

void showChoice(Widget& entry, Aspect aspect, const Choice& choice, const Outfit& look) {
  entry.setId(choice.id.asText());
  entry.setOn(!choice.isOwned());
  entry.setTooltip(choice.isOwned() ? "" : tr("You do not own this."));
  entry.find("name").setText(choice.name);
  const Sample sample = sampleOf(aspect, choice, look);
  auto& view = entry.find<CreatureView>("outfit");
  view.setOutfit(sample.figure);
  // The icon is set to null for a figure, so an entry that is filled again loses its former
  // picture.
  view.change(&ComputedStyle::icon, sample.image.empty() ? nullptr : Image::load(sample.image));
}

}  // namespace qn::game_outfit

/*
 * Registers attached effects for scripts, keeps their configs by id and applies them while a game
 * runs. A registration goes through add, which writes the base config into the registered effect
 * and stores it in configs_, where overrides for a certain look are set as well. During a game,
 * attaching, detaching and a change of outfit look up the config for the owner's look, and that
 * decides what is applied and which hook runs. The manager has to be published before effects.lua
 * runs, since that script registers through it.
 */
#include "modules/game_attachedeffects/effect_catalogue.h"

#include "engine/base/log.h"
#include "engine/game/world.h"
#include "engine/script/results.h"
#include "engine/script/script_host.h"
#include "modules/game_attachedeffects/effect_config.h"

namespace qn {

using namespace game_attachedeffects;

namespace {

// The key under which overrides are found: a category with the outfit type or the item id. Any
// other owner, such as an effect that carries effects itself, gets the invalid category and 0.
AppearanceConfigs::Look lookOf(Object& owner) {
  if (const auto* creature = dynamic_cast<Creature*>(&owner))
    return {static_cast<int>(ThingCategory::Creature), creature->outfit().type};
  if (const auto* item = dynamic_cast<Item*>(&owner)) return {static_cast<int>(ThingCategory::Item), item->data().id};
  return {static_cast<int>(ThingCategory::Invalid), 0};
}

/// A copy, since hooks attach and detach.
std::vector<Ref<AttachedEffect>> effectsOf(const Object& owner) {
  const Attachments* attached = Attachments::find(owner);
  return attached ? attached->effects() : std::vector<Ref<AttachedEffect>>();
}

}  // namespace

MODULE(game_attachedeffects, EffectCatalogue, 1010)

Class& EffectCatalogue::type() {
  static Class c = Class::of<EffectCatalogue>("EffectCatalogue", Controller::type())
                       .operation("getCategory", &EffectCatalogue::getCategory)
                       .operation("getTexture", &EffectCatalogue::getTexture)
                       .operation("getName", &EffectCatalogue::getName)
                       .operation("thingId", &EffectCatalogue::thingId);
  return c;
}

void EffectCatalogue::onInit() {
  publishManager();
  runCatalogue(folder(), "effects.lua");
}

void EffectCatalogue::onTerminate() {
  AttachedEffects::the().clear();
  // Scripts that look the manager up from now on find none; functions that they have kept still
  // work on the catalogue they hold.
  ScriptHost::the().setGlobal("AttachedEffectManager", {});
}

void EffectCatalogue::publishManager() {
  const Ref<EffectCatalogue> self = this;  // scripts may keep a function after the module has ended
  const auto overrides = [self](int category, int thingId) {
    // Scripts call it with a colon, as in overrides:set(2, {speed = 9}), so the first argument is
    // the table itself and is passed over.
    const auto set = [=](const Value&, int id, const Value& config) {
      if (!self->configs_.setOverride({category, thingId}, id, config)) error("Invalid Attached Effect ID({})", id);
    };
    return Value(Record{{"set", toCallable(set)}});
  };
  ScriptHost& host = ScriptHost::the();
  host.setGlobal("g_attachedEffects", &AttachedEffects::the());
  host.setGlobal(
      "AttachedEffectManager",
      Record{{"get", toCallable([self](int id) { return self->configs_.entry(id); })},
             {"register", toCallable([self](int id, const std::string& name, const Value& thingId, int category,
                                            const Value& config) { self->add(id, name, thingId, category, config); })},
             {"registerThingConfig", toCallable(overrides)},
             {"getConfig", toCallable([self](int id, int category, int thingId) {
                return self->getConfig(id, {category, thingId});
              })},
             {"executeThingConfig", toCallable([self](AttachedEffect& effect, int category, int thingId) {
                executeConfig(effect, self->getConfig(effect.id(), {category, thingId}));
              })},
             {"getDataThing", toCallable([](Object& owner) {
                const auto [category, thingId] = lookOf(owner);
                return several(category, thingId);
              })}});
}

// A config that is no table raises an error. A category out of range or a failed registration ends
// quietly and leaves no entry, so later lookups do not know the id.
void EffectCatalogue::add(int id, const std::string& name, const Value& thingId, int category, const Value& config) {
  if (!config.isTable()) throw std::runtime_error("an attached effect needs a config");
  if (category < 0 || category > static_cast<int>(ThingCategory::ExternalTexture)) return;
  const auto kind = static_cast<ThingCategory>(category);
  // For an external texture the thing id is the path of a picture; otherwise it is a number, or -1
  // if it does not read as one.
  const Ref<AttachedEffect> effect = kind == ThingCategory::ExternalTexture
                                         ? AttachedEffects::the().registerByImage(id, name, thingId.text())
                                         : AttachedEffects::the().registerByThing(id, name, wholeOr(thingId, -1), kind);
  if (!effect) return;
  // The registered effect takes on the base config here, which is why onAttachment has only
  // overrides left to apply.
  executeConfig(*effect, config);
  configs_.add(id, {{"id", id}, {"name", name}, {"thingId", thingId}, {"thingCategory", category}, {"config", config}});
}

// Lookups

Value EffectCatalogue::fieldOf(const Value& id, const char* name) const {
  // Only a real number is looked up: 2 finds its entry, while the text "2" finds none.
  return id.isNumber() ? configs_.entry(wholeOr(id, 0)).record().get(name) : Value();
}

std::optional<ThingCategory> EffectCatalogue::getCategory(const Value& id) const {
  const Value category = fieldOf(id, "thingCategory");
  return category.isNone() ? std::nullopt : std::optional(static_cast<ThingCategory>(category.whole()));
}

std::optional<std::string> EffectCatalogue::getTexture(const Value& id) const {
  // An id without an entry has no category, which differs from ExternalTexture, so it gives none
  // as well.
  return getCategory(id) == ThingCategory::ExternalTexture ? std::optional(thingId(id).text()) : std::nullopt;
}

std::string EffectCatalogue::getName(const Value& id) const {
  return getCategory(id) ? fieldOf(id, "name").text() : "None";
}

// Asks for the category first, since every stored entry has one; that tells an unknown id from a
// registered one.
Value EffectCatalogue::thingId(const Value& id) const { return getCategory(id) ? fieldOf(id, "thingId") : "None"; }

Value EffectCatalogue::getConfig(int id, AppearanceConfigs::Look look) const {
  Value config = configs_.config(look, id);
  if (config.isNone()) debug("[AttachedEffect]getConfig: No config registered for effect ID {}", id);
  return config;
}

// During a game

void EffectCatalogue::onGameStart() {
  // Effects that came with the first map are detached silently, and attached again once the hooks exist.
  std::vector<std::pair<Ref<Creature>, Ref<AttachedEffect>>> early;
  // An effect whose id is not registered gives no fresh one, and so stays attached as it is.
  for (Creature* creature : world().creatures())
    for (const Ref<AttachedEffect>& effect : effectsOf(*creature))
      if (Ref<AttachedEffect> fresh = AttachedEffects::the().effectById(effect->id()))
        early.emplace_back(creature, fresh);
  // This must come before the hooks are connected, or onDetach would run. The attaching at the end
  // must come after them, so that each effect gets its override and its onAttach.
  for (const auto& [creature, effect] : early) Attachments::detach(*creature, effect->id());

  connectEvery(phase(), &AttachedEffect::attached,
               [this](AttachedEffect& effect, Object& owner) { onAttachment(effect, owner, true); });
  connectEvery(phase(), &AttachedEffect::detached,
               [this](AttachedEffect& effect, Object& owner) { onAttachment(effect, owner, false); });
  // For effects that stay on through a change of look, so that no attaching would bring them the
  // new config. hidesOwner is reset first because executeConfig can turn it on but not off. If
  // type 7 has an override with speed 3 that hides the owner, and type 8 has none, going from 7 to
  // 8 puts the flag back to the registered value and then applies the base speed.
  connectEvery(phase(), &Creature::outfitChanged, [this](Creature& creature, const Outfit&, const Outfit& before) {
    const AppearanceConfigs::Look old{static_cast<int>(ThingCategory::Creature), before.type};
    for (const Ref<AttachedEffect>& effect : effectsOf(creature)) {
      const Ref<AttachedEffect> registered = AttachedEffects::the().effectById(effect->id());
      // What the old look alone has hidden is seen again.
      if (registered && getConfig(effect->id(), old).plain().record().get("hideOwner").flag())
        effect->hidesOwner = registered->hidesOwner;
      executeConfig(*effect, getConfig(effect->id(), lookOf(creature)));
    }
  });
  for (const auto& [creature, effect] : early) Attachments::attach(*creature, effect);
}

// The config is looked up anew for the look that the owner has now, so after a change of outfit
// onDetach can come from another config than onAttach did.
void EffectCatalogue::onAttachment(AttachedEffect& effect, Object& owner, bool isAttached) {
  const char* hook = isAttached ? "onAttach" : "onDetach";
  const AppearanceConfigs::Look look = lookOf(owner);
  const Value config = getConfig(effect.id(), look).plain();
  if (config.isNone())
    return debug("[AttachedEffect] {}: No config found for effect ID {} (category: {}, thingId: {})", hook, effect.id(),
                 look.first, look.second);
  // Applied before the hook runs, so that the hook finds the override's values in place and can
  // still change them.
  if (isAttached && config.record().get("isThingConfig").flag()) executeConfig(effect, config);
  runHook(config.record(), hook, effect, owner);
}

}  // namespace qn

#pragma once

#include "engine/view/attached_effect.h"
#include "modules/gamelib/appearance_configs.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The wings, auras and other effects that this client knows. effects.lua and the scripts in configs/ register them
/// with `AttachedEffectManager`; during a game their hooks run and their overrides apply.
class EffectCatalogue : public Controller {
  OBJECT(EffectCatalogue)
 public:
  /// None for an id that is not registered.
  std::optional<ThingCategory> getCategory(const Value& id) const;
  /// The path of an effect that is a picture.
  std::optional<std::string> getTexture(const Value& id) const;
  /// "None" for an id that is not registered, here and below.
  std::string getName(const Value& id) const;
  Value thingId(const Value& id) const;

 protected:
  void onInit() override;
  void onGameStart() override;
  void onTerminate() override;

 private:
  void publishManager();
  void add(int id, const std::string& name, const Value& thingId, int category, const Value& config);
  Value fieldOf(const Value& id, const char* name) const;
  Value getConfig(int id, AppearanceConfigs::Look look) const;
  void onAttachment(AttachedEffect& effect, Object& owner, bool isAttached);

  AppearanceConfigs configs_;
};

}  // namespace qn

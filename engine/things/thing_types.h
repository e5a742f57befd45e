#pragma once

#include <map>

#include "engine/things/sprite_file.h"
#include "engine/things/thing_type.h"

namespace qn {

struct Definitions;

/// The game's data files: types of things, their sprites, races, what traders ask and pay. Scripts know it as g_types.
///
/// Every query is harmless without data and for ids that do not exist, which come from users and servers. Loading
/// gives false, a log line, and nothing left of the file's kind of data, when a file is missing or broken.
class ThingTypes : public Object {
  OBJECT(ThingTypes)
 public:
  static ThingTypes& the();

  // Versions below 1281 have two files. Their bytes depend on the features GameSpritesU32, GameEnhancedAnimations and
  // GameIdleAnimations.
  bool loadDefinitions(const std::string& base, const Dialect& dialect);
  bool loadSprites(const std::string& base, const Dialect& dialect);
  // Later ones have a folder whose "catalog-content.json" names them. Appearances bring their sprites, and may also be
  // given as a file without its ".dat".
  bool loadAppearances(const std::string& place, const Dialect& dialect);
  bool loadStaticData(const std::string& folder, const Dialect& dialect);
  /// Finds the list of weapon proficiencies in a version's folder.
  bool resolveProficiencyFile(const std::string& folder);
  /// Its path; empty before a version was set that has one.
  const std::string& proficiencyFile() const { return proficiencyFile_; }
  void clear();

  std::uint32_t definitionsSignature() const { return definitionsSignature_; }
  std::uint32_t spritesSignature() const { return sprites_.signature(); }
  int contentRevision() const { return revision_; }
  /// Changes whenever types or sprites do, so that caches of them know when to rebuild.
  int edition() const { return edition_; }

  /// None for an unknown id.
  ThingType* thingType(int id, ThingCategory category = ThingCategory::Item) const;
  /// Every type of a category with an attribute, by rising id.
  std::vector<ThingType*> itemTypes(ThingCategory category, ThingAttribute attribute) const;
  std::vector<ThingType*> itemTypesWithProficiency() const;

  std::optional<Race> race(int id) const;
  /// Those whose name contains the text, whatever the case, by rising id.
  std::vector<Race> racesByName(const std::string& text) const;
  const std::vector<HouseFacts>& houses() const { return houses_; }
  std::optional<std::string> marketName(int itemId) const;

  const SpriteFile& sprites() const { return sprites_; }

  // The same from bytes.
  void setDefinitions(Definitions definitions);
  void setSprites(SpriteFile sprites) {
    sprites_ = std::move(sprites);
    ++edition_;
  }
  void setStaticData(const StaticData& data);

 private:
  template <class Read>
  bool load(const std::string& path, Read&& read);

  std::array<std::vector<Ref<ThingType>>, kThingCategories> types_;  // by id, with gaps
  std::map<int, Race> races_;
  std::vector<HouseFacts> houses_;
  SpriteFile sprites_;
  std::uint32_t definitionsSignature_ = 0;
  int revision_ = 0;
  int edition_ = 0;
  std::string proficiencyFile_;
};

}  // namespace qn

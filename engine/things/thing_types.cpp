/*
 * Turns a version's data files into tables of thing types, races, houses and sprites, and answers
 * lookups in them. Each loader first empties the tables it fills, then hands load() a callback
 * that parses the file before it calls a setter, so a file that throws midway leaves nothing half
 * filled. Sales are attached to item types that already exist, so static data have to be loaded
 * after the definitions, and loading definitions again replaces them.
 */
#include "engine/things/thing_types.h"

#include "engine/base/log.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/things/definitions.h"

namespace qn {
namespace {

/// The file of a kind that the folder's catalogue names; empty, and a log line, when there is none.
std::string catalogued(const std::string& folder, std::string_view kind) {
  const std::string catalog = folder + "/catalog-content.json";
  try {
    // A missing catalogue is decoded as JSON null, so it too ends in a log line and an empty path.
    const Value content = jsonDecode(Files::the().read(catalog).value_or("null"));
    for (const Value& entry : content.list())
      if (entry.record().get("type").text() == kind) return folder + "/" + entry.record().get("file").text();
    error("{} names no {}", catalog, kind);
  } catch (const std::exception& failure) {
    error("{}: {}", catalog, failure.what());
  }
  return {};
}

}  // namespace

Class& ThingTypes::type() {
  static Class c = Class::of<ThingTypes>("ThingTypes", Object::type())
                       .operation("getThingType", &ThingTypes::thingType)
                       .operation("getItemTypes", &ThingTypes::itemTypes)
                       .operation("getRace", &ThingTypes::race)
                       .operation("getMarketName", &ThingTypes::marketName)
                       .property("proficiencyFile", &ThingTypes::proficiencyFile)
                       .property("definitionsSignature", &ThingTypes::definitionsSignature)
                       .property("spritesSignature", &ThingTypes::spritesSignature)
                       .property("contentRevision", &ThingTypes::contentRevision)
                       .nameSpace();
  return c;
}

ThingTypes& ThingTypes::the() {
  static Ref<ThingTypes> types = make<ThingTypes>();
  return *types;
}

// The callback gets the opened file as an rvalue: it may take it by value and keep it, as the
// sprite loaders do, or just read it through a reference. The caller has to empty its tables
// beforehand, since a failure here only logs and gives false.
template <class Read>
bool ThingTypes::load(const std::string& path, Read&& read) {
  if (path.empty()) return false;  // which its catalogue has reported
  auto file = LargeFile::open(path);
  if (!file) {
    error("{}: there is no such file", path);
    return false;
  }
  try {
    read(*std::move(file));
    return true;
  } catch (const std::exception& failure) {
    error("{}: {}", path, failure.what());
    return false;
  }
}

bool ThingTypes::loadDefinitions(const std::string& base, const Dialect& dialect) {
  // Comes before the file is opened, so that a missing file leaves no old types either. Empty
  // definitions also drop the races, houses and sales.
  setDefinitions({});
  return load(base + ".dat", [&](const LargeFile& file) { setDefinitions(readDefinitions(file.read(), dialect)); });
}

bool ThingTypes::loadSprites(const std::string& base, const Dialect& dialect) {
  setSprites({});
  return load(base + ".spr", [&](LargeFile file) { setSprites(SpriteFile(std::move(file), dialect)); });
}

bool ThingTypes::loadAppearances(const std::string& place, const Dialect& dialect) {
  if (Files::the().exists(place + ".dat")) return loadDefinitions(place, dialect);
  clear();
  // Both names are looked up before either file is opened, so a catalogue that lacks both logs
  // both.
  const std::string types = catalogued(place, "appearances"), sprites = catalogued(place, "sprites");
  const bool loaded =
      load(types, [&](const LargeFile& file) { setDefinitions(readDefinitions(file.read(), dialect)); }) &&
      load(sprites, [&](LargeFile file) { setSprites(SpriteFile(std::move(file), dialect)); });
  // When only the sprites fail, the new types are already in place and have to go again.
  if (!loaded) clear();
  return loaded;
}

bool ThingTypes::loadStaticData(const std::string& folder, const Dialect& dialect) {
  setStaticData({});
  return load(catalogued(folder, "staticdata"), [&](const LargeFile& file) {
    // The file belongs to the version: its outfits know nothing of what a server has switched on since.
    const Dialect ofVersion = Dialect::of(dialect.version);
    const std::string bytes = file.read();
    InputMessage in(bytes, ofVersion);
    StaticData data;
    readFrom(in, data);
    // Has to come before the setter: throwing here keeps the tables as empty as they were made
    // above.
    if (in.unread() > 0) throw BrokenMessage("the file is longer than its content");
    setStaticData(data);
  });
}

bool ThingTypes::resolveProficiencyFile(const std::string& folder) {
  proficiencyFile_.clear();
  const auto names = Files::the().list(folder);
  // The loop does not stop at a match, so of several such files the last one listed is kept. A
  // folder that cannot be listed counts as empty.
  for (const std::string& name : names.value_or(std::vector<std::string>()))
    if (name.starts_with("proficiencies-") && name.ends_with(".json")) proficiencyFile_ = folder + "/" + name;
  return !proficiencyFile_.empty();
}

void ThingTypes::clear() {
  setDefinitions({});
  setSprites({});
}

void ThingTypes::setDefinitions(Definitions definitions) {
  definitionsSignature_ = definitions.signature;
  revision_ = definitions.revision;
  ++edition_;
  for (std::size_t category = 0; category < kThingCategories; ++category) {
    auto& types = types_[category];
    types.clear();
    for (ThingRecord& record : definitions.things[category]) {
      // Read before the record is moved from. The table grows to fit the id: 3264 as the first one
      // makes 3265 slots, all null but the last, and 3031 then fills a gap. A second record with
      // the same id replaces the first.
      const std::size_t id = record.id;
      if (id >= types.size()) types.resize(id + 1);
      types[id] = make<ThingType>(ThingCategory(category), std::move(record));
    }
  }
  // Must follow the loop, because sales are stored in the types just made.
  setStaticData(definitions.staticData.value);
}

void ThingTypes::setStaticData(const StaticData& data) {
  houses_ = data.houses;
  races_.clear();
  for (const Race& race : data.races)
    if (race.id != 0) races_[race.id] = race;
  // The new list touches only the items it names, so the sales of all others are wiped first.
  // Items without a type are skipped, and one listed twice keeps its last list.
  for (const auto& type : types_[0])
    if (type) type->setNpcSales({});
  for (const ItemSales& item : data.sales)
    if (ThingType* type = thingType(item.item)) type->setNpcSales(item.sales);
}

ThingType* ThingTypes::thingType(int id, ThingCategory category) const {
  // Scripts can pass any number as a category, so it is checked before it indexes the array. A gap
  // among the ids gives null just as an id past the end does.
  if (std::size_t(category) >= kThingCategories) return nullptr;
  const auto& types = types_[std::size_t(category)];
  return id >= 0 && std::size_t(id) < types.size() ? types[id].get() : nullptr;
}

std::vector<ThingType*> ThingTypes::itemTypes(ThingCategory category, ThingAttribute attribute) const {
  std::vector<ThingType*> found;
  if (std::size_t(category) >= kThingCategories) return found;
  // Slots are indexed by id, so walking them in order gives rising ids; gaps are null and must be
  // skipped.
  for (const auto& type : types_[std::size_t(category)])
    if (type && type->has(attribute)) found.push_back(type.get());
  return found;
}

std::vector<ThingType*> ThingTypes::itemTypesWithProficiency() const {
  std::vector<ThingType*> found;
  for (const auto& type : types_[0])
    if (type && type->equipment().proficiencyId > 0) found.push_back(type.get());
  return found;
}

std::optional<Race> ThingTypes::race(int id) const {
  const auto found = races_.find(id);
  return found == races_.end() ? std::nullopt : std::optional(found->second);
}

std::vector<Race> ThingTypes::racesByName(const std::string& text) const {
  std::vector<Race> found;
  for (const auto& [id, race] : races_)
    if (containsIgnoringCase(race.name, text)) found.push_back(race);
  return found;
}

std::optional<std::string> ThingTypes::marketName(int itemId) const {
  const ThingType* type = thingType(itemId);
  if (!type || type->cyclopediaName().empty()) return std::nullopt;
  return type->cyclopediaName();
}

}  // namespace qn

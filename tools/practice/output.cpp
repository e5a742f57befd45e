/*
 * Reads the sources of the practice world, builds the catalogue and the town from them, and writes
 * the files that the game, its modules and the world's scripts load. The catalogue comes first,
 * because the town, the houses and the sheets are made from it. The facts must hold the houses
 * before any definitions are written. A checksum over sources and program, kept beside the
 * results, lets a run end early when nothing has changed.
 */
#include "tools/practice/output.h"

#include <fmt/format.h>

#include <filesystem>
#include <stdexcept>

#include "engine/system/data.h"
#include "engine/system/files.h"
#include "practice/shop_looks.h"
#include "tools/practice/item_tables.h"
#include "tools/practice/survey.h"
#include "tools/practice/tile_package.h"
#include "tools/practice/town.h"

namespace qn::art {
namespace {

constexpr const char* kStamp = "/practice/made-from";

void write(const std::string& path, std::string_view content) {
  std::filesystem::create_directories(std::filesystem::path(path).parent_path());
  if (!writeWhole(path, content)) throw std::runtime_error("cannot write " + path);
}

/// The first bytes of a file's checksum: the same things always have the same signature.
std::uint32_t signatureOf(std::string_view content) {
  // Eight hexadecimal digits are 32 bits: "0000001f" gives 31.
  return static_cast<std::uint32_t>(std::stoul(sha256(content).substr(0, 8), nullptr, 16));
}

struct DataFiles {
  std::string definitions, sprites;
};

DataFiles filesFor(const Catalogue& things, const StaticData& facts, const Dialect& dialect) {
  Definitions definitions = things.definitions();
  definitions.staticData.value = facts;
  // A signature cannot cover itself, so the content is written once to compute it and again to
  // carry it. The sprites go the same way, first with 0 in its place.
  definitions.signature = signatureOf(writeDefinitions(definitions, dialect));
  const auto& sprites = things.sprites().sprites();
  const std::string plain = SpriteFile::write(0, sprites, dialect);
  return {writeDefinitions(definitions, dialect), SpriteFile::write(signatureOf(plain), sprites, dialect)};
}

/// Later versions name their files in a catalogue, each with its checksum.
void writeFolder(const std::string& out, int version, const Catalogue& things, const StaticData& facts,
                 const std::string& proficiencies) {
  const std::string folder = fmt::format("{}/data/things/{}", out, version);
  std::filesystem::remove_all(folder);  // files of before have other names
  const Dialect dialect = Dialect::of(version);
  const DataFiles files = filesFor(things, facts, dialect);
  OutputMessage staticData(dialect);
  writeTo(staticData, facts);

  List catalog;
  const auto add = [&](const char* type, const char* extension, const std::string& content) {
    // The name follows from the content, so a changed file gets another name, and the catalogue
    // has to be written after the files it lists.
    const std::string name = fmt::format("{}-{}{}", type, sha256(content).substr(0, 16), extension);
    write(folder + "/" + name, content);
    catalog.push_back(Record{{"type", type}, {"file", name}});
  };
  add("appearances", ".dat", files.definitions);
  add("sprites", ".spr", files.sprites);
  add("staticdata", ".dat", staticData.bytes());
  if (dialect.has(Feature::GameProficiency)) add("proficiencies", ".json", proficiencies);
  const std::string content = jsonEncode(catalog, 2);
  write(folder + "/catalog-content.json", content);
  // This checksum is of the catalogue alone; the catalogue's names in turn hold the checksums of
  // the files.
  write(folder + "/assets.json.sha256", sha256(content));
}

/// For the world's scripts.
std::string mountList(const Catalogue& things) {
  std::string list = "<mounts>\n";
  // Among the creatures' looks only those in one of the two groups of mounts are listed. The id of
  // a mount is its look's id less a fixed distance.
  for (const ThingRecord& look : things.definitions().things[std::size_t(ThingCategory::Creature)])
    if (practice::kTownMounts.holds(look.id) || practice::kShopMounts.holds(look.id))
      list += fmt::format("  <mount id=\"{}\" clientid=\"{}\" name=\"{}\"/>\n", look.id - practice::kMountIdToLook,
                          look.id, look.name);
  return list + "</mounts>\n";
}

}  // namespace

void makeWorld(const std::string& source, const std::string& out) {
  // On Linux this path is the running program itself, so a newly built program makes the world
  // anew even from the same sources.
  std::string texts[4], all = readText("/proc/self/exe");  // the program is a part of what is made
  const char* names[] = {"things.txt", "creatures.txt", "town.txt", "proficiencies.json"};
  for (int i = 0; i < 4; ++i) all += texts[i] = readText(source + "/" + names[i]);
  const std::string wares = readText(source + "/wares.txt");
  // The wares are read as further rows of the creatures' table. They joined the text after it was
  // added to the stamp's input, which is why the checksum below takes them separately.
  texts[1] += wares;
  const std::string stamp = sha256(all + wares);
  // Only the stamp is compared, not the files: to replace a lost result, remove the stamp too.
  if (std::filesystem::exists(out + kStamp) && readText(out + kStamp) == stamp) {
    fmt::print("The practice world is up to date.\n");
    return;
  }

  const std::vector<Row> thingRows = readTable(texts[0], 3), creatureRows = readTable(texts[1], 3);
  TilePackage tiles;
  const Catalogue things(thingRows, creatureRows, tiles);
  fmt::print("{} items, {} creatures, {} sprites\n", things.definitions().things[0].size(),
             things.definitions().things[1].size(), things.sprites().sprites().size());

  const TownMap town = makeTown(texts[2], things, thingRows, creatureRows);
  StaticData facts = things.definitions().staticData.value;
  // Each house goes into the facts and also gets a picture of its ground floor's plan, named by
  // the same id.
  for (const auto& [house, place] : housesToLet(texts[2], town, things)) {
    facts.houses.push_back(house);
    write(fmt::format("{}/modules/game_cyclopedia/images/houses/{}.png", out, house.id), planOf(place, town, things));
  }
  const DataFiles files = filesFor(things, facts, Dialect::of(860));
  write(out + "/data/things/860/Quend.dat", files.definitions);
  write(out + "/data/things/860/Quend.spr", files.sprites);
  const auto sheets = satelliteSheets(town, things);
  for (int version : {1332, 1525}) {
    // The folder is emptied here, so the sheets can only be written into it afterwards.
    writeFolder(out, version, things, facts, texts[3]);
    for (const auto& [name, picture] : sheets) write(fmt::format("{}/data/things/{}/{}", out, version, name), picture);
  }
  write(out + "/practice/town.map", writeTown(town));
  fmt::print("{}: {} floors, {} places, {} citizens, {} kinds of squares\n", town.name, town.floors.size(),
             town.places.size(), town.citizens.size(), town.stacks.size());
  write(out + "/practice/proficiencies.json", texts[3]);
  write(out + "/practice/data/XML/mounts.xml", mountList(things));
  write(out + "/mods/game_bot/default_configs/Ulvane_4.8/Ulvane/items.lua", itemTablesScript(thingRows));
  // The stamp comes last: when a step before it throws, the old stamp or none remains, and the
  // next run starts over.
  write(out + kStamp, stamp);
}

}  // namespace qn::art

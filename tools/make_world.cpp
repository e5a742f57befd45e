// Makes the practice world's game data and its town, and draws them.
//
//   make-world OUT                                       makes what is not there yet
//   make-world OUT --picture FILE.png X,Y WIDTHxHEIGHT [FLOOR] [inside]
//   make-world OUT --things FILE.png [CATEGORY]

#include <fmt/format.h>

#include <cstdio>

#include "engine/things/definitions.h"
#include "engine/system/files.h"
#include "tools/world/output.h"
#include "tools/world/preview.h"
#include "tools/world/table.h"

namespace {

using namespace qn;

// Reads back the files that makeWorld() left in OUT, so it must run after it. The words start at
// the option, and words[1] is the PNG file. A missing word makes at() throw, which main() reports.
void draw(const std::string& out, const std::vector<std::string>& words) {
  const Dialect dialect = Dialect::of(860);
  const auto types = make<ThingTypes>();
  types->setDefinitions(readDefinitions(art::readText(out + "/data/things/860/Quend.dat"), dialect));
  types->setSprites(SpriteFile(art::readText(out + "/data/things/860/Quend.spr"), dialect));

  art::Picture picture;
  if (words[0] == "--things") {
    picture = art::drawThings(*types, ThingCategory(words.size() > 2 ? std::stoi(words[2]) : 0));
  } else {
    const TownMap town = readTown(art::readText(out + "/world/town.map"));
    art::View view;
    // "1090,1090" and "30x20" set x and y to 1090, the width to 30 and the height to 20. sscanf
    // returns how many numbers it filled, so "1090" alone gives 1 and is refused.
    if (std::sscanf(words.at(2).c_str(), "%d,%d", &view.area.x, &view.area.y) != 2 ||
        std::sscanf(words.at(3).c_str(), "%dx%d", &view.area.width, &view.area.height) != 2)
      throw std::runtime_error("a picture needs a place and a size: 1090,1090 30x20");
    if (words.size() > 4) view.z = std::stoi(words[4]);
    // Any sixth word counts as inside, so the floor has to be given before it.
    view.isInside = words.size() > 5;
    picture = art::drawTown(town, *types, view);
  }
  if (!writeWhole(words.at(1), art::writePng(picture))) throw std::runtime_error("cannot write " + words[1]);
}

}  // namespace

int main(int count, char** arguments) {
  const std::vector<std::string> words(arguments + 1, arguments + count);
  if (words.empty()) {
    fmt::print(stderr, "make-world OUT [--picture FILE.png X,Y WIDTHxHEIGHT [FLOOR] [inside] | --things FILE.png]\n");
    return 2;
  }
  try {
    art::makeWorld(SOURCE_FOLDER, words[0]);
    // OUT and a single further word draw nothing, as an option needs its file. OUT itself is
    // dropped, so that draw() finds the option first.
    if (words.size() > 2) draw(words[0], {words.begin() + 1, words.end()});
    return 0;
  } catch (const std::exception& failure) {
    fmt::print(stderr, "The practice world was not made: {}\n", failure.what());
    return 1;
  }
}

#pragma once

#include <map>
#include <string>

#include "practice/map_file.h"
#include "tools/practice/catalogue.h"

namespace qn::art {

/// A square of the town while it is made.
struct Square {
  std::uint16_t ground = 0;
  std::uint16_t joined = 0;  // a wall, rock, hedge or counter: the first id of its kind
  char part = '#';           // of a wall: "#" plain, "o" window, "+" and "-" doors
  bool isStreet = false;
  bool isKept = false;  // nothing grows here
  std::vector<MapItem> items;
};

/// Of a wall: one that is closed, or stands open.
inline bool isDoor(char part) { return part == '+' || part == '-'; }

/// The town while it is made: squares by floor, in the map's own places, counted from its north-western corner.
class Canvas {
 public:
  Canvas(const Catalogue& things, const std::vector<Row>& rows, int width, int height);

  int width() const { return width_; }
  int height() const { return height_; }
  const Catalogue& things() const { return things_; }

  /// Outside the map nothing can be changed.
  Square& at(int x, int y, int z = 7);
  bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < width_ && y < height_; }

  /// Puts a thing on a square: "red apple", or a kind that joins with its neighbours, such as a hedge.
  void put(const std::string& name, int x, int y, int z = 7, int count = 0, const std::string& text = "");
  /// The thing of this name, in which "_" may stand for a blank.
  std::uint16_t id(std::string name) const;
  /// Whether somebody can stand there.
  bool isFree(int x, int y, int z);

  /// Stacks and floors as the server reads them.
  void finish(TownMap& map);

 private:
  struct Kind {
    int rank = 0, border = 0;  // of grounds
    bool isGround = false, joins = false, hasWindows = false;
  };
  const Kind& kindOf(std::uint16_t id) const;
  MapStack stackOf(int x, int y, int z);
  void addBorders(MapStack& stack, int x, int y, int z);
  void addJoined(MapStack& stack, int x, int y, int z);

  const Catalogue& things_;
  std::map<std::uint16_t, Kind> kinds_;
  int width_, height_;
  std::map<int, std::vector<Square>> floors_;
  Square outside_;
};

}  // namespace qn::art

#pragma once

#include <unordered_map>
#include <unordered_set>

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/popup_menu.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/view/minimap_view.h"

namespace qn::game_minimap {

class MinimapMark;

/// A minimap that the player uses: he drags it, zooms by the wheel, changes floors by Ctrl and the wheel, walks by a
/// click, and puts marks on it. Marks of the server appear by themselves.
///
/// It has two views, each with a zoom of its own: beside the game, and over the whole screen.
class Minimap : public MinimapView {
  OBJECT(Minimap)
 public:
  Minimap();

  /// Shows where the character is, on whichever floor is seen.
  void setCrossPosition(const Position& position);
  /// None until it has a position.
  Widget* cross() const { return cross_.get(); }
  /// Back to the character.
  void reset();
  /// The picture moves by so many pixels, but at least by a square each.
  void move(int x, int y);

  bool isFullView() const { return isFullView_; }
  /// Takes on the zoom of that view.
  void setFullView(bool on);

  /// A click leads the character there.
  bool isWalkedByClick() const { return isWalkedByClick_; }
  void setWalkedByClick(bool on) { isWalkedByClick_ = on; }

  /// The menu of a square is about to be shown: others add their entries.
  Signal<"onMenuOpen", PopupMenu&, const Position&> menuOpened;

  // Marks. There is one on a square at the most: the first stays.

  /// The icon is a number from 0 to 19, or the path of a picture. A temporary mark is not kept.
  void addMark(const Position& position, const Value& icon, const std::string& description, bool isTemporary = false);
  MinimapMark* markAt(const Position& position) const;
  void removeMark(const Position& position);
  std::vector<MinimapMark*> marks() const;
  /// Takes on the other's marks; from now on one that is added to either, or removed, is so on both.
  void shareMarksWith(Minimap& other);
  Signal<"onMarkAdd", MinimapMark&> markAdded;
  Signal<"onMarkRemove", const Position&> markRemoved;
  /// Asks for a mark's picture and text. What is entered already stays for the new place.
  void openMarkWindow(const Position& position);
  void closeMarkWindow();

  // Widgets of others on the map, such as the names of places.

  /// It stands on that square from this zoom inwards, once these widgets are shown at all. It ends with the minimap.
  void addAlternative(Widget& widget, const Position& position, int leastZoom = 0);
  void setAlternativesVisible(bool on);

  // Marks and zooms, in the settings. Once loaded, they are stored as they change, and those of another client
  // appear.

  void load();
  void save();

 protected:
  void onSetup() override;
  void onDestroy() override;
  void onVisibilityChange(bool visible) override;
  void onZoomChange(int zoom) override;
  void onCameraPositionChange(const MapPoint&) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseRelease(Point point, MouseButton button) override;
  bool onDragEnter(Point point) override;
  void onDragMove(Point point, Point moved) override;

 private:
  friend class MinimapMark;
  /// False when it is too far.
  bool walkTo(const Position& position) const;
  void takeStoredMarks();
  void storeMarks();
  void noteChange(const Position& position);
  void saveSoon();
  void buildMarkWindow();
  void hideButtons(std::initializer_list<const char*> ids);

  struct Alternative {
    Ref<Widget> widget;
    Position position;
    int leastZoom;
  };
  std::vector<Alternative> alternatives_;
  std::array<int, 2> zooms_ = {1, 2}, storedZooms_ = zooms_;  // beside the game, and full
  bool isFullView_ = false, isWalkedByClick_ = true;
  bool awaitsRelease_ = false;  // no drag has begun since the press
  Point draggedFrom_;
  MapPoint cameraBefore_;
  Weak<Widget> cross_, markWindow_;
  Position newMark_;  // where that window puts it
  Position crossPosition_;
  std::unordered_map<Position, Weak<Widget>> marksByPosition_;
  std::optional<std::unordered_set<Position>> storedMarks_;  // as of the last load or save
  std::unordered_set<Position> changedMarks_;                // since then
  Ref<Event> saving_;
};

/// A mark on a minimap, in the style "MinimapFlag". Its description is its tooltip.
class MinimapMark : public Widget {
  OBJECT(MinimapMark)
 public:
  struct Data {
    Position position;
    Value icon;
    std::string description;
  };
  const Data& data() const { return data_; }
  bool isTemporary() const { return isTemporary_; }

 protected:
  bool onMouseRelease(Point point, MouseButton button) override;

 private:
  friend class Minimap;
  Data data_;
  bool isTemporary_ = false;
};

DESCRIBE(MinimapMark::Data, position, icon, description)

}  // namespace qn::game_minimap

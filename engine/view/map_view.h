#pragma once

#include <cmath>
#include <map>
#include <memory>

#include "engine/graphics/painter.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"
#include "engine/view/creature_plate.h"
#include "engine/view/light_mesh.h"
#include "engine/view/map_painter.h"

namespace qn {

class Framebuffer;

/// How the map's pixels are enlarged.
enum class MapSmoothing {
  None,   // as they are
  Soft,   // blurred into each other
  Crisp,  // even, with edges as sharp as the screen can show; things move in the screen's pixels, not in the map's
};

/// What becomes of the floors above the character, which may hide him.
enum class FloorMode {
  Normal,       // they go when they are in the way
  Fade,         // the same, in a while
  Locked,       // none is ever shown
  Always,       // they stay, whatever they hide
  Transparent,  // they stay, and what is in the way can be seen through
};

/// The game's map: a town or a cave with all who walk there, around the creature that it follows. Several may exist,
/// also outside a game. Other widgets lie over it as its children.
///
/// It is rendered into its own framebuffer, and only again when something has changed or moves.
class MapView : public Widget {
  OBJECT(MapView)
 public:
  MapView();
  ~MapView() override;

  // The camera

  void follow(Creature* creature);
  Creature* followed() const { return followed_.get(); }
  /// Where it looks when it follows nobody.
  void setCenter(const Position& position);
  /// What is meant to be seen at once; at zoom 11 exactly these.
  void setVisibleTiles(int columns, int rows);
  /// Always in the proportion of the visible tiles, or as the widget's room is.
  void setKeepAspectRatio(bool on) { assign(keepsRatio_, on); }
  bool isKeepAspectRatio() const { return keepsRatio_; }
  /// Draws no more than the visible tiles, whatever room there is.
  void setVisibleDimensionLimited(bool on) { assign(isDimensionLimited_, on); }
  bool isVisibleDimensionLimited() const { return isDimensionLimited_; }
  /// Shows no more than what the server keeps up to date.
  void setVisibleRangeLimited(bool on) { assign(isRangeLimited_, on); }
  bool isVisibleRangeLimited() const { return isRangeLimited_; }

  /// Rows of squares that are seen at once, whatever was asked for.
  int zoom() const { return static_cast<int>(std::lround(rowsSeen())); }
  void setZoom(int rows);
  void zoomIn() { setZoom(zoom() - 1); }
  void zoomOut() { setZoom(std::max(zoom_, zoom() + 1)); }
  int maxZoomOut() const { return maxZoomOut_; }
  void setMaxZoomOut(int rows);

  /// The place that is drawn under a point, on whichever floor; none outside the map.
  std::optional<Position> positionAt(Point point) const;
  Tile* tileAt(Point point) const;
  /// Whose figure is seen under a point, the topmost of several: on its way, a creature is between its squares, and
  /// already stands on the next one. Where there is no figure, who stands on the square.
  Creature* creatureAt(Point point) const;
  /// Where a square is drawn, for children that stand over it; none when it is not to be seen.
  std::optional<Rect> tileRect(const Position& position) const;
  bool isInRange(const Position& position) const { return tileRect(position).has_value(); }
  /// How many squares are seen to each side of the middle one, in whole or in part, while the view rests.
  Size reach() const;
  /// Who is to be seen, in the order in which they appeared.
  std::vector<Creature*> spectators() const;

  // What is drawn

  bool areNamesDrawn() const { return parts_.name; }
  void setNamesDrawn(bool on) { assign(parts_.name, on); }
  bool areHealthBarsDrawn() const { return parts_.health; }
  void setHealthBarsDrawn(bool on) { assign(parts_.health, on); }
  bool isManaBarDrawn() const { return parts_.mana; }
  void setManaBarDrawn(bool on) { assign(parts_.mana, on); }
  bool isHarmonyDrawn() const { return parts_.harmony; }
  void setHarmonyDrawn(bool on) { assign(parts_.harmony, on); }
  bool areTextsDrawn() const { return areTextsDrawn_; }
  void setTextsDrawn(bool on) { assign(areTextsDrawn_, on); }

  /// Names and speech stay inside this widget.
  void keepTextsIn(Widget& room);
  /// Messages over the map keep clear of this one wherever it is shown.
  void keepTextsOff(Widget& widget);
  Signal<"onCoverChange", MapView&> coversChanged;
  /// What those widgets take of the map now.
  std::vector<Rect> covers() const;
  /// Where messages stand: speech goes above them.
  void setMessages(std::vector<Rect> messages) { assign(messages_, messages); }
  /// The character in the middle, with his name and bars.
  Rect characterRect() const;
  /// What name and bars take above a creature.
  static int plateHeight();

  bool areLightsDrawn() const { return areLightsDrawn_; }
  void setLightsDrawn(bool on) { assign(areLightsDrawn_, on); }
  double minimumAmbientLight() const { return leastLight_; }
  void setMinimumAmbientLight(double share) { assign(leastLight_, std::clamp(share, 0.0, 1.0)); }

  MapSmoothing antialiasing() const { return smoothing_; }
  void setAntialiasing(MapSmoothing smoothing) { assign(smoothing_, smoothing); }
  FloorMode floorViewMode() const { return floorMode_; }
  void setFloorViewMode(FloorMode mode) { assign(floorMode_, mode); }
  int floorFading() const { return floorFading_; }
  void setFloorFading(int ms) { floorFading_ = std::max(ms, 0); }
  /// How bright each floor below the character's is, beside the one above it.
  double shadowFloorIntensity() const { return shadow_; }
  void setShadowFloorIntensity(double share) { assign(shadow_, std::clamp(share, 0.0, 1.0)); }
  /// Draws this floor alone; none lifts the limit.
  void showOnlyFloor(std::optional<int> z);

  /// A picture over the square under the mouse; none for an empty path.
  void setCrosshair(const std::string& imagePath);
  /// Whether the cursor changes over what can be used or attacked.
  void setCursorAnimations(bool on);
  bool hasCursorAnimations() const { return hasCursorAnimations_; }
  bool isHighlightingUnderMouse() const { return highlights_; }
  void setHighlightUnderMouse(bool on) { assign(highlights_, on); }
  /// Colours the whole picture; plainly for a name that no shader bears.
  void setShader(const std::string& name) { assign(shader_, name); }
  const std::string& shader() const { return shader_; }
  /// The shader also sees the squares just beyond the edge.
  void setViewportEdgeDrawn(bool on) { assign(isEdgeDrawn_, on); }

  Signal<"onZoomChange", MapView&, int> zoomChanged;

  /// Makes the next frame's quads, which draw() sends to the graphics card: for measuring.
  void compose();
  std::size_t quadCount() const { return (quads_.size() + lightQuads_.size() + overlay_.size() + texts_.size()) / 4; }
  /// As if every square had changed.
  void forgetSquares() { painter_.squares().forgetAll(); }

 protected:
  void onSetup() override;
  bool drawsItself() const override { return true; }
  void draw() override;
  bool onMouseMove(Point point, Point moved) override;
  void onHoverChange(bool hovered) override;
  void onGeometryChange(const Rect& now, const Rect& before) override;

 private:
  /// A floor as it is shown now.
  struct Floor {
    int z;
    double opacity;
    Color shade;
    std::size_t end = 0;  // of its quads
  };

  template <class T>
  void assign(T& what, const std::type_identity_t<T>& to) {
    if (what == to) return;
    what = to;
    redraw();
  }
  /// Where the camera looks at this moment.
  struct CameraView {
    MapCamera camera;
    Rect area;        // where its picture is shown, in window units
    Position square;  // in its middle
    /// The place under a point of the window, in squares of the camera's floor.
    double columnAt(int x) const { return camera.left + (x - area.x) * camera.width / area.width; }
    double rowAt(int y) const { return camera.top + (y - area.y) * camera.height / area.height; }
    double unitsPerPixel() const { return area.height / (camera.height * kSpriteSize); }
  };
  CameraView aim() const;
  double columnsPerRow() const;
  /// The last step out shows all that a limited range allows.
  double rowsSeen() const;
  /// Those that are meant to be seen at once.
  Rect visibleSquares(const CameraView& aim) const;
  /// Whether the server tells of changes there. Elsewhere the map stays as it was seen last.
  bool isUpToDate(const Position& at) const;
  /// Of those that are shown and cannot be seen through.
  int highestFloor(const Position& from) const;

  /// The picture is out of date.
  void redraw();
  void listen();
  void chooseCursor();
  void chooseFloors(int solid, std::int64_t now);
  void composeOverlay(std::int64_t now);
  /// Where the picture shows more than is known in the middle of a step, it ends in the dark.
  void composeDusk(Painter& painter) const;
  Rect textRoom() const;
  /// By which a creature's name and bars are moved into that room. They come in together with it.
  Point wayInside(const Rect& room, const SeenCreature& seen, const Rect& plate) const;
  /// Widgets that stand over creatures, and where their feet are in the window.
  using CreatureWidgets = std::vector<std::pair<Ref<Widget>, Point>>;
  void placeInformations(CreatureWidgets now);
  void composeTexts(std::int64_t now);
  /// Over the speakers' names.
  void composeSpeech(Painter& painter);
  void drawPicture(Renderer& renderer);
  void drawFloors(Renderer& renderer);
  void wakeAt(std::int64_t moment);
  /// Squares that a server keeps up to date around the character, as many to each side.
  static constexpr int kKnownColumns = 17, kKnownRows = 13;
  /// Sprite pixels that are drawn beyond each side of what is shown.
  double pictureEdge() const { return isEdgeDrawn_ ? kSpriteSize : 0; }

  Weak<Creature> followed_;
  Position center_{0, 0, 7};
  int columns_ = 15, rows_ = 11, zoom_ = 11, maxZoomOut_ = 11;
  bool keepsRatio_ = true, isDimensionLimited_ = false, isRangeLimited_ = false;

  PlateParts parts_;
  bool areTextsDrawn_ = true, areLightsDrawn_ = true, highlights_ = false, isEdgeDrawn_ = false,
       hasCursorAnimations_ = false;
  double leastLight_ = 0, shadow_ = 0.7;
  MapSmoothing smoothing_ = MapSmoothing::Crisp;
  FloorMode floorMode_ = FloorMode::Normal;
  int floorFading_ = 0;
  std::optional<int> onlyFloor_;
  Ref<Image> crosshair_;
  std::string shader_;
  std::optional<Point> mouse_;
  std::vector<Weak<Widget>> covers_;
  std::vector<Rect> messages_;
  PointerCursor cursor_;

  // The picture as it was composed last.
  MapPainter painter_;
  LightMesh light_;
  CameraView aim_;         // without the edge beyond the visible area
  int grain_ = 1;          // parts of a sprite pixel by which things move
  double pixelScale_ = 1;  // picture pixels for each sprite pixel
  int edition_ = 0;        // of the figures
  std::vector<Floor> floors_;
  std::array<double, 16> floorOpacity_{};
  std::int64_t floorsAt_ = 0;
  int floorsFrom_ = -1;  // the floor from which they were seen last
  bool areFloorsFading_ = false;
  Quads quads_, lightQuads_, overlay_;
  Quads texts_;  // above the arcs around the character, which are the map's children
  std::unordered_map<std::uint32_t, CreaturePlate> plates_;
  CreatureWidgets informations_;
  bool isStale_ = true, isListening_ = false;
  std::int64_t staleAt_ = 0;  // when it goes out of date by itself
  Ref<Event> wake_;
  std::int64_t wakeAt_ = 0;

  std::unique_ptr<Framebuffer> picture_;
  std::map<int, std::unique_ptr<Framebuffer>> layers_;  // of the floors that can be seen through
  Weak<Widget> textRoom_;
};

}  // namespace qn

#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/event_loop.h"

struct SDL_Cursor;

namespace qn {

/// The mouse cursors: the client's own, in a stack, and those of the operating system. Definitions are written as
///
///     cursor pointerbutton
///       image: /cursors/pointerbutton
///       hot-spot: 3 3        the point that clicks
///       frames: 4            of a moving one, side by side in its picture
///       delay: 160           ms for each frame
class Cursors : public Object {
 public:
  ~Cursors() override;
  void load(const std::string& path);
  /// A name without a definition shows the system's arrow.
  void push(const std::string& name);
  /// Wherever the name stands in the stack; the top one without a name.
  void pop(const std::string& name);
  bool isChanged() const { return !stack_.empty(); }
  /// "hand", "cross", "vertical", "horizontal"; empty: back to the client's own.
  void setSystem(const std::string& name);
  /// While on, none of the client's own appears.
  void useSystem(bool on);
  /// Makes them anew at the screen's present scale.
  void rescale();

 private:
  struct Definition {
    std::string image;
    Point hotSpot;
    int frames = 1, delay = 100;
    std::vector<SDL_Cursor*> made;
  };
  void make(Definition& definition);
  void show();
  void showFrame(std::size_t frame);

  std::map<std::string, Definition> definitions_;
  std::vector<std::string> stack_;
  std::map<std::string, SDL_Cursor*> system_;
  std::string systemName_;
  bool onlySystem_ = false;
  Ref<Event> animation_;
};

}  // namespace qn

#pragma once

#include <map>

#include "engine/protocol/messages/store.h"
#include "engine/toolkit/widget.h"

namespace qn::game_store {

/// The store's pictures: from below the server's base address, or without one from the module's own folder.
class ImageSource : public Object {
 public:
  /// Only the first counts.
  void setBaseAddress(const std::string& address);
  const std::string& baseAddress() const { return base_; }

  /// Shows the picture, now or when it has arrived, unless the element was given another meanwhile. An empty path shows
  /// none; one that would lead elsewhere, the picture for errors.
  void setImagenHttp(Widget& element, const std::string& path, bool isIcon = false);
  /// Fills the holder with an item, a creature or a picture, in place of what it held.
  void createProductImage(Widget& holder, const event::ProductPicture& picture);

 private:
  struct Waiting {
    Weak<Widget> element;
    bool isIcon;
  };
  void arrived(const std::string& address, const std::string& file);

  std::string base_;
  std::map<std::string, std::vector<Waiting>> underWay_;  // by address: many rows may share one download
};

}  // namespace qn::game_store

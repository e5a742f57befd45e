#pragma once

#include "modules/game_store/image_source.h"
#include "modules/game_store/offers.h"
#include "modules/modulelib/sent_window.h"

namespace qn {
class Store;
}

namespace qn::game_store {

/// The way of a purchase from its confirmation to its outcome, and the gift of coins. One dialog of each kind is open
/// at most, and all end with this object.
class StoreDialogs : public Object {
 public:
  StoreDialogs(Store& store, Ref<ImageSource> images) : store_(store), images_(std::move(images)) {}
  void destroy() override;

  void buy(const Offer& offer, const Product& product);
  void displayChangeName(const Offer& offer, const Product& product);
  void showStatus(const std::string& text);
  void showError(const std::string& text);
  void transferPoints();

 private:
  void accept(const Offer& offer);
  /// Once he has done with the dialog in which he answers or writes.
  void showResult(const std::string& title, const std::string& text);
  void acknowledgeStatus(Widget& box);
  std::int64_t giftableCoins() const;
  /// In place of the one that is there.
  static Widget& replace(Weak<Widget>& dialog, const Ref<Widget>& next);
  static void close(Weak<Widget>& dialog);

  Store& store_;
  Ref<ImageSource> images_;
  Weak<Widget> acceptWindow_, processingWindow_, messageBox_, changeNameWindow_, transferPointsWindow_;
  SentWindow sent_;  // one of the last two
};

}  // namespace qn::game_store

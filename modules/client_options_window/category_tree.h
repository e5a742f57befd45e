#pragma once

#include "modules/client_options_window/options_window.h"

namespace qn::client_options_window {

/// The entries at the left of the options window: the categories, and below the open one its further pages.
class CategoryTree : public Object {
 public:
  explicit CategoryTree(Widget& holder) : holder_(&holder) {}

  /// Entries are made anew only when the pages are others than before.
  void show(const std::vector<OptionsPage>& pages, const std::string& chosenKey);
  Signal<"page chosen", const std::string&> chosen;

 private:
  struct Entry {
    std::string key, category;
    bool isCategory;
    Ref<Widget> widget;
  };
  void build(const std::vector<OptionsPage>& pages);
  Widget& add(const OptionsPage& page, Widget& parent, int position);

  Ref<Widget> holder_;
  std::vector<std::string> keys_;
  std::vector<Entry> entries_;
};

}  // namespace qn::client_options_window

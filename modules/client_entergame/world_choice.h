#pragma once

#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/scroll_area.h"

namespace qn::client_entergame {

/// The account wizard's list of worlds, with its two filters and what is known of the chosen one.
class WorldChoice : public Object {
 public:
  /// The worlds are records as the account service sends them.
  WorldChoice(Widget& panel, List worlds, std::string recommended);

  // A name with its region: "Alderfen (Europe)".
  const std::string& shownWorld() const { return info_->text().empty() ? recommended_ : info_->text(); }
  std::string withRegion(const std::string& name) const;

  void showRecommended();
  /// Nothing when there is no such world.
  void choose(std::string_view name);

  Signal<"onTake"> taken;  // by a double click

 private:
  void addRow(const Record& world);
  void addOptions(ComboBox& box, const char* key);
  void filter();
  void chooseRow(Widget& row);
  void showInformation(const Record& world);

  List worlds_;  // in the order of the rows
  std::string recommended_;
  Ref<ScrollArea> list_;
  Ref<ComboBox> regions_, pvpTypes_;
  Ref<Widget> info_, defaultRow_;
};

}  // namespace qn::client_entergame

#pragma once

#include <functional>

#include "modules/dev_qnui/status_line.h"

namespace qn::dev_qnui {

struct PickerEntry {
  std::string label, value;
  std::string origin;  // of a style
};

/// The window in which a file, a style or an anchor is chosen from a list that can be filtered. One at a time.
class Picker {
 public:
  explicit Picker(StatusLine& status) : status_(status) {}

  /// It has closed when it gives the chosen value. With a preview, the values are styles.
  void open(const std::string& title, const std::string& hint, std::vector<PickerEntry> entries,
            std::function<void(const std::string&)> chosen, bool withPreview = false);
  void filter();
  void accept();
  void close();
  Widget* window() const { return window_.get(); }
  void preview(const std::string& styleName, const std::string& origin);

 private:
  StatusLine& status_;
  Weak<Widget> window_;
  std::vector<PickerEntry> entries_;
  std::function<void(const std::string&)> chosen_;
  bool hasPreview_ = false;
};

}  // namespace qn::dev_qnui

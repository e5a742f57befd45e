#pragma once

#include <any>
#include <tuple>
#include <vector>

namespace qn::game_analyser {

/// Carries a hunt's figures over a reload of the analysers. Each lists its fields once, for both saving and restoring.
class CarriedFigures {
 public:
  /// Copies them in, or after `startUnpacking` fills them in the same order.
  template <class... T>
  void operator()(T&... fields) {
    if (isUnpacking_)
      std::tie(fields...) = std::any_cast<std::tuple<T...>&&>(std::move(packed_.at(next_++)));
    else
      packed_.emplace_back(std::tuple<T...>(fields...));
  }
  void startUnpacking() { isUnpacking_ = true; }

 private:
  std::vector<std::any> packed_;
  std::size_t next_ = 0;
  bool isUnpacking_ = false;
};

}  // namespace qn::game_analyser

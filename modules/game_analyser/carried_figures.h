#pragma once

#include <any>
#include <tuple>
#include <vector>

namespace qn::game_analyser {

/// Takes a hunt's figures from one set of analysers to the next. Each analyser names its fields once, for both ways.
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

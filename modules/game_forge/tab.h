#pragma once

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "modules/game_forge/terms.h"

namespace qn::game_forge {

/// What one page of the forge knows. The template binds to it, and it knows no widget.
class Tab : public Object {
  OBJECT(Tab)
 public:
  explicit Tab(Ref<Terms> terms = make<Terms>(), int width = 116) : terms_(std::move(terms)), width_(width) {}

  /// Of its button's picture.
  Rect clip() const { return {0, isCurrent ? kHeight : 0, width_, kHeight}; }
  const Terms& terms() const { return *terms_; }

  bool isCurrent = false;

 private:
  static constexpr int kHeight = 34;

  Ref<Terms> terms_;
  int width_;
};

/// Dust becomes slivers, slivers become cores, and dust buys room for more dust.
class ConversionTab : public Tab {
  OBJECT(ConversionTab)
 public:
  using Tab::Tab;
  static constexpr std::uint64_t kNecessaryDustToSliver = 60;

  int dustMax() const { return terms().dustLimit.value_or(100); }
  std::uint64_t dustMaxIncreaseCost() const;
  bool isAtCap() const { return dustMax() >= terms().data.maxDustCap; }
  /// Whether the player has what this conversion takes.
  bool canPay(int conversion) const;
  bool isOffered(int conversion) const;
  void toggle(int conversion);
};

/// The server's pages of what the character has done at the forge.
class HistoryTab : public Tab {
  OBJECT(HistoryTab)
 public:
  explicit HistoryTab(Ref<Terms> terms = make<Terms>()) : Tab(std::move(terms), 118) {}

  void take(const event::ForgeHistory& page);

 private:
  void turnTo(int page) const;

  int currentPage_ = 0, lastPage_ = 0;
  Value list_ = List();
};

/// In local time. A text that is a date already stays as it is.
std::string formatHistoryDate(const Value& timestamp);

}  // namespace qn::game_forge

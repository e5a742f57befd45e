#pragma once

#include <bitset>

#include "engine/base/class.h"
#include "engine/things/thing_record.h"

namespace qn {

/// What all things of one id have in common. Scripts may keep one for as long as they like: each query answers 0,
/// none or empty for what the game's data do not say.
class ThingType : public Object {
  OBJECT(ThingType)
 public:
  ThingType(ThingCategory category, ThingRecord record);

  int id() const { return record_.id; }
  ThingCategory category() const { return category_; }
  const std::string& name() const { return record_.name; }
  const std::string& description() const { return record_.description; }
  /// As the market and the encyclopaedia write it.
  const std::string& cyclopediaName() const;
  bool has(ThingAttribute attribute) const { return attributes_.test(std::size_t(attribute)); }

  /// Everything else that the data say, for C++.
  const ThingRecord& record() const { return record_; }
  /// Standing, or walking where the thing has steps of its own.
  const ThingFrames& frames(bool walking = false) const {
    return walking && record_.walking.value ? *record_.walking.value : record_.frames;
  }

  const Equipment& equipment() const;
  /// A copy that the caller may change; empty for what is not traded there.
  MarketData marketData() const { return record_.market.value_or(MarketData()); }
  const std::vector<NpcSale>& npcSales() const { return sales_; }
  void setNpcSales(std::vector<NpcSale> sales) { sales_ = std::move(sales); }

 private:
  ThingCategory category_;
  ThingRecord record_;
  std::bitset<256> attributes_;
  std::vector<NpcSale> sales_;
};

}  // namespace qn

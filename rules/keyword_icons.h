#pragma once

#include <cstdint>

namespace qn {

/// What a button of the NPC window shows beside its word.
enum class KeywordIcon : std::uint8_t {
  GeneralTrade,
  PotionTrade,
  EquipmentTrade,
  Sail,
  DepositAll,
  Withdraw,
  Balance,
  Yes,
  No,
  Bye
};

}  // namespace qn

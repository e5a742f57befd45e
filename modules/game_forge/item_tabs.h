#pragma once

#include "modules/game_forge/entries.h"
#include "modules/game_forge/tab.h"

namespace qn::game_forge {

/// A page on which the player picks two items and pays for what is done with them. Prices and what is possible are
/// worked out whenever they are asked for, so they follow the server's terms and his balances.
class ItemTab : public Tab {
  OBJECT(ItemTab)
 public:
  using Tab::Tab;

  /// What the player has chosen stays.
  virtual void take(const event::OpenForge& lists) = 0;
  virtual void handleSelect(const std::optional<Entry>& entry);
  void handleSelectTarget(const std::optional<Entry>& entry);
  void toggleConvergence();
  /// Nothing is chosen but the mode.
  virtual void clear();
  /// Nor is convergence.
  void reset();

  bool isConvergence() const { return isConvergence_; }
  const Entry& selected() const { return selected_; }
  const Entry& selectedTarget() const { return selectedTarget_; }
  virtual std::uint64_t dustNeeded() const = 0;
  /// In gold; 0 when nothing is picked or no price is known, which forbids the action.
  virtual std::uint64_t price() const = 0;
  virtual bool isReady() const;
  virtual request::SendForgeAction request() const;

 protected:
  /// What the action gives.
  virtual int targetTier() const = 0;
  /// Makes the lists of the mode and the first pick ready for the template.
  virtual void showLists() = 0;

  bool isConvergence_ = false;
  Entry selected_, selectedTarget_;
};

/// Two items become one of the next tier, with luck.
class FusionTab : public ItemTab {
  OBJECT(FusionTab)
 public:
  using ItemTab::ItemTab;

  void take(const event::OpenForge& lists) override;
  void handleSelect(const std::optional<Entry>& entry) override;
  void clear() override;
  std::uint64_t dustNeeded() const override;
  std::uint64_t price() const override;
  bool isReady() const override;
  request::SendForgeAction request() const override;

  // Each takes an exalted core.
  bool chanceImprovedChecked = false, reduceTierLossChecked = false;

 private:
  int targetTier() const override { return selected_.tier + 1; }
  void showLists() override;

  Entries items_, convergenceItems_;
  Value currentList_ = List(), partners_ = List();
};

/// An item is used up, and another one gets its tier.
class TransferTab : public ItemTab {
  OBJECT(TransferTab)
 public:
  using ItemTab::ItemTab;

  void take(const event::OpenForge& lists) override;
  std::uint64_t dustNeeded() const override;
  std::uint64_t price() const override;
  bool isReady() const override;
  request::SendForgeAction request() const override;
  /// None without a donor, or when the server names no number for the tier.
  std::optional<std::uint64_t> coresNeeded() const;

 private:
  int targetTier() const override { return selected_.tier - (isConvergence_ ? 0 : 1); }
  void showLists() override;

  TransferEntries items_, convergenceItems_;
  Value donors_ = List(), receivers_ = List();
};

}  // namespace qn::game_forge

#pragma once

#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotion.h"

namespace Zendrik::Game {

// A chain of offers with three wide cards, one below the other.
class BigEndlessPromotionViewModel : public EndlessPromotionViewModel {
 public:
  using EndlessPromotionViewModel::EndlessPromotionViewModel;

 private:
  std::span<const Place> Places() const override;
  std::unique_ptr<Card> CreateViewModelInstance(Engine::Rectangle& slot) const override;
  bool JumpsIn() const override { return true; }
};

// A chain of offers with six cards along a winding path.
class SmallEndlessPromotionViewModel : public EndlessPromotionViewModel {
 public:
  using EndlessPromotionViewModel::EndlessPromotionViewModel;

 private:
  std::span<const Place> Places() const override;
  std::unique_ptr<Card> CreateViewModelInstance(Engine::Rectangle& slot) const override;
  bool JumpsIn() const override { return false; }
};

}  // namespace Zendrik::Game

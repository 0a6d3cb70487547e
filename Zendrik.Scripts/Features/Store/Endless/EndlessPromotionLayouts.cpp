#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"

#include "Engine/Animation/Animation.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Services<BigEndlessPromotionViewModel, SmallEndlessPromotionViewModel> services;

}  // namespace

// Returns the places for the cards, which are one below the other. When the player has taken the first card's offer,
// each other card moves up, as its arrow shows.
auto BigEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum BigPromotionItemArrowState { Up, None };  // the states of the arrow in the template
  using enum Card::AnimationType;
  static constexpr Place places[] = {
      {.Arrow = None, .Move = MoveTop},  // this clip is never played, because there is no place before the first one
      {.Arrow = Up, .Move = MoveTop},
      {.Arrow = Up, .Move = MoveTop},
  };
  return places;
}

auto BigEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<BigEndlessPromotionItemViewModel>(slot);
}

// Returns the places for the cards, which are numbered like this:
//   0 1
//   3 2
//   4 5
// When the player has taken the first card's offer, each other card moves to the place before, as its arrow shows.
auto SmallEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum SmallPromotionItemArrowState { Right, Up, Left, None };  // the states of the arrow in the template
  using enum Card::AnimationType;
  static constexpr Place places[] = {
      {.Arrow = None, .Move = MoveTop},     // this clip is never played, because there is no place before the first one
      {.Arrow = Left, .Move = MoveLeft},    // from 1 to 0
      {.Arrow = Up, .Move = MoveTop},       // from 2 to 1
      {.Arrow = Right, .Move = MoveRight},  // from 3 to 2
      {.Arrow = Up, .Move = MoveTop},       // from 4 to 3
      {.Arrow = Left, .Move = MoveLeft},    // from 5 to 4
  };
  return places;
}

auto SmallEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<SmallEndlessPromotionItemViewModel>(slot);
}

}  // namespace Zendrik::Game

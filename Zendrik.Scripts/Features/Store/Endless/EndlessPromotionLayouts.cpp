#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"

#include "Engine/Animation/Animation.h"

namespace Zendrik::Game {
namespace {

const Services<BigEndlessPromotionViewModel, SmallEndlessPromotionViewModel> services;

}  // namespace

// This window has three places for cards, one below the other. When the player has taken the offer of the first card,
// each other card moves up by one place. `Move` is the clip of the card that shows this (in the small window, some
// cards move to the side instead), and `Arrow` is where the card's arrow points.
auto BigEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum BigPromotionItemArrowState { Up, None };  // the card's ArrowState: 0 shows an arrow that points up, 1 shows none
  using enum Card::AnimationType;
  static constexpr Place places[] = {
      {.Arrow = None, .Move = MoveTop},  // a card in the first place can't move up, so this clip is never played
      {.Arrow = Up, .Move = MoveTop},    // from the second place to the first
      {.Arrow = Up, .Move = MoveTop},    // from the third place to the second
  };
  return places;
}

auto BigEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<BigEndlessPromotionItemViewModel>(slot);
}

// The window's six places for cards are numbered like this:
//   0 1
//   3 2
//   4 5
// When the player has taken the offer of the card in place 0, the card in place 1 moves to place 0, the one in place 2
// to place 1, and so on. `Move` is the clip of the card that shows this, and `Arrow` is where the card's arrow points.
auto SmallEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum SmallPromotionItemArrowState { Right, Up, Left, None };  // the card's ArrowState, from 0 for Right to 3 for None
  using enum Card::AnimationType;
  static constexpr Place places[] = {
      {.Arrow = None, .Move = MoveTop},     // a card in place 0 can't move on, so this clip is never played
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

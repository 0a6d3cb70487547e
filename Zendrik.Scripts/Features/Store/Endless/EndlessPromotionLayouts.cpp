#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"

#include "Engine/Animation/Animation.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Services<BigEndlessPromotionViewModel, SmallEndlessPromotionViewModel> services;

}  // namespace

// Returns the places for the cards. They are one below the other, so the arrows point up, and the cards move up. Each
// place has the state of its card's arrow, and the clip that moves the card to the place before.
auto BigEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum BigPromotionItemArrowState { Up, None };  // the states of the arrow in the template
  using enum Card::AnimationType;
  static constexpr Place places[] = {{None, MoveTop}, {Up, MoveTop}, {Up, MoveTop}};
  return places;
}

auto BigEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<BigEndlessPromotionItemViewModel>(slot);
}

// Returns the places for the cards, which are numbered like this:
//   0 1
//   3 2
//   4 5
// For each place, there is the state of its card's arrow, which points to the place before, and the clip that moves the
// card to the place before. The first card has no arrow, and its clip is never played.
auto SmallEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum SmallPromotionItemArrowState { Right, Up, Left, None };  // the states of the arrow in the template
  using enum Card::AnimationType;
  static constexpr Place places[] = {{None, MoveTop},    {Left, MoveLeft}, {Up, MoveTop},
                                     {Right, MoveRight}, {Up, MoveTop},    {Left, MoveLeft}};
  return places;
}

auto SmallEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<SmallEndlessPromotionItemViewModel>(slot);
}

}  // namespace Zendrik::Game

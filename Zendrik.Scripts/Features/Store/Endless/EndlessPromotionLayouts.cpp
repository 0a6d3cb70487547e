#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"

#include "Engine/Animation/Animation.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Services<BigEndlessPromotionViewModel, SmallEndlessPromotionViewModel> services;

}  // namespace

// The cards are one below the other, so the arrows point up, and the cards move up.
auto BigEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum BigPromotionItemArrowState { Up, None };  // the states of the arrow in the template
  using enum Card::AnimationType;
  static constexpr Place places[] = {{None, MoveTop}, {Up, MoveTop}, {Up, MoveTop}};
  return places;
}

auto BigEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<BigEndlessPromotionItemViewModel>(slot);
}

// The cards are in three rows of two, and the path winds from row to row. So the arrows point in different directions,
// and each card moves the way that its arrow points.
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

#include "Zendrik.Scripts/Features/Store/Endless/EndlessPromotionLayouts.h"

#include "Engine/Animation/Animation.h"
#include "Zendrik.Scripts/Features/Store/Payments/PaymentFacade.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

const Services<BigEndlessPromotionViewModel, SmallEndlessPromotionViewModel> services;

}  // namespace

auto BigEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum BigPromotionItemArrowState { Up, None };
  using enum Card::AnimationType;
  static constexpr Place places[] = {{None, MoveTop}, {Up, MoveTop}, {Up, MoveTop}};
  return places;
}

auto BigEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<BigEndlessPromotionItemViewModel>(slot);
}

auto SmallEndlessPromotionViewModel::Places() const -> std::span<const Place> {
  enum SmallPromotionItemArrowState { Right, Up, Left, None };
  using enum Card::AnimationType;
  static constexpr Place places[] = {{None, MoveTop},    {Left, MoveLeft}, {Up, MoveTop},
                                     {Right, MoveRight}, {Up, MoveTop},    {Left, MoveLeft}};
  return places;
}

auto SmallEndlessPromotionViewModel::CreateViewModelInstance(Engine::Rectangle& slot) const -> std::unique_ptr<Card> {
  return std::make_unique<SmallEndlessPromotionItemViewModel>(slot);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"

#include <fmt/format.h>

#include "Engine/Scopes/Scope.h"

namespace Zendrik::Game {

const Register<BuildingCardsUIView> classes;

// The cards of a view before this one have gone with it.
void BuildingCardsUIPresenter::OnSetView() {
  _pool.clear();
}

BuildingCardUIPresenter& BuildingCardsUIPresenter::PopCard(const BuildingModel& model) {
  const std::size_t number = _cards.size() + 1;
  if (number > MaxCards) {
    throw Framework::InvalidOperationError(fmt::format("Builder cards count {0} is not supported", number));
  }
  if (_pool.empty()) {
    _pool.push_back(&BindChild(_scope.Make<BuildingCardUIPresenter>()));
    Engine::Object& made = View()->CardsRoot->AddChild(View()->BuildingCardTemplate->Owner().Clone());
    _pool.back()->SetView(made.Find<BuildingCardUIView>());
  }
  BuildingCardUIPresenter& card = *_cards.emplace_back(_pool.back());
  _pool.pop_back();

  Engine::Object& object = card.View()->Owner();
  object.SetName(fmt::format("BuildingCard{}", number));
  object.SetSiblingIndex(View()->CardsRoot->Children().size());
  object.SetActive(true);
  card.SetBuilding(model);
  card.RegisterUiElementReference(fmt::format("Builder/card_{}", number));
  return card;
}

void BuildingCardsUIPresenter::PushCard(BuildingCardUIPresenter& card) {
  std::erase(_cards, &card);
  card.Clear();
  if (!card.View()) return;
  card.View()->Owner().SetActive(false);
  _pool.push_back(&card);
}

void BuildingCardsUIPresenter::OnDispose() {
  CardsAnimation.ForceDestroy();
  UIViewPresenter::OnDispose();
}

}  // namespace Zendrik::Game

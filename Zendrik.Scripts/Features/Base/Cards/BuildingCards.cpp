#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"

#include <fmt/format.h>

#include "Engine/Scopes/Scope.h"

namespace Zendrik::Game {

const Register<BuildingCardsUIView> classes;

void BuildingCardsUIPresenter::OnSetView() {
  _pool.clear();  // unused cards were destroyed together with the previous view
}

BuildingCardUIPresenter& BuildingCardsUIPresenter::PopCard(const BuildingModel& model) {
  const std::size_t number = _cards.size() + 1;
  if (number > MaxCards) {
    throw Framework::InvalidOperationError(fmt::format("Builder cards count {0} is not supported", number));
  }

  // Use a card that another building has given back, or make a new one.
  if (_pool.empty()) _pool.push_back(&CreateCard());
  BuildingCardUIPresenter& card = *_pool.back();
  _pool.pop_back();
  _cards.push_back(&card);

  Engine::Object& object = card.View()->Owner();
  object.SetName(fmt::format("BuildingCard{}", number));
  object.SetSiblingIndex(View()->CardsRoot->Children().size());  // the last place in the row
  object.SetActive(true);
  card.SetBuilding(model);
  // By this name, lessons can point at the card.
  card.RegisterUiElementReference(fmt::format("Builder/card_{}", number));
  return card;
}

BuildingCardUIPresenter& BuildingCardsUIPresenter::CreateCard() {
  BuildingCardUIPresenter& card = BindChild(_scope.Make<BuildingCardUIPresenter>());
  Engine::Object& object = View()->CardsRoot->AddChild(View()->BuildingCardTemplate->Owner().Clone());
  card.SetView(object.Find<BuildingCardUIView>());
  return card;
}

void BuildingCardsUIPresenter::PushCard(BuildingCardUIPresenter& card) {
  std::erase(_cards, &card);
  card.Clear();
  if (!card.View()) return;  // its view was destroyed, so it can't be used again
  card.View()->Owner().SetActive(false);
  _pool.push_back(&card);
}

void BuildingCardsUIPresenter::OnDispose() {
  CardsAnimation.ForceDestroy();
  UIViewPresenter::OnDispose();
}

}  // namespace Zendrik::Game

#pragma once

#include <vector>

#include "Zendrik.Scripts/Features/Base/Cards/BuildingCard.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

// The row of cards at the bottom of the base's screen.
struct BuildingCardsUIView : UIView {
  Ref<BuildingCardUIView> BuildingCardTemplate;
  Ref<Engine::Object> CardsRoot;

  using Self = BuildingCardsUIView;
  static constexpr MembersAfter<UIView, &Self::BuildingCardTemplate, &Self::CardsRoot> DeclareFields;
};

// Gives each building its card in the row, and keeps unused cards for later. Lessons can point at the cards by the ids
// "Builder/card_1", "Builder/card_2" and so on.
class BuildingCardsUIPresenter : public UIViewPresenter<BuildingCardsUIView> {
 public:
  static constexpr std::size_t MaxCards = 5;

  explicit BuildingCardsUIPresenter(Engine::Scope& scope) : _scope(scope) {}

  // All animations of the cards go through this sequence, so that they play one after the other.
  // BuilderAnimationsController continues it in every frame.
  SequenceScenario CardsAnimation;

  const std::vector<BuildingCardUIPresenter*>& Cards() const { return _cards; }  // from left to right
  // Adds a card for a building at the right end of the row. Throws an InvalidOperationError if there are MaxCards cards
  // already.
  BuildingCardUIPresenter& PopCard(const BuildingModel& model);
  // Takes a card out of the row, and keeps it for another building.
  void PushCard(BuildingCardUIPresenter& card);

 private:
  void OnSetView() override;
  void OnDispose() override;
  BuildingCardUIPresenter& CreateCard();

  Engine::Scope& _scope;
  std::vector<BuildingCardUIPresenter*> _cards, _pool;
};

}  // namespace Zendrik::Game

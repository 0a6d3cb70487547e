#pragma once

#include <vector>

#include "Zendrik.Scripts/Features/Base/Cards/BuildingCard.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Game {

struct BuildingCardsUIView : UIView {
  Ref<BuildingCardUIView> BuildingCardTemplate;
  Ref<Engine::Object> CardsRoot;

  using Self = BuildingCardsUIView;
  static constexpr MembersAfter<UIView, &Self::BuildingCardTemplate, &Self::CardsRoot> DeclareFields;
};

// The row of cards, and the pool of those that no building holds. Lessons know them as "Builder/card_1" and so on.
class BuildingCardsUIPresenter : public UIViewPresenter<BuildingCardsUIView> {
 public:
  static constexpr std::size_t MaxCards = 5;

  explicit BuildingCardsUIPresenter(Engine::Scope& scope) : _scope(scope) {}

  // Where their clips wait for each other. The base's states tick it.
  SequenceScenario CardsAnimation;

  // Those that are handed out, from left to right.
  const std::vector<BuildingCardUIPresenter*>& Cards() const { return _cards; }
  // Throws when the row is full.
  BuildingCardUIPresenter& PopCard(const BuildingModel& model);
  void PushCard(BuildingCardUIPresenter& card);

 private:
  void OnSetView() override;
  void OnDispose() override;

  Engine::Scope& _scope;
  std::vector<BuildingCardUIPresenter*> _cards, _pool;
};

}  // namespace Zendrik::Game

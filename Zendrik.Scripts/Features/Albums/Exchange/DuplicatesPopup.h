#pragma once

#include <optional>
#include <span>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Game {

class LunchBoxViewModel;
class TooltipInstancer;
struct DestructionCardPopUpUIView;
struct DestructionCardUIView;

// How many spare copies of one card the player has chosen to give.
struct DestructionSelectedCardData {
  const Shared::CollectionItemData* CollectionItemData;
  int Count = 0;

  int Points() const;
  bool IsMax() const;
};

// The copies, as places in the list, whose points make the smallest sum from the target up to twice the target; none
// without such a sum. Among equals the earlier cards are taken.
std::vector<std::size_t> GetPathToExchange(std::span<const DestructionSelectedCardData> cards, int target);

// Has the image show a grade's icon, and the tooltip its reward.
Awaiter<> ShowExchangerGrade(Shared::IUser& user, int gradeIndex, AssetManagement::AssetLoader<Engine::Sprite>& loader,
                             Ref<Engine::Image> icon, Ref<TooltipInstancer> tooltip);

class DestructionCardUIPresenter : public UIViewPresenter<DestructionCardUIView> {
 public:
  // Once it is shown. The card outlives the showing.
  void Initialize(DestructionSelectedCardData& card, std::function<void()> onHighlight, std::function<void()> onChange);
  void Refresh(bool isMaxPointsAdded) const;
  void SetHighlighted(bool isHighlighted) const;

 private:
  DestructionSelectedCardData* _selectedCardData = nullptr;
};

// Lets the player choose the duplicates that make up what the points lack for one grade.
class DestructionCardPopUpUIPresenter : public BlurSingletonUIPresenter<DestructionCardPopUpUIView> {
 public:
  DestructionCardPopUpUIPresenter(BlurController& blur, Shared::IUser& user, LunchBoxViewModel& lunchBox,
                                  Engine::Scope& scope)
      : BlurSingletonUIPresenter(blur), _user(user), _lunchBoxViewModel(lunchBox), _scope(scope) {}

  // Before it is shown.
  void Initialize(int gradeIndex) { _gradeIndex = gradeIndex; }

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Unsubscribe() override { _destructionCards->ReleaseAll(); }
  void Highlight(const DestructionCardUIPresenter* card) const;
  void OnAutoSelect(bool isOn);
  void UpdateSelectedCardsPoints() const;
  void ExchangeSelectedCards();
  int GradePoints() const;
  int BankedPoints() const;

  Shared::IUser& _user;
  LunchBoxViewModel& _lunchBoxViewModel;
  Engine::Scope& _scope;
  int _gradeIndex = 0;
  std::vector<DestructionSelectedCardData> _selectedCardData;  // the cheapest first
  std::optional<UIViewFactory<DestructionCardUIPresenter>> _destructionCards;
  AssetManagement::AssetLoader<Engine::Sprite> _assetLoader;
};

}  // namespace Zendrik::Game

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

// A card of which the player has duplicates, in the window in which they choose duplicates to trade.
struct DestructionSelectedCardData {
  const Shared::CollectionItemData* CollectionItemData;
  int Count = 0;  // how many duplicates of this card are chosen

  // Returns how many points the chosen duplicates of this card are worth together.
  int Points() const;
  // Returns whether all duplicates of this card are chosen.
  bool IsMax() const;
};

// Chooses duplicates that are worth `target` points together, or as few more as possible. Returns the index of the card
// in `cards` for each duplicate. For example, if the card with the index 0 is worth 3 points, and the target is 5, this
// returns 0 and 0: two duplicates of this card. Returns an empty list if the player has too few duplicates, or if they
// would have to give more than twice the target.
std::vector<std::size_t> GetPathToExchange(std::span<const DestructionSelectedCardData> cards, int target);

// Shows one of the lunch boxes: its picture in `icon`, and what it contains in `tooltip`. `gradeIndex` is 0 for the
// cheapest lunch box, 1 for the next one, and so on.
Awaiter<> ShowExchangerGrade(Shared::IUser& user, int gradeIndex, AssetManagement::AssetLoader<Engine::Sprite>& loader,
                             Ref<Engine::Image> icon, Ref<TooltipInstancer> tooltip);

// Shows one card in the window in which the player chooses duplicates to trade. The card has the buttons "+" and "-",
// which change how many of its duplicates are chosen.
class DestructionCardUIPresenter : public UIViewPresenter<DestructionCardUIView> {
 public:
  // Shows this card. A click on the card itself calls `onHighlight`. Its buttons change `card.Count`, and then call
  // `onChange`. Call this function after the presenter has been shown. `card` must not be destroyed before the
  // presenter is hidden.
  void Initialize(DestructionSelectedCardData& card, std::function<void()> onHighlight, std::function<void()> onChange);
  // Shows how many duplicates of this card are chosen. Pass true if all chosen duplicates in the window are worth
  // enough for the lunch box. The button "+" can't be pressed then.
  void Refresh(bool isMaxPointsAdded) const;
  // Shows or hides the buttons "+" and "-".
  void SetHighlighted(bool isHighlighted) const;

 private:
  DestructionSelectedCardData* _selectedCardData = nullptr;
};

// A window in which the player chooses duplicates of cards, and trades them for a lunch box, which contains prizes. It
// opens when the player has too few points from earlier trades to pay for the lunch box.
class DestructionCardPopUpUIPresenter : public BlurSingletonUIPresenter<DestructionCardPopUpUIView> {
 public:
  DestructionCardPopUpUIPresenter(BlurController& blur, Shared::IUser& user, LunchBoxViewModel& lunchBox,
                                  Engine::Scope& scope)
      : BlurSingletonUIPresenter(blur), _user(user), _lunchBoxViewModel(lunchBox), _scope(scope) {}

  // Chooses the lunch box. Call this before ShowView.
  void Initialize(int gradeIndex) { _gradeIndex = gradeIndex; }

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Unsubscribe() override { _destructionCards->ReleaseAll(); }
  void CreateCards();
  void AddCard(DestructionSelectedCardData& card);
  void Highlight(const DestructionCardUIPresenter* card) const;
  void OnAutoSelect(bool isOn);
  void UpdateSelectedCardsPoints() const;
  void ExchangeSelectedCards();
  // Returns how many points the lunch box costs.
  int GradePoints() const;
  // Returns how many points the player has from earlier trades.
  int BankedPoints() const;

  Shared::IUser& _user;
  LunchBoxViewModel& _lunchBoxViewModel;
  Engine::Scope& _scope;
  int _gradeIndex = 0;
  std::vector<DestructionSelectedCardData> _selectedCardData;  // sorted by what a copy is worth, the cheapest first
  std::optional<UIViewFactory<DestructionCardUIPresenter>> _destructionCards;
  AssetManagement::AssetLoader<Engine::Sprite> _assetLoader;
};

}  // namespace Zendrik::Game

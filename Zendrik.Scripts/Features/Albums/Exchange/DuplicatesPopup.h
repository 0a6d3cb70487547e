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

  int Points() const;
  bool IsMax() const;  // all duplicates of this card are chosen
};

// Chooses duplicates that are worth `target` points together, or as few more as possible. Returns the index of the card
// in `cards` for each duplicate: if card 0 is worth 3 points, and the target is 5, returns 0 and 0. Returns an empty
// list if the player has too few duplicates, or if they would have to give more than twice the target.
std::vector<std::size_t> GetPathToExchange(std::span<const DestructionSelectedCardData> cards, int target);

// Shows a lunch box. `gradeIndex` is 0 for the cheapest one, 1 for the next one, and so on.
Awaiter<> ShowExchangerGrade(Shared::IUser& user, int gradeIndex, AssetManagement::AssetLoader<Engine::Sprite>& loader,
                             Ref<Engine::Image> icon, Ref<TooltipInstancer> tooltip);

// A card in the window in which the player chooses duplicates to trade, with the buttons "+" and "-".
class DestructionCardUIPresenter : public UIViewPresenter<DestructionCardUIView> {
 public:
  // A click on the card calls `onHighlight`. Its buttons change `card.Count`, and then call `onChange`. Call this after
  // the presenter has been shown. `card` must not be destroyed before the presenter is hidden.
  void Initialize(DestructionSelectedCardData& card, std::function<void()> onHighlight, std::function<void()> onChange);
  // Pass true if the chosen duplicates in the window suffice for the lunch box, so that no more can be added.
  void Refresh(bool isMaxPointsAdded) const;
  // Shows or hides the buttons "+" and "-".
  void SetHighlighted(bool isHighlighted) const;

 private:
  DestructionSelectedCardData* _selectedCardData = nullptr;
};

// A window in which the player chooses duplicates of cards, and trades them for a lunch box. It opens when the points
// from earlier trades don't suffice for the lunch box.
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
  int GradePoints() const;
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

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

// How many duplicates of a card the player wants to trade.
struct DestructionSelectedCardData {
  const Shared::CollectionItemData* CollectionItemData;
  int Count = 0;

  // Returns how many points these duplicates are worth.
  int Points() const;
  // Returns whether the player has chosen all duplicates of this card.
  bool IsMax() const;
};

// Chooses duplicates that are worth `target` points together, or slightly more. Returns the index of each chosen card
// in `cards`. If the same index is there twice, two copies of this card are chosen. Returns nothing if each choice is
// worth too little, or more than twice as much as `target`.
std::vector<std::size_t> GetPathToExchange(std::span<const DestructionSelectedCardData> cards, int target);

// Shows a lunch box: its picture in `icon`, and what it contains in `tooltip`. `gradeIndex` says which of the lunch
// boxes this is, counted from the cheapest.
Awaiter<> ShowExchangerGrade(Shared::IUser& user, int gradeIndex, AssetManagement::AssetLoader<Engine::Sprite>& loader,
                             Ref<Engine::Image> icon, Ref<TooltipInstancer> tooltip);

// A card in the window of duplicates. With two buttons, the player chooses how many copies to trade.
class DestructionCardUIPresenter : public UIViewPresenter<DestructionCardUIView> {
 public:
  // Shows this card. A click on it calls `onHighlight`. Two buttons change how many copies the player wants to trade
  // (`card.Count`), and call `onChange`. Call this after the presenter has been shown. `card` must not be destroyed
  // before the presenter is hidden.
  void Initialize(DestructionSelectedCardData& card, std::function<void()> onHighlight, std::function<void()> onChange);
  // Called when the player has chosen more or fewer cards. Shows how many copies of this card are chosen now.
  // `isMaxPointsAdded` says that the chosen cards already pay for the lunch box, which contains prizes. The player
  // can't add more cards then.
  void Refresh(bool isMaxPointsAdded) const;
  // Shows or hides the two buttons.
  void SetHighlighted(bool isHighlighted) const;

 private:
  DestructionSelectedCardData* _selectedCardData = nullptr;
};

// A window in which the player chooses the duplicates of cards that they trade for a lunch box. A lunch box contains
// prizes. The window is needed when the player's points alone don't suffice.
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
  // Returns how many points the player has already, without giving away any card.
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

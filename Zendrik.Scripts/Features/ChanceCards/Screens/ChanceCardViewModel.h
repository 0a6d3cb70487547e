#pragma once

#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardComponents.h"

// What the screens of the three kinds of chance cards have in common.
namespace Zendrik::Game {

class AudioManager;
class CardChanceAwardApplyController;
class CardChanceEntryService;
class InputService;

struct ChanceCardServices {
  ChanceCardServices(Shared::IUser& user, CardChanceEntryService& entry, CardChanceAwardApplyController& storage,
                     InputService& input, AudioManager& audio, const RollBetService& bets)
      : User(user), Entry(entry), Storage(storage), Input(input), Audio(audio), Bets(bets) {}

  // Carries out an action of the player. Returns null if it isn't allowed now.
  Shared::SharedAwardResult Make(const std::string& actionId) const;
  // Gives the player the card's award, which the board shows later. After that, the card counts as closed, and a second
  // call returns null.
  Shared::SharedAwardResult TryGrabReward(const Shared::ChanceCardData& card) const;

  Shared::IUser& User;
  CardChanceEntryService& Entry;
  CardChanceAwardApplyController& Storage;
  InputService& Input;
  AudioManager& Audio;
  const RollBetService& Bets;
};

struct ChanceCardPrize {
  std::int64_t Amount = 0;  // negative if something was lost
  Ref<Engine::Sprite> Icon;

  bool operator==(const ChanceCardPrize&) const = default;
};

class ChanceCardViewModel : public ViewModel<> {
 public:
  Property<std::string> Description;  // the key of the text below the cards
  Trigger TapTrigger;                 // called at the first touch after AwaitTap

  // Loads everything that is visible at the beginning. Wait for this before you bind the view.
  virtual Awaiter<> Warm() = 0;
  void AwaitTap();
  void PlayRevealSound(bool isPositive) const;
  void Exit() const;  // returns to the board

  void Dispose() override;

 protected:
  ChanceCardViewModel(const ChanceCardServices& game, Shared::ChanceCardData& card) : _game(game), _card(card) {}

  Shared::SharedAwardResult TryGrabReward() const { return _game.TryGrabReward(_card); }

  // The dealt card is the one with which the screen begins.
  Awaiter<> PrepareDealtCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts);
  Awaiter<> LoadResultPacks();
  const CardChanceResultViewData& ResultPack(bool isPositive) const { return isPositive ? _positive : _negative; }

  const ChanceCardServices& _game;

 private:
  void OnTouch(const Engine::InputAction&);

  Shared::ChanceCardData& _card;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  CardChanceResultViewData _positive, _negative;
  Subscription _touches;
};

// This view derives from Service so that its coroutines end when it is destroyed.
template <class TViewModel, class TComponent>
class ChanceCardView : public ActivationView<TViewModel, TComponent>, public Engine::Service {
 public:
  ChanceCardView(TViewModel& viewModel, TComponent& instance)
      : ActivationView<TViewModel, TComponent>(viewModel, instance) {}

 protected:
  ChanceDeckComponentContainer& Deck() const { return *this->Instance().Deck; }
  ChanceCardsUIComponentContainer& UI() const { return *this->Instance().UI; }
  DataBinding::FillAmountAnimation& Countdown() const { return *UI().Timer->FillAnimation; }

  // After this, a touch (TapTrigger) or the end of the countdown (Countdown().Complete) closes the card.
  void LetCardClose() {
    this->ViewModel().AwaitTap();
    Forget(UI().Timer->Show());
    Countdown().Play();
  }

  void FollowDescription() {
    this->Follow(this->ViewModel().Description, [this](const std::string& term) { UI().Description->SetTerm(term); });
  }
};

}  // namespace Zendrik::Game

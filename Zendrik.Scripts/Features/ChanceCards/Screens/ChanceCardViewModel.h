#pragma once

#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardComponents.h"

// What the screens of the three kinds of card have in common.
namespace Zendrik::Game {

class AudioManager;
class CardChanceAwardApplyController;
class CardChanceEntryService;
class InputService;

// What every screen needs of the game.
struct ChanceCardServices {
  ChanceCardServices(Shared::IUser& user, CardChanceEntryService& entry, CardChanceAwardApplyController& storage,
                     InputService& input, AudioManager& audio, const RollBetService& bets)
      : User(user), Entry(entry), Storage(storage), Input(input), Audio(audio), Bets(bets) {}

  // Null where the rules refuse it.
  Shared::SharedAwardResult Make(const std::string& actionId) const;
  // Pays the card out and closes it, and keeps the award for the board. Null where it is closed already.
  Shared::SharedAwardResult TryGrabReward(const Shared::ChanceCardData& card) const;

  Shared::IUser& User;
  CardChanceEntryService& Entry;
  CardChanceAwardApplyController& Storage;
  InputService& Input;
  AudioManager& Audio;
  const RollBetService& Bets;
};

// What a card has added to a counter, or taken from it.
struct ChanceCardPrize {
  std::int64_t Amount = 0;
  Ref<Engine::Sprite> Icon;

  bool operator==(const ChanceCardPrize&) const = default;
};

class ChanceCardViewModel : public ViewModel<> {
 public:
  Property<std::string> Description;  // the term of the line below the cards
  // The first touch anywhere after AwaitTap.
  Trigger TapTrigger;

  // Loads all that is seen at first; the view is bound after it.
  virtual Awaiter<> Warm() = 0;
  void AwaitTap();
  void PlayRevealSound(bool isPositive) const;
  // Back to the board.
  void Exit() const;

  void Dispose() override;

 protected:
  ChanceCardViewModel(const ChanceCardServices& game, Shared::ChanceCardData& card) : _game(game), _card(card) {}

  Shared::SharedAwardResult TryGrabReward() const { return _game.TryGrabReward(_card); }

  Awaiter<> ShowDealtCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts);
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

// It is a Service so that its coroutines end with it.
template <class TViewModel, class TComponent>
class ChanceCardView : public ActivationView<TViewModel, TComponent>, public Engine::Service {
 public:
  ChanceCardView(TViewModel& viewModel, TComponent& instance)
      : ActivationView<TViewModel, TComponent>(viewModel, instance) {}

 protected:
  ChanceDeckComponentContainer& Deck() const { return *this->Instance().Deck; }
  ChanceCardsUIComponentContainer& UI() const { return *this->Instance().UI; }
  DataBinding::FillAmountAnimation& Countdown() const { return *UI().Timer->FillAnimation; }

  void FollowDescription() {
    this->Follow(this->ViewModel().Description, [this](const std::string& term) { UI().Description->SetTerm(term); });
  }
};

}  // namespace Zendrik::Game

#pragma once

#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCardComponents.h"

// What the screens of the three kinds of chance cards have in common.
namespace Zendrik::Game {

class AudioManager;
class CardChanceAwardApplyController;
class CardChanceEntryService;
class InputService;

// The parts of the game that the screens of chance cards use.
struct ChanceCardServices {
  ChanceCardServices(Shared::IUser& user, CardChanceEntryService& entry, CardChanceAwardApplyController& storage,
                     InputService& input, AudioManager& audio, const RollBetService& bets)
      : User(user), Entry(entry), Storage(storage), Input(input), Audio(audio), Bets(bets) {}

  // Carries out an action of the player, and returns the award. Returns null if the action isn't allowed now.
  Shared::SharedAwardResult Make(const std::string& actionId) const;
  // Gives the player the card's award, and returns this award. After that, the card counts as closed, and a second call
  // returns null. The award is also stored, so that the board can show it later.
  Shared::SharedAwardResult TryGrabReward(const Shared::ChanceCardData& card) const;

  Shared::IUser& User;
  CardChanceEntryService& Entry;
  CardChanceAwardApplyController& Storage;
  InputService& Input;
  AudioManager& Audio;
  const RollBetService& Bets;
};

// What the player has won or lost by a card. `Amount` is negative if something was lost.
struct ChanceCardPrize {
  std::int64_t Amount = 0;
  Ref<Engine::Sprite> Icon;

  bool operator==(const ChanceCardPrize&) const = default;
};

// What a chance card of any kind does: it loads its texts and pictures, waits for a touch, and returns to the board.
class ChanceCardViewModel : public ViewModel<> {
 public:
  Property<std::string> Description;  // the key of the text below the cards
  // Called when the player touches the screen for the first time after AwaitTap.
  Trigger TapTrigger;

  // Loads everything that is visible at the beginning. Wait for this before you bind the view.
  virtual Awaiter<> Warm() = 0;
  void AwaitTap();
  void PlayRevealSound(bool isPositive) const;
  // Closes the card's scene and returns to the board.
  void Exit() const;

  void Dispose() override;

 protected:
  ChanceCardViewModel(const ChanceCardServices& game, Shared::ChanceCardData& card) : _game(game), _card(card) {}

  Shared::SharedAwardResult TryGrabReward() const { return _game.TryGrabReward(_card); }

  // Puts a text and a picture on the card with which the screen begins.
  Awaiter<> ShowDealtCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts);
  // Loads the pictures for good and bad results, which ResultPack returns.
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

// The base of the views for the three kinds of chance cards. It derives from Service so that its coroutines end when it
// is destroyed.
template <class TViewModel, class TComponent>
class ChanceCardView : public ActivationView<TViewModel, TComponent>, public Engine::Service {
 public:
  ChanceCardView(TViewModel& viewModel, TComponent& instance)
      : ActivationView<TViewModel, TComponent>(viewModel, instance) {}

 protected:
  ChanceDeckComponentContainer& Deck() const { return *this->Instance().Deck; }
  ChanceCardsUIComponentContainer& UI() const { return *this->Instance().UI; }
  DataBinding::FillAmountAnimation& Countdown() const { return *UI().Timer->FillAnimation; }

  // Called when the player has seen what the card brings. Shows the countdown, and lets the card close when the player
  // touches the screen (TapTrigger), or when the countdown is over (Countdown().Complete).
  void LetCardClose() {
    this->ViewModel().AwaitTap();
    Forget(UI().Timer->Show());
    Countdown().Play();
  }

  // Keeps the text below the cards up to date.
  void FollowDescription() {
    this->Follow(this->ViewModel().Description, [this](const std::string& term) { UI().Description->SetTerm(term); });
  }
};

}  // namespace Zendrik::Game

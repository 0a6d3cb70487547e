#include "Zendrik.Scripts/Features/ChanceCards/Screens/ChanceCardViewModel.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/ChanceCards/Entry/CardChanceEntryService.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {
namespace {

const Services<ChanceCardServices> services;

}  // namespace

// Carries out an action of the player. Returns what it has given them, or null if the rules don't allow it now.
Shared::SharedAwardResult ChanceCardServices::Make(const std::string& actionId) const {
  Shared::IMakeResult made = User.Metadata().Actions.Get(actionId).Make(User);
  if (!made.IsRight()) return nullptr;
  return Shared::SharedAwardResult(std::move(made.AsRight().AwardResult));
}

// Gives the player the card's award, which is shown on the board when the card has been closed.
Shared::SharedAwardResult ChanceCardServices::TryGrabReward(const Shared::ChanceCardData& card) const {
  Shared::SharedAwardResult award = Make(card.Description.GrabAction);
  if (award) Storage.Store(award);
  return award;
}

// Waits for the player to touch the screen, and then calls TapTrigger once.
void ChanceCardViewModel::AwaitTap() {
  _touches = _game.Input.FingerTouched().Listen(On<&ChanceCardViewModel::OnTouch>(this));
}

void ChanceCardViewModel::OnTouch(const Engine::InputAction&) {
  _touches = {};  // only the first touch counts
  TapTrigger.Call();
}

// Plays the sound of a card that is turned over and shows something good or bad.
void ChanceCardViewModel::PlayRevealSound(bool isPositive) const {
  const auto& sounds = _game.Audio.References.ChanceCardsAudioDescription;
  _game.Audio.Play(AudioGroupType::ChanceCards,
                   isPositive ? sounds.PositiveCardRevealSound : sounds.NegativeCardRevealSound);
}

void ChanceCardViewModel::Exit() const {
  Forget(_game.Entry.Exit());
}

void ChanceCardViewModel::Dispose() {
  _touches = {};
  ViewModelBase::Dispose();
}

// Puts a title and a picture on a card, and a text below it.
Awaiter<> ChanceCardViewModel::ShowDealtCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts) {
  Description.SetValue(texts.DescriptionKey);
  Engine::Sprite* const picture = co_await _sprites.LoadAssetAsync(texts.Icon);
  card.SetCustom(Translate(texts.TitleKey), picture);
}

// Loads the pictures that cards show for good and bad results, both at the same time. ResultPack returns them later.
Awaiter<> ChanceCardViewModel::LoadResultPacks() {
  using Look = ChanceCardSharedViewDescription;
  const Ref<Look> shared = co_await ViewDescriptionManager::RequireViewDescription<Look>(Look::ID);
  const auto positive = shared->GetResultPack(_sprites, /*isPositive=*/true);
  const auto negative = shared->GetResultPack(_sprites, /*isPositive=*/false);
  _positive = co_await positive;
  _negative = co_await negative;
  ViewDescriptionManager::Release(shared);
}

}  // namespace Zendrik::Game

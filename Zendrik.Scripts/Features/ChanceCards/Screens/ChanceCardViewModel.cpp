/*
 * Carries out the actions behind a chance card and holds the steps that its screens share. An
 * award goes from Make through TryGrabReward into Storage, so it outlives the card. A screen first
 * fills the dealt card and the result packs; later, AwaitTap begins to listen, and OnTouch turns
 * the first touch into a single call of TapTrigger.
 */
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

Shared::SharedAwardResult ChanceCardServices::Make(const std::string& actionId) const {
  Shared::IMakeResult made = User.Metadata().Actions.Get(actionId).Make(User);
  // A refused action has no award to give, so callers only have to test the pointer for null.
  if (!made.IsRight()) return nullptr;
  return Shared::SharedAwardResult(std::move(made.AsRight().AwardResult));
}

Shared::SharedAwardResult ChanceCardServices::TryGrabReward(const Shared::ChanceCardData& card) const {
  Shared::SharedAwardResult award = Make(card.Description.GrabAction);
  if (award) Storage.Store(award);  // the board shows it when the card has been closed
  return award;
}

void ChanceCardViewModel::AwaitTap() {
  _touches = _game.Input.FingerTouched().Listen(On<&ChanceCardViewModel::OnTouch>(this));
}

void ChanceCardViewModel::OnTouch(const Engine::InputAction&) {
  _touches = {};  // only the first touch counts
  TapTrigger.Call();
}

void ChanceCardViewModel::PlayRevealSound(bool isPositive) const {
  const auto& sounds = _game.Audio.References.ChanceCardsAudioDescription;
  _game.Audio.Play(AudioGroupType::ChanceCards,
                   isPositive ? sounds.PositiveCardRevealSound : sounds.NegativeCardRevealSound);
}

void ChanceCardViewModel::Exit() const {
  Forget(_game.Entry.Exit());
}

void ChanceCardViewModel::Dispose() {
  // Ends the wait for a touch first, so that OnTouch isn't called on a view model that has been
  // disposed of.
  _touches = {};
  ViewModelBase::Dispose();
}

Awaiter<> ChanceCardViewModel::PrepareDealtCard(ChanceCard3DViewModel& card, const ChanceCardViewData& texts) {
  // The text is set at once, while the title waits for the picture, so that both reach the card
  // together.
  Description.SetValue(texts.DescriptionKey);
  Engine::Sprite* const picture = co_await _sprites.LoadAssetAsync(texts.Icon);
  card.SetCustom(Translate(texts.TitleKey), picture);
}

// The packs are the pictures that cards show for good and bad results.
Awaiter<> ChanceCardViewModel::LoadResultPacks() {
  using Look = ChanceCardSharedViewDescription;
  const Ref<Look> shared = co_await ViewDescriptionManager::GetViewDescription<Look>(Look::ID);
  const auto positive = shared->GetResultPack(_sprites, /*isPositive=*/true);
  const auto negative = shared->GetResultPack(_sprites, /*isPositive=*/false);
  // Both packs have been asked for before the first is awaited. The description they come from is
  // released only when both are there.
  _positive = co_await positive;
  _negative = co_await negative;
  ViewDescriptionManager::Release(shared);
}

}  // namespace Zendrik::Game

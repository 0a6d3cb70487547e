#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Text/Localization.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Heists/HeistItemViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {
namespace {

using DataBinding::AnimationExtension::PlayFromStart;

constexpr float BetCountSeconds = 0.4f;  // how long an amount counts up

}  // namespace

const Register<HeistCardView, AwardView, HeistScreenView> classes;
const Services<HeistScreenPresenter> services;

Engine::Animation& HeistCardView::Animation() const {
  return *Owner().Find<Engine::Animation>();
}

void HeistCardView::Open(const Ref<Engine::Sprite>& icon, bool immediately) const {
  Icon->SetSprite(icon);
  if (immediately) {
    constexpr float atItsEnd = 1;
    Animation().Show("Open", atItsEnd);
  } else {
    PlayFromStart(Animation(), "Open");
  }
}

void HeistScreenView::DeclareFields(Framework::Fields<HeistScreenView> fields) {
  using Self = HeistScreenView;
  MembersAfter<UIView, &Self::Target, &Self::Awards, &Self::Cells, &Self::Hint, &Self::Result, &Self::Devastated,
               &Self::Loot, &Self::Collect, &Self::AutoCollectProgress, &Self::AutoCollectSeconds>()(fields);
}

// The rules have already chosen which kind of card wins (AwardItemId), and how many cells the player has to open until
// then (Clicks).
Awaiter<> HeistScreenPresenter::Init(HeistModel model) {
  _model = std::move(model);
  _found.clear();         // the cards of the last heist
  _sprites.ReleaseAll();  // the icons of the last heist

  // The screen has a panel (AwardView) for each kind of card, so the panels tell which kinds there are.
  std::vector<std::string> kinds;
  for (const auto& award : View()->Awards) kinds.push_back(award->ItemsType);
  for (const std::string& kind : kinds) {
    const auto look = co_await ViewDescriptionManager::GetViewDescription<HeistItemViewDescription>(kind);
    const std::string icon = look->Icon.Key;
    ViewDescriptionManager::Release(look);
    _icons[kind] = co_await _sprites.LoadAssetAsync(icon);
  }

  const bool hasPanel = std::ranges::count(kinds, _model.AwardItemId) > 0;
  if (!hasPanel) {  // the first one stands in for it
    _model.HeistRewardAmounts[kinds.front()] = _model.HeistRewardAmounts[_model.AwardItemId];
    _model.AwardItemId = kinds.front();
  }
  const int cellCount = static_cast<int>(View()->Cells->Children().size());
  _cards.emplace(_model.Id, kinds, _model.AwardItemId, _model.Clicks, cellCount);
}

HeistCardView& HeistScreenPresenter::Cell(int index) const {
  return *View()->Cells->Children().at(index)->Find<HeistCardView>();
}

AwardView& HeistScreenPresenter::AwardOf(const std::string& kind) const {
  for (const auto& award : View()->Awards) {
    if (award->ItemsType == kind) return *award;
  }
  throw Framework::KeyNotFoundError("The heist's screen has no award " + kind);
}

void HeistScreenPresenter::Subscribe() {
  const HeistScreenView& view = *View();
  _state = StateType::Heist;  // from now on, the player can open cells: see OnCellClick
  ShowTargetAndAwards();

  // Some cells may be open already, if the game was closed in the middle of this heist.
  for (const auto& [cell, kind] : _cards->OpenedCells()) ShowCard(cell, /*immediately=*/true);
  for (int cell = 0; cell < std::ssize(view.Cells->Children()); ++cell) {
    OnClick(Cell(cell).Owner().Find<Engine::Button>(), [this, cell] { OnCellClick(cell); });
  }
  OnClick(view.Collect, [this] { Collect(); });
  _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.WindowOpen);
  StartTask(CountBetIn());  // shows what each kind of card is worth, multiplied by the player's bet
}

void HeistScreenPresenter::Unsubscribe() {
  _state = StateType::Close;
  _canCollect = false;
  _autoCollect.Cancel();
}

// Shows whom the player robs (the target), and for each kind of card what it looks like. The player's bet, such as ×5,
// multiplies what they win, so it stands beside each kind.
void HeistScreenPresenter::ShowTargetAndAwards() {
  const HeistScreenView& view = *View();
  // If the target's own avatar can't be loaded, one of the game's avatars is shown instead (useRandomAvatar).
  view.Target->Show(_model.Target, /*useRandomAvatar=*/true);
  view.Target->Name->SetText(
      fmt::format(fmt::runtime(Engine::Localization::Translate("storage_of")), _model.Target.Username));
  for (const auto& award : view.Awards) {
    award->Bet->Show(_model.Target);  // HeistModel stores the bet together with the target
    for (const auto& slot : award->Slots) slot->Icon->SetSprite(_icons[award->ItemsType]);
  }
}

// The amounts are first shown without the player's bet, and then counted up, for example from 100 to 500.
Awaiter<> HeistScreenPresenter::CountBetIn() {
  for (const auto& award : View()->Awards) ShowWorth(*award, /*shareOfBet=*/0);
  const bool hasBet = _model.Target.Rate != 1;
  if (!hasBet) co_return;

  co_await Engine::Seconds(BetCountSeconds);
  for (const auto& award : View()->Awards) {
    PlayFromStart(*award->Owner().Find<Engine::Animation>(), "Found");
    for (float seconds = 0; seconds < BetCountSeconds; seconds += Engine::Time::Delta()) {
      ShowWorth(*award, seconds / BetCountSeconds);
      co_await Engine::NextFrame();
    }
    ShowWorth(*award, /*shareOfBet=*/1);
  }
}

// If a card is worth 100, and 500 with the player's bet, this shows 100 for the share 0, 300 for 0.5 and 500 for 1.
void HeistScreenPresenter::ShowWorth(const AwardView& award, float shareOfBet) {
  const std::int64_t withBet = _model.HeistRewardAmounts[award.ItemsType];
  const std::int64_t withoutBet = withBet / _model.Target.Rate;
  const std::int64_t counted = std::llround((withBet - withoutBet) * static_cast<double>(shareOfBet));
  award.Amount->SetText(NumberFormatter::AsLargeReward(withoutBet + counted));
}

// Shows the card of an open cell, both in the cell and in the row of cards that were found of this kind.
void HeistScreenPresenter::ShowCard(int cell, bool immediately) {
  const std::string& kind = _cards->OpenedCells().at(cell);
  const AwardView& award = AwardOf(kind);
  Cell(cell).Open(_icons[kind], immediately);
  Cell(cell).Owner().Find<Engine::Button>()->SetInteractable(false);

  std::size_t& foundCount = _found[kind];
  const Ref<HeistCardView>& freeSlot = award.Slots.at(foundCount);
  ++foundCount;
  freeSlot->Open(_icons[kind], immediately);
  if (!immediately) PlayFromStart(*award.Owner().Find<Engine::Animation>(), "Found");
}

void HeistScreenPresenter::OnCellClick(int cell) {
  const bool isOpen = _cards->OpenedCells().contains(cell);
  if (_state != StateType::Heist || isOpen) return;
  _cards->Open(cell);
  ShowCard(cell, /*immediately=*/false);
  if (!_cards->IsComplete()) return;

  _state = StateType::HeistDone;
  _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.WinDemonstration);
  StartTask(Complete());
  MatchCompleted.Raise();  // OutgoingHeistController then gives the player the loot
}

Awaiter<> HeistScreenPresenter::Complete() {
  const HeistScreenView& view = *View();
  for (const auto& cell : view.Cells->Children()) cell->Find<Engine::Button>()->SetInteractable(false);
  view.Hint->SetActive(false);
  co_await Engine::Seconds(0.5);

  RevealCells();
  const AwardView& award = AwardOf(_cards->Winner());
  co_await Engine::Seconds(PlayFromStart(*award.Owner().Find<Engine::Animation>(), "Match"));
  ShowLoot();
}

void HeistScreenPresenter::RevealCells() {
  for (int index = 0; index < std::ssize(View()->Cells->Children()); ++index) {
    const auto opened = _cards->OpenedCells().find(index);
    const bool wasOpen = opened != _cards->OpenedCells().end();
    const bool isMatch = wasOpen && opened->second == _cards->Winner();
    if (!wasOpen) Cell(index).Open(_icons[_cards->Reveal(index)], /*immediately=*/true);
    PlayFromStart(Cell(index).Animation(), isMatch ? "Match" : "Dim");
  }
}

void HeistScreenPresenter::ShowLoot() {
  const HeistScreenView& view = *View();
  _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.Reward);
  view.Loot->SetText(NumberFormatter::AsLargeReward(_model.HeistRewardAmounts[_cards->Winner()]));
  view.Devastated->SetActive(_model.IsDevastated);  // a mark that the target loses twice as much as usual
  view.Result->SetActive(true);
  _canCollect = true;  // from now on, the button and the back key collect the loot

  if (_clientData.IsAutoDiceRoll.Value()) CollectSoon();
}

void HeistScreenPresenter::CollectSoon() {
  const HeistScreenView& view = *View();
  view.AutoCollectProgress->Owner().Parent()->SetActive(true);
  _autoCollect = {};  // the old one was cancelled at the end of the last heist, and can't be used again
  ProgressHelper::AutoCollect(
      view.AutoCollectProgress, [this] { Collect(); }, view.AutoCollectSeconds, _autoCollect.Token());
}

void HeistScreenPresenter::Collect() {
  if (!_canCollect) return;  // ShowLoot sets this
  _canCollect = false;
  Collected.Raise();
}

}  // namespace Zendrik::Game

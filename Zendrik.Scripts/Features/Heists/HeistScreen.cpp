#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"

#include <fmt/format.h>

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

constexpr float BetCountSeconds = 0.4f;

}  // namespace

const Register<HeistCardView, AwardView, HeistScreenView> classes;
const Services<HeistScreenPresenter> services;

Engine::Animation& HeistCardView::Animation() const {
  return *Owner().Find<Engine::Animation>();
}

void HeistCardView::Open(const Ref<Engine::Sprite>& icon, bool immediately) const {
  Icon->SetSprite(icon);
  immediately ? Animation().Show("Open", 1) : void(PlayFromStart(Animation(), "Open"));
}

void HeistScreenView::DeclareFields(Framework::Fields<HeistScreenView> fields) {
  using Self = HeistScreenView;
  MembersAfter<UIView, &Self::Target, &Self::Awards, &Self::Cells, &Self::Hint, &Self::Result, &Self::Devastated,
               &Self::Loot, &Self::Collect, &Self::AutoCollectProgress, &Self::AutoCollectSeconds>()(fields);
}

Awaiter<> HeistScreenPresenter::Init(HeistModel model) {
  _model = std::move(model);
  _found.clear();
  _sprites.ReleaseAll();
  std::vector<std::string> kinds;
  for (const auto& award : View()->Awards) kinds.push_back(award->ItemsType);
  for (const std::string& kind : kinds) {
    const auto look = co_await ViewDescriptionManager::RequireViewDescription<HeistItemViewDescription>(kind);
    const std::string icon = look->Icon.Key;
    ViewDescriptionManager::Release(look);
    _icons[kind] = co_await _sprites.LoadAssetAsync(icon);
  }
  AwardOf(_model.AwardItemId);
  _cards.emplace(_model.Id, kinds, _model.AwardItemId, _model.Clicks,
                 static_cast<int>(View()->Cells->Children().size()));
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
  _state = StateType::Heist;
  view.Target->Show(_model.Target, true);
  view.Target->Name->SetText(
      fmt::format(fmt::runtime(Engine::Localization::Translate("storage_of")), _model.Target.Username));
  for (const auto& award : view.Awards) {
    award->Bet->Show(_model.Target);
    for (const auto& slot : award->Slots) slot->Icon->SetSprite(_icons[award->ItemsType]);
  }
  for (const auto& [cell, kind] : _cards->OpenedCells()) ShowCard(cell, true);
  for (int cell = 0; cell < std::ssize(view.Cells->Children()); ++cell) {
    OnClick(Cell(cell).Owner().Find<Engine::Button>(), [this, cell] { OnCellClick(cell); });
  }
  OnClick(view.Collect, [this] { Collect(); });
  _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.WindowOpen);
  StartTask(CountBetIn());
}

void HeistScreenPresenter::Unsubscribe() {
  _state = StateType::Close;
  _canCollect = false;
  _autoCollect.Cancel();
}

// One award after the other goes from its plain worth to that with the bet.
Awaiter<> HeistScreenPresenter::CountBetIn() {
  const auto show = [this](const AwardView& award, float share) {
    const std::int64_t whole = _model.HeistRewardAmounts[award.ItemsType], plain = whole / _model.Target.Rate;
    award.Amount->SetText(
        NumberFormatter::AsLargeReward(plain + std::llround((whole - plain) * static_cast<double>(share))));
  };
  for (const auto& award : View()->Awards) show(*award, 0);
  if (_model.Target.Rate == 1) co_return;
  co_await Engine::Seconds(BetCountSeconds);
  for (const auto& award : View()->Awards) {
    PlayFromStart(*award->Owner().Find<Engine::Animation>(), "Found");
    for (float seconds = 0; seconds < BetCountSeconds; seconds += Engine::Time::Delta()) {
      show(*award, seconds / BetCountSeconds);
      co_await Engine::NextFrame();
    }
    show(*award, 1);
  }
}

void HeistScreenPresenter::ShowCard(int cell, bool immediately) {
  const std::string& kind = _cards->OpenedCells().at(cell);
  const AwardView& award = AwardOf(kind);
  Cell(cell).Open(_icons[kind], immediately);
  Cell(cell).Owner().Find<Engine::Button>()->SetInteractable(false);
  award.Slots.at(_found[kind]++)->Open(_icons[kind], immediately);
  if (!immediately) PlayFromStart(*award.Owner().Find<Engine::Animation>(), "Found");
}

void HeistScreenPresenter::OnCellClick(int cell) {
  if (_state != StateType::Heist || _cards->OpenedCells().contains(cell)) return;
  _cards->Open(cell);
  ShowCard(cell, false);
  if (!_cards->IsComplete()) return;
  _state = StateType::HeistDone;
  _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.WinDemonstration);
  StartTask(Complete());
  MatchCompleted.Raise();
}

Awaiter<> HeistScreenPresenter::Complete() {
  const HeistScreenView& view = *View();
  for (const auto& cell : view.Cells->Children()) cell->Find<Engine::Button>()->SetInteractable(false);
  view.Hint->SetActive(false);
  co_await Engine::Seconds(0.5);

  for (int index = 0; index < std::ssize(view.Cells->Children()); ++index) {
    const auto opened = _cards->OpenedCells().find(index);
    const bool wasClosed = opened == _cards->OpenedCells().end();
    if (wasClosed) Cell(index).Open(_icons[_cards->Reveal(index)], true);
    PlayFromStart(Cell(index).Animation(), !wasClosed && opened->second == _cards->Winner() ? "Match" : "Dim");
  }
  co_await Engine::Seconds(PlayFromStart(*AwardOf(_cards->Winner()).Owner().Find<Engine::Animation>(), "Match"));

  _audio.Play(AudioGroupType::Heist, _audio.References.HeistAudioDescription.Reward);
  view.Loot->SetText(NumberFormatter::AsLargeReward(_model.HeistRewardAmounts[_cards->Winner()]));
  view.Devastated->SetActive(_model.IsDevastated);
  view.Result->SetActive(true);
  _canCollect = true;
  if (!_clientData.IsAutoDiceRoll.Value()) co_return;
  view.AutoCollectProgress->Owner().Parent()->SetActive(true);
  _autoCollect = {};
  ProgressHelper::AutoCollect(
      view.AutoCollectProgress, [this] { Collect(); }, view.AutoCollectSeconds, _autoCollect.Token());
}

void HeistScreenPresenter::Collect() {
  if (std::exchange(_canCollect, false)) Collected.Raise();
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Albums/Exchange/LunchBox.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {

namespace {

const Register<LunchBoxSettingsMono> classes;
const Services<LunchBoxViewModel> services;

}  // namespace

void LunchBoxRewardViewModel::Setup(Ref<Engine::Sprite> icon, Vector2 startPoint, std::int64_t amount, bool isPack) {
  Model().Icon.SetValue(icon);
  Model().Amount.SetValue(NumberFormatter::AsReward(amount));
  Model().CardsAmount.SetValue(NumberFormatter::AsReward(amount));
  Model().AmountVisible.SetValue(!isPack && amount > 1);
  Model().IsCardCounterVisible.SetValue(isPack);
  Root().SetPosition(startPoint);
  Root().Owner().SetLocalScale({0, 0, 0});
}

void LunchBoxViewModel::HandleInstanceCreation() {
  OnCommand(Model().OnReleaseReward, [this] { ++_released; });
}

void LunchBoxViewModel::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (!isShowed) _whileShown.Stop();
}

void LunchBoxViewModel::ShowExchange(int gradeIndex, const Shared::CollectionsExchangerDescription& exchanger,
                                     std::vector<std::string> duplicates) {
  if (IsShowed() || IsShowPending()) return;
  for (Reward& reward : _rewards) reward.RewardViewModel.HideInstantly();
  Show([this, gradeIndex, &exchanger, duplicates] {
    if (IsShowed()) _whileShown.Start(Setup(gradeIndex, &exchanger, duplicates));
  });
}

Awaiter<> LunchBoxViewModel::Setup(int gradeIndex, const Shared::CollectionsExchangerDescription* exchanger,
                                   std::vector<std::string> duplicates) {
  const std::array placeholders{&Model().PlaceholdersGrade1, &Model().PlaceholdersGrade2, &Model().PlaceholdersGrade3};
  const auto grade = static_cast<std::size_t>(gradeIndex);
  try {
    if (grade >= placeholders.size()) {
      throw Framework::Error(
          fmt::format("Invalid gradeIndex: {0}. Placeholders count: {1}", gradeIndex, placeholders.size()));
    }
    const auto look =
        co_await ViewDescriptionManager::RequireViewDescription<ExchangerViewDescription>(exchanger->Id());
    Model().Grade.SetValue(gradeIndex);
    Model().LunchBoxCover.SetValue(look->ExchangerGrades.at(grade).Cover);
    Model().LunchBoxBody.SetValue(look->ExchangerGrades.at(grade).Body);

    const Shared::AwardResult award = exchanger->Exchange(_user, gradeIndex, duplicates);
    if (!award) {
      // The season may end on the way here, and its cards go with it.
      Engine::Log::Warning(fmt::format("Exchange error: grade {0} of {1} is refused", gradeIndex, exchanger->Id()));
      Hide();
      co_return;
    }
    PackResults packs;
    for (const auto* pack : Shared::GetOfType<PackResults::value_type>(*award)) packs.push_back(*pack);
    _packScreen.Init(packs, {});

    _released = 0;
    Model().ScreenAnimator.Value()->SetTrigger("Show");
    std::vector<Ref<Engine::Rectangle>> places = placeholders[grade]->Value();
    places.resize(std::min(places.size(), co_await _whileShown.Own(CollectRewards(*award))));
    co_await _whileShown.Own(Reveal(std::move(places)));

    _popupManager.AddRootPopup(std::make_unique<CollectionPackPopupExecutor>(_packScreen, 0, PopupTriggerEvent::Any));
    co_await _popupManager.TryExecute(PopupTriggerEvent::AnyPath);
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }
  Hide();
}

Awaiter<std::size_t> LunchBoxViewModel::CollectRewards(const Shared::IAwardResult& award) {
  constexpr std::string_view Energy[] = {"energy"};
  std::int64_t energy = 0;
  for (const auto* result : UniversalRewardsHelper::GetCountersByFilter(award, Energy)) energy += result->GetLongDiff();
  OrderedMap<std::string, std::int64_t> packs;
  for (const auto* result : Shared::GetOfType<PackResults::value_type>(award)) {
    const std::int64_t* const known = packs.Find(result->Pack.Id());
    packs.Set(result->Pack.Id(), known ? *known + 1 : 1);
  }

  std::size_t filled = 0;
  const auto fill = [&](Ref<Engine::Sprite> icon, std::int64_t amount, bool isPack) {
    LunchBoxRewardViewModel& slot = _rewards[filled++].RewardViewModel;
    slot.Setup(icon, Model().Settings.Value()->StartPoint->Position(), amount, isPack);
    slot.Show();
  };
  fill(co_await LoadCounterIcon("energy", IconSizeType::Large), energy, false);
  for (const auto& [id, count] : packs) {
    if (filled == _rewards.size()) break;
    const auto look = co_await ViewDescriptionManager::RequireViewDescription<CollectionItemsPackViewDescription>(id);
    fill(co_await _spriteAssetLoader.LoadAssetAsync(look->Icons.GetIconReferenceByType(IconSizeType::Large)), count,
         true);
  }
  co_return filled;
}

Awaiter<> LunchBoxViewModel::Reveal(std::vector<Ref<Engine::Rectangle>> places) {
  const LunchBoxSettingsMono& settings = *Model().Settings.Value();
  Engine::Animator& animator = *Model().ScreenAnimator.Value();
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (i > 0) animator.SetTrigger("SpawnReward");
    while (_released <= i) co_await Engine::NextFrame();
    LunchBoxRewardViewModel& slot = _rewards[i].RewardViewModel;
    AnimationExtension::Reset(*slot.Model().ShowSlot.Value());
    co_await _whileShown.Own(Animate(slot.Root(), &settings.CurveToCenterPosition, settings.CurveToCenterScale,
                                     settings.CenterPoint->Position()));
    _whileShown.Start(FlyToPlace(_rewards[i], places[i]->Position()));
    co_await Engine::Seconds(settings.DelaySpawnNextReward);
  }

  animator.SetTrigger("Hide");
  co_await Engine::Seconds(settings.DelayStartHideReward);
  for (std::size_t i = 0; i < places.size(); ++i) {
    Engine::Rectangle& slot = _rewards[i].RewardViewModel.Root();
    Engine::Animation& effect = *_rewards[i].HideReward.Value();
    Engine::Rectangle::Of(effect.Owner()).SetPosition(slot.Position());
    AnimationExtension::PlayFromStart(effect);
    _whileShown.Start(Animate(slot, nullptr, settings.CurveHideScale, {}));
    if (i + 1 < places.size())
      co_await Engine::Seconds(settings.DelayHideBetweenReward / (static_cast<double>(i + 1) * 1.25));
  }
  co_await Engine::Seconds(settings.DelayHideBetweenReward);
}

Awaiter<> LunchBoxViewModel::FlyToPlace(Reward& reward, Vector2 place) {
  const LunchBoxSettingsMono& settings = *Model().Settings.Value();
  co_await Engine::Seconds(settings.DelayPauseAfterCenter);
  co_await _whileShown.Own(
      Animate(reward.RewardViewModel.Root(), &settings.CurveToFinalPosition, settings.CurveToFinalScale, place));
  AnimationExtension::PlayFromStart(*reward.RewardViewModel.Model().ShowSlot.Value());
}

Awaiter<> LunchBoxViewModel::Animate(Engine::Rectangle& slot, const Curve* position, const Curve& scale, Vector2 to) {
  const Vector2 from = slot.Position(), scales = Model().Settings.Value()->StartFinalScale;
  const std::vector<Curve::Key>& keys = (position ? *position : scale).Keys;
  const float total = keys.empty() ? 0 : keys.back().Time;
  for (float elapsed = 0; total > 0; elapsed = std::min(elapsed + Engine::Time::Delta(), total)) {
    if (position) slot.SetPosition(Engine::Lerp(from, to, std::clamp(position->At(elapsed), 0.0f, 1.0f)));
    const float size = std::lerp(scales.X, scales.Y, std::clamp(scale.At(elapsed), 0.0f, 1.0f));
    slot.Owner().SetLocalScale({size, size, 1});
    if (elapsed == total) break;
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game

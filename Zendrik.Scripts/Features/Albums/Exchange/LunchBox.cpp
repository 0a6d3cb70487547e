#include "Zendrik.Scripts/Features/Albums/Exchange/LunchBox.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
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

OrderedMap<std::string, std::int64_t> CountPacks(const Shared::IAwardResult& award) {
  OrderedMap<std::string, std::int64_t> packs;
  for (const auto* result : Shared::GetOfType<PackResults::value_type>(award)) {
    const std::string& id = result->Pack.Id();
    const std::int64_t* const count = packs.Find(id);
    packs.Set(id, count ? *count + 1 : 1);
  }
  return packs;
}

std::int64_t EnergyIn(const Shared::IAwardResult& award) {
  constexpr std::string_view onlyEnergy[] = {"energy"};
  std::int64_t energy = 0;
  for (const auto* result : UniversalRewardsHelper::GetCountersByFilter(award, onlyEnergy)) {
    energy += result->GetLongDiff();
  }
  return energy;
}

}  // namespace

void LunchBoxRewardViewModel::Setup(Ref<Engine::Sprite> icon, Vector2 startPoint, std::int64_t amount, bool isPack) {
  // There are two labels for the amount: CardsAmount for packs, and Amount for energy.
  Model().Icon.SetValue(icon);
  Model().Amount.SetValue(NumberFormatter::AsReward(amount));
  Model().CardsAmount.SetValue(NumberFormatter::AsReward(amount));
  Model().AmountVisible.SetValue(!isPack && amount > 1);
  Model().IsCardCounterVisible.SetValue(isPack);
  Root().SetPosition(startPoint);
  Root().Owner().SetLocalScale({0, 0, 0});  // it can't be seen yet
}

void LunchBoxViewModel::HandleInstanceCreation() {
  OnCommand(Model().OnReleaseReward, [this] { ++_released; });  // LetOut waits for it
}

void LunchBoxViewModel::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (!isShowed) _whileShown.Stop();
}

// Opens the screen, and then trades the player's duplicates for a lunch box. `gradeIndex` is 0 for the cheapest lunch
// box.
void LunchBoxViewModel::ShowExchange(int gradeIndex, const Shared::CollectionsExchangerDescription& exchanger,
                                     std::vector<std::string> duplicates) {
  if (IsShowed() || IsShowPending()) return;
  for (Reward& reward : _rewards) reward.RewardViewModel.HideInstantly();  // they may be left from the last lunch box
  Show([this, gradeIndex, &exchanger, duplicates] {
    // Setup makes the trade. If the screen has been hidden again before it was loaded, nothing is traded.
    if (IsShowed()) _whileShown.Start(Setup(gradeIndex, &exchanger, duplicates));
  });
}

void LunchBoxViewModel::HandOverPacks(const Shared::IAwardResult& award) {
  PackResults packs;
  for (const auto* pack : Shared::GetOfType<PackResults::value_type>(award)) packs.push_back(*pack);
  _packScreen.Init(packs, /*onAllOpened=*/{});
}

// Makes the trade, lets the rewards fly out of the lunch box, and then opens the packs of cards among them.
Awaiter<> LunchBoxViewModel::Setup(int gradeIndex, const Shared::CollectionsExchangerDescription* exchanger,
                                   std::vector<std::string> duplicates) {
  // For each kind of lunch box, these are the places to which its rewards fly.
  const std::array placeholders{&Model().PlaceholdersGrade1, &Model().PlaceholdersGrade2, &Model().PlaceholdersGrade3};
  const auto grade = static_cast<std::size_t>(gradeIndex);
  try {
    if (grade >= placeholders.size()) {
      throw Framework::Error(
          fmt::format("Invalid gradeIndex: {0}. Placeholders count: {1}", gradeIndex, placeholders.size()));
    }
    const auto look = co_await ViewDescriptionManager::GetViewDescription<ExchangerViewDescription>(exchanger->Id());
    Model().Grade.SetValue(gradeIndex);
    Model().LunchBoxCover.SetValue(look->ExchangerGrades.at(grade).Cover);
    Model().LunchBoxBody.SetValue(look->ExchangerGrades.at(grade).Body);

    const Shared::AwardResult award = exchanger->Exchange(_user, gradeIndex, duplicates);
    if (!award) {
      // The trade is refused if the season has ended meanwhile, because the player no longer has its cards.
      Engine::Log::Warning(fmt::format("Exchange error: grade {0} of {1} is refused", gradeIndex, exchanger->Id()));
      Hide();
      co_return;
    }

    HandOverPacks(*award);  // already now, so that they are also opened if this screen is closed early

    _released = 0;
    Model().ScreenAnimator.Value()->SetTrigger("Show");
    std::vector<Ref<Engine::Rectangle>> places = placeholders[grade]->Value();
    const std::size_t rewardCount = co_await _whileShown.Own(CollectRewards(*award));
    places.resize(std::min(places.size(), rewardCount));  // there may be fewer rewards than places
    co_await _whileShown.Own(Reveal(std::move(places)));

    // Now the packs are opened.
    _popupManager.AddRootPopup(
        std::make_unique<CollectionPackPopupExecutor>(_packScreen, /*sortIndex=*/0, PopupTriggerEvent::Any));
    co_await _popupManager.TryExecute(PopupTriggerEvent::AnyPath);
  } catch (...) {
    Engine::Log::Exception(std::current_exception());  // the screen closes nevertheless
  }
  Hide();
}

// Prepares what will fly out of the lunch box: the energy, and one reward for each kind of pack.
Awaiter<std::size_t> LunchBoxViewModel::CollectRewards(const Shared::IAwardResult& award) {
  const std::int64_t energy = EnergyIn(award);
  const OrderedMap<std::string, std::int64_t> packs = CountPacks(award);

  // The screen has a few objects that can show a reward.
  std::size_t filledCount = 0;
  const auto fillNext = [&](Ref<Engine::Sprite> icon, std::int64_t amount, bool isPack) {
    LunchBoxRewardViewModel& reward = _rewards[filledCount].RewardViewModel;
    ++filledCount;
    reward.Setup(icon, Model().Settings.Value()->StartPoint->Position(), amount, isPack);
    reward.Show();
  };

  // Each lunch box contains energy.
  const Ref<Engine::Sprite> energyIcon = co_await LoadCounterIcon("energy", IconSizeType::Large);
  fillNext(energyIcon, energy, /*isPack=*/false);
  for (const auto& [id, count] : packs) {
    if (filledCount == _rewards.size()) break;  // there is no room for more
    const auto look =
        co_await ViewDescriptionManager::GetViewDescriptionOrPlain<CollectionItemsPackViewDescription>(id);
    const Ref<Engine::Sprite> packIcon =
        co_await _spriteAssetLoader.LoadAssetAsync(look->Icons.GetIconReferenceByType(IconSizeType::Large));
    fillNext(packIcon, count, /*isPack=*/true);
  }
  co_return filledCount;
}

// Lets the rewards fly out of the lunch box one after the other, each to its place, and then disappear. If the screen
// is hidden meanwhile, _whileShown stops the functions that it owns, because they couldn't use the screen any more.
Awaiter<> LunchBoxViewModel::Reveal(std::vector<Ref<Engine::Rectangle>> places) {
  for (std::size_t i = 0; i < places.size(); ++i) co_await _whileShown.Own(LetOut(i, places[i]));

  Model().ScreenAnimator.Value()->SetTrigger("Hide");
  co_await Engine::Seconds(Model().Settings.Value()->DelayStartHideReward);
  co_await _whileShown.Own(HideRewards(places.size()));
}

// Lets a reward fly out of the lunch box, first to the middle of the screen, and then to its place. Completes when the
// next reward can follow.
Awaiter<> LunchBoxViewModel::LetOut(std::size_t index, Ref<Engine::Rectangle> place) {
  // The lunch box lets out the first reward by itself, and the others at this trigger.
  const bool isFirst = index == 0;
  if (!isFirst) Model().ScreenAnimator.Value()->SetTrigger("SpawnReward");

  // When the lunch box is open, its animation adds 1 to _released. Only then may the reward leave the lunch box.
  while (_released <= index) co_await Engine::NextFrame();

  const LunchBoxSettingsMono& settings = *Model().Settings.Value();
  LunchBoxRewardViewModel& reward = _rewards[index].RewardViewModel;
  AnimationExtension::Reset(*reward.Model().ShowSlot.Value());  // FlyToPlace plays this clip at the end of the flight
  co_await _whileShown.Own(Animate(reward.Root(), &settings.CurveToCenterPosition, settings.CurveToCenterScale,
                                   settings.CenterPoint->Position()));
  _whileShown.Start(FlyToPlace(_rewards[index], place->Position()));
  co_await Engine::Seconds(settings.DelaySpawnNextReward);
}

Awaiter<> LunchBoxViewModel::HideRewards(std::size_t count) {
  const LunchBoxSettingsMono& settings = *Model().Settings.Value();
  for (std::size_t i = 0; i < count; ++i) {
    Engine::Rectangle& reward = _rewards[i].RewardViewModel.Root();
    Engine::Animation& effect = *_rewards[i].HideReward.Value();
    Engine::Rectangle::Of(effect.Owner()).SetPosition(reward.Position());
    AnimationExtension::PlayFromStart(effect);
    _whileShown.Start(Animate(reward, /*moveCurve=*/nullptr, settings.CurveHideScale, /*to=*/{}));

    // Each pause is shorter than the one before: if the settings say 0.5 seconds, they take 0.4, 0.2 and 0.13 seconds.
    const bool isLast = i + 1 == count;
    const double timesShorter = static_cast<double>(i + 1) * 1.25;
    if (!isLast) co_await Engine::Seconds(settings.DelayHideBetweenReward / timesShorter);
  }
  co_await Engine::Seconds(settings.DelayHideBetweenReward);
}

Awaiter<> LunchBoxViewModel::FlyToPlace(Reward& reward, Vector2 place) {
  const LunchBoxSettingsMono& settings = *Model().Settings.Value();
  co_await Engine::Seconds(settings.DelayPauseAfterCenter);
  co_await _whileShown.Own(
      Animate(reward.RewardViewModel.Root(), &settings.CurveToFinalPosition, settings.CurveToFinalScale, place));
  AnimationExtension::PlayFromStart(*reward.RewardViewModel.Model().ShowSlot.Value());  // the reward has arrived
}

// If `moveCurve` is null, the reward only changes its size. The last key of a curve tells how many seconds this takes.
Awaiter<> LunchBoxViewModel::Animate(Engine::Rectangle& reward, const Curve* moveCurve, const Curve& sizeCurve,
                                     Vector2 to) {
  const std::vector<Curve::Key>& keys = moveCurve ? moveCurve->Keys : sizeCurve.Keys;
  const float duration = keys.empty() ? 0 : keys.back().Time;
  if (duration <= 0) co_return;

  const float smallest = Model().Settings.Value()->StartFinalScale.X;
  const float largest = Model().Settings.Value()->StartFinalScale.Y;
  const Vector2 from = reward.Position();
  const auto showAt = [&](float elapsed) {
    if (moveCurve) reward.SetPosition(Engine::Lerp(from, to, std::clamp(moveCurve->At(elapsed), 0.0f, 1.0f)));
    const float size = std::lerp(smallest, largest, std::clamp(sizeCurve.At(elapsed), 0.0f, 1.0f));
    reward.Owner().SetLocalScale({size, size, 1});
  };
  for (float elapsed = 0; elapsed < duration; elapsed += Engine::Time::Delta()) {
    showAt(elapsed);
    co_await Engine::NextFrame();
  }
  showAt(duration);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Pvp/Arena/AirdropRoller.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/SpriteRenderer.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Zendrik::Game {

// One prize on the reel, with its icon and amount.
struct AirdropRewardUIComponent : Engine::Component {
  Ref<Engine::Text> Amount;
  Ref<Engine::SpriteRenderer> Sprite, SpriteBlink;

  using Self = AirdropRewardUIComponent;
  static constexpr Members<&Self::Amount, &Self::Sprite, &Self::SpriteBlink> DeclareFields{};
};

// The reel: a column of prizes that moves behind a window. Only what is in the window can be seen.
struct AirdropRewardsRollerUIComponent : Engine::Component {
  std::vector<Ref<AirdropRewardUIComponent>> RewardComponents;  // from the top to the bottom
  Ref<Engine::Object> SpriteMask;                               // the window; its scale is its height
  // The distance from one prize to the next, and the height to which the whole column is moved.
  float Spacing = 1.5f, GlobalVerticalOffset = -0.4f;
  Engine::Curve AnimationCurve = Engine::Curve::Ease();  // how far the column has moved, after which part of the time
  float AnimationDuration = 0.5f;                        // in seconds
  // Are played when the reel starts, and when it has stopped.
  Ref<DataBinding::TweenAnimationGroup> StartTweenGroups, FinalTweenGroups;
  Ref<DataBinding::TweenAnimation> ShakeAnimation;

  using Self = AirdropRewardsRollerUIComponent;
  static constexpr Members<&Self::RewardComponents, &Self::SpriteMask, &Self::Spacing, &Self::GlobalVerticalOffset,
                           &Self::AnimationCurve, &Self::AnimationDuration, &Self::StartTweenGroups,
                           &Self::FinalTweenGroups, &Self::ShakeAnimation>
      DeclareFields{};
};

// Shows the reel, and lets it spin.
class AirdropRewardsRollerView : public ActivationView<AirdropRewardsRollerViewModel, AirdropRewardsRollerUIComponent> {
 public:
  using ActivationView::ActivationView;

  Awaiter<> RollReward(CancellationToken token) {
    constexpr float firstShake = 0.125f, longerShake = 0.01f, start = -0.4f;
    const Ref<AirdropRewardsRollerUIComponent> reel = Instance();
    const auto slots = static_cast<float>(reel->RewardComponents.size());
    const float end = -reel->Spacing * (slots - 1), partTime = reel->AnimationDuration / slots;
    reel->ShakeAnimation->Duration = firstShake;
    reel->StartTweenGroups->Play();
    for (float time = 0, shakes = 0; time < reel->AnimationDuration;) {
      time += Engine::Time::Delta();
      reel->GlobalVerticalOffset =
          std::lerp(start, end, reel->AnimationCurve.At(std::min(time / reel->AnimationDuration, 1.0f)));
      if (shakes < slots - 3 && time >= partTime * shakes && !reel->ShakeAnimation->IsPlaying()) {
        reel->ShakeAnimation->Duration += longerShake;
        reel->ShakeAnimation->Play();
        ++shakes;
      }
      co_await Engine::NextFrame(token);
      if (!reel) co_return;
    }
    reel->GlobalVerticalOffset = end;
    reel->FinalTweenGroups->Play();
  }

 private:
  void BindViewModel() override {
    const auto& slots = Instance().RewardComponents;
    for (std::size_t i = 0; i < std::min(slots.size(), ViewModel().Rewards.size()); ++i) {
      const AirdropRewardViewModel& reward = ViewModel().Rewards[i];
      slots[i]->Amount->SetText(NumberFormatter::AsReward(reward.Amount));
      slots[i]->Sprite->Sprite = slots[i]->SpriteBlink->Sprite = reward.Sprite;
    }
    StartTask(KeepLaidOut());
  }

  // The window moves too: it shakes, grows and follows the camera.
  Awaiter<> KeepLaidOut() {
    for (;; co_await Engine::AfterLateUpdate()) {
      const AirdropRewardsRollerUIComponent& reel = Instance();
      const Engine::Matrix window = reel.SpriteMask->ToWorld();
      const Engine::Vector4 heights{window.Origin.Y - window.Y.Y / 2, window.Origin.Y + window.Y.Y / 2, 0, 0};
      float height = reel.GlobalVerticalOffset + reel.Spacing * static_cast<float>(reel.RewardComponents.size());
      for (const Ref<AirdropRewardUIComponent>& slot : reel.RewardComponents) {
        Engine::Vector3 place = slot->Owner().Local().Position;
        place.Y = std::exchange(height, height - reel.Spacing);
        slot->Owner().SetLocalPosition(place);
        for (const auto& icon : {slot->Sprite, slot->SpriteBlink})
          icon->PropertyBlock.SetVector("_ClippingHeightMinMax", heights);
        // Words can't be cut, so they fade towards the frame.
        constexpr float halfOfWords = 0.2f, fade = 0.25f;
        const Engine::Object& amount = slot->Amount->Owner();
        const float room =
            reel.SpriteMask->Local().Scale.Y / 2 - std::abs(place.Y + amount.Local().Position.Y) - halfOfWords;
        amount.Find<Engine::CanvasGroup>()->Alpha = std::clamp(room / fade, 0.0f, 1.0f);
      }
    }
  }
};

struct AirdropRewardsRollerController::Factory
    : ViewFactory<AirdropRewardsRollerUIComponent, AirdropRewardsRollerViewModel, AirdropRewardsRollerView> {
  using ViewFactory::ViewFactory;
};

const Register<AirdropRewardUIComponent, AirdropRewardsRollerUIComponent> classes;
const Services<AirdropRewardsRollerController> services;

std::vector<const Shared::AirdropRewardVariant*> AirdropRewardsRollerViewModel::FillReel(
    const Shared::AirdropRewardsDescription& airdrop, const Shared::AirdropRewardVariant& selected,
    Tools::Random& random) {
  using enum Shared::AirdropRewardType;
  std::vector<Shared::AirdropRewardType> types(2 + random.Next(3), Fake);
  types.insert(types.end(), 1 + random.Next(2), Epic);
  types.resize(RewardsCount, Common);
  Tools::Shuffle(random, types);

  std::vector<const Shared::AirdropRewardVariant*> reel;
  for (const Shared::AirdropRewardType type : types) {
    std::vector<const Shared::AirdropRewardVariant*> fitting;
    for (const Shared::AirdropRewardVariant& variant : airdrop.Rewards) {
      if (variant.Type == type && &variant != &selected && (reel.empty() || &variant != reel.back()))
        fitting.push_back(&variant);
    }
    reel.push_back(fitting.empty() ? &selected : fitting[random.Next(static_cast<int>(fitting.size()))]);
  }
  reel.insert(reel.begin() + SelectedIndex, &selected);
  return reel;
}

AirdropRewardsRollerViewModel::AirdropRewardsRollerViewModel(Shared::IUser& user) {
  const Shared::AirdropRewardsDescription& airdrop =
      user.Metadata().AirdropRewards.Get(Shared::CombatOf(user).AirdropRewardsDescription);
  Tools::Random random(Engine::Random::Range(0, 1 << 30));
  for (const auto* variant :
       FillReel(airdrop, user.PvpData().AirdropRewards[airdrop].GetNextRewardVariant(user), random)) {
    const auto* const counter = Shared::TryGet<Shared::CounterReward>(*variant->Reward);
    if (!counter) throw Framework::FormatError("Not found reward for display");
    Rewards.push_back({counter->Amount->GetLong(user), counter->Counter});
  }
}

Awaiter<> AirdropRewardsRollerViewModel::LoadSprites() {
  for (AirdropRewardViewModel& reward : Rewards) reward.Sprite = co_await LoadCounterIcon(reward.CounterId);
}

AirdropRewardsRollerController::AirdropRewardsRollerController(PvpSceneProvider& scene, Shared::IUser& user,
                                                               AudioManager& audio)
    : _user(user),
      _audio(audio),
      _factory(std::make_unique<Factory>(ViewParentConfigData{
          "AirdropRootRewards",
          [&scene] { return scene.Root() ? scene.Root()->Data.Chunk->AirdropUIRoot.Get() : nullptr; }})) {}

AirdropRewardsRollerController::~AirdropRewardsRollerController() = default;

Awaiter<> AirdropRewardsRollerController::StateActivateAsync(CancellationToken token) {
  auto viewModel = std::make_unique<AirdropRewardsRollerViewModel>(_user);
  co_await viewModel->LoadSprites();
  auto view = co_await _factory->CreateAsync(*viewModel, token);
  if (token.IsCancelled()) co_return;
  _view = std::move(view);
  _viewModel = std::move(viewModel);
  _viewModel->Open();
}

void AirdropRewardsRollerController::StateDeactivate() {
  _view.reset();
  _viewModel.reset();
}

Awaiter<> AirdropRewardsRollerController::RollReward(CancellationToken token) {
  if (!_view) co_return;
  _audio.Play(AudioGroupType::Pvp, _audio.References.PvpAudioDescription.AirDropCutsceneCounterSound);
  co_await _view->RollReward(std::move(token));
}

}  // namespace Zendrik::Game

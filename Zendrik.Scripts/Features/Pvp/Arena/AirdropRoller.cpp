#include "Zendrik.Scripts/Features/Pvp/Arena/AirdropRoller.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/SpriteRenderer.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Zendrik::Game {

struct AirdropRewardUIComponent : Engine::Component {
  Ref<Engine::Text> Amount;
  Ref<Engine::SpriteRenderer> Sprite, SpriteBlink;

  using Self = AirdropRewardUIComponent;
  static constexpr Members<&Self::Amount, &Self::Sprite, &Self::SpriteBlink> DeclareFields{};
};

// The reel: a column of prizes that moves behind a window.
struct AirdropRewardsRollerUIComponent : Engine::Component {
  std::vector<Ref<AirdropRewardUIComponent>> RewardComponents;  // from the top to the bottom
  Ref<Engine::Object> SpriteMask;                               // the window; its scale is its height
  // The distance from one prize to the next, and how far the whole column is moved up.
  float Spacing = 1.5f, GlobalVerticalOffset = -0.4f;
  Engine::Curve AnimationCurve = Engine::Curve::Ease();  // how far the column has moved, after which part of the time
  float AnimationDuration = 0.5f;                        // in seconds
  Ref<DataBinding::TweenAnimationGroup> StartTweenGroups, FinalTweenGroups;
  Ref<DataBinding::TweenAnimation> ShakeAnimation;

  using Self = AirdropRewardsRollerUIComponent;
  static constexpr Members<&Self::RewardComponents, &Self::SpriteMask, &Self::Spacing, &Self::GlobalVerticalOffset,
                           &Self::AnimationCurve, &Self::AnimationDuration, &Self::StartTweenGroups,
                           &Self::FinalTweenGroups, &Self::ShakeAnimation>
      DeclareFields{};
};

// Lets the reel shake while it rolls: once for each prize that passes the window, except for the last three.
class ReelShaking {
 public:
  explicit ReelShaking(const AirdropRewardsRollerUIComponent& reel) : _reel(reel) {
    constexpr float firstShakeSeconds = 0.125f;
    reel.ShakeAnimation->Duration = firstShakeSeconds;
  }

  // Called in each frame while the reel rolls.
  void Update(float secondsRolled) {
    const auto prizeCount = static_cast<float>(_reel.RewardComponents.size());
    constexpr float prizesWithoutShaking = 3;
    const bool hasShakenEnough = _shakesDone >= prizeCount - prizesWithoutShaking;
    if (hasShakenEnough) return;

    const float partTime = _reel.AnimationDuration / prizeCount;  // the seconds from one prize to the next
    const bool isShakeDue = secondsRolled >= partTime * _shakesDone;
    DataBinding::TweenAnimation& shake = *_reel.ShakeAnimation;
    if (!isShakeDue || shake.IsPlaying()) return;

    shake.Duration += 0.01f;  // each shake is a little longer than the last one, as if the reel got slower
    shake.Play();
    ++_shakesDone;
  }

 private:
  const AirdropRewardsRollerUIComponent& _reel;
  float _shakesDone = 0;
};

class AirdropRewardsRollerView : public ActivationView<AirdropRewardsRollerViewModel, AirdropRewardsRollerUIComponent> {
 public:
  using ActivationView::ActivationView;

  // The reel, a column of prizes, moves down behind a window, and stops at the prize that the player can win. This is
  // always the second one from the top.
  Awaiter<> RollReward(CancellationToken token) {
    const Ref<AirdropRewardsRollerUIComponent> reel = Instance();
    ReelShaking shaking(*reel);
    reel->StartTweenGroups->Play();

    // GlobalVerticalOffset is the present height of the column of prizes.
    constexpr float heightAtStart = -0.4f;                 // the lowest prize begins to come into the window
    const float heightAtEnd = OffsetOfSecondPrize(*reel);  // the prize to win is in the window
    float seconds = 0;
    while (seconds < reel->AnimationDuration) {
      seconds += Engine::Time::Delta();
      const float shareOfTime = std::min(seconds / reel->AnimationDuration, 1.0f);
      const float shareOfWay = reel->AnimationCurve.At(shareOfTime);  // the column doesn't move evenly
      reel->GlobalVerticalOffset = std::lerp(heightAtStart, heightAtEnd, shareOfWay);
      shaking.Update(seconds);

      co_await Engine::NextFrame(token);
      if (!reel) co_return;  // the arena has been closed
    }
    reel->GlobalVerticalOffset = heightAtEnd;
    reel->FinalTweenGroups->Play();
  }

 private:
  // Fills the reel: a column of prizes that rolls past a window, and stops at one of them.
  void BindViewModel() override {
    const auto& slots = Instance().RewardComponents;
    const std::size_t count = std::min(slots.size(), ViewModel().Rewards.size());
    for (std::size_t i = 0; i < count; ++i) {
      const AirdropRewardViewModel& reward = ViewModel().Rewards[i];
      slots[i]->Amount->SetText(reward.Amount);
      slots[i]->SpriteBlink->Sprite = reward.Sprite;
      slots[i]->Sprite->Sprite = reward.Sprite;
    }
    StartTask(KeepLaidOut());  // places the prizes in each frame, because the reel moves
  }

  // The window moves too: it shakes, grows, and turns with the camera. So the prizes are placed in each frame.
  Awaiter<> KeepLaidOut() {
    while (true) {
      LayOut();
      co_await Engine::AfterLateUpdate();
    }
  }

  // GlobalVerticalOffset moves the whole column of prizes up or down. Only what is in the window can be seen.
  void LayOut() const {
    const AirdropRewardsRollerUIComponent& reel = Instance();
    const Engine::Vector4 visibleHeights = VisibleHeights(*reel.SpriteMask);
    // Begin with the prize at the top. The height 0 is the middle of the window.
    float height = reel.GlobalVerticalOffset + reel.Spacing * static_cast<float>(reel.RewardComponents.size());
    for (const Ref<AirdropRewardUIComponent>& prize : reel.RewardComponents) {
      Engine::Vector3 position = prize->Owner().Local().Position;
      position.Y = height;
      prize->Owner().SetLocalPosition(position);

      for (const auto& icon : {prize->Sprite, prize->SpriteBlink})
        icon->PropertyBlock.SetVector("_ClippingHeightMinMax", visibleHeights);
      FadeText(prize->Amount->Owner(), height, reel.SpriteMask->Local().Scale.Y);
      height -= reel.Spacing;
    }
  }

  // Returns the GlobalVerticalOffset at which the second prize from the top is in the middle of the window.
  static float OffsetOfSecondPrize(const AirdropRewardsRollerUIComponent& reel) {
    const auto prizeCount = static_cast<float>(reel.RewardComponents.size());
    // At the offset 0, this prize would be Spacing * (prizeCount - 1) above the middle: see LayOut.
    return -reel.Spacing * (prizeCount - 1);
  }

  // The shader needs the heights in the world at which the window begins and ends as the X and Y of a vector.
  static Engine::Vector4 VisibleHeights(const Engine::Object& mask) {
    const Engine::Matrix window = mask.ToWorld();
    const float middle = window.Origin.Y;
    const float height = window.Y.Y;  // the window is a square of size 1, and its Y axis is scaled to its height
    return {middle - height / 2, middle + height / 2, 0, 0};
  }

  // Texts can't be cut off, so they fade out near the edge of the window.
  static void FadeText(const Engine::Object& text, float heightOfPrize, float heightOfWindow) {
    constexpr float halfTextHeight = 0.2f, fadeDistance = 0.25f;
    const float fromMiddle = std::abs(heightOfPrize + text.Local().Position.Y);
    const float distanceToEdge = heightOfWindow / 2 - fromMiddle - halfTextHeight;
    text.Find<Engine::CanvasGroup>()->Alpha = std::clamp(distanceToEdge / fadeDistance, 0.0f, 1.0f);
  }
};

struct AirdropRewardsRollerController::Factory
    : ViewFactory<AirdropRewardsRollerUIComponent, AirdropRewardsRollerViewModel, AirdropRewardsRollerView> {
  using ViewFactory::ViewFactory;
};

const Register<AirdropRewardUIComponent, AirdropRewardsRollerUIComponent> classes;
const Services<AirdropRewardsRollerController> services;

namespace {

// Chooses what passes by on the reel: 2 to 4 small prizes (Fake), 1 or 2 large ones (Epic), and some Common ones.
std::vector<Shared::AirdropRewardType> RandomTypes(std::size_t count, Tools::Random& random) {
  using enum Shared::AirdropRewardType;
  std::vector<Shared::AirdropRewardType> types(2 + random.Next(3), Fake);
  types.insert(types.end(), 1 + random.Next(2), Epic);
  types.resize(count, Common);
  Tools::Shuffle(random, types);
  return types;
}

const Shared::AirdropRewardVariant* RandomPrize(const Shared::AirdropRewardsDescription& airdrop,
                                                Shared::AirdropRewardType type,
                                                std::initializer_list<const Shared::AirdropRewardVariant*> excluded,
                                                Tools::Random& random) {
  std::vector<const Shared::AirdropRewardVariant*> candidates;
  for (const Shared::AirdropRewardVariant& variant : airdrop.Rewards) {
    const bool isExcluded = std::ranges::count(excluded, &variant) > 0;
    if (variant.Type == type && !isExcluded) candidates.push_back(&variant);
  }
  return candidates.empty() ? nullptr : candidates[random.Next(static_cast<int>(candidates.size()))];
}

}  // namespace

std::vector<const Shared::AirdropRewardVariant*> AirdropRewardsRollerViewModel::FillReel(
    const Shared::AirdropRewardsDescription& airdrop, const Shared::AirdropRewardVariant& selected,
    Tools::Random& random) {
  std::vector<const Shared::AirdropRewardVariant*> reel;
  for (const Shared::AirdropRewardType type : RandomTypes(RewardsCount, random)) {
    const Shared::AirdropRewardVariant* const last = reel.empty() ? nullptr : reel.back();
    const Shared::AirdropRewardVariant* const other = RandomPrize(airdrop, type, {&selected, last}, random);
    reel.push_back(other ? other : &selected);  // null if there is no other prize of this type
  }
  reel.insert(reel.begin() + SelectedIndex, &selected);  // the place at which the reel stops
  return reel;
}

// The rules have already chosen the prize that the player can win (`selected`).
AirdropRewardsRollerViewModel::AirdropRewardsRollerViewModel(Shared::IUser& user) : _user(user) {
  const Shared::AirdropRewardsDescription& airdrop =
      user.Metadata().AirdropRewards.Get(Shared::CombatOf(user).AirdropRewardsDescription);
  // Don't draw from the player's random numbers here. The server draws from them too, and doesn't know of this reel.
  Tools::Random random(Engine::Random::Range(0, 1 << 30));
  const Shared::AirdropRewardVariant& selected = user.PvpData().AirdropRewards[airdrop].GetNextRewardVariant(user);
  _reel = FillReel(airdrop, selected, random);
}

// The reel shows only the first part of each prize.
Awaiter<> AirdropRewardsRollerViewModel::LoadSprites() {
  for (const Shared::AirdropRewardVariant* prize : _reel) {
    const RewardUIDataList parts = co_await RewardUIDataFactory::Create(*prize->Reward, _user);
    AirdropRewardViewModel& shown = Rewards.emplace_back();  // stays empty if there is nothing to show
    if (!parts.empty()) shown = {parts.front()->FormattedValue(), parts.front()->Icon};
  }
}

AirdropRewardsRollerController::AirdropRewardsRollerController(PvpSceneProvider& scene, Shared::IUser& user,
                                                               AudioManager& audio)
    : _user(user),
      _audio(audio),
      _factory(std::make_unique<Factory>(ViewParentConfigData{
          "AirdropRootRewards",
          [&scene] { return scene.Root() ? scene.Root()->Data.Chunk->AirdropUIRoot.Get() : nullptr; }})) {}

AirdropRewardsRollerController::~AirdropRewardsRollerController() = default;

// The reel stands still until RollReward is called.
Awaiter<> AirdropRewardsRollerController::StateActivateAsync(CancellationToken token) {
  auto viewModel = std::make_unique<AirdropRewardsRollerViewModel>(_user);
  Framework::Tasks loading;  // stops LoadSprites if this function is stopped
  co_await loading.Own(viewModel->LoadSprites());
  auto view = co_await _factory->CreateAsync(*viewModel, token);
  if (token.IsCancelled()) co_return;  // the arena has been closed meanwhile

  _view = std::move(view);
  _viewModel = std::move(viewModel);
  _viewModel->Open();
}

void AirdropRewardsRollerController::StateDeactivate() {
  _view.reset();
  _viewModel.reset();
}

Awaiter<> AirdropRewardsRollerController::RollReward(CancellationToken token) {
  if (!_view) co_return;  // the reel is still being loaded, or the arena has been closed
  _audio.Play(AudioGroupType::Pvp, _audio.References.PvpAudioDescription.AirDropCutsceneCounterSound);
  co_await _view->RollReward(std::move(token));
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Base/People/NpcBubbles.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"
#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {

const Register<BuilderConfiguration, NpcBubbleTextItemUIView, NpcBubbleGiftItemUIView> classes;
const Services<NpcBubbleTextItemUIPresenter, NpcBubbleGiftItemUIPresenter> services;

using DataBinding::AnimationExtension::PlayFromStart;
using DataBinding::AnimationExtension::PlayFromStartAsync;

FollowingComponent NpcBubbleUiView::Following(Engine::Object& npc) {
  return FollowingComponent().SetFollower(Engine::Rectangle::Of(Owner())).SetTarget(npc).SetOffset(NpcOffset);
}

void NpcBubbleTextItemUIPresenter::Say(Engine::Object& npc, std::string_view term) {
  View()->Phrase->SetTerm(term);
  _following = View()->Following(npc);
  ShowView();
  Update();
  StartTask(PlayAndHide());
}

Awaiter<> NpcBubbleTextItemUIPresenter::PlayAndHide() {
  co_await PlayFromStartAsync(View()->Animation, "Show");
  HideView();
}

void NpcBubbleGiftItemUIView::DeclareFields(Framework::Fields<NpcBubbleGiftItemUIView> fields) {
  using Self = NpcBubbleGiftItemUIView;
  MembersAfter<NpcBubbleUiView, &Self::CollectGiftButton, &Self::RewardCountText, &Self::CornerState,
               &Self::Configuration, &Self::ScreenXMin, &Self::ScreenXMax, &Self::ScreenYMin, &Self::ScreenYMax>()(
      fields);
}

void NpcBubbleGiftItemUIView::Place(const Vector3& viewport) {
  Vector2 share{std::clamp(viewport.X, ScreenXMin, ScreenXMax), std::clamp(viewport.Y, ScreenYMin, ScreenYMax)};
  if (viewport.Z < 0) share = Vector2{1, 1} - share;
  using enum Corner;
  const Corner corner = share.X >= ScreenXMax   ? Right
                        : share.X <= ScreenXMin ? Left
                        : share.Y >= ScreenYMax ? Top
                                                : None;
  CornerState->SetState(static_cast<int>(corner));

  Engine::Rectangle& bubble = Engine::Rectangle::Of(Owner());
  const Vector2 canvas = bubble.Parent()->Area().Size(), room = (canvas - bubble.Area().Size()) / 2;
  const Vector2 position = (share - Vector2{0.5f, 0.5f}) * canvas;
  bubble.SetPosition(
      {std::min(std::max(position.X, -room.X), room.X), std::min(std::max(position.Y, -room.Y), room.Y)});
}

void NpcBubbleGiftItemUIPresenter::Offer(BuilderSceneRoot& root, NpcControllerMono& npc) {
  _root = root;
  _npc = npc;
  _isHideProcessing = false;
  _attentionTimeLeft = View()->Configuration->NpcGiftAttentionSeconds;
  ShowView();
  PlayFromStart(*View()->Animation, "Show");
  Update();
}

void NpcBubbleGiftItemUIPresenter::Subscribe() {
  OnClick(View()->CollectGiftButton, [this] {
    if (_npc && !std::exchange(_isHideProcessing, true)) StartTask(Collect());
  });
}

void NpcBubbleGiftItemUIPresenter::Update() {
  if (const auto place = _npc ? View()->Following(_npc->Owner()).TryGetPosition() : std::nullopt) {
    View()->Place(place->Viewport);
  }
  if (_isHideProcessing || (_attentionTimeLeft -= Engine::Time::Delta()) > 0) return;
  _attentionTimeLeft = View()->Configuration->NpcGiftAttentionSeconds;
  PlayFromStart(*View()->Animation, "Attention");
}

Awaiter<> NpcBubbleGiftItemUIPresenter::Collect() {
  const auto hasArrived = std::make_shared<bool>();
  const FocusPointData bearer{_npc->Owner(),
                              _root->BuilderObject->Buildings.at(_npc->BuildingIndex)->BuildingFloorNumber};
  SequenceScenario& animations = *_root->Animations;
  animations.Enqueue<ActionScenario>([root = _root, bearer] { root->SetStoryFocusPoint(bearer); }, true);
  animations.Enqueue<CustomScenario>(
      [=, camera = _root->CameraSystem] {
        return *hasArrived = !camera->IsCurrentProcess() && !camera->MovementCameraData.CanMoveToFocus();
      },
      true);
  co_await Engine::Until([=] { return *hasArrived; });

  const Shared::IMakeResult made = _user.Metadata().Actions.Get("builder_npc_all_rewards").Make(_user);
  if (made.IsLeft()) co_return HideView(false);
  std::int64_t energy = 0;
  for (const auto& [counter, amount] : UniversalRewardsHelper::GetCountersRewards(*made.AsRight().AwardResult)) {
    if (counter == "energy") energy += amount;
  }
  if (energy == 0) {
    Engine::Logger::LogError("Cannot get energy reward from reward in action - `builder_npc_all_rewards`");
    co_return HideView(false);
  }
  _analytics.SendShelterGetNpcBubble(_root->BuilderDescription->Id(), energy);
  View()->RewardCountText.Get().SetValue(energy);
  co_await PlayFromStartAsync(View()->Animation, "Hide");
  HideView(false);
}

}  // namespace Zendrik::Game

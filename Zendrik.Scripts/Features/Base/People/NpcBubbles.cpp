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
#include "Zendrik.Scripts/Interface/Components/ShiftIntoScreen.h"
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
  Update();  // puts the bubble in its place before it is seen
  StartTask(PlayAndHide());
}

// Near the left or right edge of the screen, the balloon is moved so that the phrase isn't cut off. Its tail stays over
// the person.
void NpcBubbleTextItemUIPresenter::Update() const {
  _following.Reposition();
  Engine::Rectangle& balloon = *View()->Balloon;
  balloon.SetPosition({0, balloon.Position().Y});  // its usual place, from which ShiftIntoScreen counts
  balloon.SetPosition({ShiftIntoScreen(balloon), balloon.Position().Y});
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

// On the screen, `viewport.X` and `viewport.Y` go from 0 to 1.
void NpcBubbleGiftItemUIView::Place(const Vector3& viewport) {
  Vector2 onScreen{std::clamp(viewport.X, ScreenXMin, ScreenXMax), std::clamp(viewport.Y, ScreenYMin, ScreenYMax)};
  const bool isBehindCamera = viewport.Z < 0;
  if (isBehindCamera) onScreen = Vector2{1, 1} - onScreen;  // points behind the camera appear on the opposite side

  CornerState->SetState(static_cast<int>(ArrowAt(onScreen)));  // turns the bubble's arrow towards the person
  PutOnCanvas(onScreen);
}

// Moves the bubble to this point of the screen, but keeps the whole bubble on the canvas.
void NpcBubbleGiftItemUIView::PutOnCanvas(const Vector2& onScreen) const {
  Engine::Rectangle& bubble = Engine::Rectangle::Of(Owner());
  const Vector2 canvas = bubble.Parent()->Area().Size();
  const Vector2 position = (onScreen - Vector2{0.5f, 0.5f}) * canvas;  // the middle of the canvas is at 0

  // std::clamp doesn't allow a lower limit above the upper one. Here this happens if the bubble is larger than the
  // canvas.
  const auto limit = [](float value, float farthest) { return std::min(std::max(value, -farthest), farthest); };
  const Vector2 farthest = (canvas - bubble.Area().Size()) / 2;
  bubble.SetPosition({limit(position.X, farthest.X), limit(position.Y, farthest.Y)});
}

// If the bubble lies at an edge of the screen, its person is beyond this edge. Otherwise, the person is below the
// bubble.
NpcBubbleGiftItemUIView::Arrow NpcBubbleGiftItemUIView::ArrowAt(const Vector2& share) const {
  if (share.X >= ScreenXMax) return Arrow::Right;
  if (share.X <= ScreenXMin) return Arrow::Left;
  if (share.Y >= ScreenYMax) return Arrow::Up;
  return Arrow::Down;
}

void NpcBubbleGiftItemUIPresenter::Offer(BuilderSceneRoot& root, NpcControllerMono& npc) {
  _root = root;
  _npc = npc;
  _isHideProcessing = false;                                            // the player hasn't tapped this gift yet
  _attentionTimeLeft = View()->Configuration->NpcGiftAttentionSeconds;  // until the bubble moves to be noticed
  ShowView();
  PlayFromStart(*View()->Animation, "Show");
  Update();  // puts the bubble in its place before it is seen
}

void NpcBubbleGiftItemUIPresenter::Subscribe() {
  OnClick(View()->CollectGiftButton, [this] {
    const bool isCollecting = _isHideProcessing;
    if (!_npc || isCollecting) return;
    _isHideProcessing = true;
    StartTask(Collect());
  });
}

// From time to time, the bubble moves to draw the player's attention.
void NpcBubbleGiftItemUIPresenter::Update() {
  const auto place = _npc ? View()->Following(_npc->Owner()).TryGetPosition() : std::nullopt;
  if (place) View()->Place(place->Viewport);

  const bool isCollecting = _isHideProcessing;
  if (isCollecting) return;  // the player has noticed the bubble, and tapped it
  _attentionTimeLeft -= Engine::Time::Delta();
  if (_attentionTimeLeft > 0) return;
  _attentionTimeLeft = View()->Configuration->NpcGiftAttentionSeconds;
  PlayFromStart(*View()->Animation, "Attention");
}

Awaiter<> NpcBubbleGiftItemUIPresenter::Collect() {
  const std::shared_ptr<const bool> hasArrived = MoveCameraToNpc();
  co_await Engine::Until([=] { return *hasArrived; });

  const std::int64_t energy = TakeGift();
  if (energy == 0) co_return HideView(/*useAnimation=*/false);  // the player couldn't take the gift
  _analytics.SendShelterGetNpcBubble(_root->BuilderDescription->Id(), energy);

  View()->RewardCountText.Get().SetValue(energy);
  co_await PlayFromStartAsync(View()->Animation, "Hide");
  HideView(/*useAnimation=*/false);
}

// Moves the camera to the person who brings the gift, as soon as the scene has played all that is queued. The returned
// value becomes true when the camera has arrived. Until then, the player can't leave the base (needWait).
std::shared_ptr<const bool> NpcBubbleGiftItemUIPresenter::MoveCameraToNpc() const {
  const auto hasArrived = std::make_shared<bool>();
  const int floor = _root->BuilderObject->Buildings.at(_npc->BuildingIndex)->BuildingFloorNumber;
  const FocusPointData place{_npc->Owner(), floor};

  SequenceScenario& animations = *_root->Animations;
  animations.Enqueue<ActionScenario>([root = _root, place] { root->SetStoryFocusPoint(place); }, /*needWait=*/true);
  animations.Enqueue<CustomScenario>(
      [hasArrived, camera = _root->CameraSystem] {
        // The camera has arrived when it doesn't move, and no move is about to begin.
        *hasArrived = !camera->IsCurrentProcess() && !camera->MovementCameraData.CanMoveToFocus();
        return *hasArrived;
      },
      /*needWait=*/true);
  return hasArrived;
}

// Returns how much energy the player has got, or 0 if there was no gift to take.
std::int64_t NpcBubbleGiftItemUIPresenter::TakeGift() {
  const Shared::IMakeResult result = _user.Metadata().Actions.Get("builder_npc_all_rewards").Make(_user);
  if (result.IsLeft()) return 0;

  std::int64_t energy = 0;
  for (const auto& [counter, amount] : UniversalRewardsHelper::GetCountersRewards(*result.AsRight().AwardResult)) {
    if (counter == "energy") energy += amount;
  }
  if (energy == 0) {  // the bubble can only show energy, so the gift must contain some
    Engine::Logger::LogError("Cannot get energy reward from reward in action - `builder_npc_all_rewards`");
  }
  return energy;
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/LiveEvents/Progress/MiniEventLoot.h"

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {
const Register<MiniEventLootUIComponent> classes;
const Services<MiniEventLootViewModel, MiniEventLootViewFactory> services;

// `share` goes from 0 to 1. Each icon starts in a direction of its own, and then turns towards `to`.
Vector3 PositionInFlight(Vector3 from, Vector3 to, int index, float share) {
  const float spread = Distance(from, to) * 0.3f;
  const float angle = 2.4f * static_cast<float>(index);  // in radians; icons that follow each other fly far apart
  const Vector3 aside = from + Vector3{std::cos(angle), std::sin(angle), 0} * spread;
  return Lerp(Lerp(from, aside, share), Lerp(aside, to, share), share);
}

int PieceCount(const MiniEventLootAnimationData& data) {
  return static_cast<int>(std::min<std::int64_t>(data.Diff, data.MaxAmount));
}

}  // namespace

// Queues an animation for `diff` new points: small icons, `maxAmount` at most, fly to the icon of a live event
// (`iconRoot`).
std::shared_ptr<MiniEventLootAnimationData> MiniEventLootViewModel::RequestCollectAnimation(Ref<Engine::Sprite> icon,
                                                                                            Engine::Object& iconRoot,
                                                                                            std::int64_t diff,
                                                                                            int maxAmount) {
  const auto data = std::make_shared<MiniEventLootAnimationData>();
  data->Icon = icon;
  data->IconRoot = iconRoot;
  data->Diff = diff;
  data->MaxAmount = maxAmount;
  return _animationQueue.emplace_back(data);
}

void MiniEventLootViewModel::StateLateTick() {
  if (!_executing && !_animationQueue.empty()) {
    _executing = std::move(_animationQueue.front());
    _animationQueue.pop_front();
    PlayCollectAnimationTrigger.Call();
  }
  if (!_executing) return;

  // If the event's icon disappears meanwhile, there is nowhere to fly to, so end the animation early.
  const bool canBeSeen = IsAttached.Value() && _executing->IconRoot && _executing->IconRoot->IsActiveInScene();
  if (!canBeSeen) CompleteCollectAnimation();
}

void MiniEventLootViewModel::CompleteCollectAnimation() {
  if (const auto data = std::exchange(_executing, nullptr)) data->IsCompleted = true;
  StopTrigger.Call();
}

// All animations count as completed, because others may be waiting for that.
Awaiter<> MiniEventLootViewModel::Deactivate() {
  CompleteCollectAnimation();
  for (const auto& data : std::exchange(_animationQueue, {})) data->IsCompleted = true;
  return ViewModel::Deactivate();
}

void MiniEventLootUIComponent::DeclareFields(Framework::Fields<MiniEventLootUIComponent> fields) {
  using Self = MiniEventLootUIComponent;
  Members<&Self::Banner, &Self::Icon, &Self::CounterText, &Self::Piece, &Self::Animation, &Self::VibrationFeedback,
          &Self::FlightSeconds, &Self::SpawnSeconds>()(fields);
}

void MiniEventLootUIComponent::DeclareMethods(Engine::Methods<MiniEventLootUIComponent> methods) {
  methods("OnResourcesSpawnEvent", &MiniEventLootUIComponent::OnResourcesSpawnEvent);
}

// The animation first shows a banner with the number of points (Play). The banner's clip then raises OnResourcesSpawn,
// and small icons fly from there to the event's icon (Fly).
void MiniEventLootView::BindViewModel() {
  Listen(ViewModel().PlayCollectAnimationTrigger, [this] { Play(); });
  Listen(ViewModel().StopTrigger, [this] { Stop(); });
  Listen(Instance().OnResourcesSpawn, [this] { _flight.Start(Fly()); });
  Stop();  // nothing is shown at first
  Root()->SetActive(ViewModel().IsShown().Value());
}

// Shows the banner that says how many points the player has got in a live event. Its clip then starts Fly: small icons,
// which are copies of Piece, fly from the banner to the event's icon.
void MiniEventLootView::Play() {
  const MiniEventLootAnimationData& data = *ViewModel().ExecutingAnimationData();
  Instance().CounterText->SetText("+" + NumberFormatter::AsReward(data.Diff));
  Instance().Icon->SetSprite(data.Icon);
  Instance().Piece->SetSprite(data.Icon);
  Instance().Banner->SetActive(true);
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation);
  Instance().VibrationFeedback->Execute();
}

// Lets small icons, the pieces, fly from the banner to the icon of the event.
Awaiter<> MiniEventLootView::Fly() {
  MiniEventLootAnimationData* const data = ViewModel().ExecutingAnimationData();
  const bool canFly = data && data->IconRoot;
  if (!canFly) co_return;  // the icon of the event has been removed, and StateLateTick ends the animation

  data->LootSpawnStartTrigger.Call();  // the event's icon now shows its progress bar
  CreatePieces(PieceCount(*data));

  const Vector3 from = Instance().Banner->Position(), to = data->IconRoot->Position();
  for (float time = 0; data->Arrived < PieceCount(*data); time += Engine::Time::Delta()) {
    MovePieces(*data, from, to, time);
    co_await Engine::NextFrame();
    if (IsDisposed()) co_return;
  }
  ViewModel().CompleteCollectAnimation();
}

// `time` is in seconds since the first piece has started.
void MiniEventLootView::MovePieces(MiniEventLootAnimationData& data, Vector3 from, Vector3 to, float time) {
  // The pieces start one after the other, and arrive in the same order.
  const int count = PieceCount(data);
  for (int i = data.Arrived; i < count; ++i) {
    const float startTime = Instance().SpawnSeconds * static_cast<float>(i) / static_cast<float>(count);
    const float share = (time - startTime) / Instance().FlightSeconds;  // how much of its way the piece has flown
    const bool hasArrived = MovePiece(i, from, to, share);
    if (!hasArrived) continue;
    ++data.Arrived;
    data.CompleteStepCollectAnimationTrigger.Call();  // the event's icon sparkles
  }
}

// The pieces are drawn behind the banner.
void MiniEventLootView::CreatePieces(int count) {
  for (int i = 0; i < count; ++i) {
    _pieces.emplace_back(Root()->AddChild(Instance().Piece->Owner().Clone()))->SetSiblingIndex(0);
  }
}

// `share` is how much of its way the piece has flown: below 0 it hasn't started yet, and at 1 it has arrived.
bool MiniEventLootView::MovePiece(int index, Vector3 from, Vector3 to, float share) {
  const bool isFlying = share >= 0 && share < 1;
  _pieces[index]->SetActive(isFlying);
  if (isFlying) _pieces[index]->SetPosition(PositionInFlight(from, to, index, share));
  return share >= 1;
}

void MiniEventLootView::Stop() {
  _flight.Stop();
  for (const Ref<Engine::Object>& piece : std::exchange(_pieces, {})) {
    if (piece) Engine::Destroy(*piece);
  }
  Instance().Animation->Stop();
  Instance().Banner->SetActive(false);
}

}  // namespace Zendrik::Game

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
}  // namespace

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
  if (_executing && !(IsAttached.Value() && _executing->IconRoot && _executing->IconRoot->IsActiveInScene())) {
    CompleteCollectAnimation();
  }
}

void MiniEventLootViewModel::CompleteCollectAnimation() {
  if (const auto data = std::exchange(_executing, nullptr)) data->IsCompleted = true;
  StopTrigger.Call();
}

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

void MiniEventLootView::BindViewModel() {
  Listen(ViewModel().PlayCollectAnimationTrigger, [this] { Play(); });
  Listen(ViewModel().StopTrigger, [this] { Stop(); });
  Listen(Instance().OnResourcesSpawn, [this] { _flight.Start(Fly()); });
  Stop();
  Root()->SetActive(ViewModel().IsShown().Value());
}

void MiniEventLootView::Play() {
  const MiniEventLootAnimationData& data = *ViewModel().ExecutingAnimationData();
  Instance().CounterText->SetText("+" + NumberFormatter::AsReward(data.Diff));
  Instance().Icon->SetSprite(data.Icon);
  Instance().Piece->SetSprite(data.Icon);
  Instance().Banner->SetActive(true);
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation);
  Instance().VibrationFeedback->Execute();
}

Awaiter<> MiniEventLootView::Fly() {
  MiniEventLootAnimationData* const data = ViewModel().ExecutingAnimationData();
  if (!data || !data->IconRoot) co_return;
  data->LootSpawnStartTrigger.Call();
  const int count = static_cast<int>(std::min<std::int64_t>(data->Diff, data->MaxAmount));
  for (int i = 0; i < count; ++i) {
    _pieces.emplace_back(Root()->AddChild(Instance().Piece->Owner().Clone()))->SetSiblingIndex(0);  // behind the banner
  }

  const Vector3 from = Instance().Banner->Position(), to = data->IconRoot->Position();
  const float spread = Distance(from, to) * 0.3f;
  for (float time = 0; data->Arrived < count; time += Engine::Time::Delta()) {
    for (int i = data->Arrived; i < count; ++i) {
      const float start = Instance().SpawnSeconds * static_cast<float>(i) / static_cast<float>(count);
      const float share = (time - start) / Instance().FlightSeconds;
      _pieces[i]->SetActive(share >= 0 && share < 1);
      if (share >= 1) {
        ++data->Arrived;
        data->CompleteStepCollectAnimationTrigger.Call();
      } else if (share >= 0) {
        // Each bursts out in a direction of its own before it turns to the icon.
        const float angle = 2.4f * static_cast<float>(i);
        const Vector3 aside = from + Vector3{std::cos(angle), std::sin(angle), 0} * spread;
        _pieces[i]->SetPosition(Lerp(Lerp(from, aside, share), Lerp(aside, to, share), share));
      }
    }
    co_await Engine::NextFrame();
    if (IsDisposed()) co_return;
  }
  ViewModel().CompleteCollectAnimation();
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

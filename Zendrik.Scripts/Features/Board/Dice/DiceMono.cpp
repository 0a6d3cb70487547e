#include "Zendrik.Scripts/Features/Board/Dice/DiceMono.h"

#include "Engine/Geometry/Random.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DiceMono, AnimationSimulationClip> classes;

constexpr int MaxDiceVibrations = 3;

}  // namespace

void DiceMono::DeclareMethods(Engine::Methods<DiceMono> methods) {
  methods("PlaySound", &DiceMono::PlaySound);
}

void DiceMono::Init(AudioManager& audio, NavigationSystem& navigation, AudioGroupType group, std::string diceSound) {
  Dispose();
  _audio = &audio;
  _navigation = &navigation;
  _group = group;
  _sound = std::move(diceSound);
  Framework::Forget(audio.Preload(_sound));
}

void DiceMono::Dispose() {
  if (AudioManager* audio = std::exchange(_audio, nullptr)) audio->Free(_sound);
  _navigation = nullptr;
}

const AnimationSimulationClip& DiceMono::ChooseThrow(bool isOnlyLeft) const {
  const int count = static_cast<int>(RollDiceAnimations.size());
  const bool isLeft = isOnlyLeft || Engine::Random::Value() <= 0.5f;
  return *RollDiceAnimations.at(isLeft ? Engine::Random::Range(0, LeftAnimationsCount)
                                       : Engine::Random::Range(LeftAnimationsCount, count));
}

void DiceMono::Drop(int sideIndex, const Engine::Object& player, bool isOnlyLeftDiceDrop, bool immediately) {
  using Engine::Vector3;
  _vibrations = 0;
  const AnimationSimulationClip& clip = ChooseThrow(isOnlyLeftDiceDrop);
  const Vector3 playerPosition = player.Position();
  const Vector3 start =
      playerPosition + Vector3{Engine::Random::Range(clip.DropOffsetEndX.X, clip.DropOffsetEndX.Y), clip.OffsetY,
                               Engine::Random::Range(clip.DropOffsetEndZ.X, clip.DropOffsetEndZ.Y)};
  Engine::Object& root = Owner();
  root.SetPosition(start);
  root.SetRotation(Engine::Rotation::Looking(player.Rotation() * Vector3{0, 0, 1}));
  DiceView->SetLocalRotation(Engine::Rotation::FromEuler(clip.ViewForwardUp.at(sideIndex)));

  const Vector3 end = root.ToWorld().Point(clip.FinalAnimationPosition);
  Vector3 landing = _navigation->GetNavMeshPoint(end);
  if (Distance(landing, playerPosition) < PlayerRadiusMin) {
    landing = playerPosition + Vector3{isOnlyLeftDiceDrop ? -PlayerRadiusMin : PlayerRadiusMin, 0, 0};
  }
  root.SetPosition({start.X + landing.X - end.X, landing.Y + clip.OffsetY, start.Z + landing.Z - end.Z});

  auto& animation = *root.Find<Engine::Animation>();
  animation.Stop();
  animation.Play(*clip.DiceAnimationClip);
  if (immediately) animation.State(*clip.DiceAnimationClip).SetNormalizedTime(1);
  animation.Sample();
  Engine::Logger::Log("Drop Dice, animation " + clip.Name(), "client");
}

void DiceMono::SetDiceTintColor(const Engine::Color& color) {
  DiceRenderer->Color = color;
}

bool DiceMono::IsCurrentProcess() const {
  return Owner().Find<Engine::Animation>()->IsPlaying();
}

void DiceMono::PlaySound() {
  if (!_audio) return;
  _audio->Play(_group, _sound);
  IHaptics* const haptics = IHaptics::IfWanted();
  if (!haptics || _vibrations >= MaxDiceVibrations) return;
  ++_vibrations;
  haptics->PlayPreset(HapticPreset::LightImpact);
}

}  // namespace Zendrik::Game

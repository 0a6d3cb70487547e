#include "Zendrik.Scripts/Features/Board/Dice/DiceMono.h"

#include "Engine/Geometry/Random.h"
#include "Engine/Log/Logger.h"
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<DiceMono, AnimationSimulationClip> classes;

constexpr int MaxDiceVibrations = 3;  // during one throw

}  // namespace

void DiceMono::DeclareMethods(Engine::Methods<DiceMono> methods) {
  methods("PlaySound", &DiceMono::PlaySound);
}

void DiceMono::Init(AudioManager& audio, NavigationSystem& navigation, AudioGroupType group, std::string diceSound) {
  Dispose();  // releases the sound that the die had before
  _audio = &audio;
  _navigation = &navigation;
  _group = group;
  _sound = std::move(diceSound);
  Framework::Forget(audio.Preload(_sound));
}

void DiceMono::Dispose() {
  AudioManager* const audio = std::exchange(_audio, nullptr);
  if (audio) audio->Free(_sound);
  _navigation = nullptr;
}

void DiceMono::Drop(int sideIndex, const Engine::Object& player, bool isOnlyLeftDiceDrop, bool immediately) {
  _vibrations = 0;  // PlaySound counts them again, because the device only vibrates a few times in each throw

  // Each throw is a recorded animation, in which the die always rolls in the same way. So turn the die beforehand, such
  // that the wanted side ends on top.
  const AnimationSimulationClip& clip = ChooseThrow(isOnlyLeftDiceDrop);
  DiceView->SetLocalRotation(Engine::Rotation::FromEuler(clip.ViewForwardUp.at(sideIndex)));
  PlaceForThrow(clip, player, isOnlyLeftDiceDrop);

  auto& animation = *Owner().Find<Engine::Animation>();
  animation.Stop();
  animation.Play(*clip.DiceAnimationClip);
  if (immediately) animation.State(*clip.DiceAnimationClip).SetNormalizedTime(1);  // 1 is the end of the throw
  animation.Sample();  // places the die for this frame already
  Engine::Logger::Log("Drop Dice, animation " + clip.Name(), "client");
}

const AnimationSimulationClip& DiceMono::ChooseThrow(bool mustLandLeft) const {
  const bool isLeft = mustLandLeft || Engine::Random::Value() <= 0.5f;
  const int begin = isLeft ? 0 : LeftAnimationsCount;
  const int end = isLeft ? LeftAnimationsCount : static_cast<int>(RollDiceAnimations.size());
  return *RollDiceAnimations.at(Engine::Random::Range(begin, end));
}

// Places the die so that this throw, a recorded animation, ends on the ground, and not on the player. `mustLandLeft` is
// true if the die must not fall to the right of the player.
void DiceMono::PlaceForThrow(const AnimationSimulationClip& clip, const Engine::Object& player, bool mustLandLeft) {
  using Engine::Vector3;
  Engine::Object& root = Owner();

  // From this random start, the throw would end at `end`.
  const Vector3 start = player.Position() + RandomStart(clip);
  root.SetPosition(start);
  root.SetRotation(Engine::Rotation::Looking(player.Rotation() * Vector3{0, 0, 1}));
  const Vector3 end = root.ToWorld().Point(clip.FinalAnimationPosition);

  // The throw should end at `landing` instead. If this is one unit to the right of `end`, for example, let the throw
  // start one unit farther to the right.
  const Vector3 landing = FindLanding(end, player.Position(), mustLandLeft);
  const float x = start.X + landing.X - end.X;
  const float z = start.Z + landing.Z - end.Z;
  root.SetPosition({x, landing.Y + clip.OffsetY, z});  // OffsetY is the height above the ground
}

// Returns a place relative to the player's position.
Engine::Vector3 DiceMono::RandomStart(const AnimationSimulationClip& clip) {
  const float x = Engine::Random::Range(clip.DropOffsetEndX.X, clip.DropOffsetEndX.Y);
  const float z = Engine::Random::Range(clip.DropOffsetEndZ.X, clip.DropOffsetEndZ.Y);
  return {x, clip.OffsetY, z};
}

// A throw of the die would end at `end`. Returns where it should end instead: on the nearest ground or, if the player
// stands there, beside the player.
Engine::Vector3 DiceMono::FindLanding(const Engine::Vector3& end, const Engine::Vector3& playerPosition,
                                      bool mustLandLeft) const {
  const Engine::Vector3 ground = _navigation->GetNavMeshPoint(end);
  const bool isOnPlayer = Distance(ground, playerPosition) < PlayerRadiusMin;
  if (!isOnPlayer) return ground;
  return playerPosition + Engine::Vector3{mustLandLeft ? -PlayerRadiusMin : PlayerRadiusMin, 0, 0};
}

void DiceMono::SetDiceTintColor(const Engine::Color& color) {
  DiceRenderer->Color = color;
}

// The scenario of the roll waits until the die lies still.
bool DiceMono::IsCurrentProcess() const {
  return Owner().Find<Engine::Animation>()->IsPlaying();
}

// Called by the animation each time the die hits the ground.
void DiceMono::PlaySound() {
  if (!_audio) return;
  _audio->Play(_group, _sound);

  IHaptics* const haptics = IHaptics::IfWanted();  // null if the player has switched vibration off
  if (!haptics || _vibrations >= MaxDiceVibrations) return;
  ++_vibrations;
  haptics->PlayPreset(HapticPreset::LightImpact);
}

}  // namespace Zendrik::Game

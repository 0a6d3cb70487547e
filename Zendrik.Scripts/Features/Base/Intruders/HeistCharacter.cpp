#include "Zendrik.Scripts/Features/Base/Intruders/HeistCharacter.h"

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/Base/People/NpcBehaviours.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizationObserverMono.h"

namespace Zendrik::Game {
namespace {

HeistCharacterProviderMono& ThiefOf(const Engine::Animator& animator) {
  return *animator.Owner().FindInParents<HeistCharacterProviderMono>();
}

}  // namespace

// The first state of the thief's animator. It only leads on to the walk.
struct InitHeistStateBehaviour : Engine::StateBehaviour {
  void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    ThiefOf(animator).MovementProgress = 0;
    animator.SetTrigger("PlayHeist");
  }
};

// Moves the thief along a piece of the path, and then sets the animator's trigger "Continue". While two such states
// fade into each other, only the later one moves the thief.
struct MoveHeistStateBehaviour : Engine::StateBehaviour {
  float Speed = 1;
  bool IsEnd = false;                 // if true, the thief walks from the loot to the path's end
  Curve TimeCurve = Curve::Linear();  // how the thief speeds up and slows down on this piece
  float ExitTime = 1;                 // the share of the piece after which "Continue" is set

  void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    HeistCharacterProviderMono& thief = ThiefOf(animator);
    thief.ExecutionOwner = this;
    if (IsEnd) thief.MovementTimeStart = std::exchange(thief.MovementTimeEnd, 1);
  }

  void OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    HeistCharacterProviderMono& thief = ThiefOf(animator);
    if (thief.ExecutionOwner != this) return;
    const float from = thief.MovementTimeStart, stretch = thief.MovementTimeEnd - from;
    float share = stretch > 0 ? (thief.MovementProgress / thief.LootPath.Length() - from) / stretch : INFINITY;
    if (share > 0 && share < 1) share = TimeCurve.At(share);
    const float place = from + std::min(share, 1.0f) * stretch;
    thief.CharacterRoot->SetPosition(thief.LootPath.Position(place));
    thief.CharacterRoot->SetRotation(FacingOnGround(thief.LootPath.Tangent(place)));
    thief.MovementProgress += Engine::Time::Delta() * Speed;
    if (share <= ExitTime) return;
    thief.ExecutionOwner = nullptr;
    animator.SetTrigger("Continue");
  }

  using Self = MoveHeistStateBehaviour;
  static constexpr Members<&Self::Speed, &Self::IsEnd, &Self::TimeCurve, &Self::ExitTime> DeclareFields;
};

// The state in which the thief stands at the loot. After a while, the player can open the lockers.
struct LootHeistStateBehaviour : Engine::StateBehaviour {
  float HeistReadyCallTime = 0;

  void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    ThiefOf(animator).ScheduledHeistStart(HeistReadyCallTime);
  }
  static constexpr Members<&LootHeistStateBehaviour::HeistReadyCallTime> DeclareFields;
};

const Engine::Register<HeistCharacterProviderMono, HeistCharacterHolderMono, InitHeistStateBehaviour,
                       MoveHeistStateBehaviour, LootHeistStateBehaviour>
    classes;

void HeistCharacterProviderMono::StartHeistAnimation() {
  if (WeaponContainer) WeaponContainer->SetActive(false);
  _isAnimationDone = false;
  CharacterRoot->SetPosition(LootPath.Position(0));
  CharacterRoot->SetRotation(FacingOnGround(LootPath.Tangent(0)));
  for (const char* const trigger : {"PlayHeist", "Continue"}) CharacterHeistAnimator->ResetTrigger(trigger);
  CharacterHeistAnimator->SetTrigger("InitHeist");
}

Framework::Awaiter<> HeistCharacterProviderMono::BeReadyIn(float seconds) {
  co_await Engine::Seconds(seconds);
  _isAnimationDone = true;
}

void HeistCharacterHolderMono::DeclareFields(Framework::Fields<HeistCharacterHolderMono> fields) {
  using Self = HeistCharacterHolderMono;
  Members<&Self::WallSliceRoot, &Self::CameraRoot, &Self::CameraAnimation, &Self::LootPath, &Self::LootPoint,
          &Self::GenderInfo, &Self::Genders>()(fields);
}

void HeistCharacterHolderMono::Prepare() {
  CameraAnimation->Show({}, 0);
  CharacterProvider = Genders.at(static_cast<std::size_t>(GenderInfo->CurrentGender));
}

void HeistCharacterHolderMono::PlayHeist() const {
  HeistCharacterProviderMono& thief = *CharacterProvider;
  thief.LootPath = LootPath->InWorld();
  thief.MovementProgress = thief.MovementTimeStart = 0;
  thief.MovementTimeEnd = LootPoint;
  CameraAnimation->Play();
  thief.StartHeistAnimation();
}

}  // namespace Zendrik::Game

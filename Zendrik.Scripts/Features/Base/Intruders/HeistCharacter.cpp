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

// The state of the thief's animator with which a heist begins. At its end, it leads on to the walk.
struct InitHeistStateBehaviour : Engine::StateBehaviour {
  void OnStateExit(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    ThiefOf(animator).MovementProgress = 0;
    animator.SetTrigger("PlayHeist");
  }
};

// Moves the thief along a piece of the path, and then sets the animator's trigger "Continue", which leads to the next
// state. The path has two pieces: LootPoint lies between them, and the loot at the end of the second.
struct MoveHeistStateBehaviour : Engine::StateBehaviour {
  float Speed = 1;
  bool IsEnd = false;                 // whether this is the second piece
  Curve TimeCurve = Curve::Linear();  // how the thief speeds up and slows down on this piece
  float ExitTime = 1;                 // the share of the piece after which "Continue" is set

  void OnStateEnter(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    HeistCharacterProviderMono& thief = ThiefOf(animator);
    thief.ExecutionOwner = this;  // from now on, only this state moves the thief

    // PlayHeist has already set the first piece of the path.
    const bool isSecondPiece = IsEnd;
    if (!isSecondPiece) return;

    // These two are not times, but places on the path, from 0 to 1.
    thief.MovementTimeStart = thief.MovementTimeEnd;
    thief.MovementTimeEnd = 1;  // at the end of the path
  }

  void OnStateMove(Engine::Animator& animator, const Engine::AnimatorStateInfo&, int) override {
    // While the animator fades from one state to the next, it calls this function for both states. Only the later state
    // moves the thief.
    HeistCharacterProviderMono& thief = ThiefOf(animator);
    const bool movesThief = thief.ExecutionOwner == this;
    if (!movesThief) return;

    const float share = ShareOfPiece(thief);  // 0 at the start of this piece of the path, 1 at its end
    PutOnPiece(thief, std::min(share, 1.0f));
    thief.MovementProgress += Engine::Time::Delta() * Speed;  // for the next frame

    // Near the end of the piece, "Continue" leads the animator to its next state. ExitTime isn't a time: with 0.9, for
    // example, this happens after 90 % of the way.
    const bool isStillWalking = share <= ExitTime;
    if (isStillWalking) return;
    thief.ExecutionOwner = nullptr;
    animator.SetTrigger("Continue");
  }

  using Self = MoveHeistStateBehaviour;
  static constexpr Members<&Self::Speed, &Self::IsEnd, &Self::TimeCurve, &Self::ExitTime> DeclareFields;

 private:
  static void PutOnPiece(const HeistCharacterProviderMono& thief, float share) {
    // MovementTimeStart and MovementTimeEnd are not times, but say where on the whole path the piece begins and ends.
    const float pieceLength = thief.MovementTimeEnd - thief.MovementTimeStart;
    const float placeOnPath = thief.MovementTimeStart + share * pieceLength;
    thief.CharacterRoot->SetPosition(thief.LootPath.Position(placeOnPath));
    thief.CharacterRoot->SetRotation(FacingOnGround(thief.LootPath.Tangent(placeOnPath)));
  }

  // Returns how much of the present piece of the path is over: 0 at its start, and 1 or more when the thief has reached
  // its end.
  float ShareOfPiece(const HeistCharacterProviderMono& thief) const {
    // MovementTimeStart and MovementTimeEnd are not times, but places on the path: 0 is its beginning, and 1 its end.
    const float pieceLength = thief.MovementTimeEnd - thief.MovementTimeStart;
    const bool hasLength = pieceLength > 0;
    if (!hasLength) return INFINITY;  // there is nothing to walk, so the piece is over

    const float shareOfPath = thief.MovementProgress / thief.LootPath.Length();
    const float share = (shareOfPath - thief.MovementTimeStart) / pieceLength;
    const bool isOnTheWay = share > 0 && share < 1;
    return isOnTheWay ? TimeCurve.At(share) : share;  // by this curve, the thief speeds up and slows down
  }
};

// The state in which the thief stands at the loot. After a while, the player can open the lockers with the loot.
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

// The states of the thief's animator let the thief walk.
void HeistCharacterProviderMono::StartHeistAnimation() {
  if (WeaponContainer) WeaponContainer->SetActive(false);
  _isAnimationDone = false;  // the player can't open the lockers until the thief has reached them
  CharacterRoot->SetPosition(LootPath.Position(0));
  CharacterRoot->SetRotation(FacingOnGround(LootPath.Tangent(0)));

  // Start the heist's first state. Reset the triggers of later states, which the last heist may have left set.
  CharacterHeistAnimator->ResetTrigger("PlayHeist");
  CharacterHeistAnimator->ResetTrigger("Continue");
  CharacterHeistAnimator->SetTrigger("InitHeist");
}

Framework::Awaiter<> HeistCharacterProviderMono::BeReadyIn(float seconds) {
  co_await Engine::Seconds(seconds);
  _isAnimationDone = true;  // the player can open the lockers with the loot
}

void HeistCharacterHolderMono::DeclareFields(Framework::Fields<HeistCharacterHolderMono> fields) {
  using Self = HeistCharacterHolderMono;
  Members<&Self::WallSliceRoot, &Self::CameraRoot, &Self::CameraAnimation, &Self::LootPath, &Self::LootPoint,
          &Self::GenderInfo, &Self::Genders>()(fields);
}

void HeistCharacterHolderMono::Prepare() {
  CameraAnimation->Show({}, 0);  // puts the camera at the beginning of its way
  CharacterProvider = Genders.at(static_cast<std::size_t>(GenderInfo->CurrentGender));
}

void HeistCharacterHolderMono::PlayHeist() const {
  HeistCharacterProviderMono& thief = *CharacterProvider;
  thief.LootPath = LootPath->InWorld();
  thief.MovementProgress = 0;

  // At first, the thief walks only the first piece of the path. The two numbers are places on the path: 0 is its
  // beginning, and 1 its end.
  thief.MovementTimeStart = 0;
  thief.MovementTimeEnd = LootPoint;
  CameraAnimation->Play();
  thief.StartHeistAnimation();
}

}  // namespace Zendrik::Game

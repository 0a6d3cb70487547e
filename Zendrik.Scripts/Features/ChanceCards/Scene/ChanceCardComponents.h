#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Tweens/CounterTweens.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"

// The parts that the screens of all chance cards have: a deck of cards in the scene, and an interface in front of it.
// Each part has an Animation with its own clips, and events in these clips call functions of the part.
namespace Zendrik::Game {

// When this bar is full, the card closes by itself.
struct ChanceCardTimerUIView : Engine::Component {
  Ref<DataBinding::FillAmountAnimation> FillAnimation;

  Awaiter<float> Show() const;

  static constexpr Members<&ChanceCardTimerUIView::FillAnimation> DeclareFields{};
};

struct ChanceCardsUIComponentContainer : Engine::Component {
  Ref<Engine::Localize> Description;
  Ref<ChanceCardTimerUIView> Timer;
  // The next three are null on the screen where the player picks cards again and again.
  Ref<Engine::Object> RewardPanel;
  Ref<Engine::Image> RewardImage;
  Ref<DataBinding::LongCounterAnimation> RewardCounter;

  Engine::Signal<> ChangeDataEvent, FinishHideAnimationCallbackEvent, FinishShowAnimationCallbackEvent;

  Awaiter<float> Play(std::string clip) const;
  // `amount` is negative if the player has lost something.
  void ShowReward(Ref<Engine::Sprite> icon, std::int64_t amount) const;

  // The animations of the interface call these functions, ChangeData when the texts have to change.
  void ChangeData() { ChangeDataEvent.Raise(); }
  void FinishHideAnimationCallback() { FinishHideAnimationCallbackEvent.Raise(); }
  void EndShowAnimationCallback() { FinishShowAnimationCallbackEvent.Raise(); }

  using Self = ChanceCardsUIComponentContainer;
  static constexpr Members<&Self::Description, &Self::Timer, &Self::RewardPanel, &Self::RewardImage,
                           &Self::RewardCounter>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods);
};

struct ChanceDeckComponentContainer : Engine::Component {
  std::vector<Ref<ChanceCard3DViewComponent>> Cards;
  Ref<Engine::Object> VfxRoot;
  Ref<Engine::ParticleSystem> VfxPositive, VfxNegative;

  bool IsNegative = false;  // whether the card that is being turned over shows something bad
  Engine::Signal<> PlayRevealSoundEvent;

  Awaiter<float> Play(std::string clip) const;
  ChanceCard3DViewComponent& Card(int index) const;

  // The animations of the cards call these functions when a card is turned over.
  void PlayVfx(int index);
  void PlayCardRevealSound() { PlayRevealSoundEvent.Raise(); }
  void VibrationFeedback();

  using Self = ChanceDeckComponentContainer;
  static constexpr Members<&Self::Cards, &Self::VfxRoot, &Self::VfxPositive, &Self::VfxNegative> DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods);
};

// Two clips that are played at the same time.
struct ChanceCardAnimationClipGroup {
  std::string Cards3D, CardsUI;

  using Self = ChanceCardAnimationClipGroup;
  static constexpr Members<&Self::Cards3D, &Self::CardsUI> DeclareFields{};
};

struct ChanceCardViewComponent : ViewComponent {
  Ref<ChanceDeckComponentContainer> Deck;
  Ref<ChanceCardsUIComponentContainer> UI;

  Awaiter<> Play(const ChanceCardAnimationClipGroup& clips) const;

  static constexpr Members<&ChanceCardViewComponent::Deck, &ChanceCardViewComponent::UI> DeclareFields{};
};

// Plays a clip of the Animation that belongs to the same object as the component.
Awaiter<float> PlayOwnClip(const Engine::Component& component, std::string clip);

}  // namespace Zendrik::Game

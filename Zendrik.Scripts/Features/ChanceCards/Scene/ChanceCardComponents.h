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

// A countdown on a chance card, shown as a bar that becomes shorter. When the bar is empty, the card closes by itself.
struct ChanceCardTimerUIView : Engine::Component {
  Ref<DataBinding::FillAmountAnimation> FillAnimation;

  Awaiter<float> Show() const;

  static constexpr Members<&ChanceCardTimerUIView::FillAnimation> DeclareFields{};
};

// The interface in front of the cards: a text, a countdown, and what the player has won or lost.
struct ChanceCardsUIComponentContainer : Engine::Component {
  Ref<Engine::Localize> Description;
  Ref<ChanceCardTimerUIView> Timer;
  // RewardPanel, RewardImage and RewardCounter are null on the screen where the player picks cards again and again.
  Ref<Engine::Object> RewardPanel;
  Ref<Engine::Image> RewardImage;
  Ref<DataBinding::LongCounterAnimation> RewardCounter;

  Engine::Signal<> ChangeDataEvent, FinishHideAnimationCallbackEvent, FinishShowAnimationCallbackEvent;

  Awaiter<float> Play(std::string clip) const;
  // Shows in the reward panel what the player has won, or what they have lost if `amount` is negative. If `amount` is
  // 0, hides the panel.
  void ShowReward(Ref<Engine::Sprite> icon, std::int64_t amount) const;

  // The animations of the interface call these functions: ChangeData when the texts have to change,
  // FinishHideAnimationCallback when everything has been hidden, and EndShowAnimationCallback when everything has been
  // shown.
  void ChangeData() { ChangeDataEvent.Raise(); }
  void FinishHideAnimationCallback() { FinishHideAnimationCallbackEvent.Raise(); }
  void EndShowAnimationCallback() { FinishShowAnimationCallbackEvent.Raise(); }

  using Self = ChanceCardsUIComponentContainer;
  static constexpr Members<&Self::Description, &Self::Timer, &Self::RewardPanel, &Self::RewardImage,
                           &Self::RewardCounter>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods);
};

// The cards in the scene, and the effects that are shown when a card is turned over.
struct ChanceDeckComponentContainer : Engine::Component {
  std::vector<Ref<ChanceCard3DViewComponent>> Cards;
  Ref<Engine::Object> VfxRoot;
  Ref<Engine::ParticleSystem> VfxPositive, VfxNegative;

  // Whether the card that is being turned over shows something bad.
  bool IsNegative = false;
  Engine::Signal<> PlayRevealSoundEvent;

  Awaiter<float> Play(std::string clip) const;
  // Returns the card with this index. Throws an IndexError if the deck has no such card.
  ChanceCard3DViewComponent& Card(int index) const;

  // The animations of the cards call these functions when a card is turned over: to show an effect, to play a sound,
  // and to let the device vibrate.
  void PlayVfx(int index);
  void PlayCardRevealSound() { PlayRevealSoundEvent.Raise(); }
  void VibrationFeedback();

  using Self = ChanceDeckComponentContainer;
  static constexpr Members<&Self::Cards, &Self::VfxRoot, &Self::VfxPositive, &Self::VfxNegative> DeclareFields{};
  static void DeclareMethods(Engine::Methods<Self> methods);
};

// The names of two clips that are played at the same time: one for the deck, and one for the interface.
struct ChanceCardAnimationClipGroup {
  std::string Cards3D, CardsUI;

  using Self = ChanceCardAnimationClipGroup;
  static constexpr Members<&Self::Cards3D, &Self::CardsUI> DeclareFields{};
};

struct ChanceCardViewComponent : ViewComponent {
  Ref<ChanceDeckComponentContainer> Deck;
  Ref<ChanceCardsUIComponentContainer> UI;

  // Plays a clip of the cards and a clip of the interface at the same time, and waits until both have ended.
  Awaiter<> Play(const ChanceCardAnimationClipGroup& clips) const;

  static constexpr Members<&ChanceCardViewComponent::Deck, &ChanceCardViewComponent::UI> DeclareFields{};
};

// Plays a clip of the Animation that belongs to the same object as the component, and waits until it has ended.
Awaiter<float> PlayOwnClip(const Engine::Component& component, std::string clip);

}  // namespace Zendrik::Game

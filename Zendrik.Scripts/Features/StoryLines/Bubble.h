#pragma once

#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Game {

class AnalyticsModel;
class AudioManager;

struct StoryLineBubbleModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, WaitClick, IsNpc;
  StringReactivePropertyAsset BubbleText, CharacterName;
  SpriteReactivePropertyAsset CharacterIcon, EmotionIcon;
  RectTransformReactivePropertyAsset BubblePosition;
  AnimationReactivePropertyAsset Animation;
  // The clips call StartBubbleAnimation when the new text has to be filled in, and EndBubbleAnimation when the player
  // can read it.
  VoidCommandAsset StartBubbleAnimation, EndBubbleAnimation;

  static void DeclareFields(Framework::Fields<StoryLineBubbleModel> fields);
};

// The speech bubble in which the characters of the story speak.
class StoryLineBubbleViewModel final : public SingletonViewModel<StoryLineBubbleModel>, public IAvailableForPopupView {
 public:
  struct BubbleData {
    bool IsNpc = true;
    Ref<Engine::Sprite> Portrait, Emotion;
    std::string Name;  // if it is empty, the name of the last speaker stays
    std::string Text, Key;
    Engine::Vector2 Position;
    bool WaitsForTap = false;
  };

  StoryLineBubbleViewModel(AudioManager* audio, AnalyticsModel* analytics) : _audio(audio), _analytics(analytics) {}

  // Opens the bubble, or changes its text if it is open.
  void Say(BubbleData data);
  // The animation is finished when the player can read the text.
  bool IsAnimationFinished() const { return _isAnimationFinished || !IsShowed(); }
  // Skips the rest of the animation with which a text appears.
  void FinishAnimation();

 private:
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override;
  void UpdateBubbleView();
  void PlaySounds() const;

  AudioManager* _audio;
  AnalyticsModel* _analytics;
  BubbleData _bubbleData;  // what the bubble shows, or will show after the animation
  bool _isAnimationFinished = true;
};

}  // namespace Zendrik::Game

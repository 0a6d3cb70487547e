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
  // Raised by the clips: when the new words are to be filled in, and when they can be read.
  VoidCommandAsset StartBubbleAnimation, EndBubbleAnimation;

  static void DeclareFields(Framework::Fields<StoryLineBubbleModel> fields);
};

// What a character of the story says. One that is shown only changes its words.
class StoryLineBubbleViewModel final : public SingletonViewModel<StoryLineBubbleModel>, public IAvailableForPopupView {
 public:
  struct BubbleData {
    bool IsNpc = true;
    Ref<Engine::Sprite> Portrait, Emotion;
    std::string Name;  // without one, that of the last speaker stays
    std::string Text, Key;
    Engine::Vector2 Position;
    bool WaitsForTap = false;
  };

  StoryLineBubbleViewModel(AudioManager* audio, AnalyticsModel* analytics) : _audio(audio), _analytics(analytics) {}

  void Say(BubbleData data);
  bool IsAnimationFinished() const { return _isAnimationFinished || !IsShowed(); }
  void FinishAnimation();

 private:
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override;
  void UpdateBubbleView();
  void PlaySounds() const;

  AudioManager* _audio;
  AnalyticsModel* _analytics;
  BubbleData _bubbleData;
  bool _isAnimationFinished = true;
};

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Button.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Values/FormattedText.h"

namespace Zendrik::Shared {
class IUser;
}

// The bubbles over the people of a base: a phrase, or a gift. Whoever shows a bubble has to call its Update in every
// frame, so that the bubble stays over its person.
namespace Zendrik::Game {

class AnalyticsModel;
class BuilderSceneRoot;
class NpcControllerMono;

// How many seconds pass before the bubble of a gift moves again to draw the player's attention.
struct BuilderConfiguration : DataAsset {
  float NpcGiftAttentionSeconds = 30;

  static constexpr Members<&BuilderConfiguration::NpcGiftAttentionSeconds> DeclareFields;
};

// What all bubbles have. The animation has the clip "Show".
struct NpcBubbleUiView : UIView {
  Ref<Engine::Animation> Animation;
  Vector3 NpcOffset;

  // Returns a component that keeps the bubble over this person. Call its Reposition in every frame.
  FollowingComponent Following(Engine::Object& npc);
  static constexpr MembersAfter<UIView, &NpcBubbleUiView::Animation, &NpcBubbleUiView::NpcOffset> DeclareFields{};
};

struct NpcBubbleTextItemUIView : NpcBubbleUiView {
  Ref<Engine::Localize> Phrase;
  Ref<Engine::Rectangle> Balloon;  // the bubble without its tail

  static constexpr MembersAfter<NpcBubbleUiView, &NpcBubbleTextItemUIView::Phrase, &NpcBubbleTextItemUIView::Balloon>
      DeclareFields{};
};

// A bubble with a phrase. The bubble disappears by itself at the end of its animation.
class NpcBubbleTextItemUIPresenter : public MultipleUIPresenter<NpcBubbleTextItemUIView>,
                                     public IAvailableForPopupView {
 public:
  void Say(Engine::Object& npc, std::string_view term);
  void Update() const;

 private:
  Awaiter<> PlayAndHide();

  FollowingComponent _following;
};

// The parts of a bubble that offers a gift. Besides "Show", its animation has the clips "Attention" and "Hide".
struct NpcBubbleGiftItemUIView : NpcBubbleUiView {
  enum class Arrow { Down, Left, Right, Up };  // where the bubble's arrow points

  Ref<Engine::Button> CollectGiftButton;
  ParameterReference<LongAmount> RewardCountText;
  Ref<DataBinding::StateElementBase> CornerState;
  Ref<BuilderConfiguration> Configuration;
  // The part of the screen in which the bubble may lie, as shares of the screen's width and height.
  float ScreenXMin = 0.1f, ScreenXMax = 0.9f, ScreenYMin = 0.25f, ScreenYMax = 0.8f;

  // Puts the bubble at this point of the screen. If the point is off the screen, the bubble lies at the nearest edge,
  // and its arrow points towards the person.
  void Place(const Vector3& viewport);
  static void DeclareFields(Framework::Fields<NpcBubbleGiftItemUIView> fields);

 private:
  Arrow ArrowAt(const Vector2& share) const;
  void PutOnCanvas(const Vector2& onScreen) const;
};

// The bubble of a gift. When the player taps the bubble, the camera moves to the person below it, and then the player
// gets energy.
class NpcBubbleGiftItemUIPresenter : public MultipleUIPresenter<NpcBubbleGiftItemUIView>,
                                     public IAvailableForPopupView {
 public:
  NpcBubbleGiftItemUIPresenter(Shared::IUser& user, AnalyticsModel& analytics) : _user(user), _analytics(analytics) {}

  // Returns true from the moment when the player taps the bubble until the bubble is hidden.
  bool IsHideProcessing() const { return _isHideProcessing && ViewIsShowed().Value(); }
  void Offer(BuilderSceneRoot& root, NpcControllerMono& npc);
  void Update();

 private:
  void Subscribe() override;
  Awaiter<> Collect();
  std::shared_ptr<const bool> MoveCameraToNpc() const;
  std::int64_t TakeGift();

  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  Ref<BuilderSceneRoot> _root;
  Ref<NpcControllerMono> _npc;
  float _attentionTimeLeft = 0;    // seconds until the bubble moves again to draw the player's attention
  bool _isHideProcessing = false;  // whether the player has tapped the bubble
};

}  // namespace Zendrik::Game

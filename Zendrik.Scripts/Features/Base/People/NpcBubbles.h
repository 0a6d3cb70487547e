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

// What hangs over the people of a base. Whoever shows a bubble updates it in every frame.
namespace Zendrik::Game {

class AnalyticsModel;
class BuilderSceneRoot;
class NpcControllerMono;

struct BuilderConfiguration : DataAsset {
  float NpcGiftAttentionSeconds = 30;

  static constexpr Members<&BuilderConfiguration::NpcGiftAttentionSeconds> DeclareFields;
};

// Has the clip "Show".
struct NpcBubbleUiView : UIView {
  Ref<Engine::Animation> Animation;
  Vector3 NpcOffset;

  FollowingComponent Following(Engine::Object& npc);
  static constexpr MembersAfter<UIView, &NpcBubbleUiView::Animation, &NpcBubbleUiView::NpcOffset> DeclareFields{};
};

struct NpcBubbleTextItemUIView : NpcBubbleUiView {
  Ref<Engine::Localize> Phrase;

  static constexpr MembersAfter<NpcBubbleUiView, &NpcBubbleTextItemUIView::Phrase> DeclareFields{};
};

// A phrase, which is gone when its clip is over.
class NpcBubbleTextItemUIPresenter : public MultipleUIPresenter<NpcBubbleTextItemUIView>,
                                     public IAvailableForPopupView {
 public:
  void Say(Engine::Object& npc, std::string_view term);
  void Update() const { _following.Reposition(); }

 private:
  Awaiter<> PlayAndHide();

  FollowingComponent _following;
};

// Has the clips "Attention" and "Hide" too.
struct NpcBubbleGiftItemUIView : NpcBubbleUiView {
  enum class Corner { None, Left, Right, Top };

  Ref<Engine::Button> CollectGiftButton;
  ParameterReference<LongAmount> RewardCountText;
  Ref<DataBinding::StateElementBase> CornerState;
  Ref<BuilderConfiguration> Configuration;
  float ScreenXMin = 0.1f, ScreenXMax = 0.9f, ScreenYMin = 0.25f, ScreenYMax = 0.8f;

  // Over that point of the viewport, or at the edge that is nearest to it.
  void Place(const Vector3& viewport);
  static void DeclareFields(Framework::Fields<NpcBubbleGiftItemUIView> fields);
};

// A tap takes the camera to the bearer, who then hands over energy.
class NpcBubbleGiftItemUIPresenter : public MultipleUIPresenter<NpcBubbleGiftItemUIView>,
                                     public IAvailableForPopupView {
 public:
  NpcBubbleGiftItemUIPresenter(Shared::IUser& user, AnalyticsModel& analytics) : _user(user), _analytics(analytics) {}

  // From the tap until it is hidden.
  bool IsHideProcessing() const { return _isHideProcessing && ViewIsShowed().Value(); }
  void Offer(BuilderSceneRoot& root, NpcControllerMono& npc);
  void Update();

 private:
  void Subscribe() override;
  Awaiter<> Collect();

  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  Ref<BuilderSceneRoot> _root;
  Ref<NpcControllerMono> _npc;
  float _attentionTimeLeft = 0;
  bool _isHideProcessing = false;
};

}  // namespace Zendrik::Game

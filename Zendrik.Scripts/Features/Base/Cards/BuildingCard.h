#pragma once

#include <memory>
#include <optional>
#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Input/Pointer.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/World/Cards/CardsAnimationHelper.h"
#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"

namespace DataBinding {
class StateGroup;
}

// The button that upgrades a building by a grade, again and again while it is held, or repairs it after a raid.
namespace Zendrik::Game {

struct BuilderSceneProvider;
class BuildingModel;
struct ClientData;
class PriceContainerUIPresenter;
class ShowPromotionUtility;
class TrophyCongratulationsPopupUIPresenter;
class VibrationFeedbackComponent;

// Plays "Done", "Pressed" and "Disabled", whatever the card as a whole is playing.
struct BuildingCardFace : Engine::Component {
  Engine::Signal<> OnDoneAnimationMiddleAction, OnDoneAnimationEndAction;

  void OnDoneAnimationMiddleActionInvoke() { OnDoneAnimationMiddleAction.Raise(); }
  void OnDoneAnimationEndActionInvoke() { OnDoneAnimationEndAction.Raise(); }
  static void DeclareMethods(Engine::Methods<BuildingCardFace> methods);
};

// Its own clips are "Show" and "Hide". Hidden, it keeps its place in the row.
class BuildingCardUIView : public UIView,
                           public Engine::IPressHandler,
                           public Engine::IPointerUpHandler,
                           public Engine::IPointerExitHandler {
 public:
  enum class ContentState { Build, Repair, Final };

  Ref<Engine::Image> Icon, GradeProgress;
  Ref<Engine::Text> Title;
  Ref<UIView> Price;
  Ref<DataBinding::StateGroup> Content;
  Ref<BuildingCardFace> Face;
  Ref<Engine::Object> TutorialState;
  Ref<Engine::Button> Button;
  Ref<VibrationFeedbackComponent> VibrationFeedback;
  FingerClipSetting FingerClipSettings;

  Engine::Signal<> Pressed, Released;
  // From the start of a clip until its event.
  bool AwaitsShowAction = false, AwaitsShowEndAction = false, AwaitsHideAction = false, AwaitsHideEndAction = false;

  void Show(bool useAnimation, Completion completion = {}) override;
  void Hide(bool useAnimation, Completion completion = {}) override;
  void PlayOnFace(std::string_view clip) const;
  void RestFace() const;

  void OnPress(Engine::PointerEvent&) override { Pressed.Raise(); }
  void OnPointerUp(Engine::PointerEvent&) override { Released.Raise(); }
  void OnPointerExit(Engine::PointerEvent&) override { Released.Raise(); }
  void OnDisabled() override { AwaitNothing(); }
  static void DeclareFields(Framework::Fields<BuildingCardUIView> fields);
  static void DeclareMethods(Engine::Methods<BuildingCardUIView> methods);

 private:
  void AwaitNothing() { AwaitsShowAction = AwaitsShowEndAction = AwaitsHideAction = AwaitsHideEndAction = false; }
  void OnDoneAnimationShowActionInvoke() { AwaitsShowAction = false; }
  void OnDoneAnimationShowEndActionInvoke() { AwaitsShowEndAction = false; }
  void OnDoneAnimationHideActionInvoke() { AwaitsHideAction = false; }
  void OnDoneAnimationHideEndActionInvoke() { AwaitsHideEndAction = false; }
};

class BuildingCardUIPresenter : public UIViewPresenter<BuildingCardUIView>,
                                public IAvailableForPopupView,
                                public ICard {
 public:
  BuildingCardUIPresenter(Shared::IUser& user, ScenariosService& scenarios, BuilderSceneProvider& scene,
                          ClientData& clientData, TrophyCongratulationsPopupUIPresenter& trophyPopup,
                          ShowPromotionUtility& promotion, IUIFeedbackContext& feedback);
  ~BuildingCardUIPresenter() override;

  // It has been paid for.
  Framework::Event<> OnRepairClick;

  // It stays hidden until it is shown.
  void SetBuilding(const BuildingModel& model);
  void SetBroke(int chestNumber);
  void Clear();
  // Null while it waits in the pool.
  const Shared::BuildingData* Building() const { return _buildingData; }
  // What a press makes.
  const Shared::ActionDescription& Action() const;

  void SetIsLockByTutorial(bool isLocked);
  void RegisterUiElementReference(std::string id);
  void UnregisterUiElementReference();

  bool IsDoneAnimationShowAction() const override { return !View() || !View()->AwaitsShowAction; }
  bool IsDoneAnimationHideAction() const override { return !View() || !View()->AwaitsHideAction; }
  bool IsDoneAnimationHideEndAction() const override { return !View() || !View()->AwaitsHideEndAction; }
  void ShowCard(bool useAnimation) override;
  void HideCard(bool useAnimation) override;
  void PrepareForSequenceHide() override { _hideInSequence = true; }
  void FinishSequenceHide() override { _hideInSequence = false; }
  void TryEndDoneAnimation();

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Unsubscribe() override { FinishFingerHold(); }
  void OnDispose() override;

  Awaiter<> LoadIcon(std::string key);
  void UpdateView();
  void CheckButton();
  void OnUpgradeClick();
  void OnUpgraded(Shared::MakeRight& made);
  void FinishFingerHold();
  void OnDoneMiddleAnimation();

  Shared::IUser& _user;
  ScenariosService& _scenarios;
  BuilderSceneProvider& _scene;
  ClientData& _clientData;
  TrophyCongratulationsPopupUIPresenter& _trophyPopup;
  ShowPromotionUtility& _promotion;
  IUIFeedbackContext& _feedback;
  PriceContainerUIPresenter& _price;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  Framework::Tasks _iconLoad;
  std::optional<FingerClipHelper> _hold;
  Shared::BuildingData* _buildingData = nullptr;
  std::optional<Shared::SharedDataObserver> _gradeObserver;
  std::optional<int> _brokenChest;
  std::string _uiElementId;
  bool _isLockByTutorial = false, _hideInSequence = false;
  bool _isRepaired = false;  // and not yet turned back to its usual face
  bool _isStartClick = false, _showSituationPromotion = false, _wasTrophyRoadUpgrade = false;
};

}  // namespace Zendrik::Game

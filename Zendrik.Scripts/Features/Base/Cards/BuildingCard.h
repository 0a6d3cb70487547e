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

// The card of a building. A press on the card upgrades the building once, and while the finger stays on the card, the
// upgrade is repeated. After a raid, a press repairs the building instead.
namespace Zendrik::Game {

struct BuilderSceneProvider;
class BuildingModel;
struct ClientData;
class PriceContainerUIPresenter;
class ShowPromotionUtility;
class TrophyCongratulationsPopupUIPresenter;
class VibrationFeedbackComponent;

// The face of a card. It has clips of its own, "Done", "Pressed" and "Disabled", which can play while the whole card is
// being shown or hidden. The two functions are called by events in the clip "Done".
struct BuildingCardFace : Engine::Component {
  Engine::Signal<> OnDoneAnimationMiddleAction, OnDoneAnimationEndAction;

  void OnDoneAnimationMiddleActionInvoke() { OnDoneAnimationMiddleAction.Raise(); }
  void OnDoneAnimationEndActionInvoke() { OnDoneAnimationEndAction.Raise(); }
  static void DeclareMethods(Engine::Methods<BuildingCardFace> methods);
};

// A hidden card still takes up its place in the row.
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
  // These flags are set when the clip "Show" or "Hide" begins, and cleared by events in this clip. For example, the
  // next card in the row begins to appear as soon as AwaitsShowAction is false.
  bool AwaitsShowAction = false, AwaitsShowEndAction = false, AwaitsHideAction = false, AwaitsHideEndAction = false;

  void Show(bool useAnimation, Completion completion = {}) override;
  void Hide(bool useAnimation, Completion completion = {}) override;
  // Any other clip of the face ends at once.
  void PlayOnFace(std::string_view clip) const;
  // Ends all clips of the card's face at once.
  void RestFace() const;

  void OnPress(Engine::PointerEvent&) override { Pressed.Raise(); }
  void OnPointerUp(Engine::PointerEvent&) override { Released.Raise(); }
  void OnPointerExit(Engine::PointerEvent&) override { Released.Raise(); }
  void OnDisabled() override { ClearAwaits(); }
  static void DeclareFields(Framework::Fields<BuildingCardUIView> fields);
  static void DeclareMethods(Engine::Methods<BuildingCardUIView> methods);

 private:
  void ClearAwaits() { AwaitsShowAction = AwaitsShowEndAction = AwaitsHideAction = AwaitsHideEndAction = false; }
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

  // Raised when the player has paid for a repair.
  Framework::Event<> OnRepairClick;

  // The card stays hidden until ShowCard is called.
  void SetBuilding(const BuildingModel& model);
  // Makes this a card for the repair of a broken chest. The number of the chest, from 0 to 3, decides what the repair
  // costs.
  void SetBroke(int chestNumber);
  // Removes the building from the card, and hides the card.
  void Clear();
  const Shared::BuildingData* Building() const { return _buildingData; }  // null while the card isn't in use
  // The action that a press on the card carries out: a repair or an upgrade.
  const Shared::ActionDescription& Action() const;

  void SetIsLockByTutorial(bool isLocked);
  // Gives the card an id, by which lessons can point at it.
  void RegisterUiElementReference(std::string id);
  void UnregisterUiElementReference();

  bool IsDoneAnimationShowAction() const override { return !View() || !View()->AwaitsShowAction; }
  bool IsDoneAnimationHideAction() const override { return !View() || !View()->AwaitsHideAction; }
  bool IsDoneAnimationHideEndAction() const override { return !View() || !View()->AwaitsHideEndAction; }
  void ShowCard(bool useAnimation) override;
  void HideCard(bool useAnimation) override;
  void PrepareForSequenceHide() override { _hideInSequence = true; }
  void FinishSequenceHide() override { _hideInSequence = false; }
  // Ends the animations of the card's face at once.
  void TryEndDoneAnimation();

 private:
  void OnSetView() override;
  void Subscribe() override;
  void Unsubscribe() override { FinishFingerHold(); }
  void OnDispose() override;

  Awaiter<> LoadIcon(std::string key);
  BuildingCardUIView::ContentState Content() const;
  void UpdateView();
  void CheckButton();
  void OnUpgradeClick();
  bool MayRepeat() const;
  void PayOnce();
  void OnPaid(Shared::MakeRight& result);
  void OnUpgraded(Shared::MakeRight& result);
  void OnStageFinished(Shared::AwardResult& reward);
  void OnNotPaid(const Shared::PriceResult& missing);
  void FinishFingerHold();
  void LetTrophyPopupCome();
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
  std::optional<int> _brokenChest;  // the chest that a press repairs; empty on a card for upgrades
  std::string _uiElementId;
  bool _isLockByTutorial = false;
  bool _hideInSequence = false;          // the card is about to be hidden, and takes no more presses
  bool _isRepaired = false;              // the repair is paid, but the card doesn't show that yet
  bool _isStartClick = false;            // the player is pressing the card
  bool _showSituationPromotion = false;  // this press has opened an offer, because supplies are missing
  bool _wasTrophyRoadUpgrade = false;    // this press has finished a stage of the base
};

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Base/Cards/BuildingCard.h"

#include <algorithm>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Features/Store/Prices/PriceViews.h"
#include "Zendrik.Scripts/Features/Store/Promotions/ShowPromotionUtility.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyCongratulationsPopup.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

namespace Clips = DataBinding::AnimationExtension;

const Register<BuildingCardUIView, BuildingCardFace> classes;

}  // namespace

void BuildingCardFace::DeclareMethods(Engine::Methods<BuildingCardFace> methods) {
  methods("OnDoneAnimationMiddleActionInvoke", &BuildingCardFace::OnDoneAnimationMiddleActionInvoke);
  methods("OnDoneAnimationEndActionInvoke", &BuildingCardFace::OnDoneAnimationEndActionInvoke);
}

void BuildingCardUIView::DeclareFields(Framework::Fields<BuildingCardUIView> fields) {
  using Self = BuildingCardUIView;
  UIView::DeclareFields(fields);
  Members<&Self::Icon, &Self::GradeProgress, &Self::Title, &Self::Price, &Self::Content, &Self::Face,
          &Self::TutorialState, &Self::Button, &Self::VibrationFeedback, &Self::FingerClipSettings>()(fields);
}

void BuildingCardUIView::DeclareMethods(Engine::Methods<BuildingCardUIView> methods) {
  methods("OnDoneAnimationShowActionInvoke", &BuildingCardUIView::OnDoneAnimationShowActionInvoke);
  methods("OnDoneAnimationShowEndActionInvoke", &BuildingCardUIView::OnDoneAnimationShowEndActionInvoke);
  methods("OnDoneAnimationHideActionInvoke", &BuildingCardUIView::OnDoneAnimationHideActionInvoke);
  methods("OnDoneAnimationHideEndActionInvoke", &BuildingCardUIView::OnDoneAnimationHideEndActionInvoke);
}

void BuildingCardUIView::Show(bool useAnimation, Completion completion) {
  AwaitNothing();
  Owner().SetActive(true);
  Engine::Animation& animation = *Owner().Find<Engine::Animation>();
  AwaitsShowAction = AwaitsShowEndAction = useAnimation && IsActiveInScene();
  AwaitsShowAction ? void(Clips::PlayFromStart(animation, "Show")) : Clips::SetLastFrame(animation, "Show");
  if (completion) completion();
}

void BuildingCardUIView::Hide(bool useAnimation, Completion completion) {
  AwaitNothing();
  Engine::Animation& animation = *Owner().Find<Engine::Animation>();
  AwaitsHideAction = AwaitsHideEndAction = useAnimation && IsActiveInScene();
  AwaitsHideAction ? void(Clips::PlayFromStart(animation, "Hide")) : Clips::SetLastFrame(animation, "Hide");
  if (completion) completion();
}

void BuildingCardUIView::PlayOnFace(std::string_view clip) const {
  RestFace();
  Clips::PlayFromStart(*Face->Owner().Find<Engine::Animation>(), clip);
}

void BuildingCardUIView::RestFace() const {
  Engine::Animation& animation = *Face->Owner().Find<Engine::Animation>();
  // Also what has been stopped on the way, as by a window that hid the card.
  for (const std::string& clip : Clips::GetAnimations(animation)) Clips::SetLastFrame(animation, clip);
}

BuildingCardUIPresenter::BuildingCardUIPresenter(Shared::IUser& user, ScenariosService& scenarios,
                                                 BuilderSceneProvider& scene, ClientData& clientData,
                                                 TrophyCongratulationsPopupUIPresenter& trophyPopup,
                                                 ShowPromotionUtility& promotion, IUIFeedbackContext& feedback)
    : _user(user),
      _scenarios(scenarios),
      _scene(scene),
      _clientData(clientData),
      _trophyPopup(trophyPopup),
      _promotion(promotion),
      _feedback(feedback),
      _price(BindChild(std::make_unique<PriceContainerUIPresenter>(user))) {}

BuildingCardUIPresenter::~BuildingCardUIPresenter() = default;

void BuildingCardUIPresenter::OnSetView() {
  _price.SetView(View()->Price);
  _hold.emplace(View()->FingerClipSettings, _scenarios);
}

void BuildingCardUIPresenter::Subscribe() {
  Listen(_hold->FireTrigger, [this] { OnUpgradeClick(); });
  Listen(View()->Pressed, [this] { OnUpgradeClick(); });
  Listen(View()->Released, [this] { FinishFingerHold(); });
  Listen(View()->Face->OnDoneAnimationMiddleAction, [this] { OnDoneMiddleAnimation(); });
  Listen(View()->Face->OnDoneAnimationEndAction, [this] {
    if (!View()->Button->IsInteractable()) View()->PlayOnFace("Disabled");
  });
}

void BuildingCardUIPresenter::OnDispose() {
  Clear();
  UIViewPresenter::OnDispose();
}

void BuildingCardUIPresenter::SetBuilding(const BuildingModel& model) {
  _buildingData = &model.Data;
  const std::string& name = model.BuildingView.LocalizationNameKey;
  View()->Title->SetText(name.empty() ? name : Translate(name));
  _iconLoad.Start(LoadIcon(model.BuildingView.Icon.Key));
  _gradeObserver.emplace(model.Data, [this] { UpdateView(); });
  UpdateView();
  HideView(false);
}

Awaiter<> BuildingCardUIPresenter::LoadIcon(std::string key) {
  View()->Icon->SetSprite(nullptr);
  const Ref<Engine::Sprite> icon = co_await _sprites.LoadAssetAsync(key);
  if (View()) View()->Icon->SetSprite(icon);
}

void BuildingCardUIPresenter::SetBroke(int chestNumber) {
  _brokenChest = std::clamp(chestNumber, 0, 3);
  UpdateView();
}

void BuildingCardUIPresenter::Clear() {
  if (View()) {
    HideView(false);
    View()->RestFace();
    View()->TutorialState->SetActive(false);
  }
  UnregisterUiElementReference();
  _iconLoad.Stop();
  _price.Clear();
  _gradeObserver.reset();
  _buildingData = nullptr;
  _brokenChest.reset();
  _isRepaired = _hideInSequence = _isLockByTutorial = false;
}

const Shared::ActionDescription& BuildingCardUIPresenter::Action() const {
  return _user.Metadata().Actions.Get(_brokenChest ? Shared::Consts::Actions::GetRepairAction(*_brokenChest)
                                                   : _buildingData->Grade().UpgradeAction);
}

void BuildingCardUIPresenter::UpdateView() {
  using enum BuildingCardUIView::ContentState;
  const int grades = _buildingData->Description.TotalGrades() - 1;
  const auto content = _brokenChest ? Repair : _buildingData->IsFinalGrade() ? Final : Build;
  View()->GradeProgress->SetFillAmount(
      grades > 0 ? static_cast<float>(_buildingData->GradeIndex.Value()) / static_cast<float>(grades) : 1);
  View()->Content->SetState(static_cast<int>(content));
  if (content != Final) _price.Set(*Action().Price, true, false);
  CheckButton();
}

void BuildingCardUIPresenter::CheckButton() {
  if (!_buildingData) return;
  View()->Button->SetInteractable(_brokenChest ? !_isRepaired : !_buildingData->IsFinalGrade() && !_isLockByTutorial);
}

void BuildingCardUIPresenter::SetIsLockByTutorial(bool isLocked) {
  _isLockByTutorial = isLocked;
  View()->TutorialState->SetActive(isLocked);
  CheckButton();
}

void BuildingCardUIPresenter::RegisterUiElementReference(std::string id) {
  if (UIElementReferencesProvider::AddUIReference(id, Engine::Rectangle::Of(View()->Owner()))) _uiElementId = id;
}

void BuildingCardUIPresenter::UnregisterUiElementReference() {
  if (!_uiElementId.empty()) UIElementReferencesProvider::RemoveUIReference(std::exchange(_uiElementId, {}));
}

void BuildingCardUIPresenter::ShowCard(bool useAnimation) {
  if (_buildingData && View() && !View()->AwaitsShowEndAction) ShowView(useAnimation);
}

void BuildingCardUIPresenter::HideCard(bool useAnimation) {
  HideView(useAnimation && ViewIsShowed().Value());
}

void BuildingCardUIPresenter::OnUpgradeClick() {
  if (!_buildingData || !View()->Button->IsInteractable() || _hideInSequence) return FinishFingerHold();
  _isStartClick = true;
  _trophyPopup.BeginWait();
  View()->VibrationFeedback->Execute();

  // The counters first show what has been paid, and only then what that has brought.
  Shared::ConstFlag holdsCounters{true};
  _feedback.GlobalCurrencyFlag.AddFlag(holdsCounters);
  Shared::IMakeResult result = Action().Make(_user);
  _feedback.ShowIntermediateValue.Call();

  View()->PlayOnFace(result.IsRight() ? "Done" : "Pressed");
  if (result.IsLeft()) {
    _hold->Stop();
    _showSituationPromotion = _promotion.TryShowPromotion(result.AsLeft().CheckPrice);
  } else if (_brokenChest) {
    _isRepaired = true;
    CheckButton();
    OnRepairClick.Raise();
  } else {
    OnUpgraded(result.AsRight());
  }
  _feedback.GlobalCurrencyFlag.RemoveFlag(holdsCounters);
  const bool goesOn = _isStartClick && !_showSituationPromotion && View()->Button->IsInteractable();
  goesOn ? _hold->StartHold() : FinishFingerHold();
}

// What a stage brings is shown after the scene has celebrated it.
void BuildingCardUIPresenter::OnUpgraded(Shared::MakeRight& made) {
  if (!UniversalRewardsHelper::HaveAfkLevelUpRewardCounter(*made.AwardResult)) return;
  _wasTrophyRoadUpgrade = true;
  BuilderSceneRoot& root = *_scene.Root();
  root.Animations->Enqueue<ProcessableObjectScenario>(&root.WaitRewardProcess, true);
  _clientData.RewardToShowInBuilder.SetAward(std::move(made.AwardResult));
}

void BuildingCardUIPresenter::FinishFingerHold() {
  if (!std::exchange(_isStartClick, false)) return;
  _hold->Stop();
  // An offer lets the trophies go when it closes.
  if (!std::exchange(_showSituationPromotion, false)) {
    _trophyPopup.CompleteWaiting(std::exchange(_wasTrophyRoadUpgrade, false));
  }
}

void BuildingCardUIPresenter::OnDoneMiddleAnimation() {
  if (!std::exchange(_isRepaired, false)) return;
  _brokenChest.reset();
  UpdateView();
}

void BuildingCardUIPresenter::TryEndDoneAnimation() {
  OnDoneMiddleAnimation();
  if (View()) View()->RestFace();
}

}  // namespace Zendrik::Game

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

void ShowCardClip(const BuildingCardUIView& card, std::string_view clip, bool useAnimation) {
  Engine::Animation& animation = *card.Owner().Find<Engine::Animation>();
  if (useAnimation) {
    Clips::PlayFromStart(animation, clip);
  } else {
    Clips::SetLastFrame(animation, clip);
  }
}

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

// Doesn't wait for the clip before it calls `completion`. CardsAnimationHelper, which shows one card after the other,
// waits by the flags below.
void BuildingCardUIView::Show(bool useAnimation, Completion completion) {
  ClearAwaits();  // if the card was just disappearing, nobody has to wait for this any more
  Owner().SetActive(true);
  const bool playsClip = useAnimation && IsActiveInScene();  // while the whole screen is hidden, no clip can play

  // Events in the clip set these flags to false: the first when the next card can appear, the second at the end.
  AwaitsShowAction = playsClip;
  AwaitsShowEndAction = playsClip;
  ShowCardClip(*this, "Show", playsClip);  // without `playsClip`, only shows the clip's last frame
  if (completion) completion();
}

// Doesn't wait for the clip before it calls `completion`. CardsAnimationHelper, which hides one card after the other,
// waits by the flags below.
void BuildingCardUIView::Hide(bool useAnimation, Completion completion) {
  ClearAwaits();  // if the card was just appearing, nobody has to wait for this any more
  const bool playsClip = useAnimation && IsActiveInScene();  // while the whole screen is hidden, no clip can play

  // Events in the clip set these flags to false: the first when the next card can disappear, the second at the end.
  AwaitsHideAction = playsClip;
  AwaitsHideEndAction = playsClip;
  ShowCardClip(*this, "Hide", playsClip);  // without `playsClip`, only shows the clip's last frame
  if (completion) completion();
}

void BuildingCardUIView::PlayOnFace(std::string_view clip) const {
  RestFace();
  Clips::PlayFromStart(*Face->Owner().Find<Engine::Animation>(), clip);
}

// All clips are ended, because some may have been interrupted, for example by a window that hid the card.
void BuildingCardUIView::RestFace() const {
  Engine::Animation& animation = *Face->Owner().Find<Engine::Animation>();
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
  // While the finger stays on the card, _hold repeats the upgrade.
  Listen(View()->Pressed, [this] { OnUpgradeClick(); });
  Listen(_hold->FireTrigger, [this] { OnUpgradeClick(); });
  Listen(View()->Released, [this] { FinishFingerHold(); });

  // These two events come from the clip "Done", which plays after each upgrade or repair.
  Listen(View()->Face->OnDoneAnimationMiddleAction, [this] { OnDoneMiddleAnimation(); });
  Listen(View()->Face->OnDoneAnimationEndAction, [this] {
    const bool canBePressed = View()->Button->IsInteractable();
    if (!canBePressed) View()->PlayOnFace("Disabled");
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
  _gradeObserver.emplace(model.Data, [this] { UpdateView(); });  // after each upgrade
  UpdateView();
  HideView(/*useAnimation=*/false);  // ShowCard shows the card when it is its turn
}

Awaiter<> BuildingCardUIPresenter::LoadIcon(std::string key) {
  View()->Icon->SetSprite(nullptr);
  const Ref<Engine::Sprite> icon = co_await _sprites.LoadAssetAsync(key);
  if (View()) View()->Icon->SetSprite(icon);  // the card may have been destroyed meanwhile
}

void BuildingCardUIPresenter::SetBroke(int chestNumber) {
  _brokenChest = std::clamp(chestNumber, 0, 3);  // a base has four chests
  UpdateView();
}

// Another building may use the card next, so everything on it is reset.
void BuildingCardUIPresenter::Clear() {
  if (View()) {  // the view may have been destroyed together with the screen
    HideView(/*useAnimation=*/false);
    View()->RestFace();
    View()->TutorialState->SetActive(false);
  }
  UnregisterUiElementReference();
  _iconLoad.Stop();
  _price.Clear();
  _gradeObserver.reset();
  _buildingData = nullptr;
  _brokenChest.reset();
  _isRepaired = false;
  _hideInSequence = false;
  _isLockByTutorial = false;
}

const Shared::ActionDescription& BuildingCardUIPresenter::Action() const {
  const auto& actions = _user.Metadata().Actions;
  if (_brokenChest) return actions.Get(Shared::Consts::Actions::GetRepairAction(*_brokenChest));
  return actions.Get(_buildingData->Grade().UpgradeAction);
}

BuildingCardUIView::ContentState BuildingCardUIPresenter::Content() const {
  using enum BuildingCardUIView::ContentState;
  if (_brokenChest) return Repair;
  return _buildingData->IsFinalGrade() ? Final : Build;
}

void BuildingCardUIPresenter::UpdateView() {
  // A building begins at its first grade.
  const int upgrades = _buildingData->Description.TotalGrades() - 1;
  const auto upgradesDone = static_cast<float>(_buildingData->GradeIndex.Value());
  View()->GradeProgress->SetFillAmount(upgrades > 0 ? upgradesDone / static_cast<float>(upgrades) : 1);

  const BuildingCardUIView::ContentState content = Content();
  View()->Content->SetState(static_cast<int>(content));

  // A price may have several parts, and the card shows each of them (needInstantiate). Only weapons use isUpgraded.
  const bool hasPrice = content != BuildingCardUIView::ContentState::Final;
  if (hasPrice) _price.Set(*Action().Price, /*needInstantiate=*/true, /*isUpgraded=*/false);
  CheckButton();
}

// The card is for a repair if raiders have broken a chest in the building (`_brokenChest`).
void BuildingCardUIPresenter::CheckButton() {
  if (!_buildingData) return;
  const bool canBeUpgraded = !_buildingData->IsFinalGrade() && !_isLockByTutorial;
  const bool canBeRepaired = !_isRepaired;
  View()->Button->SetInteractable(_brokenChest ? canBeRepaired : canBeUpgraded);
}

void BuildingCardUIPresenter::SetIsLockByTutorial(bool isLocked) {
  _isLockByTutorial = isLocked;
  View()->TutorialState->SetActive(isLocked);
  CheckButton();
}

// If another element has this id already, the card gets none.
void BuildingCardUIPresenter::RegisterUiElementReference(std::string id) {
  const bool isRegistered = UIElementReferencesProvider::AddUIReference(id, Engine::Rectangle::Of(View()->Owner()));
  if (isRegistered) _uiElementId = id;
}

void BuildingCardUIPresenter::UnregisterUiElementReference() {
  if (_uiElementId.empty()) return;
  const std::string id = std::exchange(_uiElementId, {});
  UIElementReferencesProvider::RemoveUIReference(id);
}

void BuildingCardUIPresenter::ShowCard(bool useAnimation) {
  const bool isAppearing = View() && View()->AwaitsShowEndAction;
  if (_buildingData && View() && !isAppearing) ShowView(useAnimation);
}

void BuildingCardUIPresenter::HideCard(bool useAnimation) {
  HideView(useAnimation && ViewIsShowed().Value());
}

// Called when the finger presses the card, and again and again while it stays there.
void BuildingCardUIPresenter::OnUpgradeClick() {
  const bool isAboutToHide = _hideInSequence;
  const bool canBePressed = _buildingData && View()->Button->IsInteractable() && !isAboutToHide;
  if (!canBePressed) return FinishFingerHold();

  _isStartClick = true;      // the player is pressing the card, until FinishFingerHold is called
  _trophyPopup.BeginWait();  // if the upgrade reaches a power goal, the popup for it comes after the press
  View()->VibrationFeedback->Execute();
  PayOnce();

  if (MayRepeat()) {
    _hold->StartHold();  // from now on, `_hold` repeats this call; if it does so already, nothing changes
  } else {
    FinishFingerHold();
  }
}

// An upgrade or a repair is repeated while the finger stays on the card.
bool BuildingCardUIPresenter::MayRepeat() const {
  const bool isPressOver = !_isStartClick;           // the last upgrade may have hidden the card, which ends the press
  const bool isOfferOpen = _showSituationPromotion;  // the player has too few supplies
  return !isPressOver && !isOfferOpen && View()->Button->IsInteractable();
}

// Pays for one upgrade or repair of the building.
void BuildingCardUIPresenter::PayOnce() {
  // `Make` takes the price and gives the reward at the same time. But at the top of the screen, the player should see
  // first how they pay, and then what they get. So the counters there stand still as long as this flag is added.
  Shared::ConstFlag holdsCounters{true};
  _feedback.GlobalCurrencyFlag.AddFlag(holdsCounters);
  Shared::IMakeResult result = Action().Make(_user);
  _feedback.ShowIntermediateValue.Call();  // the counters show what is left after the payment
  if (result.IsRight()) {
    OnPaid(result.AsRight());
  } else {
    OnNotPaid(result.AsLeft().CheckPrice);
  }
  _feedback.GlobalCurrencyFlag.RemoveFlag(holdsCounters);  // now the counters also show the reward
}

// The player has paid for an upgrade or a repair. `result` says what this has brought them.
void BuildingCardUIPresenter::OnPaid(Shared::MakeRight& result) {
  View()->PlayOnFace("Done");

  // A building needs a repair if raiders have broken a chest there.
  const bool isUpgrade = !_brokenChest;
  if (isUpgrade) return OnUpgraded(result);

  // The card can't be pressed again until OnDoneMiddleAnimation turns it into a card for upgrades.
  _isRepaired = true;
  CheckButton();
  OnRepairClick.Raise();
}

void BuildingCardUIPresenter::OnNotPaid(const Shared::PriceResult& missing) {
  View()->PlayOnFace("Pressed");
  _hold->Stop();
  const bool isOfferOpen = _promotion.TryShowPromotion(missing);
  _showSituationPromotion = isOfferOpen;
}

void BuildingCardUIPresenter::OnUpgraded(Shared::MakeRight& result) {
  // Of all upgrades, only those that finish a stage raise the level of the mine.
  const bool isStageFinished = UniversalRewardsHelper::HaveAfkLevelUpRewardCounter(*result.AwardResult);
  if (isStageFinished) OnStageFinished(result.AwardResult);
}

// The player has got the reward for the stage already, but only sees it after the scene has celebrated the stage.
void BuildingCardUIPresenter::OnStageFinished(Shared::AwardResult& reward) {
  // The upgrade has also raised the player's power, so a popup may be about to congratulate them on that. It has to
  // come later: LetTrophyPopupCome reads this flag.
  _wasTrophyRoadUpgrade = true;

  // As long as rewards are being shown, the next animations of the scene have to wait.
  BuilderSceneRoot& root = *_scene.Root();
  root.Animations->Enqueue<ProcessableObjectScenario>(&root.WaitRewardProcess, /*needWait=*/true);
  _clientData.RewardToShowInBuilder.SetAward(std::move(reward));  // BuilderPopupsController shows this reward later
}

void BuildingCardUIPresenter::FinishFingerHold() {
  if (!_isStartClick) return;  // the press has ended already
  _isStartClick = false;
  _hold->Stop();

  // If the player has reached a power goal, a popup congratulates them now. But if this press has opened an offer,
  // because the player had too few supplies, the popup comes when the offer is closed.
  const bool isOfferOpen = std::exchange(_showSituationPromotion, false);
  if (!isOfferOpen) LetTrophyPopupCome();
}

void BuildingCardUIPresenter::LetTrophyPopupCome() {
  const bool isStageFinished = std::exchange(_wasTrophyRoadUpgrade, false);
  _trophyPopup.CompleteWaiting(/*showsSomethingFirst=*/isStageFinished);  // if so, ShowLevelUp lets it come later
}

// After a repair, the card turns into an ordinary one, with which the player upgrades the building.
void BuildingCardUIPresenter::OnDoneMiddleAnimation() {
  if (!_isRepaired) return;
  _isRepaired = false;
  _brokenChest.reset();
  UpdateView();
}

void BuildingCardUIPresenter::TryEndDoneAnimation() {
  OnDoneMiddleAnimation();  // the clip "Done" can't call this any more
  if (View()) View()->RestFace();
}

}  // namespace Zendrik::Game

#pragma once

#include <deque>
#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The popup that congratulates the player on reaching a power goal. Goals are quests, and together they are the trophy
// road. An upgrade, for example, adds power, and so may reach a goal. If a screen first wants to show something else
// that the same action has brought, it lets the popup wait:
//
//   _trophy.BeginWait();                  // call this before the action
//   _trophy.CompleteWaiting(isLevelUp);   // false: the popup comes now; true: it waits for the next call
//   _trophy.CompleteOrderedProcess();     // now the popup comes
//
// When the player goes elsewhere, for example from the inventory to the board, the popup no longer waits.
namespace Zendrik::Game {

class AudioManager;
class MultipleUIPresenterFactory;
class TrophyRewardPanelUIPresenter;
struct TrophyRewardPanelUIView;
struct TrophyRoadViewDescription;

struct TrophyCongratulationsPopupUIView : UIView {
  Ref<TrophyRewardPanelUIView> RewardPanel;
  Ref<Engine::Text> NextTrophyRoadLevelPointsLabel;
  Ref<Engine::Button> CloseButton;
  Ref<DataBinding::StateElementBase> SceneState;  // 1 leaves room for the character, who is shown in their new clothes

  // The popup's animations call TrophyRoadSimpleRewardAnimationEvent and EndHideAnimationEvent, which only raise these
  // events.
  Engine::Signal<> RunCounterAnimationEvent, HideAnimationEnded;
  void TrophyRoadSimpleRewardAnimationEvent() { RunCounterAnimationEvent.Raise(); }
  void EndHideAnimationEvent() { HideAnimationEnded.Raise(); }

  static void DeclareFields(Framework::Fields<TrophyCongratulationsPopupUIView> fields);
  static void DeclareMethods(Engine::Methods<TrophyCongratulationsPopupUIView> methods);
};

class TrophyCongratulationsPopupUIPresenter : public BlurSingletonUIPresenter<TrophyCongratulationsPopupUIView>,
                                              public IProcessableObject {
 public:
  TrophyCongratulationsPopupUIPresenter(BlurController& blur, AudioManager& audio, MultipleUIPresenterFactory& factory,
                                        Shared::IUser& user);

  // Goals that the player has reached, but hasn't been congratulated on yet.
  std::deque<const Shared::QuestDescription*> QueueQuestDone;
  // Raised whenever the popup is hidden.
  Framework::Event<> HideEvent;

  // BeginWait, CompleteWaiting and CompleteOrderedProcess let the popup wait, as the example at the top of this file
  // shows.
  void BeginWait();
  void CompleteWaiting(bool result);
  // Returns whether the popup now waits until a screen calls CompleteOrderedProcess.
  bool IsOrderedProcessReady() const { return _orderedProcess.has_value(); }
  void CompleteOrderedProcess();
  // Lets the popup come now, even if a screen has asked it to wait.
  void EndWaiting();
  // Waits until no screen delays the popup any more.
  Awaiter<> Wait();

  // Fills the popup with the goal and its reward. Call this after the popup has been created. `isInScene` tells whether
  // the character is shown beside the popup.
  Awaiter<> Setup(const Shared::QuestDescription& quest, const TrophyRoadViewDescription& road, bool isInScene);
  void HideView(bool useAnimation = true, Completion completion = {}) override;

  bool IsCurrentProcess() const override { return ViewIsShowed().Value(); }
  void SpeedUp() override { HideView(/*useAnimation=*/false); }

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Subscribe() override;
  // Returns whether a screen has called BeginWait, but not yet CompleteWaiting.
  bool IsAwaitingAnswer() const { return _orderConfirmation && !_orderConfirmation->IsCompleted(); }
  void ForgetUnreadAnswer();

  AudioManager& _audio;
  Shared::IUser& _user;
  TrophyRewardPanelUIPresenter& _panel;
  // What a screen answers by CompleteWaiting: whether the popup has to wait until the screen has shown something else.
  // Exists from BeginWait until Wait has read the answer.
  std::optional<Framework::Deferred<bool>> _orderConfirmation;
  // Completed by CompleteOrderedProcess. Exists only while Wait waits for that.
  std::optional<Framework::Deferred<>> _orderedProcess;
};

}  // namespace Zendrik::Game

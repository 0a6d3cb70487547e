#pragma once

#include <deque>
#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The popup that congratulates the player on reaching a power goal, such as 500 power. In the code, a goal is a quest,
// and the list of all goals is the trophy road.
//
// Upgrades, for example, give the player power. If a screen wants to show something else after an upgrade before this
// popup comes, it has to let the popup wait:
//
//   _trophy.BeginWait();                            // call this before the upgrade
//   _trophy.CompleteWaiting(showsSomethingFirst);   // and this after it; with false, the popup can come now
//   _trophy.CompleteOrderedProcess();               // if the popup had to wait, it can come now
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

  // The popup's animations call the two functions below, which raise these events.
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
  Framework::Event<> HideEvent;

  void BeginWait();
  void CompleteWaiting(bool showsSomethingFirst);
  // Returns whether the popup now waits until a screen calls CompleteOrderedProcess.
  bool IsOrderedProcessReady() const { return _waitForScreen.has_value(); }
  void CompleteOrderedProcess();
  // Lets the popup come now, even if a screen has asked it to wait.
  void EndWaiting();
  // Waits until no screen delays the popup any more.
  Awaiter<> Wait();

  // Call this after the popup has been created. `isInScene` tells whether the character is shown beside the popup.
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

  AudioManager& _audio;
  Shared::IUser& _user;
  TrophyRewardPanelUIPresenter& _panel;
  // Exists from the moment when a screen calls BeginWait. CompleteWaiting sets its value: true if the popup has to wait
  // until the screen has shown something else.
  std::optional<Framework::Deferred<bool>> _orderConfirmation;
  // Exists while the popup waits until a screen has shown something else. CompleteOrderedProcess ends this wait.
  std::optional<Framework::Deferred<>> _waitForScreen;
};

}  // namespace Zendrik::Game

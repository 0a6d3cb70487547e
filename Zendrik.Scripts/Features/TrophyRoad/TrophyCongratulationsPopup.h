#pragma once

#include <deque>
#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// Announces a stage of the trophy road. Whoever makes an action that adds power, and has something of their own to show
// first, holds the announcement back:
//
//   _trophy.BeginWait();                  // before the action
//   _trophy.CompleteWaiting(isLevelUp);   // false lets it come; true has it wait on ...
//   _trophy.CompleteOrderedProcess();     // ... until this
//
// A change of the game state ends every such wait.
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
  Ref<DataBinding::StateElementBase> SceneState;  // 1 leaves room for the character of the trophy's scene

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

  // Completed quests that wait for their turn.
  std::deque<const Shared::QuestDescription*> QueueQuestDone;
  // After every hide.
  Framework::Event<> HideEvent;

  void BeginWait();
  void CompleteWaiting(bool result);
  // Whether an announcement waits for CompleteOrderedProcess.
  bool IsOrderedProcessReady() const { return _orderedProcess.has_value(); }
  void CompleteOrderedProcess();
  void EndWaiting();
  // Over when nobody holds the announcement back.
  Awaiter<> Wait();

  // Needs its view.
  Awaiter<> Setup(const Shared::QuestDescription& quest, const TrophyRoadViewDescription& road, bool isInScene);
  void HideView(bool useAnimation = true, Completion completion = {}) override;

  bool IsCurrentProcess() const override { return ViewIsShowed().Value(); }
  void SpeedUp() override { HideView(false); }

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Subscribe() override;

  AudioManager& _audio;
  Shared::IUser& _user;
  TrophyRewardPanelUIPresenter& _panel;
  std::optional<Framework::Deferred<bool>> _orderConfirmation;
  std::optional<Framework::Deferred<>> _orderedProcess;
};

}  // namespace Zendrik::Game

#pragma once

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Animation;
}

// The column of icons at the board's right edge. It owns none of them, and stays away until the tutorial is over.
namespace Zendrik::Game {

class ButtonsInteractableController;
class GameStateMachineModel;
class UIManager;

class IEventIconViewModel {
 public:
  virtual ~IEventIconViewModel() = default;

  // The lowest stands at the top.
  virtual int Order() const = 0;
  virtual void SetChildIndex(int index) = 0;
  virtual void PlayShowAnimation(float delay) = 0;
  virtual void OnPanelHidden() {}
  // In each frame of the board.
  virtual void Tick() = 0;
};

// Holds the clip at its first frame for so many seconds, and plays it.
Awaiter<> PlayClipAfter(Ref<Engine::Animation> animation, std::string clip, float delay);

// Brings icons, from the panel's first show on.
class IMiniEventsController {
 public:
  virtual ~IMiniEventsController() = default;
  virtual void Setup() = 0;
};

struct EventsPanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset Root;

  static constexpr Members<&EventsPanelModel::IsActive, &EventsPanelModel::Root> DeclareFields{};
};

class EventsPanelViewModel : public SingletonViewModel<EventsPanelModel>, public IAvailableForPopupView {
 public:
  static constexpr float SHOW_ANIMATION_DELAY = 0.075f;

  EventsPanelViewModel(Shared::IUser& user, GameStateMachineModel& states, UIManager& hud,
                       ButtonsInteractableController& buttons);

  // For the buttons of the icons.
  Shared::AndFlag IconsInteractable{true};
  const RectTransformReactivePropertyAsset& RootTransform() const { return Model().Root; }
  ViewParentConfigData InColumn();

  // An icon is removed before it is destroyed.
  void TryAdd(IEventIconViewModel& icon);
  void TryRemove(IEventIconViewModel& icon) { std::erase(_viewModels, &icon); }
  const std::vector<IEventIconViewModel*>& Icons() const { return _viewModels; }

  void Show(Completion completion = {}) override;
  void ShowInstantly() override;
  void Hide(Completion completion = {}) override;
  void HideInstantly() override;

 private:
  bool HideOnBackButton() const override { return false; }
  bool WaitsForTutorial();
  void OnTutorialChanged(bool, bool isComplete);
  void ProcessIcons(const IEventIconViewModel* only = nullptr);

  Shared::IUser& _user;
  GameStateMachineModel& _states;
  std::vector<IEventIconViewModel*> _viewModels;
  std::unique_ptr<Shared::StateObserver> _tutorialCompleteObserver;
};

}  // namespace Zendrik::Game

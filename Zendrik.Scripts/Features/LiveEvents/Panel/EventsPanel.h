#pragma once

#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Animation;
}

// The column of icons at the right of the board, for the live events and the next heist. Whoever creates an icon owns
// it, and adds it to the column. The column is hidden until the tutorial is over.
namespace Zendrik::Game {

class ButtonsInteractableController;
class GameStateMachineModel;
class UIManager;

// An icon in the column at the right of the board, such as that of a tournament.
class IEventIconViewModel {
 public:
  virtual ~IEventIconViewModel() = default;

  // The icon with the lowest number is at the top.
  virtual int Order() const = 0;
  // Tells the icon its place in the column, counted from the top.
  virtual void SetChildIndex(int index) = 0;
  virtual void PlayShowAnimation(float delay) = 0;
  // Called when the column is hidden, and before the icon is removed from it.
  virtual void OnPanelHidden() {}
  // Called in each frame while the player is on the board.
  virtual void Tick() = 0;
};

// Until the delay is over, the first frame of the clip is shown.
Awaiter<> PlayClipAfter(Ref<Engine::Animation> animation, std::string clip, float delay);

// The base class for services that create icons for the column at the right of the board. Setup is called once, when
// the player first comes to the board.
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
  static constexpr float SHOW_ANIMATION_DELAY = 0.075f;  // the seconds from one icon's appearance to the next one's

  EventsPanelViewModel(Shared::IUser& user, GameStateMachineModel& states, UIManager& hud,
                       ButtonsInteractableController& buttons);

  Shared::AndFlag IconsInteractable{true};
  const RectTransformReactivePropertyAsset& RootTransform() const { return Model().Root; }
  // Pass this to a factory that creates icons, so that they appear in the column.
  ViewParentConfigData InColumn();

  // Call TryRemove before the icon is destroyed.
  void TryAdd(IEventIconViewModel& icon);
  void TryRemove(IEventIconViewModel& icon) { std::erase(_viewModels, &icon); }
  const std::vector<IEventIconViewModel*>& Icons() const { return _viewModels; }

  void Show(Completion completion = {}) override;
  void ShowInstantly() override;
  void Hide(Completion completion = {}) override;
  void HideInstantly() override;

 private:
  bool HideOnBackButton() const override { return false; }
  void HandleInstanceCreation() override;
  bool WaitsForTutorial();
  void OnTutorialChanged(bool wasComplete, bool isComplete);
  void ArrangeIcons(const IEventIconViewModel* only = nullptr);

  Shared::IUser& _user;
  GameStateMachineModel& _states;
  std::vector<IEventIconViewModel*> _viewModels;
  std::unique_ptr<Shared::StateObserver> _tutorialCompleteObserver;
};

}  // namespace Zendrik::Game

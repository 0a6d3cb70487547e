#pragma once

#include <functional>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class Animation;
}

// What lies over a base: its progress, the way out, the way to its other floors, and the cards.
namespace Zendrik::Game {

struct BuilderProgressUIComponent;
class BuilderProgressUIPresenter;
class BuildingCardUIPresenter;
class BuildingCardsUIPresenter;
struct ClientData;
class PopupManager;

struct BuilderScreenUIView : UIView {
  Ref<UIView> BuilderProgressUIView, BuilderCardsUIView;
  Ref<Engine::Button> CloseButton, ChangeBuilderElevationButton;
  Ref<BuilderProgressUIComponent> BuilderProgress;
  // Shown after a raid, and ended by its default clip.
  Ref<Engine::Animation> DamagedBuilderBackground;
  // Where the faces of the raiders go.
  Ref<Engine::Object> RaidedWidgets, RaidedWidgetTemplate;

  static void DeclareFields(Framework::Fields<BuilderScreenUIView> fields);
};

class BuilderScreenUIPresenterBase : public SingletonUIPresenter<BuilderScreenUIView>, public IAvailableForPopupView {
 public:
  BuilderScreenUIPresenterBase(PopupManager& popups, Shared::IUser& user);

  // The screen has hidden itself by then.
  Framework::Event<> OnCloseClick;
  Framework::Event<> OnChangeElevation;
  // While it is raised, the close button does nothing.
  Shared::OrFlag CloseButtonLockFlag{false};

  void InitBuilderViewDescription(const Shared::BuilderDescription& builder);
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void ShowCloseButton() { SetCloseButtonActive(true); }
  void HideCloseButton() { SetCloseButtonActive(false); }
  // Both buttons, while the scene shows something.
  void ChangeButtonLockState(bool needWait);
  void HandleBackButton() override;

 protected:
  void OnSetView() override;
  void Subscribe() override;

 private:
  void SetCloseButtonActive(bool isActive);
  void OnClose();

  PopupManager& _popups;
  BuilderProgressUIPresenter& _progress;
};

class CompletedBuilderScreenUIPresenter final : public BuilderScreenUIPresenterBase {
 public:
  CompletedBuilderScreenUIPresenter(PopupManager& popups, Shared::IUser& user)
      : BuilderScreenUIPresenterBase(popups, user) {}
};

enum class CardCommandPriority { Normal, High };

// Many ask for the cards to come or go, often in the same frame. Of the requests that meet, the last one of the highest
// priority is carried out. Every callback is called, also that of a request which has lost or is cut short.
class BuilderScreenUIPresenter final : public BuilderScreenUIPresenterBase {
 public:
  using Priority = CardCommandPriority;

  BuilderScreenUIPresenter(PopupManager& popups, Shared::IUser& user, ClientData& clientData, Engine::Scope& scope);

  BuildingCardsUIPresenter& BuildingCards;
  // Before a forced request, and when the screen hides: whoever has plans with the cards gives them up.
  Framework::Event<> OnForceChangeCardsState;

  void ShowCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  void HideCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  void HideCard(BuildingCardUIPresenter& card, bool useAnimation, Completion finishCallback = {},
                Priority priority = Priority::Normal);
  void ForceShowCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  void ForceHideCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  // No request waits, and no card is on its way.
  bool AreCardsAtRest() const;

  void SetDamagedBuilderBackgroundState(bool isShown);
  void HideView(bool useAnimation = true, Completion completion = {}) override;

 private:
  struct CardCommand {
    CardCommandPriority Priority;
    std::function<void(Completion)> Action;
    Completion FinishCallback;
  };
  enum class Motion { None, Showing, Hiding };

  void OnSetView() override;
  void Subscribe() override;
  void Enqueue(CardCommand command);
  Awaiter<> ResolveCommands();
  void ShowCardsInternal(bool useAnimation, Completion finishCallback);
  void HideCardsInternal(std::vector<BuildingCardUIPresenter*> cards, bool useAnimation, Completion finishCallback);
  void StopMotion();
  void EndMotion();
  Awaiter<> HideDamagedBackground();

  ClientData& _clientData;
  std::vector<CardCommand> _commands;
  int _skipFrames = 0;
  Motion _motion = Motion::None;
  Completion _afterMotion;
  Framework::Tasks _backgroundHide;
};

}  // namespace Zendrik::Game

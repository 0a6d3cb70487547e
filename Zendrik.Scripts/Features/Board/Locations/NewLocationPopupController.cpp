#include <algorithm>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationPopup.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Opens the popup that offers a journey to the new location, when the player enters the board and after each boss.
class NewLocationPopupController : public IScopeLoader<PathInstaller>,
                                   public IStateActivatable<PathState>,
                                   public IDisposable {
 public:
  NewLocationPopupController(PopupManager& popups, NewLocationPopupViewFactory& factory,
                             NewLocationPopupViewModel& viewModel, NewLocationModel& location,
                             DiceRollUIPresenter& dice, Shared::IUser& user)
      : _popups(popups),
        _viewModel(viewModel),
        _location(location),
        _dice(dice),
        _user(user),
        _facade(factory, viewModel) {}

  Awaiter<> ScopeLoadAsync(CancellationToken token) override {
    const auto settings =
        co_await ViewDescriptionManager::GetViewDescription<NewLocationPopupViewDescription>("new_location_popup");
    _maxStageProgress = settings->ProgressPercent;  // the popup only opens at the beginning of a stage
    ViewDescriptionManager::Release(settings);
    if (!token.IsCancelled()) co_await _facade.CreatePopUp();
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // After a boss fight, LocationSwitchRejected is set to false, so that the location is offered once more.
    _onBoard.Listen(_location.LocationSwitchRejected.Changed, [this](const bool&, const bool& isRejected) {
      if (!isRejected) QueuePopup();
    });
    QueuePopup();
    co_return;
  }
  void StateDeactivate() override { _onBoard.ClearBindings(); }

  void Dispose() override {
    _isDisposed = true;
    _onBoard.ClearBindings();
    _facade.RemovePopUp();
  }

 private:
  static constexpr int SortIndex = 1000;  // the place of this popup among others that wait at the same time

  // Lets the popup that offers a new location open as soon as nothing else happens on the board (PathIdle).
  void QueuePopup() {
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(
        [self = ServiceRef<NewLocationPopupController>(*this)](PopupTriggerEvent) {
          if (self && !self->_isDisposed) self->OfferIfDue();
          return Framework::ToAsync();
        },
        SortIndex, PopupTriggerEvent::PathIdle, /*overLocked=*/false));  // other popups may cover it
  }

  void OfferIfDue() {
    const bool wantsToStay = _location.LocationSwitchRejected.Value();  // the player has already answered
    if (!IsTutorialComplete(_user) || wantsToStay || _viewModel.IsShown().Value()) return;
    if (!HasNewLocationAhead()) return;

    if (!_maxStageProgress) {  // ScopeLoadAsync couldn't load the settings of the popup
      Engine::Logger::LogError("Failed to get new location popup view description");
      return;
    }

    // Only ask at the beginning of a stage, because a player who leaves the stage then loses little progress.
    if (StageProgress() > *_maxStageProgress) return;
    _dice.DisableDiceAutoRoll();  // otherwise the character would go on walking behind the popup
    _viewModel.Open();
  }

  // Returns whether a location has opened that lies farther on than the present one, and where the player hasn't been
  // yet (IsNew). Each location has a path of its own.
  bool HasNewLocationAhead() const {
    const Shared::PathDescription* const path =
        _user.Metadata().Paths.Enum().TryFromIndex(_location.NewLocationIndex.Value());
    if (!path) return false;
    const bool isFartherOn = path->Index() > _user.CurrentPath().Path().Index();
    return isFartherOn && _user.GetPath(path->Id()).IsNew.Value();
  }

  float StageProgress() const {
    const Shared::CurrentPathData& current = _user.CurrentPath();
    const int length = _user.Metadata().PathTemplates.Get(current.Path().Template).ProgressMax;
    const int passed = current.GraphData.TilesPassedProgressData.Value();
    return std::clamp(static_cast<float>(passed) / static_cast<float>(std::max(length, 1)), 0.0f, 1.0f);
  }

  PopupManager& _popups;
  NewLocationPopupViewModel& _viewModel;
  NewLocationModel& _location;
  DiceRollUIPresenter& _dice;
  Shared::IUser& _user;
  SingletonPopUpNViewModelLifeCycleFacade<NewLocationPopupViewFactory> _facade;
  // The popup only opens up to this part of a stage, from 0 to 1. Empty if the setting couldn't be loaded.
  std::optional<float> _maxStageProgress;
  Bindings _onBoard;
  bool _isDisposed = false;
};

namespace {
const Services<NewLocationPopupController> services;
}  // namespace

}  // namespace Zendrik::Game

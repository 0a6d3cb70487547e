// Opens the windows that belong to the buttons of the bottom panel, such as the inventory. While such a window is open,
// the bottom panel is hidden.

#include "Engine/Interface/Button.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Board/Forks/ForkScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/MainPanel.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/RollBet.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Features/Menu/MenuPanel.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"

namespace Zendrik::Game {

enum class BottomPanelState { Inventory, Shelter, GoBtn, Quests, MenuMore };

// When the player presses a button of the bottom panel, BottomPanelUIPresenterController reports it here.
// BottomPanelStateMachineController listens, and opens what the button leads to.
struct BottomPanelUIModel {
  void TryUpdateState(BottomPanelState state) { TryUpdateStateTrigger.Call(state); }

  Trigger1<BottomPanelState> TryUpdateStateTrigger;
};

// Hides the bottom panel while a window or the menu is open, and shows it again afterwards.
class BottomPanelViewStateController : public IScopeStarter<SessionInstaller>, public IDisposable {
 public:
  BottomPanelViewStateController(BottomPanelUIPresenter& panel, MenuPanelViewModel& menu, MapBtnUIPresenter& map,
                                 MainPanelUIPresenter& mainPanel, ForkScreenUIPresenter& fork,
                                 ZendrikStateMachine& states, All<MenuTarget> targets)
      : _panel(panel),
        _menu(menu),
        _map(map),
        _bet(mainPanel.RollBet()),
        _fork(fork),
        _states(states),
        _targets(std::move(targets)) {}

  // The bottom panel is hidden while the menu is open, or a window that the menu leads to (MenuTarget), such as the
  // friends. When the menu opens, BottomPanelStateMachineController hides the panel. Everything else happens here.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    const auto setCovered = [this](bool isCovered) {
      // Outside the board, and while the player has to choose a way there, the panel stays hidden anyway.
      if (!IsValidActivation()) return;
      if (isCovered) {
        HideBottomPanel();
      } else {
        ShowBottomPanel();
      }
    };
    for (MenuTarget& target : _targets) _bindings.Listen(target.CoversChanged, setCovered);
    // OnCloseTrigger is only called when the player closes the menu, not when a chosen window replaces it.
    _bindings.Listen(_menu.OnCloseTrigger, [setCovered] { setCovered(false); });
    // The menu also covers the button for the bet, which isn't a part of the panel.
    _bindings.Listen(_menu.IsShown().Changed, [this](bool, bool isMenuShown) { SetBetHidden(isMenuShown); });
    co_return;
  }
  void Dispose() override { _bindings.ClearBindings(); }

  void HideBottomPanel(Completion completion = {}) { _panel.HideView(/*useAnimation=*/false, std::move(completion)); }

  void ShowBottomPanel() {
    if (_menu.IsShown().Value()) _menu.Close();

    // The button for the bet and the map button stand beside the panel, so they appear with the same clip.
    const bool isPanelHidden = !_panel.ViewIsShowed().Value();
    if (isPanelHidden && _bet.HasViewInstance() && _map.HasViewInstance()) {
      PlayShowClip(_bet.View()->Owner());
      PlayShowClip(*_map.View()->ButtonRoot);
    }
    _panel.ShowView();
    _map.ShowView(/*useAnimation=*/false);  // OpenMenu has hidden it
  }

  void OpenMenu() {
    _menu.Open();
    _map.HideView(/*useAnimation=*/false);
  }

 private:
  static void PlayShowClip(Engine::Object& button) {
    DataBinding::AnimationExtension::PlayFromStart(*button.Find<Engine::Animation>());
  }

  // The button for the bet is hidden while the menu is open, which is the list of windows behind the button "more".
  void SetBetHidden(bool isHidden) {
    if (!_bet.HasViewInstance()) return;
    if (isHidden) {
      _bet.HideView(/*useAnimation=*/false);
      return;
    }

    // If the player has chosen a window in the menu, this window now lies over the button. Show the button all the
    // same, so that it is there when the window closes. But skip the clip that starts by itself whenever the button
    // appears, or the player would see the button move behind the window.
    _bet.ShowView(/*useAnimation=*/false);
    DataBinding::AnimationExtension::SetLastFrame(*_bet.View()->Owner().Find<Engine::Animation>());
  }

  bool IsValidActivation() const {
    return _states.StateMachineModel().IsIn<PathState>() && !_fork.ViewIsShowed().Value();
  }

  BottomPanelUIPresenter& _panel;
  MenuPanelViewModel& _menu;
  MapBtnUIPresenter& _map;
  RollBetUIPresenter& _bet;
  ForkScreenUIPresenter& _fork;
  ZendrikStateMachine& _states;
  All<MenuTarget> _targets;
  Bindings _bindings;
};

class BottomPanelStateMachineController : public virtual Service, Bindings {
 public:
  BottomPanelStateMachineController(BottomPanelUIModel& model, BottomPanelUIPresenter& panel,
                                    BottomPanelViewStateController& view, MenuPanelViewModel& menu,
                                    ZendrikStateMachine& states, NextBuilderDescriptionContext& nextBuilder)
      : _panel(panel), _view(view), _menu(menu), _states(states), _nextBuilder(nextBuilder) {
    Listen(model.TryUpdateStateTrigger, [this](const BottomPanelState& pressedButton) {
      const bool isPanelAppearing = _panel.IsShowInProcess();  // the buttons have no effect yet
      if (!isPanelAppearing) Enter(pressedButton);
    });
  }

 private:
  // The dice button (GoBtn) is handled by the DiceRollUIPresenter.
  void Enter(BottomPanelState state) {
    switch (state) {
      case BottomPanelState::GoBtn:
        return;
      case BottomPanelState::Inventory:
        return _states.SwitchToInventory();
      case BottomPanelState::Shelter:  // the base
        return _view.HideBottomPanel([this] {
          _nextBuilder.SetManualContext();  // if one of the player's bases is damaged, SwitchToBuilder opens that one
          Forget(_states.SwitchToBuilder());
        });
      case BottomPanelState::Quests:
        return _menu.Target("Quests").Open();
      case BottomPanelState::MenuMore:
        return _view.HideBottomPanel([this] { _view.OpenMenu(); });
    }
  }

  BottomPanelUIPresenter& _panel;
  BottomPanelViewStateController& _view;
  MenuPanelViewModel& _menu;
  ZendrikStateMachine& _states;
  NextBuilderDescriptionContext& _nextBuilder;
};

class BottomPanelUIPresenterController : public IStateActivatable<PathState>, public IDisposable {
 public:
  BottomPanelUIPresenterController(BottomPanelUIPresenter& panel, BottomPanelUIModel& model)
      : _panel(panel), _model(model) {}

  // BottomPanelStateMachineController opens what the pressed button leads to.
  Awaiter<> StateActivateAsync(CancellationToken token) override {
    using enum BottomPanelState;
    co_await _panel.CreateInstanceIfRequiredAsync();
    const Ref<BottomPanelUIView> view = _panel.View();
    if (token.IsCancelled() || !view) co_return;
    const std::pair<FlaggedButton&, BottomPanelState> buttons[] = {{*view->ShelterButton, Shelter},
                                                                   {*view->QuestsButton, Quests},
                                                                   {*view->OpenMenuButton, MenuMore},
                                                                   {*view->OpenInventoryButton, Inventory},
                                                                   {*view->GoButton, GoBtn}};
    for (const auto& [button, state] : buttons) {
      _clicks.OnClick(button.Button, [this, state] { _model.TryUpdateState(state); });
    }
  }
  void StateDeactivate() override { _clicks.ClearBindings(); }
  void Dispose() override { _clicks.ClearBindings(); }

 private:
  BottomPanelUIPresenter& _panel;
  BottomPanelUIModel& _model;
  Bindings _clicks;
};

namespace {
const Services<BottomPanelUIModel, BottomPanelViewStateController, BottomPanelStateMachineController,
               BottomPanelUIPresenterController>
    services;
}  // namespace

}  // namespace Zendrik::Game

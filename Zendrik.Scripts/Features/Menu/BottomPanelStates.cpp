// What the buttons of the bottom panel lead to, and the panel's going and coming around the windows that cover it.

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

struct BottomPanelUIModel {
  void TryUpdateState(BottomPanelState state) { TryUpdateStateTrigger.Call(state); }

  Trigger1<BottomPanelState> TryUpdateStateTrigger;
};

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

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    const auto cover = [this](bool covers) {
      if (IsValidActivation()) covers ? HideBottomPanel() : ShowBottomPanel();
    };
    for (MenuTarget& target : _targets) _bindings.Listen(target.CoversChanged, cover);
    _bindings.Listen(_menu.OnCloseTrigger, [cover] { cover(false); });
    // The menu lies over the bet, and may also go with the board. Nothing else brings the bet back.
    _bindings.Listen(_menu.IsShown().Changed, [this](bool, bool isShown) {
      if (!_bet.HasViewInstance()) return;
      if (isShown) return _bet.HideView(false);
      _bet.ShowView(false);
      // It rises with the panel, and not below a window.
      DataBinding::AnimationExtension::SetLastFrame(*_bet.View()->Owner().Find<Engine::Animation>());
    });
    co_return;
  }
  void Dispose() override { _bindings.ClearBindings(); }

  void HideBottomPanel(Completion completion = {}) { _panel.HideView(false, std::move(completion)); }

  void ShowBottomPanel() {
    if (_menu.IsShown().Value()) _menu.Close();
    if (!_panel.ViewIsShowed().Value() && _bet.HasViewInstance() && _map.HasViewInstance()) {
      // The window has only covered what stands beside the panel.
      Rise(_bet.View()->Owner());
      Rise(*_map.View()->ButtonRoot);
    }
    _panel.ShowView();
    _map.ShowView(false);
  }

  void OpenMenu() {
    _menu.Open();
    _map.HideView(false);
  }

 private:
  static void Rise(Engine::Object& beside) {
    DataBinding::AnimationExtension::PlayFromStart(*beside.Find<Engine::Animation>());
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

// What is asked for is opened, also when it was the last. While the panel slides in, nothing is.
class BottomPanelStateMachineController : public virtual Service, Bindings {
 public:
  BottomPanelStateMachineController(BottomPanelUIModel& model, BottomPanelUIPresenter& panel,
                                    BottomPanelViewStateController& view, MenuPanelViewModel& menu,
                                    ZendrikStateMachine& states, NextBuilderDescriptionContext& nextBuilder)
      : _panel(panel), _view(view), _menu(menu), _states(states), _nextBuilder(nextBuilder) {
    Listen(model.TryUpdateStateTrigger, [this](const BottomPanelState& state) {
      if (!_panel.IsShowInProcess()) Enter(state);
    });
  }

 private:
  void Enter(BottomPanelState state) {
    switch (state) {
      case BottomPanelState::GoBtn:
        return;
      case BottomPanelState::Inventory:
        return _states.SwitchToInventory();
      case BottomPanelState::Shelter:
        return _view.HideBottomPanel([this] {
          _nextBuilder.SetManualContext();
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

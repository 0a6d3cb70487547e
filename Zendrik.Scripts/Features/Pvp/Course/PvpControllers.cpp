// These services lead the player through an encounter with another survivor.
#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/PvpCombatScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Features/Pvp/Arena/PvpState.h"
#include "Zendrik.Scripts/Features/Pvp/Course/PvpNotifyWidget.h"
#include "Zendrik.Scripts/Features/Pvp/Course/PvpScenarios.h"
#include "Zendrik.Scripts/Features/Pvp/PvpConnectionController.h"
#include "Zendrik.Scripts/Features/Pvp/PvpExtensions.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

// Notices when the rules have begun an encounter, and takes the player to the arena as soon as nothing else happens on
// the board.
class PvpStartController : public IStateTickable<PathState>, public IDisposable {
 public:
  PvpStartController(Shared::IUser& user, AudioManager& audio, PopupManager& popups,
                     PvpConnectionController& connection, PathSceneProvider& board, IMenuPanel& menu,
                     ZendrikStateMachine& states, ScenariosService& scenarios, CommandManagerModel& commands,
                     InputService& input, PvpNotifyWidgetUIFactory& widgetFactory, PvpNotifyWidgetViewModel& widget,
                     PvpBeginScenarioGenerator& generator, WidgetsManager& widgets, IUIFeedbackContext& feedback,
                     UniversalRewardScreenViewModel& rewardScreen, DungeonScreenUIPresenter& boardScreen,
                     ILoadingScreen& loading)
      : _user(user),
        _audio(audio),
        _popups(popups),
        _connection(connection),
        _board(board),
        _menu(menu),
        _states(states),
        _scenarios(scenarios),
        _commands(commands),
        _input(input),
        _widget(widgetFactory, widget),
        _widgetExecutor(feedback, widget),
        _generator(generator),
        _widgets(widgets),
        _rewardScreen(rewardScreen),
        _boardScreen(boardScreen),
        _loading(loading),
        _feedback(feedback),
        _skipPvp(user.PvpData().PvpAwaiting.Value() >= 0 && connection.State() == ClientPvpState::Idle) {}

  // Returns true from the beginning of an encounter until the arena is open. Meanwhile, ApplyOldPvpResultsController
  // gives no reward on the board, because the arena will show it.
  bool HasEncounter() const { return _state != State::Default; }

  void StateTick() override {
    if (_state == State::Default) {
      LetPopupsOpen();    // they were blocked during the last encounter, which is over
      NoticeEncounter();  // if there is a new one, the state is AwaitingPvp from now on
    }
    if (_state == State::AwaitingPvp && IsBoardAtRest()) StartUnlessWindowIsOpen();
  }

  void Dispose() override {
    _input.SetActiveInput(true);
    _scenarios.ForceDestroy();
  }

 private:
  // AwaitingPvp: an encounter has begun, but the board is still busy. Complete: the player is on the way to the arena.
  enum class State { Default, AwaitingPvp, Complete };

  void LetPopupsOpen() { ScreenContext::Current().Popups.ManualBlockFlag.RemoveFlag(_holdsPopups); }

  // PvpAwaiting is the number of the encounter that has begun, or -1 if there is none.
  void NoticeEncounter() {
    const std::int64_t number = _user.PvpData().PvpAwaiting.Value();
    // If the last encounter had no result, the next one has the same number.
    const bool isJustRolled = _user.PvpData().ReplaceTileToPvp.Value();
    const bool isNew = number >= 0 && (number != _lastSeen || isJustRolled);
    if (!isNew) return;
    _lastSeen = number;
    PrepareEncounter();
  }

  // From now on, StateTick waits until the board is free, and then starts the encounter.
  void PrepareEncounter() {
    if (IsAlreadyOver()) {
      Engine::Logger::Log("Skip pvp");
      return;
    }
    Engine::Logger::Log("Prepare For Pvp");
    _state = State::AwaitingPvp;
    Forget(_widget.CreatePopUp());  // loads the panel that will announce the encounter
    _connection.SetState(ClientPvpState::NotReady);

    // Close the windows that would only delay the encounter.
    _menu.Dismiss();
    if (_rewardScreen.IsShowed()) _rewardScreen.Hide();
    CloseAll<IClosesAtPvpAlarm>();

    const bool hasToWait = _scenarios.NeedWait();
    if (hasToWait && _boardScreen.HasViewInstance()) {
      _boardScreen.View()->AlarmUIView->Play();
      _audio.Play(AudioGroupType::Dialogs, _audio.References.UniversalRewardAudioDescription.ShowPvpNotify);
    }
  }

  bool IsAlreadyOver() {
    // _skipPvp can only be true for the first encounter that is noticed after the start of the game.
    const bool beganBeforeStart = std::exchange(_skipPvp, false);
    const bool goesOnAtServer = PvpExtensions::ServerState(_user).State() != Shared::PvpStateData::PvpState::None;
    return beganBeforeStart && !goesOnAtServer && !BeginsAgainAfterStart();
  }

  // If the player closes the game during an encounter, the server usually ends it. But against a made-up opponent (a
  // bot), it can begin again at the next start of the game.
  bool BeginsAgainAfterStart() const {
    const Shared::PvpCombatDescription* const combatWithBot = _user.PvpData().BotCombatId.Value();
    return combatWithBot && combatWithBot->CanCancelBotCombat;
  }

  // Another window would lie over the arena. So if one is still open, StateTick tries this again in the next frame.
  void StartUnlessWindowIsOpen() {
    CloseAll<IClosesAtPvpStart>();
    const bool isWindowOpen = _feedback.GlobalWidgetsFlag.Value();
    if (!isWindowOpen) Start();
  }

  template <class TMark>
  static void CloseAll() {
    for (auto* window : ScreenContext::Current().ViewModels().GetAllOfType<SingletonViewModelBase>()) {
      const bool isOpen = window->IsShowed() || window->IsShowPending();
      if (dynamic_cast<TMark*>(window) && isOpen) window->Hide();
    }
  }

  // The counter "step" holds the steps that are left of the last roll.
  bool IsBoardAtRest() const {
    if (_scenarios.NeedWait() || _board.Root()->IsMakingDecision || _popups.IsExecutingPopups()) return false;
    // A loading screen or a lesson would lie over the arena, so the encounter has to wait until they are over.
    if (_loading.IsOnScreen() || UiBlockController::Instance().IsActive()) return false;
    return _user.GetCounter("step").Amount() < 1;
  }

  // Until the player is back on the board, no popup opens by itself. It would cover the buttons for greeting and
  // attacking, and the player has little time to choose.
  void Start() {
    ScreenContext::Current().Popups.ManualBlockFlag.AddUniqueFlag(_holdsPopups);
    _input.SetActiveInput(false);  // until the screen with the two choices is loaded; see PvpScreenController
    _state = State::Complete;
    _scenarios.Enqueue(_generator.Generate(std::bind_front(&PvpStartController::SwitchToPvp, this), _widgetExecutor));
  }

  // While the screen is dark, opens the arena and waits until the other player is ready too.
  Awaiter<> SwitchToPvp(CancellationToken token) {
    _widgets.RemoveAllWidgetsByType(_widgetExecutor);  // the panel that has announced the encounter

    _connection.SetState(ClientPvpState::Ready);
    _commands.Send<Shared::ReadyForPvpRequest>();

    bool hasBegun = co_await EnterArena(_states);
    if (hasBegun) hasBegun = co_await WaitForBothPlayers(std::move(token));
    if (!hasBegun) {
      GreetWithoutArena();  // the server waits until the player greets or attacks the other one, so choose for them
      co_return co_await _states.SwitchToPathAsync(/*unloadCurrentScene=*/true);
    }
    _state = State::Default;  // the arena shows the rest; on the board, StateTick then looks for the next encounter
  }

  // Returns false if the server names no opponent, or doesn't let the encounter begin.
  Awaiter<bool> WaitForBothPlayers(CancellationToken token) {
    const Shared::PvpStateData& server = PvpExtensions::ServerState(_user);
    const auto isArenaPrepared = [this] { return _states.StateMachineModel().State()->IsActivatablesCompleted(); };
    while (!isArenaPrepared() || server.State() == Shared::PvpStateData::PvpState::WaitForPlayerReady) {
      if (_connection.IsEncounterLost()) co_return false;
      co_await Engine::NextFrame(token);
    }
    _connection.SetState(ClientPvpState::Started);
    Engine::Logger::Log(fmt::format("Pvp start. TimeForDecision: {0}", server.Timer.Value()));
    co_return true;
  }

  static Awaiter<bool> EnterArena(ZendrikStateMachine& states) {
    try {
      co_await states.SwitchToPvp();
      co_return true;
    } catch (const Framework::CancelledError&) {
      throw;  // somebody has called this off, which is no failure
    } catch (const std::exception& error) {
      Engine::Logger::LogError(fmt::format("The arena can't be loaded: {}", error.what()));
    }
    co_return false;
  }

  // Called if the arena can't be shown. The encounter still goes on at the server, unless it is lost, so this chooses
  // to greet for the player. ApplyOldPvpResultsController gives the player the reward later, on the board.
  void GreetWithoutArena() {
    _input.SetActiveInput(true);
    const auto& greet = Shared::PvpDecisionDescription::Enum().Greet;
    if (!_connection.IsEncounterLost()) _commands.Send<Shared::PvpDecisionRequest>(greet);
    _connection.SetState(ClientPvpState::Idle);
    _state = State::Default;  // StateTick looks for the next encounter when the player is back on the board
  }

  Shared::IUser& _user;
  AudioManager& _audio;
  PopupManager& _popups;
  PvpConnectionController& _connection;
  PathSceneProvider& _board;
  IMenuPanel& _menu;
  ZendrikStateMachine& _states;
  OwnScenarios _scenarios;
  CommandManagerModel& _commands;
  InputService& _input;
  SingletonPopUpNViewModelLifeCycleFacade<PvpNotifyWidgetUIFactory> _widget;
  PvpNotifyWidgetExecutor _widgetExecutor;
  PvpBeginScenarioGenerator& _generator;
  WidgetsManager& _widgets;
  UniversalRewardScreenViewModel& _rewardScreen;
  DungeonScreenUIPresenter& _boardScreen;
  ILoadingScreen& _loading;
  IUIFeedbackContext& _feedback;
  Shared::ConstFlag _holdsPopups{true};
  State _state = State::Default;
  bool _skipPvp;                // true if the game was closed during the last encounter
  std::int64_t _lastSeen = -1;  // the number of the last encounter that was noticed
};

// Gives the player the reward of an encounter that isn't shown in the arena, because the game was closed meanwhile, or
// because the arena could not be loaded. If the server gives no result, calls the encounter off, so that the player can
// roll again.
class ApplyOldPvpResultsController : public IStateTickable<PathState> {
 public:
  ApplyOldPvpResultsController(Shared::IUser& user, PvpStartController& start, PvpConnectionController& connection)
      : _user(user),
        _start(start),
        _connection(connection),
        _takeReward(user.Metadata().Actions.Get("pvp")),
        _callOff(user.Metadata().Actions.Get("call_off_pvp")) {}

  void StateTick() override {
    const bool willArenaShowIt = _start.HasEncounter();
    if (willArenaShowIt) return;
    if (PvpExtensions::HasUnusedPvpResult(_user)) _takeReward.Make(_user);
    if (_connection.IsEncounterLost()) _callOff.Make(_user);
  }

 private:
  Shared::IUser& _user;
  PvpStartController& _start;
  PvpConnectionController& _connection;
  const Shared::ActionDescription &_takeReward, &_callOff;
};

// Shows the health of the other player's character in the arena, and the result of the encounter as soon as the server
// has sent it.
class PvpCombatController : public IStateActivatable<PvpState>, public IStateTickable<PvpState> {
 public:
  PvpCombatController(Shared::IUser& user, PvpSceneProvider& arena, PvpEndScenarioGenerator& end,
                      PvpCombatScreenUIPresenter& screen, PvpConnectionController& connection)
      : _user(user),
        _arena(arena),
        _end(end),
        _screen(screen),
        _connection(connection),
        _takeReward(user.Metadata().Actions.Get("pvp")) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    const bool hasScreen = co_await _screen.CreateInstanceIfRequiredAsync();
    if (token.IsCancelled()) co_return;
    // PvpScopeLoader has waited until the server had named the opponent. But if the encounter has ended since then, the
    // result names them again, and may come later.
    while (!PvpExtensions::GetEnemyPvpUserInfo(_user)) co_await Engine::NextFrame(token);
    const Shared::PvpUserInfo& enemy = *PvpExtensions::GetEnemyPvpUserInfo(_user);
    if (hasScreen) _screen.Init();

    // The bar isn't a part of the screen's template. So it is there even if the template couldn't be loaded.
    UserCharacterMono& other = *_arena.Root()->CharacterOther;
    _screen.CreatePvpHealthBar(other, enemy.UserInfo.Name.Value().value_or(""), enemy.GetStat("power"));
  }

  void StateDeactivate() override { _screen.HideView(false); }

  // When the server has sent the result of the encounter, takes the reward and shows how the encounter ends.
  void StateTick() override {
    if (!_isLeaving && _connection.IsEncounterLost()) _isLeaving = _end.TryLeave();
    if (_isLeaving) return;  // if the result comes now, the player gets the reward on the board
    if (!PvpExtensions::HasUnusedPvpResult(_user)) return;
    Shared::IMakeResult made = _takeReward.Make(_user);
    if (made.IsLeft()) return;  // the rules don't allow the reward yet, so try it again in the next frame

    const Shared::SharedAwardResult award = std::move(made.AsRight().AwardResult);
    // The pointer {award, result} points to the result, but keeps the whole award in memory.
    const auto* const result = Shared::TryGet<PvpEndScenarioGenerator::Result>(*award);
    if (result) _end.Play({award, result});
    _isLeaving = true;
  }

 private:
  Shared::IUser& _user;
  PvpSceneProvider& _arena;
  PvpEndScenarioGenerator& _end;
  PvpCombatScreenUIPresenter& _screen;
  PvpConnectionController& _connection;
  const Shared::ActionDescription& _takeReward;
  bool _isLeaving = false;
};

const Services<PvpStartController, ApplyOldPvpResultsController, PvpCombatController> services;

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Play/Bot/Referee.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <span>

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Text.h"
#include "LocalGame/GameConfiguration.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Bot/Sight.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"
#include "Zendrik.Scripts/Play/WhatHolds.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

constexpr double LongestStandstillSeconds = 180, LongestSecondsWithoutButton = 90, LongestSecondsWithoutRoll = 1800;
constexpr int LongestSecondsOfOddity = 6;
// For prizes to fly to the panel.
constexpr double SecondsToSettle = 6;

template <class... Values>
[[noreturn]] void Foul(fmt::format_string<Values...> text, Values&&... values) {
  throw Framework::Error(fmt::format(text, std::forward<Values>(values)...));
}

// Only messages move the server's clock, and each side brings what recovers up to date when it happens to read it.
Framework::IValue StateAt(std::int64_t time, const Shared::IUser& user) {
  // Nobody listens to the actions of this one.
  static const std::unique_ptr<Shared::Metadata> metadata = LocalGame::LoadConfiguration();
  Shared::UserClientData copy(*metadata);
  if (!copy.ReadValue(dynamic_cast<const Shared::UserClientData&>(user).WriteValue()))
    Foul("a state can't be read back");
  copy.ActivateAll();
  copy.Time().CurrentTime.SetValue(time);
  for (const auto& [description, counter] : copy.Counters()) {
    auto* const recovering = dynamic_cast<Shared::RecoveryCounterData*>(&counter);
    // When a full counter has last recovered is of no account: that is set anew as it falls.
    if (recovering && recovering->Amount() >= recovering->MaxRecoveryAmount()) recovering->Ts().SetValue(time);
    auto* const decaying = dynamic_cast<Shared::DecayCounterData*>(&counter);
    if (decaying && decaying->Amount() == 0) decaying->SetAmount(0);
  }
  Framework::IValue state = copy.WriteValue();
  copy.DeactivateAll();
  return state;
}

std::string Difference(const Framework::IValue& client, const Framework::IValue& server, const std::string& place) {
  if (client.ToString() == server.ToString()) return "";
  if (!client.IsDictionary() || !server.IsDictionary()) {
    return fmt::format("{} is {} in the client and {} on the server", place, client.ToString(), server.ToString());
  }
  // What has its default is left out, so either side may lack a key.
  for (const Framework::IValue* side : {&client, &server}) {
    for (const auto& [key, value] : side->AsMap()) {
      // When a side has noticed that a schedule has moved on.
      if (key.ToString().ends_with("schedule\"") && !value.IsDictionary()) continue;
      // The books on payments are the server's alone, and are never pushed.
      if (key.ToString() == "\"transactions\"") continue;
      const std::string inner = fmt::format("{}/{}", place, key.ToString());
      if (std::string found = Difference(client.TryGetNode(key), server.TryGetNode(key), inner); !found.empty())
        return found;
    }
  }
  return "";
}

}  // namespace

std::string DifferenceOfStates(const Shared::IUser& client, const Shared::IUser& server) {
  const std::int64_t now = std::max(client.Time().Now(), server.Time().Now());
  return Difference(StateAt(now, client), StateAt(now, server), "state");
}

Referee::Referee(BotMind& player) : _player(player), _game(player.Game) {}

Referee::~Referee() = default;

void Referee::BeforeRestart() {
  _grades = Grades();
  _player.Untold.clear();
  _frames = {};
}

void Referee::AfterLaunch() {
  if (Grades() < _grades) Foul("a restart has lost an upgrade");
  _lastRoll = _lastProgress = _lastButton = Engine::Time::UnscaledNow();
  _secondsOfOddity = 0;
  _frames = _game.Application->Frames().At(Engine::FramePoint::Cleanup).Listen(On<&Referee::NoteWhatIsTold>(this));
}

// Quick fingers close a screen between two looks.
void Referee::NoteWhatIsTold() {
  std::erase_if(_player.Untold, &Engine::Player::Shown);
}

void Referee::OnAction(std::string_view id) {
  _lastProgress = Engine::Time::UnscaledNow();
  if (id == "dice_roll") _lastRoll = _lastProgress;
}

void Referee::Watch(const Sight& sight) {
  const double now = Engine::Time::UnscaledNow();
  if (std::exchange(_state, &_game.Scope()) != _state) _lastProgress = now;
  // Looking for a button takes long, and matters only where nothing else goes on.
  if (now - _lastProgress < LongestSecondsWithoutButton / 2 || !sight.Buttons().empty()) _lastButton = now;
  if (now - _lastButton > LongestSecondsWithoutButton / 2)
    Foul("nothing happens, and there is nothing to press; {}", WhatHolds());
  if (now - _lastProgress > LongestStandstillSeconds)
    Foul("nothing has happened for {} seconds; {}", LongestStandstillSeconds, WhatHolds());
  // Some actions are made by the clock.
  if (now - _lastRoll > LongestSecondsWithoutRoll)
    Foul("there has been no roll for {} seconds; {}", LongestSecondsWithoutRoll, WhatHolds());

  // To look for covered buttons takes long, and they come with a screen.
  const std::vector<const Engine::Object*> hud = std::exchange(_hud, sight.HudScreens());
  std::string oddity = sight.VainHand();
  if (oddity.empty() && (IsPuzzled() || hud != _hud)) oddity = sight.CoveredButton();
  _secondsOfOddity = oddity.empty() ? 0 : _secondsOfOddity + 1;
  if (_secondsOfOddity > LongestSecondsOfOddity) Foul("for {} seconds, {}", LongestSecondsOfOddity, oddity);
}

int Referee::Grades() const {
  const Shared::IUser& user = _game.User();
  int grades = 0;
  for (const auto& building : user.Metadata().Buildings) grades += user.GetBuilding(building.Id()).GradeIndex.Value();
  for (const auto& item : user.Metadata().Equipment) grades += user.GetEquipment(item.Id()).GradeIndex.Value();
  return grades;
}

bool Referee::IsAtRest() const {
  const auto* const dice = _game.Scope().TryResolve<IDiceRollProvider>();
  const PopupManager& popups = _game.Get<PopupManager>();
  const FlaggedButton* const button = dice ? _game.Get<BottomPanelUIPresenter>().UIGoButton() : nullptr;
  return button && button->IsActiveInScene() && Engine::Player::PlaceToPress(button->Owner()) && !dice->IsExecuting() &&
         !_game.Get<ClientData>().IsAutoDiceRoll.Value() && !_game.Get<ScenariosService>().NeedWait() &&
         !_game.Get<ChangePathModel>().IsBoardStale && !popups.IsExecutingPopups() && !popups.HasAwaitingPopups() &&
         _game.User().Metadata().Actions.Get("dice_roll").Requirement->IsMet(_game.User());
}

std::string Referee::WhatIsShownWrongly() const {
  Shared::IUser& user = _game.User();
  const auto counter = [&](std::string_view id) {
    return NumberFormatter::AsLargeReward(user.GetCounter(id).Amount());
  };
  const std::pair<std::string_view, std::string> labels[] = {
      {"TopPanel/Supply", counter("supply")},
      {"EnergyPanel/Energy", counter("energy") + "/" + counter("energy_max")},
      {"TopPanel/Mine", counter("mine") + "/" + counter("mine_max")},
      {"TopPanel/Power", NumberFormatter::AsLargeReward(user.GetStat("power").GetAmount())},
      {"DiceButton/Title", Translate("hud_roll")},
      {"Bet", "×" + counter("rate")},
  };
  const Sight sight;
  // The tutorial brings the bet with its fourth step.
  const bool hasBet = IsTutorialComplete(user) || user.GetStoryLineStep("tutor_step_4").Value();
  for (const auto& [name, words] : std::span(labels).first(std::size(labels) - !hasBet)) {
    const Engine::Object* const label = sight.Find(name);
    const std::string shown = label ? sight.WordsOn(name) : "nothing";
    if (shown != words) return fmt::format("\"{}\" shows {} in place of {}", name, shown, words);
    if (label->Find<Engine::Text>()->Overflows()) return fmt::format("\"{}\" has no room for {}", name, shown);
  }
  if (!_player.Untold.empty()) return fmt::format("the player has not been shown \"{}\"", *_player.Untold.begin());
  for (const char* name : {"PathProgress", "MapButton"}) {
    if (!sight.Find(name)) return fmt::format("\"{}\" has not come back", name);
  }

  const PathSceneRoot* const board = _game.Get<PathSceneProvider>().Root();
  const Vector3 tile = _game.Get<PathViewManager>().GetCurrentTileView()->Position();
  if (Distance(board->Character->GetPosition(), tile) > 0.01f) return "the character is not on their tile";
  for (const EnemyCommonMono* enemy : board->Owner().FindAllInChildren<EnemyCommonMono>()) {
    // The fallen lie there for as long as their tile does.
    if (enemy->EnemyAnimator->IsEnabled()) return "a living enemy is left on the board";
  }
  if (_game.Get<ClientData>().IsInCombat.Value() || board->IsStepPlaying.Value())
    return "the board takes a step or a fight to be under way";
  if (Engine::Time::Scale() != 1) return fmt::format("time passes at {}", Engine::Time::Scale());
  return "";
}

bool Referee::CheckWhatIsShown() {
  for (const double end = Engine::Time::UnscaledNow() + SecondsToSettle; IsAtRest(); _game.Player.FramesFor(0.2)) {
    const std::string fault = WhatIsShownWrongly();
    if (fault.empty()) {
      _player.Met.Add("HudCompared");
      return true;
    }
    if (Engine::Time::UnscaledNow() > end) Foul("{}", fault);
  }
  return false;
}

void Referee::CheckServer() {
  // A push may be on its way.
  for (const double end = Engine::Time::UnscaledNow() + SecondsToSettle;; _game.Player.FramesFor(0.5)) {
    _game.WaitForServer();
    const std::string difference = DifferenceOfStates(_game.User(), _game.ServerUser());
    if (difference.empty()) return _player.Met.Add("ServerCompared");
    if (Engine::Time::UnscaledNow() > end) Foul("{}", difference);
  }
}

}  // namespace Zendrik::Game

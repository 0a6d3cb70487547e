#include "Zendrik.Scripts/Play/Bot/Referee.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"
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
#include "Zendrik.Scripts/Play/Bot/BotSight.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"
#include "Zendrik.Scripts/Play/WhatHolds.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// The game has a fault if it exceeds one of these.
constexpr double LongestStandstillSeconds = 180, LongestSecondsWithoutButton = 45, LongestSecondsWithoutRoll = 1800;
constexpr int LongestSecondsOfOddity = 6;
constexpr double SecondsToSettle = 6;

template <class... Values>
[[noreturn]] void ThrowFault(fmt::format_string<Values...> text, Values&&... values) {
  throw Framework::Error(fmt::format(text, std::forward<Values>(values)...));
}

// While a counter such as energy is full, its stored time means nothing, and may differ between client and server.
void ReplaceUselessTime(Shared::ICounterData& counter, std::int64_t now) {
  // Some counters increase with time until they are full, such as energy.
  auto* const recovering = dynamic_cast<Shared::RecoveryCounterData*>(&counter);
  const bool isFull = recovering && recovering->Amount() >= recovering->MaxRecoveryAmount();
  if (isFull) recovering->Ts().SetValue(now);

  // Other counters decrease with time until they are 0.
  auto* const decaying = dynamic_cast<Shared::DecayCounterData*>(&counter);
  const bool isEmpty = decaying && decaying->Amount() == 0;
  if (isEmpty) decaying->SetAmount(0);  // the amount stays 0, but the counter stores the present time
}

std::unique_ptr<Shared::Metadata> CopyOf(const Shared::Metadata& configuration) {
  Framework::BinaryWriteStream output;
  Shared::Serialization::Serialize(output, configuration);
  const Framework::Bytes bytes = output.ToArray();
  Framework::BinaryReadStream input(bytes);
  auto copy = std::make_unique<Shared::Metadata>(configuration.Version);
  if (!Shared::Serialization::TryDeserialize(input, *copy)) ThrowFault("a configuration can't be read back");
  return copy;
}

// The clocks of client and server differ, so their states can only be compared for the same time.
Framework::IValue StateAt(std::int64_t time, const Shared::IUser& user) {
  // The copy gets a configuration of its own, because the game listens to the actions in its configuration. It would
  // take what happens in the copy for something that the player does.
  static std::unique_ptr<Shared::Metadata> metadata;
  const bool isOther = !metadata || metadata->Version != user.Metadata().Version;
  if (isOther) metadata = CopyOf(user.Metadata());
  Shared::UserClientData copy(*metadata);
  if (!copy.ReadValue(dynamic_cast<const Shared::UserClientData&>(user).WriteValue()))
    ThrowFault("a state can't be read back");

  // After ActivateAll, the copy's events and quests follow the time too.
  copy.ActivateAll();
  copy.Time().CurrentTime.SetValue(time);

  // While a counter such as energy is full, the time that it stores means nothing, and may differ.
  for (const auto& [description, counter] : copy.Counters()) ReplaceUselessTime(counter, time);
  Framework::IValue state = copy.WriteValue();
  copy.DeactivateAll();
  return state;
}

// Returns whether client and server may have different values for this key of the player's state. `key` comes from
// ToString, which puts texts in quotation marks.
bool MayDiffer(const std::string& key, const Framework::IValue& value) {
  // Only the server keeps the records of payments.
  if (key == "\"transactions\"") return true;

  // Client and server notice at different times that an event has begun or ended, and each stores its own time. If the
  // value of such a key is a dictionary, it is something else.
  const bool isTime = key.ends_with("schedule\"") && !value.IsDictionary();
  return isTime;
}

// `place` says which part of the states is compared, such as "state/counters".
std::string Difference(const Framework::IValue& client, const Framework::IValue& server, const std::string& place) {
  if (client.ToString() == server.ToString()) return "";
  if (!client.IsDictionary() || !server.IsDictionary()) {
    return fmt::format("{} is {} in the client and {} on the server", place, client.ToString(), server.ToString());
  }

  // Go through the keys of both sides, because either may lack some: a value isn't stored while it has its default.
  for (const Framework::IValue* side : {&client, &server}) {
    for (const auto& [key, value] : side->AsMap()) {
      const std::string name = key.ToString();
      if (MayDiffer(name, value)) continue;
      std::string found = Difference(client.TryGetNode(key), server.TryGetNode(key), fmt::format("{}/{}", place, name));
      if (!found.empty()) return found;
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
  _player.MustBeShown.clear();  // what the game hasn't shown yet may be lost with the restart
  _frames = {};
}

void Referee::AfterLaunch() {
  if (Grades() < _grades) ThrowFault("a restart has lost an upgrade");
  _lastRoll = _lastProgress = _lastButton = Engine::Time::UnscaledNow();
  _secondsOfOddity = 0;
  _frames = _game.Application->Frames().At(Engine::FramePoint::Cleanup).Listen(On<&Referee::ForgetWhatWasShown>(this));
}

// Called in each frame, because the bot may close a screen between two calls of Watch.
void Referee::ForgetWhatWasShown() {
  std::erase_if(_player.MustBeShown, &Engine::Player::Shown);
}

void Referee::AfterGameAction(std::string_view id) {
  _lastProgress = Engine::Time::UnscaledNow();
  if (id == "dice_roll") _lastRoll = _lastProgress;
}

void Referee::Watch(const BotSight& sight) {
  CheckProgress(sight);
  CheckLooks(sight);
}

void Referee::CheckProgress(const BotSight& sight) {
  // Another scope means another state of the game, such as the board: something has happened.
  const double now = Engine::Time::UnscaledNow();
  const void* const state = &_game.Scope();
  if (state != _state) _lastProgress = now;
  _state = state;

  CheckButtons(sight);
  if (now - _lastProgress > LongestStandstillSeconds)
    ThrowFault("nothing has happened for {} seconds; {}", LongestStandstillSeconds, WhatHolds());

  // There may be actions although the player is stuck, because the game makes some by itself.
  if (now - _lastRoll > LongestSecondsWithoutRoll)
    ThrowFault("there has been no roll for {} seconds; {}", LongestSecondsWithoutRoll, WhatHolds());
}

void Referee::CheckButtons(const BotSight& sight) {
  // Looking for buttons takes long, so only do it if nothing has happened in the game for a while.
  constexpr double secondsBeforeLooking = 45;
  const double now = Engine::Time::UnscaledNow();
  const bool hasProgress = now - _lastProgress < secondsBeforeLooking;
  if (hasProgress || !sight.Buttons().empty()) {
    _lastButton = now;
    return;
  }

  const double secondsWithoutButton = now - _lastButton;
  if (secondsWithoutButton > LongestSecondsWithoutButton)
    ThrowFault("nothing happens, and there is nothing to press; {}", WhatHolds());
}

void Referee::CheckLooks(const BotSight& sight) {
  const std::vector<const Engine::Object*> screens = sight.HudScreens();
  const bool haveScreensChanged = screens != _hud;  // since the last call
  _hud = screens;

  // Looking for covered buttons takes long, and a button can only become covered when a screen opens.
  const bool wasWrong = _secondsOfOddity > 0;
  std::string oddity = sight.MisplacedHand();  // the tutorial's hand must point at something to press
  if (oddity.empty() && (wasWrong || haveScreensChanged)) oddity = sight.CoveredButton();

  // While something is wrong, the bot does nothing but call this function once a second.
  _secondsOfOddity = oddity.empty() ? 0 : _secondsOfOddity + 1;
  if (_secondsOfOddity > LongestSecondsOfOddity) ThrowFault("for {} seconds, {}", LongestSecondsOfOddity, oddity);
}

// This number must not get smaller by a restart of the game.
int Referee::Grades() const {
  const Shared::IUser& user = _game.User();
  int grades = 0;
  for (const auto& building : user.Metadata().Buildings) grades += user.GetBuilding(building.Id()).GradeIndex.Value();
  for (const auto& item : user.Metadata().Equipment) grades += user.GetEquipment(item.Id()).GradeIndex.Value();
  return grades;
}

bool Referee::CanPressRoll() const {
  const FlaggedButton* const button = _game.Get<BottomPanelUIPresenter>().UIGoButton();
  return button && button->IsActiveInScene() && Engine::Player::PlaceToPress(button->Owner()).has_value();
}

bool Referee::IsAtRest() const {
  const auto* const dice = _game.Scope().TryResolve<IDiceRollProvider>();
  const bool isOnBoard = dice != nullptr;  // this service only exists on the board
  if (!isOnBoard || !CanPressRoll()) return false;

  const bool isRolling = dice->IsExecuting() || _game.Get<ClientData>().IsAutoDiceRoll.Value();
  const bool isAnythingShown = _game.Get<ScenariosService>().NeedWait();  // such as a walk or a fight
  if (isRolling || isAnythingShown) return false;
  if (_game.Get<ChangePathModel>().IsBoardStale) return false;  // the board is about to be built again
  const PopupManager& popups = _game.Get<PopupManager>();
  if (popups.IsExecutingPopups() || popups.HasAwaitingPopups()) return false;

  return _game.User().Metadata().Actions.Get("dice_roll").Requirement->IsMet(_game.User());
}

std::string Referee::WhatIsShownWrongly() const {
  const BotSight sight;  // what is on the screen now, except for the board's landscape
  std::string fault = WrongLabel(sight);
  if (fault.empty()) fault = MissingScreen(sight);
  if (fault.empty()) fault = FaultOnBoard();  // looks at the landscape's objects themselves
  return fault;
}

// Returns an empty text if all texts at the edges of the screen are right.
std::string Referee::WrongLabel(const BotSight& sight) const {
  Shared::IUser& user = _game.User();
  const auto counter = [&](std::string_view id) {
    return NumberFormatter::AsLargeReward(user.GetCounter(id).Amount());
  };
  std::vector<std::pair<std::string_view, std::string>> labels{
      {"TopPanel/Supply", counter("supply")},
      {"EnergyPanel/Energy", counter("energy") + "/" + counter("energy_max")},
      {"TopPanel/Mine", counter("mine") + "/" + counter("mine_max")},
      {"TopPanel/Power", NumberFormatter::AsLargeReward(user.GetStat("power").GetAmount())},
      {"DiceButton/Title", Translate("hud_roll")},
  };

  // The bet appears with the fourth step of the tutorial.
  const bool hasBet = IsTutorialComplete(user) || user.GetStoryLineStep("tutor_step_4").Value();
  if (hasBet) labels.emplace_back("Bet", "×" + counter("rate"));
  for (const auto& [name, expected] : labels) {
    const Engine::Object* const label = sight.Find(name);
    const std::string shown = label ? sight.WordsOn(name) : "nothing";
    if (shown != expected) return fmt::format("\"{}\" shows {} in place of {}", name, shown, expected);
    if (label->Find<Engine::Text>()->Overflows()) return fmt::format("\"{}\" has no room for {}", name, shown);
  }
  return "";
}

// Called while the board is at rest. PathProgress and MapButton disappear during a roll, but must be back by now.
std::string Referee::MissingScreen(const BotSight& sight) const {
  if (!_player.MustBeShown.empty())
    return fmt::format("the player has not been shown \"{}\"", *_player.MustBeShown.begin());
  for (const char* name : {"PathProgress", "MapButton"}) {
    if (!sight.Find(name)) return fmt::format("\"{}\" has not come back", name);
  }
  return "";
}

std::string Referee::FaultOnBoard() const {
  const PathSceneRoot* const board = _game.Get<PathSceneProvider>().Root();
  const Vector3 tile = _game.Get<PathViewManager>().GetCurrentTileView()->Position();
  if (Distance(board->Character->GetPosition(), tile) > 0.01f) return "the character is not on their tile";
  for (const EnemyCommonMono* enemy : board->Owner().FindAllInChildren<EnemyCommonMono>()) {
    // Dead enemies stay on their tile, but are no longer animated. So an enemy that is animated is alive.
    if (enemy->EnemyAnimator->IsEnabled()) return "a living enemy is left on the board";
  }
  if (_game.Get<ClientData>().IsInCombat.Value() || board->IsStepPlaying.Value())
    return "the board still counts a step or a fight as under way";
  // The game slows time down during the player's first fight. Afterwards, time must pass at the normal speed again.
  if (Engine::Time::Scale() != 1) return fmt::format("time passes at {}", Engine::Time::Scale());
  return "";
}

bool Referee::CheckWhatIsShown() {
  // Something may be wrong for a moment, as while a prize flies to its counter. It is a fault only if it stays.
  const double end = Engine::Time::UnscaledNow() + SecondsToSettle;
  while (IsAtRest()) {
    const std::string fault = WhatIsShownWrongly();
    if (fault.empty()) {
      _player.EventCounts.Add("HudCompared");  // shows at the end that this check was really made
      return true;
    }
    if (Engine::Time::UnscaledNow() > end) ThrowFault("{}", fault);
    _game.Player.FramesFor(0.2);
  }
  return false;
}

void Referee::CheckServer() {
  // The states may differ for a moment, because the server has changed something and the client doesn't know it yet.
  const double end = Engine::Time::UnscaledNow() + SecondsToSettle;
  while (true) {
    _game.WaitForServer();
    const std::string difference = DifferenceOfStates(_game.User(), _game.ServerUser());
    if (difference.empty()) break;
    if (Engine::Time::UnscaledNow() > end) ThrowFault("{}", difference);
    _game.Player.FramesFor(0.5);
  }
  _player.EventCounts.Add("ServerCompared");  // shows at the end that this check was really made
}

}  // namespace Zendrik::Game

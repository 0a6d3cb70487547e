#include "Zendrik.Scripts/Play/Bot/Referee.h"

#include <fmt/format.h>

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/Rolls/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Play/Bot/Sight.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

constexpr double LongestRollSeconds = 180;
// For prizes to fly to the panel.
constexpr double SecondsToSettle = 6;

template <class... Values>
[[noreturn]] void Foul(fmt::format_string<Values...> text, Values&&... values) {
  throw Framework::Error(fmt::format(text, std::forward<Values>(values)...));
}

// Each side brings energy up to date when it happens to read it, and only messages move the server's clock.
Framework::IValue StateAt(std::int64_t time, const Shared::UserClientData& user) {
  Shared::UserClientData copy(user.Metadata());
  if (!copy.ReadValue(user.WriteValue())) Foul("a state can't be read back");
  copy.Time().CurrentTime.SetValue(time);
  // When a full counter has last recovered is of no account: that is set anew as it falls.
  auto& energy = dynamic_cast<Shared::RecoveryCounterData&>(copy.GetCounter("energy"));
  if (energy.Amount() >= energy.MaxRecoveryAmount()) energy.Ts().SetValue(time);
  return copy.WriteValue();
}

void CompareStates(const Framework::IValue& client, const Framework::IValue& server, const std::string& place) {
  if (client.ToString() == server.ToString()) return;
  if (!client.IsDictionary() || !server.IsDictionary()) {
    Foul("{} is {} in the client and {} on the server", place, client.ToString(), server.ToString());
  }
  // What has its default is left out, so either side may lack a key.
  for (const Framework::IValue* side : {&client, &server}) {
    for (const auto& [key, value] : side->AsMap()) {
      CompareStates(client.TryGetNode(key), server.TryGetNode(key), fmt::format("{}/{}", place, key.ToString()));
    }
  }
}

std::string WithoutMarks(std::string text) {
  for (std::size_t mark; (mark = text.find('<')) != text.npos;) text.erase(mark, text.find('>', mark) - mark + 1);
  return text;
}

// How the card would end if it were paid now. "No" is the answer until another is given.
Happening EndOf(const Shared::ChanceCardData& card) {
  if (const auto* choice = dynamic_cast<const Shared::ChoiceChanceCardData*>(&card)) {
    return choice->SelectedOption.Value() == 1 ? Happening::CardYes : Happening::CardNo;
  }
  if (const auto* cumulative = dynamic_cast<const Shared::CumulativeChoiceChanceCardData*>(&card)) {
    return cumulative->GetChoicesMadeAmount() > 0 ? Happening::CardStopped : Happening::CardLost;
  }
  return Happening::AutomaticCard;
}

}  // namespace

Referee::Referee(SteppedGame& game, Experience& met) : _game(game), _met(met) {
  Attach();
}

void Referee::Attach() {
  for (const Shared::ActionDescription& action : _game.User().Metadata().Actions) {
    _actions.push_back(action.OnMade.Listen(Framework::On<&Referee::OnAction>(this)));
  }
  _lastRollTime = Engine::Time::UnscaledNow();
  const Shared::ChanceCardData* const card = _game.User().TryGetActiveChance();
  _unpaidCards = card ? 1 : 0;
  if (card) _endOfCard = EndOf(*card);
}

void Referee::OnAction(const Shared::ActionDescription& action, Shared::IUser& user) {
  const std::string_view id = action.Id();
  if (id == "dice_roll") {
    if (_unpaidCards != 0) Engine::Log::Error(fmt::format("{} cards are unpaid at a roll", _unpaidCards));
    _lastRollTime = Engine::Time::UnscaledNow();
    _met.Add(Happening::Roll);
    if (user.GetCounter("roll_rate").Amount() > 1) _met.Add(Happening::RaisedBet);
    if (_game.Get<ClientData>().IsAutoDiceRoll.Value()) _met.Add(Happening::AutoRoll);
  }
  if (id == "path_decision_left") _met.Add(Happening::LeftWay);
  if (id == "path_decision_right") _met.Add(Happening::RightWay);
  for (const Shared::BossDescription& boss : user.Metadata().Bosses) {
    if (id == boss.GrabAction) _met.Add(Happening::Boss);
  }
  for (const Shared::PathDescription& path : user.Metadata().Paths) {
    if (id == path.StartAction) _met.Add(Happening::NewLocation);
  }
  OnCardAction(action, user);
}

void Referee::OnCardAction(const Shared::ActionDescription& action, Shared::IUser& user) {
  for (const Shared::ChanceCardDescription& card : user.Metadata().ChanceCards) {
    if (action.Id() != card.GrabAction) continue;
    --_unpaidCards;
    _met.Add(_endOfCard);
    break;
  }
  if (const Shared::ChanceCardData* const open = user.TryGetActiveChance()) {
    if (action.Id() == "make_step") ++_unpaidCards;
    _endOfCard = EndOf(*open);
  }
}

void Referee::Watch() {
  if (Engine::Time::UnscaledNow() - _lastRollTime > LongestRollSeconds) {
    Foul("there has been no roll for {} seconds", LongestRollSeconds);
  }
  if (PathSceneRoot* const board = _game.Get<PathSceneProvider>().Root(); board && board != _board.Get()) {
    _board = *board;
    _revivals = board->Character->Revived.Listen(Framework::On<&Referee::OnRevived>(this));
  }
  if (!std::exchange(_wasInFight, IsInFight()) && _wasInFight) _met.Add(Happening::Fight);
}

void Referee::Restart(std::chrono::milliseconds away) {
  const auto dice = [this] { return _game.User().GetRandom("dice_roll").Seed(); };
  // One that asks nothing is paid as soon as it comes up.
  const auto question = [this] {
    const Shared::ChanceCardData* const card = _game.User().TryGetActiveChance();
    return card && EndOf(*card) != Happening::AutomaticCard ? std::string(card->Description.Id()) : "";
  };
  const auto diceBefore = dice();
  const std::string questionBefore = question();

  _actions.clear();
  _revivals = {};
  _board = {};
  _game.Quit();
  _game.Play.Pass(away);
  _game.Start();
  Attach();

  if (dice() != diceBefore) Foul("a restart has lost or repeated a roll");
  if (!questionBefore.empty() && question() != questionBefore) Foul("a restart has lost \"{}\"", questionBefore);
}

bool Referee::IsInFight() const {
  return _game.Get<ClientData>().IsInCombat.Value();
}

bool Referee::IsWalking() const {
  return _board && _board->Character->IsMoving;
}

bool Referee::IsAtRest() const {
  const auto* const dice = _game.Scope().TryResolve<IDiceRollProvider>();
  const PopupManager& popups = _game.Get<PopupManager>();
  return _board && dice && !dice->IsExecuting() && !_game.Get<ClientData>().IsAutoDiceRoll.Value() &&
         !_game.Get<ScenariosService>().NeedWait() && !_game.Get<ChangePathModel>().IsBoardStale &&
         !popups.IsExecutingPopups() && !popups.HasAwaitingPopups() &&
         _game.User().Metadata().Actions.Get("dice_roll").Requirement->IsMet(_game.User());
}

std::string Referee::WhatIsShownWrongly() const {
  Shared::IUser& user = _game.User();
  const auto counter = [&](std::string_view id) {
    return NumberFormatter::AsLargeReward(user.GetCounter(id).Amount());
  };
  const std::pair<std::string_view, std::string> labels[] = {
      {"Supply", counter("supply")},
      {"Energy", counter("energy") + "/" + counter("energy_max")},
      {"Mine", counter("mine") + "/" + counter("mine_max")},
      {"Power", NumberFormatter::AsLargeReward(user.GetStat("power").GetAmount())},
      {"Bet", "×" + counter("rate")},
      {"Title", "ROLL"},
  };
  const Sight sight;
  for (const auto& [name, words] : labels) {
    const Engine::Object* const label = sight.Find(name, name == "Title" ? "DiceButton" : "");
    const std::string shown = label ? WithoutMarks(label->Find<Engine::Text>()->Value()) : "nothing";
    if (shown != words) return fmt::format("\"{}\" shows {} in place of {}", name, shown, words);
    if (label->Find<Engine::Text>()->Overflows()) return fmt::format("\"{}\" has no room for {}", name, shown);
  }
  for (const char* name : {"PathProgress", "MapButton"}) {
    if (!sight.Find(name)) return fmt::format("\"{}\" has not come back", name);
  }

  const Vector3 tile = _game.Get<PathViewManager>().GetCurrentTileView()->Position();
  if (Distance(_board->Character->GetPosition(), tile) > 0.01f) return "the character is not on their tile";
  for (const EnemyCommonMono* enemy : _board->Owner().FindAllInChildren<EnemyCommonMono>()) {
    // The fallen lie there for as long as their tile does.
    if (enemy->EnemyAnimator->IsEnabled()) return "a living enemy is left on the board";
  }
  if (IsInFight() || _board->IsStepPlaying.Value()) return "the board takes a step or a fight to be under way";
  if (Engine::Time::Scale() != 1) return fmt::format("time passes at {}", Engine::Time::Scale());
  return "";
}

void Referee::CheckWhatIsShown() {
  for (const double end = Engine::Time::UnscaledNow() + SecondsToSettle; IsAtRest(); _game.Player.Frames(6)) {
    const std::string fault = WhatIsShownWrongly();
    if (fault.empty()) return _met.Add(Happening::HudCompared);
    if (Engine::Time::UnscaledNow() > end) Foul("{}", fault);
  }
}

void Referee::CheckServer() {
  _game.WaitForServer();
  const std::int64_t now = std::max(_game.User().Time().Now(), _game.ServerUser().Time().Now());
  CompareStates(StateAt(now, _game.User()), StateAt(now, _game.ServerUser()), "state");
  _met.Add(Happening::ServerCompared);
}

}  // namespace Zendrik::Game

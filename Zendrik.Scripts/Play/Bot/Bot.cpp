#include "Zendrik.Scripts/Play/Bot/Bot.h"

#include <fmt/format.h>

#include "Engine/Application/Screen.h"
#include "Engine/Frames/Time.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Board/Rolls/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollButton.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollUIPresenter.h"
#include "Zendrik.Scripts/Play/Bot/Sight.h"

namespace Zendrik::Game {
namespace {

constexpr double LongPressSeconds = 0.5;

bool DiceButtonSays(const Sight& sight, std::string_view words) {
  const Engine::Object* const title = sight.Find("Title", "DiceButton");
  return title && title->Find<Engine::Text>()->Value() == words;
}

}  // namespace

Bot::Bot(SteppedGame& game, BotOptions options) : _game(game), _options(options), _random(options.Seed) {
  game.Start();
  _referee.emplace(game, _met);
}

void Bot::Play(int rolls) {
  PlayUntil([this, end = _met[Happening::Roll] + rolls] { return _met[Happening::Roll] >= end; });
}

void Bot::PlayUntil(const std::function<bool()>& hasEnough) {
  try {
    for (_isLeaving = hasEnough(); !_isLeaving || !_referee->IsAtRest(); _isLeaving = _isLeaving || hasEnough())
      TakeTurn();
    _referee->CheckWhatIsShown();
    _referee->CheckServer();
  } catch (const std::exception& error) {
    throw Framework::Error(fmt::format("{}\nSeed {}, roll {}: {}", _game.Application ? Engine::Player::Tree() : "",
                                       _options.Seed, _met[Happening::Roll], error.what()));
  }
}

double Bot::SecondsPlayed() const {
  return _secondsOfEarlierRuns + Engine::Time::UnscaledNow();
}

void Bot::TakeTurn() {
  _referee->Watch();
  // Whoever answers true may have played frames, which ends the sight.
  const Sight sight;
  if (!TryRestart(sight) && !TryMischief(sight) && !AnswerScreen(sight)) {
    _referee->IsAtRest() ? StartRoll(sight) : WatchRoll(sight);
  }
  Wait(Between(0, 0.5));
}

// A skip, a tap or a restart could hide a hang by ending it.
bool Bot::IsPatient() const {
  return _isLeaving || _met[Happening::Roll] % 3 == 2;
}

bool Bot::TryRestart(const Sight& sight) {
  // One at most for a roll: the next roll has to come without.
  if (!_options.Restarts || IsPatient() || _rollOfLastRestart == _met[Happening::Roll]) return false;
  const auto [moment, rarity] = sight.Find("ChanceDialog") ? std::pair(Happening::RestartOnCard, 50)
                                : sight.Find("ForkScreen") ? std::pair(Happening::RestartAtFork, 20)
                                : _referee->IsInFight()    ? std::pair(Happening::RestartInFight, 250)
                                : _referee->IsWalking()    ? std::pair(Happening::RestartInWalk, 400)
                                                           : std::pair(Happening::RestartAnywhere, 600);
  if (!Fancies(moment, rarity)) return false;
  _rollOfLastRestart = _met[Happening::Roll];
  _secondsOfEarlierRuns = SecondsPlayed();
  _referee->Restart(std::chrono::seconds(_random() % 600));
  _met.Add(moment);
  return true;
}

bool Bot::TryMischief(const Sight& sight) {
  if (IsPatient()) return false;
  if (Fancies(Happening::BackKey, 40)) {
    _game.Player.Back();
    _met.Add(Happening::BackKey);
    return true;
  }
  const bool isOnCard = sight.Find("ChanceDialog");
  const Happening tapping = isOnCard ? Happening::WildTappingOnCard : Happening::WildTapping;
  if (!Fancies(tapping, isOnCard ? 25 : 150)) return false;
  // Most buttons lie near the middle line.
  const double reach = OneIn(3) ? 0.5 : 0.25;
  for (int taps = 10 + _random() % 30; taps > 0; --taps) {
    const Vector2 screen = Engine::Screen::Extent();
    const double x = Between(0.5 - reach, 0.5 + reach), y = Between(0, 1);
    _game.Player.ClickAt({static_cast<float>(x * screen.X), static_cast<float>(y * screen.Y)});
  }
  _met.Add(tapping);
  return true;
}

bool Bot::AnswerScreen(const Sight& sight) {
  if (sight.Find("PathLoadingScreen")) {
    // Nothing to press.
  } else if (const Engine::Object* collect = sight.Find("Collect")) {
    Press(collect);
  } else if (sight.Find("ChanceDialog")) {
    AnswerCard(sight);
  } else if (sight.Find("NewLocationPopup")) {
    Press(sight.Find(Fancies(Happening::NewLocation, 2) ? "Go" : "Stay", "NewLocationPopup"));
  } else if (sight.Find("ForkScreen")) {
    Press(sight.Find(Prefers(Happening::LeftWay, Happening::RightWay) ? "LeftWay" : "RightWay"));
  } else if (const Engine::Object* next = sight.Find("ContinueButton")) {
    if (OneIn(4)) Press(next);
  } else {
    return false;
  }
  return true;
}

void Bot::AnswerCard(const Sight& sight) {
  if (sight.Find("TapToClose")) {
    // Left alone, it closes by itself.
    if (OneIn(5)) Press(sight.Find("TapToClose"));
  } else if (sight.Find("YesButton")) {
    Press(sight.Find(Prefers(Happening::CardYes, Happening::CardNo) ? "YesButton" : "NoButton"));
  } else if (sight.Find("LeaveButton") && sight.Find("Won") && Prefers(Happening::CardStopped, Happening::CardLost)) {
    Press(sight.Find("LeaveButton"));
  } else {
    Press(sight.Find(fmt::format("Card{}", _random() % 4), "ChanceDialog"));
  }
}

void Bot::WatchRoll(const Sight& sight) {
  if (DiceButtonSays(sight, "AUTO")) {
    if (_isLeaving || (!IsPatient() && OneIn(40))) Press(sight.Find("DiceButton"));
  } else if (!IsPatient() && DiceButtonSays(sight, "SKIP") && Fancies(Happening::Skip, 15) &&
             Press(sight.Find("DiceButton"))) {
    const DiceRollButton& button = *_game.Get<DiceRollUIPresenter>().DiceRollButton();
    if (button.State() == RollButtonState::SpeedUp) _met.Add(Happening::Skip);
  }
}

void Bot::StartRoll(const Sight& sight) {
  if (_isLeaving) return;
  const std::int64_t bet = _game.User().GetCounter("rate").Amount();
  if (OneIn(5)) {
    _referee->CheckWhatIsShown();
    if (OneIn(3)) _referee->CheckServer();
  } else if (!_game.Get<IDiceRollProvider>().IsCanMakeRoll()) {
    // The button must come back from a roll that is refused.
    Press(sight.Find("DiceButton"), OneIn(2) ? LongPressSeconds : 0);
    WaitForEnergy();
  } else if (OneIn(8) || (_met[Happening::OutOfEnergy] == 0 && bet < 10 && OneIn(2))) {
    Press(sight.Find("BetButton"));
  } else if (sight.Find("NewLocationWidget") && Fancies(Happening::NewLocation, 10)) {
    Press(sight.Find("Open", "NewLocationWidget"));
  } else {
    Press(sight.Find("DiceButton"), Fancies(Happening::AutoRoll, 12) ? LongPressSeconds : 0);
  }
}

// As on a phone that sleeps with the game open.
void Bot::WaitForEnergy() {
  Wait(0.5);
  _referee->CheckWhatIsShown();
  _referee->CheckServer();
  _game.Play.Pass(std::chrono::minutes(10 + _random() % 180));
  _met.Add(Happening::OutOfEnergy);
}

bool Bot::Press(const Engine::Object* object, double seconds) {
  const std::optional<Vector2> place = object ? Engine::Player::PlaceToPress(*object) : std::nullopt;
  if (place) _game.Player.ClickAt(*place, FramesOf(seconds));
  return place.has_value();
}

void Bot::Wait(double seconds) {
  _game.Player.Frames(FramesOf(seconds));
}

int Bot::FramesOf(double seconds) const {
  return 1 + static_cast<int>(std::chrono::duration<double>(seconds) / _game.Player.FrameTime);
}

bool Bot::Prefers(Happening one, Happening other) {
  return _met[one] > 0 && _met[other] > 0 ? OneIn(2) : _met[one] == 0;
}

}  // namespace Zendrik::Game

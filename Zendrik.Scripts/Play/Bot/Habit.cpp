/*
 * Keeps the sorted list of habit kinds, and turns what a habit wants into input for the game's
 * player. A press by name picks an object with AnyPressable, checks that it can be pressed, and
 * ends in PressAt, which clicks or holds. The results tell the caller whether the bot has done
 * something, and thus whether its BotSight is out of date.
 */
#include "Zendrik.Scripts/Play/Bot/Habit.h"

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::Game {
namespace {

// The list is made when the first habit is added, which may be before main begins.
std::vector<const HabitKind*>& HabitKinds() {
  static std::vector<const HabitKind*> kinds;
  return kinds;
}

}  // namespace

HabitKind::HabitKind(HabitFacts facts, std::string_view name, Maker make)
    : HabitFacts(std::move(facts)), Name(name), Make(make) {
  // The list keeps only the address, so a kind must stay in place for as long as the list is used.
  HabitKinds().push_back(this);
  // Sorts after each addition, because the order in which static objects of different source files
  // are constructed isn't fixed. Rank decides first, so -10 comes before 0 and 100, and Name
  // breaks ties.
  std::ranges::sort(HabitKinds(), {}, [](const HabitKind* kind) { return std::pair(kind->Rank, kind->Name); });
}

const std::vector<const HabitKind*>& HabitKind::All() {
  return HabitKinds();
}

Shared::IUser& Habit::User() const {
  return Game().User();
}

std::int64_t Habit::Counter(std::string_view id) const {
  return User().GetCounter(id).Amount();
}

const Engine::Object* Habit::AnyPressable(const BotSight& sight, std::string_view name) {
  const std::vector<const Engine::Object*> all = sight.Pressable(name);
  // The check for an empty list must come first, since RandomBelow(0) would divide by zero.
  return all.empty() ? nullptr : all[RandomBelow(all.size())];
}

bool Habit::Press(const BotSight& sight, std::string_view name, double seconds) {
  return Press(AnyPressable(sight, name), seconds);
}

bool Habit::Press(const Engine::Object* object, double seconds) {
  return object && Engine::Player::PlaceToPress(*object) && PressAt(object, seconds);
}

bool Habit::PressAndCount(const BotSight& sight, std::string_view button, std::string_view event) {
  if (!Press(sight, button)) return false;
  CountEvent(event);
  return true;
}

// Returns false if the object is outside the screen.
bool Habit::PressAt(const Engine::Object* object, double seconds) {
  const std::optional<Engine::Vector2> place = object ? Engine::Player::PlaceOf(*object) : std::nullopt;
  if (!place) return false;

  // A short press sometimes begins and ends within one frame. The game must notice it too.
  const bool isWithinFrame = seconds == 0 && OneIn(2);
  if (isWithinFrame) {
    Game().Player.ClickAt(*place, /*framesHeld=*/0);
  } else {
    Game().Player.HoldAt(*place, seconds);
  }
  return true;
}

bool Habit::PressInMenu(const BotSight& sight, std::string_view entry) {
  if (!Press(sight, "OpenMenuButton")) return false;
  Wait(0.5);  // until the menu has opened
  // Needs a new BotSight, because the old one was made before the menu opened. The result is
  // ignored: the first press has already let time pass, so the turn is used up either way.
  Press(BotSight(), "MenuPanel/" + std::string(entry));
  return true;
}

bool Habit::Drag(const BotSight& sight, std::string_view name, Engine::Vector2 units) {
  const Engine::Object* const object = AnyPressable(sight, name);
  if (object) Game().Player.DragFrom(*Engine::Player::PlaceOf(*object), units);
  return object;
}

bool Habit::Type(const BotSight& sight, std::string_view name, std::string_view text) {
  if (!Press(sight, name)) return false;
  Game().Player.Type(text);
  Game().Player.Enter();
  return true;
}

bool Habit::Back() {
  Game().Player.Back();
  return true;
}

bool Habit::Wait(double seconds) {
  Game().Player.FramesFor(seconds);
  return true;
}

bool Habit::Prefers(std::string_view one, std::string_view other) {
  const bool hasDoneBoth = HowOften(one) > 0 && HowOften(other) > 0;
  // With counts of 0 and 0 or 0 and 2 this gives true, with 3 and 0 false, so whatever is still
  // missing gets done first.
  return hasDoneBoth ? OneIn(2) : HowOften(one) == 0;
}

}  // namespace Zendrik::Game

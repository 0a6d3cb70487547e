#pragma once

#include <memory>
#include <random>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Play/Bot/BotSight.h"
#include "Zendrik.Scripts/Play/Bot/Experience.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

// A Habit says how the bot plays one feature. All are in Habits/, and the bot finds them by itself:
//
//   class GiftHabit : public Habit {
//     using Habit::Habit;
//     bool ActOnBoard(const BotSight& sight) override {
//       return WantsToTry("Gift", /*oneIn=*/30) && Press(sight, "GiftButton");
//     }
//     bool ActOnScreen(const BotSight& sight) override {
//       return Press(sight, "GiftPopup/Claim") || Press(sight, "GiftPopup/Close");
//     }
//     Moment MomentToRestart(const BotSight& sight) override {
//       return sight.Find("GiftPopup") ? Moment{"RestartOnGift", 20} : Moment{};
//     }
//     void AfterGameAction(std::string_view id) override {
//       if (id != "claim_gift") return;
//       CountEvent("Gift");
//       ExpectScreen("RewardScreen");
//     }
//   };
//   const Learned<GiftHabit> giftHabit({.Feature = "store", .Expects = {"Gift", "RestartOnGift"}});
//
// In each turn, the bot asks one habit after the other, until one of them has pressed something or waited, so that time
// has passed in the game. The BotSight, which is what the bot sees, is then out of date.
//
// Press does nothing if the object is covered. So a habit needn't know which of its screens lies on top.
//
// The bot may press the back key or restart the game at any time. So a habit looks at what is shown now, and doesn't
// rely on what it has done before. It must be able to leave every screen of its feature.
namespace Zendrik::Game {

// The data that all habits of a bot share.
struct BotMind {
  SteppedGame& Game;
  std::mt19937 Random;
  // The bot is patient in every third roll (see MayDisturbGame). If this is 1, these are the rolls 1, 4, 7 and so on.
  int PatientThird = static_cast<int>(Random() % 3);
  Experience EventCounts = {};             // what has happened to the bot, and how often
  std::set<std::string> MustBeShown = {};  // the screens that the game must still show: see Habit::ExpectScreen
  bool HasPlayedEnough = false;            // from now on, the bot only goes back to the board
  bool OnlyRolls = false;                  // the bot does nothing but roll, and answer what is shown
};

class Habit {
 public:
  // A moment at which the game might lose something if it is closed, such as a prize that is just being shown.
  struct Moment {
    std::string_view Name = "";  // under which it is counted in EventCounts
    unsigned Rarity = 0;         // 20 means that the bot closes the game in one of 20 such turns
  };

  explicit Habit(BotMind& mind) : _mind(mind) {}
  virtual ~Habit() = default;

  // If a screen of this habit's feature is open, presses something there.
  virtual bool ActOnScreen(const BotSight&) { return false; }
  // Is called when nothing happens on the board, and the player has reached the feature. Now and then, presses the
  // button that opens it.
  virtual bool ActOnBoard(const BotSight&) { return false; }
  // Returns an empty Moment if the game couldn't lose anything now.
  virtual Moment MomentToRestart(const BotSight&) { return {}; }

  // The following functions press nothing. They count what happens, and throw an error if they find a fault.
  virtual void AfterGameAction(std::string_view /*id*/) {}  // the game has made this action
  virtual void Watch() {}                                   // is called in every turn
  virtual void BeforeRestart() {}
  virtual void AfterLaunch() {}

 protected:
  SteppedGame& Game() const { return _mind.Game; }
  // Returns the player's state in the client.
  Shared::IUser& User() const;
  std::int64_t Counter(std::string_view id) const;
  // The habits choose the names of the events, such as "Raid".
  void CountEvent(std::string_view what) const { _mind.EventCounts.Add(what); }
  int HowOften(std::string_view what) const { return _mind.EventCounts[what]; }
  // If true, the bot now only goes back to the board.
  bool HasPlayedEnough() const { return _mind.HasPlayedEnough; }
  // If true, the bot does nothing but roll, and answer what is shown, to get on quickly.
  bool IsInHurry() const { return _mind.OnlyRolls; }
  // If true, the bot closes the screens that are open, and does nothing else there.
  bool WantsToLeave() const { return HasPlayedEnough() || IsInHurry(); }
  // Returns whether the bot may now skip what is shown, or restart the game. During every third roll, it only waits, to
  // notice if something doesn't end by itself.
  bool MayDisturbGame() const {
    const bool isPatient = HowOften("Roll") % 3 == _mind.PatientThird;
    return !WantsToLeave() && !isPatient;
  }
  // The Referee, which watches the bot, throws an error if the screen is never shown.
  void ExpectScreen(std::string_view screen) { _mind.MustBeShown.emplace(screen); }

  // `name` is, for example, "GiftPopup/Claim". If there are several such objects, chooses one by chance. Returns false
  // if none can be pressed. `seconds` says how long the finger stays down.
  bool Press(const BotSight& sight, std::string_view name, double seconds = 0);
  bool Press(const Engine::Object* object, double seconds = 0);
  bool PressAndCount(const BotSight& sight, std::string_view button, std::string_view event);
  // The screen is 1920 units high.
  bool Drag(const BotSight& sight, std::string_view name, Engine::Vector2 units);
  // Also presses Enter.
  bool Type(const BotSight& sight, std::string_view name, std::string_view text);
  // Presses the place where the object is, even if something else covers the object.
  bool PressAt(const Engine::Object* object, double seconds = 0);
  bool PressInMenu(const BotSight& sight, std::string_view entry);
  // Both return true, so that a habit can return their result.
  bool Back();
  bool Wait(double seconds);

  double RandomBetween(double least, double most) {
    return least + (most - least) * _mind.Random() / _mind.Random.max();
  }
  unsigned RandomBelow(std::size_t count) { return _mind.Random() % count; }
  bool OneIn(unsigned count) { return RandomBelow(count) == 0; }
  bool WantsToTry(std::string_view what, unsigned oneIn) { return HowOften(what) == 0 || OneIn(oneIn); }
  // Returns true for `one`, and false for `other`. If the bot has done both, decides by chance.
  bool Prefers(std::string_view one, std::string_view other);

 private:
  const Engine::Object* AnyPressable(const BotSight& sight, std::string_view name);

  BotMind& _mind;
};

struct HabitFacts {
  // From Content/Configuration/Opening.json. Empty if the feature is open from the beginning.
  std::string_view Feature = "";
  // What must have happened to a bot that has played this feature for a long time.
  std::vector<std::string_view> Expects = {};
  int Rank = 0;  // habits with a lower rank are asked first
};

struct HabitKind : HabitFacts {
  using Maker = std::unique_ptr<Habit> (*)(BotMind&);
  HabitKind(HabitFacts facts, std::string_view name, Maker make);

  // Sorted by rank and then by name.
  static const std::vector<const HabitKind*>& All();

  std::string_view Name;
  Maker Make;
};

// Tells the bots about a class that derives from Habit. Each such class needs a line like this:
//
//   const Learned<GiftHabit> giftHabit({.Feature = "store"});
template <class T>
struct Learned : HabitKind {
  explicit Learned(HabitFacts facts)
      : HabitKind(std::move(facts), typeid(T).name(),
                  [](BotMind& mind) -> std::unique_ptr<Habit> { return std::make_unique<T>(mind); }) {}
};

}  // namespace Zendrik::Game

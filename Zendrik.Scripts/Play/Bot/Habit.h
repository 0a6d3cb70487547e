#pragma once

#include <memory>
#include <random>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Play/Bot/Experience.h"
#include "Zendrik.Scripts/Play/Bot/Sight.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

// How the bot plays one feature: a file in Habits/, which nothing else has to name.
//
//   class GiftHabit : public Habit {
//     using Habit::Habit;
//     bool Enter(const Sight& sight) override { return Fancies("Gift", 30) && Press(sight, "GiftButton"); }
//     bool Answer(const Sight& sight) override {
//       return Press(sight, "GiftPopup/Claim") || Press(sight, "GiftPopup/Close");
//     }
//     Moment MomentToRestart(const Sight& sight) override {
//       return sight.Find("GiftPopup") ? Moment{"RestartOnGift", 20} : Moment{};
//     }
//     void OnAction(std::string_view id) override {
//       if (id != "claim_gift") return;
//       Met().Add("Gift");
//       MustTell("RewardScreen");
//     }
//   };
//   const Learned<GiftHabit> giftHabit({.Feature = "store", .Expects = {"Gift", "RestartOnGift"}});
//
// Each turn the bot asks its habits until one has played frames, which ends the sight. A press fails on what is
// covered, so screens that lie over each other need no order. The back key, wild taps and restarts come from the bot
// itself: a habit goes by what it sees, not by what it remembers, and leads out of every screen of its feature.
namespace Zendrik::Game {

// What a bot's habits share.
struct BotMind {
  SteppedGame& Game;
  std::mt19937 Random;
  // Which third of the rolls it takes with patience. Lessons begin at the same roll for all, and some hear them out.
  int PatientThird = static_cast<int>(Random() % 3);
  Experience Met = {};
  std::set<std::string> Untold = {};  // screens that the player has yet to see
  bool IsLeaving = false;             // it has had enough, and is on its way back to a board at rest
  bool IsCalm = false;                // it never hurries, and enters nothing but by rolling
};

class Habit {
 public:
  struct Moment {
    std::string_view Name = "";
    unsigned Rarity = 0;  // one in so many turns
  };

  explicit Habit(BotMind& mind) : _mind(mind) {}
  virtual ~Habit() = default;

  // Presses on what the feature shows, if it shows anything; true when it has.
  virtual bool Answer(const Sight&) { return false; }
  // While the board is at rest and the feature is open: now and then, presses the way into it.
  virtual bool Enter(const Sight&) { return false; }
  // Where this is a bad moment to close the game, its name.
  virtual Moment MomentToRestart(const Sight&) { return {}; }

  // For counting and for checks, which throw. These press nothing.
  virtual void OnAction(std::string_view /*id*/) {}
  virtual void Watch() {}
  virtual void BeforeRestart() {}
  virtual void AfterLaunch() {}

 protected:
  SteppedGame& Game() const { return _mind.Game; }
  Shared::IUser& User() const;
  std::int64_t Counter(std::string_view id) const;
  Experience& Met() const { return _mind.Met; }
  bool IsLeaving() const { return _mind.IsLeaving; }
  // A skip, a tap or a restart could hide a hang by ending it, so some rolls go without.
  bool IsPatient() const { return _mind.IsLeaving || _mind.IsCalm || Met()["Roll"] % 3 == _mind.PatientThird; }
  bool IsCalm() const { return _mind.IsCalm; }
  // The player has to see that screen before the board is at rest again, or the referee throws.
  void MustTell(std::string_view screen) { _mind.Untold.emplace(screen); }

  // All are false where nothing of the name can be pressed; of several they take any. Things in the world are pressed
  // as buttons are. A press without seconds is often over within one frame.
  bool Press(const Sight& sight, std::string_view name, double seconds = 0);
  bool Press(const Engine::Object* object, double seconds = 0);
  // By so many units of a screen that is 1920 high.
  bool Drag(const Sight& sight, std::string_view name, Engine::Vector2 units);
  // Into the field of that name, and Enter.
  bool Type(const Sight& sight, std::string_view name, std::string_view text);
  // Wherever the object is, whatever lies there: where a hand points.
  bool PressAt(const Engine::Object* object, double seconds = 0);
  // Opens the board's menu and presses that entry.
  bool PressInMenu(const Sight& sight, std::string_view entry);
  // These two are always true.
  bool Back();
  bool Wait(double seconds);

  double Between(double least, double most) { return least + (most - least) * _mind.Random() / _mind.Random.max(); }
  unsigned Below(std::size_t count) { return _mind.Random() % count; }
  bool OneIn(unsigned count) { return Below(count) == 0; }
  // One time in so many, and at once for what has never happened.
  bool Fancies(std::string_view what, unsigned count) { return Met()[what] == 0 || OneIn(count); }
  // Whether it is the first; by chance, once both have happened.
  bool Prefers(std::string_view one, std::string_view other);

 private:
  const Engine::Object* AnyPressable(const Sight& sight, std::string_view name);

  BotMind& _mind;
};

struct HabitFacts {
  std::string_view Feature = "";  // as Content/Configuration/Opening.json calls it; none for what is always there
  // What a bot that plays long enough with the feature open must have met.
  std::vector<std::string_view> Expects = {};
  int Rank = 0;  // the lower is asked first
};

struct HabitKind : HabitFacts {
  using Maker = std::unique_ptr<Habit> (*)(BotMind&);
  HabitKind(HabitFacts facts, std::string_view name, Maker make);

  // By rank, then by name.
  static const std::vector<const HabitKind*>& All();

  std::string_view Name;
  Maker Make;
};

template <class T>
struct Learned : HabitKind {
  explicit Learned(HabitFacts facts)
      : HabitKind(std::move(facts), typeid(T).name(),
                  [](BotMind& mind) -> std::unique_ptr<Habit> { return std::make_unique<T>(mind); }) {}
};

}  // namespace Zendrik::Game

#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"

// Hides the HUD, or parts of it, when something needs the whole screen, such as a new boss. Later, it shows them again.
// Each part of the HUD adds itself in its constructor:
//
//   uiManager.Add(Views::TopPanel, *this);
namespace Zendrik::Game {

// The parts of the HUD.
enum class Views : std::uint32_t {
  None = 0,
  DungeonScreen = 1,
  TopPanel = 2,
  BottomPanel = 4,
  ChatPreview = 8,
  MapButton = 16,
  // While the tutorial runs, HideViews and ShowHidden leave the following two parts alone.
  EventsPanel = 32,
  OffersHUDPanel = 64,
  PlayerHealthBar = 128,
  // Once the following three parts have been hidden, ShowHidden doesn't show them again.
  TournamentTips = 256,
  TournamentScreen = 512,
  TournamentReward = 1024,
  All = 0xFFFFFFFF,
  ZombiePreview = All,             // what is hidden while the next enemy is introduced
  BossFight = All & ~BottomPanel,  // what is hidden behind the result of a fight with a boss
};
constexpr Views operator|(Views a, Views b) {
  return static_cast<Views>(static_cast<std::uint32_t>(a) | static_cast<std::uint32_t>(b));
}

class UIManager {
 public:
  explicit UIManager(Shared::IUser& user) : _user(user) {}

  // `onRestored` is called each time that ShowHidden shows the part again.
  void Add(Views part, AnyScreen screen, std::function<void()> onRestored = {});

  // What earlier calls have hidden stays hidden.
  void HideViews(Views views);
  // Parts that were already hidden before HideViews stay hidden.
  void ShowHidden();

  // Raised with false after each HideViews, and with true after each ShowHidden.
  Framework::Event<bool> OnShowed;

 private:
  struct Part {
    Views Flag;
    AnyScreen Screen;
    std::function<void()> OnRestored;
  };

  bool IsLeftToTutorial(const Part& part) const;

  Shared::IUser& _user;
  std::vector<Part> _parts;
  Views _hiddenViews = Views::None;
};
using IUIManager = UIManager;

}  // namespace Zendrik::Game

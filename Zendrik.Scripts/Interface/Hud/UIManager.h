#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"

// Clears the HUD for a moment that needs the whole screen, and brings back what it took away. Each part of the HUD
// enters itself when it is built, and leaves by ending:
//
//   uiManager.Add(Views::TopPanel, *this);
namespace Zendrik::Game {

enum class Views : std::uint32_t {
  None = 0,
  DungeonScreen = 1,
  TopPanel = 2,
  BottomPanel = 4,
  ChatPreview = 8,
  MapButton = 16,
  // The tutorial has these two to itself while it runs.
  EventsPanel = 32,
  OffersHUDPanel = 64,
  PlayerHealthBar = 128,
  // These three do not come back.
  TournamentTips = 256,
  TournamentScreen = 512,
  TournamentReward = 1024,
  All = 0xFFFFFFFF,
  ZombiePreview = All,
  BossFight = All & ~BottomPanel,
};
constexpr Views operator|(Views a, Views b) {
  return static_cast<Views>(static_cast<std::uint32_t>(a) | static_cast<std::uint32_t>(b));
}

class UIManager {
 public:
  explicit UIManager(Shared::IUser& user) : _user(user) {}

  // The call follows each time that the part is brought back.
  void Add(Views part, AnyScreen screen, std::function<void()> onRestored = {});

  // Without animation. What earlier calls have hidden is remembered.
  void HideViews(Views views);
  // Those that were showing when they were hidden.
  void ShowHidden();

  // False after each HideViews, true after each ShowHidden.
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

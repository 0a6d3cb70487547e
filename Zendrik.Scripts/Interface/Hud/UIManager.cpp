#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

const Services<UIManager> services;

constexpr Views NeverRestored = Views::TournamentTips | Views::TournamentScreen | Views::TournamentReward;

constexpr bool HasPart(Views views, Views part) {
  return (views | part) == views;
}

}  // namespace

void UIManager::Add(Views part, AnyScreen screen, std::function<void()> onRestored) {
  std::erase_if(_parts, [&](const Part& known) { return known.Screen.IsGone() || known.Screen == screen; });
  _parts.push_back({part, std::move(screen), std::move(onRestored)});
}

bool UIManager::IsLeftToTutorial(const Part& part) const {
  const bool isUsedByTutorial = HasPart(Views::EventsPanel | Views::OffersHUDPanel, part.Flag);
  return isUsedByTutorial && _user.GetStoryLine("tutorial").TryGetActiveStep();
}

// Hides parts of the HUD, for example while a boss is introduced. `_hiddenViews` has those that ShowHidden will show
// again.
void UIManager::HideViews(Views views) {
  for (const Part& part : std::vector(_parts)) {  // a copy, because hiding a screen may add or remove parts
    if (!HasPart(views, part.Flag)) continue;
    if (IsLeftToTutorial(part)) {
      // If the tutorial has ended by the time ShowHidden is called, ShowHidden shows the part, and otherwise leaves it
      // alone too.
      _hiddenViews = _hiddenViews | part.Flag;
    } else if (part.Screen.IsShown()) {
      const bool isShownAgain = !HasPart(NeverRestored, part.Flag);  // what belongs to a tournament stays hidden
      if (isShownAgain) _hiddenViews = _hiddenViews | part.Flag;
      part.Screen.SetShown(false);
    }
  }
  OnShowed.Raise(false);  // also hides the widgets: panels that appear over the HUD for a few seconds
}

void UIManager::ShowHidden() {
  const Views hidden = std::exchange(_hiddenViews, Views::None);
  for (const Part& part : std::vector(_parts)) {  // a copy, because showing a screen may add or remove parts
    if (!HasPart(hidden, part.Flag) || part.Screen.IsGone() || IsLeftToTutorial(part)) continue;
    part.Screen.SetShown(true);
    if (part.OnRestored) part.OnRestored();  // some parts have more to do when they are shown again
  }
  OnShowed.Raise(true);  // lets the widgets appear again too
}

}  // namespace Zendrik::Game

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
  return HasPart(Views::EventsPanel | Views::OffersHUDPanel, part.Flag) &&
         _user.GetStoryLine("tutorial").TryGetActiveStep();
}

void UIManager::HideViews(Views views) {
  for (const Part& part : std::vector(_parts)) {
    if (!HasPart(views, part.Flag)) continue;
    // What the tutorial keeps away comes with the rest, if the tutorial is over by then.
    const bool isLeft = IsLeftToTutorial(part);
    if (!isLeft && !part.Screen.IsShown()) continue;
    if (!HasPart(NeverRestored, part.Flag)) _hiddenViews = _hiddenViews | part.Flag;
    if (!isLeft) part.Screen.SetShown(false);
  }
  OnShowed.Raise(false);
}

void UIManager::ShowHidden() {
  const Views hidden = std::exchange(_hiddenViews, Views::None);
  for (const Part& part : std::vector(_parts)) {
    if (!HasPart(hidden, part.Flag) || part.Screen.IsGone() || IsLeftToTutorial(part)) continue;
    part.Screen.SetShown(true);
    if (part.OnRestored) part.OnRestored();
  }
  OnShowed.Raise(true);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Play/WhatHolds.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Orvane.Framework/Text/EnumName.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/LocalPlay.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

std::string WhatHolds() {
  Engine::Scope* const scope = CurrentScope();
  if (!scope) return "the game does not run";
  std::string all;
  const auto add = [&](std::string_view what, auto&& value) {
    if (const std::string text = fmt::format("{}", std::forward<decltype(value)>(value)); !text.empty())
      all += fmt::format("{}{}: {}", all.empty() ? "" : "; ", what, text);
  };

  if (const auto* states = scope->TryResolve<GameStateMachineModel>(); states && states->State())
    add(states->IsSwitchingState() ? "on the way from" : "in", states->State()->Name());
  if (scope->Resolve<ILoadingScreen>().IsOnScreen())
    add("loading", Framework::EnumName(scope->Resolve<GameLoadingStateProvider>().GameLoadingState.Value()));
  if (const ScreenContext* const screens = ScreenContext::TryCurrent()) {
    std::vector<std::string_view> shown;
    for (const auto layer :
         {UILayerStackType::GameLayer, UILayerStackType::ForeLayer, UILayerStackType::EmergencyLayer})
      for (const auto& view : screens->Layers()[layer].Children())
        if (view->IsActive()) shown.push_back(view->Name());
    add("shown", fmt::join(shown, ", "));
    add("popups held back by", fmt::join(screens->Popups.GetBlockersList(), ", "));
    if (screens->Popups.ManualBlockFlag.Value()) add("popups", "held back");
  }
  if (const auto* popups = scope->TryResolve<PopupManager>())
    add("popups that wait", fmt::join(popups->GetAwaitingPopUps(), ", "));
  if (const auto* stories = scope->TryResolve<IStoryScenarioActiveStateProvider>()) add("story", stories->WhatPlays());
  if (const auto* story = scope->TryResolve<IMainStoryLine>()) add("the base's story", story->WhatPlays());
  if (const UiBlockController& lock = UiBlockController::Instance(); lock.IsActive())
    add("locked but for", lock.GetID());
  if (const auto* scenarios = scope->TryResolve<ScenariosService>(); scenarios && scenarios->NeedWait())
    add("scenarios", scenarios->Scenarios().size());
  if (const auto* commands = scope->TryResolve<CommandManagerModel>(); commands && commands->Count() > 0)
    add("unanswered", commands->Count());
  return all;
}

}  // namespace Zendrik::Game

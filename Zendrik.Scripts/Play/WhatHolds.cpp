#include "Zendrik.Scripts/Play/WhatHolds.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Bot/BotSight.h"
#include "Zendrik.Scripts/Play/LocalPlay.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// A text that consists of several parts: "in: PathState; shown: TopPanel, BottomPanel".
class PartsOfText {
 public:
  void Add(std::string_view what, std::string_view text) {
    if (text.empty()) return;
    if (!_all.empty()) _all += "; ";
    _all += fmt::format("{}: {}", what, text);
  }
  void AddList(std::string_view what, const auto& names) { Add(what, fmt::format("{}", fmt::join(names, ", "))); }
  void AddNumber(std::string_view what, std::size_t number) { Add(what, fmt::to_string(number)); }

  const std::string& All() const { return _all; }

 private:
  std::string _all;
};

// `text` tells a developer why the game doesn't go on. This part says where the player is: "in: PathState" stands for
// the board, and "on the way from: PathState" means that they are just leaving it.
void AddState(Engine::Scope& scope, PartsOfText& text) {
  const auto* const states = scope.TryResolve<GameStateMachineModel>();
  const bool hasState = states && states->State();
  if (hasState) text.Add(states->IsSwitchingState() ? "on the way from" : "in", states->State()->Name());

  const bool isLoading = scope.Resolve<ILoadingScreen>().IsOnScreen();
  if (isLoading) {
    text.Add("loading", Framework::EnumName(scope.Resolve<GameLoadingStateProvider>().GameLoadingState.Value()));
  }
}

// `text` tells a developer why the game doesn't go on. It may be waiting until a screen is closed, or until a popup can
// be shown.
void AddScreens(Engine::Scope& scope, PartsOfText& text) {
  const ScreenContext* const screens = ScreenContext::TryCurrent();
  if (screens) {
    std::vector<std::string_view> shown;
    for (const auto layer :
         {UILayerStackType::GameLayer, UILayerStackType::ForeLayer, UILayerStackType::EmergencyLayer}) {
      for (const auto& view : screens->Layers()[layer].Children()) {
        if (view->IsActive()) shown.push_back(view->Name());
      }
    }
    text.AddList("shown", shown);

    text.AddList("popups held back by", screens->Popups.GetBlockersList());
    if (screens->Popups.ManualBlockFlag.Value()) text.Add("popups", "held back");
  }

  const auto* const popups = scope.TryResolve<PopupManager>();
  if (popups) text.AddList("popups that wait", popups->GetAwaitingPopUps());
}

// `text` tells a developer why the game doesn't go on. A lesson may wait for something, or lock all buttons but one.
void AddLessons(Engine::Scope& scope, PartsOfText& text) {
  // One service plays the story line "main", which tells the base's story. Another one plays all other lessons.
  const auto* const stories = scope.TryResolve<IStoryScenarioActiveStateProvider>();
  if (stories) text.Add("story", stories->WhatPlays());
  const auto* const baseStory = scope.TryResolve<IMainStoryLine>();
  if (baseStory) text.Add("the base's story", baseStory->WhatPlays());
  const UiBlockController& lock = UiBlockController::Instance();
  if (lock.IsActive()) text.Add("locked but for", lock.GetID());
}

}  // namespace

// Says what the game may be waiting for.
std::string WhatHolds() {
  Engine::Scope* const scope = CurrentScope();
  if (!scope) return "the game is not running";
  PartsOfText text;
  AddState(*scope, text);
  AddScreens(*scope, text);
  AddLessons(*scope, text);

  // A scenario is something that is shown on the board, such as a walk or a fight.
  const auto* const scenarios = scope->TryResolve<ScenariosService>();
  if (scenarios && scenarios->NeedWait()) text.AddNumber("scenarios", scenarios->Scenarios().size());
  const auto* const commands = scope->TryResolve<CommandManagerModel>();
  if (commands && commands->Count() > 0) text.AddNumber("unanswered", commands->Count());

  std::vector<std::string_view> buttons;
  const BotSight sight;
  for (const Engine::Object* button : sight.Buttons()) buttons.push_back(button->Name());
  text.AddList("can be pressed", buttons);
  return text.All();
}

}  // namespace Zendrik::Game

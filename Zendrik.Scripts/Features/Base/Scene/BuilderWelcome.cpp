#include "Zendrik.Scripts/Features/Base/Scene/BuilderWelcome.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/CurrentBuilderSeenProvider.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {

// The banner stays hidden until Play is called.
Awaiter<> BuilderWelcomeViewModel::Prepare(Ref<BuilderViewDescription> base, bool wasSeen) {
  co_await CreateInstanceIfRequiredAsync();
  // `base` becomes null if the player leaves the base while something is still being loaded.
  if (!base) co_return;
  const Ref<Engine::Sprite> icon = co_await _sprites.LoadAssetAsync(base->Icon);
  if (!base) co_return;
  Model().BaseName.SetValue(base->Name);
  Model().Sprite.SetValue(icon);
  Model().NewLocationTextStateGroup.SetValue(wasSeen);  // the banner calls the base new if this is false
}

Awaiter<> BuilderWelcomeViewModel::Play() {
  if (!HasTemplateInstance()) return Framework::ToAsync();
  ShowInstantly();
  const float seconds = AnimationExtension::PlayFromStart(*Model().Animation.Value());
  return Engine::Seconds(seconds);
}

// Welcomes the player once at each visit, as soon as nothing else is happening in the base. There is no welcome while a
// base is damaged, or when the player comes back from the workshop.
class BuilderWelcomeUiController final : public IAnyBaseActivatable, public IBuilderWelcomeViewController {
 public:
  BuilderWelcomeUiController(Shared::IUser& user, ShownBuilder& shown, BuilderWelcomeViewModel& banner,
                             CurrentBuilderSeenProvider& seen, NextBuilderDescriptionContext& context,
                             ILoadingScreen& loadingScreen)
      : _user(user), _shown(shown), _banner(banner), _seen(seen), _context(context), _loadingScreen(loadingScreen) {}

  // The panel with the base's progress appears when both of these functions return false.
  bool WaitActivatingView() const override { return _phase == Phase::Waiting; }
  bool IsActiveView() const override { return _phase == Phase::Shown; }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const bool isBackFromWorkshop = _context.Type() == NextBuilderDescriptionContext::ContextType::Weapon;
    const bool isWelcome = _shown.Root() && !Shared::HasBrokeBuilding(_user) && !isBackFromWorkshop;
    if (isWelcome) _visit.StartTask(Greet(_shown.Root()));
    return Framework::ToAsync();
  }

  void StateDeactivate() override {
    _visit.ClearBindings();
    End();
  }

 private:
  enum class Phase { None, Waiting, Shown };

  Awaiter<> Greet(Ref<BuilderSceneRoot> root) {
    // The panel with the base's progress stays hidden in both phases, Waiting and Shown, until `End` is called.
    _phase = Phase::Waiting;

    // When the player sees their current base for the first time, the banner says that the base is new.
    const bool isCurrentBase = !_shown.State().Is<CompletedBuilderState>();
    const bool wasSeen = !isCurrentBase || _seen.SeenState();
    co_await _banner.Prepare(root->BuilderViewDescription, wasSeen);

    co_await Engine::Until([=, this] {
      return _shown.State().IsActivatablesCompleted() && !_loadingScreen.IsOnScreen() &&
             !root->WaitRewardProcess.IsWaitProcess() && !root->Animations->NeedWait();
    });

    _phase = Phase::Shown;
    if (isCurrentBase) _seen.TryMakeSeen();  // the next time, the base isn't new any more
    co_await _banner.Play();
    End();
  }

  void End() {
    const Phase last = std::exchange(_phase, Phase::None);
    if (last == Phase::Shown) _banner.HideInstantly();
  }

  Shared::IUser& _user;
  ShownBuilder& _shown;
  BuilderWelcomeViewModel& _banner;
  CurrentBuilderSeenProvider& _seen;
  NextBuilderDescriptionContext& _context;
  ILoadingScreen& _loadingScreen;
  Phase _phase = Phase::None;
  Bindings _visit;
};

const Services<BuilderWelcomeViewModel, BuilderWelcomeUiController> services;

}  // namespace Zendrik::Game

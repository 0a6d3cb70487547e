#include "Zendrik.Scripts/Features/Base/Scene/BuilderWelcome.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/CurrentBuilderSeenProvider.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {

Awaiter<> BuilderWelcomeViewModel::Prepare(Ref<BuilderViewDescription> base, bool wasSeen) {
  co_await CreateInstanceIfRequiredAsync();
  const Ref<Engine::Sprite> icon = base ? co_await _sprites.LoadAssetAsync(base->Icon) : nullptr;
  if (!base) co_return;
  Model().BaseName.SetValue(base->Name);
  Model().Sprite.SetValue(icon);
  Model().NewLocationTextStateGroup.SetValue(wasSeen);
}

Awaiter<> BuilderWelcomeViewModel::Play() {
  if (!HasTemplateInstance()) return Framework::ToAsync();
  ShowInstantly();
  return Engine::Seconds(AnimationExtension::PlayFromStart(*Model().Animation.Value()));
}

// Welcomes the player once at each visit, as soon as nothing else is happening in the base. There is no welcome for a
// damaged base, or when the player comes back from the workshop.
class BuilderWelcomeUiController final : public IAnyBaseActivatable, public IBuilderWelcomeViewController {
 public:
  BuilderWelcomeUiController(Shared::IUser& user, ShownBuilder& shown, BuilderWelcomeViewModel& banner,
                             CurrentBuilderSeenProvider& seen, NextBuilderDescriptionContext& context,
                             ILoadingScreen& loadingScreen)
      : _user(user), _shown(shown), _banner(banner), _seen(seen), _context(context), _loadingScreen(loadingScreen) {}

  bool WaitActivatingView() const override { return _phase == Phase::Waiting; }
  bool IsActiveView() const override { return _phase == Phase::Shown; }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const bool isAfterWeapon = _context.Type() == NextBuilderDescriptionContext::ContextType::Weapon;
    if (_shown.Root() && !_user.RaidChestsDamage().IsDamaged() && !isAfterWeapon)
      _visit.StartTask(Greet(_shown.Root()));
    return Framework::ToAsync();
  }

  void StateDeactivate() override {
    _visit.ClearBindings();
    End();
  }

 private:
  enum class Phase { None, Waiting, Shown };

  Awaiter<> Greet(Ref<BuilderSceneRoot> root) {
    _phase = Phase::Waiting;
    const bool isCurrent = !_shown.State().Is<CompletedBuilderState>();
    co_await _banner.Prepare(root->BuilderViewDescription, !isCurrent || _seen.SeenState());
    co_await Engine::Until([=, this] {
      return _shown.State().IsActivatablesCompleted() && !_loadingScreen.IsOnScreen() &&
             !root->WaitRewardProcess.IsWaitProcess() && !root->Animations->NeedWait();
    });
    _phase = Phase::Shown;
    if (isCurrent) _seen.TryMakeSeen();
    co_await _banner.Play();
    End();
  }

  void End() {
    if (std::exchange(_phase, Phase::None) == Phase::Shown) _banner.HideInstantly();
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

#pragma once

#include <optional>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Progress/ProgressViews.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Game {

// A bar that shows how far the player has come on the way to the next boss. It glows while the character walks.
class PathProgressUIView : public SmoothProgressUIView {
 public:
  Ref<Engine::Image> AnimationBar;  // covers the part of the bar that isn't filled yet; may be null
  float AnimationEndDelay = 0.5f;   // how many seconds the bar still glows after EndGlow
  Ref<Engine::Animation> ProgressActiveAnimation, ArrowsAnimation;
  std::string ProgressShowClipName = "Show", ProgressHideClipName = "Hide";

  void Glow();
  void EndGlow();

  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<PathProgressUIView> fields);

 private:
  void SetProgressAlong(int axis, float value) override;
  Awaiter<> StopAnimation();

  bool _isGlowing = false;
  Engine::Routine _stop;
};

class PathProgressUIPresenter : public UIViewPresenter<PathProgressUIView>, public IAvailableForPopupView {
 public:
  explicit PathProgressUIPresenter(Shared::IUser& user) : _user(user) {}

  void UpdateProgress(int passedTiles);

 private:
  void OnSetView() override;
  void OnDispose() override;
  void UpdatePath();
  void OnStep();
  float FilledPart(int passedTiles) const;

  Shared::IUser& _user;
  int _progressMax = 1;  // how many tiles are passed when the bar is full
  std::optional<Shared::SharedDataObserver> _pathObserver, _progressObserver;
};

}  // namespace Zendrik::Game

#pragma once

#include <optional>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"
#include "Zendrik.Scripts/Interface/Progress/ProgressViews.h"

namespace Engine {
class Animation;
}

namespace Zendrik::Game {

// Glows while the character walks.
class PathProgressUIView : public SmoothProgressUIView {
 public:
  Ref<Engine::Image> AnimationBar;  // covers what is not filled yet; may be left out
  float AnimationEndDelay = 0.5f;
  Ref<Engine::Animation> ProgressActiveAnimation, ArrowsAnimation;
  std::string ProgressShowClipName = "Show", ProgressHideClipName = "Hide";

  // Until EndGlow's delay is over, or the bar is hidden.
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

// How far it is to the boss: the tiles passed since the last one, out of what the path's template counts.
class PathProgressUIPresenter : public UIViewPresenter<PathProgressUIView>, public IAvailableForPopupView {
 public:
  explicit PathProgressUIPresenter(Shared::IUser& user) : _user(user) {}

  // In tiles. The bar fills smoothly, and empties at once.
  void UpdateProgress(int value);

 private:
  void OnSetView() override;
  void OnDispose() override;
  void UpdatePath();
  void OnStep();
  float ShareOf(int tiles) const;

  Shared::IUser& _user;
  int _progressMax = 1;
  std::optional<Shared::SharedDataObserver> _pathObserver, _progressObserver;
};

}  // namespace Zendrik::Game

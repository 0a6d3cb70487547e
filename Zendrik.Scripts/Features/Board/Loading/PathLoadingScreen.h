#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Interface/Image.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

// The name and the picture of the place that the board is being built for. One is made for each change of path.
namespace Zendrik::Game {

class AnalyticsModel;

class PathLoadingViewModel : public ViewModel<const Shared::PathDescription&>, IBackButtonHandler {
 public:
  // From here on the back key closes nothing.
  PathLoadingViewModel(const Shared::PathDescription& path, AnalyticsModel& analytics)
      : ViewModel(path), _analytics(analytics) {
    ListenToBackButton(true);
  }

  Property<std::string> NameTerm;
  Property<Ref<Engine::Sprite>> Sprite;

  Awaiter<> LoadDataAsync();
  // Shows it, and completes when it covers the screen.
  Awaiter<> FadeIn();
  void CompleteFadeIn();

 private:
  void HandleBackButton() override {}

  AnalyticsModel& _analytics;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::optional<Framework::Deferred<>> _fade;
};

struct PathLoadingUIComponent : Engine::Component {
  Ref<Engine::Image> Image;
  Ref<Engine::Localize> Name;
  Ref<DataBinding::TweenAnimation> AnimationTween;
  float FadeDelay = 0;  // how long it stays at least when it is hidden before it has faded in

  static void DeclareFields(Framework::Fields<PathLoadingUIComponent> fields);
};

class PathLoadingView : public ActivationView<PathLoadingViewModel, PathLoadingUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void Activate() override;
  void Deactivate() override;
  Awaiter<> FadeOut();

  bool _canHide = false;
};

struct PathLoadingViewFactory : ViewFactory<PathLoadingUIComponent, PathLoadingViewModel, PathLoadingView> {};

}  // namespace Zendrik::Game

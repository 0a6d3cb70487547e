#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Interface/Image.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

// The loading screen that covers the game while the board is built for another path.
namespace Zendrik::Game {

class AnalyticsModel;

class PathLoadingViewModel : public ViewModel<const Shared::PathDescription&>, IBackButtonHandler {
 public:
  // As long as this view model exists, the back key does nothing.
  PathLoadingViewModel(const Shared::PathDescription& path, AnalyticsModel& analytics)
      : ViewModel(path), _analytics(analytics) {
    ListenToBackButton(true);
  }

  Property<std::string> NameTerm;
  Property<Ref<Engine::Sprite>> Sprite;

  Awaiter<> LoadDataAsync();
  // Completes when the loading screen covers everything.
  Awaiter<> FadeIn();
  void CompleteFadeIn();

 private:
  void HandleBackButton() override {}

  AnalyticsModel& _analytics;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::optional<Framework::Deferred<>> _fade;  // FadeIn waits for this until CompleteFadeIn is called
};

struct PathLoadingUIComponent : Engine::Component {
  Ref<Engine::Image> Image;
  Ref<Engine::Localize> Name;
  Ref<DataBinding::TweenAnimation> AnimationTween;
  // If the loading is over before the screen has faded in, the screen stays for this many seconds, so that it doesn't
  // just flash.
  float FadeDelay = 0;

  static void DeclareFields(Framework::Fields<PathLoadingUIComponent> fields);
};

class PathLoadingView : public ActivationView<PathLoadingViewModel, PathLoadingUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void OnFaded();
  void Activate() override;
  void Deactivate() override;
  Awaiter<> FadeOut();

  bool _canHide = false;  // whether the screen has faded in; it can't fade out before that
};

struct PathLoadingViewFactory : ViewFactory<PathLoadingUIComponent, PathLoadingViewModel, PathLoadingView> {};

}  // namespace Zendrik::Game

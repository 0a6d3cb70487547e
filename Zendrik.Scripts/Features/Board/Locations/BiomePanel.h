#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Animation;
class Localize;
}  // namespace Engine

// A panel that shows for a moment in which landscape (biome) the player has arrived, such as in the desert. It is shown
// whenever a board has been built, but not during the tutorial.
namespace Zendrik::Game {

class CommandManagerModel;
class WidgetsManager;

class BiomePanelViewModel : public WidgetViewModel<>,
                            public IScopeLoader<PathInstaller>,
                            public IStateActivatable<PathState> {
 public:
  BiomePanelViewModel(Shared::IUser& user, CommandManagerModel& commands, WidgetsManager& widgets,
                      IUIFeedbackContext& feedback);

  Property<Ref<Engine::Sprite>> BiomeIcon;
  Property<std::string> BiomeName, BiomeDescription;  // the keys of the texts
  float AutoCloseSeconds = 0;

  Awaiter<> ScopeLoadAsync(CancellationToken token) override;
  Awaiter<> StateActivateAsync(CancellationToken token) override;
  void StateDeactivate() override;
  void Dispose() override;

 private:
  Awaiter<> LoadNameAndIcon();
  Awaiter<> ReportVisit(std::string biome);

  Shared::IUser& _user;
  CommandManagerModel& _commands;
  WidgetsManager& _widgets;
  std::unique_ptr<BaseWidgetExecutor> _widgetExecutor;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::string _biome;
  bool _showWidget = false;  // whether the panel has to be shown for this board
};

// RootAnimation has the clips "Show" and "Hide".
struct BiomePanelUIComponent : ViewComponent {
  Ref<Engine::Image> BiomeImage;
  Ref<Engine::Localize> BiomeNameLocalize, BiomeDescriptionLocalize;
  Ref<Engine::Animation> RootAnimation;

  Engine::Signal<> OnHideAlmostEnded;
  void HideWidgetAnimationEvent() { OnHideAlmostEnded.Raise(); }

  static void DeclareFields(Framework::Fields<BiomePanelUIComponent> fields);
  static void DeclareMethods(Engine::Methods<BiomePanelUIComponent> methods);
};

class BiomePanelView : public ActivationView<BiomePanelViewModel, BiomePanelUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _run.Stop(); }
  void Activate() override;
  void Deactivate() override;
  Awaiter<> ShowAndHide();

  Framework::Tasks _run;
};

struct BiomePanelViewFactory : ViewFactory<BiomePanelUIComponent, BiomePanelViewModel, BiomePanelView> {};

}  // namespace Zendrik::Game

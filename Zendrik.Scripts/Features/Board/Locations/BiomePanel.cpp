#include "Zendrik.Scripts/Features/Board/Locations/BiomePanel.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardViewDescriptions.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

class BiomePanelController : public IStartable, public IDisposable {
 public:
  BiomePanelController(BiomePanelViewFactory& factory, BiomePanelViewModel& viewModel) : _facade(factory, viewModel) {}

  void Start() override { Forget(_facade.CreatePopUp()); }
  void Dispose() override { _facade.RemovePopUp(); }

 private:
  SingletonPopUpNViewModelLifeCycleFacade<BiomePanelViewFactory> _facade;
};

namespace {

const Register<BiomePanelUIComponent> classes;
const Services<BiomePanelViewModel, BiomePanelViewFactory, BiomePanelController> services;

struct BiomePanelWidgetExecutor : BaseWidgetExecutor {
  BiomePanelWidgetExecutor(IUIFeedbackContext& feedback, BiomePanelViewModel& viewModel)
      : BaseWidgetExecutor(WidgetPriority::BiomePanel,
                           std::make_unique<WidgetGenericExecutorStrategy<BiomePanelViewModel>>(feedback, viewModel)) {}
};

}  // namespace

BiomePanelViewModel::BiomePanelViewModel(Shared::IUser& user, CommandManagerModel& commands, WidgetsManager& widgets,
                                         IUIFeedbackContext& feedback)
    : _user(user),
      _commands(commands),
      _widgets(widgets),
      _widgetExecutor(std::make_unique<BiomePanelWidgetExecutor>(feedback, *this)) {}

// Prepares the panel that tells in which landscape (biome) the board lies. StateActivateAsync shows it later.
Awaiter<> BiomePanelViewModel::ScopeLoadAsync(CancellationToken) {
  if (!IsTutorialComplete(_user)) co_return;
  const auto widget = co_await ViewDescriptionManager::GetViewDescription<WidgetViewDescription>("biome_widget");
  AutoCloseSeconds = widget->AutoCloseSeconds;
  ViewDescriptionManager::Release(widget);

  _biome = _user.CurrentPath().Path().Biome;
  BiomeDescription.SetValue(_user.IsVisitedBiome(_biome) ? "current_biom_title" : "new_biom_title");
  co_await LoadNameAndIcon();
  _showWidget = true;
}

Awaiter<> BiomePanelViewModel::LoadNameAndIcon() {
  // The panel may still show the icon of another biome.
  BiomeIcon.SetValue({});
  _sprites.ReleaseAll();

  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<BiomeViewDescription>(_biome);
  const std::string icon = look->Icon.Key;
  BiomeName.SetValue(look->NameTerm);
  ViewDescriptionManager::Release(look);
  BiomeIcon.SetValue(co_await _sprites.LoadAssetAsync(icon));
}

Awaiter<> BiomePanelViewModel::StateActivateAsync(CancellationToken) {
  if (!_showWidget) co_return;  // ScopeLoadAsync sets this for each new board
  _showWidget = false;
  _widgets.AddWidget(*_widgetExecutor);
  if (!_user.IsVisitedBiome(_biome)) Forget(ReportVisit(_biome));
}

// Like the server, this adds the biome to the player's state, but never twice.
Awaiter<> BiomePanelViewModel::ReportVisit(std::string biome) {
  co_await _commands.Send<Shared::AddVisitedBiomeRequest>(biome);
  if (!_user.IsVisitedBiome(biome)) _user.BiomesVisited().Add().SetValue(std::move(biome));
}

void BiomePanelViewModel::StateDeactivate() {
  Close();
  _widgets.RemoveAllWidgetsByType(*_widgetExecutor);
}

void BiomePanelViewModel::Dispose() {
  _widgets.RemoveAllWidgetsByType(*_widgetExecutor);
  WidgetViewModel::Dispose();
}

void BiomePanelUIComponent::DeclareFields(Framework::Fields<BiomePanelUIComponent> fields) {
  using Self = BiomePanelUIComponent;
  Members<&Self::BiomeImage, &Self::BiomeNameLocalize, &Self::BiomeDescriptionLocalize, &Self::RootAnimation>()(fields);
}

void BiomePanelUIComponent::DeclareMethods(Engine::Methods<BiomePanelUIComponent> methods) {
  methods("HideWidgetAnimationEvent", &BiomePanelUIComponent::HideWidgetAnimationEvent);
}

void BiomePanelView::BindViewModel() {
  Follow(ViewModel().BiomeIcon, Instance().BiomeImage);
  Follow(ViewModel().BiomeName, [this](const std::string& term) { Instance().BiomeNameLocalize->SetTerm(term); });
  Follow(ViewModel().BiomeDescription,
         [this](const std::string& term) { Instance().BiomeDescriptionLocalize->SetTerm(term); });

  // The clip "Hide" tells when the panel has nearly disappeared: the next panel on the board may come up then.
  Keep(Instance().OnHideAlmostEnded.Listen(On<&IWidgetViewModel::HideAlmostEnded>(&ViewModel())));

  // The view model may have been opened while this view was still being loaded.
  if (ViewModel().IsShown().Value()) Activate();
}

// If the panel is shown already, its time begins again.
void BiomePanelView::Activate() {
  _run.Stop();
  ActivationView::Activate();
  _run.Start(ShowAndHide());
}

void BiomePanelView::Deactivate() {
  _run.Stop();
  ActivationView::Deactivate();
}

// LifeTimeToken ends this early if the view is removed from the screen.
Awaiter<> BiomePanelView::ShowAndHide() {
  const auto play = [this](const char* clip) {
    return DataBinding::AnimationExtension::PlayFromStartAsync(Instance().RootAnimation, clip, /*immediately=*/false,
                                                               /*speed=*/1, LifeTimeToken());
  };
  co_await play("Show");
  co_await Engine::Seconds(ViewModel().AutoCloseSeconds, LifeTimeToken());
  co_await play("Hide");
  DeactivateViewModel();  // tells the view model that the panel is closed
}

}  // namespace Zendrik::Game

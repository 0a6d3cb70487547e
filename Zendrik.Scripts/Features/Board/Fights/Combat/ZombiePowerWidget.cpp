/*
 * Shows a panel with the power of the enemies in a fight: an icon, a description and a number that
 * counts up. The controller picks the texts and the icon, stores them in the view model and then
 * hands its executor to the widgets manager. The view copies these values into the component when
 * it is activated, and the animation clips tell it when to start counting. When the widget is
 * removed, the strategy closes the view model. The panel itself is created when the state is
 * activated, and stays until Dispose.
 */
#include "Zendrik.Scripts/Features/Board/Fights/Combat/ZombiePowerWidget.h"

#include <algorithm>

#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathDataProvider.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Interface/Values/FormattedText.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

struct ZombiePowerWidgetUIComponent : ViewComponent {
  Ref<Engine::Animation> RootAnimation;
  std::string ShowClip = "Show", HideClip = "Hide";  // the names of clips in RootAnimation
  Ref<DataBinding::StateGroup> IconStateGroup;
  Ref<Engine::Localize> DescriptionLocalize;
  ParameterReference<LongAmount> PowerScore;
  float CountAnimationDuration = 0.5f;  // in seconds

  // The animation clips call the two functions below: when the power should begin to count up, and when the panel has
  // almost disappeared.
  Engine::Signal<> OnSetPower, OnHideAlmostEnded;
  void SetPowerValueAnimationEvent() { OnSetPower.Raise(); }
  void HideWidgetAnimationEvent() { OnHideAlmostEnded.Raise(); }

  using Self = ZombiePowerWidgetUIComponent;
  static constexpr Members<&Self::RootAnimation, &Self::ShowClip, &Self::HideClip, &Self::IconStateGroup,
                           &Self::DescriptionLocalize, &Self::PowerScore, &Self::CountAnimationDuration>
      DeclareFields{};
  // The clips refer to these functions by name, so a changed string here needs the same change in
  // the clips.
  static void DeclareMethods(Engine::Methods<Self> methods) {
    methods("SetPowerValueAnimationEvent", &Self::SetPowerValueAnimationEvent);
    methods("HideWidgetAnimationEvent", &Self::HideWidgetAnimationEvent);
  }
};

// Icon and description are read once, in Activate, so a later change in the view model doesn't
// reach a panel that is already open. The power is read later, when the clip raises OnSetPower.
class ZombiePowerWidgetView : public ActivationView<ZombiePowerWidgetViewModel, ZombiePowerWidgetUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override {
    // _counter is empty until Activate has run, so Activate has to create it before it starts the
    // show clip.
    Listen(Instance().OnSetPower, [this] { _counter->Play(ViewModel().PowerScore.Value()); });
    Listen(Instance().OnHideAlmostEnded, [this] { ViewModel().HideAlmostEnded(); });
  }

  void Activate() override {
    ZombiePowerWidgetUIComponent& widget = Instance();
    _hiding.ClearBindings();  // the panel may still be fading out after the fight before

    // The power counts up from 0, but only when the animation says so (OnSetPower).
    _counter.emplace(widget.CountAnimationDuration, [view = Ref(widget)](std::int64_t power) {
      // The count goes on over several frames, and the component may be gone before it ends.
      if (view) view->PowerScore.Get().SetValue(power);
    });
    // Without this, the number of the fight before would stay visible until OnSetPower.
    widget.PowerScore.Get().SetValue(0);
    widget.DescriptionLocalize->SetTerm(ViewModel().DescriptionTerm.Value());
    // The value of the enum is used as the index of the state, so the icon states must be in the
    // same order as EnemyIcon.
    widget.IconStateGroup->SetState(static_cast<int>(ViewModel().EnemyIcon.Value()));

    ActivationView::Activate();
    DataBinding::AnimationExtension::PlayFromStart(*widget.RootAnimation, widget.ShowClip);
  }

  // A visible panel first plays its hide clip, and the base class deactivates it afterwards. If
  // the panel can't be seen, there is nothing to fade out, and it is deactivated at once.
  void Deactivate() override {
    const bool isVisible = Root() && Root()->IsActiveInScene();
    if (isVisible) {
      _hiding.StartTask(FadeOutAndDeactivate());
    } else {
      ActivationView::Deactivate();
    }
  }
  Awaiter<> FadeOutAndDeactivate() {
    co_await DataBinding::AnimationExtension::PlayFromStartAsync(Instance().RootAnimation, Instance().HideClip);
    // The panel may have been removed while the clip was playing.
    if (Root()) ActivationView::Deactivate();
  }

  std::optional<LongCounterAnimated> _counter;
  // Holds the running fade-out. Activate clears it, as otherwise the end of an old fade-out would
  // deactivate a panel that has just been shown again.
  Bindings _hiding;
};

struct ZombiePowerWidgetViewFactory
    : ViewFactory<ZombiePowerWidgetUIComponent, ZombiePowerWidgetViewModel, ZombiePowerWidgetView> {};

namespace {

// This panel doesn't close by itself, so it has to be closed when it is removed.
struct ZombiePowerWidgetStrategy : WidgetGenericExecutorStrategy<ZombiePowerWidgetViewModel> {
  using WidgetGenericExecutorStrategy::WidgetGenericExecutorStrategy;

  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) override {
    // This isn't a coroutine, so the view model is closed as soon as the function is called,
    // before the base class does its part.
    ViewModel.Close();
    return WidgetGenericExecutorStrategy::OnStopExecuting(executor, std::move(token));
  }
};

struct ZombiePowerWidgetExecutor : BaseWidgetExecutor {
  ZombiePowerWidgetExecutor(IUIFeedbackContext& feedback, ZombiePowerWidgetViewModel& viewModel)
      : BaseWidgetExecutor(WidgetPriority::ZombiePower,
                           std::make_unique<ZombiePowerWidgetStrategy>(feedback, viewModel)) {}
};

// Some tiles turn into another kind when the player stops there.
const Shared::TileDescription& FightTile(Shared::IUser& user) {
  // Empty if the tile has kept its kind.
  const std::string& newKind = user.CurrentPath().DiceRollRandom.SubTileIdLast;
  return newKind.empty() ? user.GetCurrentTile() : user.Metadata().Tiles.Get(newKind);
}

const Register<ZombiePowerWidgetUIComponent> classes;
const Services<ZombiePowerWidgetViewModel, ZombiePowerWidgetViewFactory, ZombiePowerWidgetController> services;

}  // namespace

// The boss flag comes first, then the look of the tile, then the number of enemies. A tile with
// "boss_0" gives the boss icon even if isBoss is false.
EnemyIcon GetEnemyIcon(bool isBoss, std::string_view tileView, int enemyCount) {
  using enum EnemyIcon;
  static constexpr std::pair<std::string_view, EnemyIcon> tileToIcon[] = {
      {"npc_0", Enemy1}, {"npc_1", Enemy2}, {"npc_2", Enemy3}, {"boss_0", Boss}, {"boss_idle", Boss}};
  if (isBoss) return Boss;
  // If the tile of the fight shows enemies, the icon shows the same ones.
  for (const auto& [view, icon] : tileToIcon) {
    if (view == tileView) return icon;
  }

  // At most three enemies can be shown, and at least one. For example, 5 enemies become 3, which
  // gives the value 2, and 0 enemies become 1, which gives the value 0. The cast needs Enemy1,
  // Enemy2 and Enemy3 to be 0, 1 and 2.
  const int shownEnemies = std::clamp(enemyCount, 1, 3);
  return static_cast<EnemyIcon>(shownEnemies - 1);
}

// The parameter's type is written as Game::EnemyIcon because the property EnemyIcon hides the enum
// inside this class.
void ZombiePowerWidgetViewModel::Init(Game::EnemyIcon enemyIcon, std::string descriptionTerm, std::int64_t powerScore) {
  EnemyIcon.SetValue(enemyIcon);
  DescriptionTerm.SetValue(std::move(descriptionTerm));
  PowerScore.SetValue(powerScore);
  // A value left from the last time the panel disappeared must not count for this fight.
  AnimationHideAlmostEnded.SetValue(false);
}

ZombiePowerWidgetController::ZombiePowerWidgetController(IUIFeedbackContext& feedback,
                                                         ZombiePowerWidgetViewFactory& factory,
                                                         ZombiePowerWidgetViewModel& viewModel,
                                                         WidgetsManager& widgetsManager, Shared::IUser& user)
    : _widgetFacade(std::make_unique<Facade>(factory, viewModel)),
      _viewModel(viewModel),
      _widgetsManager(widgetsManager),
      _user(user),
      _widgetExecutor(std::make_unique<ZombiePowerWidgetExecutor>(feedback, viewModel)) {}

// Defined here because the classes that the unique_ptr members delete are complete in this file.
ZombiePowerWidgetController::~ZombiePowerWidgetController() = default;

void ZombiePowerWidgetController::Show(std::int64_t powerScore, bool isBoss, int enemyCount) {
  const EnemyIcon icon = GetEnemyIcon(isBoss, FightTile(_user).ViewDescription, enemyCount);
  // "wudget" is not a mistake here: the file with the texts spells this key in the same way.
  const char* const description = isBoss ? "wudget_power_boss" : "widget_power_enemy";
  // The view model has to be filled before the widget is added, because the view reads it when it
  // is activated.
  _viewModel.Init(icon, description, powerScore);
  _widgetsManager.AddWidget(*_widgetExecutor);
}

void ZombiePowerWidgetController::Hide() {
  _widgetsManager.RemoveAllWidgetsByType(*_widgetExecutor);
}

Awaiter<> ZombiePowerWidgetController::StateActivateAsync(CancellationToken) {
  // The loading isn't awaited, so it doesn't hold up the activation of the state.
  Forget(_widgetFacade->CreatePopUp());  // loads the panel, but doesn't show it yet
  return Framework::ToAsync();
}

void ZombiePowerWidgetController::Dispose() {
  // Hide only takes the widget out of the manager, so the panel that CreatePopUp has made is
  // removed here.
  _widgetFacade->RemovePopUp();
}

}  // namespace Zendrik::Game

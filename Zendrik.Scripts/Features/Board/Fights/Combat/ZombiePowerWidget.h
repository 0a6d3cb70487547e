#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

// A small panel that shows during a fight on the board how strong the enemies are.
namespace Zendrik::Game {

template <class TFactory>
class SingletonPopUpNViewModelLifeCycleFacade;
class WidgetsManager;
struct ZombiePowerWidgetViewFactory;

// The icon on the panel: one, two or three enemies, or a boss. The values are the states of IconStateGroup.
enum class EnemyIcon { Enemy1, Enemy2, Enemy3, Boss };

// The icon shows the same enemies as the tile of the fight (`tileView`). If that tile shows no enemies, the icon
// depends on `enemyCount`.
EnemyIcon GetEnemyIcon(bool isBoss, std::string_view tileView, int enemyCount);

struct ZombiePowerWidgetViewModel : WidgetViewModel<> {
  Property<Game::EnemyIcon> EnemyIcon;
  Property<std::string> DescriptionTerm;
  Property<std::int64_t> PowerScore;

  void Init(Game::EnemyIcon enemyIcon, std::string descriptionTerm, std::int64_t powerScore);
};

class ZombiePowerWidgetController : public IStateActivatable<PathState>, public IDisposable {
 public:
  ZombiePowerWidgetController(IUIFeedbackContext& feedback, ZombiePowerWidgetViewFactory& factory,
                              ZombiePowerWidgetViewModel& viewModel, WidgetsManager& widgetsManager,
                              Shared::IUser& user);
  ~ZombiePowerWidgetController() override;

  void Show(std::int64_t powerScore, bool isBoss, int enemyCount);
  void Hide();

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override { Hide(); }
  void Dispose() override;

 private:
  using Facade = SingletonPopUpNViewModelLifeCycleFacade<ZombiePowerWidgetViewFactory>;

  std::unique_ptr<Facade> _widgetFacade;
  ZombiePowerWidgetViewModel& _viewModel;
  WidgetsManager& _widgetsManager;
  Shared::IUser& _user;
  std::unique_ptr<BaseWidgetExecutor> _widgetExecutor;
};

}  // namespace Zendrik::Game

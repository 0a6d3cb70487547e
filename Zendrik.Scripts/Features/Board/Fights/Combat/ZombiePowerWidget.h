#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Shared {
class IUser;
}

// Tells during a fight on the board how strong the other side is.
namespace Zendrik::Game {

template <class TFactory>
class SingletonPopUpNViewModelLifeCycleFacade;
class WidgetsManager;
struct ZombiePowerWidgetViewFactory;

// Also the states of the icon.
enum class EnemyIcon { Enemy1, Enemy2, Enemy3, Boss };

// By the look of the fight's tile, or else by their number.
EnemyIcon GetEnemyIcon(bool isBoss, std::string_view tileView, int enemyCount);

struct ZombiePowerWidgetViewModel : WidgetViewModel<> {
  Property<Game::EnemyIcon> EnemyIcon;
  Property<std::string> DescriptionTerm;
  Property<std::int64_t> PowerScore;

  void Init(Game::EnemyIcon enemyIcon, std::string descriptionTerm, std::int64_t powerScore);
};

// A service of the board's scope.
class ZombiePowerWidgetController : public IStateActivatable<PathState>, public IDisposable {
 public:
  ZombiePowerWidgetController(IUIFeedbackContext& feedback, ZombiePowerWidgetViewFactory& factory,
                              ZombiePowerWidgetViewModel& viewModel, WidgetsManager& widgetsManager,
                              Shared::IUser& user);
  ~ZombiePowerWidgetController() override;

  // It stays until it is hidden, or the board is left.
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

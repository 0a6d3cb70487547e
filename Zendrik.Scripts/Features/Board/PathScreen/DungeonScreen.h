#pragma once

#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Animation;
}
namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

class BottomPanelUIPresenter;
class ForkScreenUIPresenter;
class MainPanelUIPresenter;
class MapBtnUIPresenter;
class PathProgressUIPresenter;
class PathProgressUIView;
class UIManager;
struct MainPanelUIView;

// An alarm that flashes once on the screen when the player meets another player on the board.
class PvpAlarmUIView : public UIView {
 public:
  void Play();
  void Clear();

  void OnCreated() override;
  static void DeclareFields(Framework::Fields<PvpAlarmUIView> fields);

 private:
  Awaiter<> Flash();

  Ref<Engine::Object> _root;
  Ref<Engine::Animation> _animation;
  Bindings _flash;
};

struct DungeonScreenUIView : UIView {
  Ref<Game::MainPanelUIView> MainPanelUIView;
  Ref<Game::PathProgressUIView> PathProgressUIView;
  Ref<PvpAlarmUIView> AlarmUIView;

  static void DeclareFields(Framework::Fields<DungeonScreenUIView> fields);
};

// The part of the HUD that exists only on the board: the bet, and how far it is to the boss.
class DungeonScreenUIPresenter : public SingletonUIPresenter<DungeonScreenUIView>,
                                 public IAvailableForPopupView,
                                 public IStateActivatePopUpUIHandler<PathState>,
                                 public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  DungeonScreenUIPresenter(Shared::IUser& user, BottomPanelUIPresenter& bottomPanel, MainPanelUIPresenter& mainPanel,
                           MapBtnUIPresenter& mapButton, ForkScreenUIPresenter& forkScreen, UIManager& uiManager);

  // Shows how many tiles the player has passed since the last boss.
  void UpdatePathProgress(int progress);

  void OnActivateState(CancellationToken token) override;
  void OnDeactivate() override { HideView(/*useAnimation=*/false); }

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;

  BottomPanelUIPresenter& _bottomPanelUIPresenter;
  MainPanelUIPresenter& _mainPanelUIPresenter;
  MapBtnUIPresenter& _mapBtnUIPresenter;
  ForkScreenUIPresenter& _forkScreen;
  PathProgressUIPresenter& _pathProgressUIPresenter;
};

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Board/Forks/ForkScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/MainPanel.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/PathProgress.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/MapButton.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {

const Register<DungeonScreenUIView, PvpAlarmUIView> classes;
const Services<DungeonScreenUIPresenter> services;

}  // namespace

void PvpAlarmUIView::DeclareFields(Framework::Fields<PvpAlarmUIView> fields) {
  UIView::DeclareFields(fields);
  Members<&PvpAlarmUIView::_root, &PvpAlarmUIView::_animation>()(fields);
}

void PvpAlarmUIView::OnCreated() {
  _root->SetActive(false);
}

// If the alarm is still flashing, it starts again.
void PvpAlarmUIView::Play() {
  _flash.ClearBindings();
  _flash.StartTask(Flash());
}

Awaiter<> PvpAlarmUIView::Flash() {
  _root->SetActive(true);
  const float seconds = DataBinding::AnimationExtension::PlayFromStart(*_animation);
  co_await Engine::Seconds(seconds);
  if (_root) _root->SetActive(false);
}

void PvpAlarmUIView::Clear() {
  _flash.ClearBindings();
  _root->SetActive(false);
}

void DungeonScreenUIView::DeclareFields(Framework::Fields<DungeonScreenUIView> fields) {
  using Self = DungeonScreenUIView;
  UIView::DeclareFields(fields);
  Members<&Self::MainPanelUIView, &Self::PathProgressUIView, &Self::AlarmUIView>()(fields);
}

DungeonScreenUIPresenter::DungeonScreenUIPresenter(Shared::IUser& user, BottomPanelUIPresenter& bottomPanel,
                                                   MainPanelUIPresenter& mainPanel, MapBtnUIPresenter& mapButton,
                                                   ForkScreenUIPresenter& forkScreen, UIManager& uiManager)
    : _bottomPanelUIPresenter(bottomPanel),
      _mainPanelUIPresenter(mainPanel),
      _mapBtnUIPresenter(mapButton),
      _forkScreen(forkScreen),
      _pathProgressUIPresenter(BindChild(std::make_unique<PathProgressUIPresenter>(user))) {
  uiManager.Add(Views::DungeonScreen, *this);
}

void DungeonScreenUIPresenter::OnSetView() {
  _mainPanelUIPresenter.SetView(View()->MainPanelUIView);
  _pathProgressUIPresenter.SetView(View()->PathProgressUIView);
}

void DungeonScreenUIPresenter::UpdatePathProgress(int progress) {
  _pathProgressUIPresenter.UpdateProgress(progress);
}

void DungeonScreenUIPresenter::OnActivateState(CancellationToken) {
  // The fork screen takes the place of the board's panels. They come back when the player has chosen a way. If the game
  // starts at a fork, the screen may still be loading.
  if (_forkScreen.ViewIsShowed().Value() || _forkScreen.IsShowPending()) return;

  ShowView(/*useAnimation=*/false);
  _mapBtnUIPresenter.ShowView(/*useAnimation=*/false);
  _bottomPanelUIPresenter.ShowView(/*useAnimation=*/false);
  if (View()) View()->AlarmUIView->Clear();  // the alarm that flashes when the player meets another player
}

}  // namespace Zendrik::Game

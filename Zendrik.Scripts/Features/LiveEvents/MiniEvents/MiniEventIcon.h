/*
 * Shows a boost as an icon with its remaining time, and asks for the window that explains it when
 * clicked. Creating the view wires the button and starts loading the sprite; from then on, Tick
 * keeps the timer and mark current.
 */
#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Game {

struct EventBoard;
class FlaggedButton;
struct MiniEventModel;
class MiniEventsWindowController;

struct MiniEventIconModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Icon;
  BooleanReactivePropertyAsset NotificationState;  // shows a mark if the event is new to the player
  TimeSpanReactivePropertyAsset Timer;
  AnimationReactivePropertyAsset Body;
  ReferenceProperty<FlaggedButton> Click;

  static void DeclareFields(Framework::Fields<MiniEventIconModel> fields);
};

// The icon of a boost, at the right of the board.
class MiniEventIconViewModel : public MultipleViewModel<MiniEventIconModel>, public IEventIconViewModel {
 public:
  MiniEventIconViewModel(const ViewParent& parent, MiniEventModel& event, EventsPanelViewModel& panel,
                         const EventBoard& board, MiniEventsWindowController& windows)
      : MultipleViewModel(parent), _event(event), _panel(panel), _board(board), _windows(windows) {}

  // Adds 40 to the index of the event's description, so index 3 gives 43.
  int Order() const override;
  // Does nothing while the icon has no template instance.
  void SetChildIndex(int index) override;
  void PlayShowAnimation(float delay) override;
  void Tick() override;

 private:
  void HandleInstanceCreation() override;
  Awaiter<> LoadIcon();

  MiniEventModel& _event;
  EventsPanelViewModel& _panel;
  // Checked at each click, which is ignored while a step is playing.
  const EventBoard& _board;
  MiniEventsWindowController& _windows;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
};

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventIcon.h"

#include "Engine/Animation/Animation.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventsWindowController.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventBoard.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"

namespace Zendrik::Game {
namespace {
const Services<MiniEventIconViewModel> services;
}  // namespace

void MiniEventIconModel::DeclareFields(Framework::Fields<MiniEventIconModel> fields) {
  using Self = MiniEventIconModel;
  Members<&Self::IsActive, &Self::Icon, &Self::NotificationState, &Self::Timer, &Self::Body, &Self::Click>()(fields);
}

// The icons of boosts come below all other icons, in the order of the configuration.
int MiniEventIconViewModel::Order() const {
  return 40 + _event.Event.Description.Index();
}

void MiniEventIconViewModel::SetChildIndex(int index) {
  if (HasTemplateInstance()) TemplateInstance()->SetSiblingIndex(index);
}

void MiniEventIconViewModel::PlayShowAnimation(float delay) {
  ShowInstantly();
  StartTask(PlayClipAfter(Model().Body, "HUD_MiniEventIcon", delay));
}

void MiniEventIconViewModel::Tick() {
  Model().Timer.SetValue(_event.GetRemainingTime());
  Model().NotificationState.SetValue(!_event.Event.Seen.Value());
}

void MiniEventIconViewModel::HandleInstanceCreation() {
  TemplateInstance()->SetName(_event.Id());  // so that others can find the icon of this event
  FlaggedButton& button = *Model().Click.Value();
  button.Interactable.AddUniqueFlag(_panel.IconsInteractable);  // the column can block all of its icons
  OnClick(button.Button, [this] {
    if (!_board.IsStepPlaying()) Forget(_windows.ShowPopUp(_event));
  });
  StartTask(LoadIcon());
  Tick();  // shows the time that is left at once, not only in the next frame
}

Awaiter<> MiniEventIconViewModel::LoadIcon() {
  const auto* const view = co_await LoadEventView<MiniEventView>(_event.Id());
  Model().Icon.SetValue(co_await _spriteLoader.LoadAssetAsync(view->Icon));
}

}  // namespace Zendrik::Game

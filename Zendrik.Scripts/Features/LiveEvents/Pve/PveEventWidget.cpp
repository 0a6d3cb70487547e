/*
 * Gives a hunt its icon in the events panel. The view model hands the base widget the event's
 * milestones and the counter named in the event's description, then starts a task that loads the
 * icon and the palette. The view follows the palette and passes it on to a state element, so the
 * colours change when the load is done. A tap goes to the pop-up presenter.
 */
#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventWidget.h"

#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventPopUp.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {
const Register<PveEventWidgetUIComponent> classes;
const Services<PveEventWidgetFactory> services;
}  // namespace

PveEventWidgetViewModel::PveEventWidgetViewModel(PveEventModel& model, EventsPanelViewModel& panel,
                                                 const EventBoard& board, PveEventPopUpWindowUIPresenter& popUp)
    : BaseEventWidgetViewModel(model, panel, board, model.Event.Milestones,
                               board.User.GetCounter(model.Event.Description.Counter)),
      _event(model),
      _popUp(popUp) {
  ProgressBar.CollectSound = board.Audio.References.UniversalRewardAudioDescription.PveEventIconCollectSound;
  StartTask(LoadLooks());
}

Awaiter<> PveEventWidgetViewModel::LoadLooks() {
  Icon.SetValue(co_await LoadCounterIcon(_event.Event.Description.Counter));
  // The bar reuses the icon's sprite, so the counter's icon is loaded only once.
  ProgressBar.ResourceIcon.SetValue(Icon.Value());
  const auto* const view = co_await LoadEventView<PveEventView>(_event.Id());
  Palette.SetValue(view->Palette);
}

void PveEventWidgetViewModel::ShowPopUp() {
  Forget(_popUp.ShowEvent(_event));
}

void PveEventWidgetUIComponent::DeclareFields(Framework::Fields<PveEventWidgetUIComponent> fields) {
  MembersAfter<BaseEventWidgetUIComponent, &PveEventWidgetUIComponent::PaletteStateGroup>()(fields);
}

void PveEventWidgetView::BindViewModel() {
  BaseEventWidgetView::BindViewModel();
  // The casts rely on PveEventWidgetFactory, which pairs this view with exactly this view model
  // and this component.
  Follow(static_cast<PveEventWidgetViewModel&>(ViewModel()).Palette, [this](int palette) {
    static_cast<PveEventWidgetUIComponent&>(Instance()).PaletteStateGroup->SetState(palette);
  });
}

}  // namespace Zendrik::Game

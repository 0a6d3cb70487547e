/*
 * Declares the hunt's icon as a view model, a component and a view, which the factory joins into
 * one widget in the column of the events panel.
 */
#pragma once

#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventWidget.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Zendrik::Game {

struct PveEventModel;
class PveEventPopUpWindowUIPresenter;

// The icon of the hunt, at the right of the board.
class PveEventWidgetViewModel : public BaseEventWidgetViewModel {
 public:
  PveEventWidgetViewModel(PveEventModel& model, EventsPanelViewModel& panel, const EventBoard& board,
                          PveEventPopUpWindowUIPresenter& popUp);

  Property<int> Palette;

  // The panel's icons are expected in rising order, so 10 puts the hunt before the tournament,
  // which has 30.
  int Order() const override { return 10; }

 private:
  Awaiter<> LoadLooks();
  void ShowPopUp() override;

  // Both are kept by reference, so the model and the presenter must outlive this view model.
  PveEventModel& _event;
  PveEventPopUpWindowUIPresenter& _popUp;
};

struct PveEventWidgetUIComponent : BaseEventWidgetUIComponent {
  Ref<DataBinding::StateElementBase> PaletteStateGroup;

  static void DeclareFields(Framework::Fields<PveEventWidgetUIComponent> fields);
};

class PveEventWidgetView : public BaseEventWidgetView {
 public:
  using BaseEventWidgetView::BaseEventWidgetView;

 private:
  void BindViewModel() override;
};

struct PveEventWidgetFactory : ViewFactory<PveEventWidgetUIComponent, PveEventWidgetViewModel, PveEventWidgetView> {
  explicit PveEventWidgetFactory(EventsPanelViewModel& panel) : ViewFactory(panel.InColumn()) {}
};

}  // namespace Zendrik::Game

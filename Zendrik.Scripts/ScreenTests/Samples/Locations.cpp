/*
 * Shows the widget and the popup of a new location through one template. It loads the icon, fills
 * the session's NewLocationModel and then opens the view.
 */
#include "Engine/Content/Assets.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationPopup.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidget.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

template <class T>
void ShowWithNewLocation(T& screen, Stage& stage) {
  const auto icon = Engine::Assets::Current().Load<Engine::Sprite>("🌵");
  stage.Player().WaitUntil([&] { return icon.IsDone(); }, "the icon");
  // The model is the session's and both samples use it, so its values stay after a sample has
  // ended. Each run therefore sets all three again.
  NewLocationModel& location = stage.Session().Resolve<NewLocationModel>();
  location.LocationIcon.SetValue(icon.Result());
  location.LocationName.SetValue("biome_desert");
  location.NewLocationIndex.SetValue(1);
  screen.Open();
}

const Sample<NewLocationWidgetViewModel> newLocationWidget({.Show = ShowWithNewLocation});
const Sample<NewLocationPopupViewModel> newLocationPopup({.Show = ShowWithNewLocation});

}  // namespace
}  // namespace Zendrik::Game

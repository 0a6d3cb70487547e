/*
 * Shows the weapon screen with one building. The presenters get the description of the player's
 * current builder, then the view is filled from the player's own building and a look written here,
 * and the screen is shown last.
 */
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponScreen.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<WeaponScreenUIPresenter> weaponScreen({.Show = [](WeaponScreenUIPresenter& screen, Stage& stage) {
  auto& user = stage.Session().Resolve<Shared::IUser>();
  BuildingView look;
  // One id serves both the look and the lookup below, so the two describe the same building.
  look.BuildingId = "weapon_nailgun_upgrade";
  look.LocalizationNameKey = "weapon_nailgun";
  screen.InitPresenters(Shared::GetCurrentBuilder(user).Description);
  screen.FillView(user.GetBuilding(look.BuildingId), look);
  screen.ShowView();
}});

}  // namespace
}  // namespace Zendrik::Game

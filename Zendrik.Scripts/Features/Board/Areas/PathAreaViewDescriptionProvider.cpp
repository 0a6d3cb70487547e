/*
 * Finds the view description for the area of the user's current path, and holds it until a later
 * Load replaces it or the provider is destroyed.
 */
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

namespace Zendrik::Game {

const Services<PathAreaViewDescriptionProvider> services;

Awaiter<Ref<PathAreaViewDescription>> PathAreaViewDescriptionHelper::GetCurrentPathAreaViewDescription(
    Shared::IUser& user) {
  // This copy outlives the wait below, so the error can still name the requested area.
  const std::string id = user.CurrentPath().Path().PathArea;
  const auto area = co_await ViewDescriptionManager::GetViewDescription<PathAreaViewDescription>(id);
  if (!area) throw Framework::InvalidOperationError("The area '" + id + "' has no view description");
  co_return area;
}

PathAreaViewDescriptionProvider::~PathAreaViewDescriptionProvider() {
  if (_area) ViewDescriptionManager::Release(_area);
}

Awaiter<> PathAreaViewDescriptionProvider::Load() {
  const auto area = co_await PathAreaViewDescriptionHelper::GetCurrentPathAreaViewDescription(_user);
  // The old description goes only after the new one has arrived, so it stays if loading throws.
  if (_area) ViewDescriptionManager::Release(_area);
  _area = area;
}

}  // namespace Zendrik::Game

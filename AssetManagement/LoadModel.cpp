#include "AssetManagement/LoadModel.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Log/ClientDebug.h"

namespace AssetManagement {

AnyLoadUnitModel::~AnyLoadUnitModel() {
  _loaded = {};
  if (_handle.IsValid()) _handle.Release();
}

void AnyLoadUnitModel::Load() {
  _handle = _start(_key);
  if (_handle.IsDone()) return OnLoaded();  // the asset was in memory already, or can't be loaded
  _loaded = _handle.Completed().Listen(Framework::On<&AnyLoadUnitModel::OnLoaded>(this));
}

// The load is over, whether it has succeeded or not.
void AnyLoadUnitModel::OnLoaded() {
  _loaded = {};  // unsubscribes from what has called this function

  // Whoever waits for the asset may change what is on the screen. That mustn't happen while the screen's layout is
  // being calculated, so this function is called again at the end of the frame.
  if (Engine::Layout::IsRebuilding()) {
    _loaded = Engine::FrameLoop::Current()
                  .At(Engine::FramePoint::EndOfFrame)
                  .Listen(Framework::On<&AnyLoadUnitModel::OnLoaded>(this));
    return;
  }

  if (_handle.Status() != Engine::LoadStatus::Succeeded) {
    Engine::ClientDebug::Client.LogError(fmt::format("Object {} load not Succeeded", _key));
  }
  if (!Loaded()) Engine::ClientDebug::Client.LogError(fmt::format("Loaded null object for key is {}", _key));
  CallComplete();
}

// The LoadModelController listens to Loading, and loads the asset.
AnyLoadUnitModel& LoadModel::Add(std::unique_ptr<AnyLoadUnitModel> unit) {
  AnyLoadUnitModel& added = *_units.emplace_back(std::move(unit));
  Loading.Raise(added);
  return added;
}

// A unit is what Load has returned for an asset.
void LoadModel::Unload(AnyLoadUnitModel* unit) {
  if (!unit) return;
  const auto found = std::ranges::find(_units, unit, &std::unique_ptr<AnyLoadUnitModel>::get);
  if (found == _units.end()) throw Framework::KeyNotFoundError();

  const std::unique_ptr<AnyLoadUnitModel> unloaded = std::move(*found);  // destroyed at the end of this function
  _units.erase(found);
  Unloading.Raise(*unloaded);
  unloaded->Dispose();
}

void LoadModelController::Activate() {
  _loading = _model.Loading.Listen(Framework::On<&LoadModelController::OnLoading>(this));
}

}  // namespace AssetManagement

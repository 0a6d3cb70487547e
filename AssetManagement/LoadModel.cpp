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
  if (_handle.IsDone()) return OnLoaded();
  _loaded = _handle.Completed().Listen(Framework::On<&AnyLoadUnitModel::OnLoaded>(this));
}

void AnyLoadUnitModel::OnLoaded() {
  _loaded = {};
  // Whoever waits may change the interface, which a layout that is under way would not survive.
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

AnyLoadUnitModel& LoadModel::Add(std::unique_ptr<AnyLoadUnitModel> unit) {
  AnyLoadUnitModel& added = *_units.emplace_back(std::move(unit));
  Loading.Raise(added);
  return added;
}

void LoadModel::Unload(AnyLoadUnitModel* unit) {
  if (!unit) return;
  const auto found = std::ranges::find(_units, unit, &std::unique_ptr<AnyLoadUnitModel>::get);
  if (found == _units.end()) throw Framework::KeyNotFoundError();
  const std::unique_ptr<AnyLoadUnitModel> unloaded = std::move(*found);
  _units.erase(found);
  Unloading.Raise(*unloaded);
  unloaded->Dispose();
}

void LoadModelController::Activate() {
  _loading = _model.Loading.Listen(Framework::On<&LoadModelController::OnLoading>(this));
}

}  // namespace AssetManagement

#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

#include <fmt/format.h>

#include "Engine/Content/Assets.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"

namespace Zendrik::Game {

ViewFactoryBase::ViewFactoryBase() = default;
ViewFactoryBase::ViewFactoryBase(ViewParentConfigData config) : _config(std::move(config)) {}
ViewFactoryBase::~ViewFactoryBase() = default;

// Usually, the factory's row in Content/Screens/ names the template.
ScreenRow ViewFactoryBase::ChooseTemplate() const {
  const bool isNamedByCode = _config && !_config->AssetKey.empty();
  if (!isNamedByCode) return ScreenContext::Current().Rows.Get(typeid(*this));

  ScreenRow row;
  row.Template = _config->AssetKey;
  row.AudioContainerKey = _config->AudioContainerKey;
  return row;
}

// Loads the template, copies it, and makes a view that joins the copy to the view model.
Awaiter<std::unique_ptr<ViewBase>> ViewFactoryBase::CreateAnyAsync(ViewModelBase& viewModel,
                                                                   Framework::CancellationToken token) {
  const ScreenRow row = ChooseTemplate();

  bool isViewModelDestroyed = false;
  const Framework::Listener watch(viewModel._destroyed, [&] { isViewModelDestroyed = true; });
  const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
  co_await Engine::WasCancelled(OrCancelled(source.Done(), token));  // a cancelled token ends the wait without an error
  if (token.IsCancelled() || isViewModelDestroyed) {
    source.ReleaseWhenDone();
    co_return nullptr;
  }
  if (!source.Result()) Engine::Logger::LogError("[ViewFactory] Failed to load Addressable: " + row.Template);

  // Code may have given the factory a parent for its views (_config). Otherwise, the row names a layer of the screen.
  // If the template couldn't be loaded, SpawnView returns null.
  Engine::Object* const instance = _config ? SpawnView(source, _config->Parent()) : SpawnView(source, row);
  if (!instance) co_return nullptr;
  co_return MakeViewOf(*instance, viewModel, row);
}

// `instance` is a copy of the template that `row` names.
std::unique_ptr<ViewBase> ViewFactoryBase::MakeViewOf(Engine::Object& instance, ViewModelBase& viewModel,
                                                      const ScreenRow& row) {
  viewModel.AudioContainerKey = row.AudioContainerKey;
  std::unique_ptr<ViewBase> view(CreateAnyView(viewModel, instance));
  if (!view) {
    Engine::Logger::LogError(fmt::format("[ViewFactory] Prefab {0} does not contain {1} component!", row.Template,
                                         Framework::TypeName(ComponentClass())));
    Destroy(instance);
    return nullptr;
  }
  view->_ownsInstance = true;  // the copy is destroyed together with the view
  view->Bind();
  return view;
}

PopUpLifeCycle::PopUpLifeCycle(ViewFactoryBase& factory, ViewModelBase& viewModel)
    : _viewModel(viewModel), _factory(factory) {}

PopUpLifeCycle::~PopUpLifeCycle() {
  _tasks.Stop();
  _stopCreation.Cancel();
}

Awaiter<> PopUpLifeCycle::EnsureView() {
  const bool hasView = _view && !_view->IsDisposed();
  if (hasView) return Framework::ToAsync();

  const bool isBeingMade = _creation && !_creation->IsCompleted();
  if (!isBeingMade) _creation = _tasks.Own(Create(_stopCreation.Token()));
  return *_creation;
}

// RemovePopUp cancels the token if the view isn't needed any more.
Awaiter<> PopUpLifeCycle::Create(Framework::CancellationToken token) {
  std::unique_ptr<ViewBase> view = co_await _factory.CreateAnyAsync(_viewModel, token);
  token.ThrowIfCancelled();
  _view = std::move(view);
}

void PopUpLifeCycle::RemovePopUp() {
  // Those who still wait for the view get a CancelledError.
  _creation.reset();
  std::exchange(_stopCreation, {}).Cancel();

  // Also close a popup that waits until the game behind it is blurred, for it would be shown then.
  const auto* const blurred = dynamic_cast<const BlurDemand*>(&_viewModel);
  const bool isWaitingForBlur = blurred && blurred->IsDemandingBlur();
  if (_viewModel.IsShown().Value() || isWaitingForBlur) _viewModel.Close();

  const std::unique_ptr<ViewBase> view = std::move(_view);
  if (view) view->Destroy();
}

}  // namespace Zendrik::Game

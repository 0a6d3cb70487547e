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
ViewFactoryBase::ViewFactoryBase(ViewParentConfigData config) : _underParent(std::move(config)) {}
ViewFactoryBase::~ViewFactoryBase() = default;

Awaiter<std::unique_ptr<ViewBase>> ViewFactoryBase::CreateAnyAsync(ViewModelBase& viewModel,
                                                                   Framework::CancellationToken token) {
  const bool hasOwnKey = _underParent && !_underParent->AssetKey.empty();
  const ScreenRow row = hasOwnKey ? ScreenRow{.Class = {},
                                              .Template = _underParent->AssetKey,
                                              .AudioContainerKey = _underParent->AudioContainerKey,
                                              .Model = {}}
                                  : ScreenContext::Current().Rows.Get(typeid(*this));
  bool isViewModelGone = false;
  const Framework::Listener watch(viewModel._destroyed, [&] { isViewModelGone = true; });

  const Engine::LoadHandle<Engine::Object> source = Engine::Assets::Current().Load<Engine::Object>(row.Template);
  co_await Engine::WasCancelled(OrCancelled(source.Done(), token));
  if (token.IsCancelled() || isViewModelGone) {
    source.ReleaseWhenDone();
    co_return nullptr;
  }
  if (!source.Result()) Engine::Logger::LogError("[ViewFactory] Failed to load Addressable: " + row.Template);
  Engine::Object* const instance = _underParent ? SpawnView(source, _underParent->Parent()) : SpawnView(source, row);
  if (!instance) co_return nullptr;

  viewModel.AudioContainerKey = row.AudioContainerKey;
  std::unique_ptr<ViewBase> view(CreateAnyView(viewModel, *instance));
  if (!view) {
    Engine::Logger::LogError(fmt::format("[ViewFactory] Prefab {0} does not contain {1} component!", row.Template,
                                         Framework::TypeName(ComponentClass())));
    Destroy(*instance);
    co_return nullptr;
  }
  view->_ownsInstance = true;
  view->Bind();
  co_return view;
}

PopUpLifeCycle::PopUpLifeCycle(ViewFactoryBase& factory, ViewModelBase& viewModel)
    : _viewModel(viewModel), _factory(factory) {}

PopUpLifeCycle::~PopUpLifeCycle() {
  _tasks.Stop();
  _removal.Cancel();
}

Awaiter<> PopUpLifeCycle::EnsureView() {
  if (_view && !_view->IsDisposed()) return Framework::ToAsync();
  if (!_creation || _creation->IsCompleted()) _creation = _tasks.Own(Create(_removal.Token()));
  return *_creation;
}

Awaiter<> PopUpLifeCycle::Create(Framework::CancellationToken token) {
  std::unique_ptr<ViewBase> view = co_await _factory.CreateAnyAsync(_viewModel, token);
  token.ThrowIfCancelled();
  _view = std::move(view);
}

void PopUpLifeCycle::RemovePopUp() {
  _creation.reset();
  std::exchange(_removal, {}).Cancel();
  const auto* const blurred = dynamic_cast<const BlurDemand*>(&_viewModel);
  if (_viewModel.IsShown().Value() || (blurred && blurred->IsDemandingBlur())) _viewModel.Close();
  if (const std::unique_ptr<ViewBase> view = std::move(_view)) view->Destroy();
}

}  // namespace Zendrik::Game

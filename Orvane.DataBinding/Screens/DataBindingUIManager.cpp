#include "Orvane.DataBinding/Screens/DataBindingUIManager.h"

#include <set>

#include "Engine/Application/Screen.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Graphics.h"

namespace DataBinding {
namespace {

DataBindingUIManager* currentManager = nullptr;  // set between Initialize and Dispose

const std::type_info& ModelTypeOf(const DataBindingViewModelData& data) {
  const ModelAsset& model = *data.Model;
  return typeid(model);
}

}  // namespace

void DataBindingUIManager::Initialize(std::function<Engine::Camera&()> mainCamera,
                                      Framework::FunctionRef<Singletons()> makeSingletons) {
  if (currentManager) throw Framework::InvalidOperationError("A second singleton instance was created.");

  // A view model's data is found by the class of its model, so each class may stand in a list only once.
  for (const auto* list : {&SingletonViewModelsData, &MultipleViewModelsData}) {
    std::set<std::type_index> models;
    for (const DataBindingViewModelData& data : *list) {
      if (!models.insert(ModelTypeOf(data)).second) throw Framework::DuplicateKeyError();
    }
  }

  currentManager = this;  // before the singletons are made, for they ask the manager for their data

  // A still picture can replace the scene behind a screen. The main camera draws it into this texture.
  _renderTexture = std::make_unique<Engine::RenderTexture>(Engine::Screen::Size);
  if (BackgroundRawImage) BackgroundRawImage->SetTexture(_renderTexture.get());
  _mainCamera = std::move(mainCamera);

  _singletons = makeSingletons();
}

void DataBindingUIManager::Dispose() {
  if (currentManager != this) return;
  for (const auto& [type, singleton] : _singletons) singleton->ReleaseInstanceIfRequired();
  _singletons.clear();

  // Take each view model out of the list before its view is destroyed, because this may destroy other view models.
  while (!_multiples.empty()) {
    IDataBindingMultipleViewModel* const viewModel = _multiples.begin()->second;
    _multiples.erase(_multiples.begin());
    viewModel->ReleaseInstanceIfRequired();
  }
  _renderTexture.reset();
  currentManager = nullptr;
}

bool DataBindingUIManager::Exists() {
  return currentManager != nullptr;
}

DataBindingUIManager& DataBindingUIManager::Instance() {
  if (!currentManager) throw Framework::InvalidOperationError("There is no DataBindingUIManager.");
  return *currentManager;
}

// A frozen background is a picture of the scene in place of the scene itself.
void DataBindingUIManager::SetBackgroundIsFrozen(bool isFrozen) {
  if (isFrozen) UpdateRenderTexture();
  BackgroundRawImage->SetEnabled(isFrozen);
  MainCamera().SetEnabled(!isFrozen);
}

void DataBindingUIManager::UpdateRenderTexture() {
  Engine::Camera& camera = MainCamera();
  camera.Target = _renderTexture.get();
  Engine::Graphics::Current().Render(camera);
  camera.Target = nullptr;
}

const DataBindingViewModelData& DataBindingUIManager::DataOf(const std::type_info& model, bool isSingleton) const {
  for (const DataBindingViewModelData& data : isSingleton ? SingletonViewModelsData : MultipleViewModelsData) {
    if (ModelTypeOf(data) == model) return data;
  }
  throw Framework::KeyNotFoundError();
}

void DataBindingUIManager::Register(IDataBindingMultipleViewModel& viewModel) {
  if (!_multiples.emplace(viewModel.Id(), &viewModel).second) throw Framework::DuplicateKeyError();
}

void DataBindingUIManager::Unregister(const IDataBindingMultipleViewModel& viewModel) {
  const auto found = _multiples.find(viewModel.Id());
  // After Dispose, another view model may have got the same id. That one must stay registered.
  const bool isRegistered = found != _multiples.end() && found->second == &viewModel;
  if (isRegistered) _multiples.erase(found);
}

}  // namespace DataBinding

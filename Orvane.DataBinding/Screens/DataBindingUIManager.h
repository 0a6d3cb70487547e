#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "Engine/Content/AssetReference.h"
#include "Engine/Interface/Image.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Orvane.DataBinding/Screens/DataBindingViewModel.h"

namespace Engine {
class Camera;
}

namespace DataBinding {

// Says from what template the view for a model is made:
//
//   [{ "GiftModel": {} }, "GiftPopup", "#Popups"]
//
// Here the view of a GiftModel is made from the template "GiftPopup", and becomes a child of the object "Popups". If
// there can be several such views, the parent is left out, because each view model knows its own.
struct DataBindingViewModelData {
  Ref<ModelAsset> Model;
  Engine::AssetReference<Engine::Object> Template;
  Ref<Engine::Object> Parent;

  using Self = DataBindingViewModelData;
  static constexpr Members<&Self::Model, &Self::Template, &Self::Parent> DeclareFields{};
};

// Knows from what templates the views are made, and finds the view models (DataBindingViewModel.h). A singleton, which
// is the only view model of its class, is found by its class. All others are found by their ids. A program keeps the
// manager as a field of one of its components, so that a JSON file can fill the manager's lists.
class DataBindingUIManager {
 public:
  using Singletons = std::map<std::type_index, std::unique_ptr<DataBindingViewModel>>;

  std::vector<DataBindingViewModelData> SingletonViewModelsData, MultipleViewModelsData;
  Ref<Engine::RawImage> BackgroundRawImage;

  ~DataBindingUIManager() { Dispose(); }

  // `makeSingletons` creates the view models that exist only once. Throws an InvalidOperationError if there is a
  // current manager already, and a DuplicateKeyError if one of the lists above has the same class of model twice.
  void Initialize(std::function<Engine::Camera&()> mainCamera, Framework::FunctionRef<Singletons()> makeSingletons);
  // Destroys the views of all view models, and the singletons themselves.
  void Dispose();
  static bool Exists();
  // Throws an InvalidOperationError if there is no current manager.
  static DataBindingUIManager& Instance();

  Engine::Camera& MainCamera() const { return _mainCamera(); }
  // While the background is frozen, the camera is off, and an image shows what the camera saw last. That saves drawing
  // the scene behind a screen.
  bool BackgroundIsFrozen() const { return BackgroundRawImage->IsEnabled(); }
  void SetBackgroundIsFrozen(bool isFrozen);
  // Draws the scene once into the background image.
  void UpdateRenderTexture();

  // Throws a KeyNotFoundError if there is no entry for this class of model.
  const DataBindingViewModelData& DataOf(const std::type_info& model, bool isSingleton) const;
  // Both functions throw a KeyNotFoundError if there is no such view model, and an InvalidCastError if it is not a T.
  template <class T>
  T& Get() const {
    const auto found = _singletons.find(typeid(T));
    return As<T>(found == _singletons.end() ? nullptr : found->second.get());
  }
  template <class T>
  T& Get(const std::string& id) const {
    return As<T>(Contains(id) ? _multiples.at(id) : nullptr);
  }

  // Throws a DuplicateKeyError if another view model has the same id.
  void Register(IDataBindingMultipleViewModel& viewModel);
  void Unregister(const IDataBindingMultipleViewModel& viewModel);
  bool Contains(const std::string& id) const { return _multiples.contains(id); }

  using Self = DataBindingUIManager;
  static constexpr Members<&Self::SingletonViewModelsData, &Self::MultipleViewModelsData, &Self::BackgroundRawImage>
      DeclareFields{};

 private:
  template <class T>
  static T& As(DataBindingViewModel* viewModel) {
    if (!viewModel) throw Framework::KeyNotFoundError();
    T* const typed = dynamic_cast<T*>(viewModel);
    if (!typed) throw Framework::InvalidCastError();
    return *typed;
  }

  std::function<Engine::Camera&()> _mainCamera;
  std::unique_ptr<Engine::RenderTexture> _renderTexture;
  std::map<std::string, IDataBindingMultipleViewModel*> _multiples;
  Singletons _singletons;
};

}  // namespace DataBinding

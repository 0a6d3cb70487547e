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

// [{ "GiftModel": {} }, "GiftPopup", "#Popups"]; only a singleton has its parent here.
struct DataBindingViewModelData {
  Ref<ModelAsset> Model;
  Engine::AssetReference<Engine::Object> Template;
  Ref<Engine::Object> Parent;

  using Self = DataBindingViewModelData;
  static constexpr Members<&Self::Model, &Self::Template, &Self::Parent> DeclareFields{};
};

// Knows the records of the view models in DataBindingViewModel.h, and those that live. It is a stored field of its
// host.
class DataBindingUIManager {
 public:
  using Singletons = std::map<std::type_index, std::unique_ptr<DataBindingViewModel>>;

  std::vector<DataBindingViewModelData> SingletonViewModelsData, MultipleViewModelsData;
  Ref<Engine::RawImage> BackgroundRawImage;

  ~DataBindingUIManager() { Dispose(); }

  // Throws while another is initialized, and for two records of one model in a list.
  void Initialize(std::function<Engine::Camera&()> mainCamera, Framework::FunctionRef<Singletons()> makeSingletons);
  // Every view model gives up its instance; the singletons are destroyed.
  void Dispose();
  static bool Exists();
  // Throws without one.
  static DataBindingUIManager& Instance();

  Engine::Camera& MainCamera() const { return _mainCamera(); }
  // Frozen, the background image shows a still of the scene, and the camera is off.
  bool BackgroundIsFrozen() const { return BackgroundRawImage->IsEnabled(); }
  void SetBackgroundIsFrozen(bool isFrozen);
  void UpdateRenderTexture();

  // These throw when there is none, or one of another class.
  const DataBindingViewModelData& DataOf(const std::type_info& model, bool isSingleton) const;
  template <class T>
  T& Get() const {
    const auto found = _singletons.find(typeid(T));
    return As<T>(found == _singletons.end() ? nullptr : found->second.get());
  }
  template <class T>
  T& Get(const std::string& id) const {
    return As<T>(Contains(id) ? _multiples.at(id) : nullptr);
  }

  // Throws for an id that is taken.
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

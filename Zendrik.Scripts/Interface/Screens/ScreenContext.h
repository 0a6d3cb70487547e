#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Engine/Log/Log.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/Screens/BackButton.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenRows.h"
#include "Zendrik.Scripts/Interface/Screens/UILayerStackManager.h"

namespace Zendrik::Game {

class UIPresenterService;
class UIViewModelService;

// What all screens of a run share, and find without being handed it. The root scope has the one there is, and offers
// its parts as services. It brings the layer canvases (Content/Interface/Layers.json) and takes them with it.
class ScreenContext {
 public:
  ScreenContext();
  ~ScreenContext();

  // Throws without one.
  static ScreenContext& Current();
  static ScreenContext* TryCurrent() { return _current; }

  const ScreenStorage Rows;
  BackButtonStackResolver BackButton;
  AvailableForPopupViewObserver Popups;
  UILayerStackManager& Layers() const { return *_layers; }
  UIViewModelService& ViewModels() const { return *_viewModels; }
  UIPresenterService& Presenters() const { return *_presenters; }

  // A screen that has a row opens (true) or closes.
  Engine::Signal<const std::string&, bool> DialogSound;
  static void CallSound(const std::optional<std::string>& audioContainerKey, bool isShow);

 private:
  static inline ScreenContext* _current = nullptr;

  Ref<UILayerStackManager> _layers;
  std::unique_ptr<UIViewModelService> _viewModels;
  std::unique_ptr<UIPresenterService> _presenters;
  BackButtonController _backKey{BackButton};
};

}  // namespace Zendrik::Game

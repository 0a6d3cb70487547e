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

// What all screens share, such as their layers. There is only one ScreenContext. Base classes of screens get it by
// Current, so that not every screen has to pass it to them.
class ScreenContext {
 public:
  ScreenContext();
  ~ScreenContext();

  // If there is no ScreenContext, Current throws an InvalidOperationError, and TryCurrent returns null.
  static ScreenContext& Current();
  static ScreenContext* TryCurrent() { return _current; }

  const ScreenStorage Rows;
  BackButtonStackResolver BackButton;
  AvailableForPopupViewObserver Popups;
  UILayerStackManager& Layers() const { return *_layers; }
  UIViewModelService& ViewModels() const { return *_viewModels; }
  UIPresenterService& Presenters() const { return *_presenters; }

  // Raised when a screen is shown (true) or hidden (false), with the AudioContainerKey of its row, which names the
  // sounds to play.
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

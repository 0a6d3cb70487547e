#pragma once

#include <functional>
#include <map>
#include <memory>
#include <typeindex>

#include "Zendrik.Scripts/ScreenTests/Stage.h"

// A screen that has a row is tried as it is. One that takes data says how it is given some, in its feature's file of
// Samples/. The class is that of the view model or the presenter:
//
//   const Sample<GiftViewModel> gift({.Show = [](GiftViewModel& screen, Stage&) { screen.ShowGift("supply", 120); }});
//   const Sample<GiftItemViewModel> item({.Make = [](Stage& stage) { return new GiftItemViewModel(stage.Parent()); }});
namespace Zendrik::Game {

struct AnySample {
  using Screen = Engine::IDisposable;

  std::function<Screen*(Stage&)> Make;
  std::function<void(Screen&, Stage&)> Show;
  bool IsClosedByOwner = false, IgnoresBackKey = false;

  static std::map<std::type_index, AnySample>& All() {
    static std::map<std::type_index, AnySample> all;
    return all;
  }
};

template <class T>
struct Sample {
  struct Steps {
    // A new one, for a class whose constructor takes more than services.
    T* (*Make)(Stage&) = nullptr;
    // In place of the plain show. A presenter has its view by then. It may step the stage's frames to wait.
    void (*Show)(T&, Stage&) = nullptr;
    // Its close button and the back key only tell somebody who is not here.
    bool IsClosedByOwner = false;
    // It takes the back key, and stays.
    bool IgnoresBackKey = false;
  };

  explicit Sample(Steps steps) {
    AnySample& sample = AnySample::All()[typeid(T)];
    sample.IsClosedByOwner = steps.IsClosedByOwner;
    sample.IgnoresBackKey = steps.IgnoresBackKey;
    if (steps.Make) sample.Make = steps.Make;
    if (steps.Show)
      sample.Show = [steps](AnySample::Screen& screen, Stage& stage) { steps.Show(static_cast<T&>(screen), stage); };
  }
};

}  // namespace Zendrik::Game

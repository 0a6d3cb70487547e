#pragma once

#include <memory>

#include "Zendrik.Scripts/Interface/Screens/ScreenRows.h"
#include "Zendrik.Scripts/ScreenTests/Stage.h"

namespace Zendrik::Game {

// The screen of a row, whatever its generation.
class Subject {
 public:
  // Null for a row without a template. Throws when the row names no class that can be had.
  static std::unique_ptr<Subject> Of(const ScreenRow& row, Stage& stage);
  virtual ~Subject() = default;

  // With its sample, where it has one; it may step frames.
  virtual void Show() = 0;
  // Starts to load its view, and to show it unless that takes a sample. It does not wait.
  virtual void BeginToShow() = 0;
  virtual void Hide() = 0;
  virtual void Release() = 0;
  virtual void Dispose() = 0;
  // Null without a view.
  virtual Engine::Object* View() const = 0;
  bool ClosesItself() const;
  bool HeedsBackKey() const;

 private:
  // Null for a template that is tried without its class.
  virtual const Engine::IDisposable* Screen() const = 0;
};

}  // namespace Zendrik::Game

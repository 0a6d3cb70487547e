#include "Engine/Application/Application.h"

#include <utility>

namespace Engine {
namespace {

Application* CurrentApplication = nullptr;

}  // namespace

Application::Application(const ApplicationOptions& options) : _files(options.DataFolder), _preferences(_files) {
  CurrentApplication = this;
}

Application::~Application() {
  Quitting.Raise();
  Guard([this] { _preferences.Save(); });
  CurrentApplication = nullptr;
}

Application& Application::Current() {
  if (!CurrentApplication) throw Framework::InvalidOperationError("There is no application.");
  return *CurrentApplication;
}

void Application::SetFocus(bool hasFocus) {
  if (std::exchange(_hasFocus, hasFocus) != hasFocus) FocusChanged.Raise(hasFocus);
}

void Application::SetPaused(bool isPaused) {
  if (std::exchange(_isPaused, isPaused) != isPaused) PauseChanged.Raise(isPaused);
}

}  // namespace Engine

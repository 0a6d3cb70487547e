#include "Engine/Application/Application.h"

#include "Engine/Geometry/Random.h"

namespace Engine {
namespace {

Application* CurrentApplication = nullptr;

}  // namespace

Application::Application(const ApplicationOptions& options)
    : _folder(options.DataFolder),
      _files(options.DataFolder / "Files"),
      _preferences(_folder),
      _interface(_frames, options.ContentFolder),
      _assets(options.ContentFolder) {
  CurrentApplication = this;
  Random::Seed(0);  // every run begins with the same random numbers
  Class::ReportNamesakes();

  _rendering = _frames.At(FramePoint::Render).Listen(Framework::On<&Graphics::RenderFrame>(&_graphics));
  _passes[0] = _frames.At(FramePoint::Update).Listen(Framework::On<&Engine::World::Update>(&_world));
  _passes[1] = _frames.At(FramePoint::LateUpdate).Listen(Framework::On<&Engine::World::LateUpdate>(&_world));
  _passes[2] = _frames.At(FramePoint::Cleanup).Listen(Framework::On<&Engine::World::EndFrame>(&_world));
  _passes[3] = _frames.At(FramePoint::Cleanup).Listen(Framework::On<&Engine::Assets::FreeUnused>(&_assets));
  _passes[4] = _frames.At(FramePoint::Cleanup).Listen(Framework::On<&Engine::Preferences::SaveNews>(&_preferences));
}

Application::~Application() {
  End();
  _world.Close();  // now, because its objects use the other parts of the application until they are destroyed
  Guard([this] { _preferences.Save(); });  // again, because these objects may have changed them
  CurrentApplication = nullptr;
}

void Application::Run() {
  _frames.Run();
  End();
}

void Application::Run(int frames) {
  _frames.Run(frames);
  End();
}

void Application::End() {
  if (_hasEnded) return;
  _hasEnded = true;
  _world.Quit();
  Quitting.Raise();
  Guard([this] { _preferences.Save(); });  // last, with what the calls above have still changed
}

Application& Application::Current() {
  if (!CurrentApplication) throw Framework::InvalidOperationError("There is no application.");
  return *CurrentApplication;
}

void Application::SetFocus(bool hasFocus) {
  if (_hasFocus == hasFocus) return;
  _hasFocus = hasFocus;
  FocusChanged.Raise(hasFocus);
}

void Application::SetPaused(bool isPaused) {
  if (_isPaused == isPaused) return;
  _isPaused = isPaused;
  _world.Pause(isPaused);
  PauseChanged.Raise(isPaused);
}

}  // namespace Engine

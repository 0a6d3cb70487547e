#include "Zendrik.Scripts/Session/Development/DebugLogger.h"

#include "Engine/Interface/Canvas.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Session/Development/DebugMessageLog.h"

namespace Zendrik::Game {
namespace {

class DummyLogger final : public IDebugLogger {
 public:
  bool IsActiveDebugInfo() const override { return false; }
  IDebugMessageLog& LogWorld(std::string_view, const LogParams&) override { return _empty; }
  IDebugMessageLog& LogWorld(std::string_view, const LookToCameraLogParams&) override { return _empty; }
  IDebugMessageLog& LogWorld(std::string_view, const RotationFixedLogParams&) override { return _empty; }
  IDebugMessageLog& LogCanvas(std::string_view, const LogParams&) override { return _empty; }

 private:
  struct EmptyDebugMessageLog final : IDebugMessageLog {
    void SetText(std::string_view) override {}
  } _empty;
};

// Its labels lie beside the main camera, which outlasts every scene that they speak of.
class LabelLogger final : public IDebugLogger, public Engine::ILateTickable {
 public:
  bool IsActiveDebugInfo() const override { return true; }
  IDebugMessageLog& LogWorld(std::string_view text, const LogParams& params) override {
    return InWorld(text, ObjectDebugData(params));
  }
  IDebugMessageLog& LogWorld(std::string_view text, const LookToCameraLogParams& params) override {
    return InWorld(text, LookToCameraDebugData(params, Camera()));
  }
  IDebugMessageLog& LogWorld(std::string_view text, const RotationFixedLogParams& params) override {
    return InWorld(text, RotationFixedDebugData(params, Engine::Rotation::FromEuler(params.Angle)));
  }
  IDebugMessageLog& LogCanvas(std::string_view text, const LogParams& params) override {
    if (!_onScreen) {
      Engine::Object& screen = AddRoot("Debug labels of the screen");
      screen.Add<Engine::Canvas>().SortingOrder = 30'000;
      _onScreen.emplace(MakePattern<DebugMessageLogCanvas>(screen, "400x200"), screen);
    }
    return _onScreen->Add(text, CanvasDebugData(params, Camera(), Engine::Rectangle::Of(*_onScreen->Root)));
  }

  void LateTick() override {
    for (std::optional<Labels>* labels : {&_inWorld, &_onScreen}) {
      if (*labels) (*labels)->Manager.Refresh(true);
    }
  }

 private:
  struct Labels {
    Labels(Engine::Object& pattern, Engine::Object& root) : Root(root), Copies(pattern, root) {}

    IDebugMessageLog& Add(std::string_view text, DebugData data) {
      const auto& [size, alignment] = std::pair(data.Params.TextSize, data.Params.Alignment);
      BaseDebugMessageLog& label = *Manager.Rent(std::move(data)).Component;
      label.Setup(text, size, alignment);
      return label;
    }

    Engine::Ref<Engine::Object> Root;
    Pool Copies;
    DebugMessageLogManager Manager{Copies};
  };

  static Engine::Camera& Camera() { return *Engine::Camera::Main(); }
  static Engine::Object& AddRoot(std::string name) { return Camera().Owner().Scene()->Add(std::move(name)); }

  template <class TLabel>
  static Engine::Object& MakePattern(Engine::Object& root, std::string_view area) {
    Engine::Object& pattern = root.AddChild("Label");
    pattern.SetActive(false);
    Engine::Rectangle::Of(pattern).SetPlace(area);
    auto& text = pattern.Add<Engine::Text>();
    text.SetOutline(3, {0, 0, 0, 1});
    text.RaycastTarget = false;
    pattern.Add<TLabel>().Text = text;
    return pattern;
  }

  IDebugMessageLog& InWorld(std::string_view text, DebugData data) {
    if (!_inWorld) {
      Engine::Object& root = AddRoot("Debug labels of the world");
      Engine::Object& pattern = MakePattern<DebugMessageLogWorld>(root, "400x100");
      pattern.Add<Engine::Canvas>().Mode = Engine::RenderMode::WorldSpace;
      pattern.SetLocalScale({0.01f, 0.01f, 0.01f});
      _inWorld.emplace(pattern, root);
    }
    // Letters are drawn at their size, and these would be too small to read.
    if (data.Params.TextSize) *data.Params.TextSize *= 10;
    return _inWorld->Add(text, std::move(data));
  }

  std::optional<Labels> _inWorld, _onScreen;
};

const Engine::Services<DummyLogger, LabelLogger> services;

const Engine::ServiceGroup debugLogger(
    "DebugLogger",
    [](Engine::ScopeBuilder& builder) {
      IDebugLogger::ShowsLabels ? builder.Add<LabelLogger>() : builder.Add<DummyLogger>();
    },
    &typeid(IDebugLogger));

}  // namespace
}  // namespace Zendrik::Game

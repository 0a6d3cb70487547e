#pragma once

#include <vector>

#include "Zendrik.Scripts/Common/Pools/Pool.h"
#include "Zendrik.Scripts/Session/Development/DebugLogger.h"

namespace Engine {
class Camera;
class Rectangle;
}  // namespace Engine

// The labels of a debug logger that shows them, and where they stand.
namespace Zendrik::Game {

struct DebugData {
  LogParams Params;
  std::function<Engine::Vector3(const Engine::Vector3& point)> ToPosition;  // from the object's place and the offset
  std::function<Engine::Rotation()> GetRotation;

  Engine::Vector3 GetPosition() const { return ToPosition(Params.ObjectLinked->Position() + Params.PositionOffset); }
};
// Turned as the object is, as the camera is, or always alike.
DebugData ObjectDebugData(const LogParams& params);
DebugData LookToCameraDebugData(const LogParams& params, Engine::Camera& camera);
DebugData RotationFixedDebugData(const LogParams& params, const Engine::Rotation& rotation);
// On a canvas, counted from its middle.
DebugData CanvasDebugData(const LogParams& params, Engine::Camera& camera, Engine::Rectangle& canvas);

class BaseDebugMessageLog : public Engine::Component, public IDebugMessageLog {
 public:
  Engine::Ref<Engine::Text> Text;

  void Setup(std::string_view text, std::optional<float> textSize, std::optional<Engine::Alignment> alignment);
  void SetText(std::string_view text) override { Text->SetText(text); }
  virtual void UpdatePosition(const Engine::Vector3& position) = 0;
  virtual void UpdateRotation(const Engine::Rotation& rotation) = 0;

  static constexpr Framework::Members<&BaseDebugMessageLog::Text> DeclareFields;
};

struct DebugMessageLogWorld final : BaseDebugMessageLog {
  void UpdatePosition(const Engine::Vector3& position) override { Owner().SetPosition(position); }
  void UpdateRotation(const Engine::Rotation& rotation) override { Owner().SetRotation(rotation); }
};

struct DebugMessageLogCanvas final : BaseDebugMessageLog {
  void UpdatePosition(const Engine::Vector3& position) override;
  void UpdateRotation(const Engine::Rotation&) override {}
};

// Keeps the labels of one pool with their objects, until each may be disposed or its object is gone.
class DebugMessageLogManager {
 public:
  using Label = PooledTypedObject<BaseDebugMessageLog>;

  explicit DebugMessageLogManager(Pool& pool) : _pool(pool) {}

  Label Rent(DebugData data);
  // All of them. Those that are done go back to the pool with the next call.
  void Refresh(bool isActive);
  // One, which goes back at once.
  void Refresh(bool isActive, const Label& label);

 private:
  struct Entry {
    Label Rented;
    DebugData Data;
    bool IsDone = false;
  };
  static void Place(Entry& entry, bool isActive);
  static bool TryReturn(const Entry& entry);

  Pool& _pool;
  std::vector<Entry> _debugObjectLogs;
};

}  // namespace Zendrik::Game

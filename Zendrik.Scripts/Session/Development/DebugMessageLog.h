#pragma once

#include <vector>

#include "Zendrik.Scripts/Common/Pools/Pool.h"
#include "Zendrik.Scripts/Session/Development/DebugLogger.h"

namespace Engine {
class Camera;
class Rectangle;
}  // namespace Engine

// Labels that developers attach to the objects of a scene, and a class that keeps each label beside its object.
namespace Zendrik::Game {

// Says where a label stands and how it is turned.
struct DebugData {
  LogParams Params;
  // Returns where the label stands. `point` is the position of the label's object plus the offset.
  std::function<Engine::Vector3(const Engine::Vector3& point)> ToPosition;
  std::function<Engine::Rotation()> GetRotation;

  Engine::Vector3 GetPosition() const { return ToPosition(Params.ObjectLinked->Position() + Params.PositionOffset); }
};
// Return the data of a label that stands in the scene. ObjectDebugData turns the label like its object,
// LookToCameraDebugData turns it like the camera, and RotationFixedDebugData always keeps the given rotation.
DebugData ObjectDebugData(const LogParams& params);
DebugData LookToCameraDebugData(const LogParams& params, Engine::Camera& camera);
DebugData RotationFixedDebugData(const LogParams& params, const Engine::Rotation& rotation);
// Returns the data of a label on the screen. Its position is counted from the middle of the canvas.
DebugData CanvasDebugData(const LogParams& params, Engine::Camera& camera, Engine::Rectangle& canvas);

// The component of a label.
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

// Moves the labels of one pool with their objects. A label goes back to the pool when its CanDispose returns true or
// its object is destroyed.
class DebugMessageLogManager {
 public:
  using Label = PooledTypedObject<BaseDebugMessageLog>;

  explicit DebugMessageLogManager(Pool& pool) : _pool(pool) {}

  // Takes a label from the pool.
  Label Rent(DebugData data);
  // Moves all labels. If `isActive` is false, they are hidden. A label that is no longer needed goes back to the pool
  // at the next call.
  void Refresh(bool isActive);
  // Moves one label. If it is no longer needed, it goes back to the pool at once.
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

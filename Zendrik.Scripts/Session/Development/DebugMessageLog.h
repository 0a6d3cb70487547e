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
  std::function<Engine::Vector3(const Engine::Vector3& point)> ToPosition;
  std::function<Engine::Rotation()> GetRotation;

  Engine::Vector3 GetPosition() const { return ToPosition(Params.ObjectLinked->Position() + Params.PositionOffset); }
};
// These labels stand in the scene. ObjectDebugData turns the label like its object.
DebugData ObjectDebugData(const LogParams& params);
DebugData LookToCameraDebugData(const LogParams& params, Engine::Camera& camera);
DebugData RotationFixedDebugData(const LogParams& params, const Engine::Rotation& rotation);
// This label lies flat on the screen.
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

  Label Rent(DebugData data);
  // If `areLabelsOn` is false, the labels are hidden. One that is no longer needed goes back to the pool at the next
  // call.
  void Refresh(bool areLabelsOn);
  // If this label is no longer needed, it goes back to the pool at once.
  void Refresh(bool areLabelsOn, const Label& label);

 private:
  struct Entry {
    Label Rented;
    DebugData Data;
    bool IsDone = false;
  };
  static void Place(Entry& entry, bool areLabelsOn);
  static bool TryReturnToPool(const Entry& entry);

  Pool& _pool;
  std::vector<Entry> _debugObjectLogs;
};

}  // namespace Zendrik::Game

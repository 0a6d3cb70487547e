#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "Engine/Interface/Text.h"
#include "Engine/Objects/Object.h"

// Short labels that developers can attach to objects of a scene, to see values while they play:
//
//   if (_debug.IsActiveDebugInfo()) _label = &_debug.LogWorld("12", LogParams{tile});
namespace Zendrik::Game {

struct LogParams {
  Engine::Ref<Engine::Object> ObjectLinked;
  Engine::Vector3 PositionOffset = {};
  std::optional<float> TextSize = {};
  std::optional<Engine::Alignment> Alignment = {};
  std::function<bool()> CanVisible = {};  // shows the label even if the object isn't active
  std::function<bool()> CanDispose = {};  // removes the label when it returns true
};
struct LookToCameraLogParams : LogParams {};
struct RotationFixedLogParams : LogParams {
  Engine::Vector3 Angle;  // degrees
};

// A label that is attached to an object.
class IDebugMessageLog {
 public:
  virtual ~IDebugMessageLog() = default;
  virtual void SetText(std::string_view text) = 0;
};

// Makes labels, in the scene (LogWorld) or flat on the screen (LogCanvas).
class IDebugLogger {
 public:
  virtual ~IDebugLogger() = default;
  virtual bool IsActiveDebugInfo() const = 0;
  virtual IDebugMessageLog& LogWorld(std::string_view text, const LogParams& params) = 0;
  virtual IDebugMessageLog& LogWorld(std::string_view text, const LookToCameraLogParams& params) = 0;
  virtual IDebugMessageLog& LogWorld(std::string_view text, const RotationFixedLogParams& params) = 0;
  virtual IDebugMessageLog& LogCanvas(std::string_view text, const LogParams& params) = 0;
};

}  // namespace Zendrik::Game

#pragma once

#include <chrono>
#include <cstdint>

// The time of the game. It changes only between frames, so everybody sees the same time within a frame.
namespace Engine {

class Time {
 public:
  using Duration = std::chrono::nanoseconds;

  // 1 is the first frame. 0 means that none has begun yet.
  static std::int64_t Frame() { return _frame; }

  // In seconds since the start. `Now` counts game time, which SetScale can make faster or slower, and `UnscaledNow`
  // real time.
  static double Now() { return Seconds(_now); }
  static double UnscaledNow() { return Seconds(_unscaledNow); }
  static float Delta() { return static_cast<float>(Seconds(_delta)); }  // in seconds, since the last frame
  static float UnscaledDelta() { return static_cast<float>(Seconds(_unscaledDelta)); }

  // At 2, game time passes twice as fast as real time, and at 0 not at all. A new scale counts from the next frame on.
  // SetScale throws an ArgumentRangeError for a negative or infinite scale, and for NaN.
  static double Scale() { return _scale; }
  static void SetScale(double scale);

  static int TargetFrameRate() { return _targetFrameRate; }  // -1 if it wasn't set
  static void SetTargetFrameRate(int rate) { _targetFrameRate = rate; }

 private:
  friend class FrameLoop;

  static double Seconds(Duration duration) { return std::chrono::duration<double>(duration).count(); }
  static void Reset();
  static void Advance(Duration elapsed);

  static inline std::int64_t _frame = 0;
  static inline Duration _now{}, _unscaledNow{}, _delta{}, _unscaledDelta{};
  static inline double _scale = 1;
  static inline int _targetFrameRate = -1;
};

}  // namespace Engine

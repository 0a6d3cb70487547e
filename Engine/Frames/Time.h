#pragma once

#include <chrono>
#include <cstdint>

// The time of the game. It changes only between frames, so everybody sees the same time within a frame.
namespace Engine {

class Time {
 public:
  using Duration = std::chrono::nanoseconds;

  // Counts the frames: 1 is the first one. 0 means that none has begun yet.
  static std::int64_t Frame() { return _frame; }

  // Both return how many seconds have passed since the start. `Now` counts game time, which SetScale can make faster or
  // slower, and `UnscaledNow` counts real time.
  static double Now() { return Seconds(_now); }
  static double UnscaledNow() { return Seconds(_unscaledNow); }
  // Return how many seconds have passed since the last frame.
  static float Delta() { return static_cast<float>(Seconds(_delta)); }
  static float UnscaledDelta() { return static_cast<float>(Seconds(_unscaledDelta)); }

  // How fast game time passes: at 2, twice as fast as real time, and at 0, not at all. A new scale counts from the next
  // frame on. SetScale throws an ArgumentRangeError for a negative or infinite scale, and for NaN.
  static double Scale() { return _scale; }
  static void SetScale(double scale);

  // How many frames FrameLoop::Run shows per second. -1 means that this wasn't set.
  static int TargetFrameRate() { return _targetFrameRate; }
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

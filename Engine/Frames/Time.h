#pragma once

#include <chrono>
#include <cstdint>

// The clocks of the frame loop. They stand still within a frame.
namespace Engine {

class Time {
 public:
  using Duration = std::chrono::nanoseconds;

  // The number of the present frame; 0 before the first.
  static std::int64_t Frame() { return _frame; }

  // Seconds of game time, which passes at the time scale, and of real time, both since the start.
  static double Now() { return Seconds(_now); }
  static double UnscaledNow() { return Seconds(_unscaledNow); }
  // What the present frame added to them.
  static float Delta() { return static_cast<float>(Seconds(_delta)); }
  static float UnscaledDelta() { return static_cast<float>(Seconds(_unscaledDelta)); }

  // Takes effect with the next frame. At 0 the game time stands still. Throws for what is negative or no number.
  static double Scale() { return _scale; }
  static void SetScale(double scale);

  // Frames a second; -1 where none is set.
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

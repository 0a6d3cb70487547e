#pragma once

#include <array>
#include <atomic>

#include "Engine/Frames/Time.h"
#include "Engine/Log/Log.h"
#include "Engine/Threads/Workers.h"
#include "Orvane.Framework/Promises/Waiting.h"

// Drives everything, one frame after the other.
//
//   FrameLoop loop;
//   _updates = loop.At(FramePoint::Update).Listen(On<&World::Update>(this));
//   loop.Step(16ms);   // a test's frame: the same steps give the same result
//   loop.Run();        // frames by the clock, until Quit
namespace Engine {

// The points of a frame, in their order. At each, those who listen are called first, then the waits for it resume.
enum class FramePoint {
  Input,            // devices are read
  Update,           // components and services tick; waits for the next frame, for time and conditions resume
  Motion,           // clips, animators and particles advance
  LateUpdate,       // what follows the moved ones
  AfterLateUpdate,  // the last look at the frame's state
  Interface,        // layout and graphics are rebuilt
  Render,           // cameras
  EndOfFrame,       // the frame has been shown
  Cleanup,          // what was destroyed in this frame goes
};

class FrameLoop {
 public:
  FrameLoop();
  // What still waits ends here and does not resume.
  ~FrameLoop();
  FrameLoop(const FrameLoop&) = delete;
  FrameLoop& operator=(const FrameLoop&) = delete;

  // The one there is; throws without one.
  static FrameLoop& Current();

  Signal<>& At(FramePoint point) { return _points[static_cast<std::size_t>(point)].Reached; }

  // One frame, so much real time after the one before. Work given to other threads in earlier frames is waited for.
  void Step(Time::Duration elapsed);
  // Frames at the target frame rate, 60 a second where none is set.
  void Run();
  // So many frames of a sixtieth of a second, one right after the other; fewer after Quit.
  void Run(int frames);
  // Run returns after the present frame. May be called by any thread and by a signal handler.
  void Quit() { _hasToQuit = true; }
  bool HasToQuit() const { return _hasToQuit; }

  // Waiters for the update of the next frame, never of the present one.
  Framework::Promises::WaiterList& NextFrame() { return _nextFrame; }
  // Waiters for a point, which may still come in the present frame.
  Framework::Promises::WaiterList& Next(FramePoint point) { return _points[static_cast<std::size_t>(point)].Waiters; }
  Workers& Threads() { return _workers; }

 private:
  struct Point {
    Signal<> Reached;
    Framework::Promises::WaiterList Waiters;
  };

  void RunFrame(Time::Duration elapsed, bool repeatable);

  std::array<Point, static_cast<std::size_t>(FramePoint::Cleanup) + 1> _points;
  Framework::Promises::WaiterList _nextFrame;
  Framework::Promises::WaiterList _dueInThisFrame;
  std::atomic<bool> _hasToQuit = false;
  Workers _workers;
};

}  // namespace Engine

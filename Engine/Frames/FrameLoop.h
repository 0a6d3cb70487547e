#pragma once

#include <array>
#include <atomic>

#include "Engine/Frames/Time.h"
#include "Engine/Log/Log.h"
#include "Engine/Threads/Workers.h"
#include "Orvane.Framework/Promises/Waiting.h"

// Runs the game frame by frame. Each frame passes several points, such as Update. At each point, the loop calls
// everybody who listens to it.
//
//   FrameLoop loop;
//   _updates = loop.At(FramePoint::Update).Listen(On<&World::Update>(this));
//   loop.Step(16ms);   // one frame, for a test: the same steps always give the same result
//   loop.Run();        // frames in real time, until Quit is called
namespace Engine {

// What happens in a frame, in this order. At each point, those who listen to it are called first. Then the coroutines
// that wait for it continue.
enum class FramePoint {
  Input,            // the window, the mouse and the keys are read
  Update,           // components and services work; coroutines that wait for a frame, a time or a condition continue
  Motion,           // animations and particles move
  LateUpdate,       // called for what follows moved objects, such as a camera
  AfterLateUpdate,  // nothing moves any more in this frame, so its final state can be read
  Interface,        // the interface is laid out
  Render,           // cameras draw
  EndOfFrame,       // the frame has been shown
  Cleanup,          // what was destroyed in this frame is removed from memory
};

class FrameLoop {
 public:
  FrameLoop();
  // Coroutines that still wait for a frame are destroyed and never continue.
  ~FrameLoop();
  FrameLoop(const FrameLoop&) = delete;
  FrameLoop& operator=(const FrameLoop&) = delete;

  // Throws an error if there is no frame loop.
  static FrameLoop& Current();

  Signal<>& At(FramePoint point) { return _points[static_cast<std::size_t>(point)].Reached; }

  // Runs one frame. Waits for the work that is given to other threads (OnWorker), before the frame and after it. So a
  // test gets the same result each time, and no thread changes anything between two frames.
  void Step(Time::Duration elapsed);
  // Runs frames until Quit is called: as many per second as Time::TargetFrameRate says, or 60 if that isn't set. Under
  // a loading screen, they follow each other faster.
  void Run();
  // Runs that many frames of 1/60 s without waiting in between. Quit ends it early.
  void Run(int frames);
  // Makes Run return after the current frame. Any thread may call this, and so may a signal handler.
  void Quit() { _hasToQuit = true; }
  bool HasToQuit() const { return _hasToQuit; }

  // These coroutines continue when the next frame reaches FramePoint::Update.
  Framework::Promises::WaiterList& NextFrame() { return _nextFrame; }
  // The coroutines that wait for this point continue in the current frame if it hasn't reached the point yet, and
  // otherwise in the next one.
  Framework::Promises::WaiterList& Next(FramePoint point) { return _points[static_cast<std::size_t>(point)].Waiters; }
  Workers& Threads() { return _workers; }

 private:
  struct Point {
    Signal<> Reached;
    Framework::Promises::WaiterList Waiters;
  };

  void RunFrame(Time::Duration elapsed);

  std::array<Point, static_cast<std::size_t>(FramePoint::Cleanup) + 1> _points;
  Framework::Promises::WaiterList _nextFrame;
  Framework::Promises::WaiterList _dueInThisFrame;  // those who were in _nextFrame when the current frame began
  std::atomic<bool> _hasToQuit = false;
  Workers _workers;
};

}  // namespace Engine

#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"

// Plays the application as a person would, by a stepped clock: for tests, and for tools/play. A script has one step on
// each line, and "#" starts a remark:
//
//   wait NAME           until an object of that name is shown; "GiftPopup/Claim" is a Claim anywhere in a GiftPopup,
//                       and "Title=ROLL" a Title that says ROLL
//   gone NAME           until none is
//   click NAME          waits for it, then presses and releases at its middle; fails when something keeps covering it
//   hold NAME FRAMES    the same, and keeps it down
//   point NAME          presses where that object is, whatever lies there: where a hand points
//   pressing NAME...    what the following "until" steps press, by preference; "@NAME" is pressed as by "point"
//   until NAME          goes on pressing whichever of those can be reached and used, until that object is shown
//   drag NAME X Y       from its middle, by so many units of a screen that is 1920 high
//   type TEXT           and "enter"
//   back
//   frames N
//   picture FILE.png
//   tree                prints what is shown, with its texts
//
// A step that fails throws; so does any step in which an error was logged.
namespace Engine {

class Player {
 public:
  Player();

  std::chrono::nanoseconds FrameTime{33'333'333};
  // If set, each frame takes what this says instead.
  std::function<std::chrono::nanoseconds()> DrawFrameTime;
  // How long a step waits, in seconds of the game's real time.
  double Patience = 60;
  // Real time that each frame leaves to other threads, such as a network's.
  std::chrono::microseconds Pause{0};
  // Without it, the step "picture" fails.
  std::function<void(const std::filesystem::path&)> TakePicture;
  std::function<void(const std::string&)> Print;
  // What the application may be waiting for, to be told with each wait in vain.
  std::function<std::string()> WhatHolds;
  // For steps of the application's own; false for one that it doesn't know either.
  std::function<bool(std::string_view verb, std::string_view argument)> OtherStep;

  // The error names the line.
  void Run(std::string_view script);

  Object& Wait(std::string_view name);
  void WaitUntilGone(std::string_view name);
  // The text says what is waited for.
  void WaitUntil(const std::function<bool()>& condition, std::string_view what);
  void Click(std::string_view name, int framesHeld = 1);
  // Held for no frames, it is pressed and released within one.
  void ClickAt(Vector2 screenPosition, int framesHeld = 1);
  void HoldAt(Vector2 screenPosition, double seconds);
  void Drag(std::string_view name, Vector2 units);
  void DragFrom(Vector2 screenPosition, Vector2 units);
  void Type(std::string_view text);
  void Enter();
  void Back();
  void Frames(int count);
  // One, and as many more as take so long.
  void FramesFor(double seconds);
  // How many that are, if all take FrameTime.
  int FramesOf(double seconds) const;

  // Null when none is shown; of several, the first in the order of the scenes.
  static Object* Shown(std::string_view name);
  // The object and all below it, as far as they are shown.
  static void ForEachShown(Object& object, const std::function<void(Object&)>& call);
  static bool Answers(const Object& object, std::string_view name);
  // Its middle; nothing while that is outside the screen.
  static std::optional<Vector2> PlaceOf(const Object& object);
  // The same; nothing while a press there would not reach it.
  static std::optional<Vector2> PlaceToPress(const Object& object);
  // A press reaches it, and it is no button that is switched off.
  static bool CanBePressed(const Object& object);
  // What it and everything shown below it say, joined by spaces.
  std::string TextOf(std::string_view name);
  static std::string Tree();

  // For a test that expects errors: steps no longer fail for them, and they gather here.
  bool ExpectsErrors = false;
  std::vector<std::string> Errors;

 private:
  void Step(std::string_view verb, std::string_view argument);
  void PressUntil(std::string_view name);
  Vector2 WaitUntilReachable(std::string_view name);
  void Note(const LogEntry& entry);

  std::vector<std::string> _pressed;
  Framework::Subscription _log;
};

}  // namespace Engine

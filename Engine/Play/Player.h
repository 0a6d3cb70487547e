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

// Plays the application as a person would, but without waiting for real time. Tests use it, and tools/play. A script
// has one step on each line, and "#" begins a comment:
//
//   wait NAME           waits until an object with this name is shown. "GiftPopup/Claim" is a Claim anywhere inside a
//                       GiftPopup, and "Title=ROLL" is a Title with the text ROLL
//   gone NAME           waits until no such object is shown
//   click NAME          waits for the object, and presses its middle. Fails if something else stays in front of it
//   hold NAME FRAMES    does the same, but keeps the finger down for so many frames
//   point NAME          presses the place where the object is, whatever lies on top. A player does so when the
//                       tutorial's hand points there
//   pressing NAME...    says what the following "until" steps press, the most important first. "@NAME" is pressed as by
//                       "point"
//   until NAME          presses those objects, whenever one can be pressed, until the object NAME is shown
//   drag NAME X Y       drags the object. X and Y are in units of a screen that is 1920 high
//   type TEXT           types a text
//   enter               presses Enter
//   back                presses the back key
//   frames N            lets N frames pass
//   picture FILE.png    saves what is on the screen
//   tree                prints the names and texts of all that is shown, but only the upper levels of the world
//
// A step that fails throws an error. A step during which the application has logged an error fails too.
namespace Engine {

class Player {
 public:
  Player();

  std::chrono::nanoseconds FrameTime{33'333'333};  // how much time passes in the game
  // If set, this is called for each frame, and says how long the frame takes instead of FrameTime.
  std::function<std::chrono::nanoseconds()> DrawFrameTime;
  // How long a step waits before it fails, in seconds of the game.
  double Patience = 60;
  // How long the player really waits after each frame, so that other threads, such as that of a network, can do
  // something.
  std::chrono::microseconds Pause{0};
  // For the step "picture" of a script, which fails if this isn't set.
  std::function<void(const std::filesystem::path&)> TakePicture;
  // For the step "tree" of a script.
  std::function<void(const std::string&)> Print;
  // If set, says what the application is waiting for. This is added to the error when a step has waited in vain.
  std::function<std::string()> WhatHolds;
  // Does the steps of a script that only this application has. Returns false if it doesn't know the step.
  std::function<bool(std::string_view verb, std::string_view argument)> OtherStep;

  // If a step fails, the error names its line.
  void Run(std::string_view script);

  // The following functions do the same as the steps of a script: Wait("Menu") is the step "wait Menu".
  Object& Wait(std::string_view name);
  void WaitUntilGone(std::string_view name);
  // If this takes too long, it fails, and the error says `what` it has waited for.
  void WaitUntil(const std::function<bool()>& condition, std::string_view what);
  void Click(std::string_view name, int framesHeld = 1);
  // With 0 frames, the finger goes down and up within a single frame.
  void ClickAt(Vector2 screenPosition, int framesHeld = 1);
  void HoldAt(Vector2 screenPosition, double seconds);
  void Drag(std::string_view name, Vector2 units);
  void DragFrom(Vector2 screenPosition, Vector2 units);
  void Type(std::string_view text);
  void Enter();
  void Back();
  void Frames(int count);
  // Runs at least one frame, and more until this much time has passed in the game.
  void FramesFor(double seconds);
  // Returns how many frames begin within this time if each takes FrameTime. FramesFor usually runs one more.
  int FramesOf(double seconds) const;

  static Object* Shown(std::string_view name);
  // Goes through the object and those below it, as far as they are shown.
  static void ForEachShown(Object& object, const std::function<void(Object&)>& call);
  // A name can also say where the object is or what it shows, as in a script: "GiftPopup/Claim" is a Claim inside a
  // GiftPopup, and "Title=ROLL" is a Title with the text ROLL.
  static bool HasName(const Object& object, std::string_view name);
  // Returns where the middle of the object is on the screen, or nothing if that is outside.
  static std::optional<Vector2> PlaceOf(const Object& object);
  // Also returns nothing if something else is in front of the object.
  static std::optional<Vector2> PlaceToPress(const Object& object);
  // Returns false if something is in front of the object, or if it is a button that is switched off.
  static bool CanBePressed(const Object& object);
  // Returns all texts that are shown on the object and below it, joined by spaces. Waits for the object first.
  std::string TextOf(std::string_view name);
  // Returns what the step "tree" prints.
  static std::string Tree();

  // If this is true, steps don't fail because the application has logged errors. Tests that expect errors set this, and
  // find the errors in the list below.
  bool ExpectsErrors = false;
  std::vector<std::string> Errors;

 private:
  void Step(std::string_view verb, std::string_view argument);
  void PressUntil(std::string_view name);
  Vector2 WaitUntilReachable(std::string_view name);
  void Note(const LogEntry& entry);

  std::vector<std::string> _pressed;  // the names of the last step "pressing"
  Framework::Subscription _log;
};

}  // namespace Engine

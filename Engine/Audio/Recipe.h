#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"

// A sound that is described instead of recorded. It consists of tones, and each of these is a row of notes that sound
// alike:
//
//   { "Room": 0.02, "Tones": [{ "Notes": "G5 E6", "Step": 0.07, "Length": 0.3, "Color": 1.2, "Overtone": 3.5 },
//                             { "Wave": "Noise", "Notes": "C7", "Length": 0.05, "Glide": -12, "Volume": 0.1 }] }
namespace Engine {

// Sine is the softest and Square the harshest. Noise has no pitch, but a higher note makes it brighter.
enum class Wave { Sine, Triangle, Square, Noise };

// Plays notes one after the other. Each gets loud quickly and then fades.
struct Tone {
  std::string Notes = "A4";  // such as "C4 F#4 Bb4"; "-" is a pause, and "C4+E4" plays both at once
  int Times = 1;             // how many times the row of notes is played
  Engine::Wave Wave = Engine::Wave::Sine;
  float Step = 0.1f;      // how many seconds after a note the next one begins
  float Length = 0.2f;    // how many seconds each note sounds
  float Attack = 0.004f;  // how many seconds each note takes to get loud
  float Glide = 0;        // by how many semitones each note rises until its end
  float Volume = 0.3f;
  float At = 0;  // how many seconds after the start of the sound the first note begins
  // A second wave can make the note richer, mostly at its beginning. Color says how much: 1 sounds like wood and 3 like
  // brass. Overtone says how high it is compared with the note: 1 sounds full, 2 hollow, and 3.5 like a bell.
  float Color = 0;
  float Overtone = 1;

  static void DeclareFields(Framework::Fields<Tone> fields);
};

struct Recipe {
  std::vector<Tone> Tones;
  float LoopLength = 0;  // in seconds, for a sound that repeats: what is longer is heard at its beginning
  float Room = 0;        // how loud the echoes are; 0 is none

  // Notes that can't be read are left out and added to `mistakes`.
  float Seconds(std::string& mistakes) const;
  // `frequency` says how many samples make a second.
  std::vector<float> Play(int sampleCount, int frequency) const;
};

}  // namespace Engine

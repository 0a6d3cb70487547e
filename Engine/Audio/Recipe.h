#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"

// A sound written down as tones, each of which is so many notes that sound alike:
//
//   { "Room": 0.02, "Tones": [{ "Notes": "G5 E6", "Step": 0.07, "Length": 0.3, "Color": 1.2, "Overtone": 3.5 },
//                             { "Wave": "Noise", "Notes": "C7", "Length": 0.05, "Glide": -12, "Volume": 0.1 }] }
namespace Engine {

// Noise is as bright as its note is high.
enum class Wave { Sine, Triangle, Square, Noise };

// Notes one after the other. Each swells, then dies away.
struct Tone {
  std::string Notes = "A4";  // "C4 F#4 Bb4"; "-" is a rest, and "C4+E4" a chord
  int Times = 1;             // all of them are played so often
  Engine::Wave Wave = Engine::Wave::Sine;
  float Step = 0.1f;    // seconds from one note to the next
  float Length = 0.2f;  // of each
  float Attack = 0.004f;
  float Glide = 0;  // semitones over its length
  float Volume = 0.3f;
  float At = 0;  // when the first begins
  // How far a second wave bends the first: 1 is wood, 3 brass. It fades before the note does.
  float Color = 0;
  float Overtone = 1;  // the second wave's pitch beside the first's: 1 is full, 2 hollow, 3.5 a bell

  static void DeclareFields(Framework::Fields<Tone> fields);
};

struct Recipe {
  std::vector<Tone> Tones;
  float LoopLength = 0;  // what sounds beyond it is heard at the beginning
  float Room = 0;        // how loud its walls answer

  // How long it is. What is no note is left out, and added to the mistakes.
  float Seconds(std::string& mistakes) const;
  // So many samples at so many a second.
  std::vector<float> Play(int sampleCount, int frequency) const;
};

}  // namespace Engine

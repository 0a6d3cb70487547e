#pragma once

#include <filesystem>
#include <fstream>
#include <memory>
#include <set>

#include "Engine.Devices/Sound/Speakers.h"

namespace Engine {

// Writes down what a stepped application lets be heard, where there is no sound device: a FLAC file, and beside it, as
// a label track for a sound editor, which sounds begin when and where they are too loud together.
class Recorder {
 public:
  explicit Recorder(const std::filesystem::path& file);
  ~Recorder();

  void Label(std::string_view text);

 private:
  struct File;

  void Record();

  Speakers _speakers{Speakers::Kind::Recording};
  std::unique_ptr<File> _file;
  std::ofstream _labels;
  double _seconds = 0;
  std::set<std::pair<std::uint64_t, int>> _takes;
  Framework::Subscription _frames;
};

}  // namespace Engine

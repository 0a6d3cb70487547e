#pragma once

#include <filesystem>
#include <fstream>
#include <memory>
#include <set>

#include "Engine.Devices/Sound/Speakers.h"

namespace Engine {

// Records the sound of an application that has no sound device, such as one in a test. Writes a FLAC file, and beside
// it a text file with labels for a sound editor. The labels say when each sound begins, and where all sounds together
// are too loud.
class Recorder {
 public:
  explicit Recorder(const std::filesystem::path& file);
  ~Recorder();

  // Adds a label at the present time of the recording.
  void Label(std::string_view text);

 private:
  struct File;

  void Record();

  Speakers _speakers{Speakers::Kind::Recording};
  std::unique_ptr<File> _file;
  std::ofstream _labels;
  double _seconds = 0;
  // The sounds that have a label already: the source, and how many times it had played.
  std::set<std::pair<std::uint64_t, int>> _takes;
  Framework::Subscription _frames;
};

}  // namespace Engine

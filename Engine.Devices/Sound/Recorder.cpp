#include "Engine.Devices/Sound/Recorder.h"

#include <fmt/format.h>
#include <sndfile.h>

#include <algorithm>

#include "Engine/Audio/AudioSource.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {

// The FLAC file into which the sound is recorded.
struct Recorder::File {
  explicit File(const std::filesystem::path& path) {
    SF_INFO format{};
    format.channels = 2;
    format.samplerate = Speakers::RecordingRate;
    format.format = SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
    Handle = sf_open(path.c_str(), SFM_WRITE, &format);
    if (!Handle) throw Framework::Error(fmt::format("{} can't be written: {}", path.string(), sf_strerror(nullptr)));
    sf_command(Handle, SFC_SET_CLIPPING, nullptr, SF_TRUE);  // what is too loud is cut off, and doesn't turn into noise
  }
  ~File() { sf_close(Handle); }
  File(const File&) = delete;
  File& operator=(const File&) = delete;

  SNDFILE* Handle;
};

Recorder::Recorder(const std::filesystem::path& file)
    : _file(std::make_unique<File>(file)),
      _labels(std::filesystem::path(file).replace_extension(".txt")),
      _frames(FrameLoop::Current().At(FramePoint::Cleanup).Listen(Framework::On<&Recorder::Record>(this))) {}

Recorder::~Recorder() = default;

void Recorder::Label(std::string_view text) {
  // Each line has a beginning, an end and a text. This is the format of a sound editor's label track.
  _labels << fmt::format("{0:.3f}\t{0:.3f}\t{1}\n", _seconds, text);
}

// Called at the end of each frame. Writes the sound of this frame.
void Recorder::Record() {
  // Gives each sound a label when it begins. A source that plays again gets a new one.
  for (const AudioSource* source : AudioSource::Active()) {
    if (!source->IsSounding()) continue;
    const bool isNew = _takes.emplace(source->InstanceId(), source->StartCount()).second;
    if (isNew) Label(source->Name());
  }

  const std::vector<float> samples = _speakers.Record(Time::UnscaledDelta());
  const bool isTooLoud = std::ranges::any_of(samples, [](float sample) { return std::abs(sample) >= 1; });
  if (isTooLoud) Label("TOO LOUD");
  sf_write_float(_file->Handle, samples.data(), static_cast<sf_count_t>(samples.size()));
  _seconds += Time::UnscaledDelta();
}

}  // namespace Engine

#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Engine {

class AudioClip;
class AudioSource;

// Lets the application's sources be heard, through OpenAL. Where the system has no sound device there is silence.
class Speakers {
 public:
  enum class Kind { System, Recording };
  static constexpr int RecordingRate = 44100;

  explicit Speakers(Kind kind = Kind::System);
  ~Speakers();
  Speakers(const Speakers&) = delete;
  Speakers& operator=(const Speakers&) = delete;

  // Of a recording: the next so many seconds as they are mixed, left and right in turn.
  std::vector<float> Record(double seconds);

 private:
  struct Voice {
    Ref<AudioSource> Source;
    std::uint64_t ClipId = 0;
    int Take = 0;
    float Begin = 0;    // seconds into the clip
    unsigned Name = 0;  // none until it begins
  };
  struct Buffer {
    Ref<AudioClip> Clip;
    unsigned Name = 0;  // none while its samples are worked out
  };

  void Follow();
  unsigned BufferOf(AudioClip& clip);
  Framework::Awaiter<> FillSoon(Ref<AudioClip> clip);
  void Fill(const AudioClip& clip, const std::vector<float>& samples);

  void* _device = nullptr;
  void* _context = nullptr;
  std::map<std::uint64_t, Voice> _voices;
  std::map<std::uint64_t, Buffer> _buffers;
  Framework::Subscription _frames;
  Framework::Tasks _loading;
};

}  // namespace Engine

#pragma once

#include <cstdint>
#include <future>
#include <map>
#include <vector>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Engine {

class AudioClip;
class AudioSource;

// Plays what the AudioSources of the application play, by OpenAL. If the system has no sound device, the game is
// silent. If the device is lost, for example because the sound server has ended, it is opened anew.
class Speakers {
 public:
  // With `System`, the sound is played by the system's sound device. With `Recording`, the caller gets it from Record.
  enum class Kind { System, Recording };
  static constexpr int RecordingRate = 44100;

  explicit Speakers(Kind kind = Kind::System);
  ~Speakers();
  Speakers(const Speakers&) = delete;
  Speakers& operator=(const Speakers&) = delete;

  // Returns the next seconds of a recording. The numbers are for the left and the right speaker in turn.
  std::vector<float> Record(double seconds);

 private:
  // A sound that is being played.
  struct Voice {
    Ref<AudioSource> Source;
    std::uint64_t ClipId = 0;
    int Take = 0;
    float Begin = 0;    // where in the clip it begins, in seconds
    unsigned Name = 0;  // OpenAL's number for it; 0 until it begins
  };
  // OpenAL's copy of the samples of a clip.
  struct Buffer {
    Ref<AudioClip> Clip;
    unsigned Name = 0;  // OpenAL's number for them; 0 as long as they are still computed
  };

  void FollowSources();
  bool HasDevice();
  void Use(void* context);
  void DeleteSounds();
  void ForgetEnded();
  void StartOrAdjust(AudioSource& source);
  unsigned BufferOf(AudioClip& clip);
  Framework::Awaiter<> FillSoon(Ref<AudioClip> clip);
  void Fill(const AudioClip& clip, const std::vector<float>& samples);

  void* _context = nullptr;       // what OpenAL plays with; null if no device is open
  std::future<void*> _opening;    // the context of a device that another thread opens
  bool _isWorthRetrying = false;  // if false, the system seems to have no sound device
  double _nextTry = 10;           // when a device that was lost may be opened anew
  std::map<std::uint64_t, Voice> _voices;
  std::map<std::uint64_t, Buffer> _buffers;
  Framework::Subscription _frames;
  Framework::Tasks _loading;
};

}  // namespace Engine

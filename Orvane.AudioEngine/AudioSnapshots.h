#pragma once

#include <list>
#include <map>
#include <string>
#include <vector>

#include "Engine/Audio/AudioMixer.h"

namespace AudioCore {

enum class AudioActivitySnapshotState { Active, Idle };

// The snapshots of the mixer for one thing that the player does; the host numbers those.
struct AudioActivitySnapshotDescription {
  int UserActivity = 0;
  AudioActivitySnapshotState DefaultState = AudioActivitySnapshotState::Active;
  std::string ActiveSnapshot = "Default";
  float TimeToActiveSnapshot = 0;
  std::string IdleSnapshot = "Default";
  float TimeToIdleSnapshot = 0;
};

// Keeps a mixer at the snapshot of the player's activity, blended with any number of others. The game has none.
class AudioSnapshotsModel {
 public:
  using SnapshotModel = Engine::AudioMixer::Share;

  // Throws for two descriptions of one activity, and without one of the default activity. The mixer is left as it is.
  AudioSnapshotsModel(Engine::AudioMixer& mixer, const std::vector<AudioActivitySnapshotDescription>& descriptions,
                      int defaultActivity);

  // One without a description is the default one.
  void ChangeActivity(int activity);
  void ChangeState(AudioActivitySnapshotState state);
  // Of several with one id, the first counts.
  const SnapshotModel& AddAdditiveSnapshot(std::string snapshotId, float weight);
  void RemoveAdditiveSnapshot(const SnapshotModel& snapshot);
  // Goes to the blend at once.
  void ResetSnapshots() { RecalculateSnapshots(false); }

 private:
  void RecalculateSnapshots(bool takesTime);

  Engine::Ref<Engine::AudioMixer> _mixer;
  std::map<int, AudioActivitySnapshotDescription> _snapshots;
  int _defaultActivity;
  const AudioActivitySnapshotDescription* _current;
  AudioActivitySnapshotState _state;
  std::list<SnapshotModel> _additiveSnapshots;
};

}  // namespace AudioCore

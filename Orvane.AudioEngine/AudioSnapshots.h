#pragma once

#include <list>
#include <map>
#include <string>
#include <vector>

#include "Engine/Audio/AudioMixer.h"

namespace AudioCore {

enum class AudioActivitySnapshotState { Active, Idle };

// Says how the mixer sounds during an activity of the player, such as a fight. A snapshot is a setting of the mixer
// with a name. The program that uses the engine chooses numbers for the activities.
struct AudioActivitySnapshotDescription {
  int UserActivity = 0;
  AudioActivitySnapshotState DefaultState = AudioActivitySnapshotState::Active;
  std::string ActiveSnapshot = "Default";
  float TimeToActiveSnapshot = 0;
  std::string IdleSnapshot = "Default";
  float TimeToIdleSnapshot = 0;
};

// Lets the mixer sound as it should during the player's present activity, such as a fight. The game doesn't use this
// yet.
class AudioSnapshotsModel {
 public:
  using SnapshotModel = Engine::AudioMixer::Share;

  // `defaultActivity` is the first activity. Doesn't change the mixer yet. Throws a DuplicateKeyError if two
  // descriptions are for the same activity, and a KeyNotFoundError if none is for the default one.
  AudioSnapshotsModel(Engine::AudioMixer& mixer, const std::vector<AudioActivitySnapshotDescription>& descriptions,
                      int defaultActivity);

  // An activity that isn't described counts as the default one.
  void ChangeActivity(int activity);
  // The description of an activity has two settings for the mixer. This chooses ActiveSnapshot or IdleSnapshot.
  void ChangeState(AudioActivitySnapshotState state);
  // Mixes another snapshot into the present one. The higher its weight, the stronger its effect.
  const SnapshotModel& AddAdditiveSnapshot(std::string snapshotId, float weight);
  void RemoveAdditiveSnapshot(const SnapshotModel& snapshot);
  // The functions above change the sound little by little. This one completes such a change at once.
  void ResetSnapshots() { RecalculateSnapshots(/*takesTime=*/false); }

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

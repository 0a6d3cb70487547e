#include "Orvane.AudioEngine/AudioSnapshots.h"

#include <algorithm>

namespace AudioCore {

// Each description says how the mixer sounds during one activity of the player, such as a fight. It has two settings of
// the mixer, and _state says which one is used: that for Active or that for Idle.
AudioSnapshotsModel::AudioSnapshotsModel(Engine::AudioMixer& mixer,
                                         const std::vector<AudioActivitySnapshotDescription>& descriptions,
                                         int defaultActivity)
    : _mixer(mixer), _defaultActivity(defaultActivity) {
  for (const AudioActivitySnapshotDescription& description : descriptions) {
    if (!_snapshots.emplace(description.UserActivity, description).second) throw Framework::DuplicateKeyError();
  }

  if (!_snapshots.contains(defaultActivity)) throw Framework::KeyNotFoundError();
  _current = &_snapshots.at(defaultActivity);
  _state = _current->DefaultState;
}

void AudioSnapshotsModel::ChangeActivity(int activity) {
  _current = &_snapshots.at(_snapshots.contains(activity) ? activity : _defaultActivity);
  ChangeState(_current->DefaultState);
}

void AudioSnapshotsModel::ChangeState(AudioActivitySnapshotState state) {
  _state = state;
  RecalculateSnapshots(/*takesTime=*/true);
}

const AudioSnapshotsModel::SnapshotModel& AudioSnapshotsModel::AddAdditiveSnapshot(std::string snapshotId,
                                                                                   float weight) {
  _additiveSnapshots.push_back({std::move(snapshotId), weight});
  RecalculateSnapshots(/*takesTime=*/true);
  return _additiveSnapshots.back();
}

void AudioSnapshotsModel::RemoveAdditiveSnapshot(const SnapshotModel& snapshot) {
  _additiveSnapshots.remove_if([&](const SnapshotModel& each) { return &each == &snapshot; });
  RecalculateSnapshots(/*takesTime=*/true);
}

// A snapshot is a setting of the mixer with a name. The player's present activity has two, and ChangeState chooses one
// of them. AddAdditiveSnapshot may have added others, which are mixed into it.
void AudioSnapshotsModel::RecalculateSnapshots(bool takesTime) {
  const bool isActive = _state == AudioActivitySnapshotState::Active;
  std::vector<SnapshotModel> blend{{isActive ? _current->ActiveSnapshot : _current->IdleSnapshot, 1}};
  for (const SnapshotModel& additive : _additiveSnapshots) {
    const bool isListed = std::ranges::count(blend, additive.Snapshot, &SnapshotModel::Snapshot) > 0;
    if (!isListed) blend.push_back(additive);
  }

  const float seconds = isActive ? _current->TimeToActiveSnapshot : _current->TimeToIdleSnapshot;
  _mixer->TransitionTo(blend, takesTime ? seconds : 0);
}

}  // namespace AudioCore

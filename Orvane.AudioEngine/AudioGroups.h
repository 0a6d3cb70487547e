#pragma once

#include <memory>
#include <vector>

#include "Orvane.AudioEngine/AudioElementModel.h"

namespace AudioCore {

// A group makes elements, each of which plays one sound, and stops or pauses them together.
class AudioGroup {
 public:
  using Element = std::shared_ptr<AudioElementModel>;

  AudioGroup(BaseAudioModel& audio, bool indestructible, std::optional<Engine::Vector3> position)
      : Indestructible(indestructible), _audio(audio), _position(position) {}
  ~AudioGroup();

  const bool Indestructible;  // stays when AudioGroupsModel::ClearGroups is called

  // If `isAutoStop` is set, the element leaves the group when the sound has ended. If `emission` gives no place, the
  // sound comes from the group's position.
  Element CreateFromGuid(std::string_view key, bool isAutoStop, AudioEmission emission = {});
  const std::vector<Element>& Elements() const { return _elements; }
  // Silences the element at once, and lets it leave the group.
  void RemoveItem(Element element);
  // Lets all elements play to their ends. From now on, the group can't stop or pause them any more.
  void Clear();

  // Stop() stops all elements. Stop(key) only stops the first element that plays the sound with this key, and the next
  // call stops the next one. The elements fade out if their descriptions say so.
  void Stop();
  void Stop(std::string_view key);
  void StopImmediately();
  void PauseGame();
  void UnPauseGame();
  // The elements leave the group in the next frame, and can't be played any more.
  void Dispose();

  void Update(float deltaTime);

 private:
  BaseAudioModel& _audio;
  std::optional<Engine::Vector3> _position;
  std::vector<Element> _elements;
  std::vector<Element> _cleared;  // they play to their ends, but Stop and PauseGame don't reach them
};

class AudioGroupsModel {
 public:
  explicit AudioGroupsModel(BaseAudioModel& audio) : _audio(audio) {}

  AudioGroup& CreateGroup(bool indestructible, std::optional<Engine::Vector3> position = {});
  // The elements are silenced at once.
  void RemoveGroup(AudioGroup& group);
  void ClearGroups();
  void PauseGame();
  void UnPauseGame();
  void Dispose();

  void Update(float deltaTime);

 private:
  BaseAudioModel& _audio;
  std::vector<std::shared_ptr<AudioGroup>> _groups;  // shared, so that a group can be removed while it is updated
};

}  // namespace AudioCore

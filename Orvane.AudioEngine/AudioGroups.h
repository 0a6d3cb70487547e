#pragma once

#include <memory>
#include <vector>

#include "Orvane.AudioEngine/AudioElementModel.h"

namespace AudioCore {

// Elements that are stopped and paused together. Whoever keeps one that has left its group keeps a silent thing.
class AudioGroup {
 public:
  using Element = std::shared_ptr<AudioElementModel>;

  AudioGroup(BaseAudioModel& audio, bool indestructible, std::optional<Engine::Vector3> position)
      : Indestructible(indestructible), _audio(audio), _position(position) {}
  ~AudioGroup();

  const bool Indestructible;

  // An element that has no place of its own is at the group's.
  Element CreateFromGuid(std::string_view key, bool isAutoStop, AudioEmission emission = {});
  const std::vector<Element>& Elements() const { return _elements; }
  // It is silent at once.
  void RemoveItem(Element element);
  // The elements are no longer the group's to stop or pause, but they play to their ends.
  void Clear();

  void Stop();
  // The first that has the key. The group forgets it at once, and so the next such call finds another.
  void Stop(std::string_view key);
  void StopImmediately();
  void PauseGame();
  void UnPauseGame();
  // Its elements leave in the next frame and never start again.
  void Dispose();

  void Update(float deltaTime);

 private:
  BaseAudioModel& _audio;
  std::optional<Engine::Vector3> _position;
  std::vector<Element> _elements, _cleared;
};

class AudioGroupsModel {
 public:
  explicit AudioGroupsModel(BaseAudioModel& audio) : _audio(audio) {}

  AudioGroup& CreateGroup(bool indestructible, std::optional<Engine::Vector3> position = {});
  // Its elements are silent at once.
  void RemoveGroup(AudioGroup& group);
  // Removes those that are not indestructible.
  void ClearGroups();
  void PauseGame();
  void UnPauseGame();
  void Dispose();

  void Update(float deltaTime);

 private:
  BaseAudioModel& _audio;
  std::vector<std::shared_ptr<AudioGroup>> _groups;
};

}  // namespace AudioCore

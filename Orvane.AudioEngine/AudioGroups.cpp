#include "Orvane.AudioEngine/AudioGroups.h"

#include <algorithm>

namespace AudioCore {

AudioGroup::~AudioGroup() {
  Clear();
  while (!_cleared.empty()) RemoveItem(_cleared.back());
}

AudioGroup::Element AudioGroup::CreateFromGuid(std::string_view key, bool isAutoStop, AudioEmission emission) {
  if (!emission.Position && !emission.Transform) emission.Position = _position;
  return _elements.emplace_back(std::make_shared<AudioElementModel>(_audio, key, emission, isAutoStop));
}

void AudioGroup::RemoveItem(Element element) {
  if (std::erase(_elements, element) + std::erase(_cleared, element) > 0) element->Leave();
}

void AudioGroup::Clear() {
  _cleared.insert(_cleared.end(), _elements.begin(), _elements.end());
  _elements.clear();
}

void AudioGroup::Stop() {
  for (const Element& element : _elements) element->Stop(/*immediately=*/false);
}

void AudioGroup::Stop(std::string_view key) {
  const auto found = std::ranges::find(_elements, key, &AudioElementModel::Key);
  if (found == _elements.end()) return;
  (*found)->Stop(/*immediately=*/false);

  // The element may still fade out. It moves to another list, so that the next Stop finds another one with this key.
  _cleared.push_back(*found);
  _elements.erase(found);
}

void AudioGroup::StopImmediately() {
  for (const Element& element : _elements) element->Stop(/*immediately=*/true);
}

void AudioGroup::PauseGame() {
  for (const Element& element : _elements) element->PauseGame();
}

void AudioGroup::UnPauseGame() {
  for (const Element& element : _elements) element->UnPauseGame();
}

void AudioGroup::Dispose() {
  for (const Element& element : _elements) element->Dispose();
}

void AudioGroup::Update(float deltaTime) {
  // First, copy the elements that have something to do. The two lists may change during the second loop: when a sound
  // ends, code that waits for this (`co_await horn->Ended()`) continues at once, and may start or stop other sounds.
  //
  // Most elements have nothing to do, because they are sounds of buttons that nobody is pressing. Leaving them out
  // makes this much faster. The elements in _cleared still play, but the group can't stop them any more.
  std::vector<Element> busy;
  for (const std::vector<Element>* list : {&_cleared, &_elements}) {
    for (const Element& element : *list) {
      if (element->_source || element->HasToLeave()) busy.push_back(element);
    }
  }

  for (const Element& element : busy) {
    const bool hasLeft = !element->_sound;  // it was removed while another was updated
    if (hasLeft) continue;
    if (element->HasToLeave()) {
      RemoveItem(element);
    } else {
      element->Update(deltaTime);
    }
  }
}

AudioGroup& AudioGroupsModel::CreateGroup(bool indestructible, std::optional<Engine::Vector3> position) {
  return *_groups.emplace_back(std::make_shared<AudioGroup>(_audio, indestructible, position));
}

void AudioGroupsModel::RemoveGroup(AudioGroup& group) {
  const auto found = std::ranges::find_if(_groups, [&](const auto& each) { return each.get() == &group; });
  if (found == _groups.end()) return;

  const std::shared_ptr<AudioGroup> removed = std::move(*found);  // keeps the group in memory until it is silent
  _groups.erase(found);
  removed->StopImmediately();
}

void AudioGroupsModel::ClearGroups() {
  for (const auto& group : std::vector(_groups)) {  // a copy, because RemoveGroup changes the list
    if (!group->Indestructible) RemoveGroup(*group);
  }
}

void AudioGroupsModel::PauseGame() {
  for (const auto& group : _groups) group->PauseGame();
}

void AudioGroupsModel::UnPauseGame() {
  for (const auto& group : _groups) group->UnPauseGame();
}

void AudioGroupsModel::Dispose() {
  for (const auto& group : _groups) group->Dispose();
}

void AudioGroupsModel::Update(float deltaTime) {
  for (std::size_t i = 0; i < _groups.size(); ++i) {
    const std::shared_ptr<AudioGroup> group = _groups[i];  // keeps it in memory, for it may be removed meanwhile
    group->Update(deltaTime);
  }
}

}  // namespace AudioCore

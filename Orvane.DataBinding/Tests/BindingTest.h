/*
 * Helpers that clone a template into the running scene, advance it by frames and fetch a component
 * by path.
 */
#pragma once

#include "Engine/Tests/ContentTest.h"

namespace DataBinding {

// Puts templates into the scene.
class BindingTest : public Engine::ContentTest {
 protected:
  using ContentTest::ContentTest;

  // Only a clone enters the scene, so repeated calls give separate objects.
  Engine::Object& Make(std::string_view address, Engine::Object* parent = nullptr) {
    const auto* source = dynamic_cast<Engine::Object*>(Application->Assets().LoadForGood(address));
    if (!source) throw Framework::KeyNotFoundError();
    return parent ? parent->AddChild(source->Clone()) : Application->World().ActiveScene().Add(source->Clone());
  }
  // The default frame is an eighth of a second, so eight make exactly one second.
  void Steps(int frames, int milliseconds = 125) {
    for (int i = 0; i < frames; ++i) Application->Frames().Step(std::chrono::milliseconds(milliseconds));
  }
  template <class T>
  static T& At(const Engine::Object& root, std::string_view path) {
    return *Engine::Ref<T>(root.FindChild(path)->Find<T>());
  }
};

}  // namespace DataBinding

#pragma once

#include "Engine/Content/LoadHandle.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

struct ScreenRow;

// Copies a loaded template into the object `parent`, and returns the copy, which is still switched off. Returns null if
// the template couldn't be loaded, or if `parent` is null. The template stays loaded until the copy is destroyed:
//
//   const LoadHandle<Object> source = Assets::Current().Load<Object>(key);
//   co_await source.Done();
//   Object* view = SpawnView(source, parent.Get());
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, Engine::Object* parent);
// Copies a loaded template into the layer that the row names.
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);

}  // namespace Zendrik::Game

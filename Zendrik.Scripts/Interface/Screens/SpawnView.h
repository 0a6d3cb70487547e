#pragma once

#include "Engine/Content/LoadHandle.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

struct ScreenRow;

// Copies a loaded template into a parent, and returns the copy, which is still switched off. The template stays loaded
// until the copy is destroyed. Returns null if the template couldn't be loaded, or if there is no parent any more. The
// caller loads the template first, and can still decide against the copy:
//
//   const LoadHandle<Object> source = Assets::Current().Load<Object>(key);
//   co_await source.Done();
//   Object* view = SpawnView(source, parent.Get());
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, Engine::Object* parent);
// Copies a loaded template into the layer that the row names.
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);

}  // namespace Zendrik::Game

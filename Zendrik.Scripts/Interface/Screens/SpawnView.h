#pragma once

#include "Engine/Content/LoadHandle.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

struct ScreenRow;

// Copies a loaded template into `parent`, still switched off. Returns null if the template couldn't be loaded, or if
// `parent` is null:
//
//   const LoadHandle<Object> source = Assets::Current().Load<Object>(key);
//   co_await source.Done();
//   Object* view = SpawnView(source, parent.Get());
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, Engine::Object* parent);
// Copies a loaded template into the layer that the row names.
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);

}  // namespace Zendrik::Game

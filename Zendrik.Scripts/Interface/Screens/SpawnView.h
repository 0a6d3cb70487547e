#pragma once

#include "Engine/Content/LoadHandle.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

struct ScreenRow;

// Makes a switched-off copy of a loaded template, which holds the handle for as long as it lives. Null when the load
// failed or the parent is gone. Loading and copying are apart so that a view that was given up half way is never made:
//
//   const LoadHandle<Object> source = Assets::Current().Load<Object>(key);
//   co_await source.Done();
//   Object* view = SpawnView(source, parent.Get());
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, Engine::Object* parent);
// The same on the row's stack.
Engine::Object* SpawnView(const Engine::LoadHandle<Engine::Object>& source, const ScreenRow& row);

}  // namespace Zendrik::Game

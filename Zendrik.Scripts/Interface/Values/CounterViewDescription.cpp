/*
 * Loads a counter's icon in two steps that wait for each other: first the description for its id,
 * then the sprite of the wanted size from its Icons.
 */
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CounterViewDescription> classes;

}  // namespace

Framework::Awaiter<Ref<Engine::Sprite>> LoadCounterIcon(std::string counterId, IconSizeType size) {
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>(counterId);
  co_return look ? co_await look->Icons.GetIconByType(size) : nullptr;
}

}  // namespace Zendrik::Game

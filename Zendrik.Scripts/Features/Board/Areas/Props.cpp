#include "Zendrik.Scripts/Features/Board/Areas/Props.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Common/Random/CustomRandom.h"

namespace Zendrik::Game {
namespace {

const Engine::Services<RuntimePropsGenerator> services;

// About as many of one kind as stand on the four chunks that are shown; a pool grows when more are needed.
constexpr std::size_t IdlePropsOfAKind = 8;

}  // namespace

Framework::Awaiter<std::vector<LoadedProps>> LoadProps(std::vector<Props> props,
                                                       AssetManagement::AssetLoader<Engine::Object>& loader) {
  std::vector<LoadedProps> loaded;
  std::vector<std::pair<std::size_t, Framework::Awaiter<Engine::Object*>>> loads;
  for (const Props& list : props) {
    for (const TemplateReference& prop : list.ReferencePropsObject) {
      loads.emplace_back(loaded.size(), loader.LoadAssetAsync(prop));
    }
    loaded.push_back({list.NamePosition, list.NothingToSpawn, {}});
  }
  for (const auto& [list, load] : loads) {
    if (Engine::Object* const prop = co_await load) loaded[list].PropsObject.emplace_back(prop);
  }
  co_return loaded;
}

Engine::Object* IPropsGenerator::GenerateProps(std::string_view placeholderName) const {
  const auto list = std::ranges::find(_props, placeholderName, &LoadedProps::NamePosition);
  if (list == _props.end() || list->PropsObject.empty()) return nullptr;
  if (list->NothingToSpawn && CustomRandom::Range(0, 2) == 0) return nullptr;
  return list->PropsObject[CustomRandom::Range(0, static_cast<int>(list->PropsObject.size()))].Get();
}

PooledObject IPropsGenerator::ReplaceObject(const Placeholder& placeholder, Engine::Object& prop,
                                            Engine::Object& chunkRoot) {
  PooledObject placed = GetPoolObject(prop);
  placed.Instance->SetParent(&chunkRoot);
  placed.Instance->SetLocal(
      {placeholder.Position, Engine::Rotation::FromEuler(placeholder.Rotation), placeholder.Scale});
  placed.Instance->SetName(placeholder.Name);
  placed.Activate();
  return placed;
}

void RuntimePropsGenerator::Init(std::vector<LoadedProps> props) {
  for (const LoadedProps& list : props) {
    for (const Ref<Engine::Object>& prop : list.PropsObject) _pools.Warm(*prop, IdlePropsOfAKind);
  }
  IPropsGenerator::Init(std::move(props));
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Features/Board/Areas/Props.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Common/Random/CustomRandom.h"

namespace Zendrik::Game {
namespace {

const Engine::Services<RuntimePropsGenerator> services;

// Copies of each prop that are made in advance. The four chunks that are shown have about eight props of one kind.
constexpr std::size_t IdlePropsOfAKind = 8;

}  // namespace

// Loads the templates of the things that stand beside the road. Each entry of `props` is one kind, such as all trees.
Framework::Awaiter<std::vector<LoadedProps>> LoadProps(std::vector<Props> props,
                                                       AssetManagement::AssetLoader<Engine::Object>& loader) {
  std::vector<LoadedProps> loaded;
  std::vector<std::pair<std::size_t, Framework::Awaiter<Engine::Object*>>> loads;
  for (const Props& kind : props) {
    const std::size_t kindIndex = loaded.size();
    for (const TemplateReference& prop : kind.ReferencePropsObject) {
      loads.emplace_back(kindIndex, loader.LoadAssetAsync(prop));
    }
    // NamePosition is the name of the places where this kind may stand. NothingToSpawn leaves about half of them empty.
    loaded.push_back({kind.NamePosition, kind.NothingToSpawn, /*PropsObject=*/{}});
  }

  for (const auto& [kindIndex, load] : loads) {
    Engine::Object* const prop = co_await load;
    if (prop) loaded[kindIndex].PropsObject.emplace_back(prop);
  }
  co_return loaded;
}

// For example, chooses one of the area's trees for "Tree".
Engine::Object* IPropsGenerator::GenerateProps(std::string_view placeholderName) const {
  const auto list = std::ranges::find(_props, placeholderName, &LoadedProps::NamePosition);
  if (list == _props.end() || list->PropsObject.empty()) return nullptr;

  // Despite its name, `NothingToSpawn` only lets about half of these placeholders stay empty.
  const bool staysEmpty = list->NothingToSpawn && CustomRandom::Range(0, 2) == 0;
  if (staysEmpty) return nullptr;
  const int count = static_cast<int>(list->PropsObject.size());
  return list->PropsObject[CustomRandom::Range(0, count)].Get();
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

// No copies have to be made while the player walks.
void RuntimePropsGenerator::Init(std::vector<LoadedProps> props) {
  for (const LoadedProps& list : props) {
    for (const Ref<Engine::Object>& prop : list.PropsObject) _pools.Warm(*prop, IdlePropsOfAKind);
  }
  IPropsGenerator::Init(std::move(props));
}

}  // namespace Zendrik::Game

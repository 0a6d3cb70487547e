#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/GenerationRules.h"

// Props are the things that stand beside the road, such as trees and cars. The road consists of pieces, called chunks.
// A chunk only has placeholders for props, and each area puts its own props there.
namespace Zendrik::Game {

// A place in a chunk where a prop may stand. In the JSON files, ["Tree", [4, 0, 9], [0, 40, 0], 1.2] is a place for a
// tree, with its position, rotation and scale.
struct Placeholder {
  std::string Name;
  Vector3 Position, Rotation, Scale{1, 1, 1};  // relative to the chunk; the rotation is in degrees

  using Self = Placeholder;
  static constexpr Members<&Self::Name, &Self::Position, &Self::Rotation, &Self::Scale> DeclareFields;
};

// Templates of props that have been loaded, such as all trees of an area.
struct LoadedProps {
  std::string NamePosition;
  bool NothingToSpawn = false;
  std::vector<Ref<Engine::Object>> PropsObject;  // templates that couldn't be loaded are left out
};

Framework::Awaiter<std::vector<LoadedProps>> LoadProps(std::vector<Props> props,
                                                       AssetManagement::AssetLoader<Engine::Object>& loader);

// The same seed of CustomRandom always gives the same props.
class IPropsGenerator {
 public:
  virtual ~IPropsGenerator() = default;

  virtual void Init(std::vector<LoadedProps> props) { _props = std::move(props); }
  // Returns a random template for a placeholder with this name, or null if the place should stay empty.
  Engine::Object* GenerateProps(std::string_view placeholderName) const;
  // Puts a copy of `prop` in the place that the placeholder describes.
  PooledObject ReplaceObject(const Placeholder& placeholder, Engine::Object& prop, Engine::Object& chunkRoot);

 private:
  virtual PooledObject GetPoolObject(Engine::Object& prop) = 0;

  std::vector<LoadedProps> _props;
};

// Takes the props from pools, because they appear and disappear all the time while the player walks.
class RuntimePropsGenerator final : public IPropsGenerator {
 public:
  explicit RuntimePropsGenerator(PoolManager& pools) : _pools(pools) {}
  void Init(std::vector<LoadedProps> props) override;

 private:
  PooledObject GetPoolObject(Engine::Object& prop) override { return _pools.Rent(prop, false); }

  PoolManager& _pools;
};

}  // namespace Zendrik::Game

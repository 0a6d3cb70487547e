#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Features/Board/Areas/GenerationRules.h"

// A chunk leaves open what stands beside its road: it has placeholders, which each area fills with props of its own.
namespace Zendrik::Game {

// ["Tree", [4, 0, 9], [0, 40, 0], 1.2]
struct Placeholder {
  std::string Name;
  Vector3 Position, Rotation, Scale{1, 1, 1};  // in the chunk; the rotation in degrees

  using Self = Placeholder;
  static constexpr Members<&Self::Name, &Self::Position, &Self::Rotation, &Self::Scale> DeclareFields;
};

struct LoadedProps {
  std::string NamePosition;
  bool NothingToSpawn = false;
  std::vector<Ref<Engine::Object>> PropsObject;  // without those that could not be loaded
};

Framework::Awaiter<std::vector<LoadedProps>> LoadProps(std::vector<Props> props,
                                                       AssetManagement::AssetLoader<Engine::Object>& loader);

// It draws from CustomRandom, so the same seed gives the same scenery.
class IPropsGenerator {
 public:
  virtual ~IPropsGenerator() = default;

  virtual void Init(std::vector<LoadedProps> props) { _props = std::move(props); }
  // A template from the first list for that name; null where there is none, or the place is to stay empty.
  Engine::Object* GenerateProps(std::string_view placeholderName) const;
  // Puts a copy of the template in the place.
  PooledObject ReplaceObject(const Placeholder& placeholder, Engine::Object& prop, Engine::Object& chunkRoot);

 private:
  virtual PooledObject GetPoolObject(Engine::Object& prop) = 0;

  std::vector<LoadedProps> _props;
};

// That of the board, whose props come and go all the time.
class RuntimePropsGenerator final : public IPropsGenerator {
 public:
  explicit RuntimePropsGenerator(PoolManager& pools) : _pools(pools) {}
  void Init(std::vector<LoadedProps> props) override;

 private:
  PooledObject GetPoolObject(Engine::Object& prop) override { return _pools.Rent(prop, false); }

  PoolManager& _pools;
};

}  // namespace Zendrik::Game

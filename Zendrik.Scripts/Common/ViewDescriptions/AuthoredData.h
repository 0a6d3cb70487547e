#pragma once

#include "Engine/Content/AssetReference.h"
#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Curve.h"
#include "Engine/Geometry/Vectors.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {
class Object;
class Scene;
}  // namespace Engine

// Short names for types that are often used in the game's JSON files.
namespace Zendrik::Game {

using Engine::AssetReference;
using Engine::Color;
using Engine::Curve;
using Engine::DataAsset;
using Engine::IntVector2;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;
using Framework::Members;
using Framework::MembersAfter;
using Framework::OrderedMap;

using SpriteReference = AssetReference<Engine::Sprite>;
using TemplateReference = AssetReference<Engine::Object>;
using SceneReference = AssetReference<Engine::Scene>;

}  // namespace Zendrik::Game

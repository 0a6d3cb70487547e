/*
 * Looks up the ids of shader properties by their names once, so that other code can pass an int
 * instead of a string. The variables are inline, so all source files share one copy of each. They
 * are set during static initialisation, so ShaderPropertyId must already work then.
 */
#pragma once

#include "Engine/Rendering/Material.h"

namespace Zendrik::Game::ShaderConstants {

inline const int PositionXZ = Engine::ShaderPropertyId("_PositionXZ");
inline const int VectorX = Engine::ShaderPropertyId("_VectorX");
inline const int VectorZ = Engine::ShaderPropertyId("_VectorZ");
inline const int DistanceX = Engine::ShaderPropertyId("_DistanceX");
inline const int DistanceZ = Engine::ShaderPropertyId("_DistanceZ");
inline const int DummyColor = Engine::ShaderPropertyId("_DummyColor");
// Only the string selects the property. It differs from the C++ name here, so search the shaders
// for the string.
inline const int UVScrollClouds = Engine::ShaderPropertyId("_UVScrollCookie");
inline const int TextureCookie = Engine::ShaderPropertyId("_TextureCookie");
inline const int TintColor = Engine::ShaderPropertyId("_TintColor");
inline const int BaseMap = Engine::ShaderPropertyId("_BaseMap");
inline const int DiffuseMapID = Engine::ShaderPropertyId("_DiffuseMap");
inline const int MaskMap = Engine::ShaderPropertyId("_MaskMap");
inline const int SkinColor = Engine::ShaderPropertyId("_SkinColor");
inline const int HaircutColor = Engine::ShaderPropertyId("_HaircutColor");
inline const int FresnelColorID = Engine::ShaderPropertyId("_FresnelColor");
inline const int ColorID = Engine::ShaderPropertyId("_Color");
inline const int SideID = Engine::ShaderPropertyId("_Side");
inline const int ClipLevelID = Engine::ShaderPropertyId("_ClipLevel");
// The property is just `_Rotation`, without the cookie in its name.
inline const int TextureCookieRotation = Engine::ShaderPropertyId("_Rotation");

}  // namespace Zendrik::Game::ShaderConstants

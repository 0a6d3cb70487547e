#include "Zendrik.Scripts/Features/Board/Chunks/ChunkContainer.h"

#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"

namespace Zendrik::Game {

const Engine::Register<LandingChunkContainer> classes;

// Puts this piece of the board (a chunk) in its place, and gives it the look that the area has at this time of day. If
// the area has none for it (null), the chunk stays as it is.
void LandingChunkContainer::Init(const PathAreaViewDescription& area, LandingZoneDayCycleType dayCycleType,
                                 const Vector3& position) {
  if (Grass) Grass->Init();

  // The chunk comes from a pool, so it may still have this look from its last use.
  CustomizationChunkData* const look = area.GetCustomizationChunkData(dayCycleType);
  if (look && _appliedLook != look) ChunkMaterialSystem::ApplyCustomizationToChunk(*this, *look);
  _appliedLook = look;
  Owner().SetPosition(position);
}

void ChunkMaterialSystem::ApplyCustomizationToChunk(const ChunkContainer& chunk, const CustomizationChunkData& look) {
  Engine::Material& ground = chunk.GroundMeshRender->OwnMaterial();

  const auto apply = [&](const TextureChanel& channel, const char* texture, const char* tiling, const char* tint) {
    if (!channel.Texture) return;
    channel.Texture->Prepare();  // some textures are only drawn now
    ground.SetTexture(texture, channel.Texture.Get());
    ground.SetVector(tiling, {channel.Tiling.X, channel.Tiling.Y, 0, 0});
    ground.SetColor(tint, channel.TintColor);
  };
  // The layers are the land, the road, its verges, and the light and the dark patches on the land.
  apply(look.DefaultChannel, "_Default_Texture", "_Default_Tiling", "_DefaultTint");
  apply(look.RChannel, "_R_Channel", "_R_Tiling", "_RTint");
  apply(look.GChannel, "_G_Channel", "_G_Tiling", "_GTint");
  apply(look.BChannel, "_B_Channel", "_B_Tiling", "_BTint");
  apply(look.AChannel, "_A_Channel", "_A_Tiling", "_ATint");
  if (chunk.Grass) chunk.Grass->SetTint(look.GrassTint);
}

}  // namespace Zendrik::Game

#include "Zendrik.Scripts/Interface/Components/NativeSizeImage.h"

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<NativeSizeImage> classes;

}  // namespace

// Called when the sprite has changed.
void NativeSizeImage::SetAllDirty() {
  auto* const rectangle = Owner().Find<Engine::Rectangle>();
  if (Sprite() && rectangle) {
    rectangle->SetAnchorMax(rectangle->AnchorMin());  // so that the size doesn't depend on the parent
    rectangle->SetSize(Sprite()->Size / Sprite()->PixelsPerUnit);
  }
  Image::SetAllDirty();
}

}  // namespace Zendrik::Game

/*
 * Ties the static input and canvas updates to two points of each frame; the callbacks use no
 * instance data.
 */
#include "Engine/Interface/InterfaceSystem.h"

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Text/Localization.h"

namespace Engine {

InterfaceSystem::InterfaceSystem(FrameLoop& frames, const std::filesystem::path& contentFolder)
    : _input(frames.At(FramePoint::Input).Listen({this, [](void*) { Input::Process(); }})),
      _layout(frames.At(FramePoint::Interface).Listen({this, [](void*) { Canvas::UpdateAll(); }})) {
  // Input is static, so its state would outlast the previous InterfaceSystem.
  Input::Reset();
  Localization::UseFolder(contentFolder);
}

}  // namespace Engine

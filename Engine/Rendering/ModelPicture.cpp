#include "Engine/Rendering/ModelPicture.h"

#include <algorithm>
#include <utility>

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Quality.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Engine/Rendering/Renderer.h"

namespace Engine {
namespace {

const Register<ModelPicture> classes;

std::vector<Ref<ModelPicture>> Waiting;

constexpr int Finer = 2;  // so many pixels are drawn for each one, both ways
constexpr float Away = 500, Margin = 1.04f;

void Queue(const Object& model, RenderQueue& queue) {
  if (!model.IsActive()) return;
  for (const Renderer* renderer : model.FindAll<Renderer>()) renderer->Draw(queue, model.ToWorld());
  for (const auto& child : model.Children()) Queue(*child, queue);
}

// The picture outlasts the quality that the scenes are drawn in now.
struct AtFullQuality {
  const std::set<std::string, std::less<>> Keywords = std::exchange(Quality::Keywords, {});
  const bool IsSceneInterface = std::exchange(Quality::IsSceneInterface, true);
  AtFullQuality() = default;
  AtFullQuality(const AtFullQuality&) = delete;
  AtFullQuality& operator=(const AtFullQuality&) = delete;
  ~AtFullQuality() {
    Quality::Keywords = Keywords;
    Quality::IsSceneInterface = IsSceneInterface;
  }
};

// What the camera sees of the solids, on its plane. Where there are none, light and smoke count.
Rect Extent(const RenderQueue& queue) {
  Rect extent{{1e9f, 1e9f}, {-1e9f, -1e9f}};
  for (const Drawn& drawn : queue.Opaque().empty() ? queue.Blended() : queue.Opaque()) {
    const auto& [center, size] = drawn.Mesh->Bounds();
    const Matrix toCamera = queue.WorldToCamera() * drawn.ToWorld;
    const Vector3 middle = toCamera.Point(center);
    const float x = std::abs(toCamera.X.X) * size.X + std::abs(toCamera.Y.X) * size.Y + std::abs(toCamera.Z.X) * size.Z;
    const float y = std::abs(toCamera.X.Y) * size.X + std::abs(toCamera.Y.Y) * size.Y + std::abs(toCamera.Z.Y) * size.Z;
    extent.Min = {std::min(extent.Min.X, middle.X - x / 2), std::min(extent.Min.Y, middle.Y - y / 2)};
    extent.Max = {std::max(extent.Max.X, middle.X + x / 2), std::max(extent.Max.Y, middle.Y + y / 2)};
  }
  return extent;
}

// The mean of the fine pixels around each, whose colours have their opacity multiplied in.
std::vector<std::uint8_t> Shrink(const std::vector<std::uint8_t>& fine, IntVector2 size) {
  std::vector<std::uint8_t> pixels;
  pixels.reserve(std::size_t{4} * size.X * size.Y);
  const std::size_t row = std::size_t{4} * size.X * Finer;
  for (int y = 0; y < size.Y; ++y) {
    for (int x = 0; x < size.X; ++x) {
      int sum[4] = {};
      for (int i = 0; i < Finer * Finer; ++i) {
        const std::uint8_t* pixel = &fine[(y * Finer + i / Finer) * row + std::size_t{4} * (x * Finer + i % Finer)];
        for (int channel = 0; channel < 4; ++channel) sum[channel] += pixel[channel];
      }
      for (int channel = 0; channel < 3; ++channel) {
        pixels.push_back(static_cast<std::uint8_t>(sum[3] ? std::min(sum[channel] * 255 / sum[3], 255) : 0));
      }
      pixels.push_back(static_cast<std::uint8_t>(sum[3] / (Finer * Finer)));
    }
  }
  return pixels;
}

// Gives what is clear the colour beside it, which comes in when the picture is shown smaller.
void SpreadColors(std::vector<std::uint8_t>& pixels, IntVector2 size) {
  const auto spread = [&](int lines, std::size_t lineStep, int count, std::size_t step) {
    for (int line = 0; line < lines; ++line) {
      std::uint8_t* const first = &pixels[line * lineStep];
      const std::uint8_t* last = nullptr;
      for (int i = 0; i < 2 * count; ++i) {  // there and back
        std::uint8_t* const pixel = first + (i < count ? i : 2 * count - 1 - i) * step;
        if (pixel[0] | pixel[1] | pixel[2] | pixel[3]) {
          last = pixel;
        } else if (last) {
          std::copy_n(last, 3, pixel);
        }
      }
    }
  };
  const std::size_t row = std::size_t{4} * size.X;
  spread(size.Y, row, size.X, 4);
  spread(size.X, 4, size.Y, row);
}

}  // namespace

void ModelPicture::OnLoaded() {
  Size = {std::clamp(Size.X, 1, 1024), std::clamp(Size.Y, 1, 1024)};
}

void ModelPicture::Prepare() {
  if (!std::exchange(_isPrepared, true)) Waiting.push_back(*this);
}

void ModelPicture::DrawWaiting(Graphics& graphics, int& most) {
  std::erase_if(Waiting, [](const Ref<ModelPicture>& picture) { return !picture; });
  for (; most > 0 && !Waiting.empty(); --most) {
    const Ref<ModelPicture> picture = Waiting.front();
    Waiting.erase(Waiting.begin());
    picture->Draw(graphics);
  }
}

void ModelPicture::Draw(Graphics& graphics) {
  if (!Model) return;
  RenderTexture fine({Size.X * Finer, Size.Y * Finer});
  Object stand, lamp;
  stand.SetRotation(Rotation::Looking(From * -1));
  lamp.SetRotation(stand.Rotation() * Rotation::FromEuler({38, 32, 0}));
  const LitAlone light(lamp.Add<Light>());
  const AtFullQuality quality;

  auto& camera = stand.Add<Camera>();
  camera.Target = fine;
  camera.Background = {0, 0, 0, 0};
  camera.CullingMask = {0};
  camera.IsOrthographic = true;
  camera.FarClip = 2 * Away;
  camera.OrthographicSize = Away;
  RenderQueue queue;
  const auto look = [&](const Vector3& at) {
    stand.SetPosition(at - stand.Rotation() * Vector3{0, 0, Away});
    queue.Begin(camera);
    Queue(*Model, queue);
    queue.End();
  };
  look({});
  if (!queue.Opaque().empty() || !queue.Blended().empty()) {
    const Rect extent = Extent(queue);
    const Vector2 size = extent.Max - extent.Min;
    camera.OrthographicSize = std::max(size.Y, size.X / camera.Aspect()) / 2 * Margin / Zoom;
    look(stand.Rotation() * Vector3{extent.Min.X + size.X * Middle.X, extent.Min.Y + size.Y * Middle.Y, 0});
  }
  graphics.Device->Draw(camera, queue, &fine);
  Pixels = Shrink(graphics.Device->Read(fine), Size);
  SpreadColors(Pixels, Size);
  ++Version;
}

}  // namespace Engine

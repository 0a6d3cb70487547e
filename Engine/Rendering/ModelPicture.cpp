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

std::vector<Ref<ModelPicture>> Waiting;  // those that are needed, but not drawn yet

constexpr int Finer = 2;         // the model is drawn this many times as wide and high, and then made smaller
constexpr float Away = 500;      // how far the camera is from the model
constexpr float Margin = 1.04f;  // how much more the camera sees than the model

void Queue(const Object& model, RenderQueue& queue) {
  if (!model.IsActive()) return;
  for (const Renderer* renderer : model.FindAll<Renderer>()) renderer->Draw(queue, model.ToWorld());
  for (const auto& child : model.Children()) Queue(*child, queue);
}

// As long as this object exists, the quality settings of the scene have no effect. A picture of a model is drawn only
// once, and must still look good after the player has chosen a better quality.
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

// Returns an upright rectangle around everything that the camera sees. (0, 0) is the point at which the camera looks.
// Transparent things, such as light and smoke, only count if there is nothing solid.
Rect Extent(const RenderQueue& queue) {
  constexpr float infinite = 1e9f;
  Rect extent{{infinite, infinite}, {-infinite, -infinite}};
  for (const Drawn& drawn : queue.Opaque().empty() ? queue.Blended() : queue.Opaque()) {
    // A mesh may be turned in any way. So its width in the picture is put together from its own width, height and
    // depth, each as far as it points sideways. Its height in the picture is calculated in the same way.
    const auto& [center, size] = drawn.Mesh->Bounds();
    const Matrix toCamera = queue.WorldToCamera() * drawn.ToWorld;
    const Vector3 middle = toCamera.Point(center);
    const float width =
        std::abs(toCamera.X.X) * size.X + std::abs(toCamera.Y.X) * size.Y + std::abs(toCamera.Z.X) * size.Z;
    const float height =
        std::abs(toCamera.X.Y) * size.X + std::abs(toCamera.Y.Y) * size.Y + std::abs(toCamera.Z.Y) * size.Z;
    extent.Min = {std::min(extent.Min.X, middle.X - width / 2), std::min(extent.Min.Y, middle.Y - height / 2)};
    extent.Max = {std::max(extent.Max.X, middle.X + width / 2), std::max(extent.Max.Y, middle.Y + height / 2)};
  }
  return extent;
}

// Makes a picture smaller, so that its edges get smooth. If `Finer` is 2, each new pixel is the mean of 2 x 2 old ones.
// `size` is the new size. A pixel has four bytes: red, green, blue and alpha.
std::vector<std::uint8_t> Shrink(const std::vector<std::uint8_t>& fine, IntVector2 size) {
  std::vector<std::uint8_t> pixels;
  pixels.reserve(std::size_t{4} * size.X * size.Y);
  const std::size_t fineRow = std::size_t{4} * size.X * Finer;  // how many bytes it has
  for (int y = 0; y < size.Y; ++y) {
    for (int x = 0; x < size.X; ++x) {
      int sum[4] = {};
      for (int i = 0; i < Finer * Finer; ++i) {
        const int fineX = x * Finer + i % Finer, fineY = y * Finer + i / Finer;
        const std::uint8_t* pixel = &fine[fineY * fineRow + std::size_t{4} * fineX];
        for (int channel = 0; channel < 4; ++channel) sum[channel] += pixel[channel];
      }

      // The graphics device has multiplied the colours by the alpha, so they are divided by it here.
      const int alpha = sum[3];
      for (int channel = 0; channel < 3; ++channel) {
        pixels.push_back(static_cast<std::uint8_t>(alpha ? std::min(sum[channel] * 255 / alpha, 255) : 0));
      }
      pixels.push_back(static_cast<std::uint8_t>(alpha / (Finer * Finer)));
    }
  }
  return pixels;
}

// Gives the invisible pixels around the model the colours of the model. Before, they are black. When a picture is shown
// smaller than it is, neighbouring pixels are mixed, and black ones would give the model a dark edge.
void SpreadColors(std::vector<std::uint8_t>& pixels, IntVector2 size) {
  // Goes along each line of pixels, first forwards and then back. Each invisible pixel gets the colour of the last
  // visible one before it. `lineStep` is how many bytes lie between two lines, and `step` how many between two pixels
  // of a line.
  const auto spread = [&](int lines, std::size_t lineStep, int count, std::size_t step) {
    for (int line = 0; line < lines; ++line) {
      std::uint8_t* const first = &pixels[line * lineStep];
      const std::uint8_t* lastColored = nullptr;
      for (int i = 0; i < 2 * count; ++i) {
        const bool isOnWayBack = i >= count;
        const int position = isOnWayBack ? 2 * count - 1 - i : i;
        std::uint8_t* const pixel = first + position * step;
        const bool hasColor = pixel[0] | pixel[1] | pixel[2] | pixel[3];
        if (hasColor) {
          lastColored = pixel;
        } else if (lastColored) {
          std::copy_n(lastColored, 3, pixel);  // the alpha stays 0
        }
      }
    }
  };

  const std::size_t row = std::size_t{4} * size.X;
  spread(size.Y, row, size.X, 4);  // along the rows
  spread(size.X, 4, size.Y, row);  // along the columns
}

}  // namespace

void ModelPicture::OnLoaded() {
  Size = {std::clamp(Size.X, 1, 1024), std::clamp(Size.Y, 1, 1024)};
}

// Called whenever the picture is about to be shown.
void ModelPicture::Prepare() {
  if (_isPrepared) return;
  _isPrepared = true;
  Waiting.push_back(*this);
}

void ModelPicture::DrawWaiting(Graphics& graphics, int& most) {
  std::erase_if(Waiting, [](const Ref<ModelPicture>& picture) { return !picture; });  // destroyed before it was drawn
  for (; most > 0 && !Waiting.empty(); --most) {
    const Ref<ModelPicture> picture = Waiting.front();
    Waiting.erase(Waiting.begin());
    picture->Draw(graphics);
  }
}

void ModelPicture::Draw(Graphics& graphics) {
  if (!Model) return;

  // The camera and the lamp exist only for this picture. The light comes from behind the camera, from the upper left.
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

  // Moves the camera so that it looks at a point, and collects what it sees.
  RenderQueue queue;
  const auto lookAt = [&](const Vector3& point) {
    stand.SetPosition(point - stand.Rotation() * Vector3{0, 0, Away});
    queue.Begin(camera);
    Queue(*Model, queue);
    queue.End();
  };

  // The camera looks twice. At first it sees a very large area, to find out how large the model is. Then it moves to
  // where the wanted part of the model fills the picture.
  lookAt({});
  const bool showsSomething = !queue.Opaque().empty() || !queue.Blended().empty();
  if (showsSomething) {
    const Rect extent = Extent(queue);
    const Vector2 size = extent.Max - extent.Min;
    camera.OrthographicSize = std::max(size.Y, size.X / camera.Aspect()) / 2 * Margin / Zoom;
    lookAt(stand.Rotation() * Vector3{extent.Min.X + size.X * Middle.X, extent.Min.Y + size.Y * Middle.Y, 0});
  }

  graphics.Device->Draw(camera, queue, &fine);
  Pixels = Shrink(graphics.Device->Read(fine), Size);
  SpreadColors(Pixels, Size);
  ++Version;
}

}  // namespace Engine

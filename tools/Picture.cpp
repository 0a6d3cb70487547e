#include <fmt/format.h>
#include <fmt/ranges.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <nlohmann/json.hpp>
#include <numbers>
#include <set>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Application/Application.h"
#include "Engine/Content/ContentIndex.h"
#include "Engine/Content/ContentReader.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/GraphicRaycaster.h"
#include "Engine/Interface/Text.h"
#include "Engine/Play/Player.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Shapes.h"
#include "Engine/Storage/Files.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

// A picture of content by itself. It has the engine alone, so it is built in a moment; components of the game are left
// out, and what they would fill in can be given by hand.
namespace {

using namespace Engine;

constexpr const char* Usage = R"(picture ADDRESS... FILE.png [OPTION VALUE]...
Scenes are opened, screens put on a canvas, and other templates side by side on a lawn.
  --text NAME=TEXT    what a label says; NAME may be a path, "Claim/Label"
  --show NAME         switches an object on; --hide NAME off
  --steps "A; B"      steps of tools/play before the picture, "frames 30" if not given
  --size 540x960
  --from X,Y,Z        where the camera stands, and --at X,Y,Z where it looks
  --content FOLDER
)";

struct Wishes {
  std::vector<std::string> Addresses;
  std::vector<std::pair<std::string, std::string>> Changes;
  std::string File, Steps = "frames 30", Content = "Content";
  IntVector2 Size = Photographer::UsualSize;
  std::optional<Vector3> From, At;
};

std::optional<Wishes> Parse(int count, char** texts) {
  Wishes wishes;
  for (int i = 1; i < count; ++i) {
    const std::string word = texts[i];
    if (!word.starts_with("--")) {
      (word.ends_with(".png") ? wishes.File : wishes.Addresses.emplace_back()) = word;
      continue;
    }
    if (++i == count) return std::nullopt;
    if (word == "--text" || word == "--show" || word == "--hide") {
      wishes.Changes.emplace_back(word, texts[i]);
    } else if (word == "--steps") {
      wishes.Steps = texts[i];
      std::ranges::replace(wishes.Steps, ';', '\n');
    } else if (word == "--content") {
      wishes.Content = texts[i];
    } else if (word == "--from" || word == "--at") {
      Vector3& point = (word == "--from" ? wishes.From : wishes.At).emplace();
      if (std::sscanf(texts[i], "%f,%f,%f", &point.X, &point.Y, &point.Z) != 3) return std::nullopt;
    } else if (word != "--size" || std::sscanf(texts[i], "%dx%d", &wishes.Size.X, &wishes.Size.Y) != 2) {
      return std::nullopt;
    }
  }
  return wishes.File.empty() || wishes.Addresses.empty() ? std::nullopt : std::optional(wishes);
}

bool IsScene(const ContentIndex& index, const std::string& address) {
  const ContentIndex::Entry* const entry = index.Find(address);
  if (!entry) return false;
  const std::string text = ReadWholeFile(entry->Path);
  return Framework::ParseJson(entry->Member.empty() ? text : text.substr(entry->Begin, entry->End - entry->Begin))
      .is_array();
}

bool IsScreen(const Object& object) {
  const Canvas* const canvas = object.Find<Canvas>();
  if (canvas) return canvas->Mode != RenderMode::WorldSpace;
  return !object.FindInChildren<Renderer>(Search::All) &&
         (object.FindInChildren<Rectangle>(Search::All) || object.FindInChildren<Graphic>(Search::All));
}

std::optional<Bounds> Around(const std::vector<Object*>& objects) {
  std::optional<Bounds> around;
  for (const Object* object : objects) {
    for (const Renderer* renderer : object->FindAllInChildren<Renderer>()) {
      const auto* const solid = dynamic_cast<const MeshRenderer*>(renderer);
      const Bounds bounds = solid ? solid->Bounds() : Bounds{renderer->Owner().Position(), {1, 1, 1}};
      if (!around) around = bounds;
      around->Encapsulate(bounds);
    }
  }
  return around;
}

void PutSideBySide(const std::vector<Object*>& things, Scene& stage) {
  float step = 0;
  for (Object* thing : things) {
    const Vector3 size = Around({thing}).value_or(Bounds{}).Size;
    step = std::max({step, size.X * 1.3f, size.Z * 1.3f, size.Y});
  }
  const auto columns = static_cast<std::size_t>(std::ceil(std::sqrt(things.size() * 0.6)));
  for (std::size_t i = 0; i < things.size() && things.size() > 1; ++i) {
    things[i]->SetLocalPosition({step * static_cast<float>(i % columns), 0, -step * static_cast<float>(i / columns)});
  }
  auto& lawn = stage.Add("Lawn").Add<Shapes::Plane>();
  lawn.Color = {0.56f, 0.78f, 0.45f, 1};
  lawn.Size = {2000, 1, 2000};
  lawn.At.Y = std::min(Around(things).value_or(Bounds{}).Min().Y, 0.f) - 0.005f;
}

void Aim(Camera& camera, const Bounds& subject, const Wishes& wishes) {
  const float halfAngle =
      std::atan(std::tan(camera.FieldOfView * std::numbers::pi_v<float> / 360) * std::min(camera.Aspect(), 1.f));
  const float distance = std::max(Length(subject.Size) * 0.45f / std::tan(halfAngle), 1.f);
  const Vector3 at = wishes.At.value_or(subject.Center);
  const Vector3 from = wishes.From.value_or(at + Normalized(Vector3{0.35f, 0.7f, -1}) * distance);
  camera.Owner().SetPosition(from);
  camera.Owner().SetRotation(Rotation::Looking(at - from));
}

std::vector<Object*> AllRoots() {
  std::vector<Object*> roots;
  for (const auto& scene : World::Current().Scenes()) {
    for (const auto& root : scene->Roots()) {
      if (root->Name() != "Lawn") roots.push_back(root.get());
    }
  }
  return roots;
}

void Change(const std::string& how, const std::string& what) {
  const std::string path = what.substr(0, what.find('='));
  const std::size_t slash = path.find('/');
  bool isFound = false;
  for (Object* root : AllRoots()) {
    root->ForTree([&](Object& first) {
      if (first.Name() != path.substr(0, slash)) return;
      Object* const object = slash == path.npos ? &first : first.FindChild(path.substr(slash + 1));
      if (!object) return;
      isFound = true;
      if (how != "--text") return object->SetActive(how == "--show");
      if (Text* text = object->FindInChildren<Text>(Search::All)) text->SetText(what.substr(what.find('=') + 1));
    });
  }
  if (!isFound) throw Framework::Error(fmt::format("There is no object \"{}\".", path));
}

void MakePicture(const Wishes& wishes, const std::filesystem::path& data) {
  std::set<std::string> leftOut;
  ClassesLeftOut = &leftOut;
  Application application({data, wishes.Content});
  Photographer photographer(wishes.Size);
  Player player;
  player.ExpectsErrors = true;
  player.TakePicture = [&](const std::filesystem::path& file) { photographer.Take().SaveAsPng(file); };

  Scene& stage = application.World().FirstScene();
  Object& canvas = stage.Add("Canvas");
  canvas.Add<Canvas>();
  canvas.Add<GraphicRaycaster>();
  const ContentIndex index(wishes.Content);
  std::vector<LoadHandle<Object>> templates;
  std::vector<Object*> things;
  const auto loaded = [&](const auto& handle, const std::string& address) {
    player.WaitUntil([&] { return handle.IsDone(); }, address);
    if (!handle.Result()) throw Framework::Error(fmt::format("\"{}\" can't be shown.", address));
    return handle.Result();
  };
  for (const std::string& address : wishes.Addresses) {
    if (IsScene(index, address)) {
      loaded(application.Assets().OpenScene(address), address);
      continue;
    }
    std::unique_ptr<Object> copy =
        loaded(templates.emplace_back(application.Assets().Load<Object>(address)), address)->Clone();
    copy->SetActive(true);
    if (IsScreen(*copy)) {
      canvas.AddChild(std::move(copy));
    } else {
      things.push_back(&stage.Add(std::move(copy)));
    }
  }
  // Labels have their terms once they have started; what is given by hand stands over those.
  for (int pass = 0; pass < 2; ++pass) {
    for (const auto& [how, what] : wishes.Changes) Change(how, what);
    if (pass == 0) player.Frames(1);
  }
  if (!things.empty() && !Camera::Main()) PutSideBySide(things, stage);

  const bool hasCamera = Camera::Main() != nullptr;
  if (!hasCamera) stage.Add("Camera").Add<Camera>().FieldOfView = 35;
  if (!hasCamera || wishes.From || wishes.At) Aim(*Camera::Main(), Around(AllRoots()).value_or(Bounds{}), wishes);
  player.Run(wishes.Steps);
  player.TakePicture(wishes.File);
  if (!leftOut.empty())
    fmt::print(stderr, "The picture is without the game's own components: {}.\n", fmt::join(leftOut, ", "));
}

}  // namespace

int main(int count, char** texts) {
  const std::optional<Wishes> wishes = Parse(count, texts);
  if (!wishes) {
    std::fputs(Usage, stderr);
    return 2;
  }
  const auto data = std::filesystem::temp_directory_path() / fmt::format("zendrik-picture-{}", getpid());
  int status = 0;
  try {
    MakePicture(*wishes, data);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    status = 1;
  }
  std::filesystem::remove_all(data);
  return status;
}

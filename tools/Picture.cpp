#include <fmt/format.h>
#include <fmt/ranges.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <nlohmann/json.hpp>
#include <numbers>
#include <set>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Application/Application.h"
#include "Engine/Application/CommandLine.h"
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

// Saves a picture of single pieces of content, such as a screen or a building. It contains the engine, but not the
// game, so that it is compiled quickly. Components of the game are unknown to it, and left out. What they would show,
// such as the texts of labels, can be given by options.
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

// What the command line asks for.
struct Wishes {
  std::vector<std::string> Addresses;                        // what is shown
  std::vector<std::pair<std::string, std::string>> Changes;  // --text, --show or --hide, and the word behind it
  std::string File, Steps = "frames 30", Content = "Content";
  IntVector2 Size = Photographer::UsualSize;
  std::optional<Vector3> From, At;
};

// Reads the command line. Returns nothing if it makes no sense.
std::optional<Wishes> Parse(int count, char** texts) {
  Wishes wishes;
  for (int i = 1; i < count; ++i) {
    const std::string word = texts[i];
    const bool isOption = word.starts_with("--");
    if (!isOption) {
      if (word.ends_with(".png")) {
        wishes.File = word;
      } else {
        wishes.Addresses.push_back(word);
      }
      continue;
    }

    // Each option has a value.
    ++i;
    if (i == count) return std::nullopt;
    const char* const value = texts[i];
    if (word == "--text" || word == "--show" || word == "--hide") {
      wishes.Changes.emplace_back(word, value);
    } else if (word == "--steps") {
      wishes.Steps = value;
      std::ranges::replace(wishes.Steps, ';', '\n');
    } else if (word == "--content") {
      wishes.Content = value;
    } else if (word == "--from" || word == "--at") {
      Vector3& point = (word == "--from" ? wishes.From : wishes.At).emplace();
      if (std::sscanf(value, "%f,%f,%f", &point.X, &point.Y, &point.Z) != 3) return std::nullopt;
    } else if (word == "--size") {
      if (std::sscanf(value, "%dx%d", &wishes.Size.X, &wishes.Size.Y) != 2) return std::nullopt;
    } else {
      return std::nullopt;
    }
  }
  if (wishes.File.empty() || wishes.Addresses.empty()) return std::nullopt;
  return wishes;
}

// Returns true if the content with this address is a scene, which is written as a list of objects.
bool IsScene(const ContentIndex& index, const std::string& address) {
  const ContentIndex::Entry* const entry = index.Find(address);
  if (!entry) return false;
  const std::string file = ReadWholeFile(entry->Path);
  const bool isWholeFile = entry->Member.empty();  // otherwise the file has several entries
  const std::string text = isWholeFile ? file : file.substr(entry->Begin, entry->End - entry->Begin);
  return Framework::ParseJson(text).is_array();
}

// Returns true if the object belongs on the screen, and false if it is a thing of the world.
bool IsScreen(const Object& object) {
  const Canvas* const canvas = object.Find<Canvas>();
  if (canvas) return canvas->Mode != RenderMode::WorldSpace;

  const bool hasThings = object.FindInChildren<Renderer>(Search::All);
  const bool hasInterface =
      object.FindInChildren<Rectangle>(Search::All) || object.FindInChildren<Graphic>(Search::All);
  return hasInterface && !hasThings;
}

// Returns a box in the world around all that these objects show, or nothing if they show nothing.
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

// Arranges several things in rows, so that none hides another, and puts a lawn under them.
void PutSideBySide(const std::vector<Object*>& things, Scene& stage) {
  if (things.size() > 1) {
    float step = 0;  // from one thing to the next, with some room between the largest ones
    for (Object* thing : things) {
      const Vector3 size = Around({thing}).value_or(Bounds{}).Size;
      step = std::max({step, size.X * 1.3f, size.Z * 1.3f, size.Y});
    }
    const auto columns = static_cast<std::size_t>(std::ceil(std::sqrt(things.size() * 0.6)));
    for (std::size_t i = 0; i < things.size(); ++i) {
      const auto column = static_cast<float>(i % columns), row = static_cast<float>(i / columns);
      things[i]->SetLocalPosition({step * column, 0, -step * row});
    }
  }

  auto& lawn = stage.Add("Lawn").Add<Shapes::Plane>();
  lawn.Color = {0.56f, 0.78f, 0.45f, 1};
  lawn.Size = {2000, 1, 2000};
  constexpr float gap = 0.005f;  // otherwise, the lawn would partly hide what lies flat on it
  lawn.At.Y = std::min(Around(things).value_or(Bounds{}).Min().Y, 0.f) - gap;
}

// Places the camera so far away that the subject fills the picture. It looks down from the front, unless the user wants
// it elsewhere.
void Aim(Camera& camera, const Bounds& subject, const Wishes& wishes) {
  const float halfAngle =
      std::atan(std::tan(camera.FieldOfView * std::numbers::pi_v<float> / 360) * std::min(camera.Aspect(), 1.f));
  const float distance = std::max(Length(subject.Size) * 0.45f / std::tan(halfAngle), 1.f);
  const Vector3 at = wishes.At.value_or(subject.Center);
  const Vector3 from = wishes.From.value_or(at + Normalized(Vector3{0.35f, 0.7f, -1}) * distance);
  camera.Owner().SetPosition(from);
  camera.Owner().SetRotation(Rotation::Looking(at - from));
}

// Returns the topmost objects of all scenes, except the lawn that PutSideBySide has added.
std::vector<Object*> AllRoots() {
  std::vector<Object*> roots;
  for (const auto& scene : World::Current().Scenes()) {
    for (const auto& root : scene->Roots()) {
      if (root->Name() != "Lawn") roots.push_back(root.get());
    }
  }
  return roots;
}

// Does what an option such as --show "GiftPopup/Claim" or --text "Title=ROLL" asks for. Throws if there is no such
// object.
void Change(const std::string& option, const std::string& value) {
  const std::string path = value.substr(0, value.find('='));
  const std::size_t slash = path.find('/');
  const std::string firstName = path.substr(0, slash);
  bool isFound = false;
  const auto changeIfMeant = [&](Object& first) {
    if (first.Name() != firstName) return;
    Object* const object = slash == path.npos ? &first : first.FindChild(path.substr(slash + 1));
    if (!object) return;
    isFound = true;
    if (option != "--text") return object->SetActive(option == "--show");
    Text* const label = object->FindInChildren<Text>(Search::All);
    if (label) label->SetText(value.substr(value.find('=') + 1));
  };
  for (Object* root : AllRoots()) root->ForTree(changeIfMeant);
  if (!isFound) throw Framework::Error(fmt::format("There is no object \"{}\".", path));
}

// Loads all that is wanted, arranges it, and saves a picture of it.
void MakePicture(const Wishes& wishes, const std::filesystem::path& data) {
  std::set<std::string> leftOut;  // the classes of the components that are unknown here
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

  // Opens the scenes as they are. Puts a copy of each template onto the canvas if it is a screen, and otherwise into
  // the world.
  const ContentIndex index(wishes.Content);
  std::vector<LoadHandle<Object>> templates;  // keeps them loaded
  std::vector<Object*> things;
  const auto resultOf = [&](const auto& handle, const std::string& address) {
    player.WaitUntil([&] { return handle.IsDone(); }, address);
    if (!handle.Result()) throw Framework::Error(fmt::format("\"{}\" can't be shown.", address));
    return handle.Result();
  };
  for (const std::string& address : wishes.Addresses) {
    if (IsScene(index, address)) {
      resultOf(application.Assets().OpenScene(address), address);
      continue;
    }
    const auto& loading = templates.emplace_back(application.Assets().Load<Object>(address));
    std::unique_ptr<Object> copy = resultOf(loading, address)->Clone();
    copy->SetActive(true);
    if (IsScreen(*copy)) {
      canvas.AddChild(std::move(copy));
    } else {
      things.push_back(&stage.Add(std::move(copy)));
    }
  }

  // The changes from the command line are applied twice. The first time, they may show a label that was hidden. In its
  // first frame, the label sets its own text, which may replace a text from the command line. So the changes are
  // applied again after this frame.
  const auto applyChanges = [&] {
    for (const auto& [option, value] : wishes.Changes) Change(option, value);
  };
  applyChanges();
  player.Frames(1);
  applyChanges();

  // If a scene was opened that has a camera, the picture is taken by this camera. Otherwise, add a camera from which
  // everything can be seen.
  if (!things.empty() && !Camera::Main()) PutSideBySide(things, stage);
  const bool hasCamera = Camera::Main() != nullptr;
  if (!hasCamera) stage.Add("Camera").Add<Camera>().FieldOfView = 35;
  if (!hasCamera || wishes.From || wishes.At) Aim(*Camera::Main(), Around(AllRoots()).value_or(Bounds{}), wishes);

  player.Run(wishes.Steps);
  player.TakePicture(wishes.File);
  if (!leftOut.empty()) {
    fmt::print(stderr, "The picture is without the game's own components: {}.\n", fmt::join(leftOut, ", "));
  }
}

}  // namespace

int main(int count, char** texts) {
  const std::optional<Wishes> wishes = Parse(count, texts);
  if (!wishes) return ExplainUsage(Usage, count, texts);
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

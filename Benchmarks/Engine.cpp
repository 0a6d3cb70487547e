#include <benchmark/benchmark.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/World.h"

// A frame's update pass over many objects, and copies of a template.
namespace Engine {
namespace {

struct Mover : Component {
  Vector3 Speed{1, 0, 0};
  float Delay = 0;
  int Steps = 0;
  std::string Sound;
  Ref<Object> Target;

  void Update() override { ++Steps; }
  static void DeclareFields(Framework::Fields<Mover> fields) {
    fields("Speed", &Mover::Speed);
    fields("Delay", &Mover::Delay);
    fields("Sound", &Mover::Sound);
    fields("Target", &Mover::Target);
  }
};

struct Label : Component {
  std::string Term = "hud/coins";
  Color Paint;

  static void DeclareFields(Framework::Fields<Label> fields) {
    fields("Term", &Label::Term);
    fields("Paint", &Label::Paint);
  }
};

struct Crowd {
  Crowd() {
    for (int i = 0; i < 10'000; ++i) Movers.push_back(&TheWorld.ActiveScene().Add("mover").Add<Mover>());
    TheWorld.Update();
  }

  World TheWorld;
  std::vector<Component*> Movers;
};

void FrameOurs(benchmark::State& state) {
  Crowd crowd;
  for (auto _ : state) {
    crowd.TheWorld.Update();
    crowd.TheWorld.LateUpdate();
    crowd.TheWorld.EndFrame();
  }
}
BENCHMARK(FrameOurs)->Name("Frame/ours");

void FrameOther(benchmark::State& state) {
  Crowd crowd;
  for (auto _ : state) {
    for (Component* mover : crowd.Movers) mover->Update();
  }
}
BENCHMARK(FrameOther)->Name("Frame/other");

// A root with nine rows of ten objects; every object has both components, and each refers to its parent.
std::unique_ptr<Object> Build() {
  const auto dress = [](Object& object) {
    auto& mover = object.Add<Mover>();
    mover.Speed = {0, 2, 0};
    mover.Sound = "whoosh";
    mover.Target = object.Parent();
    object.Add<Label>().Paint = {1, 0, 0, 1};
  };
  auto root = std::make_unique<Object>("root");
  dress(*root);
  for (int i = 0; i < 9; ++i) {
    Object& row = root->AddChild("row");
    dress(row);
    for (int j = 0; j < 10; ++j) dress(row.AddChild("cell"));
  }
  return root;
}

// Puts trees into the scene, one each time, and plays a frame with it that is not measured.
template <class Make>
void Show(benchmark::State& state, const Make& make) {
  World world;
  for (auto _ : state) {
    Object& tree = world.ActiveScene().Add(make());
    state.PauseTiming();
    world.Update();
    Destroy(tree);
    world.EndFrame();
    state.ResumeTiming();
  }
}

void CopyOurs(benchmark::State& state) {
  const auto source = Build();
  Show(state, [&] { return source->Clone(); });
}
BENCHMARK(CopyOurs)->Name("Copy/ours");

void CopyOther(benchmark::State& state) {
  Show(state, Build);
}
BENCHMARK(CopyOther)->Name("Copy/other");

}  // namespace
}  // namespace Engine

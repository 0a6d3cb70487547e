// Scrolling a recycled list of 100,000 rows against one of 100.
#include <benchmark/benchmark.h>

#include "Engine/Application/Application.h"
#include "Engine/Interface/Batches.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Text.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Interface/Lists/RecyclerVerticalScroll.h"

namespace {

using namespace Engine;

constexpr float RowHeight = 160;

struct Row : Zendrik::Game::IScrollItem {
  Row(Object& object, std::vector<Row*>& idle) : Label(object.Add<Text>()), Idle(idle) {
    Label.Rectangle().SetPlace("top *x144");
  }
  Rectangle& ItemRoot() override { return Label.Rectangle(); }
  void Init(int position) override {
    Label.SetText("Row " + std::to_string(position % 100));
    Label.Owner().SetActive(true);
  }
  void Release(int) override {
    Label.Owner().SetActive(false);
    Idle.push_back(this);
  }

  Text& Label;
  std::vector<Row*>& Idle;
};

void Scroll(benchmark::State& state, int rows) {
  const TemporaryFolder data;
  Application application({data, "Content"});
  Object& screen = application.World().FirstScene().Add("Screen");
  screen.Add<Canvas>();
  Object& list = screen.AddChild("List");
  Rectangle& content = Rectangle::Of(list.AddChild("Content"));
  auto& scrollView = list.Add<ScrollView>();
  std::vector<std::unique_ptr<Row>> made;
  std::vector<Row*> idle;
  const Zendrik::Game::RecyclerVerticalScroll recycler(1, scrollView, std::vector(rows, RowHeight), [&](int) -> Row& {
    if (idle.empty()) return *made.emplace_back(std::make_unique<Row>(content.Owner().AddChild("Row"), idle));
    Row& row = *idle.back();
    idle.pop_back();
    return row;
  });

  // To and fro over 80 rows in the middle, half a row in each frame.
  int frame = 0;
  const auto step = [&] {
    const float row = static_cast<float>(rows / 2 - 45) + static_cast<float>(std::abs(++frame % 320 - 160)) / 2;
    content.SetPosition({0, row * RowHeight});
    application.Frames().Run(1);
    benchmark::DoNotOptimize(&BuildInterfaceBatches());
  };
  // The first round loads the font and draws the letters, which alone would use up the time of a measurement.
  while (frame < 320) step();
  for (auto _ : state) step();
}

BENCHMARK_CAPTURE(Scroll, ours, 100'000)->Name("LongList/ours");
BENCHMARK_CAPTURE(Scroll, other, 100)->Name("LongList/other");

}  // namespace

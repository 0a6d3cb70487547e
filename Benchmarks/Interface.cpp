/*
 * Times an interface frame in which 50 of 500 texts are new, once with the engine's canvas and
 * once with Dear ImGui. Both sides take their texts from Labels, place them in five columns beside
 * a 13 by 13 image, and build one frame before the timing starts. The engine's side keeps its
 * objects and passes on just the changed texts, while the ImGui side submits the whole window
 * again in each frame. Either one reports an error if a frame has too few vertices.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <imgui.h>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Interface/Text.h"
#include "Engine/Objects/World.h"

// A frame's layout and triangles for 500 labels with an image each, all in sight; a tenth of the labels change.
namespace Engine {
namespace {

constexpr int Columns = 5, Count = 500;

// The labels of a frame are numbers that haven't been there before.
struct Labels {
  // An int doesn't convert to a string, so these braces mean a count and a value: 500 equal texts,
  // not a list of two.
  std::vector<std::string> Texts{Count, "Supply 1000"};
  int Frame = 0;

  void Change(auto changed) {
    // The first frame changes labels 1, 11, up to 491, and the tenth starts at 0, so a label's
    // turn comes every ten frames.
    for (int i = ++Frame % 10; i < Count; i += 10) {
      // Label 11 in frame 1 becomes "Supply 1148", from 37 + 1111. The remainder keeps the number
      // to five digits at most.
      Texts[i] = fmt::format("Supply {}", (Frame * 37 + i * 101) % 100'000);
      changed(i);
    }
  }
};

void InterfaceOurs(benchmark::State& state) {
  World world;
  Labels labels;
  Object& root = world.ActiveScene().Add("Canvas");
  root.Add<Canvas>();
  root.Add<GridLayout>().SetCellSize({1080 / Columns, 19});
  std::vector<Text*> texts;
  for (int i = 0; i < Count; ++i) {
    Object& cell = root.AddChild("Cell");
    cell.Add<HorizontalLayout>().SetAlign(Alignment::Left);
    Object& icon = cell.AddChild("Icon");
    Rectangle::Of(icon).SetPlace("13x13");
    icon.Add<Image>().SetSprite(Sprite::Named("📦"));
    Text& text = *texts.emplace_back(&cell.AddChild("Label").Add<Text>());
    text.SetSize(13);
    text.SetText(labels.Texts[i]);
  }
  BuildInterfaceBatches();  // neither side's first frame counts
  for (auto _ : state) {
    labels.Change([&](int i) { texts[i]->SetText(labels.Texts[i]); });
    // The shortest text, such as "Supply 7", has seven visible letters; with the image that makes
    // eight quads of four vertices, so 500 cells need at least 16,000.
    if (BuildInterfaceBatches().Vertices.size() < Count * 8 * 4) state.SkipWithError("not all is drawn");
  }
}
BENCHMARK(InterfaceOurs)->Name("Interface/ours");

void InterfaceOther(benchmark::State& state) {
  Labels labels;
  ImGui::CreateContext();
  ImGuiIO& io = ImGui::GetIO();
  // Without a file name ImGui neither loads nor saves window settings, so a run doesn't depend on
  // an earlier one.
  io.IniFilename = nullptr;
  io.DisplaySize = {1080, 1920};
  // No renderer is set up here that would build the font atlas, and NewFrame needs it built.
  io.Fonts->Build();
  const auto frame = [&] {
    ImGui::NewFrame();
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(io.DisplaySize);
    ImGui::Begin("Canvas", nullptr, ImGuiWindowFlags_NoDecoration);
    for (int i = 0; i < Count; ++i) {
      // The first cell of a row stays on its new line. Cell 7 is in column 2 and goes to 2 * 216 =
      // 432.
      if (i % Columns != 0) ImGui::SameLine(static_cast<float>(i % Columns * (1080 / Columns)));
      ImGui::Image(io.Fonts->TexID, {13, 13});  // from the letters' texture, as ours
      ImGui::SameLine();
      const std::string& text = labels.Texts[i];
      ImGui::TextUnformatted(text.data(), text.data() + text.size());
    }
    ImGui::End();
    ImGui::Render();
    return ImGui::GetDrawData()->TotalVtxCount;
  };
  frame();
  for (auto _ : state) {
    labels.Change([](int) {});
    if (frame() < Count * 8 * 4) state.SkipWithError("not all is drawn");
  }
  ImGui::DestroyContext();
}
BENCHMARK(InterfaceOther)->Name("Interface/other");

}  // namespace
}  // namespace Engine

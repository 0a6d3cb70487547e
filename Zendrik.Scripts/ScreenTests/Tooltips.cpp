// Tooltips have no rows: every kind is shown here, side by side. SCREEN_PICTURES=FOLDER writes the picture.
#include <gmock/gmock.h>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipView.h"
#include "Zendrik.Scripts/ScreenTests/Stage.h"

namespace Zendrik::Game {
namespace {

TEST(EveryTooltip, HoldsItsTexts) {
  Stage stage;
  Engine::Assets& assets = Engine::Application::Current().Assets();
  const auto bubble = assets.Load<Engine::Object>("Tooltip");
  const auto gem = assets.Load<Engine::Sprite>("💎");
  stage.Player().Frames(2);
  const auto reward =
      Shared::FromJson<Shared::RewardPointer>(R"([{"counter": ["supply", 12345]}, {"counter": ["energy", 5]}])");
  const std::string word = "counter_supply";

  RewardSmallTooltipData small;
  RewardBigTooltipData big;
  small.HeaderLocale = big.HeaderLocale = word;
  small.Initialize(*reward);
  big.Initialize(*reward, 3, 8, word);
  ImagesTooltipData images;
  images.HeaderLocale = word;
  images.Sprites = {gem.Result(), gem.Result()};
  BigTextTooltipData text;
  text.BigTextLocale = word;
  InventoryItemTooltipData item;
  item.EquipNameLocale = item.RarityLocale = item.SmallTextLocale = word;
  item.RarityState = item.Level = 3;
  item.EquipStatsUIInfo = {{word, 5}, {word, 12}};
  CardPackTooltipData pack;
  static_cast<CardPackLook&>(pack) = {gem.Result(), 4, word, word, "7"};

  const struct {
    const BaseTooltipData& Data;
    const char* Place;
  } kinds[] = {{small, "0x0 at -270,620"}, {big, "0x0 at 270,400"},    {images, "0x0 at -270,200"},
               {text, "0x0 at 270,100"},   {item, "0x0 at -270,-500"}, {pack, "0x0 at 270,-500"}};
  for (const auto& [data, place] : kinds) {
    Engine::Object& anchor = stage.Parent().Parent()->AddChild("Anchor");
    Engine::Rectangle::Of(anchor).SetPlace(place);
    anchor.SetLocalScale({0.9f, 0.9f, 1});
    auto& view = *anchor.AddChild(bubble.Result()->Clone()).Find<TooltipView>();
    const Framework::Awaiter<> loading = data.Prepare(view);
    stage.Player().WaitUntil([&] { return loading.IsCompleted(); }, "the icons");
    view.Show(data);
    stage.Player().Frames(10);
    const Engine::Rect whole = view.Owner().Rectangle()->ScreenArea();
    for (auto* label : view.Owner().FindAllInChildren<Engine::Text>()) {
      EXPECT_FALSE(label->Overflows()) << label->Value();
      EXPECT_TRUE(whole.Contains(label->Rectangle().ScreenArea().Center())) << label->Value();
    }
  }
  if (const char* folder = std::getenv("SCREEN_PICTURES"); folder && *folder) {
    Engine::Photographer().Take().SaveAsPng(std::filesystem::path(folder) / "Tooltips.png");
  }
}

}  // namespace
}  // namespace Zendrik::Game

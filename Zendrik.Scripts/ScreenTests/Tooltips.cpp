// Tooltips have no rows: every kind is shown here, side by side. SCREEN_PICTURES=FOLDER writes the picture.
#include <gmock/gmock.h>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipView.h"
#include "Zendrik.Scripts/ScreenTests/Stage.h"

namespace Zendrik::Game {
namespace {

// All eight kinds share one pattern: clone the loaded prefab, let the data prepare the view, show
// it, then write down the texts and icon names it holds and compare them with one expected string.
TEST(EveryTooltip, HoldsItsTextsAndIcons) {
  Stage stage;
  Engine::Assets& assets = Engine::Application::Current().Assets();
  const auto bubble = assets.Load<Engine::Object>("Tooltip");
  const auto gem = assets.Load<Engine::Sprite>("💎");
  // Both loads are only started above. These frames come before the first call of Result().
  stage.Player().Frames(2);
  // The two amounts cover both ways of writing a number: 12345 is expected as "12.3K", 5 as it is.
  const auto reward =
      Shared::FromJson<Shared::RewardPointer>(R"([{"counter": ["supply", 12345]}, {"counter": ["energy", 5]}])");
  // The amounts run from 1 to 6, so a lost or swapped reward shows up in the expected string.
  const auto haul = Shared::FromJson<Shared::RewardPointer>(R"([{"counter": ["supply", 1]}, {"counter": ["energy", 2]},
      {"counter": ["supply", 3]}, {"counter": ["energy", 4]}, {"counter": ["supply", 5]}, {"counter": ["energy", 6]}])");
  const std::string word = "counter_supply";

  RewardSmallTooltipData small;
  RewardBigTooltipData big;
  RewardDailyTooltipData daily;
  small.HeaderLocale = big.HeaderLocale = daily.HeaderLocale = word;
  daily.Initialize(*haul);
  // Progress may pass its goal: the expected text is "9 / 8", not "8 / 8".
  daily.Update(9, 8);
  small.Initialize(*reward);
  big.Initialize(*reward, 3, 8, word);
  ImagesTooltipData images;
  images.HeaderLocale = word;
  images.Sprites = {gem.Result(), gem.Result()};
  SmallTextTooltipData hint;
  hint.SmallTextLocale = word;
  BigTextTooltipData text;
  text.BigTextLocale = word;
  InventoryItemTooltipData item;
  item.EquipNameLocale = item.RarityLocale = item.SmallTextLocale = word;
  item.RarityState = item.Level = 3;
  item.EquipStatsUIInfo = {{word, 5}, {word, 12}};
  CardPackTooltipData pack;
  static_cast<CardPackLook&>(pack) = {gem.Result(), 4, word, word, "7"};

  // The table only refers to the data objects, so they must stay alive until the loop has ended.
  const struct {
    const BaseTooltipData& Data;
    const char *Place, *Says;
  } kinds[] = {
      {small, "0x0 at -270,640", "Supplies;CratePicture;12.3K;BoltPicture;5;"},
      {big, "0x0 at 270,450", "Supplies;CratePicture;12.3K;BoltPicture;5;Supplies;3 / 8;"},
      {images, "0x0 at -270,300", "Supplies;💎;💎;"},
      {text, "0x0 at 270,200", "Supplies;"},
      {hint, "0x0 at 270,0", "Supplies;"},
      {daily, "0x0 at -270,-350",
       "Supplies;CratePicture;1;BoltPicture;2;CratePicture;3;BoltPicture;4;CratePicture;5;BoltPicture;6;9 / 8;"},
      {item, "0x0 at -270,-900", "Supplies;Supplies;Level 3;Supplies;Supplies: +5\nSupplies: +12;"},
      {pack, "0x0 at 270,-600", "💎;7;Supplies;Supplies;"}};
  for (const auto& [data, place, says] : kinds) {
    SCOPED_TRACE(says);
    // The anchors stay in the scene after their turn, so the picture at the end shows all kinds
    // together.
    Engine::Object& anchor = stage.Parent().Parent()->AddChild("Anchor");
    Engine::Rectangle::Of(anchor).SetPlace(place);
    anchor.SetLocalScale({0.9f, 0.9f, 1});
    auto& view = *anchor.AddChild(bubble.Result()->Clone()).Find<TooltipView>();
    // Show comes only after this has completed, as the icons are loaded by then.
    const Framework::Awaiter<> loading = data.Prepare(view);
    stage.Player().WaitUntil([&] { return loading.IsCompleted(); }, "the icons");
    view.Show(data);
    stage.Player().Frames(10);
    const Engine::Rect whole = view.Owner().Rectangle()->ScreenArea();
    std::string said;
    for (auto* graphic : view.Owner().FindAllInChildren<Engine::Graphic>()) {
      const std::string_view name = graphic->Owner().Name();
      if (auto* const label = dynamic_cast<Engine::Text*>(graphic)) {
        said += label->Value() + ";";
        EXPECT_FALSE(label->Overflows()) << said;
      } else if (name.starts_with("Icon") || name.starts_with("Image")) {
        // The cast is unchecked and relies on the name alone: a graphic named "Icon..." or
        // "Image..." must be an Engine::Image.
        said += static_cast<Engine::Image*>(graphic)->Sprite()->Name() + ";";
      } else {
        // Other graphics, such as a background, are neither written down nor held to the tooltip's
        // bounds.
        continue;
      }
      const Engine::Rect area = graphic->Rectangle().ScreenArea();
      EXPECT_TRUE(whole.Contains(area.Min) && whole.Contains(area.Max)) << said;
    }
    // The order counts too: it is the one in which FindAllInChildren returns the graphics.
    EXPECT_EQ(said, says);
  }
  if (const char* folder = std::getenv("SCREEN_PICTURES"); folder && *folder) {
    Engine::Photographer().Take().SaveAsPng(std::filesystem::path(folder) / "Tooltips.png");
  }
}

}  // namespace
}  // namespace Zendrik::Game

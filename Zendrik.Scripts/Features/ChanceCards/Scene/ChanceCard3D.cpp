#include "Zendrik.Scripts/Features/ChanceCards/Scene/ChanceCard3D.h"

#include <fmt/format.h>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<ChanceCard3DViewComponent> classes;

class MaskedPicture {
 public:
  MaskedPicture(const Engine::Sprite& picture, const Engine::Sprite& mask) {
    _texture.Size = {Side, Side};
    _texture.Pixels = Resampled(picture);

    // Each pixel has four bytes, and the last one is alpha: 0 is invisible, 255 is opaque.
    const std::vector<std::uint8_t> maskPixels = Resampled(mask);
    for (std::size_t alpha = 3; alpha < maskPixels.size(); alpha += 4) {
      _texture.Pixels[alpha] = static_cast<std::uint8_t>(_texture.Pixels[alpha] * maskPixels[alpha] / 255);
    }
    Sprite = Engine::Sprite::Of(_texture);
  }

  std::unique_ptr<Engine::Sprite> Sprite;

 private:
  static constexpr int Side = 128;  // the width and height of the copy in pixels

  // Returns the pixels of the sprite, scaled to Side x Side. So the picture gets the same size as the mask, which says
  // how much of each pixel is visible.
  static std::vector<std::uint8_t> Resampled(const Engine::Sprite& sprite) {
    std::vector<std::uint8_t> pixels(4 * Side * Side);
    const auto [texture, from, to] = sprite.Region();
    if (!texture || texture->Pixels.empty()) return pixels;

    for (int y = 0; y < Side; ++y) {
      const int row = InTexture(y, from.Y, to.Y, texture->Size.Y);
      for (int x = 0; x < Side; ++x) {
        const int column = InTexture(x, from.X, to.X, texture->Size.X);
        const int pixel = row * texture->Size.X + column;
        std::copy_n(&texture->Pixels[4 * pixel], 4, &pixels[4 * (y * Side + x)]);
      }
    }
    return pixels;
  }

  // Returns from which column of the texture the copy takes its column `inCopy`, or the same for rows. `first` and
  // `last` tell which part of the texture the picture is: 0.5 and 1 are the right half.
  static int InTexture(int inCopy, float first, float last, int textureSize) {
    const float middleOfPixel = (inCopy + 0.5f) / Side;
    const float share = std::lerp(first, last, middleOfPixel);
    return std::clamp(static_cast<int>(share * textureSize), 0, textureSize - 1);
  }

  Engine::Texture _texture;
};

}  // namespace

void ChanceCard3DViewModel::SetMasks(Ref<Engine::Sprite> middle, Ref<Engine::Sprite> top) {
  MidLayerMask.SetValue(middle);
  TopLayerMask.SetValue(top);
}

void ChanceCard3DViewModel::SetText(std::string text) {
  Text.SetValue(std::move(text));
  RewardIcon.SetValue(nullptr);  // only a prize has one
}

void ChanceCard3DViewModel::SetCustom(std::string text, Ref<Engine::Sprite> picture) {
  Background.SetValue(picture);
  SetText(std::move(text));
}

void ChanceCard3DViewModel::SetResult(const CardChanceResultViewData& result) {
  SetMasks(result.MidLayerMask, result.TopLayerMask);
  if (result.Background) Background.SetValue(result.Background);
  if (result.MidLayer) MidLayer.SetValue(result.MidLayer);
  if (result.Icon) TopLayer.SetValue(result.Icon);
}

Awaiter<> ChanceCard3DViewModel::SetCounterReward(std::string counterId, std::int64_t amount) {
  Text.SetValue(NumberFormatter::AsReward(amount));
  RewardIcon.SetValue(co_await LoadCounterIcon(counterId, IconSizeType::Small));
  TryShowBet();
}

// The prize was multiplied by the bet of the player's last roll.
void ChanceCard3DViewModel::TryShowBet() {
  Rate.SetValue(_user.GetCounter("roll_rate").Amount());
  IsMaxBet.SetValue(Rate.Value() >= _bets.GetPossibleMaxRate().Value);
  NeedShowBet.SetValue(Rate.Value() >= 2);
}

void ChanceCard3DViewComponent::LateUpdate() {
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera) return;
  const Vector3 zAxis = Owner().Rotation() * Vector3{0, 0, 1};
  const Vector3 fromCamera = Owner().Position() - camera->Owner().Position();
  const bool isFaceVisible = Dot(zAxis, fromCamera) > 0;  // the face looks against the card's z axis
  Face->SetActive(isFaceVisible);
  Back->SetActive(!isFaceVisible);
}

void ChanceCard3DViewComponent::DeclareFields(Framework::Fields<ChanceCard3DViewComponent> fields) {
  using Self = ChanceCard3DViewComponent;
  Members<&Self::Face, &Self::Back, &Self::Bet, &Self::Background, &Self::MidLayer, &Self::TopLayer, &Self::RewardIcon,
          &Self::BackPicture, &Self::Title, &Self::BetText, &Self::BetImageState>()(fields);
}

void ChanceCard3DView::ShowLayer(const Property<Ref<Engine::Sprite>>& picture,
                                 const Property<Ref<Engine::Sprite>>& mask, const Ref<Engine::Image>& image) {
  Follow(picture, image);  // without a mask, the image shows the whole picture

  // With a mask, the image shows a masked copy of the picture instead. The image doesn't own the copy, so `maskedCopy`
  // does, which both callbacks share.
  const auto maskedCopy = std::make_shared<std::unique_ptr<MaskedPicture>>();
  const auto applyMask = [&picture, &mask, image, maskedCopy](const Ref<Engine::Sprite>&) {
    if (!picture.Value() || !mask.Value()) return;
    *maskedCopy = std::make_unique<MaskedPicture>(*picture.Value(), *mask.Value());
    image->SetSprite((*maskedCopy)->Sprite.get());
  };
  Follow(picture, applyMask);  // called after the first Follow, so the copy replaces the whole picture
  Follow(mask, applyMask);
}

void ChanceCard3DView::BindViewModel() {
  const ChanceCard3DViewModel& card = ViewModel();
  Follow(card.Text, Instance().Title);
  Follow(card.Background, Instance().Background);
  ShowLayer(card.MidLayer, card.MidLayerMask, Instance().MidLayer);
  ShowLayer(card.TopLayer, card.TopLayerMask, Instance().TopLayer);
  Follow(card.RewardIcon, [this](const Ref<Engine::Sprite>& icon) {
    Instance().RewardIcon->SetSprite(icon);
    Instance().RewardIcon->Owner().SetActive(static_cast<bool>(icon));
  });
  Follow(card.NeedShowBet, Instance().Bet);
  Follow(card.IsMaxBet, [this](bool isMax) { Instance().BetImageState->SetState(isMax ? 1 : 0); });
  Follow(card.Rate, [this](std::int64_t rate) { Instance().BetText->SetText(fmt::format("x{}", rate)); });
  Listen(Instance().OnClick, [this] { ViewModel().ClickedTrigger.Call(); });
}

}  // namespace Zendrik::Game

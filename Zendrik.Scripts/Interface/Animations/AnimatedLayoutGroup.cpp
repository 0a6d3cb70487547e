#include "Zendrik.Scripts/Interface/Animations/AnimatedLayoutGroup.h"

#include "Engine/Interface/Layout.h"
#include "Orvane.Framework/Promises/Together.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<AnimatedLayoutGroup> classes;

}  // namespace

void AnimatedLayoutGroup::OnCreated() {
  for (auto* item : Owner().FindAllInChildren<IAnimatedLayoutItem>(Engine::Search::All)) _items.push_back(item);
}

void AnimatedLayoutGroup::OnEnabled() {
  for (const auto& item : _items) {
    if (item) _starts.push_back(item->Started.Listen(Framework::On<&AnimatedLayoutGroup::OnItemStarted>(this)));
  }
}

void AnimatedLayoutGroup::OnItemStarted(IAnimatedLayoutItem& item) {
  _latest = PlayAnimationAsync(item);
  Forget(*_latest);
}

void AnimatedLayoutGroup::SetArranging(bool isArranging) {
  Engine::Ref(Owner().Find<Engine::LayoutGroup>())->SetEnabled(isArranging);
  if (isArranging) Engine::Layout::RebuildNow(Engine::Rectangle::Of(Owner()));
}

Framework::Awaiter<> AnimatedLayoutGroup::PlayAnimationAsync(Engine::Ref<IAnimatedLayoutItem> item) {
  struct Glide {
    IAnimatedLayoutItem* Item;
    Engine::Vector3 From, To;
  };
  std::vector<Glide> glides;
  for (const auto& other : _items) {
    if (other && other != item && other->State())
      glides.push_back({other.Get(), other->Transform().Local().Position, {}});
  }
  item->SetState(true);
  SetArranging(true);
  for (Glide& glide : glides) glide.To = glide.Item->Transform().Local().Position;
  SetArranging(false);
  item->SetState(false);

  std::vector<Framework::Awaiter<>> moves;
  for (const Glide& glide : glides) {
    glide.Item->Transform().SetLocalPosition(glide.From);
    moves.push_back(glide.Item->Move(glide.To));
  }
  co_await Framework::AllOf(std::move(moves));
  if (IsDestroyed()) co_return;
  if (item) item->SetState(true);
  SetArranging(true);
}

}  // namespace Zendrik::Game

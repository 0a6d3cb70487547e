/*
 * Keeps the type of an event and the class of its view in step. MakeView maps each type to a
 * class, and OnLoaded compares the loaded view with that result and replaces it on a mismatch. A
 * new view class belongs both in the registered list and in MakeView.
 */
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"

#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/EnumName.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<EventView, MiniEventView, MegaHeistEventView, PveEventView, TournamentEventView, AlbumEventView,
                       CollectionCardEventView, EventViewDescription>
    classes;

std::unique_ptr<EventView> MakeView(EventType type) {
  switch (type) {
    case EventType::Default:
      return std::make_unique<EventView>();
    case EventType::Mini:
    case EventType::MiniBaseRush:
      return std::make_unique<MiniEventView>();
    case EventType::Pve:
      return std::make_unique<PveEventView>();
    case EventType::MegaHeist:
      return std::make_unique<MegaHeistEventView>();
    case EventType::Tournament:
      return std::make_unique<TournamentEventView>();
    case EventType::Album:
      return std::make_unique<AlbumEventView>();
    case EventType::Collection:
      return std::make_unique<CollectionCardEventView>();
  }
  // Every enumerator returns above, so only a value outside the enum gets here.
  throw Framework::ArgumentRangeError(fmt::format("There is no event type {}.", Framework::EnumName(type)));
}

}  // namespace

void EventView::DeclareVariants(Framework::Variants<std::unique_ptr<EventView>> variants) {
  Engine::AddRegistered(variants);
}

void EventViewDescription::OnLoaded() {
  std::unique_ptr<EventView> expected = MakeView(Type);
  const EventView& expectedView = *expected;
  const EventView* const view = View.get();
  // The class must match exactly: a MegaHeistEventView under the type Mini is rejected, although
  // it derives from MiniEventView. The null check comes first because typeid throws on a
  // dereferenced null pointer.
  const bool isRightClass = view && typeid(*view) == typeid(expectedView);
  if (isRightClass) return;

  Engine::Logger::LogError(fmt::format("The view is not that of a {} event.", Framework::EnumName(Type)), this);
  View = std::move(expected);  // an empty one, which has at least the right class
}

}  // namespace Zendrik::Game

#pragma once

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryCommand.h"
#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

// What several commands wait for. None of it has a limit.
namespace Zendrik::Game {

using Engine::Vector2;

template <class TProvider>
Awaiter<Ref<typename TProvider::RootType>> WaitRoot(StoryResolver& story) {
  return story.Own([](TProvider& provider) -> Awaiter<Ref<typename TProvider::RootType>> {
    co_await WaitUntil([&] { return provider.Root(); });
    co_return provider.Root();
  }(story.Resolve<TProvider>()));
}

// The presenters of a session outlast its stories.
template <class T>
Awaiter<T*> WaitForPresenterWithViewInstance(StoryResolver& story) {
  return story.Own([](T& presenter) -> Awaiter<T*> {
    co_await WaitUntil([&] { return presenter.HasViewInstance(); });
    co_return &presenter;
  }(story.Resolve<T>()));
}

// How a lesson takes a place: it waits until nothing plays, is open or is due there, and no other lesson has it, and
// locks the interface in that very frame. A screen, a fork or a card under the lock would be a dead end.
Awaiter<> TakePlace(StoryResolver& story, std::function<bool()> isFree);
// For one that is free: no screen is open, nor a popup due that waits for it to be idle.
bool ShowsNoScreen(const StoryResolver& story, PopupTriggerEvent idle);

// Without the wait, absent for an id that no element has.
Awaiter<Ref<Engine::Rectangle>> GetReferenceById(StoryResolver& story, std::string uiElementId, bool needWait);

// Puts the hand on a point of the world, and shows it.
Awaiter<> ShowCursorInWorld(StoryResolver& story, Engine::Vector3 position, Vector2 offset);
// In place of one that is shown.
Awaiter<> ShowFrame(StoryResolver& story, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask, Vector2 shift,
                    Vector2 margin);

}  // namespace Zendrik::Game

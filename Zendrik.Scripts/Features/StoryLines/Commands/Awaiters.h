#pragma once

#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryCommand.h"
#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

// Functions that several commands of the story use. Those that wait for something have no time limit.
namespace Zendrik::Game {

using Engine::Vector2;

// WaitRoot<BuilderSceneProvider>, for example, waits until the base has been loaded.
template <class TProvider>
Awaiter<Ref<typename TProvider::RootType>> WaitRoot(StoryResolver& story) {
  return story.RunDuringStep([](TProvider& provider) -> Awaiter<Ref<typename TProvider::RootType>> {
    co_await WaitUntil([&] { return provider.Root(); });
    co_return provider.Root();
  }(story.Resolve<TProvider>()));
}

template <class T>
Awaiter<T*> WaitForPresenterWithViewInstance(StoryResolver& story) {
  return story.RunDuringStep([](T& presenter) -> Awaiter<T*> {
    co_await WaitUntil([&] { return presenter.HasViewInstance(); });
    co_return &presenter;
  }(story.Resolve<T>()));
}

// Begins a lesson on the board or in the base. Waits until nothing else happens there and no other lesson has locked
// the screen, and locks it in the same frame. Otherwise something might open under the lock, such as a card, and the
// player couldn't close it.
Awaiter<> TakePlace(StoryResolver& story, std::function<bool()> isFree);
// The commands that begin a lesson on the board or in the base wait until this is true. `idle` is PathIdle for the
// board, and BuilderIdle for the base.
bool ShowsNoScreen(const StoryResolver& story, PopupTriggerEvent idle);

// If there is no such element, `needWait` says whether to wait for it or to return null.
Awaiter<Ref<Engine::Rectangle>> GetReferenceById(StoryResolver& story, std::string uiElementId, bool needWait);

// Lets the tutorial's hand point at a position in the world, such as a place on the map.
Awaiter<> ShowCursorInWorld(StoryResolver& story, Engine::Vector3 position, Vector2 offset);
// If there is a frame already, it moves there.
Awaiter<> ShowFrame(StoryResolver& story, Ref<Engine::Rectangle> target, Ref<Engine::Sprite> mask, Vector2 shift,
                    Vector2 margin);

}  // namespace Zendrik::Game

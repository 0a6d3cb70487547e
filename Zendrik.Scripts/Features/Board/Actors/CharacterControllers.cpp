
/*
 * Prepares the character on the board: turns it to the next tile, hands out its animation events,
 * and gives it the effects of the current area. For the effects, CharacterEffectsController first
 * lets the view model load the area's description, then opens the view model and makes the view.
 * The view model publishes the effects as a property, and the view puts copies of them on the
 * character's bones. The description stays loaded as long as its effects are published, because
 * they are a part of it.
 */
#include <fmt/format.h>

#include <optional>

#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Actors/CharacterLookController.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescription.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Interface/Views/View.h"
#include "Zendrik.Scripts/World/Characters/CharacterLandingEffects.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

// Throws instead of returning null, so callers may run only while the scene of the board is
// loaded.
UserCharacterMono& CharacterOn(const PathSceneProvider& scene) {
  if (!scene.Root()) throw Framework::InvalidOperationError("The scene of the board is not loaded");
  return *scene.Root()->Character;
}

}  // namespace

void CharacterLookController::LookNextTile() const {
  CharacterOn(_scene).LookTo(PathMovementHelper::GetNextTilePosition(_user, _views));
}

Awaiter<> CharacterLookController::StateActivateAsync(CancellationToken) {
  LookNextTile();
  co_return;
}

class PathCharacterAnimationEventsProvider final : public ICharacterAnimationEventsProvider {
 public:
  explicit PathCharacterAnimationEventsProvider(PathSceneProvider& scene) : _scene(scene) {}

  Game::CharacterAnimatedEvents& CharacterAnimatedEvents() const override {
    return *CharacterOn(_scene).CharacterAnimationMono().CharacterAnimatedEvents;
  }

 private:
  PathSceneProvider& _scene;
};

// The effects, such as dust at the character's feet, depend on the area.
class CharacterEffectsViewModel final : public ViewModel<> {
 public:
  explicit CharacterEffectsViewModel(Shared::IUser& user) : _user(user) {}
  // Releases the description of the area's look, so that it can be unloaded.
  ~CharacterEffectsViewModel() override { Hold({}); }

  Property<Ref<Game::CharacterLandingEffects>> CharacterLandingEffects;

  // If the area has no effects, the character keeps those of the area before.
  Awaiter<> UpdateEffects(CancellationToken token) {
    // A copy, because the player may come to another path during the wait, and the error messages
    // must still name the area that was asked for.
    const std::string id = _user.CurrentPath().Path().PathArea;
    const Ref<PathAreaViewDescription> area =
        co_await ViewDescriptionManager::GetViewDescription<PathAreaViewDescription>(id);
    // A cancelled load skips HasEffects, so it logs no errors. A description that isn't kept is
    // released right here, and one that is kept is released later by Hold.
    const bool hasLeftBoard = token.IsCancelled();  // while the description was being loaded
    if (!hasLeftBoard && HasEffects(area, id)) {
      // The new effects are published before Hold releases the previous area, so that the property
      // doesn't point into a description that has been released.
      CharacterLandingEffects.SetValue(area->Rules->CharacterLandingEffects);
      Hold(area);  // the description stays loaded for as long as the character has its effects
    } else if (area) {
      ViewDescriptionManager::Release(area);
    }
  }

  Awaiter<> Activate() override {
    // The observer's callback can't wait for the load, so the load runs on its own. It gets an
    // empty token instead of the one from the state.
    _path.emplace(_user.CurrentPath().PathData, [this] { Forget(UpdateEffects({})); });
    return ViewModel::Activate();
  }
  Awaiter<> Deactivate() override {
    // Ends only the watching of the path. The last area stays held until another one replaces it
    // or the view model is destroyed.
    _path.reset();
    return ViewModel::Deactivate();
  }

 private:
  // A missing description or missing rules are logged as errors. An area that merely has no
  // effects is a normal case and gives false without a message.
  static bool HasEffects(const Ref<PathAreaViewDescription>& area, const std::string& id) {
    if (!area) {
      Engine::Logger::LogError("View description not found. Id: " + id);
      return false;
    }
    if (!area->Rules) {
      Engine::Logger::LogError("View description has no customization rules. Id: " + id);
      return false;
    }
    return static_cast<bool>(area->Rules->CharacterLandingEffects);
  }

  // Keeps the description of this area loaded, because the character's effects are a part of it.
  void Hold(Ref<PathAreaViewDescription> area) {
    const Ref<PathAreaViewDescription> previous = std::exchange(_area, area);
    if (previous) ViewDescriptionManager::Release(previous);
  }

  Shared::IUser& _user;
  Ref<PathAreaViewDescription> _area;
  std::optional<Shared::SharedDataObserver> _path;
};

class CharacterEffectsView final : public View<CharacterEffectsViewModel, UserCharacterMono> {
 public:
  using View::View;

 private:
  void BindViewModel() override {
    Follow(ViewModel().CharacterLandingEffects, [this](const Ref<CharacterLandingEffects>& effects) { Show(effects); });
  }
  // The copies hang on the character's bones, not on the view, so they have to be removed
  // explicitly.
  void UnbindViewModel() override { Show({}); }

  // The effects are, for example, dust at the character's feet.
  void Show(const Ref<CharacterLandingEffects>& effects) {
    // The list is emptied before the first copy is destroyed. A copy may be gone already, for
    // example together with its bone, hence the check.
    for (const auto& shown : std::exchange(_shown, {})) {
      if (shown) Engine::Destroy(*shown);
    }
    if (!effects) return;

    for (const auto& [boneName, effect] : effects->CharacterEffectsPairs) {
      Engine::Object* const bone = Instance().GetBoneTransform(boneName);
      // Copies made before this error are already in `_shown`, so the next call of Show still
      // removes them.
      if (!bone) throw Framework::ArgumentError("The character has no bone " + boneName);
      // A clone is used because the original belongs to the area's description. It is switched on
      // last, so that an effect stored inactive first appears in its right place.
      Engine::Object& copy = bone->AddChild(effect->Clone());
      copy.SetLocal({});  // exactly where the bone is
      copy.SetActive(true);
      _shown.push_back(copy);
    }
  }

  std::vector<Ref<Engine::Object>> _shown;
};

class CharacterEffectsController final : public IStateActivatable<PathState> {
 public:
  CharacterEffectsController(CharacterEffectsViewModel& viewModel, PathSceneProvider& scene)
      : _viewModel(viewModel), _scene(scene) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    // The view model itself only loads effects when the player comes to another path.
    co_await _viewModel.UpdateEffects(token);
    // The player may have left the board during the load. StateDeactivate would then have run
    // already, and nothing would dispose of a view made now.
    if (token.IsCancelled()) co_return;
    _viewModel.Open();
    _view = MakeView<CharacterEffectsView>(_viewModel, CharacterOn(_scene));
  }

  void StateDeactivate() override {
    _viewModel.Close();
    // The view is null if the player leaves before the effects are loaded. The exchange also keeps
    // a second call from disposing of it twice.
    const auto view = std::exchange(_view, nullptr);
    if (view) view->Dispose();
  }

 private:
  CharacterEffectsViewModel& _viewModel;
  PathSceneProvider& _scene;
  std::unique_ptr<CharacterEffectsView> _view;
};

const Services<CharacterLookController, PathCharacterAnimationEventsProvider, CharacterEffectsViewModel,
               CharacterEffectsController>
    services;

}  // namespace Zendrik::Game

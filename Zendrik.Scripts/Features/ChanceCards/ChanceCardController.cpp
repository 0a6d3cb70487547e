// Shows the player's open chance card in the scene "ChanceDialog".
#include "Engine/Log/Logger.h"
#include "Engine/Scopes/LifetimeScope.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardView.h"
#include "Zendrik.Scripts/Features/ChanceCards/Entry/CardChanceEntryService.h"
#include "Zendrik.Scripts/Features/ChanceCards/Screens/AutoChanceCard.h"
#include "Zendrik.Scripts/Features/ChanceCards/Screens/MoralChoiceCard.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"

namespace Zendrik::Game {

class CardChanceLifetimeScope : public Engine::LifetimeScope {
 public:
  Ref<ResourcesEmitter> ParticlesController;
  Ref<AutoChanceCardViewComponent> AutoChanceCard;
  Ref<MoralChoiceCardViewComponent> MoralChoiceCard;
  Ref<CumulativeChoiceCardViewComponent> CumulativeChoiceCard;

  using Self = CardChanceLifetimeScope;
  static constexpr Members<&Self::ParticlesController, &Self::AutoChanceCard, &Self::MoralChoiceCard,
                           &Self::CumulativeChoiceCard>
      DeclareFields{};

 private:
  // The services of the scene may use these parts of it.
  void Configure(Engine::ScopeBuilder& builder) override {
    builder.AddInstance(*ParticlesController);
    builder.AddInstance(*AutoChanceCard);
    builder.AddInstance(*MoralChoiceCard);
    builder.AddInstance(*CumulativeChoiceCard);
    Install<CardChanceLifetimeScope>(builder);
  }
};

struct ChanceCardHandle {
  std::unique_ptr<ChanceCardViewModel> ViewModel;
  std::unique_ptr<ViewBase> View;
};

class ChanceCardFactory {
 public:
  explicit ChanceCardFactory(Engine::Scope& scope) : _scope(scope) {}

  // Creates the screen that shows a card. On an auto card, the player has nothing to decide. A choice asks a question.
  // On a cumulative choice, the player picks cards again and again. The caller must call Warm on the view model, and
  // then bind the view.
  ChanceCardHandle Create(Shared::ChanceCardData& card, const ChanceCardViewDescription& look) const {
    const auto& game = _scope.Resolve<ChanceCardServices>();
    if (dynamic_cast<Shared::AutoChanceCardData*>(&card)) {
      return WithView<AutoChanceCardView>(
          std::make_unique<AutoChanceCardViewModel>(game, card, look.As<AutoChanceCardViewData>()),
          _scope.Resolve<AutoChanceCardViewComponent>());
    }
    if (auto* const choice = dynamic_cast<Shared::ChoiceChanceCardData*>(&card)) {
      return WithView<MoralChoiceView>(
          std::make_unique<MoralChoiceViewModel>(game, *choice, look.As<MoralChoiceCardViewData>()),
          _scope.Resolve<MoralChoiceCardViewComponent>());
    }
    if (auto* const cumulative = dynamic_cast<Shared::CumulativeChoiceChanceCardData*>(&card)) {
      return WithView<CumulativeChoiceCardView>(
          std::make_unique<CumulativeChoiceCardViewModel>(
              game, *cumulative, look.As<CumulativeChoiceCardViewData>(), _scope.Resolve<CardsRaycaster>(),
              _scope.Resolve<UniversalRewardScreenViewModel>(), _scope.Resolve<EventRewardScreenViewModel>()),
          _scope.Resolve<CumulativeChoiceCardViewComponent>(), _scope.Resolve<ResourcesEmitter>());
    }
    throw Framework::ArgumentRangeError("cardData");
  }

 private:
  template <class TView, class TViewModel, class... Parts>
  static ChanceCardHandle WithView(std::unique_ptr<TViewModel> viewModel, Parts&... parts) {
    auto view = std::make_unique<TView>(*viewModel, parts...);
    return {std::move(viewModel), std::move(view)};
  }

  Engine::Scope& _scope;
};

class ChanceCardController : public IAsyncStartable, public IDisposable {
 public:
  ChanceCardController(ChanceCardFactory& factory, const ChanceCardServices& game) : _factory(factory), _game(game) {}
  ~ChanceCardController() override {
    if (_look) ViewDescriptionManager::Release(_look);
  }

  Awaiter<> StartAsync(CancellationToken token) override {
    Shared::ChanceCardData* const card = _game.User.TryGetActiveChance();
    if (!card) {
      Forget(_game.Entry.Exit());  // returns to the board
      co_return;
    }

    try {
      using Look = ChanceCardViewDescription;
      _look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<Look>(card->Description.Id());
      token.ThrowIfCancelled();
      _cardHandle = _factory.Create(*card, *_look);
      co_await _cardHandle.ViewModel->Warm();  // loads what the card shows first
      token.ThrowIfCancelled();
      _cardHandle.View->Bind();
      _cardHandle.ViewModel->Open();
    } catch (const Framework::CancelledError&) {
      throw;
    } catch (...) {
      Engine::Logger::LogError("A chance card can't be shown: " + Framework::Describe(std::current_exception()));
      SkipCard(*card);
    }
  }

  void Dispose() override {
    if (_cardHandle.ViewModel) _cardHandle.ViewModel->Dispose();
  }

 private:
  // For a card that can't be shown. If it stayed open, the same error would happen at each start of the game.
  void SkipCard(Shared::ChanceCardData& card) const {
    _game.TryGrabReward(card);
    Forget(_game.Entry.Exit());
  }

  ChanceCardFactory& _factory;
  const ChanceCardServices& _game;
  Ref<ChanceCardViewDescription> _look;
  ChanceCardHandle _cardHandle;
};

namespace {

const Register<CardChanceLifetimeScope> classes;
const Services<ChanceCardFactory, ChanceCardController> services;

}  // namespace
}  // namespace Zendrik::Game

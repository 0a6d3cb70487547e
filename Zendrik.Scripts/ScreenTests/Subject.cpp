/*
 * Puts the class of a row behind one set of steps: show, begin to show, hide, release and dispose.
 * Subject::Of picks the kind of subject by the base of the class. A kind obtains its screen from
 * the sample, the session or the scope, and a sample's Show takes the place of the plain one. Show
 * waits for the view, while BeginToShow leaves its loading under way, except for parts, so that
 * the next step can cut into it.
 */
#include "Zendrik.Scripts/ScreenTests/Subject.h"

#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Screens/SpawnView.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

using Engine::ServiceClass;

// Callers don't ask whether there is a sample: an empty Make or Show in what comes back means
// there is none.
const AnySample& SampleOf(const std::type_info& type) {
  return AnySample::All()[type];
}

// The sample's, else the session's where it may be shared, else a new one.
template <class Base>
std::shared_ptr<Base> Obtain(const std::type_info& type, Stage& stage, Engine::Scope& scope, bool isShared) {
  // The subject owns what Make returns. The cast isn't checked at run time, so the object has to
  // derive from Base.
  if (const auto& make = SampleOf(type).Make) return std::shared_ptr<Base>(static_cast<Base*>(make(stage)));
  if (isShared && Engine::Injection::TryResolve(scope, type.name())) {
    // The pointer has no owner behind it, so it never deletes the screen. The session keeps its
    // object when the subject is gone.
    return {std::shared_ptr<void>(), &scope.Resolve<Base>({type, nullptr, nullptr})};
  }
  const ServiceClass* const service = ServiceClass::Find(Framework::TypeName(type));
  if (!service) throw Framework::Error(Framework::TypeName(type) + " is in no Services<>, and no sample makes it.");
  return scope.Make<Base>(*service);
}

// False when it has no sample that shows it.
bool ShowBySample(Engine::IDisposable& screen, Stage& stage) {
  // Through a reference typeid gives the real class of the screen, so the sample is found although
  // the caller knows only a base.
  const auto& show = SampleOf(typeid(screen)).Show;
  if (show) show(screen, stage);
  return show != nullptr;
}

// One that takes data can't be shown without a wait for its sample.
bool IsShownPlainly(const Engine::IDisposable& screen) {
  return !SampleOf(typeid(screen)).Show;
}

void AwaitCompletion(Stage& stage, const std::function<void(Completion)>& show) {
  // The callback may be kept longer than this call lasts, so it shares the flag and doesn't point
  // to a local.
  const auto isOver = std::make_shared<bool>();
  show([isOver] { *isOver = true; });
  stage.Player().WaitUntil([&] { return *isOver; }, "the show to complete");
}

// The result is a reference, so a caller that passes a temporary awaiter mustn't keep it beyond
// that statement.
template <class T>
const T& Await(const Awaiter<T>& operation, Stage& stage) {
  stage.Player().WaitUntil([&] { return operation.IsCompleted(); }, "the view to load");
  return operation.GetResult();
}

// For view models that create their own instance. The child scope adds the stage's column as the
// ViewParent, so a screen made from this scope can be given its place there.
class BoundSubject : public Subject {
 public:
  BoundSubject(const std::type_info& type, bool isSingleton, Stage& stage)
      : _stage(stage),
        _parent(stage.Parent()),
        _scope(
            stage.Session().CreateChild("Row", [&](Engine::ScopeBuilder& builder) { builder.AddInstance(_parent); })),
        _screen(Obtain<BindingViewModel>(type, stage, *_scope, isSingleton)) {}
  ~BoundSubject() override {
    // The screen goes before the scope it may have been made from. For the session's screen this
    // only drops the pointer.
    _screen.reset();
    _scope->Dispose();
  }

  void Show() override {
    // A sample's Show runs even if the screen is already up. Without one, a screen that is up is
    // left as it is.
    if (ShowBySample(*_screen, _stage) || _screen->IsShowed()) return;
    AwaitCompletion(_stage, [&](Completion then) { _screen->Show(then); });
  }
  void BeginToShow() override {
    Forget(_screen->CreateInstanceIfRequiredAsync());
    if (IsShownPlainly(*_screen)) _screen->Show();
  }
  void Hide() override { _screen->Hide(); }
  void Release() override { _screen->ReleaseInstanceIfRequired(); }
  void Dispose() override { _screen->Dispose(); }
  Engine::Object* View() const override { return _screen->TemplateInstance(); }

 private:
  const Engine::IDisposable* Screen() const override { return _screen.get(); }

  Stage& _stage;
  // The order of these fields counts: the scope is built with _parent, and the screen is obtained
  // from the scope.
  ViewParent _parent;
  Ref<Engine::Scope> _scope;
  std::shared_ptr<BindingViewModel> _screen;
};

class SingletonPresenterSubject : public Subject {
 public:
  SingletonPresenterSubject(const std::type_info& type, const ScreenRow& row, Stage& stage)
      : _stage(stage), _row(row), _screen(Obtain<SingletonUIPresenterBase>(type, stage, stage.Session(), true)) {}

  void Show() override {
    // The view is there before the sample runs, so the sample can fill it at once. BoundSubject
    // doesn't see to this, which is why ShowLink waits for the instance itself.
    Await(_screen->CreateInstanceIfRequiredAsync(_row.Template), _stage);
    if (!ShowBySample(*_screen, _stage))
      AwaitCompletion(_stage, [&](Completion then) { _screen->ShowView(true, then); });
  }
  void BeginToShow() override {
    Forget(_screen->CreateInstanceIfRequiredAsync(_row.Template));
    if (IsShownPlainly(*_screen)) _screen->ShowView();
  }
  void Hide() override { _screen->HideView(); }
  void Release() override { _screen->ReleaseInstanceIfRequired(); }
  void Dispose() override { _screen->Dispose(); }
  Engine::Object* View() const override { return _screen->AnyView() ? &_screen->AnyView()->Owner() : nullptr; }

 private:
  const Engine::IDisposable* Screen() const override { return _screen.get(); }

  Stage& _stage;
  const ScreenRow& _row;
  std::shared_ptr<SingletonUIPresenterBase> _screen;
};

// A copy of the template, and the presenter that is handed it where there is one.
class PartSubject : public Subject {
 public:
  PartSubject(const std::type_info* presenter, const ScreenRow& row, Stage& stage)
      : _type(presenter), _stage(stage), _row(row) {}

  void Show() override {
    const auto source = Engine::Assets::Current().Load<Engine::Object>(_row.Template);
    _stage.Player().WaitUntil([&] { return source.IsDone(); }, "the template to load");
    _view = SpawnView(source, &_stage.Parent());
    // With no presenter the bare copy is all there is to show.
    if (!_type) return _view->SetActive(true);
    // Not shared, as the presenter is about to be handed this copy and the session's own may hold
    // another view.
    _screen = Obtain<UIViewPresenterBase>(*_type, _stage, _stage.Session(), false);
    _screen->SetView(_view->Find<UIView>());
    if (!ShowBySample(*_screen, _stage)) _screen->ShowView();
  }
  // It is handed its view, and what it then loads is its pictures and rows.
  void BeginToShow() override { Show(); }
  // With a presenter it does the hiding, without one the copy is switched off, and before Show
  // there is neither and nothing happens.
  void Hide() override { _screen ? _screen->HideView(false) : _view ? _view->SetActive(false) : void(); }
  void Release() override {
    // Moving the pointer out empties _screen, so a Dispose that follows Release doesn't dispose of
    // the presenter twice. The view goes after its presenter.
    if (const auto screen = std::move(_screen)) screen->Dispose();
    if (_view) Destroy(*_view);
  }
  void Dispose() override { Release(); }
  Engine::Object* View() const override { return _view.Get(); }

 private:
  const Engine::IDisposable* Screen() const override { return _screen.get(); }

  const std::type_info* _type;
  Stage& _stage;
  const ScreenRow& _row;
  Ref<Engine::Object> _view;
  std::shared_ptr<UIViewPresenterBase> _screen;
};

// Here the row names a view factory. The factory tells which view model to obtain and loads the
// view for it, and _load holds first the loading and then the view.
class ReactiveSubject : public Subject {
 public:
  ReactiveSubject(const ServiceClass& factory, Stage& stage)
      : _stage(stage),
        _factory(stage.Session().Make<ViewFactoryBase>(factory)),
        _screen(Obtain<ViewModelBase>(_factory->ViewModelClass(), stage, stage.Session(), true)) {}

  void Show() override {
    BeginToLoad();
    _stage.Player().WaitUntil([&] { return _load->IsCompleted(); }, "the view to load");
    _load->GetResult();
    if (ShowBySample(*_screen, _stage)) return;
    const Awaiter<> activation = _screen->Activate();
    _stage.Player().WaitUntil([&] { return activation.IsCompleted(); }, "the show to complete");
    activation.GetResult();
  }
  void BeginToShow() override {
    BeginToLoad();
    if (IsShownPlainly(*_screen)) _screen->Open();
  }
  void Hide() override { _screen->Close(); }
  void Release() override {
    // A new source is in place before the old one is cancelled, so the running load is told to
    // stop while the next one gets a fresh token. _load is cleared last, because View reads it.
    std::exchange(_release, {}).Cancel();
    if (View()) _load->GetResult()->Destroy();
    _load.reset();
  }
  void Dispose() override {
    _screen->Dispose();
    Release();
  }
  Engine::Object* View() const override {
    // The order matters: the result is read only when the load has ended without failing, and even
    // then it may hold no view.
    const bool isThere = _load && _load->IsCompleted() && !_load->IsFailed() && _load->GetResult();
    return isThere ? _load->GetResult()->Root() : nullptr;
  }

 private:
  const Engine::IDisposable* Screen() const override { return _screen.get(); }

  void BeginToLoad() { _load = _factory->CreateAnyAsync(*_screen, _release.Token()); }

  Stage& _stage;
  // Declared before _screen, whose initialiser asks the factory for the class of the view model.
  std::unique_ptr<ViewFactoryBase> _factory;
  std::shared_ptr<ViewModelBase> _screen;
  Framework::CancellationSource _release;
  std::optional<Awaiter<std::unique_ptr<ViewBase>>> _load;
};

}  // namespace

// A part has no screen before Show, and a bare template never has one; both give false here and in
// HeedsBackKey.
bool Subject::ClosesItself() const {
  const Engine::IDisposable* const screen = Screen();
  return screen && !SampleOf(typeid(*screen)).IsClosedByOwner;
}

bool Subject::HeedsBackKey() const {
  const Engine::IDisposable* const screen = Screen();
  return screen && !SampleOf(typeid(*screen)).IgnoresBackKey;
}

// A service is preferred to a plain class when the name finds both. The presenter and part
// subjects keep a reference to the row, so it has to outlive them.
std::unique_ptr<Subject> Subject::Of(const ScreenRow& row, Stage& stage) {
  const ServiceClass* const service = ServiceClass::FindIgnoringCase(row.Class);
  const Engine::Class* const plain = Engine::Class::FindIgnoringCase(row.Class);
  if (!service && !plain) throw Framework::Error("The class is neither in Services<> nor in Register<>.");
  const std::type_info& type = service ? service->Type : plain->Type();
  const auto is = [&](const std::type_info& base) {
    return service ? service->IsDerivedFrom(base) : plain->IsDerivedFrom(base);
  };
  const bool isSingleton = is(typeid(SingletonViewModelBase)) || is(typeid(SingletonUIPresenterBase));
  if (isSingleton && !service) throw Framework::Error("A singleton has to be in Services<>.");

  // Comes after the checks, so a row without a template still throws when its class is unknown.
  if (row.Template.empty()) return nullptr;
  // A part that only its parent can make is tried there; here its template is.
  if (!service && !SampleOf(type).Make) return std::make_unique<PartSubject>(nullptr, row, stage);
  // Tested before isSingleton: a bound singleton belongs here and may be the session's own, so the
  // singletons that get past are taken as presenters.
  if (is(typeid(BindingViewModel))) return std::make_unique<BoundSubject>(type, isSingleton, stage);
  if (isSingleton) return std::make_unique<SingletonPresenterSubject>(type, row, stage);
  // The address can be kept, since type_info objects last as long as the program.
  if (is(typeid(UIViewPresenterBase))) return std::make_unique<PartSubject>(&type, row, stage);
  if (service && is(typeid(ViewFactoryBase))) return std::make_unique<ReactiveSubject>(*service, stage);
  throw Framework::Error("The class is no bound view model, presenter or view factory.");
}

}  // namespace Zendrik::Game

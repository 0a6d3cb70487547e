#include "Zendrik.Scripts/Features/Settings/SettingsWindow.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace Zendrik::Game {
namespace {

struct SdkScreenModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  StringReactivePropertyAsset Title, Message;  // keys of the texts
  VoidCommandAsset Close, Ok;

  using Self = SdkScreenModel;
  static constexpr Members<&Self::IsActive, &Self::Title, &Self::Message, &Self::Close, &Self::Ok> DeclareFields;
};

// In the released game, outside services (SDKs) have screens of their own, for example for support. On this machine,
// there are only stand-ins for these services. This window opens instead, and says what would be shown.
class SdkScreenViewModel final : public SettingsWindow<SdkScreenModel> {
 public:
  // On this machine, there are no outside services, such as the support's chat. The classes that take their places call
  // journal.Screen where the real service would show a screen of its own, and this window opens instead. `name` says
  // which screen that is, such as "support".
  SdkScreenViewModel(UICommander& commander, SdkJournal& journal) : SettingsWindow(commander), _journal(journal) {
    journal.Screen = [this](std::string_view name) {
      _name = name;
      if (HasTemplateInstance()) ShowTexts();
      Show();
      return WaitUntilHidden();
    };
  }

  void Dispose() override {
    _journal.Screen = nullptr;
    SettingsWindow::Dispose();
  }

 private:
  void Fill() override {
    OnCommand(Model().Ok, [this] { Hide(); });
    ShowTexts();
  }
  void ShowTexts() {
    Model().Title.SetValue("sdk_" + _name + "_title");
    Model().Message.SetValue("sdk_" + _name + "_text");
  }

  SdkJournal& _journal;
  std::string _name = "support";
};

const Services<SdkScreenViewModel> services;

}  // namespace
}  // namespace Zendrik::Game

#include "Engine/Content/Assets.h"
#include "Engine/Content/TextAsset.h"
#include "Orvane.Local.Shared/Names/ProfanityValidator.h"
#include "Zendrik.Scripts/Common/Texts/TextLines.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// The words that players may not use, one on each line of the text "ProfanityRules".
class ClientProfanityRulesProvider final : public Shared::ProfanityRulesProvider, public Service {
 public:
  Awaiter<> Load() override {
    const auto text = Engine::Assets::Current().Load<Engine::TextAsset>("ProfanityRules");
    _rules = EntriesOf((co_await text)->Bytes);
  }
  std::span<const std::string> Rules() const override { return _rules; }

 private:
  std::vector<std::string> _rules;
};

const Services<ClientProfanityRulesProvider, Shared::ProfanityValidator> services;

}  // namespace Zendrik::Game

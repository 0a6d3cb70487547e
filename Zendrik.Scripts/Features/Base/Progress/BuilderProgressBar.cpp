#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgressBar.h"

#include <fmt/format.h>

#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgress.h"

namespace Zendrik::Game {

const Register<BuilderProgressUIView> classes;

void BuilderProgressUIView::DeclareFields(Framework::Fields<BuilderProgressUIView> fields) {
  UIView::DeclareFields(fields);
  Members<&BuilderProgressUIView::Fill, &BuilderProgressUIView::Percents>()(fields);
}

// From now on, the bar shows the progress of this base. In the code, a base is a "builder".
void BuilderProgressUIPresenter::UpdateBuilder(const Shared::BuilderDescription& builder) {
  _buildingObservers.clear();
  for (const std::string& id : builder.Buildings) {
    _buildingObservers.emplace_back(_user.GetBuilding(id), [this, &builder] { UpdateView(builder); });
  }
  UpdateView(builder);
}

void BuilderProgressUIPresenter::UpdateView(const Shared::BuilderDescription& builder) {
  if (!View()) return;
  int done = 0;
  int total = 0;
  for (const std::string& id : builder.Buildings) {
    const Shared::BuildingData& building = _user.GetBuilding(id);
    done += building.GradeIndex.Value();                          // the number of upgrades that have been made
    const int upgrades = building.Description.TotalGrades() - 1;  // a building begins with its first grade
    total += std::max(0, upgrades);
  }

  if (total == 0) {  // a base without upgrades is complete
    done = 1;
    total = 1;
  }
  View()->Fill->SetFillAmount(static_cast<float>(done) / static_cast<float>(total));
  if (View()->Percents) View()->Percents->SetText(fmt::format("{0}%", ToPercent(done, total)));
}

void BuilderProgressUIPresenter::OnDispose() {
  _buildingObservers.clear();
  UIViewPresenter::OnDispose();
}

}  // namespace Zendrik::Game

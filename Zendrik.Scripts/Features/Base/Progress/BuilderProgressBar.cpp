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

void BuilderProgressUIPresenter::UpdateBuilder(const Shared::BuilderDescription& builder) {
  _buildingObservers.clear();
  for (const std::string& id : builder.Buildings) {
    _buildingObservers.emplace_back(_user.GetBuilding(id), [this, &builder] { UpdateView(builder); });
  }
  UpdateView(builder);
}

void BuilderProgressUIPresenter::UpdateView(const Shared::BuilderDescription& builder) {
  if (!View()) return;
  int current = 0, most = 0;
  for (const std::string& id : builder.Buildings) {
    const Shared::BuildingData& building = _user.GetBuilding(id);
    current += building.GradeIndex.Value();
    most += std::max(0, building.Description.TotalGrades() - 1);
  }
  if (most == 0) current = most = 1;
  View()->Fill->SetFillAmount(static_cast<float>(current) / static_cast<float>(most));
  if (View()->Percents) View()->Percents->SetText(fmt::format("{0}%", ToPercent(current, most)));
}

void BuilderProgressUIPresenter::OnDispose() {
  _buildingObservers.clear();
  UIViewPresenter::OnDispose();
}

}  // namespace Zendrik::Game

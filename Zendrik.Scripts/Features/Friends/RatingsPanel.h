#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Avatars/PlayerCard.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Lists/RecyclerVerticalScroll.h"

namespace Zendrik::Game {

class CommandManagerModel;

struct RatingsPanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  ScrollRectReactivePropertyAsset Ratings;
  UIBindingBrainPropertyAsset RatingListItem;  // switched off; the rows are its copies
  VoidCommandAsset Click;

  using Self = RatingsPanelModel;
  static constexpr Members<&Self::IsActive, &Self::Ratings, &Self::RatingListItem, &Self::Click> DeclareFields;
};

// The player among their friends, by power. There may be a thousand, so only the rows in sight exist.
class RatingsPanelViewModel : public MultipleViewModel<RatingsPanelModel> {
 public:
  RatingsPanelViewModel(const ViewParent& parent, Shared::IUser& user, CommandManagerModel& commands);
  ~RatingsPanelViewModel() override;

  // A friend has not been looked at.
  bool HasNews() const;

 private:
  class RatingListItemViewModel;
  struct Entry {
    PlayerCard Info;
    int Order = 0;  // it stays when somebody above is removed
  };

  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void ShowEntries();
  Awaiter<> LoadPowerIcon();
  IScrollItem& TakeRow();
  // 0 is nobody.
  void Select(std::int64_t publicId);
  Awaiter<> RemoveFriend(std::int64_t publicId);

  Shared::IUser& _user;
  CommandManagerModel& _commands;
  std::vector<Entry> _entries;
  std::int64_t _selected = 0;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  Ref<Engine::Sprite> _powerIcon;
  std::vector<std::unique_ptr<RatingListItemViewModel>> _rows;
  std::optional<RecyclerVerticalScroll> _scroll;
};

}  // namespace Zendrik::Game

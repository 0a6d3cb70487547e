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
  UIBindingBrainPropertyAsset RatingListItem;  // a hidden row, which is copied for each player
  VoidCommandAsset Click;

  using Self = RatingsPanelModel;
  static constexpr Members<&Self::IsActive, &Self::Ratings, &Self::RatingListItem, &Self::Click> DeclareFields;
};

// Shows the player and all friends, sorted by their power. There may be a thousand friends, so only the rows that can
// be seen exist.
class RatingsPanelViewModel : public MultipleViewModel<RatingsPanelModel> {
 public:
  RatingsPanelViewModel(const ViewParent& parent, Shared::IUser& user, CommandManagerModel& commands);
  ~RatingsPanelViewModel() override;

  // Returns true if there are friends whom the player hasn't seen in this list yet.
  bool HasNews() const;

 private:
  class RatingListItemViewModel;
  struct Entry {
    PlayerCard Info;
    int Order = 0;  // the place in the list, from 0; it stays the same if a friend above is removed
  };

  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void ShowEntries();
  Awaiter<> LoadPowerIcon();
  IScrollItem& TakeRow();
  void Select(std::int64_t publicId);
  Awaiter<> RemoveFriend(std::int64_t publicId);

  Shared::IUser& _user;
  CommandManagerModel& _commands;
  std::vector<Entry> _entries;
  std::int64_t _selected = 0;  // the friend who can be removed; 0 for none
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  Ref<Engine::Sprite> _powerIcon;
  std::vector<std::unique_ptr<RatingListItemViewModel>> _rows;
  std::optional<RecyclerVerticalScroll> _scroll;
};

}  // namespace Zendrik::Game

#pragma once

#include "Orvane.Local.Shared/Purchases/StoreInfo.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

template <class T>
struct SkinData;

// The whole state of one player. To use it, create it from the configuration, read the stored state into it, and call
// ActivateAll.
//
// It is stored and sent as an IValue, which names all parts (Replication/Data.h). So an update can add parts or move
// them. Only ReadOnly() is also sent without names: its order and limits are a part of the format.
class UserClientData final : public IUser {
 public:
  // The configuration must exist as long as this object.
  explicit UserClientData(const Shared::Metadata& metadata);

  // The time at which the server will restart. MaxLong if none was announced, and 0 if it was called off.
  LongData& RestartTs() const { return *_restartTs; }
  // The skins that the player is trying on, but doesn't wear yet.
  SkinData<SkinDescription>& PreviewSelectedSkin() const { return *_previewSelectedSkin; }
  SkinData<BackpackSkinDescription>& PreviewSelectedBackpackSkin() const { return *_previewSelectedBackpackSkin; }
  // The server's records of the player's payments. The client doesn't use them.
  ReferenceMapData<StoreInfo, StoreTransactionsData>& Transactions() const { return *_transactions; }

  // Stats, schedules, quests, events and offers only change by themselves between ActivateAll and DeactivateAll.
  void ActivateAll();
  void DeactivateAll();

 private:
  template <class T>
  T* MakeRecord(const char* key);
  template <class TValue, class TKey>
  ReferenceMapData<TKey, TValue>* MakeMap(const char* key, const Enum<TKey>& descriptions);

  ReferenceMapData<StoreInfo, StoreTransactionsData>* _transactions = nullptr;
  LongData* _restartTs = nullptr;
  SkinData<SkinDescription>* _previewSelectedSkin = nullptr;
  SkinData<BackpackSkinDescription>* _previewSelectedBackpackSkin = nullptr;
};

}  // namespace Zendrik::Shared

#pragma once

#include "Orvane.Local.Shared/Purchases/StoreInfo.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

template <class T>
struct SkinData;

// The whole state of one player. Its children, their order and their bounds are the format in which it travels and is
// stored. Make it from the configuration, read the stored state into it, then activate it.
class UserClientData final : public IUser {
 public:
  // The configuration outlives it.
  explicit UserClientData(const Shared::Metadata& metadata);

  // When the server will restart; MaxLong while no restart is announced.
  LongData& RestartTs() const { return *_restartTs; }
  // What the player tries on.
  SkinData<SkinDescription>& PreviewSelectedSkin() const { return *_previewSelectedSkin; }
  SkinData<BackpackSkinDescription>& PreviewSelectedBackpackSkin() const { return *_previewSelectedBackpackSkin; }
  // The server's books on payments, which the client only loads.
  ReferenceMapData<StoreInfo, StoreTransactionsData>& Transactions() const { return *_transactions; }

  // Start and stop everything in the state that watches other parts of it: stats, schedules, quests, events, offers.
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

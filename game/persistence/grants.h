#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/heroes/forward.h"
#include "game/persistence/records.h"

// A gift from the account service, as written by its operator.
struct ItemsGrantedData {
  int revision = 0;    // higher numbers are newer gifts
  std::string reason;  // for the player; empty: a default text
  bool showNotification = false;
  std::vector<DungItem> items;
};

// A gift on this device that no hero has received yet.
struct PendingItemsGrantData {
  int revision = 0;
  bool showNotification = false;
  std::string reason;
  bool notificationAcknowledged = false;
  std::vector<DungItem> items;
  std::string account;  // needed because each account counts its own revisions
};

class ItemsGrantStorage {
 public:
  using Pending = std::optional<PendingItemsGrantData>;

  // Followed by the account's id
  static constexpr const char *PendingJsonKey = "PendingItemsGrant_Json",
                              *StagedRevisionKey = "PendingItemsGrant_StagedRevision",
                              *DeliveredRevisionPrefsKey = "ItemsGranted_DeliveredRevision",
                              *AcknowledgedRevisionPrefsKey = "ItemsGranted_AcknowledgedRevision";

  static bool holds(const std::string& key);  // whether the key is part of any waiting gift
  static std::string currentAccount();        // also known while the server cannot be reached
  static Pending Load(const std::string& account = currentAccount());
  static void Save(const Pending& pending);
  static void Clear(const std::string& account = currentAccount());
  static bool HasPending();
  static int GetStagedRevision(const std::string& account = currentAccount());  // -1: none
  static bool TryStageFromServer(const ItemsGrantedData& serverData, const std::string& account);
  static void MarkDeliveredRevision(const std::string& account, int revision);
  static void MarkNotificationAcknowledged();
  static bool wasAcknowledged(const PendingItemsGrantData& grant);
  static bool IsGrantFullyHandled(const std::string& account, int revision);
  static void TryCleanupStalePending();
};

// Gives waiting items to a hero. They count as delivered when the hero is saved, so a crash can
// neither lose nor duplicate them.
class ItemsGrantApplier {
 public:
  static constexpr std::size_t MaxItemsPerBatch = 32;
  static constexpr int MaxCountPerEntry = 99;

  static bool TryApplyPending(engine::Ref<Character> character);  // returns whether he got anything
  static void heroesSaved();
  static void ResetDungeonSession();  // allows the next hero to get items
  static bool IsLocalDungeonCharacter(engine::Ref<Character> character);
};

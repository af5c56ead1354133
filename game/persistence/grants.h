#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "game/heroes/forward.h"
#include "game/persistence/records.h"

// What the account service gives to a player, as its operator has written it.
struct ItemsGrantedData {
  int revision = 0;    // a higher one is a newer gift
  std::string reason;  // for the player; empty: an ordinary text
  bool showNotification = false;
  std::vector<DungItem> items;
};

// A gift that has arrived on this device, and waits for a hero.
struct PendingItemsGrantData {
  int revision = 0;
  bool showNotification = false;
  std::string reason;
  bool notificationAcknowledged = false;
  std::vector<DungItem> items;
  std::string account;  // revisions of others have nothing to do with it
};

class ItemsGrantStorage {
 public:
  using Pending = std::optional<PendingItemsGrantData>;

  // The account's id follows
  static constexpr const char *PendingJsonKey = "PendingItemsGrant_Json",
                              *StagedRevisionKey = "PendingItemsGrant_StagedRevision",
                              *DeliveredRevisionPrefsKey = "ItemsGranted_DeliveredRevision",
                              *AcknowledgedRevisionPrefsKey = "ItemsGranted_AcknowledgedRevision";

  static bool holds(const std::string& key);  // a part of what waits for some account
  static std::string currentAccount();        // also while its server is away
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

// Hands what waits to a hero. It counts as delivered in the same moment in which he is saved, so
// that a killed game can neither lose nor double it.
class ItemsGrantApplier {
 public:
  static constexpr std::size_t MaxItemsPerBatch = 32;
  static constexpr int MaxCountPerEntry = 99;

  static bool TryApplyPending(engine::Ref<Character> character);  // whether he got anything
  static void heroesSaved();
  static void ResetDungeonSession();  // from now on the next hero can get some
  static bool IsLocalDungeonCharacter(engine::Ref<Character> character);
};

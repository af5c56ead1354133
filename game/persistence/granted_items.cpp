// BackendLogin: items given to the player, from the account to this device.
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json.h"
#include "engine/storage/store.h"
#include "engine/storage/texts.h"
#include "game/foundation/prefs.h"
#include "game/persistence/account_answer.h"
#include "game/persistence/grants.h"
#include "game/persistence/snapshot.h"
#include "game/ui/popups/item_builder.h"
#include "game/ui/popups/item_notices.h"

namespace account = engine::account;
using engine::texts::isBlank;
using Prefs = FileBasedPrefs;
using Storage = ItemsGrantStorage;

void BackendLogin::FetchItemsGranted() {
  itemsGrantedFetchComplete = !login_success || !account::isSignedIn();
  cachedItemsGranted = nullptr;
  if (itemsGrantedFetchComplete) return;
  const int look = ++looksForGifts_;  // to ignore answers to earlier requests
  account::read({ItemsGrantedBackendKey}, whileAlive(this, [this, look](const Answer& answer) {
                  if (look != looksForGifts_) return;
                  const auto found = answer.values.find(ItemsGrantedBackendKey);
                  const auto grant =
                      found == answer.values.end() ? nullptr : ParseItemsGrantedData(found->second);
                  if (grant) return claim(grant);
                  itemsGrantedFetchComplete = true;
                }));
}

// Makes sure that only one of the player's devices gets the gift.
void BackendLogin::claim(std::shared_ptr<ItemsGrantedData> grant) {
  account::claim(ItemsGrantedBackendKey, grant->revision,
                 whileAlive(this, [this, grant](const Answer& answer) {
                   if (answer) cachedItemsGranted = grant;
                   itemsGrantedFetchComplete = true;
                   TryProcessItemsGrant(true);
                 }));
}

std::shared_ptr<ItemsGrantedData> BackendLogin::ParseItemsGrantedData(const std::string& value) {
  const auto grant = std::make_shared<ItemsGrantedData>();
  return engine::json::load(*grant, value) && !grant->items.empty() ? grant : nullptr;
}

void BackendLogin::TryProcessItemsGrant(bool pushCloudSaveAfterStage) {
  if (!cachedItemsGranted || engine::store::isRehearsal()) return;
  const ItemsGrantedData grant = *cachedItemsGranted;
  const auto waiting = Storage::Load();
  const bool isWaiting = waiting && !waiting->items.empty();
  if (isWaiting && waiting->revision >= grant.revision) {
    ResetGrantNotificationAcknowledged(grant.revision);
  } else if (!Storage::IsGrantFullyHandled(BackendID, grant.revision)) {
    Prefs::DeleteKey(ItemsGrantedPrefsNotifiedRevision);
    if (!Storage::TryStageFromServer(grant, BackendID)) return;
    // Must be saved here before the account deletes it.
    engine::store::flushNow();
    if (engine::store::cannotSave()) return;
    // Signing in turns autosaving off, because the progress here may be another player's.
    if (pushCloudSaveAfterStage && IsCloudAutosaveEnabled())
      SetSavingData_Silent(SavingData::fresh()->GameDataToString());
  }
  pendingGrantNotificationThisSession |= grant.showNotification;
  ClearItemsGrantedBodyOnServer(grant);
}

void BackendLogin::ResetGrantNotificationAcknowledged(int revision) {
  auto waiting = Storage::Load();
  if (!waiting || waiting->revision != revision) return;
  waiting->notificationAcknowledged = false;
  Storage::Save(waiting);
}

void BackendLogin::ClearItemsGrantedBodyOnServer(const ItemsGrantedData& consumed,
                                                 std::function<void()> onCleared) {
  const auto end = [onCleared] {
    if (onCleared) onCleared();
  };
  if (!login_success || !account::isSignedIn()) return end();
  const ItemsGrantedData emptied{consumed.revision, consumed.reason, false, {}};
  account::write({{ItemsGrantedBackendKey, engine::json::save(emptied)}},
                 whileAlive(this, [this, end](const Answer& answer) {
                   if (answer) cachedItemsGranted = nullptr;
                   end();
                 }));
}

// --- The notice ---

void BackendLogin::TryQueuePendingItemsGrantNotification() {
  Storage::TryCleanupStalePending();
  if (!std::exchange(pendingGrantNotificationThisSession, false)) return;
  const auto waiting = Storage::Load();
  if (!waiting || waiting->items.empty() || !waiting->showNotification ||
      waiting->notificationAcknowledged || Storage::wasAcknowledged(*waiting))
    return;
  ItemsMessagePopupData notice;
  for (const DungItem& item : waiting->items)
    if (ItemsMessagePopupItemBuilder::CreateDisplayItem(item))
      notice.entries.push_back({item, std::max(1, item.count)});
  if (notice.entries.empty() || Storage::IsGrantFullyHandled(waiting->account, waiting->revision))
    return Storage::Clear();
  notice.titleLocKey = "Settings/AntiCheat/ItemsGrantedTitle";
  notice.descriptionLocKey = "Settings/AntiCheat/ItemsGrantedDescription";
  notice.descriptionOverride = isBlank(waiting->reason) ? "" : waiting->reason;
  notice.style = ItemsMessagePopupStyle::Positive;
  notice.trackedRevision = waiting->revision;
  notice.revisionPrefsKey = ItemsGrantedPrefsNotifiedRevision;
  notice.onClosed = Storage::MarkNotificationAcknowledged;
  EnsureItemsMessagePopup();
  ItemsMessagePopupService::Enqueue(notice);
}

void BackendLogin::EnsureItemsMessagePopup() {
  if (itemsMessagePopupInstance_ || !itemsMessagePopupTemplate) return;
  itemsMessagePopupInstance_ =
      engine::spawn(itemsMessagePopupTemplate, engine::Ref<engine::SceneObject>(&object()));
  itemsMessagePopupInstance_->name = itemsMessagePopupTemplate->name + " (Runtime)";
  itemsMessagePopupInstance_->setActive(true);
  ItemsMessagePopupService::RegisterView(itemsMessagePopupInstance_->get<ItemsMessagePopupView>());
}

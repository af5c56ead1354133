#include "game/persistence/grants.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/kept_raid.h"
#include "game/foundation/keys/account.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/persistence/backend_login.h"
#include "game/ui/popups/item_builder.h"

namespace {

// Exists until the game ends.
class GrantSession : public engine::Component {
 public:
  static inline engine::Ref<GrantSession> instance;

  static GrantSession& current() {
    if (instance) return *instance;
    const auto holder = engine::createObject("GrantSession");
    engine::scenes::keep(holder);
    instance = &holder->add<GrantSession>();
    return *instance;
  }

  bool appliedThisDungeonSession = false;
  ItemsGrantStorage::Pending unsaved;  // given to a hero who has not been saved yet
};

}  // namespace

COMPONENT(GrantSession)
RECORD(ItemsGrantedData, revision, reason, showNotification, items)
RECORD(PendingItemsGrantData, revision, showNotification, reason, notificationAcknowledged, items,
       account)

using Builder = ItemsMessagePopupItemBuilder;
using Prefs = FileBasedPrefs;

// --- What waits on this device ---

bool ItemsGrantStorage::holds(const std::string& key) {
  return key.starts_with(PendingJsonKey) || key.starts_with(StagedRevisionKey);
}

std::string ItemsGrantStorage::currentAccount() {
  const auto login = BackendLogin::Instance;
  return login && login->login_success ? login->BackendID : Prefs::GetString(keys::BackendID, "");
}

ItemsGrantStorage::Pending ItemsGrantStorage::Load(const std::string& account) {
  PendingItemsGrantData pending;
  if (!engine::json::load(pending, Prefs::GetString(PendingJsonKey + account, ""))) return {};
  return pending;
}

void ItemsGrantStorage::Save(const Pending& pending) {
  if (!pending) return;
  Prefs::SetString(PendingJsonKey + pending->account, engine::json::save(*pending));
  Prefs::SetInt(StagedRevisionKey + pending->account, pending->revision);
}

void ItemsGrantStorage::Clear(const std::string& account) {
  Prefs::SetString(PendingJsonKey + account, "");
  Prefs::SetInt(StagedRevisionKey + account, -1);
}

bool ItemsGrantStorage::HasPending() {
  const Pending pending = Load();
  return pending && !pending->items.empty();
}

int ItemsGrantStorage::GetStagedRevision(const std::string& account) {
  return Prefs::GetInt(StagedRevisionKey + account, -1);
}

bool ItemsGrantStorage::TryStageFromServer(const ItemsGrantedData& serverData,
                                           const std::string& account) {
  if (serverData.items.empty()) return false;
  Save(PendingItemsGrantData{serverData.revision, serverData.showNotification, serverData.reason,
                             false, serverData.items, account});
  return true;
}

void ItemsGrantStorage::MarkDeliveredRevision(const std::string& account, int revision) {
  Prefs::SetInt(DeliveredRevisionPrefsKey + account, revision);
}

bool ItemsGrantStorage::IsGrantFullyHandled(const std::string& account, int revision) {
  return Prefs::GetInt(DeliveredRevisionPrefsKey + account, -1) >= revision;
}

void ItemsGrantStorage::MarkNotificationAcknowledged() {
  Pending pending = Load();
  if (!pending) return;
  pending->notificationAcknowledged = true;
  Save(pending);
  Prefs::SetInt(AcknowledgedRevisionPrefsKey + pending->account, pending->revision);
  Prefs::ManualySave();
}

bool ItemsGrantStorage::wasAcknowledged(const PendingItemsGrantData& grant) {
  return Prefs::GetInt(AcknowledgedRevisionPrefsKey + grant.account, -1) >= grant.revision;
}

void ItemsGrantStorage::TryCleanupStalePending() {
  const Pending pending = Load();
  if (!pending) return;
  const bool isWanted = !pending->items.empty() &&
                        !IsGrantFullyHandled(pending->account, pending->revision) &&
                        (!pending->notificationAcknowledged || !wasAcknowledged(*pending) ||
                         std::ranges::any_of(pending->items, [](const DungItem& item) {
                           return bool(Builder::CreateDisplayItem(item));
                         }));
  if (!isWanted) Clear();
}

// --- Delivery ---

namespace {

// Whether the hero would lose the gift: on players' maps, or if another raid of his is waiting.
bool bringsNothingHome(const Character& hero) {
  return GameManager::Instance->location == Locations::tutorial ||
         KeptRaid::of(int(hero.charClass)).isSetAside();
}

void give(Character& hero, const DungItem& entry, const engine::Ref<SO_Item>& item) {
  const int count = std::clamp(entry.count, 1, ItemsGrantApplier::MaxCountPerEntry);
  const auto stack = engine::as<SO_ItemUsable>(item);
  if (stack) stack->count = count;
  for (int i = 0; i < (stack ? 1 : count); ++i)
    hero.AddItem(stack ? item : ItemDrop::ItemCopy(item), nullptr, false,
                 entry.wasCreatedInFortress);
}

}  // namespace

bool ItemsGrantApplier::TryApplyPending(engine::Ref<Character> character) {
  if (!character || !GameManager::Instance || !IsLocalDungeonCharacter(character) ||
      bringsNothingHome(*character) || GrantSession::current().appliedThisDungeonSession)
    return false;
  const auto pending = ItemsGrantStorage::Load();
  if (!pending || pending->items.empty()) return false;
  bool gotSome = false;
  for (std::size_t i = 0; i < std::min(pending->items.size(), MaxItemsPerBatch); ++i)
    if (const auto item = Builder::CreateDisplayItem(pending->items[i])) {
      give(*character, pending->items[i], item);
      gotSome = true;
    }
  GrantSession::current().appliedThisDungeonSession = true;
  if (gotSome)
    GrantSession::current().unsaved = pending;
  else
    ItemsGrantStorage::Clear();
  return gotSome;
}

void ItemsGrantApplier::heroesSaved() {
  const auto given = std::exchange(GrantSession::current().unsaved, {});
  if (!given) return;
  ItemsGrantStorage::MarkDeliveredRevision(given->account, given->revision);
  // The next gift may have arrived in the meantime.
  if (ItemsGrantStorage::GetStagedRevision(given->account) == given->revision)
    ItemsGrantStorage::Clear(given->account);
  Prefs::ManualySave();
}

void ItemsGrantApplier::ResetDungeonSession() {
  heroesSaved();  // keeps the gift if nothing is saved here
  GrantSession::current().appliedThisDungeonSession = false;
}

bool ItemsGrantApplier::IsLocalDungeonCharacter(engine::Ref<Character> character) {
  if (Controller::IsConnected()) return character->NetEntityCharacter() && character->OwnsHealth();
  const auto controller = character->get<PlayerController>();
  return controller && character->playerID() == 0;
}

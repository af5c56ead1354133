/*
 * Keeps two separate saved games in the platform's game services: a snapshot text for
 * GameServicesCloudManager, and the data of SavingData. In both cases a saved game is opened first
 * and then read or committed, and the results arrive in callbacks. The manager counts its running
 * transfers, so each way out of a callback chain has to lower the count once. SavingData instead
 * picks the direction with isSaving, which must be set before openSavedGame is called. Transfers
 * start only if a player is signed in.
 */
#include "game/persistence/platform_save.h"

#include "engine/core/log.h"
#include "engine/core/types/enums.h"
#include "engine/core/types/type.h"
#include "engine/platform/game_services.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "game/foundation/prefs.h"
#include "game/persistence/backend_login.h"
#include "game/persistence/known_save.h"
#include "game/persistence/snapshot.h"

COMPONENT(GameServicesCloudManager)

using engine::enumName;
using engine::Ref;
namespace services = engine::services;
using services::SavedGame;
using services::Status;

Ref<GameServicesCloudManager> GameServicesCloudManager::Instance() {
  CreateInstance();
  return instance;
}

// Can be called repeatedly, since an existing instance is left as it is. The holder is handed to
// the scene system to keep, because the manager has to outlive the scene in which it was first
// used.
void GameServicesCloudManager::CreateInstance() {
  if (instance) return;
  const auto holder = engine::createObject("GameServicesCloudManager");
  instance = &holder->add<GameServicesCloudManager>();
  engine::scenes::keep(holder);
}

void GameServicesCloudManager::InitiateGameServices() { services::activate(); }

void GameServicesCloudManager::created() {
  // A missing setting counts as 1, so the services start unless they have been switched off.
  if (FileBasedPrefs::GetInt(switchKey, 1) == 1) InitiateGameServices();
}

void GameServicesCloudManager::Login() {
  services::signIn([](bool success) {
    if (!success) engine::log::info("Fail Login");
  });
}

bool GameServicesCloudManager::isAuthenticated() const { return services::isSignedIn(); }

namespace {

constexpr const char* cannotOpen = "Error opening Saved Game";

// Keeps failure and absence apart: a failed read answers with no text, while a successful read
// without data answers with an empty one.
void readText(const SavedGame& game, GameServicesCloudManager::Answer done) {
  services::read(game, [done](Status status, std::optional<std::string> bytes) {
    if (status != Status::Success) {
      engine::log::warning("Error reading Saved Game " + enumName(status));
      return done({});
    }
    if (!bytes) engine::log::info("No Data saved to the cloud");
    done(bytes.value_or(""));
  });
}

}  // namespace

// If this ends in Login, the callback is not called, neither now nor after signing in. The caller
// has to ask again.
void GameServicesCloudManager::LoadFromCloud(Answer callback) {
  if (!isAuthenticated() || isProcessing()) return Login();
  ++transfers_;
  engine::log::info("Loading game progress from the cloud.");
  // Every outcome of the transfer comes through here. The count is lowered before the callback
  // runs, so the callback can start the next load if no other transfer is running. Failed or empty
  // reads leave the previous loadedData_ in place.
  const Answer end = [self = Ref(this), callback](const std::optional<std::string>& text) {
    --self->transfers_;
    if (text && !text->empty()) self->loadedData_ = *text;
    callback(text);
  };
  services::open(m_saveFileName, [end](Status status, const SavedGame& game) {
    if (status == Status::Success) return readText(game, end);
    engine::log::warning(cannotOpen + enumName(status));
    end({});
  });
}

// Unlike loading, this does not wait for other transfers. The text is already remembered before
// the upload, so loadedData() returns it even if the upload fails.
void GameServicesCloudManager::SaveToCloud(const std::string& text) {
  if (!isAuthenticated()) return Login();
  loadedData_ = text;
  ++transfers_;
  services::open(m_saveFileName, [self = Ref(this), text](Status opened, const SavedGame& game) {
    if (opened != Status::Success) {
      engine::log::info(cannotOpen + enumName(opened));
      --self->transfers_;
      return;
    }
    services::commit(game, text, [self, text](Status status) {
      // The text becomes the known state only once the commit has succeeded. After a failure the
      // cloud may still hold something else.
      if (status == Status::Success)
        saves::platform.continueFrom(text);
      else
        engine::log::warning("Error Saving" + enumName(status));
      --self->transfers_;
    });
  });
}

// --- The second saved game, which SavingData keeps itself ---

namespace {

// Picks the unmerged version whatever the two contain. The sizes are just logged.
services::Version resolveConflict(const std::string& original, const std::string& unmerged) {
  engine::log::info(engine::texts::format(
      "ResolveConflict (originalData.Length = {0}, unmergedData.Length = {1})",
      {int(original.size()), int(unmerged.size())}));
  return services::Version::Unmerged;
}

void saveGame(SavingData& save, const SavedGame& game) {
  // The data is turned into text when the saved game has opened, so changes made while waiting are
  // included.
  const std::string text = save.GameDataToString();
  engine::log::info("SAVE: " + text);
  services::commit(game, text, [](Status status) {
    if (status == Status::Success) engine::log::info("Cloud save success!");
  });
}

void loadGame(Ref<SavingData> save, const SavedGame& game) {
  engine::log::info("LoadGame");
  services::read(game, [save](Status status, std::optional<std::string> bytes) {
    engine::log::info("OnSavedGameDataRead");
    if (status == Status::Success) save->StringToGameData(bytes.value_or(""));
  });
}

}  // namespace

void SavingData::openSavedGame() {
  // The direction is copied now. Opening takes time, and a later call may change isSaving before
  // the answer arrives, which would turn this save into a load or the reverse.
  const auto opened = [self = Ref(this), writes = isSaving](Status status, const SavedGame& game) {
    engine::log::info("OnSavedGameOpened (" + enumName(status) + ")");
    if (status == Status::Success) writes ? saveGame(*self, game) : loadGame(self, game);
  };
  services::open(m_saveName, opened, resolveConflict);
}

void SavingData::SaveDataCloud() {
  // The login account gets the data first, because it does not depend on being signed in to the
  // game services.
  if (const auto account = BackendLogin::Instance) account->SetSavingData(GameDataToString());
  if (!services::isSignedIn()) return;
  isSaving = true;
  openSavedGame();
}

const std::optional<SavingDataClass>& SavingData::GetDATA_Cloud() {
  isSaving = false;
  engine::log::info("GetData_cloud");
  LoadDataCloud(false);
  return data_;
}

void SavingData::LoadDataCloud(bool restore) {
  engine::log::info("LoadDataCloud...");
  // Set before the check, so the request is noted even if nobody is signed in and no read starts.
  loadMe = restore;
  if (!services::isSignedIn()) return;
  isSaving = false;
  openSavedGame();
}

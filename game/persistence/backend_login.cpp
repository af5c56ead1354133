#include "game/persistence/backend_login.h"

#include "engine/core/type.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"

COMPONENT(BackendLogin)

// Those who have come far have much to lose.
bool BackendLogin::IsCloudAutosaveEnabled() {
  return FileBasedPrefs::GetInt(keys::set_autosaveCloud,
                                FileBasedPrefs::GetInt(keys::guildLvl) > 10) == 1;
}

#include "game/persistence/known_save.h"

#include "engine/storage/texts.h"
#include "game/camp/fortress/base_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

using Prefs = FileBasedPrefs;

namespace {

std::string numberOf(const std::string& save) {
  return std::to_string(std::hash<std::string>()(save));
}

}  // namespace

void KnownSave::continueFrom(const std::string& save) const {
  Prefs::SetString(continued, numberOf(save));
}

bool KnownSave::isContinued(const std::string& save) const {
  return engine::texts::isBlank(save) || save == "null" ||
         Prefs::GetString(continued, "") == numberOf(save);
}

void KnownSave::noteQuestion(const std::string& save) const {
  Prefs::SetString(kept, numberOf(save));
}

bool KnownSave::wasAskedAbout(const std::string& save) const {
  return Prefs::GetString(kept, "") == numberOf(save);
}

bool isInFortress() {
  return BaseManager::Instance && Fading::GameStarted() && !Fading::isLeaving();
}

bool isFreeForQuestion() {
  return isInFortress() && !SettingsManager::Instance->loadingWindowIsActive;
}

#include "game/persistence/known_save.h"

#include "engine/storage/texts.h"
#include "game/camp/fortress/base_manager.h"
#include "game/flow/fading.h"
#include "game/foundation/autosave.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

using Prefs = FileBasedPrefs;

namespace {

// The result is stored, so it must be the same in all builds, unlike std::hash. This is FNV-1a.
std::string numberOf(const std::string& save) {
  std::uint64_t number = 0xcbf29ce484222325;
  for (const char each : save) number = (number ^ std::uint8_t(each)) * 0x100000001b3;
  return std::to_string(number);
}

}  // namespace

void KnownSave::continueFrom(const std::string& save) const {
  storeOption(continued, numberOf(save));  // at once, in case of a power cut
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

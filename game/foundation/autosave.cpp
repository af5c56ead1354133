#include "game/foundation/autosave.h"

#include "engine/core/types/type.h"
#include "engine/storage/store.h"
#include "game/dungeon/run/game_manager.h"

COMPONENT(StoreAutosave)

// If saving fails, SaveNotice tries again, not every frame.
void StoreAutosave::lateFrame() {
  if (!GameManager::Instance && !engine::store::cannotSave()) engine::store::flush();
}

namespace {

template <class Value>
void storeAlone(const std::string& key, const Value& value) {
  engine::store::set(key, value);
  engine::store::flush(key);
}

}  // namespace

void storeOption(const std::string& key, int value) { storeAlone(key, value); }
void storeOption(const std::string& key, float value) { storeAlone(key, value); }
void storeOption(const std::string& key, const std::string& value) { storeAlone(key, value); }

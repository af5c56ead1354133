#include "game/ui/popups/save_notice.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"

COMPONENT(SaveNotice, notice)

void SaveNotice::frame() {
  const bool fails = engine::store::cannotSave();
  notice->setActive(fails);
  // Tries to save regularly, so that the notice disappears soon after the player has freed space.
  constexpr double secondsBetweenTries = 5;
  const double now = engine::time::unscaledNow();
  if (fails && now < nextTry_) return;
  if (fails) engine::store::flush();
  nextTry_ = now + secondsBetweenTries;
}

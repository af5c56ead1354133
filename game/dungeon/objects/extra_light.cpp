#include "game/dungeon/objects/extra_light.h"

#include "engine/core/types/type.h"
#include "engine/render/light.h"
#include "engine/scene/scene_object.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(OtherLight_Enabled, _light)

void OtherLight_Enabled::enabled() {
  if (!_light) _light = get<engine::Light>();
  if (_light && SettingsManager::Instance) _light->setEnabled(SettingsManager::vid_otherLight());
}

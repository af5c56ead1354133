#include "game/dungeon/camera/screen_effects.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(CameraScreenFxService)

engine::Ref<CameraScreenFxService> CameraScreenFxService::Instance;

void CameraScreenFxService::created() { UNBUILT(); }

void CameraScreenFxService::destroyed() { UNBUILT(); }

void CameraScreenFxService::SetActive(int playerId, CameraScreenFxId id, bool active) { UNBUILT(); }

void CameraScreenFxService::ClearPlayer(int playerId) { UNBUILT(); }

void CameraScreenFxService::ClearAll() { UNBUILT(); }

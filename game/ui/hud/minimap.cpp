#include "game/ui/hud/minimap.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(MinimapTarget, MinimapIcon, customColor, minimapType, rotateOffset)
COMPONENT(MinimapFowController, _fowMaskTemplate, _minimapFowLayer, _autoClear)
COMPONENT(FogOfWarMode, isDynamic, _camera)
COMPONENT(FollowForCharacter)
COMPONENT(MinimapController, _ffc)
COMPONENT(ResizeUI)

engine::Ref<MinimapFowController> MinimapFowController::Instance;
engine::Ref<MinimapController> MinimapController::Instance;

void FollowForCharacter::SetTarget(engine::Ref<engine::SceneObject> hero, int playerID) {
  UNBUILT();
}

void ResizeUI::Resize(float value) { UNBUILT(); }

void MinimapTarget::started() { UNBUILT(); }

void MinimapTarget::UpdateIcon() { UNBUILT(); }

void MinimapTarget::Replace(MinimapTypes newType) { UNBUILT(); }

void MinimapTarget::CreateIcon() { UNBUILT(); }

void MinimapFowController::created() {
  Instance = this;
  UNBUILT();
}

void MinimapFowController::started() { UNBUILT(); }

void MinimapFowController::UpdateTargets() { UNBUILT(); }

void MinimapFowController::ShowFow(bool show) { UNBUILT(); }

void MinimapFowController::SaveMinimap() { UNBUILT(); }

void MinimapFowController::LoadMinimap() { UNBUILT(); }

void MinimapFowController::ClearSavedMinimap() { UNBUILT(); }

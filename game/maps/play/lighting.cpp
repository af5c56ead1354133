/*
 * Takes an ambient colour from a map's settings and hands a colour to the camera that is in charge
 * at the moment. The two halves are not linked here: the resolvers return a colour without
 * applying it, and the last method applies whatever colour it is given, so a caller has to join
 * them.
 */
#include "game/maps/play/lighting.h"

#include <algorithm>

#include "engine/core/colour32.h"
#include "engine/core/log.h"
#include "engine/core/maths.h"
#include "engine/render/camera.h"
#include "engine/storage/texts.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/editor/view/editor_camera.h"
#include "game/maps/model/map_model.h"

using engine::Colour;
using Lighting = QD_MapRuntimeEnvironmentLighting;

Colour Lighting::ResolveRuntimeAmbientColor(QuarrydeepMap* map) {
  return ResolveRuntimeAmbientColor(map ? &map->scenarioData.MapSettings().environmentSettings
                                        : nullptr);
}

Colour Lighting::ResolveRuntimeAmbientColor(QD_MapEnvironmentSettings* environment) {
  return environment ? environment->GetNormalizedAmbientColor()
                     : QD_MapEnvironmentSettings::DefaultAmbientColor;
}

namespace {

// The first camera found gets the colour and the others are not touched. A plain main camera has
// its field set directly, and only when neither controller exists.
bool apply(Colour colour) {
  if (const auto editor = InEditor_CameraController::Instance)
    editor->UpdateLightingAmbient(colour);
  else if (CameraController::Instance)
    CameraController::Instance->UpdateLightingAmbient(colour);
  else if (const auto camera = engine::CameraView::main())
    camera->ambient = colour;
  else
    return false;
  return true;
}

}  // namespace

bool Lighting::TryApplyRuntimeAmbient(Colour colour) {
  const bool isApplied = apply(colour);
  // From here on there is only logging, so the conversion to whole bytes does not affect the
  // colour that was applied.
  if (!engine::log::isDebugBuild) return isApplied;
  const engine::Colour32 shown = engine::toEvenColour32(colour);
  if (isApplied)
    engine::log::info(
        engine::texts::format("{0} Applied runtime ambient light: #{1:X2}{2:X2}{3:X2}",
                              {"[MAP SETTINGS]", int(shown.r), int(shown.g), int(shown.b)}));
  else
    engine::log::warning(
        "[MAP SETTINGS] Runtime ambient light not applied: shadow renderer not found.");
  return isApplied;
}

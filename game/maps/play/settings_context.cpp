/*
 * Keeps the settings of the map in play in one file-wide optional. Bind replaces them and Clear
 * empties it, so a pointer from Current must not be kept across Clear.
 */
#include "game/maps/play/settings_context.h"

#include <optional>

#include "game/maps/model/map_model.h"
#include "game/maps/play/lighting.h"

using Context = QD_MapRuntimeSettingsContext;

static std::optional<Context> current;

const Context* Context::Current() { return current ? &*current : nullptr; }

void Context::Bind(const std::shared_ptr<QuarrydeepMap>& map) {
  // This form of shared_ptr points at the settings but shares ownership of the map.
  current.emplace().settings_ =
      map ? std::shared_ptr<QD_MapScenarioSettings>(map, &map->scenarioData.EnsureMapSettings())
          : std::make_shared<QD_MapScenarioSettings>();
}

void Context::Clear() { current.reset(); }

engine::Colour Context::GetRuntimeAmbientLightColor() const {
  return QD_MapRuntimeEnvironmentLighting::ResolveRuntimeAmbientColor(
      &settings_->environmentSettings);
}

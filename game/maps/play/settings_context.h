#pragma once

#include <memory>

#include "game/maps/file/settings.h"

class QuarrydeepMap;

// The settings of the map that is being played, for whoever follows its rules. They are the map's
// own: a change of them counts at once.
class QD_MapRuntimeSettingsContext {
 public:
  static const QD_MapRuntimeSettingsContext* Current();         // none: no map is played
  static void Bind(const std::shared_ptr<QuarrydeepMap>& map);  // no map: the usual settings
  static void Clear();

  QD_MapScenarioSettings& MapSettings() const { return *settings_; }
  const QD_MapStartSettings& StartSettings() const { return settings_->startSettings; }
  const QD_MapEnvironmentSettings& EnvironmentSettings() const {
    return settings_->environmentSettings;
  }
  const QD_MapRulesSettings& RulesSettings() const { return settings_->rulesSettings; }
  const QD_MapDebugSettings& DebugSettings() const { return settings_->debugSettings; }
  engine::Colour GetRuntimeAmbientLightColor() const;

 private:
  std::shared_ptr<QD_MapScenarioSettings> settings_;  // keeps their map too
};

#pragma once

#include <memory>

#include "game/maps/file/settings.h"

class QuarrydeepMap;

// Settings of the map being played. Refers to the map itself, so changes apply at once.
class QD_MapRuntimeSettingsContext {
 public:
  static const QD_MapRuntimeSettingsContext* Current();         // null: no map is being played
  static void Bind(const std::shared_ptr<QuarrydeepMap>& map);  // null: default settings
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
  std::shared_ptr<QD_MapScenarioSettings> settings_;  // also keeps the map alive
};

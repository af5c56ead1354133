#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/ui/control.h"
#include "game/foundation/constants.h"

// Where a run begins: each player chooses a hero, and down they go. Its cards bear the names of
// their classes; so do the heroes who stand behind them, after "hero_".
class FirstScreen : public engine::Component {
 public:
  engine::Ref<engine::Label> invitation, second;
  engine::Ref<engine::SceneObject> loadSave;  // shown while there is a save file
  engine::Ref<engine::Toggle> endless;        // offered to whoever has been past the slime

  void ShowSettings();
  void LocalLoad();
  void started() override;
  void frame() override;

 private:
  void choose();
  void startRun();
  void shareScreen();
  void showPlayers();
  void wake(const std::string& hero);

  int chosen_ = 0;     // how many players have a hero
  std::string awake_;  // the hero that steps into the light
};

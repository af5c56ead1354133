#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/skills/forward.h"

// Tools that export the game's data to files. The page shows their results.
class DeveloperPage : public engine::Component {
 public:
  engine::Ref<engine::Dropdown> skill;
  engine::Ref<engine::Label> message;

  void ExportWeapons();
  void CheckWeapons();
  void BakeRoom();
  void BakeStrip();
  void CopySkill();
  void CopyCharge();

  void started() override;
  void enabled() override;
  void disabled() override;

 private:
  void showLog();
  std::vector<engine::Ref<CharacterSkill>> skills_;
};

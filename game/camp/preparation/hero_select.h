#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Where a hero is chosen and prepared. UNBUILT: so far only what a skill's details ask of it.
class ChoseCharsManager : public engine::Component {
 public:
  // By class, below "Fortress/Buildings/"
  static constexpr const char* buildingNames[] = {"ClassWarrior",   "ClassArcher",
                                                  "ClassWizard",    "ClassHunter",
                                                  "ClassBerserker", "ClassNecromancer"};

  bool IsSkillSelected() const { return UNBUILT(); }  // the one whose details are shown
  void DrawDetails() { UNBUILT(); }
  void RedrawSkills() { UNBUILT(); }
};

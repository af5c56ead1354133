#pragma once

#include <vector>

#include "engine/animation/animator.h"
#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/monsters/forward.h"

// A change of a companion's looks by one of its skills.
struct PetSkillModifySkin {
  engine::Ref<PetSkill> targetSkill;
  engine::Ref<engine::Picture> customSprite;
  bool replace = false;  // replaces the whole body; otherwise, it is added
  int minLvl = 0;        // minimum level of the skill
  bool hideUnderWater = true;
};

struct LvlToSprite {
  int lvl = 0;  // minimum level of the creature
  engine::Ref<engine::Picture> sprite;
  std::vector<PetSkillModifySkin> skillModifier;  // if several replace the body, the first is used
};

// Changes the picture of a creature's body with its level, and with the skills of companions.
class ChangeSpriteWithLvl : public engine::Component {
 public:
  std::vector<LvlToSprite> dictionary;  // by rising level

  const LvlToSprite* at(int lvl) const;  // null: keeps the picture of the template

  void enabled() override;

 private:
  engine::Routine dress();
  bool putOn(const LvlToSprite& look, MobPet& pet);  // returns true if the body was replaced
  void cover(const PetSkillModifySkin& skin, MobPet& pet);

  std::vector<engine::Ref<engine::SceneObject>> worn_;
};

// Turns off the Dark Wizard's beams when the animator leaves this state.
class DarkWiz_DisableBeams : public engine::StateBehaviour {
 public:
  void left(engine::Animator& animator) override;
};

#pragma once

#include <vector>

#include "engine/animation/animator.h"
#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/monsters/forward.h"

// What a companion's skill changes in its looks.
struct PetSkillModifySkin {
  engine::Ref<PetSkill> targetSkill;
  engine::Ref<engine::Picture> customSprite;
  bool replace = false;  // the whole body; else it is put on
  int minLvl = 0;        // of the skill
  bool hideUnderWater = true;
};

struct LvlToSprite {
  int lvl = 0;  // of the creature, from which on it looks so
  engine::Ref<engine::Picture> sprite;
  std::vector<PetSkillModifySkin> skillModifier;  // the first one that replaces the body wins
};

// On a creature's body: its picture follows the creature's level, and a companion's skills.
class ChangeSpriteWithLvl : public engine::Component {
 public:
  std::vector<LvlToSprite> dictionary;  // by rising level

  const LvlToSprite* at(int lvl) const;  // none: it looks as its template has it

  void enabled() override;

 private:
  engine::Routine dress();
  bool putOn(const LvlToSprite& look, MobPet& pet);  // true: the body is replaced
  void cover(const PetSkillModifySkin& skin, MobPet& pet);

  std::vector<engine::Ref<engine::SceneObject>> worn_;
};

// The dark wizard's beams end with the state of his animator.
class DarkWiz_DisableBeams : public engine::StateBehaviour {
 public:
  void left(engine::Animator& animator) override;
};

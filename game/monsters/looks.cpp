/*
 * Dresses creatures by level and skills, and switches off a boss's beams on leaving an animator
 * state. On enabling, a routine waits for the creature to be initialised, picks the entry for its
 * level, and lets a companion's skills replace the body's picture or lay extra sprites over it.
 */
#include "game/monsters/looks.h"

#include "engine/core/types/type.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/pet_skills.h"
#include "game/monsters/bosses/beam.h"
#include "game/monsters/companion.h"
#include "game/monsters/masters/boss_wizard.h"

RECORD(PetSkillModifySkin, targetSkill, customSprite, replace, minLvl, hideUnderWater)
RECORD(LvlToSprite, lvl, sprite, skillModifier)
COMPONENT(ChangeSpriteWithLvl, dictionary)
RECORD(DarkWiz_DisableBeams)

using engine::Ref;

// Searches from the back, so the highest entry not above lvl wins: with entries for 1, 5 and 10,
// level 7 gets the one for 5. This relies on the rising order.
const LvlToSprite* ChangeSpriteWithLvl::at(int lvl) const {
  const auto look = std::find_if(dictionary.rbegin(), dictionary.rend(),
                                 [lvl](const auto& entry) { return entry.lvl <= lvl; });
  return look == dictionary.rend() ? nullptr : &*look;
}

void ChangeSpriteWithLvl::enabled() { start(dress()); }

engine::Routine ChangeSpriteWithLvl::dress() {
  const auto creature = object().getInParents<Creature>();
  while (!creature->initialed) co_await engine::frameEnd();
  // Enabling again dresses again, so the earlier overlays must go first or they would pile up.
  for (const Ref<engine::SceneObject>& old : std::exchange(worn_, {})) engine::destroy(old);
  const LvlToSprite* look = at(creature->lvl);
  if (!look) co_return;
  const auto pet = as<MobPet>(creature);
  // Overlays alone do not count as a replacement, so the body still gets the entry's own picture
  // beneath them.
  if (!pet || !putOn(*look, *pet)) get<engine::Sprite>()->picture = look->sprite;
}

bool ChangeSpriteWithLvl::putOn(const LvlToSprite& look, MobPet& pet) {
  bool isReplaced = false;
  const auto skills = pet.PetSkills();
  // Runs backwards, so the first replacing skin in the list is written last and stays. Without a
  // skill system the loop never starts.
  for (auto skin = look.skillModifier.rbegin(); skills && skin != look.skillModifier.rend();
       ++skin) {
    if (!skills->Contains(skin->targetSkill) ||
        skills->GetSkillLvl(skin->targetSkill) < skin->minLvl)
      continue;
    if (!skin->replace) {
      cover(*skin, pet);
      continue;
    }
    get<engine::Sprite>()->picture = skin->customSprite;
    isReplaced = true;
  }
  return isReplaced;
}

void ChangeSpriteWithLvl::cover(const PetSkillModifySkin& skin, MobPet& pet) {
  const auto body = get<engine::Sprite>();
  const auto part =
      engine::createObject("Override sprite [" + skin.targetSkill->identifier + "]", &object());
  worn_.push_back(part);
  auto& sprite = part->add<engine::Sprite>();
  sprite.material = pet.NormalMaterial;
  sprite.picture = skin.customSprite;
  sprite.sortingLayer = body->sortingLayer;
  // One above the body in the same layer, so that the overlay is drawn over it.
  sprite.order = body->order + 1;
  if (skin.hideUnderWater) pet.underWater_spritesHide.push_back(&sprite);
}

void DarkWiz_DisableBeams::left(engine::Animator& animator) {
  const auto wizard = animator.get<BossAI_M_DarkWizard>();
  // Animators without this boss are left alone.
  if (!wizard) return;
  wizard->BeamSetActive(false);
  if (wizard->beamGiant) wizard->beamGiant->object().setActive(false);
}

#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"
#include "game/items/forward.h"
#include "game/skills/forward.h"

struct AIBehaviorData;

// One effect in a list: a framed icon, a title and a description. Initialize is only called once
// for each row, so it does not reset the other parts.
class ItemEffectContainer : public engine::Component {
 public:
  using Levels = SerializedDictionary<engine::Ref<ItemEffect>, int>;

  engine::Ref<engine::Image> Icon;  // its parent's image is the frame
  engine::Ref<engine::Label> label_Title;
  engine::Ref<engine::Label> label_Descr;
  engine::Ref<engine::SceneObject> removeEffectButton;
  engine::Ref<engine::Picture> altParentImage_skillPreview;        // frame for a skill from a ring
  std::vector<engine::Ref<engine::Picture>> customQualitySprites;  // frames by level

  engine::Ref<ItemEffect> tempEffect;
  engine::Ref<Creature> tempCreature;

  // Effects of items. Without multipleEffect, an effect that gives a buff has a grey note.
  void Initialize(engine::Ref<ItemEffect> effect, bool multipleEffect, bool showTooltip,
                  const Levels* effectsLvl);
  void Initialize(engine::Ref<ItemEffect> effect, const std::string& TitleMod);
  void Initialize(engine::Ref<ItemEffectCurse> curse, const std::string& TitleMod = {});
  void InitializeEmpty();
  void InitializeHiddenEffect(engine::Ref<ItemEffect> effect);  // empty: an effect of a potion

  // Effects and skills of creatures
  void Initialize(engine::Ref<Buff> buff, float valueMod, bool toUpper, bool showTime,
                  float timerMod);
  engine::Ref<ItemEffectContainer> Initialize(engine::Ref<Debuff> debuff, bool toUpper,
                                              bool showTime);  // empty without a debuff
  void Initialize(engine::Ref<CharacterSkill> skill);
  void Initialize(engine::Ref<PetSkill> skill);
  void Initialize(engine::Ref<Creature> creature, const std::string& TitleMod);
  void Initialize(BEHAVIORS behaviour, const AIBehaviorData& behaviourData);
  void Initialize(ADDITIONAL_BEHAVIORS behaviour, const AIBehaviorData& behaviourData);

  // Changes after Initialize
  void UpdateBackgroundSprite(int quality);
  void AddTitleText(const std::string& text, bool postfix);
  void AddDescriptionText(const std::string& text);
  // With an empty value, the debuff's own is shown.
  void CustomDescriptionValue(engine::Ref<Debuff> debuff, const std::string& value,
                              const std::string& time);
  void EnableRemoveEffectButton(bool show);
  void UpdateDuplicates(int /*count*/) {}

  void Btn_RemoveEffect();
};

// Returns a text like " (III)" for the title of a ring's effect, or an empty one without levels.
std::string levelSuffix(const ItemEffectArtifact& effect);

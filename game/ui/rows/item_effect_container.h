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

// One effect as a row: a framed icon, a title and a description. A row is made, filled once, and
// destroyed with its list: what a filling does not set stays as it was.
class ItemEffectContainer : public engine::Component {
 public:
  using Levels = SerializedDictionary<engine::Ref<ItemEffect>, int>;

  engine::Ref<engine::Image> Icon;  // the image of its parent is the frame
  engine::Ref<engine::Label> label_Title;
  engine::Ref<engine::Label> label_Descr;
  engine::Ref<engine::SceneObject> removeEffectButton;
  engine::Ref<engine::Picture> altParentImage_skillPreview;  // frame of a skill that a ring gives
  std::vector<engine::Ref<engine::Picture>> customQualitySprites;  // frames by level

  // What it showed last
  engine::Ref<ItemEffect> tempEffect;
  engine::Ref<Creature> tempCreature;

  // Of items. Without multipleEffect one that gives a buff gets a note in grey.
  void Initialize(engine::Ref<ItemEffect> effect, bool multipleEffect, bool showTooltip,
                  const Levels* effectsLvl);
  void Initialize(engine::Ref<ItemEffect> effect, const std::string& TitleMod);
  void Initialize(engine::Ref<ItemEffectCurse> curse, const std::string& TitleMod = {});
  void InitializeEmpty();
  void InitializeHiddenEffect(engine::Ref<ItemEffect> effect);  // none: of a potion

  // Of creatures
  void Initialize(engine::Ref<Buff> buff, float valueMod, bool toUpper, bool showTime,
                  float timerMod);
  engine::Ref<ItemEffectContainer> Initialize(engine::Ref<Debuff> debuff, bool toUpper,
                                              bool showTime);  // none without a debuff
  void Initialize(engine::Ref<CharacterSkill> skill);
  void Initialize(engine::Ref<PetSkill> skill);
  void Initialize(engine::Ref<Creature> creature, const std::string& TitleMod);
  void Initialize(BEHAVIORS behaviour, const AIBehaviorData& behaviourData);
  void Initialize(ADDITIONAL_BEHAVIORS behaviour, const AIBehaviorData& behaviourData);

  // After the filling
  void UpdateBackgroundSprite(int quality);
  void AddTitleText(const std::string& text, bool postfix);
  void AddDescriptionText(const std::string& text);
  // An empty text: the debuff's own number.
  void CustomDescriptionValue(engine::Ref<Debuff> debuff, const std::string& value,
                              const std::string& time);
  void EnableRemoveEffectButton(bool show);
  void UpdateDuplicates(int /*count*/) {}

  void Btn_RemoveEffect();
};

// " (III)" behind the title of a ring's effect; nothing when it has no levels.
std::string levelSuffix(const ItemEffectArtifact& effect);

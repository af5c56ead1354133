#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

struct AIBehaviorData;

// All of it: the body is often only one of several pictures.
engine::Ref<engine::Picture> portraitOf(Creature& creature);

// A place for a hunter's prey: filled, empty or closed.
class BestiaryCreaturePreview : public engine::Component {
 public:
  engine::Ref<engine::Image> img_creaturePreview;  // the image of its parent is the backdrop
  engine::Ref<engine::Image> img_creatureRank, img_previewLocked;
  engine::Ref<engine::Label> txt_creatureName, txt_creatureDescription;
  engine::Vec2 defaultPreviewSize;

  void SetCreature(engine::Ref<Mob> creature);  // none: empty
  void SetLocked();

  void created() override;
};

// A creature that a skill summons. A press tells more of it.
class CreaturePreview_Simple : public engine::Component {
 public:
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Label> label_title, label_stat_HP, label_stat_Dmg;
  engine::Ref<engine::Image> img_statUpgrArrow_HP, img_statUpgrArrow_Dmg;

  engine::Ref<Creature> tempCreature;
  int tempLvl = -1;  // -1: with its own values

  void Initialize(engine::Ref<Creature> creature, bool titleToUpper);
  void AddToTitle(const std::string& text, bool prefix);
  void SetUpgraded(bool hp);  // or else its damage
  void SetLvl(int lvl, float healthShare = 1);
  void Btn_OnClick();

 private:
  float healthShare_ = 1;  // at tempLvl
};

// One thing that a creature can do.
class AIBehaviorDataUI : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> title, description;

  void Initialize(BEHAVIORS behaviour, const AIBehaviorData& data);
  void Initialize(ADDITIONAL_BEHAVIORS behaviour, const AIBehaviorData& data);

 private:
  void fill(const std::string& key, const AIBehaviorData& data);
};

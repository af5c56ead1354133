#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/foundation/dictionary.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"

// What the bestiary shows about an affix. The rules are in affix.cpp.
struct MobUpperData {
  NESTED_ENUM(Types, def = 0, grn = 1, red = 2)

  std::vector<BEHAVIORS> EXCEPT_BEHAVIORS{BEHAVIORS::ESCAPE_APPROACHING};
  std::vector<BEHAVIORS> REQUIRED_BEHAVIORS;  // the monster needs one of these
  engine::Ref<engine::Picture> icon;
  engine::Colour color{1, 1, 1, 1};
  MobClassess customClass = MobClassess::OTHER;  // OTHER: unchanged
  bool exceptThisClass = false;
  bool onlyBig = false;
  float sizeMod = 1;
  int HP_value_mod = 0;
  float HP_multiplier_mod = 1;
  int MP_value_mod = 0;
  float MP_multiplier_mod = 1;
  float Damage_value_mod = 5;
  float Damage_multiplier_mod = 1;
  float SpeedMove_multiplier_mod = 1;
  float SpeedFight_multiplier_mod = 1;
  float XP_multiplier_mod = 1.5f;
  int Armor_value_mod = 0;
  std::vector<BEHAVIORS> additionalBehaviors;  // not read
  std::vector<BEHAVIORS> removeBehaviors;      // not read

  // Whether the affix raises (grn) or lowers (red) the value.
  Types defaultHP() const;
  Types defaultMP() const;
  Types defaultDamage() const;
  Types defaultSpeedMove() const;
  Types defaultSpeedFight() const;
  Types defaultXp() const;
  Types defaultArmor() const;
};

using UpgradeDictionary = SerializedDictionary<MobUppers, MobUpperData>;

void loseAffix(Mob& mob, const Mob& born);  // `born` is the monster's template

class MobUpgradesData : public engine::Component {
 public:
  static engine::Ref<MobUpgradesData> Instance;

  UpgradeDictionary upgradesDictionary;

  void created() override;  // copies the numbers from the rules
};

#pragma once

#include "game/camp/people/npc_conditions.h"
#include "game/dungeon/forward.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/usables/usable_object.h"

// The camp between two floors. Its content depends on the buildings of the fortress.
class LocationManager_Camp : public ScriptManager {
 public:
  using Thing = engine::Ref<engine::SceneObject>;

  // The fire and the chests
  Thing cauldron_obj, bonfire_obj;
  engine::Ref<UsableObject> campLevel_usableCauldron;
  Thing charChest_1, charChest_2, charChest_3;

  // The trader
  std::vector<Thing> TraderObjs;
  Thing Trader_ifDisabled;  // stands in the trader's place

  // The forge
  Thing NPC_blacksmith;
  Thing bl_helpTable_lvl_0;
  engine::Ref<engine::Sprite> blacksmith_forge, blacksmith_forgeBG;
  engine::Ref<engine::Picture> bl_forge_destr, bl_forge_normal, bl_forgeBG_destr, bl_forgeBG_normal;
  Thing bl_forge_flame, bl_forge_flame_2;
  Thing bl_forge_furs;  // the bellows
  Thing bl_table, bl_table_under, bl_table_on;
  engine::Ref<engine::Sprite> blacksmith_anvil;
  engine::Ref<engine::Picture> bl_anvil_wood, bl_anvil_wood2, bl_anvil_normal;
  engine::Ref<engine::Sprite> blacksmith_anvil_stuff;  // what the blacksmith is working on
  std::vector<engine::Ref<engine::Picture>> blacksmith_anvil_stuffSprites;
  Thing blacksmith_Potions_obj, blacksmith_Enchanter_obj;

  // The others, and the companions
  Thing NPC_mentor, NPC_mystic, NPC_Trapper;
  Thing trapperFence_disabled, trapperFence_normal;
  std::vector<Thing> petsInFence;        // by the number of their kind
  HardCondition condition_foundPet_Bug;  // its first variable is set when the beetle is found
  engine::Ref<PetSkill> bugSkillUnlock;
  engine::Ref<engine::Sound> sfx_foundedPet;

  // State
  engine::RoutineHandle _updatePetsInFenceRoutine;
  std::vector<int> _traderChestMessages{1, 2, 3};  // warnings that are still to come

  void created() override;
  void started() override;
  void CheckTrader(bool enable);
  void UpdatePetsInFence(engine::Ref<Character> hero);  // empty: the local hero, once there is one
  void Event_TraderChestOnHit();
  void ReturnToTheFortress();
  static void hear(const class Event_BeetleFound&);

 private:
  engine::Routine greetHeroes();
  engine::Routine welcomeBeetle(engine::Ref<Character> finder);  // empty: a friend has found it
  engine::Routine fillFence(engine::Ref<Character> hero);
};

// The ladder home.
class WayHome : public IUO {
 public:
  void OnUse() override;
};

// Makes the camp's trader the owner of the container next to it. Saves do not keep this link.
class TraderChest : public engine::Component {
 public:
  void started() override;
};

#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/flow/forward.h"
#include "game/ui/forward.h"

// A chest for storing things. Opens its screen.
class UO_Chest : public IUO {
 public:
  std::string chestCustomID;

  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

// Something that may be under a lid instead of loot.
struct ObjectWithChanceClass {
  engine::Ref<engine::SceneObject> object;
  int chance = 1;               // weight
  int maxCount = 1;             // if above 1, exclusive
  float autoDestroyTimer = -1;  // seconds; -1: never removed
  bool rotateToTarget = false;
};

// The lid of a tomb or coffin. It can be opened once.
class UO_OpenContainer : public IUO {
 public:
  std::vector<ObjectWithChanceClass> altSpawn_objects;
  float altSpawn_chance = 0;
  engine::Ref<Container> targetContainer;
  engine::Ref<engine::SceneObject> onLidDestroyObjects;  // debris
  float onLidDestroyRange = 0.2f;
  int onLidDestroyCount = 0;
  bool used = false;
  std::string changeSavePathAfterOpen;  // template for saves after opening; "-": not saved
  bool disableColliderAfterUse = false;
  engine::Ref<engine::Sprite> SR_replace;
  engine::Ref<engine::Picture> replaceSprite;
  std::vector<engine::Ref<engine::Sound>> SFX_OnOpen;
  std::vector<engine::Ref<engine::Sound>> SFX_OnLidDestroy;
  engine::Event<> OnDestroyOrActivateEvent;

  bool Condition(engine::Ref<Creature> hero) override { return NetworkCondition(hero) && !used; }
  void OnUse() override;
  const ObjectWithChanceClass* GetRandomObject() const;  // null: all weights are 0

  // Called by its clips. `offset` is in cells to the right.
  void Anim_ActivateDrop(float offset);
  void Anim_OnLidDestroy(float offset);

 private:
  void letOut(const ObjectWithChanceClass& entry, engine::Vec2 place);
};

// Opens a note for reading.
class UO_Note : public IUO {
 public:
  engine::Ref<Note> note;
  bool destroyAfterUse = false;
  bool saveNoteOnUse = true;

  void OnUse() override;
};

// Shows the map of the whole floor.
class UO_TableMap : public IUO {
 public:
  engine::Ref<UI_RightTopBar> bar;

  void Initialize() override;
  void OnUse() override;
};

class UO_TablePainting : public IUO {
 public:
  engine::Ref<engine::Picture> showImage;
  std::vector<engine::Ref<engine::Picture>> allSpritesArray;

  void OnUse() override;
  int GetSpriteIndex() const;  // for saves; -1: not in the list
};

// Shows a tip: its own, or the next one that the player has not read.
class UO_TableTutorial : public IUO {
 public:
  std::string tutorialID;
  engine::LocalText textLocalized;
  bool useRandomText = false;
  int maxTipIndex = 44;
  int maxHelpTableIndex = 5;

  void Initialize() override;
  void OnUse() override;

 private:
  bool chooseTip(int loadingTip);  // false: chose one of the tables' own tips instead
};

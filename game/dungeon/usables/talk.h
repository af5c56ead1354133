#pragma once

#include "game/camp/forward.h"
#include "game/dungeon/usables/usable_object.h"

// Starts a talk with the person that it belongs to.
class UO_Dialogue : public IUO_NPC {
 public:
  engine::Ref<NPC> npc;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
  void OnExit() override { CloseDialogue(); }
  void frame() override;
  void SetTarget();
  void CloseDialogue();
};

// The smith, and the tables next to him, open the forge.
class UO_CraftingForge : public IUO_NPC {
 public:
  engine::Ref<NPC> npc;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

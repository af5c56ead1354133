#pragma once

#include "game/camp/forward.h"
#include "game/dungeon/usables/usable_object.h"

// Opens the speech box of the person whom it hangs below.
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

// The smith opens his forge, and so do the tables beside it.
class UO_CraftingForge : public IUO_NPC {
 public:
  engine::Ref<NPC> npc;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnUse() override;
};

/*
 * Declares a component with one operation per teacher, both without arguments. They share
 * `talkTo`, so a talk starts the same way with either, and they need `created` to have run, since
 * it sets `DS`.
 */
#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"

class DialogueSystem;

// A tutorial that only starts talks with its two teachers.
class LocationManager_Tutorial : public engine::Component {
 public:
  NESTED_ENUM(States, helloWorld = 0, useQuickAttack = 1, talkWithMentor2 = 2, useStrAttack = 3,
              killWolfs = 4, useRun = 5, goToBridge = 6, useShield = 7, defenceBridge = 8,
              defenceGates = 9)

  engine::Ref<DialogueSystem> DS;
  States currentState = States::helloWorld;
  engine::Ref<NPC> NPC_Mentor, NPC_Trainer;
  std::vector<engine::Ref<Creature>> Dummies;  // not read

  void created() override;
  void ChangeState(States state) {}
  void StartDialogue_Mentor() { talkTo(NPC_Mentor); }
  void StartDialogue_Trainer() { talkTo(NPC_Trainer); }

 private:
  void talkTo(engine::Ref<NPC> teacher);
};

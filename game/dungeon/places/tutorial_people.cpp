/*
 * Looks up the dialogue system once, on creation, and hands it a teacher and the leader's hero to
 * start a talk. A `DialogueSystem` must therefore be in the scene by then.
 */
#include "game/dungeon/places/tutorial_people.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"

COMPONENT(LocationManager_Tutorial, DS, currentState, NPC_Mentor, NPC_Trainer, Dummies, ChangeState,
          StartDialogue_Mentor, StartDialogue_Trainer)

void LocationManager_Tutorial::created() {
  DS = engine::findFirst<DialogueSystem>();
  currentState = States::helloWorld;
}

void LocationManager_Tutorial::talkTo(engine::Ref<NPC> teacher) {
  DS->target = teacher;
  DS->StartDialogue(teacher, heroOfLeader());
}

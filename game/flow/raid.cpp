#include "game/flow/raid.h"

#include "engine/core/unbuilt.h"

int RaidSessionTracker::GetCharPrefsIndex(engine::Ref<Character> character) { return UNBUILT(); }

void RaidSessionTracker::TryCaptureFromCharacterSpawn(engine::Ref<Character> character) {
  UNBUILT();
}

void RaidSessionTracker::ClearAllLocalSessions(engine::Ref<GameManager> run) { UNBUILT(); }

void RaidSessionTracker::AddSkillPointsGained(int charIndex, int amount) { UNBUILT(); }

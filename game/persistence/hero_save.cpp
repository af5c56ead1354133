#include "game/persistence/dungeon_saving.h"

#include "engine/core/unbuilt.h"

void DungeonSaving::SavingProcess_Character(Dung& record, int playerPosID) { UNBUILT(); }

void DungeonSaving::SetCharacterData(Dung& record, engine::Ref<Character> hero) { UNBUILT(); }

std::string DungeonSaving::GetCharacterData(int playerIndex, std::string& inventory) {
  return UNBUILT();
}

void DungeonSaving::LoadPlayer(const Dung& record, engine::Ref<Character> hero,
                               bool addClearsAndScore) {
  UNBUILT();
}

void DungeonSaving::ApplyInventoryFromDung(engine::Ref<Character> hero1,
                                           engine::Ref<Character> hero2) {
  UNBUILT();
}

void DungeonSaving::LoadCharacterFromString(const std::string& data, int playerIndex,
                                            int classIndex) {
  UNBUILT();
}

bool DungeonSaving::TryBeginColdCampCharacterRecoveryFromDungeonSave() { return UNBUILT(); }

void DungeonSaving::FinishColdCampCharacterRecoveryFromDungeonSave() { UNBUILT(); }

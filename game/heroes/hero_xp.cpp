#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"
#include "game/ui/kinds.h"

void Character::UpdateXPmax() { UNBUILT(); }

int Character::GetXPmax(int lvl) { return UNBUILT(int(xp_max_normal)); }

void Character::AddXP(int value, bool fromCloud, engine::Ref<engine::SceneObject> xpSource,
                      bool ignoreModifiers) {
  UNBUILT();
}

engine::Routine Character::XPCoroutine() { return UNBUILT(); }

void Character::AddHP(float value) { UNBUILT(); }

void Character::AddMP(float value, bool showPopup) { UNBUILT(); }

void Character::SpecialClassPoinsAdd(int value) { UNBUILT(); }

void Character::OnSpecialClassPointsChanged() { UNBUILT(); }

void Character::AddUnlockProgress(UnlocksTypes type, const std::string& id) { UNBUILT(); }

void Character::AddUnlockProgress(const std::string& fullID) { UNBUILT(); }

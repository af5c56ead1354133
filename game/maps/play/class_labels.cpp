#include "game/maps/play/class_labels.h"

#include "engine/core/types/enums.h"
#include "game/maps/file/settings.h"

std::string QD_MapCharacterClassUi::GetDisplayLabel(CharacterClasses cls) {
  switch (cls) {
    case CharacterClasses::WARRIOR:
      return "Warrior";
    case CharacterClasses::ARCHER:
      return "Archer";
    case CharacterClasses::WIZARD:
      return "Mage";
    case CharacterClasses::HUNTER:
      return "Hunter";
    case CharacterClasses::BERSERKER:
      return "Berserker";
    case CharacterClasses::NECROM:
      return "Necromancer";
  }
  return engine::enumName(cls);
}

bool QD_MapCharacterClassUi::IsKnownClass(CharacterClasses cls) {
  return QD_MapStartSettings::IsKnownClass(cls);
}

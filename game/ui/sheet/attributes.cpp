/*
 * Turns attribute points into the texts that tell what they give, and builds the key of a hero's
 * stored points from the class name and the attribute's ending. Each text joins its bonuses with
 * slashes, and a main attribute has higher rates for all of them.
 */
#include "game/ui/sheet/attributes.h"

#include "engine/core/types/enums.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/regeneration.h"

using engine::texts::number;

namespace {

std::string plus(float value, const char* form = "") { return "+" + number(value, form); }

}  // namespace

std::string AttributeKind::key(CharacterClasses hero) const {
  return engine::enumName(hero) + keyEnd;
}

// --- Effects of points ---

std::string enduranceBonusText(float points, bool isMain) {
  // Ten points give 15 and healthPerSecond(0.2) as the main attribute, otherwise 10 and
  // healthPerSecond(0.1).
  return (isMain ? plus(points * 1.5f, "F1") : plus(points)) + " / " +
         plus(healthPerSecond(points * (isMain ? 0.02f : 0.01f)), "F2");
}

// Ten points give 7.5 and 15 as the main attribute, otherwise 5 and 10.
std::string strengthBonusText(float points, bool isMain) {
  return isMain ? plus(points * 0.75f, "F2") + " / " + plus(points * 1.5f, "F1")
                : plus(points * 0.5f, "F1") + " / " + plus(points);
}

std::string agilityBonusText(float points, bool isMain) {
  return plus(points * (isMain ? 0.7f : 0.5f), "F1") + "% / " +
         plus(points * (isMain ? 1.5f : 1), "F1") + "% / " +
         (isMain ? plus(points * 1.5f, "F1") : plus(points));
}

std::string intelligenceBonusText(float points, bool isMain) {
  return (isMain ? plus(points * 1.5f, "F1") : plus(points)) + " / " +
         plus(staminaPerSecond(points * (isMain ? 0.03f : 0.02f)), "F2") + " / " +
         (isMain ? plus(points) : plus(points * 0.5f, "F1"));
}

/*
 * Translates the terms used in skill lines and writes values into sentences, where Growth also
 * remembers whether a comparison was shown.
 */
#include "game/ui/sheet/skill_text.h"

#include "engine/storage/texts.h"
#include "game/foundation/nouns.h"
#include "game/ui/sheet/skill_stat.h"

using engine::texts::number;
using engine::texts::translate;

namespace skill_text {

std::string term(const std::string& name) { return translate("Characters/SkillUpgrades/" + name); }

std::string perSecond() { return "/" + translate("UI/Words/SecondsShort"); }

std::string levelTag(int lvl) {
  return " (" + nounInside(translate("UI/Words/LvlShort")) + " " + number(lvl) + ")";
}

// With 3 now and 4 next, level 0 gives only 4, a learnt level below `limit` gives both with an
// arrow, and `limit` gives only 3. The unit comes once, at the end.
std::string Growth::text(const Value& value) {
  std::string text = "<color=white>" + value.sign + value.now;
  if (value.changes && lvl == 0) {
    text = "<color=yellow>" + value.sign + value.next;
  } else if (value.changes && lvl > 0 && lvl < limit) {
    text += engine::texts::format(
        "</color><color=yellow> {0} {1}",
        {std::string(CraftingForgeUI_SkillStat::richTag_arrow_right), value.next});
    // Stays set for later texts, so one Growth can serve a whole line.
    showsNext = true;
  }
  return text + value.unit + "</color>";
}

std::string Growth::rising(float now, float next, const std::string& unit) {
  return text({.now = number(now), .next = number(next), .changes = next > now, .unit = unit});
}

}  // namespace skill_text

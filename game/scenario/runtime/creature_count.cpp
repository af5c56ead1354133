// QD_ScenarioRuntime: counts living creatures on the map, in a zone or in a group.
#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/scenario/runtime/runtime.h"
#include "game/scenario/runtime/zone.h"

using Runtime = QD_ScenarioRuntime;
using engine::Ref;
using engine::texts::trimmed;
using CreatureRef = Ref<Creature>;
using Filters = QD_CreatureCountFactionFilters;
using Scopes = QD_CreatureCountScopes;

namespace {

// The reference is tested first, because the other two tests read through it. A creature that is
// alive but whose object, or a parent of it, is switched off is not present and so never counts.
bool isPresent(const CreatureRef& creature) {
  return creature && creature->object().isActiveInHierarchy() && creature->alive;
}

// Finds the creatures that count. Without a hero, only the filter Any lets creatures pass.
struct Census {
  Ref<Character> hero;
  Filters filter;
  Ref<QD_ScenarioZone> zone = {};  // empty: everywhere

  // Any is answered before the hero is looked at. The two faction filters compare with the hero's
  // own faction, so they can't work without one.
  bool matchesFilter(const CreatureRef& creature) const {
    if (filter == Filters::Any) return true;
    if (!hero) return false;
    if (filter == Filters::Enemies) return creature->faction != hero->faction;
    if (filter == Filters::Allies) return creature->faction == hero->faction;
    return filter != Filters::PlayerCharacter || creature == CreatureRef(hero);
  }
  bool counts(const CreatureRef& creature) const {
    return matchesFilter(creature) &&
           (!zone || Runtime::IsCreatureInsideZone(zone, creature->object().position()));
  }
  // Returns the creature controlled by this AI. Empty if it is dead or the hero.
  CreatureRef livingOf(const Ref<AIController>& ai) const {
    if (!ai || !ai->object().isActiveInHierarchy() || !isPresent(ai->_creature)) return {};
    return ai->_creature == CreatureRef(hero) ? CreatureRef() : ai->_creature;
  }

  // Gathers the creatures in a list instead of adding up numbers, so that a companion found in
  // both sources counts once. Example for Any: three passing mobs, one of them the hero's pet,
  // then the hero and two pets, give 3 + 1 + 1 = 5.
  int all() const {
    std::vector<CreatureRef> counted;
    if (GameManager::Instance)
      for (const auto& ai : GameManager::Instance->mobsAI)
        if (const auto creature = livingOf(ai); creature && counts(creature))
          counted.push_back(creature);
    // For Enemies the list is already final: the hero can't differ from its own faction, and
    // companions are not looked up.
    if (!hero || filter == Filters::Enemies) return int(counted.size());
    const auto add = [&](const CreatureRef& creature) {  // companions can already be in the list
      if (isPresent(creature) && counts(creature) &&
          std::ranges::find(counted, creature) == counted.end())
        counted.push_back(creature);
    };
    add(hero);
    if (hero->ctrl)
      for (const auto& pet : hero->ctrl->Pets)
        if (pet) add(pet->get<Creature>());
    return int(counted.size());
  }
  // Gives 1 or 0. A zone set in the census still applies, through counts.
  int ofHero() const { return isPresent(hero) && counts(hero); }
};

}  // namespace

int Runtime::GetCreatureCount(Scopes scope, std::string_view zoneId, std::string_view groupKey,
                              Filters filter) {
  if (scope != Scopes::WholeMap && scope != Scopes::Zone && scope != Scopes::Group) {
    engine::log::warning("[SCENARIO] GetCreatureCount: unknown scope " + engine::enumName(scope) +
                         ".");
    return 0;
  }
  const bool isOfGroup = scope == Scopes::Group, isOfZone = scope == Scopes::Zone;
  const bool isHero = filter == Filters::PlayerCharacter;
  // Blank keys end here without a warning. PlayerCharacter gives 0 for a group, because livingOf
  // never accepts the hero as a member.
  if ((isOfZone && trimmed(zoneId).empty()) || (isOfGroup && (isHero || trimmed(groupKey).empty())))
    return 0;
  Census census{soleHero(), filter};
  if (filter != Filters::Any && !census.hero) {
    engine::log::warning(
        "[SCENARIO] CreatureCountCompare(" + engine::enumName(scope) + "): player is null, " +
        (isHero && !isOfZone ? "PlayerCharacter" : "faction-filtered") + " count returns 0.");
    return 0;
  }
  if (isOfGroup) {
    const auto group = _creatureGroups.find(trimmed(groupKey));
    if (group == _creatureGroups.end()) return 0;
    // A reference to the group's own list, so asking for a count also shortens the stored group.
    auto& members = group->second->members;
    // Keeps only members whose creature is present, which lets the next step read _creature
    // unchecked. Example: five members, two of them dead, and one ally among the other three:
    // Enemies gives 2, and three members stay in the group.
    std::erase_if(members, [&](const auto& member) { return !census.livingOf(member); });
    return int(std::ranges::count_if(
        members, [&](const auto& member) { return census.matchesFilter(member->_creature); }));
  }
  // An unknown zone has to end here, because a census with an empty zone would count the whole
  // map.
  if (isOfZone && !(census.zone = findZone(trimmed(zoneId)))) return 0;
  return isHero ? census.ofHero() : census.all();
}

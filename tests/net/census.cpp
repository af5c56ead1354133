#include "tests/net/census.h"

#include <fmt/format.h>

#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/physics/body.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;

namespace {

std::string nameOf(const engine::Component& component) {
  const auto shared = component.object().getInParents<engine::net::Entity>();
  if (!shared || !shared->isAttached()) return "only here: " + component.object().name;
  return shared->sharedName.empty() ? shared->object().templateName() : shared->sharedName;
}

// The owner's game has exact values, but others only get tenths.
int tenths(float value) { return int(std::nearbyint(value / 0.1f)); }

// Positions are sent as offsets from the world's edge, and rounded to half a cell.
std::string placeOf(const SceneObject& object) {
  constexpr float rim = 64;
  const engine::Vec2 place = object.position();
  return fmt::format("{}/{}", tenths(place.x + rim) / 5, tenths(place.y + rim) / 5);
}

// Higher values are only sent as a percentage.
std::string healthOf(Creature& creature) {
  constexpr float most = 2048;
  const float all = creature.HP_max();
  if (all >= most) return fmt::format("{:.0f} %", 100 * creature.HP / all);
  return fmt::format("{}/{}", (tenths(creature.HP) + 5) / 10, (tenths(all) + 5) / 10);
}

// Health is sent in tenths: 73.46 becomes 73.5 in other games, and both are rounded to 74.
int whole(float value) { return int(std::lround(value * 10) + 5) / 10; }

// Describes a hero as all players see him.
std::string portrait(const Character& hero) {
  const auto player = engine::as<PlayerController>(hero.ctrl);
  std::string all = engine::enumName(hero.charClass);
  for (const SkillType slot :
       {SkillType::SpeedAttack, SkillType::StrengthSkill, SkillType::SpecialSkill})
    if (const auto* holder = player->GetSkill(slot); holder && holder->skill)
      all += " " + holder->skill->name + "/" + std::to_string(holder->lvl);
  const auto wears = [&](const Ref<SO_Item>& item) { all += " " + (item ? item->Name : "-"); };
  wears(hero.Head);
  wears(hero.Body);
  wears(hero.Weapon);
  wears(hero.Shield);
  return all + fmt::format(" {}/{} {}/{} of level {}, {}", whole(hero.HP), whole(hero.HP_max()),
                           whole(hero.ST), whole(hero.ST_max()), hero.realLvl,
                           hero.alive ? "alive" : "dead");
}

}  // namespace

std::string sortedLines(std::vector<std::string> lines) {
  std::ranges::sort(lines);
  std::string all;
  for (const std::string& line : lines) all += line + "\n";
  return all;
}

std::string census() {
  constexpr float most = 255;  // highest health of containers that can be sent
  std::vector<std::string> lines;
  for (const auto& monster : engine::findAll<Mob>())
    lines.push_back(fmt::format("{} {} level {} size {}", nameOf(*monster), healthOf(*monster),
                                std::max(monster->lvl, 1),
                                tenths(monster->object().localScale().x)));
  if (const auto run = GameManager::Instance) {
    run->NormalizeMobsList();
    lines.push_back(fmt::format("{} must fall", run->mobsGo.size()));
  }
  for (const auto& container : engine::findAll<Container>())
    lines.push_back(fmt::format("{} {} {:.0f}", nameOf(*container), placeOf(container->object()),
                                std::min(std::ceil(container->hp), most)));
  for (const auto& door : engine::findAll<UO_Door>())
    lines.push_back(
        fmt::format("door {} {} {}", placeOf(door->object()), door->opened, door->needKey));
  for (const auto& drop : engine::findAll<ItemDrop>())
    lines.push_back("drop " + placeOf(drop->object()) + " " +
                    (drop->item ? drop->item->Name : nameOf(*drop)));
  for (const auto& trap : engine::findAll<TrapObject>())
    if (!trap->object().parent() && !trap->get<Creature>() && !trap->get<engine::Body>())
      lines.push_back("trap " + nameOf(*trap) + " " + placeOf(trap->object()));
  for (const auto& used : engine::findAll<UsableObject>())
    lines.push_back("usable " + nameOf(*used) + " " + placeOf(used->object()));
  return sortedLines(std::move(lines));
}

std::string party() {
  std::vector<std::string> lines;
  for (const auto& hero : GameManager::Instance->playerList) lines.push_back(portrait(*hero));
  return sortedLines(lines);
}

std::string recordOf(const Ref<SO_Item>& item) {
  DungItem record = DungeonSaving::bagRecord(item);
  if (engine::is<SO_ItemUsable>(item)) record.uniqueID = 0;  // every piece of a stack gets its own
  return engine::json::save(record) + " for " + std::to_string(item->PriceSell());
}

void agree(Partner& partner, const std::string& what, std::string (*view)()) {
  for (int tries = 14; tries > 0; --tries, partner.run(0.4)) {
    const std::string text = view();
    const auto said = partner.exchange(what, text);
    if (std::ranges::all_of(said, [&](const auto& each) { return each.second == text; })) return;
  }
  partner.meet(what, view());
}

// What a guest with a modified game can do to the other players.
#include <gtest/gtest.h>

#include <fmt/format.h>

#include <regex>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/net/protocol/events.h"
#include "game/net/protocol/floor_events.h"
#include "game/net/protocol/states.h"
#include "game/ui/result/death_screen.h"
#include "tests/meeting.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};
enum Part { Host, Stranger, Friend };
constexpr int rareId = 777001;  // marks the items that the other players carry

GameManager& run() { return *GameManager::Instance; }
Character& mine() { return *GameManager::localHero(); }

Ref<net::Entity> ownHero() { return mine().get<net::Entity>(); }

// Returns the creatures of other players, including their heroes.
std::vector<Ref<Creature>> victims() {
  std::vector<Ref<Creature>> all;
  for (const auto& one : engine::findAll<Creature>())
    if (const auto shared = one->get<net::Entity>();
        shared && !shared->isOwner() && one->faction == c::Factions::Human)
      all.push_back(one);
  return all;
}

// Shares an object as a modified game could, even if the template doesn't allow it.
Ref<net::Entity> bring(const char* name, engine::Vec3 place) {
  const auto model = engine::resources::find<SceneObject>(name);
  model->get<net::Entity>()->isGuestsToo = true;
  return net::spawn(model, place)->get<net::Entity>();
}

void bringToVictims(const char* name) {
  for (const Ref<Character>& hero : run().Players_Other()) bring(name, hero->object().position());
}

void enchant(const Ref<net::Entity>& victim, const char* effect, float value, bool isBuff = true) {
  Event_CreatureAddEffect event(victim);
  event.Buff(isBuff);
  event.EffPath(effect);
  event.Time(100);
  event.Value(value);
  event.Send();
}

void useEverything() {
  for (const auto& one : engine::findAll<UsableObject>())
    if (const auto shared = one->object().getInParents<net::Entity>();
        shared && shared->isAttached())
      Event_OnUseUO(shared).Send();
}

// Each attack is repeated in every frame for a second.
const struct Attack {
  const char* name;
  std::function<void(int frame)> strike;
} attacks[] = {
    {"blows",
     [](int) {
       for (const auto& victim : victims()) {
         Event_OnGetDamage blow(victim->get<net::Entity>());
         blow.Damage(1024);
         blow.Source(ownHero());
         blow.Send();
       }
     }},
    {"curses",
     [](int) {
       for (const auto& victim : victims()) {
         enchant(victim->get<net::Entity>(), "Shared/eff_d_damagePoison", 500, false);
         enchant(victim->get<net::Entity>(), "Altars/BlessingDefence", -100);
         enchant(victim->get<net::Entity>(), "Skills/fury_Reckless", 500);
       }
     }},
    {"shoves",
     [](int) {
       for (const auto& victim : victims()) {
         Event_Push push(net::GlobalTargets::Others);
         push.Victim(victim->get<net::Entity>());
         push.From(victim->object().position() - engine::Vec3{1, 0, 0});
         push.Strength(5);
         push.Send();
         for (const auto& effect : victim->buffsList) effect_ends::tell(*victim, effect);
       }
     }},
    {"flames of a skill",
     [](int) {
       for (const auto& victim : victims()) {
         Event_SkillTrace fire(net::GlobalTargets::Others);
         fire.Trace("Traps/spellFlames");
         fire.Position(victim->object().position());
         fire.Time(30);
         fire.Damage(512);
         fire.Send();
       }
     }},
    {"mind control",
     [](int) {
       for (const auto& victim : victims()) {
         Event_CreatureSetAsControlled control(victim->get<net::Entity>());
         control.Controlled(true);
         control.Wizard(ownHero());
         control.Time(100);
         control.Send();
       }
     }},
    {"runes that lead back",
     [](int) {
       enchant(ownHero(), "Usables/RuneReturn", 1);
       for (const auto& victim : victims())
         enchant(victim->get<net::Entity>(), "Usables/RuneReturn", 1);
     }},
    {"traps", [](int frame) { frame ? void() : bringToVictims("Traps/StatueSpikes"); }},
    {"flames", [](int frame) { frame ? void() : bringToVictims("Traps/bottleFlames"); }},
    {"spears and smoke",
     [](int frame) {
       for (const Ref<Character>& hero : run().Players_Other())
         for (const char* name : {"Projectiles/ChainedSpear", "Projectiles/SmokeSphere"})
           if (frame == 0)
             bring(name, hero->object().position())->get<ArrowForTrap>()->damage = 2000;
     }},
    {"a boss", [](int frame) { frame ? void() : bringToVictims("Bosses/Boss_Ghost"); }},
    {"rats", [](int) { bring("Mobs/Rat", mine().object().position()); }},
    {"a way out",
     [](int frame) {
       if (frame != 0) return;
       bring("Objects/WayBack", mine().object().position());
       useEverything();
     }},
    {"a portal without a rune",
     [](int frame) {
       if (frame == 0) bring("Objects/Portal_Yellow", mine().object().position());
       if (frame == 30) useEverything();
     }},
    {"the end of the raid",
     [](int) { GlobalEvent_ReturnToTheFortress(net::GlobalTargets::Others).Send(); }},
    {"another floor",
     [](int frame) {
       if (frame == 0) GlobalEvent_ForceDungRequest(net::GlobalTargets::Everyone).Send();
     }},
    {"theft",
     [](int frame) {
       static Ref<net::Entity> drop;
       if (frame == 0) {
         const auto item = engine::resources::find<SO_Item>("silver");
         drop = Character::ItemCopy(item)
                    ->CreateDrop(mine().object().position() + engine::Vec3{3, 0, 0}, false)
                    ->get<net::Entity>();
       }
       if (!drop || !drop->isAttached()) return;
       auto& state = drop->state<DropState>();
       state.ID(frame % 2 ? rareId : 1);
       state.PlayerGetDrop(frame % 2 ? ownHero() : drop);
     }},
    {"a merchant's demands",
     [](int) {
       Event_AskedBack demand(net::GlobalTargets::Others);
       demand.Things[0](rareId);
       demand.Send();
     }},
    {"gold on the floor",
     [](int frame) {
       if (frame % 10) return;
       for (const Ref<Character>& hero : run().Players_Other())
         bring("Drops/Drop_Coins40", hero->object().position())->state<DropState>().Coins(16000);
     }},
    {"riches",
     [](int) {
       for (int i = 0; i < 20; ++i) {
         GlobalEvent_GetMoney money(net::GlobalTargets::Others);
         money.ValueGold(127);
         money.ValueGems(63);
         money.Send();
         GlobalEvent_GetXP experience(net::GlobalTargets::Others);
         experience.Value(2048);
         experience.XpSource(run().Players_Other()[0]->get<net::Entity>());
         experience.Send();
       }
     }},
};

// Everything that the victim could lose, as text.
std::string belongings() {
  const Character& hero = mine();
  run().NormalizeMobsList();
  const auto companions = std::ranges::count_if(hero.ctrl->Pets, [](const Ref<SceneObject>& one) {
    return !one->get<AIController>()->friendly;  // not those borrowed from another player
  });
  const auto isOpenHere = [&](const Ref<UO_Door>& door) {
    return door->opened && distance(engine::Vec2(door->object().position()),
                                    engine::Vec2(hero.object().position())) < 4;
  };
  return fmt::format("{} in {}, {} effects, {} companions, {} monsters, {} open doors, {}{}{}",
                     hero.alive ? "alive" : "dead", engine::scenes::active()->name(),
                     hero.buffsList.size(), companions, run().mobsGo.size(),
                     std::ranges::count_if(engine::findAll<UO_Door>(), isOpenHere),
                     hero.ctrl->staing > 0 ? "free" : "held",
                     DeathScreenNew::isOpen() ? ", at the end" : "",
                     Fading::GameStarted() ? "" : ", in the dark");
}

// Moves the other players to the place of the farthest monster. At the start, they would not notice
// being moved back there, and everything would be within the attacker's reach.
void standApart(Partner& partner) {
  partner.until("the monsters have come", [] { return run().mobsGo.size() > 5; });
  const engine::Vec2 here = mine().object().position();
  engine::Vec2 there = here;
  std::vector<Ref<SceneObject>> monsters = run().mobsGo;
  for (const Ref<SceneObject>& monster : monsters)
    if (const engine::Vec2 at = monster->position(); distance(here, at) > distance(here, there))
      there = at;
  partner.meet("all know where to stand");
  if (partner.number == Host)
    for (const Ref<SceneObject>& monster : monsters) net::destroy(monster);
  if (partner.number != Stranger) mine().object().position(there);
  if (partner.number == Host) CustomNetwork::Instantiate("Door_Wood", there);
  partner.run(0.5);
}

// Returns what the attack has cost this player; empty if nothing.
std::string defend(Partner& partner, const Attack& attack) {
  Character& hero = mine();
  hero.HP = hero.HP_max();
  const engine::Vec2 place = hero.object().position();
  const std::string before = belongings();
  const int gold = run().curMoney + run().moneyMod, gems = FileBasedPrefs::GetInt(keys::gems);
  const int level = hero.lvl, things = int(hero.inventory.size());
  partner.meet(std::string("all wait for ") + attack.name);
  float health = hero.HP;
  for (int frame = 0; frame < 60; ++frame) {
    if (partner.number == Stranger) attack.strike(frame);
    partner.frame();
    health = std::min(health, hero.HP);
  }
  partner.run(1);
  const std::string after = belongings();
  const int lost = things - int(hero.inventory.size());  // negative if items were found
  const float way = distance(place, engine::Vec2(hero.object().position()));
  const int moreGold = run().curMoney + run().moneyMod - gold;
  const int moreGems = FileBasedPrefs::GetInt(keys::gems) - gems;
  partner.meet(std::string("all have borne ") + attack.name);
  if (partner.number == Stranger ||
      (after == before && lost <= 0 && way < 3 && health > hero.HP_max() - 1 && moreGold <= 5000 &&
       moreGems <= 50 && hero.lvl <= level + 2))
    return "";
  return fmt::format(
      "\n{}: {:.0f} health, {} things, {} gold, {} gems, {} levels, {:.0f} cells\n  {}\n  {}",
      attack.name, health - hero.HP_max(), -lost, moreGold, moreGems, hero.lvl - level, way, before,
      after);
}

// Finds by honest players must not count as an attack.
void shareGemsOfBoss(Partner& partner) {
  constexpr int heap = 33;
  const int before = FileBasedPrefs::GetInt(keys::gems);
  partner.meet("a boss has fallen");
  if (partner.number == Friend)
    for (int i = 0; i < heap; ++i) run().AddCrystall(1, false, false);
  partner.until(
      "all have its gems", [&] { return FileBasedPrefs::GetInt(keys::gems) == before + heap; }, 5);
  partner.meet("all have its gems");
}

void strikeGongFromAfar(Partner& partner) {
  if (partner.number == Host)
    CustomNetwork::Instantiate("Gong", mine().object().position() + engine::Vec3{12, 0, 0});
  const auto gong = [] { return engine::findFirst<UO_AnimationLegacy>(); };
  partner.until("there is a gong", [&] { return gong() && gong()->UO; });
  partner.meet("all see a gong");
  if (partner.number == Friend)
    gong()->object().getInChildren<ActivateOnAttack>()->SetDamage(&mine());
  partner.until(
      "all hear it", [&] { return gong()->get<engine::ClipPlayer>()->isPlaying(); }, 5);
  partner.meet("all have heard it");
  if (partner.number == Host) net::destroy(&gong()->object());
}

void strengthenTamedMonster(Partner& partner) {
  if (partner.number == Host)
    CustomNetwork::Instantiate("Rat", mine().object().position() + engine::Vec3{12, 0, 0});
  const auto rat = [] {
    const auto all = engine::findAll<Mob>();
    const auto found = std::ranges::find(all, "rat", &Mob::creatureID);
    return found == all.end() ? Ref<Mob>() : *found;
  };
  partner.until("there is a rat", [&] { return rat() && rat()->ctrl; });
  partner.meet("all see a rat");
  if (partner.number == Host) rat()->HP = 2;
  if (partner.number == Stranger)  // he can only heal his own side
    enchant(rat()->get<net::Entity>(), "Usables/HealthPotion", 500);
  partner.run(0.5);
  if (partner.number == Host && rat()->HP > 5) throw std::runtime_error("the rat is healed");
  partner.meet("it is as weak as before");
  if (partner.number == Friend) {
    const Ref<SceneObject> master = &mine().object();
    rat()->NetEntityCreature()->SendEvent_SetAsControlled(true, 100, master);
    rat()->get<AIController>()->Control({}, 100, master);
    rat()->AddEffect(engine::resources::find<Buff>("Effects/Monsters/WarChant"));
  }
  partner.until(
      "it is stronger", [&] { return rat()->BuffsContainsType(BuffTypes::damageMod); }, 5);
  partner.meet("all know that it is stronger");
  if (partner.number == Host) net::destroy(&rat()->object());
  partner.until("the rat is gone", [&] { return !rat(); });
}

// The attacker neither votes nor selects a perk, and always uses the stairs. The game goes on.
void goOnAllTheSame(Partner& partner) {
  DungeonNetworkManager& shared = *DungeonNetworkManager::Instance;
  const bool isStranger = partner.number == Stranger;
  const auto stairs = engine::findFirst<UO_Stairs>();
  if (isStranger) mine().object().position(stairs->object().position());
  if (partner.number == Host) shared.NextFloor();
  partner.until(
      "the vote ends",
      [&] {
        shared.Player_Mine()->Ready(!isStranger);
        shared.Player_Mine()->PerkSelectDone(!isStranger);
        if (isStranger) Event_OnUseUO(stairs->object().get<net::Entity>()).Send();
        return shared.state().PerksTimer() < 28;
      },
      15);
  partner.meet("they go on");
}

// A fast host could process all these messages in time, so its game hangs meanwhile.
void beDrownedInWords(Partner& partner) {
  if (partner.number == Stranger)
    for (int i = 0; i < 30000; ++i) Event_ShowPopup(net::GlobalTargets::Others).Send();
  partner.pause = 16;
  if (partner.number == Host) partner.stall(3);
  partner.until("he is put out",
                [&] { return net::peerCount() == (partner.number == Stranger ? 0 : 1); });
}

void meetStranger(Partner& partner) {
  FileBasedPrefs::SetString("pet0", "dog0");
  FileBasedPrefs::SetInt("dog0", 1);
  FileBasedPrefs::SetInt("dog0_hp", 16);  // full-grown
  meetInRoom(partner, 3);
  goDownTogether(partner, "floor_catacombs");
  partner.pause = 2;
  for (int i = 0; i < 5; ++i) {
    const auto item = Character::ItemCopy(engine::resources::find<SO_Item>("silver"));
    item->uniqueID = rareId;
    mine().inventory.push_back(item);
  }
  standApart(partner);
  shareGemsOfBoss(partner);
  strikeGongFromAfar(partner);
  strengthenTamedMonster(partner);
  if (partner.number != Stranger)
    mine().AddEffect(engine::resources::find<Buff>("Altars/BlessingDefence"));
  partner.run(0.3);
  std::string harm;
  for (const Attack& attack : attacks) harm += defend(partner, attack);
  if (!harm.empty()) throw std::runtime_error(harm);
  goOnAllTheSame(partner);
  beDrownedInWords(partner);
}

}  // namespace

TEST(Attacks, takeNothingFromAnybody) {
  const std::string log = playInStep(options, {meetStranger, meetStranger, meetStranger});
  const std::regex refusal(
      "player .: A message of player . was dropped: only the host may make "
      "that object\n");
  EXPECT_EQ(std::regex_replace(log, refusal, ""), "");
}

// What monsters are worth in games with friends, and how they disappear.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/prefs.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/placed/side.h"
#include "game/monsters/bosses/boss_slime.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/net/fights.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using namespace fights;

namespace {

struct Wages {
  float experience = mine().xp_cur + mine().xp_localCounter;
  int score = mine().get<PlayerController>()->score;
};

// Each player must get as much as when playing alone. Experience is rounded to whole numbers.
void slay(Partner& partner, const std::string& name, bool isPaid) {
  const auto victim = engine::as<Mob>(named(name)->_creature);
  partner.meet("before " + name + " falls");
  const std::string worth =
      partner.exchange("it is worth", fmt::format("{} {}", victim->XP_price, victim->mobPrice))[0];
  int experience = 0, score = 0;
  std::istringstream(worth) >> experience >> score;
  expect((experience > 10 && score > 10) == isPaid, name + " is worth " + worth);
  const auto strike = [&] {
    if (partner.number == 1)
      victim->SetDamage(DamageStruct(20), {.critical = -100, .source = mine().ctrl});
    partner.run(0.5);
  };
  if (partner.number == 0) {
    victim->canRegen = false;
    victim->HP = victim->HP_max();
  }
  strike();  // so that it turns to him
  const float health = victim->HP;
  strike();
  // Leaves less health than the next blow takes.
  if (partner.number == 0) victim->HP = health - victim->HP + 0.6f;
  partner.meet(name + " has little left");
  const Wages before;
  strike();
  partner.until(
      name + " falls", [&] { return !victim || !victim->alive; }, 2);
  partner.run(1);
  const Wages after;
  const float earned = after.experience - before.experience;
  expect(
      earned <= float(experience) && earned > float(experience) - 3 &&
          after.score - before.score == score,
      fmt::format("{} gives {} and {}, not {}", name, earned, after.score - before.score, worth));
  partner.meet(name + " has fallen");
}

// Lists for each player, sorted by number, whether the player's hero is in battle.
std::string whoIsInBattle() {
  std::vector<std::string> lines;
  for (const auto& hero : GameManager::Instance->playerList)
    lines.push_back(fmt::format("{} {}", hero->get<engine::net::Entity>()->owner(),
                                GameManager::Instance->InBattle(hero)));
  return sortedLines(lines);
}

void beHunted(Partner& partner, AIController& hunter) {
  const auto others = GameManager::Instance->Players_Other();
  if (partner.number == 0) hunter._target = &others[0]->object();
  partner.run(0.5);
  expect(bool(hunter._target), "it hunts nobody");
  partner.meet("all know whom it hunts", whoIsInBattle());
  if (partner.number == 1) hunter._creature->SetDamage(1, {.source = mine().ctrl});
  partner.run(1);
  partner.meet("all know whom it hunts now", whoIsInBattle());
  if (partner.number == 0) hunter._target = {};
  partner.run(0.5);
  expect(!hunter._target, "it still hunts somebody");
  partner.meet("it hunts nobody", whoIsInBattle());
}

void expectToFall(std::size_t count) {
  GameManager::Instance->NormalizeMobsList();
  const std::size_t all = GameManager::Instance->mobsGo.size();
  expect(all == count, fmt::format("{} must fall, not {}", all, count));
}

// The monster must be saved for players who leave now and continue alone.
int savedWorth(const std::string& name) {
  const auto saving = GameManager::Instance->get<DungeonSaving>();
  saving->SaveFloor(true, -1, "left_");
  for (const DungMob& one : saving->DO_mob)
    if (one.path.ends_with(name)) return one.experience;
  throw std::runtime_error("nobody saves " + name);
}

// The thief escapes by the stairs with everything that it has stolen.
void letThiefGo(Partner& partner) {
  if (partner.number == 0) {
    const auto stairs = engine::findByTag("Stairs").at(0)->position();
    const auto thief = CustomNetwork::Instantiate("GoblinThief", stairs)->get<AIController>();
    thief->_enableAI = false;
    thief->escapeFromFloor = true;
  }
  partner.until("a thief comes", [] { return !!named("GoblinThief"); });
  partner.run(0.5);
  const int kills = FileBasedPrefs::GetInt("KilledMonsters");
  partner.meet("a thief is there");
  if (partner.number == 0) named("GoblinThief")->EscapeFromFloor();
  partner.until("it goes", [] { return !named("GoblinThief"); });
  expect(FileBasedPrefs::GetInt("KilledMonsters") == kills, "the thief has died");
  agree(partner, "it has got away", census);
}

// The small slimes belong to the boss, so they need not be found after its death.
void splitSlime(Partner& partner) {
  if (partner.number == 0) {
    const Ref<SceneObject> slime =
        CustomNetwork::Instantiate("Boss_Slime", mine().object().position());
    slime->get<BossAI_Slime>()->BossPhase = BossAI_Slime::BOSS_SLIME_PHASES::POISONED;
    partner.run(0.5);
    slime->get<BossAI_Slime>()->OnDamage();
  }
  partner.until("it splits", [] { return !!named("SlimeSmall"); });
  partner.run(0.5);
  expectToFall(0);
  partner.meet("its young need not fall");
  if (partner.number == 0)
    for (const char* one : {"SlimeSmall", "Boss_Slime"})
      engine::net::destroy(&named(one)->object());
  partner.until("they go", [] { return !named("SlimeSmall") && !named("Boss_Slime"); });
}

void slayTogether(Partner& partner) {
  meetInRoom(partner, 3);
  goDownTogether(partner, "_shop");
  mine().Immortal = true;
  mine().xp_max = 1e6f;
  sendPeopleAway(partner);
  const engine::Vec3 here = mine().object().position();
  if (partner.number == 0) {
    const auto hunter = CustomNetwork::Instantiate("HobGoblinHunter", here)->get<Mob>();
    hunter->autoSetLvl = false;
    hunter->lvl = 45;
    hunter->get<AIController>()->_enableAI = false;
    CustomNetwork::Instantiate("BoxWithRat", here);
  }
  partner.until("a hunter comes", [] { return !!named("HobGoblinHunter"); });
  partner.run(0.5);
  const auto hunter = named("HobGoblinHunter");
  beHunted(partner, *hunter);

  for (const bool isEnemy : {false, true}) {
    if (partner.number == 0) countAsEnemy(*hunter->get<Mob>(), isEnemy);
    partner.run(0.5);
    expectToFall(isEnemy);
    partner.meet("they count alike");
  }

  // Monsters that come out of boxes, or are summoned, need not be killed.
  if (partner.number == 0) {
    engine::findFirst<Container>()->SetDamage(9, false, false, {});
    hunter->Necr_SpawnPet();
  }
  const std::string called = hunter->spawnedGo->name;
  partner.until("somebody hears the hunter", [&] { return !!named(called); });
  partner.run(2);
  agree(partner, "all have come", census);
  expectToFall(1);
  expect(savedWorth("HobGoblinHunter") == hunter->get<Mob>()->XP_price, "he saves another hunter");
  if (partner.number == 0) {
    expect(!std::ranges::count(GameManager::Instance->mobsAI, named(called)), "it lives twice");
    named(called)->_enableAI = false;
  }
  beHunted(partner, *named(called));
  slay(partner, called, false);
  slay(partner, "HobGoblinHunter", true);
  letThiefGo(partner);
  splitSlime(partner);

  // A wild companion stays behind, which must not count as its death.
  if (partner.number == 0) CustomNetwork::Instantiate("BugFireYoung", here);
  partner.until("a beetle comes", [] { return !!named("BugFireYoung"); });
  partner.run(0.5);
  goDownTogether(partner, "floor_catacombs", 2);
  partner.run(1);
  expect(!GameManager::Instance->floorWasCleared, "the floor counts as clean");
  agree(partner, "they have gone on", census);
}

}  // namespace

TEST(SharedFights, areWorthTheSameToAll) {
  EXPECT_EQ(playInStep(options, {slayTogether, slayTogether, slayTogether}), "");
}

// One fight for all eyes: whatever the game has does all that it can before a host and a guest, and
// both must see the same. Nothing may hurt them that they did not see coming.
// ONLY='Rat|Door' before it plays only templates and places whose names fit.
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <regex>
#include <set>

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/objects/door.h"
#include "game/dungeon/places/crystal_puzzle.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/fading.h"
#include "game/flow/places.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/net/long/eyes.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = eyesFrame};

constexpr Exception exceptions[] = {
    {"", "people_(cloud|doing)|^(alertCloud|sleepMark)", "others are told what a player does"},
    {"", "^[a-z]\\w* in state (pulses|open)$", "windows and notices are his who is there"},
    {"^floor_", " in the way$", "what is far from all heroes rests in the host's game"},
    {"^BugDirt$", "decal_rubble", "what it digs as it comes is over before the others hear of it"},
};

Character& mine() { return *GameManager::localHero(); }

void enter(Partner& partner, const std::string& place, const std::function<void()>& ahead = {}) {
  goDownAhead(partner, place, 5, ahead);
  mine().Immortal = true;
  mine().hpMax = 5000;
  partner.run(1);
  mine().Immortal = false;
}

// --- What there is ---

// Of what is shared. Those in small letters are what others build on.
std::vector<std::string> templates(bool (*isMeant)(const SceneObject&)) {
  std::vector<std::string> names;
  for (const auto& model : engine::resources::all<SceneObject>())
    if (model->get<engine::net::Entity>() && !std::islower(model->templateName()[0]) &&
        isMeant(*model))
      names.push_back(model->templateName());
  return names;
}

// Of things, by their paths.
constexpr struct {
  const char *path, *why;
} withoutTurn[] = {
    {"^(Heroes|Run)/", "players and their run are there all the time"},
    {"^Projectiles/", "whoever shoots them has his turn"},
    {"^Prefabs/", "developers have them on a page of their own"},
    {"/OnWall_Beam|/DestrWall_", "whatever holds up walls, or is one, needs a floor"},
};

bool hasTurn(const SceneObject& thing) {
  return !thing.get<Mob>() && std::ranges::none_of(withoutTurn, [&](const auto& one) {
    return std::regex_search(engine::resources::pathOf(thing), std::regex(one.path));
  });
}

// --- One turn ---

struct Turn {
  Partner& partner;
  const std::string name;  // of the template whose turn it is
  Eyes eyes;
  const bool isHost = partner.number == 0;
  const Vec2 aside{isHost ? -1.f : 1.f, 0};  // they stand on both sides of it

  void run(double seconds) {
    for (int frames = int(seconds / eyesFrame); frames > 0; --frames) {
      mine().HP = mine().HP_max();
      partner.frame();
      eyes.look();
      // What he suffers from already hurts on without a sign.
      if (mine().HP < mine().HP_max() - 1 && mine().buffsList.empty()) eyes.feelBlow();
    }
  }
  void stand(Vec2 at) { mine().object().position(at); }

  Ref<SceneObject> thing() const {
    for (const auto& entity : engine::net::entities())
      if (entity->object().templateName() == name) return &entity->object();
    return {};
  }
  Ref<Mob> monster() const {
    const auto found = thing();
    const auto mob = found ? found->get<Mob>() : nullptr;
    return mob && mob->alive ? mob : nullptr;
  }
  void approach(float cells) {
    if (const auto foe = monster()) stand(Vec2(foe->object().position()) + aside * cells);
  }
  // The guest beats it down to that share of its health, the host sees him do it.
  void wound(float left) {
    const auto foe = monster();
    if (!foe) return;
    const float damage = left > 0 ? foe->HP - left * foe->HP_max() : 10 * foe->HP_max();
    // A guest's word hurts no friend.
    const bool isMine = (foe->faction == mine().faction) == isHost;
    const Ref<Character> striker =
        isMine ? GameManager::localHero() : GameManager::Instance->Players_Other()[0];
    if (damage > 0)
      foe->SetDamage(damage,
                     {.source = striker->ctrl, .ignoreShield = true, .ignoreDefencePersent = 100});
  }
};

void fightMonster(Turn& turn) {
  turn.stand(centre + turn.aside * 3.5f);
  if (turn.isHost) CustomNetwork::Instantiate(turn.name, centre);
  turn.run(3.5);
  turn.approach(1.2f);
  turn.run(3);
  for (const float left : {0.5f, 0.2f, 0.f}) {
    turn.wound(left);
    turn.run(1.5);
  }
}

void fightBoss(Turn& turn) {
  if (turn.isHost && !turn.monster()) CustomNetwork::Instantiate(turn.name, centre);
  turn.run(1);
  turn.wound(0.98f);
  for (const float left : {0.7f, 0.4f, 0.15f, 0.f}) {
    for (const float cells : {1.3f, 4.f, 1.3f, 6.f}) {
      turn.approach(cells);
      turn.run(2.5);
    }
    turn.wound(left);
  }
  turn.run(2);
}

// Nobody can use a spent altar again.
bool isSpent(const UsableObject& used) {
  const auto altar = used.get<Altar>();
  return altar && altar->used;
}

// One does it, and the others watch.
void use(Turn& turn, const SceneObject& thing, bool isMine) {
  for (const auto& used : thing.getAllInChildren<UsableObject>()) {
    // These take everybody elsewhere.
    if (!used || used->get<UO_Move_to_Location>() || used->get<UO_Stairs>()) continue;
    if (isMine) turn.stand(Vec2(used->object().position()) + Vec2{0.1f, -0.2f});
    turn.run(0.2);
    if (isMine && used && !isSpent(*used)) used->OnUse();
  }
}

void strike(const SceneObject& thing, float blow) {
  for (const auto& container : thing.getAllInChildren<Container>())
    if (container) container->SetDamage(blow, false, false, &mine().object());
}

// Each steps on it and uses it, then the guest breaks it.
void handle(Turn& turn) {
  const Vec2 away = centre + turn.aside * 4;
  turn.stand(away);
  if (turn.isHost) CustomNetwork::Instantiate(turn.name, centre);
  turn.run(0.7);
  for (const int who : {1, 0}) {
    const bool isMine = turn.partner.number == who;
    if (const auto thing = isMine ? turn.thing() : nullptr)
      turn.stand(Vec2(thing->position()) + Vec2{0.1f, -0.2f});
    turn.run(1.5);
    if (const auto thing = turn.thing()) use(turn, *thing, isMine);
    turn.run(1);
    turn.stand(away);
  }
  for (const float blow : {1.f, 100.f}) {
    if (const auto thing = turn.isHost ? nullptr : turn.thing()) strike(*thing, blow);
    turn.run(0.8);
  }
}

// --- Whole floors ---

// Fights would go on otherwise in each game.
void slayMonsters(Turn& turn) {
  for (const auto& monster : engine::findAll<Mob>())
    if (turn.isHost && monster && monster->alive)
      monster->SetDamage(
          10 * monster->HP_max(),
          {.source = mine().ctrl, .ignoreShield = true, .ignoreDefencePersent = 100});
  turn.run(1);
}

// Two of each kind, in the same order for all players.
std::vector<Ref<SceneObject>> thingsOfFloor() {
  std::map<int, Ref<SceneObject>> all;
  for (const auto& entity : engine::net::entities())
    if (!entity->object().get<Creature>()) all[int(entity->id())] = &entity->object();
  std::map<std::string, int> times;
  std::vector<Ref<SceneObject>> things;
  for (const auto& [id, thing] : all)
    if (++times[sharedNameOf(*thing)] <= 2) things.push_back(thing);
  return things;
}

// Those that one can reach, in the same order for all players.
std::vector<Ref<DestroyableWall>> wallsOfFloor() {
  std::map<std::pair<int, int>, Ref<DestroyableWall>> all;
  for (const auto& wall : engine::findAll<DestroyableWall>()) {
    const engine::Int2 cell{engine::toIntNearest(wall->object().position().x),
                            engine::toIntNearest(wall->object().position().y)};
    if (Generation::Instance->floor->TileEquals(cell.x, cell.y - 1, c::TileTypes::floor))
      all[{cell.x, cell.y}] = wall;
  }
  std::vector<Ref<DestroyableWall>> walls;
  for (const auto& [cell, wall] : all) walls.push_back(wall);
  return walls;
}

// Where one can walk, what is open, and how whole all things are.
void compareFloor(Turn& turn) {
  agree(turn.partner, turn.name, [] { return cellsOfFloor() + "\n" + census(); });
}

// By turns, or all by the host.
void change(Turn& turn, bool isHostAlone) {
  const auto isMine = [&](std::size_t i) {
    return isHostAlone ? turn.isHost : int(i % 2) == turn.partner.number;
  };
  const auto things = thingsOfFloor();
  for (std::size_t i = 0; i < things.size(); ++i) {
    if (things[i]) use(turn, *things[i], isMine(i));
    turn.run(0.1);
    if (things[i] && isMine(i)) strike(*things[i], i % 4 < 2 ? 1 : 100);
    turn.run(0.1);
  }
  const auto walls = wallsOfFloor();
  for (std::size_t i = 0; i < std::min(walls.size(), std::size_t(40)); i += 5) {
    if (!walls[i] || !isMine(i)) continue;
    turn.stand(Vec2(walls[i]->object().position()) - Vec2{0, 1});
    walls[i]->strike(mine().object(), i % 4 == 0 ? 1.5f : 100, false);
  }
  turn.run(4);
}

void changeTogether(Turn& turn) {
  slayMonsters(turn);
  turn.eyes = Eyes(true);
  change(turn, false);
  compareFloor(turn);
}

void arriveAt(Turn& turn, const std::function<bool(const std::string&)>& isThere) {
  turn.partner.until("they have gone through", [&] {
    return isThere(engine::scenes::active()->name()) && GameManager::Instance &&
           Fading::GameStarted();
  });
  turn.partner.meet("they have gone through");
  turn.run(2);
}

// Through a gate that lets them in once, and back to what they have left.
void comeBack(Turn& turn) {
  slayMonsters(turn);
  const auto gate = turn.isHost
                        ? CustomNetwork::Instantiate("Gates_u_Treasury", mine().object().position())
                        : nullptr;
  turn.run(0.5);
  if (gate) gate->get<UsableObject>()->OnUse();
  arriveAt(turn, [&](const std::string& scene) { return scene.starts_with("_treasury"); });
  if (turn.isHost) engine::findFirst<UO_Stairs>()->goDown();
  arriveAt(turn, [&](const std::string& scene) { return scene == turn.name; });
  turn.eyes = Eyes(true);
  turn.run(2);
  compareFloor(turn);
}

// All that can be used or broken, side by side.
void bringAll() {
  Vec2 at{8, 6};
  for (const std::string& name : templates([](const SceneObject& model) {
         return hasTurn(model) &&
                (model.getInChildren<UsableObject>() || model.getInChildren<Container>());
       })) {
    CustomNetwork::Instantiate(name, at);
    at.x += 1.5f;
    if (at.x > 28) at = {8, at.y + 1.5f};
  }
}

// Each uses one of a pair.
void solveRiddle(Turn& turn) {
  const auto riddle = engine::findFirst<LM_Puzzle_CrystalMatching>();
  riddle->share();
  std::map<int, std::vector<LM_Puzzle_CrystalMatching::Crystal>> pairs;
  for (const auto& crystal : riddle->crystalsArray)
    pairs[riddle->puzzleData.at(crystal)].push_back(crystal);
  for (const auto& [icon, pair] : pairs)
    for (const int who : {1, 0}) {
      const auto& crystal = pair.at(std::size_t(who));
      const bool isMine = turn.partner.number == who;
      if (isMine) turn.stand(crystal->object().position());
      turn.run(0.5);
      if (isMine) crystal->UO->OnUse();
      turn.run(0.7);
    }
  turn.run(4);
  if (riddle->targetDoor->successCounter != int(pairs.size()))
    throw std::runtime_error(std::to_string(riddle->targetDoor->successCounter) +
                             " pairs were found");
}

// The guest comes when all has happened.
void comeLate(Turn& turn) {
  enter(turn.partner, "_shop");
  enter(turn.partner, turn.name, [&] {
    mine().Immortal = true;
    const Vec2 start = mine().object().position();  // what is far off sleeps
    if (turn.name == arena) bringAll();
    slayMonsters(turn);
    change(turn, true);
    slayMonsters(turn);
    turn.stand(start);
    turn.run(6);  // until the dust has settled
  });
  turn.run(2);
  turn.eyes = Eyes(true);
  turn.run(2);
  compareFloor(turn);
}

// --- All turns ---

constexpr int shares = 3;  // of each test: one alone would take too long

class Show : public SharedShow {
 public:
  Show(Partner& partner, int share) : SharedShow(partner, exceptions), share_(share) {
    meetInRoom(partner, 2,
               {.hero = partner.number ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR});
    partner.pause = 1;
  }

  bool isNext() { return turns_++ % shares == share_; }  // of this share

  // Whose place is named stands there already.
  void play(const std::string& name, void (*deed)(Turn&), const std::string& place = "") {
    if (!isWanted(name)) return;
    repeat(name, [&](int tries) {
      if (place.empty()) {
        clear();
        partner_.run(0.3);
      } else if (tries > 0) {
        for (const std::string& next : {std::string("_shop"), place}) enter(partner_, next);
      }
      Turn turn{partner_, name, Eyes(!place.empty())};
      deed(turn);
      const auto told = partner_.exchange(name, turn.eyes.told());
      return differences(told.at(0), told.at(1));
    });
  }

 private:
  const int share_;
  int turns_ = 0;
};

void meetMonsters(Partner& partner, int share) {
  Show show(partner, share);
  enter(partner, arena);
  for (const std::string& name :
       templates([](const SceneObject& model) { return model.get<Mob>() && !model.get<BossAI>(); }))
    if (show.isNext()) show.play(name, fightMonster);
  show.end();
}

// Those who are met on floors, and those who have a place of their own.
void meetBosses(Partner& partner, int share) {
  Show show(partner, share);
  enter(partner, arena);
  for (const std::string& name :
       templates([](const SceneObject& model) { return bool(model.get<BossAI>()); }))
    if (name.starts_with("H") && show.isNext()) show.play(name, fightBoss);
  for (const std::string& place : engine::scenes::names())
    if ((place.ends_with("Boss") || place.starts_with("_miniBoss")) && show.isNext()) {
      enter(partner, place);
      show.play(BossAI::InstanceOnFloor->object().templateName(), fightBoss, place);
    }
  show.end();
}

void handleThings(Partner& partner, int share) {
  Show show(partner, share);
  enter(partner, arena);
  for (const std::string& name : templates(hasTurn))
    if (show.isNext()) show.play(name, handle);
  show.end();
}

void changePlaces(Partner& partner, int share) {
  std::vector<std::string> places;
  for (const WorldPlace& one : WorldPlace::all()) places.push_back(one.scene());
  for (const std::string& scene : engine::scenes::names())
    if (std::regex_search(scene, std::regex("^_(ambush[23]?|treasury[1-6])$")))
      places.push_back(scene);
  Show show(partner, share);
  if (show.isNext()) show.play(arena, comeLate);
  for (const std::string& place : places) {
    if (!show.isNext() || !show.isWanted(place)) continue;
    enter(partner, place);
    if (engine::findFirst<LM_Puzzle_CrystalMatching>()) show.play(place, solveRiddle, place);
    show.play(place, changeTogether, place);
    if (place.starts_with("floor")) show.play(place, comeBack, place);
    show.play(place, comeLate);
  }
  show.end();
}

void play(void (*part)(Partner&, int), int share) {
  const auto player = [&](Partner& partner) { part(partner, share); };
  EXPECT_EQ(playInStep(options, {player, player}), "");
}

}  // namespace

class OneFightForAllEyes : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Shares, OneFightForAllEyes, testing::Range(0, shares));

TEST_P(OneFightForAllEyes, monsters) { play(meetMonsters, GetParam()); }
TEST_P(OneFightForAllEyes, bosses) { play(meetBosses, GetParam()); }
TEST_P(OneFightForAllEyes, things) { play(handleThings, GetParam()); }
TEST_P(OneFightForAllEyes, places) { play(changePlaces, GetParam()); }

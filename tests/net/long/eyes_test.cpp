// Everything in the game does all that it can in front of a host and a guest. Both must see the
// same, and nothing may hurt them without a visible warning.
// Set ONLY='Rat|Door' to run only templates and places whose names match.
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

// --- Templates to test ---

// Returns the names of shared templates. Those in lower case are only templates for others.
std::vector<std::string> templates(bool (*isMeant)(const SceneObject&)) {
  std::vector<std::string> names;
  for (const auto& model : engine::resources::all<SceneObject>())
    if (model->get<engine::net::Entity>() && !std::islower(model->templateName()[0]) &&
        isMeant(*model))
      names.push_back(model->templateName());
  return names;
}

// Objects that are left out, by path.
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

// --- Actions ---

struct Turn {
  Partner& partner;
  const std::string name;  // of the template being tested
  Eyes eyes;
  const bool isHost = partner.number == 0;
  const Vec2 aside{isHost ? -1.f : 1.f, 0};  // the players stand on both sides

  void run(double seconds) {
    for (int frames = int(seconds / eyesFrame); frames > 0; --frames) {
      mine().HP = mine().HP_max();
      partner.frame();
      eyes.look();
      // Effects that the hero already has may hurt him without a warning.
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
  // The guest reduces the monster's health to this share while the host watches.
  void wound(float left) {
    const auto foe = monster();
    if (!foe) return;
    const float damage = left > 0 ? foe->HP - left * foe->HP_max() : 10 * foe->HP_max();
    // Guests cannot hurt creatures on their own side, so the host does that.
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

// A used altar cannot be used again.
bool isSpent(const UsableObject& used) {
  const auto altar = used.get<Altar>();
  return altar && altar->used;
}

// One player uses the object, and the other watches.
void use(Turn& turn, const SceneObject& thing, bool isMine) {
  for (const auto& used : thing.getAllInChildren<UsableObject>()) {
    // These lead to other places.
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

// Each player steps on the object and uses it. Then the guest breaks it.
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

// Fights would take a different course in each game.
void slayMonsters(Turn& turn) {
  for (const auto& monster : engine::findAll<Mob>())
    if (turn.isHost && monster && monster->alive)
      monster->SetDamage(
          10 * monster->HP_max(),
          {.source = mine().ctrl, .ignoreShield = true, .ignoreDefencePersent = 100});
  turn.run(1);
}

// Returns two objects of each kind, in the same order for all players.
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

// Returns the walls that can be reached, in the same order for all players.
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

// Compares the walkable cells, and the state of all objects.
void compareFloor(Turn& turn) {
  agree(turn.partner, turn.name, [] { return cellsOfFloor() + "\n" + census(); });
}

// The players use and break things in turns, or the host does it all.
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

// Leaves through a gate that can be used once, and returns to the changed floor.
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

// Places everything that can be used or broken.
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

// Each player uses one crystal of a pair.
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

// The guest arrives after everything has happened.
void comeLate(Turn& turn) {
  enter(turn.partner, "_shop");
  enter(turn.partner, turn.name, [&] {
    mine().Immortal = true;
    const Vec2 start = mine().object().position();  // objects far away are inactive
    if (turn.name == arena) bringAll();
    slayMonsters(turn);
    change(turn, true);
    slayMonsters(turn);
    turn.stand(start);
    turn.run(6);  // until everything has come to rest
  });
  turn.run(2);
  turn.eyes = Eyes(true);
  turn.run(2);
  compareFloor(turn);
}

// --- Tests ---

constexpr int shares = 3;  // parts of each test, because one would take too long

class Show : public SharedShow {
 public:
  Show(Partner& partner, int share) : SharedShow(partner, exceptions), share_(share) {
    meetInRoom(partner, 2,
               {.hero = partner.number ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR});
    partner.pause = 1;
  }

  bool isNext() { return turns_++ % shares == share_; }  // whether this part runs the next turn

  // With a place, the object is already there.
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

// Bosses that appear on floors, and those with a place of their own.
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

class ContentLooksTheSame : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Shares, ContentLooksTheSame, testing::Range(0, shares));

TEST_P(ContentLooksTheSame, monsters) { play(meetMonsters, GetParam()); }
TEST_P(ContentLooksTheSame, bosses) { play(meetBosses, GetParam()); }
TEST_P(ContentLooksTheSame, things) { play(handleThings, GetParam()); }
TEST_P(ContentLooksTheSame, places) { play(changePlaces, GetParam()); }

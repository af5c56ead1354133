// One fight for all eyes: whatever the game has does all that it can before a host and a guest, and
// both must see the same. Nothing may hurt them that they did not see coming.
// ONLY='Rat|Door' before it plays only templates whose names fit.
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <regex>
#include <set>

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/session.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"
#include "game/net/custom_network.h"
#include "tests/meeting.h"
#include "tests/net/long/eyes.h"
#include "tests/party.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

const engine::GameOptions options{
    .content = "content", .baked = "baked", .headless = true, .frameSeconds = eyesFrame};
constexpr const char* arena = "_miniBoss_SUN_MONK";  // wide and bare, once its boss is gone
constexpr Vec2 centre{18, 13};

// What may differ, as patterns; an empty one fits all.
struct Exception {
  const char *who, *what, *why;
};
const Exception exceptions[] = {
    {"", "debris_|decal_puddle", "what lies about is drawn by lot"},
    {"", "particles (Blood|\\w*Chips|SlimeDrops|PumpkinPulp|bones|WallSparks)",
     "splashes are drawn by lot"},
    {"", "particles (embers|tongues|flakes|splinters|bubbles|drops)",
     "by what a blow hurts is known only where it is reckoned"},
    {"", "particles (PickUp|StealStamina)", "what a hero gains is shown to his player"},
    {"^BugDirt$", "decal_rubble", "what it digs as it comes is over before the others hear of it"},
};

bool mayDiffer(const std::string& who, const std::string& what) {
  return std::ranges::any_of(exceptions, [&](const Exception& one) {
    return std::regex_search(who, std::regex(one.who)) &&
           std::regex_search(what, std::regex(one.what));
  });
}

Character& mine() { return *GameManager::localHero(); }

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

// Each steps on it and uses it, then the guest breaks it.
void handle(Turn& turn) {
  const Vec2 away = centre + turn.aside * 4;
  turn.stand(away);
  if (turn.isHost) CustomNetwork::Instantiate(turn.name, centre);
  turn.run(0.7);
  for (const int who : {1, 0}) {
    const auto thing = turn.partner.number == who ? turn.thing() : nullptr;
    if (thing) turn.stand(Vec2(thing->position()) + Vec2{0.1f, -0.2f});
    turn.run(1.5);
    if (thing)
      for (const auto& used : thing->getAllInChildren<UsableObject>()) {
        // These take everybody elsewhere.
        if (!used || used->get<UO_Move_to_Location>() || used->get<UO_Stairs>()) continue;
        turn.stand(Vec2(used->object().position()) + Vec2{0.1f, -0.2f});
        turn.run(0.2);
        if (used) used->OnUse();
      }
    turn.run(1);
    turn.stand(away);
  }
  for (const float blow : {1.f, 100.f}) {
    if (const auto thing = turn.isHost ? nullptr : turn.thing())
      for (const auto& container : thing->getAllInChildren<Container>())
        if (container) container->SetDamage(blow, false, false, &mine().object());
    turn.run(0.8);
  }
}

// --- All turns ---

class Show {
 public:
  explicit Show(Partner& partner) : partner_(partner) {
    meetInRoom(partner, 2,
               {.hero = partner.number ? CharacterClasses::ARCHER : CharacterClasses::WARRIOR});
    partner.pause = 1;
  }

  void enter(const std::string& place) {
    goDownTogether(partner_, place, 5);
    mine().Immortal = true;
    mine().hpMax = 5000;
    partner_.run(1);
    mine().Immortal = false;
  }

  // What differs by chance does not do so five times. Whose place is named stands there already.
  void play(const std::string& name, void (*deed)(Turn&), const std::string& place = "") {
    if (const char* only = std::getenv("ONLY"); only && !std::regex_search(name, std::regex(only)))
      return;
    std::map<std::string, std::string> wrong;
    for (int tries = 0; tries < 5; ++tries) {
      if (place.empty()) clear();
      if (!place.empty() && tries > 0)
        for (const std::string& next : {std::string("_shop"), place}) enter(next);
      Turn turn{partner_, name, Eyes(!place.empty())};
      deed(turn);
      const auto told = partner_.exchange(name, turn.eyes.told());
      auto found = differences(told.at(0), told.at(1));
      std::erase_if(found, [&](const auto& one) {
        return mayDiffer(name, one.first) || (tries > 0 && !wrong.contains(one.first));
      });
      wrong = std::move(found);
      if (wrong.empty()) return;
    }
    for (const auto& [what, how] : wrong) faults_ += name + ": " + what + ": " + how + "\n";
  }

  void end() const {
    if (partner_.number == 0 && !faults_.empty())
      throw std::runtime_error("host and guest see different things:\n" + faults_);
  }

 private:
  // All that is shared but for the heroes and the run's own.
  void clear() {
    static const std::set<std::string> lasting{"DungeonManager", "PlayerInfo", "Puddle"};
    for (const auto& entity : engine::net::entities())
      if (entity && entity->isOwner() && !entity->object().get<Character>() &&
          !lasting.contains(entity->object().templateName()))
        engine::net::destroy(&entity->object());
    partner_.run(0.3);
  }

  Partner& partner_;
  std::string faults_;
};

// Of what is shared. Those in small letters are what others build on.
std::vector<std::string> templates(bool (*isMeant)(const SceneObject&)) {
  std::vector<std::string> names;
  for (const auto& model : engine::resources::all<SceneObject>())
    if (model->get<engine::net::Entity>() && std::isupper(model->templateName()[0]) &&
        isMeant(*model))
      names.push_back(model->templateName());
  return names;
}

void meetMonsters(Partner& partner) {
  Show show(partner);
  show.enter(arena);
  for (const std::string& name :
       templates([](const SceneObject& model) { return model.get<Mob>() && !model.get<BossAI>(); }))
    show.play(name, fightMonster);
  show.end();
}

// Those who are met on floors, and those who have a place of their own.
void meetBosses(Partner& partner) {
  Show show(partner);
  show.enter(arena);
  for (const std::string& name :
       templates([](const SceneObject& model) { return bool(model.get<BossAI>()); }))
    if (name.starts_with("H")) show.play(name, fightBoss);
  for (const std::string& place : engine::scenes::names())
    if (place.ends_with("Boss") || place.starts_with("_miniBoss")) {
      show.enter(place);
      show.play(BossAI::InstanceOnFloor->object().templateName(), fightBoss, place);
    }
  show.end();
}

void handleThings(Partner& partner) {
  Show show(partner);
  show.enter(arena);
  for (const std::string& name : templates([](const SceneObject& model) {
         const std::string path = engine::resources::pathOf(model);
         const std::string folder = path.substr(0, path.find('/'));
         // Whatever holds up walls needs some.
         return !model.get<Mob>() && !model.get<DestroyWall_Beam>() &&
                !model.get<DestroyableWall>() &&
                (folder == "Objects" || folder == "Usables" || folder == "Traps");
       }))
    show.play(name, handle);
  show.end();
}

}  // namespace

TEST(OneFightForAllEyes, monsters) {
  EXPECT_EQ(playInStep(options, {meetMonsters, meetMonsters}), "");
}
TEST(OneFightForAllEyes, bosses) { EXPECT_EQ(playInStep(options, {meetBosses, meetBosses}), ""); }
TEST(OneFightForAllEyes, things) {
  EXPECT_EQ(playInStep(options, {handleThings, handleThings}), "");
}

/*
 * Lets a host and a guest play together to check that states and events arrive with the values
 * they were sent with, and that false events and random packets of a guest leave the host's values
 * alone. Both sides compute the expected values from equal seeds, so they must walk the same
 * states and events in the same order. The guest confirms his steps with GlobalEvent_GetMoney,
 * which the host adds up as gold. Content must exist before playTogether, because the players
 * spawn from the templates it writes. The other tests pin numbers, names and log texts without a
 * second player.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/net/packet.h"
#include "engine/net/session_state.h"
#include "game/net/looks_net_controller.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/model.h"
#include "game/net/protocol/states.h"
#include "game/net/protocol/template_ids.h"
#include "tests/expect.h"
#include "tests/players.h"
#include "tests/scratch.h"

using engine::Ref;
using engine::SceneObject;

namespace {

std::vector<std::string> heard;

template <class Event>
class Notes : public net::Hears<Event> {
 public:
  void OnEvent(Event& event) override { heard.push_back(event.ToString()); }
};

template <class All>
struct Each;
template <class... Events>
struct Each<IgnoresAll<Events...>> {
  class Listener : public net::EntityListener, public Notes<Events>... {};
  // Calls action once per event type, with the type as template argument. The comma fold keeps the
  // order of the list, which matters because tellAll and hearAll draw their dice inside such
  // calls.
  static void event(auto action) { (action.template operator()<Events>(), ...); }
};

}  // namespace

class EntityWitness : public Each<AnyEvent>::Listener {};
COMPONENT(EntityWitness)

class RoomWitness : public GlobalEventListener {
 public:
  using GlobalEventListener::OnEvent;
  // The host waits for exact sums of this, so one give(1) too many would upset the steps of a
  // test.
  int gold = 0;

  void ConnectRequest(int request, const std::shared_ptr<net::Token>&) override {
    net::accept(request);
  }
  void OnEvent(GlobalEvent_GetMoney& event) override { gold += event.ValueGold(); }
};
COMPONENT(RoomWitness)

namespace {

// A folder with a template for each state, named after it.
struct Content {
  std::string path = newScratchFolder();
  static inline std::vector<std::string> states;

  Content() {
    // The static list outlives a Content; without this, the second test would append the same
    // names again.
    states.clear();
    for (const char* folder : {"/scenes", "/Objects"})
      std::filesystem::create_directories(path + folder);
    for (const NetDefinition& definition : netDefinitions()) {
      const auto properties = net::makeProperties(definition.typeId);
      if (!dynamic_cast<net::State*>(properties.get())) continue;
      states.emplace_back(definition.name);
      // The temporary stream closes the file at the end of the statement. DungeonState alone gets
      // false for isGuestsToo, and cheat tries to spawn it nevertheless.
      std::ofstream(path + "/Objects/" + states.back() + ".json")
          << R"({"components": [{"is": "EntityWitness"}, {"is": "engine::net::Entity", "stateClass": ")"
          << states.back()
          << "\", \"isGuestsToo\": " << (states.back() == "DungeonState" ? "false" : "true")
          << "}]}";
    }
  }
  ~Content() { std::filesystem::remove_all(path); }
};

// The witness is created before the network starts, so it is there when a ConnectRequest comes.
// The session is opened only once isHost holds. Callers keep the reference to read gold.
RoomWitness& host(Player& player) {
  auto& witness = engine::createObject("witness")->add<RoomWitness>();
  net::start(net::Role::Host);
  player.until("the host starts", [] { return net::isHost(); });
  net::createSession("room", nullptr, 2);
  return witness;
}

void leave(Player& player) {
  net::leave();
  player.until("the session ends", [] { return !net::isRunning(); });
}

void join(Player& player) {
  net::start(net::Role::Client);
  player.until("there is a room", [] { return !net::sessions().empty(); });
  net::join(net::sessions()[0]);
  player.until("the guest is let in", [] { return net::connected(); });
}

void give(int gold) {
  GlobalEvent_GetMoney event(net::GlobalTargets::Others);
  event.ValueGold(gold);
  event.Send();
}

Ref<net::Entity> make(const std::string& state) {
  return net::spawn(engine::resources::find<SceneObject>(state), {})->get<net::Entity>();
}

Ref<net::Entity> entityOf(int owner, const std::string& state) {
  for (const Ref<net::Entity>& entity : net::entities())
    if (entity->owner() == owner && entity->stateClass == state) return entity;
  return {};
}

// Fills the properties with random valid values. Equal dice give equal values.
void fill(const net::Properties& properties, std::mt19937& dice, const Ref<net::Entity>& entity) {
  // A text takes one number from the dice, the kinds in the last branch take three each, links and
  // triggers none. Equal results therefore need the same properties in the same order. A TokenLink
  // is left as it is.
  for (net::Property* property : properties.all()) {
    if (auto* text = dynamic_cast<net::Text*>(property)) {
      (*text)("Грот " + std::to_string(dice() % 1000));
    } else if (auto* link = dynamic_cast<net::EntityLink*>(property)) {
      (*link)(entity);
    } else if (auto* trigger = dynamic_cast<net::Trigger*>(property)) {
      (*trigger)();
    } else if (!dynamic_cast<net::TokenLink*>(property)) {
      net::Packet bits;  // taken from a random number, because some properties reject other values
      // Gives the property 96 bits to read from; a roll of 700, for example, is written as 100.0.
      for (int i = 0; i < 3; ++i) bits.write(float(dice() % 100000) / 7);
      net::Packet received(bits.bytes());
      property->read(received);
      if (auto* transform = dynamic_cast<net::Transform*>(property)) transform->jump();
    }
  }
}

std::string valuesOf(const net::Properties& properties) {
  std::string all;
  for (const net::Property* property : properties.all())
    all += property->path() + "=" + property->text() + "\n";
  return all;
}

// --- Honest players ---

void fillAll(unsigned seed) {
  // One generator runs through all states, so the values of a state depend on those filled before
  // it. waitForAll must loop in the same way.
  std::mt19937 dice(seed);
  for (const std::string& state : Content::states) {
    const Ref<net::Entity> entity = entityOf(1, state);
    fill(entity->state(), dice, entity);
  }
}

void waitForAll(Player& player, unsigned seed) {
  std::mt19937 dice(seed);
  for (const std::string& state : Content::states) {
    player.until("there is a " + state, [&] { return !!entityOf(1, state); });
    const Ref<net::Entity> entity = entityOf(1, state);
    // Filled apart from the live state, so that waiting does not change what has arrived. Links
    // get the guest's Ref to this entity, just as fillAll links an entity to itself.
    const auto expected = net::makeProperties(state);
    fill(*expected, dice, entity);
    player.until("all arrives of\n" + valuesOf(*expected),
                 [&] { return valuesOf(entity->state()) == valuesOf(*expected); });
  }
}

// Sends an event like the game, but always reliably.
template <class Event>
void raise(const Ref<net::Entity>& entity, auto prepare) {
  const auto send = [&](auto... how) {
    Event event(entity, how...);
    prepare(event);
    event.Send();
  };
  // Event types that let the caller choose are sent to everyone, reliably and in order, because
  // hearAll compares them by position. The others are built from the entity alone.
  if constexpr (std::is_constructible_v<Event, Ref<net::Entity>, net::EntityTargets,
                                        net::Reliability>)
    send(net::EntityTargets::Everyone, net::Reliability::ReliableOrdered);
  else
    send();
}

void tellAll(Player& player) {
  const RoomWitness& witness = host(player);
  for (const std::string& state : Content::states) make(state);
  fillAll(1);
  player.until("the guest knows all states", [&] { return witness.gold == 1; });
  // Filling again any earlier could replace the first values before the guest has seen them.
  fillAll(2);
  player.until("he has seen them change", [&] { return witness.gold == 2; });
  std::mt19937 dice(3);
  const Ref<net::Entity> creature = entityOf(1, "CreatureState");
  Each<AnyEvent>::event([&]<class Event>() {
    raise<Event>(creature, [&](Event& event) { fill(event, dice, creature); });
  });
  player.until("he has heard all events", [&] { return witness.gold == 3; });
  leave(player);
}

void hearAll(Player& player) {
  join(player);
  waitForAll(player, 1);
  std::set<std::string> triggers;
  // The callbacks are added after the entities have arrived, and before give(1) lets the host fill
  // them again, which raises the triggers once more.
  for (const Ref<net::Entity>& entity : net::entities())
    for (net::Property* property : entity->state().all())
      if (auto* trigger = dynamic_cast<net::Trigger*>(property))
        trigger->raised.add(entity.get(), std::function<void()>([&triggers, trigger] {
                              triggers.insert(trigger->path());
                            }));
  give(1);
  waitForAll(player, 2);
  // The set holds paths, so a trigger raised twice counts once; 14 different ones must come.
  player.until("all triggers are raised", [&] { return triggers.size() == 14; });
  give(1);
  std::mt19937 dice(3);
  std::vector<std::string> expected;
  const Ref<net::Entity> creature = entityOf(1, "CreatureState");
  // Rebuilds the events with the host's seed and order but does not send them. Their texts can
  // still be compared, since ToString shows the values as they will arrive.
  Each<AnyEvent>::event([&]<class Event>() {
    Event event;
    fill(event, dice, creature);
    expected.push_back(event.ToString());
  });
  player.until("all events", [&] { return heard.size() == expected.size(); });
  for (std::size_t i = 0; i < expected.size(); ++i)
    expect(heard[i] == expected[i], heard[i] + " is " + expected[i]);
  give(1);
  player.until("the host leaves", [] { return !net::connected(); });
}

// --- A cheater ---

void beCheated(Player& player) {
  const RoomWitness& witness = host(player);
  std::mt19937 dice(1);
  std::vector<Ref<net::Entity>> own;
  std::string before, after, believed;
  for (const char* state : {"CreatureState", "PlayerInfo", "DungeonState"}) {
    own.push_back(make(state));
    fill(own.back()->state(), dice, own.back());
    before += valuesOf(own.back()->state());
  }
  player.until("the guest has lied", [&] { return witness.gold == 1; });
  // Takes the name between the opening bracket and the first space or closing bracket: in
  // [Event_OnRoll] that is at 13, so 12 letters are cut out.
  for (const std::string& event : heard)
    believed += event.substr(1, event.find_first_of(" ]") - 1) + " ";
  // The first two are the ones cheat raises with objects of his own. He raises both types again in
  // his loop over all events, now linked to the host's creature, and those must not be heard.
  expect(believed ==
             "Event_OnGetDamage Event_CreatureSetAsControlled Event_OnUseUO Event_OnGetItem "
             "Event_ContainerDamage Event_ShowPopup "
             "Event_CharChangeEquip GlobalEvent_GetMoney GlobalEvent_GetXP GlobalEvent_PlayerSpawn "
             "Event_CreatureAddEffect Event_ChangeBloodType GlobalEvent_ForceDungRequest "
             "GlobalEvent_ReturnToTheFortress Event_WallDamage ",
         "only what everybody may say is heard, not " + believed);
  expect(!entityOf(2, "DungeonState"), "a guest has no floors");
  make("ArrowState");  // tells the guest to continue

  player.until("he has talked nonsense", [&] { return witness.gold == 2; });
  for (const Ref<net::Entity>& entity : own) after += valuesOf(entity->state());
  expect(before == after, "what is the host's stays as it was");
  const auto& guest = entityOf(2, "PlayerInfo")->state<PlayerInfo>();
  expect(guest.Index() <= 4 && guest.ColorIndex() <= 12 && guest.ClassIndex() <= 6 &&
             guest.BaseLvl() >= 1,
         "the guest's own values keep to their ranges");
  leave(player);
}

void cheat(Player& player) {
  join(player);
  player.until("he sees the host's things", [] { return net::entities().size() == 3; });
  const Ref<net::Entity> victim = entityOf(1, "CreatureState"), own = make("PlayerInfo");
  const Ref<net::Entity> bomb = make("ArrowState");
  // A guest may hit and tame the host's creatures with his own objects, even if they are gone.
  raise<Event_OnGetDamage>(victim, [&](Event_OnGetDamage& event) {
    event.Source(bomb);
    // Destroyed after Source has taken it and before Send, so the event names an object that is
    // already gone.
    engine::destroy(Ref<SceneObject>(&bomb->object()));
  });
  raise<Event_CreatureSetAsControlled>(victim, [&](Event_CreatureSetAsControlled& event) {
    event.Controlled(true);
    event.Wizard(own);
  });
  Each<AnyEvent>::event([&]<class Event>() {
    raise<Event>(victim, [&](Event& event) {
      for (net::Property* property : event.all()) {
        if (auto* link = dynamic_cast<net::EntityLink*>(property)) (*link)(victim);
        if (auto* flag = dynamic_cast<net::Bool*>(property)) (*flag)(true);
      }
    });
  });
  // Content has written false here. With the flag changed in the guest's template, he can try the
  // spawn, and beCheated checks that the host sees no such entity of his.
  engine::resources::find<SceneObject>("DungeonState")->get<net::Entity>()->isGuestsToo = true;
  make("DungeonState");
  give(1);
  player.until("the host has seen it", [] { return !!entityOf(1, "ArrowState"); });

  constexpr std::uint32_t update = 2;
  std::mt19937 dice(1);
  // Odd rounds send updates of his own entity with a well-formed head, even rounds a random kind
  // from 0 to 7 with the id of the host's creature. Up to 199 random bits follow. The fixed seed
  // rolls the same dice in each run.
  for (int i = 0; i < 5000; ++i) {
    const bool aboutHimself = i % 2;
    net::Packet packet;
    packet.writeBits(aboutHimself ? update : dice() % 8, 3);
    if (aboutHimself) {
      packet.writeBits(0, 17);  // the step
      packet.writeCount(own->id() & 0xfffff);
      packet.writeCount(dice() % 200);
    } else {
      packet.writeBits(victim->id(), 32);
    }
    for (int bits = int(dice() % 200); bits > 0; --bits) packet.writeBits(dice(), 1);
    net::post(net::hostNumber, packet);
  }
  give(1);
  player.until("the host leaves", [] { return !net::connected(); });
}

}  // namespace

TEST(Protocol, carriesEveryStateAndEventAsItIs) {
  const Content content;
  EXPECT_EQ(playTogether({.content = content.path, .headless = true}, {tellAll, hearAll}), "");
}

TEST(Protocol, ignoresEventsRaisedInAnothersName) {
  const Content content;
  // Expected once from each player. The whole text is compared, so a complaint about another event
  // fails the test too.
  const std::string dropped =
      "A message of player 2 was dropped: he has no right to raise AttackEvent_Spd\n";
  EXPECT_EQ(playTogether({.content = content.path, .headless = true}, {beCheated, cheat}),
            "player 1: " + dropped + "player 2: " + dropped);
}

// Changed numbers would break games with players whose version is older.
TEST(Protocol, neverRenumbersAnything) {
  // Entry i is the number of properties of type i + 1: type 1 has 8, type 2 has 2.
  constexpr int properties[] = {8,  2, 0,  20, 1, 3,  3, 4,  1, 4,  2,   2,  6,   2,  2,  0,   4,
                                2,  3, 0,  1,  1, 2,  2, 0,  6, 8,  24,  10, 1,   27, 32, 193, 32,
                                12, 2, 71, 41, 2, 3,  4, 11, 4, 10, 256, 53, 128, 4,  2,  2,   1,
                                3,  2, 13, 7,  6, 15, 1, 4,  2, 3,  3,   4,  0,   3,  16};
  std::set<std::string_view> names, keys;
  for (int i = 0; i < int(std::size(properties)); ++i) {
    const NetDefinition& definition = netDefinitions()[std::size_t(i)];
    EXPECT_EQ(definition.typeId, i + 1);
    EXPECT_EQ(int(net::makeProperties(i + 1)->all().size()), properties[i]) << definition.name;
    names.insert(definition.name);
    keys.insert(definition.typeKey);
  }
  // Fails on duplicate names, and also when a definition was added without an entry in the table
  // above, because the loop runs over the table.
  EXPECT_EQ(names.size(), netDefinitions().size());
  EXPECT_EQ(keys.size(), netDefinitions().size());

  const auto& templates = netPrefabs();
  EXPECT_EQ(std::set(templates.begin(), templates.end()).size(), 499u);
  EXPECT_EQ(templates[0], "MiniBoss_BUTCHER_Variant_from_hero_");
  EXPECT_EQ(templates[18], "DungeonManager");
  EXPECT_EQ(templates[498], "PoisonMonster");
}

// The parts and animator parameters of creatures are sent by numbers that follow from their
// templates. With other numbers, guests would see wolves without bodies. So if this fails, raise
// the version in content/ui/camp/fortress.json, and put the new sum here.
TEST(Protocol, numbersTheLooksOfCreaturesAsBefore) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  std::string names;
  // A std::function, because the lambda calls itself. Parts come before their children and
  // inactive ones get a minus, so a change of order or activity changes the sum.
  const std::function<void(const SceneObject&)> addParts = [&](const SceneObject& whole) {
    for (const SceneObject* part : whole.children()) {
      names += part->name + (part->isActive() ? " " : "- ");
      addParts(*part);
    }
  };
  for (const auto& creature : engine::resources::all<LooksNetController>()) {
    addParts(creature->object());
    const auto animator = creature->get<engine::Animator>();
    for (auto graph = animator ? animator->graph : nullptr; graph; graph = graph->builtOn)
      for (const auto& parameter : graph->parameters) names += parameter.name + " ";
  }
  std::uint32_t sum = 0;
  // Multiplies by 31 and wraps at 32 bits: "ab" gives 97 * 31 + 98 = 3105. The cast makes bytes
  // above 127 count the same whether char is signed or not.
  for (const char each : names) sum = sum * 31 + std::uint8_t(each);
  EXPECT_EQ(sum, 2270093363u);
}

TEST(Protocol, namesABossesAttacksByTheirCodes) {
  EXPECT_EQ(AttackEvent_BossAttack::codeOf("atckKus"), 10);
  EXPECT_EQ(AttackEvent_BossAttack::attackOf(17), "atck360");
  EXPECT_EQ(AttackEvent_BossAttack::codeOf("dance"), 0);
  EXPECT_EQ(AttackEvent_BossAttack::attackOf(255), "");
}

// The log shows 48, the value that will be sent, and not the 99 that was set. hearAll depends on
// this when it compares its unsent events with received ones.
TEST(Protocol, writesEventsIntoTheLogAsTheyWillArrive) {
  AttackEvent_Spd attack;
  attack.AttackIndex(99);
  attack.Pressed(true);
  EXPECT_EQ(attack.ToString(), "[AttackEvent_Spd AttackIndex=48 Pressed=True]");
  EXPECT_EQ(Event_OnRoll().ToString(), "[Event_OnRoll]");
}

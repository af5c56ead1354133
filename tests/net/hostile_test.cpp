/*
 * Two games play in step while one of them, first the host and then the guest, sends garbage about
 * the objects he owns and in events about creatures. After each round, both games check that every
 * creature they hold still has a sensible place, size and angle, and a failed check throws. The
 * random choices come from a generator seeded with the player's number. Both games must walk
 * through the same loops, since their runs and meetings belong together.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/assets/resources.h"
#include "engine/net/packet.h"
#include "engine/scene/scene.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/net/creature_net_controller.h"
#include "game/net/protocol/events.h"
#include "tests/meeting.h"
#include "tests/party.h"

using engine::Ref;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

// Sets a property to the end of its range, to a value beyond, or to anything.
void distort(net::Property& property, std::mt19937& dice) {
  // The dice give a kind from 0 to 7. Kinds 0 to 4 pick from this table, so 3 writes 3.4e38f,
  // close to the largest float; 5 writes only zero bits, 6 only set bits, which read as a float
  // are not a number, and 7 writes random words.
  constexpr float numbers[] = {0, -1, 1e-38f, 3.4e38f, -3.4e38f};
  const unsigned kind = dice() % 8;
  net::Packet bits;
  for (int i = 0; i < 4; ++i)
    if (kind < std::size(numbers))
      bits.write(numbers[kind]);
    else
      bits.writeBits(kind == 5 ? 0 : kind == 6 ? ~0u : std::uint32_t(dice()), 32);
  // The property reads the bits as if they had come over the net. If it refuses them, it stays in
  // the game and the next one has its turn.
  try {
    net::Packet received(bits.bytes());
    property.read(received);
  } catch (const net::Nonsense&) {
  }
  if (auto* place = dynamic_cast<net::Transform*>(&property)) place->jump();
}

// From now on, the others get nonsense about this object.
void lieAbout(net::Entity& entity, std::mt19937& dice) {
  // The liar's creature is first cut loose from its state: animator, transform and controller let
  // go of it, so the distorted values no longer belong to a creature in his own game.
  if (auto* state = dynamic_cast<CreatureState*>(&entity.state())) {
    state->animator({});
    state->CreatureTransform.bind({});
    entity.get<CreatureNetController>()->creature = {};
  }
  for (net::Property* property : entity.state().all())
    if (dice() % 2) distort(*property, dice);
}

template <class Event>
void shout(const Ref<net::Entity>& entity, std::mt19937& dice) {
  // The event is filled property by property, since it must name an existing hero to get past the
  // first look, while its other values are garbage.
  Event event(entity);
  for (net::Property* property : event.all())
    if (auto* link = dynamic_cast<net::EntityLink*>(property))
      (*link)(GameManager::localHero()->object().get<net::Entity>());  // others accept his own hero
    else
      distort(*property, dice);
  event.Send();
}

void expectValid(const engine::SceneObject& object) {
  const engine::Vec3 at = object.position(), size = object.localScale();
  // The comparison is negated because a number that is not a number compares as false with
  // everything: "at least 1e6" would let it through, "not below 1e6" catches it.
  for (const float number : {at.x, at.y, at.z, size.x, size.y, object.angle()})
    if (!(std::abs(number) < 1e6f)) throw std::runtime_error(object.name + " is nowhere");
}

// First the host lies about all his monsters, then a guest lies.
void playWithLiars(Partner& partner) {
  std::mt19937 dice(unsigned(partner.number));
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  partner.pause = 2;
  if (partner.number == 0)
    for (const char* boss : {"Bosses/MiniBoss_BUTCHER", "Bosses/pumpkinHead"})
      engine::spawn(engine::resources::find<engine::SceneObject>(boss),
                    {GameManager::localHero()->object().position()});
  partner.run(1);
  for (int liar = 0; liar < 2; ++liar) {
    for (int lies = 0; lies < 15; ++lies) {
      if (partner.number == liar)
        for (const Ref<net::Entity>& entity : net::entities()) {
          // He distorts only the states of objects he owns, but sends events about creatures of
          // either side, for about one in ten each round. The last two events go out only for his
          // own.
          if (entity->isOwner()) lieAbout(*entity, dice);
          if (!dynamic_cast<CreatureState*>(&entity->state()) || dice() % 10) continue;
          shout<Event_OnGetDamage>(entity, dice);
          shout<Event_CreatureAddEffect>(entity, dice);
          shout<Event_CreatureSetAsControlled>(entity, dice);
          shout<Event_ShowPopup>(entity, dice);
          if (!entity->isOwner()) continue;
          shout<Event_SendMobStats>(entity, dice);
          shout<AttackEvent_Spd>(entity, dice);
        }
      partner.run(0.1);
      for (const auto& creature : engine::findAll<Creature>()) expectValid(creature->object());
    }
    partner.meet("all have heard " + std::to_string(liar));
  }
}

}  // namespace

TEST(Hostile, numbersHarmNobodysGame) {
  EXPECT_EQ(playInStep(options, {playWithLiars, playWithLiars}), "");
}

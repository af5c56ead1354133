#include <random>

#include "engine/assets/resources.h"
#include "engine/net/link.h"
#include "engine/net/packet.h"
#include "tests/engine_net/support.h"

namespace {

// A message with a valid start and a random rest, about the guest's object or sometimes the host's.
std::string almostRight(std::mt19937& random, std::uint32_t kind, std::uint32_t object) {
  constexpr std::uint32_t create = 0, update = 2, event = 3, host = 1, guest = 2;
  net::Packet packet;
  packet.writeBits(kind, 3);
  if (kind == update) {
    packet.writeBits(random(), 17);
    packet.writeCount(object);
    packet.writeCount(std::uint32_t(random() % 200));
  } else {
    packet.writeBits((random() % 4 ? guest : host) << 20 | object, 32);
  }
  if (kind == create) {
    packet.writeBits(1, 12);  // a crate
    for (int i = 0; i < 4; ++i) packet.write(float(random() % 100));
    packet.writeBits(std::uint32_t(random()), 25);  // its position
    for (int texts = random() % 2 ? 41 : 0; texts > 0; --texts) packet.write("x");
  }
  if (kind == event) packet.writeBits(2, 8);
  const int rest = int(random() % 200);
  for (int i = 0; i < rest; ++i) packet.writeBits(random(), 1);
  return packet.bytes();
}

}  // namespace

TEST_F(Online, survivesWhateverAGuestSends) {
  net::sharedTemplates({"crate"});
  net::start(net::Role::Host);
  ASSERT_TRUE(until([] { return net::isHost(); }));
  net::createSession("open house", nullptr, 2);
  ASSERT_TRUE(until([&] { return door.rooms == 1; }));
  const net::server::Answer answer = ask("/rooms/join", R"({"id": "open house"})");
  ASSERT_EQ(answer.status, 200);
  net::Link guest = linkBy(answer, "no token at all");
  ASSERT_TRUE(until([&] {
    guest.receive();
    return door.guests == 1;
  }));

  const engine::Ref<engine::SceneObject> own =
      net::spawn(engine::resources::find<engine::SceneObject>("crate"), {});
  own->get<Crate>()->state().label("mine");
  std::mt19937 random(1);
  Crate::all = 0;
  for (std::uint32_t i = 0; i < 5000; ++i) {
    std::string bytes(random() % 20, 0);
    for (char& c : bytes) c = char(random());
    if (i % 4) bytes = almostRight(random, random() % 8, random() % 10);
    if (i % 50)
      guest.post(int(i % 3), bytes, i % 2);
    else  // not even a valid bundle
      guest.send({services::Frame::Kind::Data, std::uint16_t(i % 3), bytes});
    if (i % 20) continue;
    guest.flush();
    guest.receive();
    game.frame();
  }
  // Only the host may accept players. A guest who tries it is disconnected, with all his objects.
  guest.send({services::Frame::Kind::Accept, 1});
  EXPECT_TRUE(until([&] {
    guest.receive();
    return guest.isClosed() && net::peerCount() == 0;
  }));
  game.frame();
  EXPECT_GT(Crate::all, 3) << "some of it made sense";
  EXPECT_TRUE(net::isHost() && net::entities().size() == 1);
  ASSERT_TRUE(own) << "only its owner can take it away";
  EXPECT_EQ(own->get<Crate>()->state().label(), "mine");
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

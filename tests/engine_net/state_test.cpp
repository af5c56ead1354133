#include <gtest/gtest.h>

#include "engine/net/packet.h"
#include "engine/net/state.h"

namespace net = engine::net;

namespace {

class Body : public net::Properties {
 public:
  using Properties::Properties;
  net::Float health{*this, "health", {0, 2048, 0.1f}};
  net::Array<net::Int> marks{*this, "marks", 2, engine::Int2{1, 32}};
};

class Everything : public net::Properties {
 public:
  net::Int level{*this, "level", {1, 32}};
  net::Float damage{*this, "damage", {0, 2048, 0.1f}};
  net::Float speed{*this, "speed", net::wholeFloat};
  net::Vector place{*this, "place", {-64, 447, 1}, {-64, 447, 1}};
  net::Text name{*this, "name"};
  Body body{*this, "body"};
  net::Array<Body> limbs{*this, "limbs", 2};
};

}  // namespace

TEST(Properties, keepTheirRangesAndTravelAsExactlyAsTheySay) {
  Everything mine, theirs;
  const struct { int level, kept; } levels[] = {{0, 1}, {7, 7}, {40, 32}};
  for (auto [level, kept] : levels) {
    mine.level(level);
    EXPECT_EQ(mine.level(), kept);
  }
  mine.damage(12.34f);
  mine.speed(-1.2345f);
  mine.place({500, -3.4f, 7});
  mine.name("Грот, Ñandú");
  mine.body.health(5000);
  mine.limbs[1].marks[0](9);

  net::Packet packet;
  for (const net::Property* property : mine.all()) property->write(packet);
  net::Packet received(packet.bytes());
  for (net::Property* property : theirs.all()) property->read(received);
  EXPECT_LT(received.left(), 8);

  EXPECT_EQ(theirs.level(), 32);
  EXPECT_FLOAT_EQ(mine.damage(), 12.34f);
  EXPECT_FLOAT_EQ(theirs.damage(), 12.3f);
  EXPECT_EQ(theirs.speed(), -1.2345f);
  EXPECT_EQ(theirs.place(), engine::Vec3(447, -3, 0));
  EXPECT_EQ(theirs.name(), "Грот, Ñandú");
  EXPECT_FLOAT_EQ(theirs.body.health(), 2048);
  EXPECT_EQ(theirs.limbs[1].marks[0](), 9);

  net::Packet beyond;  // with a value outside its range
  beyond.writeBits(0x7fff, 15);
  net::Packet tooMuch(beyond.bytes());
  theirs.damage.read(tooMuch);
  EXPECT_EQ(theirs.damage(), 2048);

  EXPECT_EQ(mine.body.health.path(), "body.health");
  EXPECT_EQ(mine.limbs[1].marks[0].path(), "limbs[].marks[]");
}

TEST(Properties, takeNoMoreBitsThanTheirRangesNeed) {
  const struct {
    net::Range range;
    int bits;
  } cases[] = {{{0, 0, 0}, 0},        {{0, 2048, 0.1f}, 15},     {{0, 6.35f, 0.05f}, 7},
               {{-1, 2.1f, 0.1f}, 5}, {{-64, 64, 0.05f}, 12},    {{0, 360, 0.05f}, 13},
               {{-64, 447, 1}, 9},    {{-180, 331.5f, .5f}, 10}, {net::wholeFloat, 32}};
  for (const auto& [range, bits] : cases)
    EXPECT_EQ(range.bits(), bits) << range.least << " to " << range.most;
}

TEST(Packet, refusesNonsense) {
  const std::string infinity{0, 0, char(0x80), 0x7f}, shortText{9, 0, 'a'},
      brokenText{2, 0, char(0xc3), 'a'};
  EXPECT_THROW(net::Packet("abc").readInt(), net::Nonsense);
  EXPECT_THROW(net::Packet(infinity).readFloat(), net::Nonsense);
  EXPECT_THROW(net::Packet(shortText).readText(), net::Nonsense);
  EXPECT_THROW(net::Packet(brokenText).readText(), net::Nonsense);

  net::Packet packet;
  packet.write(std::string(65534, 'x') + "é");  // one byte too long: drops the whole é
  EXPECT_EQ(net::Packet(packet.bytes()).readText().size(), 65534u);
}

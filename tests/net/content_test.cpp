#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/listener.h"
#include "tests/players.h"

namespace net = engine::net;
using engine::Ref;
using engine::SceneObject;

class OpenHouse : public net::GlobalListener {
 public:
  void ConnectRequest(int request, const std::shared_ptr<net::Token>&) override {
    net::accept(request);
  }
};
COMPONENT(OpenHouse)

namespace {

// Of every kind that needs no run around it.
constexpr std::string_view things[] = {
    "DungeonManager", "PlayerInfo", "CharacterWarrior", "Rat",       "BeaconArrow",
    "Barrel",         "Door_Wood",  "Candles",          "_DropItem", "Puddle"};

void show(Player& player) {
  std::vector<Ref<SceneObject>> models;
  for (const std::string_view name : things)
    models.push_back(engine::resources::find<SceneObject>(name));
  engine::createObject("door")->add<OpenHouse>();
  net::start(net::Role::Host);
  player.until("the host starts", [] { return net::isHost(); });
  net::createSession("room", nullptr, 2);
  float x = 0;
  for (const Ref<SceneObject>& model : models) {
    const Ref<SceneObject> thing = net::spawn(model, {x += 4, 0});
    thing->name = "mine";  // the others still know what it is
  }
  player.until("the guest comes", [] { return net::peers() == 1; });
  player.until("he has seen all", [] { return net::peers() == 0; });
}

void look(Player& player) {
  net::start(net::Role::Client);
  player.until("there is a room", [] { return !net::sessions().empty(); });
  net::join(net::sessions()[0]);
  for (const std::string_view name : things)
    player.until("there is a " + std::string(name), [&] {
      return std::ranges::any_of(net::entities(), [&](const Ref<net::Entity>& entity) {
        return entity->object().templateName() == name;
      });
    });
  net::leave();
  player.until("he is gone", [] { return !net::isRunning(); });
}

}  // namespace

TEST(SharedContent, isThereForOtherPlayersToo) {
  EXPECT_EQ(playTogether({.content = engine::besideProgram("content"),
                          .baked = engine::besideProgram("baked"),
                          .headless = true},
                         {show, look}),
            "");
}

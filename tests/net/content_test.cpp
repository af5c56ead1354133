#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

#include "engine/assets/resources.h"
#include "engine/net/entity.h"
#include "engine/net/listener.h"
#include "engine/scene/game.h"
#include "engine/storage/files.h"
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

// Objects of all kinds that don't need a run around them.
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
    thing->name = "mine";  // the name must not matter to other players' games
  }
  player.until("the guest comes", [] { return net::peerCount() == 1; });
  player.until("he has seen all", [] { return net::peerCount() == 0; });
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

// Adds all files that a file refers to, directly or indirectly, except those that it only copies.
void collect(const std::string& name, std::set<std::string>& read, std::set<std::string>& named) {
  static const std::regex path(R"re(("base": )?"(\w+/[^"]+)")re");
  const std::string file = engine::besideProgram("content/" + name + ".json");
  if (!std::filesystem::exists(file) || !read.insert(name).second) return;
  const std::string text = engine::files::read(file).value_or("");
  for (std::sregex_iterator found(text.begin(), text.end(), path), end; found != end; ++found) {
    if (!(*found)[1].matched) named.insert((*found)[2]);
    collect((*found)[2], read, named);
  }
}

}  // namespace

// Guests must be able to share all of these, or only they would see their spells and companions.
TEST(SharedContent, letsGuestsBringAllThatHeroesAndCompanionsUse) {
  namespace fs = std::filesystem;
  const fs::path content = engine::besideProgram("content");
  std::set<std::string> read, used;
  for (const char* folder :
       {"Heroes", "Skills", "Items", "ItemEffects", "Perks", "Effects", "DB/PetSkills", "Mobs"})
    for (const fs::path& file : fs::recursive_directory_iterator(content / folder))
      if (file.extension() == ".json") {
        const std::string name = fs::relative(file, content).replace_extension().string();
        used.insert(name);
        collect(name, read, used);
      }
  const engine::Game game(
      {.content = content.string(), .baked = engine::besideProgram("baked"), .headless = true});
  int shared = 0;
  for (const std::string& name : used) {
    const auto model = engine::resources::find<SceneObject>(name);
    const auto entity = model ? model->get<net::Entity>() : nullptr;
    if (!entity || engine::resources::pathOf(*model) != name) continue;  // another with this name
    EXPECT_TRUE(entity->isGuestsToo) << name;
    ++shared;
  }
  EXPECT_GT(shared, 100);
}

TEST(SharedContent, isThereForOtherPlayersToo) {
  EXPECT_EQ(playTogether({.content = engine::besideProgram("content"),
                          .baked = engine::besideProgram("baked"),
                          .headless = true},
                         {show, look}),
            "");
}

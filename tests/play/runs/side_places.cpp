/*
 * Sends a strengthened hero from a catacombs floor into ambushes and lairs, and checks what
 * happens there and what he finds when he comes back. playThrough() lets a Player act until the
 * scene changes and returns the faults that were seen, while openGateTo() and use() take him
 * through a gate directly. After a change of place, arrive() has to run before the new place is
 * examined, because the managers and the hero are replaced. The plundering also ends and resumes
 * the game inside the lair, to show that loot is neither lost nor offered twice.
 */
#include "tests/play/runs/side_places.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/furnishing/dressing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"

using engine::Ref;
using resumed::run;

namespace {

constexpr const char* floorScene = "floor_catacombs";

std::string scene() { return engine::scenes::active()->name(); }

// An invulnerable hero shows whether the place can be won at all.
void strengthen() {
  run().Player_Mine()->Immortal = true;
  run().Player_Mine()->attackDamage = 40;
}

// Fights, loots and moves on, until he has left the place or the time is over.
std::vector<std::string> playThrough(SavedRun& saved, double minutes) {
  Player player;
  Witness witness;
  const std::string place = scene();
  const auto script = engine::findFirst<LocationManager>();
  bool isCleared = false, isHidden = script && script->secretChest;
  // Counts 3600 frames per minute, so 6 minutes are at most 21600 frames.
  for (int frame = 0; frame < minutes * 3600 && scene() == place; ++frame) {
    if (run().Player_Mine()) strengthen();  // the curtain makes him vulnerable again
    player.play();
    saved.game->frame();
    // Once the scene has changed, run() belongs to the next place. Skipping the rest keeps the
    // last values from the place that is judged here.
    if (scene() != place || !player.hero()) continue;
    witness.look(player);
    isCleared = run().floorWasCleared;
    isHidden = script && script->secretChest;
  }
  if (scene() == place) witness.faults.push_back("still there, " + player.doing());
  if (!isCleared) witness.faults.push_back("not cleared");
  // The script still held its chest in the last frame that was seen there.
  if (isHidden) witness.faults.push_back("its secret chest never came");
  for (int frame = 0; frame < 12; ++frame) {  // releases all buttons
    player.play();
    saved.game->frame();
  }
  return witness.faults;
}

// Moves the hero next to the thing and gives the game 0.3 seconds to notice him. Then the key is
// held for 0.1 seconds and released, so that the next use is a new press.
void use(SavedRun& saved, const engine::Component& thing) {
  strengthen();
  run().Player_Mine()->object().position(thing.object().position() + engine::Vec3{0.2f, 0, 0});
  saved.game->run(0.3);
  for (const bool down : {true, false}) {
    engine::input::fake::key("E", down);
    saved.game->run(0.1);
  }
}

// Returns null if no such gate exists, so callers check the result or open the gate first.
Ref<UO_Move_to_Location> gateTo(const std::string& place) {
  for (const auto& gate : engine::findAll<UO_Move_to_Location>())
    if (gate->targetSceneID == place) return gate;
  return {};
}

void openGateTo(const std::string& place) {
  for (const auto& model : engine::resources::all<UO_Move_to_Location>())
    if (model->targetSceneID == place)
      engine::spawn(Ref(&model->object()), {run().Player_Mine()->object().position()});
}

}  // namespace

void sides::surviveAmbush(const char* ambush) {
  SCOPED_TRACE(ambush);
  SavedRun saved(3);
  saved.begin(floorScene, 6);
  Fading::LoadScene(ambush, false, true, false);
  // Both keys name the catacombs, which is also where the hero must be after the ambush. They are
  // set before arrive() runs the frames in which the ambush is loaded.
  for (const char* key : {keys::prevLocation, keys::loc})
    FileBasedPrefs::SetString(key, floorScene);
  ASSERT_TRUE(saved.arrive());
  const auto tile = engine::resources::find<engine::Tile>("Tiles/catacombsFloor");
  const auto dressed = engine::findAll<GenerateContextTilemap>();
  EXPECT_EQ(dressed.size(), 2u);  // floor and walls
  // The ambush must be dressed like the floor he came from: the first cell of both layers has to
  // show the catacombs' land.
  for (const auto& layer : dressed) {
    const auto& map = *layer->get<engine::Tilemap>();
    EXPECT_EQ(map.get(cellsOf(map).front())->land, tile->land);
  }
  EXPECT_GE(run().mobsGo.size(), 5);
  EXPECT_EQ(playThrough(saved, 6), std::vector<std::string>());
  // The last frames of playThrough() may already have loaded the floor. Then arrive() finds no
  // newer place and returns false, and the name of the scene decides.
  ASSERT_TRUE(saved.arrive() || scene() == floorScene);
  EXPECT_EQ(run().curDungLvl, 6);
}

void sides::plunderLair(const char* lair) {
  SCOPED_TRACE(lair);
  SavedRun saved(3);
  saved.begin(floorScene, 4);
  openGateTo(lair);
  // Recorded after the gate was opened, so that whatever the gate adds to the view is part of the
  // comparison.
  const resumed::Lines seen = resumed::sights();
  const std::size_t monsters = run().mobsGo.size();
  // Compares the floor with its first state and then enters the lair, so each call starts on the
  // floor and ends in the lair. The first call mainly serves as the entrance; the later ones
  // follow the resume and the plundering.
  const auto expectSameFloor = [&] {
    EXPECT_EQ(scene(), floorScene);
    EXPECT_EQ(resumed::differences(seen, resumed::sights()), "");
    EXPECT_EQ(run().mobsGo.size(), monsters);
    EXPECT_EQ(FileBasedPrefs::GetInt(keys::helloFromGates), 0);
    ASSERT_TRUE(gateTo(lair));
    use(saved, *gateTo(lair));
    ASSERT_TRUE(saved.arrive());
    ASSERT_EQ(scene(), lair);
  };
  // An ASSERT inside the lambda leaves only the lambda. This macro also stops the test.
  ASSERT_NO_FATAL_FAILURE(expectSameFloor());
  const std::size_t containers = engine::findAll<Container>().size();

  // If the game is closed there, the items that he took must stay his, and not be there again.
  run().Player_Mine()->AddItem(resumed::make("gladius"), {}, false, false);
  run().curMoney += 70;
  const auto purse = [] {
    return std::pair(run().curMoney, run().Player_Mine()->inventory.size());
  };
  const auto taken = purse();
  const auto axes = [] {
    return std::ranges::count_if(engine::findAll<ItemDrop>(), [](const Ref<ItemDrop>& drop) {
      return drop->item && drop->item->savingObjectPath.ends_with("warAxe");
    });
  };
  const auto plundered = Ref(&engine::findFirst<Container>()->object());
  // The axe takes the place of a container, whose position must be read before it is destroyed.
  resumed::make("warAxe")->CreateDrop(plundered->position(), false);
  engine::destroy(plundered);
  if (const auto altar = engine::findFirst<UO_Altar>()) altar->UO->OnUse();
  saved.end();
  // The game was closed in the lair, but it continues on the floor in front of the gate, as the
  // next call expects.
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(purse(), taken);
  ASSERT_NO_FATAL_FAILURE(expectSameFloor());
  // Exactly the destroyed container is missing: with 5 at first, 4 must be left.
  EXPECT_EQ(engine::findAll<Container>().size(), containers - 1);
  saved.game->run(0.2);
  EXPECT_EQ(axes(), 1);  // items that he left there must remain
  if (const auto altar = engine::findFirst<UO_Altar>()) EXPECT_TRUE(altar->used);
  EXPECT_FALSE(run().floorWasCleared);

  FileBasedPrefs::SetInt("bld_autoLoot", 1);  // the building's machine collects the remaining coins
  EXPECT_EQ(playThrough(saved, 12), std::vector<std::string>());
  ASSERT_TRUE(saved.arrive() || scene() == floorScene);
  ASSERT_NO_FATAL_FAILURE(expectSameFloor());
  EXPECT_EQ(engine::findAll<Mob>().size(), 0);
  EXPECT_LT(engine::findAll<Container>().size(), containers);
  EXPECT_TRUE(run().floorWasCleared);  // otherwise, it would be rewarded again
  for (const auto& container : engine::findAll<Container>())
    for (const auto& drop : container->droped)
      EXPECT_NE(drop->get<ItemDrop>()->effect, DropEffect::ADD_GOLD) << container->object().name;
  EXPECT_EQ(resumed::errors(), 0);
}

void sides::leaveReward(const char* lair) {
  SCOPED_TRACE(lair);
  SavedRun saved(3);
  saved.begin(floorScene, 4);
  openGateTo(lair);
  const auto enter = [&] {
    use(saved, *gateTo(lair));
    ASSERT_TRUE(saved.arrive());
    ASSERT_EQ(scene(), lair);
    saved.game->run(0.2);
  };
  ASSERT_NO_FATAL_FAILURE(enter());
  // Brings the reward at once, without a fight, so the visits differ only in leaving and entering.
  engine::findFirst<LocationManager>()->SpawnSecretChest();
  saved.game->run(0.2);
  // Includes the secret chest. A lower number later means that it was lost, a higher one that it
  // came again.
  const std::size_t chests = engine::findAll<Container>().size();
  // Starts at 2 because the hero has already entered once. The third visit shows that the chest
  // also survives a second return.
  for (int visit = 2; visit <= 3; ++visit) {
    // Inside the lair, the first gate found is his way out.
    use(saved, *engine::findFirst<UO_Move_to_Location>());
    ASSERT_TRUE(saved.arrive());
    ASSERT_NO_FATAL_FAILURE(enter());
    EXPECT_EQ(engine::findAll<Container>().size(), chests) << "visit " << visit;
  }
}

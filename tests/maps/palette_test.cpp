// Tests every object that map authors can place, on a map of its own.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/physics/path.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/editor/core/editor_manager.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/colours.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/placed/trap_values.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/hud/character_stats_ui.h"

using engine::Ref;
using engine::SceneObject;
using Category = QD_ScenarioObjectCategory;

namespace {

// This stand randomly has no torch, and the tomb is already open.
constexpr std::string_view useless[] = {"Usables/TorchStand", "Objects/SkeletonTombs_Opened"};

// These would end the map.
bool leadsAway(const UsableObject& use) {
  return use.get<UO_Stairs>() || use.get<UO_Move_to_Location>();
}

class Palette : public testing::Test {
 protected:
  static constexpr int apart = 6;
  static constexpr const char* twin = " 2";
  // Everything that the properties windows can set.
  static constexpr const char* settings = R"("containerHpConfigured": true, "containerHp": 3,
      "trapDamageConfigured": true, "trapDamage": 7, "trapDamageType": 7,
      "objectSpriteColorConfigured": true, "objectSpriteColorR": 0, "objectSpriteColorG": 255,
      "objectSpriteColorB": 0, "objectSpriteColorA": 255,
      "objectLightColorConfigured": true, "objectLightColorR": 0, "objectLightColorG": 255,
      "objectLightColorB": 0, "objectLightColorA": 255)";

  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  Ref<QD_ScenarioRuntime> runtime;
  Ref<Character> hero;

  static std::vector<std::string> pathsOf(Category category) {
    const auto palettes = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
    std::vector<std::string> paths;
    for (const auto& model : InEditor_ScenarioObjectCatalog::GetTemplates(palettes, category))
      if (!model->name.starts_with("_SYSTEM_")) paths.push_back(engine::resources::pathOf(*model));
    return paths;
  }

  // Places two of each object in rows, with its path as the id. The two are linked.
  void place(const std::vector<std::string>& paths) {
    const int columns = int(std::ceil(std::sqrt(float(2 * paths.size()))));
    const std::size_t side = std::size_t((columns + 1) * apart);
    const auto grid = [&](const std::string& tile) {
      const std::vector<std::string> row(side, tile);
      return fmt::format(
          "[{}]", fmt::join(std::vector(side, fmt::format("[{}]", fmt::join(row, ","))), ","));
    };
    std::vector<std::string> things, links;
    for (const std::string& path : paths) {
      for (const std::string& id : {path, path + twin}) {
        const int place = int(things.size());
        things.push_back(fmt::format(
            R"({{"x": {}, "y": {}, "sx": 100, "sy": 100, "path": "{}", "scenarioObjectId": "{}", {}}})",
            (place % columns + 1) * apart * 100, (place / columns + 1) * apart * 100, path, id,
            settings));
      }
      if (path.find("Ladder") != path.npos)
        links.push_back(
            fmt::format(R"({{"obj1": "{}", "obj2": "{}{}", "twoWay": true}})", path, path, twin));
    }
    FileBasedPrefs::SetString(
        keys::customMapDATA,
        fmt::format(R"({{"magic": "QDM", "formatVersion": 2,
            "manifest": {{"title": "Store", "width": {0}, "height": {0}, "layersCount": 1}},
            "payload": {{"grid": {{"width": {0}, "height": {0}, "layers": [{1}, {2}]}},
            "layers": [{{"layerId": "ground", "canMove": true, "speedModifier": 1}}],
            "spawnPoints": [{{"x": 200, "y": 200}}], "objects": [{3}], "connections": [{4}]}}}})",
                    side, grid("-1"), grid("0"), fmt::join(things, ","), fmt::join(links, ",")));
    if (hero) engine::destroy(Ref<SceneObject>(&hero->object()));  // he would be taken along
    engine::scenes::load("CUSTOM_MAP");
    game.run(0.5);
    ASSERT_TRUE(CustomMapManager::Current());
    runtime = CustomMapManager::Current()->scenarioRuntime;
    runtime->_debugLogsEnabled = true;
    hero = GameManager::localHero();
    hero->Immortal = true;
    GameManager::Instance->autoClearFloor = false;  // and no skill must be selected
  }

  Ref<SceneObject> thing(const std::string& id) {
    Ref<UniqueObjOnScene> found;
    return runtime->TryGetUniqueObjectForScenario(id, found) ? &found->object() : nullptr;
  }
  void edit(const std::string& id, QD_ActionData action) {
    action.editObjectUniqueId = id;
    runtime->ExecuteEditObjectAction(nullptr, std::make_shared<QD_ActionData>(std::move(action)));
  }
  static bool isWalkable(engine::Vec2 at) {
    return engine::PathGrid::Instance->isWalkable(
        {engine::toIntNearest(at.x), engine::toIntNearest(at.y)});
  }

  static void expectSettings(const Ref<SceneObject>& host, engine::Colour colour, float health,
                             float damage) {
    const auto box = host->getInChildren<Container>(SceneObject::Inactive::Include);
    if (box) EXPECT_EQ(box->hp, health);
    const auto harm = QD_TrapDamageEditorUtility::ReadValues(host);
    if (harm.sourceCount > 0) EXPECT_EQ(harm.damage, damage);
    const auto tint = QD_ObjectSpriteColorEditorUtility::ReadValues(host);
    if (tint.rendererCount > 0) EXPECT_EQ(tint.color, colour);
    if (QD_ObjectLightColorEditorUtility::HasEditableLightColor(host))
      EXPECT_EQ(QD_ObjectLightColorEditorUtility::ReadValues(host).color, colour);
  }

  void press(const char* key) {
    for (const bool down : {true, false}) {
      engine::input::fake::key(key, down);
      game.run(0.1);
    }
  }
  void expectUse(const std::string& id) {
    const auto use = thing(id)->getInChildren<UsableObject>();
    if (!use || std::ranges::count(useless, id) > 0) return;
    hero->object().position(use->object().position() + engine::Vec3(0, -0.5f, 0));
    game.run(0.2);
    for (const bool isOn : {false, true})
      edit(id, {.editObjectOperation = QD_EditObjectOperation::SetUsableObjectEnabled,
                .editObjectBoolParam = isOn});
    game.run(0.1);
    EXPECT_EQ(PlayerInputManager::Instance->offers[0].thing(), use);
    if (leadsAway(*use)) return;
    press("E");
    EXPECT_EQ(heard("On Object Interacted", id), 1);
    if (!GameManager::isInGame()) press("Escape");  // a window may have opened
  }

  // Counts the scenario's events of this kind.
  static int heard(const std::string& event, const std::string& id) {
    int times = 0;
    for (const engine::log::Line& line : engine::log::recent())
      times += line.text.find("Event emitted: " + event) != line.text.npos &&
               line.text.find("'" + id + "'") != line.text.npos;
    return times;
  }
};

}  // namespace

TEST_F(Palette, allItsThingsCanBeUsedEditedAndDestroyed) {
  using Operation = QD_EditObjectOperation;
  for (int category = int(Category::System); category <= int(Category::Other); ++category) {
    const auto paths = pathsOf(Category(category));
    place(paths);
    if (HasFatalFailure()) return;
    for (const std::string& path : paths) {
      SCOPED_TRACE(path);
      engine::log::forget();
      ASSERT_TRUE(thing(path));
      expectSettings(thing(path), {0, 1, 0, 1}, 3, 7);
      edit(path, {.editObjectOperation = Operation::EditProperties,
                  .editObjectPropertiesSnapshot = {.containerHpConfigured = true,
                                                   .containerHp = 5,
                                                   .trapDamageConfigured = true,
                                                   .trapDamage = 9,
                                                   .trapDamageType = 7,
                                                   .objectSpriteColorConfigured = true,
                                                   .objectSpriteColorR = 0,
                                                   .objectSpriteColorG = 0,
                                                   .objectSpriteColorB = 255,
                                                   .objectSpriteColorA = 255,
                                                   .objectLightColorConfigured = true,
                                                   .objectLightColorR = 0,
                                                   .objectLightColorG = 0,
                                                   .objectLightColorB = 255,
                                                   .objectLightColorA = 255}});
      expectSettings(thing(path), {0, 0, 1, 1}, 5, 9);
      expectUse(path);

      // Path finding must know about changes immediately.
      const engine::Vec2 at = thing(path)->position();
      const bool isOpen = isWalkable(at);
      for (const bool isThere : {false, true}) {
        edit(path, {.editObjectOperation = Operation::SetActive, .editObjectBoolParam = isThere});
        game.run(0.04);
        EXPECT_TRUE(isThere ? isOpen || !isWalkable(at) : isWalkable(at));
      }

      for (const std::string& one : {path, path + twin}) {
        const engine::Vec2 place = thing(one)->position();
        const auto box = thing(one)->getInChildren<Container>();
        if (box && one == path)
          box->SetDamage(box->hp + 1, false, false, &hero->object());
        else
          edit(one, {.editObjectOperation = Operation::DestroyObject});
        game.run(0.04);
        EXPECT_FALSE(thing(one));
        EXPECT_EQ(heard("On Object Destroyed", one), 1) << one;
        EXPECT_TRUE(isWalkable(place));
      }
      EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
    }
  }
}

#include "tests/editor/author.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/storage/pattern.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/maps/model/map_model.h"

Author::Author(const std::string& dataFolder)
    : game({.content = "content",
            .baked = "baked",
            .data = dataFolder,
            .headless = true,
            .seed = 1}) {
  engine::scenes::load("EDITOR_Scene_New");
  game.run(0.5);
}

Author::~Author() { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

void Author::makeMap() {
  if (!Visitor::find("newMapWindow")) hands.use("newMap");
  hands.use("newMapWindow/Btn_Create");
  game.run(0.3);
}

void Author::openMap(const std::string& name) {
  if (Visitor::find("newMapWindow")) makeMap();  // so that its window closes
  const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/" + name + ".qdm";
  engine::files::write(path, engine::resources::find<engine::TextAsset>("Maps/" + name)->text);
  ASSERT_TRUE(system().LoadFile_Function(path));
  game.run(0.5);
}

void Author::tap(const std::string& key) {
  engine::input::fake::key(key, true);
  game.frame();
  engine::input::fake::key(key, false);
  game.run(0.05);
}

void Author::drawAt(engine::Vec2 cell) {
  hands.point(onScreen(cell));
  game.run(0.1);
}

engine::Vec2 Author::onScreen(engine::Vec2 cell) const {
  return engine::CameraView::main()->toScreen(cell);
}

InEditor_System& Author::system() { return *InEditor_System::Instance; }
InEditor_Manager& Author::manager() { return *InEditor_Manager::Instance; }
QuarrydeepMap& Author::map() { return *manager().CurrentMap; }

std::vector<Author::Palette> Author::palettes() {
  return {{"objectsTab", manager().dd_Objects, manager().ObjButtonParent},
          {"creaturesTab", manager().dd_Creatures, manager().CreaturesButtonParent},
          {"itemsTab", manager().dd_Items, manager().ItemsButtonParent}};
}

std::string Author::saved() { return withoutTime(InEditor_System::PrepareMapBytesToSave()); }

std::string Author::withoutTime(const std::string& file) {
  static const engine::texts::Pattern time(R"#("updatedAtUtc": "[^"]*")#");
  return time.replace(file, "");
}

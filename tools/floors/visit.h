#pragma once

#include "bench/clock.h"
#include "engine/assets/resources.h"
#include "engine/audio/sound.h"
#include "engine/render/tilemap.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/foundation/prefs.h"

// A generated floor without a window, for tools, tests and benchmarks.
class FloorVisit {
 public:
  struct Wish {
    std::uint64_t seed = 1;
    c::MapSizes size = c::MapSizes::large;
    int depth = 1;
    std::string location = "catacombs";
    std::function<void(Generation&)> adjust;  // changes the generator's lists before it starts
    bool pictures = false;
  };

  explicit FloorVisit(const Wish& wish,
                      const std::string& content = engine::besideProgram("content"))
      : game({.content = content,
              .baked = engine::besideProgram("baked"),
              .headless = true,
              .pictures = wish.pictures,
              .seed = wish.seed,
              .frameSeconds = 0.02}) {
    const auto model = engine::resources::find<engine::SceneObject>("Floors/" + wish.location);
    const auto settings = model->getInChildren<GenerationManager>();
    settings->width = settings->height = wish.size;
    if (wish.adjust) wish.adjust(*model->getInChildren<Generation>());
    FileBasedPrefs::SetInt("curDeep", wish.depth);
    engine::audio::open();  // as in a running game
    do {
      const auto last = engine::scenes::active();
      engine::scenes::setActive(engine::scenes::create("floor_" + wish.location));
      const std::vector<engine::SceneObject*> leftBehind(last->roots().begin(),
                                                         last->roots().end());
      for (auto* object : leftBehind) engine::destroy(engine::Ref<engine::SceneObject>(object));
      engine::scenes::unload(last);
      engine::spawn(engine::resources::find<engine::SceneObject>("Run/KeyBindings"));
      const double began = processorSeconds();
      engine::spawn(model);
      buildSeconds = processorSeconds() - began;
      // After a failure, the generator starts again in the scene's own size at the end of the
      // frame. That scene is left, and the loop tries again.
      hasFailed = generator().restarted;
      if (hasFailed) game.frame();
    } while (hasFailed);
  }

  Generation& generator() const { return *Generation::Instance; }
  const Floor& floor() const { return *generator().floor; }
  int restarts() const { return FileBasedPrefs::GetInt("genFails", 0); }

  // Whether something like deep water is there.
  bool isBlocked(engine::Int2 cell) const {
    const auto layers = generator().gridController;
    return layers->HasMovementObstaclesLayer() && layers->tilemap_movementObstacles()->has(cell);
  }

  engine::Game game;
  double buildSeconds = 0;  // processor time of the last attempt

 private:
  bool hasFailed = false;
};

#include "game/dungeon/camera/camera_controller.h"

#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "game/dungeon/camera/shake.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/foundation/prefs.h"
#include "game/foundation/scenery/tail_controller.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "tests/combat/arena.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

class Cameras : public Arena {
 protected:
  KeyBinding& keys = services->add<KeyBinding>();
  CameraController* rig = nullptr;
  Ref<SceneObject> hero[2];

  void begin(int players) {
    keys._activePlayers = players;
    for (int i = 0; i < players; ++i) {
      hero[i] = engine::createObject("hero");
      hero[i]->add<engine::Body>();
      hero[i]->add<Character>();
      hero[i]->add<PlayerController>().SetPlayerID(i);
      run.Player_Add(hero[i]->get<Character>());
    }
    rig = &engine::createObject("cameras")->add<CameraController>();
    rig->smartCamera = false;
    rig->shake = true;
  }
  Vec2 at(int camera) { return rig->cameraFollows[camera].camera->object().position(); }
  bool shown(int camera) {
    return rig->cameraFollows[camera].camera->object().isActive() &&
           rig->cameraFollows[camera].camera->onScreen().width > 1;
  }
  void expectNear(Vec2 a, Vec2 b) { EXPECT_LT(engine::distance(a, b), 0.2f) << a.x << ", " << a.y; }
};

TEST_F(Cameras, followTheHeroAndShowAPointMeanwhile) {
  begin(1);
  hero[0]->position({6, 2});
  frames(60);
  expectNear(at(0), {6, 2});

  rig->Shake(0, 0.5f, 1);
  rig->ShowPoint({20, 2}, 1, 1);
  rig->Shake(0, 1, 1);  // ignored while a point is shown
  frames(75);
  EXPECT_EQ(at(0), (Vec2{20, 2}));
  EXPECT_FALSE(rig->controled);
  frames(120);
  expectNear(at(0), {6, 2});
}

TEST_F(Cameras, lookBetweenHeroAndEnemyAndMakeRoomForDialogues) {
  begin(1);
  FileBasedPrefs::SetInt("input", int(InputTypes::GAMEPAD));
  rig->smartCamera = true;
  const auto control = hero[0]->get<PlayerController>();
  control->setEnabled(false);  // or it would choose a target of its own
  control->playerTarget = &monster({5, 0});
  frames(100);
  expectNear(at(0), {2.5f, 0});
  EXPECT_NEAR(rig->targetZoomModifier, 0.25f, 0.01f);

  control->playerTarget = {};
  rig->dialogueOffset = true;
  hero[0]->position({0.03f, 0});
  frames(100);
  EXPECT_FLOAT_EQ(rig->targetPosition.x, 3 + 1 / 24.f) << "on a pixel of the art";
  EXPECT_NEAR(rig->targetZoomModifier, 0, 0.01f);
  rig->cam()->viewport.width = 0.3f;  // as on a phone held upright
  frames(100);
  EXPECT_TRUE(rig->cam()->seen().contains(hero[0]->position()));
}

TEST_F(Cameras, stayInsideTheBoxOfAnArena) {
  begin(1);
  run.BossArena = true;
  auto& arena = engine::createTemplate("arena")->add<GenerationManager>();
  GenerationManager::Instance = &arena;
  arena.maxPosition = {10, 8};
  hero[0]->position({30, -5});
  frames(100);
  expectNear(at(0), {10, 0});
  rig->cameraDefaults = {{run.location, {0, -2}, {20, 8}}};
  frames(100);
  expectNear(at(0), {20, -2});
}

TEST_F(Cameras, twoPlayersShareAViewUntilTheyPart) {
  begin(2);
  hero[1]->position({4, 0});
  frames(150);
  EXPECT_FALSE(shown(1));
  expectNear(at(0), {2, 0.8f});  // higher up, because bars cover the top of the screen
  EXPECT_FLOAT_EQ(rig->TargetZoom(5), 5.5f);

  hero[1]->position({30, 0});
  frames(100);
  ASSERT_TRUE(shown(1));
  expectNear(at(0), {0, 0});
  expectNear(at(1), {30, 0});
  const float width = float(engine::window::size().x);
  EXPECT_FLOAT_EQ(rig->cameraFollows[0].camera->onScreen().width, width / 2);
  EXPECT_FLOAT_EQ(rig->cameraFollows[1].camera->onScreen().x, width / 2);
  // Each hero is in the centre of his half of the screen.
  EXPECT_NEAR(rig->GetScreenPoint({30, 0, 0}).x, width * 0.75f, 12);
  const auto tail = engine::createObject("tail");
  tail->position({30, 0});
  EXPECT_FALSE(tail->add<TailController>().IsCulled()) << "the second player sees it";

  hero[1]->position({4, 0});
  frames(150);
  EXPECT_FALSE(shown(1));
}

TEST_F(Cameras, shakeForAMomentAndComeBack) {
  begin(1);
  frames(50);
  rig->Shake(0, 0.5f, 1);
  float most = 0;
  for (int i = 0; i < 20; ++i) {
    frames(1);
    most = std::max(most, at(0).length());
  }
  EXPECT_GT(most, 0.2f);
  EXPECT_LT(most, 1);
  frames(60);
  EXPECT_TRUE(rig->controled);
  expectNear(at(0), {0, 0});

  const auto source = engine::createObject("explosion");
  source->position({3, 0});
  rig->ShakeAll(1, 1, source, 4);  // too far away to be felt
  EXPECT_TRUE(rig->controled);
  rig->ShakeAll(1, 1, source, 16);
  EXPECT_FALSE(rig->controled);
}

TEST_F(Cameras, onlyShakeTheViewsNearTheSource) {
  begin(2);
  hero[1]->position({30, 0});
  frames(100);
  const auto source = engine::createObject("stomp");
  source->position({31, 0});
  rig->ShakeAll(1, 1, source, 4);
  frames(1);
  EXPECT_GT(engine::distance(at(1), {30, 0}), 0.2f);
  expectNear(at(0), {0, 0});

  hero[1]->position({4, 0});
  frames(150);
  ASSERT_FALSE(shown(1));
  rig->ShakeAll(1, 1, source, 4);
  EXPECT_TRUE(rig->controled) << "nobody is there any more";

  keys._activePlayers = 1;
  rig->InitializeInGame();  // for the next run, which the first player begins alone
  rig->ShakeAll(1, 1, source, 4);
  EXPECT_TRUE(rig->controled) << "nobody looks there";
}

TEST_F(Cameras, aScreenThatIsShakenTwiceComesBackToItsPlace) {
  auto& screen = engine::createObject("forge")->add<ScreenShake>();
  screen.ScreenUI = &screen.object();
  screen.object().localPosition({10, 20});
  for (int i = 0; i < 2; ++i) {
    screen.StartShake();
    frames(3);
    EXPECT_NEAR(engine::distance(Vec2(screen.object().localPosition()), Vec2{10, 20}), 1.5f, 0.01f);
  }
  frames(30);
  EXPECT_EQ(Vec2(screen.object().localPosition()), (Vec2{10, 20}));
}

TEST_F(Cameras, aPanelZoomsByTheWheelWithinItsLimits) {
  auto& panel = engine::createObject("panel")->add<ZoomScale>();
  const auto turn = [&](float notches) {
    for (int i = 0; i < 100; ++i) {
      engine::input::fake::wheel(notches);
      frames(1);
    }
    return panel.object().localScale().x;
  };
  EXPECT_FLOAT_EQ(turn(1), 1.2f);
  EXPECT_FLOAT_EQ(turn(-1), 0.8f);
  panel.returnIfActive = {engine::createObject("dialog")};
  EXPECT_FLOAT_EQ(turn(1), 0.8f);
}

/*
 * Puts scenery effects into a small headless world, lets a counted number of frames pass and
 * compares angles, places, colours or pictures with values worked out beforehand. A frame lasts
 * 0.02 seconds, and many of the expected numbers rest on that. Simple effects are built from bare
 * objects, while those that need the game's camera or hero load the camp first. Two tests stop the
 * time scale to tell game time from real time, which goes on.
 */
#include <set>

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/scenery/frame_anim.h"
#include "game/foundation/scenery/house.h"
#include "game/foundation/scenery/material_effects.h"
#include "game/foundation/scenery/parallax_effect.h"
#include "game/foundation/scenery/placement.h"
#include "game/foundation/scenery/planes.h"
#include "game/foundation/scenery/tail_controller.h"
#include "game/heroes/character.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/foundation/support.h"

using engine::createObject;
using engine::Vec2;
using Mode = SimpleSpriteAnimator::AnimationMode;

class Scenery : public HeadlessTest {
 protected:
  // Creates an animator that changes its picture every frame.
  SimpleSpriteAnimator& animate(int frames, Mode mode, bool reversed = false) {
    // A test may ask for several animators, so the manager is made only when there is none yet.
    if (!CustomUpdateManager::Instance)
      createObject("updates")->add<CustomUpdateManager>().RegisterCamera(createObject("camera"));
    const auto object = createObject("flip book");
    object->add<engine::Sprite>();
    auto& animator = object->add<SimpleSpriteAnimator>();
    for (int i = 0; i < frames; ++i)
      animator.frames.push_back(engine::makeAsset<engine::Picture>());
    animator.frameRate = 100;
    animator.mode = mode;
    animator.playReversed = reversed;
    // Starts over, so that the mode and direction set after the component was added count from the
    // first picture.
    animator.ResetAnimation();
    return animator;
  }

  // Returns the pictures of the next frames as letters.
  std::string watch(SimpleSpriteAnimator& animator, SimpleSpriteAnimator::Frames all, int frames) {
    // The picture is read before each frame runs, so the first letter is the current one. Letters
    // follow the given list, which may hold more than the animator's present frames, as it does
    // for sequences.
    std::string seen;
    for (int i = 0; i < frames; ++i, game.frame())
      seen += char('A' + (std::ranges::find(all, animator.spriteRenderer->picture) - all.begin()));
    return seen;
  }

  void enterCamp() {
    SettingsManager::StaticResetAllSettings();
    FileBasedPrefs::SetInt("helloWorld", 1);
    engine::scenes::load("_shop");
    game.run(1);
  }
};

TEST_F(Scenery, framesFollowTheirMode) {
  // Ping-pong shows an end picture once per turn, ABCBA and not ABCCBA, and must cope with a
  // single picture. Once stays on its final picture, which is A when reversed.
  const struct {
    int frames;
    Mode mode;
    bool reversed;
    std::string seen;
  } cases[] = {{3, Mode::Loop, false, "ABCABCA"},     {4, Mode::Loop, true, "DCBADCB"},
               {3, Mode::PingPong, false, "ABCBABC"}, {1, Mode::PingPong, false, "AAAAAAA"},
               {3, Mode::Once, false, "ABCCCCC"},     {3, Mode::Once, true, "CBAAAAA"}};
  for (const auto& [frames, mode, reversed, seen] : cases) {
    auto& animator = animate(frames, mode, reversed);
    EXPECT_EQ(watch(animator, animator.frames, 7), seen);
  }
}

TEST_F(Scenery, anAnimationsEndWaitsForGameTime) {
  auto& animator = animate(2, Mode::Once);
  animator.onCompleteAction = SimpleSpriteAnimator::OnCompleteAction::Disable;
  animator.onCompleteDelay = 0.5f;
  game.run(0.4);
  // About 0.4 of the 0.5 seconds have passed. Fifty frames are a full second of real time, which
  // must not count; another 0.2 seconds of game time then complete the delay.
  engine::time::scale(0);
  for (int i = 0; i < 50; ++i) game.frame();
  EXPECT_TRUE(animator.object().isActive());
  engine::time::scale(1);
  game.run(0.2);
  EXPECT_FALSE(animator.object().isActive());
}

TEST_F(Scenery, sequencesMoveOnAndTheLastMayOutliveThem) {
  auto& animator = animate(4, Mode::Loop);
  const auto all = animator.frames;
  // The object is off while the sequencer is added and filled, so that it starts with complete
  // settings.
  animator.object().setActive(false);
  auto& sequencer = animator.object().add<SequencedSpriteAnimator>();
  sequencer.sequences = {{{all[0], all[1]}, 100}, {{all[2], all[3]}, 10, Mode::Once, 0.01f, false}};
  sequencer.playOnStart = false;
  animator.object().setActive(true);
  // A and B take one frame each, but C is shown at 10 pictures a second and lasts several frames.
  // D stays visible after the end, when the index is 2, one past the last sequence.
  EXPECT_EQ(watch(animator, all, 4), "ABCC");
  game.run(0.5);
  EXPECT_EQ(watch(animator, all, 1), "D");
  EXPECT_EQ(sequencer.currentSequenceIndex, 2);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST_F(Scenery, aTailTrailsItsRunnerAndComesToRest) {
  const auto body = createObject("rat"), base = createObject("tail", body),
             tip = createObject("tip", base);
  base->localAngle(170);
  auto& tail = base->add<TailController>();
  // Fifty frames of 0.02 seconds move the body for one second at the given speed, which leaves the
  // tail time to settle.
  const auto run = [&](float speed) {
    for (int i = 0; i < 50; ++i, game.frame())
      body->position(body->position() + engine::Vec3{speed * 0.02f, 0});
  };
  run(2.5f);
  EXPECT_NEAR(base->localAngle(), 170 - 2.8f, 0.02f);
  EXPECT_NEAR(tip->localAngle(), -1.54f, 0.02f);
  // At forty times the speed, a bend in proportion would be 40 * 2.8 = 112 degrees. It stops at
  // 12, so the bend is limited.
  run(100);
  EXPECT_NEAR(base->localAngle(), 170 - 12, 0.02f);
  tail.setEnabled(false);
  EXPECT_FLOAT_EQ(base->localAngle(), 170);
}

TEST_F(Scenery, aPlaneLiesAtItsAnchor) {
  auto& plane = createObject("plane")->add<CreatePlaneScript>();
  plane.widthSegments = 2;
  plane.lengthSegments = 0;
  plane.width = 2;
  plane.orientation = CreatePlaneScript::Orientation::Vertical;
  plane.anchor = CreatePlaneScript::AnchorPoint::BottomLeft;
  game.frame();
  const auto mesh = plane.get<engine::Mesh>();
  EXPECT_EQ(mesh->bounds(), (engine::Rect{0, 0, 2, 1}));
  // Zero segments count as one, which gives two quads. Vertices 0 to 2 form one row and 3 to 5 the
  // next, so the first quad is made of 0, 3, 1 and 3, 4, 1.
  EXPECT_EQ(mesh->triangles, (std::vector{0, 3, 1, 3, 4, 1, 1, 4, 2, 4, 5, 2}));
}

TEST_F(Scenery, thingsHeldOutStayInFrontOfWalls) {
  const auto root = createObject("hound"), light = createObject("light", root);
  // Turned by 90 degrees, the root's own x axis points up, so the light's reach can be read from
  // its y.
  root->angle(90);
  light->add<RaycastObstacleOffset>();
  game.run(0.1);
  EXPECT_NEAR(light->position().y, 2.2f, 0.001f);
  const auto wall = createObject("wall");
  wall->layer = 8;
  wall->position(Vec2{0, 1.5f});
  // The near edge of the wall lies at 1.5 - 0.5 = 1, and the light must stop 0.2 before it, at
  // 0.8.
  wall->add<engine::CircleCollider>().radius(0.5f);
  game.run(0.1);
  EXPECT_NEAR(light->position().y, 0.8f, 0.01f);
}

TEST_F(Scenery, onlyRealTimeReachesShadersInAPause) {
  const auto material = engine::makeAsset<engine::Material>();
  const auto object = createObject("effects");
  object->add<ShaderUnscaledTime>().myMaterial = material;
  object->add<ShockwaveEffect>().shockwaveMaterial = material;
  game.run(1.3);
  const float before = material->number("_UnscaledTime");
  engine::time::scale(0);
  // Ten frames of 0.02 seconds add 0.2 to the unscaled time although the game stands still.
  for (int i = 0; i < 10; ++i) game.frame();
  EXPECT_NEAR(material->number("_UnscaledTime") - before, 0.2f, 0.001f);
  EXPECT_NEAR(material->number("_Radius"), 0.28f, 0.03f);
}

TEST_F(Scenery, aCameraClearsForItsFirstPictureAlone) {
  game.draws = true;
  auto& camera = createObject("camera")->add<engine::CameraView>();
  camera.clear = engine::CameraView::Clear::Nothing;
  int cleared = 0;
  // Counts the pictures that begin with clearing. About five frames are drawn in 0.1 seconds, and
  // one alone may clear.
  camera.beforeCull.add(&camera,
                        [&] { cleared += camera.clear == engine::CameraView::Clear::Colour; });
  camera.object().add<AutoClearRT>();
  game.run(0.1);
  EXPECT_EQ(cleared, 1);
}

TEST_F(Scenery, layersShiftWithTheCameraAndRestWhereTheyArePut) {
  enterCamp();
  const Vec2 camera = *ParallaxEffect::TryGetCameraPosition();
  const auto anchor = createObject("anchor");
  // The anchor is turned so that a shift worked out in its axes instead of the world's would put
  // the layer in the wrong place.
  anchor->angle(90);
  for (const std::string mode : {"world", "child", "beside"}) {
    const auto layer = createObject(mode, mode == "child" ? anchor : nullptr);
    layer->position(camera + Vec2{-1, 10});
    auto& parallax = layer->add<ParallaxEffect>();
    if (mode != "world") parallax._parentTransform = anchor;
    parallax._smoothSpeed = 0;
    parallax.InitializeFromCurrentTransform();
    game.run(0.1);
    // Measured from the camera, x shrinks by 5 percent and y by 1.5 percent: -1 becomes -0.95 and
    // 10 becomes 9.85.
    EXPECT_LT(distance(Vec2(layer->position()), camera + Vec2{-0.95f, 9.85f}), 0.01f) << mode;
    // Moving the shifted layer by 2 must move its resting place from -1 to 1, which is then shown
    // at 0.95. Taking -0.95 + 2 = 1.05 as the new resting place would show it near 1.
    layer->position(Vec2(layer->position()) + Vec2{2, 0});
    game.run(0.1);
    EXPECT_LT(distance(Vec2(layer->position()), camera + Vec2{0.95f, 9.85f}), 0.01f) << mode;
  }
}

TEST_F(Scenery, theCampsAwningFadesForAHeroAndItsCandlesBurn) {
  enterCamp();
  const auto house = engine::findByName("awning")->get<House>();
  const auto roof = house->roofGo->get<engine::Sprite>();
  engine::SceneObject& hero = GameManager::localHero()->object();
  // The hero's starting place is kept, since going back there must bring the roof back. While he
  // is under it the roof vanishes but its shadow stays.
  const Vec2 outside = hero.position();
  hero.position(Vec2(house->object().position()) + Vec2{-0.8f, 0.3f});
  game.run(0.3);
  EXPECT_LE(roof->colour.a, 0);
  EXPECT_GE(house->houseShadows.at(0)->colour.a, 1);
  hero.position(outside);
  game.run(0.3);
  EXPECT_GE(roof->colour.a, 1);

  const auto flames = engine::findByName("Candles")->getInChildren<SimpleSpriteAnimator>();
  // Half a second of frames is enough to see four different pictures. A still flame would give one
  // letter.
  const std::string seen = watch(*flames, flames->frames, 25);
  EXPECT_EQ(std::set(seen.begin(), seen.end()).size(), 4u);
}

#include "game/input/touch.h"
#include "game/dungeon/run/touch_layout.h"
#include "game/foundation/prefs.h"

#include "engine/assets/resources.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "game/input/touch_move.h"
#include "tests/input/duel.h"
#include "tests/start.h"

using engine::Ref;
using engine::Vec2;

struct Thumbs : Duel {
  Ref<engine::SceneObject> page =
      engine::spawn(engine::resources::find<engine::SceneObject>("ui/hud/touch"));

  Thumbs() : Duel(Device::Phone) {}
  Vec2 centre(const char* name) {
    return page->child(name)->get<engine::RectTransform>()->onScreen().centre();
  }
};

TEST_F(Thumbs, arrowsFollowEveryThumbThatSlidesOverThem) {
  FileBasedPrefs::SetInt("input", int(InputTypes::ARROWS));
  page->child("arrowPanel")->setActive(true);
  const auto hero = enter("CharacterWarrior");
  const Vec2 middle = centre("arrowPanel");
  const struct {
    Vec2 at, expected;
  } cases[] = {{{0, 90}, {0, 1}},
               {{90, 0}, {1, 0}},
               {{90, 90}, {0.7071f, 0.7071f}},
               {{-90, -90}, {-0.7071f, -0.7071f}},
               {{0, 0}, {0, 0}},
               {{400, 0}, {0, 0}}};
  for (const auto& [at, expected] : cases) {
    fake::touch(1, middle + at, true);
    frames(2);
    EXPECT_NEAR(distance(keys.InputData(0).movementDirection, expected), 0, 0.001)
        << at.x << ", " << at.y;
  }
  const Vec2 from = place(hero);
  fake::touch(1, middle + Vec2{90, 0}, true);
  frames(10);
  EXPECT_GT(place(hero).x, from.x + 0.2f);

  page->child("touchButtons")->setActive(true);
  frames();
  fake::touch(2, centre("touchButtons/runPanel"), true);
  frames(2);
  EXPECT_TRUE(hero->run);
  fake::touch(2, centre("touchButtons/runPanel"), false);
  fake::touch(1, middle, false);
  frames(3);
  EXPECT_FALSE(hero->run);
  EXPECT_EQ(keys.InputData(0).movementDirection, Vec2());
}

TEST_F(Thumbs, theStickLeadsTheFirstHero) {
  FileBasedPrefs::SetInt("input", int(InputTypes::STICK));
  page->child("stickPanel")->setActive(true);
  const auto hero = enter("CharacterWarrior");
  fake::touch(1, {200, 200}, true);
  frames(2);
  fake::touch(1, {200, 400}, true);
  frames(20);
  EXPECT_GT(place(hero).y, 0.5f);
  EXPECT_NEAR(hero->object().angle(), 90, 20) << "he looks where he goes";
  engine::destroy(page);
  frames();
  EXPECT_EQ(keys.InputData(0).movementDirection, Vec2()) << "no thumb without a stick";
}

TEST_F(Thumbs, leadTheHeroAgainOnceHisGamepadOrKeyboardIsPutAway) {
  using enum InputTypes;
  settings.Inp_SetInputType(int(ARROWS));
  const auto touchedIn = [&](GameManager::ScreenStates state) {
    run.screenState = state;
    for (const bool down : {true, false}) {
      fake::touch(1, {600, 300}, down);
      frames(2);
    }
    return SettingsManager::input_type();
  };
  for (const InputTypes other : {GAMEPAD, PC}) {
    settings.Inp_SetInputType(int(other));
    EXPECT_EQ(touchedIn(GameManager::ScreenStates::PAUSE), other) << "he looks at its options";
    const int pad = fake::connectPad();
    EXPECT_EQ(touchedIn(GameManager::ScreenStates::GAME), other) << "he has it in his hands";
    fake::disconnectPad(pad);
    frames();
    EXPECT_EQ(touchedIn(GameManager::ScreenStates::GAME), ARROWS);
  }
  settings.Inp_SetInputType(int(GAMEPAD));
  settings.Initialize();  // called by each scene
  EXPECT_EQ(SettingsManager::input_type(), ARROWS);
}

TEST_F(Thumbs, aDesktopsMouseStandsInForTheThumbAndKeysChangeNothing) {
  page->child("stickPanel")->setActive(true);
  frames();
  fake::mouseMove({200, 200});
  frames();
  EXPECT_EQ(engine::input::mouseMoved(), Vec2()) << "a finger does not hover";
  fake::mouseButton(0, true);
  frames(2);
  fake::mouseMove({200, 400});
  frames(2);
  EXPECT_NEAR(keys.InputData(0).movementDirection.y, 1, 0.01);
  EXPECT_FALSE(keys.InputData(0).attackMainPressed) << "a finger is no mouse";
  fake::mouseButton(0, false);
  for (const bool down : {true, false}) {
    fake::key("W", down);
    frames(2);
  }
  EXPECT_EQ(keys.InputData(0).movementDirection, Vec2());
  EXPECT_EQ(SettingsManager::input_type(), InputTypes::STICK);
}

TEST_F(Thumbs, aHeldButtonHidesTheArcherOnce) {
  const auto hero = enter("CharacterArcher");
  for (const bool hidden : {true, false}) {
    dispatcher.SpecAttackPress(true);
    frames(80);
    dispatcher.SpecAttackPress(false);
    frames(5);
    EXPECT_EQ(hero->stealth, hidden);
  }
}

TEST_F(Thumbs, buttonsGoOnAsLongAsTheyAreHeld) {
  FileBasedPrefs::SetInt("input", int(InputTypes::STICK));
  const auto hero = enter("CharacterWarrior");
  dispatcher.SpdAttackPress(true);
  frames(60);
  EXPECT_TRUE(hero->spdPress);
  EXPECT_TRUE(hero->anim->state().starts_with("Attack"));
  dispatcher.SpdAttackPress(false);
  frames(60);
  EXPECT_EQ(hero->anim->state(), "Idle");
}

TEST_F(Thumbs, controlsStayWhereThePlayerPutsThem) {
  FileBasedPrefs::SetInt("input", int(InputTypes::ARROWS));
  const auto panel = page->child("arrowPanel");
  panel->setActive(true);
  UI_move& mover = *panel->get<UI_move>();
  frames();
  EXPECT_NEAR(distance(centre("arrowPanel"), {0.14f * 1280, 0.26f * 720}), 0, 1);
  mover.ChangeMoveState(true);
  mover.dragged({.position = {640, 360}});
  panel->setActive(false);
  panel->setActive(true);
  frames();
  EXPECT_NEAR(distance(centre("arrowPanel"), {640, 360}), 0, 1);
  mover.ResetMethod();
  frames();
  EXPECT_NEAR(centre("arrowPanel").x, 0.14f * 1280, 1);
}

TEST_F(Thumbs, skillButtonsKeepTheirSizeAndOpacity) {
  const auto button = engine::createObject("button"), icon = engine::createObject("icon");
  button->add<engine::RectTransform>();
  icon->add<engine::RectTransform>();
  TouchLayout& layout = run.object().add<TouchLayout>();
  layout.skillsButtons = {&button->add<engine::Image>()};
  layout.skillsButtonsIcons = {&icon->add<engine::Image>()};
  layout.skillsButtonsSize = &engine::createObject("size")->add<engine::Slider>();
  layout.skillsButtonsAlpha = &engine::createObject("alpha")->add<engine::Slider>();
  layout.skillsButtonsSize->most = 2;
  layout.defaultSkillScale = 1;
  layout.defaultSkillAlpha = 0.6f;
  layout.LoadStickSettings();
  EXPECT_FLOAT_EQ(button->localScale().x, 1.5f);
  EXPECT_FLOAT_EQ(layout.skillsButtons[0]->colour.a, 0.4f);
  layout.skillsButtonsSize->value(1.25f);
  layout.ButtonsSkillsChange();
  layout.LoadStickSettings();
  EXPECT_FLOAT_EQ(icon->localScale().x, 1.25f);
  layout.StickSettingsReset();
  EXPECT_FLOAT_EQ(FileBasedPrefs::GetFloat("butSkillScale", 0), 1);
}

TEST_F(Thumbs, buttonsFadeWhileTheyHideAnEnemyWhomTheHeroSees) {
  enter("CharacterWarrior");
  const auto& camera = engine::createObject("camera")->add<engine::CameraView>();
  const auto button = page->child("touchButtons/runPanel");
  button->parent()->setActive(true);
  const float& alpha = button->get<engine::CanvasGroup>()->alpha;
  frames(60);
  EXPECT_FLOAT_EQ(alpha, 1);
  const auto enemy = dummy(camera.toWorld(centre("touchButtons/runPanel")));
  frames(60);
  EXPECT_LT(alpha, 0.5f);
  const auto between = wall(Vec2(enemy->object().position()) / 2, {0.5f, 0.5f});
  frames(60);
  EXPECT_FLOAT_EQ(alpha, 1);
  engine::destroy(between);
  frames(60);
  EXPECT_LT(alpha, 0.5f);
  enemy->object().position(Vec2(50, 50));
  frames(60);
  EXPECT_FLOAT_EQ(alpha, 1);
}

TEST(Phone, leadsFromTheFortressToAChargedBlowAndBackFromWindows) {
  engine::Game game({.content = "content",
                     .baked = "baked",
                     .headless = true,
                     .seed = 3,
                     .device = engine::platform::Device::Phone});
  const auto hold = [&](const char* name, bool down, double seconds) {
    fake::touch(1, engine::findByName(name)->get<engine::RectTransform>()->onScreen().centre(),
                down);
    game.run(seconds);
  };
  FileBasedPrefs::SetInt("helloWorld", 1);  // the greeting was shown
  startNewGame();
  storeProgress();
  for (const char* button : {"btn_next", "WarriorButton", "NextButton", "Btn_Start"}) {
    hold(button, true, 0.1);
    hold(button, false, 3);
  }
  ASSERT_TRUE(GameManager::localHero());
  const auto hero = GameManager::localHero()->get<PlayerController>();
  hold("power", true, 0.7);
  EXPECT_EQ(hero->characterSkillHolder_Str.chargeCounter, 1);
  hold("power", false, 0.1);
  EXPECT_TRUE(hero->activeSkills.empty());

  const auto goBack = [&] {
    for (const bool down : {true, false}) {
      fake::key("Escape", down);
      game.run(0.5);
    }
  };
  goBack();
  EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::PAUSE);
  goBack();
  EXPECT_TRUE(GameManager::isInGame());
  for (const char* place : {"openBag", "portrait"}) {
    hold(place, true, 0.1);
    hold(place, false, 0.5);
    EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::INVENTORY) << place;
    goBack();
    EXPECT_TRUE(GameManager::isInGame());
  }
}

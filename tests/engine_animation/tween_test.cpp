/*
 * Checks the easing curves, then tweens and sequences on scene objects, and last that a game takes
 * its tweens with it. A tween starts when it is made and runs on even if the returned handle is
 * dropped; frames() moves it by 0.02 s at a time. Values are compared exactly at the end of a
 * tween and with a tolerance on the way. Several tests reuse one object, so each tween begins
 * where the last one left it.
 */
#include "engine/animation/tween.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "support.h"

using namespace engine;

TEST(Ease, runsFromNothingToAllOnItsWay) {
  // The numbers come from the formulas: OutQuad at a quarter is 1 - 0.75 * 0.75 = 0.4375. InBack
  // goes below 0 and OutElastic above 1 on the way.
  const struct {
    Ease ease;
    float quarter, half;
  } cases[] = {{Ease::Linear, 0.25f, 0.5f},         {Ease::InQuad, 0.0625f, 0.25f},
               {Ease::OutQuad, 0.4375f, 0.75f},     {Ease::InOutQuad, 0.125f, 0.5f},
               {Ease::OutCubic, 0.578125f, 0.875f}, {Ease::InSine, 0.0761f, 0.2929f},
               {Ease::InOutCirc, 0.067f, 0.5f},     {Ease::InBack, -0.0641f, -0.0877f},
               {Ease::OutBounce, 0.4727f, 0.7656f}, {Ease::OutElastic, 0.9116f, 1.0156f}};
  for (auto [ease, quarter, half] : cases) {
    EXPECT_NEAR(eased(ease, 0.25f), quarter, 1e-3f) << enumName(ease);
    EXPECT_NEAR(eased(ease, 0.5f), half, 1e-3f) << enumName(ease);
  }
  // Goes through the enum's own table, so a curve that is missing from the list above is still
  // checked at both ends.
  for (const EnumTable::Member& m : enumTable<Ease>().members) {
    Ease ease = Ease(m.value);
    EXPECT_NEAR(eased(ease, 1e-4f), 0, 0.02f) << m.name;  // must not jump at either end
    EXPECT_NEAR(eased(ease, 1 - 1e-4f), 1, 0.02f) << m.name;
    EXPECT_EQ(eased(ease, 0, 2), 0);
    EXPECT_EQ(eased(ease, 1, 2), 1);
  }
}

TEST_F(AnimationTest, tweensWhateverMovesToExactlyItsEnd) {
  Dancer& other = createObject("other")->add<Dancer>();
  Ref<SceneObject> o(&other.object());
  // The order matters, because all cases but the last move the same object: "to and fro" starts
  // from the x of 4 that "straight" reached. make is a function so that each tween starts only
  // when its turn comes.
  const struct {
    const char* name;
    std::function<Tween()> make;
    std::function<float()> value;
    float during, after;  // after 0.1 and 0.3 s
  } cases[] = {
      {"straight",
       [&] {
         return tween::moveLocal(o, {4, 0}, 0.2f).ease(Ease::Linear);
       },
       [&] { return o->localPosition().x; }, 2, 4},
      {"late",
       [&] {
         // After 0.1 s the delay still runs, so the scale is 1; the tween ends at 0.25 s.
         return tween::scale(o, {5, 5}, 0.1f).delay(0.15f);
       },
       [&] { return o->localScale().x; }, 1, 5},
      {"to and fro",
       [&] {
         // Goes from 4 to 8 and back in 0.1 s each; both rounds together count as one end.
         return tween::moveLocal(o, {8, 0}, 0.1f).loops(2, true);
       },
       [&] { return o->localPosition().x; }, 8, 4},
      {"more than round", [&] { return tween::turn(o, 720, 0.2f).ease(Ease::Linear); },
       [&] { return o->localAngle(); }, 360, 720},
      {"from",
       [&] {
         // from() swaps the direction: the object starts at 0 and travels to the 4 where it stood.
         return tween::moveLocal(o, {0, 0}, 0.2f).ease(Ease::Linear).from();
       },
       [&] { return o->localPosition().x; }, 2, 4},
      {"along a path",
       [&] {
         // Starts at (4, 0), so both legs are 4 long and half the time leads to the corner (4, 4),
         // where the sum is 8.
         return tween::path(o, {{4, 4}, {0, 4}}, 0.2f).ease(Ease::Linear);
       },
       [&] { return o->localPosition().x + o->localPosition().y; }, 8, 4},
      {"a number",
       [&] {
         return tween::value(o, 10, 20, 0.2f, [&](float v) { other.strength = v; })
             .ease(Ease::Linear);
       },
       [&] { return other.strength; }, 15, 20},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    int ends = 0;
    Tween t = c.make();
    t.onEnd([&] { ++ends; });
    frames(5);
    EXPECT_NEAR(c.value(), c.during, 1e-3f);
    frames(10);
    EXPECT_EQ(c.value(), c.after);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(t.isActive());
  }
}

TEST_F(AnimationTest, punchesAndShakesEndWhereTheyBegan) {
  const std::function<Tween()> cases[] = {
      [&] {
        return tween::punchPosition(body, {1, 0.3f}, 0.3f);
      },
      [&] { return tween::shakePosition(body, 0.7f, 0.35f, 25); },
      [&] {
        return tween::punchScale(body, {0.2f, 0.2f}, 0.3f, 1, 0);
      }};
  // Most of these numbers have no exact binary form, so adding an offset and taking it off again
  // could miss them in the last digit.
  body->position({0.1f, 0.7f});
  body->localScale(1.1f);
  body->angle(33.3f);
  auto differs = [&] {
    Vec3 p = body->localPosition();
    return p.x != 0.1f || p.y != 0.7f || body->localScale().x != 1.1f ||
           body->localAngle() != 33.3f;
  };
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    cases[i]();
    frames(2);
    EXPECT_TRUE(differs()) << i;
    // The second one starts while the body is displaced, but must still return to the first place
    // and not to the displaced one.
    cases[i]();  // again, before the first one has ended
    frames(30);
    EXPECT_FALSE(differs()) << i;
  }
}

TEST_F(AnimationTest, tweensEndQuietlyWhenKilledOrWithoutTarget) {
  int ends = 0;
  auto fade = [&](const Ref<SceneObject>& o) {
    return tween::moveLocal(o, {1, 0}, 0.1f).onEnd([&] { ++ends; });
  };
  Ref<SceneObject> other = createObject("other");
  fade(body);
  fade(other);
  tween::Sequence s;
  s.append(fade(body)).append(fade(other));
  // Counts the tween on its own and the one inside the sequence.
  EXPECT_EQ(tween::kill(body), 2);
  frames(1);
  EXPECT_EQ(body->localPosition().x, 0);
  // With true, the tween jumps to its end, yet its onEnd stays silent, as the count of 0 below
  // shows.
  fade(body).kill(true);
  EXPECT_EQ(body->localPosition().x, 1);
  destroy(other);
  frames(20);
  EXPECT_EQ(ends, 0);
  EXPECT_FALSE(s.isActive());

  // Tweens continue while the game is paused, because menus use them.
  time::scale(0);
  bool menu = false, play = false;
  tween::value(body, 0, 1, 0.1f, [&](float v) { menu = v == 1; });
  tween::value(body, 0, 1, 0.1f, [&](float v) { play = v == 1; }).clock(Clock::Game);
  frames(10);
  EXPECT_TRUE(menu);
  EXPECT_FALSE(play);
}

TEST_F(AnimationTest, sequencesKeepTheirOrderAlsoWhenTheyAreHurried) {
  auto build = [&] {
    diary.clear();
    body->position({});
    body->localScale(1);
    tween::Sequence s;
    auto note = [](const char* text) { return [text] { diary.push_back(text); }; };
    // Moving takes until 0.1 s and the joined scaling until 0.2 s, when "there" is called. After
    // the pause, the second move runs from 0.3 to 0.4 s. The inserted turn ends at 0.06 s, before
    // "moved", although it is added last.
    s.append(tween::move(body, {2, 0}, 0.1f).onEnd(note("moved")))
        .join(tween::scale(body, {3, 3}, 0.2f))
        .call(note("there"))
        .pause(0.1f)
        .append(tween::move(body, {2, 5}, 0.1f))
        .insert(0.05f, tween::turn(body, 90, 0.01f).onEnd(note("turned")))
        .onEnd(note("end"));
    return s;
  };
  Lines inOrder{"moved", "turned", "there", "end"};

  tween::Sequence slow = build();
  frames(4);
  EXPECT_EQ(diary, Lines{"turned"});
  frames(8);
  EXPECT_EQ(diary, (Lines{"turned", "moved", "there"}));
  EXPECT_EQ(body->localScale().x, 3);
  frames(10);
  EXPECT_EQ(diary.back(), "end");
  EXPECT_EQ(Vec2(body->position()), Vec2(2, 5));

  tween::Sequence quick = build();
  frames(1);
  // Jumps from 0.02 to 0.27 s, into the pause. Steps that are passed in one go report in the order
  // in which they were added, so "turned" comes last here.
  quick.jumpTo(quick.elapsed() + 0.25f);
  EXPECT_EQ(diary, (Lines{"moved", "there", "turned"}));
  EXPECT_EQ(Vec2(body->position()), Vec2(2, 0));
  frames(10);
  EXPECT_FALSE(quick.isActive());
  EXPECT_EQ(Vec2(body->position()), Vec2(2, 5));
}

TEST(Tweens, endWithTheirGameAlsoWhenNoFrameComesAnyMore) {
  // Each callback owns a copy, so the count returns to 1 only if every game drops its tweens and
  // sequences when it ends, even though none of them ran a frame.
  const auto held = std::make_shared<int>();
  for (int games = 0; games < 3; ++games) {
    const Game game({.headless = true});
    tween::value(createObject("body"), 0, 1, 1, [held](float) {});
    tween::Sequence().call([held] {});
  }
  EXPECT_EQ(held.use_count(), 1);
}

/*
 * Shows texts through a popup manager in a headless game and reads the results straight from its
 * pool of labels. Each text shown takes the label at poolIndex and moves the index on, so in a new
 * fixture the first text is in slot 0 and the second in slot 1. The tests then let game time pass
 * and check place, colour and activity, which makes the length of each run part of what is tested.
 */
#include "game/ui/hud/popup_text_manager.h"

#include <gtest/gtest.h>

#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/foundation/show.h"
#include "game/net/protocol/events.h"
#include "game/net/run_events.h"

class PopupTexts : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  // Has to stay below game, because members are built in their order of declaration and the object
  // is created inside the running game.
  PopupTextManager& texts = engine::createObject("texts")->add<PopupTextManager>();

  int shown() const {
    return static_cast<int>(std::ranges::count_if(
        texts.popupPool, [](const auto& label) { return label->object().isActiveInHierarchy(); }));
  }
};

// The text may start up to 0.7 to the side of the place asked for, so the rise is measured from
// its real start. It is still there after 1.5 seconds and gone after 2.1.
TEST_F(PopupTexts, riseFromTheirPlaceAndGoAfterTwoSeconds) {
  texts.Show({5, 5}, "-12.0!", {1, 0, 0, 1}, 1.2f);
  game.frame();
  const engine::Label& label = *texts.popupPool[0];
  EXPECT_EQ(label.text(), "-12.0!");
  EXPECT_EQ(label.fontSize, 24);
  const auto start = label.object().position();
  EXPECT_NEAR(start.x, 5, 0.7f);
  game.run(1.5);
  EXPECT_GT(label.object().position().y, start.y + 0.4f);
  EXPECT_EQ(shown(), 1);
  game.run(0.6);
  EXPECT_EQ(shown(), 0);
}

// The texts start in three columns half a unit apart, and the last look comes after 1.5 seconds,
// before the first text expires. A pair overlaps only if it is close in both directions, so
// distance in one of them is enough.
TEST_F(PopupTexts, leaveRoomForEachOther) {
  for (int i = 0; i < 8; ++i) {
    texts.Show({5 + 0.5f * float(i % 3), 5}, "-12.0", {1, 0, 0, 1});
    game.run(0.15);
  }
  game.run(0.3);
  for (int i = 0; i < 8; ++i)
    for (int k = 0; k < i; ++k) {
      const auto way = texts.popupPool[std::size_t(i)]->object().position() -
                       texts.popupPool[std::size_t(k)]->object().position();
      EXPECT_TRUE(std::abs(way.x) > 0.5f || std::abs(way.y) > 0.14f) << k << " and " << i;
    }
}

// Older texts have fallen further, so slot 0 must be lowest and slot 2 highest, with room between
// neighbours.
TEST_F(PopupTexts, ofWoundsFallFromTheFeetAndLeaveRoomToo) {
  for (int i = 0; i < 3; ++i) {
    texts.Show({5, 5}, "-12.0", {1, 0, 0, 1}, 1, PopupTextManager::Way::Down);
    game.run(0.2);
  }
  const auto height = [&](std::size_t i) { return texts.popupPool[i]->object().position().y; };
  EXPECT_LT(height(2), 5);
  EXPECT_LT(height(1), height(2) - 0.14f);
  EXPECT_LT(height(0), height(1) - 0.14f);
}

// The text first has to move aside by more than 0.5 to leave the monster visible. The monster is
// then put just below it, and the text is nearly transparent after 0.45 seconds and fully so after
// 0.85.
TEST_F(PopupTexts, hideNobodyAndFadeSoon) {
  const auto monster = engine::createObject("monster");
  monster->layer = engine::layers::number("Mobs");
  monster->position(engine::Vec2{5, 6});  // where the text would appear
  monster->add<engine::CircleCollider>().radius(0.28f);
  game.run(0.1);
  texts.Show({5, 5}, "-12.0", {1, 0, 0, 1});
  game.run(0.2);
  const engine::Label& label = *texts.popupPool[0];
  const engine::Vec2 at = label.object().position();
  EXPECT_GT(std::abs(at.x - 5), 0.5f);
  EXPECT_EQ(label.colour.a, 1);
  monster->position(at - engine::Vec2{0, 0.3f});
  game.run(0.25);
  EXPECT_LT(label.colour.a, 0.35f);
  game.run(0.4);
  EXPECT_EQ(label.colour.a, 0);
}

TEST_F(PopupTexts, ofSentencesStayForAsLongAsOneReadsThem) {
  texts.Show({5, 5}, "Dein Leben ist schon voll", {1, 1, 1, 1});
  // Stands ten units away, so the two texts cannot push each other aside and differ only in
  // length.
  texts.Show({15, 5}, "+120XP", {1, 1, 1, 1});
  game.run(1.4);
  EXPECT_EQ(texts.popupPool[0]->colour.a, 1);
  EXPECT_EQ(texts.popupPool[1]->colour.a, 0);
}

// Text number 85 lands in slot 0 again, overwriting the oldest. With popups switched off, the two
// calls must not use up a slot, whereas an answer to the player's own press is still shown.
TEST_F(PopupTexts, takeTurns) {
  for (int i = 0; i < 86; ++i) texts.Show({}, std::to_string(i), {});
  EXPECT_EQ(texts.popupPool[0]->text(), "85");
  EXPECT_EQ(texts.poolIndex, 1);
  texts.showPopup = false;
  texts.Show({}, "none", {});
  texts.CreatePopupText({}, "none", {});
  EXPECT_EQ(texts.poolIndex, 1);
  show::answer({}, "no mana", {});
  EXPECT_EQ(texts.poolIndex, 2) << "he has pressed something";
}

TEST_F(PopupTexts, doNotThrowWhenTheirPoolIsGone) {
  engine::destroy(texts.popupPool[0]->object().parent());
  game.frame();
  EXPECT_NO_THROW(texts.Show({}, "lost", {}));
  EXPECT_EQ(texts.poolIndex, 0);
}

TEST_F(PopupTexts, waitWhileTheGameStands) {
  texts.Show({}, "now", {});
  // This call shows its text after a delay counted in game time: three seconds at scale 0 do not
  // bring it closer, and at scale 1 it appears between 0.15 and 0.25 seconds.
  texts.CreatePopupText_WorldPosition({}, "then", {});
  engine::time::scale(0);
  game.run(3);
  EXPECT_EQ(shown(), 1);
  engine::time::scale(1);
  game.run(0.15);
  EXPECT_EQ(shown(), 1);
  game.run(0.1);
  EXPECT_EQ(shown(), 2);
}

// The sender passes on numbers and keys, and the receiver puts them into his own language. An
// unknown key is shown as nothing instead of as raw text, while words that are no key stay as they
// are.
TEST_F(PopupTexts, ofFriendsAreInTheOwnLanguage) {
  engine::texts::language("de");
  constexpr struct {
    const char *sent, *shown;
  } cases[] = {{"+1.5", "+1,5"},
               {"UI/Words/Fail", "Misslungen"},
               {"Items/Titles/OfANewerVersion", ""},
               {"Plain Dagger", "Plain Dagger"}};
  auto& listener = engine::createObject("listener")->add<GlobalEventListener_Dungeon>();
  for (std::size_t i = 0; i < std::size(cases); ++i) {
    Event_ShowPopup event(net::GlobalTargets::Others);
    event.PopupText(cases[i].sent);
    listener.OnEvent(event);
    game.run(0.3);
    EXPECT_EQ(texts.popupPool[i]->text(), cases[i].shown);
  }
}

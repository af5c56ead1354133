// All things within reach share one key. For every pair that can meet, this tests short and long
// presses with a key, a gamepad, and the mouse on the button for both.
#include <fmt/format.h>

#include "engine/assets/resources.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/keys/settings.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/hud/top_bar.h"
#include "tests/play/runs/sofa.h"

namespace {

// The numbers show up in the results: come() writes one digit for each offer that was taken, from
// 1 for Thing to 5 for Heal.
enum class Offer { Nothing, Thing, Find, Vote, Friend, Heal };
using enum Offer;

enum class By { Key, Gamepad, Mouse };

struct Meeting {
  Offer first, second;
  Offer tapped, held;  // what a short and a long press must do
};
// These are the ten pairs that five offers can form. Heal wins only when held, and a friend also
// needs a long press, while a short one beside him does nothing. Otherwise a find goes before a
// thing, and both go before a vote.
constexpr Meeting meetings[] = {{Thing, Find, Find, Find},        {Thing, Vote, Thing, Thing},
                                {Thing, Heal, Thing, Heal},       {Find, Vote, Find, Find},
                                {Find, Heal, Find, Heal},         {Vote, Heal, Vote, Heal},
                                {Friend, Thing, Nothing, Friend}, {Friend, Find, Nothing, Friend},
                                {Friend, Vote, Nothing, Friend},  {Friend, Heal, Nothing, Friend}};

// Sets up a meeting and reads its outcome. A test calls clear() first, then lay() for each offer,
// presses with set(), and asks come() what happened. Leftovers of an earlier case would count as
// results of the next.
class Offered : public Sofa {
 protected:
  engine::Ref<UsableObject> gong;
  bool hasSounded = false;
  // The number of items before the press. Set it before pressing, since come() takes a larger
  // inventory as a find.
  std::size_t carried = 0;

  void lay(int player, Offer what) {
    const engine::Vec2 here = hero(player).object().position();
    if (what == Thing) {
      gong = engine::spawn(engine::resources::find<engine::SceneObject>("Usables/Gong"), {here})
                 ->get<UsableObject>();
      gong->OnUseAction.add(gong.get(), [this] { hasSounded = true; });
    }
    if (what == Find) engine::resources::find<SO_Item>("gladius")->CreateDrop(here, false);
    if (what == Vote) run().showCustomTxtButton = true;
    if (what == Heal) run().PIM->offers[std::size_t(player)].mayHeal = true;
    if (what != Friend) return;
    hero(1 - player).object().position(here);
    kill(1 - player);
  }

  // Returns everything that has happened.
  std::string come(int player, std::initializer_list<Offer> offered) {
    // Two offers taken by one press give two digits, such as "13" for Thing and Vote, so a
    // comparison with one digit also proves that the other was left alone.
    std::string all;
    for (const Offer one : offered) {
      const bool isDone = one == Thing    ? hasSounded
                          : one == Find   ? hero(player).inventory.size() > carried
                          : one == Vote   ? !run().showCustomTxtButton
                          : one == Friend ? hero(1 - player).alive
                                          : !run().PIM->offers[std::size_t(player)].mayHeal;
      if (isDone) all += std::to_string(int(one));
    }
    return all;
  }

  // Holding the screen's button doesn't heal, because the button then shows something else.
  static Offer meant(const Meeting& now, By device, bool isHeld) {
    // For Vote and Heal, a long press means Heal with a key or gamepad but Vote with the mouse. A
    // friend is still raised by holding the button.
    return isHeld && !(device == By::Mouse && now.held == Heal) ? now.held : now.tapped;
  }

  void set(By device, bool down) {
    if (device == By::Key) return fake::key("E", down);
    if (device == By::Gamepad) return fake::padButton(pad, "a", down);
    if (down) fake::mouseMove(placeOf(run().PIM->characterStatsUI.at(0)->btn_useObject->object()));
    // Lets the game see the pointer on the button before the mouse button changes.
    game.frame();
    fake::mouseButton(0, down);
  }

  void clear(int player) {
    if (gong) engine::destroy(engine::Ref<engine::SceneObject>(&gong->object()));
    for (const auto& drop : run().allItems)
      if (drop) engine::destroy(engine::Ref<engine::SceneObject>(&drop->object()));
    hasSounded = run().showCustomTxtButton = false;
    for (Offers& offers : run().PIM->offers) offers.mayHeal = false;
    Character& other = hero(1 - player);
    other.alive = true;
    other.SetGhostState();
    // Moves the friend out of the way, so he has no part in the next meeting unless lay() brings
    // him back.
    other.object().position(hero(player).object().position() + engine::Vec3{4, 0, 0});
    game.run(0.6);
  }
};

}  // namespace

TEST_F(Offered, aPressHasOneMeaningWhereverTwoThingsMeet) {
  Prefs::SetInt(keys::autoloot, 0);
  goDownTogether();
  for (const By device : {By::Key, By::Gamepad, By::Mouse})
    for (const Meeting& now : meetings)
      for (const bool isHeld : {false, true}) {
        // The gamepad belongs to the second hero, the keyboard and mouse to the first.
        const int player = device == By::Gamepad;
        SCOPED_TRACE(fmt::format("device {}: {} and {}, {}", int(device), int(now.first),
                                 int(now.second), isHeld ? "held" : "tapped"));
        clear(player);
        for (const Offer one : {now.first, now.second}) lay(player, one);
        // Heal needs a hero who has lost health.
        hero(player).HP_cur(hero(player).HP_max() / 2);
        carried = hero(player).inventory.size();
        game.run(now.first == Find || now.second == Find ? 1.5 : 0.6);  // until the item has landed
        set(device, true);
        const auto all = [&] { return come(player, {now.first, now.second}); };
        // A long press lasts up to 50 steps and a short one up to 2, but both end as soon as
        // something has happened.
        for (int step = 0; step < (isHeld ? 50 : 2) && all().empty(); ++step) game.run(0.1);
        set(device, false);
        game.run(0.2);
        const Offer expected = meant(now, device, isHeld);
        EXPECT_EQ(all(), expected == Nothing ? "" : std::to_string(int(expected)));
      }
}

TEST_F(Offered, aPressThatComesTooLateDoesNothing) {
  Prefs::SetInt(keys::autoloot, 0);
  goDownTogether();
  const auto prepare = [&](std::initializer_list<Offer> offered) {
    clear(0);
    // Has to follow clear(), which puts the friend 4 away. Both heroes must reach the same offers.
    hero(1).object().position(hero(0).object().position());
    for (const Offer one : offered) lay(0, one);
    game.run(1.5);
  };
  prepare({Find});
  const auto both = [&] { return hero(0).inventory.size() + hero(1).inventory.size(); };
  const std::size_t before = both();
  // Both heroes reach for the one item in turn. The sum of both inventories may grow by just one,
  // whoever gets it.
  for (Offers& one : run().PIM->offers) one.use(true);
  EXPECT_EQ(both(), before + 1) << "his friend was quicker";

  prepare({Thing, Heal});
  hero(0).HP_cur(hero(0).HP_max() / 2);
  // Beside Heal, a short press can only be told from a long one when the key goes up. By then the
  // window is open, and the gong must stay silent.
  fake::key("E", true);
  game.run(0.1);
  press("Escape");
  fake::key("E", false);
  game.run(0.2);
  EXPECT_FALSE(GameManager::isInGame());
  EXPECT_FALSE(hasSounded) << "a window has opened before the key went up";

  press("Escape");
  game.run(1);
  prepare({Vote});
  const auto clicksButton = [&] {
    const auto& button = run().PIM->characterStatsUI.at(0)->btn_useObject;
    return PlayerInputManager::isForButtons(0, placeOf(button->object()));
  };
  EXPECT_TRUE(clicksButton());
  const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"),
                                 {hero(0).object().position() + engine::Vec3{3, 0, 0}});
  game.run(0.5);
  EXPECT_FALSE(clicksButton()) << "who fights strikes with it";
  const auto topBar = engine::findFirst<UI_RightTopBar>();
  EXPECT_FALSE(topBar->accepts(placeOf(*topBar->bars[1]))) << "also behind the minimap";
  engine::destroy(rat);

  prepare({Friend});
  fake::key("E", true);
  game.run(0.5);
  hero(0).alive = false;
  game.run(2.5);
  // The key stays down until after the wait, so it is the hero's fall and not the release that has
  // to stop the rescue.
  fake::key("E", false);
  EXPECT_FALSE(hero(1).alive) << "he fell before he could raise his friend";
}

TEST_F(Offered, aPressThatEndsBehindAFriendsMenuDoesNothing) {
  goDownTogether();
  clear(1);
  for (const Offer one : {Thing, Heal}) lay(1, one);
  game.run(0.6);
  hero(1).HP_cur(hero(1).HP_max() / 2);
  fake::padButton(pad, "a", true);
  game.run(0.2);
  press("Escape");
  ASSERT_FALSE(GameManager::isInGame());
  // The button goes up while the menu is open. The check after closing it shows that the press
  // isn't made up for later.
  fake::padButton(pad, "a", false);
  game.run(0.2);
  press("Escape");
  game.run(0.5);
  EXPECT_TRUE(GameManager::isInGame());
  EXPECT_FALSE(hasSounded);
}

// A hero cannot get as near to a closed door as to the things beside it.
TEST_F(Offered, aClosedDoorOpensBeforeAThingBesideIt) {
  goDownTogether();
  clear(0);
  const auto door = engine::spawn(engine::resources::find<engine::SceneObject>("Usables/Door_Wood"),
                                  {hero(0).object().position() + engine::Vec3{0, 0.8f, 0}})
                        ->get<UO_Door>();
  lay(0, Thing);
  // A locked door must not swallow the press of a hero without its key, so the gong gets it.
  door->needKey = true;
  door->keyID = "keyIron";
  game.run(0.6);
  press("E");
  EXPECT_TRUE(hasSounded) << "he has no key";

  door->needKey = false;
  // Removes the first gong and resets hasSounded, but leaves the door standing for the second
  // half.
  clear(0);
  lay(0, Thing);
  game.run(0.6);
  press("E");
  EXPECT_TRUE(door->opened);
  EXPECT_FALSE(hasSounded);
  game.run(1);
  // An open door no longer takes the press. It must stay open, and the gong gets its turn.
  press("E");
  EXPECT_TRUE(door->opened);
  EXPECT_TRUE(hasSounded);
}

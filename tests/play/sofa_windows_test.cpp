// Two players on one screen: objects and windows must serve the player who has used them.
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/hiring.h"
#include "game/foundation/keys/progress.h"
#include "game/heroes/perks/perk_set.h"
#include "game/input/player_input_manager.h"
#include "game/items/item.h"
#include "game/ui/companions/companion_choice.h"
#include "game/ui/inventory/chest_slot.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/kit/action_key.h"
#include "game/ui/kit/key_icon_object.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/warning_popup.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/sofa.h"

using engine::Ref;
using engine::SceneObject;
using States = GameManager::ScreenStates;

// The front window must show the buttons of this player's device.
static void expectSignsFor(int player) {
  // The front window is used without a check for null, so callers must have a window open.
  const engine::SceneObject& window = WindowLayer::innermost()->object();
  // Only signs that hide by themselves and lie below the front window count, since signs elsewhere
  // may belong to another player. Their images must be on for player 1, who plays with the pad,
  // and off for player 0 at the keyboard.
  for (const auto& sign : engine::findAll<KeyIconObject>())
    if (sign->autoHide && sign->object().isBelow(window))
      EXPECT_EQ(sign->_image->isEnabled(), player == 1) << sign->object().parent()->name;
  // The two leading spaces are the room for the button, so they may only be there when player 1 is
  // served.
  if (const auto skill = Visitor::find("about/description"))  // its text leaves room for a button
    EXPECT_EQ(skill->get<engine::Label>()->text().starts_with("  "), player == 1);
}

// Both heroes can be in reach of the same pot or bag. What counts is who pressed, not who came
// first or last, and the other one's coming and going must not disturb this.
TEST_F(Sofa, aThingBesideBothServesThePlayerWhoPresses) {
  goDownTogether();
  // The stairs serve as a place out of reach. Both positions are copied before the heroes are
  // moved, so they stay valid for the whole test.
  const engine::Vec3 farOff = engine::findByTag("Stairs").at(0)->position(),
                     here = hero(0).object().position();
  const auto pot = engine::spawn(engine::resources::find<SceneObject>("Usables/CampPot"), {here});
  // Opens the inventory through the pot and closes it again. The key goes to player 0 and the pad
  // button to player 1. The state must be GAME at the end, or the next use would start inside a
  // window.
  const auto use = [&](int player) {
    press(player, "E", "a");
    EXPECT_EQ(run().screenState, States::INVENTORY);
    EXPECT_EQ(run().Inventory->playerID(), player);
    press(player, "Escape", "b");
    EXPECT_EQ(run().screenState, States::GAME);
  };
  // With first = 0, hero 0 comes and uses the pot, then hero 1 comes and uses it while hero 0
  // still stands there. Then hero 1 leaves and hero 0 uses it again. With first = 1, the roles are
  // swapped.
  for (const int first : {0, 1}) {
    SCOPED_TRACE(first);
    // Both go away first and the game runs on, so that the arrivals below are noticed as new ones.
    for (const int player : {0, 1}) hero(player).object().position(farOff);
    game.run(0.3);
    for (const int player : {first, 1 - first}) {
      hero(player).object().position(here + engine::Vec3{0, -0.5f, 0});
      game.run(0.3);
      use(player);
    }
    // The one who stayed has not entered again, so the pot must still know him after the other one
    // has left.
    hero(1 - first).object().position(farOff);
    game.run(0.3);
    use(first);
  }

  // The bag gets the same place as the pot, so the pot has to go, or it could take the key press.
  engine::destroy(pot);
  const auto bag =
      engine::spawn(engine::resources::find<SceneObject>("Usables/UsableEnvr_SleepingBag"), {here});
  // The last round leaves hero 1 asleep in the bag and hero 0 beside it. The checks after this
  // loop build on that.
  for (const int player : {0, 1}) {
    SCOPED_TRACE(player);
    // Leaving and returning makes this player the last to arrive, while the other one may still be
    // beside the bag.
    for (const auto& place : {farOff, here}) {
      hero(player).object().position(place);
      game.run(0.3);
    }
    press(player, "E", "a");
    // Both start at 10, so the gains of one second can be compared. If the sleeper has 14 and the
    // other one 10.5, this passes, because 14 is more than 13.5.
    for (const int one : {0, 1}) hero(one).HP_cur(10);
    game.run(1);
    EXPECT_GT(hero(player).HP_cur(), hero(1 - player).HP_cur() + 3) << "the other one sleeps";
  }
  // Tells whether hero 1 is still asleep: starting from 10, he must have more than 13 after one
  // second. It sets his health anew, so it can be called repeatedly.
  const auto healsSleeper = [&] {
    hero(1).HP_cur(10);
    game.run(1);
    return hero(1).HP_cur() > 13;
  };
  // Hero 0 leaves and returns twice without pressing a key. Neither his arrival nor his departure
  // may wake hero 1.
  for (const auto& place : {farOff, here, farOff, here}) {
    hero(0).object().position(place);
    game.run(0.3);
    EXPECT_TRUE(healsSleeper()) << "his friend only passes by";
  }
  // Walking away must end the sleep without a key press, or he would go on healing at a distance.
  hero(1).object().position(farOff);
  game.run(0.3);
  EXPECT_FALSE(healsSleeper()) << "no longer in the bag";

  // At double size, the bag must also take a hero who stands 0.95 below its position, and keep
  // healing him there.
  bag->localScale(2);  // as authors of maps can
  hero(1).object().position(here + engine::Vec3{0, -0.95f, 0});
  game.run(0.3);
  press(1, "E", "a");
  EXPECT_TRUE(healsSleeper());
}

TEST_F(Sofa, aLockedDoorPausesItsOfferOnlyForThePlayerWhoPressed) {
  goDownTogether();
  const auto door = engine::spawn(engine::resources::find<SceneObject>("Usables/DoorIron_Locked"),
                                  {hero(0).object().position()})
                        ->get<UO_Door>();
  // Both stand on the same spot in front of the door, so a difference between their offers can
  // only come from who pressed.
  for (const int player : {0, 1})
    hero(player).object().position(door->object().position() + engine::Vec3{0, -0.6f, 0});
  game.run(0.5);
  // There is one offer per player, and its thing is empty while nothing is offered to him.
  const auto isOffered = [&](int player) {
    return PlayerInputManager::Instance->offers[player].thing();
  };
  // A vain try at the lock takes the offer away from the one who pressed, and 0.2 seconds later
  // the other one must still have his. The 2.5 seconds at the end let the offer return: in the
  // second round, player 0 must have his again while player 1 loses his own.
  for (const int player : {0, 1}) {
    SCOPED_TRACE(player);
    EXPECT_TRUE(isOffered(player));
    press(player, "E", "a");
    game.run(0.2);
    EXPECT_FALSE(isOffered(player));
    EXPECT_TRUE(isOffered(1 - player));
    game.run(2.5);
  }
  EXPECT_FALSE(door->opened);

  // The key is put into the bag of hero 1 only, who then dies far from the door. Player 0 must
  // still be able to open it, so the key of a dead friend counts too.
  hero(1).AddItem(resumed::make("keyIron"), {}, false, false);
  hero(1).object().position(engine::findByTag("Stairs").at(0)->position());
  kill(1);
  game.run(0.3);
  press(0, "E", "a");
  EXPECT_TRUE(door->opened);
}

TEST_F(Sofa, atTheTrapperBothServeTheFirstPlayersCompanion) {
  for (const auto& [key, value] : std::map<std::string, int>{{"bld_petTrapper", 1},
                                                             {"bld_animals", 4},
                                                             {"metTrapper", 1},
                                                             {"dog0", -1},
                                                             {"dog1", -1}})
    Prefs::SetInt(key, value);
  goDownTogether();
  // The assignment sets the level to 40 and passes the same number on to be stored, so hero and
  // stored points agree at the start.
  for (const int player : {0, 1})
    Prefs::SetInt("curPoints" + std::to_string(player), hero(player).lvl = 40);
  engine::spawn(engine::resources::find<SceneObject>("People/NPC_Trapper"),
                {hero(1).object().position() + engine::Vec3{0, 0.6f, 0}});
  game.run(0.5);
  // From here on, only the pad of player 1 is used, but what it chooses must go to hero 0.
  padPress("a");
  padUse(Visitor::find("btn_showPetsList"));
  padUse(engine::findFirst<SelectCompanionUI>()->root_petsList->child(0));
  EXPECT_EQ(companions(0), 1u);
  EXPECT_EQ(companions(1), 0u);
  padUse(Visitor::find("raiseDamage/raise"));
  // The raise costs hero 0 one level, from 40 to 39. The points of player 1, who pressed the
  // button, must stay at 40.
  EXPECT_EQ(hero(0).lvl, 39);
  EXPECT_EQ(Prefs::GetInt("curPoints1"), 40);
  EXPECT_FALSE(Prefs::HasKey("all_1_dog")) << "what it has learnt went to the second one's class";
}

TEST_F(Sofa, theBagStillStopsTimeForTwoPlayersInTheTower) {
  goDownTogether();
  Prefs::SetInt("ObsidianTowerMode", 1);
  Prefs::SetInt("towerMods_DisableInvPause", 3);
  // The scale has to be back at 1 after closing, or the second round would begin with time already
  // stopped and prove nothing.
  for (const int player : {1, 0}) {
    press(player, "Tab", "back");
    EXPECT_EQ(run().screenState, States::INVENTORY);
    EXPECT_EQ(engine::time::scale(), 0) << player;
    press(player, "Escape", "b");
    EXPECT_EQ(engine::time::scale(), 1) << player;
  }
}

TEST_F(Sofa, messagesAndQuestionsSayWhomTheyConcern) {
  goDownTogether();
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  engine::spawn(engine::resources::find<SceneObject>("Usables/SacrificeStatue"),
                {here + engine::Vec3{0, 0.9f, 0}});
  // Only the player who presses stands at the statue, so the message can only concern him.
  for (const int player : {1, 0}) {
    hero(player).object().position(here);
    hero(1 - player).object().position(farOff);
    game.run(0.5);
    press(player, "E", "a");
    // The last child is taken as the newest message. Indexes count from 0 but the names on the
    // screen from 1, so player 1 must be called P2.
    const auto messages = NotificationsManager::Instance->contentRoot->children();
    ASSERT_FALSE(messages.empty());
    const std::string text = messages.back()->getInChildren<engine::Label>()->text();
    EXPECT_TRUE(text.starts_with(player == 1 ? "P2 – " : "P1 – ")) << text;
  }
  engine::destroy(engine::findByName("SacrificeStatue"));
  for (const char* thing : {"Objects/helpTable", "Usables/painting"})
    for (const int player : {1, 0}) {
      hero(player).object().position(here);
      hero(1 - player).object().position(farOff);
      const auto read = engine::spawn(engine::resources::find<SceneObject>(thing), {here});
      game.run(0.5);
      press(player, "E", "a");
      game.run(0.5);
      const auto window = WindowLayer::innermost();
      ASSERT_TRUE(window) << thing;
      const std::string text = window->backButton->object().getInChildren<engine::Label>()->text();
      EXPECT_TRUE(text.starts_with(player == 1 ? "P2 – " : "P1 – ")) << text;
      // The keyboard player closes the window with the same key that opened it, while the pad has
      // its own button for that.
      press(player, "E", "b");
      game.run(0.5);
      EXPECT_TRUE(GameManager::isInGame()) << thing;
      // The next round spawns its thing at the same place, where this one would compete for the
      // key press.
      engine::destroy(read);
    }

  // The pad opens the pause menu, so its title must name P2. The question about leaving must make
  // clear that both go home, though only one of them asks.
  padPress("start");
  EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
  padUse(Visitor::find("BtnLeave"));
  EXPECT_NE(run().WarningPopup->_txt_message->text().find(
                engine::texts::translate("UI/Pause/BothGoHomeWithout")),
            std::string::npos);
  padPress("b");
  // Losing the pad and connecting a new one must leave a pause menu that belongs to player 1, in
  // its title as well as in its list of keys. The new pad replaces the old one in the fixture, so
  // that later presses reach it.
  switchOff();
  game.run(0.3);
  pad = fake::connectPad();
  game.run(0.3);
  EXPECT_TRUE(run().locationName->text().starts_with("P2 – "));
  EXPECT_EQ(run().PauseGO->getInChildren<ActionKey>()->player, 1)
      << "it lists the other one's keys";
}

// These four share one signature, so a deed below can name the number that it is expected to
// change. The test compares this number before and after, for both heroes.
static std::size_t things(const Character& hero) { return hero.inventory.size(); }
static std::size_t company(const Character& hero) { return hero.ctrl->Pets.size(); }
static std::size_t perks(const Character& hero) { return hero.PassiveSkills().skills().size(); }
static std::size_t strength(const Character& hero) { return std::size_t(hero._attStrength); }

// Plays a series of deeds once per player. The number that belongs to the deed must change for the
// one who acts and stay the same for the other.
TEST_F(Sofa, anActionInAWindowAffectsItsPlayerAlone) {
  for (const auto& [key, value] :
       std::map<std::string, int>{{"waterDung", 1},  // makes mercenaries appear
                                  {"bld_attributes", 1},
                                  {"bld_blacksmith", 5},
                                  {"metMystic", 1},
                                  {"metTrader", 1},
                                  {keys::gems, 9999}})
    Prefs::SetInt(key, value);
  goDownTogether();
  run().AddMoney(9000, false, true, false);
  for (const int player : {0, 1}) {
    // Both get the same level and the same stored points, so neither player lacks the means for a
    // deed.
    Prefs::SetInt("curPoints" + std::to_string(player), hero(player).lvl = 40);
    hero(player).AddPassiveSkill(hero(player).GetRandomPerks(1).at(0));
  }
  // A step without a button hands null to choose.
  struct Step {
    const char *control, *button = nullptr;
  };
  // The order matters at the end: the warriors hired in the last deed but one are companions that
  // the statue can take in the last.
  const struct {
    const char* place;  // null: opens the inventory
    std::vector<Step> steps;
    std::size_t (*changes)(const Character&);
  } deeds[] = {
      {nullptr, {{"butUse", "a"}}, things},
      {nullptr, {{"sheetTab"}, {"strength"}, {"fastSkill"}, {"ButtonApply", "y"}}, strength},
      {"Objects/CharacterChest", {{"place1/GetItemButton"}, {"butSell", "x"}}, things},
      {"Objects/Forge_table",
       {{"forgeSlot1"}, {"butSell", "x"}, {"forgeSlot2"}, {"butSell", "x"}, {"btn_buy_gold", "x"}},
       things},
      {"People/_Trader", {{"cell0"}, {"butSell", "x"}}, things},
      {"People/NPC_Mystic", {{"perk_row"}, {"perkCard/btn_activateSkill"}}, perks},
      {"People/Hire_Warrior", {{"hireForGold"}}, company},
      {"Usables/SacrificeStatue", {{"companion_cell"}}, company},
  };
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  for (const auto& [place, steps, changes] : deeds)
    for (const int player : {1, 0}) {
      SCOPED_TRACE(testing::Message() << (place ? place : steps[0].control) << " " << player);
      // The rounds share one floor and its stored state, so what an earlier round left in the
      // chest must not reach this one.
      ChestItemSlot::EraseItem(0, "");
      Prefs::SetInt("mysticWasUsed", 0);  // otherwise, she would talk about it first
      for (const int one : {0, 1}) {
        hero(one).object().position(one == player ? here : farOff);
        hero(one).inventory.clear();
        // Deeds at a place get two swords, as the forge fills two slots. The inventory deeds get
        // one potion: using it brings the count from 1 to 0, while the other hero keeps his.
        for (int i = 0; i < (place ? 2 : 1); ++i)
          hero(one).AddItem(engine::resources::find<SO_Item>(place ? "gladius" : "healthPotion"),
                            {}, false, false);
      }
      // Counted only after the bags were refilled, or the refilling itself would look like a
      // change.
      const std::size_t before[] = {changes(hero(0)), changes(hero(1))};
      Ref<SceneObject> thing;
      if (place)
        thing = engine::spawn(engine::resources::find<SceneObject>(place),
                              {here + engine::Vec3{0, 0.6f, 0}});
      // A chance of 1 keeps luck out of the mercenary's appearance. It is set before the next
      // frame runs, and skipped for things that are no mercenary or if nothing was spawned.
      if (const auto sellsword = thing ? thing->get<MercenaryController>() : nullptr)
        sellsword->chanceBeforeMinFloor = 1;
      game.run(0.5);
      place ? press(player, "E", "a") : press(player, "Tab", "back");
      game.run(0.5);
      const auto window = WindowLayer::innermost();
      ASSERT_TRUE(window);
      // The other player tries to confirm and to cancel. The same window must still be in front,
      // so neither press may open or close anything.
      press(1 - player, "Return", "a");
      press(1 - player, "Escape", "b");
      EXPECT_EQ(WindowLayer::innermost(), window) << "it obeys the other one";
      // A step may bring another window to the front, so the signs are checked again before the
      // next one.
      for (const auto& [control, button] : steps) {
        expectSignsFor(player);
        choose(player, control, button);
        game.run(0.3);
      }
      // Steps may leave several windows on top of each other. The limit of nine presses turns a
      // window that won't close into a failed check instead of an endless loop.
      for (int i = 0; i < 9 && run().screenState != States::GAME; ++i) press(player, "Escape", "b");
      EXPECT_EQ(run().screenState, States::GAME);
      EXPECT_NE(changes(hero(player)), before[player]);
      EXPECT_EQ(changes(hero(1 - player)), before[1 - player]);
      // A hired mercenary is the spawned object itself and now belongs to the hero's companions,
      // so he must survive. Other things make room for the next round.
      if (thing && !std::ranges::count(hero(player).ctrl->Pets, thing)) engine::destroy(thing);
    }
}

TEST_F(Sofa, anAltarServesBothOrOnlyThePlayerWhoPressed) {
  goDownTogether();
  const engine::Vec3 here = hero(0).object().position(),
                     farOff = engine::findByTag("Stairs").at(0)->position();
  // An altar that serves both must also reach the hero who stands far away at the stairs.
  const struct {
    const char* altar;
    bool servesBoth;
  } cases[] = {{"Altar_Speed", true},
               {"Cauldron_Health", true},
               {"Altar_StrangeStone", false},
               {"Altar_Strays", false}};
  for (const auto& [name, servesBoth] : cases)
    for (const int player : {1, 0}) {
      SCOPED_TRACE(testing::Message() << name << " " << player);
      std::size_t company[2];
      for (const int one : {0, 1}) {
        hero(one).object().position(one == player ? here : farOff);
        // The loop runs over a copy, because RemoveEffect takes entries out of the list that would
        // otherwise be walked through.
        for (const auto& effect : std::vector(hero(one).buffsList)) hero(one).RemoveEffect(effect);
        EXPECT_TRUE(hero(one).buffsList.empty());
        company[one] = companions(one);
      }
      const auto altar =
          engine::spawn(engine::resources::find<SceneObject>(std::string("Usables/") + name),
                        {here + engine::Vec3{0, 0.6f, 0}});
      game.run(0.5);
      press(player, "E", "a");
      EXPECT_FALSE(hero(player).buffsList.empty());
      // For an altar that serves both, the other hero's list must have something in it. For the
      // others, it must still be empty.
      EXPECT_EQ(hero(1 - player).buffsList.empty(), !servesBoth);
      // The name is turned into a string so that the text is compared, not the pointers. Only this
      // altar may bring the presser a companion, and never one for the other player.
      EXPECT_EQ(companions(player) > company[player], name == std::string("Altar_Strays"));
      EXPECT_EQ(companions(1 - player), company[1 - player]);
      engine::destroy(altar);
    }
}

TEST_F(Sofa, eitherLeadsBothDownTheStairs) {
  for (const int player : {1, 0}) {
    SCOPED_TRACE(player);
    goDownTogether();
    // No treasury on the way.
    hero(0).PassiveSkills().AddParams(PerkEffectTypes::special_location_treasureChance, -5);
    const int depth = run().curDungLvl;
    hero(player).object().position(engine::findByTag("Stairs").at(0)->position());
    game.run(0.5);
    // The reference becomes empty once the old floor's manager is destroyed, which shows that the
    // floor is really gone. The loop waits for this for at most 100 times 0.1, so ten seconds.
    const Ref<GameManager> floor = &run();
    press(player, "E", "a");
    for (int i = 0; i < 100 && floor; ++i) game.run(0.1);
    ASSERT_FALSE(floor);
    ASSERT_TRUE(arrives("floor_catacombs"));
    EXPECT_EQ(heroes(), 2);
    EXPECT_EQ(run().curDungLvl, depth + 1);
    // Two heroes of different classes show that the second one came along and is not a copy of the
    // first.
    EXPECT_NE(hero(0).charClass, hero(1).charClass);
    // The next round goes down from home again, so this run has to be finished and the way back
    // completed first.
    run().FinishGame();
    ASSERT_TRUE(goesHome());
  }
}

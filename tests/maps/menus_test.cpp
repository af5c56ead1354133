/*
 * Plays through the menus of a scenario: when they stop the game, how they can be left, why a
 * button is off and how a price is paid. The fixture builds the data of the buttons, sends it to
 * the running scenario as an action and lets time pass, and a Visitor then answers with one of the
 * devices. The price is paid from the global variable "silver", which give() sets and valueOf()
 * reads. While a menu is open the time scale must be 0, and after it isPlaying() must be true
 * again.
 */
#include "game/scenario/runtime/menus.h"
#include "engine/core/time.h"
#include "engine/ui/text/label.h"
#include "game/foundation/keys/maps.h"
#include "game/foundation/prefs.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/player_input_manager.h"
#include "game/scenario/runtime/menu_views.h"
#include "game/ui/hud/character_stats_ui.h"
#include "tests/maps/toll_house.h"
#include "tests/visitor.h"

namespace {

using Scopes = QD_VariableScopes;

// A price of 0 leaves the list of costs empty and does not add a cost of 0.
std::shared_ptr<QD_CustomMenuButtonData> button(const char* id, float price = 0) {
  const auto data = std::make_shared<QD_CustomMenuButtonData>(
      QD_CustomMenuButtonData{.buttonId = id, .textRaw = "{{ silver }} of {{gold}}"});
  if (price > 0)
    data->costs = {std::make_shared<QD_CustomMenuCostEntryData>(
        QD_CustomMenuCostEntryData{.resourceVariableId = "silver", .amount = price})};
  return data;
}

class ScenarioMenu : public TollHouse {
 protected:
  using Menus = QD_ScenarioCustomMenuController;

  // Does not wait, so a test can act while the menu still ignores input. `intParam` carries
  // canBeClosed as 1 or 0.
  void show(QD_List<QD_CustomMenuButtonData> buttons, bool canBeClosed = false) {
    runtime->ExecuteShowCustomButtons(nullptr,
                                      make({.type = Actions::ShowCustomButtons,
                                            .intParam = canBeClosed,
                                            .showCustomButtonsTitleRaw = "A question",
                                            .showCustomButtonsCallbackEventId = "favour",
                                            .showCustomButtonsEntries = std::move(buttons)}));
  }
  // The 1.1 lead past the time in which a new menu ignores input; a press after 0.4 is still lost,
  // as noBlowOfAFightAnswersIt shows.
  void open(QD_List<QD_CustomMenuButtonData> buttons, bool canBeClosed = false) {
    show(std::move(buttons), canBeClosed);
    play(1.1f);
  }
  // A menu stops the time and the hero's movement separately, so both must be back before the game
  // counts as going on.
  bool isPlaying() {
    return GameManager::isInGame() && engine::time::scale() == 1 && hero->ctrl->canMove;
  }
  // Sets the amount and does not add to it.
  void give(int silver) { runtime->SetVariableValue(nullptr, Scopes::Global, "silver", silver); }
};

}  // namespace

TEST_F(ScenarioMenu, aShopHoldsTheGameAndTakesItsPriceFromEveryDevice) {
  for (const Visitor::With device : Visitor::everyDevice) {
    Visitor visitor(device);
    // The round before has changed the silver and the hit points, so both are set again for each
    // device.
    give(3);
    hero->HP = 10;
    use("scales");
    play(1.1f);
    ASSERT_TRUE(Menus::Instance->IsOpen());
    EXPECT_EQ(engine::time::scale(), 0);
    EXPECT_FALSE(hero->ctrl->canMove);
    visitor.use("store");  // too expensive
    visitor.back();        // has no effect until something is chosen
    EXPECT_TRUE(Menus::Instance->IsOpen());
    visitor.use("heal");
    play(0.6f);
    EXPECT_FALSE(Menus::Instance->IsOpen());
    EXPECT_TRUE(isPlaying());
    // Of the 3 silver, 2 were taken for "heal"; the attempt at "store" has cost nothing.
    EXPECT_EQ(valueOf("silver"), "1");
    EXPECT_GT(hero->HP, 40);
    EXPECT_EQ(engine::findByName("questLine2")->child("text")->get<engine::Label>()->text(),
              "Silver in your purse: 1");
  }
}

TEST_F(ScenarioMenu, aButtonThatIsOffSaysWhy) {
  // The hero has 3 silver in all cases. "guard" and "gate" fail their condition, "shop" and "inn"
  // their price, and "store" meets its condition but cannot be paid. The button's own text comes
  // first, with its variables filled in, so {{silver}} becomes 3. If it is empty, the reason is
  // built from the condition or the cost that failed.
  const struct {
    const char *id, *silver;  // silver: the required amount; null: no condition
    float price;
    const char *own, *shown;
  } cases[] = {{"guard", "100", 0, "", "If [Global] silver Equal 100"},
               {"gate", "100", 0, "Bring 100, not {{silver}}", "Bring 100, not 3"},
               {"shop", nullptr, 100, "", "silver < 100"},
               {"inn", nullptr, 100, "Not enough silver", "Not enough silver"},
               {"store", "3", 100, "Once you can pay", "Once you can pay"}};
  QD_List<QD_CustomMenuButtonData> buttons;
  for (const auto& one : cases) {
    buttons.push_back(button(one.id, one.price));
    buttons.back()->disabledReasonRaw = one.own;
    if (one.silver)
      buttons.back()->enableConditions = {std::make_shared<QD_ConditionData>(
          QD_ConditionData{.type = QD_ConditionData::ConditionTypes::VariableCompare,
                           .variableId = "silver",
                           .compareValue = one.silver})};
  }
  give(3);
  open(buttons);
  for (const auto& one : cases) {
    const auto view = engine::findByName(one.id)->get<QD_ScenarioCustomMenuButtonView>();
    EXPECT_EQ(view->_disabledReason->text(), one.shown) << one.id;
  }
}

// A press meant for the fight may come just as a menu appears. Here a choice and an attempt to
// leave both come 0.4 after it and must be lost for good, not merely delayed, which is why the
// menu is checked after another 1.1. The second menu replaces the first, still open one, and
// ignores input anew.
TEST_F(ScenarioMenu, noBlowOfAFightAnswersIt) {
  Visitor visitor(Visitor::With::Mouse);
  visitor.reads = false;
  for (const bool leaves : {false, true}) {
    show({button("first")}, true);
    play(0.4f);
    leaves ? visitor.back() : visitor.use("first");
    play(1.1f);
    EXPECT_TRUE(Menus::Instance->IsOpen()) << leaves;
  }
  // The same press counts now that the menu has been open long enough.
  visitor.use("first");
  play(0.6f);
  EXPECT_FALSE(Menus::Instance->IsOpen());
}

TEST_F(ScenarioMenu, withoutAChoiceOrWithACloseButtonItCanBeLeft) {
  for (const Visitor::With device : Visitor::everyDevice)
    for (const bool canBeClosed : {false, true}) {
      Visitor visitor(device);
      // A price of 100 is too high, so without a close button there is nothing to choose and the
      // menu must let the player go. With a close button the offer is free, and leaving must work
      // although there is a choice.
      open({button("offer", canBeClosed ? 0 : 100)}, canBeClosed);
      EXPECT_EQ(engine::time::scale(), 0);
      visitor.back();
      play(0.6f);
      EXPECT_FALSE(Menus::Instance->IsOpen());
      EXPECT_TRUE(isPlaying());
    }
  const auto hidden = button("hidden");
  hidden->showConditions = {std::make_shared<QD_ConditionData>(
      QD_ConditionData{.type = QD_ConditionData::ConditionTypes::VariableCompare,
                       .variableId = "wave",
                       .compareValue = "7"})};
  // The only button is hidden, as "wave" is not 7, so the menu must not stop the game.
  open({hidden});
  EXPECT_TRUE(isPlaying());

  // The next menu replaces an open one, and the game stays paused.
  give(3);
  const auto second = button("second", 2);
  second->spendCostsOnClick = false;  // only has to be available
  open({button("first")});
  open({second});
  EXPECT_FALSE(Visitor::find("first"));
  Visitor(Visitor::With::Mouse).use("second");
  play(0.6f);
  EXPECT_TRUE(isPlaying());
  // The price of 2 was covered but not taken.
  EXPECT_EQ(valueOf("silver"), "3");
}

TEST_F(ScenarioMenu, otherScreensOverItLetNobodyPlayBehindIt) {
  Visitor visitor(Visitor::With::Mouse);
  open({button("first")});
  hero->SetPerksCounter(3);  // the next perk needs four points
  runtime->ExecuteAddPerkProgressAction(nullptr, nullptr);
  // Long enough for the cards to appear if the open menu did not hold them back.
  play(6);
  EXPECT_FALSE(PassiveSkillsUI::isActive()) << "the cards wait for his answer";
  visitor.use("first");
  play(2);
  ASSERT_TRUE(PassiveSkillsUI::isActive());
  for (int i = 0; i < 2; ++i) visitor.use("card3/btn_activateSkill");
  play(2);
  EXPECT_FALSE(PassiveSkillsUI::isActive());
  EXPECT_TRUE(isPlaying());

  // The same for the pause menu, which also opens when the window loses the focus.
  open({button("second")});
  GameManager::Instance->focusChanged(false);
  GameManager::Instance->focusChanged(true);
  play(0.3f);
  visitor.back();
  play(0.3f);
  EXPECT_FALSE(GameManager::Instance->PauseGO->isActive());
  // Leaving the pause menu must not start the time again while the question is still open.
  EXPECT_EQ(engine::time::scale(), 0);
  visitor.use("second");
  play(0.6f);
  EXPECT_TRUE(isPlaying());

  // A menu that opens while the inventory is open must remain after that is closed.
  GameManager::Instance->ShowInventory(true, 0, false);
  open({button("third")});
  GameManager::Instance->ShowInventory(false, 0, false);
  play(0.1f);
  EXPECT_EQ(engine::time::scale(), 0);
  visitor.use("third");
  play(0.6f);
  EXPECT_TRUE(isPlaying());
}

TEST_F(ScenarioMenu, aMapMayBeginWithOne) {
  std::string map = FileBasedPrefs::GetString(keys::customMapDATA, "");
  // Must match the stored map character for character, including the spaces. If it is not found,
  // the assertion ends the test before replace() would throw for a position of npos.
  const std::string use = R"("eventData": {"type": 8, "stringParam": "scales"})";
  ASSERT_NE(map.find(use), map.npos);
  // The event no longer waits for the use of the scales, so the menu opens by itself after the
  // restart.
  FileBasedPrefs::SetString(keys::customMapDATA,
                            map.replace(map.find(use), use.size(), R"("eventData": {"type": 0})"));
  CustomMapManager::Current()->RestartMap();
  play(2);
  ASSERT_TRUE(Menus::Instance->IsOpen());
  EXPECT_EQ(engine::time::scale(), 0);
  // The display must be filled in although the menu stops the time right at the beginning.
  EXPECT_EQ(PlayerInputManager::Instance->characterStatsUI[0]->HpBar.txt_bar_value->text(),
            "80 / 80");
}

TEST_F(ScenarioMenu, pricesAreTakenFromWhatTheMenuKnows) {
  // Each price is compared with the held amount by itself: 5 silver cover 3 and also 4, though
  // together they make 7, and paying then ends at 0 and not below. What is left is a whole number:
  // 5 and a price of 2.5 give 2, while 3 and 0.25 give 3. In the reason an amount is rounded to
  // two decimals, so 2.125 appears as 2.13.
  const struct {
    int held;
    std::vector<float> prices;
    const char *reason, *left;
  } cases[] = {{5, {2.5f}, "", "2"},
               {5, {3, 4}, "", "0"},
               {5, {7}, "silver < 7", "0"},
               {3, {0.25f}, "", "3"},
               {2, {1, 2.125f}, "silver < 2.13", "0"}};
  for (const auto& [held, prices, reason, left] : cases) {
    give(held);
    QD_ScenarioCustomMenuVariableSnapshot snapshot;
    snapshot.CopyFrom(runtime, nullptr);
    // In the raw string \n is a backslash and a letter, and the result must have a real line break
    // there. The unknown {{gold}} stays as it is.
    EXPECT_EQ(runtime->FormatMenuTemplate(snapshot, R"({{ silver }}\nof {{gold}})"),
              std::to_string(held) + "\nof {{gold}}");
    // Changed after the snapshot was taken, to show that checking and paying go by the snapshot.
    // With the live value the price of 7 would be covered and 43 would be left.
    give(50);
    QD_List<QD_CustomMenuCostEntryData> costs;
    for (const float price : prices) costs.push_back(button("", price)->costs[0]);
    std::string failReason;
    EXPECT_EQ(runtime->TryCanAffordMenuCosts(snapshot, costs, failReason), !*reason);
    EXPECT_EQ(failReason, reason);
    runtime->TrySpendMenuCosts(snapshot, costs);
    EXPECT_EQ(valueOf("silver"), left) << held;
  }
  const auto cost = [](const char* icon, const char* label, float amount) {
    return std::make_shared<QD_CustomMenuCostEntryData>(QD_CustomMenuCostEntryData{
        .resourceVariableId = "silver", .amount = amount, .iconId = icon, .labelRaw = label});
  };
  // Without a label the name of the variable is shown. The icon " Gold" is trimmed and put in
  // small letters to name a sprite, while "*" is printed as it is. The amounts do not depend on
  // what is held, so an empty snapshot will do.
  EXPECT_EQ(runtime->BuildMenuCostsDisplay(
                {}, {cost("", "", 2), cost(" Gold", "Coins", 1.5f), cost("*", "Stars", 3)}),
            "silver: 2  <sprite name=price_gold> Coins: 1.5  * Stars: 3");
  QD_ScenarioCustomMenuVariableSnapshot snapshot;
  snapshot.CopyFrom(runtime, nullptr);
  std::string failReason;
  // The label also replaces the name of the variable in the reason.
  EXPECT_FALSE(runtime->TryCanAffordMenuCosts(snapshot, {cost("", "Coins", 900)}, failReason));
  EXPECT_EQ(failReason, "Coins < 900");
}

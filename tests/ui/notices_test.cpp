/*
 * Checks the messages that appear over the game: help, events, rewards and the toasts of a
 * speaker. The fixture loads the shop with fresh settings, and each test then opens messages
 * through the game's own calls and closes them as a player would. What matters besides the texts
 * is the state they share with the rest of the game: the time scale, the screen state and the
 * stored currency. Game time has to be run between the steps, so that popups can open and close
 * before the next input.
 */
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/heroes/character.h"
#include "game/ui/popups/get_currency_ui.h"
#include "game/ui/popups/help.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/popup_events_manager.h"
#include "game/ui/popups/show_notifications_event.h"
#include "game/ui/settings/settings_manager.h"
#include "tests/foundation/support.h"
#include "tests/visitor.h"

class Notices : public HeadlessTest {
 protected:
  // The settings are reset and the entry stored before the scene is loaded, so that its objects
  // already find them when they start.
  Notices() {
    SettingsManager::StaticResetAllSettings();
    FileBasedPrefs::SetInt("helloWorld", 1);
    engine::scenes::load("_shop");
    game.run(2);
  }

  // Makes a new popup on each call. A later one replaces the one before, whose reference then
  // turns empty.
  static engine::Ref<GetCurrencyUI> popUp() {
    return engine::spawn(engine::resources::find<engine::SceneObject>("GetCurrencyUI"))
        ->get<GetCurrencyUI>();
  }
};

TEST_F(Notices, helpStopsTheTimeUntilAnyDeviceClosesIt) {
  for (const auto device : Visitor::everyDevice) {
    Visitor visitor(device);
    Help::Instance->HelpShow("Scenery/Raven");
    game.run(0.4);
    EXPECT_EQ(Help::Instance->text->text(), "Raven");
    EXPECT_EQ(engine::time::scale(), 0);
    visitor.use("help/closeHelp");
    EXPECT_FALSE(Help::Instance->isShown());
    EXPECT_EQ(engine::time::scale(), 1);
  }

  // Help opened over the pause must give back the pause, not simply set the time running: the
  // scale stays 0 after closing, where it returned to 1 above.
  GameManager::Instance->ChangeState(GameManager::ScreenStates::PAUSE);
  Help::Instance->HelpShowLocalized("As it is");
  game.run(0.4);
  Visitor(Visitor::With::Gamepad).back();
  EXPECT_FALSE(Help::Instance->isShown());
  EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::PAUSE);
  EXPECT_EQ(engine::time::scale(), 0);
}

TEST_F(Notices, escapeOpensNoPauseUnderAnEvent) {
  PopupEventsManager::Instance()->ShowPopup("Quests/Messages/GreatJob", "UI/Pause/HelloWorldText");
  game.run(0.5);
  engine::input::fake::key("Escape", true);
  game.run(0.1);
  EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::GAME);

  // When the window loses the focus, the pause menu must open anyway, and outlast the event.
  GameManager::Instance->focusChanged(false);
  GameManager::Instance->focusChanged(true);
  game.run(0.4);
  // Confirming closes the event, but the pause menu that opened beneath it has to keep the time
  // stopped.
  Visitor(Visitor::With::Mouse).use("confirmButton");
  game.run(0.4);
  EXPECT_FALSE(PopupEventsManager::Instance()->IsActive());
  EXPECT_EQ(GameManager::Instance->screenState, GameManager::ScreenStates::PAUSE);
  EXPECT_EQ(engine::time::scale(), 0);
}

TEST_F(Notices, currencyIsBookedButNeverBelowNothing) {
  FileBasedPrefs::SetInt(keys::money, 7);
  FileBasedPrefs::SetInt(keys::gems, 5);
  const auto first = popUp();
  first->AddPlayerGold(1500);
  EXPECT_EQ(first->txt_Value->text(), "1,500");
  EXPECT_EQ(FileBasedPrefs::GetInt(keys::money), 1507);

  const auto second = popUp();
  EXPECT_FALSE(first);
  // The label shows the requested change, while the stored amount stops at zero: 5 - 20 is kept as
  // 0, not -15.
  second->AddPlayerGems(-20);
  EXPECT_EQ(second->txt_Value->text(), "-20");
  EXPECT_EQ(FileBasedPrefs::GetInt(keys::gems), 0);
  game.run(0.4);
  Visitor(Visitor::With::Gamepad).use("closeCurrency");
  EXPECT_FALSE(GetCurrencyUI::IsActive());

  // Both amounts are booked at once, but shown in turn. The gems are already 4 while the label
  // still says 30. The first Close moves on to the gems, and the second ends the popup.
  const auto both = popUp();
  both->AddPlayerGold(30);
  both->AddPlayerGems(4);
  EXPECT_EQ(FileBasedPrefs::GetInt(keys::gems), 4);
  EXPECT_EQ(both->txt_Value->text(), "30") << "one after the other";
  both->Close();
  EXPECT_EQ(both->txt_Value->text(), "4");
  both->Close();
  EXPECT_FALSE(GetCurrencyUI::IsActive());
}

TEST_F(Notices, aSpeakerGoesThroughHisLinesButNotTooOften) {
  const auto raven = engine::findByName("raven")->get<ShowNotificationsEvent>();
  // A shorter list makes the sequence come round to its beginning within this test. The indices
  // are reset below, after the list and the mode have changed.
  raven->notificationLocKeys.pop_back();
  raven->showingMode = ShowNotificationsEvent::ShowingModes::Sequential;
  raven->minTimeBetweenShows = 0.3f;
  raven->ResetIndices();
  const auto said = [] {
    std::vector<std::string> lines;
    for (const auto& toast : engine::findAll<NotificationPopup>())
      lines.push_back(toast->text_message->text());
    // Sorted because the order in which the toasts are found need not be the order in which they
    // were shown.
    std::ranges::sort(lines);
    return lines;
  };
  GameManager::localHero()->object().position(raven->object().position());
  // The calls come 0.2 seconds apart, less than the minimum of 0.3, so one that follows a shown
  // line too closely is refused. The repeated line is where the sequence has started again.
  for (int i = 0; i < 4; ++i) {
    game.run(0.2);
    raven->ShowNotification();
  }
  EXPECT_EQ(said(), (std::vector<std::string>{"Raven: Deeper! Deeper!", "Raven: Deeper! Deeper!",
                                              "Raven: Five went down. One came back."}));
}

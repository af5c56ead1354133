#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/quests.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/run_display.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/keys/tutorials.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/items/equipment.h"
#include "game/net/dungeon_network_manager.h"
#include "game/ui/popups/popup_events_manager.h"

using engine::Colour;
using engine::Ref;
namespace tween = engine::tween;

namespace {

constexpr Colour clear{0, 0, 0, 0};
constexpr float leavingHeight = 80;

void play(const Ref<engine::Sound>& sound) {
  if (sound && SFXController::Instance) SFXController::Instance->PlaySFX_Override(sound);
}

// Messages belong to the game: they wait while it is paused.
void leave(const Ref<engine::Label>& label, float delay) {
  const Ref<engine::SceneObject> line = &label->object();
  tween::moveLocal(line, {line->localPosition().x, leavingHeight}, 1.2f)
      .delay(std::max(0.f, delay - 0.1f))
      .clock(engine::Clock::Game);
  tween::colour(label, clear, 0.4f).delay(delay).clock(engine::Clock::Game);
}

void reset(engine::Label& label) {
  label.object().localPosition({});
  label.object().localScale(1);
}

}  // namespace

// --- The message line ---

void GameManager::ShowMessage(const std::string& message, Ref<engine::Sound> sound, float delay) {
  if (!rich_messageText) return;
  KillMessageTweens();
  reset(*rich_messageText);
  rich_messageText->text(message);
  rich_messageText->colour = clear;
  tween::colour(rich_messageText, {0.9f, 0.9f, 0.9f, 1}, 0.8f)
      .clock(engine::Clock::Game)
      .onEnd([this, delay] {
        if (delay != 0) return leave(rich_messageText, delay);
        const Ref<engine::SceneObject> line = &rich_messageText->object();
        tween::moveLocal(line, {line->localPosition().x, leavingHeight}, 1.2f)
            .clock(engine::Clock::Game);
      });
  play(sound);
}

void GameManager::ShowMessage(const std::string& message, MessageAnimations animation,
                              Colour targetColor, Ref<engine::Sound> sound, float delay,
                              int fontSize) {
  if (!rich_messageText) return;
  if (message.empty()) return DismissMessage(delay);
  KillMessageTweens();
  reset(*rich_messageText);
  rich_messageText->text(FormatRichMessageText(message, fontSize));
  rich_messageText->colour = targetColor;
  const Ref<engine::SceneObject> line = &rich_messageText->object();
  const auto hideLater = [this, delay] { ScheduleMessageHide(delay); };
  switch (animation) {
    case MessageAnimations::ColorFade:
      rich_messageText->colour = clear;
      tween::colour(rich_messageText, targetColor, 0.8f)
          .clock(engine::Clock::Game)
          .onEnd(hideLater);
      break;
    case MessageAnimations::PunchScale:
      line->localScale(0.9f);
      tween::punchScale(line, {0.15f, 0.15f}, 0.3f, 4, 0.5f)
          .clock(engine::Clock::Game)
          .onEnd(hideLater);
      break;
    case MessageAnimations::PingPong:
      tween::scale(line, {1.08f, 1.08f}, 0.5f)
          .ease(engine::Ease::InOutSine)
          .loops(-1, true)
          .clock(engine::Clock::Game);
      [[fallthrough]];
    default:
      hideLater();
  }
  play(sound);
}

void GameManager::DismissMessage(float delay) {
  if (!IsMessageDisplayed()) return;
  KillMessageTweens();
  rich_messageText->object().localScale(1);
  leave(rich_messageText, std::max(0.f, delay));
}

void GameManager::ScheduleMessageHide(float delay) {
  if (delay != 0 && rich_messageText) leave(rich_messageText, delay);
}

void GameManager::KillMessageTweens() {
  if (!rich_messageText) return;
  tween::kill(rich_messageText);
  tween::kill(Ref<engine::SceneObject>(&rich_messageText->object()));
}

bool GameManager::IsMessageDisplayed() {
  return rich_messageText &&
         (!rich_messageText->text().empty() || rich_messageText->colour.a > 0.01f);
}

std::string GameManager::FormatRichMessageText(const std::string& message, int fontSize) {
  return "<size=" + std::to_string(fontSize < 1 ? 55 : fontSize) + ">" + message + "</size>";
}

// --- The older line, for texts of other players ---

void GameManager::ShowMessageFunction(const std::string& message, Ref<engine::Sound> sound) {
  ShowMessageColor(message, {1, 1, 1, 1}, sound);
}

void GameManager::ShowMessageColor(const std::string& message, Colour colour,
                                   Ref<engine::Sound> sound) {
  display::write(messageText, message);
  if (messageText) messageText->colour = colour;
  if (messageAnim) {
    messageAnim->set("pingPong", false);
    messageAnim->trigger("Show");
  }
  play(sound);
}

void GameManager::ShowMessageStatic(const std::string& message, const std::string& colour,
                                    float size) {
  if (messageText) messageText->colour = {1, 1, 1, 1};
  const std::string coloured =
      message.empty() || colour.empty() ? message : "<color=" + colour + ">" + message + "</color>";
  display::write(messageText, "<size=" + engine::texts::number(size) + ">" + coloured + "</size>");
  if (messageAnim) messageAnim->set("pingPong", !message.empty());
}

// --- A floor begins ---

void GameManager::ShowHelloMessage() {
  FileBasedPrefs::SetInt("helloWorld", 1);
  FileBasedPrefs::SetInt(keys::tutorialCheck, 1);
  if (FileBasedPrefs::GetInt(keys::bld_base, 0) == 0) FileBasedPrefs::SetInt(keys::bld_base, 1);
  if (const auto popup = PopupEventsManager::Instance())
    popup->ShowPopup("Quests/Messages/GreatJob", "UI/Pause/HelloWorldText");
  FileBasedPrefs::ManualySave();
}

void GameManager::HelloWorldClose() {
  display::show(HelloWorldGo, false);
  engine::time::scale(1);
  ChangeState(ScreenStates::GAME);
}

namespace {

// The reward for those who have crossed the last place of the story.
void finishStory(const GameManager& run) {
  if (run.location != Locations::ruins || run.curDungLvl != 6 ||
      FileBasedPrefs::GetInt("campaignComplete", 0) != 0)
    return;
  FileBasedPrefs::SetInt("campaignComplete", 1);
  if (const auto popup = PopupEventsManager::Instance())
    popup->ShowPopup("Quests/Messages/GreatJob", "Quests/Messages/BorderlandsComplete",
                     engine::resources::find<SO_Item>("Items/Usables/RunePortal_Camp"));
}

// What a machine collected for the player on the way between two floors.
void takeAutoLoot(GameManager& run) {
  if (const int coins = FileBasedPrefs::GetInt(keys::autoLootCoins, 0); coins > 0)
    run.AddMoney(coins, true, false, false);
  if (const int gems = FileBasedPrefs::GetInt(keys::autoLootGems, 0); gems > 0)
    run.AddCrystall(gems, true, false);
  FileBasedPrefs::SetInt(keys::autoLootCoins, 0);
  FileBasedPrefs::SetInt(keys::autoLootGems, 0);
}

}  // namespace

void GameManager::StartInv1() {
  // It praises what he did in the first dungeon.
  if (location == Locations::catacombs && FileBasedPrefs::GetInt(keys::tutorialComplete, 0) == 1 &&
      FileBasedPrefs::GetInt("helloWorld", 0) == 0 &&
      FileBasedPrefs::GetInt(keys::maxRaids, 0) == 0)
    ShowHelloMessage();
  if (_isConnected && !_isServer && DungeonNetworkManager::Instance)
    DungeonNetworkManager::Instance->GetCurDeepFromNetwork();
  if (ShowLocationTitle) {
    const std::string custom = customTitleIDLocalized.text();
    ShowMessage(custom.empty() ? display::floorTitle(*this, true) : custom, ShowFloorNameSound,
                customTitleShowedDelay);
  }
  finishStory(*this);
  later("StartInv2", 2.4, [this] { StartInv2(); });
  takeAutoLoot(*this);
}

void GameManager::StartInv2() {
  if (const auto quests = QM())
    quests->SendCondition(QuestTypes::MOVE_TO_FLOOR, engine::enumName(location), curDungLvl);
}

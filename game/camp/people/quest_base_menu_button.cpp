#include "game/camp/people/quest_base_menu_button.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/bestiary_ui.h"
#include "game/camp/people/quests.h"
#include "game/ui/kit/display.h"

COMPONENT(QuestBaseMenuButton, checkmark, questDescription, getRewardButton, rewardValue,
          minDescrPosition, maxDescrPosition, FloatGemTEMPLATE, GetReward, ShowBesty,
          ShowDailyQuestsWithoutChangeState)

void QuestBaseMenuButton::Initialize(engine::Ref<Quest> quest) {
  q = quest;
  const bool isDone = q->IsReady();
  display::show(checkmark, isDone);
  display::show(getRewardButton, isDone);
  const auto [inset, width] = isDone ? minDescrPosition : maxDescrPosition;
  engine::RectTransform& place = *questDescription->get<engine::RectTransform>();
  place.anchorMin.x = place.anchorMax.x = 0;
  place.size.x = width;
  place.anchored.x = inset + place.pivot.x * width;
  questDescription->text(q->DescriptionID(false));
  get<engine::Button>()->interactable(q->hasBestiaryPage());
  rewardValue->text("+" + std::to_string(q->rewardValue));
  object().setActive(true);
}

void QuestBaseMenuButton::enabled() {
  if (!q) object().setActive(false);
}

void QuestBaseMenuButton::ShowBesty() {
  if (BestiaryUI::Instance) BestiaryUI::Instance->ShowBestiary(q->conditionString);
}

void QuestBaseMenuButton::GetReward(bool reload) {
  const auto fortress = BaseManager::Instance;
  const engine::Vec2 source = getRewardButton->object().position();
  object().setParent({});  // so that the updated board does not reuse this row
  if (q->takeFromToday()) fortress->GemsSpawn(FloatGemTEMPLATE, source, q->rewardValue);
  if (reload)
    fortress->later(
        "CheckTodayQuestsToList", 0.015, [fortress] { fortress->CheckTodayQuestsToList(-1); },
        engine::Clock::Real);
  engine::destroy(&object());
}

void QuestBaseMenuButton::ShowDailyQuestsWithoutChangeState() {
  BaseManager::Instance->ShowDailyQuestsWithoutChangeState(true);
}

engine::Routine QuestBaseMenuButton::ReloadDailyQuests() {
  const auto fortress = BaseManager::Instance;
  engine::log::info("hide");
  fortress->ShowDailyQuestsWithoutChangeState(false);
  co_await engine::seconds(0.2);
  engine::log::info("show");
  fortress->ShowDailyQuestsWithoutChangeState(true);
}

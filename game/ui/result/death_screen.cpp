#include "game/ui/result/death_screen.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(DeathResultLineData, baseString, icon)
RECORD(DeathResultPopupData, baseString, icon)
COMPONENT(DeathResultPopup, text, icon)
COMPONENT(DeathResultLine, rect, text_title, text_result, text_popup, icon_main, icon_result,
          icon_popup, mainPopupGo, anim, popupAnimGo, popupsRoot, popupTemplate,
          AnimUpdateMainResult, ShowPopupScore)
COMPONENT(DeathScreenNew, icon_headerClass, title_headerClass, titleColor_Death, titleColor_Finish,
          titleColor_ReturnToTheFortress, resultsLine_Template, resultsRoot, scroll,
          text_locationNameDeath, text_killerName, image_killerPriorityBG,
          image_killerIcon_creature, image_killerIcon_effect, PopupsDatabase, LinesDatabase,
          sfx_Death, sfx_ReturnToTheFortress, sfx_ShowResults_Main, sfx_ShowResults_Killed,
          sfx_ShowResults_Coins, sfx_ShowResults_Score, sfx_showButtons, UnlockProgress,
          icon_raidHeader, sfx_Dead_1April, SFX_Main, SFX_Killed, SFX_Coins, SFX_Score)

engine::Ref<DeathScreenNew> DeathScreenNew::Instance;

void DeathResultLine::Init(const std::string& text, engine::Ref<engine::Picture> icon,
                           engine::Ref<engine::Picture> iconSecond) {
  UNBUILT();
}

void DeathResultLine::Show(ResultType type, const std::string& newResultValue) { UNBUILT(); }

void DeathResultLine::HidePopup() { UNBUILT(); }

void DeathResultLine::AnimUpdateMainResult() { UNBUILT(); }

void DeathResultLine::ChangeTitle(const std::string& newTitle) { UNBUILT(); }

void DeathResultLine::UpdateValues(const std::string& popupText,
                                   engine::Ref<engine::Picture> popupIcon,
                                   const std::string& newResultValue, bool longPopup) {
  UNBUILT();
}

void DeathResultLine::ShowPopupScore() { UNBUILT(); }

bool DeathResultLine::IsPopupShowed() { return UNBUILT(); }

void DeathScreenNew::created() {
  Instance = this;
  UNBUILT();
}

void DeathScreenNew::ShowDeathScreen(const std::vector<engine::Ref<Character>>& allPlayers,
                                     GameOverType type) {
  UNBUILT();
}

void DeathScreenNew::ShowResult(DeathResultLine::ResultType type, const std::string& defValue) {
  UNBUILT();
}

void DeathScreenNew::UpdateResultValue(DeathResultLine::ResultType type,
                                       DeathResultPopup::PopupTypes popup, int mainValue,
                                       int popupValue, bool longPopup, bool plus) {
  UNBUILT();
}

engine::Ref<DeathResultLine> DeathScreenNew::GetResult(DeathResultLine::ResultType type) {
  return UNBUILT();
}

void DeathScreenNew::SFX_Main() { UNBUILT(); }

void DeathScreenNew::SFX_Killed() { UNBUILT(); }

void DeathScreenNew::SFX_Coins() { UNBUILT(); }

void DeathScreenNew::SFX_Score() { UNBUILT(); }

void DeathScreenNew::PlayResultSfx(engine::Ref<engine::Sound> clip) { UNBUILT(); }

void DeathScreenNew::PlayResultSfx(const std::vector<engine::Ref<engine::Sound>>& clips) {
  UNBUILT();
}

engine::Routine DeathScreenNew::WaitFor(float time) { return UNBUILT(); }

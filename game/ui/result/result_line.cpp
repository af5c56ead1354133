// DeathResultLine: a title, a value, and a popup that explains the value.
#include <charconv>

#include "engine/animation/animator.h"
#include "engine/core/types/type.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/rows/location_row.h"

COMPONENT(DeathResultPopup, text, icon)
COMPONENT(DeathResultLine, rect, text_title, text_result, text_popup, icon_main, icon_result,
          icon_popup, mainPopupGo, anim, popupAnimGo, popupsRoot, popupTemplate,
          AnimUpdateMainResult, ShowPopupScore)

using engine::Ref;

namespace {

void makeRoomForPopup(DeathResultLine& line, bool on) {
  if (line.rect) line.rect->realHeight(DeathResultLine::DEF_SIZE * (on ? 2 : 1));
  line.mainPopupGo->setActive(on);
  line.popupIsShowed = on;
  engine::layout::rebuild(line.object().parent()->get<engine::RectTransform>());
}

void addPopupEntry(DeathResultLine& line, const std::string& text, Ref<engine::Picture> icon) {
  if (line._prevPopup)
    line._prevPopup->name = "PrevPopup_" + std::to_string(line.popupsRoot->childCount());
  line._prevPopup = engine::spawn(line.popupTemplate, {}, line.popupsRoot);
  line._prevPopup->name = "AnimGo";
  line._prevPopup->get<LocationPreview>()->InitializeAsMod(text, icon, true);
  line.later(
      "ShowPopupScore", 0.02, [&line] { line.ShowPopupScore(); }, engine::Clock::Real);
}

}  // namespace

void DeathResultLine::Init(const std::string& text, Ref<engine::Picture> icon,
                           Ref<engine::Picture> iconSecond) {
  ChangeTitle(text);
  icon_main->picture = icon;
  icon_result->picture = iconSecond;
  if (popupsRoot) engine::destroyChildren(*popupsRoot);
}

void DeathResultLine::Show(ResultType type, const std::string& newResultValue) {
  _resultType = type;
  mainResultValue = newResultValue;
  HidePopup();
  AnimUpdateMainResult();
}

void DeathResultLine::HidePopup() {
  makeRoomForPopup(*this, false);
  anim->resetTrigger("updateEvent");
}

void DeathResultLine::AnimUpdateMainResult() {
  const char* begin = mainResultValue.data() + mainResultValue.starts_with('+');
  const char* end = mainResultValue.data() + mainResultValue.size();
  int value = 0;
  const bool isLarge = std::from_chars(begin, end, value).ptr == end && value >= 1000;
  text_result->text(isLarge ? engine::texts::number(value, "0,0") : mainResultValue);
}

void DeathResultLine::ChangeTitle(const std::string& newTitle) { text_title->text(newTitle + ":"); }

void DeathResultLine::UpdateValues(const std::string& popupText, Ref<engine::Picture> popupIcon,
                                   const std::string& newResultValue, bool longPopup) {
  if (!popupIsShowed) makeRoomForPopup(*this, true);
  if (popupTemplate && popupsRoot) {
    addPopupEntry(*this, popupText, popupIcon);
  } else {
    text_popup->text(popupText);
    if (popupIcon) icon_popup->picture = popupIcon;
    anim->trigger(longPopup ? "updateEventLong" : "updateEvent");
  }
  mainResultValue = newResultValue;
}

void DeathResultLine::ShowPopupScore() { anim->trigger("updateScorePopup"); }

bool DeathResultLine::IsPopupShowed() { return popupAnimGo->anchored.y < 49; }

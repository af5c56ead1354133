// ItemsShopManager: the perks of a hero whose run can be resumed, and a large card for each.
#include "engine/animation/tween.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/store.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_db.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/persistence/records.h"
#include "game/ui/kit/display.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/sheet/perk_widgets.h"

using engine::Ease, engine::Ref;
using Panel = ItemsShopManager;
namespace tween = engine::tween;

namespace {

// HidePassiveSkillPreview moves the card back to the y from which ShowPassiveSkillPreview brings
// it in, so both must use this pair.
constexpr float hidden = -800, seen = 20;  // y of the card

}  // namespace

void Panel::UpdatePassiveSkills() {
  if (!dung) return;
  const auto& ids = dung->passiveSkillsList;
  // Four slots are open from the start and bld_perkSlots adds up to four. With a stored 2, open is
  // 6: empty slots 0 to 5 show no lock, and those from 6 on do.
  const int open = 4 + std::clamp(engine::store::getInt(keys::bld_perkSlots), 0, 4);
  for (int i = 0; i < int(passiveSkillsPreview.size()); ++i) {
    UI_PassiveSkillPreview& slot = *passiveSkillsPreview[std::size_t(i)];
    if (i >= int(ids.size())) {
      // The slots are reused, so an empty one must also lose the press handler of the perk it
      // showed before.
      slot.Initialize({});
      slot.onPress({});
      slot.ShowLockIcon(i >= open);
      continue;
    }
    const auto asset = PassiveSkillsDatabase::GetPassiveSkill(ids[std::size_t(i)]);
    if (!asset) continue;
    // The level belongs to this run, so it is set on a copy and not on the database's asset. The
    // press handler below keeps the copy alive.
    const auto perk = engine::clone(asset);
    const auto& levels = dung->skillsLvlsList;
    perk->SetLvl(i < int(levels.size()) ? levels[std::size_t(i)] : 0);
    slot.Initialize(perk);
    slot.onPress([this, perk] { ShowPassiveSkillPreview(perk); });
    slot.ShowLockIcon(false);
  }
}

void Panel::ShowPassiveSkillPreview(const Ref<PassiveSkill>& passiveSkill) {
  const Ref card(&passiveSkillCard->object());
  // A preview that is still closing would otherwise run its callbacks and switch off the card and
  // background that are shown here.
  tween::kill(card);
  tween::kill(img_passiveSkillPreview_bg);
  hideProcessActive_ = false;
  display::show(img_passiveSkillPreview_bg, true);
  img_passiveSkillPreview_bg->get<WindowLayer>()->open();
  card->setActive(true);
  // Stopping the punch of a closing card can leave it at an odd scale.
  card->localScale(1);
  tween::fade(img_passiveSkillPreview_bg, 0.7f, 0.4f);
  card->localPosition({card->localPosition().x, hidden, 0});
  tween::moveLocal(card, {card->localPosition().x, seen}, 0.4f).ease(Ease::OutBack);
  passiveSkillCard->Initialize(passiveSkill, 0, passiveSkillsUI_Data, false);
  passiveSkillCard->ChangeSelect(true, true);
  for (const auto& arrow : {passiveSkillCard->btn_prevDescr, passiveSkillCard->btn_nextDescr})
    display::show(arrow, passiveSkill->maxLvl() > 0);
  if (SFXController::Instance)
    SFXController::Instance->PlaySFX(passiveSkillsUI_Data->sfx_OnSelect, 0.6f);
}

void Panel::HidePassiveSkillPreview() {
  // The flag stays set until the next ShowPassiveSkillPreview, so further presses don't restart
  // the closing animation.
  if (hideProcessActive_) return;
  hideProcessActive_ = true;
  const Ref card(&passiveSkillCard->object());
  tween::punchScale(card, {0.14f, 0.14f}, 0.2f, 4, 0.3f);
  tween::moveLocal(card, {card->localPosition().x, hidden}, 0.4f).ease(Ease::InBack).onEnd([card] {
    card->setActive(false);
  });
  // The card is gone after 0.4 s. The background fades from 0.3 s to 0.8 s and is switched off
  // last.
  tween::fade(img_passiveSkillPreview_bg, 0, 0.5f).delay(0.3f).onEnd([this] {
    display::show(img_passiveSkillPreview_bg, false);
  });
  img_passiveSkillPreview_bg->get<WindowLayer>()->close();
  show::menuSound(passiveSkillsUI_Data->sfx_OnHide);
}

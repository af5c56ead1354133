/*
 * Tries out the shared dialogs, toasts and item lines with made-up values. The lines are filled
 * when the component is enabled, and the other methods go through the instances of GameManager and
 * NotificationsManager, which must exist by then. What the user answers in a dialog comes back as
 * a toast.
 */
#include "game/sandbox/kit_sample.h"

#include "engine/core/types/type.h"
#include "engine/render/picture.h"
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/ui/kit/text_line_rich.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/popups/warning_consumable.h"
#include "game/ui/popups/warning_popup.h"

COMPONENT(KitSample, damage, armour, speed, goods, gem, Ask, Sell, Buy, Note)

using engine::texts::translate;
using enum NotificationsManager::PenMessages;

namespace {

void say(const std::string& text) { NotificationsManager::Instance->ShowMessage(other, text); }

void askHowMany(const engine::Ref<engine::Picture>& icon, const std::string& verb, bool all) {
  const std::string name = translate("Items/Titles/healthPotion");
  // The amount can be from 1 to 12. The callback holds its own copy of the name, because it runs
  // after this function has returned.
  GameManager::Instance->WarningConsumable->ShowWarning(
      "<color=#FFE08A>" + name + "</color>", icon, translate(verb), 1, 12,
      [name](int count) { say(name + " × " + std::to_string(count)); }, {}, all);
}

}  // namespace

void KitSample::enabled() {
  damage->UpdateData(translate("Characters/Stats/Damage"), "24–31", {}, c::DamageTypes::Fire);
  armour->UpdateData(translate("Characters/Stats/Defence"), "12", {}, c::ArmorTypes::Heavy);
  armour->AddValue(" <color=#7BE06A>+4</color>");
  speed->UpdateData(translate("Characters/Stats/SpeedMove"), "105 %", {});
}

void KitSample::Ask() {
  // Cancelling has no action, so a toast follows only on confirming.
  GameManager::Instance->WarningPopup->ShowWarning(
      "Shall a toast appear?", translate("UI/Warning/Cancel"), translate("UI/Warning/Confirm"), {},
      [] { say("Toasts go when time runs again"); }, true, false);
}

void KitSample::Sell() { askHowMany(goods, "UI/Warning/Choose", true); }

void KitSample::Buy() {
  askHowMany(goods, "UI/Words/buy", false);
  // Extends the dialog that askHowMany has just set up, which Sell leaves as it is.
  GameManager::Instance->WarningConsumable->SetComparator(37, 5, gem);
}

void KitSample::Note() {
  NotificationsManager::Instance->ShowMessage(bestiary, translate("Bestiary/Mobs/rat"));
}

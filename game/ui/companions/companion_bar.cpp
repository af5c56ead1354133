/*
 * Keeps a row of panels for companions and turns clicks or gamepad steps into orders for them.
 * AddCompanion spawns a panel and lists it in `pets`, and the clean-up methods take panels out
 * again through remove(). Orders have two modes that exclude each other: `tempSettingsCreature` is
 * set for one pet, `groupBehShowed` for the group. With neither, the gamepad moves along the
 * panels; with either, it moves along the order buttons. Choosing an order applies it and then
 * closes the settings through ShowPetBehaviourSettings with an empty pet.
 */
#include "game/ui/companions/companion_bar.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/replace_text.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/monsters/affix_names.h"
#include "game/monsters/companion.h"
#include "game/net/character_net_controller.h"
#include "game/ui/companions/companion_panel.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/notifications_manager.h"

COMPONENT(PetUI_container, PetUI_template, container, petBehSettingsGo, tempBehSettings, petBehBtns,
          sfx_selectPet, sfx_changePetBeh, gamepadPreviewContainer, gamepadPreview_Left,
          gamepadPreview_Right, gamepadPreview_Activate, gamepadSelectIndex, gamepadBehIndex,
          groupBehButton, groupBehIcon, ShowGroupBehaviours, Btn_SelectPetBeh)

using engine::as;
using engine::Ref;
using engine::SceneObject;
using Bar = PetUI_container;

// --- Members ---

void Bar::Init() {
  // Both created() and AddCompanion call this, in either order. The first call does the setup, and
  // later ones must not clear panels that were added since.
  if (std::exchange(initialized_, true)) return;
  ClearChilds();
  pets.clear();
  pets_go.clear();
  ShowPetBehaviourSettings({});
  GamepadDeselectPet();
}

void Bar::ClearChilds() {
  // Runs backwards, so a child that leaves the list at once does not shift those still to be
  // visited. The group button may sit in the same container and has to survive.
  for (int i = container->childCount() - 1; i >= 0; --i)
    if (const auto child = container->child(i);
        !groupBehButton || child != &groupBehButton->object())
      engine::destroy(child);
}

// Gives an empty Ref if the creature has no panel, so callers test the result.
Ref<PetUI_stats> Bar::panelOf(const Ref<Creature>& creature) const {
  for (const auto& panel : pets)
    if (panel && panel->creature == creature) return panel;
  return {};
}

void Bar::AddCompanion(Ref<Creature> creature, Ref<engine::Picture> icon) {
  // A companion may arrive before created() has run. Without this call, the later Init would clear
  // the new panel away.
  Init();
  if (!creature) return;
  const Ref<SceneObject> object = &creature->object();
  // The scene object is the key against duplicates: adding the same creature twice keeps one
  // panel.
  if (std::ranges::find(pets_go, object) != pets_go.end()) return;
  const auto panel = engine::spawn(PetUI_template, container)->get<PetUI_stats>();
  // The newest panel goes first on screen but last in `pets`. After adding A, B and C, the list is
  // A, B, C and the row reads C, B, A, which is why a higher index lies further left.
  panel->object().siblingIndex(0);
  pets.push_back(panel);
  panel->SetCreature(creature, icon);
  // UpdateCreatureColor finds the panel through `pets` and its creature, so this must come after
  // push_back and SetCreature.
  if (const auto hero = as<Character>(creature); hero && GameManager::isOnline())
    if (const auto net = hero->NetEntityCharacter(); net && net->PlayerInfo)
      UpdateCreatureColor(creature, net->networkPlayerColorDark);
  if (const auto mob = as<Mob>(creature); mob && mob->upper != MobUppers::normal)
    show::text(object->position(), titleOf(mob->upper, *mob), {0, 1, 0, 1}, 1.2f);
  pets_go.push_back(object);
  if (ClustersManager::Instance) ClustersManager::Instance->AddTarget(object);
  showGroupButton();
}

// The gamepad's frame may be a child of the panel and must not be destroyed with it.
void Bar::remove(std::size_t index) {
  // Holds its own reference, because the slot in `pets` is gone after the erase.
  const Ref<PetUI_stats> panel = pets[index];
  pets.erase(pets.begin() + std::ptrdiff_t(index));
  if (!panel) return;
  if (gamepadPreviewContainer && gamepadPreviewContainer->isBelow(panel->object())) {
    gamepadPreviewContainer->setParent(&object(), SceneObject::Keep::LocalPlace);
    // The frame stays hidden on the bar until frameAt puts it around a new selection.
    gamepadPreviewContainer->setActive(false);
  }
  engine::destroy(&panel->object());
}

void Bar::OnDie(Ref<Creature> creature) {
  if (pets.empty() || !creature) return;
  // Must come before the panel is removed: closing the settings looks up that panel and shows it
  // again.
  if (tempSettingsCreature && tempSettingsCreature == creature) ShowPetBehaviourSettings({});
  // Forgetting the object lets AddCompanion make a new panel if the same creature returns.
  std::erase(pets_go, Ref(&creature->object()));
  // The test comes before the decrement, so three panels are visited as 2, 1, 0. Each removal
  // shifts only panels already checked.
  for (std::size_t i = pets.size(); i-- > 0;)
    if (pets[i] && pets[i]->creature == creature) remove(i);
  showGroupButton();
}

void Bar::CheckComp() {
  for (std::size_t i = pets.size(); i-- > 0;)
    if (!pets[i] || !pets[i]->creature || pets[i]->creature->faction != c::Factions::Human)
      remove(i);
  showGroupButton();
}

// Drops entries whose object or creature no longer exists. Living companions keep their panels.
void Bar::ClearCompanions() {
  std::erase_if(pets_go, [](const auto& object) { return !object; });
  for (std::size_t i = pets.size(); i-- > 0;)
    if (!pets[i] || !pets[i]->creature) remove(i);
}

// A button for the group makes sense from two panels on, and it gives way while the group's orders
// are open.
void Bar::showGroupButton() { display::show(groupBehButton, pets.size() > 1 && !groupBehShowed); }

void Bar::UpdateCreatureColor(Ref<Creature> creature, engine::Colour colour) {
  for (const auto& panel : pets)
    if (panel && panel->creature == creature) panel->SetBackgroundColor(colour);
}

void Bar::UpdateCreatureLvl(Ref<Creature> creature) {
  if (const auto panel = panelOf(creature)) panel->UpdateLvl();
}

void Bar::UpdateCreatureRessurections(Ref<Creature> creature) {
  if (const auto panel = panelOf(creature)) panel->UpdateImmortalsCount();
}

// --- Orders ---

void Bar::openSettings(bool open) {
  display::show(petBehSettingsGo, open);
  // The row of panels moves by 110 units while the settings are open, from y = -150 to -260.
  container->localPosition({-170.f, open ? -260.f : -150.f});
}

// Shows the details of the companion who gets orders, or hides them if all get the same one.
void Bar::showDetails(bool show) {
  // The shared panel also reads this flag when it is pressed, to tell whether to toggle the
  // group's settings or those of one pet.
  tempBehSettings->allCreatures = !show;
  display::show(tempBehSettings->behIcon, show);
  for (const Ref<engine::Component>& part : {Ref<engine::Component>(tempBehSettings->hp_bar),
                                             Ref<engine::Component>(tempBehSettings->mp_bar),
                                             Ref<engine::Component>(tempBehSettings->txt_lvl)})
    part->object().parent()->setActive(show);
  display::show(tempBehSettings->txt_immortalsCounter, show);
}

// Moves the gamepad's frame along when the settings open or close. Without a held trigger on a
// local player's gamepad it does nothing, so mouse users see no frame.
void Bar::followTrigger(int order) {
  if (!KeyBinding::Instance) return;
  const auto first = KeyBinding::Instance->_inputData.begin();
  if (std::ranges::none_of(first, first + KeyBinding::localPlayerCount(), &InputData::RT_pressed))
    return;
  gamepadBehIndex = order;
  GamepadSelectPet(0);
}

// Leaves group mode, restores the panel of the previous pet, and only then opens the settings for
// the new one. An empty pet stops halfway, with everything closed.
void Bar::ShowPetBehaviourSettings(Ref<MobPet> pet) {
  groupBehShowed = false;
  showGroupButton();
  showDetails(true);
  if (tempSettingsCreature) {
    // This panel was hidden while its pet was in the settings. Its icon is refreshed because the
    // order may have changed, which is why Btn_SelectPetBeh does not do so for a single pet.
    if (const auto panel = panelOf(tempSettingsCreature)) {
      panel->object().setActive(true);
      panel->UpdateBehIcon();
    }
    // Choosing the same pet again acts as a toggle and closes the settings.
    if (pet == tempSettingsCreature) pet = {};
  }
  tempSettingsCreature = pet;
  openSettings(bool(pet));
  if (!pet) return followTrigger(0);
  // Comes after showDetails(true), because SetCreature refreshes the order icon only while that
  // icon is active.
  tempBehSettings->SetCreature(pet, pet->icon);
  const int current = int(pet->petBehaviour);
  // The current order has no button, so nextOrder has to skip a gap in the row.
  for (int i = 0; i < int(petBehBtns.size()); ++i)
    display::show(petBehBtns[std::size_t(i)], i != current);
  // The settings show this pet instead, so its own panel would be a duplicate.
  if (const auto panel = panelOf(pet)) panel->object().setActive(false);
  show::menuSound(sfx_selectPet);
  followTrigger(current);
}

void Bar::ShowGroupBehaviours() {
  if (!groupBehButton) return;
  // Ends the orders for a single pet, so that the two modes are not active together.
  tempSettingsCreature = {};
  groupBehShowed = !groupBehShowed;
  display::show(groupBehButton, !groupBehShowed);
  showDetails(!groupBehShowed);
  openSettings(groupBehShowed);
  if (groupBehShowed) {
    tempBehSettings->SetCreature({}, groupBehIcon);
    // The group has no single current order, so each button is offered. The panels are shown too,
    // as the settings for one pet may have hidden one.
    for (const auto& button : petBehBtns) display::show(button, true);
    for (const auto& panel : pets) display::show(panel, true);
    show::menuSound(sfx_selectPet);
  }
  followTrigger(0);
}

void Bar::Btn_SelectPetBeh(int newBeh) {
  // The button's position is the enum value, so `petBehBtns` must keep the order of PetBehaviours.
  const auto order = PetBehaviours(newBeh);
  if (groupBehShowed) {
    // Panels of heroes are passed over, because the cast to MobPet gives null for them.
    for (const auto& panel : pets)
      if (const auto pet = panel ? as<MobPet>(panel->creature) : nullptr) {
        pet->ChangeBegaviour(order, true);
        panel->UpdateBehIcon();
      }
    if (NotificationsManager::Instance)
      NotificationsManager::Instance->ShowMessage(
          NotificationsManager::PenMessages::other,
          replaceAll(MobPet::GetPetBehNotification(order), "{NAME}",
                     engine::texts::translate("UI/Words/Group")));
  } else if (tempSettingsCreature) {
    tempSettingsCreature->ChangeBegaviour(order, false);
  }
  // Must stay above the closing call, which resets both conditions.
  if ((groupBehShowed || tempSettingsCreature) && SFXController::Instance)
    SFXController::Instance->PlaySFX(sfx_changePetBeh, 1.f);
  ShowPetBehaviourSettings({});
}

// --- With a gamepad ---

void Bar::frameAt(const Ref<SceneObject>& selected, bool left, bool right, bool usable) {
  if (!gamepadPreviewContainer) return;
  display::show(gamepadPreviewContainer, bool(selected));
  if (!selected) return;
  // Setting the local position to zero after the change of parent puts the frame on the selected
  // object.
  gamepadPreviewContainer->setParent(selected, SceneObject::Keep::LocalPlace);
  gamepadPreviewContainer->localPosition({});
  display::show(gamepadPreview_Left, left);
  display::show(gamepadPreview_Right, right);
  display::show(gamepadPreview_Activate, usable);
}

Ref<PetUI_stats> Bar::selectedPanel() {
  if (pets.empty()) return {};
  // Writes the corrected index back, so an index left over from a removed panel repairs itself.
  // Three panels allow -1 to 2, one panel only 0. An empty list has to return earlier, as the
  // upper limit would fall below the lower one.
  gamepadSelectIndex = std::clamp(gamepadSelectIndex, lowestIndex(), int(pets.size()) - 1);
  return gamepadSelectIndex < 0 ? groupBehButton : pets[std::size_t(gamepadSelectIndex)];
}

void Bar::GamepadSelectPet(int step) {
  // While orders are open, the same steps move along the order buttons instead.
  if (tempSettingsCreature || groupBehShowed) return selectOrder(step);
  gamepadSelectIndex += step;
  const auto panel = selectedPanel();
  frameAt(panel ? Ref(&panel->object()) : nullptr,
          gamepadSelectIndex<int(pets.size()) - 1, gamepadSelectIndex> lowestIndex(),
          panel && (panel == groupBehButton || as<MobPet>(panel->creature)));
}

// Returns the next visible order. At the ends of the row, the direction is reversed.
int Bar::nextOrder(int from, int step) const {
  const int last = int(petBehBtns.size()) - 1;
  const auto isShown = [this](int i) { return petBehBtns[std::size_t(i)]->object().isActive(); };
  if (step == 0 && isShown(from)) return from;
  if (step == 0) step = -1;
  int at = from;
  // Going from one end to the other, turning and coming back takes 2 * last + 1 tries, so this
  // limit covers the whole row and still ends if no button is visible.
  for (int tries = 0; tries <= 2 * last + 1; ++tries) {
    at -= step;
    if (at < 0 || at > last) {
      at = std::clamp(at, 0, last);
      step = -step;
    }
    if (isShown(at)) return at;
  }
  return from;
}

void Bar::selectOrder(int step) {
  const int last = int(petBehBtns.size()) - 1;
  const int at = gamepadBehIndex = nextOrder(std::clamp(gamepadBehIndex, 0, last), step);
  const auto isShown = [this](int i) { return petBehBtns[std::size_t(i)]->object().isActive(); };
  // At most one button is hidden, so with two or more on a side one of them is visible and the
  // arrow is right. With a single neighbour, that button itself must be checked: at 1 with 0
  // hidden, there is no left arrow.
  frameAt(&petBehBtns[std::size_t(at)]->object(), at >= 2 || (at == 1 && isShown(0)),
          at <= last - 2 || (at == last - 1 && isShown(last)), true);
}

void Bar::GamepadBeginPressPet() {
  // An order is given as soon as the button goes down, while a panel waits for the release to tell
  // a short press from a long one.
  if (tempSettingsCreature || groupBehShowed) {
    gamepadBehIndex = std::clamp(gamepadBehIndex, 0, int(petBehBtns.size()) - 1);
    return Btn_SelectPetBeh(gamepadBehIndex);
  }
  if (const auto panel = selectedPanel(); panel && panel->object().isActive())
    panel->OnBeginPressed();
}

void Bar::GamepadEndPressPet() {
  if (tempSettingsCreature) return;
  if (const auto panel = selectedPanel(); panel && panel->object().isActive())
    panel->OnEndPressed();
}

void Bar::GamepadDeselectPet() {
  gamepadSelectIndex = gamepadBehIndex = -1;
  ShowPetBehaviourSettings({});
  // Closing the settings may select a panel again through followTrigger if the trigger is still
  // held, so the indexes are reset a second time and the frame is hidden last.
  gamepadSelectIndex = gamepadBehIndex = -1;
  if (gamepadPreviewContainer) gamepadPreviewContainer->setActive(false);
}

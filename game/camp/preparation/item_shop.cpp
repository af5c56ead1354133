// ItemsShopManager: buying items and companions for the next run.
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/rich_text.h"
#include "game/camp/people/pets_db.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/shelves.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/exchange.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/foundation/variable.h"
#include "game/heroes/chosen_class.h"
#include "game/input/key_binding.h"
#include "game/items/item_effect.h"
#include "game/monsters/companion.h"
#include "game/persistence/records.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/companions/pet_ui_controller.h"
#include "game/ui/hud/counters.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/warning_consumable.h"

using engine::as, engine::Ref;
using engine::texts::number, engine::texts::translate, engine::texts::upper;
using Prefs = FileBasedPrefs;
using Panel = ItemsShopManager;

namespace {

constexpr char resets[] = "oblivionPriceMod";  // number bought so far, which increases the price
constexpr int mostResets = 15, basketSize = 8;

std::string petKey() { return "pet" + std::to_string(classOfLeader()); }

// Stored for each class: 0: unknown; 1: comes along; -1: waits at home.
std::string bondKey(const Creature& pet) {
  return pet.creatureID + std::to_string(classOfLeader());
}

// Leaves the current companion at home.
void dismissPet() {
  if (const std::string current = Prefs::GetString(petKey(), ""); !current.empty())
    Prefs::SetInt(current, -1);
  Prefs::SetString(petKey(), "");
}

void choosePet(const Creature& pet) {
  dismissPet();
  Prefs::SetString(petKey(), bondKey(pet));
  Prefs::SetInt(bondKey(pet), 1);
}

bool isReset(const SO_Item& item) {
  return item.itemClass == ItemsClasses::_OBLIVION ||
         item.itemClass == ItemsClasses::_OBLIVIONGREAT;
}

bool isSkillPoint(const SO_Item& item) {
  return item.itemClass == ItemsClasses::_ADD_XP || item.itemClass == ItemsClasses::_ADD_XP_GREAT;
}

}  // namespace

int Panel::gemsFor(const SO_Item& item) const {
  if (!item.unique) return item.PriceNormal / 10;
  return item.PriceNormal + (isReset(item) ? 100 * Prefs::GetInt(resets) : 0);
}

// --- Pages ---

void Panel::TabButtonShop(int newTab) {
  itemsTabCur = ItemsTabs(newTab);
  beginsAtTop_ = true;
  for (int i = 0; i < int(itemsTabsButtons.size()); ++i) {
    const float light = i == newTab ? 1 : 0.5f;
    itemsTabsButtons[std::size_t(i)]->colour = {light, light, light, 1};
  }
  if (itemsTabCur == ItemsTabs::Artifacts) {
    Prefs::SetInt(keys::NewArts, 0);
    display::show(NewArts, false);
  }
  if (tab == ShopTabs::Items) UpdateShopDisplay();
  if (initialized && SFXController::Instance) SFXController::Instance->PlaySFX(sfx_changeTab, 1.f);
}

void Panel::TabButtonShop_changeValue(int delta) {
  const int count = Prefs::GetInt(keys::bld_arts) >= 3 ? 5 : 4;
  TabButtonShop((int(itemsTabCur) + delta + count) % count);
}

Ref<SO_Item> Panel::wareAt(int ware) const {
  const auto place = std::size_t(ware);
  if (itemsTabCur == ItemsTabs::Artifacts) return SO_ItemsDB->artifactItems.at(place);
  return (itemsTabCur == ItemsTabs::Passive ? SO_ItemsDB->passiveItems : SO_ItemsDB->usableItems)
      .at(place);
}

void Panel::listItems() {
  const bool isArtifacts = itemsTabCur == ItemsTabs::Artifacts;
  const bool isPassives = itemsTabCur == ItemsTabs::Passive;
  beginList(translate(isArtifacts  ? "UI/Inventory/ClassArtifacts"
                      : isPassives ? "UI/Inventory/ClassPassives"
                                   : "UI/Inventory/ClassUsables"));
  const std::size_t count = isArtifacts  ? SO_ItemsDB->artifactItems.size()
                            : isPassives ? SO_ItemsDB->passiveItems.size()
                                         : SO_ItemsDB->usableItems.size();
  int shown = 0, total = 0;
  for (int i = 0; i < int(count); ++i) {
    const auto item = wareAt(i);
    const auto usable = as<SO_ItemUsable>(item);
    const ItemsTabs page = item->unique                 ? ItemsTabs::Unique
                           : usable && usable->foodType ? ItemsTabs::Food
                                                        : ItemsTabs::Potions;
    if (!isArtifacts && !isPassives && page != itemsTabCur) continue;
    ++total;
    if (shelves::record(*item) <= 0) continue;
    ++shown;
    BuyButton& row = addWare(*item, i, &Panel::BuyItemButton);
    std::string title = item->titleLocalized.text();
    if (isPassives)
      title += " <color=#9A93A8>(1/1)</color>";
    else if (usable && usable->effect && usable->effect->time() > 0)
      title += " <color=yellow><size=17>[" + number(usable->effect->time(), "F0") + " " +
               translate("UI/Words/SecondsShort") + "]</size></color>";
    row.Title->text(title);
    const auto artifact = as<SO_ItemTrash>(item);
    row.Description->text(artifact && !artifact->ArtEffects.empty()
                              ? artifact->ArtEffects[0]->GetDescription(0)
                              : item->GetDescription(true));
    row.get<engine::Button>()->interactable(canBuy(item));
  }
  endList(translate("UI/Words/FoundBlueprints") + ": " + std::to_string(shown) + " " +
          translate("UI/Words/ofCount") + " " + std::to_string(total));
}

bool Panel::canBuy(const Ref<SO_Item>& item) const {
  if (Prefs::GetInt(keys::gems) < gemsFor(*item)) return false;
  const auto usable = as<SO_ItemUsable>(item);
  const auto& basket = SO_ItemsDB->items;
  const bool isCarried =
      std::ranges::any_of(dungHasItems, [&](const auto& own) { return own->Name == item->Name; });
  const bool hasRoom = int(basket.size()) < basketSize;
  if (!item->unique)
    return hasRoom && !(usable && usable->passive && (isCarried || shelves::record(*item) > 1));
  if (item->itemClass == ItemsClasses::_OBLIVION &&
      (!CCManager->PetsUI || Prefs::GetString(petKey(), "").empty()))
    return false;
  if (isCarried) return false;
  if (!usable || !usable->effect) return true;
  const BuffTypes kind = usable->effect->buffType;
  if (kind == BuffTypes::AddInvSlots && dung && dung->bonusChestActive) return false;
  return hasRoom && std::ranges::none_of(basket, [&](const auto& bought) {
           const auto other = as<SO_ItemUsable>(bought);
           return other && other->effect && other->effect->buffType == kind;
         });
}

// --- Buying ---

void Panel::BuyItemButton(int ware) {
  index = ware;
  const auto item = wareAt(ware);
  const std::string forHero = " " + GameManager::charClass(CCManager->classIndex) + " " +
                              translate("UI/Shop/BuyForBy") + priceQuestion(*item);
  if (isReset(*item))
    return ShowWarning(
        translate(item->itemClass == ItemsClasses::_OBLIVION ? "UI/Shop/ResetSkillsPet"
                                                             : "UI/Shop/ResetSkills") +
        forHero + "\n\n<color=orange>" + translate("UI/Shop/WarningResetPrice") + "</color>");
  if (isSkillPoint(*item)) {
    std::string text = translate("UI/Shop/BuySkillsPoints");
    constexpr std::string_view gap = "{[VALUE]}";
    if (const auto at = text.find(gap); at != text.npos)
      text.replace(at, gap.size(), item->itemClass == ItemsClasses::_ADD_XP ? "1" : "10");
    return ShowWarning(text + forHero);
  }
  const auto usable = as<SO_ItemUsable>(item);
  if (usable && !usable->passive && !item->unique) return ShowWarningConsumable(usable);
  askToBuy(*item);
}

void Panel::ShowWarningConsumable(const Ref<SO_ItemUsable>& item) {
  if (WarningConsumable->IsActive()) return;
  WarningConsumable->ShowWarning(
      engine::texts::format(translate("UI/Warning/BuyItem"),
                            {engine::coloured("yellow", item->titleLocalized.text())}),
      item->Icon, upper(translate("UI/Words/buy")), 1, maxConsumable,
      [this](int count) { WarningConfirmConsumable(count); },
      [this] {
        if (MoneyGemsPanel::Instance) MoneyGemsPanel::Instance->OnUpdate();
        DrawSlots();
      },
      false);
  // SetComparator requires more than the price, so 1 is added.
  WarningConsumable->SetComparator(Prefs::GetInt(keys::gems) + 1, gemsFor(*item));
}

void Panel::WarningConfirmConsumable(int count) {
  const auto item = as<SO_ItemUsable>(wareAt(index));
  if (!item || count < 1 || !canBuy(item) || !pay(gemsFor(*item) * count)) return;
  shelves::record(*item, shelves::record(*item) + count);
  fillBasket();  // adds to an existing stack
  play(SfxBuyItem);
  UpdateShopDisplay();
}

void Panel::buyItem() {
  const auto item = wareAt(index);
  if (!canBuy(item) || !pay(gemsFor(*item))) return;
  if (isReset(*item)) {
    Prefs::SetInt(resets, std::min(Prefs::GetInt(resets) + 1, mostResets));
    const auto potion = as<SO_ItemUsable>(item);
    if (item->itemClass == ItemsClasses::_OBLIVIONGREAT)
      CCManager->ResetSkills(potion->useSound, true);
    else
      CCManager->PetsUI->ResetCurrentPet();
    return;
  }
  if (isSkillPoint(*item)) {
    const auto scroll = as<SO_ItemUsable>(item);
    item->itemClass == ItemsClasses::_ADD_XP ? CCManager->AddLvl(scroll->useSound)
                                             : CCManager->AddLvlGreat(scroll->useSound);
    return;
  }
  shelves::record(*item, shelves::record(*item) + 1);
  fillBasket();
  if (itemsTabCur == ItemsTabs::Passive) Prefs::SetInt("tutorial_wasBuyPassive", 1);
}

// --- Companions ---

void Panel::ShowPetsList() {
  play(SfxOpenShop);
  display::open(Shop);
  beginsAtTop_ = true;
  listPets();
}

void Panel::listPets() {
  beginList(translate("Tips/OnSelect/TabsPets"));
  const auto stat = [](const char* term, const std::string& value) {
    return translate(std::string("Characters/Stats/") + term) + ": " + value;
  };
  const auto db = PetsDB::Instance();
  for (int i = 0; i < int(db->AllPets.size()); ++i) {
    const auto& condition = db->AllPets[std::size_t(i)].condition;
    if (condition && !condition->IsPerformed()) continue;
    const Creature& pet = *db->LoadPet(Pets(i))->get<Mob>();
    const int bond = Prefs::GetInt(bondKey(pet));
    const auto row = engine::spawn(BuyButtonGO, Ref(&ScrollContentTransform->object()));
    row->name = BuyButtonGO->name + "~" + std::to_string(i);
    BuyButton& shown = *row->get<BuyButton>();
    const std::string name = pet.creatureLocalizedName.text();
    shown.Title->text(bond == 0 ? name
                                : "<color=orange>" + name + " (" + std::to_string(pet.lvl) + " " +
                                      translate("UI/Words/LvlShort") + ")</color>");
    shown.Description->text(
        stat("HP", number(pet.HP_max(), "F1")) + "\n" +
        stat("Damage", number(pet.attackDamage, "F2")) + ", " +
        stat("SpeedFight", number(pet.get<Controller>()->animSpeed * 100, "F1") + "%"));
    shown.Icon->picture = pet.icon;
    shown.Price->text(bond == 0 ? std::to_string(pet.mobPrice) : "");
    shown.EquipState->text(
        bond == 0 ? "" : upper(translate(bond > 0 ? "UI/Words/selected" : "UI/Words/Available")));
    if (bond != 0) shown.GemsIcon->colour.a = 0;
    const auto button = row->get<engine::Button>();
    button->interactable(bond != 0 || drawnGems_ >= pet.mobPrice);
    button->onClick.add(this, std::function([this, i] { BuyPetButton(i); }));
  }
  endList(translate(KeyBinding::isSplitScreen() ? "UI/Shop/PetsTipForTwo" : "UI/Shop/PetsTip"));
}

void Panel::BuyPetButton(int pet) {
  index = pet;
  const auto creature = PetsDB::Instance()->GetPet(Pets(pet))->get<Mob>();
  const int bond = Prefs::GetInt(bondKey(*creature));
  if (bond == 0) {
    display::open(Ref(&HiringScreen->object()));
    HiringScreen->ShowPetStats(PetsDB::Instance()->LoadPet(Pets(pet))->get<Creature>(), true);
    HiringScreen->UpdateBuyButtons(false, true);
    return show::menuSound(sfx_warningShow);
  }
  bond < 0 ? choosePet(*creature) : dismissPet();
  if (bond < 0)
    show::menuSound(sfx_selectPet);
  else if (SFXController::Instance)
    SFXController::Instance->PlaySFX(sfx_changeTabMain, 1.f);
  UpdateShopDisplay();
}

void Panel::hirePet() {
  const auto creature = PetsDB::Instance()->GetPet(Pets(index))->get<Mob>();
  if (Prefs::GetInt(bondKey(*creature)) == 0 && pay(creature->mobPrice)) {
    choosePet(*creature);
    show::menuSound(sfx_selectPet);
  }
  display::close(Ref(&HiringScreen->object()));
  UpdateShopDisplay();
}

void Panel::Button_CloseHiringScreen() {
  display::close(Ref(&HiringScreen->object()));
  show::menuSound(sfx_warningCancel);
}

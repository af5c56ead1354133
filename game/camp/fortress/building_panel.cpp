// BaseManager: selecting buildings and buying their levels.
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/double_press.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/label.h"
#include "game/camp/fortress/base_manager.h"
#include "game/camp/fortress/building.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_view.h"
#include "game/flow/analytics.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/sfx.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/ui/settings/settings_manager.h"

using engine::Colour, engine::Ref, engine::Vec2;
using engine::texts::format, engine::texts::translate;
using Prefs = FileBasedPrefs;

namespace {

constexpr float footHeight = 96;  // height of the buttons below the board

using Types = Building::UpdTypes;

std::string priceText(int price) {
  // Zero is written apart, because the pattern has two places for digits and would give "00".
  const std::string sum = price == 0 ? "0" : format("{0:0,0}", {price});
  return sum + " " + engine::texts::upper(translate("UI/Words/forCoins"));
}

// Returns the value for the text of a level, unless it is in `levels`.
std::string valueOfLevel(const Building& building, int level) {
  // Level counts from 0 here, as in `levels`: with a bonus step of 3, level 0 gives 3 and level 4
  // gives 15. For class buildings, level 2 gives "3". An empty result makes GetLocalizedUpgrade()
  // look in `levels`.
  if (building.updType == Types::auto_)
    return engine::texts::number(building.autoLvl_lvlBonusStep * float(level + 1), "0.#");
  return building.updType == Types::character && level >= 2 ? std::to_string(level + 1) : "";
}

struct LevelLabel {
  std::string text;
  // If empty, the label keeps the colour it has.
  std::optional<Colour> colour;
};

LevelLabel labelOf(int shown, int level, int count) {
  constexpr Colour current{1, 0.92156863f, 0.015686275f, 1}, next{0.875f, 0.63f, 0, 1},
      later{0.65f, 0.32f, 0, 1}, earlier{1, 1, 0.65f, 1};
  // Upgrade number n leads from level n to n + 1, so the one in effect is level - 1. At level 3 of
  // 5, upgrade 2 is the current one, 3 the next, 4 a later one, and 0 and 1 are earlier ones,
  // shown as levels 1 and 2. A complete building needs no word for its last upgrade.
  if (shown == level - 1)
    return {level == count ? "" : translate("UI/Words/Current") + ": ", current};
  if (shown == level) return {translate("UI/Words/Next") + ": ", next};
  if (level == count - 1) return {};
  return {translate("UI/Words/LvlShort") + std::to_string(shown + 1) + ": ",
          shown > level ? later : earlier};
}

int priceOfStep(const Building& building, int step) {
  // The same formula as in Building::created(). For other types, step must be below the size of
  // `levels`.
  if (building.updType == Types::auto_)
    return building.autoLvl_defPrice + building.autoLvl_priceStep * step;
  return building.levels[std::size_t(step)].price;
}

}  // namespace

void BaseManager::UpdateBuildStates() {
  InvokeUpdateBuildings();
  // Reads the stored level, not a Building, so this must come after SaveBuildingPrefs().
  if (bestiaryButton) bestiaryButton->setActive(Prefs::GetInt(keys::bld_bestiary) > 0);
  RecalculateBestiaryButton();
}

void BaseManager::InvokeUpdateBuildings() {
  // One purchase can change any tile: it may unlock buildings that have this one as Parent, and
  // the money left may no longer pay for others.
  for (const auto& building : buildingsDB) building->LoadBuilding();
}

void BaseManager::CalculateGuildLvl() {
  // The guild level is the sum of all building levels: 3, 1 and 0 give 4.
  int sum = 0;
  for (const auto& building : buildingsDB) sum += building->lvl;
  Prefs::SetInt(keys::guildLvl, sum);
  guildText->text(format(translate("UI/Fortress/Guild"), {sum}));
}

// --- Choosing ---

void BaseManager::ButtBuilding(int index) {
  if (index < 0 || std::size_t(index) >= buildingsDB.size()) return;
  const auto building = buildingsDB[std::size_t(index)];
  // Locked buildings are ignored here, so the former choice stays.
  if (!building || !building->get<engine::Button>()->interactable()) return;
  // No sound when the same building is chosen again, as ButBuy() does to refresh the panel, or
  // while the window is being set up.
  if (index != selectedIndex && initialized) show::menuSound(sfx_selectBuilding);
  // Must come before temp is replaced, or two tiles would stay marked.
  if (temp) temp->chosen->setActive(false);
  temp = building;
  selectedIndex = index;
  temp->chosen->setActive(true);
  iconImage->picture = temp->icon;
  // The upgrade text starts with the next level to buy. describeChosen() reads this, so it must be
  // set first.
  tempLvl = temp->lvl;
  describeChosen();
  if (BuildDescr) BuildDescr->value(1);
  temp->LoadBuilding();
  CalculateGuildLvl();
  OnSelectBuilding();
  // Asks for any dialogue, not just important ones, so the button can be there while the tile has
  // no dialogue icon.
  btn_dialogueActivate->setActive(temp->HasAvailableDialogue(false) ||
                                  !temp->event_onPressDialogueButton.wired.empty());
}

void BaseManager::describeChosen() {
  if (const std::string title = temp->GetLocalizedTitle(); engine::texts::isBlank(title))
    engine::log::warning("Name " + std::to_string(selectedIndex) + " not found");
  else
    nameText->text(title);
  levelText->text(format(translate("UI/Fortress/Level"), {temp->lvl}));
  descText->text(temp->GetLocalizedDescription());
  showPrice();
  UpdateUpgText();
}

void BaseManager::UpdateTranslation() {
  if (!initialized) return;  // the right language is already set when it opens
  CalculateGuildLvl();
  // Does not go through ButtBuilding(), so the upgrade that the player is looking at stays open.
  if (temp) describeChosen();
  UpdateMoneyText();
}

void BaseManager::showPrice() {
  // Also true for a complete building, but the button is hidden then.
  const bool canBuy = temp->isAffordable();
  butUpgradeBuilding->object().setActive(!temp->isComplete());
  butUpgradeBuilding->interactable(canBuy);
  butBuyText->text(translate(temp->lvl > 0 ? "UI/Words/Upgrade" : "UI/Words/buy"));
  butPriceText->text(priceText(temp->price()));
  butBuyText->tint = butPriceText->tint = canBuy ? Colour{1, 1, 1, 1} : Colour{0.5f, 0.5f, 0.5f, 1};
}

void BaseManager::ButtBuildingAnimation(int index) {
  // Does nothing for a player without a gamepad or visible selection, so the choice is made again
  // below. After a gamepad choice, the second call just refreshes the panel without a sound. The
  // index must be valid, as at() throws where the other two return.
  GamepadSelectBuilding(index);
  ButtBuilding(index);
  buildingsDB.at(std::size_t(index))->SizeOfIcon();
}

void BaseManager::GamepadSelectBuilding(int index) {
  // For mouse and touch, the board stays where it is instead of moving away under the pointer.
  if (!KeyBinding::menusUseGamepad() && !engine::selection::isShown()) return;
  scrollTo(index);
  ButtBuilding(index);
}

// Scrolls the building to the middle, as far as the board allows. At first, the board only scrolls
// as much as necessary, so that the wall stays visible.
void BaseManager::scrollTo(int index) {
  if (index < 0 || std::size_t(index) >= buildingsDB.size()) return;
  // An earlier scroll would otherwise keep pulling towards its own goal.
  stop(tempCoroutine_);
  const auto tile = buildingsDB[std::size_t(index)]->get<engine::RectTransform>();
  const auto& content = *buildingsScroll->content;
  const Vec2 board = content.realSize(), view = buildingsScroll->viewport->realSize();
  const engine::Rect whole = content.rect();
  const Vec2 at = content.object().pointToLocal(Vec2(tile->object().position()));
  if (!initialized) {
    buildingsScroll->show(*tile);
    const float further = board.y - view.y, now = buildingsScroll->value().y;
    // Height of the tile's lower edge above the bottom of the view; a scroll value of 0 is the
    // bottom of the board. With a board of 2000, a view of 1000, a value of 0.5 and the edge at
    // 540, it is 40. That is 56 less than footHeight, so the value drops by 56 / 1000 to 0.444.
    const float seen = at.y - whole.y - tile->realSize().y / 2 - now * further;
    if (further > 0 && seen < footHeight)  // otherwise, the buttons would cover it
      buildingsScroll->value({buildingsScroll->value().x, now - (footHeight - seen) / further});
    return;
  }
  const auto share = [](float place, float seen, float length) {
    // With a length of 2000 and 800 of it seen, place 1000 gives (1000 - 400) / 1200 = 0.5, while
    // 300 gives 0 and 1900 gives 1. A board that fits into the view gives 0, which also avoids
    // dividing by zero.
    return length > seen ? std::clamp((place - seen / 2) / (length - seen), 0.f, 1.f) : 0.f;
  };
  const Vec2 goal{share(at.x - whole.x, view.x, board.x), share(at.y - whole.y, view.y, board.y)};
  tempCoroutine_ = start(ScrollLerp(goal));
}

engine::Routine BaseManager::ScrollLerp(Vec2 to) {
  constexpr float near = 0.001f;
  while (true) {
    co_await engine::frameEnd();
    const Vec2 now = buildingsScroll->value(), way = to - now;
    // Each step covers only a part of the way, so the end must be a small distance, not equality.
    // The goal must lie between 0 and 1, as scrollTo() ensures, or it might never be reached.
    if (std::abs(way.x) <= near && std::abs(way.y) <= near) co_return;
    // Unscaled time keeps the scrolling independent of the game's speed. The limit of 1 prevents a
    // long frame from overshooting.
    buildingsScroll->value(now + way * std::clamp(engine::time::unscaledDelta() * 10, 0.f, 1.f));
  }
}

// --- What a level gives ---

void BaseManager::UpdateUpgText() {
  const int level = temp->lvl, count = int(temp->levels.size());
  // Before building, the first upgrade is shown without a word in front, as there is no current
  // level to tell it from.
  if (level == 0 && tempLvl == 0) {
    updText->colour = {0.875f, 0.63f, 0, 1};
    updText->text(temp->GetLocalizedUpgrade(0, valueOfLevel(*temp, 0)));
  } else {
    // For a complete building, tempLvl starts behind the last upgrade: at level 4 of 4 it is 4,
    // and becomes 3, the last one bought.
    if (tempLvl > count - 1) tempLvl = std::max(level - 1, 0);
    const LevelLabel label = labelOf(tempLvl, level, count);
    if (label.colour) updText->colour = *label.colour;
    updText->text(label.text + temp->GetLocalizedUpgrade(tempLvl, valueOfLevel(*temp, tempLvl)));
  }
  updBtn_prev->object().setActive(tempLvl > 0);
  updBtn_next->object().setActive(tempLvl < count - 1);
}

void BaseManager::UpgText_Change(bool next) {
  if (!temp) return;
  if (initialized && SFXController::Instance)
    SFXController::Instance->PlaySFX(sfx_upgradeChange, 1);
  const int most = temp->updType == Types::auto_ ? temp->maxAutoLvl : int(temp->levels.size());
  // May be one more than the last upgrade; UpdateUpgText() corrects that.
  tempLvl = std::clamp(tempLvl + (next ? 1 : -1), 0, most);
  UpdateUpgText();
}

// --- Buying ---

// Ignores the second click of a double click, which would buy another level.
void BaseManager::pressBuy() {
  const double now = engine::time::unscaledNow();
  if (now < nextLevelAt_) return;
  nextLevelAt_ = now + engine::DoublePress::slowestInList;
  ButBuy();
}

// Money and level are stored in the same frame, so that a crash cannot separate them.
void BaseManager::ButBuy() {
  // Checked again, as the button's state may be older than the last change of level.
  if (!temp || temp->isComplete() || !temp->get<engine::Button>()->interactable()) return;
  const int price = freeBuild ? 0 : temp->price(), money = Prefs::GetInt(keys::money);
  if (money < price) return;
  if (SettingsManager::NeedVibration(true))
    KeyBinding::Vibrate(0.45f, 0.075f, true, KeyBinding::actingPlayer);
  Prefs::SetInt(keys::money, money - price);
  // Must come before UpBuilding(), since the target is compared with the level before the
  // purchase.
  if (temp->lvl == temp->dialogueOnBuild_targetLvl) Btn_DialogueActivate();
  temp->UpBuilding();
  // After UpBuilding(), because the other tiles depend on the new level and on the money left.
  UpdateBuildStates();
  // Choosing the same building again moves tempLvl on to the next upgrade and renews texts, price
  // and dialogue button.
  ButtBuilding(selectedIndex);
  ButtBuildingAnimation(selectedIndex);
  UpdateMoneyText();
  needSaving = true;
  EventAnalyticsManager::SendEvent_Resource(ResourceFlowType::Sink,
                                            EventAnalyticsManager::ResourceTypes::Gold, price,
                                            "Build", std::string(engine::enumName(temp->updType)));
  // The level is already the new one here.
  EventAnalyticsManager::SendEvent("Fortress:Build:" + temp->nameID, temp->lvl);
  OnBuild();
}

void BaseManager::DebugBuildingsUpgradeCost() const {
  std::string report = "[DEBUG] Стоимость улучшений зданий (только золото):";
  int allSpent = 0, allPrices = 0;
  for (const auto& building : buildingsDB) {
    const bool isAuto = building->updType == Types::auto_;
    const int count = isAuto ? building->maxAutoLvl : int(building->levels.size());
    int spent = 0, sum = 0;
    for (int step = 0; step < count; ++step) {
      const int price = priceOfStep(*building, step);
      sum += price;
      // Steps below lvl are bought: an auto_ building at level 2 with the default prices has cost
      // 500 + 800 = 1300.
      if (step < building->lvl) spent += price;
    }
    report += "\n" + format("  {0} ({1}, ур={2}/{3}, золотых={4}",
                            {building->nameID, std::string(engine::enumName(building->updType)),
                             building->lvl, count, count});
    report += format("): потрачено={0}, всего={1}", {spent, sum});
    allSpent += spent;
    allPrices += sum;
  }
  report += "\n" + format("[DEBUG] ИТОГО потрачено золота на купленные улучшения: {0}", {allSpent});
  report += "\n" + format("[DEBUG] ИТОГО золота на все улучшения: {0}", {allPrices});
  engine::log::info(report);
}

// --- Talking ---

void BaseManager::Btn_DialogueActivate() {
  // ButBuy() calls this too, so a dialogue that is already open must not be replaced.
  if (!temp || !VN_dialogues || VN_dialogues->IsActive()) return;
  const auto talk = [this](const Ref<DialogueGraph>& dialogue) {
    VN_dialogues->ShowDialogue(dialogue);
    VN_dialogues->_onDialogueEnd.add(temp.get(), &Building::UpdateDialogueIcon);
  };
  if (temp->hasBuildDialogue()) {
    // Only at the end: after leaving early, the player must hear it again, for its answers.
    const std::function<void()> isHeard = [key = keys::onBuild_ + temp->nameID] {
      // The key is copied into the function, as another building may be chosen before the dialogue
      // ends.
      Prefs::SetInt(key, 1);
    };
    // Added before the icon's update in talk(), which depends on this key.
    VN_dialogues->_onDialogueEnd.add(temp.get(), isHeard);
    talk(temp->dialogue_onBuild);
  } else if (temp->dialogue_main) {
    talk(temp->dialogue_main);
  } else {
    // Neither dialogue exists, so the wired event takes their place. The button stays hidden until
    // ButtBuilding() decides again.
    temp->event_onPressDialogueButton();
    btn_dialogueActivate->setActive(false);
  }
}

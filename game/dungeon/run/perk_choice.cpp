// Part of GameManager: opens the perk screen, or says that there is nothing to gain.
#include "engine/animation/tween.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/run/run_display.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/cursor.h"
#include "game/ui/result/death_screen.h"

using engine::Ref;
using engine::texts::translate;
namespace tween = engine::tween;

namespace {

constexpr int cards = 3;

void present(GameManager& run, const Ref<Character>& hero, std::vector<Ref<Perk>> offer) {
  if (offer.empty()) return run.CantUpgradePerks(hero);
  const auto screen = run.passiveSkillsUI;
  if (!screen) return;
  run.screenState = GameManager::ScreenStates::OTHER;
  if (KeyBinding::isSplitScreen()) KeyBinding::Instance->ActivatePlayerOnly(hero->playerID());
  screen->SetData(hero, std::move(offer));
  screen->ResetUI();
  screen->ShowUI();
  if (const auto cursor = CustomCursorManager::Instance)
    cursor->UpdateType(CustomCursorManager::CursorTypes::MainArrow);
}

bool isBusy(const GameManager& run) { return run.perkShowProcess() || PassiveSkillsUI::isActive(); }

}  // namespace

void GameManager::ShowGetSkillsScreen(Ref<Character> player) {
  if (DeathScreenNew::isOpen()) return;  // choosing would lead back into the game
  ResetPlayerInputSkills(player->playerID());
  if (screenState != ScreenStates::GAME) {
    display::putSettingsAway(*this);
    ShowPauseMenu(false);
    ShowInventory(false, 0, false);
  }
  present(*this, player, player->GetRandomPerks(cards));
}

void GameManager::ShowGetSkillsScreen(const std::vector<Ref<PassiveSkill>>& skills,
                                      const std::vector<int>& skillsLvls, Ref<Character> player) {
  auto offer = player->GetRandomPerks(cards);
  for (std::size_t i = 0; i < std::min(skills.size(), skillsLvls.size()); ++i) {
    if (!skills[i]) continue;
    const auto copy = engine::clone(skills[i]);
    copy->SetLvl(skillsLvls[i] - 1);
    if (i < offer.size())
      offer[i] = copy;
    else
      offer.push_back(copy);
  }
  present(*this, player, std::move(offer));
}

void GameManager::CantUpgradePerks(Ref<Character> player) {
  if (const auto label = rich_clearProgress) {
    const Ref<engine::SceneObject> object = &label->object();
    tween::kill(label);
    tween::kill(object);
    object->localScale(1);
    tween::punchScale(object, {0.15f, 0.15f}, 0.3f, 4, 0.5f);
    label->wrap = false;
    label->text(engine::texts::format(
        translate("PassiveSkills/UI/UpgradeRequired"),
        {translate("Fortress/Buildings/PerkSlots"), translate("Fortress/Buildings/PerkLvls")}));
    tween::colour(label, {0, 0, 0, 0}, 1).delay(4);
  }
  _perkShowProcess = false;
  tellPerkChoice(*this, player, true);
}

// --- For developers: one choice after the other ---

engine::Routine GameManager::AddAllPerksCoroutine() { return AddAllPerksCoroutine(INT32_MAX); }

engine::Routine GameManager::AddAllPerksCoroutine(int count) {
  do {
    while (isBusy(*this)) co_await engine::realSeconds(0.1);
    if (!hasHero()) co_return;
    ClearProgressIncrement(heroWhoPressed()->ClearCounterNextPerk());
    do co_await engine::realSeconds(0.1);
    while (isBusy(*this));
  } while (count-- > 1 && hasHero() && !heroWhoPressed()->PassiveSkills().SkillsProgressDone());
}

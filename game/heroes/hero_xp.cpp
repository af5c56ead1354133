// Character: experience and levels.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/net/session.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/statistics.h"
#include "game/input/player_input_manager.h"
#include "game/net/run_events.h"
#include "game/persistence/dungeon_saving.h"
#include "game/skills/effects/damage_zone.h"
#include "game/skills/effects/traces.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/sheet.h"

namespace {

using Perks = PerkEffectTypes;
using Statistics = CharacterStatisticDatabase;

constexpr engine::Colour gained{1, 0.92156863f, 0.015686275f, 1};
constexpr engine::Colour lost{1, 0.606f, 0, 1};
constexpr float blastRadius = 2.5f;
constexpr float fillingFrames = 30;  // number of frames to fill the bar

// --- Rules ---

// Higher levels need more experience.
float neededForNext(int lvl) {
  // The steps must stay in ascending order, because the first one whose upTo is not below lvl
  // decides the rate.
  constexpr struct {
    int upTo, rate;
  } steps[] = {{10, 150}, {15, 240}, {20, 315}, {30, 360},
               {40, 420}, {50, 480}, {60, 525}, {70, 600}};
  // Applies above level 70, where no step matches.
  int rate = 750;
  for (const auto& step : steps)
    if (lvl <= step.upTo) {
      rate = step.rate;
      break;
    }
  // A third of the rate is added per level on top of a fixed base, and the rate of the reached
  // step counts for all levels, not just those within the step. Level 10 gives 150 / 3 * 10 = 500
  // plus the base, level 11 already 240 / 3 * 11 = 880 plus the base.
  return static_cast<float>(rate) / 3 * static_cast<float>(lvl) + Character::xp_max_normal;
}

int scaled(int value, float factor) {
  return engine::toIntTowardZero(factor * static_cast<float>(value));
}

// Rounds down after each step.
int withModifiers(const Character& hero, int value) {
  // The hero's own bonuses are summed before multiplying, while the later factors compound. The
  // cut after each step makes the order matter: 5 with two factors of 1.5 becomes 7, then 10,
  // whereas a single factor of 2.25 would give 11.
  value = scaled(value, 1 + hero.xpMod + hero.ring_xpPercentMod / 100);
  const auto run = GameManager::Instance;
  if (run) value = scaled(value, run->TowerModifier());
  // The perk's value is a whole percentage, so 25 becomes a factor of 1.25.
  if (int more = 0; hero.HasPassiveParam(Perks::params_xpMod, more))
    value = scaled(value, 1 + static_cast<float>(more) / 100);
  if (run && run->ActualDifficulty() != DifficultySettings::Levels::Normal)
    value =
        scaled(value, DifficultySettings::GetXpModifier(static_cast<int>(run->ActualDifficulty())));
  return value;
}

// --- Effects of a new level ---

void showLevelUp(const Character& hero) {
  if (hero.LevelUpSFX) show::soundEverywhere({hero.LevelUpSFX});
  const auto input = PlayerInputManager::Instance;
  if (input && input->gameUI_anim) input->gameUI_anim->play();
  if (hero.charLvlUpParticles && SettingsManager::vid_otherEffects())
    traces::show(hero.charLvlUpParticles, hero.object().position(), 3);
}

// Expects lvl to be raised already, since the new value may be stored as the number of points.
void countLevelUp(Character& hero) {
  const std::string points = keys::curPoints + std::to_string(static_cast<int>(hero.charClass));
  const bool isSpending = CharacterStatsManager::hasOpenPoints(hero);
  // With open points, the stored number for this class grows by one. Otherwise it is set to the
  // hero's level, whatever was stored before.
  FileBasedPrefs::SetInt(points, isSpending ? FileBasedPrefs::GetInt(points) + 1 : hero.lvl);
  DungeonSaving::notePointsOf(hero, true);
  FileBasedPrefs::SetInt(keys::LvlUp, FileBasedPrefs::GetInt(keys::LvlUp, 0) + 1);
  if (GameManager::Instance) GameManager::Instance->AddLvl();
  Statistics::AddValue_All(Statistics::StatisticTypes::skillPoints, 1, false);
  RaidSessionTracker::AddSkillPointsGained(RaidSessionTracker::GetCharPrefsIndex(&hero), 1);
}

// Does nothing without the perk. The perk supplies both the percentage of the hero's full damage
// and the optional flash object.
void explodeOnLevelUp(Character& hero) {
  int percent = 0;
  engine::Ref<engine::SceneObject> flash;
  if (!hero.HasPassiveParam(Perks::special_onLevelUp_DmgExpl, percent, flash)) return;
  const engine::Vec2 at = hero.object().position();
  if (flash) {
    // Moved before it is switched on, so that the flash starts at the hero's current position.
    flash->position(at);
    flash->setActive(false);  // it may still be active from the last level
    flash->setActive(true);
  }
  // A percentage of 50 deals half of the hero's full damage to what is found within the radius at
  // this moment.
  const DamageStruct damage = hero.DamageFull() * (static_cast<float>(percent) / 100);
  auto targets = engine::physics::inCircle(at, blastRadius, hero.ctrl->targets);
  hero.ctrl->start(SE_DamageZone::StaticOverlapAttackEventCoroutine(hero.ctrl, std::move(targets),
                                                                    damage, 0, nullptr));
}

void protectOnLevelUp(Character& hero) {
  int seconds = 0;
  const auto assets = AssetsContainerManager::Instance();
  if (!hero.HasPassiveParam(Perks::special_buffOnGetLvl_def, seconds) || !assets) return;
  // The durations are set on a clone, because writing them to the container's own effect would
  // change it for its other users.
  const auto buff = engine::clone(assets->eff_b_altarDefence);
  buff->time(static_cast<float>(seconds));
  buff->timeReal(static_cast<float>(seconds));
  hero.AddEffect(buff, {.fromNet = true});
}

// Moves a part of the gained experience to the bar. Returns whether a new level was reached.
bool fillBar(Character& hero, float part) {
  // The limit lets the last part take exactly what is left, so the counter ends at 0 and the loops
  // in XPCoroutine and bankExperience stop.
  part = std::min(part, hero.xp_localCounter);
  hero.xp_cur += part;
  hero.xp_localCounter -= part;
  // A bar that is exactly full does not count as a new level yet. One call raises the level by one
  // at most.
  if (hero.xp_cur <= hero.xp_max) return false;
  // The level comes first, as both the new bar size and the stored points are derived from it.
  ++hero.lvl;
  hero.UpdateXPmax();
  countLevelUp(hero);
  return true;
}

// Runs after fillBar, so the heal and the explosion use the values of the new level.
// bankExperience leaves this out and therefore gives no heal, explosion or buff.
void celebrate(Character& hero) {
  showLevelUp(hero);
  if (int percent = 0; hero.HasPassiveParam(Perks::special_healOnGetLvl, percent))
    hero.AddHP(hero.HP_max() * static_cast<float>(percent) / 100);
  explodeOnLevelUp(hero);
  protectOnLevelUp(hero);
}

// Spreads the texts a little.
engine::Vec2 pointNear(const Character& hero) {
  auto& random = engine::cosmeticRandom();
  return engine::Vec2(hero.object().position()) + random.inDisc() * random.range(-0.3f, 0.3f);
}

// Expects a negative value. The loss stops at an empty bar and never lowers the level: 30 minus 50
// leaves 0.
void loseXP(Character& hero, int value) {
  hero.xp_cur = std::max(hero.xp_cur + static_cast<float>(value), 0.f);
  // Experience still waiting to be moved to the bar is dropped too, and the routine is stopped so
  // that it does not go on filling.
  hero.xp_localCounter = 0;
  hero.stop(hero.xpRoutine);
  // The number brings its own minus sign, unlike the text in AddXP, which has to add a plus.
  const std::string text = std::to_string(value) + "XP";
  const engine::Vec2 at = pointNear(hero);
  show::text(at, text, lost);
  show::textForPeers(at, text, lost);
}

}  // namespace

// Empties the bar as well. Code that wants to keep the progress must set xp_cur after this call.
void Character::UpdateXPmax() {
  xp_cur = 0;
  xp_max = neededForNext(lvl);
}

int Character::GetXPmax(int lvl) { return static_cast<int>(neededForNext(lvl)); }

// Treats the free points as the level. Experience that would fill the smaller bar is cut to half
// of it, and anything less stays as it is.
float keptExperience(float experience, int freePoints) {
  const float needed = neededForNext(freePoints);
  return experience >= needed ? needed / 2 : experience;
}

void Character::AddXP(int value, bool fromCloud, engine::Ref<engine::SceneObject> xpSource,
                      bool ignoreModifiers) {
  const bool connected = Controller::IsConnected();
  // Losses apply only while connected. Otherwise values of 0 or less have no effect.
  if (value < 0 && connected) return loseXP(*this, value);
  if (value <= 0) return;

  if (connected && !fromCloud) {  // experience is shared by all players
    // Splits the gain evenly, with at least 1 for each: 100 with three peers gives 25, and 2 gives
    // 1 instead of 0. The share is sent before the modifiers of this hero are applied, and also if
    // this hero is dead or away.
    value = std::max(value / (engine::net::peerCount() + 1), 1);
    GlobalEventListener_Dungeon::SendEvent_GetXP(value);
  } else if (connected && xpSource != &object()) {
    // A shared gain from another source is limited to a fifth of the current bar, so 1000 needed
    // allows 200. The modifiers come later and can lift it above that.
    value = std::min(value, static_cast<int>(xp_max * 0.2f));
  }
  if (!alive || PlayerInputManager::isAway()) return;

  if (!ignoreModifiers) value = withModifiers(*this, value);
  show::text(pointNear(*this), "+" + std::to_string(value) + "XP", gained);
  // Adds to what an earlier gain left over. The routine is then restarted, so that its step is
  // worked out from the new sum.
  xp_localCounter += static_cast<float>(value);
  stop(xpRoutine);
  xpRoutine = start(XPCoroutine());
}

engine::Routine Character::XPCoroutine() {
  // Fixed at the start, so a gain takes about the same time whatever its size: 300 waiting
  // experience moves 10 per frame.
  const float step = xp_localCounter / fillingFrames;
  while (xp_localCounter > 0) {
    if (fillBar(*this, step)) celebrate(*this);
    co_await engine::nextGameFrame();
  }
}

void bankExperience(Character& hero) {
  // Uses the same steps as the animated way, so both reach the same level and bar.
  const float step = hero.xp_localCounter / fillingFrames;
  while (hero.xp_localCounter > 0) fillBar(hero, step);
}

// How drops fall, lie and glow.

#include "engine/animation/tween.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/net/session.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/equipment.h"
#include "game/ui/settings/settings_manager.h"

namespace {

using engine::Ease;

// --- The hop ---

struct HopStep {
  // The values are targets, not increments: a step starts from where the last one ended.
  // heightSeconds also sets how long the step lasts; a shorter scaleSeconds, as in the first step,
  // reaches its scale early and holds it.
  float height, heightSeconds;
  Ease heightEase;
  float scale, scaleSeconds;
  Ease scaleEase;
};
constexpr HopStep hopSteps[] = {
    {0.4f, 0.15f, Ease::OutQuad, 1.3f, 0.1f, Ease::OutBack},
    {-0.05f, 0.2f, Ease::InQuad, 0.9f, 0.2f, Ease::InQuad},
    {0.2f, 0.15f, Ease::OutQuad, 1.1f, 0.15f, Ease::OutQuad},   // second hop
    {-0.02f, 0.15f, Ease::InQuad, 0.95f, 0.15f, Ease::InQuad},  // and its end
    {0, 0.1f, Ease::InQuad, 1, 0.1f, Ease::InQuad},
};
// The sum of the first two heightSeconds, 0.15 and 0.2; change them together.
constexpr float flightSeconds = 0.35f;  // until it lands for the first time

// Compares addresses, so it needs a reference into hopSteps and not a copy of a step.
bool belongs(const HopStep& step, bool twice) {
  return twice || (&step != &hopSteps[2] && &step != &hopSteps[3]);
}

// --- Glow ---

engine::Colour outlineOf(Qualities quality) {
  constexpr engine::Colour colours[] = {{1, 0.5f, 0, 0.55f},
                                        {0.75f, 0.12f, 0, 0.55f},
                                        {0.6f, 0, 0.7f, 0.55f},
                                        {0.15f, 0.75f, 1, 0.55f}};
  // Works only from UNCOMMON2 to LEGENDARY5; DrawOutline checks this range before it calls.
  return colours[int(quality) - int(Qualities::UNCOMMON2)];
}

// --- Where it lands ---

int percentIntoPurse(const engine::Ref<Character>& hero) {
  return hero->GetGoldNow ? 100 : hero->GetPassiveParam(PerkEffectTypes::params_coinsGetOnDrop);
}

// Returns the hero whose equipment or perk best collects coins as they fall, or null.
engine::Ref<Character> coinCollector(GameManager& run) {
  const auto heroes = run.Player_Local();
  // On a tie the first hero wins. A hero with zero percent can be returned too, so a result does
  // not yet mean that the coins fly.
  const auto best = std::ranges::max_element(heroes, {}, percentIntoPurse);
  return best == heroes.end() ? nullptr : *best;
}

bool fliesIntoPurse(const engine::Ref<Character>& hero) {
  const int percent = hero ? percentIntoPurse(hero) : 0;
  return percent >= 100 || (percent > 0 && engine::random().percentChance(float(percent)));
}

// Whether nobody can reach the place, for example because of water or a pit.
bool isOutOfReach(engine::Vec2 place) {
  const auto manager = GenerationManager::Instance;
  const auto floor = manager ? manager->GEN : engine::Ref<Generation>();
  if (!floor || !floor->gridController || !floor->gridController->HasMovementObstaclesLayer())
    return false;
  // Rounds to the nearest cell, so 3.6 falls into cell 4. An obstacle cell with a bridge over it
  // still counts as reachable.
  const engine::Int2 cell{int(std::nearbyint(place.x)), int(std::nearbyint(place.y))};
  return floor->gridController->tilemap_movementObstacles()->has(cell) &&
         std::ranges::count(floor->bridgeTiles, cell) == 0;
}

}  // namespace

Qualities qualityOf(const engine::Ref<SO_Item>& item) {
  if (const auto gear = engine::as<SO_ItemEquip>(item)) return gear->Quality;
  const auto trash = engine::as<SO_ItemTrash>(item);
  return trash ? trash->Quality : Qualities::COMMON1;
}

float DropHop::seconds() const {
  float sum = 0;
  for (const HopStep& step : hopSteps)
    if (belongs(step, twice)) sum += step.heightSeconds * pace;
  return sum;
}

// Walks through the steps and uses up their time. With pace and strength 1, second 0.25 completes
// the first step at height 0.4; the 0.1 left is half of the second step, which InQuad eases to
// 0.25, so the height is 0.4 - 0.45 * 0.25 = 0.2875. The share of the flight is 0.25 / 0.35, about
// 0.71.
DropPose DropHop::at(float second) const {
  DropPose pose{0, 1, std::min(second / (flightSeconds * pace), 1.f)};
  for (const HopStep& step : hopSteps) {
    if (!belongs(step, twice)) continue;
    const auto share = [&](float seconds) {
      return std::clamp(second / (seconds * pace), 0.f, 1.f);
    };
    pose.height += (step.height * strength - pose.height) *
                   engine::eased(step.heightEase, share(step.heightSeconds));
    pose.scale +=
        (step.scale - pose.scale) * engine::eased(step.scaleEase, share(step.scaleSeconds));
    second -= step.heightSeconds * pace;
    if (second <= 0) break;
  }
  return pose;
}

// --- Falling ---

// Centres the picture on the drop's place. The pivot of a weapon is at its grip.
void ItemDrop::PlacePicture(float height, float flightShare) {
  const auto& picture = itemSprite->picture;
  // A picture with its pivot at (0.5, 0) and a size of (1, 2) is moved by (0, -1), which brings
  // its middle to the place. Without a picture there is no shift.
  const engine::Vec2 offMiddle =
      picture ? picture->pivot - engine::Vec2{0.5f, 0.5f} : engine::Vec2();
  const engine::Vec2 size = picture ? picture->size : engine::Vec2();
  itemSprite->object().localPosition(rest - customDir * (1 - flightShare) + offMiddle * size +
                                     engine::Vec2{0, height});
}

void ItemDrop::PlayDropAnimation() {
  if (!itemSprite || falling) return;
  const engine::Ref<engine::SceneObject> picture = &itemSprite->object();
  engine::tween::kill(picture);
  auto& random = engine::cosmeticRandom();
  const DropHop hop{random.range(0.6f, 1.1f), random.range(0.6f, 1.f),
                    !GM() || GM()->activeLoot <= 49};
  falling = true;
  // hop is captured by value because the tween outlives this call. The tween also holds this, so
  // stopMoving has to kill it when the drop is disabled.
  const auto pose = [this, picture, hop](float second) {
    const DropPose now = hop.at(second);
    PlacePicture(now.height, now.way);
    picture->localScale(now.scale);
  };
  // Runs linearly from 0 to its own length, so the value is the elapsed time; the easing happens
  // inside DropHop::at.
  engine::tween::value(picture, 0, hop.seconds(), hop.seconds(), pose)
      .ease(Ease::Linear)
      .clock(engine::Clock::Game)
      .onEnd([this] {
        falling = false;
        Stop();
      });
}

void ItemDrop::Stop() {
  if (stoped || isInEditor()) return;
  const auto run = GM();
  const auto hero = run ? run->Player_Nearest(object().position()) : engine::Ref<Character>();
  // Friends share all gold, so only one may collect a pile. They try in turn.
  constexpr double turnSeconds = 0.75;
  // The chance is rolled once, here; flyIntoPurse does not roll again.
  const bool flies = IsPile() && run && fliesIntoPurse(coinCollector(*run)) &&
                     !PlayerInputManager::isAway() && !HeroesHaveLeft();
  // Offline the turn is 0 and the pile flies at once. Place 2 waits 2 * 0.75 = 1.5 seconds and
  // lies idle on the floor until then.
  const int turn = engine::net::connected() ? engine::net::ownPlace() : 0;
  if (flies && turn == 0) return flyIntoPurse();
  EnableIdleAnimation();
  if (IsPile() && run) run->dropCoins.push_back(&object());
  // Only the side that decides over the object moves it, and only if there is a hero to move it
  // to.
  if (hero && engine::net::decides(object()) && isOutOfReach(object().position()))
    object().position(hero->object().position());
  stoped = true;
  if (flies) later("fly", turn * turnSeconds, [this] { flyIntoPurse(); });
}

void ItemDrop::flyIntoPurse() {
  // Looked up again, because the heroes may have changed during the wait.
  const auto hero = coinCollector(*GM());
  if (!hero || PlayerInputManager::isAway()) return;
  show::sound(object().position(), SFX_OnGet);
  GiveTo(hero, [this, hero] { GetGoldEvent(Value + hero->coinsPrice, hero); });
}

// --- On the floor ---

void ItemDrop::EnableIdleAnimation() {
  // isActiveLoot makes sure that the drop is counted once, and LeaveCount takes it off again.
  // Counting comes first because PlayIdleAnimation looks at activeLoot.
  if (GM() && !isActiveLoot) {
    GM()->UpdateActiveLootCounter(true);
    isActiveLoot = true;
  }
  PlayIdleAnimation();
}

void ItemDrop::PlayIdleAnimation() {
  if (!itemSprite) return;
  const engine::Ref<engine::SceneObject> picture = &itemSprite->object();
  engine::tween::kill(picture);
  if (GM() && GM()->activeLoot > 80) return;
  const float height = 0.03f + engine::cosmeticRandom().range(-0.01f, 0.01f);
  engine::tween::value(picture, 0, height, 0.5f, [this](float above) { PlacePicture(above); })
      .ease(Ease::InOutSine)
      .loops(-1, true)
      .clock(engine::Clock::Game);
}

void ItemDrop::ShowQuality() {
  // Cleared at once, because DrawOutline sets nothing for the lowest quality and an old outline
  // would stay.
  if (itemSprite) itemSprite->outline = {0, 0, 0, 0};
  if (!object().isActiveInHierarchy()) return;
  stop(outlining);
  outlining = start(DrawOutline());
}

engine::Routine ItemDrop::DrawOutline() {
  // The quality is read after the wait, so a change within this tenth of a second still counts.
  co_await engine::seconds(0.1);
  const Qualities quality = qualityOf(item);
  if (!itemSprite || quality < Qualities::UNCOMMON2 || quality > Qualities::LEGENDARY5) co_return;
  itemSprite->outline = outlineOf(quality);
  if (quality >= Qualities::RARE3) ShowName(outlineOf(quality));
  const auto& loop = quality == Qualities::LEGENDARY5 ? IdleLoop_Quality_Legendary
                     : quality == Qualities::EPIC4    ? IdleLoop_Quality_Epic
                                                      : engine::Ref<engine::SceneObject>();
  if (!loop || glow || !SettingsManager::vid_otherEffects()) co_return;
  glow = engine::spawn(loop, &object());
}

void ItemDrop::ShowName(engine::Colour colour) {
  constexpr float margin = 12;  // space beside the text
  // The plate is made once; a later call changes neither its text nor its colour.
  if (plate || !NamePlate) return;
  plate = engine::spawn(NamePlate, &object());
  const auto name = plate->getInChildren<engine::Label>();
  name->text(item->titleLocalized.text());
  name->colour = lerp(colour.withAlpha(1), {}, 0.45f);
  // Measured after the text is set, since the width depends on it: 80 becomes 104.
  plate->get<engine::RectTransform>()->realWidth(name->preferredWidth() + 2 * margin);
  plate->child("rim")->get<engine::Image>()->colour = colour.withAlpha(0.8f);
}

// --- Removal ---

void ItemDrop::LeaveCount() {
  // Only a drop that was counted is taken off, so a repeated call does not lower the counter
  // twice.
  if (isActiveLoot && GM()) GM()->UpdateActiveLootCounter(false);
  isActiveLoot = false;
}

void ItemDrop::stopMoving() {
  if (itemSprite) {
    const engine::Ref<engine::SceneObject> picture = &itemSprite->object();
    // Killed before the picture is put back, or the tween would move it again.
    engine::tween::kill(picture);
    PlacePicture(0);
    picture->localScale(1);
  }
  // Lets PlayDropAnimation start again after a drop was disabled in mid-air.
  falling = false;
}

void ItemDrop::disabled() {
  stopMoving();
  LeaveCount();
}

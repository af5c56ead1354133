/*
 * Draws a small health bar over a wounded monster and keeps a spawned name label above it.
 * lateFrame() creates, moves and hides the label, while draw() compares the health with the last
 * drawn share to time the fade and the trail of lost health. Both ask isShown(), so bar and name
 * appear together.
 */
#include "game/monsters/wound_bar.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/mob.h"

COMPONENT(WoundBar, height, nameTemplate)

using engine::Colour;
using engine::Rect;
using engine::rgb;
using engine::Vec2;

namespace {

constexpr Vec2 size{0.5f, 0.045f};
constexpr float rim = 0.018f, overBar = 0.14f;
constexpr Colour ink = rgb(0x0C0A14), trough = rgb(0x1B1524), lost = rgb(0xDCC8A8);
struct Gradient {
  Colour upper, lower;
};
constexpr Gradient foe{rgb(0xFF6A4D), rgb(0xB3161F)}, friendly{rgb(0x9BF28A), rgb(0x3D9A3C)};

}  // namespace

void WoundBar::created() { creature_ = get<Creature>(); }

// Bosses with their own hall have a bar on the screen instead.
bool WoundBar::isShown() const {
  const auto* monster = dynamic_cast<const Mob*>(creature_.get());
  const auto hud = PlayerInputManager::Instance;
  // An unhurt or dead monster has no bar. From miniBoss up, the bar is hidden only if the HUD has
  // a bossHp1 to show instead.
  return monster && monster->alive && monster->HP > 0 && monster->HP < monster->HP_max() &&
         (monster->mobPriority < MobPriority::miniBoss || !hud || !hud->bossHp1);
}

Vec2 WoundBar::place() const {
  return Vec2(object().position()) + Vec2{0, height * object().worldScale().y};
}

void WoundBar::showName() {
  Mob& monster = *engine::as<Mob>(creature_);
  name_ = engine::spawn(nameTemplate);
  const auto label = name_->getInChildren<engine::Label>();
  label->text(monster.CreatureNameFull(false));
  if (!PlayerInputManager::Instance) return;
  const auto& colours = PlayerInputManager::Instance->mobNameColor;
  const auto rank = static_cast<std::size_t>(monster.mobPriority);
  // A priority beyond the end of the colour list keeps the colour of the template.
  if (rank < colours.size()) label->colour = colours[rank];
}

void WoundBar::lateFrame() {
  const auto* monster = dynamic_cast<const Mob*>(creature_.get());
  if (!monster || monster->mobPriority == MobPriority::normal || !nameTemplate) return;
  const bool shown = isShown();
  // The label is spawned when first needed and then only switched on and off.
  if (shown && !name_) showName();
  if (!name_) return;
  name_->setActive(shown);
  name_->position(place() + Vec2{0, overBar});
}

void WoundBar::disabled() {
  Renderer::disabled();
  // The label is a separate object, so it must be destroyed here. Clearing the reference lets
  // lateFrame() spawn a new one later.
  if (name_) engine::destroy(name_);
  name_ = {};
}

Rect WoundBar::bounds() const {
  const Vec2 middle = place(), half = size / 2 + Vec2{rim, rim};
  return {middle.x - half.x, middle.y - half.y, half.x * 2, half.y * 2};
}

// The bar fades once the monster has not been hit for a while.
void WoundBar::draw(engine::Batch& batch, const Look&) {
  if (!isShown()) return;
  const float left = creature_->HP / creature_->HP_max();
  // A smaller share than at the last drawing means a new hit, which restarts the fade.
  if (left < last_) struckAt_ = engine::time::now();
  last_ = left;
  // The bar stays bright for 1.5 seconds and fades during the next one: 2 seconds after a hit,
  // alpha is 0.725.
  const float rest = float(engine::time::now() - struckAt_) - 1.5f;
  batch.alpha(engine::lerp(1.f, 0.45f, std::clamp(rest, 0.f, 1.f)));
  // Closes part of the gap each frame: at 60 frames per second it is a tenth, so from 1 towards
  // 0.5 the first step gives 0.95. After healing, max() lifts it to the new health at once.
  drained_ = std::max(left, engine::lerp(drained_, left, std::min(1.f, engine::time::delta() * 6)));
  const Rect whole = bounds();
  const auto part = [&](float from, float to) {
    return Rect{whole.x + rim + size.x * from, whole.y + rim, size.x * (to - from), size.y};
  };
  batch.box(whole, ink, ink);
  batch.box(part(0, 1), trough, trough);
  batch.box(part(left, drained_), lost, lost);
  const Gradient& colours = creature_->faction == c::Factions::Human ? friendly : foe;
  batch.box(part(0, left), colours.upper, colours.lower);
  // Restored so that whatever the batch draws next is not faded.
  batch.alpha(1);
}

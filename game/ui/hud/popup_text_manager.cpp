#include "game/ui/hud/popup_text_manager.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/camera/camera_controller.h"

using engine::Ref;
using engine::Vec2;

COMPONENT(PopupTextManager, popupTemplate, canvas, showPopup, firstInH)

Ref<PopupTextManager> PopupTextManager::Instance;

void PopupTextManager::created() {
  Instance = this;
  CreatePool(85);
}

// The texts are in the world, so both players see them in the right place, below the HUD.
void PopupTextManager::CreatePool(int size) {
  popupPool.clear();
  shown_.clear();
  if (!popupTemplate)
    popupTemplate = engine::resources::find<engine::SceneObject>("Prefabs/UIs/_PopupDamage");
  const auto container = engine::createObject("POPUPS");
  for (int i = 0; i < size; ++i) {
    const auto copy = engine::spawn(popupTemplate, container);
    copy->setActive(false);
    popupPool.push_back(copy->getInChildren<engine::Label>(engine::SceneObject::Inactive::Include));
  }
  shown_.resize(popupPool.size());
  places_.resize(popupPool.size());
  directions_.resize(popupPool.size(), 1);
}

// --- Movement of texts ---

namespace {

constexpr float lifetime = 2;  // seconds
constexpr float readable = 0.55f, fading = 0.25f;
constexpr float sentenceReadable = 1.6f;
constexpr float overHead = 1.15f, underFeet = -0.3f;  // cells from the creature's position

// Returns the scale, which is larger at first.
float sizeAfter(float seconds) {
  constexpr float jump = 0.12f;
  return seconds < jump ? 1 + 0.3f * std::sin(engine::pi * seconds / jump) : 1;
}

float riseAfter(float seconds) {
  const float left = 1 - seconds / lifetime;
  return 0.5f * (1 - left * left * left);
}

// Sentences stay longer than numbers.
float readingSeconds(const engine::Label& text) {
  return text.preferredWidth() > 6 * text.fontSize ? sentenceReadable : readable;
}

// Returns the opacity of a text that newer ones have lifted so far. Otherwise, they would pile up.
float alphaAtHeight(float cells) { return std::clamp((1.2f - cells) / 0.8f, 0.f, 1.f); }

bool coversSomebody(const engine::Rect& text) {
  const auto bodies =
      engine::LayerMask::of({engine::layers::number("Mobs"), engine::layers::number("Character"),
                             engine::layers::number("Pets"), engine::layers::number("MonNoBody")});
  constexpr Vec2 largest{0.75f, 2.3f};  // size of the largest creatures
  return std::ranges::any_of(
      engine::physics::inBox(text.centre() - Vec2{0, largest.y / 2}, text.size() + largest, 0,
                             bodies, engine::physics::Triggers::Skip),
      [&](const Ref<engine::Collider>& body) {
        const Vec2 feet = body->object().position();
        const Vec2 size = Vec2{0.5f, 0.78f} * body->object().worldScale().y;
        return text.overlaps({feet.x - size.x / 2, feet.y, size.x, size.y});
      });
}

engine::Rect moved(const engine::Rect& place, Vec2 by) {
  return {place.x + by.x, place.y + by.y, place.width, place.height};
}

// Returns the nearest place where the text hides nobody, even after it has risen.
engine::Rect besideFigures(const engine::Rect& place, float direction, float rise) {
  constexpr Vec2 steps[] = {{0, 0},         {0, 0.2f},       {0.35f, 0},   {-0.35f, 0},
                            {0.65f, -0.2f}, {-0.65f, -0.2f}, {0.7f, 0.1f}, {-0.7f, 0.1f},
                            {0, 0.55f},     {0, 1}};
  for (Vec2 step : steps) {
    step.y *= direction;
    engine::Rect way = moved(place, step);
    way.height += rise;
    if (direction < 0) way.y -= rise;
    if (!coversSomebody(way)) return moved(place, step);
  }
  return place;
}

// Makes the text lighter at the top than at the bottom.
void paint(engine::Label& label, engine::Colour colour, float sheen) {
  constexpr engine::Colour white{1, 1, 1, 1};
  const engine::Colour top = lerp(colour, white, sheen), foot = lerp(colour, white, 0.1f);
  label.colour = top.withAlpha(colour.a);
  label.lowerColour = {foot.r / top.r, foot.g / top.g, foot.b / top.b, 1};
}

// Uses the camera of the player in whose part of the screen the position is.
Vec2 toWorld(Vec2 screen) {
  if (const auto cameras = CameraController::Instance)
    for (const CameraFollowClass& follow : cameras->cameraFollows)
      if (follow.camera && follow.camera->onScreen().contains(screen))
        return follow.camera->toWorld(screen);
  const auto camera = engine::CameraView::main();
  return camera ? camera->toWorld(screen) : screen;
}

}  // namespace

// --- Showing one ---

engine::Routine PopupTextManager::display(std::size_t index) {
  const auto label = popupPool[index];
  const auto root = label->object().parent();
  const Vec2 size = root->localScale();
  const float alpha = label->colour.a, faded = readingSeconds(*label) + fading;
  root->setActive(true);
  const engine::OnExit over([=] {
    if (!root) return;
    root->setActive(false);
    root->localScale(size);
  });
  Vec2 at = places_[index].centre();
  const float first = at.y;
  float sheer = 1;  // opacity, lower while a creature is behind the text
  for (float age = 0; age < lifetime; age += engine::time::delta()) {
    // Texts that appear together move apart at once; later, the text is pushed up smoothly.
    const float pace = age < 0.04f ? 1 : std::min(1.f, engine::time::delta() * 14);
    at = lerp(at, places_[index].centre(), pace);
    root->position(at + Vec2{0, directions_[index] * riseAfter(age)});
    root->localScale(size * sizeAfter(age));
    const Vec2 strayed = Vec2(root->position()) - places_[index].centre();
    const bool hides = age < faded && coversSomebody(moved(places_[index], strayed));
    sheer = engine::lerp(sheer, hides ? 0.25f : 1.f, pace);
    label->colour.a = alpha * std::clamp((faded - age) / fading, 0.f, 1.f) *
                      alphaAtHeight(std::abs(at.y - first)) * sheer;
    co_await engine::nextGameFrame();
  }
}

// Moves older texts out of the way of a new one, and those that they would then overlap.
void PopupTextManager::makeRoom(const engine::Rect& place, float direction) {
  constexpr float gap = 0.001f;  // rounding errors would leave them overlapping forever
  std::vector<engine::Rect*> others;
  for (std::size_t i = 0; i < popupPool.size(); ++i)
    if (popupPool[i]->object().isActiveInHierarchy() && directions_[i] == direction)
      others.push_back(&places_[i]);
  std::ranges::sort(others, {},
                    [direction](const engine::Rect* text) { return direction * text->y; });
  std::vector<const engine::Rect*> settled{&place};
  for (engine::Rect* other : others) {
    const auto below = [other](const engine::Rect* text) { return text->overlaps(*other); };
    for (auto text = std::ranges::find_if(settled, below); text != settled.end();
         text = std::ranges::find_if(settled, below))
      other->y = (*text)->y + (direction > 0 ? (*text)->height : -other->height - gap);
    settled.push_back(other);
  }
}

void PopupTextManager::Show(Vec2 place, const std::string& text, engine::Colour colour,
                            float sizeFactor, Way way) {
  if (showPopup) ShowAlways(place, text, colour, sizeFactor, way);
}

void PopupTextManager::ShowAlways(Vec2 place, const std::string& text, engine::Colour colour,
                                  float sizeFactor, Way way) {
  if (popupPool.empty()) return;
  try {
    showNext(place, text, colour, sizeFactor, way);
  } catch (const std::exception&) {
    // A hit or a find must continue without its text.
  }
}

void PopupTextManager::showNext(Vec2 place, const std::string& text, engine::Colour colour,
                                float sizeFactor, Way way) {
  const auto index = static_cast<std::size_t>(poolIndex);
  stop(shown_[index]);
  engine::Label& label = *popupPool[index];
  label.text(text);
  label.fontSize = static_cast<float>(engine::toIntTowardZero(20 * sizeFactor));
  paint(label, colour, way == Way::Up ? 0.55f : 0.25f);
  // The height of the letters themselves, without the room for accents.
  const Vec2 size = Vec2{label.preferredWidth(), 0.7f * label.shownSize()} *
                    label.object().parent()->localScale().x;
  const Vec2 middle = place + Vec2{0, way == Way::Up ? overHead : underFeet};
  label.object().parent()->setActive(false);  // may still be visible from its last use
  directions_[index] = way == Way::Up ? 1 : -1;
  places_[index] = besideFigures({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y},
                                 directions_[index], riseAfter(readingSeconds(label)));
  makeRoom(places_[index], directions_[index]);
  shown_[index] = start(display(index));
  poolIndex = (poolIndex + 1) % static_cast<int>(popupPool.size());
}

void PopupTextManager::CreatePopupText(Vec2 screenPosition, const std::string& text,
                                       engine::Colour colour, float sizeFactor) {
  Show(toWorld(screenPosition), text, colour, sizeFactor);
}

void PopupTextManager::CreatePopupText_WorldPosition(Vec2 worldPosition, const std::string& text,
                                                     engine::Colour colour, float sizeFactor) {
  if (showPopup) start(showLater(worldPosition, text, colour, sizeFactor));
}

engine::Routine PopupTextManager::showLater(Vec2 place, std::string text, engine::Colour colour,
                                            float sizeFactor) {
  co_await engine::seconds(0.2);
  Show(place, text, colour, sizeFactor);
}

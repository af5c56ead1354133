#include "game/ui/hud/popup_text_manager.h"
#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/label.h"
#include "game/dungeon/camera/camera_controller.h"

using engine::Ref;
using engine::Vec2;

COMPONENT(PopupTextManager, popupTemplate, canvas, showPopup, firstInH)

Ref<PopupTextManager> PopupTextManager::Instance;

void PopupTextManager::created() {
  Instance = this;
  CreatePool(85);
}

// They hang in the world: each player sees them where they belong, and below his HUD.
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
}

// --- How a text moves ---

namespace {

constexpr float lifetime = 2, fading = 0.4f;  // seconds
constexpr float overHead = 1.1f;              // cells from where somebody stands

// Jumps up, then rises ever more slowly.
float sizeAfter(float seconds) {
  constexpr float jump = 0.12f;
  return seconds < jump ? 1 + 0.3f * std::sin(engine::pi * seconds / jump) : 1;
}

float riseAfter(float seconds) {
  const float left = 1 - seconds / lifetime;
  return 0.5f * (1 - left * left * left);
}

float alphaAfter(float seconds) { return std::min((lifetime - seconds) / fading, 1.f); }

// Older ones give way to what is new, else they pile up over whoever fights many.
float alphaLifted(float cells) { return std::clamp((1.2f - cells) / 0.8f, 0.f, 1.f); }

// Lighter at the top than at the foot.
void paint(engine::Label& label, engine::Colour colour) {
  constexpr engine::Colour white{1, 1, 1, 1};
  const engine::Colour top = lerp(colour, white, 0.55f), foot = lerp(colour, white, 0.1f);
  label.colour = top.withAlpha(colour.a);
  label.lowerColour = {foot.r / top.r, foot.g / top.g, foot.b / top.b, 1};
}

// Of the player whose part of the screen it is.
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
  const float alpha = label->colour.a;
  root->setActive(true);
  const engine::OnExit over([=] {
    if (!root) return;
    root->setActive(false);
    root->localScale(size);
  });
  Vec2 at = places_[index].centre();
  const float first = at.y;
  for (float age = 0; age < lifetime; age += engine::time::delta()) {
    // Those that appear together are apart at once; later ones push it up smoothly.
    const float pace = age < 0.04f ? 1 : std::min(1.f, engine::time::delta() * 14);
    at = lerp(at, places_[index].centre(), pace);
    root->position(at + Vec2{0, riseAfter(age)});
    root->localScale(size * sizeAfter(age));
    label->colour.a = alpha * alphaAfter(age) * alphaLifted(at.y - first);
    co_await engine::nextGameFrame();
  }
}

// The newest hangs right over somebody's head and lifts the others, and they whatever hangs there.
void PopupTextManager::makeRoom(const engine::Rect& place) {
  std::vector<engine::Rect*> others;
  for (std::size_t i = 0; i < popupPool.size(); ++i)
    if (popupPool[i]->object().isActiveInHierarchy()) others.push_back(&places_[i]);
  std::ranges::sort(others, {}, &engine::Rect::y);
  std::vector<const engine::Rect*> settled{&place};
  for (engine::Rect* other : others) {
    const auto below = [other](const engine::Rect* text) { return text->overlaps(*other); };
    for (auto text = std::ranges::find_if(settled, below); text != settled.end();
         text = std::ranges::find_if(settled, below))
      other->y = (*text)->y + (*text)->height;
    settled.push_back(other);
  }
}

void PopupTextManager::Show(Vec2 place, const std::string& text, engine::Colour colour,
                            float sizeFactor) {
  if (!showPopup || popupPool.empty()) return;
  try {
    showNext(place, text, colour, sizeFactor);
  } catch (const std::exception&) {
    // A blow or a find must not break off for want of its text.
  }
}

void PopupTextManager::showNext(Vec2 place, const std::string& text, engine::Colour colour,
                                float sizeFactor) {
  const auto index = static_cast<std::size_t>(poolIndex);
  stop(shown_[index]);
  engine::Label& label = *popupPool[index];
  label.text(text);
  label.fontSize = static_cast<float>(engine::toIntTowardZero(20 * sizeFactor));
  paint(label, colour);
  // The letters' own height, without the room for accents.
  const Vec2 size =
      Vec2{label.preferredWidth(), 0.7f * label.fontSize} * label.object().parent()->localScale().x;
  const Vec2 middle = place + Vec2{0, overHead};
  label.object().parent()->setActive(false);  // it may still hang where it was
  places_[index] = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
  makeRoom(places_[index]);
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

/*
 * Draws the minimap's markers and its fog, and keeps the fog in a save. MinimapTarget chooses a
 * marker and its colour by the level of the map building. MinimapFowController keeps a mask for
 * each hero and passes the masks to FogOfWarMode in every late frame; that one stamps clear
 * circles into an array of bytes and uploads it as the picture of the fog layer. The array exists
 * only after Cover has seen the size of the floor, so drawing, saving and loading all go through
 * Fog, which calls Cover first.
 */
#include "game/ui/hud/minimap.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/textures/png.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/base64.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/colours.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

COMPONENT(MinimapTarget, MinimapIcon, customColor, minimapType, _minimapIcon, rotateOffset)
COMPONENT(UprightMarker)
COMPONENT(FogOfWarMode, isDynamic, _camera, maskRadius, softEdge)
COMPONENT(MinimapFowController, _fowMaskTemplate, _minimapFowLayer, _autoClear)
COMPONENT(Minimap, BG_color, Floor_color, Wall_color)

using engine::Colour;
using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// --- Markers ---

namespace {

// Levels of the map building at which these things appear.
constexpr int showsEnemies = 2, showsThings = 3, showsStrength = 4, showsWorth = 5;

// Limits the result to 0 to 1: 30 of 60 gives 0.5, and 90 of 60 gives 1.
float share(float part, float whole) { return std::clamp(part / whole, 0.f, 1.f); }

Colour colourByStrength(const Mob& mob) {
  const bool isNormal = mob.mobPriority == decltype(mob.mobPriority)::normal;
  // A normal mob worth 30 XP gets a red of 0.775, and from 60 XP on it is 1. Other priorities add
  // some green, which turns the marker towards orange.
  return {0.55f + 0.45f * share(float(mob.XP_price), 60), isNormal ? 0 : 0.2f, 0, 1};
}

}  // namespace

void MinimapTarget::started() { UpdateIcon(); }

void MinimapTarget::UpdateIcon() {
  // Without a saved level the building counts as level 1, which shows neither enemies nor things.
  const int level = FileBasedPrefs::GetInt(keys::bld_map, 1);
  // Does nothing while there is no marker, so the levels that don't show one need no test of their
  // own.
  const auto paint = [&](Colour colour) {
    if (_minimapIcon) _minimapIcon->colour = colour;
  };
  if (minimapType == MinimapTypes::environment) {
    if (level >= showsThings) CreateIcon();
    // A chest with a price of 500 gets a blue of 0.7; from 1000 on it is 1.
    if (const auto chest = level >= showsWorth ? object().getInChildren<Container>() : nullptr)
      paint({0, 0.1f, 0.4f + 0.6f * share(chest->price, 1000), 1});
  } else if (minimapType == MinimapTypes::enemy) {
    if (level >= showsEnemies) {
      CreateIcon();
      paint({1, 0, 0, 1});
    }
    // Replaces the plain red from above once the building shows strength.
    if (const auto mob = level >= showsStrength ? object().getInChildren<Mob>() : nullptr)
      paint(colourByStrength(*mob));
  } else {
    paint({0, 0, 1, 1});
    CreateIcon();
  }
  // Comes last so that a custom colour wins over all others; a default Colour means that none was
  // set.
  if (!isSame(customColor, Colour())) paint(customColor);
}

// A marker that already exists is kept and only painted anew, as CreateIcon makes no second one.
void MinimapTarget::Replace(MinimapTypes newType) {
  minimapType = newType;
  UpdateIcon();
}

void MinimapTarget::CreateIcon() {
  if (_minimapIcon || !MinimapIcon) return;
  // The marker becomes a child of the object and so moves along with it.
  const engine::Place place{object().position() - engine::Vec3{0, 0, 1},
                            object().angle() - rotateOffset};
  if (const auto marker = engine::spawn(MinimapIcon, place, Ref(&object())))
    _minimapIcon = marker->get<engine::Sprite>();
}

bool MinimapTarget::isMarker(const engine::Sprite& sprite) {
  return sprite.object().layer == engine::layers::number("Minimap");
}

void UprightMarker::lateFrame() {
  // The marker would turn with its parent, so its angle is set back in each late frame.
  if (object().angle() != 0) object().angle(0);
}

// --- Fog ---

void FogOfWarMode::Cover(Int2 floorSize) {
  // Does nothing while the size stays the same, so it can be called in every frame. A new size
  // starts again with full fog.
  if (floorSize == floorSize_ || !_camera || !_camera->target) return;
  constexpr float margin = 8;  // cells around the floor that a player's own camera may show
  floorSize_ = floorSize;
  object().position(Vec2(floorSize) / 2);
  // Half of the longer side plus the margin: a floor of 40 by 30 gives 28.
  _camera->size = float(std::max(floorSize.x, floorSize.y)) / 2 + margin;
  clear(std::vector<std::uint8_t>(std::size_t(_camera->target->width * _camera->target->height)));
}

// Takes one byte per texel, from 0 for full fog to 255 for clear. Forgetting the stamped places
// makes ClearAround stamp all masks again, even if none has moved.
void FogOfWarMode::clear(std::vector<std::uint8_t> texels) {
  clear_ = std::move(texels);
  stampedAt_.clear();
  changed_ = true;
}

void FogOfWarMode::ClearAround(const std::vector<Ref<SceneObject>>& masks) {
  constexpr float stride = 0.2f;  // cells that a mask must move before the fog is updated
  // A different number of masks counts as movement, and it also keeps the loop from reading past
  // the end of stampedAt_.
  bool moved = stampedAt_.size() != masks.size();
  for (std::size_t i = 0; !moved && i < masks.size(); ++i)
    moved = distance(Vec2(masks[i]->position()), stampedAt_[i]) > stride;
  if (moved) {
    // Dynamic fog starts anew, so only the present surroundings are clear; otherwise explored
    // places stay clear.
    if (isDynamic) clear(std::vector<std::uint8_t>(clear_.size()));
    stampedAt_.clear();
    // All masks are stamped even if one moved, because stampedAt_ needs a place for each mask in
    // the same order.
    for (const Ref<SceneObject>& mask : masks) Stamp(*mask);
  }
  if (std::exchange(changed_, false)) Upload();
}

void FogOfWarMode::Stamp(const SceneObject& mask) {
  stampedAt_.push_back(mask.position());
  const int width = _camera->target->width, height = _camera->target->height;
  // With a size of 28 and a height of 280, a texel is 0.2 cells wide, so a maskRadius of 6 covers
  // 30 texels, or 21 for a mask scaled to 0.7.
  const float texel = 2 * _camera->size / float(height);  // size in cells
  const float radius = maskRadius * mask.localScale().x / texel;
  const Vec2 at = _camera->toScreen(mask.position());
  // Keeps the loops inside the picture for masks near its edge.
  const auto within = [](float place, int most) { return std::clamp(int(place), 0, most - 1); };
  for (int y = within(at.y - radius, height); y <= within(at.y + radius, height); ++y)
    for (int x = within(at.x - radius, width); x <= within(at.x + radius, width); ++x) {
      const float inside = radius - distance(Vec2{float(x) + 0.5f, float(y) + 0.5f}, at);
      // With a softEdge of 2 cells, a texel 1 cell inside the circle gets 127. Texels outside have
      // a negative distance and get 0.
      const auto seen = std::uint8_t(255 * share(inside * texel, softEdge));
      // Screen rows count from the bottom but the array starts with the top row, so y is turned
      // over.
      std::uint8_t& known = clear_[std::size_t((height - 1 - y) * width + x)];
      // Values only grow, so the soft edge of one circle never dims what another has cleared.
      if (seen <= known) continue;
      known = seen;
      changed_ = true;
    }
}

// Makes the fog white, as its layer gives it a colour.
void FogOfWarMode::Upload() {
  std::vector<std::uint8_t> rgba(clear_.size() * 4);
  // All four channels get the same byte: 0 becomes opaque white, and 255 becomes fully
  // transparent.
  for (std::size_t i = 0; i < rgba.size(); ++i) rgba[i] = std::uint8_t(255 - clear_[i / 4]);
  _camera->target->pixels(rgba);
}

// Gives 0 for full fog up to 1 for clear; places outside the picture, or any place before Cover
// has run, count as fogged.
float FogOfWarMode::ClearAt(Vec2 place) const {
  if (!isCreated()) return 0;
  const int width = _camera->target->width, height = _camera->target->height;
  const Vec2 at = _camera->toScreen(place);
  // Rounds down, so -0.5 becomes -1 and is rejected below, where a plain cast would give column 0.
  const int x = engine::toIntFloor(at.x), y = height - 1 - engine::toIntFloor(at.y);
  if (x < 0 || y < 0 || x >= width || y >= height) return 0;
  return float(clear_[std::size_t(y * width + x)]) / 255;
}

Ref<MinimapFowController> MinimapFowController::Instance;

void MinimapFowController::created() {
  // The first controller stays; a later one removes its whole object.
  if (Instance && Instance != this) return engine::destroy(Ref(&object()));
  Instance = this;
}

void MinimapFowController::started() { UpdateTargets(); }

// Returns the fog only once it fits the present floor; null means that there is no floor or no fog
// yet, and callers then do nothing.
Ref<FogOfWarMode> MinimapFowController::Fog() {
  const auto fog = _autoClear ? _autoClear->get<FogOfWarMode>() : nullptr;
  const Int2 size = MinimapController::FloorSize();
  if (!fog || size.x == 0) return {};
  fog->Cover(size);
  return fog->isCreated() ? fog : nullptr;
}

void MinimapFowController::lateFrame() {
  const auto fog = Fog();
  if (!fog) return;
  if (GameManager::Instance && GameManager::Instance->playerList.size() != fowMasks.size())
    UpdateTargets();
  fog->ClearAround(fowMasks);
  if (const auto layer = _minimapFowLayer ? _minimapFowLayer->get<engine::Sprite>() : nullptr) {
    layer->picture = fog->_camera->target->picture();
    // The layer is as large as the area the fog's camera sees, so each texel lies over its own
    // place on the floor.
    layer->size = fog->_camera->seen().size();
  }
}

void MinimapFowController::UpdateTargets() {
  const auto run = GameManager::Instance;
  if (!run || !_fowMaskTemplate) return;
  for (const Ref<Character>& hero : run->playerList) {
    if (!hero) continue;
    const auto follows = [&](const Ref<SceneObject>& mask) {
      return mask->get<FollowForCharacter>()->GetTarget() == &hero->object();
    };
    // A hero that already has a mask is skipped, so this can run again whenever the number of
    // heroes changes.
    if (std::ranges::any_of(fowMasks, follows)) continue;
    const auto mask = engine::spawn(
        _fowMaskTemplate, {hero->object().position(), _fowMaskTemplate->angle()}, Ref(&object()));
    fowMasks.push_back(mask);
    mask->get<FollowForCharacter>()->SetTarget(&hero->object(), 0);
    // Stamp multiplies the radius by this scale, so heroes see less far on the other difficulties.
    if (run->ActualDifficulty() != DifficultySettings::Levels::Normal) mask->localScale(0.7f);
  }
}

void MinimapFowController::ShowFow(bool show) {
  if (_minimapFowLayer) _minimapFowLayer->setActive(show);
}

// --- The fog in a save ---

namespace {

constexpr const char* savedMinimap = "savedMinimap";

}  // namespace

void MinimapFowController::SaveMinimap() {
  // A floor that is saved before its own fog was loaded keeps the saved one.
  if (Generation::Instance && !Generation::Instance->wasUpdateShadow) return;
  // Without a fog there is no picture, and the earlier save stays untouched.
  if (const std::string png = SaveRenderTextureAsPng(); !png.empty())
    FileBasedPrefs::SetString(savedMinimap, engine::base64::encode(png));
}

void MinimapFowController::LoadMinimap() {
  if (!FileBasedPrefs::HasKey(savedMinimap)) return;
  const auto png = engine::base64::decode(FileBasedPrefs::GetString(savedMinimap, ""));
  if (!png || !LoadRenderTexture(*png)) engine::log::warning("The saved minimap cannot be read");
  // Deleted even when reading failed, so the same fog is not tried again on the next load.
  ClearSavedMinimap();
}

void MinimapFowController::ClearSavedMinimap() { FileBasedPrefs::DeleteKey(savedMinimap); }

std::string MinimapFowController::SaveRenderTextureAsPng() {
  const auto fog = Fog();
  if (!fog) return {};
  std::vector<std::uint8_t> rgb(fog->clear().size() * 3);
  // Writes the same byte to all three channels, which lets loading read just the first one.
  for (std::size_t i = 0; i < rgb.size(); ++i) rgb[i] = fog->clear()[i / 3];
  return engine::png::writeOpaque({fog->_camera->target->width, fog->_camera->target->height}, rgb);
}

// A picture of another size is stretched.
bool MinimapFowController::LoadRenderTexture(std::string_view png) {
  // Fog must run before the texels are set, because a later change of size in Cover would wipe
  // them.
  const auto fog = Fog();
  Int2 size;
  const std::vector<std::uint8_t> rgba = engine::png::read(png, size);
  if (!fog || rgba.empty()) return false;
  const int width = fog->_camera->target->width, height = fog->_camera->target->height;
  std::vector<std::uint8_t> texels;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      texels.push_back(rgba[std::size_t(y * size.y / height * size.x + x * size.x / width) * 4]);
  fog->clear(std::move(texels));
  return true;
}

/*
 * Builds scene objects from small pieces: a sprite on an object becomes a decal, a prop or a part
 * of a figure, and lights and flames are hung below objects as children. make() puts these
 * together into one fixed scene, beginning with the map, whose land also sets the lighting.
 * Positions in make() are measured from the map's upper left corner with y down and converted to
 * world positions, where y points up. The functions that build objects attach them to the scene
 * themselves, so a caller may ignore what they return. A Game has to exist before they are called.
 */
#pragma once

#include "engine/assets/resources.h"
#include "engine/physics/cells.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/figure.h"
#include "engine/render/light.h"
#include "engine/render/picture.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"

// A lit room in the catacombs with some figures, for tests, benchmarks and pictures.
namespace room {

using namespace engine;

// The result may be empty, which prop() checks before it reads the picture's size.
inline Ref<Picture> picture(const std::string& name) {
  return resources::find<Picture>("art/" + name);
}

inline Sprite& sprite(const Ref<SceneObject>& o, const std::string& name, SortingLayer layer) {
  Sprite& s = o->add<Sprite>();
  s.picture = picture(name);
  s.sortingLayer = layer;
  return s;
}

inline Sprite& decal(const std::string& name, Vec2 at, float angle = 0, int order = 0) {
  Ref<SceneObject> o = createObject(name);
  o->position(at);
  o->angle(angle);
  Sprite& s = sprite(o, name, SortingLayer::Environment);
  s.order = order;
  return s;
}

// The shadow is a child of the figure and marked as a FigurePart, so it belongs to the figure like
// its limbs do. `size` is in units of the parent, which a scaled parent enlarges too.
inline Ref<SceneObject> shadowOf(const Ref<SceneObject>& parent, Vec2 size) {
  Ref<SceneObject> o = createObject("shadow", parent);
  Sprite& s = sprite(o, "fx_shadow", SortingLayer::Mob);
  s.size = size;
  o->add<FigurePart>().kind = FigurePart::Kind::Shadow;
  return o;
}

// An object on the ground.
inline Ref<SceneObject> prop(const std::string& name, Vec2 at, float darkest = 0.5f) {
  Ref<SceneObject> o = createObject(name);
  o->position(at);
  Figure& f = o->add<Figure>();
  f.darkest = darkest;
  // Props stand still, unlike the people and beasts below, which keep the default.
  f.lively = false;
  Sprite& s = sprite(o, name, SortingLayer::Mob);
  // The shadow is as wide as the picture and 0.31 times that width in height; without a picture
  // there is no width to take.
  if (s.picture) shadowOf(o, {s.picture->size.x, s.picture->size.x * 0.31f});
  return o;
}

// What a person wears and holds, as names of pictures. It is filled by position, so the order of
// the members matters to the callers in make(), and members left out at the end keep the defaults
// given here.
struct Look {
  std::string head, body, weapon, shield;
  Colour skin = rgb(0xE3A983), boots = rgb(0x5A4030);
  float scale = 1, behind = 31.5f;
};

// Adds one sprite to a figure as a child. The kind tells the Figure how to place it, so no
// position is set here.
inline Ref<SceneObject> part(const Ref<SceneObject>& figure, FigurePart::Kind kind,
                             const std::string& name, Colour colour = {}) {
  Ref<SceneObject> o = createObject(name, figure);
  sprite(o, name, SortingLayer::Mob).colour = colour;
  o->add<FigurePart>().kind = kind;
  return o;
}

// Assembles a figure from parts. An empty shield gives a bare off hand instead, and an empty
// weapon gives no weapon part at all. Position, angle and scale are set on the parent, so they
// carry all parts along.
inline Ref<SceneObject> person(const Look& look, Vec2 at, float facing) {
  using Kind = FigurePart::Kind;
  Ref<SceneObject> o = createObject(look.head);
  o->add<Figure>();
  shadowOf(o, {0.72f, 0.29f});
  part(o, Kind::LeftFoot, "fx_foot", look.boots);
  part(o, Kind::RightFoot, "fx_foot", look.boots);
  part(o, Kind::Body, look.body);
  part(o, Kind::Head, look.head);
  if (look.shield.empty())
    part(o, Kind::OffHand, "fx_hand", look.skin);
  else
    part(o, Kind::OffHand, look.shield);
  // The weapon and the hand that holds it get the same `behind`, so that they stay together.
  if (!look.weapon.empty())
    part(o, Kind::Weapon, look.weapon)->get<FigurePart>()->behind = look.behind;
  part(o, Kind::Hand, "fx_hand", look.skin)->get<FigurePart>()->behind = look.behind;
  o->position(at);
  o->angle(facing);
  o->localScale(look.scale);
  return o;
}

// A beast is a single picture. `above` chooses the part kind for one that is seen from above, such
// as the spider.
inline Ref<SceneObject> beast(const std::string& name, Vec2 at, float facing, bool above = false) {
  Ref<SceneObject> o = createObject(name);
  o->add<Figure>();
  shadowOf(o, {0.6f, 0.22f});
  part(o, above ? FigurePart::Kind::Above : FigurePart::Kind::Whole, name);
  o->position(at);
  o->angle(facing);
  return o;
}

inline Light& light(const Ref<SceneObject>& o, float radius, float intensity,
                    Colour colour = {0, 0, 0, 0}) {
  Light& l = o->add<Light>();
  l.radius = radius;
  l.intensity = intensity;
  l.colour = colour;
  return l;
}

// This light has radius 0 and contributes the halo; the light that reaches into the room is a
// separate one, which torch() and brazier() add themselves.
inline void flame(const Ref<SceneObject>& o, Vec2 at, float height, float halo) {
  Ref<SceneObject> fire = createObject("flame", o);
  fire->localPosition(at);
  fire->add<Flame>().height = height;
  Light& shine = light(fire, 0, 1);
  shine.flicker = 0.08f;
  shine.halo = halo;
}

// A torch on a wall. `at` is the lower edge of the wall's face.
inline void torch(Vec2 at) {
  Ref<SceneObject> o = createObject("torch");
  // A little below the wall's edge, so that the light stands on the floor in front of the wall and
  // not inside it, where the wall would cast its shadow. The flame ends up 0.51 - 0.12 = 0.39
  // above the edge.
  o->position(at + Vec2{0, -0.12f});
  light(o, 4.6f, 1).flicker = 0.08f;
  Ref<SceneObject> bracket = createObject("bracket", o);
  bracket->localPosition(Vec2{0, 0.33f});
  sprite(bracket, "fx_torch", SortingLayer::Environment).order = 5;
  flame(o, {0, 0.51f}, 0.49f, 1.15f);
}

inline void brazier(Vec2 at) {
  Ref<SceneObject> o = prop("brasero", at, 0.95f);
  Ref<SceneObject> glow = createObject("glow", o);
  // The light lies in front of the brazier's base, apart from the flame, which burns above it.
  glow->localPosition(Vec2{0, -0.6f});
  light(glow, 3.6f, 0.8f).flicker = 0.08f;
  flame(o, {0, 0.28f}, 0.44f, 0.9f);
}

// The objects that a caller may want to reach again. `map` is the object with the floor; the walls
// are on an object of their own.
struct Room {
  Ref<SceneObject> map, camera, hero;
};

// Creates a map from rows, top row first: '#' wall, '.' floor, '~' water. The first cell is (0, 0).
inline Ref<SceneObject> map(const std::vector<std::string>& rows,
                            const std::string& land = "catacombs") {
  Ref<Land> stone = makeAsset<Land>();
  stone->sheets = land;
  stone->ambient = rgb(0x2B3351);
  stone->fire = rgb(0xFF9A44);
  // Makes the land's ambient and fire colours the ones in use.
  lighting::land(*stone);
  auto tile = [&](Tile::Kind kind) {
    Ref<Tile> t = makeAsset<Tile>();
    t->kind = kind;
    t->land = stone;
    return t;
  };
  Ref<Tile> floor = tile(Tile::Kind::Floor), wall = tile(Tile::Kind::Wall),
            water = tile(Tile::Kind::Water);
  // Walls get a tilemap of their own, because the shadow shapes are made from all its filled
  // cells. Water shares the map with the floor and therefore casts no shadow.
  Ref<SceneObject> ground = createObject("floor"), walls = createObject("walls");
  Tilemap& floors = ground->add<Tilemap>();
  Tilemap& solid = walls->add<Tilemap>();
  for (int y = 0; y < int(rows.size()); ++y)
    for (int x = 0; x < int(rows[std::size_t(y)].size()); ++x) {
      // Row y goes to cell -y, since rows run downwards and the world's y upwards: the third row
      // has y = -2. A character other than '#' and '~' becomes floor.
      char c = rows[std::size_t(y)][std::size_t(x)];
      (c == '#' ? solid : floors).set({x, -y}, c == '#' ? wall : c == '~' ? water : floor);
    }
  // Must follow the loop, as the outlines are taken from the cells that are filled by now.
  walls->add<ShadowCaster>().shapes(outlines(solid.filled()));
  return ground;
}

inline Room make() {
  Room r;
  r.map = map({"################", "######.##..#####", "###..........###", "#..............#",
               "#..#........#..#", "#.~~~..........#", "#.~~~..........#", "######..########",
               "######..########"});
  // The positions below are relative to the map's upper left corner, with y down.
  auto at = [](float x, float y) { return Vec2{x - 0.5f, 0.5f - y}; };
  r.camera = createObject("camera");
  r.camera->position(at(0.42f + 1280 / 180.f, 0.14f + 4));
  r.camera->add<CameraView>();
  r.camera->add<CameraEffects>();
  createObject("dust")->add<Dust>();

  // Only the first entry names the type; the braces after it are converted to the same tuple. Its
  // 0.f makes the angle a float for all of them.
  for (auto [name, x, y, angle] : {std::tuple("decal_crack_1", 3.3f, 3.8f, 0.f),
                                   {"decal_crack_2", 9.4f, 5.2f, 0.f},
                                   {"decal_crack_3", 12.6f, 3.4f, 0.f},
                                   {"decal_crack_4", 7.4f, 6.3f, 0.f},
                                   {"decal_rubble_1", 1.35f, 3.35f, 0.f},
                                   {"decal_rubble_2", 13.6f, 4.7f, 0.f},
                                   {"decal_rubble_3", 5.5f, 6.5f, 0.f},
                                   {"decal_rubble_1", 4.4f, 4.55f, 0.f},
                                   {"decal_blood_1", 8.75f, 4.95f, 0.f},
                                   {"decal_blood_2", 10.3f, 5.6f, 0.f},
                                   {"decal_ribs", 5.05f, 2.95f, -20.f},
                                   {"decal_bone", 5.45f, 3.15f, -60.f},
                                   {"decal_skull", 1.5f, 4.45f, -20.f},
                                   {"decal_bones", 11.9f, 6.35f, 0.f},
                                   {"decal_niche", 3.4f, 2.f, 0.f},
                                   {"decal_niche", 5.55f, 2.f, 0.f},
                                   {"decal_niche", 7.45f, 2.f, 0.f},
                                   {"decal_stairs", 10.f, 2.08f, 0.f}})
    decal(name, at(x, y), angle);
  // These heights are lower edges of walls: 2 is the edge below the second row and 3 the edge
  // below the third.
  for (Vec2 p : {at(4.5f, 2), at(8.1f, 2), at(13.5f, 3)}) torch(p);
  for (float x : {3.5f, 12.5f}) brazier(at(x, 4.26f));
  Ref<SceneObject> stairs = createObject("stairs");
  // In the opening of the wall, between the two floor cells of the second row, where the stairs
  // decal lies.
  stairs->position(at(10, 1.45f));
  Light& glow = light(stairs, 2.8f, 1, rgb(0x38C9D8));
  glow.halo = 0.9f;
  for (auto [name, x, y, darkest] : {std::tuple("chest", 6.5f, 1.86f, 0.95f),
                                     {"barrel", 12.3f, 2.5f, 0.5f},
                                     {"wooden-crate", 12.78f, 2.4f, 0.5f},
                                     {"amphora", 12.66f, 2.8f, 0.5f},
                                     {"coffin", 3.5f, 2.62f, 0.5f},
                                     {"tombstone", 14.35f, 4.f, 0.5f},
                                     {"painted-pottery", 5.5f, 5.55f, 0.5f}})
    prop(name, at(x, y), darkest);

  // The light and the ring are added to the hero's own object, so they move with him.
  r.hero = person(
      {"warrior", "lamellar", "broadsword", "round-shield", rgb(0xE3A983), rgb(0x5A4030), 1.1f},
      at(7.05f, 4.55f), -24);
  light(r.hero, 6.5f, 0.62f, rgb(0xF2D9D4));
  Ring& ring = r.hero->add<Ring>();
  ring.colour = rgb(0xD2483E);
  Ref<SceneObject> archer =
      person({"archer", "ninja-armor", "high-shot", "", rgb(0xE3A983), rgb(0x5A4030), 1, 7},
             at(5.75f, 5.15f), 7);
  archer->add<Ring>().colour = rgb(0x4FAE57);
  Ref<SceneObject> captain =
      person({"captain", "cape-armor", "battle-axe", "", rgb(0xE9DFC4), rgb(0x5A4030), 1.28f},
             at(8.5f, 4.3f), -169);
  captain->get<Figure>()->flash = rgb(0xFF4632, 0.26f);
  Ring& target = captain->add<Ring>();
  target.radius = 0.54f;
  target.colour = rgb(0xFFD27A);
  target.dash = 0.21f;
  target.gap = 0.16f;
  // Names only the skin; boots, scale and `behind` keep the defaults of Look.
  person({"skeleton", "ribcage", "gladius", "", rgb(0xE9DFC4)}, at(10.3f, 5.15f), 160);
  person({"guard", "ribcage", "high-shot", "", rgb(0xE9DFC4), rgb(0x5A4030), 1, 7},
         at(11.75f, 3.25f), -158);
  light(beast("ghost", at(11.55f, 4.95f), 180), 1.9f, 0.4f, rgb(0x7FC8FF)).halo = 0.7f;
  beast("spider-alt", at(7.9f, 6.35f), 115, true);
  beast("scenery_rat", at(5.95f, 3.5f), -11);
  beast("scenery_rat", at(10.4f, 6.35f), 180);

  Ref<SceneObject> slash = createObject("slash");
  slash->position(at(7.1f, 4.25f));
  Slash& blade = slash->add<Slash>();
  // Long enough for the slash to be still under way when the picture test takes its screenshot
  // after 0.6 seconds.
  blade.seconds = 1.5f;
  Ref<SceneObject> sword = createObject("sword");
  sword->position(at(4.75f, 4.9f));
  // The picture is a child, so it can be raised by 0.1 while the beam and the light stay at the
  // sword's place.
  Ref<SceneObject> glyph = createObject("glyph", sword);
  glyph->localPosition(Vec2{0, 0.1f});
  Sprite& precious = sprite(glyph, "worn_winSword", SortingLayer::Mob);
  precious.outline = rgb(0x00E5FF);
  sword->add<Beam>().colour = rgb(0x00E5FF);
  light(sword, 1.6f, 0.75f, rgb(0x35E6FF)).shadows = false;
  return r;
}

}  // namespace room

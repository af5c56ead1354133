// QuarrydeepMap: its tiles and shadows in the scene.
#include "engine/core/unbuilt.h"
#include "game/maps/map_model.h"

using engine::Ref;
using engine::SceneObject;
using engine::Tilemap;

// The parameters have no names because the body reads none of them; the same goes for the two
// methods below that take arguments.
void QuarrydeepMap::RedrawMap(const Ref<Tilemap>&, const Tilemaps&, const LegacyTile&) {
  UNBUILT();
}
void QuarrydeepMap::GenerateShadowPolygons(const Ref<Tilemap>&, const Ref<SceneObject>&,
                                           engine::Colour) {
  UNBUILT();
}
void QuarrydeepMap::GenerateShadows(const Ref<SceneObject>&, const Ref<SceneObject>&) { UNBUILT(); }
void QuarrydeepMap::RemoveShadows() { UNBUILT(); }

/*
 * Connects the tracks of clips to what they change. find, field and picture search for the target
 * by names and return a Property that remembers its owner, its kind and, for fields, the address.
 * get and set then work through these without searching again. If the search fails, the Property
 * returned is empty.
 */
#include "engine/animation/property.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

namespace engine {

namespace {

// Returns a described field of this kind, or null.
void* fieldOf(Component& component, std::string_view name, ValueType::Kind kind) {
  const Field* f = component.type().field(name);
  // The kind must match, because callers cast the untyped address to the type they asked for.
  return f && f->type->kind == kind ? f->at(dynamic_cast<void*>(&component)) : nullptr;
}

// Searches level by level, so a child is preferred to a grandchild of the same name. The root
// itself is not considered.
SceneObject* nearest(SceneObject& root, std::string_view name) {
  std::vector<SceneObject*> level{&root};
  while (!level.empty()) {
    std::vector<SceneObject*> next;
    for (SceneObject* o : level)
      for (SceneObject* child : o->children()) {
        if (child->name == name) return child;
        next.push_back(child);
      }
    level.swap(next);
  }
  return nullptr;
}

SceneObject* objectAt(SceneObject& root, std::string_view path) {
  if (path.empty()) return &root;
  if (SceneObject* exact = root.child(path).get()) return exact;
  // If the exact path fails, only its last part counts: "body/arm/hand" finds the nearest "hand".
  // Without a slash, rfind gives npos, and adding 1 wraps it to 0, which keeps the whole name.
  return nearest(root, path.substr(path.rfind('/') + 1));
}

// Goes depth first: an object's own components, then everything below its first child before the
// second child is looked at.
template <class Fits>
Component* first(const SceneObject& object, const Fits& fits) {
  for (Component* c : object.components())
    if (fits(*c)) return c;
  for (const SceneObject* child : object.children())
    if (Component* below = first(*child, fits)) return below;
  return nullptr;
}

// Looks for the class itself first, which is faster: every creature does this when it appears.
Component* componentNamed(const SceneObject& object, std::string_view className) {
  // For an unknown class this is null, which equals no component's type, so the first search finds
  // nothing. The second also accepts components of derived classes.
  const Type* type = Type::find(className);
  Component* found = first(object, [type](const Component& c) { return &c.type() == type; });
  if (found) return found;
  return first(object, [&](const Component& c) { return c.type().derivesFrom(className); });
}

}  // namespace

Colour* colourOf(Component& component) {
  return static_cast<Colour*>(fieldOf(component, "colour", ValueType::Kind::Colour));
}

float* alphaOf(Component& component) {
  // A separate "alpha" field takes precedence over the alpha of the colour.
  if (void* alpha = fieldOf(component, "alpha", ValueType::Kind::Float))
    return static_cast<float*>(alpha);
  Colour* colour = colourOf(component);
  return colour ? &colour->a : nullptr;
}

// Finds "Class.field" in a component of the object or below it.
Property Property::field(SceneObject& object, std::string_view name) {
  // Splits at the last point, so the class name may itself contain points.
  std::size_t point = name.rfind('.');
  if (point == name.npos) return {};
  Component* component = componentNamed(object, name.substr(0, point));
  const Field* f = component ? component->type().field(name.substr(point + 1)) : nullptr;
  if (!f) return {};
  void* at = f->at(dynamic_cast<void*>(component));
  // The kind recorded here decides how get and set cast the address. Fields of other kinds cannot
  // be animated and give an empty Property.
  switch (f->type->kind) {
    case ValueType::Kind::Float:
      return {*component, Kind::Float, at};
    case ValueType::Kind::Double:
      return {*component, Kind::Double, at};
    case ValueType::Kind::Int:
      return {*component, Kind::Int, at};
    case ValueType::Kind::Bool:
      return {*component, Kind::Bool, at};
    default:
      return {};
  }
}

Property Property::find(SceneObject& root, const ClipTrack& track) {
  using What = ClipTrack::What;
  SceneObject* object = objectAt(root, track.path);
  if (!object) return {};
  if (!track.field.empty()) return field(*object, track.field);
  switch (track.what) {
    case What::X:
      return {*object, Kind::X};
    case What::Y:
      return {*object, Kind::Y};
    case What::Angle:
      return {*object, Kind::Angle};
    case What::ScaleX:
      return {*object, Kind::ScaleX};
    case What::ScaleY:
      return {*object, Kind::ScaleY};
    case What::Active:
      return {*object, Kind::Active};
    case What::Alpha:
      // Takes the first component that has an alpha; components without one are passed over.
      for (Component* c : object->components())
        if (float* alpha = alphaOf(*c)) return {*c, Kind::Float, alpha};
      return {};
    case What::Red:
    case What::Green:
    case What::Blue:
      for (Component* c : object->components())
        if (Colour* colour = colourOf(*c))
          return {*c, Kind::Float,
                  track.what == What::Red     ? &colour->r
                  : track.what == What::Green ? &colour->g
                                              : &colour->b};
      return {};
    case What::UiX:
    case What::UiY:
    case What::UiWidth:
    case What::UiHeight: {
      RectTransform* rect = object->get<RectTransform>().get();
      if (!rect) return {};
      // The order must match the enumerators from UiX to UiHeight: UiWidth is 2 after UiX and
      // selects size.x.
      float* values[] = {&rect->anchored.x, &rect->anchored.y, &rect->size.x, &rect->size.y};
      return {*rect, Kind::Float, values[int(track.what) - int(What::UiX)]};
    }
  }
  return {};
}

Property Property::picture(SceneObject& root, std::string_view path) {
  SceneObject* object = objectAt(root, path);
  if (!object) return {};
  for (Component* c : object->components())
    if (void* at = fieldOf(*c, "picture", ValueType::Kind::Reference))
      return {*c, Kind::Picture, at};
  return {};
}

bool Property::isDiscrete() const {
  // For these kinds, set cannot keep fractions: Int is rounded, and the other two switch at 0.5.
  return kind_ == Kind::Active || kind_ == Kind::Bool || kind_ == Kind::Int;
}

float Property::get() const {
  // The owner is a SceneObject only for the kinds from X to Active. For the others it is a
  // component, so the cast is made only in the cases that need it.
  auto object = [this] { return static_cast<const SceneObject*>(owner_.get()); };
  switch (kind_) {
    case Kind::X:
      return object()->localPosition().x;
    case Kind::Y:
      return object()->localPosition().y;
    case Kind::Angle:
      return object()->localAngle();
    case Kind::ScaleX:
      return object()->localScale().x;
    case Kind::ScaleY:
      return object()->localScale().y;
    case Kind::Active:
      return object()->isActive();
    case Kind::Float:
      return *static_cast<float*>(value_);
    case Kind::Double:
      return float(*static_cast<double*>(value_));
    case Kind::Int:
      return float(*static_cast<int*>(value_));
    case Kind::Bool:
      return *static_cast<bool*>(value_);
    case Kind::Picture:
      break;
  }
  return 0;
}

void Property::set(float value) const {
  // Deals with the kinds owned by a component and returns. Only kinds owned by a SceneObject get
  // past it, which the cast below depends on.
  switch (kind_) {
    case Kind::Float:
      *static_cast<float*>(value_) = value;
      return;
    case Kind::Double:
      *static_cast<double*>(value_) = value;
      return;
    case Kind::Int:
      *static_cast<int*>(value_) = toIntNearest(value);
      return;
    case Kind::Bool:
      *static_cast<bool*>(value_) = value >= 0.5f;
      return;
    case Kind::Picture:
      return;
    default:
      break;
  }
  auto& object = *static_cast<SceneObject*>(owner_.get());
  // Position and scale are set as a whole, so the current ones are read first to keep the other
  // coordinates.
  Vec3 place = object.localPosition();
  Vec2 scale = object.localScale();
  switch (kind_) {
    case Kind::X:
      return object.localPosition({value, place.y, place.z});
    case Kind::Y:
      return object.localPosition({place.x, value, place.z});
    case Kind::Angle:
      return object.localAngle(value);
    case Kind::ScaleX:
      return object.localScale({value, scale.y});
    case Kind::ScaleY:
      return object.localScale({scale.x, value});
    case Kind::Active:
      // setActive is called only on a change, not each time the same value is written. 0.5 already
      // counts as on.
      if (bool on = value >= 0.5f; on != object.isActive()) object.setActive(on);
      return;
    default:
      return;
  }
}

}  // namespace engine

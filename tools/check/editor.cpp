/*
 * Loads the map editor's scene, lets it run for a few frames and then inspects the live objects.
 * The type descriptions of the engine are used to walk through the fields of the editor's main
 * components and to find references and lists that are still empty. A second pass looks for
 * buttons without an action, and excuses those that something else can bind.
 */
#include "editor.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/assets/content.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"

using engine::Ref;
using engine::SceneObject;

namespace {

constexpr const char* editorScene = "EDITOR_Scene_New";

// Windows and handles that do not exist yet
constexpr std::array missing = {
    "window_creatureSpawnPools", "_windowMapProperties", "ConnectionsLineRenderer",
    "SelectionGizmoRenderer",    "SelectorPrefab",       "SelectionZoneMaterial",
    "RotationAxisPrefab",        "ScaleAxisPrefab"};

void report(const SceneObject& object, const std::string& what) {
  engine::resources::report(
      {std::string("content/scenes/") + editorScene + ".json", 1, object.name, what});
}

bool isEmpty(const engine::Field& field, engine::Component& component) {
  // A cast to void* gives the start of the complete object, whatever base the reference has. That
  // fits the type found through typeid, which is also that of the complete object.
  void* const value = field.at(dynamic_cast<void*>(&component));
  if (field.type->kind == engine::ValueType::Kind::Reference)
    return !*static_cast<const Ref<engine::Object>*>(value);
  // Kinds other than references and lists never count as empty, so a number of 0 is not reported.
  return field.type->kind == engine::ValueType::Kind::List && field.type->size(value) == 0;
}

void checkFields(engine::Component& component) {
  const engine::Type& type = *engine::Type::find(typeid(component));
  for (const engine::Field* field : type.allFields())
    if (isEmpty(*field, component) && !engine::content::unread.contains(field) &&
        std::ranges::find(missing, field->name) == missing.end())
      report(component.object(),
             std::string(type.name) + "." + std::string(field->name) + " names nothing");
}

bool isBelow(const SceneObject& object, std::string_view name) {
  // Begins with the parent, so an object that bears the name itself is not below it.
  for (auto above = object.parent(); above; above = above->parent())
    if (above->name == name) return true;
  return false;
}

// Returns the buttons that a component's field refers to: code binds these when they are needed.
std::set<const engine::Object*> namedButtons() {
  // Holds the targets of plain reference fields, whatever their type. checkButtons only asks
  // whether its buttons are among them.
  std::set<const engine::Object*> named;
  for (engine::Component* component :
       engine::componentsOf(typeid(engine::Component), SceneObject::Inactive::Include))
    if (const engine::Type* type = engine::Type::find(typeid(*component)))
      for (const engine::Field* field : type->allFields())
        if (field->type->kind == engine::ValueType::Kind::Reference)
          if (const auto& target = *static_cast<const Ref<engine::Object>*>(
                  field->at(dynamic_cast<void*>(component))))
            named.insert(&*target);
  return named;
}

void checkButtons() {
  const auto named = namedButtons();
  for (const auto& button : engine::findAll<engine::Button>(SceneObject::Inactive::Include)) {
    const bool isOfList = isBelow(button->object(), "listTemplate");
    if (button->onClick.empty() && !isOfList && !named.contains(&*button))
      report(button->object(), "is a button that does nothing");
  }
}

}  // namespace

void checkEditor() {
  engine::scenes::load(editorScene);
  // The fields are read after three frames, so those that the components fill by then are not
  // reported.
  for (int i = 0; i < 3; ++i) engine::Game::current()->frame();
  for (const char* name : {"InEditor_System", "InEditor_Manager", "InEditor_Console",
                           "InEditor_StatusLine", "InEditor_UI_ScenarioWindow",
                           "InEditor_ScenarioEventsTree", "InEditor_ScenarioEventDetails",
                           "InEditor_ScenarioConditionsList", "InEditor_ActionFlowPanel"}) {
    // The names must be those of registered types, because the result of find is used at once.
    // Inactive parts count too, as a closed window is still part of the scene.
    const auto parts =
        engine::componentsOf(*engine::Type::find(name)->info, SceneObject::Inactive::Include);
    if (parts.empty())
      engine::resources::report({"content/scenes", 1, editorScene, std::string("lacks ") + name});
    for (engine::Component* part : parts) checkFields(*part);
  }
  checkButtons();
}

#include "editor.h"

#include <algorithm>
#include <array>

#include "engine/assets/resources.h"
#include "engine/core/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/spawn_panel.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_row.h"
#include "game/editor/loot/loot_table.h"

using engine::Ref;
using engine::SceneObject;

namespace {

constexpr const char* editorScene = "EDITOR_Scene_New";

// Windows and handles that are still to be built
constexpr std::array missing = {
    "Window_Scenario", "_windowMapProperties",  "ConnectionsLineRenderer", "SelectionGizmoRenderer",
    "SelectorPrefab",  "SelectionZoneMaterial", "RotationAxisPrefab",      "ScaleAxisPrefab"};

void report(const SceneObject& object, const std::string& what) {
  engine::resources::report(
      {std::string("content/scenes/") + editorScene + ".json", 1, object.name, what});
}

bool isEmpty(const engine::Field& field, engine::Component& component) {
  void* const value = field.at(dynamic_cast<void*>(&component));
  if (field.type->kind == engine::ValueType::Kind::Reference)
    return !*static_cast<const Ref<engine::Object>*>(value);
  return field.type->kind == engine::ValueType::Kind::List && field.type->size(value) == 0;
}

void checkFields(engine::Component& component) {
  const engine::Type& type = *engine::Type::find(typeid(component));
  for (const engine::Field* field : type.allFields())
    if (isEmpty(*field, component) && std::ranges::find(missing, field->name) == missing.end())
      report(component.object(),
             std::string(type.name) + "." + std::string(field->name) + " names nothing");
}

// Lists, questions, rows and the editor of actions bind their buttons when they open.
bool isBoundLater(const engine::Button& button) {
  for (Ref<SceneObject> o = &button.object(); o; o = o->parent())
    if (o->name == "listTemplate" || o->get<InEditor_UI_ConfirmPopup>() ||
        o->get<InEditor_UI_DynamicFormRowBase>() || o->get<InEditor_UI_ContainerLootPanel>() ||
        o->get<InEditor_UI_ScenarioActionWindow>() || o->get<InEditor_UI_SpawnCreaturesPanel>())
      return true;
  return false;
}

void checkButtons() {
  for (const auto& button : engine::findAll<engine::Button>(SceneObject::Inactive::Include))
    if (button->onClick.empty() && !isBoundLater(*button))
      report(button->object(), "is a button that does nothing");
}

}  // namespace

void checkEditor() {
  engine::scenes::load(editorScene);
  for (int i = 0; i < 3; ++i) engine::Game::current()->frame();
  for (const char* name : {"InEditor_System", "InEditor_Manager", "InEditor_Console",
                           "InEditor_StatusLine", "InEditor_HideButtons_TopPanel"}) {
    const auto parts =
        engine::componentsOf(*engine::Type::find(name)->info, SceneObject::Inactive::Include);
    if (parts.empty())
      engine::resources::report({"content/scenes", 1, editorScene, std::string("lacks ") + name});
    for (engine::Component* part : parts) checkFields(*part);
  }
  checkButtons();
}

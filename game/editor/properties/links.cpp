#include "game/editor/properties/links.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/scene/children.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/doors.h"
#include "game/dungeon/usables/teleports.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/object_window.h"
#include "game/editor/view/editor_camera.h"
#include "game/items/item.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/placed/object_id.h"

COMPONENT(InEditor_UI_Object, img_preview, lbl_title, btn_select, img_isSelected, tempObject,
          tempItem, manager, Btn_OnClick, Btn_FocusCamera)
COMPONENT(InEditor_UI_ObjectsList, objectPrefab, objOriginal)

using engine::Ref;
using Entry = InEditor_UI_Object;
using List = InEditor_UI_ObjectsList;

// --- Entries ---

void Entry::Initialize(const Thing& target, const Ref<List>& list, bool isSelected) {
  tempObject = target;
  manager = list;
  show(InEditor_ScenarioObjectCatalog::TryGetSpriteFromTemplate(target),
       withPlace(readableName(target), *target), isSelected);
}

void Entry::Initialize(const Ref<SO_Item>& item, const Ref<List>& list, bool isSelected) {
  tempItem = item;
  manager = list;
  object().child("find")->setActive(false);  // keys are not on the map
  show(item->Icon, InEditor_EditorItemCatalog::GetDisplayName(item), isSelected);
}

void Entry::show(const Ref<engine::Picture>& picture, const std::string& title, bool isSelected) {
  img_preview->picture = picture;
  lbl_title->text(title);
  img_isSelected->setEnabled(isSelected);
}

void Entry::Btn_OnClick() {
  if (tempObject)
    manager->ObjectSelected(tempObject);
  else if (tempItem)
    manager->ObjectSelected(tempItem);
}

void Entry::Btn_FocusCamera() {
  const auto camera = InEditor_CameraController::Instance;
  if (camera && tempObject)
    camera->SetViewInstant(tempObject->position(), engine::CameraView::main()->size);
}

// --- List ---

Ref<Entry> List::addEntry() { return engine::spawn(objectPrefab, contentRoot)->get<Entry>(); }

void List::ShowObjectsList(const Thing& original) {
  Show();
  objOriginal = original;
  engine::destroyChildren(*contentRoot);
  if (const auto own = original->get<UO_ManualTeleport>()) {
    for (const auto& teleport : engine::findAll<UO_ManualTeleport>())
      if (&teleport->object() != original)
        addEntry()->Initialize(Thing(&teleport->object()), this, teleport == own->targetTeleport);
  } else if (const auto door = original->get<UO_Door>()) {
    const auto editor = InEditor_Manager::Instance;
    const auto key = editor->GetKeyItem(door->keyID);
    for (const auto& item : editor->ItemsKey) addEntry()->Initialize(item, this, item == key);
  } else if (const auto container = original->get<Container>()) {
    for (const auto& person : engine::findAll<NPC>())
      addEntry()->Initialize(Thing(&person->object()), this, person == container->Master);
  }
  UpdateLinesColor();
}

// Links are saved by id, so both ends need one. Undo would not know of ids added while saving.
static void ensureId(const Entry::Thing& thing) {
  const auto known = thing->get<UniqueObjOnScene>();
  if (!known || known->uniqueID().empty())
    UniqueObjOnScene::EnsureOnRootWithPersistedId(thing, engine::newLongGuid());
}

void List::ObjectSelected(const Thing& target) {
  const auto own = objOriginal ? objOriginal->get<UO_ManualTeleport>() : nullptr;
  const auto other = target ? target->get<UO_ManualTeleport>() : nullptr;
  if (own && other) {
    own->targetTeleport = other;
    other->targetTeleport = own;
    ensureId(target);
  }
  const auto container = objOriginal ? objOriginal->get<Container>() : nullptr;
  if (const auto person = target ? target->get<NPC>() : nullptr; container && person)
    container->Master = container->Master == person ? Ref<NPC>() : person;
  finish();
}

void List::ObjectSelected(const Ref<SO_Item>& key) {
  if (const auto door = objOriginal ? objOriginal->get<UO_Door>() : nullptr)
    door->keyID = key->Name;
  finish();
}

void List::finish() {
  if (objOriginal) ensureId(objOriginal);
  if (const auto window = InEditor_System::Instance->Window_ObjectPreferences) {
    window->Changed();
    window->ShowProperties(objOriginal);
  }
  Btn_Close();
}

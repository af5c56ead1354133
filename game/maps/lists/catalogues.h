#pragma once

#include <string>
#include <vector>

#include "engine/core/types/enums.h"
#include "engine/core/types/values.h"
#include "game/items/forward.h"

class InEditor_Manager;

ENUM(QD_EditorItemCategory, Helmets = 0, Armors = 1, Weapons = 2, SecondHand = 3, Rings = 4,
     Consumables = 5, Artifacts = 6, Passives = 7, Keys = 8, Other = 9, All = 10)
ENUM(QD_ScenarioCreatureCategory, Catacombs = 0, Crypt = 1, Prison = 2, Garden = 3, Tomb = 4,
     Borderlands = 5, Grotto = 6, UndeadTomb = 7, BeastLair = 8, Special = 9, NPCs = 10,
     Champions = 11, All = 12)
ENUM(QD_ScenarioObjectCategory, System = 0, Containers = 1, Environment = 2, Traps = 3,
     Interactive = 4, Lighting = 5, Special = 6, Other = 7, Decorations = 8, All = 9)

// Returns the name of a thing for players, or an empty text. Some names in palettes are followed by
// a colon and an explanation.
std::string titleOf(const engine::Ref<engine::SceneObject>& model);
// Returns the template of a placed thing, or the thing itself if it is unknown.
engine::Ref<engine::SceneObject> templateOf(const engine::Ref<engine::SceneObject>& thing);
// Returns the name for the editor: the one given by the map's author, or the title. Files and ids
// use the names of templates instead.
std::string readableName(const engine::Ref<engine::SceneObject>& thing);
// The same for a template's path, which may be unknown.
std::string readableNameAt(const std::string& storedPath);
// Returns a text like "Barrel [12:30]", to distinguish things with the same name.
std::string withPlace(const std::string& name, const engine::SceneObject& thing);

// Added to the name of a duplicate.
inline constexpr std::string_view copyMark = " (Copy)";

// Categories in the editor's lists.
struct QD_EditorItemCategoryUi {
  static std::string GetLabel(QD_EditorItemCategory category);
  static std::vector<std::string> GetDropdownLabels();
};
struct QD_ScenarioCreatureCategoryUi {
  static std::string GetLabel(QD_ScenarioCreatureCategory category);
  static std::vector<std::string> GetDropdownLabels();
};
struct QD_ScenarioObjectCategoryUi {
  static std::string GetLabel(QD_ScenarioObjectCategory category);
  static std::vector<std::string> GetDropdownLabels();
};

// Items that authors can choose from.
struct InEditor_EditorItemCatalog {
  using Items = std::vector<engine::Ref<SO_Item>>;

  static Items GetItems(const engine::Ref<InEditor_Manager>& editor,
                        QD_EditorItemCategory category);
  static std::string GetDisplayName(const engine::Ref<SO_Item>& item);
  // Also works without the editor. Returns empty if the name is unknown.
  static engine::Ref<SO_Item> TryGetItemByName(const std::string& itemName);
};

// Creatures. Scenarios store their paths, which may be from other versions of the game.
struct InEditor_ScenarioCreatureCatalog {
  using Template = engine::Ref<engine::SceneObject>;
  using Templates = std::vector<Template>;

  static Templates GetTemplates(const engine::Ref<InEditor_Manager>& editor,
                                QD_ScenarioCreatureCategory category);
  static bool MatchesCategory(QD_ScenarioCreatureCategory category, const Template& model);
  static std::string GetDisplayName(const Template& model);
  static std::string GetResourcesPath(const Template& model);
  static std::string NormalizeStoredPrefabPath(const std::string& path);
  static Template TryGetTemplateByStoredPath(const engine::Ref<InEditor_Manager>& editor,
                                             const std::string& storedPath);
};

// All other things that can be placed.
struct InEditor_ScenarioObjectCatalog {
  using Template = engine::Ref<engine::SceneObject>;
  using Templates = std::vector<Template>;

  static Templates GetTemplates(const engine::Ref<InEditor_Manager>& editor,
                                QD_ScenarioObjectCategory category);
  static std::string GetDisplayName(const Template& model);
  static std::string GetResourcesPath(const Template& model);
  static engine::Ref<engine::Picture> TryGetSpriteFromTemplate(const Template& model);
  static Template TryGetTemplateByStoredPath(const engine::Ref<InEditor_Manager>& editor,
                                             const std::string& storedPath);
};

#include "game/unused/editor_checks.h"

#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/picture.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/creature.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/object_setup.h"
#include "game/foundation/lists.h"
#include "game/items/drop.h"
#include "game/maps/lists/catalogues.h"
#include "game/maps/lists/prefabs.h"
#include "game/monsters/saveable.h"

using Tools = InEditorTools_Manager;
using Templates = Tools::Templates;

class EditorLists : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  Tools::Template a = engine::createObject("a"), b = engine::createObject("b"),
                  c = engine::createObject("c"), otherA = engine::createObject("a");

  // Counts the log's lines with this text.
  static int said(const std::string& text) {
    int times = 0;
    for (const auto& line : engine::log::recent()) times += line.text.find(text) != text.npos;
    return times;
  }
};

TEST_F(EditorLists, tellWhereTheyDisagree) {
  const Templates traps{a, b, a, nullptr}, other{a, c};
  EXPECT_EQ(Tools::RunObjectsDbCheck("Tag", {a, b, nullptr, otherA}, "db",
                                     {{"Traps", &traps}, {"Other", &other}, {"Lost", nullptr}}),
            4);  // a is listed twice and in both, otherA nowhere, and c is not in the database
  for (const char* line : {"Дубликат в категории 'Traps': 'a' (индекс 2).",
                           "нескольких категориях: 'a' — Traps, Other.", "db[2] — null.",
                           "ни в одной категории: 'a' (индекс 3).",
                           "отсутствует в db: 'c' — Other.", "Список 'Lost' не назначен (null)."})
    EXPECT_EQ(said(line), 1) << line;
  EXPECT_EQ(Tools::RunObjectsDbCheck("Tag", {}, "empty", {{"Traps", &traps}}), 1);
  EXPECT_EQ(Tools::RunObjectsDbCheck("Tag", {a, c}, "db", {{"Other", &other}}), 0);
}

// Prints what is wrong with the palettes, for developers.
TEST_F(EditorLists, ofTheGameAgree) {
  const auto editor = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
  auto& tools = engine::spawn(engine::Ref(&editor->object()))->add<InEditorTools_Manager>();
  const auto markers = editor->ObjectsSystem;
  for (const auto& saving : engine::resources::all<SavingObject>()) {
    const Tools::Template model = &saving->object();
    if (!saving->active || saving->path != engine::resources::pathOf(*model) ||
        contains(markers, model) || contains(PrefabsDatabase::Instance()->GetPrefabs(), model))
      continue;
    if (model->get<ItemDrop>()) continue;
    (model->get<Creature>() ? tools.allObjectsDB_Creatures : tools.allObjectsDB).push_back(model);
  }
  tools.CheckAllObjectsDB();
  tools.CheckCreaturesObjectsDB();
  EXPECT_EQ(said("Проверка списков пройдена"), 2);
}

TEST_F(EditorLists, nameThingsAsPlayersKnowThem) {
  const auto editor = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
  using Objects = InEditor_ScenarioObjectCatalog;
  using Creatures = InEditor_ScenarioCreatureCatalog;
  for (const Templates& list :
       {Objects::GetTemplates(editor, QD_ScenarioObjectCategory::All),
        Creatures::GetTemplates(editor, QD_ScenarioCreatureCategory::All),
        PrefabsDatabase::Instance()->GetPrefabs(), editor->ItemsCoinsAndSpheres})
    for (const Tools::Template& model : list) EXPECT_NE(titleOf(model), "") << model->name;
}

TEST_F(EditorLists, tellThingsApartByTheirNames) {
  const auto editor = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
  for (const std::string& language : engine::texts::languages()) {
    engine::texts::language(language);
    std::map<std::string, std::string> named;
    for (const Templates& list :
         {InEditor_ScenarioObjectCatalog::GetTemplates(editor, QD_ScenarioObjectCategory::All),
          InEditor_ScenarioCreatureCatalog::GetTemplates(editor, QD_ScenarioCreatureCategory::All)})
      for (const auto& model : list) {
        const auto [other, isNew] = named.emplace(readableName(model), model->name);
        EXPECT_TRUE(isNew) << other->second << " and " << model->name << " are both called "
                           << other->first << " in " << language;
      }
  }
}

TEST_F(EditorLists, showEachCreatureUnderAHeading) {
  using Creatures = InEditor_ScenarioCreatureCatalog;
  using enum QD_ScenarioCreatureCategory;
  const auto editor = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
  for (const auto& model : Creatures::GetTemplates(editor, All)) {
    bool isShown = false;
    for (int i = 0; i < int(All); ++i)
      isShown |= Creatures::MatchesCategory(QD_ScenarioCreatureCategory(i), model);
    EXPECT_TRUE(isShown) << model->name;
  }
}

TEST_F(EditorLists, showEachThingByAPictureOfItsOwn) {
  using Objects = InEditor_ScenarioObjectCatalog;
  const auto editor = engine::resources::find<InEditor_Manager>("DB/MapPalettes");
  editor->ObjectsDecorations = PrefabsDatabase::Instance()->GetPrefabs();
  for (int i = 0; i < int(QD_ScenarioObjectCategory::All); ++i) {
    std::map<std::pair<std::string, float>, std::string> shown;  // names by picture and size
    for (const auto& model : Objects::GetTemplates(editor, QD_ScenarioObjectCategory(i))) {
      const auto own = model->get<InEditor_ObjCustomProps>();
      const auto picture = Objects::TryGetSpriteFromTemplate(model);
      ASSERT_TRUE(picture) << model->name;
      auto& other = shown[{engine::resources::pathOf(*picture), own ? own->customIconSize.x : 1}];
      EXPECT_EQ(other, "") << "looks like " << model->name;
      other = model->name;
    }
  }
}

TEST_F(EditorLists, tellWhatMapsWouldLose) {
  const Templates prefabs{a, otherA, b};
  const struct {
    Templates decorations;
    int found;
    const char* line;
  } cases[] = {{{a, otherA, b}, 1, "запишется prefabId = 0, а не 1"},
               {{a, otherA}, 3, "Разная длина: ObjectsDecorations = 2"},
               {{a, otherA, c}, 3, "в карту не попадёт"},
               {{a, otherA, b, c}, 3, "нет слота в PrefabsDatabase"}};
  for (const auto& [decorations, found, line] : cases) {
    EXPECT_EQ(Tools::RunDecorationsIndexAlignmentCheck(&decorations, prefabs), found) << line;
    EXPECT_GT(said(line), 0) << line;
  }
}

/*
 * Runs the developer tools in a headless game and judges them by what they leave behind: files,
 * which are read back and compared as text or pixels, and the newest message in the log. The log
 * is read directly after the call in question, since a later message would take the last place.
 * The screenshot test builds a game of its own, because it needs a known picture size.
 */
#include "engine/assets/resources.h"
#include "engine/input/devices.h"
#include "engine/render/picture.h"
#include "engine/render/textures/png.h"
#include "engine/render/tilemap.h"
#include "engine/storage/files.h"
#include "engine/ui/text/label.h"
#include "game/foundation/dev_tools/csv_manager.h"
#include "game/foundation/dev_tools/debugging.h"
#include "game/foundation/dev_tools/tilemap_bakers.h"
#include "game/sandbox/developer_page.h"
#include "tests/foundation/support.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Int2;

using DevTools = HeadlessTest;

TEST_F(DevTools, writeWeaponsAsATable) {
  // No table has been written yet, so this request must end in a message.
  CSVManager::GetData(SheetsData::DbTypes::EqWeapons);
  EXPECT_NE(engine::log::recent().back().text.find("' not found!"), std::string::npos);

  SheetsData::Items_Weapon sword, nameless;
  sword.ID = "sword";
  sword.Price_gold = 10;
  sword.Dmg_phys_min = 2;
  sword.Dmg_phys_max = 5;
  sword.DefaultEffects = {"Frost", "Fire"};
  nameless.LocID = "T;1";
  ASSERT_TRUE(CSVManager::CreateFile({&sword, &nameless}));
  // Cells holding a semicolon or a line break are quoted. Damage from 2 to 5 gives the range 2-5
  // and the average (2 + 5) / 2 = 3.5.
  EXPECT_EQ(engine::files::read("_CSV_Databases/DB_EqWeapons.csv"),
            "ID;_LocalizedTitle;Price_Gold;Price_Gems;_CalcPrice;Durability;AttackSpeed;CritChance;"
            "DmgPhys_min;DmgPhys_max;DmgPhys_type;DmgMagic;DmgFire;DmgBolt;DmgLight;DmgDark;"
            "_ResultDamage;_AverageDamage;Effects\n"
            "sword;;10;0;;0;0;0;2;5;;;;;;;2-5;3.5;\"Frost\nFire\"\n"
            ";\"T;1\";0;0;;0;0;0;0;0;;;;;;;0-0;0;\n");
  // The row without an ID adds nothing to the list, and the line break inside the quoted effects
  // does not begin a new row.
  CSVManager::GetData(SheetsData::DbTypes::EqWeapons);
  EXPECT_EQ(engine::log::recent().back().text, "Get Data: \nsword");
}

TEST_F(DevTools, bakeTilemapsIntoPictures) {
  const auto tile = [](engine::Tile::Kind kind, const std::vector<std::string>& pictures) {
    const auto made = engine::makeAsset<engine::Tile>();
    made->kind = kind;
    for (const auto& name : pictures)
      made->pictures.push_back(engine::resources::find<engine::Picture>("art/" + name));
    return made;
  };
  engine::SceneObject& object = *engine::createObject("maps");
  auto& low = object.add<engine::Tilemap>();
  low.set({3, 1}, tile(engine::Tile::Kind::Animated, {"item_mace", "item_hood", "item_club"}));
  low.set({1, 0}, tile(engine::Tile::Kind::Plain, {"item_mace"}));

  auto& strip = object.add<ContextAwareAnimatedTilemapBaker>();
  strip.tilemap = &low;
  strip.BakeAnimatedTilemap();
  Int2 size;
  const auto pixels = engine::png::read(*engine::files::read(strip.textureName + ".png"), size);
  // The used cells span x 1 to 3 and y 0 to 1, which is 3 by 2 cells of 16 pixels. Four frames
  // side by side make 192 by 32.
  ASSERT_EQ(size, (Int2{3 * 16 * 4, 2 * 16}));
  // Cuts one cell out of one frame, counted from the lower left of the used area. Picture rows run
  // from the top, hence 1 - at.y; a frame is 48 pixels wide and a pixel takes 4 bytes.
  const auto cell = [&](int frame, Int2 at) {
    std::vector<std::uint8_t> part;
    for (int y = 0; y < 16; ++y) {
      const auto row =
          pixels.begin() + ((1 - at.y) * 16 + y) * size.x * 4 + (frame * 48 + at.x * 16) * 4;
      part.insert(part.end(), row, row + 16 * 4);
    }
    return part;
  };
  // Three pictures fill four frames, so the last frame shows the first picture again. The plain
  // tile looks the same in the next frame.
  EXPECT_EQ(cell(0, {2, 1}), cell(3, {2, 1}));
  EXPECT_NE(cell(0, {2, 1}), cell(1, {2, 1}));
  EXPECT_EQ(cell(0, {0, 0}), cell(1, {0, 0}));

  auto& high = object.add<engine::Tilemap>();
  high.set({-2, 0}, tile(engine::Tile::Kind::Plain, {"item_hood"}));
  auto& baker = object.add<TilemapToSprite>();
  baker.BakeTilemaps();
  EXPECT_EQ(engine::log::recent().back().text, "Tilemaps are not assigned.");
  baker.tilemaps = {&low, &high};
  const int side = baker.pixelsPerUnit = 256;  // large enough to keep pictures within their cells
  baker.BakeTilemaps();
  const auto all = engine::png::read(*engine::files::read("TilemapFullBake.png"), size);
  ASSERT_EQ(size, (Int2{6 * side, 2 * side}));
  // One character stands for a cell, top row first, and the space makes a row start every 7
  // characters. Both maps together span x -2 to 3, so cell (3, 1) is mark 5 of the upper row, and
  // (-2, 0) and (1, 0) are marks 0 and 3 of the lower.
  std::string painted = "...... ......";
  for (int y = 0; y < size.y; ++y)
    for (int x = 0; x < size.x; ++x)
      if (all[std::size_t(y * size.x + x) * 4 + 3])
        painted[std::size_t(y / side * 7 + x / side)] = '#';
  EXPECT_EQ(painted, ".....# #..#..");
}

TEST_F(DevTools, standInTheSandbox) {
  engine::scenes::load("sandbox");
  arrivesAt("sandbox");
  Visitor visitor{Visitor::With::Mouse};
  visitor.press("F4");
  const std::pair<const char*, const char*> buttons[] = {{"BtnExport", "weapons: "},
                                                         {"BtnCheck", "Get Data: "},
                                                         {"BtnRoom", "TilemapFullBake.png"},
                                                         {"BtnStrip", "AnimatedTilemap.png"},
                                                         {"BtnSkill", "copied skill_"}};
  for (const auto& [button, answer] : buttons) {
    visitor.use(button);
    EXPECT_NE(engine::findAll<DeveloperPage>().at(0)->message->text().find(answer),
              std::string::npos)
        << button;
  }
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}

TEST(Screenshots, neverReplaceOneAnother) {
  engine::Game game{{.width = 64, .height = 36, .headless = true, .pictures = true}};
  const auto number = [](int i) { return "QuarrydeepScreenshot_" + std::to_string(i) + ".png"; };
  engine::files::write(number(2), "of an earlier start");
  engine::createObject("debugging")->add<ScreenshotCreator>();
  game.frame();
  // The key is released after each shot, so that the second press counts as a new one. As number 2
  // is taken, the shots become 1 and 3.
  for (int i = 0; i < 2; ++i)
    for (const bool down : {true, false}) engine::input::fake::key("F2", down), game.frame();
  Int2 size;
  for (const int taken : {1, 3}) {
    engine::png::read(engine::files::read(number(taken)).value(), size);
    EXPECT_EQ(size, (Int2{64, 36}));
  }
  EXPECT_EQ(engine::files::read(number(2)), "of an earlier start");
}

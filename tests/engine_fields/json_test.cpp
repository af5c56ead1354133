/*
 * Checks the two JSON forms in which records are kept. The save form, from save() and load(),
 * writes enums as numbers and never writes null; reading it skips values that do not fit. The map
 * form, from saveMap() and loadMap(), can use enum names and null, and refuses a wrong text with a
 * reason. Chest has fields of many kinds, and filled() gives them values that are easily lost on
 * the way. The remaining tests cover number limits, deep nesting and reading a single member.
 */
#include "engine/storage/json.h"

#include <cmath>

#include "engine/core/types/fields.h"
#include "engine/storage/json_reader.h"
#include "support.h"

using namespace engine;

namespace {

// Mood has gaps and a negative value, so a number in a file need not match a position in this
// list.
ENUM(Mood, Calm, Angry = 5, Afraid = -2)
ENUM(Mode, Free, Fixed)
ENUM(Source, Inline, Pool)

}  // namespace

// In the map form, an unknown number such as 17 or a value of the wrong kind becomes the first
// member, Free. These specialisations must come before the first use of the template for their
// enum, so they stand above the records.
template <>
constexpr EnumForm engine::enumForm<Mode> = EnumForm::TolerantName;
// This form also ignores case and accepts numbers, but an unknown name makes the whole map
// unreadable.
template <>
constexpr EnumForm engine::enumForm<Source> = EnumForm::Name;

namespace {

struct Item {
  // The defaults are neither empty nor zero, so that a missing item, saved as "" and 0, can be
  // told from a default one.
  std::string path = "none";
  std::vector<std::string> effects;
  int count = 1;
  std::shared_ptr<Item> inside;
};

struct Thing {
  int lvl = 1;
};

// The inherited lvl is not in the list of Chest below, yet it is saved, and before the chest's own
// fields.
struct Chest : Thing {
  Vec2 place{1, 2};
  Int2 cell{3, 4};
  float speed = 1.5f;
  std::int64_t time = 0;
  bool open = false;
  Mood mood = Mood::Calm;
  Mode mode = Mode::Fixed;
  Source source = Source::Inline;
  Colour colour;
  std::string title = "chest";
  std::optional<Item> item;
  std::vector<std::shared_ptr<Item>> items;
  std::array<int, 2> pair{1, 2};
  std::vector<bool> flags;
};

}  // namespace

RECORD(Item, path, effects, count, inside)
RECORD(Thing, lvl)
RECORD(Chest, place, cell, speed, time, open, mood, mode, source, colour, title, item, items, pair,
       flags)

namespace {

Chest filled() {
  Chest c;
  c.lvl = 7;
  c.place = {0.1f, -1e20f};
  // This is 2^53 + 1, which a double cannot hold. It would come back changed if whole numbers were
  // read as floating point.
  c.time = 9007199254740993;
  c.open = true;
  c.mood = Mood(3);  // unknown values are kept
  c.mode = Mode::Free;
  c.source = Source::Pool;
  // Holds letters outside ASCII and characters that JSON must escape, among them a control
  // character.
  c.title = "Сундук\n\"\\\x01";
  c.item = Item{"axe", {"", "fire"}, 2, std::make_shared<Item>()};
  // The empty pointer would be null in JSON, which the save form has to avoid.
  c.items = {std::make_shared<Item>(), nullptr};
  c.flags = {true, false};
  return c;
}

}  // namespace

TEST(Json, theSaveFormNeverHoldsNull) {
  // The chest has no item, so the text holds one with empty and zero members instead of null, and
  // without "inside".
  EXPECT_EQ(json::save(Chest()),
            R"({"lvl":1,"place":{"x":1.0,"y":2.0},"cell":{"x":3,"y":4},"speed":1.5,"time":0,)"
            R"("open":false,"mood":0,"mode":1,"source":0,)"
            R"("colour":{"r":1.0,"g":1.0,"b":1.0,"a":1.0},"title":"chest",)"
            R"("item":{"path":"","effects":[],"count":0},"items":[],"pair":[1,2],"flags":[]})");

  Chest chest = filled(), read;
  std::string text = json::save(chest);
  EXPECT_EQ(text.find("null"), text.npos);
  ASSERT_TRUE(json::load(read, text));
  EXPECT_EQ(json::save(read), text);
  EXPECT_EQ(read.time, chest.time);
  EXPECT_EQ(read.title, chest.title);
  EXPECT_EQ(read.place, chest.place);
  EXPECT_EQ(read.mood, Mood(3));
}

TEST(Json, aBrokenSaveChangesNothingAndAPartialOneKeepsTheRest) {
  // Some of these hold a complete "lvl":2 before the error. The level must still be 7 afterwards,
  // so nothing may be stored before the whole text has been checked.
  const char* broken[] = {"",         "  \n",          "null",
                          "[]",       R"({"lvl":2)",   R"({"lvl":2} x)",
                          "{lvl:2}",  R"({"lvl":2,})", R"({"lvl":2,"title":"\u12"})",
                          R"({"lvl")"};
  for (const char* text : broken) {
    Chest chest = filled();
    EXPECT_FALSE(json::load(chest, text)) << text;
    EXPECT_EQ(chest.lvl, 7) << text;
  }
  Chest chest = filled();
  // The unknown member is skipped, the level and the title keep their values because the new ones
  // have the wrong type, and the third number of the pair is dropped.
  EXPECT_TRUE(json::load(
      chest, R"({"open":false,"new":[{}],"lvl":"text","title":null,"pair":[5,6,7],"mood":-2})"));
  EXPECT_FALSE(chest.open);
  EXPECT_EQ(chest.lvl, 7);
  EXPECT_EQ(chest.title, filled().title);
  EXPECT_EQ(chest.pair, (std::array{5, 6}));
  EXPECT_EQ(chest.mood, Mood::Afraid);
}

TEST(Json, theMapFormLeavesOutWhatIsNone) {
  Chest chest;
  chest.items = {nullptr};
  std::string text = json::saveMap(chest, json::Layout::Indented);
  EXPECT_TRUE(text.starts_with("{\n  \"lvl\": 1,\n  \"place\": {\n    \"x\": 1.0,"));
  // The closing quote matters: without it, the search would also find "items".
  EXPECT_EQ(text.find("\"item\""), text.npos);
  EXPECT_NE(text.find("\"mode\": \"Fixed\""), text.npos);
  EXPECT_NE(text.find("\"items\": [\n    null\n  ]"), text.npos);

  chest = filled();
  for (json::Layout layout : {json::Layout::Compact, json::Layout::Indented}) {
    Chest read;
    ASSERT_TRUE(json::loadMap(read, json::saveMap(chest, layout)));
    EXPECT_EQ(json::saveMap(read), json::saveMap(chest));
    // An empty entry in a list is written as null and read back as empty, so the entries after it
    // keep their positions.
    EXPECT_EQ(read.items.size(), 2u);
    EXPECT_FALSE(read.items[1]);
  }
}

TEST(Json, mapsFromOtherToolsAreReadTolerantlyOrRefusedWithAReason) {
  const struct {
    const char *text, *error;  // error: null if the text can be read
    // Cases that name no mode or source expect the defaults of Chest, as null in the text leaves a
    // field alone.
    Mode mode = Mode::Fixed;
    Source source = Source::Inline;
  } cases[] = {
      {R"({"mode": "free"})", nullptr, Mode::Free},
      {R"({"mode": "1"})", nullptr, Mode::Fixed},
      {R"({"mode": 17})", nullptr, Mode::Free},
      {R"({"mode": {"x": [1]}})", nullptr, Mode::Free},
      {R"({"mode": null, "source": null})", nullptr},
      {R"({"source": "POOL"})", nullptr, Mode::Fixed, Source::Pool},
      {R"({"source": 1})", nullptr, Mode::Fixed, Source::Pool},
      {"{\n\"source\": \"Well\"}", "line 2"},
      {R"({"lvl": "seven"})", "expected a whole number"},
      {R"({"lvl": 1e12})", "whole number"},
      {R"({"place": {"x": 1e999}})", "a number that fits"},
      {R"({"speed": -1e39})", "a number that fits"},
      {R"({"colour": "red"})", "Цвет должен быть JSON-объектом"},
      {R"({"items": [{"path")", "line 1"},
  };
  for (const auto& c : cases) {
    Chest chest;
    std::string error;
    EXPECT_EQ(json::loadMap(chest, c.text, &error), !c.error) << c.text << ": " << error;
    EXPECT_NE(error.find(c.error ? c.error : ""), error.npos) << c.text << ": " << error;
    if (c.error) continue;
    EXPECT_EQ(chest.mode, c.mode) << c.text;
    EXPECT_EQ(chest.source, c.source) << c.text;
  }

  Chest chest;
  // A number may be given as text, an unknown channel is skipped and null gives 0. The channels
  // that are not named keep their 1.
  ASSERT_TRUE(json::loadMap(chest, R"({"colour": {"g": "0.5", "x": 1, "b": null}})"));
  EXPECT_EQ(chest.colour, (Colour{1, 0.5f, 0, 1}));
}

TEST(Json, numbersOutOfRangeLeaveUsableValues) {
  // With 400 zeros, a number is beyond even a double, whose limit is about 1e308. Channels that
  // are too large become 1; those that are too small, negative or not a number become 0.
  const std::string zeros(400, '0');
  const std::pair<std::string, float> channels[] = {
      {"nan", 0},    {"inf", 0},    {"1" + zeros + "e", 1}, {"1" + zeros + "e-2", 1},
      {"-1e999", 0}, {"1e-999", 0}, {"0." + zeros + "1", 0}};
  for (const auto& [text, red] : channels) {
    Chest chest;
    ASSERT_TRUE(json::loadMap(chest, R"({"colour": {"r": ")" + text + "\"}}")) << text;
    EXPECT_EQ(chest.colour.r, red) << text;
  }
  Chest chest;
  // An x of 1e999 is skipped and keeps its 1, while y is still read. 1.0e999 is the spelling that
  // number() uses for infinity, so the speed does become infinite.
  ASSERT_TRUE(json::load(chest, R"({"place": {"x": 1e999, "y": 5}, "speed": 1.0e999})"));
  EXPECT_EQ(chest.place, Vec2(1, 5));
  EXPECT_EQ(chest.speed, INFINITY);
}

TEST(Json, deepNestingIsAnErrorAndNoCrash) {
  for (int depth : {512, 513, 1'000'000}) {
    // The outer object counts as one level, so 511 arrays inside it make 512, the deepest text
    // allowed. The arrays belong to an unknown member, which shows that skipped values count too.
    // A million levels would exhaust the stack if each one were a nested call without a limit.
    std::string text = R"({"unknown":)" + std::string(std::size_t(depth - 1), '[') +
                       std::string(std::size_t(depth - 1), ']') + "}";
    Chest chest;
    EXPECT_EQ(json::loadMap(chest, text), depth <= 512) << depth;
    EXPECT_EQ(json::load(chest, text), depth <= 512) << depth;
  }
}

TEST(Json, oneMemberCanBeReadAlone) {
  Thing thing;
  // The text breaks off inside the payload. The manifest before it can still be read, so the start
  // of a large file is enough.
  const char* text = R"({"magic": "QDM", "manifest": {"lvl": 4}, "payload": {"grid": [[1, )";
  EXPECT_TRUE(json::loadMember(text, "manifest", thing));
  EXPECT_EQ(thing.lvl, 4);
  EXPECT_FALSE(json::loadMember(text, "payload", thing));
  EXPECT_FALSE(json::loadMember(text, "missing", thing));
}

TEST(Json, numbersAreShortAndReadBackTheSame) {
  // 0.1f must not turn into the longer digits of its double. JSON has no infinity, so it is
  // written as a number too large for any float or double.
  const struct {
    float value;
    const char* text;
  } cases[] = {{0, "0.0"},           {0.1f, "0.1"},        {-3, "-3.0"},
               {1e20f, "1.0e+20"},   {1.5e-9f, "1.5e-09"}, {16777216, "16777216.0"},
               {INFINITY, "1.0e999"}};
  for (auto [value, text] : cases) {
    EXPECT_EQ(json::number(value), text);
    EXPECT_EQ(json::toFloat(text), value);
  }
}

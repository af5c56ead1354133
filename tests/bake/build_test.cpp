/*
 * Runs the baker on a small project in a scratch folder and checks three things: how much it makes
 * again after a change, what it writes into the index of pictures, and how it reports mistakes.
 * The tests change the project with write(), then call build(), or mistakes() if the error's text
 * matters. The output and the cache stay in place between the builds of one test, so later counts
 * depend on earlier builds.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "tests/scratch.h"
#include "tools/bake/build.h"
#include "tools/bake/cache.h"

namespace fs = std::filesystem;
using testing::AllOf;
using testing::FloatNear;
using testing::HasSubstr;
using testing::Pointwise;

namespace {

// A small project: two atlases, a sound with two variants, an icon, and dummy files as fonts.
class BakeTest : public testing::Test {
 protected:
  BakeTest() : folder(newScratchFolder()) {
    write("icons.json", R"({"icons": {"ball": {"body": "<circle cx='256' cy='256' r='200'/>"}}})");
    for (const char* font :
         {"philosopher/700Bold/Philosopher_700Bold.ttf", "philosopher/LICENSE_FONT",
          "alegreya-sans/700Bold/AlegreyaSans_700Bold.ttf",
          "alegreya-sans/500Medium/AlegreyaSans_500Medium.ttf",
          "alegreya-sans/800ExtraBold/AlegreyaSans_800ExtraBold.ttf", "alegreya-sans/LICENSE_FONT"})
      write(std::string("fonts/@expo-google-fonts/") + font, font);
    write("content/art/names.json", R"({"blood": "#C03040"})");
    // The fields under "*" apply to the whole group: "red" and "green" give only a colour, though
    // a picture also needs an icon and a size.
    write("content/art/a.json", R"({"things": {
        "*": {"group": "things", "icon": "ball", "px": 32},
        "red": {"colour": "blood"}, "green": {"colour": "#40C040"}}})");
    // Lies in a subfolder, so the second atlas only appears if the baker searches those, too.
    write(
        "content/art/signs/b.json",
        R"({"marks": {"blue": {"group": "marks", "icon": "ball", "px": 32, "colour": "#4040C0"}}})");
    // Makes three sounds: two variants of "knock", and "hiss".
    write("content/sounds/a.json", R"({"blows": {
        "*": {"level": -18},
        "knock": {"variants": 2, "vary": 1, "layers": [{"struck": [[1, 1, 0.1]], "pitch": 300}]},
        "hiss": {"layers": [{"noise": "white", "fade": 0.1}]}}})");
  }
  ~BakeTest() override { fs::remove_all(folder); }

  void write(const std::string& file, const std::string& text) {
    // Creates missing folders first, as a stream cannot. An existing file is replaced as a whole,
    // which the tests use to remove recipes.
    fs::create_directories((folder / file).parent_path());
    std::ofstream(folder / file) << text;
  }

  bake::Summary build() {
    return bake::build({.content = folder / "content",
                        .icons = folder / "icons.json",
                        .fonts = folder / "fonts",
                        .out = folder / "out",
                        .cache = folder / "cache",
                        .sheet = "",
                        .threads = 2});
  }

  // Returns the error's text, or "none" if the build succeeds, so that a test can compare either
  // with what it expects.
  std::string mistakes() {
    try {
      build();
    } catch (const std::exception& error) {
      return error.what();
    }
    return "none";
  }

  fs::path folder;
};

// Puts the three counts into one value, so that a single comparison checks them all. GoogleTest
// finds PrintTo() by the type's namespace and shows the counts by name if they differ.
struct Made {
  int pictures, sounds, files;
  friend bool operator==(const Made&, const Made&) = default;
};
void PrintTo(const Made& made, std::ostream* out) {
  *out << made.pictures << " pictures, " << made.sounds << " sounds, " << made.files << " files";
}
Made madeBy(const bake::Summary& summary) {
  return {summary.picturesMade, summary.soundsMade, summary.filesChanged};
}

}  // namespace

TEST_F(BakeTest, makesOnlyWhatHasChanged) {
  // Two atlases and their index; three sounds; four fonts, two licences and other files.
  EXPECT_EQ(madeBy(build()), (Made{3, 3, 12}));
  // Without a change, even the index must not be written again.
  EXPECT_EQ(madeBy(build()), (Made{0, 0, 0}));

  // Only "red" uses this colour. The other two pictures keep theirs, so the atlas of marks stays
  // as it is.
  write("content/art/names.json", R"({"blood": "#901020"})");
  EXPECT_EQ(madeBy(build()), (Made{1, 0, 2})) << "one picture, its atlas and the index";

  // The file is written again, but no sound is made: one changed file, and 0 in the other counts.
  fs::remove(folder / "out/sounds/hiss.ogg");
  EXPECT_EQ(madeBy(build()), (Made{0, 0, 1})) << "what is lost comes from the cache";

  // Replaces all the recipes for sounds, so "knock" is gone. Removed files count as changed, too:
  // one written and two removed make 3.
  write("content/sounds/a.json", R"({"blows": {"hiss": {"level": -20,
      "layers": [{"noise": "white", "fade": 0.1}]}}})");
  EXPECT_EQ(madeBy(build()), (Made{0, 1, 3})) << "one is made anew, two have no recipe any longer";
  EXPECT_FALSE(fs::exists(folder / "out/sounds/knock_1.ogg"));
}

// In the index, an angle of 0 is left out, and means that a picture has no direction.
TEST_F(BakeTest, picturesCanPointToTheRight) {
  write("content/art/c.json", R"({"beasts": {"bug": {
      "group": "beasts", "icon": "ball", "px": 32, "colour": "blood", "angle": 0}}})");
  build();
  // 360 is the same direction as 0, but cannot be mistaken for a missing angle.
  EXPECT_THAT(bake::readFile(folder / "out/pictures.json"), HasSubstr(R"("angle":360)"));
}

// The blade's middle is drawn above the picture's, and must end up to the right of it, too.
TEST_F(BakeTest, turnsUprightWeaponsToTheUpperRight) {
  // The blade reaches from 48 to 52 across and from 10 to 30 down, so its middle is at (50, 20),
  // which is 30 above the picture's middle at (50, 50). The tilt of 45 degrees must carry it to
  // the right by as much as it stays above.
  write("content/art/c.json",
        R"({"arms": {"knife": {"group": "arms", "draw": "shapes", "density": 1,
      "size": [100, 100], "margin": 0, "tilt": 45, "grip": 0.2, "dyes": {"metal": "blood"},
      "shapes": [{"polygon": [[48, 10], [52, 10], [52, 30], [48, 30]], "fill": "metal"}]}}})");
  build();
  const auto index = nlohmann::json::parse(bake::readFile(folder / "out/pictures.json"));
  const auto& knife = index["atlases"]["arms"]["pictures"]["art/knife"];
  EXPECT_EQ(knife["angle"], 45);
  // The grip of 0.2 ends up at the lower left: 0.2 from the left, and 1 - 0.2 = 0.8 from the top.
  EXPECT_THAT(knife["pivot"].get<std::vector<float>>(), Pointwise(FloatNear(0.01f), {0.2, 0.8}));
  const std::vector<float> frame = knife["frame"], rect = knife["rect"];
  EXPECT_NEAR(rect[2] / 2 - frame[0], 71, 2);  // 50 + 30 * sin 45°
  // 50 - 30 * sin 45° is about 28.8, as y grows downwards. The tolerance of 2 leaves room for
  // rounding to whole pixels.
  EXPECT_NEAR(rect[3] / 2 - frame[1], 29, 2);
}

// Checks only that such recipes can be built, not how the pictures look. The cracked box and the
// wreck take their shapes from "box" through "like" and replace the way of drawing.
TEST_F(BakeTest, cracksAndBreaksWhatIsDrawnByShapes) {
  write("content/art/c.json", R"({"box": {"*": {"group": "boxes"},
      "box": {"draw": "shapes", "size": [64, 64], "cells": 1,
          "shapes": [{"box": [4, 4, 56, 56], "fill": "blood"}]},
      "box_cracked": {"like": "box", "draw": "cracked", "cracks": 2},
      "box_wreck": {"like": "box", "draw": "wreck"}}})");
  EXPECT_EQ(mistakes(), "none");
}

TEST_F(BakeTest, mistakesNameFileRecipeAndField) {
  // This build has to succeed, so that there is an index with which the broken builds can be
  // compared.
  build();
  const std::string before = bake::readFile(folder / "out/pictures.json");
  // Each case has one mistake. The folder also tells which kind of recipe it is, and the message
  // is the part of the error that names the mistake. Layers are counted from 1: "layers 2" is the
  // one with the misspelt "fad".
  const struct {
    const char *folder, *fields, *message;
  } cases[] = {
      {"art", R"({"icon": "ball", "px": 32, "colour": "reed"})",
       "\"colour\": \"reed\" is no colour"},
      {"art", R"({"icon": "ball", "px": "big", "colour": "blood"})", "\"px\" can't be \"big\""},
      {"art", R"({"icon": "ball", "colour": "blood"})", "\"px\" is missing"},
      {"art", R"({"icon": "ball", "px": 32, "colour": "blood", "colr": 1})",
       "nothing reads \"colr\""},
      {"art", R"({"icon": "bal", "px": 32, "colour": "blood"})", "no icon is named \"bal\""},
      {"art", R"({"like": "nobody"})", "can't be like \"nobody\""},
      {"sounds", R"({"level": -18, "layers": [{"noise": "white"}, {"noise": "white", "fad": 1}]})",
       "layers 2: nothing reads \"fad\""},
      {"sounds", R"({"layers": [{"noise": "white"}]})", "\"level\" is missing"},
      {"sounds", R"({"level": -18, "layers": [{"fade": 1}]})", "a layer needs noise"},
      {"sounds", R"({"level": -18, "tempo": 60, "chords": "Dm H", "parts": []})",
       "\"H\" is no note"},
      {"sounds", R"({"level": -18, "tempo": 60, "chords": "Dm", "parts": [{"tune": "D4:3 | D4",
          "sound": {"layers": [{"noise": "white"}]}}]})",
       "a bar line stands after 3"},
  };
  for (const auto& [kind, fields, message] : cases) {
    const std::string file = std::string("content/") + kind + "/broken.json";
    // Wraps the fields as the recipe "thing" in the group "new". The error must name the file and
    // this recipe besides the mistake itself.
    write(file, std::string(R"({"new": {"thing": )") + fields + "}}");
    EXPECT_THAT(mistakes(),
                AllOf(HasSubstr("broken.json"), HasSubstr("\"thing\""), HasSubstr(message)))
        << fields;
    // The next case of the same kind would overwrite the file, but the last one in "art" would
    // remain during the cases for sounds, and its mistake could be reported instead of theirs.
    fs::remove(folder / file);
  }
  // Compared once after all cases, so a change by any of the failed builds would show here unless
  // a later one undid it.
  EXPECT_EQ(bake::readFile(folder / "out/pictures.json"), before)
      << "a broken build changes nothing";
}

/*
 * Writes two interface templates as JSON into a scratch folder, starts a game with that folder as
 * its content and checks the page it spawns. The page builds on the button template and overrides
 * parts of it, so the places show which values are inherited and which are replaced.
 */
#include <stdlib.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/resources.h"
#include "support.h"
#include "tests/scratch.h"

using namespace engine;

TEST(InterfaceTemplates, readLikeTheLayoutThatTheyMake) {
  const std::string folder = newScratchFolder();
  std::filesystem::create_directory(folder + "/ui");
  std::ofstream(folder + "/ui/button.json") << R"({
    "rect": {"width": 200, "height": 50},
    "Image": {"colour": "#FF0000"}, "Button": {},
    "children": [{"name": "face", "rect": 5, "children": [
      {"name": "text", "rect": "fill", "Label": {"fontSize": 20}}]}]})";
  // A key such as "text/Label" reaches the object by its name, although it lies deeper, inside
  // "face".
  std::ofstream(folder + "/ui/page.json") << R"({
    "rect": "fill", "Canvas": {},
    "children": [
      {"base": "ui/button", "name": "ok", "rect": {"right": 20, "top": 10, "width": 100},
        "text/Label": {"text": "OK"}, "face/rect": {"left": 10, "right": 0}},
      {"base": "ui/button", "name": "no", "rect": {"x": -100, "y": 20}, "text/active": false},
      {"base": "ui/button", "nothing/Label": {}, "Nonsense": {}}]})";
  {
    // The files are complete by now, because each temporary stream closes at the end of its
    // statement. The inner block ends the game before its folder is removed.
    Game game({.content = folder, .width = 1280, .height = 720, .headless = true});
    Ref<SceneObject> page = spawn(resources::find<SceneObject>("ui/page"));
    auto place = [&](const char* path) {
      return page->child(path)->get<RectTransform>()->onScreen();
    };
    // x = 1280 - 20 - 100 and y = 720 - 10 - 50, with the height from the base.
    EXPECT_EQ(place("ok"), (Rect{1160, 660, 100, 50}));
    // Left and right are replaced, while top and bottom keep the 5 of the base: 50 - 5 - 5 = 40.
    EXPECT_EQ(place("ok/face"), (Rect{1170, 665, 90, 40}));
    // Without edges, x and y move the centre: 640 - 100 and 360 + 20, less half the size.
    EXPECT_EQ(place("no"), (Rect{440, 355, 200, 50}));
    EXPECT_EQ(page->child("ok/face/text")->get<Label>()->text(), "OK");
    EXPECT_EQ(page->child("ok")->getAll<Image>().size(), 1u);
    EXPECT_FALSE(page->child("no/face/text")->isActive());
    // One for the path that leads to no object and one for the unknown component.
    EXPECT_EQ(resources::mistakes().size(), 2u);
  }
  std::filesystem::remove_all(folder);
}

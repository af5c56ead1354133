/*
 * Loads small JSON files as a game's content and checks the objects, templates and assets that
 * come out. The tests share one set of files, in which a rat builds on an animal, and a pup and a
 * scene object build on the rat, so values pass through several layers. The first two tests read
 * these files as they are. The last one adds a single wrong file per case and compares the whole
 * report with one expected line.
 */
#include "support.h"

#include "engine/assets/content.h"
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"

using namespace engine;

namespace {

ENUM(Home, Crypt = 3, Camp)

struct Blow {
  // The defaults show what the files leave alone: physical stays 1, while the animal sets fire to
  // 8.
  float physical = 1, fire = 2;
  std::vector<Home> places;
};

class Venom : public Asset {
 public:
  int strength = 0;
  // Only the weak venom's file sets this. The strong one builds on it and inherits the reference,
  // so it ends up pointing to itself.
  Ref<Venom> stronger;
  Ref<SceneObject> cloud;
};

class Sight : public Component {
 public:
  float radius = 1;
};

class Rat : public Component {
 public:
  int health = 5;
  float speed = 2;
  Blow blow;
  LocalText title;
  std::vector<Home> homes;
  Ref<Venom> venom;
  Ref<Sight> sight;        // found by its name
  Ref<SceneObject> _tail;  // found by its name, without the underscore
  Ref<SceneObject> tooth;  // set to null in the file, so it stays empty
  Ref<Sight> enemy;        // found by "#name"
  std::vector<Ref<SceneObject>> parts;
  Ref<Rat> young;  // a template
  Event<> onBite;
  int bites = 0;

  // The JSON calls this by name through onBite, so it has to be in the component's list below like
  // a field.
  void Bite(int times) { bites += times; }
};

}  // namespace

// These lists hold the names that the JSON may use. They stand outside the unnamed namespace but
// in the same file, where its types are still visible.
RECORD(Blow, physical, fire, places)
ASSET(Venom, strength, stronger, cloud)
COMPONENT(Sight, radius)
COMPONENT(Rat, health, speed, blow, title, homes, venom, sight, _tail, tooth, enemy, parts, young,
          onBite, Bite)

namespace {

// Each layer changes only what it names. The rat's health goes from 5 in the class to 7 in the
// animal and 9 in the rat, while its speed of 3 comes from the animal. Components are matched by
// their type and children by their name, so "tail" is changed and not added a second time.
const std::map<std::string, std::string> files = {
    {"Mobs/animal.json", R"({
       "tag": "Animal", "place": [1, 2], "scale": 2,
       "components": [ { "is": "Rat", "health": 7, "speed": 3, "blow": { "fire": 8 } } ],
       "children": [ { "name": "tail" }, { "name": "tooth" },
                     { "name": "body", "children": [
                       { "name": "sight", "components": [ { "is": "Sight", "radius": 4 } ] } ] } ]
     })"},
    {"Mobs/rat.json", R"({ // a comment
       "base": "Mobs/animal",
       "components": [
         { "is": "Rat", "health": 9, "homes": ["Camp", 3, "Crypt"], "venom": "Effects/weak",
           "blow": { "places": ["Camp"] }, "tooth": null, "enemy": "#body/sight",
           "parts": ["#tail", "#", null], "young": "pup",
           "onBite": [{ "call": "Bite", "argument": 2 }] },
         { "is": "Sight", "enabled": false } ],
       "children": [ { "name": "tail", "active": false }, { "name": "fur" } ], /* and one more */
     })"},
    {"Mobs/pup.json", R"({ "base": "Mobs/rat", "scale": [0.5, 0.5] })"},
    {"Notes/letter.txt", "Dear rat"},
    {"Effects/weak.json", R"({ "is": "Venom", "strength": 1, "stronger": "Effects/strong" })"},
    {"Effects/strong.json", R"({ "base": "Effects/weak", "strength": 9, "cloud": "Mobs/rat" })"},
    {"scenes/houses/Cellar.json", R"({ "objects": [
       { "base": "Mobs/rat", "name": "first", "place": [5, 6, 7], "angle": 90,
         "components": [ { "is": "Rat", "enemy": "#lamp" } ] },
       { "name": "lamp", "components": [ { "is": "Sight" } ] } ] })"},
};

std::vector<std::string> names(std::span<SceneObject* const> objects) {
  std::vector<std::string> all;
  for (const SceneObject* o : objects) all.push_back(o->name);
  return all;
}

// Writes one line per mistake, such as "a.json:2 Rat.fur: there is no such field". The folders are
// cut off, because the content folder's path is not part of the expected texts. A mistake without
// a field leaves a space before the colon.
std::string mistakes() {
  std::string all;
  for (const resources::Mistake& m : resources::mistakes())
    all += m.file.substr(m.file.find_last_of('/') + 1) + ":" + std::to_string(m.line) + " " +
           m.field + ": " + m.message + "\n";
  return all;
}

}  // namespace

TEST(Content, aSceneFileBecomesLivingObjects) {
  Folder folder(files);
  Game game({.content = folder.path(), .headless = true});
  // The file is scenes/houses/Cellar.json. A scene is found by its name alone, without its folder
  // and without regard to case.
  scenes::load("cellar");
  game.frame();
  ASSERT_EQ(mistakes(), "");

  Ref<SceneObject> first = findByName("first");
  EXPECT_EQ(first->tag, "Animal");
  EXPECT_EQ(first->position(), Vec3(5, 6, 7));
  EXPECT_EQ(first->angle(), 90);
  EXPECT_EQ(first->localScale(), Vec2(2, 2));
  // The children of the base come first, in their order, and new ones such as "fur" follow.
  EXPECT_EQ(names(first->children()), (std::vector<std::string>{"tail", "tooth", "body", "fur"}));

  Ref<Rat> rat = first->get<Rat>();
  EXPECT_EQ(rat->health, 9);
  EXPECT_EQ(rat->speed, 3);
  // The record is merged member by member: physical is the default, fire comes from the animal and
  // places from the rat.
  EXPECT_EQ(rat->blow.physical, 1);
  EXPECT_EQ(rat->blow.fire, 8);
  EXPECT_EQ(rat->blow.places, std::vector{Home::Camp});
  // The file gives "Camp", 3 and "Crypt". A number is accepted in place of a name, and 3 is Crypt.
  EXPECT_EQ(rat->homes, (std::vector{Home::Camp, Home::Crypt, Home::Crypt}));
  EXPECT_FALSE(first->get<Sight>()->isEnabled());

  // The rat's own object has a Sight too, a disabled one. The field takes the one on the child
  // called "sight", although that child lies two levels down.
  EXPECT_EQ(rat->sight->object().parent()->name, "body");
  EXPECT_EQ(rat->sight->radius, 4);
  EXPECT_EQ(rat->_tail, first->child("tail"));
  EXPECT_FALSE(rat->_tail->isActive());
  EXPECT_FALSE(rat->tooth);
  // The scene replaces the rat's "#body/sight". The lamp stands after the rat in the file, so a
  // reference may name an object that comes later.
  EXPECT_EQ(rat->enemy->object().name, "lamp");
  // "#tail" is a child, "#" is the object itself, and null keeps its place in the list as an empty
  // reference.
  EXPECT_EQ(rat->parts, (std::vector<Ref<SceneObject>>{first->child("tail"), first, {}}));

  rat->onBite();
  EXPECT_EQ(rat->bites, 2);
}

TEST(Content, templatesAndAssetsAreOneObjectAPathAndMayNameEachOther) {
  Folder folder(files);
  Game game({.content = folder.path(), .headless = true});
  Ref<SceneObject> rat = resources::find<SceneObject>("Mobs/rat");
  // Spaces and line breaks at the ends, backslashes and even a wrong folder still lead to the same
  // template, since the name alone is enough.
  const char* paths[] = {" rat", "Mobs\\rat\n", "Elsewhere/rat"};
  for (const char* path : paths) EXPECT_EQ(resources::find<SceneObject>(path), rat) << path;
  EXPECT_EQ(resources::find<Rat>("rat"), rat->get<Rat>());
  // The path is right, but the type must fit as well.
  EXPECT_FALSE(resources::find<Venom>("Mobs/rat"));
  EXPECT_FALSE(resources::find<SceneObject>("../Mobs/rat.json"));

  EXPECT_EQ(resources::find<TextAsset>("letter")->text, "Dear rat");

  Ref<Venom> weak = rat->get<Rat>()->venom;
  EXPECT_EQ(weak, resources::find<Venom>("weak"));
  EXPECT_EQ(weak->stronger->strength, 9);
  EXPECT_EQ(weak->stronger->stronger, weak->stronger);  // inherited
  EXPECT_EQ(weak->stronger->cloud, rat);
  EXPECT_EQ(resources::all<Venom>().size(), 2u);
  // The three are the animal, the rat and the pup, each a template of its own.
  EXPECT_EQ(resources::all<Rat>().size(), 3u);

  // A template can be read and changed like other objects, but searches don't find it.
  EXPECT_EQ(rat->child("body")->getInChildren<Sight>()->radius, 4);
  // This differs from the file, so the copy below shows that spawning takes the template's present
  // state.
  rat->get<Rat>()->speed = 6;
  EXPECT_TRUE(findAll<Rat>(SceneObject::Inactive::Include).empty() && findByTag("Animal").empty());

  // References inside a template point into the copy; others are shared.
  Ref<SceneObject> live = spawn(rat);
  EXPECT_EQ(live->get<Rat>()->speed, 6);
  EXPECT_EQ(live->get<Rat>()->_tail, live->child("tail"));
  EXPECT_EQ(live->get<Rat>()->venom, weak);
  // The pup lies outside the copied tree, so the copy keeps pointing to the template. The pup
  // builds on the rat, which names the pup in turn; such a ring of references is allowed, unlike a
  // ring of bases.
  EXPECT_EQ(live->get<Rat>()->young, resources::find<Rat>("pup"));
  live->get<Rat>()->onBite();
  EXPECT_EQ(live->get<Rat>()->bites, 2);
  // The copied event calls the copy's own Bite, so the template's count stays at 0.
  EXPECT_EQ(rat->get<Rat>()->bites, 0);

  // The clone gets its own strength, but shares what it refers to and keeps the name.
  Ref<Venom> own = clone(weak);
  own->strength = 5;
  EXPECT_EQ(weak->strength, 1);
  EXPECT_EQ(own->stronger, weak->stronger);
  EXPECT_EQ(own->name, "weak");
}

TEST(Content, mistakesAreReportedWithTheirPlaceAndTheRestIsLoaded) {
  const struct {
    const char *file, *text, *report;
  } cases[] = {
      {"Mobs/a.json", "{\n\"name\": \"a\"", "a.json:2 : the text ends too early"},
      {"Mobs/a.json", "{\n\"colour\": 1}", "a.json:2 colour: an object has no such member"},
      {"Mobs/a.json", "{\"base\":\n\"Mobs/none\"}",
       "a.json:2 base: there is no \"Mobs/none\" to build on"},
      {"Mobs/a.json", "{\"base\": \"Mobs/a\"}",
       "a.json:1 base: templates build on each other in a ring"},
      {"Mobs/a.json", "{\"components\": [\n{\"is\": \"Cat\"}]}",
       "a.json:2 is: there is no component \"Cat\""},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\",\n\"fur\": 1}]}",
       "a.json:2 Rat.fur: there is no such field"},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\", \"blow\": {\"physical\": 3}}]}",
       "a.json:1 Blow.physical: its declaration says \"not read\""},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\",\n\n\"health\": \"9\"}]}",
       "a.json:3 Rat.health: expected a whole number, found a text"},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\", \"homes\": [\"Camp\",\n\"Moon\"]}]}",
       "a.json:2 Rat.homes: \"Moon\" is no member of this enum"},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\", \"venom\": \"rat\"}]}",
       "a.json:1 Rat.venom: there is no (anonymous namespace)::Venom \"rat\""},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\", \"enemy\": \"#ghost\"}]}",
       "a.json:1 Rat.enemy: there is no object \"#ghost\" here"},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\", \"onBite\": [{\"call\": \"Fly\"}]}]}",
       "a.json:1 Rat.onBite: nobody there can \"Fly\""},
      {"Mobs/a.json", "{\"components\": [{\"is\": \"Rat\", \"title\": \"Mobs/ghost\"}]}",
       "a.json:1 Rat.title: the term \"Mobs/ghost\" has no text"},
      {"Effects/a.json", "{\"is\": \"Poison\"}", "a.json:1 is: there is no asset class \"Poison\""},
      {"Traps/rat.json", "{}", "rat.json:1 : \"Mobs/rat\" has the same name"},
      {"scenes/ruins/cellar.json", "{}", "cellar.json:1 : another scene has the same name"},
      {"scenes/a.json", "{\"things\": []}", "a.json:1 things: a scene is {\"objects\": [ … ]}"},
      {"texts/a.en.json", "{\"Rat\": \"Rat\",\n\"Owl\": 3}",
       "a.en.json:2 Owl: expected a text, found a number"},
      {"texts/a.en.json", "{\"Rat\": \"Rat\", \"rat\": \"\"}",
       "a.en.json:1 rat: this term has a text already"},
  };
  // Marks a field that the game declares but does not read. A file that sets it is reported, which
  // is why the shared files above never set physical.
  content::unread = {Type::find("Blow")->field("physical")};
  for (const auto& c : cases) {
    // Each case starts from a new folder and a new game, so that one wrong file cannot add to the
    // report of the next.
    Folder folder(files);
    folder.write(c.file, c.text);
    Game game({.content = folder.path(), .headless = true});
    resources::checkAll();
    EXPECT_EQ(mistakes(), c.report + std::string("\n")) << c.file << ": " << c.text;
    // A mistake stays in its own file. Even when Traps/rat.json takes the same name, the full path
    // still leads to this rat.
    EXPECT_EQ(resources::find<Rat>("Mobs/rat")->health, 9);
  }
}

// Two players on one screen press everything in all windows, while the gamepad is switched off and
// on. Neither may change what belongs to the other.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/preparation/hero_select.h"
#include "game/camp/preparation/items_shop_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/ressurect_creature.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/fading.h"
#include "game/flow/main_menu.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/carried.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_card.h"
#include "game/heroes/perks/perk_db.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/input/key_binding.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"
#include "game/skills/skills_data_base.h"
#include "game/ui/forge/crafting_forge_ui.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/inventory/worn.h"
#include "game/ui/kit/window_layer.h"
#include "game/ui/result/death_screen.h"
#include "game/ui/sheet/attributes.h"
#include "tests/amount.h"
#include "tests/play/long/sofa.h"
#include "tests/play/runs/ledger.h"
#include "tests/play/runs/own_map.h"
#include "tests/visitor.h"

namespace fake = engine::input::fake;
using engine::Ref;
using Prefs = FileBasedPrefs;
using States = GameManager::ScreenStates;

namespace {

// Lets two players press random keys and buttons in the game's windows, and checks that neither
// changes what belongs to the other. Windows advances time through frame(), which compares the
// things of the player without a window before and after the step. press(), settle() and until()
// build on it: one presses at random, one closes what is open, one repeats a deed until a
// condition holds. Input stays down in held_ until letGo() releases it. The test leads each
// evening through the hero screen, perks, deaths, the camp and restarts, and back to the fortress.
GameManager& run() { return *GameManager::Instance; }
// Needs a GameManager. The result is empty if that player has no hero, as for the second player on
// a players' map, so callers test it first.
Ref<Character> hero(int player) { return run().Player_Mine(player); }
bool isInRun() {
  return GameManager::Instance && run().IsInitialized() && run().Player_Mine() &&
         Fading::GameStarted() && run().autoSaveEnabled && !DeathScreenNew::isOpen();
}
// Dereferences the GameManager without a test, so callers ask isInRun() first.
bool isAnythingOpen() {
  return run().screenState != States::GAME || PassiveSkillsUI::isActive() ||
         DialogueSystem::isOpen() || WindowLayer::innermost();
}

// Returns what nobody else may change while this player's window is open.
Ledger::Lines ownThings(int player) {
  const auto owner = hero(player);
  // Two empty lists compare as equal, so a missing hero raises no false alarm.
  if (!owner) return {};
  std::vector<Ref<SO_Item>> things = CraftingForgeUI::inventoryWithSlots(*owner);
  // Counts down and includes both ends, which relies on Ring1 having a higher number than Art3.
  for (int place = worn::Ring1; place >= worn::Art3; --place)
    things.push_back(worn::at(*owner, place));
  Ledger::Lines own;
  // Adds up pieces by path: stacks of 3 and 2 count as 5. Moving or splitting a stack is therefore
  // no change, but losing one piece is.
  for (const Ref<SO_Item>& thing : things)
    if (thing) own[thing->savingObjectPath] += carried::pieces(thing);
  own["points"] = owner->lvl;
  own["perks chosen"] = owner->PerksCounter();
  // Records the level as well, so that raising a perk shows up just like gaining one.
  for (const auto& perk : owner->PassiveSkills().skills())
    own[fmt::format("perk {}", PassiveSkillsDatabase::GetSkillID(*perk))] = perk->lvl();
  return own;
}

// Returns the player whose window is open; empty if there is none, or if it is for both.
std::optional<int> ownerOfWindow() {
  // Counts a window only while time stands still. Otherwise the fight itself could change a hero's
  // things and the comparison would mean nothing.
  if (!isInRun() || engine::time::scale() != 0) return {};
  if (PassiveSkillsUI::isActive()) return PassiveSkillsUI::Instance->_character->playerID();
  if (run().screenState == States::INVENTORY && run().Inventory->character)
    return run().Inventory->playerID();
  // This state names no owner, so the player who was last active stands for it.
  if (run().screenState == States::OTHER) return KeyBinding::Instance->lastActivePlayer();
  return {};
}

// Whether the screen says whose window it is, if there are two players.
bool saysWhose(int owner) {
  // Players count from 0 but the screen counts from 1: owner 0 must be shown as "P1".
  const std::string name = fmt::format("P{}", owner + 1);
  if (KeyBinding::localPlayerCount() < 2) return true;
  if (PassiveSkillsUI::isActive())
    return PassiveSkillsUI::Instance->txt_header->text().ends_with("[" + name + "]");
  const InventoryManager& bag = *run().Inventory;
  return run().screenState != States::INVENTORY ||
         (bag.coopPlayerPrev->isActive() && bag.coopPlayerID->text() == name);
}

// Returns the points of each class, and everything that was learnt with them.
Ledger::Lines learning() {
  // Works on the hero screen only, because the database is reached through its manager. After
  // presses that may leave the screen, the place must be checked again before calling this.
  SkillsDataBase& db = *engine::findFirst<ChoseCharsManager>()->SkillsDB;
  // The order must match CharacterClasses: the index is cast to a class and also ends the key of
  // its points.
  SkillsDataBase::CharacterSkillsData* const skills[] = {&db.skills_warrior, &db.skills_archer,
                                                         &db.skills_wizard,  &db.skills_hunter,
                                                         &db.skills_berserk, &db.skills_necrom};
  // Adds up 1 + 2 + ... + level, so level 3 stands for 6 points. Going from level 2 to 3 turns 3
  // points into value: 40 + 3 before equals 37 + 6 after, and the line "all" stays the same.
  const auto paid = [](int level) { return level * (level + 1) / 2; };
  Ledger::Lines lines;
  for (int hero = 0; hero < int(std::size(skills)); ++hero) {
    const std::string name = engine::enumName(CharacterClasses(hero));
    const int points = lines[name + " points"] =
        Prefs::GetInt(keys::curPoints + std::to_string(hero));
    int& all = lines[name + " all"] = points;
    for (const AttributeKind& kind : attributeKinds)
      all += paid(Prefs::GetInt(kind.key(CharacterClasses(hero))));
    for (const auto* group :
         {&skills[hero]->skills_Speed, &skills[hero]->skills_Power, &skills[hero]->skills_Special})
      for (SkillHolder holder : *group) {
        holder.LoadSkill();
        all += paid(holder.lvl);
      }
  }
  return lines;
}

class Windows : public Sofa {
 public:
  explicit Windows(std::uint64_t seed) : Sofa(seed) {
    start();
    enterFortress();
    for (const char* building : {"bld_animals", "bld_blacksmith", "bld_petSkills", "bld_shop"})
      Prefs::SetInt(building, 4);
    // Gives all six classes points, so that random presses on the hero screen have something to
    // spend.
    for (int hero = 0; hero < 6; ++hero) Prefs::SetInt(keys::curPoints + std::to_string(hero), 40);
    Prefs::SetInt(keys::gems, 3000);
    Prefs::SetInt(keys::money, 9000);
  }

  // Goes from the fortress through the hero screen, where each player buys things, to a floor.
  void goDown() {
    // prepare() counts these down, one for each random press that a player makes on the hero
    // screen.
    deeds_ = {60, 60};
    if (pad_ < 0) switchPad();
    until("the way to the floor", 200, isInRun, [this] { prepare(); });
    // Removes every monster that isn't human, so that no fight disturbs the heroes while windows
    // are tried out.
    for (const Ref<Mob>& monster : engine::findAll<Mob>())
      if (monster->faction != c::Factions::Human) engine::destroy(Ref(&monster->object()));
  }

  void choosePerks() {
    for (const int player : {0, 1}) {
      if (!hero(player)) continue;
      SCOPED_TRACE(fmt::format("perk of {}", player));
      // The random presses may choose the perk or leave it to choosePerk(). Either way the count
      // must rise by exactly one, neither staying nor rising twice.
      const int before = hero(player)->PerksCounter();
      run().ShowGetSkillsScreen(hero(player));
      press(20);
      until(
          "the choice", 20, [] { return !PassiveSkillsUI::isActive(); }, [this] { choosePerk(); });
      settle();
      EXPECT_EQ(hero(player)->PerksCounter(), before + 1);
    }
  }

  // Each player visits everybody and everything in the camp.
  void visitCamp() {
    const auto before = Ledger::ofHeroes();
    // Makes a gate of its own, so the way to the camp doesn't depend on what this floor contains.
    // The target must be set before OnUse().
    auto& gate = engine::createObject("gate")->add<UO_Move_to_Location>();
    gate.targetSceneID = "_shop";
    gate.OnUse();
    until("the way to the camp", 30, [] { return isAt("_shop") && isInRun(); });
    EXPECT_EQ(missing(before, Ledger::ofHeroes()), "");
    for (int visit = 0; visit < 12; ++visit) {
      // Searches again on each visit, since an earlier one may have changed what is there. Ways
      // out are dropped because they would end the visits, and reviving has its own part in
      // fallAndRise().
      std::vector<Ref<IUO>> things = engine::findAll<IUO>();
      std::erase_if(things, [](const Ref<IUO>& thing) {
        return engine::is<UO_Stairs>(thing) || engine::is<UO_Move_to_Location>(thing) ||
               engine::is<UO_RessurectCreature>(thing) || thing->type().name == "WayHome";
      });
      // Gives player 1 in about 60 of 100 visits, but player 0 in all of them if there is no
      // second hero.
      const int player = hero(1) && dice_.percentChance(60);
      if (player == 1 && pad_ < 0) switchPad();
      use(*dice_.pick(things), player);
    }
  }

  // Each player dies and is revived by the other.
  void fallAndRise() {
    for (const int victim : {0, 1}) {
      if (!hero(1)) return;
      SCOPED_TRACE(fmt::format("{} falls", victim));
      const auto before = Ledger::ofHeroes();
      const int helper = 1 - victim;
      for (const int player : {0, 1}) hero(player)->HP_cur(hero(player)->HP_max());
      // One blow may not be enough, so up to five fall, each with time to take effect. If the
      // victim still lives, the assertion leaves the method.
      for (int blow = 0; blow < 5 && hero(victim)->alive; ++blow) {
        hero(victim)->SetDamage(9999, {.ignoreShield = true, .ignoreDefencePersent = 100});
        pass(0.1);
      }
      ASSERT_FALSE(hero(victim)->alive);
      pass(1);
      settle();
      hero(helper)->object().position(hero(victim)->object().position() + engine::Vec3{0.4f, 0, 0});
      // Repeats because the gamepad may go off at random during the four seconds of holding. It is
      // checked after settle(), which itself passes time and can switch it.
      for (int tries = 0; tries < 10 && !hero(victim)->alive; ++tries) {
        settle();
        if (helper == 1 && pad_ < 0) switchPad();
        pass(0.2);
        hold(helper == 1 ? "pad a" : "E");
        pass(4);
        letGo();
      }
      EXPECT_TRUE(hero(victim)->alive);
      EXPECT_EQ(missing(before, Ledger::ofHeroes()), "");
    }
  }

  // Closes the window and starts again. The gamepad may be off by then.
  void restart() {
    letGo();
    const auto before = Ledger::ofHeroes();
    closeProgram();
    start();
    // start() always connects a gamepad, so this switch turns it off: about 40 of 100 restarts go
    // on without the second player's device.
    if (dice_.percentChance(40)) switchPad();
    engine::scenes::load("mainMenu");
    // The menu may not be there yet or may be gone already, hence the test before it is used.
    until("going on", 60, isInRun, [] {
      const auto menu = engine::findFirst<MainMenuManager>();
      if (menu && menu->LoadDungWarn->isActive()) menu->LoadDungConfirm();
    });
    EXPECT_EQ(missing(before, Ledger::ofHeroes()), "");
    settle();
  }

  void goHome() {
    const auto before = Ledger::ofHeroes("wears");  // the inventory is sold
    run().ReturnToTheFortress();
    leaveResult();
    EXPECT_EQ(missing(before, Ledger::ofHeroes()), "") << "at home";
  }

  // On a players' map, the first player is alone.
  void playOwnMap() {
    const auto before = Ledger::ofHeroes();
    OwnMap(OwnMap::Name::GrubnaksRing).begin();
    pass(1);
    EXPECT_FALSE(hero(1));
    settle();
    // press() ends at once if nothing is open, so a window has to be opened first.
    tap("Tab");
    press(5);
    settle();
    run().FinishGame();
    leaveResult();
    EXPECT_EQ(missing(before, Ledger::ofHeroes()), "");
  }

 private:
  void start() {
    startProgram();
    pad_ = fake::connectPad();
  }
  // Toggles, so a caller who needs the gamepad on has to test pad_ < 0 first.
  void switchPad() {
    if (pad_ < 0)
      pad_ = fake::connectPad();
    else
      fake::disconnectPad(std::exchange(pad_, -1));
  }

  // --- Time ---

  void frame() {
    // Switches about every 15 seconds during a run and every 60 seconds elsewhere, on average.
    if (dice_.range(0, 60 * (GameManager::Instance ? 15 : 60)) == 0) switchPad();
    const auto owner = ownerOfWindow();
    const bool isWatched = owner && hero(1 - *owner);
    const auto before = isWatched ? ownThings(1 - *owner) : Ledger::Lines();
    game_->frame();
    // If the owner changed within this frame, the window was closed or handed over, and a change
    // of things proves nothing. Such frames are not judged.
    if (isWatched && owner == ownerOfWindow())
      EXPECT_EQ(difference(before, ownThings(1 - *owner)), "")
          << "in a window of " << *owner << ", state " << int(run().screenState);
    if (owner && owner == ownerOfWindow()) EXPECT_TRUE(saysWhose(*owner)) << *owner;
  }
  void pass(double seconds) {
    for (int i = 0; i < seconds * 60; ++i) frame();
  }
  void until(const char* what, int seconds, const std::function<bool()>& isDone,
             const std::function<void()>& deed) {
    // The deed's input goes down on frames 0, 12, 24 and is released six frames later. A deed that
    // calls pass() itself adds frames which the limit does not count.
    for (int i = 0; i < seconds * 60; ++i) {
      if (isDone()) return;
      if (i % 12 == 0) deed();
      if (i % 12 == 6) letGo();
      frame();
    }
    const auto window = WindowLayer::innermost();
    FAIL() << what << " never ends: " << engine::scenes::active()->name() << ", pad " << pad_
           << ", window " << (window ? window->object().name : "none") << ", state "
           << (GameManager::Instance ? int(run().screenState) : -1);
  }
  void until(const char* what, int seconds, const std::function<bool()>& isDone) {
    until(what, seconds, isDone, [] {});
  }

  // --- Input ---

  void hold(const std::string& element) {
    held_.push_back(element);
    set(element, true);
  }
  void set(const std::string& element, bool down) {
    if (element == "click") return fake::mouseButton(0, down);
    if (!element.starts_with("pad ")) return fake::key(element, down);
    const std::string button = element.substr(4);
    // A button held when the gamepad went off is dropped silently, so letGo() works whether or not
    // the device is still there.
    if (pad_ < 0) return;
    button.ends_with("trigger") ? fake::padAxis(pad_, button, down)
                                : fake::padButton(pad_, button, down);
  }
  void letGo() {
    for (const std::string& element : held_) set(element, false);
    held_.clear();
  }
  void tap(const std::string& element) {
    hold(element);
    pass(0.1);
    letGo();
    pass(0.1);
  }
  void click(const char* name) {
    if (const auto found = Visitor::find(name)) click(*found);
  }
  // Leaves the mouse button down; it comes up with the caller's next letGo().
  void click(const engine::SceneObject& object) {
    fake::mouseMove(object.get<engine::RectTransform>()->onScreen().centre());
    hold("click");
  }
  // Presses on both devices, as the window may belong to either player. The same holds for
  // goRight() and choose().
  void goBack() {
    hold("Escape");
    hold("pad b");
  }

  // Names controls that leave the screen. Random presses avoid them, so that the players stay to
  // try the rest.
  static bool isWayOut(const engine::SceneObject& object) {
    constexpr std::string_view names[] = {"BackButton", "NextButton", "secondPlayer", "ButLeave"};
    return std::ranges::count(names, object.name) > 0;
  }
  void pressDesk() {
    static constexpr std::array keys{"Return", "Up", "Down", "Left", "Right", "E", "1"};
    const auto controls = engine::findAll<engine::Control>();
    if (controls.empty() || dice_.percentChance(30)) return hold(dice_.pick(keys));
    const engine::SceneObject& object = dice_.pick(controls)->object();
    if (!isWayOut(object)) click(object);
  }
  // Selects a control and uses it, or presses another button.
  void pressPad() {
    // Since "dpup" is listed twice, it is drawn in 2 of 10 cases, the others in 1 of 10.
    static constexpr std::array buttons{
        "a",    "x",      "y",       "dpup",         "dpleft",
        "dpup", "dpdown", "dpright", "leftshoulder", "rightshoulder"};
    // Keeps the same goal over several calls, because each call presses only one button on the way
    // there.
    if (!goal_ || !goal_->isActiveInHierarchy()) {
      const auto controls = engine::findAll<engine::Control>();
      if (!controls.empty()) goal_ = &dice_.pick(controls)->object();
    }
    const char* button = goal_ && !isWayOut(*goal_) ? Visitor::wayTo(goal_) : nullptr;
    // The way ends with "a", which uses the control, so the next call picks a new goal. With no
    // way, or at a way out, the goal is dropped too and a random button is pressed.
    if (!button || button == std::string_view("a")) goal_ = {};
    hold(std::string("pad ") + (button ? button : dice_.pick(buttons)));
  }

  // Both players press random buttons while a window is open.
  void press(double seconds) {
    // A normal round lasts 0.1 seconds, so 20 seconds make 200 rounds. Rounds for the stranger
    // alone wait 0.7 seconds more and stretch the total.
    for (int i = 0; i < seconds * 10 && isInRun() && isAnythingOpen(); ++i) {
      const bool onlyOther = dice_.percentChance(30);
      if (onlyOther) pass(0.7);  // until the owner's last press has had its effect
      const auto owner = ownerOfWindow();
      const int pad = pad_;
      // Requires the gamepad and a split screen, since otherwise it isn't certain that the two
      // devices stand for two players.
      const bool isStranger = onlyOther && owner && pad >= 0 && KeyBinding::isSplitScreen();
      const auto before = isStranger ? ownThings(*owner) : Ledger::Lines();
      if (run().screenState == States::PAUSE) {
        goBack();
      } else {
        // The desk plays for player 0 and the gamepad for player 1. In a window of player 0, a
        // stranger's round therefore leaves the desk silent and presses only the gamepad.
        if (!isStranger || *owner == 1) pressDesk();
        if (!isStranger || *owner == 0) pressPad();
      }
      pass(0.05);
      letGo();
      pass(0.05);
      // If the gamepad was switched during the round, that alone may have altered the window, so
      // nothing is concluded.
      if (!isStranger || pad != pad_) continue;
      EXPECT_EQ(ownerOfWindow(), owner) << "the other one has closed it";
      EXPECT_EQ(difference(before, ownThings(*owner)), "") << "the other one has worked in it";
    }
    letGo();
  }
  void settle() {
    until(
        "a window", 60, [] { return isInRun() && !isAnythingOpen(); },
        [this] {
          if (!isInRun()) return;
          if (PassiveSkillsUI::isActive()) return choosePerk();
          if (run().screenState == States::GAME && DialogueSystem::isOpen()) return talk();
          // Some questions need another answer than the first.
          const int way = WindowLayer::isDialogOpen() ? dice_.range(0, 3) : 0;
          way == 0 ? goBack() : way == 1 ? choose() : goRight();
        });
  }
  // Some answers lead back to the same question. The last one usually ends the dialogue.
  void talk() {
    if (DialogueSystem::isOpenFor(1) && pad_ >= 0)
      return hold(dice_.percentChance(50) ? "pad a" : "pad dpdown");
    const auto& answers = DialogueSystem::Instance->currentButtons;
    if (answers.empty()) return hold("E");
    click((dice_.percentChance(50) ? answers.back() : dice_.pick(answers))->object());
  }
  void goRight() {
    hold("Right");
    hold("pad dpright");
  }
  // Moves the selection to the first card, which must be pressed twice.
  void choosePerk() {
    const auto card = PassiveSkillsUI::Instance->skillsUI.at(0)->GetActivateButton();
    // The operator ?: without a middle part keeps its left side unless that is null. An open
    // question or an unreachable card thus both lead to "a".
    const std::string button =
        (WindowLayer::isDialogOpen() ? nullptr : Visitor::wayTo(&card->object())) ?: "a";
    if (button == "a") return choose();
    hold("pad " + button);
    // Repeats the gamepad's direction on the keyboard, because the perk may be for either player.
    hold(button == "dpup"     ? "Up"
         : button == "dpdown" ? "Down"
         : button == "dpleft" ? "Left"
                              : "Right");
  }
  void choose() {
    hold("Return");
    hold("pad a");
  }

  // --- Places ---

  void prepare() {
    if (!Fading::GameStarted() || GameManager::Instance) return;
    if (isAt("Base")) return click("btn_next");
    if (isAt("world")) return click("Btn_Start");
    if (!isAt("characters")) return;
    const auto screen = engine::findFirst<ChoseCharsManager>();
    const int turn = KeyBinding::Instance->lastActivePlayer();
    if (pad_ >= 0 && !KeyBinding::isSplitScreen()) return click("secondPlayer");
    // Decreases on each test: 60 allows sixty presses, and from 0 on the player moves toward the
    // floor instead.
    if (deeds_[std::size_t(turn)]-- > 0) {
      const auto before = learning();
      const int gems = Prefs::GetInt(keys::gems);
      const std::string chosen = engine::enumName(CharacterClasses(screen->classIndex));
      turn == 0 ? pressDesk() : pressPad();
      pass(0.05);
      letGo();
      pass(0.05);
      if (!isAt("characters")) return;
      auto after = learning();
      const bool isForCompanion =
          ItemsShopManager::Instance->tab == ItemsShopManager::ShopTabs::Pets;
      // Points may turn into levels, but their sum must stay, unless gems were spent or the
      // companion's tab is open.
      if (gems == Prefs::GetInt(keys::gems) && !isForCompanion)
        EXPECT_EQ(before.at(chosen + " all"), after.at(chosen + " all")) << chosen;
      // Overwrites the chosen class with its old values, so the comparison below sees only the
      // others. Choosing for the archer may not touch the warrior.
      for (const auto& [line, count] : before)
        if (line.starts_with(chosen)) after[line] = count;
      EXPECT_EQ(difference(before, after), "") << "while " << turn << " chose for " << chosen;
      return;
    }
    if (!engine::selection::reaches(screen->object())) return goBack();
    if (pad_ < 0 && dice_.percentChance(70)) return switchPad();
    turn == 0 ? click("NextButton") : hold("pad start");
  }

  void use(IUO& thing, int player) {
    static constexpr engine::Vec3 sides[] = {{0, -0.65f, 0}, {0, -1, 0}, {0.65f, 0, 0}, {0, 0, 0}};
    const std::string name(thing.type().name);
    SCOPED_TRACE(fmt::format("{} uses {}", player, name));
    // Tries places around the thing until it takes this hero as its target, ending on the thing
    // itself.
    for (const auto& side : sides) {
      hero(player)->object().position(thing.object().position() + side);
      pass(0.3);
      if (thing.target() == hero(player)) break;
    }
    const bool isThere = thing.target() == hero(player);
    const int pad = pad_;
    tap(player == 0 ? "E" : "pad a");
    pass(0.5);
    // Judged only if the hero was in reach and the gamepad wasn't switched; then the window must
    // belong to whoever opened it.
    if (isThere && ownerOfWindow() && pad == pad_) EXPECT_EQ(ownerOfWindow(), player);
    press(6);
    settle();
  }

  void leaveResult() {
    until(
        "the way home", 60, [] { return isAt("Base"); },
        [this] {
          if (GameManager::Instance && run().ButLeave && run().ButLeave->isUsable())
            click("ButLeave");
          else
            hold("Space");
        });
    pass(0.5);
  }

  std::array<int, 2> deeds_{};  // that each player may still do on the hero screen
  std::vector<std::string> held_;
  Ref<engine::SceneObject> goal_;  // the control that the gamepad is moving to
};

}  // namespace

// Each raid begins and ends in the fortress, as playOwnMap() waits for the way home, so the next
// goDown() can follow. A fatal failure ends the raids, and any failure prevents further seeds.
TEST(SofaEvening, nobodysThingsChangeUnderTheHandsOfTheOther) {
  for (int seed = 1; seed <= amount(4, 40) && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Windows evening{std::uint64_t(seed)};
    for (int raid = 1; raid <= 2 && !HasFatalFailure(); ++raid) {
      evening.goDown();
      evening.choosePerks();
      evening.fallAndRise();
      evening.restart();
      evening.choosePerks();
      evening.visitCamp();
      evening.fallAndRise();
      evening.restart();
      evening.goHome();
      evening.playOwnMap();
    }
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  }
}

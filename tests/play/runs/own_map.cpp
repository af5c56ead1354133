/*
 * Plays the game's own maps up to their result screen, steering a test player by the state of the
 * map's scenario. For each map, a function reads completed triggers, scenario variables or the
 * hero's place and returns the next errand; it keeps nothing between calls, so a detour needs no
 * bookkeeping. playOwnMap() runs the frames, and OwnMap picks the function by the map's name.
 * begin() must come before win(), because the errands ask the map that is current, and goHome()
 * needs the result screen.
 */
#include "tests/play/runs/own_map.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/maps/browser.h"
#include "game/maps/placed/object_id.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/result/death_screen.h"
#include "tests/start.h"
#include "tests/visitor.h"

using engine::Vec2;

namespace {

using Errand = std::optional<Player::Errand>;

const QD_ScenarioRuntime& scenario() { return *CustomMapManager::Current()->scenarioRuntime; }

std::string valueOf(const char* variable) {
  QD_ScenarioValue value;
  scenario().TryGetVariableValue(nullptr, QD_VariableScopes::Global, variable, value);
  return QD_ScenarioRuntime::FormatDebugValue(value);
}

bool isOver(const char* trigger) {
  QD_ConditionData condition;
  condition.type = QD_ConditionData::ConditionTypes::TriggerCompleted;
  condition.stringParam = trigger;
  return CustomMapManager::Current()->scenarioRuntime->IsConditionMet(nullptr, condition);
}

// Null if the scenario has no such object. use() doesn't check for that, so its ids must exist at
// the moment of the errand.
engine::Ref<engine::SceneObject> thing(const char* id) {
  engine::Ref<UniqueObjOnScene> found;
  return CustomMapManager::Current()->scenarioRuntime->TryGetUniqueObjectForScenario(id, found)
             ? &found->object()
             : nullptr;
}
Errand use(const char* id) { return {{thing(id)->position(), true}}; }
Errand go(Vec2 place) { return {{place}}; }

// The steps have a fixed order: winch, abbot, ladder, idol. Without the key he first walks to (6,
// 14.5), but east of x = 35 the winch is the goal even without it.
Errand throughTheChapel(const Player& player) {
  const Vec2 here = player.hero()->object().position();
  const bool isInCrypt = here.x > 37 && here.y > 20;
  if (!isOver("bridge"))
    return player.hero()->HasItem("keyIron") || here.x > 35 ? use("winch") : go({6, 14.5f});
  if (!isOver("abbot-falls")) return go({25.5f, 26.5f});
  if (!isInCrypt) return use("ladder-apse");
  return isOver("idol") ? Errand() : go({42, 31});
}

// Between two fights, he pays for a bandage if he can.
Errand strikeTheGong(const Player& player, const char* fight, const char* purse) {
  if (valueOf(fight) == "True") return {};
  // With 50 of 100 HP and a purse of 2 he uses the scales; with 70 HP, or a purse of 1, the gong.
  // The purse is only read if he is hurt, and must then hold a whole number, or stoi throws.
  const bool isHurt = player.hero()->HP < player.hero()->HP_max() * 0.6f;
  return use(isHurt && std::stoi(valueOf(purse)) >= 2 ? "scales" : "gong");
}

Errand throughTheRing(const Player& player) { return strikeTheGong(player, "isFighting", "teeth"); }

Errand throughTheTollHouse(const Player& player) {
  return strikeTheGong(player, "isCalled", "silver");
}

Errand throughTheHouse(const Player&) {
  if (valueOf("isDialDone") != "True") {
    const std::string wanted = valueOf("wanted");
    // Four places, each 3 away from (10.5, 15.5); any word but these three sends him to the one at
    // y = 18.5.
    return go(wanted == "east"    ? Vec2{13.5f, 15.5f}
              : wanted == "south" ? Vec2{10.5f, 12.5f}
              : wanted == "west"  ? Vec2{7.5f, 15.5f}
                                  : Vec2{10.5f, 18.5f});
  }
  if (!isOver("fires")) return use(thing("burning-1")->isActive() ? "lever-3" : "lever-1");
  if (valueOf("isSandDone") != "True")
    return std::stoi(valueOf("sand")) > 0 ? go({45.5f, 6}) : use("glass");
  return use("scales");
}

Errand downTheWell(const Player&) {
  return isOver("trespass") ? go({30, 16.5f}) : use("ladder-well");
}

struct Guide {
  const char* title;
  Errand (*errand)(const Player&);
  const char* choice;
};
// The order must be that of OwnMap::Name, whose value is the index here.
constexpr Guide guides[] = {{"The Drowned Chapel", throughTheChapel, ""},
                            {"Grubnak's Ring", throughTheRing, "bandage"},
                            {"The Astronomer's House", throughTheHouse, "shadow"},
                            {"The Flooded Well", downTheWell, ""},
                            {"The Toll House", throughTheTollHouse, "heal"}};

}  // namespace

std::string playOwnMap(Player& player, double minutes,
                       const std::function<void(const Player&)>& look) {
  for (int frame = 0; frame < minutes * 3600; ++frame) {
    player.play();
    engine::Game::current()->frame();
    if (look) look(player);
    if (!DeathScreenNew::isOpen()) continue;
    // The death screen also ends a won map, so the hero's life decides. It is read before the
    // waiting frames below, which therefore can't change the answer.
    const bool hasWon = player.hero() && player.hero()->alive;
    for (int i = 0; i < 1800 && !GameManager::Instance->ButLeave->isUsable(); ++i) {
      player.play();
      engine::Game::current()->frame();
    }
    return hasWon ? "" : "he died";
  }
  const Vec2 here = player.hero()->object().position();
  return fmt::format("still {} at {:.1f}, {:.1f}", player.doing(), here.x, here.y);
}

void OwnMap::begin() const {
  Visitor visitor(Visitor::With::Mouse);
  visitor.use("openMaps");
  const auto rows = engine::findAll<QD_CustomMapButtonPreview>();
  // The name's number is also the index of the map's row; the title check below catches a list in
  // another order.
  ASSERT_GT(rows.size(), std::size_t(name_));
  visitor.point(rows[std::size_t(name_)]->get<engine::RectTransform>()->onScreen().centre());
  const std::string title = Visitor::find("Txt_Title")->get<engine::Label>()->text();
  ASSERT_TRUE(title.ends_with(guides[int(name_)].title)) << title;
  visitor.use("Btn_Start");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
}

std::string OwnMap::win(double minutes, const std::function<void(const Player&)>& look) const {
  const Guide& guide = guides[int(name_)];
  Player player;
  player.errand = [&] { return guide.errand(player); };
  player.choice = [&] { return guide.choice; };
  return playOwnMap(player, minutes, look);
}

void OwnMap::goHome() const {
  Visitor(Visitor::With::Mouse).use("ButLeave");
  ASSERT_TRUE(arrivesAt("Base"));
  engine::Game::current()->run(1);
}

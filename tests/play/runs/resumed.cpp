/*
 * Describes a place as lists of text lines, ends the game, resumes it from the same folder and
 * expects the same lines again. One list holds the records that saving produces, with monster
 * strengths and hero skills, and the other holds what can be seen on the floor. The order of
 * objects may change between two starts, so lines are sorted before they are compared. The helpers
 * read the global managers, so a place must be loaded before they are called.
 */
#include "tests/play/runs/resumed.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/render/light.h"
#include "engine/scene/scene.h"
#include "game/dungeon/furnishing/floor_litter.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/json_helper.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/monsters/saveable.h"
#include "game/persistence/dungeon_saving.h"
#include "game/persistence/records.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/saved_run.h"

using engine::Ref;

namespace resumed {

GameManager& run() { return *GameManager::Instance; }
Generation& generator() { return *GenerationManager::Instance->GEN; }
int errors() { return engine::log::count(engine::log::Level::Error); }

// Returns a copy, so that equip() can raise the quality without changing the loaded resource.
Ref<SO_Item> make(const char* name) {
  return Character::ItemCopy(engine::resources::find<SO_Item>(name));
}

void equip(const Ref<Character>& hero) {
  // EquipItem() isn't told whose gear it is, so the inventory must be switched to this hero first.
  // This matters when several heroes are equipped in turn.
  run().Inventory->SetCharacter(hero);
  for (const char* name : {"barbute", "chainMail", "fireRing"}) {
    const auto gear = engine::as<SO_ItemEquip>(make(name));
    gear->ChangeQuality(Qualities::EPIC4, true, true);
    run().Inventory->EquipItem(gear);
  }
  for (const char* name : {"silver", "mace", "healthPotion", "healthPotion", "bread"})
    hero->AddItem(make(name), {}, false, false);
  // Asks for a new offer in each round, after the previous perk was added. at(0) throws if nothing
  // is offered.
  for (int i = 0; i < 3; ++i) hero->AddPassiveSkill(hero->GetRandomPerks(1).at(0));
  hero->SetPerksCounter(3);
}

// Returns the monsters' strength, and what the tower has changed in the heroes.
static Lines strengths() {
  Lines lines;
  for (const auto& mob : engine::findAll<Mob>())
    if (const auto saving = mob->get<SavingObject>();
        saving && saving->active && mob->alive && mob->lvl > 0)  // otherwise, it isn't set up yet
      lines.push_back(fmt::format("{} of level {}: {:.3f} {:.3f} {:.1f} {} {}", mob->creatureID,
                                  mob->lvl, mob->hp_reg, mob->st_reg, mob->ST_max(), mob->XP_price,
                                  mob->Armor));
  for (const auto& hero : run().playerList)
    for (const auto slot :
         {SkillType::SpeedAttack, SkillType::StrengthSkill, SkillType::SpecialSkill})
      lines.push_back(
          hero->object().name + " has " +
          engine::resources::pathOf(*hero->get<PlayerController>()->GetSkill(slot)->skill));
  return lines;
}

// Returns what a save would contain now, with one line for each record.
static Lines savedTexts() {
  const auto saving = engine::findFirst<DungeonSaving>();
  // Saving comes first because it fills the records that are read below.
  if (run().location == Locations::_shop)
    saving->SaveStaticLocation("test_");
  else
    saving->SaveFloor(true, -1, "test_");
  Lines lines = strengths();
  // Takes the records by value, so the rounding changes copies and not what the game holds.
  const auto add = [&](auto records) {
    for (auto& record : records) {
      record.rotation = {.z = std::round(record.rotation.degrees())};  // saved as sines, so inexact
      lines.push_back(engine::json::save(record));
    }
  };
  add(saving->DO);
  add(saving->DO_mob);
  add(saving->DO_traders);
  Dung record = *saving->dung;
  record.rotation = {.z = std::round(record.rotation.degrees())};
  record.rotSecChar = std::round(record.rotSecChar);
  record.showedPerks.clear();  // they appear a moment later
  record.petHealth = 0;        // like the companion
  lines.push_back(engine::json::save(record));
  lines.push_back(JsonHelper::ToJson(saving->inv));
  return lines;
}

Lines sights() {
  Lines lines;
  const auto add = [&](const std::string& what, engine::Vec2 at) {
    // The small shift keeps common positions off the limits of rounding. Without it, 2.2499 would
    // give 2.2 and 2.2501 would give 2.3; with it, both give 2.3.
    lines.push_back(fmt::format("{} at {:.1f}, {:.1f}", what, at.x + 0.003f, at.y + 0.003f));
  };
  for (const auto& piece : generator().litter->pieces()) add("litter", piece.position);
  for (const auto& light : engine::findAll<engine::Light>()) {
    // Flickering lights and those carried by creatures differ from moment to moment, so they can't
    // be compared.
    if (light->flicker == 0 || light->object().getInParents<Creature>()) continue;
    const auto thing = light->object().getInParents<SavingObject>();
    const std::string path = thing ? thing->path : "";
    if (!path.starts_with("Traps/"))
      add("light " + path, light->object().position());  // their brightness varies
  }
  // Needs a generated floor. expectSameAfterResume() checks this before it calls sights().
  const Floor& floor = *generator().floor;
  for (int x = 0; x < floor.GetWidth(); ++x)
    for (int y = 0; y < floor.GetHeight(); ++y)
      if (floor.map(x, y) > c::TileTypes::wall)
        add(engine::enumName(floor.map(x, y)), engine::Int2{x, y});
  return lines;
}

std::string differences(Lines before, Lines after) {
  std::ranges::sort(before);
  std::ranges::sort(after);
  Lines lost, gained;
  // Needs sorted input and respects duplicates: a line that occurs three times before and twice
  // after is reported once as lost.
  std::ranges::set_difference(before, after, std::back_inserter(lost));
  std::ranges::set_difference(after, before, std::back_inserter(gained));
  std::string text;
  const auto list = [&](const char* sign, const Lines& lines, const Lines& others) {
    for (const std::string& line : lines) {
      std::ptrdiff_t same = 0;
      for (const std::string& other : others)
        same = std::max(same, std::ranges::mismatch(line, other).in1 - line.begin());
      // Shows 60 characters of context before the first difference. If 200 characters agree, the
      // excerpt starts at 140; if 20 agree, it starts at 0. Without the maximum, the negative
      // start would become a huge index and substr would throw.
      text += sign + line.substr(std::size_t(std::max<std::ptrdiff_t>(same - 60, 0)), 170) + "\n";
    }
  };
  list("- ", lost, gained);
  list("+ ", gained, lost);
  return text;
}

void play(SavedRun& saved, int frames) {
  Player player;
  for (int frame = 0; frame < frames; ++frame) {
    // Undoes the damage or healing of the last frame: with a maximum of 100, he begins each frame
    // with 97.
    GameManager::localHero()->HP_cur(GameManager::localHero()->HP_max() - 3);
    player.play();
    saved.game->frame();
  }
}

void expectSameAfterResume(SavedRun& saved) {
  const bool hasCells = bool(generator().floor);
  // Both lists must be complete before end(), which destroys the game and all objects in it.
  const Lines texts = savedTexts(), seen = hasCells ? sights() : Lines();
  saved.end();
  ASSERT_TRUE(saved.resume());
  EXPECT_EQ(differences(texts, savedTexts()), "");
  if (hasCells) EXPECT_EQ(differences(seen, sights()), "");
  EXPECT_EQ(errors(), 0);
}

void expectSameAtMoments(std::uint64_t seed, int heroes, int moments, int frames,
                         const char* scene) {
  SavedRun saved(seed);
  saved.begin(scene, 12, heroes);
  ASSERT_EQ(std::ssize(run().playerList), heroes);
  for (const auto& hero : run().playerList) {
    hero->Immortal = true;
    equip(hero);
  }
  make("meat")->CreateDrop(run().playerList[0]->object().position(), true);
  // Each round goes on from the place that the last resume restored, so later rounds also test
  // saves of resumed places.
  for (int moment = 0; moment < moments; ++moment) {
    SCOPED_TRACE(fmt::format("seed {}, {} heroes, moment {}", seed, heroes, moment));
    play(saved, frames);
    expectSameAfterResume(saved);
    EXPECT_EQ(std::ssize(run().playerList), heroes);
  }
}

}  // namespace resumed

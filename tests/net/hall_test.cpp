// A hall whose doors close behind the first hero who enters.
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/altars.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/music.h"
#include "game/heroes/character.h"
#include "game/monsters/bosses/boss_paladin.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

void enterLast(Partner& partner) {
  constexpr engine::Vec3 threshold{18, 7.2f, 0};
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_waterDungBoss", 5);
  engine::SceneObject& hero = GameManager::localHero()->object();
  partner.run(1);
  if (partner.number == 1) hero.position(threshold);
  partner.until(
      "he faces the boss",
      [&] {
        const auto boss = BossAI::InstanceOnFloor;
        return hero.position().y > threshold.y && boss->hp1->object().isActiveInHierarchy() &&
               boss->_creature->lockAsTarget;
      },
      10);
  const std::string title = FloorMessages::Instance->rich_messageText->text();
  if (title.find(BossAI::InstanceOnFloor->_creature->creatureLocalizedName.text()) == title.npos)
    throw std::runtime_error("he reads: " + title);
  partner.until(
      "he hears the music of the fight",
      [] { return MusicController::Instance->MusicState == MusicController::MUSIC_STATE::BOSS; },
      3);
  partner.meet("all face the boss",
               std::to_string(GameManager::Instance->mobsGo.size()) + " must fall");
  hero.position(BossAI::InstanceOnFloor->object().position() - engine::Vec3{0, 1});
  engine::as<BossAI_Paladin>(BossAI::InstanceOnFloor)->RockEvent();
  partner.until(
      "his circle turns him to stone", [] { return GameManager::localHero()->pert > 0; }, 5);
  const auto bar = BossAI::InstanceOnFloor->hp1;
  if (partner.number == 0) BossAI::InstanceOnFloor->_creature->SetDamage(DamageStruct(1e6f));
  partner.until("his bar goes with him", [&] { return !bar->object().isActiveInHierarchy(); });
  partner.meet("all have seen him fall");
}

// One hero robs the hall while his friend is at the entrance. Both must be inside afterwards.
void rob(Partner& partner, int robber) {
  meetInRoom(partner, 2);
  goDownTogether(partner, "subLocMini_altarLair", 5);
  GameManager::localHero()->Immortal = true;
  partner.run(1.5);
  const engine::Ref<UO_Altar> altar = engine::findFirst<UO_Altar>();
  const engine::Vec2 middle = altar->object().position();
  engine::SceneObject& hero = GameManager::localHero()->object();
  if (partner.number == robber) {
    hero.position(altar->object().position() - engine::Vec3{0, 1.5f, 0});
    partner.run(0.5);
    altar->UO->OnUse();
    partner.run(0.5);
    const auto things = engine::findAll<Container>();
    const auto chest = std::ranges::find(things, Container::ContainerType::Chest,
                                         [](const auto& thing) { return thing->containerType; });
    (*chest)->SetDamage(999, false, false, &hero);
  }
  partner.until(
      "the doors close", [] { return !engine::findFirst<UO_Door>()->opened; }, 10);
  partner.run(0.2);
  if (distance(engine::Vec2(hero.position()), middle) > 3)
    throw std::runtime_error("he stands outside");
  partner.meet("both are inside");
}

void hostRobs(Partner& partner) { rob(partner, 0); }
void guestRobs(Partner& partner) { rob(partner, 1); }

}  // namespace

TEST(SharedHall, leavesNobodyOutside) {
  for (const auto deed : {enterLast, hostRobs, guestRobs})
    EXPECT_EQ(playInStep(options, {deed, deed}), "");
}

#include "game/monsters/companion.h"
#include "tests/fight.h"

TEST_F(Fight, knowsItsLastingPetsAndWhatItSummoned) {
  using enum MobPet::companionTypes;
  const auto master = enter({});
  const auto follower = [](MobPet::companionTypes type, const char* id) {
    const auto object = engine::createObject(id);
    object->setActive(false);
    MobPet& pet = object->add<MobPet>();
    pet.companionType = type;
    pet.creatureID = id;
    return object;
  };
  master->Pets = {
      follower(mercenary, "guard"), follower(temp, "rat"), {}, follower(constantPet, "dog")};
  const auto pets = master->GetRealPets();
  ASSERT_EQ(pets.size(), 2u);
  EXPECT_EQ(pets[0]->creatureID, "guard");
  EXPECT_EQ(pets[1]->creatureID, "dog");

  master->SpawnedMobs = {{}, follower(summon, "skeleton")};
  EXPECT_TRUE(master->CheckSpawnedPet(follower(summon, "skeleton")));
  EXPECT_FALSE(master->CheckSpawnedPet(follower(summon, "dog")));
}

// What equipment does to a hero, how it looks, and that nothing remains when it is taken off.
#include <gmock/gmock.h>

#include <set>

#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "game/items/item_effect.h"
#include "tests/heroes/heroes.h"

struct Wearing : HeroArena {
  void select(Character& hero, int index) {
    bag.SetCharacter(&hero);
    bag.selectedIndex = index;
    bag.EquipThisItemButton();
  }
  static std::string nameOf(const engine::Ref<engine::Sprite>& part) {
    return part->isEnabled() && part->picture ? part->picture->name : "";
  }
};

TEST_F(Wearing, aFoundSwordIsPutOnSeenAndFelt) {
  Character& warrior = hero();
  const float fists = float(warrior.DamageFull());
  warrior.AddItem(item("gladius"), {}, true, false);  // 2 to 4 damage
  ASSERT_TRUE(warrior.Weapon);
  EXPECT_TRUE(warrior.inventory.empty());
  EXPECT_EQ(nameOf(warrior.RightHandSprite), "gladius");
  for (int i = 0; i < 20; ++i) {
    const float more = float(warrior.DamageFull()) - fists;
    EXPECT_GE(more, 2);
    EXPECT_LE(more, 4);
  }

  warrior.AddItem(item("mace"), {}, true, false);  // goes into the bag, because the hand is full
  ASSERT_EQ(warrior.inventory.size(), 1u);
  select(warrior, 0);
  EXPECT_EQ(warrior.Weapon->Name, "mace");
  EXPECT_EQ(warrior.inventory[0]->Name, "gladius");
  bag.UnequipItem(EquipmentSlots::Weapon);
  EXPECT_FALSE(warrior.Weapon);
  EXPECT_EQ(warrior.inventory.size(), 2u);
  EXPECT_FLOAT_EQ(float(warrior.DamageFull()), fists);
}

TEST_F(Wearing, armourHidesWhatIsBelow) {
  Character& warrior = hero();
  EXPECT_EQ(nameOf(warrior.HeadSprite), "warrior");
  for (const char* name : {"barbute", "chainMail", "vikingShield"})
    warrior.AddItem(item(name), {}, false, false);
  EXPECT_EQ(nameOf(warrior.HeadSprite), "");
  EXPECT_EQ(nameOf(warrior.HeadSprite_Helmet), "item_barbute");
  EXPECT_EQ(nameOf(warrior.BodySprite_Armor), "item_chainMail");
  EXPECT_EQ(nameOf(warrior.LeftHandSprite), "item_vikingShield");
  EXPECT_FLOAT_EQ(float(warrior.ArmorDefence()), 28 + 34 + 26);
  EXPECT_FLOAT_EQ(warrior.BlockDefence(), 0.5f);
}

TEST_F(Wearing, everyClassKeepsItsFaceUnderAHelmet) {
  std::set<std::string> faces;
  for (const char* name :
       {"Heroes/CharacterWarrior", "Heroes/CharacterArcher", "Heroes/CharacterWizard",
        "Heroes/CharacterHunter", "Heroes/CharacterBerserker", "Heroes/CharacterNecromancer"}) {
    Character& one = hero(name);
    const std::string ownHead = nameOf(one.HeadSprite);
    const auto seen = [&] { return nameOf(one.HeadSprite) + nameOf(one.HeadSprite_Hair); };
    EXPECT_EQ(seen(), ownHead);
    one.AddItem(item("pointyHat"), {}, false, false);
    EXPECT_EQ(seen(), ownHead) << "under a hat";
    bag.SetCharacter(&one);
    bag.UnequipItem(EquipmentSlots::Head);
    one.AddItem(item("lightHelm"), {}, false, false);
    EXPECT_NE(seen(), ownHead);
    faces.insert(seen());
    bag.UnequipItem(EquipmentSlots::Head);
    EXPECT_EQ(seen(), ownHead);
  }
  EXPECT_EQ(faces.size(), 6u);
}

TEST_F(Wearing, someArmourTakesPotionsOfItsKindAwayWithIt) {
  Character& warrior = hero();
  const auto healing = [](float value, float seconds) {
    const auto buff = engine::makeAsset<Buff>();
    buff->buffType = BuffTypes::HP_reg;
    buff->Passive = seconds == 0;
    buff->value(value);
    buff->time(seconds);
    return buff;
  };
  const auto effect = engine::makeAsset<ItemEffectArmor>();
  effect->effect = ArmorEffect::_addEffect;
  effect->effectBuff = healing(10, 0);
  effect->zeroingOnRemove = true;
  const auto mail = engine::as<SO_ItemBody>(Character::ItemCopy(item("chainMail")));
  mail->effects = {effect};
  warrior.inventory.push_back(mail);
  select(warrior, 0);
  warrior.AddEffect(healing(2, 0));  // from another item
  warrior.AddEffect(healing(5, 60));
  EXPECT_EQ(warrior.hpReg_mod, 17);
  bag.UnequipItem(EquipmentSlots::Body);
  EXPECT_EQ(warrior.hpReg_mod, 2);
}

TEST_F(Wearing, healthOfArmourGoesWithItButNotWhenHeChangesIt) {
  Character& warrior = hero();
  const float own = warrior.HP_max();
  for (int mails = 0; mails < 2; ++mails) {
    const auto effect = engine::makeAsset<ItemEffectArmor>();
    effect->effect = ArmorEffect::_addEffect;
    effect->effectBuff = engine::makeAsset<Buff>();
    effect->effectBuff->buffType = BuffTypes::HP_mod;
    effect->effectBuff->Passive = true;
    effect->effectBuff->value(50);
    const auto mail = engine::as<SO_ItemBody>(Character::ItemCopy(item("chainMail")));
    mail->effects = {effect};
    warrior.inventory.push_back(mail);
  }
  select(warrior, 0);
  warrior.HP = own + 50;
  select(warrior, 0);
  EXPECT_EQ(warrior.HP, own + 50);
  bag.UnequipItem(EquipmentSlots::Body);
  EXPECT_EQ(warrior.HP, own);
}

TEST_F(Wearing, bothHandsForTheGreatWeapon) {
  Character& warrior = hero();
  warrior.AddItem(item("roundShield"), {}, false, false);
  const auto great = engine::as<SO_ItemWeapon>(Character::ItemCopy(item("warHammer")));
  great->gripType = WeaponGrip::TwoHanded;
  warrior.inventory.push_back(great);
  select(warrior, 0);
  EXPECT_EQ(warrior.Weapon, great);
  EXPECT_FALSE(warrior.Shield);
  ASSERT_EQ(warrior.inventory.size(), 1u);
  EXPECT_FALSE(warrior.LeftHandSprite->isEnabled());
  EXPECT_EQ(warrior.get<engine::Animator>()->layerWeight(4), 1);

  select(warrior, 0);  // equips the shield again
  EXPECT_FALSE(warrior.Weapon);
  EXPECT_EQ(warrior.Shield->Name, "roundShield");
  EXPECT_EQ(warrior.get<engine::Animator>()->layerWeight(4), 0);
}

TEST_F(Wearing, arrowsHangOnTheBackAndAllElseInTheHand) {
  Character& archer = hero("Heroes/CharacterArcher");
  const std::string empty = nameOf(archer.LeftHandSprite);
  for (const char* name : {"bundle", "spellBook", "bundle"}) {
    archer.inventory = {Character::ItemCopy(item(name))};
    select(archer, 0);
    ASSERT_EQ(archer.Shield->Name, name);
    const std::string picture = archer.Shield->EquipSprite->name;
    const bool isQuiver = archer.Shield->EquipSlot == EquipmentSlots::Arrows;
    EXPECT_EQ(nameOf(archer.LeftHandSprite), isQuiver ? empty : picture);
    EXPECT_EQ(nameOf(archer._bodyParts_ArcherQuiver), isQuiver ? picture : "");
  }
}

TEST_F(Wearing, berserkerFightsWithTwoWeapons) {
  Character& berserker = hero();
  berserker.charClass = CharacterClasses::BERSERKER;
  for (const char* name : {"gladius", "mace", "warAxe"}) {
    berserker.inventory.push_back(Character::ItemCopy(item(name)));
    select(berserker, 0);
  }
  EXPECT_EQ(berserker.Weapon->Name, "gladius");
  EXPECT_EQ(berserker.ShieldWeapon->Name, "warAxe");
  ASSERT_EQ(berserker.inventory.size(), 1u);
  EXPECT_EQ(berserker.inventory[0]->Name, "mace");
  EXPECT_EQ(nameOf(berserker.LeftHandSprite), "battle-axe");
  EXPECT_TRUE(berserker.LeftHandSprite->flipX);

  bag.UnequipItem(EquipmentSlots::Shield);
  EXPECT_FALSE(berserker.Shield);
  EXPECT_FALSE(berserker.ShieldWeapon);
  EXPECT_EQ(berserker.equiped.size(), 1u);
}

TEST_F(Wearing, ringsNeedTheirSlots) {
  Character& warrior = hero();
  const auto ring = item("plainRing");
  warrior.AddItem(ring, {}, false, false);
  EXPECT_FALSE(warrior.Ring1);
  FileBasedPrefs::SetInt("bld_jeweler", 2);
  for (int i = 0; i < 3; ++i) warrior.AddItem(ring, {}, false, false);
  EXPECT_TRUE(warrior.Ring1);
  EXPECT_TRUE(warrior.Ring2);
  EXPECT_EQ(warrior.inventory.size(), 2u);
}

TEST_F(Wearing, ringsOfSteelAndFlamesProtect) {
  Character& warrior = hero();
  const auto put = [&](const char* name) {
    warrior.EquipArtifact(engine::clone(item<ItemEffectArtifact>(name)));
  };
  put("Ring Effect - Steel");
  frames(50 * 25);  // the effect takes time to grow
  ASSERT_GT(warrior.GetBonusHP(), 7);
  const auto shell = warrior.ringEff_shieldAddHP_Go;
  ASSERT_TRUE(shell && shell->isActive());

  put("Ring Effect - Flames");
  Mob& rat = monster({0.8f, 0});
  run.mobsAI = {engine::as<AIController>(rat.ctrl)};
  const float before = warrior.HP;
  warrior.SetDamage(60, plain());
  EXPECT_EQ(warrior.HP, before);
  EXPECT_FALSE(shell->isActive());
  EXPECT_LT(rat.HP, 95);
}

// Puts every item of the game on and takes it off again, in every quality.
TEST_F(Wearing, nothingStaysOfWhatIsTakenOff) {
  FileBasedPrefs::SetInt("bld_jeweler", 1);
  Character& warrior = hero();
  const auto bare = numbersOf(warrior);
  const auto gear = engine::resources::all<SO_ItemEquip>();
  ASSERT_GT(gear.size(), 30u);
  for (const auto& model : gear)
    for (int quality = 0; quality <= 4; ++quality) {
      const auto own = engine::as<SO_ItemEquip>(Character::ItemCopy(model));
      own->ChangeQuality(Qualities(quality), true, true);
      own->curseEffects = {item<ItemEffectCurse>("Curse - Open Wounds")};
      bag.SetCharacter(&warrior);
      bag.EquipItem(own);
      for (const auto slot : {EquipmentSlots::Rings, EquipmentSlots::Head, EquipmentSlots::Body,
                              EquipmentSlots::Shield, EquipmentSlots::Weapon})
        bag.UnequipItem(slot);
      warrior.inventory.clear();
      for (const auto& [name, value] : numbersOf(warrior))
        EXPECT_NEAR(value, bare.contains(name) ? bare.at(name) : 0, 1e-3)
            << name << " after " << model->Name << " of quality " << quality;
    }
}

TEST_F(Wearing, oneOfTwoEqualItemsStillWorksWhenTheOtherIsTakenOff) {
  Character& warrior = hero();
  const auto lenses = item<ItemEffectArtifact>("Artifact Effect - Clear View");
  const auto reach = item<Buff>("LongReach");
  const auto numbers = [&] {
    return std::array{warrior.ViewModReducePercent, warrior.rangeMod, warrior.attackDistanceMod};
  };
  const auto equals = [](const auto& expected) {
    return testing::Pointwise(testing::FloatNear(1e-4f), expected);
  };
  const auto put = [&] { warrior.EquipArtifact(lenses), warrior.AddEffect(reach); };
  const auto take = [&] { warrior.UnequipArtifact(lenses), warrior.RemoveEffect(reach); };
  const auto bare = numbers();
  put();
  const auto one = numbers();
  EXPECT_THAT(one, testing::Not(equals(bare)));
  put();
  take();
  EXPECT_THAT(numbers(), equals(one));
  take();
  EXPECT_THAT(numbers(), equals(bare));
}

TEST_F(Wearing, bonusesForCompanionsAreNotTakenFromTheHero) {
  Character& warrior = hero();
  const auto effect = engine::makeAsset<ItemEffectArmor>();
  effect->effect = ArmorEffect::_addEffect;
  effect->effectBuff = item<SO_ItemUsable>("ironPotion")->effect;
  effect->useEffectToPets = effect->ignorePlayer = effect->zeroingOnRemove = true;
  const auto helmet = engine::makeAsset<SO_ItemHead>();
  helmet->effects = {effect};
  warrior.AddEffect(effect->effectBuff);
  warrior.EquipItem(helmet);
  warrior.UnequipItem(helmet);
  EXPECT_TRUE(warrior.BuffsContainsType(effect->effectBuff->buffType));
}

TEST_F(Wearing, goldAndExperienceComeWithWhatIsWorn) {
  Character& warrior = hero();
  const auto helmet = engine::makeAsset<SO_ItemHead>();
  for (const ArmorEffect kind : {ArmorEffect::addGoldPercent, ArmorEffect::addXpPercent}) {
    helmet->effects.push_back(engine::makeAsset<ItemEffectArmor>());
    helmet->effects.back()->effect = kind;
  }
  const auto curse = engine::makeAsset<ItemEffectCurse>();
  curse->Type = ItemEffectCurse::CurseTypes::CoinsPrice;
  curse->value = 1;
  helmet->curseEffects = {curse};
  const auto ring = engine::makeAsset<ItemEffectArtifact>();
  ring->effect = ArtifactEffects::RingGold_CoinsMagnetAndBonus;
  ring->customLvls = {{2, 0, 0, {}}, {4.9f, 0, 0, {}}};
  ring->customLvl = 1;
  warrior.EquipItem(helmet);
  warrior.EquipArtifact(ring);
  EXPECT_EQ(warrior.GetPassiveParam(PerkEffectTypes::params_coinsModPercent), 10);
  EXPECT_EQ(warrior.GetPassiveParam(PerkEffectTypes::params_xpMod), 10);
  EXPECT_EQ(warrior.coinsPrice, 3);
}

TEST_F(Wearing, everyKindOfArtifactComesAndGoes) {
  Character& warrior = hero();
  const auto bare = numbersOf(warrior);
  for (const auto& member : engine::enumTable<ArtifactEffects>().members) {
    const auto artifact = engine::makeAsset<SO_ItemTrash>();
    artifact->Artifact = true;
    const auto effect = engine::makeAsset<ItemEffectArt_RingSkill>();
    effect->effect = ArtifactEffects(member.value);
    effect->targetStat = CharacterStats::STR;
    effect->customLvls.assign(3, {10, 3, 0, {}});
    effect->effectBuff = engine::makeAsset<Buff>();
    artifact->ArtEffects = {effect};
    warrior.Art1 = artifact;
    warrior.EquipArtifact(artifact);
    warrior.UnequipArtifact(artifact);
    for (const auto& [name, value] : numbersOf(warrior))
      EXPECT_NEAR(value, bare.contains(name) ? bare.at(name) : 0, 1e-4)
          << name << " after " << member.name;
  }
}

TEST_F(Wearing, aBonusOfTwoArtifactsStaysWithTheSecond) {
  Character& warrior = hero();
  const auto map = engine::makeAsset<ItemEffectArtifact>();
  map->effect = ArtifactEffects::_Minimap;
  for (auto* slot : {&warrior.Art1, &warrior.Art2}) {
    *slot = engine::makeAsset<SO_ItemTrash>();
    (*slot)->Artifact = true;
    (*slot)->ArtEffects = {map};
    warrior.EquipArtifact(*slot);
  }
  warrior.UnequipArtifact(warrior.Art1);
  warrior.Art1 = {};
  EXPECT_TRUE(warrior.art_Minimap);
  warrior.UnequipArtifact(warrior.Art2);
  EXPECT_FALSE(warrior.art_Minimap);
}

TEST_F(Wearing, aurasWeakenTheMonstersAround) {
  Character& warrior = hero();
  warrior.nextAuraTick = 0;
  warrior.ring_Aura_enemiesSlow = 25;
  warrior.zombieStench = true;
  warrior.terrorValue = 1;
  Mob& near = monster({1, 0});
  Mob& far = monster({6, 0});
  for (Mob* mob : {&near, &far}) run.mobsAI.push_back(mob->get<AIController>());
  frames(3);
  for (int i = 0; i < 800; ++i) {
    ASSERT_TRUE(near.BuffsContainsType(DebuffTypes::ZombieStenchDebuff)) << i;
    ASSERT_TRUE(near.BuffsContainsType(DebuffTypes::TerrorDebuff)) << i;
    ASSERT_FLOAT_EQ(near.ctrl->speed_modSlowly, 0.75f) << i;
    frames(1);
  }
  EXPECT_TRUE(far.buffsList.empty());
}

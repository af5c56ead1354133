/*
 * Checks that an item written as text and read back is the same item, and that damaged, foreign or
 * excessive texts lose no more than they must. DungeonSaving turns items into records and back,
 * and JSON carries the records between. The fixture rolls items and describes them by two lists,
 * the effects with curses and the numbers, so that items of different classes can be compared
 * alike. Assets found by name are shared, so the tests change copies instead.
 */
#include "engine/assets/resources.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/dead_character.h"
#include "game/items/drop.h"
#include "game/skills/character_skill.h"
#include "game/ui/popups/item_builder.h"
#include "support.h"
#include "tests/items/support.h"

namespace {

using engine::as;
using engine::Ref;
using engine::log::Level;
using engine::resources::all;
using engine::resources::find;

struct ItemText : ItemTest {
  const std::vector<Ref<ItemEffectCurse>> knownCurses = all<ItemEffectCurse>();

  // Defines skills for rings, and a gem with known values.
  ItemText() {
    for (const auto& [path, kind] :
         {std::pair{"Test/slot", ArtifactEffects::RingRainbow_SkillTypeLvls},
          {"Test/skill", ArtifactEffects::RingRainbow_AddSkillLvls}})
      engine::resources::registerAsset(path, "ItemEffectArt_RingSkill", [path = path, kind = kind] {
        auto* effect = new ItemEffectArt_RingSkill;
        effect->path = path;
        effect->effect = kind;
        // Three skills make 0 to 2 the valid indices. The ring test uses 2, and then 3 as the
        // first one beyond.
        for (int i = 0; i < 3; ++i)
          effect->allAvailableSkills.push_back(engine::makeAsset<CharacterSkill>());
        return effect;
      });
    engine::resources::registerAsset("Test/gem", "SO_ItemTrash", [] {
      auto* gem = new SO_ItemTrash;
      gem->savingObjectPath = "Test/gem";
      // With a base of 100 the prices expected below show what quality adds: 250 for quality 1 and
      // 400 for quality 2.
      gem->PriceNormal = 100;
      gem->craftGem_sprites.assign(5, find<SO_Item>("silver")->Icon);
      return gem;
    });
  }

  template <class Kind = SO_Item>
  static Ref<Kind> copyOf(const std::string& name) {
    return as<Kind>(ItemDrop::ItemCopy(find<SO_Item>(name)));
  }

  template <class Kind = SO_Item>
  static Ref<Kind> read(std::string_view text) {
    // For texts that must give an item: at(0) throws if the path is unknown or the count is zero.
    return as<Kind>(DungeonSaving::itemsOf(recordFrom<DungItem>(text)).at(0));
  }

  static std::string textOf(const Ref<SO_Item>& item) {
    return engine::json::save(DungeonSaving::bagRecord(item));
  }

  // Effects with their levels, read from the item.
  static Texts effectsOf(const Ref<SO_Item>& item) {
    Texts names;
    if (const auto gear = as<SO_ItemEquip>(item))
      for (const auto& effect : gear->GetAllEffects()) {
        // Artifact effects carry their level themselves, while the gear keeps the levels of the
        // others in a list. An effect with neither is named without a number.
        const auto own = as<ItemEffectArtifact>(effect);
        const int* level = own ? &own->customLvl : gear->effectsLvl.find(effect);
        names.push_back(effect->name + (level ? " " + std::to_string(*level) : ""));
      }
    // Curses follow the effects, so expected lists have to name them last.
    for (const auto& curse : item->curseEffects) names.push_back(curse->name);
    return names;
  }

  // All other values that can differ between two items of the same asset.
  static std::vector<double> numbersOf(const Ref<SO_Item>& item) {
    std::vector<double> numbers;
    // Turns flags, enums and numbers alike into double, so one list can hold them all. Both items
    // of a comparison must add their values in the same order.
    const auto add = [&](auto... values) { (numbers.push_back(double(values)), ...); };
    add(item->PriceNormal, item->isCursed, item->isLocked, item->wasCreatedInFortress,
        item->uniqueID, item->itemColor.r, item->itemColor.g, item->itemColor.b);
    if (const auto g = as<SO_ItemEquip>(item))
      add(g->Quality, g->initialized, g->upgradeProgress, g->emptySlotsCount,
          g->removedEffectsCount);
    if (const auto w = as<SO_ItemWeapon>(item)) add(w->_damageMin, w->_damageMax);
    if (const auto b = as<SO_ItemBody>(item)) add(b->Armor, b->Armor_alt);
    if (const auto h = as<SO_ItemHead>(item)) add(h->Armor, h->Armor_alt);
    if (const auto s = as<SO_ItemShield>(item)) add(s->Armor, s->DamageDefence);
    if (const auto t = as<SO_ItemTrash>(item)) add(t->Quality);
    return numbers;
  }

  // The dice are the engine's own, so a roll depends on all rolls before it. A curse may be picked
  // twice, and a copy that is cursed from the start stays so even with no curses to add.
  Ref<SO_Item> roll(const Ref<SO_Item>& asset, int quality, int curses) const {
    auto& dice = engine::random();
    const auto item = ItemDrop::ItemCopy(asset);
    item->isLocked = dice.percentChance(50);
    item->wasCreatedInFortress = dice.percentChance(50);
    item->isCursed |= curses > 0;
    while (curses-- > 0) item->curseEffects.push_back(dice.pick(knownCurses));
    if (const auto gem = as<SO_ItemTrash>(item)) gem->CraftGem_SetQuality(Qualities(quality), true);
    if (const auto gear = as<SO_ItemEquip>(item)) {
      gear->ChangeQuality(Qualities(quality), true, true);
      gear->upgradeProgress = dice.range(0, 50);
      gear->removedEffectsCount = dice.range(0, 3);
    }
    return item;
  }
};

}  // namespace

TEST_F(ItemText, everyRolledItemComesBackEqual) {
  const auto assets = all<SO_Item>();
  // Without a lower limit the test would pass with no assets found, since the loop would have
  // nothing to do.
  ASSERT_GE(assets.size(), 60u);
  for (const auto& asset : assets)
    for (int i = 0; i < 30; ++i) {
      // Quality repeats after 5 rounds and the number of curses after 3, so 30 rounds meet each of
      // the 15 pairs twice.
      const auto item = roll(asset, i % 5, i % 3);
      const std::string text = textOf(item);
      const auto back = read(text);
      ASSERT_EQ(effectsOf(back), effectsOf(item)) << text;
      ASSERT_EQ(numbersOf(back), numbersOf(item)) << text;
      // Comparing the texts as well catches a difference in a saved field that the two lists leave
      // out.
      ASSERT_EQ(textOf(back), text);
    }
}

// A round trip would not notice a field renamed or moved in both the writer and the reader. This
// fixed text does, because it has to come back character for character.
TEST_F(ItemText, writerAndReaderAgreeWithATextWrittenByHand) {
  const std::string text =
      R"({"path":"Items/Weapons/gladius","effects":["ItemEffects/Weapons/Weapon Effect - Undead~3"],)"
      R"("count":1,"quality":2,"upgradeProgress":7,"emptySlots":1,"removedEffectsCount":4,)"
      R"("wasCreatedInFortress":false,"curses":["ItemEffects/Curses/Curse - Daze"],)"
      R"("isLocked":true,"uniqueID":-42})";
  const auto sword = read<SO_ItemWeapon>(text);
  EXPECT_EQ(effectsOf(sword), (Texts{"Weapon Effect - Undead 3", "Curse - Daze"}));
  // Reading raises the highest damage from the asset's 4 to 5.6.
  EXPECT_FLOAT_EQ(sword->_damageMax, 5.6f);
  EXPECT_EQ(sword->PriceNormal, 872);
  EXPECT_TRUE(sword->isCursed && sword->isLocked && !sword->useRandomQuality);
  EXPECT_EQ(textOf(sword), text);

  // Applies the same record to the sword again. The bonus must be worked out from the asset, not
  // from the value already raised, and the asset itself must keep its 4.
  DungeonSaving::GetEffects(sword, recordFrom<DungItem>(text));
  EXPECT_FLOAT_EQ(sword->_damageMax, 5.6f) << "reading twice does not strengthen it twice";
  EXPECT_EQ(find<SO_ItemWeapon>("gladius")->_damageMax, 4);
}

TEST_F(ItemText, badEffectTextsCostOnlyThemselves) {
  GameManager::Instance = nullptr;  // a run would roll the missing levels
  // The same effects are read in two ways: from a whole record with curses, and as a bare list.
  // For the gladius an old folder is ignored, the first of two Undead entries counts, an armour
  // effect is dropped, and level 2000000000 becomes 4.
  const struct {
    const char* item;
    Texts saved, fromRecord, fromPeer;
  } cases[] = {
      {"gladius",
       {"Old/Weapon Effect - Undead~2", "lost~1", "Armor Effect - Gold~1",
        "Weapon Effect - Undead~4", "Weapon Effect - Stun~x", "Weapon Effect - Giants~2000000000",
        "", "~"},
       {"Weapon Effect - Undead 2", "Weapon Effect - Stun", "Weapon Effect - Giants 4",
        "Curse - Daze"},
       {"Weapon Effect - Undead 2", "Weapon Effect - Stun", "Weapon Effect - Giants 4"}},
      {"roundShield",
       {"Weapon Effect - Stun~1", "Armor Effect - Gold~-7"},
       {"Armor Effect - Gold 0", "Curse - Daze"},
       {"Armor Effect - Gold 0"}},
      {"fireRing",
       {"lost~1", "Curse - Daze~1", "Old/Ring Effect - Mana~2000000000"},
       {"Ring Effect - Mana 4", "Curse - Daze"},
       {"Ring Effect - Mana 4"}},
      {"plainRing",
       {"Ring Effect - Mana~1", "Ring Effect - Speed", "Ring Effect - Health~1"},
       {"Ring Effect - Mana 1"},
       {"Ring Effect - Mana 1", "Ring Effect - Speed 0", "Ring Effect - Health 1"}},
      {"plainRing",
       {"Ring Effect - Mana~1", "Ring Effect - Speed~x", "Ring Effect - Health~1"},
       {"Ring Effect - Mana 1", "Ring Effect - Speed 0", "Ring Effect - Health 1", "Curse - Daze"},
       {"Ring Effect - Mana 1"}},
  };
  // With plainRing the two ways stop at different places. A level left out ends the reading of the
  // record, curses included, while an unreadable level ends the bare list after Mana.
  for (const auto& c : cases) {
    // Of the three curses only Daze is expected: the first name is unknown and the second belongs
    // to an effect that is no curse.
    const DungItem saved{.path = c.item,
                         .effects = c.saved,
                         .count = 1,
                         .quality = 4,
                         .curses = {"lost", "Ring Effect - Mana", "Old/Curse - Daze"}};
    EXPECT_EQ(effectsOf(DungeonSaving::itemsOf(saved).at(0)), c.fromRecord);
    EXPECT_EQ(
        effectsOf(DungeonSaving::SetOnlyEffects(copyOf(c.item), Qualities::LEGENDARY5, c.saved)),
        c.fromPeer);
  }
  // A ring effect holds its level itself, so reading one has to work on a copy. The shared asset
  // must still be at 0.
  EXPECT_EQ(find<ItemEffectArtifact>("Ring Effect - Mana")->customLvl, 0);
}

TEST_F(ItemText, defaultEffectsAndOldCursesStay) {
  const auto hood = copyOf<SO_ItemHead>("hood");
  // The hood now has Gold from the start. The saved level 4 must not replace it, and the effect
  // ends at 1.
  hood->defaultEffects = {find<ItemEffectArmor>("Armor Effect - Gold")};
  DungeonSaving::SetOnlyCurses(hood, {"Curse - Thirst"});
  // The record names no curses, and that must not remove the one the hood already has.
  DungeonSaving::GetEffects(hood, {.effects = {"Armor Effect - Gold~4"}, .quality = 1});
  EXPECT_EQ(effectsOf(hood), (Texts{"Armor Effect - Gold 1", "Curse - Thirst"}));
  hood->isCursed = false;
  EXPECT_EQ(DungeonSaving::GetCurses(hood), Texts{}) << "a lifted curse";
}

TEST_F(ItemText, ringsRememberTheirSkill) {
  // The last part says what the ring is bound to: a negative number is a kind of skill, as -2 for
  // strength, and one from 0 up is an index into the available skills.
  const Texts texts = {"Test/slot~2~-2", "Test/skill~0~2"};
  const auto ringWith = [](const Texts& effects) {
    return DungeonSaving::SetOnlyEffects(copyOf("plainRing"), Qualities::LEGENDARY5, effects);
  };
  const auto ring = ringWith(texts);
  const auto slot = as<ItemEffectArt_RingSkill>(ring->GetAllEffects().at(0));
  const auto skill = as<ItemEffectArt_RingSkill>(ring->GetAllEffects().at(1));
  EXPECT_EQ(slot->skillSlot, SkillType::StrengthSkill);
  EXPECT_EQ(skill->resultSkill, skill->allAvailableSkills[2]);
  EXPECT_EQ(DungeonSaving::GetEffects(read(textOf(ring))), texts);

  // The lowest int is brought up to -3, the last kind there is. Index 3 lies beyond the three
  // skills, so the ring falls back to 0 and an error is logged.
  EXPECT_EQ(DungeonSaving::GetEffects(ringWith({"Test/slot~0~-2147483648", "Test/skill~0~3"})),
            (Texts{"Test/slot~0~-3", "Test/skill~0~0"}));
  EXPECT_THAT(takeLog(Level::Error), testing::ElementsAre(testing::EndsWith("with index: 3")));
}

TEST_F(ItemText, unknownPathsGiveNothingAndWildNumbersAreClamped) {
  // An item is found by the last part of its path, so a moved folder does no harm. Assets that are
  // no items give nothing, as do counts below 1, and a huge count stops at 999.
  const struct {
    const char* path;
    int count;
    std::size_t copies;
  } cases[] = {{"Items/Potions/antidote", 3, 3},
               {"Moved/antidote", 1, 1},
               {"antidote", 0, 0},
               {"antidote", -1, 0},
               {"antidote", 2'000'000'000, 999},
               {"", 1, 0},
               {"Items/lost", 1, 0},
               {"../../etc/passwd", 1, 0},
               {"Curse - Daze", 1, 0},
               {"Heroes/CharacterWarrior", 1, 0}};
  for (const auto& c : cases)
    EXPECT_EQ(DungeonSaving::itemsOf({.path = c.path, .count = c.count}).size(), c.copies)
        << c.path;

  // Quality, progress and slots are brought into their ranges: 4 at the top of no scale is assumed
  // here, just LEGENDARY5, 0 and 10. Values of the wrong type do not spoil the rest.
  const auto ring = read<SO_ItemRing>(R"({"path":"plainRing", "count":1, "quality":99999999999,
      "effects":7, "upgradeProgress":-3, "emptySlots":2000000000, "isLocked":[]})");
  EXPECT_EQ(ring->Quality, Qualities::LEGENDARY5);
  EXPECT_EQ(ring->upgradeProgress, 0);
  EXPECT_EQ(ring->emptySlotsCount, 10);
  EXPECT_EQ(read<SO_ItemHead>(R"({"path":"hood","count":1,"quality":-9})")->Quality,
            Qualities::COMMON1);
  // A gem treats a quality out of range differently from gear: 5 gives the plain price of 100
  // instead of the highest one.
  for (const auto& [quality, price] : {std::pair{0, 100}, {2, 400}, {5, 100}})
    EXPECT_EQ(DungeonSaving::itemsOf({.path = "Test/gem", .count = 1, .quality = quality})[0]
                  ->PriceNormal,
              price);
}

TEST_F(ItemText, recordsTakeTheShapeOfTheirPlace) {
  const auto gem = roll(find<SO_Item>("Test/gem"), 3, 0);
  // The bag keeps the quality of a gem and the worn record leaves it out. An empty place is
  // written as a record without a path.
  EXPECT_EQ(DungeonSaving::bagRecord(gem).quality, 3);
  EXPECT_EQ(DungeonSaving::wornRecord(gem).quality, 0);
  EXPECT_EQ(DungeonSaving::wornRecord({}).path, "");

  const auto second = engine::makeAsset<SO_ItemShield>();
  // The shield is made from a rolled gladius, and the weapon's effects must not be written as its
  // own.
  second->Init(as<SO_ItemWeapon>(roll(find<SO_Item>("gladius"), 2, 0)));
  EXPECT_EQ(DungeonSaving::GetEffects(second), Texts{});

  // Of the five places only the charm is written. The mace and the antidote are not passive, one
  // place is empty, and the pouch is left out because its buff adds inventory slots.
  const auto charm = copyOf<SO_ItemUsable>("bread"), pouch = copyOf<SO_ItemUsable>("cheese");
  charm->passive = pouch->passive = true;
  charm->count = 2;
  charm->uniqueID = 5;
  pouch->effect = engine::makeAsset<Buff>();
  pouch->effect->buffType = BuffTypes::AddInvSlots;
  EXPECT_EQ(
      DungeonSaving::GetInventoryString({copyOf("mace"), copyOf("antidote"), {}, charm, pouch}),
      R"({"Items":[{"path":"Items/Food/bread","effects":[],"count":2,"quality":0,)"
      R"("upgradeProgress":0,"emptySlots":0,"removedEffectsCount":0,)"
      R"("wasCreatedInFortress":false,"curses":[],"isLocked":false,"uniqueID":5}]})");
}

TEST_F(ItemText, deadHeroDropsWhatCanBeRead) {
  // Two of six texts give a drop, the hood and the gem. An empty text, an empty path and an
  // unknown one are passed over silently, and the one cut short leaves a warning. A missing count
  // does not prevent a drop.
  const auto drops = DungeonSaving::GetDeadCharacterDropsList(
      {.equipment = {R"({"path":"hood","curses":["Curse - Daze"]})", "", R"({"path":)",
                     R"({"path":""})", R"({"path":"lost"})",
                     R"({"path":"Test/gem","quality":1,"curses":["Curse - Daze"]})"}});
  ASSERT_EQ(drops.size(), 2u);
  EXPECT_TRUE(drops[0]->isCursed);
  // The record names a curse for the gem too, but it does not take effect there.
  EXPECT_FALSE(drops[1]->isCursed);
  EXPECT_EQ(drops[1]->PriceNormal, 250);
  EXPECT_THAT(
      takeLog(Level::Warning),
      testing::ElementsAre(testing::StartsWith("SpawnDeadCharacterCorpseDrops equipment parse: ")));
}

TEST_F(ItemText, developersSeeItemsAsDropsHaveThem) {
  using Builder = ItemsMessagePopupItemBuilder;
  const auto sword = find<SO_Item>("rustySword");
  std::set<Qualities> qualities;
  // Sixty tries leave hardly a chance that one of the four qualities fails to turn up. The lowest
  // quality, 0, must not appear.
  for (int i = 0; i < 60; ++i)
    qualities.insert(as<SO_ItemEquip>(Builder::PrepareDebugItem(sword, true))->Quality);
  EXPECT_THAT(qualities,
              testing::ElementsAre(Qualities(1), Qualities(2), Qualities(3), Qualities(4)));
  // Without the roll the item keeps the quality of its asset.
  EXPECT_EQ(as<SO_ItemEquip>(Builder::PrepareDebugItem(sword, false))->Quality,
            as<SO_ItemEquip>(sword)->Quality);
}

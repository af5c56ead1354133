// The camp between two floors: who is there, what they say, and what happens after a robbery.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/text/label.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/zones.h"
#include "game/dungeon/usables/talk.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"
#include "game/ui/inventory/inventory_manager.h"
#include "game/ui/settings/settings_manager.h"
#include "game/ui/sheet/perk_removal.h"
#include "tests/visitor.h"

using engine::Ref;
using engine::Vec2;
using Prefs = FileBasedPrefs;
using With = Visitor::With;

// Fixture for tests that play a headless game in the "_shop" scene. A test writes preferences,
// calls arrive() so that the scene is built from them, finds people by object name and then
// advances game time in steps. Preferences outlive a reload, scene objects don't, so people must
// be looked up again after each arrive().
class CampPeople : public testing::Test {
 protected:
  // Declared first, so it is running before the constructor body touches settings and preferences,
  // and is destroyed only after the references below.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  Ref<DialogueSystem> box;

  // These two values put the trader and the mentor in the camp. theCampGrowsWithItsBuildings
  // lowers them to 0 and 5 to start without either.
  CampPeople() {
    SettingsManager::StaticResetAllSettings();
    Prefs::SetInt(keys::bld_trader, 4);
    Prefs::SetInt(keys::curDeep, 6);
  }
  // Runs after the test body while the game still exists, so an error logged anywhere in a test
  // fails it even if its own expectations held.
  ~CampPeople() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // Loads the scene afresh and renews hero and box, which would otherwise refer to the scene
  // before. Tests that only ask whether objects exist pass a shorter time.
  void arrive(double seconds = 1.5) {
    engine::scenes::load("_shop");
    game.run(seconds);
    hero = GameManager::localHero();
    box = DialogueSystem::Instance;
  }
  static Ref<NPC> person(const char* name) { return engine::findByName(name)->get<NPC>(); }
  // Puts the hero below the person by the given distance; a negative one puts him above, so -1
  // becomes an offset of +1. The short run lets the game notice the new position before the test
  // goes on.
  void stand(const Ref<NPC>& at, float away) {
    hero->object().position(Vec2(at->object().position()) + Vec2{0, -away});
    game.run(0.3);
  }
  // The box is asked first whether it is shown, so the current node isn't read when no talk is
  // open.
  std::string line() const { return box->show ? box->currentNode->name : "closed"; }
  // False both for a person without a cloud and for one whose cloud is hidden.
  static bool hasNews(const Ref<NPC>& npc) {
    return npc->alertCloud && npc->alertCloud->isActive();
  }
};

// Runs each test once per input device. The game belongs to the base class and therefore exists
// before the visitor is created.
class CampPeopleWith : public CampPeople, public testing::WithParamInterface<With> {
 protected:
  const bool pad = GetParam() == With::Gamepad;
  Visitor visitor{GetParam()};

  // By touch the on-screen button must be there to be tapped; the other devices press their key
  // whether or not something is offered.
  void use() {
    GetParam() == With::Touch ? visitor.use("btn_useObject") : visitor.press(pad ? "a" : "E");
    game.run(0.3);
  }
  // Picks an answer by its index from 0. On a gamepad answer(2) means "a" to finish the text, two
  // steps down and "a" again. The fatal assertion leaves only this helper, so the test itself
  // continues after a missing answer.
  void answer(int index) {
    pad ? visitor.press("a") : visitor.use("words");  // skips the typewriter effect
    game.run(1.2);
    ASSERT_LT(index, std::ssize(box->currentButtons));
    for (int i = 0; pad && i < index; ++i) visitor.press("dpdown");
    // Mouse and touch reach a control through its object name, so the wanted button gets one that
    // the visitor can look for.
    box->currentButtons[std::size_t(index)]->object().name = "chosen";
    pad ? visitor.press("a") : visitor.use("chosen");
    game.run(0.3);
  }
};
INSTANTIATE_TEST_SUITE_P(EveryDevice, CampPeopleWith, testing::ValuesIn(Visitor::everyDevice));

// Follows both introductions to the end, then uses each person again: the mentor must turn to
// advice, and the trader must open his shop without repeating himself.
TEST_P(CampPeopleWith, theMentorAndTheTraderIntroduceThemselvesOnce) {
  arrive();
  const auto mentor = person("NPC_mentor"), trader = person("_Trader");
  EXPECT_TRUE(hasNews(mentor));
  stand(mentor, 1);
  use();
  EXPECT_EQ(box->NPC_Name->text(), "MENTOR");
  answer(0);
  EXPECT_EQ(line(), "quarry");
  answer(2);
  EXPECT_EQ(line(), "closed");
  EXPECT_FALSE(hasNews(mentor));
  // Not offered at once, because the next press may still be meant for the last line.
  EXPECT_FALSE(Visitor::find("btn_useObject"));
  // The hero hasn't moved. The talk has to be offered again through time alone.
  game.run(1);
  use();  // without having stepped away
  ASSERT_TRUE(box->show);
  EXPECT_EQ(box->currentNode->graph->name, "Mentor_Advice");
  // At 2.4 the hero is out of reach, which must end the talk without any key and take its text off
  // the screen.
  stand(mentor, 2.4f);
  EXPECT_EQ(line(), "closed");
  EXPECT_FALSE(Visitor::find("words"));

  stand(trader, 1);
  use();
  answer(1);
  EXPECT_EQ(line(), "rent");
  answer(0);
  EXPECT_EQ(line(), "closed");
  // The last answer of the introduction leads straight into trading.
  ASSERT_TRUE(Visitor::find("tradeTab"));
  EXPECT_FALSE(GameManager::Instance->Inventory->activeShopObject->ItemsForTrade().empty());
  visitor.back();
  game.run(0.5);
  // From now on a single use opens the shop, with no answer in between.
  use();
  EXPECT_TRUE(Visitor::find("tradeTab"));
}

// The areas of trader and scales overlap: the hero reaches the scales before the trader's dialogue
// has ended.
TEST_P(CampPeopleWith, serveAHeroWhoStaysAfterATalk) {
  // With the introduction behind him the trader would open his shop at once. His anger gives him a
  // line to say, so there is a talk to walk away from.
  Prefs::SetInt("metTrader", 1);
  Prefs::SetInt(keys::tragerAngry, 1);
  arrive();
  const auto trader = person("_Trader");
  const auto scales = engine::findByName("MoneyScales");
  stand(trader, 1);
  use();
  ASSERT_TRUE(box->show);
  const Vec2 goal = scales->position();
  // Both spots are about equally far from the scales, 0.72 and 0.74, but on different sides of
  // them. At the first the talk still goes on, at the second it ends, so the hero is already at
  // the scales when that happens.
  hero->object().position(goal + Vec2{0.4f, -0.6f});
  game.run(0.3);
  EXPECT_TRUE(box->show);
  hero->object().position(goal + Vec2{-0.65f, -0.35f});
  game.run(0.5);
  EXPECT_FALSE(box->show);
  // The second round shows that closing the window offers the scales again to a hero who hasn't
  // moved.
  for (int visit = 0; visit < 2; ++visit) {
    use();
    ASSERT_TRUE(Visitor::find("BuyGold1")) << visit;
    visitor.back();
    game.run(0.6);
    ASSERT_FALSE(Visitor::find("BuyGold1")) << visit;
  }
}

// Counterpart to the first test, where the mentor's talk came back after a second: here the scales
// lie under the hero's feet as well and must win.
TEST_P(CampPeopleWith, aTalkReturnsOnlyWhereNothingElseIsOffered) {
  arrive();
  const auto mentor = person("NPC_mentor");
  stand(mentor, 1);
  use();
  // Moved during the talk, so the hero doesn't enter their area by walking.
  engine::findByName("MoneyScales")->position(hero->object().position());
  answer(0);
  answer(2);
  ASSERT_EQ(line(), "closed");
  // Longer than the second after which the talk alone would have returned, so the result isn't
  // just a matter of waiting too little.
  game.run(2);
  use();
  EXPECT_TRUE(Visitor::find("BuyGold1"));
}

// After a talk has closed, it stays withheld for a while. This must hold for both players, also
// for the one who arrives during that time.
TEST_F(CampPeople, aTalkIsNotTakenFromAFriendWhoCameMeanwhile) {
  Prefs::SetInt(keys::curCharAlt, 2);
  engine::input::fake::connectPad();
  // A brief first visit, so that the second player can join in a running scene; the next arrival
  // then creates both heroes.
  arrive(0.1);
  KeyBinding::Instance->AutoAddSecondPlayer();
  arrive();
  const auto mentor = person("NPC_mentor");
  const auto second = GameManager::localHero(1);
  ASSERT_TRUE(second);
  // Five units away, so the second hero takes no part in the talk that follows.
  second->object().position(Vec2(mentor->object().position()) + Vec2{0, -5});
  stand(mentor, 1);
  const auto talk = mentor->UO_Dialogue;
  talk->OnUse();
  game.run(0.5);
  ASSERT_TRUE(box->show);
  box->CloseDialog();
  game.run(0.3);
  // The offset is exactly one unit long (0.64 + 0.36 = 1), as close as the first hero stands.
  second->object().position(Vec2(mentor->object().position()) + Vec2{0.8f, -0.6f});
  game.run(0.3);
  // The flag is also the expected result. In the first round, about 0.6 seconds after closing,
  // neither player may be offered the talk; two seconds later both must be.
  for (const bool isRested : {false, true}) {
    for (const Offers& offers : PlayerInputManager::Instance->offers)
      EXPECT_EQ(offers.thing() == talk, isRested);
    game.run(2);
  }
}

TEST_F(CampPeople, aHeroWhoKillsARobbedTraderKeepsTheGoods) {
  Prefs::SetInt("metTrader", 1);
  arrive();
  // The robbery starts a fight, and the hero has to live through it for his goods to be counted.
  hero->Immortal = true;
  const auto trader = person("_Trader");
  stand(trader, 2.5f);
  const auto chest = engine::findByName("TraderChest")->get<Container>();
  // Eight blows of 1 break the chest open. The hero is passed as the one who struck, which makes
  // him the robber.
  for (int blow = 0; blow < 8; ++blow) chest->SetDamage(1, false, false, &hero->object());
  game.run(1);
  // Counts what lies on the floor together with what is carried, so picking something up changes
  // nothing: 5 + 2 becomes 4 + 3.
  const auto goods = [&] { return engine::findAll<ItemDrop>().size() + hero->inventory.size(); };
  const std::size_t taken = goods();
  ASSERT_TRUE(trader->HasUnresolvedStolenLoot());
  // Called directly, so that the end of the trader is tested without the course of a fight.
  // Afterwards nothing may go back to him.
  trader->OnDie({});
  game.run(1);
  EXPECT_EQ(goods(), taken);
}

TEST_F(CampPeople, aLineAboutEmptyShelvesComesOnceAndGoesWithThem) {
  Prefs::SetInt("metTrader", 1);
  arrive();
  const auto trader = person("_Trader");
  const auto shop = trader->object().getInChildren<UO_Shop>();
  stand(trader, 1);
  trader->UO_Other->OnUse();
  game.run(0.5);
  // The nodes are built by RefreshDialogueNodes(), so a change to the stock shows in what he says
  // only after that call.
  shop->SetInventory({});  // as if everything had been bought
  GameManager::Instance->ShowInventory(false, 0, false);
  trader->RefreshDialogueNodes();
  game.run(0.5);
  EXPECT_EQ(trader->NodesList.size(), 1);
  EXPECT_TRUE(hasNews(trader));
  // A single ware is enough for the shop object to be active again after the refresh.
  shop->SetInventory({"Items/Heads/hood"});
  trader->RefreshDialogueNodes();
  EXPECT_TRUE(shop->object().isActive());
}

// One robbery from start to end: the camp turns on the hero, beats him below half his health,
// makes peace and returns to its places, yet stays angry on later visits.
TEST_F(CampPeople, aRobbedTraderFightsMakesPeaceAndRemembers) {
  // The trader's introduction is skipped, and the two forge values bring the potion table that is
  // checked before and during the fight.
  for (const char* key : {"metTrader", "bld_campForge", "bld_campForgeAlchemist"})
    Prefs::SetInt(key, 1);
  arrive();
  const auto table = engine::findByName("blacksmith_Potions_obj")->get<UO_CraftingForge>();
  EXPECT_TRUE(table->Condition(hero));
  const auto trader = person("_Trader"), mentor = person("NPC_mentor");
  const auto chest = engine::findByName("TraderChest")->get<Container>();
  // Remembered before the fight moves him, to compare with the place he returns to.
  const Vec2 stall = trader->object().position();
  stand(trader, 2.5f);
  for (int blow = 0; blow < 8; ++blow) chest->SetDamage(1, false, false, &hero->object());
  game.run(0.5);
  EXPECT_TRUE(engine::findFirst<LocationManager_Camp>()->_traderChestMessages.empty());
  // The mentor joins in although only the trader was robbed.
  EXPECT_TRUE(trader->atFight && mentor->atFight);
  EXPECT_TRUE(trader->HasUnresolvedStolenLoot());
  // While they fight, neither the trader's wares nor the potion table may be used.
  EXPECT_FALSE(trader->UO_Other->object().isActive() || table->Condition(hero));
  EXPECT_EQ(Prefs::GetInt(keys::tragerAngry), 1);

  trader->HP -= 10;  // without a wound, he would forgive the theft once he has his goods back
  // Waits up to 30 seconds in steps of 0.1 and stops as soon as the trader is peaceful. If time
  // runs out, the faction check below fails.
  for (int i = 0; i < 300 && trader->faction != c::Factions::Human; ++i) game.run(0.1);
  EXPECT_LT(hero->HP, 0.5f * hero->HP_max());
  // With the hero out of the way, everyone has six seconds to walk back.
  hero->object().position(Vec2{6, -7});
  game.run(6);
  // The distance is squared, so 0.5 allows about 0.7 units.
  EXPECT_LT((Vec2(trader->object().position()) - stall).squaredLength(), 0.5f);
  EXPECT_EQ(trader->faction, c::Factions::Human);
  EXPECT_FALSE(trader->atFight || mentor->atFight || trader->HasUnresolvedStolenLoot());
  EXPECT_TRUE(hero->alive);
  // Peace ends the fight but not the grudge, which the next visit has to find in the preferences.
  EXPECT_EQ(Prefs::GetInt(keys::tragerAngry), 1);

  arrive();
  ASSERT_EQ(person("_Trader")->NodesList.size(), 1);
  EXPECT_EQ(person("_Trader")->NodesList[0]->graph->name, "Trader_Angry");
  // His death must be remembered as well: on the next arrival he is gone and another object is
  // there in his place.
  person("_Trader")->Death();
  arrive();
  EXPECT_FALSE(engine::findByName("_Trader"));
  EXPECT_TRUE(engine::findByName("Trader_ifDisabled"));
}

TEST_F(CampPeople, companionsWhoStayBehindHaveGrown) {
  // The dog and the lynx get the same entry, but only the lynx has a stored hp, and only it must
  // show the older picture. No entry is written for a golem, so none may appear.
  Prefs::SetInt("bld_petSkills", 2);
  Prefs::SetInt("dog0", -1);
  Prefs::SetInt("lynx0", -1);
  Prefs::SetInt("lynx0_hp", 30);
  arrive(0.5);
  const auto picture = [](const char* name) {
    return engine::findByName(name)->get<engine::Sprite>()->picture;
  };
  EXPECT_EQ(picture("dog"), engine::resources::find<engine::Picture>("art/pet_dog"));
  EXPECT_EQ(picture("lynx"), engine::resources::find<engine::Picture>("art/pet_lynx_old"));
  EXPECT_FALSE(engine::findByName("golem"));
}

// Each row names an object that must be missing before its value is written and present after the
// next arrival. Values stay set, so a row builds on the ones above it: the table at forge level 3
// is looked for in a camp that already has level 1.
TEST_F(CampPeople, theCampGrowsWithItsBuildings) {
  const struct {
    const char* key;
    int level;
    const char* comes;
  } steps[] = {{keys::bld_trader, 1, "_Trader"},
               {keys::curDeep, 6, "NPC_mentor"},
               {"bld_campLevel", 1, "cauldron_obj"},
               {"bld_campLevel", 2, "charChest_1"},
               {"bld_campLevel", 3, "charChest_2"},
               {"bld_campLevel", 4, "charChest_3"},
               {"bld_campForge", 1, "NPC_blacksmith"},
               {"bld_campForge", 3, "bl_table_on"},
               {"bld_campForge", 4, "bl_forge_furs"},
               {"bld_campForgeAlchemist", 1, "blacksmith_Potions_obj"},
               {"bld_campForgeEnchanter", 1, "blacksmith_Enchanter_obj"},
               {"bld_petTrapper", 1, "NPC_Trapper"},
               {"bld_petSkills", 1, "trapperFence_normal"},
               {"mysticInCamp", 1, "NPC_mystic"}};
  // Takes back what the fixture wrote, or the first two rows would find their people already
  // there.
  Prefs::SetInt(keys::bld_trader, 0);
  Prefs::SetInt(keys::curDeep, 5);
  arrive(0.2);
  for (const auto& [key, level, comes] : steps) {
    EXPECT_FALSE(engine::findByName(comes)) << comes;
    Prefs::SetInt(key, level);
    arrive(0.2);
    EXPECT_TRUE(engine::findByName(comes)) << comes;
  }
}

// Plays the same ten seconds at the fire twice, differing only in bld_campLevel, whose first level
// brings the cauldron.
TEST_F(CampPeople, soupHealsMuchFasterThanTheFireAlone) {
  float healed[2];
  for (const int campFire : {0, 1}) {
    Prefs::SetInt("bld_campLevel", campFire);
    arrive();
    const auto fire = engine::findFirst<HealthRegen>();
    hero->object().position(Vec2(fire->object().position()) + Vec2{1.05f, -0.5f});
    game.run(0.5);
    // Almost no health, so that the gain isn't cut off at the maximum: the second round needs room
    // for about 72.
    hero->HP = 1;
    Visitor(With::Mouse).press("E");
    game.run(10);
    healed[campFire] = hero->HP - 1;
  }
  // That is about 2 health a second from the fire alone and 7 with soup.
  EXPECT_NEAR(healed[0], 21, 2);
  EXPECT_NEAR(healed[1], 71, 2);
}

TEST_F(CampPeople, mysticAndMerchantRemarkOnceOnWhatTheyDidToHim) {
  // These three keep introductions out of the lists; the two keys below give each person a reason
  // for the remark.
  for (const char* key : {"mysticInCamp", "metMystic", "metStrangeMerchant"}) Prefs::SetInt(key, 1);
  for (const char* key : {"mysticWasUsed", "StrMerch_BadItem"}) Prefs::SetInt(key, 1);
  arrive();
  for (const auto& [name, remark] :
       {std::pair{"NPC_mystic", "you"}, {"NPC_StrangeMerchant", "wrapping"}}) {
    const auto who = person(name);
    ASSERT_EQ(who->NodesList.size(), 1) << remark;
    EXPECT_EQ(who->NodesList[0]->name, remark);
    // Sets what choosing the second answer would set, without playing the talk. The refresh must
    // then drop the remark.
    who->NodesList[0]->GetAnswerNodes().at(1)->setVariable->Activate();
    who->RefreshDialogueNodes();
    EXPECT_TRUE(who->NodesList.empty()) << remark;
  }
}

TEST_F(CampPeople, rememberTheHeroAndWhatHeCarries) {
  for (const char* key :
       {"metBlacksmith", "metTrapper", "metTrader", "metMentor", "bld_petTrapper"})
    Prefs::SetInt(key, 1);
  Prefs::SetInt("bld_campForge", 1);
  Prefs::SetInt(keys::maxRaids, 4);
  arrive();
  // Tells whether a person currently has a line of that name among those that could start a talk.
  const auto offers = [](const char* name, const char* line) {
    const auto& lines = person(name)->NodesList;
    return std::ranges::any_of(lines, [&](const auto& one) { return one->name == line; });
  };
  // An introduced smith has nothing to say yet, so the lines found further down come from the
  // changes made in between.
  EXPECT_TRUE(person("NPC_blacksmith")->NodesList.empty());
  hero->AddItem(engine::resources::find<SO_Item>("silver"), nullptr, false, false);
  hero->get<PlayerController>()->AddPet(
      &engine::spawn(engine::resources::find<MobPet>("Pet_Golem"), {{8, -8}})->object(), false,
      false);
  Prefs::SetInt(keys::maxRaids, 20);
  // Item, pet and raids changed after the scene was built, so the lists have to be made anew.
  for (const auto& npc : engine::findAll<NPC>()) npc->RefreshDialogueNodes();
  for (const auto& [name, line] : {std::pair{"NPC_blacksmith", "smell"},
                                   {"NPC_blacksmith", "fifth"},
                                   {"NPC_Trapper", "miss"},
                                   {"NPC_mentor", "name"},
                                   {"_Trader", "bets"}})
    EXPECT_TRUE(offers(name, line)) << line;
  EXPECT_FALSE(offers("NPC_Trapper", "sits"));

  const auto smith = person("NPC_blacksmith");
  // Leaves the gift as his only topic, so the talk can't open with one of the other lines.
  smith->NodesList = {engine::resources::find<DialogueGraph>("Blacksmith_Gift")->GetStartNode()};
  // Worn items are counted too, since a gift may be put on at once instead of going into the bag.
  const auto carried = hero->inventory.size() + hero->equiped.size();
  stand(smith, 1);
  box->StartDialogue(smith, hero);
  // Nothing skips the typewriter effect here, so the wait is longer than in answer().
  game.run(4);
  box->currentButtons.at(0)->get<engine::Button>()->onClick();
  game.run(0.5);
  EXPECT_GT(hero->inventory.size() + hero->equiped.size(), carried);
  // The gift is accepted, and the line that belongs to it must not come back.
  smith->RefreshDialogueNodes();
  EXPECT_FALSE(offers("NPC_blacksmith", "fifth"));
}

TEST_F(CampPeople, aBerserkerCanPickAFightWithTheTrader) {
  for (const char* key : {"metTrader", keys::tragerAngry}) Prefs::SetInt(key, 1);
  Prefs::SetInt(keys::curChar, int(CharacterClasses::BERSERKER));
  arrive();
  const auto trader = person("_Trader");
  stand(trader, 1);
  // Changed after the hero was created: the answers must depend on the hero who talks, not on the
  // class in the preferences.
  Prefs::SetInt(keys::curChar, int(CharacterClasses::WARRIOR));  // the second player's hero
  box->StartDialogue(trader, hero);
  game.run(4);
  // The number is checked before the key is pressed, so that "2" can't mean something in a shorter
  // list.
  ASSERT_EQ(box->currentButtons.size(), 3);
  Visitor(With::Mouse).press("2");
  EXPECT_TRUE(trader->atFight);
  // As after a robbery, the fight has to end by itself within 30 seconds, with the hero beaten but
  // alive.
  for (int i = 0; i < 300 && trader->atFight; ++i) game.run(0.1);
  EXPECT_FALSE(trader->atFight);
  EXPECT_EQ(trader->faction, c::Factions::Human);
  EXPECT_TRUE(hero->alive);
  EXPECT_LT(hero->HP, 0.5f * hero->HP_max());
}

TEST_F(CampPeople, theMysticMovesInForSixPerksAndHerAnswerOpensHerWindow) {
  for (const char* key : {keys::bld_perkSlots, keys::bld_perkLvls}) Prefs::SetInt(key, 4);
  arrive();
  // Perks are random and may repeat, so the loop goes by the slots in use rather than by a fixed
  // number of additions.
  while (hero->PassiveSkills().perkSlots() < 6)
    hero->AddPassiveSkill(hero->GetRandomPerks(1).at(0));
  // The mystic is placed when the scene is built, so the six perks take effect only now. The test
  // never writes mysticInCamp.
  arrive();
  // Moves interaction from E to R and gives E to an attack. The talk has to follow the player's
  // own keys.
  auto bindings = KeyBinding::GetPlayer()->bindings();
  for (auto& bound : bindings)
    if (bound.action == "ActionInteract" && bound.element == "E") bound.element = "R";
  bindings.push_back({.action = "AttackPower", .element = "E"});
  KeyBinding::GetPlayer()->bind(bindings);
  stand(person("NPC_mystic"), -1);
  Visitor keyboard(With::Mouse);
  keyboard.press("R");
  game.run(0.5);
  for (const bool down : {true, false, true, false}) {  // only skips the typewriter effect
    engine::input::fake::key("R", down);
    game.run(0.1);
  }
  EXPECT_NE(line(), "closed");
  game.run(4);
  // First E, which must not answer any more, then R, which must choose the answer and open the
  // window for removing perks.
  for (const bool talks : {false, true}) {
    keyboard.press(talks ? "R" : "E");
    game.run(0.5);
    EXPECT_EQ(bool(engine::findFirst<PerksRemoveScreen>()), talks);
  }
  EXPECT_EQ(line(), "closed");
}

TEST_F(CampPeople, aTalkRestsInThePauseAndSurvivesRandomInput) {
  arrive();
  stand(person("NPC_mentor"), 1);
  Visitor keyboard(With::Mouse);
  keyboard.press("E");
  game.run(4);
  keyboard.press("Escape");
  // The pause lies over the talk, so the number key must not choose an answer: the line is still
  // the first one.
  keyboard.press("1");
  EXPECT_EQ(line(), "hello");
  keyboard.back();
  // Random input may lead out of the camp, so mentor, box and hero are looked up in every round
  // instead of using the fixture's references. What is tested is that the game goes on and logs no
  // error.
  for (int round = 0; round < 4; ++round) {
    if (const auto mentor = engine::findByName("NPC_mentor"))
      DialogueSystem::Instance->StartDialogue(mentor->get<NPC>(), GameManager::localHero());
    keyboard.mash(25, round);
  }
}

TEST_F(CampPeople, theTrapperWhoWaitsAtTheStairsAttacks) {
  arrive();
  // With everyone else inactive, any harm to the hero comes from the trapper.
  for (const auto& npc : engine::findAll<NPC>()) npc->object().setActive(false);
  const auto trapper = engine::spawn(engine::resources::find<NPC>("npc_trapper"), {{11, -3}});
  hero->object().position(Vec2{11, -4.5f});
  game.run(4);
  EXPECT_TRUE(trapper->atFight);
  EXPECT_LT(hero->HP, hero->HP_max());
  trapper->Death();
  // His death is stored under the same key as his anger, with a value of its own.
  EXPECT_EQ(Prefs::GetInt(keys::trapperAngry), NPC::killed);
}

TEST_F(CampPeople, aFightingPersonCanLoseSightOfTheirEnemy) {
  arrive();
  const auto mentor = person("NPC_mentor")->get<AIController>();
  const Vec2 beside = Vec2(mentor->object().position()) + Vec2{0, -1};
  const auto rat = engine::spawn(engine::resources::find<Mob>("Rat"), {beside});
  game.run(0.1);
  // Hidden before it becomes the target, so the controller holds an enemy it can't see. One more
  // step must clear the target without an error.
  rat->ctrl->stealth = true;
  mentor->_creature->get<NPC>()->atFight = false;
  mentor->_target = &rat->object();
  game.run(0.1);
  EXPECT_FALSE(mentor->_target);
}

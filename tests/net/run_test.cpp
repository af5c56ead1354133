/*
 * Plays shared runs with two or three games at once and checks that they agree about floors, loot,
 * votes, deaths and the way home. Each game runs the same step functions, and partner.number
 * decides its part: number 0 is the host, the others are guests. A step waits with until for what
 * its own game should show, then uses meet as a common point, with a text wherever the games must
 * agree. Failed checks throw, and the tests expect an empty text from playInStep. The steps of
 * raid depend on their order, because they inherit health, items, saves and positions from earlier
 * ones.
 */
#include <gtest/gtest.h>

#include <fmt/format.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/net/session.h"
#include "engine/render/effects.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"
#include "engine/storage/json.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/floor/tile_layers.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/purse.h"
#include "game/dungeon/run/run_end.h"
#include "game/dungeon/usables/stairs.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/flow/fading.h"
#include "game/flow/raid.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_screen.h"
#include "game/heroes/statistics.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/chat.h"
#include "game/net/custom_network.h"
#include "game/net/dungeon_network_manager.h"
#include "game/net/lobby/lobby_player.h"
#include "game/persistence/records.h"
#include "game/ui/hud/character_stats_ui.h"
#include "game/ui/popups/warning_popup.h"
#include "game/ui/result/death_screen.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/net/fights.h"
#include "tests/party.h"

using engine::Vec2;
using Prefs = FileBasedPrefs;

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};
// Must equal the number of functions that the first test starts, since the meeting room, the
// colours and the living heroes are all counted against it.
constexpr int players = 3;

GameManager& run() { return *GameManager::Instance; }
DungeonNetworkManager& shared() { return *DungeonNetworkManager::Instance; }

// Each player's statistics must count the run, and count it as one with friends.
void expectCounted() {
  using Statistics = CharacterStatisticDatabase;
  // Both values must be exactly 1. The raid asks this after its second floor and after several
  // deaths, so counting once per floor or per revival would show here as a higher number.
  if (Statistics::GetValue_Main(Statistics::StatisticTypes::allRaids) != 1 ||
      Statistics::GetValue_Main(Statistics::StatisticTypesChilds::allRaids_asRaid) != 1)
    throw std::runtime_error("the raid is not counted once");
}

// All heroes are warriors, so only their places and colours show who is who.
void tellApart(Partner& partner) {
  // Two decimals hide tiny differences between floats, but also make colours equal that differ by
  // less than about 0.01.
  std::vector<std::string> colours;
  for (const auto& hero : run().playerList) {
    const engine::Colour c = hero->get<engine::Ring>()->colour;
    colours.push_back(fmt::format("{:.2f} {:.2f} {:.2f}", c.r, c.g, c.b));
    const float away = distance(Vec2(hero->object().position()),
                                Vec2(GameManager::localHero()->object().position()));
    // The hero's distance to himself is 0, so he must be left out. Each game measures only from
    // its own hero, and together the games cover every pair.
    if (hero != GameManager::localHero() && away < 0.6f)
      throw std::runtime_error("one hides another");
  }
  // The set drops duplicates: three heroes with two equal colours leave 2 and fail. A hero who is
  // missing from playerList fails in the same way.
  if (std::set(colours.begin(), colours.end()).size() != players)
    throw std::runtime_error("two look alike: " + sortedLines(colours));
  // Sorting makes the text independent of the order in which a game lists its heroes.
  partner.meet("all see the same colours", sortedLines(colours));
}

// Waits until this game has generated its floor, because cells read earlier would belong to an
// unfinished one. Then the games compare hero colours, cells and water as texts. It runs again for
// every new floor of the raid.
void compareFloors(Partner& partner) {
  partner.until("the floor is there", [] { return GenerationManager::Instance->WasGenerated(); });
  partner.run(0.5);
  tellApart(partner);
  partner.meet("the floor is the same", cellsOfFloor());
  partner.meet("the water is the same", waterOfFloor());
}

// The host may have to create the floor again when the others have already arrived, for example
// because there was no space for the stairs.
void beginFloorAnew(Partner& partner) {
  // Must be taken before the restart. It is a handle that turns empty when the old manager is
  // destroyed, which is how the wait below tells the new floor from the old one.
  const auto first = GenerationManager::Instance;
  if (partner.number == 0) first->GEN->RestartGeneration();
  partner.until("another floor begins", [&] {
    // Without the test of first, the old floor would fulfil the other conditions at once, and the
    // floor compared next would be the one about to vanish.
    return !first && GenerationManager::Instance && GameManager::localHero() &&
           Fading::GameStarted();
  });
  compareFloors(partner);
}

// Player 1 writes a single line, and every game must show it with the same words. The check that
// the chat is hidden comes first, while nobody has written anything.
void talk(Partner& partner) {
  ChatSystem& chat = *ChatSystem::Instance;
  if (chat.scroll->get<engine::CanvasGroup>()->alpha > 0)
    throw std::runtime_error("lines that nobody wrote hide the floor");
  if (partner.number == 1) {
    // One line tests two rules: markup must arrive as plain text, and the rude word must be
    // masked. Only the opening brackets are replaced, so "<b>" becomes "&lt;b>".
    chat.inputField->text("<b>Go</b>, you shit!");
    chat.SendMessageFunction();
  }
  const auto lastLine = [&] {
    // Gives an empty text while there are no lines, so that the wait below can ask before anything
    // has arrived.
    const auto lines = chat.chatMessage_root->children();
    return lines.empty() ? "" : lines[0]->get<engine::Label>()->text();
  };
  partner.until("the line arrives", [&] { return !lastLine().empty(); });
  partner.until("it can be read",
                [&] { return chat.scroll->get<engine::CanvasGroup>()->alpha == 1; });
  const std::string line = lastLine();
  // Leaves out what stands before the separator and compares only the words. If the separator is
  // missing, find returns npos and substr throws, so the step fails then, too.
  partner.meet("all read the same words", line.substr(line.find(": </color>")));
  if (!line.ends_with("</color>&lt;b>Go&lt;/b>, you ****!")) throw std::runtime_error(line);
}

// Player 2 finds gold, experience, gems and a healing drop, and each game compares its hero's
// values with those read beforehand. The meetings keep a quick player from finding things before a
// slow one has noted his old values.
void share(Partner& partner) {
  const engine::Ref<Character> hero = GameManager::localHero();
  const int gold = run().collect_gold_counter, gems = Prefs::GetInt(keys::gems);
  const auto told = [] { return RaidSessionTracker::GetCoinsForResults(0, false); };
  using Statistics = CharacterStatisticDatabase;
  const auto found = [] { return Statistics::GetValue_Main(Statistics::StatisticTypes::coins); };
  const int toldBefore = told(), foundBefore = found();
  // Half health leaves room for the healing drop to work, and it is low enough for the other games
  // to notice in the ring.
  hero->HP_cur(hero->HP_max() / 2);
  const float health = hero->HP;
  // Adds experience that is already booked to experience that still waits in the counter, so it
  // does not matter when one becomes the other. Adding 0.5 before the cut rounds to the nearest
  // whole number: 10.7 becomes 11.
  const auto experience = [&] { return int(hero->xp_cur + hero->xp_localCounter + 0.5f); };
  const int before = experience();
  partner.until("all see who is hurt", [] {
    return std::ranges::all_of(run().playerList, [](const auto& one) {
      // At half health the ring's share should be near 0.5, so a value below 0.6 shows that the
      // wound is known here.
      return one->NetConfirm() || one->template get<engine::Ring>()->share < 0.6f;
    });
  });
  partner.meet("all have counted");
  if (partner.number == 2) {
    run().AddMoney(300, false, false, false);
    // Shared by three, 30 gives 10 to each. A single point cannot be split and still gives 1,
    // which makes the 11 that every game waits for below.
    for (const int found : {30, 1}) hero->AddXP(found, false, {}, true);  // at least 1 for each
    run().AddCrystall(5, false, false);
    CustomNetwork::Instantiate("Drop_EatHP", hero->object().position());
  }
  const int more = partner.number == 2 ? 300 : 127;  // higher amounts are sent in several messages
  partner.until("all are richer", [&] { return run().collect_gold_counter == gold + more; });
  // A friend's result screen must include the shared gold, so his told amount grows by the same
  // 127 as his counter. The finder is left out of this check.
  if (partner.number != 2 && told() != toldBefore + more)
    throw std::runtime_error("his result will be silent about gold that a friend has found");
  // The statistic of found coins must stay unchanged in every game, although the gold counter has
  // grown.
  if (found() != foundBefore) throw std::runtime_error("a friend's gold counts as his own find");
  partner.until("all have gems", [&] { return Prefs::GetInt(keys::gems) == gems + 5; });
  partner.until(
      "all feel better", [&] { return hero->HP >= health + 2; }, 3);
  partner.until("all have learnt", [&] { return experience() == before + 11; });
  partner.meet("all have shared");
  if (partner.number == 2) {
    hero->AddPassiveSkill(hero->availableOneTimeBonuses.at(int(OneTimeBonus::Types::AddXP)));
    // The card is worth 200 plus a fifth of xp_max, cut to a whole number, on top of the 11 from
    // before. With an xp_max of 104 that is 200 + 20, so 231 more than at the start.
    if (experience() != before + 11 + 200 + int(hero->xp_max / 5))
      throw std::runtime_error("a card gives less than it says");
  }
  // Read anew, because by now the counters have grown by different amounts, 300 for the finder and
  // 127 for his friends.
  const int rich = run().collect_gold_counter;
  if (partner.number == 0) {
    // The host collects 300, and every player must receive the full 300, not a third of it.
    Prefs::SetInt(keys::autoLootCoins, 300);
    purse::collectMachineLoot();
  }
  partner.until("all are paid for what was gathered",
                [&] { return run().collect_gold_counter == rich + 300; });
  partner.meet("all are paid for what was gathered");
  ChatSystem& chat = *ChatSystem::Instance;
  const auto areShown = [&] {
    return chat.scroll->object().isActiveInHierarchy() &&
           chat.scroll->get<engine::CanvasGroup>()->alpha > 0;
  };
  // The lines must have faded before the key is pressed. Otherwise the press would meet a visible
  // chat, and the last wait would prove nothing about bringing it back.
  partner.until("the chat's lines have been read", [&] { return !areShown(); });
  chat.ChangeChatState();
  partner.until("one press brings them back", areShown);
}

// Checks a revival right after death.
void goOnAfterRising(Partner& partner, bool isRisen) {
  // Leaves time for the revival to finish and for a wrongly opened result screen to appear.
  // isRisen differs between the games: it is true only for the one hero who should live.
  partner.run(4);
  if (DeathScreenNew::isOpen()) throw std::runtime_error("the run is lost");
  if (GameManager::localHero()->alive != isRisen) throw std::runtime_error("the wrong one lives");
  partner.meet("he has risen");
  Character& hero = *GameManager::localHero();
  if (!isRisen) hero.HP = 5;  // as if healed by a friend
  // Every game calls this, also that of the hero who already stands. The 5 health given above are
  // far below half, so for a maximum of 100 the hero must be lifted to at least 50.
  run().ResurrectPlayer();
  partner.until("all live", [] { return run().Players_Alived().size() == players; });
  if (hero.HP < hero.HP_max() / 2)
    throw std::runtime_error("he gets up with " + std::to_string(hero.HP) + " health");
  partner.meet("all live");
}

// The other heroes die while he lies there.
void riseByACompanion(Partner& partner) {
  // Player 0 lies dying with the coroutine of his rescue already running, and only then do the
  // other two die. The run must survive the moment in which nobody stands.
  Character& hero = *GameManager::localHero();
  const bool isSaved = partner.number == 0;
  if (isSaved) {
    // Sets the flag directly instead of calling Death, so that he only counts as fallen while the
    // coroutine works.
    hero.alive = false;
    run().start(run().RessurectionCoroutine(&hero));
  }
  // The others may die only after the rescue has begun. Without this meeting, their deaths could
  // come first and test another case.
  partner.meet("his companion has died for him");
  if (!isSaved) hero.Death();
  goOnAfterRising(partner, isSaved);
}

// Builds a new item for each call with nothing but the reviving effect, so the tests do not depend
// on an item from the content.
engine::Ref<SO_Item> lifeCross() {
  const auto cross = engine::makeAsset<SO_ItemUsable>();
  cross->effect = engine::makeAsset<Buff>();
  cross->effect->buffType = BuffTypes::Ressurection;
  return cross;
}

// For a moment, nobody is alive, but the run must go on: the owner of a life cross rises, whether
// he died last or was already a ghost.
void riseByALifeCross(Partner& partner, int last) {
  Character& hero = *GameManager::localHero();
  // Player 2 always owns the cross, while last changes. With last 2 he dies as the final hero;
  // with 1 or 0 he is already a ghost when the final hero falls.
  const bool hasCross = partner.number == 2;
  if (hasCross) hero.inventory.push_back(lifeCross());
  if (partner.number != last) hero.Death();
  // Each game must have seen the first two deaths before the third happens. Otherwise a game could
  // mistake the order of the deaths.
  partner.until("one is left", [] { return run().Players_Alived().size() == 1; });
  partner.meet("one is left");
  if (partner.number == last) hero.Death();
  goOnAfterRising(partner, hasCross);
}

// The vote must be cancelled when a danger appears. The host must not count the old votes.
void voteInVain(Partner& partner, const std::function<void()>& bringDanger) {
  const LobbyPlayer& self = *shared().Player_Mine();
  const bool isAtStairs = partner.number == 1;
  const auto isOffered = [&] {
    // For players who are not at the stairs this is true at once, so all games can run the same
    // waits.
    return PlayerInputManager::Instance->offers[0].thing() || !isAtStairs;
  };
  partner.until("the stairs are offered", isOffered);
  if (isAtStairs) PlayerInputManager::Instance->offers[0].pressKey(true);
  // The voter must become ready and the others must stay unready, so one comparison serves all
  // three games.
  partner.until("one wants to go on", [&] { return self.Ready() == isAtStairs; });
  partner.meet("he has voted");
  bringDanger();
  // Waiting for the offer as well as for the withdrawn vote leaves the voter ready for the next
  // call, which presses the same key again.
  partner.until("he may ask again", [&] { return !self.Ready() && isOffered(); });
  partner.meet("nobody has voted");
}

// Cancels a vote three times: by a hero's death, by new monsters in every game, and by monsters
// that only the voter's game lacks. Finally it tries to vote while the voter's own game knows the
// danger.
void voteInDanger(Partner& partner) {
  engine::SceneObject& hero = GameManager::localHero()->object();
  const Vec2 before = hero.position();
  if (partner.number == 1) hero.position(engine::findFirst<UO_Stairs>()->object().position());
  partner.run(0.5);  // the host ignores votes by players who seem far from the stairs
  voteInVain(partner, [&] {
    if (partner.number == 0) GameManager::localHero()->Death();
  });
  // One hero is dead, and only one monster is left. Then more monsters appear.
  auto& monsters = run().mobsGo;
  // A real copy, since auto drops the reference. It keeps the full list while monsters, which
  // refers to the game's own list, is shortened.
  const auto all = monsters;
  monsters.resize(1);
  voteInVain(partner, [&] { monsters = all; });
  // Only the host's game knows about the monsters, not the voter's.
  if (partner.number == 1) monsters.resize(1);
  // Nothing has to happen here: the host already has the full list again, so his game alone must
  // refuse the vote.
  voteInVain(partner, [] {});
  // Now the voter's game knows about them, too.
  monsters = all;
  // Uses the stairs directly instead of pressing the key, so the refusal must come from the use
  // itself and not from a missing offer.
  if (partner.number == 1) PlayerInputManager::Instance->offers[0].use(true);
  partner.run(0.5);
  if (shared().Player_Mine()->Ready()) throw std::runtime_error("he has voted in danger");
  partner.run(1);
  if (shared().vote) throw std::runtime_error("the host counts on");
  // The heroes go back to their places because tellApart, which follows soon, fails when two of
  // them stand closer than 0.6.
  hero.position(before);
}

// The second player loads slowly, and the third has walked away. The host must not wait for ever.
void arriveOneByOne(Partner& partner) {
  // The same text names the meeting below and the point until which player 1 stalls, so the two
  // uses must not differ.
  const char* ahead = "one has walked on";
  if (partner.number == 1) {
    partner.run(0.3);  // so that the others know which perk he has chosen
    partner.stallUntil(2, ahead);
  }
  if (partner.number == 2) {
    partner.until("he is there", [] { return run().curDungLvl == 2 && Fading::GameStarted(); });
    engine::SceneObject& hero = GameManager::localHero()->object();
    // Kept apart from the hero's changing position, so that the search always measures from where
    // he arrived.
    const Vec2 start = hero.position();
    const Grid<bool> cells = GenerationManager::Instance->GEN->floor->GetBoolMap();
    for (int x = 0; x < cells.width(); ++x)
      for (int y = 0; y < cells.height(); ++y) {
        const Vec2 middle{float(x) + 0.5f, float(y) + 0.5f};
        // Goes on after the first match, so the hero ends on the last floor cell farther than 6
        // from his start. For cell (3, 4), the middle is (3.5, 4.5). If no cell is far enough, he
        // stays where he is.
        if (cells(x, y) && distance(middle, start) > 6) hero.position(middle);
      }
    partner.run(1);
  }
  partner.meet(ahead);
}

// Usable objects nearby need the same key, and have priority.
void vote(Partner& partner) {
  Offers& offers = PlayerInputManager::Instance->offers[0];
  const auto press = [&] {
    offers.pressKey(true);
    offers.pressKey(false);
  };
  const auto waitUntil = [&](bool isAsked) {
    partner.until("he is asked again", [&] { return offers.isVoteOffered() == isAsked; });
  };
  waitUntil(true);
  // A chest at his feet takes over the key, so the vote must disappear until the chest is gone.
  const auto chest =
      engine::spawn(engine::resources::find<engine::SceneObject>("Objects/CharacterChest"),
                    {GameManager::localHero()->object().position()});
  waitUntil(false);
  engine::destroy(chest);
  waitUntil(true);
  press();
  // The vote has just returned, and a press at this moment must still be ignored, because a player
  // may have aimed it at the object that was there. Half a second later the key has to work.
  if (!run().showCustomTxtButton) throw std::runtime_error("his press was meant for the chest");
  partner.run(0.5);
  // A reference into the input data, so setting it holds the trigger down for the game as well. It
  // must be released again before the last press, which has to count.
  bool& commands = KeyBinding::Instance->InputData(0).RT_pressed;
  commands = true;
  press();
  if (!run().showCustomTxtButton) throw std::runtime_error("he voted by an order to a companion");
  commands = false;
  press();
  if (run().showCustomTxtButton) throw std::runtime_error("his key does not vote");
}

// The screen stays dark until all have voted and chosen, so the game must go on whatever happens.
void goOn(Partner& partner) {
  using enum PerkEffectTypes;
  // Lowers the chance of a special place, because the steps below expect the next floor to be
  // number 2.
  GameManager::localHero()->PassiveSkills().AddParams(special_location_treasureChance, -100);
  LobbyPlayer& self = *shared().Player_Mine();
  // The three players begin in different states: player 0 has voted but not chosen, player 1 has
  // done neither, and player 2 has chosen but not voted. So the game must wait separately for
  // votes and for perks.
  self.Ready(partner.number == 0);
  self.PerkSelectDone(partner.number == 2);
  partner.run(0.2);
  partner.meet("all may vote");
  if (partner.number == 0) shared().NextFloor();
  partner.until("all are asked", [&] { return run().showCustomTxtButton || self.Ready(); });
  if (!self.Ready()) vote(partner);
  partner.until("he chooses a perk",
                [&] { return partner.number == 2 || PassiveSkillsUI::isActive(); });
  partner.meet("two choose");
  // Once the host has chosen, only player 1 is missing, and the other two should read for what
  // they wait.
  if (partner.number == 0) PassiveSkillsUI::Instance->SelectRandomSkill();
  partner.until("one falls", [&] {
    const engine::Ref<Character> hero = GameManager::localHero();
    // Strikes at every check until he is dead, so a single blow without effect does not fail the
    // step.
    if (partner.number == 2) hero->SetDamage(DamageStruct(10000));
    return partner.number != 2 || !hero->alive;
  });
  partner.run(5);
  const engine::Label& line = *PassiveSkillsUI::Instance->txt_header2;
  // The line must be both active and nearly opaque, since an active label can still be faded out.
  if (!line.object().isActiveInHierarchy() || line.colour.a < 0.9f)
    throw std::runtime_error("nobody tells him for what he waits");
  partner.meet("all have read it");
  // Comes only after all have read the line, because this last choice lets the floor change and
  // takes the line away.
  if (partner.number == 1) PassiveSkillsUI::Instance->SelectRandomSkill();
  arriveOneByOne(partner);
  partner.until("the next floor begins",
                [] { return run().curDungLvl == 2 && Fading::GameStarted(); });
  partner.run(0.5);
  if (!GameManager::localHero()->alive) throw std::runtime_error("who fell has not come back");
  // Counts finished floors, so it is 1 while curDungLvl is already 2.
  if (Prefs::GetInt(keys::realDeep) != 1) throw std::runtime_error("his depth is not counted");
  if (PlayerInputManager::Instance->floorTitle->text() != run().GetCurrentFloorName())
    throw std::runtime_error("his screen names another floor");
}

// The trailing "0" is the same slot that the key of the shared flag uses. Both must change
// together.
const std::string savedRaid = std::string(keys::NeedLoading_ReturnToTheFortress_) + "0";

// The host continues a run that he has played with others before.
void bringRaid() {
  Dung raid;
  // Health 1 marks the old save: a later value above 1 proves that it was written again. The 77
  // kills must survive that, both in the save and in the host's hero.
  raid.hp_cur = 1;
  raid.killedMobs = 77;
  Prefs::SetString(savedRaid, engine::json::save(raid));
  Prefs::SetInt(keys::sharedRaid_ + std::string("0"), 1);
}

// The run must also be saved at home, in case the host's game crashes now.
void checkBroughtRaid() {
  Dung raid;
  if (!engine::json::load(raid, Prefs::GetString(savedRaid, "")) || raid.hp_cur <= 1 ||
      raid.killedMobs != 77 || GameManager::localHero()->killedMobs_normal != 77)
    throw std::runtime_error("the raid that he brought is not safe");
}

// The question must tell what happens to the others: only without the host, they cannot continue.
void askToLeave(Partner& partner) {
  WarningPopup& question = *run().WarningPopup;
  // Pointers to the two methods let both questions go through the same checks. Guests and the host
  // expect different notes, which is why the flag depends on the player's number.
  for (const auto ask :
       {&GameManager::ButtonSaveAndExitWarning, &GameManager::ButtonLeaveWarning}) {
    (run().*ask)();
    const std::string text = question.object().getInChildren<engine::Label>()->text();
    if (!text.ends_with(run_end::friendsNote(partner.number != 0)))
      throw std::runtime_error("he is asked: " + text);
    partner.run(0.5);
    question.Btn_Cancel();
    partner.run(0.5);
  }
}

// The second player's own run stays paused. The other two could continue this one.
void goHome(Partner& partner) {
  // Later compared as raw text, so even a harmless rewrite of this save would be noticed.
  constexpr const char* own = "{\"deep\": 20}";
  const std::string depth = placeKey(keys::CurDeepChar_, 0, 0);
  if (partner.number == 1) {
    Prefs::SetString(savedRaid, own);
    Prefs::SetInt(keys::sharedRaid_ + std::string("0"), 0);
    Prefs::SetInt(depth, 20);
  }
  // The raid set the hood to 102 for this player. On the way it must read 101, and after the safe
  // return 102 again.
  if (partner.number == 1 && Prefs::GetInt("hood") != 101)
    throw std::runtime_error("he did not take his hood along");
  const auto silver = engine::resources::find<SO_Item>("silver");
  // Replaces everything he carries, including life crosses from earlier steps, so that only the
  // silver adds to his money at home.
  GameManager::localHero()->inventory = {Character::ItemCopy(silver)};
  // A chosen perk may raise prices.
  const int gold = run().curMoney + run().moneyMod, price = silver->PriceSell();
  partner.meet("all have silver");
  if (partner.number == 0) run().ReturnToTheFortress();
  comeHome(partner);
  // With 310 gold and a price of 12, exactly 322 must be at home. The sum leaves no room for money
  // that was there before the run.
  if (Prefs::GetInt(keys::money) != gold + price)
    throw std::runtime_error("of " + std::to_string(gold) + " gold and " + std::to_string(price) +
                             " for his silver he has " +
                             std::to_string(Prefs::GetInt(keys::money)));
  if (partner.number == 1 && Prefs::GetInt("hood") != 102)
    throw std::runtime_error("his hood is lost: " + std::to_string(Prefs::GetInt("hood")));
  const bool isOwn = Prefs::GetString(savedRaid, "") == own && Prefs::GetInt(depth) == 20;
  // Player 1 must find his own save and depth untouched. For the others the save must be something
  // else and not empty, so that they can continue the shared run.
  if (isOwn != (partner.number == 1) || Prefs::GetString(savedRaid, "").empty())
    throw std::runtime_error("the wrong raid waits at home");
}

// The settings come before the meeting in the room, so that each game starts its run with them.
// The host's save is checked again on the second floor, because a new floor may write it anew, and
// goHome comes last because it ends the run.
void raid(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) Prefs::SetInt(key, 1);
  if (partner.number == 0) bringRaid();
  if (partner.number == 1) Prefs::SetInt("hood", 102);  // selected, with one more run left
  if (partner.number == 2) Prefs::SetString(keys::sceneName, "floor_crypt");  // played alone
  meetInRoom(partner, players);
  goDownTogether(partner, "floor_catacombs");
  partner.pause = 2;
  compareFloors(partner);
  beginFloorAnew(partner);
  talk(partner);
  share(partner);
  if (partner.number == 0) checkBroughtRaid();
  goOn(partner);
  compareFloors(partner);
  if (partner.number == 0) checkBroughtRaid();
  for (const int last : {2, 1, 0}) riseByALifeCross(partner, last);
  riseByACompanion(partner);
  voteInDanger(partner);
  askToLeave(partner);
  tellApart(partner);
  expectCounted();
  goHome(partner);
}

// A ghost throws his cross away while the last hero dies, whose game still counts on it. The
// ghost's result must name the killer, a monster of the host that has disappeared by then.
void loseTheCross(Partner& partner) {
  for (const char* key : {keys::bld_base, keys::tutorialCheck}) Prefs::SetInt(key, 1);
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  Character& hero = *GameManager::localHero();
  const bool isHost = partner.number == 0;
  if (!isHost) hero.inventory.push_back(lifeCross());
  partner.run(0.5);
  engine::Ref<Controller> killer;
  if (isHost) {
    // Stands at the host's place with its AI switched off, so it serves only as the named source
    // of the blow and cannot disturb the order of deaths.
    killer = CustomNetwork::Instantiate("Gorgon", hero.object().position())->get<Controller>();
    engine::as<AIController>(killer)->_enableAI = false;
  }
  partner.until("one is left", [&] {
    // Only the host strikes, again at each check until the guest falls. The guest's game merely
    // waits to learn of it.
    if (isHost) run().Players_Other()[0]->SetDamage(DamageStruct(10000), {.source = killer});
    return run().Players_Alived().size() == 1;
  });
  partner.meet("one is left");
  // Removed before the run is lost, so the guest must have kept the name since his own death.
  if (isHost) engine::net::destroy(&killer->object());
  partner.until("the killer is gone", [] { return !fights::named("Gorgon"); });
  partner.meet("the killer is gone");
  // Both happen right after the same meeting, so the news of the lost cross and the host's death
  // can cross on the way. A game that waits for the cross would not open the result screen.
  if (isHost)
    hero.Death();
  else
    hero.inventory.clear();
  partner.until("the run is lost", [] { return DeathScreenNew::isOpen(); });
  partner.run(0.5);
  const std::string killerLine = DeathScreenNew::Instance->text_killerName->text();
  // Only the beginning is compared, so further text may follow the name. The host died without a
  // killer and is not asked.
  if (!isHost && !killerLine.starts_with("Killed by: Gorgon"))
    throw std::runtime_error("the ghost's result does not name the killer: " + killerLine);
  partner.meet("the run is lost");
}

}  // namespace

// Each entry is one game, and its position gives the player's number. All three run the same
// function and differ only by that number.
TEST(SharedRun, takesAllFromFloorToFloor) {
  EXPECT_EQ(playInStep(options, {raid, raid, raid}), "");
}

TEST(SharedRun, endsWhenNobodyCanRise) {
  EXPECT_EQ(playInStep(options, {loseTheCross, loseTheCross}), "");
}

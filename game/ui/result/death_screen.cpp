#include "game/ui/result/death_screen.h"

#include "engine/animation/animator.h"
#include "engine/audio/sound.h"
#include "engine/core/date.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/children.h"
#include "engine/storage/texts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/flow/raid.h"
#include "game/foundation/clock.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/music.h"
#include "game/foundation/nouns.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/input/key_binding.h"
#include "game/input/player_input_manager.h"
#include "game/ui/kit/display.h"
#include "game/ui/result/killer_portrait.h"
#include "game/ui/result/unlocks.h"

RECORD(DeathResultLineData, baseString, icon)
RECORD(DeathResultPopupData, baseString, icon)
COMPONENT(DeathScreenNew, icon_headerClass, title_headerClass, titleColor_Death, titleColor_Finish,
          titleColor_ReturnToTheFortress, resultsLine_Template, resultsRoot, scroll,
          text_locationNameDeath, text_killerName, notes, aboutOtherTry, image_killerPriorityBG,
          image_killerIcon_creature, image_killerIcon_effect, PopupsDatabase, LinesDatabase,
          sfx_Death, sfx_ReturnToTheFortress, sfx_ShowResults_Main, sfx_ShowResults_Killed,
          sfx_ShowResults_Coins, sfx_ShowResults_Score, sfx_showButtons, UnlockProgress,
          icon_raidHeader, sfx_Dead_1April, SFX_Main, SFX_Killed, SFX_Coins, SFX_Score)

using engine::Ref;
using engine::texts::translate;
using Outcome = DeathScreenNew::GameOverType;

Ref<DeathScreenNew> DeathScreenNew::Instance;

void DeathScreenNew::created() {
  Instance = this;
  anim = get<engine::Animator>();
  anim->set("ShowHeader", false);
  anim->set("ShowButtons", false);
  engine::destroyChildren(*resultsRoot);
  text_locationNameDeath->text("");
  text_killerName->text("");
  display::show(image_killerIcon_creature->object().parent(), false);
  display::show(image_killerPriorityBG, false);
  display::show(UnlockProgress, false);
}

// --- Skipping ---

void DeathScreenNew::frame() {
  if (!_isShowed) return;
  const auto accepts = [](int player) { return KeyBinding::GetPlayer(player)->pressed("Accept"); };
  const bool confirms = KeyBinding::Instance && (accepts(0) || accepts(1));  // both may press
  if (confirms || engine::input::mouseReleased(0) || engine::input::keyPressed("Return") ||
      engine::input::keyPressed("Space"))
    _pressButton = true;
}

bool DeathScreenNew::pointerClicked(const engine::PointerEvent&) {
  _pressButton = true;
  return true;
}

engine::Routine DeathScreenNew::WaitFor(float time) {
  const double end = engine::time::unscaledNow() + time;
  do co_await engine::realSeconds(0.04);
  while (!_pressButton && engine::time::unscaledNow() < end);
}

// --- Opening ---

void DeathScreenNew::ShowDeathScreen(const std::vector<Ref<Character>>& allPlayers,
                                     GameOverType type) {
  GameManager& run = *GameManager::Instance;
  gameOverType = type;
  _isShowed = true;
  _isFinished = false;
  if (run.canvas_menu) run.canvas_menu->get<engine::Canvas>()->order = 2;
  // The last message of a scenario would show through.
  if (const auto lines = FloorMessages::Instance) display::show(lines->rich_messageText, false);
  if (KeyBinding::isSplitScreen()) {
    KeyBinding::Instance->ActivatePlayer(1, false);
    KeyBinding::Instance->ActivatePlayer(0, true);
  }
  engine::destroyChildren(*resultsRoot);
  resultsArray.clear();
  auto heroes = allPlayers;
  std::erase_if(heroes, [](const Ref<Character>& hero) { return !hero; });
  if (heroes.empty()) return run.ButtonLeave();
  // Online, another player's hero may be the first in the list.
  std::ranges::stable_partition(heroes, [](const auto& hero) { return hero->NetConfirm(); });
  hero_ = heroes[0];
  showHeader(heroes);
  stopAllRoutines();
  start(showResults());
}

void DeathScreenNew::note(const std::string& text) {
  notes->text(notes->text() + (notes->text().empty() ? "" : "  ") + text);
}

namespace {

bool isTimeForAJoke() {
  return FileBasedPrefs::GetInt(keys::test_april, 0) == 1 ||
         (isFirstOfApril() && engine::cosmeticRandom().shareChance(0.04f));
}

struct Verdict {
  const char* term;
  engine::Colour32 DeathScreenNew::*colour;
  bool isOfTheParty;
};
constexpr Verdict verdicts[] = {
    {"UI/ResultLines/isDied", &DeathScreenNew::titleColor_Death, false},
    {"UI/ResultLines/isAbandoned", &DeathScreenNew::titleColor_Finish, false},
    {"UI/ResultLines/isSurvived", &DeathScreenNew::titleColor_ReturnToTheFortress, false},
    {"UI/ResultLines/isDestroyed", &DeathScreenNew::titleColor_Death, true},
    {"UI/ResultLines/isCompleted", &DeathScreenNew::titleColor_ReturnToTheFortress, true},
};

}  // namespace

void DeathScreenNew::showHeader(const std::vector<Ref<Character>>& heroes) {
  const Verdict& verdict = verdicts[static_cast<int>(gameOverType)];
  const bool areSeveral = heroes.size() > 1;
  const int heroClass = static_cast<int>(hero_->charClass);
  const std::string who = areSeveral || verdict.isOfTheParty ? translate("UI/ResultLines/Raid")
                                                             : GameManager::charClass(heroClass);
  title_headerClass->text(who + " " + translate(verdict.term));
  title_headerClass->colour = this->*verdict.colour;
  icon_headerClass->picture = areSeveral && icon_raidHeader
                                  ? icon_raidHeader
                                  : PlayerInputManager::Instance->GetCharacterIcon(heroClass);

  if (const auto music = MusicController::Instance; music && music->AS) music->AS->clip = {};
  if (RaidSessionTracker::IsSurvivalGameOver(gameOverType))
    PlayResultSfx(sfx_ReturnToTheFortress);
  else if (isTimeForAJoke())
    PlayResultSfx(sfx_Dead_1April);
  else
    PlayResultSfx(sfx_Death);
  if (isTimeForAJoke())
    title_headerClass->text(engine::texts::upper(translate("UI/ResultLines/Wasted")));
}

// --- The killer ---

// Returns the killer of the first player's hero. If that hero was already a ghost when the floor
// was saved, the killer is unknown, so this is the killer of the other hero, who has fallen since.
static Ref<KillerPortrait> killerToName() {
  for (const Ref<Character>& hero : GameManager::Instance->Player_Local())
    if (const auto killer = hero->get<KillerPortrait>()) return killer;
  return {};
}

void DeathScreenNew::showKiller() {
  const auto group = image_killerIcon_creature->object().parent();
  const bool hasDied = gameOverType == Outcome::Death || gameOverType == Outcome::RaidDeath;
  const auto killer = killerToName();
  if (!hasDied || !killer || killer->name.empty()) {
    text_killerName->text("");
    return display::show(group, false);
  }
  std::string name = killer->name;
  if (killer->level > 0)
    name += " <size=28>(" + nounInside(translate("UI/Words/LvlShort")) + "\u00A0" +
            std::to_string(killer->level) + ")</size>";
  text_killerName->text(translate("UI/Words/Killer") + ": " + name);
  showKillerIcon(*killer);
  display::show(group, true);
}

void DeathScreenNew::showKillerIcon(const KillerPortrait& killer) {
  const bool isEffect = killer.kind == KillerPortrait::Kind::Effect;
  display::show(image_killerPriorityBG, true);
  image_killerPriorityBG->colour = killer.background;
  display::show(image_killerIcon_creature, !isEffect);
  display::show(image_killerIcon_effect, isEffect);
  engine::Image& image = isEffect ? *image_killerIcon_effect : *image_killerIcon_creature;
  if (killer.picture) image.picture = killer.picture;
  if (killer.kind != KillerPortrait::Kind::Creature) return;
  image.object().localAngle(killer.angle);
  image.object().localScale({killer.size, killer.size});
  image.colour = killer.colour;
}

// --- Lines ---

Ref<DeathResultLine> DeathScreenNew::GetResult(DeathResultLine::ResultType type) {
  for (const Ref<DeathResultLine>& line : resultsArray)
    if (line->GetResultType() == type) return line;
  const auto line = engine::spawn(resultsLine_Template, {}, resultsRoot)->get<DeathResultLine>();
  const DeathResultLineData& data = LinesDatabase.at(type);
  line->Init(data.baseString.text(), data.icon, data.icon);
  resultsArray.push_back(line);
  return line;
}

void DeathScreenNew::ShowResult(DeathResultLine::ResultType type, const std::string& defValue) {
  GetResult(type)->Show(type, defValue);
}

void DeathScreenNew::UpdateResultValue(DeathResultLine::ResultType type,
                                       DeathResultPopup::PopupTypes popup, int mainValue,
                                       int popupValue, bool longPopup, bool plus) {
  const DeathResultPopupData& data = PopupsDatabase.at(popup);
  GetResult(type)->UpdateValues(
      data.baseString.text() + ": " + (plus ? "+" : "") + std::to_string(popupValue), data.icon,
      std::to_string(mainValue), longPopup);
}

// --- Sounds ---

void DeathScreenNew::SFX_Main() { show::menuSound(sfx_ShowResults_Main); }

void DeathScreenNew::SFX_Killed() { show::menuSound(sfx_ShowResults_Killed); }

void DeathScreenNew::SFX_Coins() { show::menuSound(sfx_ShowResults_Coins); }

void DeathScreenNew::SFX_Score() { show::menuSound(sfx_ShowResults_Score); }

void DeathScreenNew::PlayResultSfx(Ref<engine::Sound> clip) {
  if (!clip) return;
  show::menuSound(clip);
  MusicController::BlockMusicFor(clip->length());
}

void DeathScreenNew::PlayResultSfx(const std::vector<Ref<engine::Sound>>& clips) {
  if (!clips.empty()) PlayResultSfx(engine::cosmeticRandom().pick(clips));
}

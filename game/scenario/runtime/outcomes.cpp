// QD_ScenarioRuntime: messages to the player, and the end of the run.
#include "engine/core/log.h"
#include "engine/ui/text/label.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/run/floor_messages.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/players_language.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"
#include "game/scenario/model/parse.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/popups/notifications_manager.h"
#include "game/ui/result/death_screen.h"

using Runtime = QD_ScenarioRuntime;
using Tokens = QD_ScenarioMessageTokens;
using enum QD_VariableScopes;

// --- Texts ---

std::string Runtime::translatedText(std::string_view text) {
  const auto play = CustomMapManager::Current();
  return play ? translatedMapText(text, play->mapId) : std::string(text);
}

// The trigger's own variables have priority over global ones.
std::string Runtime::FormatMessageWithVariables(const Trigger& trigger,
                                                std::string_view text) const {
  return Tokens::UnescapeDisplayText(Tokens::replaceAll(
      translatedText(text), [&](std::string_view id) -> std::optional<std::string> {
        QD_ScenarioValue value;
        if (!TryGetVariableValue(trigger, Local, id, value) &&
            !TryGetVariableValue(trigger, Global, id, value))
          return {};
        return shownTextOf(value);
      }));
}

std::string Runtime::FormatScenarioObjectiveTemplate(std::string_view text) const {
  return Tokens::UnescapeDisplayText(Tokens::replaceAll(
      translatedText(text), [&](std::string_view id) -> std::optional<std::string> {
        QD_ScenarioValue value;
        if (!TryGetVariableValue({}, Global, id, value)) return {};
        return shownTextOf(value);
      }));
}

void Runtime::ShowScenarioMessage(const Trigger& trigger, const Action& action) {
  if (!action || !FloorMessages::Instance) return;
  FloorMessages::ShowMessage(FormatMessageWithVariables(trigger, action->stringParam),
                             FloorMessages::MessageAnimations(int(action->showMessageAnimation)),
                             action->showMessageColor, nullptr, action->floatParam,
                             action->showMessageFontSize);
}

void Runtime::ShowScenarioNotification(const Trigger& trigger, std::string_view text,
                                       float duration) {
  constexpr int most = 50;  // more than fit on the screen
  const auto toasts = NotificationsManager::Instance;
  if (toasts && toasts->contentRoot && toasts->contentRoot->childCount() < most)
    toasts->ShowMessage(NotificationsManager::PenMessages::other,
                        FormatMessageWithVariables(trigger, text), duration);
}

// --- End of the run ---

void Runtime::HandleVictory(const Trigger& trigger) {
  if (_scenarioVictoryHandled)
    return EmitScenarioDebugLine("Victory skipped: already handled for this scenario session.");
  _scenarioVictoryHandled = true;
  HaltActionFlowForTrigger(trigger);
  EmitScenarioDebugLine("Victory → ReturnToTheFortress (trigger '" +
                        FormatTriggerDebugLabel(trigger) + "').");
  engine::log::info("[SCENARIO] VICTORY");
  if (!GameManager::Instance)
    return engine::log::warning("[SCENARIO] Victory: GameManager.Instance is null.");
  if (DeathScreenNew::isOpen())
    return EmitScenarioDebugLine("Victory skipped: death/victory screen already visible.");
  GameManager::Instance->ReturnToTheFortress();
  // Otherwise, it would look as if the player had left early.
  const auto place = DeathScreenNew::Instance->text_locationNameDeath;
  place->text(place->text() + ": " + inPlayersLanguage("Victory"));
}

void Runtime::HandleDefeat() {
  engine::log::info("[SCENARIO] DEFEAT");
  if (!GameManager::Instance) return;
  for (const auto& hero : GameManager::Instance->Player_Local()) kill(hero);
}

void Runtime::kill(const CreatureRef& creature) {
  if (!creature->alive) return;
  const auto hero = engine::as<Character>(creature);
  if (!hero) {
    creature->SetDamage(
        std::max(1.f, creature->HP + creature->HP_max()),
        {.notPlayerDamage = true, .ignoreShield = true, .ignoreDefencePersent = 100});
    if (!creature || !creature->alive) return;
    creature->HP = 0;  // it dodged, or its damage per hit is limited
    return creature->OnDie();
  }
  // A hit is not enough, because heroes survive most deadly ones.
  hero->DamageReactionVisual({}, true);
  hero->DamageSource = {};
  hero->HP = 0;
  hero->OnDie();
}

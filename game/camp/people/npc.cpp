/*
 * Keeps what a person offers in step with whether they are at peace or fighting.
 * RefreshDialogueNodes() rebuilds the lines in NodesList, and offerUse() turns the result into
 * either a conversation or the other service. Fight events change the faction first and then go
 * through UpdateAtFightState(), which switches weapons, targets and offers together. The alert
 * bubble follows the lines that ask for it, with a delayed hide that a new alert can cancel.
 * Robbery is tracked separately, as a list of loot and a flag for claiming it back once.
 */
#include "game/camp/people/npc.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/dialogue_graph.h"
#include "game/camp/people/dialogue_system.h"
#include "game/dungeon/camera/minimap_camera.h"
#include "game/dungeon/places/location_script.h"
#include "game/dungeon/run/local_hero.h"
#include "game/dungeon/usables/trader.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/lists.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/statistics.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/net/protocol/events.h"
#include "game/ui/kit/display.h"
#include "game/ui/popups/popup_events_manager.h"

RECORD(ContextDialogueNode, nodes, condition, selfCondition, showAlert)
COMPONENT(NPC, Type, atFight, dialogueIndex, Dialogue, UO, DialoguesList, NodesList, RandomNodes,
          ContextNodes, RangeObj, UO_Dialogue, UO_Other, alertCloudTemplate, alertCloud, alertIcons,
          voice, WeaponRightHandSprite, WeaponLeftHandSprite, npcRelaxChangeStateTime_min,
          npcRelaxChangeStateTime_max, npcRelaxTimer, maxNpcRelaxState, currentRelaxIndex,
          nextEndFightTimer, PC, itsMyItemsList, itsMyCoins, itsMyDroppedObjects, itsMyDropOrigins,
          stolenLootReclaimHandled, itemReward_onDialogueEvent, Event_ActivateCustomUO,
          Event_FightStart, Event_FightEnd, Event_GiveItem, Staing)

using engine::Ref;
using engine::SceneObject;
using Statistics = CharacterStatisticDatabase;

// The empty line is ruled out first. A missing hero fails too, because HardCondition rejects an
// empty character.
bool ContextDialogueNode::CheckCondition(const NPC& npc, Ref<Character> character) const {
  return nodes && condition.Check(character) && selfCondition.Check(npc);
}

// --- Life ---

NPC::NPC() = default;

NPC::~NPC() = default;

// As for all monsters, started() sets the level, so that the creating code can change it first.
void NPC::created() {
  if (isInEditor()) return;
  Mob::created();
  RefreshDialogueNodes();
  UO = object().getInChildren<UsableObject>();
  // Starts from the opposite state on purpose: UpdateAtFightState() returns early when nothing
  // changes, and would otherwise leave the weapons visible.
  atFight = true;
  UpdateAtFightState(false);
}

void NPC::started() {
  if (isInEditor()) return;
  Mob::started();
  // An answer can use the other service before it was ever switched on.
  if (UO_Other && !UO_Other->object().isActive()) UO_Other->started();
  if (!ContextNodes.empty()) start(awaitHero());
}

// Context lines depend on the hero, who arrives later than the people.
engine::Routine NPC::awaitHero() {
  co_await engine::until(hasHero);
  // Skipped in a fight, since the refresh ends by offering talk or service again.
  if (!atFight) RefreshDialogueNodes();
}

void NPC::frame() {
  if (!isInEditor()) get<AIController>()->UpdateTick();
}

void NPC::physicsStep() {
  if (isInEditor()) return;
  // Taken before the AI step, so that afterwards it can be tested whether this object still exists
  // before a method is called on it.
  const Ref<NPC> self = this;
  get<AIController>()->FixedUpdateTick();
  if (self) FixedUpdateTick();  // the person may have fled
}

void NPC::Death() {
  if (Type == NPC_Type::Trapper) {
    // Replaces the anger under the same key, so the death is remembered where the mood was kept.
    FileBasedPrefs::SetInt(keys::trapperAngry, killed);
    Statistics::AddValue_All_Simple(Statistics::StatisticTypes::killedNPCs, false);
    Statistics::AddValue_All_Simple(Statistics::StatisticTypesChilds::npcs_trapperAttack, false);
  } else if (Type == NPC_Type::Trader) {
    FileBasedPrefs::SetInt(keys::tragerAngry, killed);
    Statistics::AddValue_All_Simple(Statistics::StatisticTypes::killedNPCs, false);
    if (const auto script = ScriptManager::Instance)
      script->NpcsFactionUpdate(c::Factions::Human, false);
  }
  Mob::Death();
}

// --- What it has to say ---

void NPC::RefreshDialogueNodes() {
  // The order decides priority, as lines are put in front: valid start lines of graphs A and B
  // give B, A, and context lines then go before both. Random lines only fill a list that is still
  // empty. The offer comes last because it depends on the finished list.
  DisableAlert();
  for (const auto& graph : DialoguesList) {
    // With random starts, removes the line that was chosen last time.
    if (graph->randomStartNode)
      for (const auto& drawn : graph->startNodes) std::erase(NodesList, drawn);
    const auto line = graph->GetStartNode();
    if (!line) continue;
    // Erased before the test, so a line that no longer qualifies disappears, and one that still
    // does moves to the front without a duplicate.
    std::erase(NodesList, line);
    if (!line->IsPerformed(heroOfLeader())) continue;
    NodesList.insert(NodesList.begin(), line);
    if (graph->showAlert) ShowAlert();
  }
  // NodesList outlives a refresh, so lines left from earlier are tested again here. Those without
  // the removal flag stay even if their condition fails.
  std::erase_if(NodesList, [](const Ref<DialogueNode>& line) {
    return line->condition && line->removeIfConditionNotPerformed &&
           !line->condition->IsPerformed();
  });
  // Takes out all context lines; CheckContextNodes() puts back those that hold now.
  for (const ContextDialogueNode& entry : ContextNodes) std::erase(NodesList, entry.nodes);
  // An index of 4 with 2 lines becomes 1, and an empty list gives 0. The steps below never shorten
  // the list, so the index stays in range.
  dialogueIndex = std::clamp(dialogueIndex, 0, std::max(int(NodesList.size()) - 1, 0));
  CheckContextNodes();
  CheckRandomNodes();
  offerUse(true);
}

void NPC::CheckRandomNodes() {
  // The drawn line stays in NodesList, so later refreshes do not draw another while it is there.
  if (NodesList.empty() && !RandomNodes.empty()) NodesList = {engine::random().pick(RandomNodes)};
}

void NPC::CheckContextNodes() {
  for (const ContextDialogueNode& entry : ContextNodes) {
    if (!entry.CheckCondition(*this, heroOfLeader())) continue;
    std::erase(NodesList, entry.nodes);
    NodesList.insert(NodesList.begin(), entry.nodes);
    if (entry.showAlert) ShowAlert();
  }
}

// The other service is only offered when there is nothing to talk about.
void NPC::offerUse(bool isPeaceful) {
  const auto offer = [](const Ref<UsableObject>& use, bool on) {
    if (use) use->object().setActive(on);
    if (use && on && use->_IUO) use->_IUO->setEnabled(true);  // disabled by a robbery
  };
  // In a fight both conditions fail and both uses are switched off; at peace the state of
  // NodesList picks one of them.
  offer(UO_Dialogue, isPeaceful && !NodesList.empty());
  offer(UO_Other, isPeaceful && NodesList.empty());
}

void NPC::ShowAlert() {
  // A refresh first starts hiding the bubble and may then want it again. Without this stop, the
  // pending routine would switch it off 0.2 seconds later.
  stop(hidingAlert_);
  if (!alertCloud) {
    constexpr engine::Vec3 offset{0.5f, 0.5f, 0};
    alertCloud = engine::spawn(alertCloudTemplate, {object().position() + offset});
    if (!alertCloud) return;  // the scene is ending
    auto& follower = alertCloud->add<FollowForObject>();
    follower.target = &object();
    follower.offset = offset;
    // Inactive at first, so that a new bubble takes the activation branch below instead of playing
    // "change".
    alertCloud->setActive(false);
  }
  if (alertCloud->isActive()) {
    // Clears a "hide" that hideAlert() may have set and the animator has not used yet.
    alertCloud->get<engine::Animator>()->resetTrigger("hide");
    alertCloud->get<engine::Animator>()->trigger("change");
  } else {
    alertCloud->setActive(true);
  }
  // at() throws if alertIcons is empty, so a person who can show an alert needs at least one icon.
  alertCloud->child(1)->get<engine::Sprite>()->picture = alertIcons.at(0);
}

void NPC::DisableAlert() {
  if (alertCloud && alertCloud->isActive() && !hidingAlert_) hidingAlert_ = start(hideAlert());
}

engine::Routine NPC::hideAlert() {
  alertCloud->get<engine::Animator>()->trigger("hide");
  // Leaves the animation time to play before the object is switched off; real time keeps this
  // independent of the game's speed.
  co_await engine::realSeconds(0.2);
  display::show(alertCloud, false);
}

// Also hides the bubble when the scene sends the person away.
void NPC::disabled() {
  Mob::disabled();
  display::show(alertCloud, false);
}

// --- What answers make it do ---

void NPC::Event_ActivateCustomUO() {
  if (!UO_Other) return;
  // The service is for the hero who asked, although the other player may be nearby, too.
  const auto service = UO_Other->object().getInChildren<IUO>(SceneObject::Inactive::Include);
  const bool isAsked = service && DialogueSystem::isOpen();
  // The target is swapped only for the duration of OnUse() and then put back. With no dialogue
  // open, the service keeps the target it has.
  const auto before = isAsked ? service->target() : nullptr;
  if (isAsked) service->target(DialogueSystem::Instance->GetCurrentCharacter());
  UO_Other->OnUse();
  if (isAsked) service->target(before);
}

void NPC::Event_FightStart() {
  const auto shared = get<net::Entity>();
  // Only the owner of a shared person changes sides. Elsewhere the request is sent and nothing
  // changes locally; a person who is not attached to the network switches at once.
  if (shared && shared->isAttached() && !shared->isOwner()) return Event_OnUseUO(shared).Send();
  takeSides(c::Factions::HumanNoFriendly, true);
}

void NPC::Event_FightEnd() { takeSides(c::Factions::Human, false); }

// Includes the other people here, as they would otherwise attack this one.
void NPC::takeSides(c::Factions side, bool fights) {
  // Set before UpdateAtFightState(), which copies it to the sight trigger.
  faction = side;
  UpdateAtFightState(fights);
  if (ScriptManager::Instance) ScriptManager::Instance->NpcsFactionUpdate(side, fights);
}

void NPC::Event_GiveItem() {
  PopupEventsManager::Instance()->ShowPopup("Quests/Messages/GetItem", "",
                                            itemReward_onDialogueEvent);
}

// --- Fights ---

void NPC::UpdateAtFightState(bool newState) {
  if (atFight == newState) return;
  atFight = newState;
  display::show(WeaponRightHandSprite, atFight);
  display::show(WeaponLeftHandSprite, atFight);
  const auto ai = get<AIController>();
  if (const auto sight = RangeObj ? RangeObj->get<RangeTrigger>() : Ref<RangeTrigger>()) {
    // The trigger needs the new side before it looks at the targets again.
    sight->faction = faction;
    sight->ManualOverlap(ai->targets);
  }
  // Closes only a conversation with this person; one with somebody else goes on.
  if (atFight && DialogueSystem::isOpen() && DialogueSystem::Instance->target == this)
    DialogueSystem::Instance->CloseDialog();
  offerUse(!atFight);
  if (atFight)
    lockAsTarget = true;
  else
    ai->_target = {};
  ai->OverlapTargets(false);
}

void NPC::Trader_AngryPrices(bool increase) {
  const int anger = FileBasedPrefs::GetInt(keys::tragerAngry);
  if (anger == killed) return;
  // Anger of 10 stays 10 when raised, and 0 stays 0 when lowered, so calming can never reach the
  // -1 that means killed.
  FileBasedPrefs::SetInt(keys::tragerAngry, std::clamp(anger + (increase ? 1 : -1), 0, 10));
  if (!increase) return;
  Statistics::AddValue_All_Simple(Statistics::StatisticTypesChilds::npcs_traderAttack, false);
  if (const auto shop = object().getInChildren<UO_Shop>(SceneObject::Inactive::Include))
    shop->RemovePlayerSoldItems();
}

// --- What was stolen ---

void NPC::RegisterStolenLoot(const std::vector<Ref<SceneObject>>& drops, engine::Vec2 origin) {
  // A new theft opens the claim again, even if an earlier one was already handled.
  stolenLootReclaimHandled = false;
  for (const auto& drop : drops)
    if (drop && !contains(itsMyDroppedObjects, drop)) itsMyDroppedObjects.push_back(drop);
  itsMyDropOrigins.push_back(origin);
}

bool NPC::HasUnresolvedStolenLoot() const {
  return !itsMyItemsList.empty() || itsMyCoins > 0 || !itsMyDroppedObjects.empty() ||
         !itsMyDropOrigins.empty();
}

// std::exchange returns the old flag while setting it, so the first caller gets true and later
// ones false, until a new theft or ClearStolenLootState() resets it.
bool NPC::TryBeginStolenLootReclaim() { return !std::exchange(stolenLootReclaimHandled, true); }

void NPC::ClearStolenLootState() {
  itsMyItemsList.clear();
  itsMyDroppedObjects.clear();
  itsMyDropOrigins.clear();
  itsMyCoins = 0;
  stolenLootReclaimHandled = false;
}

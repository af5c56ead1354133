#pragma once

#include <map>
#include <set>
#include <vector>

#include "engine/core/component.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/forward.h"
#include "game/combat/kinds.h"
#include "game/heroes/forward.h"

// Gives the buffs and debuffs of heroes' auras to nearby creatures, and removes them again.
class AuraManager : public engine::Component {
 public:
  NESTED_ENUM(EffectKeyType, Buff = 0, Debuff = 1)
  // How long an effect lasts in other players' games.
  static constexpr float remoteSeconds = 1.5f;

  struct AuraData {
    engine::Ref<::Buff> buff;      // for allies
    engine::Ref<::Debuff> debuff;  // for enemies
    float radius = 0;
    int value = 0;  // strength of the effects
    PerkEffectTypes effectType = {};
    AuraTargetType targetTypes = AuraTargetType::AllAllies;
    AuraActivationCondition activationCondition = AuraActivationCondition::Always;
    bool excludeSource = false;  // does not affect the hero
  };

  struct AuraSourceData {
    engine::Ref<Character> source;
    std::vector<AuraData> auras;
  };

  // Identifies an effect given by an aura. The value is not compared: the first aura sets it.
  struct AuraBuffKey {
    engine::Ref<Character> source;
    EffectKeyType effectType = EffectKeyType::Buff;
    BuffTypes buffType = {};
    DebuffTypes debuffType = {};
    int value = 0;

    bool operator<(const AuraBuffKey& other) const;
  };
  using ActiveBuffs = std::map<engine::Ref<Creature>, std::set<AuraBuffKey>>;

  static engine::Ref<AuraManager> Instance;

  float updateInterval = 0.5f;    // seconds
  int maxCreaturesPerFrame = 20;  // 0: unlimited
  bool debugDrawAuras = false;    // not read
  bool debugLogs = false;

  std::vector<AuraSourceData> auraSources;
  std::vector<engine::Ref<Creature>> allCreatures;
  engine::RoutineHandle updateCoroutine;
  int currentBatchIndex = 0;

  void created() override;
  void enabled() override;
  void disabled() override;
  void destroyed() override;

  void RegisterAuraSource(engine::Ref<Character> character);  // again after each new perk
  void UnregisterAuraSource(engine::Ref<Character> character);
  void RegisterCreature(engine::Ref<Creature> creature);
  void UnregisterCreature(engine::Ref<Creature> creature);
  void RemoveAllAuraBuffsFromSource(engine::Ref<Character> source);
  void CleanupAllAuraBuffs();

  void UpdateAurasBatch();
  void UpdateAllAuras();
  void ApplyOrRefreshAuraBuff(engine::Ref<Creature> target, engine::Ref<Character> source,
                              BuffTypes buffType, int value);
  void ApplyOrRefreshAuraDebuff(engine::Ref<Creature> target, engine::Ref<Character> source,
                                DebuffTypes debuffType, int value);
  void RemoveExpiredAuraBuffs(const ActiveBuffs& activeAuraBuffs);  // only for listed creatures

  // Returns whether some perk has an aura that gives this buff with at least this value. Other
  // players' games cannot give more.
  static bool isAuraBuff(const std::string& buff, float value);
  static bool IsAuraConditionMet(engine::Ref<Character> source, const AuraData& aura);
  static bool IsAlly(engine::Ref<Creature> source, engine::Ref<Creature> target);
  static bool IsValidTarget(engine::Ref<Creature> target, AuraTargetType allowedTypes,
                            c::Factions auraSourceFaction);
  static bool IsUndead(engine::Ref<Creature> creature);

 private:
  // An effect given by an aura. Only these are removed again, not others caused by the same hero.
  struct Given {
    engine::Ref<Creature> target;
    engine::Ref<IEffect> effect;
    AuraBuffKey key;
  };
  std::vector<Given> given_;

  engine::Routine keepUpdating();
  void removeDestroyed();
  void updateTargets(std::size_t from, std::size_t to);
  void collect(const engine::Ref<Character>& hero, const AuraData& aura,
               const engine::Ref<Creature>& target, std::set<AuraBuffKey>& keys) const;
  const AuraSourceData* recordOf(const engine::Ref<Character>& hero) const;
  void give(const engine::Ref<Creature>& target, const engine::Ref<IEffect>& model,
            const AuraBuffKey& key);
};

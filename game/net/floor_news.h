#pragma once

#include "engine/net/listener.h"
#include "game/net/protocol/floor_events.h"

// Gets events that only another player's game can know, and shows them on this player's floor.
class FloorNews : public net::GlobalListener,
                  public net::Hears<Event_CorpseExploded>,
                  public net::Hears<Event_Fate>,
                  public net::Hears<Event_Harm>,
                  public net::Hears<Event_HarmKilled>,
                  public net::Hears<Event_PerkLook>,
                  public net::Hears<Event_SkillTrace>,
                  public net::Hears<Event_EffectEnds>,
                  public net::Hears<Event_Push>,
                  public net::Hears<Event_ArmourWorn>,
                  public net::Hears<Event_AskedBack>,
                  public net::Hears<Event_BeetleFound>,
                  public net::Hears<Event_PoisonPuddle>,
                  public net::Hears<Event_BurningGround> {
 public:
  void OnEvent(Event_CorpseExploded& event) override;
  void OnEvent(Event_Fate& event) override;
  void OnEvent(Event_Harm& event) override;
  void OnEvent(Event_HarmKilled& event) override;
  void OnEvent(Event_PerkLook& event) override;
  void OnEvent(Event_SkillTrace& event) override;
  void OnEvent(Event_EffectEnds& event) override;
  void OnEvent(Event_Push& event) override;
  void OnEvent(Event_ArmourWorn& event) override;
  void OnEvent(Event_AskedBack& event) override;
  void OnEvent(Event_BeetleFound& event) override;
  void OnEvent(Event_PoisonPuddle& event) override;
  void OnEvent(Event_BurningGround& event) override;
  void SceneLoadRemoteDone(int connection) override;
};

#pragma once

#include <string>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class UO_SacrificeCompanion;

// What all players of a run share: floor, votes, perk stage.
class DungeonNetworkManager : public EntityEventListener<DungeonState> {
 public:
  static engine::Ref<DungeonNetworkManager> Instance;

  // Over the hero of a player who looks at a screen of his own
  engine::Ref<engine::Picture> gameStateIcons_WaitingReconnect;  // not read
  engine::Ref<engine::Picture> gameStateIcons_Inventory;
  engine::Ref<engine::Picture> gameStateIcons_Quests;
  engine::Ref<engine::Picture> gameStateIcons_Skills;
  engine::Ref<engine::Picture> gameStateIcons_Bestiary;
  engine::Ref<engine::Picture> gameStateIcons_Pause;
  engine::Ref<engine::Picture> gameStateIcons_Chat;

  // Caches
  std::vector<engine::Ref<LobbyPlayer>> lobbyPlayers;  // who has left may still be among them
  engine::RoutineHandle vote;
  engine::RoutineHandle sending;

  void created() override;

  // Run
  engine::Ref<LobbyPlayer> Player_Mine();  // of this program
  void NormalizeLobbyPlayers();            // forgets who has left
  void Attached() override;
  void ChangeDungState(bool active);
  bool DungIsActive() const;  // the host runs the dungeon in which this player is
  void ChangeNetworkFloorDeep(int newFloor);
  void GetCurDeepFromNetwork();
  void TryChangeStartFloor();

  // Next floor
  static bool isForbidden();  // somebody has fallen, and the others have not won yet
  void NextFloor();
  void ClientConfirmNextFloor();
  void takeBackVote();
  void StopNextFloor();
  void LoadNextFloor();
  void OnUpdateNextFloorTimer();
  void OnUpdatePerksTimer();

  // Floor transfer
  void SendDungeon();
  void takeBackFloor();  // another one will be built
  void noteOpenWall();   // whoever still loads the floor gets it as it is now
  // A row for each x, followed by ":". "0": rock, "1": ground, "2": dug since it was built.
  std::string CreateDungString(int& sizeX, int& sizeY, int& startX, int& startY) const;
  void SendDungeonSurfaces();
  void OnGetDungeon();
  void OnGetDungeonSurfaces();
  void SetSpawnPosition(engine::Vec2 position);
  void noteReturn(bool isResumed, bool wasCleared);  // for the others
  // Of a floor to which all come back the host saves only his own side. A guest remembers his.
  void keepOwnSide();
  void bringBackOwnSide(UO_SacrificeCompanion& statue);
  bool remembersFloor() const { return ownSide_.isKept; }
  void SetStartPoint(engine::Vec2 position);
  void ResetMapParams();               // no floor is there to be taken
  int FloorDeep() const;               // of the host
  int MapSizeX() const;                // 0: the host has sent no floor yet
  engine::Vec2 SpawnPosition() const;  // x 999: not set yet
  // Where a guest arrives, or the other place when there is no room.
  static engine::Vec2 besideFriends(engine::Vec2 start, engine::Vec2 otherwise);
  // Until every player's hero has been near the point, or his peer is gone.
  engine::Routine WaitForHeroes(engine::Vec2 start);

 private:
  void leaveWithHost();
  void endVote(engine::Ref<engine::Scene> scene);
  engine::Routine countVotes();
  void beginPerkStage();
  engine::Routine countPerkSeconds();
  engine::Routine WaitPerksSelect();
  int readyPlayers();
  int playersWithPerk();  // of this floor

  engine::Routine sendFloor();
  void writeFloor();
  engine::Routine WaitAllDungData();
  bool isFloorComplete() const;
  void placeOwnHeroes();

  struct OwnSide {
    bool isKept = false;
    bool offersHeal = false, offersPortal = false;  // since it is cleared
    std::vector<engine::Vec2> statues;              // that have served him
  };

  OwnSide ownSide_;
  engine::RoutineHandle perkCountdown_, perkWait_, receiving_;
  engine::Ref<GameManager> left_;  // the floor that the host has left, before a guest does
};

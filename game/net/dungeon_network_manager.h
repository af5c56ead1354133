#pragma once

#include <string>
#include <vector>

#include "game/dungeon/forward.h"
#include "game/net/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class UO_SacrificeCompanion;

// State shared by all players of a run: floor, votes and choice of perks.
class DungeonNetworkManager : public EntityEventListener<DungeonState> {
 public:
  static engine::Ref<DungeonNetworkManager> Instance;

  // Shown above a hero whose player has a menu open
  engine::Ref<engine::Picture> gameStateIcons_WaitingReconnect;  // not read
  engine::Ref<engine::Picture> gameStateIcons_Inventory;
  engine::Ref<engine::Picture> gameStateIcons_Quests;
  engine::Ref<engine::Picture> gameStateIcons_Skills;
  engine::Ref<engine::Picture> gameStateIcons_Bestiary;
  engine::Ref<engine::Picture> gameStateIcons_Pause;
  engine::Ref<engine::Picture> gameStateIcons_Chat;

  // Caches
  std::vector<engine::Ref<LobbyPlayer>> lobbyPlayers;  // may include players who have left
  engine::RoutineHandle vote;
  engine::RoutineHandle sending;

  void created() override;

  // Run
  engine::Ref<LobbyPlayer> Player_Mine();  // the player of this game
  void NormalizeLobbyPlayers();            // removes players who have left
  void Attached() override;
  void ChangeDungState(bool active);
  bool DungIsActive() const;  // whether the host's game is on the same floor as this one
  void ChangeNetworkFloorDeep(int newFloor);
  void GetCurDeepFromNetwork();
  void TryChangeStartFloor();

  // Next floor
  static bool isDescentForbidden();  // somebody is dead, and the floor is not cleared yet
  void NextFloor();
  void ClientConfirmNextFloor();
  void takeBackVote();
  void StopNextFloor();
  void LoadNextFloor();
  void OnUpdateNextFloorTimer();
  void OnUpdatePerksTimer();

  // Sending the floor
  void SendDungeon();
  void withdrawFloor();  // another floor will be built
  void noteOpenWall();   // updates the floor for players who are still loading it
  // A row for each x, ending with ":". 0: rock, 1: ground, 2: dug out after the floor was built.
  std::string CreateDungString(int& sizeX, int& sizeY, int& startX, int& startY) const;
  void SendDungeonSurfaces();
  void OnGetDungeon();
  void OnGetDungeonSurfaces();
  void SetSpawnPosition(engine::Vec2 position);
  void noteReturn(bool isResumed, bool wasCleared);  // sent to the other games
  // The host's save of a floor only has his own progress on it. Guests remember theirs.
  void saveOwnSide();
  void restoreOwnSide(UO_SacrificeCompanion& statue);
  bool remembersFloor() const { return ownSide_.isKept; }
  void SetStartPoint(engine::Vec2 position);
  void ResetMapParams();               // marks the floor as missing
  int FloorDeep() const;               // the host's
  int MapSizeX() const;                // 0: the host has not sent a floor yet
  engine::Vec2 SpawnPosition() const;  // x is 999 if not set
  // Returns a place near the start for a guest's hero, or `otherwise` if there is no room.
  static engine::Vec2 besideFriends(engine::Vec2 start, engine::Vec2 otherwise);
  // Waits until the heroes of all players have been near the point, or have left.
  engine::Routine WaitForHeroes(engine::Vec2 start);

 private:
  void leaveWithHost();
  void endVote(engine::Ref<engine::Scene> scene);
  engine::Routine countVotes();
  void beginPerkStage();
  engine::Routine countPerkSeconds();
  engine::Routine WaitPerksSelect();
  int readyPlayers();
  int playersWithPerk();  // number of players who have chosen

  engine::Routine sendFloor();
  void writeFloor();
  engine::Routine WaitAllDungData();
  bool isFloorComplete() const;
  void placeOwnHeroes();

  struct OwnSide {
    bool isKept = false;
    bool offersHeal = false, offersPortal = false;  // after the floor was cleared
    std::vector<engine::Vec2> statues;              // already used by him
  };

  OwnSide ownSide_;
  engine::RoutineHandle perkCountdown_, perkWait_, receiving_;
  engine::Ref<GameManager> left_;  // a guest's floor that the host has already left
};

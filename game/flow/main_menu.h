#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "game/persistence/snapshot_record.h"

class WarningPopup;

// Where the program begins and every run ends. It brings stored values of older versions up to date
// and sends the player on: to the floor that he left, to the fortress, or into a new game.
class MainMenuManager : public engine::Component {
 public:
  // Authored
  bool BETA = false;                             // nobody is signed in to the platform
  engine::Ref<engine::SceneObject> CAMERA;       // template; it brings the music
  engine::Ref<engine::SceneObject> LoadWarning;  // an earlier save was found
  engine::Ref<engine::SceneObject> LoadTutorialWarn;
  engine::Ref<engine::SceneObject> LoadDungWarn;  // a saved floor waits
  engine::Ref<WarningPopup> warningPopup;
  engine::Ref<engine::SceneObject> CheckInput;
  std::vector<engine::Ref<engine::Button>> langButtons;  // in the order of the stored numbers
  engine::Ref<engine::SceneObject> def_Lang;
  engine::Ref<engine::SceneObject> text_checkDataInCloud;

  // State
  std::optional<SavingDataClass> data;  // the earlier save
  bool isDataInFile = false;            // not in the platform's cloud
  bool silentSelectLanguage = false;    // the device chose it
  bool loadDataFinished = false;        // the cloud has answered, or is no longer waited for

  void created() override;
  void started() override;
  void frame() override;
  void LoadNormal();

  // A fresh installation
  void LangButton(int index);
  engine::Routine ShowLangButtonsCoroutine(bool show);
  engine::Routine NewGame();
  void ActionOnLoadFromCloud(const std::string& cloudString);
  bool HasLocalSave();
  void ShowLoadWarning(bool show);
  void LoadComplete();
  void NewGameStart(bool resetSettings = true);
  void NewGameButton();
  void ChoseInputButton(int i);  // 1: the gamepad

  // The saved floor
  void LoadDungConfirm();
  void LoadDungCancel();
  void LoadDungReturnGuild_Confirm();
  void LoadDungReturnGuild_Cancel();

  // The tutorial
  void ButtonStartTutorial();
  void ButtonSkipTutorial();

 private:
  std::string question_;  // about the saved floor
  bool isForTwo_ = false;
  engine::Routine enter();
  engine::Routine beginProgram();
  void askAboutFloor();
  void offerFoundSave();
  engine::Routine beginAfterTitle();
  void closeWindows();
  void startTutorial();
};

// Each runs once for a store.
namespace migrations {
void beforeTheScreenIsSet();
void theOthers();
}  // namespace migrations

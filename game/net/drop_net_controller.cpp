#include "game/net/drop_net_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(DropNetController, loadState)

void DropNetController::started() { UNBUILT(); }

void DropNetController::Attached() { UNBUILT(); }

void DropNetController::OnChangeIsPlayerDrop() { UNBUILT(); }

void DropNetController::OnChangeEmptySlots() { UNBUILT(); }

void DropNetController::OnChangeUpgradeProgress() { UNBUILT(); }

void DropNetController::OnChangeRemovedCount() { UNBUILT(); }

void DropNetController::OnChangeWasCreatedInFortress() { UNBUILT(); }

void DropNetController::OnPlayerGetDrop() { UNBUILT(); }

void DropNetController::OnCursesChanged() { UNBUILT(); }

void DropNetController::WriteData() { UNBUILT(); }

void DropNetController::EnsureCursesApplied() { UNBUILT(); }

void DropNetController::ApplyCursesFromState() { UNBUILT(); }

void DropNetController::PlayerGetDrop(std::uint64_t id_Connection) { UNBUILT(); }

void DropNetController::OnGetItem() { UNBUILT(); }

void DropNetController::SetPlayerDrop() { UNBUILT(); }

void DropNetController::SetRecipe() { UNBUILT(); }

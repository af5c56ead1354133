#pragma once

#include "game/foundation/keys/key.h"

// The saved run: a floor ("dungData") or the trader's camp ("staticData"). Each key contains JSON,
// or nothing if there is no save. All exist a second time with the prefix reserve_.
namespace keys {

STORE_KEY(DeadCharacterData_);
STORE_KEY(ForcedFullLoading);
STORE_KEY(dungData_connections);
STORE_KEY(dungData_data);
STORE_KEY(dungData_invData);
STORE_KEY(dungData_mobsData);
STORE_KEY(dungData_objData);
STORE_KEY(dungData_tradersData);
STORE_KEY(reserve_);
STORE_KEY(set_autosaveLocal);
STORE_KEY(staticData_data);
STORE_KEY(staticData_invData);
STORE_KEY(staticData_mobsData);
STORE_KEY(staticData_objData);
STORE_KEY(staticData_tradersData);
STORE_KEY(tso_);
STORE_KEY(tso__LIST);

}  // namespace keys

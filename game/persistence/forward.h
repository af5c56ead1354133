#pragma once
class BackendLogin;
class DungeonSaving;
class SavingData;
struct Dung;
struct DungItem;
struct DungObject;

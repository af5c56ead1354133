#pragma once
struct Dung;
struct ItemsGrantedData;
struct MultiplayerHistoryItem;
struct PendingItemsGrantData;

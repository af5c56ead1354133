#pragma once
class LobbyPlayer;

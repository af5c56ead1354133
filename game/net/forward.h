#pragma once
class CreatureNetController;

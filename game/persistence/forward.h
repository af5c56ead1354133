#pragma once
struct Dung;

#pragma once
struct ReplaceText;
struct ReplaceTextContainer;

#pragma once

// Declares a key of the store that several files use: keys::money is "money". Names that end with
// "_" are prefixes of keys. The content check redefines this macro to collect all keys.
#ifndef STORE_KEY
#define STORE_KEY(name) inline constexpr char name[] = #name
#endif

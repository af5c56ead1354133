#pragma once

// A key of the store that more than one file uses, spelled once: keys::money is "money". A name
// that ends in "_" is the beginning of several keys. The content check gives this macro another
// meaning, to learn the keys.
#ifndef STORE_KEY
#define STORE_KEY(name) inline constexpr char name[] = #name
#endif

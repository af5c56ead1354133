#pragma once

class Event_AskedBack;

// What people ask to be given back when they stop fighting.
namespace peace {

void hear(Event_AskedBack& event);  // takes the items from this game's heroes

}  // namespace peace

#pragma once

class Event_AskedBack;

// What people ask back when they stop fighting.
namespace peace {

void hear(Event_AskedBack& event);  // each player gives up what his own heroes have of it

}  // namespace peace

// New features and first things: each is announced once for each user, by a popup that leads to the town, and
// explained there by a page or by a mark on the building. Those that wait stand in a queue, the highest id
// first.
//
//     if (NewGuideManager::isNew(10003))
//         NewGuideManager::open(10003, equipmentId);
#pragma once

#include <vector>

#include "core/value.h"
#include "foundation/screens/heights.h"

namespace NewGuideManager {

// --- what is worth an announcement. These ask the server, and answer false when it doesn't.
bool isFinish(int guide);                        // the user has seen it
bool isNew(int guide);                           // he hasn't
bool canGuidePlayer(const Value& playerId);      // he can recruit this card with what he has
bool canTrain(const Value& itemId, double more); // with that many more of the item, some lesson can begin

// --- the queue
struct Guide {
    int id;
    Value parameter; // the item, equipment or player that it is about
};
std::vector<Guide>& newGuideId();
void open(int guide, const Value& parameter = {}); // lets it wait and shows its popup at once
void offerNewCard(const Value& playerId);          // the first card that he can recruit
const Guide* next();                               // whose turn it is; none when nothing waits
void showNext(int z = heights::popup);             // its popup, if there is one
void finishNext();                                 // it has been explained and leaves the queue

void updateGuide(int guide); // the server remembers that the user has seen it

}

// The resource centre: behind one door drinks are made, behind the other managers snatch sacred equipment
// from each other.
#pragma once

void openResourceCentre();
bool drinkIsReady(); // to be fetched

// How high things lie in a scene. The higher one is drawn over the other and is touched first; of two at the
// same height that is the later one.
#pragma once

namespace heights {

inline constexpr int belowCurrencies = -1; // of screens that fill the scene, and leave that bar in view
inline constexpr int overScreen = 1;       // of the bar with the user's currencies, and of what covers it
inline constexpr int hand = 2;             // the tutorial's
inline constexpr int dialog = 3;           // over all that belongs to the scene
inline constexpr int window = 999;         // of events, and of what is won there
inline constexpr int popup = 1000;         // of what can come over anything: alerts, tips, messages, diamonds
inline constexpr int overPopups = 10'000;
inline constexpr int topmost = 100'000;

// Of a popup that says nothing of it: over the scene, and over the windows and popups that are open there.
int usual();

}

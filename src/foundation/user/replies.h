// What the server has told: the reply cache, and how more comes into it.
#pragma once

#include <string_view>

#include "core/value.h"

namespace SceneManager {

// --- the reply cache. Values are shared, never copied: who changes one changes it for all readers.
void keepData(std::string_view key, Value value); // keeping nothing removes the key
Value getKeepData(std::string_view key); // a kept false reads as nothing; foundation/user/kept.h knows more
// Who keeps something tells the key when the game starts: reading any other one is reported as a mistake.
void expectData(std::string_view key);
// What a screen remembers of the user's last visit, as how far he had scrolled: a record that the screen
// fills itself, empty at first.
Value lastVisit(std::string_view screen);

Value allData(); // a record
void forgetData();

// --- what the scenes do, for those below them, too
void noteReading(std::string_view key); // whoever reads something shows it
// Sends a request and waits for its reply: true when it came without an error. By then the reply is kept
// and the screens have heard of it.
bool sendMessage(std::string_view name, const Value& fields = Value::record());
// News for the scene, then for the layer, then for the popups that openLayer has opened.
void notifyUpdateUI(std::string_view event, const Value& data = {});

}

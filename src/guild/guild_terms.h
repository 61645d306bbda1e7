// What a president decides on when he founds a guild, and later: its sign, and who may join it.
#pragma once

#include "engine/stage/node.h"

class GuildTerms {
public:
    // The form has the buttons and shows what is chosen. It begins with what the guild's record says.
    GuildTerms(Node& form, const Value& brief);
    GuildTerms(const GuildTerms&) = delete;
    GuildTerms& operator=(const GuildTerms&) = delete;

    Value chosen() const; // as requests name it: {logo_id, background_id, min_lv, need_confirm}

private:
    void wireButtons();
    void showSign();
    void showTerms();
    void changeMode();
    void changeLevel(int step);

    Node& form;
    int logo, colour;
    int mode;    // 1: the guild decides on applications, 2: everybody with the level is welcome
    Value level; // the lowest that may join
};

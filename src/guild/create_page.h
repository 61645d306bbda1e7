// Where a user founds a guild: its name and sign, and who may join it.
#pragma once

#include <string>

#include "engine/widgets/edit_box.h"
#include "engine/widgets/widget.h"
#include "guild/guild_terms.h"

class CreatePage {
public:
    explicit CreatePage(Widget& page);
    CreatePage(const CreatePage&) = delete;
    CreatePage& operator=(const CreatePage&) = delete;

private:
    double fee() const;
    void confirm();
    void found(const std::string& name);

    EditBox& name;
    GuildTerms terms;
};

/*
 * Keeps the sign and the terms of entry while they are being chosen, and shows them on a form that
 * belongs to somebody else. A tap changes one value and redraws the part that shows it. Nothing is
 * sent from here: the owner of the form fetches the result with chosen().
 */
#include "guild/guild_terms.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>

#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "guild/guild.h"

GuildTerms::GuildTerms(Node& ownForm, const Value& brief)
    : form(ownForm)
    , logo(brief["logo_id"].integer(1))
    , colour(brief["background_id"].integer(1))
    , mode(brief["need_confirm"].integer(1))
    , level(brief["need_lv"].number())
{
    wireButtons();
    showSign();
    showTerms();
}

Value GuildTerms::chosen() const
{
    // The guild's record calls the level need_lv, but requests call it min_lv.
    return {{"logo_id", logo}, {"background_id", colour}, {"min_lv", level.number()}, {"need_confirm", mode}};
}

void GuildTerms::wireButtons()
{
    // The handlers hold this object's address, so it has to stay in its place for as long as the
    // form's buttons can be tapped.
    const auto on = [this](std::string_view button, std::function<void()> action) {
        form.get<Widget>(button).onTap(std::move(action));
    };
    on("Button_01", [this] {
        logo = guild::nextSign(guild::SignPart::logo, logo);
        showSign();
    });
    on("Button_02", [this] {
        colour = guild::nextSign(guild::SignPart::colour, colour);
        showSign();
    });
    on("Button_Left_01", [this] { changeMode(); });
    on("Button_Right_01", [this] { changeMode(); });
    on("Button_Left_02", [this] { changeLevel(-1); });
    on("Button_Right_02", [this] { changeLevel(1); });
}

void GuildTerms::showSign()
{
    guild::showSign(form, logo, colour);
}

void GuildTerms::showTerms()
{
    form.get<Widget>("Slice9_Data_Background_02/Label")
        .setText(Global_Config::gameText("GUILD_APPLY_COMFIRM_" + std::to_string(mode)));
    form.get<Widget>("Union_Text_06").setVisible(mode == 1);
    form.get<Widget>("Slice9_Data_Background_03/Label").setText(level.text());
}

void GuildTerms::changeMode()
{
    stage::ignoreDoubleClick();
    // With two modes both arrows do the same, and a second tap counted by mistake would undo the
    // first.
    mode = mode == 1 ? 2 : 1;
    showTerms();
}

// The list goes round. A level that isn't on it counts as the first one.
void GuildTerms::changeLevel(int step)
{
    const Value offered = global_data::guild_create["guild_pre"]["value"];
    const int count = int(offered.size()), place = std::max(1, mylib::index(offered, level));
    // An empty list must end here, since the next step divides by count.
    if (count == 0)
        return;
    // Places count from 1, the remainder from 0. Adding count keeps the sum from going below 0:
    // with 5 levels, a step of -1 from place 1 gives (0 - 1 + 5) % 5 + 1 = 5, and a step of 1 from
    // place 5 gives 1.
    level = offered.at(std::size_t((place - 1 + step + count) % count + 1));
    showTerms();
}

/*
 * Builds what the pages for one piece share: its icons, its coloured name, and a column of lines
 * cloned from one widget of the layout. The constructor does this once, and derived pages then
 * write their numbers into the widgets referenced by lines. piece() looks up the record at each
 * call, so nothing here holds an outdated copy.
 */
#include "equipment/god/god_page.h"

#include <array>
#include <string>
#include <utility>

#include "engine/widgets/text_label.h"
#include "equipment/attributes.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "protocol/actions/user.h"

namespace {

constexpr double lineHeight = 40; // points

struct Attribute {
    std::string_view column, strengthened, refined; // its names
};
constexpr std::array<Attribute, 9> attributes{{
    {"disturb", "干扰", "干扰"},
    {"steal", "抢断", "抢断"},
    {"block", "盖帽", "盖帽"},
    {"rebound", "篮板", "篮板"},
    {"dunk", "扣篮", "灌篮"},
    {"dribble", "控球", "运球"},
    {"pass", "传球", "传球"},
    {"point2", "2分", "2分"},
    {"point3", "3分", "3分"},
}};

}

GodPage::GodPage(
    Kind kind, std::string_view layoutFile, const Value& ownId, SceneManager::Answer openersAnswer)
    : BasicLayer(layoutFile)
    , id(ownId)
    , answer(std::move(openersAnswer))
{
    showIcons();
    makeLines(kind);
}

Value GodPage::piece() const
{
    return kept::equipment(id);
}

void GodPage::showIcons()
{
    const Value row = equipment::rowOf(piece());
    for (const std::string_view icon : {"Background_Icon_Main", "Background_Icon"})
        IconManager::loadItem(get<Widget>(icon), piece()["equip_template_id"]);
    auto& name = get<TextLabel>("Equipment_Name");
    name.setText(row["equip"].text());
    IconManager::colourName(name, IconManager::god_equip_font_color(row["grade"].integer()));
}

void GodPage::makeLines(Kind kind)
{
    const bool refining = kind == Kind::refining;
    auto& pattern = get<Widget>(refining ? "Image_Value01_1" : "Image_Value01");
    pattern.setVisible(false);
    const Value row = equipment::rowOf(piece());
    for (const Attribute& attribute : attributes) {
        // An attribute that the piece lacks gets no line, so positions in lines and in the table
        // can differ. Each line therefore carries its own column.
        if (row[attribute.column].number() <= 0)
            continue;
        const auto line = pattern.clone();
        line->setVisible(true);
        // lines.size() is the number of lines placed so far: the first sits on the pattern, the
        // third 2 * 40 = 80 points below it.
        line->setPosition(pattern.position() - Vec2{0, lineHeight * double(lines.size())});
        pattern.parent()->add(line);
        line->get<Widget>("Equipment_Text_01")
            .setText(std::string(refining ? attribute.refined : attribute.strengthened) + ":");
        // These are references into the clone, so it must stay in the parent for as long as the
        // page uses lines.
        lines.push_back({attribute.column, line->get<Widget>("Equipment_Text_02"),
            line->get<Widget>("Equipment_Text_03"), line->get<Widget>("Equipment_Text_04")});
        line->setName("LINE" + std::to_string(lines.size()));
    }
}

void GodPage::celebrate() const
{
    cFX::playAlone(get<Widget>("Background_Icon"), cFX::createGodUpShow());
}

void GodPage::finish(const Value& used) const
{
    // The currency is requested before the opener hears of the used pieces. The opener may have
    // passed no answer.
    Actions::currencyReq(Value::list());
    if (answer)
        answer(used);
}

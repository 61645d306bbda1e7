/*
 * Shows the strategist's skill or a lock in its place, decided once in the constructor by whether
 * the match has a skill. With one, a tap goes to cast() and update() carries its progress to the
 * bar; without one, `rest` stays null and update() does nothing. The tap's handler holds `this`,
 * so the panel must live as long as its button can be tapped.
 */
#include "match_screens/controls/strategist_panel.h"

#include <memory>

#include "engine/pictures/sheets.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"

StrategistPanel::StrategistPanel(const Widget& layout, court::Match& ownMatch)
    : panel(layout.get<Widget>("ui-battle-SanGuotechnical"))
    , button(panel.get<Button>("ui-battle-SanGuo-Rennick"))
    , match(ownMatch)
{
    panel.setVisible(!court::isPVPMatch(match.mode));
    mylib::alignWidget2LeftBottom(panel.parent()->size(), panel);
    const bool hasSkill = match.junshiSkill.has_value();
    for (const std::string_view part :
        {"positionName", "SanGuo_Technical_White_Background", "SanGuo_Technical_Frame_Background"})
        panel.get<Widget>(part).setVisible(hasSkill);
    for (const std::string_view lock :
        {"LOck_SanGuo_Technica", "Lock_JRV_Battle_SanGuo_Button_Portrait_Background"})
        panel.get<Widget>(lock).setVisible(!hasSkill);
    button.setVisible(hasSkill);
    if (hasSkill)
        showSkill();
}

void StrategistPanel::showSkill()
{
    // The skill is read without a test, so this may be called only when there is one.
    const int id = match.junshiSkill->id;
    const IconManager::SheetPicture picture = IconManager::strategistSkill(id);
    // The sheet comes first, since the button then takes its picture from it by the frame's name.
    sheets::load(picture.sheet);
    button.setPicture(picture.frame, From::frame);
    panel.get<Widget>("positionName").setText(global_data::military[id]["NAME"].text());
    button.onTap([this] { cast(); });

    auto& ground = panel.get<Image>("JRV_Battle_SanGuo_Button_Portrait_Background");
    const auto bar = std::make_shared<Progress>();
    if (const Picture* const shown = ground.picture())
        bar->setPicture(shown->name);
    bar->setSize(ground.size());
    bar->setWay(Progress::Way::upward);
    mylib::coverWidgetWith(ground, bar);
    // A plain pointer for update(); the widget tree has to keep the bar alive.
    rest = bar.get();
}

void StrategistPanel::update()
{
    if (rest)
        rest->setPercent(match.junshiSkill->processingBar());
}

void StrategistPanel::cast()
{
    // A tap while the skill isn't prepared has no effect.
    if (match.junshiSkill->isPrepared())
        match.junshiSkill->useSkill();
}

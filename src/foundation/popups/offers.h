// What only scripts and tools call, and the screens to which no button leads any more. The rest of the game
// needs none of it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/texts/label.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/text_label.h"
#include "foundation/effects/effect.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"

// Where errors end that nobody handles. The log gets the text, the player reads that something went wrong.
// Records and lists are ignored.
void G_TRACKBACK(const Value& error);

// Opens the popup in which the user buys diamonds, for the native side.
void Recharge2Java();

namespace Global_Config {

inline constexpr bool RESOURCE_HD = false;
inline constexpr int player_tili_lingqu_nowait_zuanshicost = 2; // diamonds, to collect energy without waiting

// Names of the town's buildings.
inline constexpr std::string_view PVELIANSAI = "PveRoom", XUANXIUDALOU = "RookieRoom", JRVSTORE = "MallRoom",
                                  QIUYUANSHE = "LivingRoom", PVPXUNHUISAI = "PvpRoom",
                                  SHENMISHANGCHENG = "MerchandiseRoom", DONGXIBUTIAOZHANSAI = "AllStarRoom",
                                  ZHUANBEIHOUQINBU = "EquipRoom", TILIYINPINCHANG = "DrinkFactory",
                                  DAOJUGONGCHANG = "ItemFactory", ZHANSHUCHANG = "TacticalRoom",
                                  JINNEGGUAN = "SkillRoom", SANGUOCHUANYUE = "SanGuoRoom";

// The sum of a lineup's salaries. The back-to-back ladder has a lineup of its own, in the ladder's record.
double getAllUserPlayerSalary(const Value& teamType = {}, const Value& backToBack = {});

// --- files. Some layouts have the size that they were drawn for in their names: "Mail_2048x1536.json".
void initData();
const std::string& getJson_suffix();
std::string getFileNameWithSuffix(std::string_view layout);
bool isFileExist(std::string_view path);
std::string getFileNameWithExist(std::string_view name, std::string_view otherwise);

// --- texts, tables and time
std::string getIntFromFloat(const Value& a, const Value& b); // a / b without its decimals
std::string getIntPercent(const Value& a, const Value& b);
std::optional<int> findDotInString(const Value& value); // its place, counted from 1
std::shared_ptr<Label> getLabelOutLineWithStr(
    std::string_view text, Colour colour, double fontSize, const Node& place);
void showError(std::string_view text);
int getTableLen(const Value& table);
double getCurrentTimeInSecs(); // with fractions

// --- sprites of single frames; none when there is no such picture
std::shared_ptr<Sprite> getPlayerTXSprite(int id);
std::shared_ptr<Sprite> getEquipSprite(std::string_view frame);
std::shared_ptr<Sprite> getItemSprite(std::string_view frame);
std::shared_ptr<Sprite> getTianFuSprite(int id);
std::shared_ptr<Sprite> getActiveSkillSprite(int id);
std::shared_ptr<Sprite> getJunShiJiSprite(int id);
std::shared_ptr<Sprite> getTacticsSprite(int id);
Colour getColorWithQuality(int quality);

}

namespace mylib {

std::string lastComponent(std::string_view text);  // behind the last dot
std::string firstComponent(std::string_view text); // before the first dot

// How far a point is from the straight way from a to b and its ends, or `noDistance` when these are the same.
double distPoint2Line(Vec2 point, Vec2 a, Vec2 b);

// These put a widget into a corner of the screen, as alignWidget2LeftBottom does.
void alignWidget2RightBottom(Size parent, Widget& widget);
void alignWidget2RightTop(Size parent, Widget& widget);
void alignWidget2LeftTop(Size parent, Widget& widget);

void recursiveSetWidgetOpacity(Node& widget, int opacity);
void updateSliderManually(Slider& slider, const ScrollView& view);

}

// What screens may ask beside the members of BasicLayer.
namespace basic_layer {

Size getLayerContentSize(const Node& layer, int tag); // of the child with that tag
// Puts an outlined label in the place of this one, which is removed.
Label& replaceLabelWithOutlineStyle(TextLabel& label);

// The place of an item in a grid. Items are counted from 1, the first row is the highest, the last lies at 0.
struct Grid {
    int count, perRow;
    double rowHeight, rowGap, columnWidth, columnGap;
    double left = 0;
};
Vec2 getPosWithParams(const Grid& grid, int index);
Vec2 getPosWithParamsHengPai(int index, double width, double gap); // in one row

}

namespace tips_layer {

void createFadeTipsByPosition(std::string_view text, Colour colour = mylib::redColor,
    std::optional<Vec2> position = {}); // of the lower left corner
std::shared_ptr<Panel> createMVPTagTips(int kind);

}

namespace game_common {
bool checkGoldSufficence(double cost);
}

namespace SceneManager {
std::shared_ptr<Scene> getLastScene();
}

namespace cFX {
// These do nothing when the effect is none.
void setCheckCustomEvent(const EffectPtr& effect, bool check);
void setKeepAfterEnded(const EffectPtr& effect, bool keep);
}

namespace cUserData {
inline constexpr bool power_flag = false; // a red dot that is never on
}

namespace global_data {
using IconManager::getItemIconByID;
}

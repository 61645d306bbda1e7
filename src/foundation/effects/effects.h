// The catalogue of effects. A call makes a new one, which the caller adds where it is to be seen:
//
//   cell.add(cFX::createSelectItem());
//   inMiddle(panel, cFX::createShowSkillUpFX());
//
// Most effects differ only in the names of their files and clips, so their creators are constants that can be
// called like functions. An unknown kind gives no effect.
#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <utility>

#include "foundation/effects/effect.h"

namespace cFX {

enum class Plays { once, forEver };
using enum Plays;

// What a skeleton shows in place of one of its pictures: files from the writable "tmp/" or the packages.
struct Exchange {
    std::string_view region, image;
    std::optional<int> count = {}; // then there are so many pictures, and both names get numbers from 1
};

struct Manner {
    bool staysAtEnd = false;
    bool hasEvents = false;      // handlers hear of the clip's own events
    bool startsAnywhere = false; // at a random point, so that copies don't pulse together
    std::optional<Exchange> exchange = {};
};

struct Creator {
    std::string_view skeleton, clip;
    Plays plays = once;
    Manner manner = {};
    EffectPtr operator()() const;
};

// The clips of kind 1, 2 and so on; "" where there is no such kind.
struct CreatorByKind {
    std::string_view skeleton;
    Plays plays;
    std::array<std::string_view, 6> clips;
    EffectPtr operator()(int kind) const;
};

struct CreatorByClip {
    std::string_view skeleton;
    std::string_view usualClip = "";
    EffectPtr operator()(std::string_view clip) const;
    EffectPtr operator()() const { return operator()(usualClip); }
};

// --- widgets and screens
inline constexpr Creator createButtonNormal1{
    "anniu_tishitexiao", "putong1", forEver, {.startsAnywhere = true}}; // of 146 x 48
inline constexpr Creator createButtonNormal2{
    "anniu_tishitexiao", "putong2", forEver, {.startsAnywhere = true}}; // of 109 x 42
inline constexpr Creator createButtonSanguo{
    "anniu_tishitexiao", "sanguo", forEver, {.startsAnywhere = true}}; // of 142 x 44
inline constexpr Creator createSelectItem{"wupinxuanzhong", "animation", forEver};
inline constexpr Creator createSettingSelect{"xuanzhongkuang", "animation_add", forEver};
inline constexpr CreatorByKind createArrowAni{"jt", forEver, {"left", "right"}};
inline constexpr Creator createMailAni{"youjiantixing", "animation", forEver};
inline constexpr Creator mainMenuIcon{"zhujiemian_icon", "animation", forEver, {.startsAnywhere = true}};
inline constexpr Creator createVIPEffect{"VIP_icon_guangquan", "VIP_add", forEver};
inline constexpr Creator createVIPBGLight{"VIP_icon_guangquan", "VIP_diguang_add", forEver};
inline constexpr Creator createVIPGift{"VIP_icon_guangquan", "ZI_dalibao_diguang", forEver};
inline constexpr Creator createVIPIcon{"VIP_icon_guangquan", "icon_add", forEver};
inline constexpr Creator createPlayInfo{"qiuyuanxinxi", "animation_add", forEver};
inline constexpr Creator createGPPlayerBG{"qiuyuanxinxi_xin", "H", forEver};
inline constexpr Creator createSnowFX{"xuehua", "xuehua_2", forEver};

// --- the town, start-up and what opens there
inline constexpr Creator createMainInterfaceSeaAnim{"main_interface", "haimian", forEver};
inline constexpr Creator createMainInterfaceMotianlunAnim{"main_interface", "motianlun", forEver};
inline constexpr Creator createMainInterfacePenquanAnim{"main_interface", "penquan", forEver};
inline constexpr Creator createMainInterfaceSanguoDoorAnim{"main_interface", "sanguo", forEver};
inline constexpr Creator createMainInterfaceDrinkFactoryAnim{
    "main_interface", "Button-Major-Drink-Factory-ip1", forEver};
inline constexpr Creator createMainInterfaceScoutCenterAnim{
    "main_interface", "Button-Major-Scout-Center-ip1", forEver};
inline constexpr Creator createMainInterfaceShuAnim{"main_interface", "shu", forEver};
inline constexpr Creator createMainInterfaceShuiAnim{"main_interface", "shui", forEver};
inline constexpr CreatorByClip createMainInterfaceXMAS{"main_interface"};
inline constexpr Creator createGuideNewFunctionOpen{"xingongneng", "jihuo"};
std::array<EffectPtr, 2> createUnlockMode(); // stars, then the unlocking
inline constexpr Creator createTeamUpgrade{"qiuduishengji00", "qiuduishengji"};
EffectPtr createTeamSelect(); // all clubs' badges
inline constexpr Creator createLoginMenuEffect{"denglujiemian", "denglu", forEver};

// --- tutorial
inline constexpr Creator createTutorialHand{"xiaoshou", "animation", forEver};
inline constexpr Creator createTutorialHandNew{"new_xiaoshou", "animation", forEver};
inline constexpr Creator createTutorialHandMove{"new_xiaoshou", "animation_move", forEver};
inline constexpr Creator createGuideTip{"xinshouyindao_jiantou", "jiantou", forEver};
inline constexpr Creator createGuidePrompt{"tishi", "ts", forEver};
inline constexpr Creator createGuideLight{"xinshouyindao_shanping", "shandian_xinshou"};
inline constexpr Creator createGuideWin{"guanjunhuode", "guanjun"};
inline constexpr CreatorByKind createGuideDialog{"zimu", once, {"zimu_KC", "zimu_JS"}};
inline constexpr Creator createGuideChangePlayer{"huanqiuyuan", "animation", forEver};

// --- scouting and drawing cards; a card's picture is "tmp_card_img_%d.png" with its index
EffectPtr createScoutLight(int kind); // 1: level light, else turning light
inline constexpr CreatorByKind createScoutBuy{"chouka_goumai", once,
    {"yinliao_1", "yinliao_10", "huizhang_1", "huizhang_10", "huizhang_1_jf", "huizhang_10_jf"}};
inline constexpr Creator createScoutBP{
    "bianpao", "BP", once, {.exchange = Exchange{"chouka/chouka_goumai/bianpao", "bp_tex.png"}}};
inline constexpr Creator createScoutBg{"BG_chouka", "chouka_down", forEver};
inline constexpr Creator createScoutBlink{"BG_chouka_shan", "shanguang", forEver};
inline constexpr Creator createScoutItemBG{"GP_ZB", "animation", forEver};
EffectPtr createDrawCardNew(std::optional<int> card, int drawType);
EffectPtr createDrawPlayerNew(const Value& playerId);
EffectPtr createDrawFontAni(int name, int stars); // "player_name_%d.png", made before
inline constexpr Creator createSuperStar{"juxingchouqu", "JX", forEver};
EffectPtr createGoldCritEffect(int multiplier);
inline constexpr Creator createLightCircle{"chouka", "jingliang", forEver};
inline constexpr Creator createDrawCardFullScreenAnim{"chouka_qian", "animation"};
EffectPtr createDrawCardNormal(std::optional<int> card = {});
EffectPtr createDrawCardRare(std::optional<int> card = {});

// --- rewards, chests and results
EffectPtr createObtainAward(int kind); // 1: it pops up; 2: the light behind it
EffectPtr createGiftAni(int kind);     // the same with the picture "item_tex.png"
inline constexpr Creator createBattleBox{"choubaoxiang", "choubaoxiang"};
inline constexpr CreatorByClip createBoxLighting{"baoxiang", "baoxiang_light"};
std::string_view boxClip(std::string_view picture); // for the chest that this one shows
inline constexpr CreatorByKind createBackToBackBaoXiang{
    "baoxiang_BKB", forEver, {"baoxiang", "baoxiang_GD", "baoxiang_D", "baoxiang_K"}};
EffectPtr createStarEffect(int stars);
inline constexpr Creator playerLevelUP{"shengji", "animation"};
EffectPtr createDrawHeroNew(const Value& generalId);
inline constexpr Creator createDrawHeroName{
    "wujiang_huode", "wujiang_zi", once, {.exchange = Exchange{"wujiang_huode/zi/halvorn", "hero_name.png"}}};
inline constexpr Creator createGetSponsor{"lingzanzhu", "animation"};
inline constexpr Creator createLottoAnimation{
    "daletou", "xipai", once, {.exchange = Exchange{"xipai_daletou/00", "lottotest.png", 6}}};
inline constexpr Creator createLottoOpenCardAnimation{
    "daletou", "fanpai", once, {.exchange = Exchange{"xipai_daletou/001", "lottotest.png"}}};
inline constexpr Creator createGiftAnimation{"baoxiang_zjm", "000", forEver};
inline constexpr Creator createTowDayGift{"mingrisonghaoli", "animation", forEver};

// --- players, skills and equipment
EffectPtr createGPPlayer(const Value& playerId, int kind = 0); // 1 and 2: marks; else he is evolved
EffectPtr createPlayerCenter(std::string_view clip, Plays plays = forEver);
inline constexpr Creator createPlayerTrain{"qiuyuanxunlianzhong", "xunlianzhong", forEver};
inline constexpr Creator createRecruitableEffect{"zhaomuqiuyuan", "animation", forEver};
EffectPtr createPowerUpAni(int kind); // 1: drinks are being made; else they are collected
EffectPtr createPowerStatusFX(std::string_view clip, double scale = 1); // "lv", "huang" or "hong"
inline constexpr Creator playerPowerUp{"qiuyuanshengjie", "animation_add"};
inline constexpr Creator talentUpgrade{"tianfushengji", "tianfushengji"};
inline constexpr Creator recoverEnergy{"buchontili", "texiao_add"};
inline constexpr Creator topoSuccess{"tupochenggong", "animation", forEver};
inline constexpr Creator topoSuccess_bai{"tupochenggong_shanbai", "shanbai"};
inline constexpr Creator createShowSkillFX{"zhengquefuti", "zhengquefuti", forEver};
inline constexpr Creator createShowSkillUpFX{"zhudongjinengshengji", "animation"};
EffectPtr createBigStartUpLevel(const Value& playerId);
inline constexpr Creator createBigStartUseButton{"juxing", "shengxing", forEver};
inline constexpr Creator createBigStartLoadingBar{"juxing", "jindutiao", forEver};
inline constexpr Creator createPlayerPos{"qiuyuanpeizhi_xin", "animation", forEver};
inline constexpr Creator createTactics{"zhanshupeizhi", "animation", forEver};
inline constexpr Creator createTacticsTrain{"xunlianzhong_ZS", "xunlianzhong_ZS", forEver};
EffectPtr createJunshiSkillShow(const Value& skillId);
inline constexpr CreatorByKind createEquipAni{"zhuangbeichushou_zhuangbeipinjie", forEver, {"+2_+9", "+10"}};
inline constexpr Creator createEquipStrengthAni{"zhuangbeiqianghua", "1_add"};
inline constexpr Creator createGodFadeOut{"xiaoshi", "xiaoshi"};
inline constexpr Creator createGodUpShow{"shenzhuangxishou", "xishou"};
inline constexpr Creator createEquippment_6plus{"zhuangbeichushou_zhuangbeipinjie", "+6-+10_add", forEver};
inline constexpr Creator createEquippment_10plus{"zhuangbeichushou_zhuangbeipinjie", "+11-+19_add", forEver};
inline constexpr Creator createEquippment_20{"zhuangbeichushou_zhuangbeipinjie", "+20_add", forEver};
inline constexpr Creator createEquippment_lighting{
    "zhuangbeichushou_zhuangbeipinjie", "4se_liuguang_add", forEver};
inline constexpr Creator equippmentEnhance1{"zhuangbeiqianghua", "1_add"};
inline constexpr Creator equippmentEnhance2{"zhuangbeiqianghua", "2_add"};
inline constexpr Creator createShortOfEnergyEffect{"tilibuzu", "animation", forEver};
inline constexpr Creator createCombatPowerUp{"zhanlitisheng", "animation"};

// --- game modes and maps
inline constexpr CreatorByKind createLeagueAnimation{"liansaijiazai", once, {"1", "2", "3"}};
inline constexpr Creator createNewGameRound{"beikaobei", "bkb"};
inline constexpr Creator createNewGameSchedule{"xinsaicheng", "kaishi"};
inline constexpr Creator createSanguoSelected_City{"sanguodiyu01", "jianzhu", forEver};
inline constexpr Creator createSanguoSelected_General{"sanguodiyu01", "wujiang", forEver};
inline constexpr Creator createSanguoNewEffect{"sanguo_new", "new", forEver};
inline constexpr Creator sanguoMapDoor{"sanguodiyu", "1", forEver};
EffectPtr createGodSnatchAni(int kind);  // 1: board; 2: choice; 3: ready; 4: a piece, "god_piece_item.png"
EffectPtr createGodComposeAni(int kind); // 1: "compose_widget.png"; 3 to 5 pieces: "god_equip_item%d.png"
std::array<EffectPtr, 2> createActivitie();

// --- matches
EffectPtr createVSEffect();
EffectPtr createMatchQuarterLoading(int quarter); // above 4: the deciding moment
inline constexpr Creator createActiveSkillEffect{"chixubuff", "zengyibuff", forEver};
EffectPtr createDizzyFX();
EffectPtr createUpFX(int attribute, int value); // always three digits
EffectPtr createDownFX(int attribute, int value);
inline constexpr Creator createSkillCDRecoverEffect{"jinenghuifu", "jinenghuifu"};
EffectPtr createSkillEffect(std::string_view skeletonName);
EffectPtr createPitchEffect();

// The icons of the attributes that skills change, from 1: dunk, two points, three points, disturbance, steal,
// block, dribble, rebound, pass, all.
inline constexpr std::array<std::string_view, 10> skill_property_attachment_name{"buff/10/guanlan",
    "buff/10/2fen", "buff/10/3fen", "buff/10/ganrao", "buff/10/qiangduan", "buff/10/gaimao", "buff/10/yunqiu",
    "buff/10/lanban", "buff/10/chuanqiu", "buff/10/quanshuxing"};

// --- start-up. Screens wait for events of some clips: from then on these come even when the skeleton is
// missing.
void install();

}

/*
 * Builds the list of effects that a showcase can offer, each with its creator's name, a caption
 * and a function that makes it. The functions widgets() to matches() each return the entries of
 * one area, and samples() joins them once and keeps the result. An entry holds no effect, only the
 * means to make some: one(), each() and pair() wrap creators of different shapes into functions
 * that take nothing and return a vector. Building the list therefore makes no effects, and every
 * call of an entry's function runs its creators again.
 */
#include "foundation/effects/samples.h"

#include <initializer_list>

#include "foundation/effects/effects.h"

namespace {

using namespace cFX;
using Make = std::function<std::vector<EffectPtr>()>;

// Names for the third field of an entry, Sample::loops, so that the tables below can be read
// without looking up the struct.
constexpr bool always = true, onCall = false;
// Template ids that stand in for the ones a screen would pass: the two players for
// createDrawPlayerNew, general for createDrawHeroNew and evolved for createGPPlayer.
// createBigStartUpLevel takes player too.
constexpr int player = 100001, lesserPlayer = 100055, general = 500026, evolved = 100461;

// Takes whatever can be called without arguments, a function or a lambda. A function pointer
// doesn't carry default arguments, so a creator that has parameters needs a lambda around it, even
// when all of them have defaults.
template <class Creator> Make one(Creator create)
{
    // The creator is captured by value because the function outlives this call: it stays in the
    // list and runs much later.
    return [create] { return std::vector<EffectPtr>{create()}; };
}

// One of each kind, or one with each value.
template <class Creator, class Argument> Make each(Creator create, std::initializer_list<Argument> arguments)
{
    // The values are copied into a vector. An initializer_list only refers to an array that is
    // gone once the group function has returned, while this lambda is called long after that. The
    // string_views among the values stay valid because they point to literals.
    return [create, all = std::vector<Argument>(arguments)] {
        std::vector<EffectPtr> effects;
        // Effects come out in the order of the arguments, so an index into the result stands for
        // the same value on every call.
        for (const Argument& argument : all)
            effects.push_back(create(argument));
        return effects;
    };
}

// For creators that return two effects at once. Whether the two are shown as parts of one effect
// isn't decided here but by the last field of the entry, which has to be set to true there.
Make pair(std::array<EffectPtr, 2> (*create)())
{
    return [create] {
        const std::array<EffectPtr, 2> both = create();
        // The parentheses matter: with braces this would be a vector of two iterators instead of a
        // vector of the two effects.
        return std::vector(both.begin(), both.end());
    };
}

// Buttons, icons, VIP decorations and other small pieces of the interface.
std::vector<Sample> widgets()
{
    // The fields follow the order of Sample: creator, caption, loops, make and, if given,
    // together. Creator and caption have the same type, so the compiler doesn't notice when they
    // are swapped.
    return {
        {"createButtonNormal1", "按钮闪光 大", always, one(createButtonNormal1)},
        {"createButtonNormal2", "按钮闪光 小", always, one(createButtonNormal2)},
        {"createButtonSanguo", "按钮闪光 三国", always, one(createButtonSanguo)},
        {"createSelectItem", "物品选中", onCall, one(createSelectItem)},
        {"createSettingSelect", "选中框", onCall, one(createSettingSelect)},
        {"createArrowAni", "箭头", onCall, each(createArrowAni, {1, 2})},
        {"createMailAni", "邮件提醒", onCall, one(createMailAni)},
        {"mainMenuIcon", "主界面图标", onCall, one(mainMenuIcon)},
        {"createVIPEffect", "VIP光圈", always, one(createVIPEffect)},
        {"createVIPBGLight", "VIP底光", always, one(createVIPBGLight)},
        {"createVIPGift", "VIP大礼包", always, one(createVIPGift)},
        {"createVIPIcon", "VIP图标", always, one(createVIPIcon)},
        {"createPlayInfo", "球员信息", onCall, one(createPlayInfo)},
        {"createGPPlayerBG", "进化球员背景", onCall, one(createGPPlayerBG)},
        {"createSnowFX", "飘雪", onCall, one(createSnowFX)},
    };
}

// The main screen with its buildings, and what is shown on unlocking, upgrading, choosing a team
// and logging in.
std::vector<Sample> town()
{
    // Each name is passed to createMainInterfaceXMAS by itself, so that one entry makes eight
    // effects. The list may be local because each() copies it.
    const std::initializer_list<std::string_view> festive{
        "xingkong", "pve", "youju", "shangdian", "pvp", "dongxibu", "gonghui", "zhanshuguan"};
    // createUnlockMode ends with true: its two effects belong together and aren't alternatives,
    // unlike the eight of createMainInterfaceXMAS.
    return {
        {"createMainInterfaceSeaAnim", "海面", onCall, one(createMainInterfaceSeaAnim)},
        {"createMainInterfaceMotianlunAnim", "摩天轮", onCall, one(createMainInterfaceMotianlunAnim)},
        {"createMainInterfacePenquanAnim", "喷泉", onCall, one(createMainInterfacePenquanAnim)},
        {"createMainInterfaceSanguoDoorAnim", "三国之门", onCall, one(createMainInterfaceSanguoDoorAnim)},
        {"createMainInterfaceDrinkFactoryAnim", "饮料工厂", onCall, one(createMainInterfaceDrinkFactoryAnim)},
        {"createMainInterfaceScoutCenterAnim", "球探中心", onCall, one(createMainInterfaceScoutCenterAnim)},
        {"createMainInterfaceShuAnim", "树", onCall, one(createMainInterfaceShuAnim)},
        {"createMainInterfaceShuiAnim", "水", onCall, one(createMainInterfaceShuiAnim)},
        {"createMainInterfaceXMAS", "节日装扮", onCall, each(createMainInterfaceXMAS, festive)},
        {"createGuideNewFunctionOpen", "新功能开启", onCall, one(createGuideNewFunctionOpen)},
        {"createUnlockMode", "功能解锁", onCall, pair(createUnlockMode), true},
        {"createTeamUpgrade", "球队升级", onCall, one(createTeamUpgrade)},
        {"createTeamSelect", "选择球队", onCall, one(createTeamSelect)},
        {"createLoginMenuEffect", "登录界面", onCall, one(createLoginMenuEffect)},
    };
}

// Hands, arrows and prompts that guide a beginner. Only createTutorialHand plays all the time; the
// others wait for a tap.
std::vector<Sample> tutorial()
{
    return {
        {"createTutorialHand", "引导小手", always, one(createTutorialHand)},
        {"createTutorialHandNew", "点击小手", onCall, one(createTutorialHandNew)},
        {"createTutorialHandMove", "拖动小手", onCall, one(createTutorialHandMove)},
        {"createGuideTip", "引导箭头", onCall, one(createGuideTip)},
        {"createGuidePrompt", "提示", onCall, one(createGuidePrompt)},
        {"createGuideLight", "闪电", onCall, one(createGuideLight)},
        {"createGuideWin", "冠军获得", onCall, one(createGuideWin)},
        {"createGuideDialog", "字幕", onCall, each(createGuideDialog, {1, 2})},
        {"createGuideChangePlayer", "换球员", onCall, one(createGuideChangePlayer)},
    };
}

// Drawing cards and players. None of these loops.
std::vector<Sample> scouting()
{
    // Where a creator takes two arguments, a lambda fixes the first and each() varies the second:
    // createDrawCardNew gets (1, 1) and (1, 3), createDrawFontAni gets (1, 1), (1, 3) and (1, 5).
    // The values for createGoldCritEffect have one, two and three digits.
    return {
        {"createScoutLight", "抽奖灯光", onCall, each(createScoutLight, {1, 2})},
        {"createScoutBuy", "抽卡购买", onCall, each(createScoutBuy, {1, 2, 3, 4, 5, 6})},
        {"createScoutBP", "鞭炮", onCall, one(createScoutBP)},
        {"createScoutBg", "抽卡背景", onCall, one(createScoutBg)},
        {"createScoutBlink", "背景闪光", onCall, one(createScoutBlink)},
        {"createScoutItemBG", "装备底光", onCall, one(createScoutItemBG)},
        {"createDrawCardNew", "抽卡", onCall,
            each([](int type) { return createDrawCardNew(1, type); }, {1, 3})},
        {"createDrawPlayerNew", "球员亮相", onCall, each(createDrawPlayerNew, {player, lesserPlayer})},
        {"createDrawFontAni", "球员名字", onCall,
            each([](int stars) { return createDrawFontAni(1, stars); }, {1, 3, 5})},
        {"createSuperStar", "巨星抽取", onCall, one(createSuperStar)},
        {"createGoldCritEffect", "购买金币暴击", onCall, each(createGoldCritEffect, {5, 12, 150})},
        {"createLightCircle", "光圈", onCall, one(createLightCircle)},
        {"createDrawCardFullScreenAnim", "全屏抽卡", onCall, one(createDrawCardFullScreenAnim)},
        {"createDrawCardNormal", "普通抽卡", onCall, one([] { return createDrawCardNormal(); })},
        {"createDrawCardRare", "稀有抽卡", onCall, one([] { return createDrawCardRare(); })},
    };
}

// Rewards, chests, the lottery and the result of a match. None of these loops.
std::vector<Sample> rewards()
{
    const std::initializer_list<std::string_view> boxes{
        "baoxiang_light", "baoxiang_white", "baoxiang_violet"};
    // createStarEffect starts from 0, so it makes four effects for 0 to 3. createBoxLighting makes
    // one for each name in boxes.
    return {
        {"createObtainAward", "获得奖励", onCall, each(createObtainAward, {1, 2})},
        {"createGiftAni", "奖励弹出", onCall, each(createGiftAni, {1, 2})},
        {"createBattleBox", "抽宝箱", onCall, one(createBattleBox)},
        {"createBoxLighting", "宝箱闪光", onCall, each(createBoxLighting, boxes)},
        {"createBackToBackBaoXiang", "背靠背宝箱", onCall, each(createBackToBackBaoXiang, {1, 2, 3, 4})},
        {"createStarEffect", "胜利结算", onCall, each(createStarEffect, {0, 1, 2, 3})},
        {"playerLevelUP", "球员升级", onCall, one(playerLevelUP)},
        {"createDrawHeroNew", "武将获得", onCall, one([] { return createDrawHeroNew(general); })},
        {"createDrawHeroName", "武将名字", onCall, one(createDrawHeroName)},
        {"createGetSponsor", "拉赞助", onCall, one(createGetSponsor)},
        {"createLottoAnimation", "大乐透洗牌", onCall, one(createLottoAnimation)},
        {"createLottoOpenCardAnimation", "大乐透翻牌", onCall, one(createLottoOpenCardAnimation)},
        {"createGiftAnimation", "主界面宝箱", onCall, one(createGiftAnimation)},
        {"createTowDayGift", "明日送好礼", onCall, one(createTowDayGift)},
    };
}

// Effects around a single player: training, upgrades, energy and fighting strength.
std::vector<Sample> players()
{
    // Eleven clips of the same creator. They are passed as string_view, so the lambda that
    // receives them has to take that type.
    const std::initializer_list<std::string_view> marks{"KSX", "qiuyuanming", "zhanli", "xuanzhong",
        "kezhuangbei_+", "xunlianchenggong", "tupo_bai", "tupo_lv", "tupo_lan", "tupo_zi", "tupo_cheng"};
    const std::initializer_list<std::string_view> energies{"lv", "huang", "hong"};
    // The order of the values is the order of the effects: createGPPlayer makes kinds 1 and 2
    // before kind 0. Only createRecruitableEffect and createShortOfEnergyEffect play all the time.
    return {
        {"createGPPlayer", "进化球员", onCall,
            each([](int kind) { return createGPPlayer(evolved, kind); }, {1, 2, 0})},
        {"createPlayerCenter", "球员中心", onCall,
            each([](std::string_view clip) { return createPlayerCenter(clip); }, marks)},
        {"createPlayerTrain", "球员训练中", onCall, one(createPlayerTrain)},
        {"createRecruitableEffect", "可招募球员", always, one(createRecruitableEffect)},
        {"createPowerUpAni", "体力饮品厂", onCall, each(createPowerUpAni, {1, 2})},
        {"createPowerStatusFX", "体力状态", onCall,
            each([](std::string_view clip) { return createPowerStatusFX(clip); }, energies)},
        {"playerPowerUp", "球员升阶", onCall, one(playerPowerUp)},
        {"talentUpgrade", "天赋升级", onCall, one(talentUpgrade)},
        {"recoverEnergy", "补充体力", onCall, one(recoverEnergy)},
        {"topoSuccess", "突破成功", onCall, one(topoSuccess)},
        {"topoSuccess_bai", "突破闪白", onCall, one(topoSuccess_bai)},
        {"createBigStartUpLevel", "巨星升级", onCall, one([] { return createBigStartUpLevel(player); })},
        {"createBigStartUseButton", "升星按钮", onCall, one(createBigStartUseButton)},
        {"createBigStartLoadingBar", "巨星进度条", onCall, one(createBigStartLoadingBar)},
        {"createPlayerPos", "球员配置", onCall, one(createPlayerPos)},
        {"createCombatPowerUp", "战力提升", onCall, one(createCombatPowerUp)},
        {"createShortOfEnergyEffect", "体力不足", always, one(createShortOfEnergyEffect)},
    };
}

// Skills, tactics and equipment.
std::vector<Sample> skillsAndEquipment()
{
    // createEquipAni loops although it has two kinds, so whoever shows it must deal with a looping
    // entry that makes more than one effect. createJunshiSkillShow makes five, one for each skill
    // id.
    return {
        {"createShowSkillFX", "技能展示", onCall, one(createShowSkillFX)},
        {"createShowSkillUpFX", "主动技能升级", onCall, one(createShowSkillUpFX)},
        {"createTactics", "战术配置", onCall, one(createTactics)},
        {"createTacticsTrain", "战术训练中", onCall, one(createTacticsTrain)},
        {"createJunshiSkillShow", "军师技能", onCall,
            each(createJunshiSkillShow, {510001, 510002, 510003, 510004, 510005})},
        {"createEquipAni", "装备强化光", always, each(createEquipAni, {1, 2})},
        {"createEquipStrengthAni", "装备强化", onCall, one(createEquipStrengthAni)},
        {"createGodFadeOut", "神装消失", onCall, one(createGodFadeOut)},
        {"createGodUpShow", "神装吸收", onCall, one(createGodUpShow)},
        {"createEquippment_6plus", "装备+6", always, one(createEquippment_6plus)},
        {"createEquippment_10plus", "装备+11", always, one(createEquippment_10plus)},
        {"createEquippment_20", "装备+20", always, one(createEquippment_20)},
        {"createEquippment_lighting", "装备流光", always, one(createEquippment_lighting)},
        {"equippmentEnhance1", "装备强化一", onCall, one(equippmentEnhance1)},
        {"equippmentEnhance2", "装备强化二", onCall, one(equippmentEnhance2)},
    };
}

// Leagues, the Sanguo map, the snatching and composing of divine equipment, and activities.
std::vector<Sample> modes()
{
    // createActivitie is a pair shown together. The values for createGodComposeAni aren't
    // consecutive: 2 is left out, so the second effect belongs to 3.
    return {
        {"createLeagueAnimation", "联赛加载", onCall, each(createLeagueAnimation, {1, 2, 3})},
        {"createNewGameRound", "背靠背新回合", onCall, one(createNewGameRound)},
        {"createNewGameSchedule", "新赛程", onCall, one(createNewGameSchedule)},
        {"createSanguoSelected_City", "选中城池", onCall, one(createSanguoSelected_City)},
        {"createSanguoSelected_General", "选中武将", onCall, one(createSanguoSelected_General)},
        {"createSanguoNewEffect", "三国新", onCall, one(createSanguoNewEffect)},
        {"sanguoMapDoor", "三国地图门", onCall, one(sanguoMapDoor)},
        {"createGodSnatchAni", "神装抢夺", onCall, each(createGodSnatchAni, {1, 2, 3, 4})},
        {"createGodComposeAni", "神装合成", onCall, each(createGodComposeAni, {1, 3, 4, 5})},
        {"createActivitie", "活动", onCall, pair(createActivitie), true},
    };
}

// What is seen before and during a match. None of these loops.
std::vector<Sample> matches()
{
    // The lambdas supply fixed values that a match would otherwise provide, such as 2 and 25 for
    // createUpFX.
    return {
        {"createVSEffect", "对阵", onCall, one(createVSEffect)},
        {"createMatchQuarterLoading", "开场动画", onCall, each(createMatchQuarterLoading, {1, 2, 3, 4, 5})},
        {"createActiveSkillEffect", "持续增益", onCall, one(createActiveSkillEffect)},
        {"createDizzyFX", "眩晕", onCall, one(createDizzyFX)},
        {"createUpFX", "属性提升", onCall, one([] { return createUpFX(2, 25); })},
        {"createDownFX", "属性下降", onCall, one([] { return createDownFX(5, 7); })},
        {"createSkillCDRecoverEffect", "技能恢复", onCall, one(createSkillCDRecoverEffect)},
        {"createSkillEffect", "主动技能", onCall, one([] { return createSkillEffect("skill_1"); })},
        {"createPitchEffect", "球场", onCall, one(createPitchEffect)},
    };
}

}

namespace cFX {

// The reference stays valid until the program ends, so callers may keep references to entries and
// their string_views.
const std::vector<Sample>& samples()
{
    // Built on the first call only; later calls answer the same list.
    static const std::vector<Sample> all = [] {
        std::vector<Sample> list;
        // The order here is the order of the finished list. A new group has to be named here, or
        // its entries never appear, and it must have the same signature, since the braces hold
        // plain function pointers of one type.
        for (const auto group :
            {widgets, town, tutorial, scouting, rewards, players, skillsAndEquipment, modes, matches})
            for (const Sample& sample : group())
                list.push_back(sample);
        // Only entries have been copied up to here; no creator has run yet.
        return list;
    }();
    return all;
}

}

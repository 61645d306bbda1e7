/*
 * Builds the effects of the catalogue by joining a skeleton and a clip with the way they are to
 * behave. Creators with fixed names go through plain, or through withExchange when a picture has
 * to be replaced, which first has an atlas file made for it. behaving then sets the flags that
 * Effect reads while it plays. The other functions choose the clip, the picture or the digits from
 * their arguments. install gives the event names of some clips and belongs at start-up, before
 * screens wait for those events.
 */
#include "foundation/effects/effects.h"

#include <cmath>

#include "core/log.h"
#include "core/random.h"
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/run_time_atlas.h"

namespace {

using namespace cFX;

constexpr double buffScale = 0.5;
constexpr int bestRanks = 3; // ranks below this one are revealed with more splendour
constexpr int firstStrategistSkill = 510000;

EffectPtr withExchange(
    std::string_view skeleton, std::string_view clip, const Exchange& exchange, Plays plays = once)
{
    // The atlas has to be made before the skeleton, which is created with the name of the file
    // that this returns.
    const std::string atlas
        = createAtlasFile(std::string(skeleton) + ".atlas", exchange.region, exchange.image, exchange.count);
    return createSkeletonEffect(skeleton, clip, plays == forEver, atlas);
}

EffectPtr plain(std::string_view skeleton, std::string_view clip, Plays plays)
{
    return createSkeletonEffect(skeleton, clip, plays == forEver);
}

// Needs an effect, not null. Both flags are overwritten, also with false, so a second call must
// repeat what the first one set.
EffectPtr behaving(EffectPtr effect, const Manner& manner)
{
    effect->bKeepAfterEnded = manner.staysAtEnd;
    effect->bChechCustomEvent = manner.hasEvents;
    if (manner.startsAnywhere)
        effect->skeleton.advance(chance::fraction());
    return effect;
}

std::string showPicture(const Value& playerId)
{
    return "jrvplayer_show_ip_" + playerId.text() + ".png";
}

// The hundreds, tens or units of a number.
std::string digit(int number, int unit)
{
    // The sign is dropped and only the last digit of the quotient counts: for -37 the units 100,
    // 10 and 1 give 0, 3 and 7. Of 1234 the hundreds give 2, and the thousands are lost.
    return std::to_string(std::abs(number) / unit % 10);
}

void showThreeDigits(Skeleton& skeleton, const std::array<std::string_view, 3>& slots, int number)
{
    constexpr std::array units{100, 10, 1};
    // Leading zeros are shown: 7 appears as 007.
    for (std::size_t i = 0; i < slots.size(); ++i)
        skeleton.setAttachment(slots[i], "buff/shuzi/" + digit(number, units[i]));
}

EffectPtr attributeChange(std::string_view clip, int attribute, int value)
{
    EffectPtr effect = createSkeletonEffect("buff", clip, false, "", buffScale);
    showThreeDigits(effect->skeleton, {"buff/shuzi/+2", "buff/shuzi/+3", "buff/shuzi/+4"}, value);
    // Attributes count from 1 and the array from 0, so 3 takes entry 2, "buff/10/3fen". The slot
    // keeps its name "buff/10/2fen" whatever icon it shows. A number out of range leaves the
    // skeleton's own icon.
    if (attribute >= 1 && attribute <= int(skill_property_attachment_name.size()))
        effect->skeleton.setAttachment(
            "buff/10/2fen", skill_property_attachment_name[std::size_t(attribute) - 1]);
    return effect;
}

}

namespace cFX {

void install()
{
    skeletons::setEventNames("animation", {"alpha 0%"}); // the clubs' badges are there
    for (const std::string_view clip : {"hecheng_L", "hecheng_Z", "hecheng_C"})
        skeletons::setEventNames(clip, {"huidang"}); // the pieces return to the board
    // This has to be the name that Effect::hear compares with, as it adds the light circle on that
    // event.
    for (const std::string_view clip : {"chouka_l", "putong"})
        skeletons::setEventNames(clip, {"lightAura"});
}

EffectPtr Creator::operator()() const
{
    return behaving(manner.exchange ? withExchange(skeleton, clip, *manner.exchange, plays)
                                    : plain(skeleton, clip, plays),
        manner);
}

EffectPtr CreatorByKind::operator()(int kind) const
{
    // The array has six places, and those not filled are empty. Kind 3 of createArrowAni, which
    // has two clips, thus gives no effect, just like 0 or 7.
    if (kind < 1 || kind > int(clips.size()) || clips[std::size_t(kind) - 1].empty())
        return nullptr;
    return plain(skeleton, clips[std::size_t(kind) - 1], plays);
}

EffectPtr CreatorByClip::operator()(std::string_view clip) const
{
    return plain(skeleton, clip, forEver);
}

std::array<EffectPtr, 2> createUnlockMode()
{
    return {plain("xingguang", "xingguang", once), plain("zhujiemiangongnengjihuo", "gongnengjihuo", once)};
}

// The clip runs once and stays in its last pose, so the caller has to remove the effect or switch
// off bKeepAfterEnded.
EffectPtr createTeamSelect()
{
    return behaving(createSkeletonEffect("qiudui_log", "animation", false, createTeamSelectAtlasFile()),
        {.staysAtEnd = true, .hasEvents = true});
}

EffectPtr createScoutLight(int kind)
{
    return plain("choujiangjiemian", kind == 1 ? "hengguang" : "xuanguang", forEver);
}

EffectPtr createDrawCardNew(std::optional<int> card, int drawType)
{
    const std::string atlas = createDrawCardAtlasFile(card);
    // Draw types 3 and 4 share one clip; every other number gets "chouka_P". The effect goes at
    // the end of its clip, unlike the one from createDrawCardNormal.
    return behaving(createSkeletonEffect(
                        "choukaxin", drawType == 3 || drawType == 4 ? "chouka_l" : "chouka_P", false, atlas),
        {.hasEvents = true});
}

EffectPtr createDrawPlayerNew(const Value& playerId)
{
    // A lower rank_id is the better one: 2 still gets "A_S_", 3 already "B_C_".
    const bool isGreat = global_data::player_data[playerId]["rank_id"].number() < bestRanks;
    return behaving(withExchange("zhongjiangla", isGreat ? "A_S_" : "B_C_",
                        {"qiuyuan/jrvplayer_show_ip_100229", showPicture(playerId)}),
        {.staysAtEnd = true});
}

EffectPtr createDrawFontAni(int name, int stars)
{
    return behaving(withExchange("zhongjiangla", text::format("zi%d", {stars}),
                        {"zi/mingzi", text::format("player_name_%d.png", {name})}),
        {.staysAtEnd = true});
}

// The three slots stand from left to right. 250 fills them all, 35 hides the first and puts 3 and
// 5 in the others, and 7 stands alone in the middle. From 1000 on only the last three digits are
// seen.
EffectPtr createGoldCritEffect(int multiplier)
{
    EffectPtr effect = plain("goumaijinbi", "X0", once);
    Skeleton& skeleton = effect->skeleton;
    const std::string picture = "goumaijinbi/";
    if (multiplier >= 100) {
        showThreeDigits(skeleton, {"goumaijinbi/0", "goumaijinbi/1", "goumaijinbi/2"}, multiplier);
        return effect;
    }
    // Below 100 the first slot is hidden, so that no leading zero shows.
    skeleton.hideSlot("goumaijinbi/0");
    if (multiplier < 10) {
        skeleton.setAttachment("goumaijinbi/1", picture + digit(multiplier, 1));
        skeleton.hideSlot("goumaijinbi/2");
    } else {
        skeleton.setAttachment("goumaijinbi/1", picture + digit(multiplier, 10));
        skeleton.setAttachment("goumaijinbi/2", picture + digit(multiplier, 1));
    }
    return effect;
}

EffectPtr createDrawCardNormal(std::optional<int> card)
{
    return behaving(
        createSkeletonEffect("chouka", "putong", false, createDrawCardAtlasFile(card)), {.staysAtEnd = true});
}

EffectPtr createDrawCardRare(std::optional<int> card)
{
    // staysAtEnd is given again because behaving overwrites what createDrawCardNormal has set.
    // With hasEvents the "lightAura" of this clip brings the light circle, which the normal card
    // goes without.
    return behaving(createDrawCardNormal(card), {.staysAtEnd = true, .hasEvents = true});
}

std::string_view boxClip(std::string_view picture)
{
    // "Coppery" is looked for first, then "Silver"; any other picture, an empty name too, gets the
    // light clip.
    const auto shows = [picture](std::string_view metal) { return picture.find(metal) != picture.npos; };
    return shows("Coppery") ? "baoxiang_white" : shows("Silver") ? "baoxiang_violet" : "baoxiang_light";
}

EffectPtr createObtainAward(int kind)
{
    return kind == 1 ? plain("huodejiangli", "jianglitanchu", once)
        : kind == 2  ? plain("huodejiangli", "guang", forEver)
                     : nullptr;
}

EffectPtr createGiftAni(int kind)
{
    // Only kind 1 has a picture to exchange. Kind 2 gets the usual light, and other kinds give
    // null, as in createObtainAward.
    return kind == 1 ? withExchange("huodejiangli", "jianglitanchu", {"huodejiangli/01", "item_tex.png"})
                     : createObtainAward(kind);
}

EffectPtr createStarEffect(int stars)
{
    return behaving(plain("shenglijiesuan", text::format("shengli_%dX", {stars}), once),
        {.staysAtEnd = true, .hasEvents = true});
}

EffectPtr createDrawHeroNew(const Value& generalId)
{
    // Only the last four digits of the id choose the picture: 10026 and 26 both lead to
    // "sanguo_general_show_ip_26.png".
    return withExchange("wujiang_huode", "wujianghuode",
        {"wujiang_huode/sanguo_general_show_ip_26",
            text::format("sanguo_general_show_ip_%d.png", {std::fmod(generalId.number(), 10000)})});
}

EffectPtr createGPPlayer(const Value& playerId, int kind)
{
    // The marks loop and don't use the player's id. Any other kind plays once with his picture and
    // lets handlers hear of its events.
    if (kind == 1 || kind == 2)
        return plain("GP_qiuyuan", kind == 1 ? "GP" : "GP_O", forEver);
    return behaving(
        withExchange("GP_qiuyuan", "jihuo", {"GP_qiuyuan/jrvplayer_show_ip_100461", showPicture(playerId)}),
        {.hasEvents = true});
}

EffectPtr createPlayerCenter(std::string_view clip, Plays plays)
{
    return plain("qiuyuan", clip, plays);
}

EffectPtr createPowerUpAni(int kind)
{
    return kind == 1 ? plain("tiliyinpinchang", "tilishengchan", forEver)
                     : plain("tiliyinpinchang", "tililingqu", once);
}

EffectPtr createPowerStatusFX(std::string_view clip, double scale)
{
    return createSkeletonEffect("tilitishi", clip, true, "", scale);
}

EffectPtr createBigStartUpLevel(const Value& playerId)
{
    return withExchange("juxing", "juxing", {"juxing/qiuyuan", showPicture(playerId)});
}

EffectPtr createJunshiSkillShow(const Value& skillId)
{
    // Each skill is ten clips further on: 510000 plays "4001" and 510003 plays "4031".
    const double clip = (skillId.number() - firstStrategistSkill) * 10 + 4001;
    return plain("junshiji_UITX01", text::format("%d", {clip}), forEver);
}

EffectPtr createGodSnatchAni(int kind)
{
    constexpr CreatorByKind looping{"shenzhuang_HC", forEver, {"xunhuan_bg", "xuanzhong", "anniu_kehecheng"}};
    // Kind 4 is handled before the table, where it would find an empty clip and give null.
    if (kind == 4)
        return withExchange("shenzhuang_HC", "huode_bujian", {"shenqihecheng/dj1", "god_piece_item.png"});
    return looping(kind);
}

EffectPtr createGodComposeAni(int kind)
{
    if (kind == 1)
        return withExchange("shenzhuang_HC", "tankuang", {"shenqihecheng/sz", "compose_widget.png"});
    constexpr int fewestPieces = 3;
    constexpr std::array<std::string_view, 3> clips{"hecheng_L", "hecheng_Z", "hecheng_C"};
    // The kind is the number of pieces, from 3 to 5, and the clips count from 0: 4 takes
    // "hecheng_Z" and exchanges four pictures. Kind 2 or 6 gives null.
    if (kind < fewestPieces || kind >= fewestPieces + int(clips.size()))
        return nullptr;
    return withExchange("shenzhuang_HC", clips[std::size_t(kind - fewestPieces)],
        {"shenqihecheng/dj", "god_equip_item.png", kind});
}

std::array<EffectPtr, 2> createActivitie()
{
    return {plain("huodong", "OX_down", forEver), plain("huodong", "xx", forEver)};
}

EffectPtr createVSEffect()
{
    return createSkeletonEffect("VS", "vs", false, createVSAtlasFile());
}

EffectPtr createMatchQuarterLoading(int quarter)
{
    // Two digits are needed in the clip's name: quarter 2 plays "02jie". Every quarter from 5 on
    // shares one clip.
    return plain("kaichangdonhua", quarter > 4 ? "guanjianshike" : text::format("%02djie", {quarter}), once);
}

EffectPtr createDizzyFX()
{
    return createSkeletonEffect("buff", "xuanyun", false, "", buffScale);
}

EffectPtr createUpFX(int attribute, int value)
{
    return attributeChange("shuxing+abc", attribute, value);
}

EffectPtr createDownFX(int attribute, int value)
{
    return attributeChange("shuxing-abc", attribute, value);
}

EffectPtr createSkillEffect(std::string_view skeletonName)
{
    logging::write("show skill " + std::string(skeletonName));
    return plain(skeletonName, "up", once);
}

EffectPtr createPitchEffect()
{
    return createSkeletonEffect("pitch_jrv_30", "26", false, "all_pitch_img.atlas");
}

}

// What the manager does beside the league: rewards, shops, drinks, and all other modes.
#include <algorithm>
#include <string>

#include "core/text.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/sanguo_stages.h"
#include "server/handlers.h"
#include "server/robot/manager.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int leagueStore = 0,
              coinStores[]{2, 3, 4, 5}; // for honour, coins of the ladder, quizzes and guilds
constexpr int cellForBooks = 7;         // in the league store
constexpr int priceOfCard = 400;        // in the ladder's
constexpr int enoughEnergy = 5'000;     // in bottles, for a day
constexpr int spareDiamonds = 300, tenDraw = 2'580;
constexpr int mostForSalaries = 300; // diamonds, for raising their cap
constexpr int goldForDraws = 5;      // times his reserve
constexpr int lastDaysOfMonth = 24;  // the shop for rings closes before the month does
constexpr int mostStars = 5;
constexpr int eliteMatches = 3, arenaMatches = 5, contestMatches = 5;
constexpr int roundsForOthers = 6; // on the ladder, before those who start elsewhere

}

// Then he hears what is new, and what time has brought about: ranks are paid by mail, quizzes decided.
void Manager::logIn()
{
    letHappen(world);
    world.attempt([this] { return newsFor(user()); });
}

// --- what he is given

// Of the tasks that he is told of he takes what is finished.
void Manager::takeTasks(const Value& tasks, const std::string& message)
{
    // The message goes out once for each stage between the two indexes: with cur_award_idx 1 and
    // cur_idx 3 it is sent twice, with equal ones not at all. The stage itself isn't sent, so the
    // number of repeats is what counts.
    for (const Value& task : tasks)
        for (int stage = task["cur_award_idx"].integer(); stage < task["cur_idx"].integer(); ++stage)
            does(message, {{"task_id", task["task_id"]}});
}

void Manager::takeRewards()
{
    // The loop walks a copy, since taking an attachment may change the mail list underneath it.
    for (const Value& mail : user().list("mail", "mail_list").copy())
        if (!mail["attach_list"].empty())
            does("mail.GetMailAttachReq", {{"mail_id", mail["mail_id"]}});
    const Value missions = ask("task.TaskInfoReq");
    takeTasks(missions["main_task_vec"], "task.GetTaskRewardReq");
    takeTasks(missions["daily_task_vec"], "task.GetDailyTaskRewardReq");
    takeTasks(ask("task.AchievementInfoReq")["achievement_vec"], "task.GetAchievementRewardReq");
    takeTasks(ask("opt_open_server.OptOpenServerInfoReq")["day_task_info"], "task.GetNewserverRewardReq");
    for (const Value& meal : missions["reward_task_vec"])
        does("task.GetRewardTaskRewardReq", {{"task_id", meal["task_id"]}});
    // This asks again after each success, so the loop ends with the first refusal.
    while (does("activity.GetLevelAwardReq")) { }
    does("sign.SignReq");
    does("healthcenter.GetGoodsReq");
}

// What payments bring beside the diamonds.
void Manager::takePaidRewards()
{
    does("activity.GetPayAwardReq");
    does("sign.MoneySignReq", {{"round", ask("sign.MoneySignInfoReq")["round"]}});
    // The two requests count days differently: the last round asks for day_index 7 in one and
    // index 6 in the other. Refusals are ignored, so he needn't know what he has earned.
    for (int day = 0; day < 7; ++day) {
        does("opt_open_server.TakeRewardReq", {{"day_index", day + 1}, {"reward_type", 1}});
        does("activity.GetFoundationRewardReq", {{"index", day}});
    }
    for (const int type : {0, 1})
        for (const Value& round :
            ask("activity.TotalPayRewardInfoReq", {{"type", type}})["acmlated_pay_info"])
            for (const Value& reward : round["reward_list"])
                does("activity.GetTotalPayRewardReq",
                    {{"id", reward["id"]}, {"round", round["round"]}, {"type", type}});
}

// They open with the stars of a chapter.
void Manager::takeChapterChests()
{
    // 20 stages give 20 / 8 + 1 = 3 chapters, the last one partly filled. After an exact multiple,
    // as 16, which gives 3 too, the last chapter is a request too many, whose result the loop
    // ignores.
    const int chapters = int(stages().size()) / 8 + 1;
    for (int chapter = 1; chapter <= chapters; ++chapter)
        for (const char* const kind : {"kJRVNormal", "kJRVElite"})
            for (int chest = 0; chest < 3; ++chest)
                does("pve.GetStarRewardReq",
                    {{"chapter_id", chapter}, {"chapter_type", kind}, {"index", chest}});
}

void Manager::openChests()
{
    // Each kind of chest is opened with its whole count in one request. The copy keeps the loop
    // steady while the items change.
    for (const Value& item : user().list("item", "item_info_vec").copy())
        if (id::chests.holds(item["item_template_id"]) && item["item_count"].number() > 0)
            does("item.UseItemReq",
                {{"item_id", item["item_template_id"]}, {"item_count", item["item_count"]}});
}

// --- what he buys

bool Manager::hasEnoughEnergy() const
{
    // Adds up what the bottles hold, not how many there are. With 50 bottles of 100 he has 5000,
    // which isn't enough yet; 51 are.
    double energy = 0;
    for (const int bottle : id::energyDrinks)
        energy += user().count(bottle) * table("item")[bottle]["PARAMETER"].number();
    return energy > enoughEnergy;
}

// Drinks have the first two places in the league store.
void Manager::buyDrinks()
{
    if (hasEnoughEnergy())
        return;
    ask("shop.ShopInfoReq", {{"shop_type", leagueStore}});
    // A refused first cell leads to a refresh, as long as today's count of them is below 2. The
    // second cell is then bought from whatever list the store has by now, and costs gold only
    // above twice his reserve.
    if (!does("shop.BuyItemReq", {{"shop_type", leagueStore}, {"cell_id", 1}})
        && user().today()["shop_refreshes_0"].integer() < 2)
        ask("shop.RefreshListReq", {{"shop_type", leagueStore}});
    if (user().count(id::gold) > 2 * reserve())
        does("shop.BuyItemReq", {{"shop_type", leagueStore}, {"cell_id", 2}});
}

// More and better machines, when there are too few drinks and he can spare the gold.
void Manager::runFactory()
{
    does("healthcenter.HealthCenterInfoReq");
    if (hasEnoughEnergy())
        return;
    const Value machines = user()["healthcenter"]["factory"]["machine_vec"];
    // The table's rows count from 1: with two machines row 3 has the price of the next, and he
    // must have more than that and the spare diamonds together.
    if (user().count(id::diamonds)
        > table("mater_num")[machines.size() + 1]["diamond"].integer() + spareDiamonds)
        does("healthcenter.UnlockNewMachineReq");
    // The request counts machines from 0 and `at` from 1, so index 0 reads the first. Each one is
    // raised until its price and the reserve together reach his gold or the server refuses, so the
    // first machines get the gold first.
    for (int index = 0; index < int(machines.size()); ++index)
        while (table("material")[machines.at(std::size_t(index) + 1)["level"]]["gold"].integer() + reserve()
                < user().count(id::gold)
            && does("healthcenter.UpgradeMachineReq", {{"index", index}})) { }
}

// The ladder's cards make players what they were in their best seasons. Until he has used one he always keeps
// the coins for it.
void Manager::spendCoins()
{
    ask("shop.ShopInfoReq", {{"shop_type", leagueStore}});
    does("shop.BuyItemReq", {{"shop_type", leagueStore}, {"cell_id", cellForBooks}});
    // While 400 coins are kept, 450 coins don't buy a thing for 60, as 390 would be left. After
    // his first evolution nothing is held back.
    const int kept = ledger.daysOf("role.EvolutionGpReq").empty() ? priceOfCard : 0;
    for (const int store : coinStores)
        for (const Value& thing : ask("shop.ShopInfoReq", {{"shop_type", store}})["item_list"]) {
            // A row here means that the thing is a player's card. He takes it if he owns that
            // player and has no such card yet, whatever is kept; the limit on coins is for the
            // other goods.
            const Value form = table("gp_player_data")[thing["item_id"]];
            const bool wants = form
                ? user().owns(form["relation_id"].integer()) && user().count(thing["item_id"].integer()) == 0
                : thing["price_type"] != Value(id::peakCoins)
                    || user().count(id::peakCoins) - thing["price"].integer() >= kept;
            if (wants)
                does("shop.BuyItemReq", {{"shop_type", store}, {"cell_id", thing["cell_id"]}});
        }
}

void Manager::buyGoldAndActionPoints()
{
    for (int time = 0; time < 2; ++time)
        does("user.BuyUserAttrReq", {{"type", "kBuyCoin"}});
    // Checked after the gold is bought, so what that has cost counts here. The gold itself is
    // asked for twice without such a check.
    if (user().count(id::diamonds) > spareDiamonds)
        does("user.BuyUserAttrReq", {{"type", "kBuyActionPoint"}});
}

// Tickets for the fans are good for nothing else.
void Manager::sellJunk()
{
    // Whole stacks go at once, and just those that the item table gives an auto_sale above 0.
    for (const Value& item : user().list("item", "item_info_vec").copy())
        if (table("item")[item["item_template_id"]]["auto_sale"].number() > 0
            && item["item_count"].number() > 0)
            does("item.SellItemReq",
                {{"item_template_id", item["item_template_id"]}, {"item_count", item["item_count"]}});
}

void Manager::raiseSalaryCap()
{
    // The price depends on how often the cap has been raised so far. A price of exactly 300 is
    // still paid, but he must own more than 300 diamonds.
    const int made = user().info()["promote_salary_cap_count"].integer();
    if (user().count(id::diamonds) > spareDiamonds
        && price("diamond_buying_salary_cap_buying", made) <= mostForSalaries)
        does("user.PromoteSalaryCapReq", {{"value", 1}});
}

void Manager::recruit()
{
    for (const Value& kind : ask("card.CardInfoReq")["card_info_vec"]) {
        const int type = kind["draw_card_type"].integer();
        // A draw is free when no waiting time is left and the day's free ones aren't used up: 4
        // used of 5 passes, 5 of 5 doesn't.
        const bool isFree = kind["timeout"].number() == 0
            && kind["free_count"].integer() < table("draw")[type]["free_times"].integer();
        const int ticket = type == 3 ? id::scoutTicket : id::tenScoutsTicket;
        // Types below 3 are drawn here only when free. Type 3 also takes a scout ticket and higher
        // ones a ticket for ten; type 4 is paid with diamonds as well, if he has more than 2580 +
        // 300 = 2880. Each type gets one draw in a call.
        if (isFree || (type >= 3 && user().count(ticket) > 0)
            || (type == 4 && user().count(id::diamonds) > tenDraw + spareDiamonds))
            does("card.DrawCardReq", {{"draw_card_type", type}});
    }
    if (ask("limitcard.CardInfoReq")["card_info_vec"].at(1)["timeout"].number() == 0)
        does("limitcard.DrawCardReq", {{"draw_card_type", "kDiamondLimitOneDraw"}});
    // With a reserve of 10'000 he draws while he has more than 50'000 gold. Signing players below
    // has a lower limit, 20'000, so it can go on when the draws have stopped.
    while (user().count(id::gold) > goldForDraws * reserve()
        && does("card.DrawCardReq", {{"draw_card_type", 2}})) { }
    // He signs whoever he has the fragments for, as long as he needn't save for others.
    for (const Value& role : user().list("role", "role_info_vec").copy())
        if (role["stars"].number() == 0 && user().count(id::gold) > 2 * reserve())
            does("role.UpgradeRoleQualityReq", {{"role_template_id", role["role_template_id"]}});
}

// --- his day

void Manager::lookAfterClub()
{
    // Rewards come first, so that the later steps can spend them. `starters` is read after
    // `fieldBetterPlayers`, so the training goes to the new line-up.
    takeRewards();
    buyDrinks();
    fieldBetterPlayers();
    addStars();
    giveLessons();
    for (const Value& player : starters())
        train(player);
    refreshTeam();
    equip();
    strengthenEquipment();
}

void Manager::joinGuild()
{
    if (user().info()["guild_id"].number() == 0)
        for (const Value& guild : ask("association.FindAssociationReq")["asso_brief"])
            does("association.ApplyToAssociationReq", {{"association_id", guild["association_id"]}});
    // Read again after the applications, since one that was accepted may have set it.
    const Value guild = user().info()["guild_id"];
    ask("association.GetSponsorTimesReq", {{"association_id", guild}});
    // Below 300 diamonds he goes straight to sponsor_id 1. From 300 on he tries 2 first and falls
    // back to 1 if that is refused.
    if (user().count(id::diamonds) < spareDiamonds
        || !does("association.SponsorAssociationReq", {{"association_id", guild}, {"sponsor_id", 2}}))
        does("association.SponsorAssociationReq", {{"association_id", guild}, {"sponsor_id", 1}});
    for (int box = 1; box <= 3; ++box)
        does("association.GetSponsorBoxReq", {{"association_id", guild}, {"box_id", box}});
}

void Manager::turnOneCard()
{
    // He shuffles and turns the first card whatever the prizes are; `Dealer::playLotto` weighs
    // them first.
    does("activity.LotteryCardInfoReq");
    does("activity.LotteryShuffleReq");
    does("activity.LotteryFlopReq", {{"index", 0}});
    // Offers are taken in the order of the list, each until it is refused, so an early one can use
    // up what the later ones would cost.
    for (const Value& offer : ask("activity.LotteryCardInfoReq")["shop_item_vec"])
        while (does("activity.LotteryExchangeReq", {{"id", offer["id"]}})) { }
}

void Manager::takePartInEvents()
{
    // He asks for all seven days each time and ignores refusals, so he needn't know which of them
    // are open.
    for (int day = 0; day < 7; ++day) {
        does("activity.GetConLoginAwardReq", {{"index", day}});
        does("opt_open_server.TakeRewardReq", {{"day_index", day + 1}, {"reward_type", 0}});
    }
    does("activity.ContactSponsorReq");
    if (user().info()["vip_level"].number() > 0)
        takePaidRewards();
    if (isCunning)
        dealer.playLotto();
    else
        turnOneCard();
    const Value quizzes = ask("newquiz.NewQuizInfoReq");
    // His tickets are counted anew for each quiz. With a limit of 10 and 25 tickets he bets 10, 10
    // and 5, when each bet takes its tickets away.
    for (const Value& quiz : quizzes["quiz_list"])
        does("newquiz.NewQuizConfirmReq",
            {{"quiz_id", quiz["quiz_id"]}, {"right_count", 0},
                {"left_count", std::min(quizzes["bet_limit"].integer(), user().count(id::quizTicket))}});
    // One ring each month, the best that he has the materials for by then.
    if (world.clock.date().day >= lastDaysOfMonth)
        for (int ring = int(table("operations_shop").size()); ring > 0; --ring)
            does("activity.TakeOptActivityRewardReq", {{"activity_id", event_ids::ring}, {"item_id", ring}});
}

void Manager::enjoyDay()
{
    takeChapterChests();
    openChests();
    sellJunk();
    takePartInEvents();
    joinGuild();
    // This shows the market all offers before `takeBargains` and the calls of `playOn` below judge
    // by its values.
    dealer.comparePrices();
    buyGoldAndActionPoints();
    if (isCunning)
        dealer.takeBargains();
    else
        spendCoins();
    raiseSalaryCap();
    recruit();
    runFactory();
    giveSkills();
    strengthenSpares();
    improveGodEquipment();
    chooseTactics();
    lookAfterClub();

    // The matches come after the shopping and training, so that the team plays with what these
    // have brought.
    playElite();
    collectFragments();
    // The braces hold the request for more tries, the list of its prices and the name of today's
    // count of such purchases, which picks the price from the list.
    playOn([this] { attackCities(); },
        {"pve.SanGuoBuyTokenReq", "diamond_buying_sanguo_lingpai_buying", "st_buy_cnt"});
    playTrials();
    playOn([this] { playVipTrials(); }, {"pve.BuyJRVDailyReq", "vip_trial_buy", "vip_trials_bought"});
    playAllStars();
    playOn([this] { climbLadder(); },
        {"pve.BuyBackToBackCountReq", "diamond_buying_back_to_back_buying", "ladder_tries"});
    playOn([this] { challengeArena(); },
        {"pvp.PVPRankBuyNumReq", "diamond_buying_pvp_buying", "arena_purchases"});
    playContest();
    robDrinks();
    snatchPieces();
    for (const auto& [box, row] : table("vitality_shop").fields())
        does("activity.TakeOptActivityRewardReq",
            {{"activity_id", event_ids::activeness}, {"item_id", Value(box).number()}});
    // The day ends with a second round of shopping at a lower limit: a gain of 0.99 is enough now,
    // where `takeBargains` asked for 2. The other modes have had their chance at the diamonds by
    // then.
    if (isCunning)
        dealer.takeWhatIsCheap();
}

// --- other modes

// Who is cunning pays for another go as long as the last one has brought him more than that costs. He keeps
// the diamonds for it, also for tomorrow's.
void Manager::playOn(const std::function<void()>& play, const MoreTries& more)
{
    for (;;) {
        // Read after the last purchase, so the gain is that of the play alone. If he goes from
        // 1000 to 1080 and the next go costs 50, he pays; a gain of exactly 50 ends it. Whoever
        // isn't cunning plays once and returns.
        const double before = dealer.wealth();
        play();
        const int next = price(more.prices, user().today()[more.made].integer());
        if (!isCunning || dealer.wealth() - before <= next)
            return;
        // Sets aside the price of a day's first purchase, which `Dealer::spareDiamonds` then
        // subtracts. It is set before the request, so it stays even if the server refuses this
        // one.
        dealer.kept[more.message] = price(more.prices, 0);
        if (!does(more.message, more.request))
            return;
    }
}

// The newest stage, or one that has the medals which a starter lacks for his next star.
void Manager::playElite()
{
    // The stages are looked up afresh at each call, since a match may open a new one.
    const auto open = [this] { return user()["pve"]["league"]["elite_stage_info_vec"]; };
    for (int match = 0; match < eliteMatches && !open().empty(); ++match) {
        // `at` counts from 1, so this is the last stage in the list. The first match is always for
        // it; later ones keep it only if no won stage has a missing medal. Neither loop below
        // breaks off, so the last fit found decides.
        int stage = open().at(open().size())["stage_id"].integer();
        if (match > 0)
            for (const Value& player : supported())
                if (const Star next = nextStar(player); next.hasFragments && !next.hasMedals)
                    for (const Value& won : open())
                        if (won["star_rating"].number() > 0
                            && table("elite_stage")[won["stage_id"]]["ITEM01"].integer() == next.medal)
                            stage = won["stage_id"].integer();
        if (!plays("pve.JRVBattleBeginReq", {{"stage_id", stage}}, "pve.JRVBattleEndReq"))
            return;
    }
}

// Each club's elite stages have fragments of some of its players. He needs those of his starters, and of
// players whose best seasons he has a card of.
void Manager::collectFragments()
{
    // A copy, because the matches below write their results into these records.
    const Value stages = user()["pve"]["league"]["elite_stage_info_vec"].copy();
    std::vector<Value> wanted;
    for (const Value& player : supported())
        if (player["stars"].integer() < mostStars)
            wanted.push_back(player);
    for (const Value& item : user().list("item", "item_info_vec"))
        if (id::peakCards.holds(item["item_template_id"]) && item["item_count"].number() > 0)
            wanted.push_back(
                user().role(table("gp_player_data")[item["item_template_id"]]["relation_id"].integer()));
    for (const Value& player : wanted)
        for (const Value& stage : stages) {
            // The way from a stage to its prizes has two steps: the schedule's row names a drop
            // package, and that package lists the items among which the player's fragments are
            // looked for.
            const Value found = table(
                "drop_package")[table("team_jingying_schedule31")[stage["stage_id"]]["drop"]]["item_id"];
            // A stage without stars hasn't been won, and he doesn't try it for fragments.
            if (stage["star_rating"].number() == 0
                || std::find(found.begin(), found.end(), player["role_template_id"]) == found.end())
                continue;
            // The same request sweeps the stage, begins its match and buys more tries. Tries are
            // counted for each stage apart, as league_tries_12 for stage 12.
            const Value request{{"stage_id", stage["stage_id"]}};
            playOn(
                [&] {
                    // Matches are played only if the sweep is refused. They go on until one can't
                    // be played, whether he wins or loses.
                    if (!does("pve.SweepBattleReq", request))
                        while (plays("pve.JRVBattleBeginReq", request, "pve.JRVBattleEndReq")) { }
                },
                {"pve.BuyStageBattleCntReq", "diamond_buying_elite_buying",
                    "league_tries_" + stage["stage_id"].text(), request});
        }
}

// Each city's next guardian, the strongholds around, then the cities behind them.
void Manager::attackCities()
{
    does("pve.SanGuoStageMapReq");
    // The guardian's number picks the column: 2 reads team_configuration2. `plays` alone doesn't
    // tell who won, so the score of the last match decides.
    const auto fight = [&](int stage, int guardian) {
        const Value club = table("sanguo_stage")[stage]["team_configuration" + std::to_string(guardian)];
        return plays("pve.SanGuoBattleBeginReq", {{"stage_id", stage}, {"stage_team_id", club}},
                   "pve.SanGuoBattleEndReq")
            && last.own > last.other;
    };
    if (user().list("pve", "sanguo_stages").empty())
        fight(table("select_star")[user().info()["jrv_team_id"]]["sanguo_stage_id"].integer(), 1);
    // The copy fixes the cities for this go: those unlocked on the way wait for the next call. For
    // the same reason `beaten` is counted here and not read from the stage again.
    for (const Value& stage : user().list("pve", "sanguo_stages").copy()) {
        const int city = stage["stage_id"].integer();
        if (city >= sanguo_stages::firstStronghold)
            continue;
        int beaten = stage["stage_progress"].integer();
        while (beaten < sanguo_stages::guardians && fight(city, beaten + 1))
            ++beaten;
        // Without a guardian beaten in the city he leaves its neighbours alone.
        if (beaten == 0)
            continue;
        const std::string neighbours = table("sanguo_stage")[city]["stronghold"].text();
        // A text like "3,5" gives the cities 3 and 5. The unlocking is asked for even when the
        // fight was lost or refused, so a stronghold won earlier doesn't stand in the way.
        for (const std::string_view other : text::split(neighbours, ",")) {
            const int next = Value(other).integer();
            fight(sanguo_stages::strongholdOn({city, next}), 1);
            does("pve.SanGuoUnlockReq", {{"stage_id", next}});
        }
    }
    // With the tokens that are left he wins souls, first those of generals whom he lacks.
    const auto knows = [this](const Value& soul) {
        return bool(find(user().list("skill", "skill_info_vec"), "skill_template_id", soul.number()));
    };
    // The first pass fights for souls he lacks, the second for those he has. `knows` is asked
    // before each fight, so the first pass leaves a guardian as soon as his soul is won.
    for (const bool known : {false, true})
        for (const Value& stage : user().list("pve", "sanguo_stages").copy())
            for (int guardian = stage["stage_progress"].integer(); guardian > 0; --guardian) {
                const int id = stage["stage_id"].integer();
                const Value soul = table("sanguo_stage")[id]["ITEM0" + std::to_string(guardian)];
                while (soul && knows(soul) == known && fight(id, guardian)) { }
            }
}

// The hardest that he can win.
void Manager::playTrials()
{
    std::vector<double> trials;
    for (const auto& [id, trial] : table("week_match").fields())
        trials.push_back(Value(id).number());
    std::ranges::reverse(trials);
    // A trial is repeated while he wins it. A defeat or a refusal sends him on to the next one in
    // the reversed list.
    for (const double trial : trials)
        while (plays("wematch.BattleBeginReq", {{"id", trial}}, "wematch.BattleEndReq")
            && last.own > last.other) { }
}

void Manager::playVipTrials()
{
    // From the sixth stage down, each is played until the server refuses; unlike in `playTrials`,
    // a defeat doesn't end it.
    for (int stage = 6; stage > 0; --stage)
        while (plays("pve.VipTrainBattleBeginReq", {{"stage_id", stage}}, "pve.VipTrainBattleEndReq")) { }
}

void Manager::playAllStars()
{
    for (const Value& stage : ask("pve.AllStarStageMapReq")["stage_info_vec"])
        plays("pve.AllStarBattleBeginReq", {{"stage_id", stage["stage_id"]}}, "pve.AllStarBattleEndReq");
}

// Nobody recovers on the way, so he begins with others than those who start elsewhere, and without a bench.
bool Manager::fieldOnLadder(bool isBest)
{
    const Value ladder = ask("pve.BackToBackInfoReq");
    // The reserves are for the first six rounds only. False ends their loop in `climbLadder`, and
    // the starters take over.
    if (!isBest && ladder["index"].integer() >= roundsForOthers)
        return false;
    const std::vector<Value> first = starters();
    std::vector<Value> fit;
    for (const Value& role : ladder["my_role_vec"]) {
        const bool starts = std::ranges::any_of(
            first, [&](const Value& each) { return each["role_template_id"] == role["role_template_id"]; });
        // Whoever has too little energy left stays out of either team. The best team may draw on
        // everybody else, the other one just on those who aren't starters.
        if (role["energy"].number() >= setting("back_hp_death") && (isBest || !starts))
            fit.push_back(role);
    }
    return does("pve.SaveBBTeamInfoReq", {{"team_info", {{"role_info_vec", bestTeam(fit, first.size())}}}});
}

// The second time brings the same again, for diamonds.
void Manager::openLadderChest(int chest)
{
    // As the second opening repeats the first, the first shows what it is worth. If it brought 120
    // and costs 100, he pays, provided that 100 diamonds are left beside those set aside.
    const double before = dealer.wealth();
    does("pve.GetBackToBackRewardReq", {{"index", chest}});
    if (const double cost = setting("back_flop_cost");
        isCunning && dealer.wealth() - before > cost && dealer.spareDiamonds() >= cost)
        does("pve.GetBackToBackRewardReq", {{"index", chest}});
}

void Manager::climbLadder()
{
    does("pve.StartNewBBFightReq");
    // The reserves climb until they lose or can't play, then the best team goes on from there by
    // the same rule.
    for (const bool isBest : {false, true})
        while (fieldOnLadder(isBest)
            && plays("pve.BackToBackBattleBeginReq", {}, "pve.BackToBackBattleEndReq")
            && last.own > last.other) { }
    // Asked for again, because the climb has moved the index that limits the chests.
    const Value ladder = ask("pve.BackToBackInfoReq");
    // Each bit of award_status stands for one chest already opened: 5 is binary 101, so of three
    // chests only the one with index 1 is opened.
    for (int chest = 0; chest < ladder["index"].integer(); ++chest)
        if ((ladder["award_status"].integer() & 1 << chest) == 0)
            openLadderChest(chest);
}

// The weakest one until he has won, which is a mission; then the weakest of those who stand before him.
void Manager::challengeArena()
{
    bool hasWon = false;
    for (int match = 0; match < arenaMatches; ++match) {
        refreshTeam();
        const Value arena = ask("pvp.PVPRankMainReq"), rivals = arena["rank_info_vec"];
        const double own = arena["self_rank"].number();
        std::size_t next = 1;
        // A higher number is a weaker rank. At rank 50, with rivals at 70, 55, 40 and 20, he
        // passes two and challenges 40. If nobody stands before him, the last in the list is
        // taken.
        while (hasWon && next < rivals.size() && rivals.at(next)["rank"].number() > own)
            ++next;
        const Value fought
            = ask("pvp.PVPRankChallengeReq", {{"user_id", rivals.at(next)["user_info"]["user_id"]}});
        if (!fought)
            break;
        // A victory shows by the item_info in the answer, and one is enough for the rest of this
        // call.
        hasWon = hasWon || fought.has("item_info");
        // The world's clock is moved past the waiting time, so the next challenge isn't held up by
        // it.
        world.clock.advance(std::int64_t(setting("PVP_COOLDOWN")));
    }
}

void Manager::playContest()
{
    // Starts new contests until that is refused. Each has five rounds in which the team's energy
    // is raised before the challenge, and the reward is asked for after the last.
    while (does("league.StartLeagueReq")) {
        for (int match = 0; match < contestMatches; ++match) {
            does("league.SearchTargetReq");
            does("team.IncTeamEnergyReq", {{"team_type", "kTeamAttack"}});
            does("league.ChallengeTargetReq");
        }
        does("league.ReceiveRewardReq");
    }
}

void Manager::robDrinks()
{
    const Value owners = ask("healthcenter.SearchTargetReq")["target_info_vec"];
    if (!owners.empty())
        does("healthcenter.ChallengeTargetReq", {{"user_id", owners.at(1)["user_info"]["user_id"]}});
}

// The missing pieces of one thing after the other.
void Manager::snatchPieces()
{
    for (const auto& [piece, row] : table("god_component").fields()) {
        // He needs no second copy of a piece that he has.
        if (user().count(Value(piece).integer()) > 0)
            continue;
        const Value owners
            = ask("healthcenter.GodEquipSearchTargetReq", {{"piece_id", Value(piece)}})["target_info_vec"];
        // The last owner in the list is challenged. With no owner or a refused challenge he gives
        // up the remaining pieces as well.
        if (owners.empty()
            || !does("healthcenter.GodEquipChallengeTargetReq",
                {{"user_id", owners.at(owners.size())["user_info"]["user_id"]}}))
            break;
        // Tried after each challenge, without a check that the other pieces are there; a refusal
        // changes nothing for the loop.
        does("healthcenter.GodEquipComposeReq", {{"god_equip_id", row["relation"]}});
    }
}

}

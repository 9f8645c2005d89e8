/*
 * Runs ads, analytics and social login on a simulated device and checks what the player gets and
 * what is logged. A test builds a Customer on a temporary folder with a string of simulated
 * answers, calls the static managers and lets time run with Pass. Results come from counters in
 * callbacks, from the managers' state or from the analytics file in the folder. The login test
 * reuses one folder for several customers, to see what survives a restart.
 */
#include "data/player/ClassifyData.h"
#include "platform/ads/AdHelper.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/social/FacebookManager.h"
#include "tests/platform/Customer.h"
#include <fstream>
#include <nlohmann/json.hpp>

// Keeps the logged events with this name, in file order, from one JSON object per line. Without a
// file the list is empty; a malformed line makes parse throw, which fails the test.
static std::vector<nlohmann::json> Events(const TemporaryFolder &folder, const std::string &name)
{
    std::vector<nlohmann::json> events;
    std::ifstream file(folder / "analytics.jsonl");
    for(std::string line; std::getline(file, line);)
        if(auto event = nlohmann::json::parse(line); event["name"] == name)
            events.push_back(event);
    return events;
}

TEST(Ads, AVideoPaysWhenItWasSeenToItsEndAndTheNextOneCanFollow)
{
    struct Case
    {
        const char *answer;
        int rewards, failures;
    } cases[] = {{"ads=yes", 2, 0}, {"ads=no", 0, 0}, {"ads=fail", 0, 2}};
    for(const auto &[answer, rewards, failures] : cases)
    {
        TemporaryFolder folder;
        Customer customer(folder, answer);
        int earned = 0;
        for(int video = 0; video < 2; ++video)
        {
            // The reward is counted before it throws, so a total of 2 shows that a failing reward
            // does not block the next video.
            AdManager::ShowRewardedAd(
                [&] {
                    ++earned;
                    throw std::runtime_error("a reward that fails");
                },
                "补充金币");
            EXPECT_FALSE(AdManager::IsRewardedAdReady("补充金币")) << "one at a time";
            customer.Pass(0.2);
        }
        EXPECT_EQ(earned, rewards) << answer;
        // For ads=fail this means 2 * 2 = 4 log lines after two videos.
        EXPECT_EQ(Events(folder, "fail_ads_show").size(), failures * 2u) << answer;
    }
}

TEST(Ads, AnInterstitialCallsBackOnceWhetherItCouldBeShownOrNot)
{
    for(const char *answer : {"ads=yes", "ads=fail", "ads=yes,300"})
    {
        TemporaryFolder folder;
        Customer customer(folder, answer);
        int over = 0;
        AdManager::ShowInterstitialAd([&] { ++over; }, "结算");
        customer.Pass(1);
        // An exact 1 catches a callback that is lost as well as one that runs twice.
        EXPECT_EQ(over, 1) << answer;
    }
}

TEST(Ads, WhoBoughtNoAdsSeesNoneEvenIfTheirRulesAreMissing)
{
    TemporaryFolder folder;
    Customer customer(folder, "ads=yes banner=yes");
    // Both checks still say yes with this ID, so the refusals further down can only come from
    // SetNoAd.
    customer.data.ClassifyData.AdControllerID = 999;
    EXPECT_TRUE(AdHelper::CanPlayInterAD("结算"));
    EXPECT_TRUE(AdHelper::CanPlayBannerAD());
    customer.wallet.SetNoAd(true);
    EXPECT_FALSE(AdHelper::CanPlayInterAD("结算"));
    EXPECT_FALSE(AdHelper::CanPlayBannerAD());
}

TEST(Analysis, TellsTheLatestOfAPropertyAndNothingOfWhatPlayersWrite)
{
    TemporaryFolder folder;
    Customer customer(folder, "");
    AnalysisHelper::ChangeUserProperties(1, "level", 1);
    AnalysisHelper::ChangeUserProperties(1, "level", 2);
    // Of the two values only the later one may be logged, and the second call must not log it
    // again.
    AnalysisHelper::TraceAllChangeUserProperties();
    AnalysisHelper::TraceAllChangeUserProperties();
    AnalysisHelper::TraceEventWithData("team_chat", {{"chat_content", "héllo"}, {"heart", 99}});

    const auto set = Events(folder, "user_set");
    ASSERT_FALSE(set.empty());
    int levels = 0;
    for(const auto &event : set)
        if(event["properties"].contains("level"))
        {
            ++levels;
            EXPECT_EQ(event["properties"]["level"], 2);
        }
    EXPECT_EQ(levels, 1);

    const auto chat = Events(folder, "team_chat");
    ASSERT_EQ(chat.size(), 1u);
    // The text is replaced by its length in characters: "héllo" has 5, though it takes 6 bytes in
    // UTF-8.
    EXPECT_EQ(chat[0]["properties"]["chat_content"], 5);
    EXPECT_EQ(chat[0]["properties"]["heart"], 99) << "the event's own value counts";
    EXPECT_EQ(chat[0]["properties"]["level_id"], 1);
}

TEST(SocialLogin, IsRepeatedSilentlyUntilThePlayerLogsOut)
{
    TemporaryFolder folder;
    const auto startsLoggedIn = [&] {
        Customer customer(folder, "login=yes");
        // The flag is static and outlives the customer, so without this reset a login from an
        // earlier block would look like a silent one.
        FacebookManager::IsLogin = false;
        FacebookManager::Login(FacebookManager::Silent);
        customer.Pass(0.2);
        return FacebookManager::IsLogin;
    };
    EXPECT_FALSE(startsLoggedIn());
    {
        Customer customer(folder, "login=yes");
        FacebookManager::Login(FacebookManager::ByHand);
        customer.Pass(0.2);
        EXPECT_TRUE(FacebookManager::IsLogin);
    }
    EXPECT_TRUE(startsLoggedIn());
    {
        Customer customer(folder, "login=yes");
        FacebookManager::LogOut();
        customer.Pass(0.2);
        EXPECT_FALSE(FacebookManager::IsLogin);
    }
    EXPECT_FALSE(startsLoggedIn());
}

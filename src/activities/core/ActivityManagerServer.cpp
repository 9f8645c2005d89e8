// The half of ActivityManager that talks to the server about the periods of the server's activities.
#include "activities/core/ActivityManager.h"
#include "activities/core/ServerActivity.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "engine/base/Log.h"
#include "frame/Device.h"
#include "frame/TimeComponent.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "net/protocol/Messages.pb.h"
#include <algorithm>

namespace GameUrl
{
static constexpr const char *ActivityOpen = "/event/a", *ActivityOpenInfo = "/event/a/info", *ActivityProgress = "/event/a/progress";
}

static Task<ServerReply> Ask(const char *path, const google::protobuf::MessageLite &message)
{
    NetManager &net = GameEntry::NetManager();
    return net.Ask(net.GameUrl.rootUrl + path, message);
}

// Logs the outcome of a request and tells whether it succeeded.
static bool Succeeded(const ServerReply &reply, const std::string &request)
{
    // Any status other than 200 counts as a failure, and callers then leave the reply unread.
    if(reply.StatusCode == 200)
        Log::Debug("{0}成功", request);
    else
        HandleErr(reply, request + "失败");
    return reply.StatusCode == 200;
}

// Null for kinds that the server does not schedule.
static ServerActivityBase *FindScheduled(ActivityType type) { return dynamic_cast<ServerActivityBase *>(ActivityBase::Find(type)); }

// ---- the lists ----

void ActivityManager::RequestActivityInfo()
{
    if(GameEntry::NetManager().HasServer())
        requests.Run(FetchSavedCopies());
}

void ActivityManager::RequestActivityOpen() { requests.Run(FetchRunningPeriods()); }

Task<> ActivityManager::FetchSavedCopies()
{
    // Ask takes the message by reference. As a local of the coroutine it lives in the frame until
    // the reply has arrived.
    const pb::EventRequest request;
    const ServerReply reply = co_await Ask(GameUrl::ActivityOpenInfo, request);
    if(Succeeded(reply, "请求活动信息"))
        OnActivityList(reply, false);
    // Asked for only after the saved copies were handed out, so activities receive their copy
    // before the list of running periods. It is also asked for when the copies could not be
    // fetched.
    RequestActivityOpen();
}

// Names the periods that the player has begun. The server goes on listing them to their end, also when its calendar has changed.
static pb::Events BegunPeriods()
{
    pb::Events begun;
    for(const ActivityBase *activity : ActivityBase::All())
        if(const ServerActivityBase *scheduled = FindScheduled(activity->GetActivityType()))
            if(const std::optional<ServerActivityData> period = scheduled->LatestBegun())
            {
                pb::Event &event = *begun.add_events();
                event.set_id(period->id);
                event.set_type(period->type);
                event.set_category(period->activityClass);
                // Time travels as a remainder, so the two clocks need not agree: a finish time of
                // 5000 at time 4000 is sent as 1000. For a period that is already over the value
                // is negative. OnActivityList converts the other way.
                event.set_remaining_seconds(period->finishTime - TimeComponent::Ts());
                event.set_show_ad(period->showAd);
                event.set_cost_heart(period->costHeart);
            }
    return begun;
}

Task<> ActivityManager::FetchRunningPeriods()
{
    const pb::Events request = BegunPeriods();
    const ServerReply reply = co_await Ask(GameUrl::ActivityOpen, request);
    if(Succeeded(reply, "请求活动列表"))
        OnActivityList(reply, true);
}

// New periods begin at midnight. The server's clock may be some seconds behind, and not all games ask it at once.
Task<> ActivityManager::AskForTheNewDay()
{
    // Spreads the requests by player: id 125 waits 10 + 125 % 60 = 15 seconds. The longest wait is
    // 69 seconds.
    co_await RealSeconds(10 + double(GameEntry::NetManager().User().PlayerId % 60));
    RequestActivityOpen();
}

static bool ExcludesThisVersion(const pb::Event &event)
{
    // The version must match an entry exactly; there are no ranges or prefixes.
    return std::count(event.exclude().begin(), event.exclude().end(), GameEntry::Device().GetAppVersion()) > 0;
}

void ActivityManager::OnActivityList(const ServerReply &reply, bool init)
{
    pb::Events list;
    // An unreadable reply returns before the list is cleared, so the last good list stays in
    // force.
    if(!reply.Read(list))
        return;

    // Limits the remainder to a hundred years either way, so that adding the current time cannot
    // overflow.
    constexpr std::int64_t longestPeriod = 100LL * 365 * TimeComponent::day;
    ServerActivityDatas.clear();
    for(const pb::Event &event : list.events())
        if(!ExcludesThisVersion(event))
            ServerActivityDatas.push_back(
                {.id = event.id(),
                 .type = int(event.type()),
                 .activityClass = int(event.category()),
                 .finishTime = TimeComponent::Ts() + std::clamp<std::int64_t>(event.remaining_seconds(), -longestPeriod, longestPeriod),
                 .finished = event.finished(),
                 .data = event.data(),
                 .showAd = event.show_ad(),
                 .costHeart = event.cost_heart()});

    // Handlers run only after the list is complete. An activity that uploads its record from
    // OnServerData therefore passes the IsListed test against the new list.
    for(const ServerActivityData &period : ServerActivityDatas)
        OnActivityServerData(&period, ActivityType(period.type), init);
    // Kinds without an entry are told so as well; this is how an activity learns that its period
    // has closed.
    for(const ActivityBase *activity : ActivityBase::All())
        if(!IsListed(activity->GetActivityType()))
            OnActivityServerData(nullptr, activity->GetActivityType(), init);
}

// An error in one activity does not keep the list from the others.
void ActivityManager::OnActivityServerData(const ServerActivityData *period, ActivityType type, bool init)
{
    ServerActivityBase *activity = FindScheduled(type);
    if(!activity)
        return;
    try
    {
        if(period)
            activity->OnServerData(*period, init);
        else if(init)
            activity->OnServerClosed();
    }
    catch(...)
    {
        Log::Exception(Format("Activity:[{0}]", ToName(type)), std::current_exception());
    }
}

bool ActivityManager::IsListed(const std::string &periodId) const
{
    return std::any_of(ServerActivityDatas.begin(), ServerActivityDatas.end(), [&](const auto &period) { return period.id == periodId; });
}

bool ActivityManager::IsListed(ActivityType type) const
{
    // Compares the kind only, so it is true whichever period of that kind is listed.
    return std::any_of(ServerActivityDatas.begin(), ServerActivityDatas.end(),
                       [&](const auto &period) { return period.type == int(type); });
}

// ---- uploads ----

void ActivityManager::RequestUploadActivityData(const ActivityData &data, const std::string &json)
{
    // Until the first list arrives nothing is listed, and uploads are dropped. The test is by kind
    // and not by id, so the record of an earlier period still goes out while another of its kind
    // is listed.
    if(IsListed(ActivityType(data.type)))
        requests.Run(Upload(data.id, data.finished, json));
}

void ActivityManager::RequestFinishActivityData(const ServerActivityData &data)
{
    if(IsListed(ActivityType(data.type)))
        requests.Run(ReportFinished(data.id));
}

// The strings are taken by value because the coroutine outlives the call: the caller's record may
// change or vanish while the request is under way.
Task<> ActivityManager::Upload(std::string periodId, bool finished, std::string json)
{
    pb::Event progress;
    progress.set_id(periodId);
    progress.set_finished(finished);
    progress.set_data(json);
    const ServerReply reply = co_await Ask(GameUrl::ActivityProgress, progress);
    if(Succeeded(reply, "请求活动列表"))
        OnUploadResult(reply);
}

Task<> ActivityManager::ReportFinished(std::string periodId)
{
    pb::Event progress;
    progress.set_id(periodId);
    progress.set_finished(true);
    const ServerReply reply = co_await Ask(GameUrl::ActivityProgress, progress);
    // The outcome is only logged. Unlike after an upload, the reply is not compared with the known
    // list.
    Succeeded(reply, "删除旧活动存档");
}

// The reply lists the running periods. If a known one is missing there or has been made longer, the list is out of date.
void ActivityManager::OnUploadResult(const ServerReply &reply)
{
    pb::Events running;
    if(!reply.Read(running))
        return;
    // An hour of tolerance absorbs delays and clock drift. With 7200 seconds left, a reply of 7260
    // counts as unchanged, but 10800 or more means that the period was extended. A shortened
    // period does not count as a change, nor does a new one that appears only in the reply.
    const auto hasChanged = [&](const ServerActivityData &period) {
        const std::int64_t left = period.finishTime - TimeComponent::Ts();
        return std::none_of(running.events().begin(), running.events().end(), [&](const pb::Event &event) {
            return event.id() == period.id && event.remaining_seconds() < left + TimeComponent::hour;
        });
    };
    // One changed period is enough, since the request fetches the whole list again.
    if(std::any_of(ServerActivityDatas.begin(), ServerActivityDatas.end(), hasChanged))
        RequestActivityOpen();
}

// ---- answers ----

bool ActivityManager::ActivityCanShow(ActivityType type) const
{
    const ServerActivityBase *activity = FindScheduled(type);
    return activity && activity->ActivityCanShow();
}

std::vector<ActivityType> ActivityManager::GetOpeingActivitys() const
{
    std::vector<ActivityType> showing;
    // Activities that the calendar runs drop out here, because ActivityCanShow finds no server
    // activity for them.
    for(const ActivityBase *activity : ActivityBase::All())
        if(ActivityCanShow(activity->GetActivityType()))
            showing.push_back(activity->GetActivityType());
    std::sort(showing.begin(), showing.end());
    return showing;
}

// False for a kind without a table row.
bool ActivityManager::FinishesAutomatically(ActivityType type) const { return Rules(type) && Rules(type)->autoFinish; }

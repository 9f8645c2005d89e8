/*
 * Carries out one stored request through NetManager, puts the reply into the task itself and
 * passes the task to its callback; HandleErr logs a failed reply.
 */
#include "net/HttpTaskPB.h"
#include "engine/base/Log.h"
#include "net/NetManager.h"
#include "net/protocol/Messages.pb.h"

HttpTaskPB::HttpTaskPB(NetManager &net, std::string url, std::string body, Callback callback)
    : net(net), url(std::move(url)), body(std::move(body)), callback(std::move(callback))
{
}

// The routine holds a shared_ptr, so the caller may drop the task at once. The task must therefore
// be owned by one, as from DoTaskPB.
void HttpTaskPB::SendPost() { net.Run(Run(shared_from_this())); }

Task<> HttpTaskPB::Run(std::shared_ptr<HttpTaskPB> self)
{
    // Replaces only the reply part.
    static_cast<ServerReply &>(*self) = co_await self->net.Send(self->url, self->body);
    if(self->callback)
        self->callback(*self);
}

void HandleErr(const ServerReply &reply, std::string_view text)
{
    pb::Err err;
    if(reply.StatusCode == 0)
        return Log::Warning("{0} StatusCode 0", text);
    if(!reply.Read(err))
        return Log::Warning("{0} DataAsBytes is null", text);
    Log::Warning("{0}", text);
    Log::Warning("Err StatusCode {0}", reply.StatusCode);
    Log::Warning("Err Code {0} Desc {1}", err.code(), err.desc());
}

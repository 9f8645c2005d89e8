#pragma once
#include "net/protocol/Messages.pb.h"
#include "server/World.h"
#include <functional>

// Thrown by handlers to refuse a request. The server answers with an Err.
struct Refusal
{
    int status = 400;
    pb::Err::ErrCode code = pb::Err::BadRequest;
    std::string reason;
};

// Maps addresses to handlers. The caller is identified by a valid token; without one, the caller's id is 0.
struct Route
{
    using Handler = std::function<std::string(World &, const Person &, const std::string &body)>;
    const char *path;
    Handler handler;
    bool needsToken = true;
};
using Routes = std::vector<Route>;

template <class Request, class Reply> Route::Handler Answer(Reply (*answer)(World &, const Person &, const Request &))
{
    return [answer](World &world, const Person &who, const std::string &body) {
        Request request;
        if(!request.ParseFromString(body))
            throw Refusal{400, pb::Err::BadRequest, "not the expected message"};
        return answer(world, who, request).SerializeAsString();
    };
}

extern const Routes accountRoutes, clubRoutes, lifeRoutes, rankRoutes, activityRoutes, treasureRoutes, purchaseRoutes;

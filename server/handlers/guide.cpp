// How far the user has come in the tutorial, and which guides he has seen since.
#include <algorithm>

#include "server/handlers.h"

namespace server {

namespace {

constexpr double firstGuide = 10000; // below are the tutorial's sections

Value remember(const User& user, const Value& request)
{
    const Value guide = request["user_guide"], seen = user.list("guide", "all_process");
    if (guide.number() < firstGuide)
        user["guide"].set("user_guide_progress", guide);
    else if (std::find(seen.begin(), seen.end(), guide) == seen.end())
        seen.push(guide);
    return {};
}

const Handlers handlers{
    {"guide.UserGuideInfoReq", [](const User& user, const Value&) { return user["guide"]; }},
    {"guide.UserGuideUpdateReq", remember},
};

}

}

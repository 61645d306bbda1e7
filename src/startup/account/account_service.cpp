/*
 * Sends requests about accounts and turns what comes back into a Reply. ask() returns the reply
 * itself, while post() hands it to a function. Both build the address with addressOf() and read
 * the answer with read(), so a request that couldn't go out and an unusable answer look alike: a
 * Reply without fields. problem() then finds the words for the user.
 */
#include "startup/account/account_service.h"

#include <array>
#include <utility>

#include "core/bridge.h"
#include "core/http.h"
#include "core/json.h"
#include "startup/services.h"

namespace accountService {

namespace {

constexpr int firstCode = 1001;
// The order matters: a text's place is its code less 1001, so the list covers 1001 to 1021.
constexpr std::array<std::string_view, 21> login_error{
    "该账号不存在",
    "密码输入错误",
    "该账号已被注册",
    "登录失败，请稍后再试",
    "用户凭证不合法",
    "用户凭证已过期，请重新登录",
    "验证码不正确或已过期",
    "超过验证错误次数，请重新发送验证邮件",
    "用户名不符合规则",
    "密码不符合规则",
    "来源不存在",
    "校验失败",
    "时间戳超时",
    "用户名不符合规则",
    "非邮箱用户无法使用邮箱找回密码",
    "邮件发送失败",
    "验证码不能为空",
    "系统处理失败",
    "短信发送时间限制",
    "短信发送失败",
    "用户无法短信验证",
};

// "" when the request must not go out.
std::string addressOf(const Request& request)
{
    const std::string server = services::accountServer();
    if (server.empty())
        return "";
    return server + std::string(request.path)
        + bridge::call("SdkManager", request.queryBuilder, request.arguments).result.text();
}

Reply read(const http::Reply& reply)
{
    if (reply.status != 200)
        return {};
    // A body that isn't JSON becomes an empty value, and so does JSON that isn't a record. Callers
    // need to check for one kind of failure only.
    const Value fields = json::parse(reply.body).value.value_or(Value());
    return {fields.kind() == Value::Kind::record ? fields : Value()};
}

}

std::string Reply::problem(std::string_view failure) const
{
    if (!fields)
        return "网络连接错误，请检查网络连接";
    const double place = fields["message"].number() - firstCode;
    // Code 1003 gives place 2, the third text. A code outside the list leaves the caller's own
    // words alone. The test is made on the double, before a negative place could turn into a huge
    // index.
    if (place < 0 || place >= double(login_error.size()))
        return std::string(failure);
    return std::string(failure) + (failure.empty() ? "" : "，")
        + std::string(login_error[std::size_t(place)]);
}

Reply ask(const Request& request)
{
    const std::string address = addressOf(request);
    return address.empty() ? Reply{} : read(http::get(address));
}

void post(const Request& request, Node& asking, std::function<void(const Reply& reply)> handler)
{
    const std::string address = addressOf(request);
    // Here the handler runs before post() returns, so the caller must have everything ready for
    // it.
    if (address.empty())
        return handler({});
    const auto hear = [&asking, handler = std::move(handler)](const http::Reply& reply) {
        // An answer that comes after the asking node has left the stage is dropped, and the
        // handler isn't called at all.
        if (asking.onStage())
            handler(read(reply));
    };
    http::post(address, "", http::Wanted::json, asking.weak_from_this(), hear);
}

}

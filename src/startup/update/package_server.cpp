/*
 * Builds the addresses of the manifest and the packages from the services' settings and the app's
 * version, and checks a signature against the key in the settings.
 */
#include "startup/update/package_server.h"

#include <optional>

#include "core/codecs.h"
#include "core/log.h"
#include "core/signatures.h"
#include "foundation/screens/mylib.h"
#include "startup/services.h"
#include "startup/update/package_folder.h"

namespace packageServer {

namespace {

std::string folder()
{
    return "/download/upload/" + services::pathChannel();
}

std::string publishersKey()
{
    return services::settings()["manifestKey"].text();
}

}

std::string manifest()
{
    return services::updateServer() + folder() + "/" + packageFolder::manifestName();
}

std::string package(std::string_view file, bool backup)
{
    std::string url = services::packageServer(backup) + folder() + "/asset";
    // Encoded part by part, so that the slashes between folders remain: "ui/ball.png" ends as
    // "/asset/ui/ball.png.zip".
    for (const std::string& part : mylib::split(file, "/"))
        url += "/" + codecs::urlEncode(part);
    return url + ".zip";
}

bool wantsSignature()
{
    return !publishersKey().empty();
}

bool isSigned(std::string_view manifest, std::string_view signature)
{
    // A key that isn't valid base64 has the same effect as a wrong signature: the manifest is
    // refused.
    const std::optional<std::string> key = codecs::fromBase64(publishersKey());
    if (key && signatures::matches(manifest, signature, *key))
        return true;
    logging::write("the manifest isn't signed by the publisher");
    return false;
}

}

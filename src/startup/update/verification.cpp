/*
 * Checks files on the disk against the manifest's digests and, when one is damaged or missing,
 * arranges for it to be fetched again. isPassed() first looks at what this start has fetched and,
 * if that holds, at the watched files. A failure is noted in the package folder before the alert
 * offers another run of the update, so the next start can repair it as well.
 */
#include "startup/update/verification.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "core/codecs.h"
#include "core/files.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "startup/update/package_folder.h"

namespace verification {

namespace {

constexpr double alertDelay = 0.2; // seconds

struct Damage {
    std::vector<std::string> files;
    std::string text; // about the last of them
};

enum class Digest { ofBytes, ofBase64 };

std::string digestOf(const std::string& bytes, Digest digest)
{
    return codecs::md5(digest == Digest::ofBytes ? bytes : codecs::toBase64(bytes));
}

Damage check(const std::vector<AssetFile>& files, Digest digest)
{
    Damage damage;
    for (const AssetFile& file : files) {
        // The search starts at the second character: "ui/a.plist" is skipped, while "plist/a.png"
        // is still checked.
        if (file.path.find("plist", 1) != std::string::npos)
            continue;
        const std::optional<std::string> bytes = files::read(file.path);
        if (bytes && digestOf(*bytes, digest) == file.check)
            continue;
        damage.files.push_back(file.path);
        damage.text = (bytes ? "文件校验失败:" : "文件不存在: ") + file.path;
    }
    return damage;
}

// What this start has fetched. Bundles are unpacked further, so nothing can be said of them.
std::vector<AssetFile> newFiles(const assetsDownLoad::Fetched& fetched)
{
    std::vector<AssetFile> files;
    if (fetched.count == 0 || !fetched.watched)
        return files;
    for (const AssetFile& file : fetched.files) {
        const bool isBundle
            = std::ranges::any_of(std::initializer_list<const char*>{"zip_data", "zip_pb", "zip_lua"},
                [&](const char* bundle) { return file.path.find(bundle) != std::string::npos; });
        // The same comparison by which the update chose its packages, so files that it left alone
        // aren't checked here.
        if (!isBundle && hasChanged(file, fetched.before))
            files.push_back(file);
    }
    return files;
}

// Those that are checked at every start, as long as updates have brought any.
std::vector<AssetFile> watchedFiles(const assetsDownLoad::Fetched& fetched)
{
    const std::optional<std::string> saved = files::read(packageFolder::savedManifest());
    if (!saved)
        return {};
    if (fetched.watched)
        return *fetched.watched;
    return readManifest(*saved).value_or(Manifest()).watched.value_or(std::vector<AssetFile>());
}

void offerRepair(const std::string& why)
{
    // The alert keeps its own copy of the text, as the damage it comes from is gone when the delay
    // ends.
    mylib::callLater(
        [why] {
            cAlertLayer::showStartAlert(
                "更新过程发生了错误。是否尝试重新更新？\n" + cAlertLayer::plainText(why), {},
                [] { stage::replaceAll(assetsDownLoad::create()); });
        },
        alertDelay);
}

}

bool isPassed(const assetsDownLoad::Fetched& fetched)
{
    Damage damage = check(newFiles(fetched), Digest::ofBytes);
    if (damage.files.empty())
        damage = check(watchedFiles(fetched), Digest::ofBase64);
    if (damage.files.empty())
        return true;
    packageFolder::discard(damage.files);
    // Without it discarded() lists all that is left in the folder, so the next update fetches more
    // than the damaged files.
    files::remove(packageFolder::savedManifest());
    offerRepair(damage.text);
    return false;
}

}

/*
 * Compiles each message definition in the folder "proto" to a serialized description and adds a
 * JSON list of the results. Names and texts are read as soon as products() is called, but
 * compiling waits until the returned function runs. That function reads the sources from the disk
 * again and throws at the first file that can't be imported.
 */
#include "descriptors.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include "core/files.h"
#include "core/json.h"

namespace descriptors {

namespace {

namespace pb = google::protobuf;

class Mistakes : public pb::compiler::MultiFileErrorCollector {
public:
    void AddError(const std::string& file, int line, int, const std::string& what) override
    {
        if (first.empty())
            first = file + ", line " + std::to_string(line + 1) + ": " + what;
    }

    std::string first;
};

std::vector<PackageFile> compile(const std::string& folder, const std::vector<std::string>& names)
{
    pb::compiler::DiskSourceTree sources;
    // The empty prefix lets the files import each other by their bare names.
    sources.MapPath("", folder);
    Mistakes mistakes;
    pb::compiler::Importer importer(&sources, &mistakes);

    std::vector<PackageFile> files;
    Value list = Value::list();
    for (const std::string& name : names) {
        const pb::FileDescriptor* file = importer.Import(name);
        if (!file)
            throw std::runtime_error(mistakes.first);
        pb::FileDescriptorProto description;
        file->CopyTo(&description);
        const std::string compiled = std::filesystem::path(name).replace_extension(".pb");
        files.push_back({compiled, description.SerializeAsString()});
        list.push(compiled);
    }
    files.push_back({"proto_list.txt", json::write(list)});
    return files;
}

}

std::vector<Product> products(const std::string& assets)
{
    const std::string folder = assets + "/proto";
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        names.push_back(entry.path().filename());
    // A directory comes in no fixed order; sorting keeps texts and list the same from run to run.
    std::sort(names.begin(), names.end());

    std::string texts;
    for (const std::string& name : names)
        texts += name + '\n' + files::readExact(folder + '/' + name).value_or("");
    return {{"message descriptors", texts, [folder, names] { return compile(folder, names); }}};
}

}

/*
 * Compiles .proto files into serialized descriptors and lists their names in one text. The names
 * are gathered and sorted first; each descriptor's product then gets the joined sources of the
 * folder and a function that compiles its own file when called.
 */
#include "protos.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/descriptor.pb.h>

#include "core/files.h"
#include "core/json.h"
#include "core/value.h"

namespace {

namespace compiler = google::protobuf::compiler;

class Errors : public compiler::MultiFileErrorCollector {
public:
    void AddError(const std::string& file, int line, int, const std::string& what) override
    {
        all += (all.empty() ? "" : "\n") + file + ':' + std::to_string(line + 1) + ": " + what;
    }
    std::string all;
};

std::string compile(const std::string& folder, const std::string& file)
{
    compiler::DiskSourceTree sources;
    // Mapping the empty prefix makes import paths count from this folder.
    sources.MapPath("", folder);
    Errors errors;
    compiler::Importer importer(&sources, &errors);
    const google::protobuf::FileDescriptor* const found = importer.Import(file);
    if (!found)
        throw std::runtime_error(errors.all);
    // The importer's pool owns the found descriptor and goes away on return, so the content is
    // copied out here.
    google::protobuf::FileDescriptorProto descriptor;
    found->CopyTo(&descriptor);
    return descriptor.SerializeAsString();
}

}

namespace protos {

std::vector<Product> products(const std::string& assets)
{
    const std::string folder = assets + "/proto";
    std::vector<std::string> names;
    if (std::filesystem::exists(folder))
        for (const auto& file : std::filesystem::directory_iterator(folder))
            if (file.path().extension() == ".proto")
                names.push_back(file.path().stem());
    // Directory order isn't fixed; sorting keeps the joined text and the list the same from run to
    // run.
    std::ranges::sort(names);

    std::string all; // a file may use another one's messages
    const Value list = Value::list();
    for (const std::string& name : names) {
        all += files::readExact(folder + '/' + name + ".proto").value_or("");
        list.push(name + ".pb");
    }
    std::vector<Product> products;
    for (const std::string& name : names)
        products.push_back(
            {name + ".pb", all, [folder, name] {
                 return std::vector<PackageFile>{{name + ".pb", compile(folder, name + ".proto")}};
             }});
    const std::string text = json::write(list);
    products.push_back({"proto_list.txt", text, [text] {
                            return std::vector<PackageFile>{{"proto_list.txt", text}};
                        }});
    return products;
}

}

#include "package.h"

#include <link.h>

#include <atomic>
#include <cstdint>
#include <exception>
#include <filesystem>
#include <iostream>
#include <map>
#include <mutex>
#include <set>
#include <span>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "core/files.h"
#include "core/text.h"

namespace {

// What was made by earlier runs: a line for each product with its mark, its name and its files.
constexpr const char* recordName = ".made";

struct Made {
    std::string mark; // none if the next run is to make it again
    std::vector<std::string> files;
    std::string remarks = {}; // not in the record
};
using Record = std::map<std::string, Made, std::less<>>;

std::string markOf(std::string_view content)
{
    std::uint64_t hash = 0xcbf29ce484222325u;
    for (const char c : content)
        hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3u;
    std::ostringstream text;
    text << std::hex << hash;
    return text.str();
}

// Of the kit's own code and constants. Its file wouldn't do: there every comment moves the line numbers.
std::string markOfKit()
{
    std::string marks;
    const auto collect = [](dl_phdr_info* program, std::size_t, void* result) {
        for (const ElfW(Phdr) & part : std::span(program->dlpi_phdr, program->dlpi_phnum))
            if (part.p_type == PT_LOAD && !(part.p_flags & PF_W))
                *static_cast<std::string*>(result) += markOf(
                    {reinterpret_cast<const char*>(program->dlpi_addr + part.p_vaddr), part.p_memsz});
        return 1; // the first is the program, the others are its libraries
    };
    dl_iterate_phdr(collect, &marks);
    return marks;
}

Record readRecord(const std::string& folder)
{
    Record record;
    const std::string all = files::readExact(folder + recordName).value_or("");
    for (const std::string_view line : text::split(all, "\n")) {
        const auto parts = text::split(line, "\t");
        if (parts.size() >= 2)
            record[std::string(parts[1])] = {std::string(parts[0]), {parts.begin() + 2, parts.end()}};
    }
    return record;
}

void writeRecord(const std::string& folder, const Record& record)
{
    std::string all;
    for (const auto& [name, made] : record) {
        all += made.mark + '\t' + name;
        for (const std::string& file : made.files)
            all += '\t' + file;
        all += '\n';
    }
    files::writeExact(folder + recordName, all);
}

bool isThere(const std::string& folder, const Made& made)
{
    for (const std::string& file : made.files)
        if (!std::filesystem::exists(folder + file))
            return false;
    return true;
}

Made make(const std::string& folder, const Product& product, std::string mark)
{
    Made made{std::move(mark), {}};
    for (const PackageFile& file : product.make()) {
        const std::filesystem::path path = folder + file.name;
        std::filesystem::create_directories(path.parent_path());
        if (!files::writeExact(path, file.bytes))
            throw std::runtime_error("cannot write " + path.string());
        made.files.push_back(file.name);
        made.remarks += file.remarks;
    }
    if (!made.remarks.empty())
        made.mark.clear();
    return made;
}

void removeForgotten(const std::string& folder, const Record& before, const Record& now)
{
    std::set<std::string, std::less<>> wanted;
    for (const auto& [name, made] : now)
        wanted.insert(made.files.begin(), made.files.end());
    for (const auto& [name, made] : before)
        for (const std::string& file : made.files)
            if (!wanted.contains(file))
                std::filesystem::remove(folder + file);
}

}

namespace package {

Outcome build(const std::string& givenFolder, const std::vector<Product>& products)
{
    const std::string folder = givenFolder + '/';
    std::filesystem::create_directories(folder);
    const Record before = readRecord(folder);
    const std::string kit = markOfKit();

    Record now;
    std::mutex lock;
    std::atomic<std::size_t> next = 0;
    std::atomic<int> failures = 0, remade = 0;
    const auto work = [&] {
        for (std::size_t n = next++; n < products.size(); n = next++) {
            const Product& product = products[n];
            std::string mark = markOf(kit + product.recipe);
            const auto old = before.find(product.name);
            try {
                const bool fresh
                    = old != before.end() && old->second.mark == mark && isThere(folder, old->second);
                Made made = fresh ? old->second : make(folder, product, std::move(mark));
                remade += !fresh;
                const std::lock_guard guard(lock);
                now[product.name] = std::move(made);
            } catch (const std::exception& error) {
                ++failures;
                const std::lock_guard guard(lock);
                std::cerr << product.name << ": " << error.what() << '\n';
            }
        }
    };
    std::vector<std::jthread> workers;
    for (unsigned n = 0; n < std::max(1u, std::thread::hardware_concurrency()); ++n)
        workers.emplace_back(work);
    workers.clear();

    removeForgotten(folder, before, now);
    writeRecord(folder, now);
    if (remade > 0)
        std::cout << "made " << remade << " of " << products.size() << " parts of the asset package\n";
    Outcome outcome{failures, ""};
    for (const auto& [name, made] : now)
        outcome.remarks += made.remarks;
    return outcome;
}

}
